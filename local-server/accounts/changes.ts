import type { Server } from '../frame/server';
import type { Caller } from '../frame/subject';

/** By account and session: how many changes since the server started. */
const createChanges = () => new Map<string, Map<string, number>>();

/** Notes that this login has changed the account or was told of a change; without one, that no device knows of it yet. */
export function noteChange(
  server: Server,
  { accountId, sessionId = '' }: { accountId: string; sessionId?: string },
): void {
  const changes = server.state(createChanges);
  const bySession = changes.get(accountId) ?? new Map<string, number>();
  changes.set(accountId, bySession.set(sessionId, (bySession.get(sessionId) ?? 0) + 1));
}

/** Counts what the player's other devices know. This one loads the account again if it is another number than before. */
export function changesElsewhere(server: Server, { accountId, sessionId }: Caller): number {
  const bySession = server.state(createChanges).get(accountId) ?? [];
  return [...bySession].reduce((sum, [id, count]) => (id === sessionId ? sum : sum + count), 0);
}
