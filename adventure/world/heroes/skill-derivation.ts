/*
 * Turns a hero's core skill into the summary that the open world uses for aiming and display.
 * Values come from the registry's definition where it has them, then from the hero's data table,
 * then from defaults. Control, healing, shields and haste are not looked up but guessed from
 * fields and from words in the description. The kind is settled first because reach in a dash,
 * volley size, control and strength depend on it. Hand-made overrides are laid over the result at
 * the end.
 */
import type { PveCc } from '#adventure/common/pve-records';
import { fixed2 } from '#adventure/common/run-arithmetic';
import { worldKitOverrides } from '#adventure/world/heroes/world-kit-overrides';
import type { WorldSkill, WorldSkillKind } from '#adventure/world/heroes/world-skill';
import { KIND_BY_SLOT } from '#adventure/world/heroes/world-skill';
import type { HeroData, SkillData } from '#core/heroes/data/hero-data';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { ResourceType, SkillKey } from '#core/model/basics';
import type { SkillDefinition } from '#core/model/hero-definition';
import { coreToMeters } from '#core/sessions/arena-scene';

const SLOT_NAMES_EN = { Q: 'Arts I', W: 'Arts II', E: 'Arts III', R: 'Ultimate' };

/**
 * Keys may be undefined so that a skill without a behaviour can be looked up directly; it finds
 * nothing and falls back to its slot.
 */
const KIND_BY_BEHAVIOR: ReadonlyMap<string | undefined, WorldSkillKind> = new Map([
  ['skillshot', 'skillshot'],
  ['cone_volley', 'cone_volley'],
  ['dash', 'dash'],
  ['blink_strike', 'dash'],
  ['aoe_delayed', 'aoe_ground'],
  ['trap', 'aoe_ground'],
  ['aoe_self', 'aoe_self'],
  ['sanctuary', 'aoe_self'],
  ['targeted', 'targeted'],
  ['buff_heal', 'buff_heal'],
  ['channel', 'buff_heal'],
  ['passive', 'buff_heal'],
  ['transform', 'buff_heal'],
]);

/**
 * For the slots Q, W and E. Ultimates get 2.85 whatever their kind.
 */
const DAMAGE_MULTS: Record<WorldSkillKind, number> = {
  buff_heal: 1.45,
  aoe_ground: 1.75,
  aoe_self: 1.75,
  dash: 1.65,
  skillshot: 1.8,
  cone_volley: 1.8,
  targeted: 1.8,
};

/** The first row applies whose fields or words are found in the skill or its description. */
const CC_SIGNS: readonly { cc: PveCc; seconds: number; fields: (keyof SkillData)[]; words: RegExp }[] = [
  { cc: 'knockup', seconds: 0.95, fields: ['knockupDuration'], words: /击飞|撞飞|顶飞|knockup|airborne/i },
  { cc: 'knockback', seconds: 0.65, fields: [], words: /击退|踢飞|knockback/i },
  { cc: 'pull', seconds: 0.7, fields: [], words: /拉拽|拉向|铁索|钩|pull/i },
  {
    cc: 'stun',
    seconds: 1.15,
    fields: ['stunDuration', 'charmDuration', 'fearDuration', 'tauntDuration'],
    words: /眩晕|晕眩|魅惑|恐惧|嘲讽|化羊|stun|charm|fear/i,
  },
  { cc: 'root', seconds: 1.25, fields: ['rootDuration'], words: /禁锢|定身|困住|结界|root/i },
  { cc: 'slow', seconds: 2, fields: ['slowDuration'], words: /减速|寒霜|迟缓|slow/i },
];

/**
 * These patterns have no global flag, so repeated tests on the shared objects keep no position
 * between calls.
 */
const HEAL_WORDS = /回复|治疗|回血|吸血|疗愈/;
const SHIELD_WORDS = /护盾|护体|金钟|屏障|减伤/;
const HASTE_WORDS = /加速|移速|攻速|狂暴/;

export function deriveWorldSkill(hero: HeroData, slot: SkillKey): WorldSkill {
  const def = sharedHeroRegistry.get(hero.id)?.skills[slot];
  const data = hero.skills[slot];
  const override = worldKitOverrides.get(hero.id)?.[slot];
  // An overridden kind must be known here and not only in the final spread, since the volley
  // count, dash distance, control and strength below are derived from it.
  const kind = override?.kind ?? mapWorldSkillKind(data.behavior, slot);
  const reach = deriveReach(data, def);
  // Heroes without a resource and skills that change the stance cost nothing, even if their data
  // names a cost.
  const isFree = resourceTypeOf(hero) === 'none' || override?.transformsStance;
  const volleySize = slot === 'R' ? 5 : 3;
  // The order of the spreads matters: the override comes last and replaces derived values such as
  // the control or damage. The cooldown and cost are those of the first rank.
  return {
    slot,
    id: `${hero.id}_${slot.toLowerCase()}`,
    nameZh: def?.name || data.name || `${hero.name}·${slot}`,
    nameEn: `${hero.id.toUpperCase()} ${SLOT_NAMES_EN[slot]}`,
    descZh: data.description || '凝聚仙力施展本命神通。',
    kind,
    cooldownSec: fixed2(def?.cooldown[0] ?? data.cooldown),
    manaCost: isFree ? 0 : Math.max(0, Math.round(def?.cost[0] ?? data.manaCost)),
    ...reach,
    volleyCount: kind === 'cone_volley' ? volleySize : 1,
    dashDistanceM: kind === 'dash' ? reach.rangeM : 0,
    damageType: data.apRatio > data.adRatio ? 'magic' : 'physical',
    ...inferSkillCc(data, kind),
    ...inferStrength(data, kind),
    color: data.color ?? hero.accentColor ?? '#38bdf8',
    vfxShape: data.vfxShape ?? 'burst',
    flashBufferable: def?.flashBufferable ?? false,
    resetsAutoAttack: def?.resetsAA ?? false,
    recastStages: 1,
    recastWindowSec: 0,
    ...override,
  };
}

export function resourceTypeOf(hero: HeroData): ResourceType {
  return sharedHeroRegistry.get(hero.id)?.resourceType ?? (hero.baseMana > 0 ? 'mana' : 'none');
}

export function mapWorldSkillKind(behavior: string | undefined, slot: SkillKey): WorldSkillKind {
  return KIND_BY_BEHAVIOR.get(behavior) ?? KIND_BY_SLOT[slot];
}

/**
 * The length of the control comes from the table row, not from the field that gave it away: a
 * rootDuration of 2 still yields 1.25 seconds. A duration of 0 does not count as a sign.
 */
export function inferSkillCc(
  data: SkillData,
  kind: WorldSkillKind,
): Pick<WorldSkill, 'cc' | 'ccDurationSec'> {
  // Rows are tried from top to bottom, so a skill that both knocks up and slows is summarised as a
  // knockup of 0.95 seconds.
  const sign = CC_SIGNS.find(
    ({ fields, words }) => fields.some((field) => data[field]) || words.test(data.description ?? ''),
  );
  if (sign) return { cc: sign.cc, ccDurationSec: sign.seconds };
  // An ultimate on a ground area is assumed to stun for a second if nothing else is found. Other
  // skills without a sign have no control.
  return kind === 'aoe_ground' && data.slot === 'R'
    ? { cc: 'stun', ccDurationSec: 1 }
    : { cc: 'none', ccDurationSec: 0 };
}

/** In map units. Takes the skill's rank into account. */
export function castRangeAt(def: SkillDefinition | undefined, rank: number): number {
  const range = def?.castRange;
  // Ranks count from 1, so rank 3 reads index 2, and rank 0 is treated like rank 1. A missing
  // range, or a rank beyond the list, gives 0, which deriveReach takes as unknown.
  return (typeof range === 'number' ? range : range?.[Math.max(0, rank - 1)]) ?? 0;
}

function deriveReach(data: SkillData, def: SkillDefinition | undefined) {
  const isUltimate = data.slot === 'R';
  const indicator = def?.indicator;
  // A range of 0 counts as missing, hence the || operators: each source is asked only if the ones
  // before it gave nothing.
  const range = castRangeAt(def, 1) || indicator?.range || data.range || (isUltimate ? 600 : 500);
  const radius = indicator?.radius || indicator?.width || data.radius || (isUltimate ? 300 : 200);
  // The lower bound is in metres and applies after the conversion from map units, so that even
  // tiny skills can be aimed and drawn.
  const metres = (units: number, least: number) => fixed2(Math.max(least, coreToMeters(units)));
  return {
    rangeM: metres(range, 1.5),
    radiusM: metres(radius, 1),
    widthM: metres(indicator?.width ?? radius * 0.5, 0.6),
    projectileSpeed: metres(data.speed ?? 1800, 12),
  };
}

/**
 * Reads the strength from the description alone. A W of kind buff_heal whose text mentions a
 * shield gets no damage, a shield of 14 % of maximum health, and 24 % speed for 4 seconds. A
 * targeted Q that steals life keeps its 1.8 and heals 8 %, without any buff time.
 */
function inferStrength({ slot, description = '' }: SkillData, kind: WorldSkillKind) {
  const isBuff = kind === 'buff_heal';
  const heals = HEAL_WORDS.test(description);
  const shields = SHIELD_WORDS.test(description);
  const hastens = isBuff || HASTE_WORDS.test(description);
  // Buffs deal no damage if they heal or shield. One that does neither keeps 1.45, so that it has
  // some effect in the summary.
  const basicMult = isBuff && (heals || shields) ? 0 : DAMAGE_MULTS[kind];
  const healShare = isBuff ? 0.14 : 0.08;
  const shieldShare = slot === 'R' ? 0.22 : 0.14;
  return {
    damageMult: slot === 'R' ? 2.85 : basicMult,
    healPctMaxHp: heals ? healShare : 0,
    shieldPctMaxHp: shields ? shieldShare : 0,
    buffSpeedPct: hastens ? 0.24 : 0,
    buffDurationSec: hastens || shields ? 4 : 0,
  };
}
