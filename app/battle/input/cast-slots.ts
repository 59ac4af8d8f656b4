/*
 * Turns the number of a cast slot into the data for aiming it. The number alone decides the
 * branch: skills come first, then summoner spells, then items and the trinket, and each branch
 * fills gaps in its catalogue data with defaults to give one common SlotSpec. Two further
 * questions are answered apart from that: whether arming the slot makes sense at the moment, and
 * whether its skill reaches so far that a tactical scope should open first. Nothing is stored
 * between calls, so the answers follow the owner's HUD detail as passed in.
 */
import type { UnitFilter } from '#app/battle/input/unit-pick';
import { itemInSlot } from '#client/targeting/bag-lookups';
import {
  getSpellControlSpec,
  isSecondSpellCast,
  type SpellControlSpec,
} from '#client/targeting/spell-control-specs';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { castRangeAtRank } from '#core/combat/casts';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import { SKILL_KEYS, type UnitKind } from '#core/model/basics';
import { type SkillDefinition, type SkillIndicatorShape, skillOfForm } from '#core/model/hero-definition';
import type { ItemActive, ItemDefinition } from '#core/model/items';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, TRINKET_SLOT, ULTIMATE_SLOT } from '#core/model/unit-command';
import { ORDER_TRAVEL_SEC } from '#shared/input/early-taps';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isPioneerEyeHeld, OVER_SEC, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** How a slot is aimed. */
export interface SlotSpec {
  targetType: 'none' | 'self' | 'point' | 'vector' | 'direction' | 'unit';
  indicatorShape?: SkillIndicatorShape;
  coneAngleRad?: number;
  range: number;
  radius: number;
  width: number;
  /**
   * Matters for unit targets. Some self and point specs carry a filter too, simply because the
   * field is required.
   */
  unitFilter: UnitFilter;
  heroesOnly?: boolean;
  /** If set, only these kinds of units can be targeted. */
  kinds?: readonly UnitKind[];
  excludeSelf?: boolean;
  /** Goes to the player's own hero if no unit is pointed at. */
  takesSelf?: boolean;
  isFlash?: boolean;
  /** Moves the hero where the pointer is, whoever stands there. */
  isLeap?: boolean;
  /** The indicator shows where the cast will land, which is limited by its range. */
  clampGroundToRange?: boolean;
  isWardPlacement?: boolean;
}

export interface SlotOwner {
  hero: InterpolatedUnit | null;
  detail: SelfHeroHudDetail | undefined;
  /**
   * Starts at the first spell slot, so the index is the slot number minus FIRST_SPELL_SLOT.
   */
  localSpells: readonly string[];
}

/** Whether it makes sense to aim the slot now. The match makes the final decision. */
export function canArmCastSlot(slot: number, { hero, detail }: SlotOwner): boolean {
  // Stays undefined for the trinket slot, which is why the last return lets that slot pass without
  // an active.
  const active =
    slot >= FIRST_ITEM_SLOT && slot < TRINKET_SLOT ? itemInSlot(detail, slot)?.active : undefined;
  // A cooldown that ends within the travel time of an order already counts as ready, and a missing
  // entry counts as 0.
  const isReady = (detail?.cooldownsSec[slot] ?? 0) <= ORDER_TRAVEL_SEC;
  // Must come before the check for missing detail, which would let a dead hero arm anything.
  if (hero && !hero.alive) return active?.usableWhileDead === true && isReady;
  if (!detail) return true;
  if (slot < FIRST_SPELL_SLOT) {
    if ((detail.skillLevels[slot] ?? 0) === 0) return false;
    // An open recast window skips the cooldown and mana checks below, so a second cast can be
    // aimed while the cooldown already runs. An unlearned skill has been refused before this.
    if ((detail.recastRemainSec?.[slot] ?? 0) > OVER_SEC) return true;
    return isReady && (detail.skillCosts[slot] ?? 0) <= detail.mp;
  }
  // The recast list counts from 0 at the first spell slot, while the cooldown list is indexed by
  // the full slot number.
  if (slot < FIRST_ITEM_SLOT)
    return isReady || (detail.spellRecastRemainSec?.[slot - FIRST_SPELL_SLOT] ?? 0) > OVER_SEC;
  return isReady && (slot >= TRINKET_SLOT || active !== undefined);
}

/**
 * The outer ranges are tested first, so whatever remains is a spell slot. The second cast of a
 * spell needs no pointing and gets the shared self spec instead of the spell's own.
 */
export function resolveSlotSpec(slot: number, owner: SlotOwner): SlotSpec {
  if (slot < FIRST_SPELL_SLOT) return skillSpec(slot, owner);
  if (slot >= FIRST_ITEM_SLOT) return itemSpec(slot, owner.detail);
  const spellId = owner.localSpells[slot - FIRST_SPELL_SLOT];
  return isSecondSpellCast(owner.detail, slot, spellId) ? ON_SELF : spellSpec(spellId);
}

// ---------------------------------------------------------------- skills

/** For a hero beyond our own roster. */
const CONE_RECAST: SlotSpec = {
  targetType: 'direction',
  indicatorShape: 'cone',
  coneAngleRad: (40 * Math.PI) / 180,
  range: 900,
  radius: 900,
  width: 150,
  unitFilter: 'enemy',
};
/**
 * Used when no skill is found for the hero, form and slot, so that callers still get a complete
 * spec.
 */
const UNKNOWN_SKILL: SlotSpec = {
  targetType: 'direction',
  range: 800,
  radius: 200,
  width: 130,
  unitFilter: 'enemy',
};
const DEFAULT_RANGE = 650;
/** Strikes no minions or monsters. Belongs to a hero beyond our own roster. */
const SKILL_FOR_HEROES = 'shenji_r';

function skillSpec(slot: number, { detail }: SlotOwner): SlotSpec {
  // Has to run before the roster lookup, because the recast is aimed as a cone only while its
  // window is open. Afterwards the same slot goes through the lookup again.
  if (
    detail?.heroId === 'lingfeng' &&
    slot === ULTIMATE_SLOT &&
    (detail.recastRemainSec?.[slot] ?? 0) > OVER_SEC
  ) {
    return CONE_RECAST;
  }
  const skill = skillOfForm(sharedHeroRegistry.get(detail?.heroId ?? ''), detail?.formId, slot);
  if (!skill) return UNKNOWN_SKILL;
  const { indicator, targetType } = skill;
  // A missing rank is read as 1, but a known rank of 0 is passed on unchanged, because ?? replaces
  // only null and undefined.
  const castRange = castRangeAtRank(skill, detail?.skillLevels[slot] ?? 1) ?? 0;
  // The indicator's own range wins, then a positive cast range, then the fallback. A direction
  // skill with no indicator range and a cast range of 0 therefore gets 650.
  const range = indicator?.range ?? (castRange > 0 ? castRange : rangeWithoutCast(skill));
  // A cone without a radius is as deep as its range, so a range of 700 also gives a radius of 700.
  // Other shapes fall back to 210.
  const radius = indicator?.radius ?? (indicator?.shape === 'cone' ? range : 210);
  // A mobility skill aimed at a unit is not a leap, since it needs that unit rather than a place
  // on the ground. Ground points are clamped unless the policy is exactly 'cancel', so a skill
  // without a policy is clamped too.
  return {
    ...TARGETING[targetType],
    indicatorShape: indicator?.shape,
    coneAngleRad: indicator?.coneAngleRad,
    range,
    radius,
    width: indicator?.width ?? 130,
    heroesOnly: targetType === 'allyUnit' || skill.id === SKILL_FOR_HEROES,
    takesSelf: skill.selfTargetByDefault,
    isLeap: skill.isMobility && TARGETING[targetType].targetType !== 'unit',
    clampGroundToRange: skill.groundPointPolicy !== 'cancel',
  };
}

/**
 * The Record type makes the compiler demand an entry here as soon as skill definitions gain
 * another target type.
 */
const TARGETING: Readonly<
  Record<SkillDefinition['targetType'], Pick<SlotSpec, 'targetType' | 'unitFilter'>>
> = {
  none: { targetType: 'none', unitFilter: 'enemy' },
  self: { targetType: 'self', unitFilter: 'enemy' },
  ground: { targetType: 'point', unitFilter: 'enemy' },
  vector: { targetType: 'vector', unitFilter: 'enemy' },
  direction: { targetType: 'direction', unitFilter: 'enemy' },
  enemyUnit: { targetType: 'unit', unitFilter: 'enemy' },
  allyUnit: { targetType: 'unit', unitFilter: 'ally' },
  anyUnit: { targetType: 'unit', unitFilter: 'any' },
};

/**
 * An area around the hero reaches as far as its radius: with a radius of 300 the range is 300, and
 * without one it is 0.
 */
function rangeWithoutCast({ indicator, targetType }: SkillDefinition): number {
  if (indicator?.shape === 'selfAoe') return indicator.radius ?? 0;
  return targetType === 'self' || targetType === 'none' ? 0 : DEFAULT_RANGE;
}

/** Skills with so much range that the player must first look at the target area. */
export interface TacticalScope {
  kind: 'unit' | 'point';
  title: string;
}

const SCOPE_RANGE = 2000;
const SCOPE_POINT_RADIUS = 600;

export function tacticalScopeOf(slot: number, { detail }: SlotOwner): TacticalScope | undefined {
  const letter = SKILL_KEYS[slot];
  const skill = letter && sharedHeroRegistry.get(detail?.heroId ?? '')?.skills[letter];
  // The range at rank 1 is used so that levelling up doesn't change how the key behaves. Here ||
  // is needed instead of ??, because a cast range of 0 must also give way to the indicator: 0 with
  // an indicator range of 2400 passes, while 1999 does not.
  if (!skill || (castRangeAtRank(skill, 1) || (skill.indicator?.range ?? 0)) < SCOPE_RANGE) return undefined;
  if (skill.targetType === 'enemyUnit') return { kind: 'unit', title: skill.name };
  // Long range alone isn't enough for ground skills. With a radius of 600 the scope opens, with
  // 500 the skill is aimed as usual.
  const isWide = skill.targetType === 'ground' && (skill.indicator?.radius ?? 0) >= SCOPE_POINT_RADIUS;
  return isWide ? { kind: 'point', title: skill.name } : undefined;
}

// ---------------------------------------------------------------- spells and items

/** By how a touch screen aims the spell. */
const SPELL_AIMS: Readonly<Record<SpellControlSpec['targetType'], Omit<SlotSpec, 'range'>>> = {
  enemyHero: { targetType: 'unit', radius: 120, width: 100, unitFilter: 'enemy', heroesOnly: true },
  monster: { targetType: 'unit', radius: 130, width: 100, unitFilter: 'monster' },
  allyTp: {
    targetType: 'unit',
    radius: 160,
    width: 100,
    unitFilter: 'ally',
    kinds: ['turret', 'minion', 'ward'],
  },
  direction: { targetType: 'direction', radius: 100, width: 90, unitFilter: 'enemy' },
  self: { targetType: 'self', radius: 160, width: 100, unitFilter: 'ally' },
};
const FLASH = { indicatorShape: 'line', width: 100, unitFilter: 'any', isFlash: true, isLeap: true } as const;

function spellSpec(spellId = 's_flash'): SlotSpec {
  const spell = SUMMONER_SPELLS.get(spellId);
  // An id that is not in the catalogue is aimed at the hero itself and ends up with range 0.
  const aim = SPELL_AIMS[spell ? getSpellControlSpec(spellId).targetType : 'self'];
  // FLASH is spread last so that its width, filter and flags replace those of the general aim. For
  // other spells the spread value is false, which adds nothing.
  return { ...aim, range: Math.min(spell?.range ?? 0, MAP_EXTENT), ...(spellId === 's_flash' && FLASH) };
}

const WARD_ACTIVES: ReadonlySet<string> = new Set([
  'act_ward_stealth',
  'act_ward_control',
  'act_sup_ward',
  'act_trinket_yellow',
  'act_trinket_blue',
]);
/**
 * One object shared by several cases, so callers must not modify it.
 */
const ON_SELF: SlotSpec = { targetType: 'self', range: 0, radius: 0, width: 0, unitFilter: 'any' };

function itemSpec(slot: number, detail: SelfHeroHudDetail | undefined): SlotSpec {
  // Asked before the item lookup, because the trinket's own active could otherwise demand a
  // target.
  if (slot === TRINKET_SLOT && isPioneerEyeHeld(detail)) return ON_SELF;
  const item = itemInSlot(detail, slot);
  const active = item?.active;
  if (!item || !active) return ON_SELF;
  const targetType = itemTargetType(item, active);
  // Wards are recognised by the id of the active, not of the item, and only if the active is aimed
  // at all.
  const isWardPlacement = targetType !== 'self' && WARD_ACTIVES.has(active.id);
  // A circle is shown only if the active names a radius. Without one, a ward at a point still gets
  // radius 115 and other actives 170, but no shape.
  return {
    targetType,
    indicatorShape: targetType === 'point' && active.radius ? 'circle' : undefined,
    range: active.range ?? 600,
    radius: active.radius ?? (isWardPlacement ? 115 : 170),
    width: 110,
    unitFilter: targetType === 'unit' ? (active.targetFilter ?? 'enemy') : 'any',
    heroesOnly: targetType === 'unit',
    takesSelf: active.targetFilter === 'ally',
    clampGroundToRange: true,
    isWardPlacement,
  };
}

/**
 * One item is used on the hero whatever its target kind says; a missing kind or 'none' has the
 * same effect.
 */
function itemTargetType({ id }: ItemDefinition, { targetKind }: ItemActive): 'self' | 'unit' | 'point' {
  return id === 't_red' || !targetKind || targetKind === 'none' ? 'self' : targetKind;
}
