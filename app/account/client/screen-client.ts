import { API_ERROR_CODES, type ApiErrorName } from '#shared/account/error-codes';
import type { AnyOperation, ReplyOf } from '#shared/account-api/operation';
import { COOP_OPERATIONS } from '#shared/account-api/world-coop';
import { ApiError } from '../api-error';
import { AccountClient } from './account-client';
import type { Envelope } from './exchange';

/** For these operations, the callers handle refusals themselves. */
const ANSWERED_WITH_REASONS = new Set<AnyOperation>(Object.values(COOP_OPERATIONS));

/**
 * The client used by screens. They treat every reply as a success, so refusals are converted into errors
 * with the reason as the message.
 */
export class ScreenClient extends AccountClient {
  override async call<O extends AnyOperation>(
    ...[operation, ...rest]: Parameters<typeof AccountClient.prototype.call<O>>
  ): Promise<ReplyOf<O>> {
    const reply: ReplyOf<O> & Envelope = await super.call(operation, ...rest);
    if (reply.ok === false && !ANSWERED_WITH_REASONS.has(operation)) throw refusalFor(reply);
    return reply;
  }
}

function refusalFor({ reason = '', params }: Envelope): Error {
  if (Object.hasOwn(API_ERROR_CODES, reason)) return ApiError.named(reason as ApiErrorName, 200, params);
  // A code alone is not useful to a player; without a message, the caller's own text is shown.
  const message = /^[\w.:-]*$/.test(reason) ? '' : reason;
  return Object.assign(new Error(message), { errorName: reason });
}
