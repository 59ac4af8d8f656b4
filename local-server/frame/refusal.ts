import { API_ERROR_CODES, type ApiErrorName } from '#shared/account/error-codes';

export type Language = 'zh' | 'en';

/** A pair of texts is sent in the caller's language. */
type RefusalParams = Record<string, string | number | Record<Language, string>>;

const STATUSES: Partial<Record<ApiErrorName, number>> = {
  AUTH_REQUIRED: 401,
  TOKEN_INVALID: 401,
  TOKEN_EXPIRED: 401,
  KICKED_BY_OTHER_LOGIN: 401,
  FORBIDDEN: 403,
  NOT_FOUND: 404,
  VERSION_CONFLICT: 409,
  PAYLOAD_TOO_LARGE: 413,
  RATE_LIMITED: 429,
  INTERNAL: 500,
  SERVICE_UNAVAILABLE: 503,
};

/** Thrown to refuse a request: all of its changes are undone, and the caller receives the error. */
export class Refusal extends Error {
  readonly status: number;

  constructor(
    readonly errorName: ApiErrorName,
    readonly params: RefusalParams = {},
  ) {
    super(errorName);
    this.status = STATUSES[errorName] ?? 400;
  }

  toRecord(language: Language = 'zh') {
    const params = Object.entries(this.params).map(
      ([name, value]) => [name, typeof value === 'object' ? value[language] : value] as const,
    );
    return {
      ok: false as const,
      code: API_ERROR_CODES[this.errorName],
      error: this.errorName,
      params: Object.fromEntries(params),
    };
  }
}

/** Throws a refusal. Can be used in place of a value: `findMail(id) ?? refuse('MAIL_NOT_FOUND')`. */
export function refuse(errorName: ApiErrorName, params?: RefusalParams): never {
  throw new Refusal(errorName, params);
}
