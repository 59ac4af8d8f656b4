import type { Camera, Intersection, Mesh, Raycaster, Scene, Texture, Vector3 } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { findWeaponTipWorldPosition } from '#client/effects/status/weapon-tip';
import type { Cover } from '#client/map/cover';
import { SCENE_MAP_EXTENT_M, type ScenePoint } from '#client/platform/scene-coordinates';
import { disposeObjectResources } from '#client/render/object-resources';
import type { QualityName } from '#client/render/quality-presets';
import {
  cancelAction,
  triggerAttack,
  triggerCast,
  triggerEmote,
  turnCritical,
  windupSecOf,
} from '#client/units/animation/action-triggers';
import { type BushInteractionUnit, BushInteractionUnits } from '#client/units/bush-interaction-units';
import { takeReports, updateRecords } from '#client/units/frame-sync';
import { createFigureKeeper } from '#client/units/models/figure-keeper';
import { applyRecordBaseScale } from '#client/units/models/model-installer';
import {
  resolveHeroAssetSpec,
  resolveMinionAssetSpec,
  type UnitAssetSpec,
} from '#client/units/models/unit-asset-ids';
import { disposeUnitRecord, markDead } from '#client/units/record-life';
import { type RingWall, RingWalls } from '#client/units/ring-walls/ring-walls';
import { type HeroArrivals, UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { normalizeMinionSkinId } from '#core/catalogs/minion-skins';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * Shows the units of the match as animated figures on the map. Each battle view has one, and calls
 * `syncUnits` once per display frame.
 */
export class UnitVisualManager {
  readonly stage: UnitStage;
  private readonly ringWalls: RingWalls;
  private readonly figureKeeper: Mesh;
  private readonly stirring = new BushInteractionUnits();

  constructor(
    scene: Scene,
    assets: AssetManager,
    envMap: Texture | null = null,
    quality: QualityName = 'high',
  ) {
    this.stage = new UnitStage(scene, { assets, envMap, quality });
    this.ringWalls = new RingWalls(this.stage);
    this.figureKeeper = createFigureKeeper(envMap);
    scene.add(this.figureKeeper);
  }

  /** Also used by the battle's other effects. */
  get buffParticles(): BuffParticleSystem {
    return this.stage.buffParticles;
  }

  /**
   * By unit id. Code that shows an action before the match confirms it must write the `AnimState` into
   * `lastAnimState`.
   */
  get records(): ReadonlyMap<number, UnitVisualRecord> {
    return this.stage.records;
  }

  /** `listener` is the viewer's position in the scene; `camera` decides which units are visible. */
  syncUnits(units: readonly InterpolatedUnit[], dtSec: number, listener?: ScenePoint, camera?: Camera): void {
    const { stage } = this;
    const { buffParticles, marks } = stage;
    stage.elapsedSec += dtSec;
    stage.frameCounter += 1;
    buffParticles.beginFrame();
    this.ringWalls.update(dtSec);
    takeReports(stage, units, dtSec);
    stage.sight.beginFrame(listener ?? stage.records.get(stage.localHeroId)?.root.position ?? null, camera);
    marks.beginFrame();
    updateRecords(stage, dtSec);
    marks.endFrame();
    buffParticles.update(dtSec * stage.pace);
  }

  /**
   * Called with true before a frame is drawn, and with false after it. In between, units that are not in the
   * picture are hidden, so that drawing doesn't have to visit them. Allocates nothing.
   */
  leaveOutUnseen(isDrawing: boolean): void {
    const { records, sight } = this.stage;
    for (const record of records.values()) {
      const { root } = record;
      if (isDrawing) record.isLeftOut = root.visible && sight.misses(root.position);
      if (record.isLeftOut) root.visible = !isDrawing;
    }
  }

  /** Match seconds per second of real time. Figures still move at a natural speed in fast replays. */
  setPace(pace: number): void {
    this.stage.pace = Math.min(1, pace);
  }

  /** Shows arriving heroes as far as they have risen. Pass null when the match has begun. */
  setHeroArrivals(arrivals: HeroArrivals | null): void {
    this.stage.arrivals = arrivals;
  }

  upsertDynamicRingWall(wall: RingWall): void {
    this.ringWalls.upsert(wall);
  }

  /** Resolves when heroes and structures have loaded their models, or when the time is over. */
  async waitForPendingVisuals(timeoutMs: number): Promise<void> {
    const { assets, pendingVisualUpgrades } = this.stage;
    if (pendingVisualUpgrades.size === 0) return;
    const timeout = new Promise<void>((resolve) => assets.platform.setTimeout(resolve, timeoutMs));
    await Promise.race([Promise.allSettled(pendingVisualUpgrades), timeout]);
  }

  /** Whether the ray meets the unit's sculpted figure, as it was last drawn. */
  isFigureHit(unitId: number, ray: Raycaster): boolean {
    const record = this.stage.records.get(unitId);
    const hits: Intersection[] = [];
    if (record?.root.visible && !record.isLeftOut)
      for (const { mesh } of record.figureParts) mesh.raycast(ray, hits);
    return hits.length > 0;
  }

  /** The units that bend grass and stir water. The next call reuses the list. */
  getInteractiveBushUnits(mapExtentM = SCENE_MAP_EXTENT_M): readonly BushInteractionUnit[] {
    return this.stirring.collect(this.stage.records, mapExtentM);
  }

  dispose(): void {
    const { stage } = this;
    for (const record of stage.records.values()) disposeUnitRecord(record);
    stage.records.clear();
    stage.minionPool.drain(disposeUnitRecord);
    this.ringWalls.dispose();
    stage.dispose();
    disposeObjectResources(this.figureKeeper);
    this.figureKeeper.removeFromParent();
  }

  // ---------------------------------------------------------------- movements

  /** `rate` is the attack speed relative to 0.65 attacks per second. */
  triggerAttackAnimation(unitId: number, rate = 1, clipHint?: string, isCrit = false): void {
    triggerAttack(this.stage, unitId, { rate, clipHint, isCrit });
  }

  turnAttackCritical(unitId: number): void {
    turnCritical(this.stage, unitId);
  }

  triggerCastAnimation(unitId: number, isUltimate = false, slot?: number): void {
    triggerCast(this.stage, unitId, isUltimate, slot);
  }

  /** Returns whether the hero performs the emote. */
  triggerEmoteAnimation(unitId: number, emoteId = 1): boolean {
    return triggerEmote(this.stage, unitId, emoteId);
  }

  /** Ends an animation that was predicted but refused by the match. */
  cancelActionVisual(unitId: number, kind: 'attack' | 'cast'): void {
    cancelAction(this.stage, unitId, kind);
  }

  /** Null ends the celebration. */
  triggerVictoryAnimation(winner: PlayTeam | null): void {
    for (const record of this.stage.records.values()) {
      const { team, isStructure, lastState } = record;
      record.victoryActive = team === winner && !isStructure && lastState.alive;
    }
  }

  /** Shows a unit as dead that the frames still report alive, or have dropped. */
  markUnitDead(unitId: number): void {
    const record = this.stage.records.get(unitId);
    if (record) markDead(this.stage, record);
  }

  /** Called when the match continues from another time, at which the fallen may still live. */
  forgetDeaths(): void {
    for (const record of this.stage.records.values()) record.deadLatchTimer = 0;
  }

  /**
   * Turns the model before the match confirms it. While such a turn is held, only a forced one replaces it.
   */
  triggerLocalFacingOverride(unitId: number, facing: number, holdSec: number, force = false): void {
    const record = this.stage.records.get(unitId);
    if (!record || (record.localFacingOverrideTimer > 0 && !force)) return;
    record.localFacingOverrideAngle = facing;
    record.localFacingOverrideTimer = holdSec;
  }

  clearLocalFacingOverride(unitId: number): void {
    const record = this.stage.records.get(unitId);
    if (record) record.localFacingOverrideTimer = 0;
  }

  getUnitMuzzleWorldPosition(unitId: number): Vector3 | null {
    return findWeaponTipWorldPosition(this.stage.records.get(unitId)?.modelRoot);
  }

  /** Seconds from the start of the attack animation until the shot. */
  getAttackReleaseDelay(unitId: number): number {
    const record = this.stage.records.get(unitId);
    return record ? windupSecOf(record, record.lastState.animRate || 1) : 0;
  }

  // ---------------------------------------------------------------- viewer and looks

  setViewerContext(team: PlayTeam, localHeroId: number): void {
    this.stage.viewerTeam = team;
    this.stage.localHeroId = localHeroId;
  }

  setSelectedUnitId(id: number | null): void {
    this.stage.selectedUnitId = id;
  }

  getSelectedUnitId(): number | null {
    return this.stage.selectedUnitId;
  }

  setHoveredUnitId(id: number | null): void {
    this.stage.hoveredUnitId = id;
  }

  /** Draws rings in colours that colour-blind players can distinguish. */
  setColorblindMode(isOn: boolean): void {
    this.stage.isColorblind = isOn;
  }

  /** Heroes whom it hides shine through it. */
  setCover(cover: Cover): void {
    this.stage.sight.cover = cover;
  }

  /** Limits the number of particles. Without shadows from the sun, every unit gets a soft one of its own. */
  setQuality(quality: QualityName): void {
    this.stage.setQuality(quality);
  }

  /** Draws figures somewhat larger, for small screens. */
  setMobileReadability(isOn: boolean): void {
    this.stage.isMobileReadable = isOn;
    for (const record of this.stage.records.values()) applyRecordBaseScale(this.stage, record);
  }

  setMatchHeroSkins(skins: ReadonlyMap<number, string>): void {
    this.stage.skins.matchHeroSkins = skins;
  }

  setLocalHeroSkinId(skinId: string | null): void {
    this.stage.skins.localHeroSkinId = skinId;
  }

  setLocalMinionSkinId(skinId: string): void {
    const { skins, assets } = this.stage;
    skins.localMinionSkinId = normalizeMinionSkinId(skinId);
    assets.setMinionSkinId(skins.localMinionSkinId);
  }

  getResolvedHeroSkinId(unitId: number, reported: string | undefined): string | null {
    return this.stage.skins.ofHero(unitId, reported);
  }

  resolveHeroAssetSpec(heroId: string | undefined, skinId: string | null): UnitAssetSpec {
    return resolveHeroAssetSpec(this.stage.assets, heroId, skinId);
  }

  resolveMinionAssetSpec(minion: Pick<InterpolatedUnit, 'subType' | 'team'>, skinId?: string): UnitAssetSpec {
    return resolveMinionAssetSpec(this.stage.assets, minion, skinId ?? this.stage.skins.localMinionSkinId);
  }

  resolveAssetId(unit: InterpolatedUnit): string {
    return this.stage.skins.assetOf(unit).assetId;
  }
}
