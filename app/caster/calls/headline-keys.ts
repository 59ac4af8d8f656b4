import type { MatchState } from '#app/caster/match-state';
import type { Moment } from '#app/caster/moment';
import type { LookaheadEvent } from '#battle/host/lookahead-beat';
import { dist } from '#core/kernel/geometry';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import type { TeamfightSummary } from '#shared/view/spectate-records';

/* Each event has one key, whether it is known in advance or not, so that it is announced only once. */

export const VICTORY_KEY = 'victory';

const SAME_EVENT_SEC = 1.25;
const PIT_REACH = 1800;
/** Positions from the network are rounded, so the same place may differ by this much. */
const SAME_SITE = 2;

export function lookaheadEventKey(event: LookaheadEvent): string {
  const { kind, eventId, occurredTick, timeSec } = event;
  if (kind === 'match_over') return VICTORY_KEY;
  if (eventId) return eventId;
  return [
    kind,
    occurredTick === undefined ? Math.round(timeSec * 2) : `t${occurredTick}`,
    event.actorId ?? event.actorName ?? event.team ?? '',
    event.targetId ?? event.targetName ?? (kind === 'tower_destroy' ? `${event.x}:${event.y}` : ''),
    event.itemName ?? event.spellId ?? '',
  ].join('_');
}

export function feedHeadlineKey({ recentFeed, foresight }: MatchState, entry: KillFeedEntry): string {
  if (entry.eventId) return entry.eventId;
  const { kind = 'kill', timeSec } = entry;
  const victim =
    entry.victimEntityId ?? (kind === 'tower' ? `${entry.coreX}:${entry.coreY}` : entry.victimName);
  const baseKey = `${kind}:${entry.victimTeam}:${victim}`;
  const known = recentFeed.get(baseKey);
  if (known && Math.abs(known.timeSec - timeSec) <= SAME_EVENT_SEC) return known.key;
  const foreseen = foresight.events.find((event) => isSameEvent(event, entry));
  const key = foreseen ? lookaheadEventKey(foreseen) : `${baseKey}:${timeSec}`;
  recentFeed.set(baseKey, { timeSec, key });
  return key;
}

export function fightHeadlineKey(
  { recentFeed, foresight }: MatchState,
  fight: TeamfightSummary,
  { nowSec }: Moment,
): string {
  const { active, startTimeSec, durationSec, heroes } = fight;
  const kind = active ? 'teamfight_peak' : 'teamfight_end';
  const baseKey = `${kind}:${startTimeSec}`;
  // The foreseen event is forgotten while its fight is still part of the snapshots.
  const known = recentFeed.get(baseKey);
  if (known) return known.key;
  const untilSec = active ? nowSec + 2 : startTimeSec + durationSec + 6.5;
  const foreseen = foresight.events.findLast(
    ({ kind: its, timeSec, heroIds }) =>
      its === kind &&
      timeSec >= startTimeSec - 1 &&
      timeSec <= untilSec &&
      (!heroIds?.length || heroes.some(({ entityId }) => heroIds.includes(entityId))),
  );
  const key = foreseen ? lookaheadEventKey(foreseen) : baseKey;
  recentFeed.set(baseKey, { timeSec: startTimeSec, key });
  return key;
}

function isSameEvent(event: LookaheadEvent, entry: KillFeedEntry): boolean {
  const {
    kind = 'kill',
    killerTeam,
    victimEntityId,
    victimName,
    coreX = Number.NaN,
    coreY = Number.NaN,
  } = entry;
  if (Math.abs(event.timeSec - entry.timeSec) > SAME_EVENT_SEC) return false;
  if (event.team && killerTeam !== 'neutral' && event.team !== killerTeam) return false;
  const apart = dist(event.x, event.y, coreX, coreY);
  if (kind === 'tower') return event.kind === 'tower_destroy' && apart <= SAME_SITE;
  if (kind !== 'kill')
    return event.kind === 'objective_kill' && (event.detail.includes(victimName) || apart <= PIT_REACH);
  if (event.kind !== 'kill') return false;
  if (event.targetId !== undefined && victimEntityId !== undefined) return event.targetId === victimEntityId;
  return event.targetName
    ? event.targetName === victimName
    : Boolean(event.isFirstBlood && entry.isFirstBlood);
}
