import { applyCc } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { applyBuff } from '#core/content/buffs/apply-buff';
import type { MonsterTick } from '#core/jungle/monster/monster-tick';
import { distSq } from '#core/kernel/geometry';
import type { AreaEffect, AreaShape } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';

/*
 * Special attacks of monsters: an area on the ground is marked first, then every hero still inside is hit.
 * Nothing happens if the monster has died or reset by then.
 */

export interface TelegraphedHit {
  /** Identifies the attack for clients and bots. */
  readonly key: string;
  readonly shape: AreaShape;
  readonly radius: number;
  readonly coneAngleRad?: number;
  readonly length?: number;
  readonly halfWidth?: number;
  readonly followsMonster?: boolean;
  readonly delaySec: number;
  readonly durationSec: number;
  /** Interval between repeated hits while it lasts; hits once when absent. */
  readonly beatSec?: number;
  readonly damage: number | GrowingDamage;
  readonly damageType: 'physical' | 'magical';
  /** Heroes closer to the monster than this are not hit. */
  readonly innerRadius?: number;
  /** Effects on heroes who survive the damage. */
  readonly aftermath?: readonly Aftermath[];
  /** Runs after the hit, even if no hero was hit. */
  readonly onLanded?: (strike: Strike) => void;
}

/** Damage that increases with match time. */
export interface GrowingDamage {
  readonly base: number;
  /** Minute from which it increases; from the start when absent. */
  readonly fromMinute?: number;
  readonly perMinute: number;
  readonly most: number;
}

/** A telegraphed attack at the moment it hits. */
export interface Strike {
  monster: Unit;
  area: AreaEffect;
  primitives: SkillPrimitives;
  primCtx: PrimCtx;
  damageCtx: DamageCtx;
}

export type Aftermath = (hero: Unit, strike: Strike) => void;

/** Position and direction of the warning. */
export interface TelegraphPlace {
  x: number;
  y: number;
  dirX?: number;
  dirY?: number;
}

const ONCE_SEC = 0.5;

export function telegraphHit(
  monster: Unit,
  hit: TelegraphedHit,
  place: TelegraphPlace,
  tick: Pick<MonsterTick, 'primitives' | 'primCtx' | 'damageCtx'>,
): AreaEffect {
  const { primitives, primCtx, damageCtx } = tick;
  return primitives.spawnArea(primCtx, {
    ownerId: monster.id,
    team: 'neutral',
    key: hit.key,
    shape: hit.shape,
    x: place.x,
    y: place.y,
    dirX: place.dirX,
    dirY: place.dirY,
    radius: hit.radius,
    coneAngleRad: hit.coneAngleRad,
    length: hit.length,
    halfWidth: hit.halfWidth,
    delaySec: hit.delaySec,
    durationSec: hit.durationSec,
    tickIntervalSec: hit.beatSec ?? ONCE_SEC,
    followOwner: hit.followsMonster,
    targetFilter: 'all',
    onTick: (units, area) => {
      if (!monster.alive || monster.monsterData?.resetting) return;
      const strike: Strike = { monster, area, primitives, primCtx, damageCtx };
      for (const unit of units) if (isHit(unit, hit, monster)) strikeHero(unit, hit, strike);
      hit.onLanded?.(strike);
    },
  });
}

function isHit(unit: Unit, { innerRadius = 0 }: TelegraphedHit, monster: Unit): boolean {
  if (unit.kind !== 'hero' || !unit.alive) return false;
  return distSq(unit.x, unit.y, monster.x, monster.y) >= innerRadius * innerRadius;
}

function strikeHero(hero: Unit, hit: TelegraphedHit, strike: Strike): void {
  applyDamage(strike.damageCtx, {
    source: strike.monster,
    target: hero,
    amount: damageAt(hit.damage, strike.damageCtx.timeSec),
    damageType: hit.damageType,
    isAoE: true,
    canCrit: false,
  });
  if (!hit.aftermath) return;
  for (const follow of hit.aftermath) if (hero.alive) follow(hero, strike);
}

function damageAt(damage: TelegraphedHit['damage'], timeSec: number): number {
  if (typeof damage === 'number') return damage;
  const { base, fromMinute = 0, perMinute, most } = damage;
  return Math.min(most, base + perMinute * Math.max(0, timeSec / 60 - fromMinute));
}

// ---------------------------------------------------------------- effects after a hit

export function slows(key: string, magnitude: number, duration: number): Aftermath {
  return (hero, { monster, damageCtx }) => {
    applyCc(hero, { type: 'slow', duration, magnitude, sourceId: monster.id, key }, damageCtx.timeSec);
  };
}

export function stuns(key: string, duration: number): Aftermath {
  return (hero, { monster, damageCtx }) => {
    applyCc(hero, { type: 'stun', duration, sourceId: monster.id, key }, damageCtx.timeSec);
  };
}

export function knocksUp(durationSec: number): Aftermath {
  return (hero, { monster, primitives, primCtx }) => {
    primitives.applyDisplace(primCtx, hero, { mode: 'knockup', durationSec, sourceId: monster.id });
  };
}

/** Knocks heroes back: away from the monster, away from the centre of the area, or along its direction. */
export function knocksBack(
  distance: number,
  durationSec: number,
  from: 'monster' | 'centre' | 'aim' = 'monster',
): Aftermath {
  return (hero, { monster, area, primitives, primCtx }) => {
    const centre = from === 'centre' ? area : monster;
    primitives.applyDisplace(primCtx, hero, {
      mode: 'knockback',
      dirX: from === 'aim' ? area.dirX : hero.x - centre.x,
      dirY: from === 'aim' ? area.dirY : hero.y - centre.y,
      distance,
      durationSec,
      sourceId: monster.id,
    });
  };
}

/** Magic damage once a second, three times. */
export function burns(key: string, damagePerTick: number): Aftermath {
  return (hero, { monster, damageCtx }) => {
    const now = damageCtx.timeSec;
    applyBuff(hero, {
      key,
      sourceId: monster.id,
      now,
      duration: 3.05,
      dot: { interval: 1, nextTickAt: now + 1, damagePerTick, damageType: 'magical', remainingTicks: 3 },
    });
  };
}

export function shredsArmor(key: string, armorShredFlat: number, duration: number): Aftermath {
  return (hero, { monster, damageCtx }) => {
    applyBuff(hero, {
      key,
      sourceId: monster.id,
      now: damageCtx.timeSec,
      duration,
      modifiers: { armorShredFlat },
    });
  };
}
