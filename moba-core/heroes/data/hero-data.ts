import type { ResourceType, SkillKey } from '#core/model/basics';
import type { RangeType } from '#core/model/unit-stats';

// Heroes as data: one `HeroData` record per hero in the hero data table, which `hero-adapters.ts` turns into a hero
// definition.

export type HeroClass = '坦克' | '战士' | '刺客' | '法师' | '射手' | '辅助';

/** The simulation uses statistics, skills, forms and default spells; everything else is for screens. */
export interface HeroData {
  readonly id: string;
  readonly name: string;
  /** Same as the name when absent. */
  readonly title?: string;
  readonly role: HeroClass;
  /** Play pattern, such as "support_catcher". */
  readonly archetype?: string;
  readonly lanes?: readonly string[];
  readonly race?: string;
  readonly species?: string;
  readonly faction?: string;
  readonly difficulty?: number;
  readonly powerSpike?: string;
  readonly ratings?: HeroRatings;
  readonly lore?: string;
  readonly designNote?: string;
  readonly price?: { readonly spiritStone: number; readonly coupon: number };
  /** Anything but "energy" and "none" counts as "mana". */
  readonly resourceType?: ResourceType | (string & {});
  /** "ranged" from an attack range of 350 on when absent. */
  readonly rangeType?: RangeType;
  readonly primaryColor?: string;
  readonly secondaryColor?: string;
  readonly accentColor?: string;

  readonly baseHp: number;
  readonly hpPerLevel: number;
  readonly hpRegen5?: number;
  readonly hpRegen5PerLevel?: number;
  readonly baseMana: number;
  readonly manaPerLevel: number;
  readonly mpRegen5?: number;
  readonly mpRegen5PerLevel?: number;
  readonly baseAd: number;
  readonly adPerLevel: number;
  readonly baseAp?: number;
  readonly apPerLevel?: number;
  readonly baseCrit?: number;
  readonly baseArmor: number;
  readonly armorPerLevel: number;
  readonly baseMr: number;
  readonly mrPerLevel: number;
  /** Attacks per second; derived from `attackCooldown` when absent. */
  readonly baseAs?: number;
  /** Attack speed growth in percent per level. */
  readonly asGrowthPct?: number;
  readonly moveSpeed: number;
  readonly attackRange: number;
  /** Seconds between attacks. */
  readonly attackCooldown: number;
  /** Share of an attack spent winding up. */
  readonly attackWindupPct?: number;
  readonly projectileSpeed?: number;
  readonly collisionRadius?: number;
  /** For picking the hero with a pointer. */
  readonly selectRadius?: number;
  readonly weaponStyle?: string;
  readonly bodyScale?: number;

  /** The first one is the classic skin. */
  readonly skins?: readonly HeroSkinData[];
  readonly passive?: HeroPassiveData;
  readonly skills: Readonly<Record<SkillKey, SkillData>>;
  readonly forms?: Readonly<Record<string, HeroFormData>>;
  readonly recommendedBuild?: HeroBuildData;
}

/** Whole numbers up to 10. */
export interface HeroRatings {
  readonly damage: number;
  readonly toughness: number;
  readonly control: number;
  readonly mobility: number;
}

export interface HeroSkinData {
  readonly id: string;
  readonly name?: string;
  readonly tier?: string;
  readonly theme?: string;
  readonly priceCoupon?: number;
  readonly primaryColor?: string;
  readonly secondaryColor?: string;
  readonly accentColor?: string;
  readonly capeColor?: string;
  readonly metalness?: number;
}

/** Texts only; the effect of a passive is implemented in the hero's kit. */
export interface HeroPassiveData {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly numbers?: KitNumbers;
}

/** Numbers that only the hero's own kit uses; lists have one entry per rank. */
export type KitNumbers = Readonly<Record<string, number | readonly number[]>>;

export interface HeroFormData {
  /** Same as the form's key when absent. */
  readonly id?: string;
  readonly rangeType: RangeType;
  readonly attackRange: number;
  readonly projectileSpeed: number;
  readonly attackWindupPct: number;
  readonly skills: Readonly<Record<Exclude<SkillKey, 'R'>, SkillData>>;
}

export interface HeroBuildData {
  readonly starter?: readonly string[];
  readonly boots?: readonly string[];
  readonly core?: readonly string[];
  readonly situational?: readonly string[];
  readonly spells?: readonly [string, string];
  readonly runeTree?: string;
  readonly keystone?: string;
}

/** How the skill works. Anything else, or nothing, is a hit on an area of the ground. */
export type SkillBehavior =
  | 'transform'
  | 'buff_heal'
  | 'sanctuary'
  | 'passive'
  | 'dash'
  | 'blink_strike'
  | 'skillshot'
  | 'cone_volley'
  | 'targeted'
  | 'aoe_self'
  | 'aoe_delayed';

export type SkillFlag =
  | 'flashBufferable'
  | 'castableWhileDashing'
  | 'castableWhileCC'
  | 'aaReset'
  | 'pierce'
  | 'ignoresTerrain'
  | 'unstoppable';

/** Duration of shields given by skills that have no code of their own. */
export const SKILL_SHIELD_SEC = 4;

/**
 * One skill. Where both exist, a list per rank takes precedence over the single value. Durations are in
 * seconds.
 */
export interface SkillData {
  /** Hero id, underscore and lowercase slot letter when absent. */
  readonly id?: string;
  readonly slot: SkillKey;
  readonly name: string;
  readonly description?: string;

  readonly cooldown: number;
  readonly cooldowns?: readonly number[];
  readonly manaCost: number;
  readonly costs?: readonly number[];
  readonly damage: number;
  readonly damages?: readonly number[];
  /** Scaling as fractions of the caster's statistics. */
  readonly adRatio: number;
  readonly apRatio: number;
  readonly bonusAdRatio?: number;
  readonly armorRatio?: number;
  readonly damageType?: 'physical' | 'magical' | 'true' | 'none';

  readonly behavior?: SkillBehavior | (string & {});
  readonly isPassive?: boolean;
  readonly range?: number;
  readonly radius?: number;
  readonly width?: number;
  /** Missile or dash speed. */
  readonly speed?: number;
  /** Degrees. */
  readonly angle?: number;
  /** Before a delayed area strikes. */
  readonly delay?: number;
  readonly castTime?: number;
  readonly recovery?: number;
  readonly moveCancelableAfter?: number;
  readonly skillCancelableBy?: readonly SkillKey[];
  readonly interruptsAA?: boolean;
  readonly cancelable?: boolean;
  readonly moveCancelResetsAA?: boolean;
  readonly flags?: readonly SkillFlag[];

  readonly shieldAmount?: number;
  readonly healAmount?: number;
  /** Movement speed of the caster. */
  readonly hasteDuration?: number;
  readonly hasteAmount?: number;
  /** Attack speed of the caster; 0.45 for 45 %. */
  readonly asBoostDuration?: number;
  readonly asBoostAmount?: number;
  /** Used only by kits that burn their targets, not by the skill factory. */
  readonly burnDuration?: number;
  readonly numbers?: KitNumbers;

  // Put on each target hit.
  readonly stunDuration?: number;
  readonly knockupDuration?: number;
  readonly rootDuration?: number;
  readonly silenceDuration?: number;
  readonly blindDuration?: number;
  readonly fearDuration?: number;
  readonly charmDuration?: number;
  readonly tauntDuration?: number;
  readonly polymorphDuration?: number;
  readonly slowDuration?: number;
  readonly slowAmount?: number;
  readonly armorShredDuration?: number;
  readonly armorShredAmount?: number;
  readonly pullDist?: number;
  readonly knockbackDist?: number;

  readonly stealthDuration?: number;
  readonly color?: string;
  readonly vfxShape?: 'bolt' | 'wave';
}
