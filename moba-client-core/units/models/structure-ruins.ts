import { Box3, type Object3D } from 'three';
import { findManifestEntry } from '#client/assets/asset-catalog';
import { disposeModel, loadRealModel } from '#client/units/models/model-copies';
import { finishRuinSurfaces } from '#client/units/models/model-surfaces';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

const COLLAPSE = { nexus: { sec: 0.45, shakeM: 0.3 }, other: { sec: 0.34, shakeM: 0.22 } };
const SINK_M_PER_SEC = 3.2;
const DEFAULT_RUIN_HEIGHT_M = 2.35;
/** Flatter objects keep their size. */
const FLAT_M = 0.05;
/** Multiplying ids by this spreads the rotations of neighbouring ruins evenly. */
const GOLDEN_RATIO = 1.618;

/** Starts the collapse of a structure, once: it shakes and sinks while its ruin is loaded. */
export function startCollapse(stage: UnitStage, record: UnitVisualRecord): void {
  if (record.turretRuinActive || record.turretCollapseTimer > 0) return;
  const { sec, shakeM } = record.kind === 'nexus' ? COLLAPSE.nexus : COLLAPSE.other;
  record.turretCollapseTimer = sec;
  record.structureShakeAmp = shakeM;
  ensureTurretRuinModel(stage, record);
}

export function stepCollapse(record: UnitVisualRecord, dtSec: number): void {
  if (record.turretCollapseTimer <= 0) return;
  const left = Math.max(0, record.turretCollapseTimer - dtSec);
  const reach = record.structureShakeAmp / 2;
  record.turretCollapseTimer = left;
  record.structureSinkM += SINK_M_PER_SEC * dtSec;
  record.modelRoot.position.set(
    reach * Math.sin(96 * left),
    -record.structureSinkM,
    reach * Math.cos(83 * left),
  );
  if (left === 0) showRuin(record, true);
}

/** Shows the ruin instead of the structure, or the intact structure again. */
export function showRuin(record: UnitVisualRecord, isShown: boolean): void {
  record.turretRuinActive = isShown;
  if (record.turretRuinModel) record.turretRuinModel.visible = isShown;
  record.modelRoot.visible = !isShown;
  record.modelRoot.position.set(0, 0, 0);
  record.turretCollapseTimer = 0;
  record.structureShakeAmp = 0;
  record.structureSinkM = 0;
}

/** Creates a sculpted ruin at once, and replaces it with the model file when it has loaded. */
export function ensureTurretRuinModel(stage: UnitStage, record: UnitVisualRecord): void {
  if (record.turretRuinIsReal || record.turretRuinLoading) return;
  const { assets } = stage;
  const assetId = `${record.assetId}_ruin`;
  const spec = { kind: record.kind, team: record.team, scale: 1 };
  if (!record.turretRuinModel)
    installRuin(record, assets.createSyncFallbackInstance(assetId, spec).root, false);
  const entry = findManifestEntry(assets.getManifest(), assetId);
  if (!entry) return;
  record.turretRuinLoading = true;
  loadRealModel(assets, { assetId, spec, isWanted: () => stage.holds(record) })
    .then((instance) => {
      if (!instance) return;
      fitRuin(instance.root, entry.heightM ?? entry.heightMeters ?? DEFAULT_RUIN_HEIGHT_M, record.id);
      finishRuinSurfaces(instance.root, record.team, stage.envMap);
      installRuin(record, instance.root, true);
    })
    // If loading fails, the sculpted ruin stays.
    .catch(() => {})
    .finally(() => {
      record.turretRuinLoading = false;
    });
}

export function disposeRuin({ turretRuinModel, turretRuinIsReal }: UnitVisualRecord): void {
  if (turretRuinModel) disposeModel(turretRuinModel, turretRuinIsReal ? 'copied' : 'built');
}

function installRuin(record: UnitVisualRecord, ruin: Object3D, isReal: boolean): void {
  disposeRuin(record);
  ruin.visible = record.turretRuinActive;
  record.modelHolder.add(ruin);
  record.turretRuinModel = ruin;
  record.turretRuinIsReal = isReal;
}

/**
 * Scales the ruin to the right height, places it on the ground and rotates it by an angle that is the same
 * for all players.
 */
function fitRuin(ruin: Object3D, heightM: number, structureId: number): void {
  const { min, max } = new Box3().setFromObject(ruin);
  const scale = max.y - min.y > FLAT_M ? heightM / (max.y - min.y) : 1;
  ruin.scale.multiplyScalar(scale);
  ruin.position.y = (ruin.position.y - min.y) * scale;
  ruin.rotation.y = ((structureId * GOLDEN_RATIO) % 1) * Math.PI * 2;
}
