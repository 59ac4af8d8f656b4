import { attackLandTime, gapTo, lastHitDamageOn } from '#core/bots/fight/attack-damage';
import type { HitTimeline } from '#core/bots/lane/hit-timeline';
import { predictIncomingDamage } from '#core/bots/lane/last-hit';
import { isUnderEnemyTurret, type WaveView } from '#core/bots/lane/wave-view';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist, isWithin } from '#core/kernel/geometry';
import { TICK_DT } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** The expected fate of an enemy minion. Times are seconds from now; infinite if unknown. */
export interface Creep {
  minion: Unit;
  /** Damage of one attack of the hero. */
  hit: number;
  /** Time until the hero is in range, and the earliest time at which an attack can hit. */
  walkSec: number;
  landSec: number;
  /** From `ripeSec` on one attack of the hero kills it; at `deadSec` it dies by other damage. */
  ripeSec: number;
  deadSec: number;
  /** When it could be killed if the hero attacks it once before; it would then be dead at `ripeSec`. */
  softenedRipeSec: number;
  /** Whether neither an enemy turret nor a stronger opponent protects it. */
  isSafe: boolean;
  /** Whether the attacker would stand under a busy enemy turret, or in front of the allied minions. */
  isExposed: boolean;
}

/** Factor on the hero's own damage, because the estimate may be slightly too high. */
const SURE = 0.985;
/** Another hit expected this shortly before the hero's own may also land after it. */
const LATE_BLOW_SEC = 0.5 * TICK_DT;
const FORESIGHT_SEC = 4;

const creeps: Creep[] = [];
const records: Creep[] = [];

/** Predicts how the enemy minions of the wave will die. The list is reused by the next call. */
export function forecastCreeps(context: BotActionContext, view: WaveView): readonly Creep[] {
  const { hero } = context;
  const { stats, autoAttack } = hero;
  const struckId = findStruckId(context);
  creeps.length = 0;
  for (let i = 0; i < view.enemies.length; i++) {
    const minion = view.enemies[i]!;
    const hit = SURE * lastHitDamageOn(hero, minion);
    const hp = minion.id === struckId ? minion.hp - hit : minion.hp;
    const blows = predictHits(context, view, minion);
    const landSec = attackLandTime(hero, minion);
    if (minion.id === struckId && blows.timeOf(hp) <= TICK_DT) continue;
    records[creeps.length] ??= createCreep(minion);
    const creep = records[creeps.length]!;
    creep.minion = minion;
    creep.hit = hit;
    creep.walkSec = Math.max(0, gapTo(hero, minion)) / Math.max(1, stats.ms);
    creep.landSec = Math.max(creep.walkSec, autoAttack.cooldownRemaining - TICK_DT) + landSec;
    creep.ripeSec = blows.timeOf(hp - hit);
    creep.deadSec = blows.timeOf(hp);
    creep.softenedRipeSec = blows.timeOf(hp - 2 * hit);
    judgeSpot(context, view, creep);
    creeps.push(creep);
  }
  return creeps;
}

/** Tolerance for the distance, because minions move. */
const DOUBT_SEC = 2 * TICK_DT;
const DOUBTFUL_WALK = 0.5;

/** Whether an attack started now would kill it. */
export function isReadyForLastHit({ minion, ripeSec, landSec, walkSec }: Creep): boolean {
  const isStill = walkSec === 0 && minion.vx === 0 && minion.vy === 0;
  const doubtSec = isStill ? 0 : DOUBT_SEC + DOUBTFUL_WALK * walkSec;
  return ripeSec + LATE_BLOW_SEC + doubtSec <= landSec;
}

/** A time window shorter than this is not worth a preparing attack. */
export const NARROW_SEC = 0.05;

/** Whether it drops from too much health for a last hit to dead within one hit. */
export function dropsWithinOneHit({ ripeSec, deadSec }: Creep): boolean {
  return ripeSec > 0 && deadSec - ripeSec < NARROW_SEC;
}

/** The result is reused by the next call. */
export function predictHits(
  { world, team, tier }: BotActionContext,
  { turret, own }: WaveView,
  minion: Unit,
): HitTimeline {
  return predictIncomingDamage(world, minion, team, turret, FORESIGHT_SEC, own, tier.lastHitRate).blows;
}

function createCreep(minion: Unit): Creep {
  const times = { walkSec: 0, landSec: 0, ripeSec: 0, deadSec: 0, softenedRipeSec: 0 };
  return { minion, hit: 0, ...times, isSafe: true, isExposed: false };
}

/** The target of the hero's attack that is still in flight. */
function findStruckId({ world, hero }: BotActionContext): number | undefined {
  const { missiles } = world.primitives;
  for (let i = 0; i < missiles.length; i++) {
    const { ownerId, alive, attackInstance, targetId } = missiles[i]!;
    if (ownerId === hero.id && alive && attackInstance) return targetId;
  }
  return undefined;
}

const INSIDE_REACH = 15;
const BRAWL_RADIUS = 380;
/** Distance within which minions prefer other minions as targets over a hero. */
const COVER_RADIUS = 600;

/** Evaluates the position from which the hero would attack the minion. */
function judgeSpot(context: BotActionContext, view: WaveView, creep: Creep): void {
  const { hero, isUnsafeUnderEnemyTurret } = context;
  const { minion } = creep;
  const reach = hero.stats.range + hero.radius + minion.radius - INSIDE_REACH;
  const share = Math.min(1, reach / Math.max(1, dist(hero.x, hero.y, minion.x, minion.y)));
  const x = minion.x + (hero.x - minion.x) * share;
  const y = minion.y + (hero.y - minion.y) * share;
  const isUnderTurret = isUnderEnemyTurret(view, hero, x, y);
  const { bully } = view;
  const isBrawl = bully !== undefined && share < 1 && dist(bully.x, bully.y, x, y) <= BRAWL_RADIUS;
  creep.isSafe = !isBrawl && (!isUnderTurret || (!view.avoidsTurret && !isUnsafeUnderEnemyTurret(x, y)));
  let isCovered = view.turret !== undefined;
  for (let i = 0; i < view.own.length && !isCovered; i++)
    isCovered = isWithin(view.own[i]!, minion, COVER_RADIUS);
  creep.isExposed = isUnderTurret || !isCovered;
}
