import { createHash, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto';
import { type Hasher, hashInTurn } from './hashing-turns';

const SCRYPT_COST = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 };
/** Excludes letters and digits that are easily confused. */
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** For passwords and recovery keys: salted, and slow on purpose. */
export async function hashSecret(hasher: Hasher, secret: string): Promise<string> {
  const salt = randomBytes(16).toString('base64url');
  return `scrypt:${salt}:${(await stretch(hasher, secret, salt)).toString('base64url')}`;
}

/**
 * Takes the same time with or without a hash, so that the duration does not reveal which accounts exist.
 */
export async function matchesSecret(
  hasher: Hasher,
  secret: string,
  hash: string | null | undefined,
): Promise<boolean> {
  const [, salt = '', expected = ''] = hash?.split(':') ?? [];
  return sameBytes(await stretch(hasher, secret, salt), Buffer.from(expected, 'base64url'));
}

export function randomToken(): string {
  return randomBytes(32).toString('hex');
}

/** Tokens are too random to be guessed, so a fast hash is sufficient to look them up. */
export function digestToken(token: string): string {
  return createHash('sha256').update(token).digest('base64url');
}

/** A code that a player copies by hand. */
export function randomCode(length: number): string {
  return Array.from({ length }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join('');
}

/** Removes dashes and spaces from a typed code and converts it to upper case. */
export function plainCode(typed: string): string {
  return typed.replace(/[\s-]/g, '').toUpperCase();
}

export function sameBytes(a: Buffer, b: Buffer): boolean {
  return a.length === b.length && timingSafeEqual(a, b);
}

function stretch(hasher: Hasher, secret: string, salt: string): Promise<Buffer> {
  return hashInTurn(
    hasher,
    () =>
      new Promise((resolve, reject) => {
        scrypt(secret, salt, 32, SCRYPT_COST, (error, key) => (error ? reject(error) : resolve(key)));
      }),
  );
}
