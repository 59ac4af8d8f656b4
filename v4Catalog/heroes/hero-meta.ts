import type { UiHeroRatings } from '#catalog/heroes/hero-record';
import { INSCRIPTION_SLOTS_PER_COLOR } from '#core/content/catalogs/inscription-catalog';
import type { InscriptionEntry } from '#core/content/catalogs/inscription-page';
import type { SkillKey } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';

/**
 * What is written about a hero for the screens. Whatever the hero's data or its English words already say (names,
 * role, skills, items, spells) is read there, and no text here repeats a number of the match.
 */
export interface HeroV1Meta {
  readonly id: string;
  readonly lanesZh: string;
  readonly lanesEn: string;
  /** From 1, the easiest, to 3. */
  readonly difficulty: number;
  readonly ratings: UiHeroRatings;
  readonly loreEn: string;
  readonly mottoZh: string;
  readonly mottoEn: string;
  readonly weaponZh: string;
  readonly weaponEn: string;
  /** Stands between the name and the text of an ability in Chinese; " · " when absent. */
  readonly abilitySeparator?: string;

  /** The signature combo, in casting order. */
  readonly combo: readonly (readonly [key: SkillKey, zh: string, en: string])[];
  readonly maxOrder: {
    /** The skills of the first three levels. */
    readonly opening: readonly SkillKey[];
    readonly primary: SkillKey;
    readonly secondary: SkillKey;
    readonly summaryZh: string;
    readonly summaryEn: string;
  };
  readonly tips: Readonly<Record<'laning' | 'laningEn' | 'teamfight' | 'teamfightEn', string>>;
  readonly strongAgainst: readonly [string, string];
  readonly weakAgainst: readonly [string, string];

  /** Boots, core and situational items of the hero's data when absent. */
  readonly recommendedItems?: readonly string[];
  readonly recommendedRune: RunePage;
  readonly runeReasonZh: string;
  readonly runeReasonEn: string;
  readonly inscriptions: HeroPresetTexts;

  readonly casterArchetype: CasterArchetype;
  readonly skillRoles: BySlot<SkillRole>;
  /** The two casts in a row that deserve a shout. */
  readonly comboTrigger: {
    readonly firstSlot: number;
    readonly secondSlot: number;
    readonly comboNameZh: string;
    readonly callout: string;
  };
  /** In place of the casters' stock sentences. */
  readonly commentary?: {
    readonly level6SpikeZh: string;
    readonly counterplayZh: string;
    readonly castLines: BySlot<KitLine>;
    /** Skills whose casts are never called out. */
    readonly quietSkills?: readonly SkillKey[];
  };
  readonly casterFlavor?: { readonly kitFlavor: string; readonly carryCue: string };
}

type BySlot<T> = readonly [Q: T, W: T, E: T, R: T];

export type CasterArchetype =
  'engage' | 'assassin' | 'hypercarry' | 'poke' | 'control' | 'sustain' | 'skirmisher';

export type SkillRole =
  | 'engage'
  | 'cc'
  | 'burst'
  | 'mobility'
  | 'shield'
  | 'heal'
  | 'execute'
  | 'global'
  | 'poke'
  | 'zone'
  | 'stealth'
  | 'transform';

/** The spoken names of who casts, at whom and where. */
export interface KitLineContext {
  readonly hero: string;
  readonly victim?: string;
  readonly zone: string;
}

export type KitLine = (context: KitLineContext) => string;

/** A hero's three inscription builds: core, balanced and specialist. */
export interface HeroPresetTexts {
  readonly coreNameZh: string;
  readonly coreTagZh: string;
  readonly coreDescZh: string;
  readonly coreMatrix: InscriptionMatrix;
  /** Laid over the hero's recommended rune page. */
  readonly coreKeystone?: Partial<RunePage>;
  readonly balNameZh: string;
  readonly balDescZh: string;
  readonly balMatrix: InscriptionMatrix;
  readonly specNameZh: string;
  readonly specTagZh: string;
  readonly specDescZh: string;
  readonly specMatrix: InscriptionMatrix;
  readonly specKeystone?: Partial<RunePage>;
}

/** The arguments of `buildInscriptionPage`. */
export type InscriptionMatrix = readonly [red: ColorEntries, blue: ColorEntries, green: ColorEntries];
type ColorEntries = readonly InscriptionEntry[];

/** Every slot of a colour holds the same inscription. */
export function fullMatrix(red: string, blue: string, green: string): InscriptionMatrix {
  const fill = (id: string): ColorEntries => [[id, INSCRIPTION_SLOTS_PER_COLOR]];
  return [fill(red), fill(blue), fill(green)];
}

/** "W 星绫护住队友 → E 星网定住追兵 → …" */
export function comboLine({ combo }: HeroV1Meta, language: 'zh' | 'en'): string {
  return combo.map(([key, zh, en]) => `${key} ${language === 'zh' ? zh : en}`).join(' → ');
}
