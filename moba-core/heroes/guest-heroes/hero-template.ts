/*
 * Describes the record from which a template hero is built. The kit builder reads names,
 * statistics and ranges from it, while class and damage type choose the numbers and the scaling
 * statistic. The bot profile derivation reads lanes, build, archetype and damage profile from the
 * same record. Optional fields are mostly descriptive.
 */
import type { HeroClass } from '#core/heroes/data/hero-data';
import type { CatalogHero } from '#core/heroes/guest-heroes/catalog-hero';
import type { SkillKey } from '#core/model/basics';

type SkillTexts = Readonly<Record<SkillKey, string>>;

/**
 * A hero that consists of class, statistics, ranges and names only. The template kit provides its skills.
 */
export interface HeroTemplate {
  /**
   * Also the prefix of skill ids and buff keys, such as guest_q or guest_p_stacks.
   */
  readonly id: string;
  readonly nameZh: string;
  readonly nameEn?: string;
  readonly titleZh: string;
  readonly titleEn?: string;
  readonly role: HeroClass;
  readonly roleEn?: string;
  readonly coreRoles: readonly string[];
  /**
   * Order matters: a 战士 whose first lane is 'jungle' gets the fast route as a bot.
   */
  readonly lanes: readonly string[];
  readonly aiArchetype: CatalogHero['aiArchetype'];
  readonly damageProfile: CatalogHero['damageProfile'];

  /**
   * Picks ability power or bonus attack damage for scaling, and magic resistance or armour for the
   * shred of E.
   */
  readonly damageType: 'physical' | 'magical';
  readonly stats: Omit<CatalogHero['stats'], 'attackRange' | 'attackCooldown'>;
  readonly attackRange: number;
  readonly rangeType: CatalogHero['rangeType'];
  /** Height of the model; taller heroes also have wider bodies. */
  readonly targetHeightM: number;
  /**
   * From 760 upwards, bots treat even a melee hero as having a long-range probe.
   */
  readonly qRange: number;
  readonly eRange: number;
  readonly rRange: number;

  readonly skillNamesZh: SkillTexts;
  readonly skillNamesEn?: SkillTexts;
  readonly passiveNameZh: string;
  readonly passiveNameEn?: string;
  readonly passiveDescZh?: string;
  readonly passiveDescEn?: string;
  readonly qDescZh?: string;
  readonly wDescZh?: string;
  readonly eDescZh?: string;
  readonly rDescZh?: string;
  readonly skillDescsZh?: readonly string[];
  readonly skillDescsEn?: readonly string[];
  /**
   * Its spells become the default pair in the kit as well as in the bot profile.
   */
  readonly build: CatalogHero['build'];
  /** Slots of the basic skills in the order in which they are raised. */
  readonly levelOrder?: readonly number[];
  readonly tagsZh?: readonly string[];

  readonly lanesZh?: string;
  readonly lanesEn?: string;
  readonly race?: string;
  readonly species?: string;
  readonly faction?: string;
  readonly difficulty?: number;
  readonly v4Ratings?: { attack: number; magic: number; defense: number; control: number };
  readonly loreZh?: string;
  readonly loreEn?: string;
  readonly primaryColor?: string;
  readonly secondaryColor?: string;
  readonly weaponClass?: string;
  readonly weaponZh?: string;
  readonly kitStyle?: string;
  readonly vfxTheme?: string;
  readonly casterArchetype?: string;
  readonly pack?: string;
  readonly voice?: Readonly<Record<string, { zh: string; en: string }>>;
}
