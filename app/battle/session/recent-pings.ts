import { type RecentPing, useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { WireEventType } from '#shared/wire/wire-enums';

/** Besides the new one. */
const KEPT_PINGS = 11;

/** For the minimap. */
export function addPing({ client }: BattleSession, { pingType, x, y }: Omit<RecentPing, 'timeSec'>): void {
  const ping = { pingType, x, y, timeSec: client.session.getMatchTimeSec() };
  useBattle.setState(({ pings }) => ({ pings: [...pings.slice(-KEPT_PINGS), ping] }));
}

/** Those of the others: the player's own were added when they were given. Returns what ends that. */
export function followPings(session: BattleSession): () => void {
  const { client } = session;
  return client.session.onEvent(({ event }) => {
    if (event.type !== WireEventType.Ping || client.mutedUnitIds.has(event.senderId)) return;
    if (!client.commands.feedback.isEchoOfOwnPing(event)) addPing(session, event);
  });
}
