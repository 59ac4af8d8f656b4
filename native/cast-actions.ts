import { skillInSlot } from '#battle/client/hero-skills';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { isAttackable } from '#client/touch-hud/targeting/attack-targets';
import { resolveWardControlSpec } from '#client/touch-hud/targeting/bag-lookups';
import {
  AIM_LEEWAY,
  leapsToAlly,
  pickBestUnitByFilter,
  pickUnitNearAimPoint,
} from '#client/touch-hud/targeting/cast-targets';
import { isSecondSpellCast } from '#client/touch-hud/targeting/spell-control-specs';
import { OVER_SEC } from '#client/touch-hud/touch-hud-snapshot';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { distanceBetween, pointBetween } from '#core/kernel/geometry';
import type { UnitKind, Vec2 } from '#core/model/basics';
import type { SkillTargetType } from '#core/model/hero-definition';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { findTapped, type HostInput, isTap, lowest, onMap, pickNearPoint } from '#native/tapped-units';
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

const FLASH = 's_flash';
const SMITE = 's_smite';
const SPELL_TARGETS: ReadonlyMap<string, SkillTargetType> = new Map([
  [FLASH, 'ground'],
  ['s_snowball', 'ground'],
  ['s_ignite', 'enemyUnit'],
  ['s_exhaust', 'enemyUnit'],
  [SMITE, 'enemyUnit'],
]);
const HERO: readonly UnitKind[] = ['hero'];
const CREATURES: readonly UnitKind[] = ['minion', 'monster', 'summon'];
/** The match refuses these spells on other units. Skills take them all. */
const SPELL_VICTIMS: ReadonlyMap<string, readonly UnitKind[]> = new Map([
  ['s_ignite', HERO],
  ['s_exhaust', HERO],
  [SMITE, CREATURES],
]);
const TELEPORT = 's_tp';
/** The match refuses to teleport anywhere else. */
const TELEPORT_MARKS: readonly UnitKind[] = ['turret', 'minion', 'ward'];

/** A skill, or from slot 4 on a summoner spell. */
export function orderCast(input: HostInput): WireOrder | undefined {
  const { n: slot, hero, self } = input;
  if (!self || slot < 0 || slot >= FIRST_ITEM_SLOT) return undefined;
  if (slot >= FIRST_SPELL_SLOT) {
    const spellId = getUnitSpellIds(hero)[slot - FIRST_SPELL_SLOT] ?? '';
    if (isSecondSpellCast(self, slot, spellId)) return castAt(slot, { kind: CastTargetKind.Self });
    if (spellId === TELEPORT) return castAt(slot, teleportMark(input));
    const spell = {
      targetType: SPELL_TARGETS.get(spellId) ?? 'self',
      castRange: SUMMONER_SPELL_RUNTIME.get(spellId)?.range ?? DEFAULT_CAST_RANGE,
      victims: SPELL_VICTIMS.get(spellId),
      isEscapeMobility: spellId === FLASH,
    };
    const largest = spellId === SMITE && isTap(input) ? findLargest(input, spell.castRange) : null;
    return castAt(slot, unitTarget(largest) ?? aim(input, spell));
  }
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

/** The monster for which a hero smites who points at none. */
function findLargest({ hero, units }: HostInput, range: number): InterpolatedUnit | null {
  return pickBestUnitByFilter(hero, units, { filter: 'monster', range });
}

interface Aiming extends TappedSkill {
  targetType: SkillTargetType;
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
      return { kind: CastTargetKind.Self };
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

/** The ally's turret, minion or ward that is nearest to the point. */
function teleportMark(input: HostInput): WireCastTarget {
  const mark = lowest(input.units, (unit) => {
    const isMark = unit.alive && unit.team === input.hero.team && TELEPORT_MARKS.includes(unit.kind);
    return isMark ? distanceBetween(unit, input) : Infinity;
  });
  return unitTarget(mark) ?? { kind: CastTargetKind.Self };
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
