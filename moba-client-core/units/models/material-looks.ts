import { Color, type Mesh, MeshStandardMaterial, type Object3D, type Texture } from 'three';
import { FigureMaterial } from '#client/assets/fallback/figure-material';
import { castsShadow } from '#client/units/unit-scale';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** A material of a unit's model, and its values as they were when the model came. */
export interface MaterialSnapshot {
  material: MeshStandardMaterial;
  origColor: Color;
  origMap: Texture | null;
  origEmissive: Color;
  origEmissiveIntensity: number;
  origMetalness: number;
  origRoughness: number;
  origTransparent: boolean;
  origOpacity: number;
}

export function collectMaterialSnapshots(model: Object3D): MaterialSnapshot[] {
  const snapshots: MaterialSnapshot[] = [];
  model.traverse((object) => {
    for (const material of [(object as Partial<Mesh>).material ?? []].flat()) {
      if (!(material instanceof MeshStandardMaterial)) continue;
      snapshots.push({
        material,
        origColor: material.color.clone(),
        origMap: material.map,
        origEmissive: material.emissive.clone(),
        origEmissiveIntensity: material.emissiveIntensity,
        origMetalness: material.metalness,
        origRoughness: material.roughness,
        origTransparent: material.transparent,
        origOpacity: material.opacity,
      });
    }
  });
  return snapshots;
}

/** Everything as the model's maker left it. */
export function restoreMaterials(record: UnitVisualRecord): void {
  for (const snapshot of record.materials) {
    const { material, origMap } = snapshot;
    material.color.copy(snapshot.origColor);
    if (material.map !== origMap) {
      material.map = origMap;
      material.needsUpdate = true;
    }
    material.emissive.copy(snapshot.origEmissive);
    material.emissiveIntensity = snapshot.origEmissiveIntensity;
    material.metalness = snapshot.origMetalness;
    material.roughness = snapshot.origRoughness;
    setSeeThrough(material, snapshot.origTransparent);
    material.opacity = snapshot.origOpacity;
  }
  record.lastMatSig = -1;
}

interface BodyLook {
  tint: Color;
  /** Added light. */
  glow: Color;
}

const PLAIN: BodyLook = { tint: new Color(0xffffff), glow: new Color(0x000000) };
const LOOKS: readonly BodyLook[] = [
  PLAIN,
  { tint: new Color(0xe8c24a), glow: new Color(0x5c4208) },
  { tint: new Color(0x86cdf2), glow: new Color(0x123a52) },
  { tint: new Color(0xa9c4e8), glow: new Color(0x0c1c30) },
];
const STASIS = 1;
const FROZEN = 2;
const HIDDEN = 3;

const HIT_GLOW = new Color(0xff6a52);
const SHIELD_GLOW = new Color(0xd8ecff);
const RETURN_GLOW = new Color(0xffe2a0);
const HOVER_GLOW = new Color(0xffffff);
/** How much of a hidden ally its own side still sees. */
const STEALTH_ALPHA = 0.42;
/** What is fainter throws no shadow. */
const SHADOW_ALPHA = 0.35;

/**
 * Tints, lights and fades a model as its unit's state asks. Most units look as they did a frame ago: a signature of
 * the look tells, and nothing is written.
 */
export function applyBodyLook(record: UnitVisualRecord, isHovered: boolean): void {
  const { ccFlags, alive } = record.lastState;
  const isHidden = (ccFlags & WireCcFlags.STEALTH) !== 0 && alive;
  let lookIndex = 0;
  if (alive && ccFlags & WireCcFlags.STASIS) lookIndex = STASIS;
  else if (alive && ccFlags & WireCcFlags.FREEZE) lookIndex = FROZEN;
  else if (isHidden) lookIndex = HIDDEN;
  const alpha = Math.round(record.visionAlpha * (isHidden ? STEALTH_ALPHA : 1) * 40);
  const hit = Math.round(Math.min(1, record.hitFlashTimer / 0.14) * 7);
  const shield = Math.round(Math.min(1, record.shieldHitFlashTimer / 0.14) * 7);
  const back = Math.round(Math.min(1, record.spawnGlowSec) * 15);
  const signature =
    alpha + 64 * (hit + 8 * (shield + 8 * (back + 16 * (lookIndex + 4 * (isHovered ? 1 : 0)))));
  if (signature === record.lastMatSig) return;
  record.lastMatSig = signature;

  const { tint, glow } = LOOKS[lookIndex]!;
  const opacity = alpha / 40;
  if (record.castsShadow !== opacity > SHADOW_ALPHA) {
    record.castsShadow = opacity > SHADOW_ALPHA;
    for (const { mesh } of record.figureParts)
      mesh.castShadow = record.castsShadow && castsShadow(record.lastState);
  }
  for (const snapshot of record.materials) {
    const { material } = snapshot;
    material.color.copy(snapshot.origColor).multiply(tint);
    const { emissive } = material;
    emissive.copy(snapshot.origEmissive).multiplyScalar(snapshot.origEmissiveIntensity).add(glow);
    material.emissiveIntensity = 1;
    addLight(emissive, HIT_GLOW, hit / 34);
    addLight(emissive, SHIELD_GLOW, shield / 45);
    addLight(emissive, RETURN_GLOW, back / 18);
    if (isHovered) addLight(emissive, HOVER_GLOW, 0.018);
    setSeeThrough(material, snapshot.origTransparent || opacity < 1);
    material.opacity = snapshot.origOpacity * opacity;
  }
}

function addLight(into: Color, light: Color, share: number): void {
  into.r += light.r * share;
  into.g += light.g * share;
  into.b += light.b * share;
}

/** Sculpted figures are drawn by another program while they fade, which is always at hand. */
function setSeeThrough(material: MeshStandardMaterial, isTransparent: boolean): void {
  if (material.transparent === isTransparent) return;
  material.transparent = isTransparent;
  if (!(material instanceof FigureMaterial)) material.needsUpdate = true;
}
