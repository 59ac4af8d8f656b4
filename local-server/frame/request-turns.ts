import { setImmediate } from 'node:timers';
import { FairLine } from './fair-line';
import type { Server } from './server';

const createTurns = () => ({ line: new FairLine<() => void>(), isCalling: false });

/**
 * Requests run one at a time, and running matches go on between any two of them, however many are waiting.
 */
export function awaitTurn(server: Server, address: string): Promise<void> {
  const turns = server.state(createTurns);
  return new Promise((begin) => {
    turns.line.add(address, begin);
    if (!turns.isCalling) callNextSoon(turns);
  });
}

/** Due timers run before the next immediate does. */
function callNextSoon(turns: ReturnType<typeof createTurns>): void {
  turns.isCalling = true;
  setImmediate(() => {
    const begin = turns.line.next();
    begin?.();
    if (begin) callNextSoon(turns);
    else turns.isCalling = false;
  });
}
