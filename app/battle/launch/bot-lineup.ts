import { countMisfits, inFittingOrder, lanesFor } from '#app/battle/launch/fitting-order';
import { botNameAt } from '#battle/host/bot-names';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { SeededRandom } from '#core/kernel/random-streams';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { teamLanesOn } from '#shared/lanes/lane-defaults';
import { translate } from '#shared/text/translate';

export const ROSTER: readonly string[] = UI_HEROES.map(({ id }) => id);
export const LOCAL_PLAYER_ID = 'local_me';

const FULL_SIDE = 5;
const BOT_BANS = 5;

export interface Lineup {
  allyHeroes: string[];
  enemyHeroes: string[];
  /** In the order of the seats. */
  allyLanes: SeatRole[];
  enemyLanes: SeatRole[];
}

/** Everything that the choice of the bots' heroes depends on. */
export interface LineupChoice {
  modeId: string;
  heroId: string;
  lane: SeatRole;
  bans: readonly string[];
  /** All heroes in the order in which they are assigned in this match. */
  roster: readonly string[];
}

/** Number of seats filled here. In larger matches, the host chooses the remaining heroes itself. */
function sideSizeOf(modeId: string): number {
  const { isTrainingMode, teamSize } = getModeRules(modeId);
  return isTrainingMode ? 1 : Math.min(FULL_SIDE, teamSize);
}

/** Returns the player's ban and the bots' bans. */
export function bansAfter(heroId: string, roster: readonly string[]): string[] {
  const others = roster.filter((id) => id !== heroId);
  return [heroId, ...others.slice(0, Math.max(0, Math.min(BOT_BANS, others.length - 1)))];
}

export function fillBotLineup(choice: LineupChoice): Lineup {
  const { allyHeroes, enemyHeroes } = heroesOf(choice);
  const lanes = teamLanesOn(getModeRules(choice.modeId).mapVariant).slice(0, enemyHeroes.length);
  const freeLanes = lanes.filter((lane) => lane !== choice.lane);
  return {
    allyHeroes,
    enemyHeroes,
    allyLanes: lanesFor(allyHeroes, freeLanes),
    enemyLanes: lanesFor(enemyHeroes, lanes),
  };
}

function heroesOf({ modeId, heroId, bans, roster }: LineupChoice) {
  const size = sideSizeOf(modeId);
  const open = roster.filter((id) => !bans.includes(id));
  const free = open.filter((id) => id !== heroId);
  if (getModeRules(modeId).isCloneMode)
    return { allyHeroes: Array(size - 1).fill(heroId), enemyHeroes: Array(size).fill(free[0] ?? heroId) };
  // After many bans, both sides may have the same hero.
  const enemies = new Set([...free.slice(size - 1, 2 * size - 1), ...open]);
  return {
    allyHeroes: [...free, ...open].slice(0, size - 1),
    enemyHeroes: [...enemies, ...open].slice(0, size),
  };
}

/** Sorts the roster so that every bot gets a hero who can play its lane, and two teams of five are about even. */
export function orderRoster(
  roster: readonly string[],
  choiceFor: (roster: readonly string[]) => LineupChoice,
  random: SeededRandom,
): string[] {
  const faultsOf = (order: readonly string[]) => {
    const choice = choiceFor(order);
    const lineup = fillBotLineup(choice);
    const { allyHeroes, allyLanes, enemyHeroes, enemyLanes } = lineup;
    const misfits = countMisfits(allyHeroes, allyLanes) + countMisfits(enemyHeroes, enemyLanes);
    const lead = leadOf(choice.heroId, lineup);
    const unevenness = enemyHeroes.length === FULL_SIDE ? Math.max(-lead, lead - 1) : 0;
    // No difference in strength counts as much as a hero on a wrong lane.
    return misfits + unevenness / 100;
  };
  return inFittingOrder(roster, faultsOf, random);
}

/**
 * Heroes with whom bots win clearly more or fewer matches than with others, in most modes for teams of five, as
 * `tools/balance.ts --minutes 45` shows: in 5v5, six of seven with 3, and two of three with 1. In smaller teams, other
 * heroes are strong.
 */
const STRENGTHS: ReadonlyMap<string, number> = new Map([
  ['pk_jianxian', 3],
  ['kazim', 1],
  ['libai', -1],
  ['lyra', -1],
]);

/**
 * How far the player's team is ahead. A strong hero of his own is his advantage, but his mates make up for a weak one,
 * unless they are its clones.
 */
export function leadOf(
  heroId: string,
  { allyHeroes, enemyHeroes }: Pick<Lineup, 'allyHeroes' | 'enemyHeroes'>,
): number {
  const mates = allyHeroes.filter((id) => id !== heroId);
  const own = mates.length > 0 ? Math.min(0, strengthOf([heroId])) : 0;
  return own + strengthOf(mates) - strengthOf(enemyHeroes);
}

/** Clones count once. */
function strengthOf(heroIds: readonly string[]): number {
  return [...new Set(heroIds)].reduce((sum, heroId) => sum + (STRENGTHS.get(heroId) ?? 0), 0);
}

/** Places are counted from 0 in each team. The player has the first place of the blue team. */
export function botSeat(side: PlayTeam, place: number): { playerId: string; name: string } {
  return { playerId: `${side}_ai_${place}`, name: translate(botNameAt(place, side === 'red')) };
}
