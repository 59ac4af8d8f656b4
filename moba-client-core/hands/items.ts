import { onPoint, onUnit } from '#client/hands/casts';
import { type Aim, findBestUnit, type Moment } from '#client/hands/moment';
import { itemInSlot, resolveWardControlSpec } from '#client/targeting/bag-lookups';
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { distanceBetween, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { endOfDash, lightFor } from '#shared/input/tap-aim';
import type { WireOrder } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

/** Of items whose data name none. */
export const ITEM_RANGE = 600;

/** "later": the hero may be on his way to a target. Undefined: there is none. */
export function chooseItemUse(moment: Moment, slot: number, aim: Aim): WireOrder | 'later' | undefined {
  const { hero, self, isLeapAhead, isLeaping } = moment;
  const { targetKind, targetFilter, range = ITEM_RANGE } = itemInSlot(self, slot)?.active ?? {};
  const isForAllies = targetFilter === 'ally';
  const castAt = (target: ReturnType<typeof onUnit>): WireOrder => ({
    type: WireCommandType.Cast,
    slot,
    flags: 0,
    target,
  });
  if (targetKind === 'unit') {
    // He may also leap away from an ally. Whoever waited for the end of every dash would more often find the ally out of
    // reach, and use up the item on himself.
    const leap = SPELL_PARAMS.s_flash.range;
    if (isLeapAhead && isForAllies && aim.findUnit('ally', range + leap)?.id !== hero.id) return 'later';
    const unit = aim.findUnit(isForAllies ? 'ally' : 'enemyHero', range);
    if (unit) return castAt(onUnit(unit));
    return isLeapAhead ? 'later' : undefined;
  }
  if (targetKind !== 'point') return { type: WireCommandType.UseItem, slot };
  // The leap may take him out of reach of the place.
  if (!aim.isTap) return isLeaping ? 'later' : castAt(onPoint(aim.findPlace(range)));
  const place = isForAllies
    ? lightFor(findBestUnit(moment, 'ally', range) ?? hero)
    : endOfDash(moment, range, (reach) => findBestUnit(moment, 'enemy', reach));
  return castAt(onPoint(place));
}

/** A dash or flash may take the hero out of reach of the place that was aimed at. The ward then goes as far as it can. */
export function chooseWardUse(
  { hero, self, isLeaping }: Moment,
  slot: number,
  place: Vec2,
): WireOrder | 'later' {
  if (isLeaping) return 'later';
  const reach = Math.min(resolveWardControlSpec(self, slot).range, distanceBetween(hero, place));
  const target = onPoint(pointTowards(hero, place, reach));
  return { type: WireCommandType.Cast, slot, flags: 0, target };
}
