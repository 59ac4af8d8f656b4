import type { UiHeroRatings } from '#catalog/heroes/hero-record';
import { INSCRIPTION_SLOTS_PER_COLOR } from '#core/catalogs/inscription-catalog';
import type { InscriptionEntry } from '#core/catalogs/inscription-page';
import type { SkillKey } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';

/**
 * Texts and advice about a hero for the screens. Names, roles, skills, items and spells are not repeated
 * here; they come from the hero's data and its English texts. Numbers of the match never appear in these
 * texts.
 */
export interface HeroV1Meta {
  readonly id: string;
  readonly lanesZh: string;
  readonly lanesEn: string;
  /** From 1 (easiest) to 3. */
  readonly difficulty: number;
  readonly ratings: UiHeroRatings;
  readonly loreEn: string;
  readonly mottoZh: string;
  readonly mottoEn: string;
  readonly weaponZh: string;
  readonly weaponEn: string;

  /** The skills of the signature combo in the order in which they are cast. */
  readonly combo: readonly (readonly [key: SkillKey, zh: string, en: string])[];
  readonly maxOrder: {
    readonly primary: SkillKey;
    readonly secondary: SkillKey;
    readonly summaryZh: string;
    readonly summaryEn: string;
  };
  readonly tips: Readonly<Record<'laning' | 'teamfight', string>>;
  readonly strongAgainst: readonly [string, string];
  readonly weakAgainst: readonly [string, string];

  /** If absent, boots, core and situational items from the hero's data are recommended. */
  readonly recommendedItems?: readonly string[];
  readonly recommendedRune: RunePage;
  readonly runeReasonZh: string;
  readonly inscriptions: HeroPresetTexts;

  readonly casterArchetype: CasterArchetype;
  readonly skillRoles: BySlot<SkillRole>;
  /** Casters comment when these two skills are cast one after the other. */
  readonly comboTrigger: {
    readonly firstSlot: number;
    readonly secondSlot: number;
    readonly comboNameZh: string;
    readonly callout: string;
  };
  /** Replaces the casters' standard sentences. */
  readonly commentary?: {
    readonly level6SpikeZh: string;
    readonly counterplayZh: string;
    readonly castLines: BySlot<KitLine>;
    /** Skills on which casters never comment. */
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

/** Names of the caster of the skill, the target and the place, as spoken. */
export interface KitLineContext {
  readonly hero: string;
  readonly victim?: string;
  readonly zone: string;
}

export type KitLine = (context: KitLineContext) => string;

/** Texts and inscriptions of the hero's three builds: core, balanced and specialist. */
export interface HeroPresetTexts {
  readonly coreNameZh: string;
  readonly coreTagZh: string;
  readonly coreDescZh: string;
  readonly coreMatrix: InscriptionMatrix;
  /** Replaces parts of the recommended rune page. */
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

/** Arguments for `buildInscriptionPage`. */
export type InscriptionMatrix = readonly [red: ColorEntries, blue: ColorEntries, green: ColorEntries];
type ColorEntries = readonly InscriptionEntry[];

/** Fills all slots of each colour with one inscription. */
export function fullMatrix(red: string, blue: string, green: string): InscriptionMatrix {
  const fill = (id: string): ColorEntries => [[id, INSCRIPTION_SLOTS_PER_COLOR]];
  return [fill(red), fill(blue), fill(green)];
}

/** The combo as one line: "W 星绫护住队友 → E 星网定住追兵 → …" */
export function comboLine({ combo }: HeroV1Meta, language: 'zh' | 'en'): string {
  return combo.map(([key, zh, en]) => `${key} ${language === 'zh' ? zh : en}`).join(' → ');
}
