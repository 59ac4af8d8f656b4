import { attackLandTime, gapTo, lastHitDamageOn } from '#core/bots/fight/attack-damage';
import type { BlowTimeline } from '#core/bots/lane/blow-timeline';
import { predictIncomingDamage } from '#core/bots/lane/last-hit';
import { isUnderEnemyTurret, type WaveView } from '#core/bots/lane/wave-view';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist, isWithin } from '#core/kernel/geometry';
import { TICK_DT } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** What will become of an enemy minion, in seconds from now; infinite where nobody can tell yet. */
export interface Creep {
  minion: Unit;
  /** Of one attack of the hero. */
  hit: number;
  /** Until the hero has it in reach, and until an attack lands at the earliest. */
  walkSec: number;
  landSec: number;
  /** From then on one attack kills it; then others do. */
  ripeSec: number;
  deadSec: number;
  /** After one more attack of the hero it would be ripe then, and dead at `ripeSec`. */
  softenedRipeSec: number;
  /** Neither an enemy turret nor a stronger opponent guards it. */
  isSafe: boolean;
  /** Whoever attacks it stands under an enemy turret that others keep busy, or ahead of the own minions. */
  isExposed: boolean;
}

/** The estimate of the own damage may be a little high. */
export const SURE = 0.985;
/** A blow that is expected this shortly before the own one may come after it. */
export const LATE_BLOW_SEC = 0.5 * TICK_DT;
const FORESIGHT_SEC = 4;

const creeps: Creep[] = [];
const records: Creep[] = [];

/** The wave as the laner expects it to die. The list holds until the next call: no allocation. */
export function forecastCreeps(context: BotActionContext, view: WaveView): readonly Creep[] {
  const { hero } = context;
  const { stats, autoAttack } = hero;
  const struckId = findStruckId(context);
  creeps.length = 0;
  for (let i = 0; i < view.enemies.length; i++) {
    const minion = view.enemies[i]!;
    const hit = SURE * lastHitDamageOn(hero, minion);
    const hp = minion.id === struckId ? minion.hp - hit : minion.hp;
    const blows = predictBlows(context, view, minion);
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

/** The way may be shorter than it looks, for minions move. */
const DOUBT_SEC = 2 * TICK_DT;
const DOUBTFUL_WALK = 0.5;

/** An attack that begins now finds it weak enough. */
export function isRipe({ minion, ripeSec, landSec, walkSec }: Creep): boolean {
  const isStill = walkSec === 0 && minion.vx === 0 && minion.vy === 0;
  const doubtSec = isStill ? 0 : DOUBT_SEC + DOUBTFUL_WALK * walkSec;
  return ripeSec + LATE_BLOW_SEC + doubtSec <= landSec;
}

/** Nobody hits a creep that is ripe for less. */
export const NARROW_SEC = 0.05;

/** It goes from too healthy to dead at one stroke. */
export function isSudden({ ripeSec, deadSec }: Creep): boolean {
  return ripeSec > 0 && deadSec - ripeSec < NARROW_SEC;
}

/** Holds until the next prediction. */
export function predictBlows(
  { world, team, tier }: BotActionContext,
  { turret, own }: WaveView,
  minion: Unit,
): BlowTimeline {
  return predictIncomingDamage(world, minion, team, turret, FORESIGHT_SEC, own, tier.lastHitRate).blows;
}

function createCreep(minion: Unit): Creep {
  const times = { walkSec: 0, landSec: 0, ripeSec: 0, deadSec: 0, softenedRipeSec: 0 };
  return { minion, hit: 0, ...times, isSafe: true, isExposed: false };
}

/** Whom the hero's last attack still flies at. */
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
/** Minions look so far for other minions before they turn on a hero. */
const COVER_RADIUS = 600;

/** What it means to stand where the hero would attack the creep from. */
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
  creep.isSafe = !isBrawl && (!isUnderTurret || (!view.shunsTurret && !isUnsafeUnderEnemyTurret(x, y)));
  let isCovered = view.turret !== undefined;
  for (let i = 0; i < view.own.length && !isCovered; i++)
    isCovered = isWithin(view.own[i]!, minion, COVER_RADIUS);
  creep.isExposed = isUnderTurret || !isCovered;
}
