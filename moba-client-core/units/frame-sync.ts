import { refreshSkin } from '#client/units/models/model-installer';
import { ensureTurretRuinModel, startCollapse } from '#client/units/models/structure-ruins';
import { asDead, createUnitRecord, DEATH_HOLD_SEC, disposeUnitRecord } from '#client/units/record-life';
import { FADED_OUT, resetPostureOnRespawn, updateUnitRecord } from '#client/units/record-update';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Units other than heroes and structures are removed this long after the match last reported them. */
const UNSEEN_PRUNE_SEC = 2;
/** The ruin of a tower is loaded when the tower has less than this share of its health. */
const RUIN_SOON = 0.4;

/** Creates records for new units and stores the newest state of each one. Allocates only for new units. */
export function takeReports(stage: UnitStage, units: readonly InterpolatedUnit[], dtSec: number): void {
  for (let k = 0; k < units.length; k += 1) {
    const unit = units[k]!;
    const record = stage.records.get(unit.id) ?? createUnitRecord(stage, unit);
    record.lastSeenFrame = stage.frameCounter;
    record.deadLatchTimer = Math.max(0, record.deadLatchTimer - dtSec);
    takeState(stage, record, isLateReport(record, unit) ? asDead(unit) : unit);
  }
}

/**
 * Updates every record for the frame, even if its unit was not reported, and removes those whose units are
 * gone.
 */
export function updateRecords(stage: UnitStage, dtSec: number): void {
  for (const record of stage.records.values()) {
    if (record.lastSeenFrame !== stage.frameCounter) updateUnreported(record, dtSec);
    updateUnitRecord(stage, record, dtSec);
    if (isLongGone(record)) prune(stage, record);
  }
}

/** A restored inhibitor must not be mistaken for an outdated report of the old one. */
function isLateReport(record: UnitVisualRecord, { alive, kind, hp, maxHp }: InterpolatedUnit): boolean {
  return record.deadLatchTimer > 0 && alive && !(kind === 'inhibitor' && hp >= maxHp / 2);
}

function takeState(stage: UnitStage, record: UnitVisualRecord, state: InterpolatedUnit): void {
  const { wasAlive } = record;
  record.lastState = state;
  record.wasAlive = state.alive;
  record.targetVisible = state.visible;
  record.unseenSec = 0;
  stage.skins.note(state);
  if (stage.skins.skinOf(state) !== record.appliedSkinId) refreshSkin(stage, record);
  if (!state.alive) {
    if (wasAlive && record.isStructure) startCollapse(stage, record);
    else if (wasAlive) record.deathHoldTimer = DEATH_HOLD_SEC;
    return;
  }
  record.deathHoldTimer = 0;
  if (!wasAlive) resetPostureOnRespawn(record);
  else if (record.kind === 'turret' && !record.turretRuinModel && state.hp <= RUIN_SOON * state.maxHp) {
    ensureTurretRuinModel(stage, record);
  }
}

/** A unit that the match no longer reports is either dead, and shown for a while longer, or out of sight. */
function updateUnreported(record: UnitVisualRecord, dtSec: number): void {
  record.targetVisible = record.deathHoldTimer > 0;
  if (record.targetVisible) record.deathHoldTimer = Math.max(0, record.deathHoldTimer - dtSec);
  else record.unseenSec += dtSec;
}

function isLongGone({ unseenSec, visionAlpha, kind, isStructure }: UnitVisualRecord): boolean {
  return unseenSec >= UNSEEN_PRUNE_SEC && visionAlpha <= FADED_OUT && kind !== 'hero' && !isStructure;
}

function prune(stage: UnitStage, record: UnitVisualRecord): void {
  stage.records.delete(record.id);
  stage.buffParticles.removeUnitAnchor(record.id);
  if (!stage.minionPool.release(record)) disposeUnitRecord(record);
}
