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
import { stepStructure } from '#client/units/models/structure-life';
import { showRuin, stepCollapse } from '#client/units/models/structure-ruins';
import { thinBeforeHeroes } from '#client/units/models/thin-structures';
import { anchorParticles } from '#client/units/unit-particles';
import { knockUpLiftM } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import { showStatus } from '#client/units/unit-status';
import { HIT_FLASH_SEC, type UnitVisualRecord } from '#client/units/unit-visual-record';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

const { FREEZE, ROOT, STASIS, RECALLING } = WireCcFlags;
const IMMOBILIZE_CC_MASK = HARD_DISABLE_CC_MASK | FREEZE | ROOT | STASIS;

/** What is fainter is not drawn. */
export const FADED_OUT = 0.005;
/** Of full sight, each second. */
const FADE_RATE = { sight: 5, corpse: 1.75 };
/** How long the fallen lie before they fade; their seats in the match last longer. */
const LYING_SEC = { hero: 2.6, other: 1 };
const TURN_RATE = { hero: 16, other: 11 };
const KNOCK_UP_RATE = { rising: 11, falling: 15 };
const RETURN_GLOW_SEC = 1.3;
/** A smaller share of its health is lost without a wince. */
const NOTABLE_HIT = 0.012;

const MOTION: Motion = { speed: 0, hardDisabled: false, movementLocked: false, recalling: false };

/** Brings one unit's figure to where and what the unit is now. Runs for every record of every frame. */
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
    thinBeforeHeroes(stage, record, dtSec);
  } else {
    turn(record, dtSec);
    lift(record, dtSec);
  }
  animate(stage, record, dtSec * paceOf(stage, record));
  noteHits(record);
  updateDetail(stage, record);
  applyBodyLook(record, record.id === stage.hoveredUnitId);
  stage.marks.lay(record);
  anchorParticles(stage, record);
  showStatus(stage, record, dtSec);
}

/** A unit that lives again stands where it stands, upright and at rest. */
export function resetPostureOnRespawn(record: UnitVisualRecord): void {
  record.standAtRest();
  if (record.isStructure) showRuin(record, false);
  restartClips(record, 'idle');
  if (record.kind === 'hero') record.spawnGlowSec = RETURN_GLOW_SEC;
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
  record.spawnGlowSec = Math.max(0, record.spawnGlowSec - dtSec);
}

function fade(record: UnitVisualRecord, dtSec: number): void {
  const lyingSec = record.kind === 'hero' ? LYING_SEC.hero : LYING_SEC.other;
  const hasLainEnough = !record.isStructure && record.deathSec > lyingSec;
  const isWanted = record.targetVisible && !hasLainEnough;
  const step = dtSec * (hasLainEnough ? FADE_RATE.corpse : FADE_RATE.sight);
  const { visionAlpha } = record;
  record.visionAlpha = isWanted ? Math.min(1, visionAlpha + step) : Math.max(0, visionAlpha - step);
  record.root.visible = isWanted || record.visionAlpha > FADED_OUT;
}

/** Heroes rise from the ground as they arrive, and are not there before. */
function emerge({ arrivals }: UnitStage, record: UnitVisualRecord): void {
  const { id, kind, team, root } = record;
  const progress = kind === 'hero' && arrivals ? arrivals.getHeroEmergenceProgress(id, team) : 1;
  if (progress === 0) root.visible = false;
  if (progress === record.emergence) return;
  record.emergence = progress;
  root.scale.setScalar(Math.max(0.01, progress));
}

/** Whoever steps out of the fog neither winces at old wounds, nor spins round, nor finishes an old blow. */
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
  // Every change of an angle has the library work out a quaternion.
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

/** A pause holds runners in the midst of a step; everybody else comes to rest. */
function paceOf({ pace }: UnitStage, { isRunningHysteresis, lastState }: UnitVisualRecord): number {
  return pace > 0 || isRunningHysteresis || lastState.animState === AnimState.Run ? pace : 1;
}

function animate(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const { ccFlags, vx, vy, alive, animState } = record.lastState;
  MOTION.speed = Math.sqrt(vx * vx + vy * vy);
  MOTION.hardDisabled = (ccFlags & HARD_DISABLE_CC_MASK) !== 0;
  MOTION.movementLocked = (ccFlags & IMMOBILIZE_CC_MASK) !== 0;
  MOTION.recalling = (ccFlags & RECALLING) !== 0 || animState === AnimState.Recall;
  // Ice and stasis hold a body in the midst of its movement.
  const isHeld = alive && (ccFlags & (FREEZE | STASIS)) !== 0;
  if (!isHeld) stepAnimationState(stage, record, MOTION, dtSec);
  updatePolymorph(stage, record, dtSec);
  if (!record.weaponAttachment) return;
  syncWeaponVisibility(record);
  if (isHeld || stage.attentionTo(record) !== 'shown') return;
  record.weaponAttachment.update?.(dtSec, stage.elapsedSec, record.activeClipName);
}

/** A loss of health or shield shows on the body for a moment. */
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
