import { skillInSlot } from '#battle/client/hero-skills';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { isAttackable } from '#client/touch-hud/targeting/attack-targets';
import { resolveWardControlSpec } from '#client/touch-hud/targeting/bag-lookups';
import {
  AIM_LEEWAY,
  leapsToAlly,
  pickBestUnitByFilter,
  pickNearestUnit,
  pickUnitNearAimPoint,
} from '#client/touch-hud/targeting/cast-targets';
import {
  isSecondSpellCast,
  type SpellControlSpec,
  spellInSlot,
} from '#client/touch-hud/targeting/spell-control-specs';
import { OVER_SEC } from '#client/touch-hud/touch-hud-snapshot';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { distanceBetween, pointBetween } from '#core/kernel/geometry';
import type { UnitKind, Vec2 } from '#core/model/basics';
import type { SkillTargetType } from '#core/model/hero-definition';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { FIRST_ITEM_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { findTapped, type HostInput, isTap, onMap, pickNearPoint } from '#native/tapped-units';
import {
  directionAhead,
  endOfDash,
  findTapTarget,
  lightFor,
  pointAhead,
  type Steered,
  type TappedSkill,
} from '#shared/input/tap-aim';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireCastTarget, WireOrder } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

const DEFAULT_CAST_RANGE = 650;
/** A target may be this much out of range, because the hero walks closer. */
const WALK_UP = 275;
const DEFAULT_ITEM_RANGE = 600;
/** The Farsight Mirror reaches farther. */
const WARD_RANGE = 620;
const WARD_AHEAD = 260;

const ON_SELF: WireCastTarget = { kind: CastTargetKind.Self };

const HERO: readonly UnitKind[] = ['hero'];
const CREATURES: readonly UnitKind[] = ['minion', 'monster', 'summon'];

/** A skill, or from slot 4 on a summoner spell. */
export function orderCast(input: HostInput): WireOrder | undefined {
  const { n: slot, hero, self } = input;
  if (!self || slot < 0 || slot >= FIRST_ITEM_SLOT) return undefined;
  const spell = spellInSlot(getUnitSpellIds(hero), slot);
  if (spell) return castAt(slot, aimSpell(input, spell));
  if (!self.skillLevels[slot]) return undefined;
  const skill = skillInSlot(sharedHeroRegistry.get(self.heroId), self.formId, slot);
  const castRange = self.skillRanges[slot] || DEFAULT_CAST_RANGE;
  const aiming = {
    targetType: skill?.targetType ?? 'ground',
    castRange,
    takesSelf: skill?.selfTargetByDefault,
    isMobility: skill?.isMobility,
    isEscapeMobility: skill?.isEscapeMobility,
  };
  return castAt(slot, aim(input, aiming));
}

function aimSpell(input: HostInput, { id, targetType, range: castRange }: SpellControlSpec) {
  const { n: slot, hero, units, self } = input;
  if (targetType === 'self' || isSecondSpellCast(self, slot, id)) return ON_SELF;
  switch (targetType) {
    case 'allyTp':
      return unitTarget(pickNearestUnit(hero, units, { filter: targetType, place: input })) ?? ON_SELF;
    case 'direction':
      return aim(input, { targetType: 'ground', castRange, isEscapeMobility: id === 's_flash' });
    case 'enemyHero':
      return aim(input, { targetType: 'enemyUnit', castRange, victims: HERO });
    case 'monster': {
      // Whoever points at none means the largest.
      const search = { filter: targetType, range: castRange };
      const largest = isTap(input) ? pickBestUnitByFilter(hero, units, search) : null;
      return unitTarget(largest) ?? aim(input, { targetType: 'enemyUnit', castRange, victims: CREATURES });
    }
  }
}

interface Aiming extends TappedSkill {
  targetType: SkillTargetType;
  /** The match refuses some spells on other units. Skills take them all. */
  victims?: readonly UnitKind[];
  /** Allies include the hero itself. */
  takesSelf?: boolean;
}

/** None: there is nobody to cast it on. */
function aim(input: HostInput, aiming: Aiming): WireCastTarget | undefined {
  const { hero } = input;
  const { targetType, castRange, victims, takesSelf } = aiming;
  switch (targetType) {
    case 'none':
    case 'self':
      return ON_SELF;
    case 'allyUnit':
      return unitTarget(findAlly(input, castRange, takesSelf ? 'ally' : 'allyOther'));
    case 'enemyUnit':
    case 'anyUnit': {
      const kinds = victims ?? [...HERO, ...CREATURES];
      const isVictim = (unit: InterpolatedUnit) => kinds.includes(unit.kind) && isAttackable(hero, unit);
      // Whoever leaps will soon have others in reach.
      const walkUp = input.isLeaping ? 0 : WALK_UP;
      return unitTarget(pickNearPoint(input, castRange + walkUp, isVictim));
    }
    default: {
      const enemy = isTap(input) ? findTapTarget(input, aiming, findEnemy(input)) : null;
      const point = withinRange(input, enemy ?? input, castRange);
      if (targetType !== 'direction') return pointTarget(point);
      // Only the match knows in which direction the enemy is when the shot begins.
      const shotAt = input.isLeaping && (enemy ?? findTapped(input));
      if (shotAt) return unitTarget(shotAt);
      return { kind: CastTargetKind.Direction, angle: Math.atan2(point.y - hero.y, point.x - hero.x) };
    }
  }
}

/** The one towards whom the player drags, or the weakest if he only taps. */
function findAlly(input: HostInput, castRange: number, filter: 'ally' | 'allyOther') {
  const { hero, units, isLeaping } = input;
  if (!isTap(input))
    return pickUnitNearAimPoint(hero, units, { aim: input, filter, range: castRange + AIM_LEEWAY });
  const ally = pickBestUnitByFilter(hero, units, { filter, range: castRange });
  return isLeaping && ally?.id === hero.id && leapsToAlly(hero, units, castRange) ? null : ally;
}

function findEnemy({ hero, units }: HostInput) {
  return (range: number) => pickBestUnitByFilter(hero, units, { filter: 'enemy', range });
}

/** Points out of range are moved closer; a point on the hero itself means straight ahead. */
function withinRange(input: HostInput, point: Vec2, range: number): Vec2 {
  const distance = distanceBetween(input.hero, point);
  if (distance < 1) return ahead(input, range);
  return pointBetween(input.hero, point, Math.min(1, range / distance));
}

// ---------------------------------------------------------------- items

/** The active of an item in the bag. */
export function orderItem(input: HostInput): WireOrder | undefined {
  const { n, self, hero, units, isLeaping } = input;
  const slot = FIRST_ITEM_SLOT + n;
  const item = n < INVENTORY_SLOT_COUNT ? getItemByNumericId(self?.items[n] ?? 0) : undefined;
  if (!self || !item?.active) return undefined;
  const { targetKind = 'none', targetFilter, range = DEFAULT_ITEM_RANGE, usableWhileDead } = item.active;
  if ((self.cooldownsSec[slot] ?? 0) > OVER_SEC || !(hero.alive || usableWhileDead)) return undefined;
  if (targetKind === 'none') return { type: WireCommandType.UseItem, slot };

  const isForAllies = targetFilter === 'ally';
  if (targetKind === 'unit') {
    // The hero may be on his way to the ally, or away from him.
    if (isForAllies && isLeaping && leapsToAlly(hero, units, range)) return undefined;
    const filter = isForAllies ? 'ally' : 'enemyHero';
    return castAt(slot, unitTarget(pickBestUnitByFilter(hero, units, { filter, range })));
  }
  if (isInReach(input, range)) return castAt(slot, pointTarget(input));
  const place = isForAllies
    ? lightFor(pickBestUnitByFilter(hero, units, { filter: 'ally', range }) ?? hero)
    : endOfDash(input, range, findEnemy(input));
  return castAt(slot, pointTarget(place));
}

export function orderWard(input: HostInput): WireOrder | undefined {
  const reach = Math.max(WARD_RANGE, resolveWardControlSpec(input.self, TRINKET_SLOT).range);
  const point = isInReach(input, reach) ? input : ahead(input, WARD_AHEAD);
  return castAt(TRINKET_SLOT, pointTarget(point));
}

function isInReach(input: HostInput, range: number): boolean {
  return !isTap(input) && distanceBetween(input.hero, input) <= range;
}

function ahead(steered: Steered, distance: number): Vec2 {
  return pointAhead(steered.hero, directionAhead(steered), distance);
}

function castAt(slot: number, target: WireCastTarget | undefined): WireOrder | undefined {
  return target && { type: WireCommandType.Cast, slot, flags: 0, target };
}

function unitTarget(unit: InterpolatedUnit | null | undefined): WireCastTarget | undefined {
  return unit ? { kind: CastTargetKind.Unit, targetId: unit.id } : undefined;
}

function pointTarget(point: Vec2): WireCastTarget {
  return { kind: CastTargetKind.Point, ...onMap(point) };
}
