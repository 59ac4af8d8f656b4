import { createHash, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto';
import { type Hasher, hashInTurn } from './hashing-turns';

const SCRYPT_COST = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 };
/** Without the letters and digits that are mistaken for each other. */
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** For passwords and recovery keys: salted, and slow on purpose. */
export async function hashSecret(hasher: Hasher, secret: string): Promise<string> {
  const salt = randomBytes(16).toString('base64url');
  return `scrypt:${salt}:${(await stretch(hasher, secret, salt)).toString('base64url')}`;
}

/** Takes as long without a hash as with one, so that the time tells nothing of which accounts exist. */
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

/** For tokens, which are too random to guess and are looked up by this. */
export function digestToken(token: string): string {
  return createHash('sha256').update(token).digest('base64url');
}

/** A code that a player copies by hand. */
export function randomCode(length: number): string {
  return Array.from({ length }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join('');
}

/** A typed code without its dashes, blanks and small letters. */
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
