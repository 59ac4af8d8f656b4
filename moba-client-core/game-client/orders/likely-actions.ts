/*
 * Judges orders against the units of the last frame and, where present, the HUD detail of the
 * hero, without changing either. Attacks are judged in two halves, the state of the hero and the
 * distance to the target. Casts are split likewise: `mayCast` looks at state, level, cooldown and
 * mana, while `judgeCastAim` looks at the range and yields the facing. A yes is a forecast, since
 * the match decides on newer state.
 */
import type { SkillControlSpec } from '#client/targeting/skill-control-specs';
import { bearingOf, isTargetable } from '#client/targeting/unit-order';
import { distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { mayCastSkill } from '#core/model/cast-permission';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type { WireCastTarget } from '#shared/wire/command-record';
import { AnimState, CastTargetKind, isAttackState, WireCcFlags } from '#shared/wire/wire-enums';

/* Predicts from the last frame whether the match will carry out an order at once. */

type Detail = SelfHeroHudDetail | undefined;

/**
 * Animations during which the hero starts no attack. Attack animations are absent, because
 * `maySwing` accepts them and `mayAttack` rules them out itself.
 */
const BUSY: ReadonlySet<AnimState> = new Set([
  AnimState.Cast1,
  AnimState.Cast2,
  AnimState.Channel,
  AnimState.Recall,
  AnimState.Dash,
]);
/**
 * Targets may be this far out of range, because the frame is slightly older than the current state of the
 * match.
 */
const SLACK = { attack: 12, unit: 25, point: 25, vector: 30 };
/** A point this close to the hero gives no direction. */
const SHORTEST_AIM = 5;

export function maySwing({ alive, ccFlags, animState }: InterpolatedUnit): boolean {
  return alive && !(ccFlags & CC_MASK_DISABLING) && !BUSY.has(animState);
}

export function mayAttack(hero: InterpolatedUnit): boolean {
  return (
    maySwing(hero) &&
    !(hero.ccFlags & WireCcFlags.DISARM) &&
    !isAttackState(hero.animState) &&
    !(hero.castRemainSec > 0)
  );
}

export function isInAttackRange(hero: InterpolatedUnit, target: InterpolatedUnit, detail: Detail): boolean {
  if (!target.alive || !target.visible || target.turretInvulnerable || !isTargetable(target)) return false;
  const range = detail?.attackRange ?? hero.attackRange ?? 175;
  // Measured between the edges of both units. With range 175 and radii 30 and 40, centres up to
  // 175 + 12 + 30 + 40 = 257 apart are accepted.
  return distanceBetween(hero, target) - hero.radius - target.radius <= range + SLACK.attack;
}

export function mayCast(
  { alive, ccFlags, castRemainSec, animState }: InterpolatedUnit,
  { slot, skill, detail }: { slot: number; skill: SkillDefinition | undefined; detail: Detail },
): boolean {
  if (!mayCastSkill({ alive, ccMask: ccFlags }, skill ?? {})) return false;
  if (castRemainSec > 0 || animState === AnimState.Channel) return false;
  // A dash blocks the cast unless the skill allows it, so an unknown skill is blocked too.
  if (animState === AnimState.Dash && !skill?.castableWhileDashing) return false;
  // Without the detail, level, cooldown and mana cannot be checked, and the cast counts as
  // possible.
  if (!detail) return true;
  const { skillLevels, cooldownsSec, skillCosts, mp } = detail;
  // A slot without a level counts as not learned, but one without a cooldown or cost counts as
  // ready or free. The last 0.05 seconds of a cooldown are ignored.
  return (skillLevels[slot] ?? 0) > 0 && (cooldownsSec[slot] ?? 0) <= 0.05 && mp >= (skillCosts[slot] ?? 0);
}

interface CastReach extends Pick<SkillControlSpec, 'castRange' | 'targetType'> {
  unitById: ReadonlyMap<number, InterpolatedUnit>;
}

/** Undefined if the target is out of range. The facing is NaN if the hero need not turn. */
export function judgeCastAim(
  hero: InterpolatedUnit,
  target: WireCastTarget,
  { castRange, targetType, unitById }: CastReach,
): { facing: number } | undefined {
  // A cast range of zero or less means that distance does not matter.
  const reaches = (place: Vec2, slack: number) =>
    castRange <= 0 || distanceBetween(hero, place) <= castRange + slack;
  switch (target.kind) {
    case CastTargetKind.Self:
      return { facing: NaN };
    case CastTargetKind.Direction:
      return { facing: target.angle };
    case CastTargetKind.Vector: {
      const start = { x: target.x1, y: target.y1 };
      if (!reaches(start, SLACK.vector)) return undefined;
      const isAway = distanceBetween(hero, start) > SHORTEST_AIM;
      // A start more than 5 away from the hero is faced. A nearer one gives no usable bearing, so
      // the direction of the vector itself counts.
      return { facing: isAway ? bearingOf(hero, start) : bearingOf(start, { x: target.x2, y: target.y2 }) };
    }
    case CastTargetKind.Point:
      // For a direction skill the point merely tells where to aim, so it may lie beyond the range.
      if (targetType !== 'direction' && !reaches(target, SLACK.point)) return undefined;
      return { facing: facingToward(hero, target, SHORTEST_AIM) };
    case CastTargetKind.Unit: {
      if (target.targetId === hero.id) return { facing: NaN };
      const unit = unitById.get(target.targetId);
      // The radii are part of the slack, so the range runs from edge to edge: with range 600 and
      // radii 30 and 40, the limit is 600 + 30 + 40 + 25 = 695.
      if (!unit?.alive || !unit.visible || !reaches(unit, hero.radius + unit.radius + SLACK.unit))
        return undefined;
      return { facing: facingToward(hero, unit) };
    }
  }
}

/**
 * Keeps the present facing if the place is too near to give a bearing.
 */
export function facingToward(hero: InterpolatedUnit, place: Vec2, leastDistance = 0.001): number {
  return distanceBetween(hero, place) > leastDistance ? bearingOf(hero, place) : hero.facing;
}
