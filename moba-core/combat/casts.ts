import { atan2 } from '#core/kernel/deterministic-math';
import { copyPoint, dist } from '#core/kernel/geometry';
import { READY_COOLDOWN_SEC } from '#core/model/balance-rules';
import { TIME_SLACK, type Vec2 } from '#core/model/basics';
import { canCast, hasCc, isOutOfPlay } from '#core/model/crowd-control';
import type { SkillCommitContext, SkillDefinition } from '#core/model/hero-definition';
import type { CastState, CastTarget, PayCost, SkillReadyCode } from '#core/model/skills';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { PrimCtx } from '#core/model/world-contexts';
import { revealBushAttacker } from '#core/vision/temporary-sight';

// A cast has three phases: the windup, the commit (which pays the cost and runs the skill), and the
// recovery.

const RESOURCE_SLACK = 1e-4;
/** Squared distance below which a point gives no direction. */
const SAME_POINT_SQ = 1e-4;
/** How far out of range a target may be when the cast commits, beyond its own radius and what it can have walked. */
const TARGET_LEEWAY = 50;

/** Starts the windup of a skill. The caller must have checked that the unit may cast it. */
export function beginCast(
  unit: Unit,
  slot: number,
  skill: SkillSlotState,
  target: CastTarget,
  now: number,
): CastState {
  const def = skill.def;
  const { targetPos } = target;
  let angle = target.angle ?? unit.facing;
  if (targetPos) angle = angleTowards(unit, targetPos, angle);
  unit.facing = angle;
  if (def.castTime > 0) unit.analogDir = null;

  const commitTime = now + def.castTime;
  const cast: CastState = {
    slot,
    skillId: def.id,
    def,
    skill,
    phase: 'windup',
    startTime: now,
    commitTime,
    endTime: commitTime,
    recoveryEndTime: commitTime + Math.max(0, def.recovery ?? 0),
    moveCancelableAt: moveCancelTime(def, commitTime),
    skillCancelableBy: def.skillCancelableBy,
    targetId: target.targetId,
    targetPos: copyPoint(targetPos),
    targetPos2: copyPoint(target.targetPos2),
    angle,
    flashBufferable: def.flashBufferable === true,
    groundPointPolicy: def.groundPointPolicy ?? 'clamp',
    cancelable: def.cancelable === true,
  };
  unit.castState = cast;
  return cast;
}

/** Holds the unit in the recovery of a committed skill; null when the skill has none. */
export function enterRecovery(
  unit: Unit,
  slot: number,
  skill: SkillSlotState,
  now: number,
  angle: number,
  target: CastTarget = {},
): CastState | null {
  const def = skill.def;
  const length = Math.max(0, def.recovery ?? 0);
  if (length <= TIME_SLACK || !unit.alive) return null;
  const cast: CastState = {
    slot,
    skillId: def.id,
    def,
    skill,
    phase: 'recovery',
    startTime: now,
    commitTime: now,
    endTime: now + length,
    recoveryEndTime: now + length,
    moveCancelableAt: moveCancelTime(def, now),
    skillCancelableBy: def.skillCancelableBy,
    targetId: target.targetId,
    targetPos: copyPoint(target.targetPos),
    targetPos2: copyPoint(target.targetPos2),
    angle,
    flashBufferable: false,
    groundPointPolicy: def.groundPointPolicy ?? 'clamp',
    cancelable: true,
  };
  unit.castState = cast;
  return cast;
}

/** A dash or blink that is still to begin would end whatever takes the unit elsewhere now. */
export function dropMobilityWindup(unit: Unit): void {
  const cast = unit.castState;
  if (cast?.phase === 'windup' && cast.def.isMobility) unit.castState = null;
}

/**
 * Ends the windup: resolves the target, pays and runs the skill. False when the target is out of
 * reach or the resource is missing; such a cast just ends, without cost, cooldown or event.
 */
export function commitCastNow(
  ctx: PrimCtx,
  unit: Unit,
  cast: CastState,
  payCost: PayCost,
  skipRecovery = false,
): boolean {
  if (unit.castState === cast) unit.castState = null;
  const { def, skill } = cast;
  const now = ctx.timeSec;
  const rank = Math.max(1, skill.rank);
  const aim = resolveAim(ctx, unit, cast, rank);
  if (!aim || !canPay(unit, def, rank, ctx.zeroSkillCost === true)) return false;

  payCost(unit, skill);
  unit.facing = aim.angle;
  if (def.opensDoublecastWindowSec && def.opensDoublecastWindowSec > 0) {
    unit.doublecastWindowUntil = Math.max(unit.doublecastWindowUntil, now + def.opensDoublecastWindowSec);
  }
  if (def.revealsFromBush && unit.bushId > 0) revealBushAttacker(unit, now);
  reportHostileCast(ctx, unit, cast);
  ctx.events.emit({
    type: 'Cast',
    tick: ctx.tick,
    timeSec: now,
    casterId: unit.id,
    slot: def.slot,
    skillId: def.id,
    x: aim.point?.x,
    y: aim.point?.y,
    angle: aim.angle,
    targetId: cast.targetId,
  });

  const commit: SkillCommitContext = {
    world: ctx.world,
    caster: unit,
    skill,
    def,
    rank,
    targetId: cast.targetId,
    targetPos: aim.point,
    targetPos2: cast.targetPos2,
    angle: aim.angle,
  };
  ctx.world.runWithActiveCast(unit, def, rank, () => def.onCommit(commit));

  // The skill's hook may have started another cast, or the caster may have died.
  if (!skipRecovery && unit.alive && !unit.castState) {
    enterRecovery(unit, cast.slot, skill, now, aim.angle, {
      targetId: cast.targetId,
      targetPos: aim.point,
      targetPos2: cast.targetPos2,
    });
  }
  return true;
}

/** Commits casts whose windup is complete and ends recoveries that are over. */
export function stepCasts(ctx: PrimCtx, payCost: PayCost): void {
  const { units } = ctx;
  const due = ctx.timeSec + TIME_SLACK;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i] as Unit;
    const cast = unit.castState;
    if (!cast) continue;
    if (!unit.alive || hasCc(unit, 'stasis')) unit.castState = null;
    else if (cast.phase === 'recovery') {
      if (due >= cast.recoveryEndTime) unit.castState = null;
    } else if (due >= cast.commitTime) commitCastNow(ctx, unit, cast, payCost);
  }
}

/** Returns the code with which a cast order would be refused now, or that of success. */
export function checkSkillReady(
  unit: Unit,
  def: SkillDefinition,
  skill: SkillSlotState,
  ignoreCost = false,
): SkillReadyCode {
  if (skill.rank <= 0) return 'E_NOT_LEARNED';
  if (skill.maxCharges > 0 && skill.charges <= 0) return 'E_COOLDOWN';
  if (skill.cooldownRemaining > READY_COOLDOWN_SEC) return 'E_COOLDOWN';
  if (!canPay(unit, def, skill.rank, ignoreCost)) return 'E_NO_RESOURCE';
  const controlAllows = canCast(unit, def.isMobility, def.castableWhileCC, def.canCastWhileSilenced);
  if (!controlAllows || (unit.activeDash && !def.castableWhileDashing)) return 'E_STATE';
  return 'OK';
}

/** A list's entry for a rank: ranks beyond the list read its last entry, an empty list gives 0. */
export function valueAtRank(values: readonly number[], rank: number): number {
  const index = Math.max(0, Math.min(rank - 1, values.length - 1));
  return values[index] ?? 0;
}

/** The cast range at a rank, or undefined for a skill without a range test. */
export function castRangeAtRank(def: SkillDefinition, rank: number): number | undefined {
  const range = def.castRange;
  if (typeof range === 'number') return range;
  return range?.length ? valueAtRank(range, rank) : undefined;
}

interface Aim {
  point: Vec2 | undefined;
  angle: number;
}

/** Resolves where the cast goes when it commits, or null when its target is gone. */
function resolveAim(ctx: PrimCtx, unit: Unit, cast: CastState, rank: number): Aim | null {
  const { def, targetPos, angle } = cast;
  const range = castRangeAtRank(def, rank);
  switch (def.targetType) {
    case 'enemyUnit':
    case 'allyUnit':
    case 'anyUnit':
      return aimAtUnit(ctx, unit, cast, range);
    case 'ground':
    case 'vector':
      return targetPos ? aimAtGround(unit, cast, targetPos, range) : { point: undefined, angle };
    case 'direction':
      return {
        point: copyPoint(targetPos),
        angle: targetPos && !Number.isFinite(angle) ? angleTowards(unit, targetPos, angle) : angle,
      };
    default:
      return { point: copyPoint(targetPos), angle };
  }
}

function aimAtUnit(ctx: PrimCtx, unit: Unit, cast: CastState, range: number | undefined): Aim | null {
  const target = cast.targetId === undefined ? undefined : ctx.getUnit(cast.targetId);
  if (!target?.alive || isOutOfPlay(target)) return null;
  if (!isVisibleToCaster(ctx, unit, target)) return null;
  const distance = dist(unit.x, unit.y, target.x, target.y);
  // Nobody walks out of a skill that has begun within its range, but a dash may escape it.
  const walk = Math.max(target.stats.ms, target.baseStats.ms) * cast.def.castTime;
  if (range !== undefined && distance > range + target.radius + TARGET_LEEWAY + walk) return null;
  const keepsAngle = cast.def.selfTargetByDefault && target.id === unit.id;
  return {
    point: { x: target.x, y: target.y },
    angle: keepsAngle ? cast.angle : atan2(target.y - unit.y, target.x - unit.x),
  };
}

function isVisibleToCaster(ctx: PrimCtx, caster: Unit, target: Unit): boolean {
  if (caster.team === 'neutral' || caster.team === target.team) return true;
  return ctx.isUnitVisibleToViewer(caster, target);
}

function aimAtGround(unit: Unit, cast: CastState, aimed: Vec2, range: number | undefined): Aim | null {
  const point = { x: aimed.x, y: aimed.y };
  const distance = dist(unit.x, unit.y, aimed.x, aimed.y);
  if (range !== undefined && distance > range) {
    if (cast.groundPointPolicy === 'cancel') return null;
    point.x = unit.x + ((aimed.x - unit.x) / distance) * range;
    point.y = unit.y + ((aimed.y - unit.y) / distance) * range;
  }
  return { point, angle: atan2(point.y - unit.y, point.x - unit.x) };
}

/** Nearby minions defend a hero at whom an enemy hero aims a skill; the world handles that. */
function reportHostileCast(ctx: PrimCtx, caster: Unit, cast: CastState): void {
  const { targetType } = cast.def;
  if (caster.kind !== 'hero' || cast.targetId === undefined) return;
  if (targetType !== 'enemyUnit' && targetType !== 'anyUnit') return;
  const target = ctx.getUnit(cast.targetId);
  if (target?.kind !== 'hero' || target.team === caster.team || target.team === 'neutral') return;
  ctx.onTargetedHostileCast(caster, target);
}

function canPay(unit: Unit, def: SkillDefinition, rank: number, isFree: boolean): boolean {
  if (isFree || unit.resourceType === 'none') return true;
  return unit.mp + RESOURCE_SLACK >= valueAtRank(def.cost, rank);
}

function moveCancelTime(def: SkillDefinition, commitTime: number): number {
  if (def.moveCancelableAfter === undefined) return Number.POSITIVE_INFINITY;
  return commitTime + Math.max(0, def.moveCancelableAfter);
}

function angleTowards(unit: Unit, point: Vec2, fallback: number): number {
  const dx = point.x - unit.x;
  const dy = point.y - unit.y;
  return dx * dx + dy * dy > SAME_POINT_SQ ? atan2(dy, dx) : fallback;
}
