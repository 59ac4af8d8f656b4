import { type Aim, findBestUnit, type Moment } from '#client/hands/moment';
import { leapsToAlly, type TargetFilter } from '#client/targeting/cast-targets';
import { needsNoAim, skillInSlot, unitFilterOf } from '#client/targeting/skill-control-specs';
import { isSecondSpellCast, spellInSlot } from '#client/targeting/spell-control-specs';
import { bearingOf } from '#client/targeting/unit-order';
import { clamp } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import { findTapTarget, type TappedSkill } from '#shared/input/tap-aim';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireCastTarget } from '#shared/wire/command-record';
import { CastTargetKind } from '#shared/wire/wire-enums';

/** What a skill or spell is aimed at. */
export interface CastNeeds extends TappedSkill {
  /** Units of a kind, the ground or a direction, which a shot takes from its target; nothing if it needs no aim. */
  goal: TargetFilter | 'ground' | 'direction' | 'shot' | undefined;
}

export const ON_SELF: WireCastTarget = { kind: CastTargetKind.Self };
export const onUnit = ({ id }: Pick<InterpolatedUnit, 'id'>): WireCastTarget => ({
  kind: CastTargetKind.Unit,
  targetId: id,
});
export const onPoint = ({ x, y }: Vec2): WireCastTarget => ({
  kind: CastTargetKind.Point,
  x: clamp(x, 0, MAP_EXTENT),
  y: clamp(y, 0, MAP_EXTENT),
});

/** For a skill, or from slot 4 on a summoner spell. */
export function castNeeds({ hero, self, spells }: Moment, slot: number): CastNeeds {
  const spell = spellInSlot(spells, slot);
  if (!spell) {
    const skill = skillInSlot(hero, self, slot);
    const { targetType } = skill;
    const place = targetType === 'ground' ? 'ground' : 'shot';
    return { ...skill, goal: needsNoAim(targetType) ? undefined : (unitFilterOf(skill) ?? place) };
  }
  const { id, range: castRange, targetType } = spell;
  const needsNothing = targetType === 'self' || isSecondSpellCast(self, slot, id);
  return { castRange, isEscapeMobility: id === 's_flash', goal: needsNothing ? undefined : targetType };
}

/** "later": the hero's own dash or flash may take him to a target. Undefined: there is none. */
export function chooseCastTarget(
  moment: Moment,
  { goal, ...skill }: CastNeeds,
  aim: Aim,
): WireCastTarget | 'later' | undefined {
  const { hero, units, isLeaping } = moment;
  const { castRange } = skill;
  if (!goal) return ON_SELF;
  if (goal === 'ground' || goal === 'direction' || goal === 'shot') {
    const findEnemy = (range: number) => findBestUnit(moment, 'enemy', range);
    const enemy = aim.isTap ? findTapTarget(moment, skill, findEnemy) : null;
    const place = enemy ?? aim.findPlace(castRange);
    if (goal === 'ground') return onPoint(place);
    return aimShot(moment, bearingOf(hero, place), goal === 'shot' ? (enemy ?? aim.findPointed?.()) : null);
  }
  const unit = aim.findUnit(goal, castRange);
  const isForOther = unit?.id === hero.id && isLeaping && leapsToAlly(hero, units, castRange);
  if (unit && !isForOther) return onUnit(unit);
  return isLeaping ? 'later' : undefined;
}

/**
 * If the hero leaps past the enemy at whom he shoots, or after one who runs, only the match knows in which direction that
 * enemy is when the shot begins.
 */
export function aimShot(
  { isLeaping }: Pick<Moment, 'isLeaping'>,
  angle: number,
  enemy: Pick<InterpolatedUnit, 'id'> | null | undefined,
): WireCastTarget {
  return enemy && isLeaping ? onUnit(enemy) : { kind: CastTargetKind.Direction, angle };
}
