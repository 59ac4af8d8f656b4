import { heroMark } from '#core/bots/awareness/bot-memory';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { predictIncomingDamage } from '#core/bots/behaviours/lane/last-hit';
import type { WaveView } from '#core/bots/behaviours/lane/wave-view';
import { attackLandTime, heroAttackDamageOn } from '#core/bots/behaviours/toolkit/attack-damage';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { dist } from '#core/kernel/geometry';
import type { MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The creeps that a laner can take, now or soon. */
export interface LastHits {
  /** Falls to an attack that begins now. */
  due: Unit | undefined;
  /** Dies before an attack could land on it. */
  lost: Unit | undefined;
  /** The first that will be ripe later, and in how many seconds the attack has to land. */
  next: Unit | undefined;
  nextIn: number;
  /** Seconds until the first creep is lost that the laner means to take; an attack on anything else must be over by then. */
  freeSec: number;
}

const found: LastHits = {
  due: undefined,
  lost: undefined,
  next: undefined,
  nextIn: 0,
  freeSec: 0,
};

/** How far a laner walks for a creep, in seconds. */
const LONGEST_WALK_SEC = 1.2;
/** The estimate of the own damage may be a little high. */
export const SURE = 0.985;
/** A blow that is expected this shortly before the own one may come after it. */
export const LATE_BLOW_SEC = 0.05;
/** Minions that have nobody else left join in. */
const FOCUS = 1.1;
/** Share of the chances that a quick eye misses which a laner sees when it thinks about the wave. */
const SECOND_LOOK = 0.5;
const URGENT = 1000;
const PATIENCE_SEC = 10;

/**
 * Looks through the minions for those that an attack would kill when it lands. The answer holds until the next call;
 * this runs on every turn of every laner and allocates nothing.
 */
export function findLastHits(context: BotActionContext, view: WaveView): LastHits {
  const { world, hero, tier } = context;
  const { stats, autoAttack, radius } = hero;
  const period = 1 / Math.max(0.25, stats.as);
  found.due = undefined;
  found.lost = undefined;
  found.next = undefined;
  found.nextIn = Number.POSITIVE_INFINITY;
  found.freeSec = Number.POSITIVE_INFINITY;
  let dueScore = Number.NEGATIVE_INFINITY;
  let dueLife = 0;
  for (let i = 0; i < view.enemies.length; i++) {
    const minion = view.enemies[i]!;
    const gap = dist(hero.x, hero.y, minion.x, minion.y) - stats.range - radius - minion.radius;
    const walkSec = Math.max(0, gap) / Math.max(1, stats.ms);
    if (walkSec > LONGEST_WALK_SEC) continue;
    const hit = heroAttackDamageOn(hero, minion);
    const landSec = Math.max(walkSec, autoAttack.cooldownRemaining) + attackLandTime(hero, minion);
    const dps = minion.minionData?.incomingMinionDps ?? 0;
    if (minion.hp - FOCUS * dps * (landSec + period) > hit) continue;
    const rest = minion.hp - predictDamage(context, view, minion, landSec);
    if (!isAttackSafe(context, minion)) continue;
    if (!seesLastHit(world, hero, minion, tier, SECOND_LOOK)) continue;
    if (rest <= 0) {
      found.lost = minion;
      continue;
    }

    const sureRest = minion.hp - predictDamage(context, view, minion, landSec - LATE_BLOW_SEC);
    const life = dps > 0 ? minion.hp / (FOCUS * dps) : PATIENCE_SEC;
    found.freeSec = Math.min(found.freeSec, life);
    if (sureRest > SURE * hit) {
      const ripeIn = dps > 0 ? landSec + (sureRest - hit) / dps : PATIENCE_SEC;
      if (ripeIn < found.nextIn) {
        found.next = minion;
        found.nextIn = ripeIn;
      }
      continue;
    }
    const isUrgent = life < landSec + period;
    const score = (isUrgent ? URGENT : 0) + creepValue(minion) - 10 * life - 200 * walkSec;
    if (score <= dueScore) {
      if (isUrgent) found.lost = minion;
      continue;
    }
    if (dueScore >= URGENT / 2) found.lost = found.due;
    found.due = minion;
    dueScore = score;
    dueLife = life;
  }
  // What can wait does, for a creep that cannot.
  if (found.due && found.next && found.freeSec < period && dueLife > found.nextIn + period)
    found.due = undefined;
  return found;
}

function predictDamage(
  { world, team, tier }: BotActionContext,
  { turret, own }: WaveView,
  minion: Unit,
  horizonSec: number,
): number {
  return predictIncomingDamage(world, minion, team, turret, horizonSec, own, tier.lastHitRate).exactDmg;
}

const INSIDE_REACH = 15;

/** Whether the hero can attack the minion without stepping into the reach of an enemy turret. */
export function isAttackSafe({ hero, isUnsafeUnderEnemyTurret }: BotActionContext, minion: Unit): boolean {
  const distance = dist(hero.x, hero.y, minion.x, minion.y);
  const reach = hero.stats.range + hero.radius + minion.radius - INSIDE_REACH;
  if (distance <= reach) return !isUnsafeUnderEnemyTurret(hero.x, hero.y);
  const share = reach / distance;
  return !isUnsafeUnderEnemyTurret(
    minion.x + (hero.x - minion.x) * share,
    minion.y + (hero.y - minion.y) * share,
  );
}

const BIG_MINIONS: ReadonlySet<MinionType> = new Set<MinionType>(['cannon', 'warlord', 'super']);
const BIG_VALUE = 340;
const PLAIN_VALUE = 120;

export function creepValue({ minionData }: Unit): number {
  return isBig(minionData?.minionType) ? BIG_VALUE : PLAIN_VALUE;
}

function isBig(type: MinionType | undefined): boolean {
  return type !== undefined && BIG_MINIONS.has(type);
}

const MOST_CERTAIN = 0.995;

let stream: World['rng']['ai'];
const drawRoll = (): number => stream.next();

/** Each hero is settled once for each minion: it takes that creep when it can, or never notices the chance. */
export function seesLastHit(
  { rng }: World,
  hero: Unit,
  minion: Unit,
  tier: BotDifficultyProfile,
  secondLook = 0,
): boolean {
  const bonus = isBig(minion.minionData?.minionType) ? tier.lastHitCannonBonus : 0;
  const rate = tier.lastHitRate + secondLook * (1 - tier.lastHitRate);
  stream = rng.ai;
  const roll = heroMark(minion, '_lhRoll_', hero.id, drawRoll);
  return roll <= Math.min(MOST_CERTAIN, rate + bonus);
}
