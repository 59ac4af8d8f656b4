import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';

const FREE_GUESSES = 5;
const FIRST_WAIT_MS = 5_000;
const LONGEST_WAIT_MS = 15 * 60_000;
const FORGOTTEN_AFTER_MS = 60 * 60_000;

const createGuesses = () => new Map<string, { count: number; lastAt: number }>();

/**
 * Checks one guess of a secret and returns the result. After a few wrong guesses, the waiting time doubles
 * with each one, separately for each address, so the owner can still sign in from another. A guess counts
 * as wrong until proven right, so parallel guesses have no advantage.
 */
export async function limitedGuess<Found>(
  { server, address }: Pick<Call, 'server' | 'address'>,
  target: string,
  guess: () => Found | undefined | Promise<Found | undefined>,
): Promise<Found | undefined> {
  const guesses = server.state(createGuesses);
  const now = server.clock.steady();
  const key = `${address} ${target}`;
  for (const [other, { lastAt }] of guesses) if (lastAt < now - FORGOTTEN_AFTER_MS) guesses.delete(other);
  const { count, lastAt } = guesses.get(key) ?? { count: 0, lastAt: now };
  if (count >= FREE_GUESSES) {
    const waitLeft = lastAt + Math.min(LONGEST_WAIT_MS, FIRST_WAIT_MS * 2 ** (count - FREE_GUESSES)) - now;
    if (waitLeft > 0) refuse('RATE_LIMITED', { seconds: Math.ceil(waitLeft / 1000) });
  }
  guesses.set(key, { count: count + 1, lastAt: now });
  try {
    const found = await guess();
    if (found !== undefined) guesses.delete(key);
    return found;
  } catch (error) {
    // This guess was not checked. Others may have been in the meantime.
    const noted = guesses.get(key);
    if (noted) noted.count--;
    throw error;
  }
}
