/*
 * Issues and checks the short-lived tokens that name an account and its session. A token consists
 * of header, payload and signature, and is verified with the server's key alone, so reading one
 * does not look up whether the session still exists.
 */
import { createHmac } from 'node:crypto';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Caller } from '../frame/subject';
import { randomToken, sameBytes } from './secrets';

const LIFETIME_SECONDS = 15 * 60;
const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

interface Claims {
  sub: string;
  sid: string;
  /** Shows clients how wrong their own clock is. */
  iat: number;
  exp: number;
}

export function signAccessToken(server: Server, { accountId, sessionId }: Caller): string {
  const iat = Math.floor(server.clock.now() / 1000);
  const claims: Claims = { sub: accountId, sid: sessionId, iat, exp: iat + LIFETIME_SECONDS };
  const signed = `${HEADER}.${encode(claims)}`;
  return `${signed}.${signatureOf(server, signed)}`;
}

export function readAccessToken(server: Server, token: string): Caller {
  // Missing parts become empty strings, so a malformed token fails at the signature like a forged
  // one.
  const [header, payload = '', signature = ''] = token.split('.');
  const expected = signatureOf(server, `${header}.${payload}`);
  // Must precede the parsing, so that only a payload signed with this key reaches JSON.parse.
  if (!sameBytes(Buffer.from(signature), Buffer.from(expected))) refuse('TOKEN_INVALID');
  const claims: Claims = JSON.parse(Buffer.from(payload, 'base64url').toString());
  // Claims are in seconds, the clock in milliseconds. A token issued at second 1000 is refused
  // from 1,900,000 ms on.
  if (claims.exp * 1000 <= server.clock.now()) refuse('TOKEN_EXPIRED');
  return { accountId: claims.sub, sessionId: claims.sid };
}

/** Created on the first start. */
export function loadSigningKey({ db }: Server): string {
  // An existing row wins over the new random value, so tokens signed before a restart stay valid.
  db.run('INSERT OR IGNORE INTO signing_key VALUES (1, ?)', randomToken());
  return db.get<{ secret: string }>('SELECT secret FROM signing_key')!.secret;
}

function signatureOf(server: Server, signed: string): string {
  return createHmac('sha256', server.state(loadSigningKey)).update(signed).digest('base64url');
}

function encode(record: object): string {
  return Buffer.from(JSON.stringify(record)).toString('base64url');
}
