import { type RecentPing, useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { WireEventType } from '#shared/wire/wire-enums';

/** Number of older pings that are kept. */
const KEPT_PINGS = 11;

/** Adds a ping to those shown on the minimap. */
export function addPing({ client }: BattleSession, { pingType, x, y }: Omit<RecentPing, 'timeSec'>): void {
  const ping = { pingType, x, y, timeSec: client.session.getMatchTimeSec() };
  useBattle.setState(({ pings }) => ({ pings: [...pings.slice(-KEPT_PINGS), ping] }));
}

/**
 * Adds the pings of other players. The player's own pings are added when they are sent. Returns a function
 * that stops this.
 */
export function followPings(session: BattleSession): () => void {
  const { client } = session;
  return client.session.onEvent(({ event }) => {
    if (event.type !== WireEventType.Ping || client.mutedUnitIds.has(event.senderId)) return;
    if (!client.commands.feedback.isEchoOfOwnPing(event)) addPing(session, event);
  });
}
