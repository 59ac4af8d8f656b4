import type { Mesh, Object3D } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { ModelInstance } from '#client/assets/asset-manager';
import { DEFAULT_MODEL_HEIGHT } from '#client/assets/model-sockets';
import { findFigureMaterials } from '#client/render/figure-material';
import { dropClips, resumeStateOf, startClips } from '#client/units/animation/clip-playback';
import { collectFootBones, standOnLowestPoint } from '#client/units/animation/foot-grounding';
import { findHeldWeapon } from '#client/units/animation/held-weapon';
import { castCoarseShadow } from '#client/units/models/coarse-shape';
import { restoreMaterials, takeMaterialSnapshots } from '#client/units/models/material-looks';
import { attachMinionWeaponsAsync, dropMinionWeapons } from '#client/units/models/minion-weapons';
import { disposeModel, loadRealModel } from '#client/units/models/model-copies';
import { finishUnitSurfaces, prepareSkinnedMeshes } from '#client/units/models/model-surfaces';
import { findStructureParts } from '#client/units/models/structure-life';
import { applyHeroMaterialLift, applySideColor, applySkinTint } from '#client/units/skins/hero-skin-material';
import { castsShadow, unitScale } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { attachHeroWeapons } from '#client/units/weapons/weapon-attachment';
import { getHeroDefinitionFromData } from '#core/heroes/hero-registry';

export const LOD_SWAP_COOLDOWN_SEC = 2.5;
const BATTLE_LIFT = { darkLift: 0.85, ambientLift: 0.13, envMapIntensity: 1.25 };
/** Distance from the top of a model to its overhead socket. */
const OVERHEAD_M = 0.35;

/** Replaces a sculpted figure with its model file, if the asset has one. Never rejects. */
export function upgradeRecordToRealGlb(stage: UnitStage, record: UnitVisualRecord): Promise<void> {
  return loadWantedModel(stage, record, 'upgradeRecordToRealGlb');
}

/** Loads the model of another asset and continues the running clip. Never rejects. */
function hotSwapRecordAsset(stage: UnitStage, record: UnitVisualRecord): Promise<void> {
  return loadWantedModel(stage, record, 'hotSwapRecordAsset');
}

/** Replaces a model with another level of detail and continues the running clip. Never rejects. */
export async function swapRecordLod(
  stage: UnitStage,
  record: UnitVisualRecord,
  lod: ModelLod,
): Promise<void> {
  if (record.lodSwapPending || record.upgradingModel || record.currentLod === lod) return;
  record.lodSwapPending = true;
  const { assetId } = record;
  try {
    await loadAndInstall(stage, record, lod);
  } catch (error) {
    console.warn(`[UnitVisualManager] swapRecordLod(${lod}) failed for ${assetId}:`, error);
  } finally {
    record.lodSwapPending = false;
    // Prevents a new attempt in every frame if the level of detail cannot be loaded.
    record.lodCooldownSec = LOD_SWAP_COOLDOWN_SEC;
  }
}

/** The skin of a hero or minion may change at any time. This updates the tint or the model. */
export function refreshSkin(stage: UnitStage, record: UnitVisualRecord): void {
  const { assetId } = record;
  record.wear(stage.skins.assetOf(record.lastState));
  if (record.assetId !== assetId) void hotSwapRecordAsset(stage, record);
  else if (record.kind === 'hero' && !record.isFallback) {
    restoreMaterials(record);
    applySkinTint(record.modelRoot, tintOf(record));
    takeMaterialSnapshots(record);
  }
}

/**
 * The shader animates a sculpted figure. Only its weapon and a structure's crystal are objects that move by
 * themselves.
 */
export function installFigure(record: UnitVisualRecord): void {
  const { modelRoot } = record;
  adoptModel(record);
  modelRoot.traverse((object) => {
    const mesh = object as Mesh;
    if (mesh.isMesh) record.figureParts.push({ mesh, near: mesh.geometry, castsShadow: mesh.castShadow });
    object.updateMatrix();
    object.matrixAutoUpdate = object === modelRoot && record.isStructure;
  });
  record.figure = findFigureMaterials(modelRoot);
  // Gauntlets are part of the hand and need no rotation of their own.
  record.weapon = record.attackStyle === 'fists' ? null : findHeldWeapon(modelRoot);
  cacheModelRefs(record);
}

/** Removes the model from the record and releases what only it uses. */
export function releaseModel(record: UnitVisualRecord): void {
  dropClips(record);
  dropMinionWeapons(record);
  record.weaponAttachment?.dispose();
  record.weaponAttachment = null;
  record.figure = [];
  record.figureParts = [];
  record.weapon = null;
  disposeModel(record.modelRoot, record.isFallback ? 'built' : 'copied');
}

export function applyRecordBaseScale(stage: UnitStage, record: UnitVisualRecord): void {
  record.baseScale = unitScale(record.lastState, stage.isMobileReadable);
  record.heightM = record.modelHeightM * record.baseScale;
  record.modelHolder.scale.setScalar(record.baseScale);
}

/** Shows the weapons that belong to the hero's current form. */
export function syncWeaponVisibility(record: UnitVisualRecord): void {
  const { heroId = '', formId = '' } = record.lastState;
  const isRanged = getHeroDefinitionFromData(heroId)?.forms?.[formId]?.rangeType === 'ranged';
  if (isRanged === record.isRangedWeaponForm) return;
  record.isRangedWeaponForm = isRanged;
  record.weaponAttachment?.setRangedForm?.(isRanged);
}

/** Loads one model at a time, and repeats if the record needs a different one when it has loaded. */
async function loadWantedModel(stage: UnitStage, record: UnitVisualRecord, purpose: string): Promise<void> {
  if (record.upgradingModel) return;
  record.upgradingModel = true;
  const { assets, skins } = stage;
  try {
    await assets.loadManifest();
    // The catalog, which may load later, knows which skins have their own model.
    record.wear(skins.assetOf(record.lastState));
    let askedFor = '';
    while (stage.holds(record) && record.assetId !== askedFor) {
      askedFor = record.assetId;
      await loadAndInstall(
        stage,
        record,
        record.currentLod === 'lod1' ? 'lod1' : assets.getPreferredHighLod(),
      );
    }
  } catch (error) {
    console.warn(`[UnitVisualManager] ${purpose} failed for ${record.assetId}:`, error);
  } finally {
    record.upgradingModel = false;
  }
}

async function loadAndInstall(stage: UnitStage, record: UnitVisualRecord, lod: ModelLod): Promise<void> {
  const { assetId, fallbackSpec: spec } = record;
  const isWanted = () => stage.holds(record) && record.assetId === assetId;
  const instance = await loadRealModel(stage.assets, { assetId, spec, lod, isWanted });
  if (instance) installRealModelInstance(stage, record, { ...instance, lod: instance.lod ?? lod });
}

function installRealModelInstance(
  stage: UnitStage,
  record: UnitVisualRecord,
  { root: model, animations, lod }: Required<ModelInstance>,
): void {
  const resume = resumeStateOf(record);
  releaseModel(record);
  record.modelRoot = model;
  record.isFallback = false;
  record.currentLod = lod;
  model.visible = !record.turretRuinActive;
  record.footGroundLiftY = 0;
  record.straighten();
  finishUnitSurfaces(model, record.lastState, stage.envMap);
  // Weapons are added before the model is scaled, so that they are scaled with the hero.
  if (record.kind === 'hero') dressHero(stage, record);
  record.modelHolder.add(model);
  adoptModel(record);
  cacheModelRefs(record);
  applyRecordBaseScale(stage, record);
  if (animations.length > 0) startClips(record, animations, resume);
  else if (!record.isStructure) standOnLowestPoint(record);
  void attachMinionWeaponsAsync(stage, record);
}

function dressHero({ envMap }: UnitStage, record: UnitVisualRecord): void {
  const { modelRoot, heroId, assetId, currentLod, isRangedWeaponForm } = record;
  record.footBones = collectFootBones(modelRoot);
  prepareSkinnedMeshes(modelRoot);
  // The light model has few triangles anyway.
  if (currentLod === 'lod0') castCoarseShadow(modelRoot);
  applySideColor(modelRoot, record.lastState.team);
  // A training dummy has a hero's body but is not listed as a hero.
  if (heroId) record.weaponAttachment = attachHeroWeapons(modelRoot, heroId, envMap);
  record.weaponAttachment?.setRangedForm?.(isRangedWeaponForm);
  const tint = tintOf(record);
  if (tint) applySkinTint(modelRoot, tint);
  applyHeroMaterialLift(modelRoot, { ...BATTLE_LIFT, heroId: heroId || assetId });
}

/** A skin with its own model needs no tint. */
function tintOf({ usesDedicatedSkinAsset, appliedSkinId }: UnitVisualRecord): string | null {
  return usesDedicatedSkinAsset ? null : appliedSkinId;
}

/**
 * Common setup of sculpted figures and loaded models: shadows, height, and the original values of materials.
 */
function adoptModel(record: UnitVisualRecord): void {
  const { modelRoot } = record;
  if (!castsShadow(record.lastState)) {
    modelRoot.traverse((object) => {
      object.castShadow = false;
    });
  }
  record.modelHeightM = heightOf(modelRoot);
  takeMaterialSnapshots(record);
}

function cacheModelRefs(record: UnitVisualRecord): void {
  record.structureParts = record.isStructure ? findStructureParts(record.modelRoot) : null;
}

function heightOf(model: Object3D): number {
  const socket = model.getObjectByName('socket_overhead');
  return socket ? socket.position.y - OVERHEAD_M : DEFAULT_MODEL_HEIGHT;
}
