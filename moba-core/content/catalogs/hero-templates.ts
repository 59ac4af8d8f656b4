import type { SkillKey } from '#core/model/basics';
import type { RangeType } from '#core/model/unit-stats';

/**
 * A hero described by data alone: kits, bots, screens and sounds derive everything else. The shipped
 * content has none; whatever stands in the list plays at once.
 */
export interface HeroTemplate {
  id: string;
  nameZh: string;
  nameEn?: string;
  titleZh: string;
  titleEn?: string;
  /** "坦克", "战士", "刺客", "法师", "射手" or "辅助". */
  role: string;
  roleEn?: string;
  coreRoles: readonly string[];
  /** One or two of "top", "jungle", "mid", "bot" and "support". */
  lanes: readonly string[];
  damageType: 'physical' | 'magical';
  damageProfile: 'ad' | 'ap' | 'tank';
  aiArchetype: string;
  rangeType: RangeType;
  stats: HeroTemplateStats;
  attackRange: number;
  qRange: number;
  eRange: number;
  rRange: number;
  skillNamesZh: Readonly<Record<SkillKey, string>>;
  skillNamesEn?: Readonly<Record<SkillKey, string>>;
  passiveNameZh: string;
  build: HeroTemplateBuild;
  /** Height of the model in metres. */
  targetHeightM: number;
  /** What only screens, effects and voices read. */
  presentation?: Readonly<Record<string, unknown>>;
}

export interface HeroTemplateStats {
  baseHp: number;
  hpPerLevel: number;
  baseMana: number;
  manaPerLevel: number;
  hpRegen5: number;
  hpRegen5PerLevel: number;
  mpRegen5: number;
  mpRegen5PerLevel: number;
  baseAd: number;
  adPerLevel: number;
  baseAs: number;
  asGrowthPct: number;
  baseArmor: number;
  armorPerLevel: number;
  baseMr: number;
  mrPerLevel: number;
  moveSpeed: number;
  projectileSpeed: number;
}

export interface HeroTemplateBuild {
  spells: readonly string[];
  starter: readonly string[];
  boots: readonly string[];
  core: readonly string[];
  situational: readonly string[];
}

export const HERO_TEMPLATES: readonly HeroTemplate[] = [];

export const HERO_TEMPLATE_IDS: readonly string[] = HERO_TEMPLATES.map((template) => template.id);

/** Effect themes of template heroes, by hero id. */
export const HERO_TEMPLATE_VISUALS: ReadonlyMap<string, { vfxTheme: string }> = new Map();

export function isHeroTemplateId(value: unknown): value is string {
  return typeof value === 'string' && HERO_TEMPLATE_IDS.includes(value);
}
