import { heroMark } from '#core/bots/awareness/bot-memory';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { type Creep, dropsWithinOneHit, isReadyForLastHit } from '#core/bots/lane/creep-forecast';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The minions that a laner can last-hit, now or soon. */
export interface LastHits {
  creeps: readonly Creep[];
  /** Can be killed by an attack started now. */
  due: Creep | undefined;
  /** Will die before the hero can attack it. */
  lost: Creep | undefined;
  /** The next one that can be last-hit later. */
  next: Creep | undefined;
  /** Seconds during which the laner can do something else without missing a last hit. */
  freeSec: number;
}

const found: LastHits = { creeps: [], due: undefined, lost: undefined, next: undefined, freeSec: 0 };

/** Maximum walking time to a minion, in seconds. */
const LONGEST_WALK_SEC = 1.7;
/** Value used for minions that nobody is attacking. */
const PATIENCE_SEC = 6;

/**
 * Determines the order in which minions should be killed. The result is reused by the next call. Runs on
 * every turn of every laner and allocates nothing.
 */
export function findLastHits(context: BotActionContext, creeps: readonly Creep[]): LastHits {
  const { world, hero, tier } = context;
  const period = 1 / Math.max(0.25, hero.stats.as);
  found.creeps = creeps;
  found.due = undefined;
  found.lost = undefined;
  found.next = undefined;
  found.freeSec = Number.POSITIVE_INFINITY;
  for (let i = 0; i < creeps.length; i++) {
    const creep = creeps[i]!;
    if (creep.ripeSec === Number.POSITIVE_INFINITY) continue;
    if (!seesLastHit(world, hero, creep.minion, tier)) continue;
    if (creep.landSec > creep.deadSec || !creep.isSafe || dropsWithinOneHit(creep)) {
      if (!found.lost || creep.deadSec < found.lost.deadSec) found.lost = creep;
      continue;
    }
    found.freeSec = Math.min(found.freeSec, creep.deadSec - creep.landSec);
    if (isReadyForLastHit(creep) && creep.walkSec <= LONGEST_WALK_SEC) {
      if (!found.due || comesFirst(creep, found.due, period)) found.due = creep;
    } else if (!found.next || creep.deadSec < found.next.deadSec) {
      found.next = creep;
    }
  }
  const { due, next } = found;
  if (due && next && isWorthWaitingFor(next, due, period)) found.due = undefined;
  return found;
}

/** Prefers the more urgent minion or, if only one of two can be killed, the more valuable one. */
function comesFirst(creep: Creep, other: Creep, period: number): boolean {
  const isEitherOr = Math.max(creep.deadSec, other.deadSec) < creep.landSec + period;
  const gain = creepValue(creep.minion) - creepValue(other.minion);
  if (isEitherOr && gain !== 0) return gain > 0;
  return urgency(creep) < urgency(other);
}

function urgency({ deadSec, walkSec }: Creep): number {
  return Math.min(deadSec, PATIENCE_SEC) + walkSec;
}

/** Whether to delay an attack that can wait in favour of a minion that cannot. */
function isWorthWaitingFor(next: Creep, due: Creep, period: number): boolean {
  if (next.deadSec >= next.landSec + period || next.walkSec > LONGEST_WALK_SEC) return false;
  return due.deadSec > next.ripeSec + period || creepValue(next.minion) > creepValue(due.minion);
}

const BIG_MINIONS: ReadonlySet<MinionType> = new Set<MinionType>(['cannon', 'warlord', 'super']);
const BIG_VALUE = 340;
const PLAIN_VALUE = 120;

export function isBigMinion({ minionData }: Unit): boolean {
  return minionData !== undefined && BIG_MINIONS.has(minionData.minionType);
}

export function creepValue(minion: Unit): number {
  return isBigMinion(minion) ? BIG_VALUE : PLAIN_VALUE;
}

const MOST_CERTAIN = 0.995;

let stream: World['rng']['ai'];
const drawRoll = (): number => stream.next();

/**
 * Decided once for each hero and minion: the bot either takes this last hit if possible, or never notices
 * it.
 */
export function seesLastHit({ rng }: World, hero: Unit, minion: Unit, tier: BotDifficultyProfile): boolean {
  const bonus = isBigMinion(minion) ? tier.lastHitCannonBonus : 0;
  stream = rng.ai;
  const roll = heroMark(minion, '_lhRoll_', hero.id, drawRoll);
  return roll <= Math.min(MOST_CERTAIN, tier.lastHitRate + bonus);
}
