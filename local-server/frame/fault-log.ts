import { randomUUID } from 'node:crypto';

const SHOWN_FRAMES = 4;

/**
 * Leaves one line for the operator: when, in what, what went wrong, and where in the code. `place` is a room of the server
 * or the address of a request. Answers the id of the line, which is all that a player learns of it.
 */
export function noteFault(place: string, error: unknown): string {
  const id = randomUUID().slice(0, 8);
  const {
    name,
    message,
    stack = '',
    code,
  }: NodeJS.ErrnoException = error instanceof Error ? error : new Error();
  // What a message quotes may be a password or a player's own words.
  const plainMessage = message.replace(/\s*["'`\n].*/s, ' …');
  const frames = stack.matchAll(/^ {4}at (?!.*node_modules).*?([\w-]+\.[jt]s:\d+)(?::\d+)?\)?$/gm);
  const path = Array.from(frames, ([, line]) => line).slice(0, SHOWN_FRAMES);
  console.error(
    `${new Date().toISOString()} ${id} ${place}: ${code ?? name} ${plainMessage} (${path.join(' < ')})`,
  );
  return id;
}
