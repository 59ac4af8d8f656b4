import { releaseAction } from '#client/units/animation/action-triggers';
import { attackStyleOf } from '#client/units/animation/figure-animation';
import { attachMinionWeaponsAsync } from '#client/units/models/minion-weapons';
import {
  applyRecordBaseScale,
  installFigure,
  releaseModel,
  upgradeRecordToRealGlb,
} from '#client/units/models/model-installer';
import {
  disposeRuin,
  ensureTurretRuinModel,
  showRuin,
  startCollapse,
} from '#client/units/models/structure-ruins';
import { fallbackSpecOf, type UnitAssetSpec } from '#client/units/models/unit-asset-ids';
import { placeOnGround } from '#client/units/record-update';
import type { UnitStage } from '#client/units/unit-stage';
import { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

/** Dead units stay visible this long after the match has stopped reporting them. */
export const DEATH_HOLD_SEC = 1.35;
const DEAD_LATCH_SEC = 0.75;

/** Creates the record of a new unit, with a sculpted figure or the model of a dead minion. Never fails. */
export function createUnitRecord(stage: UnitStage, unit: InterpolatedUnit): UnitVisualRecord {
  stage.skins.note(unit);
  const asset = stage.skins.assetOf(unit);
  const pooled = stage.minionPool.acquire(unit, asset, stage.assets.getPreferredHighLod());
  const record = pooled ?? sculptRecord(stage, unit, asset);
  applyRecordBaseScale(stage, record);
  placeOnGround(record);
  stage.root.add(record.root);
  stage.records.set(unit.id, record);

  if (record.isFallback) requestFirstModel(stage, record);
  else void attachMinionWeaponsAsync(stage, record);
  if (record.isStructure && !unit.alive) {
    ensureTurretRuinModel(stage, record);
    showRuin(record, true);
  }
  return record;
}

/**
 * Shows a unit as dead that the frames still report alive or have dropped, and ignores frames in which it
 * still lives.
 */
export function markDead(stage: UnitStage, record: UnitVisualRecord): void {
  if (record.isStructure && record.wasAlive) startCollapse(stage, record);
  record.wasAlive = false;
  record.lastState = asDead(record.lastState);
  releaseAction(record);
  record.deathHoldTimer = DEATH_HOLD_SEC;
  record.targetVisible = true;
  record.unseenSec = 0;
  if (record.kind !== 'hero') record.deadLatchTimer = DEAD_LATCH_SEC;
}

export function asDead(unit: InterpolatedUnit): InterpolatedUnit {
  return { ...unit, alive: false, hp: 0, animState: AnimState.Death };
}

export function disposeUnitRecord(record: UnitVisualRecord): void {
  releaseModel(record);
  disposeRuin(record);
  record.sheep?.dispose();
  record.statusVfx?.dispose();
  record.root.removeFromParent();
}

function sculptRecord(stage: UnitStage, unit: InterpolatedUnit, asset: UnitAssetSpec): UnitVisualRecord {
  const spec = fallbackSpecOf(unit);
  const { root } = stage.assets.createSyncFallbackInstance(asset.assetId, spec);
  const record = new UnitVisualRecord(unit, asset, { spec, root });
  record.attackStyle = attackStyleOf(record);
  installFigure(record);
  return record;
}

/** The loading screen waits for the models of heroes and structures. */
function requestFirstModel(stage: UnitStage, record: UnitVisualRecord): void {
  const load = upgradeRecordToRealGlb(stage, record);
  if (record.kind !== 'hero' && !record.isStructure) return;
  stage.pendingVisualUpgrades.add(load);
  void load.finally(() => stage.pendingVisualUpgrades.delete(load));
}
