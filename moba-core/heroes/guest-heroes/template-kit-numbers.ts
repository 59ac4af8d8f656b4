/*
 * Holds the balance numbers of the template kit, one set per hero class. The kit builder looks a
 * set up once by the template's role and hands it to its skills, which pick list entries by rank
 * and add a ratio times the scaling statistic. Fixed values that are equal for every class, such
 * as radii and durations, are kept with the kit instead.
 */
import type { HeroClass } from '#core/heroes/data/hero-data';

/**
 * Skill numbers of a template hero: lists are per rank, single numbers scale with the hero's main
 * statistic.
 */
export interface TemplateKitNumbers {
  /**
   * Basic skills have five entries, one per rank, and those of R have three, matching the maximum
   * rank that the kit sets for R. A mage's Q at rank 1 with 100 ability power deals 80 + 0.78 ×
   * 100 = 158.
   */
  readonly qDmg: readonly number[];
  readonly qRatio: number;
  readonly qCd: readonly number[];
  readonly wShield: readonly number[];
  readonly wShieldRatio: number;
  /**
   * Multiplies maximum health beyond base health, not the main statistic. Only 坦克 and 战士 have a
   * value above zero: 500 bonus health gives a tank 0.08 × 500 = 40 more shield.
   */
  readonly wShieldBonusHpRatio: number;
  /**
   * Where the list and wHealRatio are both zero, the kit grants the shield without any heal over
   * time.
   */
  readonly wHeal: readonly number[];
  readonly wHealRatio: number;
  /**
   * A fraction, so 0.25 means 25 %. The kit splits it between attack and movement speed for 刺客 and
   * 法师; other classes get it whole as attack speed.
   */
  readonly wBoostPct: readonly number[];
  /**
   * Has no ratio beside it, because the kit scales the ripple with one fixed ratio for all
   * classes.
   */
  readonly wRipple: readonly number[];
  readonly wCd: readonly number[];
  readonly eDmg: readonly number[];
  readonly eRatio: number;
  /**
   * A fraction of the target's armour or magic resistance; the kit applies it with a minus sign.
   */
  readonly eShred: readonly number[];
  readonly eCd: readonly number[];
  readonly rBurst: readonly number[];
  readonly rBurstRatio: number;
  readonly rTick: readonly number[];
  readonly rTickRatio: number;
  readonly rCd: readonly number[];
}

/**
 * Stands outside the map because it serves twice: as the entry of 战士 and as the fallback for
 * unknown roles.
 */
const FIGHTER: TemplateKitNumbers = {
  qDmg: [80, 115, 150, 185, 220],
  qRatio: 0.9,
  qCd: [6.8, 6.3, 5.8, 5.3, 4.8],
  wShield: [75, 105, 135, 165, 195],
  wShieldRatio: 0.5,
  wShieldBonusHpRatio: 0.03,
  wHeal: [40, 55, 70, 85, 100],
  wHealRatio: 0.22,
  wBoostPct: [0.25, 0.3, 0.35, 0.4, 0.45],
  wRipple: [50, 72, 94, 116, 138],
  wCd: [12, 11.2, 10.4, 9.6, 8.8],
  eDmg: [85, 120, 155, 190, 225],
  eRatio: 0.88,
  eShred: [0.15, 0.18, 0.21, 0.24, 0.27],
  eCd: [8, 7.5, 7, 6.5, 6],
  rBurst: [185, 275, 365],
  rBurstRatio: 1.1,
  rTick: [28, 42, 56],
  rTickRatio: 0.18,
  rCd: [90, 75, 60],
};

/**
 * Building the map with HeroClass keys lets the compiler reject a misspelt class, while the wider
 * exported type allows a lookup with any string.
 */
export const TEMPLATE_KIT_NUMBERS: ReadonlyMap<string, TemplateKitNumbers> = new Map<
  HeroClass,
  TemplateKitNumbers
>([
  [
    '坦克',
    {
      qDmg: [70, 100, 130, 160, 190],
      qRatio: 0.72,
      qCd: [7.5, 7, 6.5, 6, 5.5],
      wShield: [110, 150, 190, 230, 270],
      wShieldRatio: 0.35,
      wShieldBonusHpRatio: 0.08,
      wHeal: [35, 50, 65, 80, 95],
      wHealRatio: 0.15,
      wBoostPct: [0.2, 0.24, 0.28, 0.32, 0.36],
      wRipple: [50, 72, 94, 116, 138],
      wCd: [13, 12.2, 11.4, 10.6, 9.8],
      eDmg: [75, 105, 135, 165, 195],
      eRatio: 0.7,
      eShred: [0.14, 0.17, 0.2, 0.23, 0.26],
      eCd: [8.5, 8, 7.5, 7, 6.5],
      rBurst: [160, 240, 320],
      rBurstRatio: 0.85,
      rTick: [24, 36, 48],
      rTickRatio: 0.14,
      rCd: [95, 80, 65],
    },
  ],
  ['战士', FIGHTER],
  [
    '刺客',
    {
      qDmg: [90, 130, 170, 210, 250],
      qRatio: 1.05,
      qCd: [6.5, 6, 5.5, 5, 4.5],
      wShield: [55, 75, 95, 115, 135],
      wShieldRatio: 0.35,
      wShieldBonusHpRatio: 0,
      wHeal: [0, 0, 0, 0, 0],
      wHealRatio: 0,
      wBoostPct: [0.28, 0.34, 0.4, 0.46, 0.52],
      wRipple: [60, 85, 110, 135, 160],
      wCd: [13, 12.2, 11.4, 10.6, 9.8],
      eDmg: [95, 132, 170, 208, 245],
      eRatio: 0.98,
      eShred: [0.14, 0.17, 0.2, 0.23, 0.26],
      eCd: [7.8, 7.3, 6.8, 6.3, 5.8],
      rBurst: [215, 315, 415],
      rBurstRatio: 1.2,
      rTick: [30, 45, 60],
      rTickRatio: 0.2,
      rCd: [85, 70, 55],
    },
  ],
  [
    '法师',
    {
      qDmg: [80, 115, 150, 185, 220],
      qRatio: 0.78,
      qCd: [6.8, 6.2, 5.6, 5, 4.4],
      wShield: [60, 85, 110, 135, 160],
      wShieldRatio: 0.35,
      wShieldBonusHpRatio: 0,
      wHeal: [0, 0, 0, 0, 0],
      wHealRatio: 0,
      wBoostPct: [0.22, 0.27, 0.32, 0.37, 0.42],
      wRipple: [50, 72, 94, 116, 138],
      wCd: [14, 13, 12, 11, 10],
      eDmg: [80, 115, 150, 185, 220],
      eRatio: 0.72,
      eShred: [0.12, 0.15, 0.18, 0.21, 0.24],
      eCd: [8.2, 7.6, 7, 6.4, 5.8],
      rBurst: [195, 295, 395],
      rBurstRatio: 0.88,
      rTick: [30, 45, 60],
      rTickRatio: 0.2,
      rCd: [95, 80, 65],
    },
  ],
  [
    '射手',
    {
      qDmg: [65, 95, 125, 155, 185],
      qRatio: 0.82,
      qCd: [7.2, 6.6, 6, 5.4, 4.8],
      wShield: [50, 70, 90, 110, 130],
      wShieldRatio: 0.25,
      wShieldBonusHpRatio: 0,
      wHeal: [0, 0, 0, 0, 0],
      wHealRatio: 0,
      wBoostPct: [0.3, 0.36, 0.42, 0.48, 0.54],
      wRipple: [40, 58, 76, 94, 112],
      wCd: [14, 13, 12, 11, 10],
      eDmg: [65, 92, 120, 148, 175],
      eRatio: 0.72,
      eShred: [0.12, 0.15, 0.18, 0.21, 0.24],
      eCd: [8.5, 8, 7.5, 7, 6.5],
      rBurst: [165, 250, 335],
      rBurstRatio: 0.95,
      rTick: [22, 33, 44],
      rTickRatio: 0.15,
      rCd: [100, 85, 70],
    },
  ],
  [
    '辅助',
    {
      qDmg: [65, 92, 120, 148, 175],
      qRatio: 0.58,
      qCd: [7.5, 7, 6.5, 6, 5.5],
      wShield: [95, 130, 165, 200, 235],
      wShieldRatio: 0.52,
      wShieldBonusHpRatio: 0,
      wHeal: [55, 80, 105, 130, 155],
      wHealRatio: 0.4,
      wBoostPct: [0.2, 0.24, 0.28, 0.32, 0.36],
      wRipple: [40, 58, 76, 94, 112],
      wCd: [12, 11.2, 10.4, 9.6, 8.8],
      eDmg: [65, 92, 120, 148, 175],
      eRatio: 0.58,
      eShred: [0.15, 0.18, 0.21, 0.24, 0.27],
      eCd: [8.5, 8, 7.5, 7, 6.5],
      rBurst: [140, 210, 280],
      rBurstRatio: 0.65,
      rTick: [20, 30, 40],
      rTickRatio: 0.14,
      rCd: [95, 80, 65],
    },
  ],
]);

/** A class without numbers of its own plays as a fighter. */
export function templateKitNumbersOf(role: string): TemplateKitNumbers {
  // For example, an unlisted role gets a Q of 80 damage at rank 1, just like 战士.
  return TEMPLATE_KIT_NUMBERS.get(role) ?? FIGHTER;
}
