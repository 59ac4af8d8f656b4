import { API_ERROR_CODES, type ApiErrorName } from '#shared/account/error-codes';
import type { MessageParams } from '#shared/text/message-format';
import { errorMessage } from '#ui/language/error-message';

/** Any failed call to the account server. The message is already translated and can be displayed. */
export class ApiError extends Error {
  override readonly name = 'ApiError';

  constructor(
    readonly code: number,
    readonly errorName: string,
    readonly params: MessageParams = {},
    /** 0 when there was no reply. */
    readonly status = 0,
  ) {
    super(errorMessage(code, params));
  }

  static readonly text = errorMessage;

  /** An error that the client finds by itself. */
  static named(name: ApiErrorName, status: number, params?: MessageParams): ApiError {
    return new ApiError(API_ERROR_CODES[name], name, params, status);
  }
}

export function isApiError(error: unknown, name: ApiErrorName): boolean {
  return error instanceof ApiError && error.code === API_ERROR_CODES[name];
}

/** For data that a screen can do without. */
export async function orNothing<Reply>(call: Promise<Reply> | undefined): Promise<Reply | undefined> {
  return call?.catch(() => undefined);
}
