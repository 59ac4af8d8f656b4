/*
 * Turns a cast command into a started cast, a queued or held order, or a refusal code. The command
 * is first checked for readiness, then its aim is resolved into a unit, a point or an angle, and
 * only then do reach, the order gate and the skill's own condition decide what happens. The aiming
 * helpers return either a CastTarget or a code string, and the caller tells the two apart by type.
 * Starting a cast clears what the unit was doing, so it has to come after every check that can
 * still refuse.
 */
import { castBlocksAutoAttack, interruptAutoAttack } from '#core/combat/auto-attacks';
import { castRangeAtRank, checkSkillReady } from '#core/combat/casts';
import { interruptChannel } from '#core/combat/crowd-control-effects';
import { ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { accepted, refused } from '#core/content/command-results';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist, isWithin, pointBetween } from '#core/kernel/geometry';
import { SKILL_KEYS } from '#core/model/basics';
import { mayCastSkill } from '#core/model/cast-permission';
import { isTargetable } from '#core/model/crowd-control';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { CastState, CastTarget } from '#core/model/skills';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { CastCommand, CommandCode, CommandResult } from '#core/model/unit-command';
import { isStructureLike } from '#core/model/unit-kinds';
import { buildPrimCtx } from '#core/world/combat-contexts';
import type { MatchWorld } from '#core/world/match-world';
import { forgetWayBack, holdOrder } from '#core/world/orders/order-flush';
import { isOrderGateOpen } from '#core/world/orders/order-gates';
import { getRemainingBlockingCcSec, isInCastReach, queuePendingCast } from '#core/world/orders/pending-casts';

/** Aiming distance of a ground skill without a range if the order contains no point. */
const AHEAD_DIST = 600;

/**
 * Handles an order to cast a skill: refuses it if impossible, walks towards a target out of range, waits
 * briefly if the hero is busy, or casts immediately.
 */
export function castSkillOrder(world: MatchWorld, unit: Unit, command: CastCommand): CommandResult {
  // A slot without a key and a unit without skills both give undefined here, so they are refused
  // like a skill that was not learned.
  const skill = unit.skills?.[SKILL_KEYS[command.slot]!];
  if (!skill) return refused('E_NOT_LEARNED');
  const { def } = skill;
  const ready = checkSkillReady(unit, def, skill, world.mode.zeroSkillCost);
  // E_STATE is not final at this point: a busy hero may still have the order queued or held
  // further down.
  if (ready !== 'OK' && ready !== 'E_STATE') return refused(ready);

  const aim = resolveAim(world, unit, command, skill);
  if (typeof aim === 'string') return refused(aim);
  // A successful aim of a unit-targeted skill always carries targetId, which is why it can be read
  // without a check.
  const target = isAimedAtUnit(def) ? world.getUnit(aim.targetId!) : undefined;
  const range = castRangeAtRank(def, skill.rank);
  // Reach is tested before the order gate, so an order at a distant target is queued even while
  // the unit is busy. A skill without a range skips this and never makes the unit walk.
  if (target && range !== undefined && !isInCastReach(unit, target, range)) {
    queuePendingCast(world, unit, command, target, range);
    return accepted();
  }
  if (!isOrderGateOpen(world, unit, command)) {
    return isSoonFree(world, unit, def) ? holdOrder(world, unit, command) : refused('E_STATE');
  }
  // Asked only when the cast would start right now; an order that is queued or held returns
  // earlier, without this check.
  if (!isAllowedBySkill(world, unit, skill, aim)) return refused('E_STATE');
  startCast(world, unit, command.slot, skill, aim);
  return accepted();
}

/** If the hero stays busy longer than an order may wait, the order is refused instead. */
function isSoonFree(world: MatchWorld, unit: Unit, def: SkillDefinition): boolean {
  const channel = unit.channelState;
  // A recall, or a channel that movement breaks, does not have to run out first, so its remaining
  // time is ignored.
  if (channel && channel.kind !== 'recall' && !channel.interruptibleByMove) {
    if (channel.endTime - world.timeSec > ORDER_WAIT_SEC) return false;
  }
  // Counts only the crowd control under which this very skill is forbidden. A remainder without
  // end fails the comparison, so the order is refused.
  return (
    getRemainingBlockingCcSec(unit, world.timeSec, (state) => mayCastSkill(state, def)) <= ORDER_WAIT_SEC
  );
}

/** Some skills have additional conditions, such as a mark on the target. */
function isAllowedBySkill(world: MatchWorld, unit: Unit, skill: SkillSlotState, aim: CastTarget): boolean {
  const { def } = skill;
  if (!def.canCast) return true;
  const rank = Math.max(1, skill.rank);
  // The angle is written after the spread of aim, so that the unit's facing fills in when the aim
  // has none. Rank 0 is judged as rank 1.
  return def.canCast({ world, caster: unit, skill, def, rank, ...aim, angle: aim.angle ?? unit.facing });
}

function startCast(
  world: MatchWorld,
  unit: Unit,
  slot: number,
  skill: SkillSlotState,
  aim: CastTarget,
): void {
  const { def } = skill;
  // The former cast and channel must be gone before beginCast, otherwise clearing them would hit
  // the new cast.
  unit.castState = null;
  interruptChannel(unit, 'cancel');
  if (castBlocksAutoAttack(def)) interruptAutoAttack(unit);
  if (def.isMobility) {
    const range = castRangeAtRank(def, skill.rank);
    // The destination is worked out from where the unit stands now, before the cast can move it.
    forgetWayBack(unit, unit, clampToRange(unit, aim.targetPos ?? pointAhead(unit, aim.angle, range), range));
  }
  const cast = world.primitives.beginCast(unit, slot, skill, aim, world.timeSec);
  // With a cast time the cast is only begun here; without one it is committed within the same
  // order.
  if (def.castTime > 0) {
    showWindupZone(world, unit, cast);
    return;
  }
  world.primitives.commitCastNow(buildPrimCtx(world), unit, cast, world.payForCast);
}

/** Shows a warning area during the windup of a powerful skill; it disappears with the cast. */
function showWindupZone(world: MatchWorld, unit: Unit, cast: CastState): void {
  const { def } = cast;
  if (!def.windupZoneKey) return;
  // Without a point the area is centred on the caster and follows it; with one it stays at that
  // point, pulled back into range.
  const point = def.targetType === 'ground' || def.targetType === 'vector' ? cast.targetPos : undefined;
  const area = world.primitives.spawnArea(buildPrimCtx(world), {
    key: def.windupZoneKey,
    ownerId: unit.id,
    team: unit.team,
    shape: 'circle',
    ...(point ? clampToRange(unit, point, castRangeAtRank(def, cast.skill.rank)) : { x: unit.x, y: unit.y }),
    radius: def.indicator?.radius ?? def.indicator?.range ?? unit.radius,
    durationSec: def.castTime,
    tickIntervalSec: def.castTime,
    followOwner: !point,
  });
  area.windup = cast;
}

// ---------------------------------------------------------------- aiming

/** All other skills go to a place or in a direction. */
export function isAimedAtUnit(def: SkillDefinition): boolean {
  return def.targetType === 'enemyUnit' || def.targetType === 'allyUnit' || def.targetType === 'anyUnit';
}

/** The target of the cast, or the code with which it is refused. */
function resolveAim(
  world: MatchWorld,
  unit: Unit,
  command: CastCommand,
  skill: SkillSlotState,
): CastTarget | CommandCode {
  const { def } = skill;
  if (isAimedAtUnit(def)) return aimAtUnit(world, unit, command, def);
  const aim = readAim(world, command);
  // The hero's own place is no direction, so the skill goes where the hero looks.
  if (def.targetType === 'direction' && aim.targetPos && isWithin(unit, aim.targetPos, 1)) return {};
  // The remaining types accept the aim as it is, even an empty one.
  if (def.targetType !== 'ground' && def.targetType !== 'vector') return aim;

  const range = castRangeAtRank(def, skill.rank);
  // With the unit at (100, 200), angle 0 and range 500, the missing point becomes (600, 200);
  // without a range it becomes (700, 200).
  aim.targetPos ??= pointAhead(unit, aim.angle, range);
  if (def.groundPointPolicy === 'cancel' && range !== undefined) {
    // Under any other policy a point beyond the range passes through unchanged.
    if (dist(unit.x, unit.y, aim.targetPos.x, aim.targetPos.y) > range) return 'E_OUT_OF_RANGE';
  }
  return aim;
}

/** The target given in the order; for a unit, also its position. */
function readAim(world: MatchWorld, command: CastCommand): CastTarget {
  const { x, y, x2, y2 } = command;
  switch (command.targetKind) {
    case 'unit': {
      const target = world.getUnit(command.targetId!);
      // A unit that no longer exists is not refused here: a ground skill then falls back to the
      // point ahead of the hero.
      if (!target) return {};
      return { targetId: target.id, targetPos: { x: target.x, y: target.y } };
    }
    case 'point':
      return { targetPos: { x: x!, y: y! } };
    case 'direction':
      return { angle: command.angle };
    case 'vector':
      return { targetPos: { x: x!, y: y! }, targetPos2: { x: x2!, y: y2! } };
    default:
      return {};
  }
}

function aimAtUnit(
  world: MatchWorld,
  unit: Unit,
  command: CastCommand,
  def: SkillDefinition,
): CastTarget | CommandCode {
  const { targetType } = def;
  const ordered = command.targetKind === 'unit' ? world.getUnit(command.targetId!) : undefined;
  const mayTakeSelf = targetType !== 'enemyUnit' && (command.selfCast || def.selfTargetByDefault);
  // selfCast wins even over an ordered unit, while selfTargetByDefault steps in only when no unit
  // was found. A skill for enemies can never fall back to the caster.
  const target = mayTakeSelf && (command.selfCast || !ordered) ? unit : ordered;
  if (!target || !isTargetable(target)) return 'E_NO_TARGET';
  const isAlly = target.team === unit.team;
  // A skill of type anyUnit passes this check and the next, whichever team the target belongs to.
  if (targetType === 'enemyUnit' && isAlly) return 'E_NO_TARGET';
  if (targetType === 'allyUnit' && !isAlly) return 'E_NO_TARGET';
  // Targeted skills have no effect on these.
  if (isStructureLike(target)) return 'E_NO_TARGET';
  if (!isAlly && !world.isUnitVisibleToViewer(unit, target)) return 'E_NOT_VISIBLE';
  return { targetId: target.id, targetPos: { x: target.x, y: target.y } };
}

function pointAhead(unit: Unit, angle = unit.facing, range = AHEAD_DIST): { x: number; y: number } {
  // The default value replaces only undefined, so an infinite range has to be caught here, or the
  // point would not be finite.
  const reach = Number.isFinite(range) ? range : AHEAD_DIST;
  return { x: unit.x + cos(angle) * reach, y: unit.y + sin(angle) * reach };
}

function clampToRange(
  unit: Unit,
  point: { x: number; y: number },
  range: number | undefined,
): { x: number; y: number } {
  const distance = dist(unit.x, unit.y, point.x, point.y);
  if (range === undefined || distance <= range) return { x: point.x, y: point.y };
  // For a unit at (0, 0), a point at (800, 0) and range 600, the fraction is 600 / 800 = 0.75. The
  // distance exceeds the range here, so with a range of zero or more it cannot be zero.
  return pointBetween(unit, point, range / distance);
}
