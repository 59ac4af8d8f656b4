/*
 * Holds the special attacks of epic monsters as data and casts them. EPIC_SKILLS maps a monster
 * type to its rows; stepEpicSkills runs the cooldowns and calls the cast of one row, which, except
 * for the dragon, sets the animation through showCast and hands a TelegraphedHit to telegraphHit.
 * Aftermaths and the pioneer's dash follow later from that hit. The end of the animation, kept in
 * monsterData, spaces the casts, and the baron's two debuffs are exported for its auto attacks
 * too.
 */
import { applyBuff } from '#core/content/buffs/apply-buff';
import { castDragonElementSkill, castDragonSignatureSkill } from '#core/jungle/epic/dragon-skills';
import type { EpicScratch } from '#core/jungle/epic/epic-resets';
import { turnTo } from '#core/jungle/monster/monster-motion';
import { distanceToCamp, edgeDistance, type MonsterTick } from '#core/jungle/monster/monster-tick';
import { STRIKE_SHAPES } from '#core/jungle/monster/strike-shapes';
import {
  type Aftermath,
  burns,
  knocksBack,
  knocksUp,
  type Strike,
  stuns,
  type TelegraphedHit,
  telegraphHit,
} from '#core/jungle/monster/telegraphed-hits';
import type { MonsterData, MonsterType } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

/*
 * The special attacks of epic monsters, one row for each. The dragons' rows refer to the attacks of their
 * elements.
 */

export interface EpicSkill {
  /**
   * Names the field of MonsterData that holds the seconds left. Two rows of one monster must not
   * use the same field, or they would share a cooldown.
   */
  readonly timer: 'skillTimer1' | 'skillTimer2' | 'skillTimer3';
  readonly cooldownSec: number;
  /** Maximum distance to the target, measured between the edges of the bodies. */
  readonly range: number;
  readonly cast: (monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick) => void;
}

/**
 * At 25 stacks of 2 each, a unit has lost 50 armor and 50 magic resistance.
 */
const CORROSION = { sec: 6, mostStacks: 25, shred: 2 };
const GAZE_SEC = 6;
/**
 * The shortest dash is also the step by which rushForward shortens a dash that is too long.
 * showCast adds recoverySec to the other attacks too, not just to the charge.
 */
const CHARGE = { speed: 1500, shortest: 60, recoverySec: 0.5 };
const SPIKE_TARGETS = 3;

const corrodes =
  (stacks: number): Aftermath =>
  (hero, { monster, damageCtx }) =>
    applyBaronCorrosion(monster, hero, damageCtx.timeSec, stacks);

const ELDER_FLAME: TelegraphedHit = {
  ...STRIKE_SHAPES.elderFlame,
  delaySec: 0.7,
  durationSec: 0.2,
  damage: 175,
  damageType: 'magical',
  aftermath: [burns('elder_flame_burn', 30)],
};

const ELDER_NOVA: TelegraphedHit = {
  key: 'elder_astral_nova',
  shape: 'circle',
  radius: 420,
  followsMonster: true,
  delaySec: 0.9,
  durationSec: 0.2,
  damage: 195,
  damageType: 'magical',
  aftermath: [knocksBack(130, 0.35), burns('elder_flame_burn', 30)],
};

const PIONEER_SWIPE: TelegraphedHit = {
  ...STRIKE_SHAPES.pioneerSwipe,
  delaySec: 0.65,
  durationSec: 0.2,
  damage: 110,
  damageType: 'physical',
};

const PIONEER_CHARGE: TelegraphedHit = {
  ...STRIKE_SHAPES.pioneerCharge,
  delaySec: 0.8,
  durationSec: 0.2,
  damage: 165,
  damageType: 'physical',
  aftermath: [knocksBack(150, 0.4)],
  onLanded: rushForward,
};

/**
 * The animation counts delaySec but not durationSec: 0.7 + 0.5 = 1.2 s after casting, the baron
 * may attack again while the pool is still active.
 */
const BARON_ACID: TelegraphedHit = {
  key: 'baron_acid_pool',
  shape: 'circle',
  radius: 220,
  delaySec: 0.7,
  durationSec: 3.4,
  beatSec: 0.5,
  damage: { base: 20, fromMinute: 20, perMinute: 6, most: 110 },
  damageType: 'magical',
  aftermath: [corrodes(1)],
};

const BARON_SPIKES: TelegraphedHit = {
  key: 'baron_rift_spikes',
  shape: 'circle',
  radius: 170,
  delaySec: 0.9,
  durationSec: 0.2,
  damage: { base: 125, fromMinute: 20, perMinute: 18, most: 400 },
  damageType: 'magical',
  aftermath: [knocksUp(0.75), corrodes(1)],
};

const BARON_TAIL: TelegraphedHit = {
  key: 'baron_tail_sweep',
  shape: 'circle',
  radius: 380,
  delaySec: 0.9,
  durationSec: 0.2,
  damage: 175,
  damageType: 'physical',
  aftermath: [corrodes(2), knocksBack(160, 0.4), stuns('baron_tail_stun', 0.5)],
};

const DRAGON_SKILLS: readonly EpicSkill[] = [
  {
    timer: 'skillTimer1',
    cooldownSec: 8,
    range: 380,
    cast: (monster, data, target, { now, units, primitives, primCtx, damageCtx, telemetry }) =>
      castDragonElementSkill(monster, data, target, now, units, primitives, primCtx, damageCtx, telemetry),
  },
  {
    timer: 'skillTimer2',
    cooldownSec: 13,
    range: 420,
    cast: (monster, data, target, { now, units, primitives, primCtx, damageCtx, telemetry }) =>
      castDragonSignatureSkill(monster, data, target, now, units, primitives, primCtx, damageCtx, telemetry),
  },
];

/**
 * Built while the module loads, so aims and the cast functions must stay function declarations,
 * which are hoisted; as constants further down they could not be read yet. The order of the rows
 * is their priority.
 */
export const EPIC_SKILLS: ReadonlyMap<MonsterType, readonly EpicSkill[]> = new Map([
  ['dragon', DRAGON_SKILLS],
  [
    'elder_dragon',
    [
      { timer: 'skillTimer1', cooldownSec: 7, range: 420, cast: aims(ELDER_FLAME, 'cast1') },
      { timer: 'skillTimer2', cooldownSec: 12, range: 380, cast: aims(ELDER_NOVA, 'cast2') },
    ],
  ],
  [
    'pioneer',
    [
      { timer: 'skillTimer1', cooldownSec: 7, range: 260, cast: aims(PIONEER_SWIPE, 'cast1') },
      { timer: 'skillTimer2', cooldownSec: 11, range: 400, cast: charge },
    ],
  ],
  [
    'baron',
    [
      { timer: 'skillTimer1', cooldownSec: 8, range: 700, cast: spitAcid },
      { timer: 'skillTimer2', cooldownSec: 11, range: 700, cast: raiseSpikes },
      { timer: 'skillTimer3', cooldownSec: 14, range: 280, cast: sweepTail },
    ],
  ],
]);

/** Updates the cooldowns and casts the first attack that is ready and in range; only one at a time. */
export function stepEpicSkills(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  const skills = EPIC_SKILLS.get(data.monsterType);
  if (!skills) return;
  // The timers fall even while an animation blocks casting. They fall only in steps that get here,
  // so a dragon that is roaring or a pioneer locked in its swing does not recover.
  for (let i = 0; i < skills.length; i++) {
    const { timer } = skills[i]!;
    data[timer] = (data[timer] ?? 0) - tick.dt;
  }
  if (tick.now < (data.animActionUntil ?? 0)) return;
  const distance = edgeDistance(monster, target);
  // A ready attack that is out of range does not hold up the next row. If the baron's three timers
  // are at 0 and its target stays 250 away, acid comes first, spikes about 1.2 s later and the
  // tail about 1.4 s after those.
  for (let i = 0; i < skills.length; i++) {
    const { timer, range, cooldownSec, cast } = skills[i]!;
    if ((data[timer] ?? 0) > 0 || distance > range) continue;
    data[timer] = cooldownSec;
    cast(monster, data, target, tick);
    return;
  }
}

/** An attack that starts at the monster and is aimed at its target. */
function aims(hit: TelegraphedHit, animation: 'cast1' | 'cast2'): EpicSkill['cast'] {
  return (monster, data, target, tick) => {
    showCast(monster, data, target, hit, animation, tick);
    const { x, y } = monster;
    telegraphHit(monster, hit, { x, y, dirX: target.x - x, dirY: target.y - y }, tick);
  };
}

/** The pioneer does not turn during the attack, so heroes can get behind it. */
function showCast(
  monster: Unit,
  data: MonsterData,
  target: Unit,
  hit: TelegraphedHit,
  animation: 'cast1' | 'cast2',
  { now }: MonsterTick,
): void {
  data.animAction = animation;
  data.animActionUntil = now + hit.delaySec + CHARGE.recoverySec;
  // Turned before the lock below is set, so the pioneer holds the direction of its attack. act
  // reads the lock and withholds the auto attack until it ends.
  turnTo(monster, target);
  if (data.monsterType !== 'pioneer') return;
  const scratch: EpicScratch = monster.customState;
  scratch._pioneerFacingLockUntil = data.animActionUntil;
}

// ---------------------------------------------------------------- rift pioneer

function charge(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  aims(PIONEER_CHARGE, 'cast2')(monster, data, target, tick);
  tick.telemetry?.incEnv('pioneerCharges');
}

/** Charges along the line it has just hit, but not beyond its leash. */
function rushForward({ monster, area, primitives }: Strike): void {
  const data = monster.monsterData;
  // The monster may have died during the 0.8 s between warning and landing.
  if (!data || !monster.alive) return;
  const end = { x: 0, y: 0 };
  // Subtracting the radius keeps the body within the strip. The farthest point inside the leash
  // wins: with a length of 500 and a radius of 100 it tries 400, 340 and so on down to 100, and if
  // none fits, the pioneer stays where it is.
  for (let way = area.length - monster.radius; way >= CHARGE.shortest; way -= CHARGE.shortest) {
    end.x = monster.x + area.dirX * way;
    end.y = monster.y + area.dirY * way;
    if (distanceToCamp(data, end) > data.leashRadius) continue;
    primitives.startDash(monster, {
      targetX: end.x,
      targetY: end.y,
      speed: CHARGE.speed,
      ignoresUnitCollision: true,
      unstoppable: true,
    });
    return;
  }
}

// ---------------------------------------------------------------- baron

function spitAcid(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  showCast(monster, data, target, BARON_ACID, 'cast1', tick);
  telegraphHit(monster, BARON_ACID, { x: target.x, y: target.y }, tick);
  tick.telemetry?.incEnv('baronAcidPools');
}

/** First under its target, then under the nearest heroes. */
function raiseSpikes(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  showCast(monster, data, target, BARON_SPIKES, 'cast2', tick);
  // The reach here is the baron's attack range, not the 700 of the row, and walls are not
  // considered. The main target is left out, as it gets its spikes anyway and must not take two of
  // the three places.
  const others = tick.units
    .filter((unit) => unit.kind === 'hero' && unit.alive && unit !== target)
    .map((hero) => ({ hero, distance: edgeDistance(monster, hero) }))
    .filter(({ distance }) => distance <= monster.stats.range)
    .sort((a, b) => a.distance - b.distance);
  for (const { x, y } of [target, ...others.map(({ hero }) => hero)].slice(0, SPIKE_TARGETS)) {
    telegraphHit(monster, BARON_SPIKES, { x, y }, tick);
  }
  // Counts casts, not heroes knocked up: one per call, whatever the spikes hit.
  tick.telemetry?.incEnv('baronSpikeKnockups');
}

function sweepTail(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  aims(BARON_TAIL, 'cast2')(monster, data, target, tick);
  tick.telemetry?.incEnv('baronTailSweeps');
}

/** A marked hero deals half damage to the baron. */
export function applyBaronGaze(baron: Unit, unit: Unit, now: number): void {
  if (!canBearBaronDebuff(unit)) return;
  applyBuff(unit, { key: 'baron_gaze', sourceId: baron.id, now, duration: GAZE_SEC });
}

/** Each stack reduces armor and magic resistance. */
export function applyBaronCorrosion(baron: Unit, unit: Unit, now: number, stacks = 1): void {
  if (!canBearBaronDebuff(unit)) return;
  applyBuff(unit, {
    key: 'baron_corrosion',
    sourceId: baron.id,
    now,
    duration: CORROSION.sec,
    addStacks: stacks,
    maxStacks: CORROSION.mostStacks,
    modifiers: CORROSION_PER_STACK,
  });
}

const CORROSION_PER_STACK = { armorShredFlat: CORROSION.shred, mrShredFlat: CORROSION.shred };

/**
 * Dead units are left out, so neither debuff lands on a hero killed by the very hit that carries
 * it.
 */
function canBearBaronDebuff(unit: Unit): boolean {
  return unit.alive && (unit.kind === 'hero' || unit.kind === 'summon');
}
