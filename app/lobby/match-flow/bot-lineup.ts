import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import { say } from '#ui/language/i18n';

export const ROSTER: readonly string[] = UI_HEROES.map(({ id }) => id);
export const LOCAL_PLAYER_ID = 'local_me';

const FULL_SIDE = 5;
const BOT_BANS = 5;

export interface Lineup {
  allyHeroes: string[];
  enemyHeroes: string[];
}

/** The seats that are prepared here; the host of a larger match chooses its line-up itself. */
export function sideSizeOf(modeId: string): number {
  const { isTrainingMode, teamSize } = getModeRules(modeId);
  return isTrainingMode ? 1 : Math.min(FULL_SIDE, teamSize);
}

/** The player's ban, and the bots' answer to it. */
export function bansAfter(heroId: string): string[] {
  const others = ROSTER.filter((id) => id !== heroId);
  return [heroId, ...others.slice(0, Math.max(0, Math.min(BOT_BANS, others.length - 1)))];
}

export function fillBotLineup(modeId: string, heroId: string, bans: readonly string[]): Lineup {
  const size = sideSizeOf(modeId);
  const open = ROSTER.filter((id) => !bans.includes(id));
  const free = open.filter((id) => id !== heroId);
  if (getModeRules(modeId).isCloneMode)
    return { allyHeroes: Array(size - 1).fill(heroId), enemyHeroes: Array(size).fill(free[0] ?? heroId) };
  // After many bans the sides share heroes.
  const enemies = new Set([...free.slice(size - 1, 2 * size - 1), ...open]);
  return {
    allyHeroes: [...free, ...open].slice(0, size - 1),
    enemyHeroes: [...enemies, ...open].slice(0, size),
  };
}

/** Counted from 0 within a side; the player has the first blue seat. */
export function botSeat(side: PlayTeam, place: number): { playerId: string; name: string } {
  const name =
    side === 'blue'
      ? say(`天庭神将 ${place}`, `Ally ${place}`)
      : say(`妖盟战将 ${place + 1}`, `Enemy ${place + 1}`);
  return { playerId: `${side}_ai_${place}`, name };
}

export function lanesFrom(myLane: SeatRole): SeatRole[] {
  return [myLane, ...LANE_ROLE_IDS.filter((lane) => lane !== myLane)];
}
