import { useLobby } from '#app/shell/lobby-model';
import type { SeatRole } from '#core/model/systems';
import { DAY_MS } from '#shared/economy/economy-day';
import type { PartyMember, PartyState } from '#shared/lobby/lobby-records';
import { deviceModeOf } from '#shared/lobby/match-modes';
import { getGameMode, isOpenAt } from '#shared/matchmaking/game-modes';
import { RANKED_CONFIG, UNRANKED_TIER_INDEX } from '#shared/matchmaking/ranked-config';
import { formatDate } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

const A_SUNDAY = 3 * DAY_MS;
const WEEKDAY = { weekday: 'short', timeZone: 'UTC' } as const;

/** Whether the party has to wait for the member, who is disconnected or still in a match. */
export function isAbsent({ status }: Pick<PartyMember, 'status'>): boolean {
  return status === 'offline' || status === 'in_match';
}

export function isFull({ members, maxSize }: Pick<PartyState, 'members' | 'maxSize'>): boolean {
  return members.length >= maxSize;
}

/**
 * Whether others would wait while the player fights the bots of this mode alone: mates of his party, or anybody in his
 * room. While his party searches, they wait for the search, and not for him.
 */
export function keepsMatesWaiting(modeId: string): boolean {
  const { party, customRoom, roleId, queue, line } = useLobby.getState();
  // Training only passes the time.
  if (!deviceModeOf(modeId)) return false;
  if (customRoom) return customRoom.members.some(({ playerId, away }) => playerId !== roleId && !away);
  const mates = party?.members.filter((member) => member.roleId !== roleId) ?? [];
  return line === 'connected' && !queue && !mates.every(isAbsent);
}

/** Returns the reason why a party cannot join the queue, or undefined. */
export function partyRefusal({
  modeId,
  members,
}: Pick<PartyState, 'modeId' | 'members'>): string | undefined {
  // Without a line, an absent member may be back unheard. Queueing connects again, and the server checks.
  const absent = useLobby.getState().line !== 'closed' && members.find(isAbsent);
  if (absent)
    return absent.status === 'offline'
      ? say(`${absent.name} 暂时掉线，请稍候`, `${absent.name} has lost the connection. Wait a moment.`)
      : say(`${absent.name} 仍在对局中`, `${absent.name} is still in a match`);
  const mode = getGameMode(modeId);
  const { minLevel = 0, queue, schedule = [] } = mode ?? {};
  if (mode && !isOpenAt(mode, Date.now() + useLobby.getState().dateOffsetMs)) {
    const days = schedule.map((day) => formatDate(A_SUNDAY + day * DAY_MS, WEEKDAY));
    return say(
      `该模式仅在${days.join('、')}开放（北京时间）`,
      `This mode is only open on ${days.join(', ')} (Beijing time)`,
    );
  }
  const tooLow = members
    .filter(({ level }) => minLevel > 1 && (level ?? 0) < minLevel)
    .map(({ name, level }) => `${name}(Lv.${level ?? '?'})`);
  if (tooLow.length > 0)
    return say(
      `需 Lv.${minLevel} 解锁：${tooLow.join('、')} 等级不足`,
      `Needs Lv.${minLevel}: ${tooLow.join(', ')}`,
    );
  if (queue !== 'ranked' || members.length === 1) return undefined;
  if (modeId === 'ranked_5v5' && members.length === 4)
    return say(
      '5v5 排位赛禁止 4 人组队，请再邀 1 位道友五排，或 1–3 人开黑',
      'Ranked 5v5 takes no party of four',
    );
  const tiers = members.map(({ rank }) => rank?.tierIndex ?? UNRANKED_TIER_INDEX);
  const highest = Math.max(...tiers);
  if (highest >= RANKED_CONFIG.soloOnlyFromTierIndex)
    return say('大乘 / 仙尊境界严格单排，无法组队参与排位', 'The two highest ranks queue alone');
  if (highest >= RANKED_CONFIG.duoOnlyFromTierIndex)
    return members.length > 2
      ? say('渡劫境界仅限单排或双排（且胜点差 ≤ 200）', 'Tribulation queues alone or in twos, within 200 LP')
      : undefined;
  if (highest - Math.min(...tiers) > RANKED_CONFIG.partyMaxTierGap)
    return say(
      '队伍境界跨度超过 1 个大境界，无法开启多人排位',
      'Your ranks are too far apart for a ranked party',
    );
  return undefined;
}

/** Players can choose two lanes. A third one replaces the one chosen first. */
export function toggleLane(lanes: readonly SeatRole[], lane: SeatRole): SeatRole[] {
  return lanes.includes(lane) ? lanes.filter((held) => held !== lane) : [...lanes.slice(-1), lane];
}
