import { setImmediate } from 'node:timers';
import { FairLine } from './fair-line';
import type { Server } from './server';

function createTurns(server: Server) {
  const line = new FairLine<() => void>();
  // Whoever still waits has lost the connection, and would only find the data closed.
  server.onClose(() => line.clear());
  return { line, isCalling: false };
}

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
