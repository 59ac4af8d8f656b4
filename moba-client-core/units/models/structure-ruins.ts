import { Box3, Color, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import { findManifestEntry } from '#client/assets/asset-catalog';
import { disposeObjectResources } from '#client/render/object-resources';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

const BOUNDS = new Box3();
const DEFAULT_HEIGHT_M = 2.35;
const RED_EMBERS = new Color(0x52150c);

function resolveStructureRuinAssetId({ assetId }: UnitVisualRecord): string {
  return `${assetId}_ruin`;
}

/** A structure falls: it shakes and sinks while its ruin is made ready. */
export function startCollapse(stage: UnitStage, record: UnitVisualRecord): void {
  const isNexus = record.kind === 'nexus';
  record.turretCollapseTimer = isNexus ? 0.45 : 0.34;
  record.structureShakeTimer = record.turretCollapseTimer;
  record.structureShakeAmp = isNexus ? 0.3 : 0.22;
  ensureTurretRuinModel(stage, record);
}

/** Runs every frame for structures that fall or lie in ruins. */
export function stepCollapse(record: UnitVisualRecord, dtSec: number): void {
  if (record.turretCollapseTimer <= 0) return;
  record.turretCollapseTimer = Math.max(0, record.turretCollapseTimer - dtSec);
  record.structureShakeTimer = Math.max(0, record.structureShakeTimer - dtSec);
  const { modelRoot, structureShakeAmp: amp, structureShakeTimer: left } = record;
  record.structureSinkM += dtSec * 3.2;
  modelRoot.position.set(
    amp * Math.sin(left * 96) * 0.5,
    -record.structureSinkM,
    amp * Math.cos(left * 83) * 0.5,
  );
  if (record.turretCollapseTimer === 0) showRuin(record, true);
}

export function showRuin(record: UnitVisualRecord, isShown: boolean): void {
  record.turretRuinActive = isShown;
  record.modelRoot.visible = !isShown;
  if (record.turretRuinModel) record.turretRuinModel.visible = isShown;
  if (isShown) return;
  record.modelRoot.position.set(0, 0, 0);
  record.structureSinkM = 0;
  record.turretCollapseTimer = 0;
  record.structureShakeTimer = 0;
}

/** Sees to it that the structure has a ruin: a sculpted one at once, the catalog's own when it has come. */
export function ensureTurretRuinModel(stage: UnitStage, record: UnitVisualRecord): void {
  if (record.turretRuinIsReal) return;
  const { assets } = stage;
  const ruinId = resolveStructureRuinAssetId(record);
  const spec = { kind: record.kind, team: record.team, scale: 1 };
  if (!record.turretRuinModel) {
    installRuin(record, assets.createSyncFallbackInstance(ruinId, spec).root, false);
  }
  const entry = findManifestEntry(assets.getManifest(), ruinId);
  if (!entry || record.turretRuinLoading) return;
  record.turretRuinLoading = true;
  assets
    .instantiateModel(ruinId, spec)
    .then((instance) => {
      if (instance.isFallback) return;
      if (stage.records.get(record.id) !== record) {
        disposeOwnMaterials(instance.root);
        return;
      }
      dressRuin(stage, record, instance.root, entry.heightM ?? entry.heightMeters ?? DEFAULT_HEIGHT_M);
      installRuin(record, instance.root, true);
    })
    .catch(() => {})
    .finally(() => {
      record.turretRuinLoading = false;
    });
}

export function disposeRuin(record: UnitVisualRecord): void {
  const { turretRuinModel: ruin } = record;
  if (!ruin) return;
  ruin.removeFromParent();
  if (record.turretRuinIsReal) disposeOwnMaterials(ruin);
  else disposeObjectResources(ruin);
  record.turretRuinModel = null;
  record.turretRuinIsReal = false;
}

/** A copy of a cached template owns its materials and nothing else. */
export function disposeOwnMaterials(root: Object3D): void {
  root.traverse((object) => {
    for (const material of [(object as Partial<Mesh>).material ?? []].flat()) material.dispose();
  });
}

function installRuin(record: UnitVisualRecord, ruin: Object3D, isReal: boolean): void {
  disposeRuin(record);
  ruin.visible = record.turretRuinActive;
  record.modelHolder.add(ruin);
  record.turretRuinModel = ruin;
  record.turretRuinIsReal = isReal;
}

function dressRuin(stage: UnitStage, record: UnitVisualRecord, ruin: Object3D, heightM: number): void {
  BOUNDS.setFromObject(ruin);
  const measured = BOUNDS.max.y - BOUNDS.min.y;
  const scale = measured > 0.05 ? heightM / measured : 1;
  ruin.scale.multiplyScalar(scale);
  ruin.position.y -= BOUNDS.min.y * scale;
  // The same heap on every screen.
  ruin.rotation.y = ((record.id * 1.618) % 1) * Math.PI * 2;
  ruin.traverse((object) => {
    for (const material of [(object as Partial<Mesh>).material ?? []].flat()) {
      if (!(material instanceof MeshStandardMaterial)) continue;
      material.envMap = stage.envMap;
      material.metalness = Math.min(0.34, material.metalness);
      material.roughness = Math.max(0.42, material.roughness);
      material.envMapIntensity = 0.85;
      if (record.team !== 'red') continue;
      material.emissive.lerp(RED_EMBERS, 0.25);
      material.emissiveIntensity = Math.max(0.22, material.emissiveIntensity);
    }
  });
}
