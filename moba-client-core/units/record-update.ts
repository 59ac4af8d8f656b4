import { coreFacingToSceneYaw, wrapAngleDelta } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { HARD_DISABLE_CC_MASK } from '#client/units/animation/action-triggers';
import { restartClips } from '#client/units/animation/model-animation';
import { type Motion, stepAnimationState } from '#client/units/animation/unit-animation';
import { alignToSlope } from '#client/units/marks/ground-marks';
import { updateDetail } from '#client/units/models/figure-detail';
import { applyBodyLook } from '#client/units/models/material-looks';
import { updatePolymorph } from '#client/units/models/polymorph';
import { stepStructure } from '#client/units/models/structure-life';
import { showRuin, stepCollapse } from '#client/units/models/structure-ruins';
import type { UnitStage } from '#client/units/unit-stage';
import { type UnitVisualRecord, yawOf } from '#client/units/unit-visual-record';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

const { FREEZE, ROOT, STASIS, RECALLING, AIRBORNE } = WireCcFlags;
const IMMOBILIZE_CC_MASK = HARD_DISABLE_CC_MASK | FREEZE | ROOT | STASIS;

const FADE_RATE = 5;
/** How long the fallen lie before they fade; their seats in the match last longer. */
const LYING_SEC = { hero: 2.6, other: 1.0 };
const FLASH_SEC = 0.14;
const AIRBORNE_LIFT_M = 1.1;
const RETURN_GLOW_SEC = 1.3;

const MOTION: Motion = { speed: 0, hardDisabled: false, movementLocked: false, recalling: false };

/** Brings one unit's figure to where and what the unit is now. Runs for every record of every frame. */
export function updateUnitRecord(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const { root, lastState: unit } = record;
  record.ageSec += dtSec;
  record.deathSec = unit.alive ? 0 : record.deathSec + dtSec;
  const isLeaving = !fade(record, dtSec);
  root.visible = !isLeaving || record.visionAlpha > 0.005;
  if (!root.visible) return;
  if (record.isStructure) {
    placeOnGround(record);
    stepCollapse(record, dtSec);
    stepStructure(record, dtSec, stage.elapsedSec);
  } else {
    turn(record, dtSec);
    placeOnGround(record);
    lift(record, dtSec);
  }
  noteHits(record, dtSec);
  record.lodCooldownSec = Math.max(0, record.lodCooldownSec - dtSec);

  const { ccFlags, vx, vy } = unit;
  MOTION.speed = Math.sqrt(vx * vx + vy * vy);
  MOTION.hardDisabled = (ccFlags & HARD_DISABLE_CC_MASK) !== 0;
  MOTION.movementLocked = (ccFlags & IMMOBILIZE_CC_MASK) !== 0;
  MOTION.recalling = (ccFlags & RECALLING) !== 0 || unit.animState === AnimState.Recall;
  // Ice and stasis hold a body in the midst of its movement.
  const isHeld = unit.alive && (ccFlags & (FREEZE | STASIS)) !== 0;
  if (!isHeld) stepAnimationState(stage, record, MOTION, dtSec);
  record.dress?.update(dtSec, unit.formId);
  updatePolymorph(stage, record, dtSec);
  updateDetail(stage, record);
  applyBodyLook(record, record.id === stage.hoveredUnitId);
}

/** A unit that lives again stands where it stands, upright and at rest. */
export function resetPostureOnRespawn(record: UnitVisualRecord): void {
  record.actionLockClip = null;
  record.actionLockTimer = 0;
  record.deathHoldTimer = 0;
  record.deathSec = 0;
  record.airborneLiftM = 0;
  record.deadLatchTimer = 0;
  record.isRunningHysteresis = false;
  record.combatLiftY = 0;
  record.footGroundLiftY = 0;
  record.pose.reset();
  if (record.isStructure) showRuin(record, false);
  record.modelHolder.rotation.set(0, 0, 0);
  record.modelHolder.position.set(0, 0, 0);
  record.currentYaw = yawOf(record.lastState);
  restartClips(record, 'idle');
  if (record.kind === 'hero') record.spawnGlowSec = RETURN_GLOW_SEC;
}

/** Answers whether the figure is to be seen at all. */
function fade(record: UnitVisualRecord, dtSec: number): boolean {
  const lying = record.kind === 'hero' ? LYING_SEC.hero : LYING_SEC.other;
  const isGone = !record.isStructure && record.deathSec > lying;
  const isShown = record.targetVisible && !isGone;
  const step = FADE_RATE * dtSec * (isGone ? 0.35 : 1);
  const { visionAlpha } = record;
  record.visionAlpha = isShown ? Math.min(1, visionAlpha + step) : Math.max(0, visionAlpha - step);
  record.spawnGlowSec = Math.max(0, record.spawnGlowSec - dtSec);
  return isShown;
}

function turn(record: UnitVisualRecord, dtSec: number): void {
  record.localFacingOverrideTimer = Math.max(0, record.localFacingOverrideTimer - dtSec);
  const isForced = record.localFacingOverrideTimer > 0;
  const facing = isForced ? record.localFacingOverrideAngle : record.lastState.facing;
  const delta = wrapAngleDelta(record.currentYaw, coreFacingToSceneYaw(facing));
  const rate = record.kind === 'hero' ? 16 : 11;
  record.currentYaw += delta * (1 - Math.exp(-rate * dtSec));
  record.root.rotation.y = record.currentYaw;
}

function placeOnGround(record: UnitVisualRecord): void {
  const { x, y, z } = record.lastState;
  if (x !== record.lastCoreX || y !== record.lastCoreY) {
    record.lastCoreX = x;
    record.lastCoreY = y;
    record.groundY = terrainElevationAtCore(x, y);
    alignToSlope(record, x, y);
  }
  record.root.position.set(x / 100, record.groundY + z / 100, -y / 100);
}

/** Knocked-up units rise although the match keeps them on the ground. */
function lift(record: UnitVisualRecord, dtSec: number): void {
  const { ccFlags, z, alive } = record.lastState;
  const isUp = alive && (ccFlags & AIRBORNE) !== 0 && z <= 1;
  const goal = isUp ? AIRBORNE_LIFT_M : 0;
  if (record.airborneLiftM === 0 && goal === 0) return;
  record.airborneLiftM += (goal - record.airborneLiftM) * (1 - Math.exp(-(isUp ? 11 : 15) * dtSec));
  if (record.airborneLiftM < 0.01) record.airborneLiftM = 0;
  record.root.position.y += record.airborneLiftM;
}

/** A loss of health or shield shows on the body for a moment. */
function noteHits(record: UnitVisualRecord, dtSec: number): void {
  const { hp, maxHp, shield, alive } = record.lastState;
  record.hitFlashTimer = Math.max(0, record.hitFlashTimer - dtSec);
  record.shieldHitFlashTimer = Math.max(0, record.shieldHitFlashTimer - dtSec);
  if (alive && hp < record.lastHp - 0.012 * maxHp - 1) {
    record.hitFlashTimer = FLASH_SEC;
    record.flinch = Math.min(1, 0.35 + (3 * (record.lastHp - hp)) / maxHp);
  }
  if (alive && shield < record.lastShield - 1 && shield > 0) record.shieldHitFlashTimer = FLASH_SEC;
  record.lastHp = hp;
  record.lastShield = shield;
}
