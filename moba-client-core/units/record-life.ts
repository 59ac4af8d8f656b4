import { attackStyleOf } from '#client/units/animation/figure-animation';
import type { MinionPool } from '#client/units/models/minion-pool';
import {
  adoptFigure,
  heightOf,
  loadWantedModel,
  releaseModel,
  turnShadowsOff,
  wearSkin,
} from '#client/units/models/model-installer';
import { disposePolymorph } from '#client/units/models/polymorph';
import {
  disposeRuin,
  ensureTurretRuinModel,
  showRuin,
  startCollapse,
} from '#client/units/models/structure-ruins';
import { fallbackSpecOf, type UnitSkins } from '#client/units/models/unit-skins';
import type { BuffParticles } from '#client/units/unit-extras';
import { castsShadow, unitScale } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

const DEATH_HOLD_SEC = 1.35;
const DEAD_LATCH_SEC = 0.75;

export interface UnitHousehold {
  readonly stage: UnitStage;
  readonly skins: UnitSkins;
  readonly pool: MinionPool;
  readonly buffParticles: BuffParticles;
  /** First loads of heroes and structures; the first frame waits for them. */
  readonly pendingVisualUpgrades: Set<Promise<void>>;
}

/** A figure for a unit that nobody has seen before; never fails. */
export function createUnitRecord(household: UnitHousehold, unit: InterpolatedUnit): UnitVisualRecord {
  const { stage, skins, pool } = household;
  skins.note(unit);
  const asset = skins.assetOf(unit);
  const pooled = unit.kind === 'minion' ? pool.acquire(stage, unit, asset.assetId) : null;
  const record = pooled ?? sculptRecord(stage, unit, asset);
  applyRecordBaseScale(stage, record);
  stage.root.add(record.root);
  stage.records.set(unit.id, record);
  if (pooled) return record;

  const load = loadWantedModel(stage, record);
  if (unit.kind === 'hero' || record.isStructure) {
    const { pendingVisualUpgrades } = household;
    pendingVisualUpgrades.add(load);
    void load.finally(() => pendingVisualUpgrades.delete(load));
  }
  if (record.isStructure && !unit.alive) {
    ensureTurretRuinModel(stage, record);
    showRuin(record, true);
  }
  return record;
}

export function applyRecordBaseScale(stage: UnitStage, record: UnitVisualRecord): void {
  record.baseScale = unitScale(record.lastState, stage.isMobileReadable);
  record.heightM = record.modelHeightM * record.baseScale;
  record.modelHolder.scale.setScalar(record.baseScale);
}

/** The skin that a unit should wear may change at any time; its model follows. */
export function refreshSkin({ stage, skins }: UnitHousehold, record: UnitVisualRecord): void {
  const { assetId, usesDedicatedSkinAsset, skinId } = skins.assetOf(record.lastState);
  record.usesDedicatedSkinAsset = usesDedicatedSkinAsset;
  record.appliedSkinId = skinId;
  if (assetId === record.assetId) {
    if (record.dress) wearSkin(record);
    return;
  }
  record.assetId = assetId;
  void loadWantedModel(stage, record);
}

/** Shows a unit dead before the match says so; frames that are still on their way do not raise it again. */
export function markDead(stage: UnitStage, unitId: number): void {
  const record = stage.records.get(unitId);
  if (!record) return;
  const { wasAlive } = record;
  record.wasAlive = false;
  record.lastState = asDead(record.lastState);
  record.actionLockTimer = 0;
  record.actionLockClip = null;
  record.deathHoldTimer = Math.max(DEATH_HOLD_SEC, record.deathHoldTimer);
  record.targetVisible = true;
  record.unseenSec = 0;
  if (record.kind === 'hero') return;
  record.deadLatchTimer = Math.max(DEAD_LATCH_SEC, record.deadLatchTimer);
  if (record.isStructure && wasAlive) collapseOnce(stage, record);
}

export function collapseOnce(stage: UnitStage, record: UnitVisualRecord): void {
  if (!record.turretRuinActive && record.turretCollapseTimer === 0) startCollapse(stage, record);
}

export function asDead(unit: InterpolatedUnit): InterpolatedUnit {
  return { ...unit, alive: false, hp: 0, animState: AnimState.Death };
}

export function disposeUnitRecord(record: UnitVisualRecord): void {
  releaseModel(record);
  disposePolymorph(record);
  disposeRuin(record);
  record.root.removeFromParent();
}

function sculptRecord(
  stage: UnitStage,
  unit: InterpolatedUnit,
  asset: ReturnType<UnitSkins['assetOf']>,
): UnitVisualRecord {
  const spec = fallbackSpecOf(unit);
  const { root } = stage.assets.createSyncFallbackInstance(asset.assetId, spec);
  const record = new UnitVisualRecord(unit, asset, spec, root);
  record.attackStyle = attackStyleOf(record);
  record.modelHeightM = heightOf(root);
  if (!castsShadow(unit)) turnShadowsOff(root);
  adoptFigure(record);
  return record;
}
