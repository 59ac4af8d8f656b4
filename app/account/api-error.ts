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
    /** HTTP status, or 0 if there was no reply. */
    readonly status = 0,
  ) {
    super(errorMessage(code, params));
  }

  static readonly text = errorMessage;

  /** Creates an error that was detected by the client. */
  static named(name: ApiErrorName, status: number, params?: MessageParams): ApiError {
    return new ApiError(API_ERROR_CODES[name], name, params, status);
  }
}

export function isApiError(error: unknown, name: ApiErrorName): boolean {
  return error instanceof ApiError && error.code === API_ERROR_CODES[name];
}

/** Returns undefined instead of rejecting, for data that a screen does not need. */
export async function orNothing<Reply>(call: Promise<Reply> | undefined): Promise<Reply | undefined> {
  return call?.catch(() => undefined);
}
