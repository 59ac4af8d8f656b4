import { randomUUID } from 'node:crypto';

const SHOWN_FRAMES = 4;

/**
 * Writes a line for the operator: time, place, error, and position in the code. `place` is a part of the
 * server or the address of a request. Returns the id of the line, which is all that players are told.
 */
export function noteFault(place: string, error: unknown): string {
  const id = randomUUID().slice(0, 8);
  const {
    name,
    message,
    stack = '',
    code,
  }: NodeJS.ErrnoException = error instanceof Error ? error : new Error();
  // Quoted parts of a message may be passwords or texts of players, so they are removed.
  const plainMessage = message.replace(/\s*["'`\n].*/s, ' …');
  const frames = stack.matchAll(/^ {4}at (?!.*node_modules).*?([\w-]+\.[jt]s:\d+)(?::\d+)?\)?$/gm);
  const path = Array.from(frames, ([, line]) => line).slice(0, SHOWN_FRAMES);
  console.error(
    `${new Date().toISOString()} ${id} ${place}: ${code ?? name} ${plainMessage} (${path.join(' < ')})`,
  );
  return id;
}
