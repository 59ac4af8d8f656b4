/*
 * Turns a hero's skill record into the definition used for casting. Missing values get defaults,
 * the behavior decides how the skill is aimed, and values per rank become lists. The definition
 * and its `onCommit` share one id. The lists are copied, so changing a list in the definition
 * leaves the record untouched.
 */
import type { SkillData, SkillFlag } from '#core/heroes/data/hero-data';
import { createSkillCommit } from '#core/heroes/skills/skill-behaviors';
import type { SkillDefinition, SkillIndicator, SkillTargetType } from '#core/model/hero-definition';

const DEGREE = Math.PI / 180;

/** Builds a working skill from its data. */
export function buildSkillDefinition(heroId: string, data: SkillData): SkillDefinition {
  // An explicit id wins; otherwise hero `mage` with slot `Q` gives `mage_q`.
  const id = data.id ?? `${heroId}_${data.slot.toLowerCase()}`;
  const maxRank = data.slot === 'R' ? 3 : 5;
  // Either mark is enough. A passive skill gets cast time 0 and a `canCast` that refuses every
  // cast.
  const isPassive = data.isPassive === true || data.behavior === 'passive';
  const has = (flag: SkillFlag) => data.flags?.includes(flag) === true;
  return {
    id,
    slot: data.slot,
    name: data.name,
    maxRank,
    ...describeTargeting(data),
    castRange: data.range,
    castTime: isPassive ? 0 : (data.castTime ?? 0.2),
    recovery: data.recovery,
    moveCancelableAfter: data.moveCancelableAfter,
    skillCancelableBy: data.skillCancelableBy && [...data.skillCancelableBy],
    interruptsAA: data.interruptsAA,
    cancelable: data.cancelable,
    moveCancelResetsAA: data.moveCancelResetsAA,
    cooldown: listByRank(data.cooldowns, data.cooldown, maxRank),
    cost: listByRank(data.costs, data.manaCost, maxRank),
    canCast: isPassive ? () => false : undefined,
    flashBufferable: has('flashBufferable'),
    castableWhileDashing: has('castableWhileDashing'),
    castableWhileCC: has('castableWhileCC'),
    isMobility: data.behavior === 'dash' || data.behavior === 'blink_strike',
    resetsAA: has('aaReset'),
    revealsFromBush: data.damage > 0 || data.behavior === 'skillshot' || data.behavior === 'targeted',
    onCommit: createSkillCommit(id, data, listByRank(data.damages, data.damage, maxRank)),
  };
}

/** A non-empty list per rank takes precedence over the single value. */
function listByRank(list: readonly number[] | undefined, value: number, ranks: number): number[] {
  // An empty list counts as missing: value 80 with 3 ranks gives [80, 80, 80]. A given list keeps
  // its own length, even if that differs from `ranks`.
  return list?.length ? [...list] : new Array<number>(ranks).fill(value);
}

function describeTargeting(data: SkillData): { targetType: SkillTargetType; indicator: SkillIndicator } {
  // `||` also replaces a range of 0, so 0 becomes 600, while 100 is raised to 250. This affects
  // only the indicator; `castRange` keeps the raw value.
  const range = Math.max(250, data.range || 600);
  switch (data.behavior) {
    case 'targeted':
      return { targetType: 'enemyUnit', indicator: { shape: 'target', range } };
    case 'skillshot': {
      // Skillshots have their own fallback and minimum: no range gives 800, and 200 gives 300.
      const length = Math.max(300, data.range || 800);
      return {
        targetType: 'direction',
        indicator: { shape: 'line', range: length, width: data.width ?? 90 },
      };
    }
    case 'cone_volley': {
      const length = Math.max(250, data.range || 550);
      const coneAngleRad = (data.angle ?? 65) * DEGREE;
      return { targetType: 'direction', indicator: { shape: 'cone', range: length, coneAngleRad } };
    }
    case 'aoe_self':
    case 'buff_heal':
      return { targetType: 'self', indicator: aroundCaster(data) };
    case 'sanctuary':
      return { targetType: 'ground', indicator: aroundCaster(data) };
    case 'transform':
    case 'passive':
      return { targetType: 'self', indicator: pointCircle(data, range) };
    // Dashes, blink strikes and other behaviors without a case are aimed at a point on the ground.
    default:
      return { targetType: 'ground', indicator: pointCircle(data, range) };
  }
}

function aroundCaster(data: SkillData): SkillIndicator {
  // A radius of 0 or none becomes 280; 100 is raised to 180.
  return { shape: 'selfAoe', radius: Math.max(180, data.radius || 280) };
}

function pointCircle(data: SkillData, range: number): SkillIndicator {
  return { shape: 'circle', range, radius: Math.max(140, data.radius || 220) };
}
