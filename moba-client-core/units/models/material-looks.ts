import { Color, type MeshStandardMaterial, NoBlending, NormalBlending, type Texture } from 'three';
import { shareFadingProgram } from '#client/render/figure-material';
import { litMaterialsOf } from '#client/units/models/model-copies';
import { opacityOf } from '#client/units/models/see-through';
import { HIT_FLASH_SEC, type UnitVisualRecord } from '#client/units/unit-visual-record';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** A material of a unit's model, with the original values of everything that effects change. */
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

/**
 * Stores the values to which flashes and fades return. No such effect may be active on the model at that
 * moment.
 */
export function takeMaterialSnapshots(record: UnitVisualRecord): void {
  const materials = litMaterialsOf(record.modelRoot);
  materials.forEach(shareFadingProgram);
  record.materials = materials.map((material) => ({
    material,
    origColor: material.color.clone(),
    origMap: material.map,
    origEmissive: material.emissive.clone(),
    origEmissiveIntensity: material.emissiveIntensity,
    origMetalness: material.metalness,
    origRoughness: material.roughness,
    origTransparent: material.transparent,
    origOpacity: material.opacity,
  }));
  record.lastMatSig = -1;
}

/** Restores the original values. */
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
  /** The look applies if the unit has any of these `WireCcFlags`. */
  flags: number;
  tint: Color;
  /** Added to the material's emitted light. */
  glow: Color;
}

/** The first matching look applies; the last one is the normal look. */
const LOOKS: readonly BodyLook[] = [
  { flags: WireCcFlags.STASIS, tint: new Color(0xe8c24a), glow: new Color(0x5c4208) },
  { flags: WireCcFlags.FREEZE, tint: new Color(0x86cdf2), glow: new Color(0x123a52) },
  { flags: WireCcFlags.STEALTH, tint: new Color(0xa9c4e8), glow: new Color(0x0c1c30) },
  { flags: 0, tint: new Color(0xffffff), glow: new Color(0x000000) },
];

// Maximum added light for each effect. All colours are pale, because red would make an ally look like an
// enemy.
const HIT_GLOW = new Color(0xffe4cc).multiplyScalar(0.16);
const SHIELD_GLOW = new Color(0xd8ecff).multiplyScalar(0.16);
/** Opacity of an invisible ally for its own team. */
const STEALTH_ALPHA = 0.42;
/** Below this opacity, no shadow is cast. */
const SHADOW_ALPHA = 0.35;
/** Strengths are rounded to this many steps, so that each fits into five bits of the signature. */
const STEPS = 31;

/**
 * Tints, lights and fades a model according to the unit's state. Most units look the same as in the last
 * frame, so a signature of the look is compared first.
 */
export function applyBodyLook(record: UnitVisualRecord): void {
  const flags = record.lastState.alive ? record.lastState.ccFlags : 0;
  let look = 0;
  while (look < LOOKS.length - 1 && (flags & LOOKS[look]!.flags) === 0) look += 1;
  const stealth = flags & WireCcFlags.STEALTH ? STEALTH_ALPHA : 1;
  const alpha = Math.round(STEPS * stealth * opacityOf(record));
  const hit = Math.round((STEPS * record.hitFlashTimer) / HIT_FLASH_SEC);
  const shield = Math.round((STEPS * record.shieldHitFlashTimer) / HIT_FLASH_SEC);
  const signature = alpha | (hit << 5) | (shield << 10) | (look << 15);
  if (signature === record.lastMatSig) return;
  record.lastMatSig = signature;

  const { tint, glow } = LOOKS[look]!;
  const opacity = alpha / STEPS;
  for (const { mesh, castsShadow } of record.figureParts)
    mesh.castShadow = castsShadow && opacity > SHADOW_ALPHA;
  for (const snapshot of record.materials) {
    const { material } = snapshot;
    material.color.copy(snapshot.origColor).multiply(tint);
    const { emissive } = material;
    emissive.copy(snapshot.origEmissive).multiplyScalar(snapshot.origEmissiveIntensity).add(glow);
    material.emissiveIntensity = 1;
    addLight(emissive, HIT_GLOW, hit / STEPS);
    addLight(emissive, SHIELD_GLOW, shield / STEPS);
    setSeeThrough(material, snapshot.origTransparent || opacity < 1);
    material.opacity = snapshot.origOpacity * opacity;
  }
}

function addLight(into: Color, light: Color, share: number): void {
  into.r += light.r * share;
  into.g += light.g * share;
  into.b += light.b * share;
}

function setSeeThrough(material: MeshStandardMaterial, isTransparent: boolean): void {
  if (material.transparent === isTransparent) return;
  material.transparent = isTransparent;
  material.blending = isTransparent ? NormalBlending : NoBlending;
}
