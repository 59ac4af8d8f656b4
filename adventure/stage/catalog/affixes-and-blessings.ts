/*
 * Holds the affixes and blessings of a tower climb and draws from them by seed. Affixes carry
 * factors for the enemies, blessings carry fractions for the hero. Each pick function derives a
 * number from its arguments, makes a random source from it and lets drawDistinct choose from a
 * table. Nothing is remembered between calls, so the caller has to supply the seed, the floor or
 * the owned blessings each time.
 */
import { createStageRandom, drawDistinct } from '#adventure/stage/catalog/stage-random';

interface Described {
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly descZh: string;
  readonly descEn: string;
}

/** Makes the enemies of a tower floor stronger. */
export interface StageAffix extends Described {
  /**
   * Factors, not fractions: 1.25 means 25% more. An absent field means that the affix leaves that
   * value alone.
   */
  readonly enemyHpMult?: number;
  readonly enemyAdMult?: number;
  readonly enemySpeedMult?: number;
}

/** Makes the hero of a tower climb stronger; the bonuses are fractions. */
export interface StageBlessing extends Described {
  readonly rarity: 'common' | 'rare' | 'legendary';
  readonly bonusAdPct?: number;
  readonly bonusMaxHpPct?: number;
  /** Not described to players, because heroes start every floor with full health. */
  readonly healNowPct?: number;
  readonly lifestealPct?: number;
  readonly bonusSpeedPct?: number;
  readonly cdrPct?: number;
}

/**
 * The numbers appear in both descriptions as well as in the fields, so a change has to be made in
 * all of them: 'iron_carapace' names 25% twice beside its 1.25. The order matters too, since
 * moving or adding entries can change what a given seed draws.
 */
export const stageAffixes: readonly StageAffix[] = [
  {
    id: 'iron_carapace',
    nameZh: '玄铁妖甲',
    nameEn: 'Iron Carapace',
    descZh: '妖兽最大生命提升 25%',
    descEn: 'Enemies gain +25% max HP',
    enemyHpMult: 1.25,
  },
  {
    id: 'frenzy_mist',
    nameZh: '狂煞瘴气',
    nameEn: 'Frenzy Mist',
    descZh: '妖兽攻击力提升 22%',
    descEn: 'Enemies gain +22% attack damage',
    enemyAdMult: 1.22,
  },
  {
    id: 'gale_step',
    nameZh: '疾风步',
    nameEn: 'Gale Step',
    descZh: '妖兽移动速度提升 18%',
    descEn: 'Enemies move 18% faster',
    enemySpeedMult: 1.18,
  },
  {
    id: 'celestial_resonance',
    nameZh: '天道压境',
    nameEn: 'Celestial Pressure',
    descZh: '妖兽生命提升 15% 且移动节奏加快 10%',
    descEn: 'Enemies gain +15% HP and +10% move speed',
    enemyHpMult: 1.15,
    enemySpeedMult: 1.1,
  },
];

/**
 * The ids are what pickBlessingChoices compares with the owned ones, so a renamed blessing would
 * count as not owned.
 */
export const stageBlessings: readonly StageBlessing[] = [
  {
    id: 'sword_intent',
    rarity: 'rare',
    nameZh: '青莲剑意',
    nameEn: 'Azure Sword Intent',
    descZh: '攻击力 +24%',
    descEn: '+24% Attack Damage',
    bonusAdPct: 0.24,
  },
  {
    id: 'immortal_body',
    rarity: 'rare',
    nameZh: '金刚不坏体',
    nameEn: 'Vajra Body',
    descZh: '最大生命 +25%',
    descEn: '+25% Max HP',
    bonusMaxHpPct: 0.25,
    healNowPct: 0.35,
  },
  {
    id: 'blood_lotus',
    rarity: 'legendary',
    nameZh: '血莲汲灵',
    nameEn: 'Blood Lotus Siphon',
    descZh: '吸血 +14%，攻击力 +12%',
    descEn: '+14% Life Steal and +12% Damage',
    lifestealPct: 0.14,
    bonusAdPct: 0.12,
  },
  {
    id: 'wind_talisman',
    rarity: 'common',
    nameZh: '神行灵符',
    nameEn: 'Windstride Talisman',
    descZh: '移速 +18%，技能冷却缩减 +15%',
    descEn: '+18% Move Speed and +15% CDR',
    bonusSpeedPct: 0.18,
    cdrPct: 0.15,
  },
  {
    id: 'thunder_seal',
    rarity: 'legendary',
    nameZh: '九霄雷印',
    nameEn: 'Nine-Heavens Thunder Seal',
    descZh: '攻击力 +35%，冷却缩减 +10%',
    descEn: '+35% Damage and +10% CDR',
    bonusAdPct: 0.35,
    cdrPct: 0.1,
  },
  {
    id: 'spring_dew',
    rarity: 'common',
    nameZh: '甘露净瓶',
    nameEn: 'Jade Spring Dew',
    descZh: '提升 10% 生命上限',
    descEn: 'Gain +10% Max HP',
    bonusMaxHpPct: 0.1,
    healNowPct: 0.6,
  },
];

const BLESSINGS_OFFERED = 3;

export function pickTowerAffixes(floor: number, seed: number): StageAffix[] {
  // Floors below 3 have no affix, floors 3 to 14 have one, and from floor 15 on there are two.
  const count = floor >= 15 ? 2 : floor >= 3 ? 1 : 0;
  // Mixing in the floor gives each floor of a climb its own draw from one seed. With seed 5, floor
  // 3 starts from 5 ^ 23757 = 23752 and floor 4 from 5 ^ 31676 = 31673.
  return drawDistinct(stageAffixes, count, createStageRandom(seed ^ (floor * 7919)));
}

/**
 * The blessings offered in native apps. Those that the player already has are only offered if there are too
 * few others.
 */
export function pickBlessingChoices(seed: number, ownedIds: readonly string[] = []): StageBlessing[] {
  const lacking = stageBlessings.filter(({ id }) => !ownedIds.includes(id));
  // The table has six blessings. A player who owns three of them is offered the other three; with
  // four owned only two are left, so the draw uses the whole table and may repeat owned ones.
  const pool = lacking.length >= BLESSINGS_OFFERED ? lacking : stageBlessings;
  return drawDistinct(pool, BLESSINGS_OFFERED, createStageRandom(seed));
}

/** The blessings offered on the page after a floor is won. The same blessing can be chosen several times. */
export function pickTowerBlessingChoices(floor: number, seed: number): StageBlessing[] {
  // The offset and factor differ from those in pickTowerAffixes, so one seed and floor do not
  // start both draws from the same number: seed 0 on floor 1 gives 103658 here and 7919 there.
  const random = createStageRandom(((seed >>> 0) + 104729) ^ (floor * 3571));
  return drawDistinct(stageBlessings, BLESSINGS_OFFERED, random);
}
