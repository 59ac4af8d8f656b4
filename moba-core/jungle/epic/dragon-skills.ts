/*
 * Carries out the dragons' attacks: the roar on waking, an element skill and a stronger signature
 * skill. The cast functions set the animation on the monster's data, then either hand an entry of
 * the hit tables to the telegraph helper, which lands it after its delay, or damage heroes at
 * once, as the roar and the thunder chain do. The element comes from the monster's data and
 * decides both the table entry and where the hit is placed. None of the functions checks whether a
 * cast is due; that is left to the caller.
 */
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield, applyHeal } from '#core/combat/heals-and-shields';
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { logMonster } from '#core/jungle/monster/monster-log';
import { turnTo } from '#core/jungle/monster/monster-motion';
import { STRIKE_SHAPES } from '#core/jungle/monster/strike-shapes';
import {
  burns,
  knocksBack,
  knocksUp,
  type Strike,
  shredsArmor,
  slows,
  stuns,
  type TelegraphedHit,
  telegraphHit,
} from '#core/jungle/monster/telegraphed-hits';
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { isOutOfPlay } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { DragonElement, TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';

// The dragons' roar, and two skills for each element.

const ROAR = {
  radius: 340,
  damage: 60,
  knockback: { distance: 130, durationSec: 0.35 },
  markerSec: 0.45,
  animationSec: 1.15,
};
const SKILL_ANIMATION_SEC = 1.15;
const SIGNATURE_ANIMATION_SEC = 1.25;

/**
 * Range decides who can be struck. The marker radius is for display and has no say in it.
 */
const CHAIN = { range: 500, targets: 3, damage: 115, markerRadius: 480, markerSec: 0.45 };
/**
 * Spread straight into the crowd control call, so the property names have to match what that call
 * expects.
 */
const CHAIN_SLOW = { key: 'dragon_thunder_slow', magnitude: 0.25, duration: 1.2 };
const METEORS = { range: 650, targets: 2 };
/**
 * The share is taken from maximum health: a dragon with 10,000 gets a shield of 600.
 */
const MOUNTAIN_SHIELD = { key: 'dragon_mountain_shield', share: 0.06, durationSec: 4 };

/** Thunder takes effect immediately, so it has no delayed hit here. */
const ELEMENT_HITS: Record<Exclude<DragonElement, 'thunder'>, TelegraphedHit> = {
  fire: {
    ...STRIKE_SHAPES.dragonFire,
    delaySec: 0.6,
    durationSec: 0.2,
    damage: 125,
    damageType: 'magical',
    aftermath: [burns('dragon_fire_burn', 20)],
  },
  mountain: {
    key: 'dragon_mountain_quake',
    shape: 'circle',
    radius: 370,
    followsMonster: true,
    delaySec: 0.65,
    durationSec: 0.2,
    damage: 130,
    damageType: 'physical',
    aftermath: [slows('dragon_mountain_slow', 0.35, 2)],
  },
  ocean: {
    key: 'dragon_ocean_surge',
    shape: 'circle',
    radius: 390,
    followsMonster: true,
    delaySec: 0.55,
    durationSec: 0.2,
    damage: 110,
    damageType: 'magical',
    aftermath: [slows('dragon_ocean_slow', 0.4, 2)],
    onLanded: drinkSurge,
  },
  cloud: {
    ...STRIKE_SHAPES.dragonGust,
    delaySec: 0.5,
    durationSec: 0.2,
    damage: 115,
    damageType: 'physical',
    onLanded: rideGust,
  },
};

/**
 * Thunder has an entry here, unlike in the table above, because its signature skill does land
 * after a delay. The fire and ocean circles are placed where heroes stand and do not follow the
 * dragon.
 */
const SIGNATURE_HITS: Record<DragonElement, TelegraphedHit> = {
  fire: {
    key: 'dragon_fire_meteors',
    shape: 'circle',
    radius: 195,
    delaySec: 0.8,
    durationSec: 0.25,
    damage: 135,
    damageType: 'magical',
    aftermath: [shredsArmor('dragon_fire_shred', 12, 3)],
  },
  mountain: {
    ...STRIKE_SHAPES.dragonSpire,
    delaySec: 0.7,
    durationSec: 0.25,
    damage: 140,
    damageType: 'physical',
    aftermath: [knocksUp(0.55)],
  },
  ocean: {
    key: 'dragon_ocean_geyser',
    shape: 'circle',
    radius: 215,
    delaySec: 0.75,
    durationSec: 0.25,
    damage: 125,
    damageType: 'magical',
    aftermath: [knocksBack(120, 0.35, 'centre'), slows('dragon_ocean_geyser_slow', 0.3, 1.5)],
  },
  cloud: {
    ...STRIKE_SHAPES.dragonCyclone,
    delaySec: 0.65,
    durationSec: 0.25,
    damage: 120,
    damageType: 'physical',
    aftermath: [knocksBack(160, 0.38, 'aim')],
  },
  thunder: {
    ...STRIKE_SHAPES.dragonThunder,
    delaySec: 0.85,
    durationSec: 0.25,
    damage: 145,
    damageType: 'magical',
    aftermath: [stuns('dragon_thunder_ring_stun', 0.55)],
  },
};

/** Knocks back everyone who woke the dragon. */
export function castDragonWakeRoar(
  monster: Unit,
  data: MonsterData,
  now: number,
  units: readonly Unit[],
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  telemetry?: TelemetrySink,
): void {
  // Records that the roar has happened. The function does not look at this flag itself, so the
  // caller must, or the dragon would roar again.
  data.wakeRoarDone = true;
  data.animAction = 'roar';
  data.animActionUntil = now + ROAR.animationSec;
  // The marker gives no warning time: the damage below falls at the same moment.
  markCircle(monster, 'dragon_wake_roar', ROAR.radius, ROAR.markerSec, primitives, primCtx);
  for (const hero of units) {
    if (!isHeroWithin(monster, hero, ROAR.radius)) continue;
    applyDamage(damageCtx, {
      source: monster,
      target: hero,
      amount: ROAR.damage,
      damageType: 'physical',
      isAoE: true,
      canCrit: false,
    });
    // A hero killed by the roar is not thrown back.
    if (!hero.alive) continue;
    // The direction is the plain offset from dragon to hero, so it points away from the dragon and
    // is not of unit length.
    primitives.applyDisplace(primCtx, hero, {
      mode: 'knockback',
      dirX: hero.x - monster.x,
      dirY: hero.y - monster.y,
      ...ROAR.knockback,
      sourceId: monster.id,
    });
  }
  telemetry?.incEnv('dragonRoars');
  logMonster(telemetry, now, monster, 'wake-up roar');
}

export function castDragonElementSkill(
  monster: Unit,
  data: MonsterData,
  aimTarget: Vec2,
  now: number,
  units: readonly Unit[],
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  telemetry?: TelemetrySink,
): void {
  // A dragon without an element fights as a fire dragon.
  const element = data.dragonElement ?? 'fire';
  data.animAction = 'cast1';
  data.animActionUntil = now + SKILL_ANIMATION_SEC;
  turnTo(monster, aimTarget);
  // Thunder is the one element missing from the table, so it takes the other branch.
  if (element in ELEMENT_HITS) {
    const hit = ELEMENT_HITS[element as keyof typeof ELEMENT_HITS];
    // The aim is worked out now, while the hit lands after its delay, so a target has that time to
    // step aside.
    telegraphHit(monster, hit, aimFrom(monster, aimTarget), { primitives, primCtx, damageCtx });
  } else {
    // The chain looks for its own victims; the aim target matters only for the turn above.
    strikeChain(monster, units, primitives, primCtx, damageCtx);
  }
  telemetry?.incEnv('dragonElementSkills');
  logMonster(telemetry, now, monster, `casts ${element} skill`, { element });
}

export function castDragonSignatureSkill(
  monster: Unit,
  data: MonsterData,
  aimTarget: Vec2,
  now: number,
  units: readonly Unit[],
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  telemetry?: TelemetrySink,
): void {
  const element = data.dragonElement ?? 'fire';
  // The types promise an entry for each element; the fallback covers a value at run time that they
  // did not foresee.
  const hit = SIGNATURE_HITS[element] ?? SIGNATURE_HITS.thunder;
  const contexts = { primitives, primCtx, damageCtx };
  data.animAction = 'cast2';
  data.animActionUntil = now + SIGNATURE_ANIMATION_SEC;
  turnTo(monster, aimTarget);
  // Fire drops a circle on up to two heroes, ocean one circle on the aim target, and the others
  // strike from the dragon towards the target.
  if (element === 'fire') {
    let meteors = 0;
    // Heroes are taken in the order of the units, not by distance. If nobody is in range no meteor
    // falls, though the animation and the telemetry still happen.
    for (const hero of units) {
      if (meteors >= METEORS.targets) break;
      if (!hero.selectable || !isHeroWithin(monster, hero, METEORS.range)) continue;
      // The position is copied, so the meteor falls where the hero stood at the cast, even if the
      // hero walks on.
      telegraphHit(monster, hit, { x: hero.x, y: hero.y }, contexts);
      meteors++;
    }
  } else if (element === 'ocean') {
    telegraphHit(monster, hit, { x: aimTarget.x, y: aimTarget.y }, contexts);
  } else {
    // The shield goes up at the cast, 0.7 s before the spire lands, so it already protects the
    // dragon while the hit is pending.
    if (element === 'mountain') {
      const { share, durationSec, key } = MOUNTAIN_SHIELD;
      const amount = monster.stats.maxHp * share;
      addShield(monster, monster, 'universal', amount, durationSec, now, key, damageCtx);
    }
    telegraphHit(monster, hit, aimFrom(monster, aimTarget), contexts);
  }
  telemetry?.incEnv('dragonElementSkills');
  logMonster(telemetry, now, monster, `casts ${element} signature skill 2`, { element, skill: 2 });
}

/** Lightning that hits the nearest heroes immediately. */
function strikeChain(
  monster: Unit,
  units: readonly Unit[],
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
): void {
  markCircle(monster, 'dragon_thunder_chain', CHAIN.markerRadius, CHAIN.markerSec, primitives, primCtx);
  // Squared distances give the same order as real ones and save the square roots.
  const fromDragon = (hero: Unit) => distSq(monster.x, monster.y, hero.x, hero.y);
  // The sort is stable: heroes at the same distance stay in the order of the units.
  const struck = units
    .filter((unit) => unit.selectable && isHeroWithin(monster, unit, CHAIN.range))
    .sort((a, b) => fromDragon(a) - fromDragon(b))
    .slice(0, CHAIN.targets);
  // The victims are fixed before any damage is dealt, so a death among them does not pass the
  // lightning on to a fourth hero.
  for (const hero of struck) {
    applyDamage(damageCtx, {
      source: monster,
      target: hero,
      amount: CHAIN.damage,
      damageType: 'magical',
      isAoE: true,
      canCrit: false,
    });
    // The slow is for survivors; a hero killed by the lightning gets none.
    if (hero.alive) {
      applyCc(hero, { type: 'slow', ...CHAIN_SLOW, sourceId: monster.id }, damageCtx.timeSec);
    }
  }
}

/**
 * Gives back 3 % of the health that is missing, not of the maximum: a dragon lacking 5000 regains
 * 150.
 */
function drinkSurge({ monster, damageCtx }: Strike): void {
  const missing = monster.stats.maxHp - monster.hp;
  // The dragon may have died during the delay of its hit, and a dead or unhurt one is not healed.
  if (monster.alive && missing > 0) applyHeal(monster, monster, missing * 0.03, damageCtx.timeSec, damageCtx);
}

function rideGust({ monster, damageCtx }: Strike): void {
  // The gust lands half a second after the cast, when the dragon may already be dead.
  if (!monster.alive) return;
  applyBuff(monster, {
    key: 'dragon_cloud_as',
    sourceId: monster.id,
    now: damageCtx.timeSec,
    duration: 3,
    modifiers: { as: 0.25 },
  });
}

/** A visual marker without an effect. */
function markCircle(
  monster: Unit,
  key: string,
  radius: number,
  durationSec: number,
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
): void {
  // No damage or effect is passed along, and both callers keep the circle for 0.45 s, less than
  // one tick interval.
  primitives.spawnArea(primCtx, {
    ownerId: monster.id,
    team: 'neutral',
    key,
    shape: 'circle',
    x: monster.x,
    y: monster.y,
    radius,
    durationSec,
    tickIntervalSec: 1,
    targetFilter: 'all',
  });
}

/**
 * Places a hit at the dragon, pointing at the target. The direction keeps its full length, and it
 * is zero when both stand on the same spot.
 */
function aimFrom(monster: Unit, target: Vec2) {
  return { x: monster.x, y: monster.y, dirX: target.x - monster.x, dirY: target.y - monster.y };
}

/**
 * Measures from centre to centre, ignoring the size of both units, and a hero exactly on the edge
 * counts as inside. Whether the hero is selectable is not considered; the chain and the meteors
 * check that themselves, and the roar does without.
 */
function isHeroWithin(monster: Unit, unit: Unit, radius: number): boolean {
  if (unit.kind !== 'hero' || !unit.alive || isOutOfPlay(unit)) return false;
  return distSq(monster.x, monster.y, unit.x, unit.y) <= radius * radius;
}
