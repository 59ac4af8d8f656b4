/*
 * Supplies what casters say about a hero: facts and sentences for each skill, the combo to watch
 * for, and phrases for the hero as a whole. The tables are built once when the module loads, from
 * the hero metadata for regular heroes and from templates for guest heroes. The getters look among
 * the templates first, so a template wins over a regular hero with the same id. The exported
 * tables hold regular heroes alone, which makes the getters the way to reach both kinds.
 */
import { templateKit, templateProfile } from '#catalog/heroes/guest-heroes/template-commentary';
import {
  type CasterArchetype,
  comboLine,
  type HeroV1Meta,
  type KitLine,
  type SkillRole,
} from '#catalog/heroes/hero-meta';
import { tabulateHeroes, type WholeHeroData } from '#catalog/heroes/hero-metadata';
import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';

/** Facts about a hero's skills for the casters. */
export interface HeroCommentaryKit {
  readonly heroId: string;
  readonly nameZh: string;
  readonly passiveName: string;
  readonly passiveNoteZh: string;
  readonly signatureComboZh: string;
  readonly level6SpikeZh: string;
  readonly counterplayZh: string;
  readonly comboTrigger: HeroComboTrigger;
  /** In the order of the slots. */
  readonly skills: readonly HeroCommentarySkill[];
}

/** The combo is recognised when the second slot is cast shortly after the first. */
export interface HeroComboTrigger {
  /**
   * Slots are positions in the kit's skills: 2 and then 0 means E followed by Q.
   */
  readonly firstSlot: number;
  readonly secondSlot: number;
  readonly comboNameZh: string;
  readonly callout: KitLine;
}

export interface HeroCommentarySkill {
  readonly slot: number;
  readonly key: SkillKey;
  readonly name: string;
  readonly role: SkillRole;
  /** Whether casters may comment on each cast. */
  readonly highlightOnCast: boolean;
  /** What the skill is for, in a few words that can be spoken. */
  readonly mechanicZh: string;
  /**
   * Both writeKit and templateKit put exactly one sentence here.
   */
  readonly castLines: readonly KitLine[];
}

/** Phrases with which casters describe a hero. */
export interface HeroCasterProfile {
  readonly epithet: string;
  readonly archetype: CasterArchetype;
  /** The highlights of the hero's skills, as a phrase. */
  readonly kitFlavor: string;
  /** Said when the hero dominates a fight. */
  readonly carryCue: string;
}

export const HERO_COMMENTARY_KITS: ReadonlyMap<string, HeroCommentaryKit> = tabulateHeroes(writeKit);

/**
 * The hero's own casterFlavor is spread last, so it can replace any of these phrases, and a hero
 * without one keeps them all.
 */
export const HERO_CASTER_PROFILES: ReadonlyMap<string, HeroCasterProfile> = tabulateHeroes(
  (meta, { name, title, passive, skills: { Q, R } }) => ({
    epithet: title,
    archetype: meta.casterArchetype,
    kitFlavor: `${passive.name}联动、${Q.name}与${R.name}核心爆发`,
    carryCue: `${name}挥动${meta.weaponZh}势不可挡，一记${R.name}瞬间撕裂整片团战！`,
    ...meta.casterFlavor,
  }),
);

export function getHeroCommentaryKit(heroId = ''): HeroCommentaryKit | undefined {
  return TEMPLATE_KITS.get(heroId) ?? HERO_COMMENTARY_KITS.get(heroId);
}

export function getSkillCommentary(
  heroId: string | undefined,
  slot: number,
): HeroCommentarySkill | undefined {
  // A slot outside the kit gives undefined, as an unknown hero does.
  return getHeroCommentaryKit(heroId)?.skills[slot];
}

export function getHeroCasterFlavor(heroId = ''): HeroCasterProfile | undefined {
  return TEMPLATE_PROFILES.get(heroId) ?? HERO_CASTER_PROFILES.get(heroId);
}

/**
 * These maps are set after the functions above are defined, so the getters must not be called
 * while this module is still loading.
 */
const TEMPLATE_KITS = new Map(HERO_TEMPLATES.map((hero) => [hero.id, templateKit(hero)]));
const TEMPLATE_PROFILES = new Map(HERO_TEMPLATES.map((hero) => [hero.id, templateProfile(hero)]));

function writeKit(meta: HeroV1Meta, { name, passive, skills }: WholeHeroData): HeroCommentaryKit {
  const { commentary: own, comboTrigger } = meta;
  const { R } = skills;
  // Each text written for the hero takes precedence over the stock one, separately for each field
  // and each slot. The mechanic comes from the first combo step that uses the skill; a skill
  // absent from the combo gets an empty text, which the catalog test rejects. The combo callout is
  // a finished text, so its function ignores hero, zone and victim.
  return {
    heroId: meta.id,
    nameZh: name,
    passiveName: passive.name,
    passiveNoteZh: passive.description,
    signatureComboZh: comboLine(meta, 'zh'),
    level6SpikeZh: own?.level6SpikeZh ?? `六级解锁【${R.name}】，${R.description}`,
    counterplayZh:
      own?.counterplayZh ?? `留意避开${name}的【${R.name}】核心发力窗口，在其关键位移或控制冷却时反打。`,
    comboTrigger: { ...comboTrigger, callout: () => comboTrigger.callout },
    skills: SKILL_KEYS.map((key, slot) => ({
      slot,
      key,
      name: skills[key].name,
      role: meta.skillRoles[slot]!,
      highlightOnCast: !own?.quietSkills?.includes(key),
      mechanicZh: meta.combo.find(([step]) => step === key)?.[1] ?? '',
      castLines: [own?.castLines[slot] ?? stockCastLine(skills[key].name)],
    })),
  };
}

function stockCastLine(skillName: string): KitLine {
  // For a skill named 踏月而来, hero 甲 and zone 河道 without a victim this gives 踏月而来！！河道甲果断施法直指敌阵！
  return ({ hero, victim = '敌阵', zone }) => `${skillName}！！${zone}${hero}果断施法直指${victim}！`;
}
