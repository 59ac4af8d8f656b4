import { type Camera, Group, type Object3D, type Scene, type Texture, type Vector3 } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import {
  type FigureMaterial,
  findFigureMaterials,
  poseFigure,
} from '#client/assets/fallback/figure-material';
import { coreFacingToSceneYaw, type ScenePoint, wrapAngleDelta } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import type { QualityName } from '#client/render/quality-presets';
import * as assetIds from '#client/units/unit-asset-ids';
import type { PlayTeam, Team } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

interface UnitVisualRecord {
  root: Group;
  figure: FigureMaterial[];
  lastState: InterpolatedUnit;
  lastAnimState: number;
  phase: number;
  stride: number;
  yaw: number;
  heldYaw: number;
  heldSec: number;
  unseenSec: number;
  marker: { x: number; y: number; z: number; vx: number; vz: number; radius: number };
}

/** Turns the units of each frame into figures on the map. */
export class UnitVisualManager {
  readonly records = new Map<number, UnitVisualRecord>();
  readonly root = new Group();
  private readonly skins = new Map<number, string>();
  private localHeroId = 0;
  private localHeroSkinId: string | null = null;
  private localMinionSkinId = 'default';
  private selectedUnitId: number | null = null;
  private readonly stirring: UnitVisualRecord['marker'][] = [];
  private readonly scene: Scene;
  private readonly assets: AssetManager;

  constructor(
    scene: Scene,
    assets: AssetManager,
    _envMap: Texture | null = null,
    _quality: QualityName = 'high',
  ) {
    this.scene = scene;
    this.assets = assets;
    this.root.name = 'UnitVisualRoot';
    scene.add(this.root);
  }

  syncUnits(
    units: readonly InterpolatedUnit[],
    dtSec: number,
    _listener?: ScenePoint,
    _camera?: Camera,
  ): void {
    for (const record of this.records.values()) record.unseenSec += dtSec || 0.001;
    for (const unit of units) {
      const record = this.records.get(unit.id) ?? this.createRecord(unit);
      record.unseenSec = 0;
      this.place(record, unit, dtSec);
    }
    for (const [id, { root, unseenSec }] of this.records) {
      if (unseenSec === 0) continue;
      this.scene.remove(root);
      disposeObjectResources(root);
      root.removeFromParent();
      this.records.delete(id);
    }
  }

  triggerAttackAnimation(_unitId: number, _rate = 1, _clipHint?: string, _isCrit = false): void {}

  triggerCastAnimation(_unitId: number, _isUltimate = false, _slot?: number): void {}

  triggerEmoteAnimation(unitId: number, _emoteId = 1): boolean {
    return this.records.has(unitId);
  }

  triggerVictoryAnimation(_team: PlayTeam): void {}

  markUnitDead(unitId: number): void {
    const record = this.records.get(unitId);
    if (record) record.root.visible = false;
  }

  triggerLocalFacingOverride(unitId: number, facing: number, holdSec: number, _force = false): void {
    const record = this.records.get(unitId);
    if (!record) return;
    record.heldYaw = coreFacingToSceneYaw(facing);
    record.heldSec = holdSec;
  }

  clearLocalFacingOverride(unitId: number): void {
    const record = this.records.get(unitId);
    if (record) record.heldSec = 0;
  }

  setViewerContext(_team: PlayTeam, localHeroId: number): void {
    this.localHeroId = localHeroId;
  }

  setSelectedUnitId(id: number | null): void {
    this.selectedUnitId = id;
  }

  getSelectedUnitId(): number | null {
    return this.selectedUnitId;
  }

  setHoveredUnitId(_id: number | null): void {}

  setMatchHeroSkins(skins: ReadonlyMap<number, string>): void {
    for (const [id, skinId] of skins) this.skins.set(id, skinId);
  }

  setLocalHeroSkinId(skinId: string | null): void {
    this.localHeroSkinId = skinId;
  }

  setLocalMinionSkinId(skinId: string): void {
    this.localMinionSkinId = skinId;
  }

  setMobileReadability(_on: boolean): void {}

  getResolvedHeroSkinId(unitId: number, reported: string | undefined): string | null {
    const own = unitId === this.localHeroId ? this.localHeroSkinId : null;
    return own ?? this.skins.get(unitId) ?? reported ?? null;
  }

  resolveHeroAssetSpec(heroId: string | undefined, skinId: string | null): assetIds.UnitAssetSpec {
    return assetIds.resolveHeroAssetSpec(this.assets, heroId, skinId);
  }

  resolveMinionAssetSpec(unit: { subType: number; team: Team }, skinId?: string): assetIds.UnitAssetSpec {
    return assetIds.resolveMinionAssetSpec(this.assets, unit, skinId ?? this.localMinionSkinId);
  }

  resolveAssetId(unit: InterpolatedUnit): string {
    const { kind, id, heroId, skinId } = unit;
    if (kind === 'minion') return this.resolveMinionAssetSpec(unit).assetId;
    if (kind !== 'hero') return assetIds.resolvePlainAssetId(unit);
    return this.resolveHeroAssetSpec(heroId, this.getResolvedHeroSkinId(id, skinId)).assetId;
  }

  getUnitMuzzleWorldPosition(_unitId: number): Vector3 | null {
    return null;
  }

  getAttackReleaseDelay(_unitId: number): number {
    return 0.2;
  }

  async waitForPendingVisuals(_timeoutMs: number): Promise<void> {}

  getInteractiveBushUnits(): readonly UnitVisualRecord['marker'][] {
    this.stirring.length = 0;
    for (const { lastState, marker } of this.records.values()) {
      if (lastState.kind === 'hero' && lastState.alive && this.stirring.length < 16)
        this.stirring.push(marker);
    }
    return this.stirring;
  }

  dispose(): void {
    disposeObjectResources(this.root);
    this.records.clear();
    this.scene.remove(this.root);
  }

  private createRecord(unit: InterpolatedUnit): UnitVisualRecord {
    const { kind, team, heroId } = unit;
    const subType =
      kind === 'minion' ? assetIds.minionSubtypeName(unit.subType) : (unit.wardKind ?? unit.name);
    const model = this.assets.createSyncFallbackInstance(this.resolveAssetId(unit), {
      kind,
      team,
      heroId,
      subType,
    });
    const root = new Group();
    root.name = `unit_${unit.id}_${kind}`;
    root.add(model.root as Object3D);
    this.root.add(root);
    const record: UnitVisualRecord = {
      root,
      figure: findFigureMaterials(root),
      lastState: unit,
      lastAnimState: unit.animState,
      phase: unit.id,
      stride: 0,
      yaw: coreFacingToSceneYaw(unit.facing),
      heldYaw: 0,
      heldSec: 0,
      unseenSec: 0,
      marker: { x: 0, y: 0, z: 0, vx: 0, vz: 0, radius: 0.65 },
    };
    this.records.set(unit.id, record);
    return record;
  }

  private place(record: UnitVisualRecord, unit: InterpolatedUnit, dtSec: number): void {
    const { root, marker } = record;
    record.lastState = unit;
    record.lastAnimState = unit.animState;
    const speed = Math.hypot(unit.vx, unit.vy);
    record.stride += (Math.min(1, speed / 300) - record.stride) * Math.min(1, 10 * dtSec);
    record.phase += dtSec * (2 + speed / 32);
    record.heldSec = Math.max(0, record.heldSec - dtSec);
    const wanted = record.heldSec > 0 ? record.heldYaw : coreFacingToSceneYaw(unit.facing);
    record.yaw += wrapAngleDelta(record.yaw, wanted) * Math.min(1, 14 * dtSec);
    const isStructure = unit.kind === 'turret' || unit.kind === 'inhibitor' || unit.kind === 'nexus';
    root.rotation.y = isStructure ? 0 : record.yaw;
    root.position.set(unit.x / 100, terrainElevationAtCore(unit.x, unit.y) + unit.z / 100, -unit.y / 100);
    root.visible = unit.visible && unit.alive;
    poseFigure(record.figure, { phase: record.phase, stride: record.stride });
    marker.x = root.position.x;
    marker.y = root.position.y;
    marker.z = root.position.z;
    marker.vx = unit.vx / 100;
    marker.vz = -unit.vy / 100;
  }
}
