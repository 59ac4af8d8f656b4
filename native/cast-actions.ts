/*
 * Makes the orders for skills, summoner spells, item actives and wards. Each exported function
 * first settles what the input can mean, then describes where the player points and leaves the
 * choice of a target to the client's own rules. For casts and items that description is an Aim, a
 * set of functions which look for units or places when the rules ask for them. Undefined means no
 * order, and the answer 'later' is handed on as it is.
 */
import { castNeeds, chooseCastTarget } from '#client/hands/casts';
import { chooseItemUse, chooseWardUse, ITEM_RANGE } from '#client/hands/items';
import { type Aim, findBestUnit } from '#client/hands/moment';
import { isAttackable } from '#client/targeting/attack-targets';
import { resolveWardControlSpec } from '#client/targeting/bag-lookups';
import {
  AIM_LEEWAY,
  pickNearestUnit,
  pickUnitNearAimPoint,
  type TargetFilter,
} from '#client/targeting/cast-targets';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { distanceBetween, pointTowards } from '#core/kernel/geometry';
import type { UnitKind } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { LARGE_MINIONS } from '#core/model/minions';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { findTapped, type HostInput, isTap, pickNearPoint } from '#native/tapped-units';
import { ORDER_TRAVEL_SEC } from '#shared/input/early-taps';
import { directionAhead, pointAhead } from '#shared/input/tap-aim';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireCastTarget, WireOrder } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

/**
 * For skills whose own range is 0 or not given.
 */
const DEFAULT_CAST_RANGE = 650;
/** A target may be this much out of range, because the hero walks closer. */
const WALK_UP = 275;
/** The Farsight Mirror reaches farther. */
const WARD_RANGE = 620;
/**
 * How far ahead of the hero a ward is placed if the player has not pointed to a place in reach.
 */
const WARD_AHEAD = 260;

const CREATURES: readonly UnitKind[] = ['minion', 'monster', 'summon'];
/** The match refuses some spells on other units. Skills take them all. */
const VICTIMS: Partial<Record<TargetFilter, readonly UnitKind[]>> = {
  enemyHero: ['hero'],
  monster: CREATURES,
};

/** A skill, or from slot 4 on a summoner spell. */
export function orderCast(input: HostInput): WireOrder | 'later' | undefined {
  const { n: slot, self } = input;
  // Without a hero of one's own there is nothing to cast. Item slots are refused here, because
  // they belong to orderItem.
  if (!self || slot < 0 || slot >= FIRST_ITEM_SLOT) return undefined;
  const isSpell = slot >= FIRST_SPELL_SLOT;
  // Rank 0 means that the skill has not been learnt.
  if (!isSpell && !self.skillLevels[slot]) return undefined;
  const needs = castNeeds(input, slot);
  // A skill that needs a direction is aimed at a place instead.
  if (needs.goal === 'direction') needs.goal = 'ground';
  // The hero's current range for the skill replaces the one from castNeeds. Summoner spells keep
  // theirs.
  if (!isSpell) needs.castRange = self.skillRanges[slot] || DEFAULT_CAST_RANGE;
  const target = chooseCastTarget(input, needs, aimOf(input));
  return target === 'later' ? target : target && castAt(slot, target);
}

function aimOf(input: HostInput): Aim {
  const { hero } = input;
  return {
    isTap: isTap(input),
    findUnit: (filter, range) => findUnit(input, filter, range),
    // A tap means the full range ahead of the hero. Otherwise the place is where the player
    // points, but no farther than the range: with a range of 650, a point 900 away becomes one 650
    // away, and a point 300 away stays.
    findPlace: (range) =>
      isTap(input)
        ? pointAhead(hero, directionAhead(input), range)
        : pointTowards(hero, input, Math.min(range, distanceBetween(hero, input))),
    findPointed: () => findTapped(input),
  };
}

/**
 * The one to whom the player points. Whoever only taps means the weakest ally, the largest monster, or for a teleport
 * the unit farthest away.
 */
function findUnit(input: HostInput, filter: TargetFilter, range: number): InterpolatedUnit | null {
  const { hero, units, isLeaping } = input;
  const isForAlly = filter === 'ally' || filter === 'allyOther' || filter === 'allyTp';
  // No range is passed here, so the ally nearest to the chosen place is taken wherever the hero
  // is.
  if (filter === 'allyTp' && !isTap(input)) return pickNearestUnit(hero, units, { filter, place: input });
  if (isForAlly && !isTap(input))
    return pickUnitNearAimPoint(hero, units, { aim: input, filter, range: range + AIM_LEEWAY });
  // Allies get here by a tap alone, because aimed ones have returned above. Other filters leave
  // this null and go on to the search near the point.
  const best =
    isForAlly || (filter === 'monster' && isTap(input)) ? findBestUnit(input, filter, range) : null;
  // An ally filter ends here even if nobody was found, so that such a spell cannot fall through to
  // the enemies below.
  if (best || isForAlly) return best;
  // A filter without an entry in VICTIMS takes heroes and all creatures. Turrets are in neither
  // list.
  const isVictim = (unit: InterpolatedUnit) =>
    (VICTIMS[filter] ?? ['hero', ...CREATURES]).includes(unit.kind) &&
    isAttackable(hero, unit) &&
    (filter !== 'monster' || isWorthSmite(unit));
  // Whoever leaps will soon have others in reach.
  return pickNearPoint(input, range + (isLeaping ? 0 : WALK_UP), isVictim);
}

/**
 * Among minions only the large types count. Other kinds pass.
 */
function isWorthSmite({ kind, subType }: InterpolatedUnit): boolean {
  return kind !== 'minion' || LARGE_MINIONS.has(minionTypeFromSubtype(subType));
}

/** The active of an item in the bag. */
export function orderItem(input: HostInput): WireOrder | 'later' | undefined {
  const { n, self, hero } = input;
  const slot = FIRST_ITEM_SLOT + n;
  // A number past the bag yields no item, and so no order.
  const item = n < INVENTORY_SLOT_COUNT ? getItemByNumericId(self?.items[n] ?? 0) : undefined;
  if (!self || !item?.active) return undefined;
  // A cooldown that will have run out when the order arrives does not stop it. A dead hero can use
  // just the items that allow it.
  if ((self.cooldownsSec[slot] ?? 0) > ORDER_TRAVEL_SEC || !(hero.alive || item.active.usableWhileDead))
    return undefined;
  // The spread must come first, because two of its fields are replaced. A point out of the item's
  // reach counts as a mere tap, and units are chosen by findBestUnit instead of by nearness to the
  // point.
  return chooseItemUse(input, slot, {
    ...aimOf(input),
    isTap: !isInReach(input, item.active.range ?? ITEM_RANGE),
    findUnit: (filter, range) => findBestUnit(input, filter, range),
  });
}

export function orderWard(input: HostInput): WireOrder | 'later' {
  const { hero, self } = input;
  // At least 620, and more if the trinket in the slot reaches farther.
  const reach = Math.max(WARD_RANGE, resolveWardControlSpec(self, TRINKET_SLOT).range);
  const place = isInReach(input, reach) ? input : pointAhead(hero, directionAhead(input), WARD_AHEAD);
  return chooseWardUse(input, TRINKET_SLOT, place);
}

/** Whoever has leapt since then still means that place, or the nearest to it that he reaches. */
function isInReach(input: HostInput, range: number): boolean {
  // The shorter distance counts. With a range of 620, a place 500 from the earlier position is in
  // reach even if the hero is now 900 away from it. A tap points to no place, so it is not in
  // reach.
  const { from, hero } = input;
  return !isTap(input) && Math.min(distanceBetween(from, input), distanceBetween(hero, input)) <= range;
}

function castAt(slot: number, target: WireCastTarget): WireOrder {
  return { type: WireCommandType.Cast, slot, flags: 0, target };
}
