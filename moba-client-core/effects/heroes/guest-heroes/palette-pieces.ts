/*
 * Builds the shapes that attacks and skills are composed of. The spawn functions are complete:
 * they place a group, put meshes in it and register a callback that animates them by their
 * progress, from 0 to 1. The blade and spiral functions only return a mesh, which the caller must
 * place, animate and register. Colours come from the palette unless the caller passes them in.
 */
import { Mesh, type Vector3 } from 'three';
import type { PaletteCast } from '#client/effects/heroes/guest-heroes/palette-bursts';
import { createHeroStreakMaterial } from '#client/effects/heroes/streak-material';
import {
  age,
  ahead,
  createFlatGeometry,
  createUprightGeometry,
  groupAt,
  type Piece,
  put,
} from '#client/effects/heroes/timed-effects';
import {
  createGroundRuneDiscMaterial,
  createImpactStarburstMaterial,
} from '#client/effects/toolkit/disc-materials';
import { createSlashArcGeometry, createSpiralRibbonGeometry } from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial, createSlashArcMaterial } from '#client/effects/toolkit/strip-materials';

const { PI, min, sin } = Math;

type Look = Pick<PaletteCast, 'vfx' | 'palette'>;

export function spawnGroundSigil(
  { vfx, palette }: Look,
  pos: Vector3,
  [radiusM, durationSec, crackStrength, runeStrength]: [
    radiusM: number,
    seconds: number,
    cracks: number,
    runes: number,
  ],
): void {
  const { primaryHex, goldHex: rimHex, deepHex } = palette;
  const look = { primaryHex, rimHex, deepHex, opacity: 0.86, crackStrength, runeStrength, ringWidth: 0.09 };
  const root = groupAt(pos);
  // The edge is twice the radius because the disc is drawn on a square.
  const sigil = vfx.lay(root, createGroundRuneDiscMaterial(look), { edge: 2 * radiusM, y: 0.055 });
  vfx.addEffect(root, durationSec, (p, dt) => {
    // Rotation adds up over the frame time, whereas the scale is computed afresh from the
    // progress.
    sigil.rotation.y += 0.65 * dt;
    // Grows from 0.55 to 1.04 in the first 12% of the time, then shrinks. The cap of about 0.453
    // ends the drift after a loss of 0.04, so the sigil rests at 1.
    sigil.scale.setScalar(swell(min(p, 0.12 + 0.04 / 0.12), 0.12, 0.55, 1.04, -0.12));
    age(sigil, p);
  });
}

export function spawnImpactFlash(
  { vfx, palette }: Look,
  pos: Vector3,
  { sizeM, isCrit = true, durationSec }: { sizeM: number; isCrit?: boolean; durationSec: number },
): void {
  const { coreHex, deepHex } = palette;
  const root = groupAt(pos);
  // The two quads are turned a quarter circle from each other and tilted differently, so the flash
  // does not vanish when one is seen edge-on.
  const quad = (edge: number, primaryHex: number, tilt: number, yaw: number) => {
    const material = createImpactStarburstMaterial({ primaryHex, coreHex, deepHex, isCrit });
    return put(root, new Mesh(vfx.shape(createUprightGeometry, edge), material), {
      order: 35,
      turn: [-tilt * PI, yaw, 0],
    });
  };
  const quads = [
    quad(sizeM, isCrit ? palette.secondaryHex : palette.primaryHex, 0.32, 0),
    quad(0.92 * sizeM, palette.goldHex, 0.22, PI / 2),
  ];
  vfx.addEffect(root, durationSec, (p) => {
    // Eases from 0.55 to 1.2, reached at p = 1 / 2.8, or about 36% of the time, and then holds.
    root.scale.setScalar(0.55 + 0.65 * sin((min(1, 2.8 * p) * PI) / 2));
    for (const piece of quads) age(piece, p);
  });
}

export interface Streak {
  colors: [primaryHex: number, coreHex: number];
  opacity: number;
  size: [widthM: number, lengthM: number];
  /** Its centre, in metres in front of the hero and above the ground. */
  at: [forwardM: number, upM: number];
  order?: number;
  life: number;
  /**
   * The share of the width lost by the end: 0.6 leaves 40%. Above 1 the streak would turn inside
   * out.
   */
  narrowsBy: number;
  /**
   * Higher values hold the brightness for longer: at half time, 1 leaves 50% of the opacity and 2
   * leaves 75%.
   */
  fadePower: number;
  /**
   * A factor on lengthM, not a length in metres.
   */
  lengthAt(progress: number): number;
}

export function spawnStreak({ vfx, pos, yaw }: PaletteCast, streak: Streak): void {
  const root = groupAt(ahead(pos, yaw, ...streak.at), yaw);
  const material = createHeroStreakMaterial(...streak.colors, streak.opacity);
  const { order = 25 } = streak;
  const stroke = put(root, new Mesh(vfx.shape(createFlatGeometry, ...streak.size), material), { order });
  vfx.addEffect(root, streak.life, (p) => {
    // The group carries the yaw, so width and length can be scaled on the local x and z axes
    // whichever way the hero faces.
    stroke.scale.set(1 - streak.narrowsBy * p, 1, streak.lengthAt(p));
    age(stroke, p, streak.opacity * (1 - p ** streak.fadePower));
  });
}

/** The arc is given in half turns. */
export function blade(
  { vfx, palette: { coreHex, deepHex } }: Look,
  [inner, outer, arc, segments, lift]: [
    inner: number,
    outer: number,
    arc: number,
    segments: number,
    lift: number,
  ],
  [primaryHex, opacity, scrollSpeed]: [colorHex: number, opacity: number, scrollSpeed: number],
): Piece {
  const material = createSlashArcMaterial({ primaryHex, coreHex, deepHex, opacity, scrollSpeed });
  return new Mesh(vfx.shape(createSlashArcGeometry, inner, outer, arc * PI, segments, lift), material);
}

export function spiral(
  { vfx, palette }: Look,
  measures: [
    bottom: number,
    top: number,
    height: number,
    turns: number,
    width: number,
    segments: number,
    phase: number,
  ],
  [colorHex, opacity]: [colorHex: number, opacity: number],
): Piece {
  // Only the main colour is the caller's choice; the core comes from the palette.
  const material = createSilkRibbonMaterial(colorHex, palette.coreHex, undefined, opacity);
  // The measures are passed on by position, so the tuple must keep the parameter order of
  // createSpiralRibbonGeometry.
  return new Mesh(vfx.shape(createSpiralRibbonGeometry, ...measures), material);
}

/** Changes from one value to another during the first share of the lifetime, and then drifts on. */
export function swell(progress: number, share: number, from: number, to: number, drift: number): number {
  // Both branches give `to` at progress = share, so there is no jump. With a share of 0.12, from
  // 0.55 to 1.04, a progress of 0.06 gives 0.795. A share of 0 goes straight to the drift and
  // never divides.
  return progress < share ? from + ((to - from) * progress) / share : to + drift * (progress - share);
}
