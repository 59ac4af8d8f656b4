/*
 * Poses the meshes of one meteor for a given time, first along its flight and then through its
 * impact. In flight, the path functions give the position that drives the head, the flare and the
 * trail; afterwards the time since the impact decides what shows and how strongly. Both phases
 * share the scratch vectors below. Each ribbon section overwrites them, so whatever depends on
 * `AT` is placed before the ribbon is updated.
 */
import { type BufferAttribute, type Mesh, Vector3 } from 'three';
import type { IntroMeteor } from '#client/scenery/opening/meteor-models';
import { evalMeteorPosAtTime, type HelixFrame, smoothstepRange } from '#client/scenery/opening/meteor-path';
import { LOCAL_SLOT } from '#client/scenery/opening/meteor-schedule';
import { clamp01 } from '#core/kernel/geometry';

/* The appearance of a meteor at each moment of its fall and impact. Called every frame; allocates nothing. */

const FLASH_SEC = 0.28;
const TAIL_SEC = 0.34;
const CROWN_SEC = 1.35;
const PILLAR_SEC = 0.95;
const RIPPLE_SEC = 1.85;
/** The direction of flight is computed from two positions this far apart in time. */
const DIRECTION_SEC = 0.04;
/** Meteors of the second group become brighter this long before they leave the spiral. */
const FLARE_UP = { sec: 0.35, by: 1.24 };

const AT = new Vector3();
const BEFORE = new Vector3();
const TRAVEL = new Vector3();
const UP = new Vector3();
const SIDE = new Vector3();

/**
 * Leaves the crown, pillar and ripple as they are, so after a strike they have to be hidden
 * elsewhere before the meteor flies again.
 */
export function flyMeteor(meteor: IntroMeteor, helix: HelixFrame, now: number, index: number): void {
  const { startSec, splitSec, impactSec, slotIndex, batch, headGroup, flareMesh, trailMesh } = meteor;
  const n = clamp01((now - startSec) / (impactSec - startSec));
  const isLocal = slotIndex === LOCAL_SLOT;
  const growth = smoothstepRange(0, 0.28, n);
  // With a `splitSec` of 4.18, a meteor of batch 2 is 24 % larger from 3.83 s on, in a single
  // step.
  const boost = batch === 2 && now >= splitSec - FLARE_UP.sec ? FLARE_UP.by : 1;
  locateMeteor(meteor, helix, now);

  headGroup.visible = true;
  headGroup.position.copy(AT);
  // `lookAt` starts from the current position, so that is set first. `BEFORE` is free for reuse
  // because `TRAVEL` has already been derived from it.
  headGroup.lookAt(BEFORE.copy(AT).add(TRAVEL));
  headGroup.scale.setScalar((isLocal ? 1.38 : 1.08) * (0.1 + 1.02 * growth) * boost);
  meteor.shockConeMesh.visible = n > 0.14;

  const flicker = 0.9 + 0.14 * Math.sin(16 * now + 1.7 * index);
  const size = (isLocal ? 15 : 11.4) * (0.14 + 0.96 * growth) * boost * flicker;
  showFlare(flareMesh, AT, 1.48 * size, 0.85 * size);
  meteor.flareMat.uniforms.uFlare!.value = clamp01(0.18 + 0.82 * smoothstepRange(0, 0.24, n));

  trailMesh.visible = n > 0.03;
  if (!trailMesh.visible) return;
  meteor.trailMat.uniforms.uTailFade!.value = smoothstepRange(0.03, 0.2, n);
  // The length is in seconds of flight, from 0.22 up to 1.1, so the trail covers more metres where
  // the meteor is faster.
  const lengthSec = 0.22 + 0.88 * smoothstepRange(0.03, 0.36, n);
  updateMeteorRibbon(meteor, helix, { headSec: now, lengthSec, width: 0.28 + 0.82 * growth });
}

export function showStrike(meteor: IntroMeteor, helix: HelixFrame, now: number): void {
  const { impactSec, slotIndex, landingPoint, flareMesh, trailMesh, crownMesh, pillarMesh } = meteor;
  const since = now - impactSec;
  const isLocal = slotIndex === LOCAL_SLOT;
  meteor.headGroup.visible = false;

  flareMesh.visible = since < FLASH_SEC;
  if (flareMesh.visible) {
    const left = 1 - since / FLASH_SEC;
    const size = (12.5 + 24 * since) * left;
    showFlare(flareMesh, AT.copy(landingPoint).setY(landingPoint.y + 0.65), 1.5 * size, size);
    meteor.flareMat.uniforms.uFlare!.value = 0.96 * left;
  }

  trailMesh.visible = since < TAIL_SEC;
  if (trailMesh.visible) {
    const left = 1 - since / TAIL_SEC;
    meteor.trailMat.uniforms.uTailFade!.value = left;
    // The head stays at the impact while the tail catches up: after 0.17 s, half of the 0.85 s is
    // left.
    updateMeteorRibbon(meteor, helix, { headSec: impactSec, lengthSec: 0.85 * left, width: 1 });
  }

  crownMesh.visible = since < CROWN_SEC;
  if (crownMesh.visible) {
    const q = since / CROWN_SEC;
    const wide = 0.52 + (1 - (1 - q) ** 2.4) * (isLocal ? 1.32 : 1.02);
    // The height peaks at q = 0.42, about 0.57 s after the impact. From q = 0.85 on, `Math.min`
    // holds the sine at the end of its half wave; without it the sine would turn negative.
    const high = Math.sin(Math.min(1, 1.18 * q) * Math.PI) * (isLocal ? 1.36 : 1.05) + 0.18;
    meteor.crownMat.uniforms.uSplash!.value = q;
    crownMesh.scale.set(wide, Math.max(0.08, high), wide);
  }

  pillarMesh.visible = since < PILLAR_SEC;
  if (pillarMesh.visible) {
    const q = since / PILLAR_SEC;
    meteor.pillarMat.uniforms.uFlash!.value = smoothstepRange(0, 0.08, q) * (1 - q) ** 1.7;
    pillarMesh.scale.set(0.72 + 0.75 * q, 1, 0.72 + 0.75 * q);
  }

  meteor.rippleMesh.visible = since < RIPPLE_SEC;
  meteor.rippleMat.uniforms.uRipple!.value = Math.min(1, since / RIPPLE_SEC);
}

/** Places the two crossed strips along the path that the meteor has just flown. */
export function updateMeteorRibbon(
  meteor: IntroMeteor,
  helix: HelixFrame,
  { headSec, lengthSec, width }: { headSec: number; lengthSec: number; width: number },
): void {
  const position = meteor.trailGeo.getAttribute('position') as BufferAttribute;
  // Each section has four vertices, two for each strip. There must be at least two sections, or
  // `share` would be 0 / 0.
  const last = position.count / 4 - 1;
  const headWidth = (meteor.slotIndex === LOCAL_SLOT ? 1.55 : 1.18) * width;
  for (let section = 0; section <= last; section++) {
    const share = section / last;
    locateMeteor(meteor, helix, headSec - share * lengthSec);
    // A nearly vertical flight is almost parallel to the y axis, and their cross product would be
    // too short to give a stable side. The x axis stands in for it.
    if (Math.abs(TRAVEL.y) > 0.92) UP.set(1, 0, 0);
    else UP.set(0, 1, 0);
    SIDE.crossVectors(TRAVEL, UP).normalize();
    UP.crossVectors(SIDE, TRAVEL).normalize();
    const half = headWidth * (1 - 0.78 * share);
    const at = 4 * section;
    position.setXYZ(at, AT.x - SIDE.x * half, AT.y - SIDE.y * half, AT.z - SIDE.z * half);
    position.setXYZ(at + 1, AT.x + SIDE.x * half, AT.y + SIDE.y * half, AT.z + SIDE.z * half);
    position.setXYZ(at + 2, AT.x - UP.x * half, AT.y - UP.y * half, AT.z - UP.z * half);
    position.setXYZ(at + 3, AT.x + UP.x * half, AT.y + UP.y * half, AT.z + UP.z * half);
  }
  position.needsUpdate = true;
}

/** Writes the meteor's position to `AT` and its direction of flight to `TRAVEL`. */
function locateMeteor(meteor: IntroMeteor, helix: HelixFrame, timeSec: number): void {
  const now = Math.min(meteor.impactSec, Math.max(meteor.startSec, timeSec));
  evalMeteorPosAtTime(meteor, helix, now, AT);
  evalMeteorPosAtTime(meteor, helix, Math.max(meteor.startSec, now - DIRECTION_SEC), BEFORE);
  TRAVEL.subVectors(AT, BEFORE);
  // At the start time both samples coincide and there is no direction to normalize, so the meteor
  // points straight down. The limit is a squared length, which means one millimetre.
  if (TRAVEL.lengthSq() <= 1e-6) TRAVEL.set(0, -1, 0);
  else TRAVEL.normalize();
}

function showFlare(flare: Mesh, at: Vector3, width: number, height: number): void {
  flare.visible = true;
  flare.position.copy(at);
  flare.scale.set(width, height, 1);
}
