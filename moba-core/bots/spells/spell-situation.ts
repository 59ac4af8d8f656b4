import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { canHeroSeePoint } from '#core/bots/awareness/enemies/perception';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { dist } from '#core/kernel/geometry';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Missile } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The bot that considers using a summoner spell, and the heroes nearby. */
export interface SpellSituation {
  readonly world: BotWorld;
  readonly seat: BotSeat;
  readonly hero: Unit;
  readonly allies: readonly Unit[];
  readonly humanAllyIds: ReadonlySet<number>;
  readonly visibleEnemies: readonly Unit[];
  /** The enemy that the bot is fighting. */
  readonly target: Unit | undefined;
  readonly tier: BotDifficultyProfile;
  readonly takeover: boolean;
  readonly order: MacroOrder;
  readonly nearest: Unit | undefined;
  /** Infinite if no enemy is visible. */
  readonly nearestDistance: number;
  readonly enemyCount: number;
  /** Includes the hero. */
  readonly friendCount: number;
  readonly health: number;
}

/** The target of a spell. */
export type SpellAim =
  | { targetKind: 'none' }
  | { targetKind: 'unit'; targetId: number }
  | { targetKind: 'point'; x: number; y: number };

export const ON_THE_SPOT: SpellAim = { targetKind: 'none' };

/** Whether and how to use a ready spell now. */
export type SpellRule = (situation: SpellSituation) => SpellAim | undefined;

export function isNovice({ id }: BotDifficultyProfile): boolean {
  return id === 'novice';
}

/** Beginners often miss the right moment; only they use a random number for this. */
export function noticesRightMoment({ world, tier }: SpellSituation, noviceChance: number): boolean {
  return !isNovice(tier) || world.rng.ai.next() < noviceChance;
}

// ---------------------------------------------------------------- crowd control on the hero

const CC_MASK_CLEANSABLE =
  CC_FLAGS.stun |
  CC_FLAGS.root |
  CC_FLAGS.charm |
  CC_FLAGS.polymorph |
  CC_FLAGS.fear |
  CC_FLAGS.taunt |
  CC_FLAGS.sleep |
  CC_FLAGS.freeze |
  CC_FLAGS.blind;

export function isCleansable({ ccMask }: Unit): boolean {
  return (ccMask & CC_MASK_CLEANSABLE) !== 0;
}

/** Records since when the hero has had crowd control that can be cleansed. */
export function noteControl({ timeSec }: World, hero: Unit): void {
  const memory = botMemory(hero);
  if (!isCleansable(hero)) memory._cleanseCcSeenAt = undefined;
  else memory._cleanseCcSeenAt ??= timeSec;
}

// ---------------------------------------------------------------- damage to the hero

const JUST_HIT_SEC = 1.25;

/** Whether an enemy hero has just harmed the hero. */
export function isHit({ world, hero }: SpellSituation): boolean {
  return world.timeSec - hero.lastHeroDamageTakenAt < JUST_HIT_SEC;
}

export function isIgnited({ buffs }: Unit): boolean {
  return buffs.some(({ key }) => key.startsWith('s_ignite_'));
}

export function isUnderTurretFire({ world, hero }: SpellSituation): boolean {
  const { id, team } = hero;
  return world.primitives.missiles.some(
    (missile) => missile.alive && missile.isTurretShot && missile.team !== team && missile.targetId === id,
  );
}

const HOMING_SEC = 0.45;
const LINE_SEC = 0.4;
const SIDE_MARGIN = 18;

/** Whether a visible missile is about to hit the hero. */
export function isAboutToBeHit(world: World, hero: Unit): boolean {
  return world.primitives.missiles.some(
    (missile) =>
      missile.alive &&
      missile.team !== hero.team &&
      willHitSoon(missile, hero) &&
      canHeroSeePoint(world, hero, missile),
  );
}

function willHitSoon(missile: Missile, { id, x, y, radius }: Unit): boolean {
  const speed = Math.max(1, missile.speed);
  const offsetX = x - missile.x;
  const offsetY = y - missile.y;
  if (missile.kind === 'homing') {
    return missile.targetId === id && dist(missile.x, missile.y, x, y) / speed <= HOMING_SEC;
  }
  if (missile.kind !== 'line') return false;
  const ahead = offsetX * missile.dirX + offsetY * missile.dirY;
  if (ahead <= 0 || ahead > missile.maxDist - missile.traveled || ahead / speed > LINE_SEC) return false;
  const aside = Math.abs(offsetY * missile.dirX - offsetX * missile.dirY);
  return aside <= missile.radius + radius + SIDE_MARGIN;
}
