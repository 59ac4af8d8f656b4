import { easeToward } from '#client/platform/easing';
import { coreFacingToSceneYaw, wrapAngleDelta } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore, terrainRevision } from '#client/platform/terrain-height';
import { HARD_DISABLE_CC_MASK, releaseAction } from '#client/units/animation/action-triggers';
import { restartClips } from '#client/units/animation/clip-playback';
import { type Motion, stepAnimationState } from '#client/units/animation/unit-animation';
import { alignToSlope } from '#client/units/marks/ground-marks';
import { updateDetail } from '#client/units/models/figure-detail';
import { applyBodyLook } from '#client/units/models/material-looks';
import { syncWeaponVisibility } from '#client/units/models/model-installer';
import { updatePolymorph } from '#client/units/models/polymorph';
import { fadeBeforeHeroes, shineThroughScenery } from '#client/units/models/see-through';
import { stepStructure } from '#client/units/models/structure-life';
import { showRuin, stepCollapse } from '#client/units/models/structure-ruins';
import { anchorParticles } from '#client/units/unit-particles';
import { knockUpLiftM } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import { showStatus } from '#client/units/unit-status';
import { HIT_FLASH_SEC, type UnitVisualRecord } from '#client/units/unit-visual-record';
import { CC_MASK_IMMOBILIZING } from '#core/model/crowd-control';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

/** Below this opacity nothing is drawn. */
export const FADED_OUT = 0.005;
/** Change of opacity per second. */
const FADE_RATE = 5;
const TURN_RATE = { hero: 16, other: 11 };
const KNOCK_UP_RATE = { rising: 11, falling: 15 };
/** Losing a smaller share of health causes no flinch. */
const NOTABLE_HIT = 0.012;

const MOTION: Motion = { speed: 0, hardDisabled: false, movementLocked: false, recalling: false };

/** Updates the figure of a unit to its current position and state. Called for every record in every frame. */
export function updateUnitRecord(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const { root } = record;
  const wasShown = root.visible;
  countTimers(record, dtSec);
  fade(record, dtSec);
  emerge(stage, record);
  if (!root.visible) return;
  if (!wasShown) catchUp(record);

  placeOnGround(record);
  if (record.isStructure) {
    stepCollapse(record, dtSec);
    stepStructure(record, dtSec, stage.elapsedSec);
  } else {
    turn(record, dtSec);
    lift(record, dtSec);
  }
  fadeBeforeHeroes(stage, record, dtSec);
  shineThroughScenery(stage, record, dtSec);
  animate(stage, record, dtSec * paceOf(stage, record));
  noteHits(record);
  updateDetail(stage, record);
  applyBodyLook(record);
  stage.marks.lay(record);
  anchorParticles(stage, record);
  showStatus(stage, record, dtSec);
}

/** Resets the pose of a unit that has come back to life. */
export function resetPostureOnRespawn(record: UnitVisualRecord): void {
  record.standAtRest();
  if (record.isStructure) showRuin(record, false);
  restartClips(record, 'idle');
}

export function placeOnGround(record: UnitVisualRecord): void {
  const { x, y, z } = record.lastState;
  if (x !== record.lastCoreX || y !== record.lastCoreY || record.groundRevision !== terrainRevision()) {
    record.groundRevision = terrainRevision();
    record.lastCoreX = x;
    record.lastCoreY = y;
    record.groundY = terrainElevationAtCore(x, y);
    alignToSlope(record);
  }
  record.root.position.set(x / 100, record.groundY + z / 100, -y / 100);
}

function countTimers(record: UnitVisualRecord, dtSec: number): void {
  record.ageSec += dtSec;
  record.deathSec = record.lastState.alive ? 0 : record.deathSec + dtSec;
  record.lodCooldownSec = Math.max(0, record.lodCooldownSec - dtSec);
  record.localFacingOverrideTimer = Math.max(0, record.localFacingOverrideTimer - dtSec);
  record.hitFlashTimer = Math.max(0, record.hitFlashTimer - dtSec);
  record.shieldHitFlashTimer = Math.max(0, record.shieldHitFlashTimer - dtSec);
}

function fade(record: UnitVisualRecord, dtSec: number): void {
  const { visionAlpha, targetVisible } = record;
  const step = dtSec * FADE_RATE;
  record.visionAlpha = targetVisible ? Math.min(1, visionAlpha + step) : Math.max(0, visionAlpha - step);
  record.root.visible = targetVisible || record.visionAlpha > FADED_OUT;
}

/** At the start of a match, heroes rise out of the ground as they arrive. Before that they are hidden. */
function emerge({ arrivals }: UnitStage, record: UnitVisualRecord): void {
  const { id, kind, team, root } = record;
  const progress = kind === 'hero' && arrivals ? arrivals.getHeroEmergenceProgress(id, team) : 1;
  if (progress === 0) root.visible = false;
  if (progress === record.emergence) return;
  record.emergence = progress;
  root.scale.setScalar(Math.max(0.01, progress));
}

/**
 * A unit that comes into sight must not react to earlier damage, turn around visibly or finish an old attack.
 */
function catchUp(record: UnitVisualRecord): void {
  const { hp, shield, facing } = record.lastState;
  record.lastHp = hp;
  record.lastShield = shield;
  record.currentYaw = coreFacingToSceneYaw(facing);
  releaseAction(record);
}

function turn(record: UnitVisualRecord, dtSec: number): void {
  const isForced = record.localFacingOverrideTimer > 0;
  const facing = isForced ? record.localFacingOverrideAngle : record.lastState.facing;
  const way = wrapAngleDelta(record.currentYaw, coreFacingToSceneYaw(facing));
  record.currentYaw += easeToward(0, way, record.kind === 'hero' ? TURN_RATE.hero : TURN_RATE.other, dtSec);
  // Setting an angle makes the library recompute a quaternion, so it is skipped if nothing changed.
  if (record.root.rotation.y !== record.currentYaw) record.root.rotation.y = record.currentYaw;
}

function lift(record: UnitVisualRecord, dtSec: number): void {
  const goal = knockUpLiftM(record.lastState);
  if (record.airborneLiftM === 0 && goal === 0) return;
  const rate = goal > 0 ? KNOCK_UP_RATE.rising : KNOCK_UP_RATE.falling;
  record.airborneLiftM = easeToward(record.airborneLiftM, goal, rate, dtSec);
  if (goal === 0 && record.airborneLiftM < 0.01) record.airborneLiftM = 0;
  record.root.position.y += record.airborneLiftM;
}

/** During a pause, running units freeze in mid-step, and all others continue to their resting pose. */
function paceOf({ pace }: UnitStage, { isRunningHysteresis, lastState }: UnitVisualRecord): number {
  return pace > 0 || isRunningHysteresis || lastState.animState === AnimState.Run ? pace : 1;
}

function animate(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const { ccFlags, vx, vy, animState } = record.lastState;
  MOTION.speed = Math.sqrt(vx * vx + vy * vy);
  MOTION.hardDisabled = (ccFlags & HARD_DISABLE_CC_MASK) !== 0;
  MOTION.movementLocked = (ccFlags & CC_MASK_IMMOBILIZING) !== 0;
  MOTION.recalling = (ccFlags & WireCcFlags.RECALLING) !== 0 || animState === AnimState.Recall;
  stepAnimationState(stage, record, MOTION, dtSec);
  updatePolymorph(stage, record, dtSec);
  if (!record.weaponAttachment) return;
  syncWeaponVisibility(record);
  if (stage.attentionTo(record) !== 'shown') return;
  record.weaponAttachment.update?.(dtSec, stage.elapsedSec, record.activeClipName);
}

/** Shows a loss of health or shield on the body for a moment. */
function noteHits(record: UnitVisualRecord): void {
  const { hp, maxHp, shield, alive } = record.lastState;
  const lost = record.lastHp - hp;
  // Units with full health have only lost maximum health, for example by selling an item.
  if (alive && hp < maxHp && lost > NOTABLE_HIT * maxHp + 1) {
    record.hitFlashTimer = HIT_FLASH_SEC;
    record.flinch = Math.min(1, 0.35 + (3 * lost) / maxHp);
  }
  if (alive && shield > 0 && shield < record.lastShield - 1) record.shieldHitFlashTimer = HIT_FLASH_SEC;
  record.lastHp = hp;
  record.lastShield = shield;
}
