/*
 * Lists which monsters stand in each camp, where they stand and their unscaled stats and rewards.
 * It is plain data, computed once when the module loads. In each camp the large monster comes
 * first, at the camp's centre, with health, attack and rewards based on JUNGLE_CONFIG, while its
 * companions have fixed numbers written here. A camp's total reward therefore depends on both
 * sources agreeing.
 */
import { JUNGLE_CONFIG } from '#core/jungle/jungle-config';
import type { CampType } from '#core/model/map-layout';
import type { MonsterType } from '#core/model/monsters';

/** One kind of monster in a camp, before its stats are scaled to the match. */
export interface CampMonsterRow {
  readonly name: string;
  /**
   * stepCampSpecial looks up special attacks by this value, and stepGrompFrenzy compares it with
   * 'gromp', so a renamed type has to change there too.
   */
  readonly monsterType: MonsterType;
  /**
   * Set on exactly one row per camp and left out for companions.
   */
  readonly isLarge?: boolean;
  /** Positions of its monsters: steps forward and sideways, relative to the camp's facing. */
  readonly places: readonly (readonly [forward: number, side: number])[];
  readonly hp: number;
  /**
   * Scaled later like hp: the large wolf's 30 becomes 54 with a multiplier of 1.8.
   */
  readonly ad: number;
  /** Used for both armor and magic resistance. */
  readonly resistance: number;
  /**
   * For gromp, the functions in camp-specials.ts pass their own base of 0.425 to
   * setMonsterAttackProfile, so a change to the toad's configured speed has to be made there as
   * well.
   */
  readonly attackSpeed: number;
  readonly collisionRadius: number;
  /**
   * Only gromp sets it. Its 200 is also the range that calmGromp restores, so the two numbers
   * belong together.
   */
  readonly range?: number;
  readonly windupPct?: number;
  /**
   * The same for all rows of one camp, so a large monster and its companions share one limit.
   */
  readonly leashRadius: number;
  /**
   * Counted once per place, not per row. The three small birds take 3 × 15 = 45 gold and 3 × 20 =
   * 60 experience, which is what the large bird's row subtracts. Adding a place or changing a
   * companion's reward means adjusting that subtraction by hand, or the camp's total changes.
   */
  readonly gold: number;
  readonly xp: number;
}

/**
 * The keys differ from the camp types in two cases: raptor supplies the bird camp and toad the
 * gromp camp.
 */
const { blue_buff, red_buff, wolf, raptor, golem, toad } = JUNGLE_CONFIG.camps;

/**
 * The large monster is worth what remains of the camp's gold and experience after its companions' share.
 */
export const CAMP_MONSTERS: Readonly<Record<CampType, readonly CampMonsterRow[]>> = {
  blue: [
    {
      name: '青冥石灵',
      monsterType: 'blue_main',
      isLarge: true,
      places: [[0, 0]],
      hp: blue_buff.hp,
      ad: blue_buff.ad,
      resistance: 42,
      attackSpeed: blue_buff.attackSpeed,
      collisionRadius: 90,
      leashRadius: 700,
      gold: blue_buff.gold - 20,
      xp: blue_buff.xp - 20,
    },
    {
      name: '石灵幼崽',
      monsterType: 'blue_small',
      places: [
        [55, -115],
        [55, 115],
      ],
      hp: 450,
      ad: 16,
      resistance: 10,
      attackSpeed: 0.625,
      collisionRadius: 55,
      leashRadius: 700,
      gold: 10,
      xp: 10,
    },
  ],
  red: [
    {
      name: '赤焰妖猿',
      monsterType: 'red_main',
      isLarge: true,
      places: [[0, 0]],
      hp: red_buff.hp,
      ad: red_buff.ad,
      resistance: 42,
      attackSpeed: red_buff.attackSpeed,
      collisionRadius: 90,
      leashRadius: 700,
      gold: red_buff.gold - 20,
      xp: red_buff.xp - 20,
    },
    {
      name: '赤焰小猿',
      monsterType: 'red_small',
      places: [
        [55, -115],
        [55, 115],
      ],
      hp: 450,
      ad: 16,
      resistance: 10,
      attackSpeed: 0.625,
      collisionRadius: 55,
      leashRadius: 700,
      gold: 10,
      xp: 10,
    },
  ],
  wolf: [
    {
      name: '苍狼王',
      monsterType: 'wolf_big',
      isLarge: true,
      places: [[0, 0]],
      hp: wolf.hp,
      ad: wolf.ad,
      resistance: 20,
      attackSpeed: wolf.attackSpeed,
      collisionRadius: 75,
      leashRadius: 650,
      gold: wolf.gold - 30,
      xp: wolf.xp - 30,
    },
    {
      name: '苍狼',
      monsterType: 'wolf_small',
      places: [
        [65, -100],
        [65, 100],
      ],
      hp: 630,
      ad: 10,
      resistance: 20,
      attackSpeed: 0.625,
      collisionRadius: 55,
      leashRadius: 650,
      gold: 15,
      xp: 15,
    },
  ],
  bird: [
    {
      name: '食铁大雀',
      monsterType: 'bird_big',
      isLarge: true,
      places: [[0, 0]],
      hp: raptor.hp,
      ad: raptor.ad,
      resistance: 20,
      attackSpeed: raptor.attackSpeed,
      collisionRadius: 70,
      leashRadius: 650,
      gold: raptor.gold - 45,
      xp: raptor.xp - 60,
    },
    {
      name: '食铁雀',
      monsterType: 'bird_small',
      places: [
        [95, 0],
        [40, -105],
        [40, 105],
      ],
      hp: 500,
      ad: 12,
      resistance: 20,
      attackSpeed: 1,
      collisionRadius: 50,
      leashRadius: 650,
      gold: 15,
      xp: 20,
    },
  ],
  golem: [
    {
      name: '山岩力士',
      monsterType: 'golem_big',
      isLarge: true,
      places: [[0, 0]],
      hp: golem.hp,
      ad: golem.ad,
      resistance: 20,
      attackSpeed: golem.attackSpeed,
      collisionRadius: 85,
      leashRadius: 650,
      gold: golem.gold - 40,
      xp: golem.xp - 55,
    },
    {
      name: '小石人',
      monsterType: 'golem_small',
      places: [[45, 115]],
      hp: 650,
      ad: 25,
      resistance: 20,
      attackSpeed: 0.625,
      collisionRadius: 55,
      leashRadius: 650,
      gold: 40,
      xp: 55,
    },
  ],
  gromp: [
    {
      name: '金蟾',
      monsterType: 'gromp',
      isLarge: true,
      places: [[0, 0]],
      hp: toad.hp,
      ad: toad.ad,
      resistance: 42,
      attackSpeed: toad.attackSpeed,
      collisionRadius: 85,
      range: 200,
      windupPct: 0.22,
      leashRadius: 620,
      gold: toad.gold,
      xp: toad.xp,
    },
  ],
};
