/*
 * Condenses a hero's skill into one flat record of range, radius, damage, control, healing and
 * shield. Names and numbers come first from the registry's entry for the hero, then from the hero
 * data passed in, and last from constants, so an incomplete hero still gets a usable skill.
 * Control, healing and shields are read from the words of the description, while damage depends on
 * the slot and the kind.
 */
import type { PveCc } from '#adventure/common/pve-records';
import { fixed2 } from '#adventure/common/run-arithmetic';
import { KIND_BY_SLOT } from '#adventure/world/heroes/world-skill';
import type { HeroData, SkillData } from '#core/heroes/data/hero-data';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { SkillKey } from '#core/model/basics';
import { coreToMeters } from '#core/sessions/arena-scene';

export type StageSkillKind = 'skillshot' | 'cone_volley' | 'dash' | 'aoe_ground' | 'aoe_self' | 'buff_heal';

/**
 * A simplified skill. Used by allies and simplified heroes, and for the name and look of other heroes'
 * skills.
 */
export interface StageSkill {
  readonly slot: SkillKey;
  readonly id: string;
  readonly nameZh: string;
  readonly descZh: string;
  readonly kind: StageSkillKind;
  /**
   * Starts at the first rank. `StageRun.updateSkillCooldown` puts a changed copy in its place, so
   * a reference held from before keeps the old value.
   */
  readonly cooldownSec: number;
  readonly rangeM: number;
  readonly radiusM: number;
  /** Multiplied by the caster's attack damage. */
  readonly damageMult: number;
  readonly cc: PveCc;
  readonly ccDuration: number;
  /** Shares of maximum health. */
  readonly healPct: number;
  readonly shieldPct: number;
  readonly color: string;
}

/**
 * An absent or unlisted behavior finds nothing here, and the slot then decides the kind.
 */
const KIND_BY_BEHAVIOR: ReadonlyMap<string | undefined, StageSkillKind> = new Map([
  ['skillshot', 'skillshot'],
  ['cone_volley', 'cone_volley'],
  ['dash', 'dash'],
  ['blink_strike', 'dash'],
  ['aoe_delayed', 'aoe_ground'],
  ['aoe_self', 'aoe_self'],
  ['sanctuary', 'aoe_self'],
  ['buff_heal', 'buff_heal'],
]);

/** Effects of a skill other than damage are derived from its description; the first matching row counts. */
const CONTROLS: readonly [words: RegExp, cc: PveCc, seconds: number][] = [
  [/击飞|撞飞|knockup/i, 'knockup', 0.95],
  [/击退|踢飞|knockback/i, 'knockback', 0.6],
  [/拉拽|铁索|pull/i, 'pull', 0.7],
  [/眩晕|晕眩|魅惑|恐惧|stun|charm/i, 'stun', 1.15],
  [/禁锢|定身|root/i, 'root', 1.25],
  [/减速|寒霜|slow/i, 'slow', 2],
];
/**
 * Life steal (吸血) counts as healing too.
 */
const HEALS = /回复|治疗|回血|吸血/;
/**
 * Damage reduction (减伤) is treated as a shield.
 */
const SHIELDS = /护盾|护体|金钟|屏障|减伤/;

export function buildStageSkill(hero: HeroData, slot: SkillKey): StageSkill {
  const data: SkillData | undefined = hero.skills[slot];
  const kit = sharedHeroRegistry.get(hero.id)?.skills[slot];
  const kind = KIND_BY_BEHAVIOR.get(data?.behavior) ?? KIND_BY_SLOT[slot];
  const text = data?.description ?? '';
  // A description with both 击飞 and 减速 gives a knockup of 0.95 s and no slow, because the knockup
  // row comes first.
  const control = CONTROLS.find(([words]) => words.test(text));
  const isUltimate = slot === 'R';
  const castRange = typeof kit?.castRange === 'number' ? kit.castRange : kit?.castRange?.[0];
  // `||` lets a range of 0 fall through to the next source, whereas the cooldown below uses `??`
  // and keeps a 0.
  const range = castRange || kit?.indicator?.range || data?.range || 550;
  const radius = kit?.indicator?.radius || kit?.indicator?.width || data?.radius || 220;
  // The slot is tested before the kind: an R of kind `buff_heal` still deals 2.9 times attack
  // damage and heals 14%, while a Q of that kind deals none.
  return {
    slot,
    id: `${hero.id}_${slot.toLowerCase()}`,
    nameZh: kit?.name ?? data?.name ?? `${hero.name}·${slot}`,
    descZh: data?.description ?? '施展本命神通。',
    kind,
    cooldownSec: fixed2(kit?.cooldown[0] ?? data?.cooldown ?? (isUltimate ? 56 : 9)),
    rangeM: fixed2(Math.max(1.5, coreToMeters(range))),
    radiusM: fixed2(Math.max(1, coreToMeters(radius))),
    damageMult: isUltimate ? 2.9 : kind === 'buff_heal' ? 0 : 1.8,
    cc: control?.[1] ?? 'none',
    ccDuration: control?.[2] ?? 0,
    healPct: kind === 'buff_heal' ? 0.14 : HEALS.test(text) ? 0.08 : 0,
    shieldPct: SHIELDS.test(text) ? (isUltimate ? 0.22 : 0.14) : 0,
    color: data?.color ?? hero.accentColor ?? '#38bdf8',
  };
}
