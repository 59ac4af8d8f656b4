/*
 * Assembles one small peak around its own origin; the caller moves it into place. The rock comes
 * first, then the pieces of the crown and the pines are collected by role in one `Compound`, whose
 * lists become parts at the end. A bridge peak gets a second rock, a sword peak gets circling
 * swords, and the styles other than the sword peak get a waterfall.
 */
import {
  type CrownRole,
  type CrownStyle,
  farRockOf,
  orbitingSwords,
  PEAK_CROWNS,
} from '#client/scenery/sky-realm/peak-crowns';
import {
  Compound,
  type RealmLook,
  type RealmPart,
  type SculptingRules,
} from '#client/scenery/sky-realm/realm-parts';
import { floatingPeak, lyingAt, waterParts } from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';
import { sharedShape } from '#client/scenery/sky-realm/shapes/primitive-shapes';
import { createCurvedWaterfallGeo } from '#client/scenery/sky-realm/shapes/waterfall-sheet';

export interface MountainPeak {
  style: CrownStyle;
  radius: number;
  depth: number;
  isRed: boolean;
  seed: number;
}

/** A small mountain with a building, pines and a waterfall. `y` is the height at which it floats. */
export function createFloatingMountainPeak(
  rules: SculptingRules,
  { style, radius, depth, isRed, seed }: MountainPeak,
  y: number,
): RealmPart[] {
  const warmth = isRed ? 0.25 : 0;
  const parts = [floatingPeak(rules, { seed, radius, depth, warmth })];
  const crown = new Compound<CrownRole>(isRed ? RED_LOOKS : BLUE_LOOKS);
  writePieces(PEAK_CROWNS[style](radius), crown.lists);

  const colour = isRed ? 0xf2a4ba : 0x52b87c;
  // A bridge peak has its third pine on the far rock.
  const pines = style === 'bridge' ? 2 : 3;
  for (let k = 0; k < pines; k += 1) {
    const angle = (2 * Math.PI * k) / pines + 0.7 * seed;
    // Alternates between 0.58 and 0.72 of the radius: 8.7 and 10.8 m for a radius of 15.
    const out = radius * (0.58 + 0.14 * (k % 2));
    const at = [out * Math.cos(angle), 0.4, out * Math.sin(angle)] as const;
    buildCliffPineGeos({ at, scale: 0.92 + 0.3 * (k % 2), yaw: angle, colour }, crown.lists);
  }
  if (style === 'bridge') {
    // Derived from the same span as the planks, so the rock stays under the end of the bridge
    // whatever the radius. Its seed is shifted so that it does not repeat the main rock's.
    const at = farRockOf(radius);
    const rock = { seed: seed + 41.3, radius: 0.62 * radius, depth: 0.78 * depth, warmth, at };
    parts.push(floatingPeak(rules, rock));
    buildCliffPineGeos({ at: [at[0], 3.2, at[2]], scale: 1.25, yaw: 0.5, colour }, crown.lists);
  }
  // Must follow the last pine, since crown and pines write to the same lists.
  parts.push(...crown.toParts());
  if (style === 'swordpeak') parts.push(ringOfSwords(radius, isRed));
  else parts.push(...peakFall(radius, depth, y));
  return parts;
}

const BLUE_LOOKS: Record<CrownRole, RealmLook> = {
  stone: 'whiteJadeMat',
  wall: 'celadonWallMat',
  pillar: 'cinnabarPillarMat',
  roof: 'emeraldTileMat',
  gold: 'goldTrimMat',
  window: 'warmWindowMat',
  spirit: 'spiritCyanMat',
  trunk: 'trunkMat',
  foliage: 'foliageMat',
};
/**
 * `ringOfSwords` makes the same choice for `spirit`; change both together.
 */
const RED_LOOKS: Record<CrownRole, RealmLook> = {
  ...BLUE_LOOKS,
  stone: 'danxiaStoneMat',
  roof: 'vermilionTileMat',
  spirit: 'spiritGoldMat',
};

/**
 * A part of its own, because `turnOrnaments` rotates the whole object and the crown must stand
 * still.
 */
function ringOfSwords(radius: number, isRed: boolean): RealmPart {
  const swords = new Compound({ spirit: isRed ? 'spiritGoldMat' : 'spiritCyanMat' });
  writePieces(orbitingSwords(radius), swords.lists);
  return { at: [0, 11, 0], ornament: { kind: 'orbitSwords' }, parts: swords.toParts() };
}

/** There is mist where the waterfall reaches the clouds, at most 28 m below the battlefield. */
function peakFall(radius: number, depth: number, y: number): RealmPart[] {
  const height = 1.15 * depth + 22;
  const width = Math.max(4, 0.34 * radius);
  const lip = 0.78 * radius;
  // Relative to the peak, hence the `- y`. For depth 46 and y = -3.5 the sheet is 74.9 m high, so
  // the candidates are -66.9 and -24.5. The higher one wins, and -24.5 - 3.5 gives the limit of
  // -28.
  const foot = Math.max(8 - height, -28 - y);
  return waterParts(({ water, mist }) => {
    water.add(createCurvedWaterfallGeo(width, height, 2.4), placedAt(0, 0.4, lip));
    mist.add(sharedShape('plane', [3.4 * width, 3.4 * width]), lyingAt(0, foot, lip + 2.6));
    mist.add(sharedShape('plane', [2.8 * width, 2.2 * width]), placedAt(0, foot + 0.85 * width, lip + 2.6));
  });
}
