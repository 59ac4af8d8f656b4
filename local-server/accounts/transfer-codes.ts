/*
 * Moves an account to another device by a short code: a signed-in session creates it, and whoever
 * types it in time gets a new session of the same account. Only the digest of the code is stored,
 * so the code itself exists only in the reply.
 */
import type { LoginReply } from '#shared/account-api/accounts';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';
import { limitedGuess } from './guess-limit';
import { digestToken, plainCode, randomCode } from './secrets';
import { openSession } from './sessions';

const CODE_LENGTH = 12;
const LIFETIME_SECONDS = 5 * 60;

/** Each account has at most one code, which becomes invalid with the session that created it. */
export function createTransferCode({ server, accountId, sessionId }: Call) {
  const transferCode = randomCode(CODE_LENGTH);
  const expiresAt = server.clock.now() + LIFETIME_SECONDS * 1000;
  // The account is the primary key, so a new code replaces the previous one.
  const sql = 'INSERT OR REPLACE INTO transfer_codes VALUES (?, ?, ?, ?)';
  server.db.run(sql, accountId, sessionId, digestToken(transferCode), expiresAt);
  return { transferCode, expiresIn: LIFETIME_SECONDS };
}

export async function redeemTransferCode(call: Call<'sign-in'>, typed: string): Promise<LoginReply> {
  const { server } = call;
  const reply = await limitedGuess(call, 'transfer', () =>
    server.db.transaction(() => {
      // Finding and deleting are one step, so a code works once. If openSession fails, the
      // transaction brings the code back.
      const code = server.db.get<{ account_id: string }>(
        'DELETE FROM transfer_codes WHERE digest = ? AND expires_at > ? RETURNING account_id',
        digestToken(plainCode(typed)),
        server.clock.now(),
      );
      return code && openSession(server, code.account_id);
    }),
  );
  // Unknown, used and expired codes are refused alike.
  return reply ?? refuse('HANDOFF_INVALID');
}
