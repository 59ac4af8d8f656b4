import type { Tone } from '#ui/theme/tone';

export interface PresenceInfo {
  label: string;
  /** Colour of the dot, the status text and the badge. */
  tone: Tone;
  isOnline: boolean;
  isInGame: boolean;
  canInvite: boolean;
  canReserve: boolean;
}

type Presence = readonly [zh: string, en: string, tone: Tone, reach: 'free' | 'busy' | 'away'];

const IN_MATCH: Presence = ['对局中', 'In Match', 'gold', 'busy'];
const OFFLINE: Presence = ['离线', 'Offline', 'plain', 'away'];
const PRESENCES: ReadonlyMap<unknown, Presence> = new Map([
  ['online', ['在线空闲', 'Online', 'jade', 'free']],
  ['in_party', ['组队中', 'In Party', 'azure', 'free']],
  ['in_queue', ['匹配中', 'In Queue', 'cyan', 'busy']],
  ['in_draft', ['选将中', 'In Draft', 'straw', 'busy']],
  ['in_match', IN_MATCH],
  ['in_game', IN_MATCH],
  ['spectating', ['观战中', 'Spectating', 'violet', 'free']],
]);

export function presenceStatusInfo(status: string | null | undefined, zh = true): PresenceInfo {
  const [labelZh, labelEn, tone, reach] = PRESENCES.get(status?.toLowerCase()) ?? OFFLINE;
  const isInGame = reach === 'busy';
  const label = zh ? labelZh : labelEn;
  return {
    label,
    tone,
    isOnline: reach !== 'away',
    isInGame,
    canInvite: reach === 'free',
    canReserve: isInGame,
  };
}

/**
 * The players in the same order, but those who are online before all others. A list that stays on the screen gives
 * `places`, so that nobody moves from under a finger: whoever comes is placed behind them, and whoever goes stays.
 */
export function onlineFirst<Player extends { roleId: string; status: string }>(
  players: readonly Player[],
  places = new Map<string, number>(),
): Player[] {
  for (const { roleId, status } of players)
    if (presenceStatusInfo(status).isOnline && !places.has(roleId)) places.set(roleId, places.size);
  const placeOf = ({ roleId }: Player) => places.get(roleId) ?? places.size;
  return players.toSorted((one, other) => placeOf(one) - placeOf(other));
}

/** Bots, the system and players without an account have ids in other formats. */
export function isPlayerRoleId(roleId: string): boolean {
  return /^\d+$/.test(roleId);
}
