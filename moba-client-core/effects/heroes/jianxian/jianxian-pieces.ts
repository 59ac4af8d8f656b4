import { Group, Mesh, type Object3D } from 'three';
import { createBastionPlateRing } from '#client/effects/heroes/jianxian/bastion-plates';
import { JianxianPalette } from '#client/effects/heroes/jianxian/jianxian-palette';
import { type Piece, put, type TimedEffects } from '#client/effects/heroes/timed-effects';
import { VFX_ALLY_RIM_HEX, VFX_ENEMY_RIM_HEX } from '#client/effects/system/effect-stage';
import {
  createGroundRuneDiscMaterial,
  type GroundRuneDiscOptions,
} from '#client/effects/toolkit/disc-materials';
import {
  createCurvedBandGeometry,
  createFlameCrownGeometry,
  createSlashArcGeometry,
} from '#client/effects/toolkit/strip-geometries';
import {
  createFlameCrownMaterial,
  createSilkRibbonMaterial,
  createSlashArcMaterial,
} from '#client/effects/toolkit/strip-materials';

/** Pieces that several of the sword saint's effects use. */

const { PI } = Math;
const { coreHex, brightGoldHex, goldHex, crimsonHex, scarletHex, deepHex } = JianxianPalette;

export interface JianxianStage extends TimedEffects {
  /** The number of particles at the current quality, for a given number at the highest one. */
  count(most: number): number;
  /** Whose areas are being drawn. Only enemies have red areas below them. */
  isEnemy: boolean;
}

/** Crimson for an enemy and gold for an ally, with a rim in the team's colour. */
export function runeDisc(
  vfx: JianxianStage,
  parent: Object3D,
  disc: { edge: number; y: number } & Partial<GroundRuneDiscOptions>,
): Piece {
  const side = vfx.isEnemy
    ? { primaryHex: crimsonHex, rimHex: VFX_ENEMY_RIM_HEX }
    : { primaryHex: goldHex, rimHex: VFX_ALLY_RIM_HEX };
  const look = { deepHex, ...disc, ...side, hasBroadRim: true };
  return vfx.lay(parent, createGroundRuneDiscMaterial(look), disc);
}

export function slashArc(
  vfx: TimedEffects,
  measures: [inner: number, outer: number, arc: number, segments: number, lift: number],
  look: { primaryHex: number; coreHex?: number; opacity: number; scrollSpeed?: number },
): Piece {
  return new Mesh(
    vfx.shape(createSlashArcGeometry, ...measures),
    createSlashArcMaterial({ coreHex, deepHex, ...look }),
  );
}

export function flameCrown(
  vfx: TimedEffects,
  measures: [inner: number, outer: number, height: number, segments: number],
  opacity: number,
): Piece {
  const material = createFlameCrownMaterial({
    primaryHex: crimsonHex,
    coreHex: brightGoldHex,
    deepHex,
    opacity,
  });
  return new Mesh(vfx.shape(createFlameCrownGeometry, ...measures), material);
}

/** Returns a function that is true whenever another `seconds` have passed, but at most once per frame. */
export function every(seconds: number): (dtSec: number) => boolean {
  let gathered = 0;
  return (dtSec) => {
    gathered += dtSec;
    if (gathered < seconds) return false;
    gathered = 0;
    return true;
  };
}

/** Radii are shares of the storm's radius. Arcs and rotations are in half turns. */
export const STORM_BLADES = [
  {
    inner: 0.44,
    outer: 0.98,
    arc: 1.24,
    y: 1.12,
    tilt: [0.08, 0.06],
    yaw: 0,
    colors: [crimsonHex, brightGoldHex],
    opacity: 0.9,
    rate: 14.2,
  },
  {
    inner: 0.52,
    outer: 0.94,
    arc: 1.12,
    y: 1.34,
    tilt: [-0.09, -0.05],
    yaw: 0.68,
    colors: [goldHex, coreHex],
    opacity: 0.84,
    rate: 15.2,
  },
  {
    inner: 0.38,
    outer: 0.88,
    arc: 1.05,
    y: 0.86,
    tilt: [0.05, -0.08],
    yaw: 1.35,
    colors: [scarletHex, goldHex],
    opacity: 0.78,
    rate: 13.4,
  },
] as const;

/** For seconds they sweep over everybody in their reach, who must stay visible. */
const LASTING_BLADES = 0.5;

/** Three blades over a disc. The version for a lasting aura moves more slowly. */
export function createStorm(vfx: JianxianStage, radiusM: number, isLasting: boolean) {
  const group = new Group();
  const blades = STORM_BLADES.map(({ inner, outer, arc, y, tilt, yaw, colors, opacity }) => {
    const [primaryHex, edgeHex] = vfx.isEnemy ? colors : ([goldHex, coreHex] as const);
    const strength = isLasting ? LASTING_BLADES : 1;
    const look = { primaryHex, coreHex: edgeHex, opacity: strength * opacity, scrollSpeed: 3.6 };
    const blade = slashArc(
      vfx,
      [inner * radiusM, outer * radiusM, arc * PI, isLasting ? 40 : 44, 0.14],
      look,
    );
    return put(group, blade, { order: 32, y, turn: [tilt[0], yaw * PI, isLasting ? 0 : tilt[1]] });
  });
  const runes = {
    opacity: isLasting ? 0.56 : 0.58,
    crackStrength: 0.25,
    runeStrength: 0.55,
    ringWidth: 0.1,
  };
  const disc = runeDisc(vfx, group, { edge: 1.98 * radiusM, y: 0.05, ...runes });
  const turn = (dtSec: number): void => {
    for (let k = 0; k < blades.length; k += 1) blades[k]!.rotation.y += STORM_BLADES[k]!.rate * dtSec;
    disc.rotation.y -= 5.6 * dtSec;
  };
  return { group, blades, disc, turn };
}

const BASTIONS = {
  cast: {
    ringM: 1.24,
    bands: { gap: 0.16, measures: [0.28, 1.55 * PI, 44, 0.18], tilts: [0.26, -0.24], opacity: 0.76 },
    disc: { edge: 3.2, deepHex: 0x5c2409, opacity: 0.72, runeStrength: 0.95 },
  },
  lasting: {
    ringM: 1.22,
    bands: { gap: 0.14, measures: [0.24, 1.5 * PI, 36, 0.16], tilts: [0.24, -0.22], opacity: 0.72 },
    disc: { edge: 2.9, deepHex: undefined, opacity: 0.68, runeStrength: 0.9 },
  },
} as const;

/** A ring of plates with two bands over a disc. */
export function createBastion(vfx: JianxianStage, kind: keyof typeof BASTIONS) {
  const { ringM, bands: silk, disc: runes } = BASTIONS[kind];
  const { group: plates, plateMat } = createBastionPlateRing(ringM);
  const group = new Group().add(plates);
  const [height, arc, segments, rise] = silk.measures;
  const bands = [goldHex, crimsonHex].map((color, k) => {
    const band = vfx.shape(createCurvedBandGeometry, 1.16 + silk.gap * k, height, arc, segments, rise);
    const material = createSilkRibbonMaterial(color, coreHex, deepHex, silk.opacity);
    return put(group, new Mesh(band, material), { order: 31, y: 1.08, turn: [silk.tilts[k]!, k * PI, 0] });
  });
  const disc = runeDisc(vfx, group, { y: 0.06, crackStrength: 0, ringWidth: 0.14, ...runes });
  const turn = (): void => {
    plates.rotation.y = 1.65 * vfx.elapsedSec;
    disc.rotation.y = -1.3 * vfx.elapsedSec;
  };
  return { group, plates, plateMat, bands, disc, turn };
}
