import { AnimationMixer, Box3, Color, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { ModelInstance } from '#client/assets/asset-manager';
import { findFigureMaterials } from '#client/assets/fallback/figure-material';
import { DEFAULT_MODEL_HEIGHT } from '#client/assets/model-sockets';
import { disposeObjectResources } from '#client/render/object-resources';
import { resolveClipAction, transitionToAction } from '#client/units/animation/clip-playback';
import { findHeldWeapon } from '#client/units/animation/held-weapon';
import {
  collectFootBones,
  measureFootGroundLiftY,
  rememberBonePoses,
} from '#client/units/animation/model-animation';
import { collectMaterialSnapshots } from '#client/units/models/material-looks';
import { attachMinionWeapons, dropMinionWeapons } from '#client/units/models/minion-weapons';
import { findStructureParts } from '#client/units/models/structure-life';
import { disposeOwnMaterials } from '#client/units/models/structure-ruins';
import { castsShadow } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { UnitKind } from '#core/model/basics';
import { MONSTER_TEMPLATE_VISUALS, SUMMON_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';

const LOD_SWAP_COOLDOWN_SEC = 2.5;

/** Where a clip goes on after its model was exchanged. */
interface ClipResumeState {
  clipName: string;
  time: number;
  timeScale: number;
}

/**
 * Brings the model that the record wants, and again as long as it wants another one than has come. A unit whose asset
 * has no file keeps its sculpted figure, and nobody asks for it again.
 */
export async function loadWantedModel(stage: UnitStage, record: UnitVisualRecord): Promise<void> {
  if (record.upgradingModel) return;
  record.upgradingModel = true;
  const { assets } = stage;
  try {
    await assets.loadManifest();
    while (isCurrent(stage, record) && record.installedAssetId !== record.assetId) {
      const { assetId } = record;
      record.installedAssetId = assetId;
      if (!assets.hasModelFile(assetId)) continue;
      const lod = record.currentLod === 'lod1' ? 'lod1' : assets.getPreferredHighLod();
      const instance = await assets.instantiateModel(assetId, record.fallbackSpec, lod);
      const isWanted = isCurrent(stage, record) && record.assetId === assetId;
      if (instance.isFallback || !isWanted) discard(instance);
      else installRealModelInstance(stage, record, instance, lod);
    }
  } catch (error) {
    console.warn(`[UnitVisualManager] No model for ${record.assetId}:`, error);
  } finally {
    record.upgradingModel = false;
  }
}

/** Exchanges a real model for another level of detail of itself. */
export async function swapRecordLod(
  stage: UnitStage,
  record: UnitVisualRecord,
  lod: ModelLod,
): Promise<void> {
  if (record.lodSwapPending || record.upgradingModel || record.isFallback || record.currentLod === lod)
    return;
  record.lodSwapPending = true;
  const { assetId } = record;
  try {
    const instance = await stage.assets.instantiateModel(assetId, record.fallbackSpec, lod);
    const isWanted = isCurrent(stage, record) && record.assetId === assetId;
    if (instance.isFallback || !isWanted) discard(instance);
    else installRealModelInstance(stage, record, instance, lod);
  } catch (error) {
    console.warn(`[UnitVisualManager] No ${lod} of ${assetId}:`, error);
  } finally {
    record.lodSwapPending = false;
    // A level that cannot be had is not asked for every frame.
    record.lodCooldownSec = LOD_SWAP_COOLDOWN_SEC;
  }
}

function installRealModelInstance(
  stage: UnitStage,
  record: UnitVisualRecord,
  instance: ModelInstance,
  lod: ModelLod,
): void {
  const resume = record.isFallback ? null : resumeStateOf(record);
  const { root: model, animations } = instance;
  releaseModel(record);
  dressModel(stage, record, model);
  model.visible = !record.sheepVisible && !record.turretRuinActive;
  record.modelRoot = model;
  record.isFallback = false;
  record.currentLod = instance.lod ?? lod;
  record.modelHeightM = heightOf(model);
  record.heightM = record.modelHeightM * record.baseScale;
  record.modelHolder.add(model);
  record.modelHolder.position.set(0, 0, 0);
  record.modelHolder.rotation.set(0, 0, 0);
  record.modelHolder.scale.setScalar(record.baseScale);
  record.figure = [];
  record.figureParts = [];
  record.weapon = null;
  record.dress =
    record.kind === 'hero' && record.heroId ? stage.dressHero(model, record.heroId, stage.envMap) : null;
  wearSkin(record);
  record.footBones = record.kind === 'hero' ? collectFootBones(model) : [];
  record.footGroundLiftY = 0;
  record.combatLiftY = 0;
  adoptParts(record, model);
  rememberBonePoses(model);
  if (animations.length > 0) startClips(record, instance, resume);
  else if (!record.isStructure) standOnGround(record);
  if (record.kind === 'minion') attachMinionWeapons(stage, record, lod);
}

/** Tints the model for a skin that has none of its own, and notes the looks that flashes return to. */
export function wearSkin(record: UnitVisualRecord): void {
  record.dress?.applySkinTint(record.usesDedicatedSkinAsset ? null : record.appliedSkinId);
  record.materials = collectMaterialSnapshots(record.modelRoot);
  record.lastMatSig = -1;
}

/** Takes the model off the record and frees what belongs to it alone. */
export function releaseModel(record: UnitVisualRecord): void {
  record.mixer?.stopAllAction();
  record.mixer = null;
  record.clips.clear();
  record.activeAction = null;
  record.activeClipName = '';
  record.dress?.dispose();
  record.dress = null;
  dropMinionWeapons(record);
  const { modelRoot } = record;
  modelRoot.removeFromParent();
  if (record.isFallback) disposeObjectResources(modelRoot);
  else disposeOwnMaterials(modelRoot);
}

/** Finds what moves by itself in a new model of a structure. */
function adoptParts(record: UnitVisualRecord, model: Object3D): void {
  record.structureParts = record.isStructure ? findStructureParts(model) : null;
}

/** A sculpted figure moves through its materials, and none of its parts by itself. */
export function adoptFigure(record: UnitVisualRecord): void {
  const { modelRoot } = record;
  record.figure = findFigureMaterials(modelRoot);
  record.materials = collectMaterialSnapshots(modelRoot);
  modelRoot.traverse((object) => {
    const mesh = object as Mesh;
    if (mesh.isMesh) record.figureParts.push({ mesh, near: mesh.geometry });
    object.updateMatrix();
    object.matrixAutoUpdate = object === modelRoot && record.isStructure;
  });
  adoptParts(record, modelRoot);
  // Gauntlets sit on the hand itself.
  record.weapon = record.attackStyle === 'fists' ? null : findHeldWeapon(modelRoot);
}

export function turnShadowsOff(model: Object3D): void {
  model.traverse((object) => {
    object.castShadow = false;
  });
}

const OVERHEAD_M = 0.35;

/** Height of a model as it was made. */
export function heightOf(model: Object3D): number {
  const socket = model.getObjectByName('socket_overhead');
  return socket ? socket.position.y - OVERHEAD_M : DEFAULT_MODEL_HEIGHT;
}

function isCurrent(stage: UnitStage, record: UnitVisualRecord): boolean {
  return stage.records.get(record.id) === record;
}

function discard({ root, isFallback }: ModelInstance): void {
  if (isFallback) disposeObjectResources(root);
  else disposeOwnMaterials(root);
}

function resumeStateOf({
  activeClipName,
  activeAction,
  wasAlive,
  victoryActive,
}: UnitVisualRecord): ClipResumeState {
  const clipName = activeClipName || (wasAlive ? (victoryActive ? 'victory' : 'idle') : 'death');
  return { clipName, time: activeAction?.time ?? 0, timeScale: activeAction?.timeScale ?? 1 };
}

function startClips(record: UnitVisualRecord, instance: ModelInstance, resume: ClipResumeState | null): void {
  const { root, animations } = instance;
  const mixer = new AnimationMixer(root);
  record.mixer = mixer;
  for (const clip of animations) record.clips.set(clip.name.toLowerCase(), mixer.clipAction(clip));
  const { clipName, time, timeScale } = resume ?? { ...resumeStateOf(record), time: 0, timeScale: 1 };
  const once = /^(death|arm|snap|taunt|attack|cast)/.test(clipName);
  const action = resolveClipAction(record, clipName);
  if (action) {
    transitionToAction(record, action, { clipName, once, rate: timeScale || 1, fadeSec: 0, force: true });
    const length = action.getClip().duration;
    if (resume && !once && length > 0.05) action.time = time % length;
  }
  mixer.update(0);
  record.footGroundLiftY = measureFootGroundLiftY(record);
  record.modelHolder.position.y = record.footGroundLiftY;
}

const BOUNDS = new Box3();

/** Models without clips may have their origin in the middle. */
function standOnGround(record: UnitVisualRecord): void {
  record.root.updateWorldMatrix(true, true);
  BOUNDS.setFromObject(record.modelRoot);
  const below = record.root.position.y - BOUNDS.min.y;
  if (below < 0.02 || below > 1.5) return;
  record.footGroundLiftY = below;
  record.modelHolder.position.y = below;
}

// ---------------------------------------------------------------- looks

interface SurfaceLimits {
  metalness: number;
  roughness: number;
  envIntensity: number;
}

const COMMON: SurfaceLimits = { metalness: 0.45, roughness: 0.34, envIntensity: 0.85 };
const STRUCTURE: SurfaceLimits = { metalness: 0.34, roughness: 0.38, envIntensity: 0.65 };
const SURFACES: Partial<Record<UnitKind, SurfaceLimits>> = {
  turret: STRUCTURE,
  inhibitor: STRUCTURE,
  nexus: STRUCTURE,
  minion: { metalness: 0.35, roughness: 0.48, envIntensity: 0.52 },
  hero: { metalness: 0.42, roughness: 0.34, envIntensity: 1.25 },
};

const TRAP_TEMPLATE = 8;
/** Summons that are no bodies of flesh, by template. */
const GHOSTS: ReadonlyMap<number, { color: number; emissive: number; intensity: number; opacity: number }> =
  new Map([
    [6, { color: 0x180a16, emissive: 0xdc2626, intensity: 0.72, opacity: 0.76 }],
    [7, { color: 0x164e63, emissive: 0x7dd3fc, intensity: 0.62, opacity: 0.62 }],
  ]);

function dressModel(stage: UnitStage, record: UnitVisualRecord, model: Object3D): void {
  const { kind, lastState } = record;
  if (!castsShadow(record.lastState)) turnShadowsOff(model);
  const limits = SURFACES[kind] ?? COMMON;
  const summonTemplate = kind === 'summon' ? lastState.templateIdx : 0;
  const ghost = GHOSTS.get(summonTemplate);
  model.traverse((object) => {
    for (const material of [(object as Partial<Mesh>).material ?? []].flat()) {
      if (!(material instanceof MeshStandardMaterial)) continue;
      if (stage.envMap) material.envMap = stage.envMap;
      material.metalness = Math.min(limits.metalness, material.metalness);
      if (kind !== 'minion' || !material.roughnessMap) {
        material.roughness = Math.max(limits.roughness, material.roughness);
      }
      material.envMapIntensity = limits.envIntensity;
      if (summonTemplate === TRAP_TEMPLATE) makeRustyTrap(material);
      if (!ghost) continue;
      material.color.set(ghost.color);
      material.emissive.set(ghost.emissive);
      material.emissiveIntensity = ghost.intensity;
      material.opacity = ghost.opacity;
      material.transparent = true;
      material.depthWrite = false;
    }
  });
  const visuals = kind === 'monster' ? MONSTER_TEMPLATE_VISUALS : SUMMON_TEMPLATE_VISUALS;
  const scale = kind === 'monster' || kind === 'summon' ? (visuals[lastState.templateIdx]?.scale ?? 1) : 1;
  if (Math.abs(scale - 1) > 0.01) model.scale.multiplyScalar(scale);
}

const TRAP_COLOR = new Color().setRGB(0.64, 0.58, 0.52);

function makeRustyTrap(material: MeshStandardMaterial): void {
  material.metalness = 0.88;
  material.roughness = 0.92;
  material.envMapIntensity = 0.2;
  material.color.copy(TRAP_COLOR);
}
