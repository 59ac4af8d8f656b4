/*
 * Gives four large camp monsters a telegraphed special attack on a cooldown, and gromp a short run
 * of fast attacks that slow down to its normal rate. stepCampSpecial and stepGrompFrenzy take the
 * monster's type from its data and do nothing for types they do not handle. Their timing and
 * counting live on the monster itself, in data.skillTimer1, data.attackCount and customState, so
 * the functions hold no state of their own. calmGromp ends a frenzy and lets the next one be
 * reported again.
 */
import { logMonster } from '#core/jungle/monster/monster-log';
import { setMonsterAttackProfile } from '#core/jungle/monster/monster-stats';
import type { MonsterTick } from '#core/jungle/monster/monster-tick';
import { STRIKE_SHAPES } from '#core/jungle/monster/strike-shapes';
import { slows, type TelegraphedHit, telegraphHit } from '#core/jungle/monster/telegraphed-hits';
import { dist } from '#core/kernel/geometry';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { MonsterData, MonsterType } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';

// Special attacks of individual camp monsters: the slams of the large ones and the toad's fast first
// attacks.

const SPECIAL_BLOCKING =
  CC_FLAGS.stun |
  CC_FLAGS.freeze |
  CC_FLAGS.airborne |
  CC_FLAGS.knockback |
  CC_FLAGS.pull |
  CC_FLAGS.suppression |
  CC_FLAGS.sleep |
  CC_FLAGS.stasis |
  CC_FLAGS.polymorph;

interface CampSpecial {
  cooldownSec: number;
  /**
   * In the entries below it covers at least delaySec plus durationSec: 0.65 + 0.2 = 0.85 s for
   * red_main, within an animation of 0.95 s.
   */
  animationSec: number;
  /** Maximum distance to the target, measured between centres. */
  within?: number;
  hit: TelegraphedHit;
}

const CAMP_SPECIALS: ReadonlyMap<MonsterType, CampSpecial> = new Map([
  [
    'red_main',
    {
      cooldownSec: 7,
      animationSec: 0.95,
      hit: {
        key: 'red_buff_slam',
        shape: 'circle',
        radius: 230,
        delaySec: 0.65,
        durationSec: 0.2,
        damage: { base: 55, perMinute: 2.5, most: 95 },
        damageType: 'physical',
        aftermath: [slows('red_camp_slam_slow', 0.2, 1.5)],
      },
    },
  ],
  [
    'blue_main',
    {
      cooldownSec: 7,
      animationSec: 0.95,
      hit: {
        key: 'blue_buff_pulse',
        shape: 'circle',
        radius: 230,
        delaySec: 0.65,
        durationSec: 0.2,
        damage: { base: 50, perMinute: 2.5, most: 90 },
        damageType: 'magical',
      },
    },
  ],
  [
    'golem_big',
    {
      cooldownSec: 7.5,
      animationSec: 0.9,
      hit: {
        key: 'golem_boulder_slam',
        shape: 'circle',
        radius: 210,
        delaySec: 0.7,
        durationSec: 0.2,
        damage: { base: 42, perMinute: 2, most: 80 },
        damageType: 'physical',
        aftermath: [slows('golem_slam_slow', 0.25, 1.2)],
      },
    },
  ],
  [
    'wolf_big',
    {
      cooldownSec: 6.5,
      animationSec: 0.75,
      within: 260,
      hit: {
        ...STRIKE_SHAPES.wolfBite,
        delaySec: 0.55,
        durationSec: 0.2,
        damage: { base: 36, perMinute: 1.8, most: 72 },
        damageType: 'physical',
        aftermath: [slows('wolf_bite_slow', 0.18, 1)],
      },
    },
  ],
]);

/**
 * The timer keeps running below 0 while the attack waits for a target in range; resets do not change it.
 */
export function stepCampSpecial(monster: Unit, data: MonsterData, target: Unit, tick: MonsterTick): void {
  // Monsters without an entry leave here, before their skillTimer1 is touched.
  const special = CAMP_SPECIALS.get(data.monsterType);
  if (!special) return;
  data.skillTimer1 -= tick.dt;
  // The timer has already been lowered at this point, so crowd control delays a special that is
  // due but does not pause its cooldown.
  if (data.skillTimer1 > 0 || (monster.ccMask & SPECIAL_BLOCKING) !== 0) return;
  const { x, y } = monster;
  if (special.within !== undefined && dist(x, y, target.x, target.y) > special.within) return;
  // Set, not added to what is left: a timer that waited down to -3 becomes 7 for red_main, not 4,
  // so waiting never saves up a second special.
  data.skillTimer1 = special.cooldownSec;
  data.animAction = 'cast1';
  data.animActionUntil = tick.now + special.animationSec;
  // The direction is the full offset to the target at this moment, not a vector of length 1.
  telegraphHit(monster, special.hit, { x, y, dirX: target.x - x, dirY: target.y - y }, tick);
  if (data.monsterType === 'red_main' || data.monsterType === 'blue_main') reportBuffSpecial(monster, tick);
}

function reportBuffSpecial(monster: Unit, { telemetry, now }: MonsterTick): void {
  telemetry?.incEnv('buffSpecials');
  logMonster(telemetry, now, monster, 'casts telegraphed special', {
    monsterType: monster.monsterData?.monsterType,
  });
}

// ---------------------------------------------------------------- the toad's fast first attacks

const GROMP = { attackSpeed: 0.425, range: 200, frenzyAttacks: 5, frenzyRange: 220 };

export interface GrompScratch {
  /**
   * The attackSeq seen in the last step; a missing value counts as 0.
   */
  _grompLastSeq?: number;
  _grompFrenzyRecorded?: boolean;
}

/** The toad's first attacks are fast and have extra range; each one is slower than the one before. */
export function stepGrompFrenzy(monster: Unit, data: MonsterData, { now, telemetry }: MonsterTick): void {
  if (data.monsterType !== 'gromp') return;
  const scratch: GrompScratch = monster.customState;
  const { attackSeq } = monster.autoAttack;
  // Adds only the attacks begun since the last step: with attackSeq at 7 and 5 remembered, the
  // count grows by 2. If attackSeq falls back, the difference counts as 0 and the total stays.
  const attacks = (data.attackCount ?? 0) + Math.max(0, attackSeq - (scratch._grompLastSeq ?? 0));
  data.attackCount = attacks;
  scratch._grompLastSeq = attackSeq;
  const isFrenzied = attacks < GROMP.frenzyAttacks;
  setMonsterAttackProfile(
    monster,
    grompFrenzyAttackSpeed(attacks),
    isFrenzied ? GROMP.frenzyRange : GROMP.range,
  );
  // One report per frenzy; the flag holds until calmGromp clears it.
  if (!isFrenzied || scratch._grompFrenzyRecorded) return;
  scratch._grompFrenzyRecorded = true;
  telemetry?.incEnv('grompFrenzies');
  logMonster(telemetry, now, monster, 'enraged frenzy (5 decaying fast attacks)');
}

/** Base attack speed after this many attacks. */
export function grompFrenzyAttackSpeed(attacksStarted: number): number {
  const { attackSpeed, frenzyAttacks } = GROMP;
  if (attacksStarted >= frenzyAttacks) return attackSpeed;
  // The bonus shrinks by a fifth with each attack: 0.425 × 2 = 0.85 before the first one, then
  // 0.765, 0.68, 0.595 and 0.51, and from the fifth on the plain 0.425.
  const speed = attackSpeed * (1 + (frenzyAttacks - Math.max(0, attacksStarted)) / frenzyAttacks);
  return Math.round(speed * 1000) / 1000;
}

/**
 * Remembering the current attackSeq keeps attacks made up to now out of the next count.
 * data.attackCount itself is not changed here.
 */
export function calmGromp(monster: Unit): void {
  const scratch: GrompScratch = monster.customState;
  setMonsterAttackProfile(monster, GROMP.attackSpeed, GROMP.range);
  scratch._grompFrenzyRecorded = false;
  scratch._grompLastSeq = monster.autoAttack.attackSeq;
}
