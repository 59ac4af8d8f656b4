/*
 * Turns a map layout into the list of positions around which crystals may spawn, grouped into the
 * river and the two jungle halves. The large map uses fixed coordinates and derives its red half
 * by mirroring, while the small one places everything relative to its width and height. Other
 * variants get an empty list, which callers have to expect.
 */
import { mirrorPoint } from '#core/map/layout-geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

export type SpiritCrystalBucket = 'river' | 'blue_half' | 'red_half';

/** A position around which crystals spawn. */
export interface SpiritCrystalAnchor extends Vec2 {
  id: string;
  bucket: SpiritCrystalBucket;
  /** Also used in the first minutes: close to lanes where early fights happen. */
  earlyEligible: boolean;
}

/** Empty for maps without a jungle. */
export function getSpiritCrystalAnchors(map: MapLayout): SpiritCrystalAnchor[] {
  // Comes before the variants, so a classic map without camps gets no anchors either.
  if (map.camps.length === 0) return [];
  if (map.variant === 'classic_5v5') return classicAnchors(map.size);
  return map.variant === 'classic_3v3' ? smallMapAnchors(map) : [];
}

type AnchorRow = [id: string, earlyEligible: boolean, x: number, y: number];

/**
 * These points share x + y = 14870 and mirror each other across the middle of that line, so both
 * teams are served without a mirrored copy. The early ones lie from the middle towards the bottom,
 * plus `rv_mid_nw`.
 */
const CLASSIC_RIVER: readonly AnchorRow[] = [
  ['rv_bot_drake', true, 10450, 4420],
  ['rv_bot_mid', true, 9150, 5720],
  ['rv_bot_mouth', true, 11750, 3120],
  ['rv_mid_se', true, 8180, 6690],
  ['rv_mid_nw', true, 6690, 8180],
  ['rv_top_mid', false, 5720, 9150],
  ['rv_top_baron', false, 4420, 10450],
  ['rv_top_mouth', false, 3120, 11750],
];

/** The blue half; the red half is mirrored from it. */
const CLASSIC_JUNGLE: readonly AnchorRow[] = [
  ['red_river', true, 8520, 4680],
  ['red_in', true, 8980, 2480],
  ['cross', true, 6420, 3180],
  ['bot_alcove', true, 11850, 2150],
  ['blue_river', false, 4780, 8420],
  ['wolf', false, 4320, 5820],
  ['blue_in', false, 2820, 7240],
  ['top_alcove', false, 2150, 11850],
];

/**
 * Gives 8 river anchors and 2 for each of the 8 jungle rows, 24 in all. A mirrored anchor keeps
 * the early flag of its row, and the prefix keeps the ids distinct.
 */
function classicAnchors(size: number): SpiritCrystalAnchor[] {
  return [
    ...CLASSIC_RIVER.map(([id, earlyEligible, x, y]) => anchor('river', id, earlyEligible, { x, y })),
    ...CLASSIC_JUNGLE.flatMap(([id, earlyEligible, x, y]) => [
      anchor('blue_half', `bh_${id}`, earlyEligible, { x, y }),
      anchor('red_half', `rh_${id}`, earlyEligible, mirrorPoint({ x, y }, size)),
    ]),
  ];
}

/**
 * Both halves are written out by hand: their shares add up to 1, as 0.34 with 0.66 or 0.24 with
 * 0.76. Change one side and its partner must follow to stay fair.
 */
function smallMapAnchors({ width, height }: MapLayout): SpiritCrystalAnchor[] {
  const [x, y] = [width / 2, height / 2];
  return [
    anchor('river', 'rv3_n', true, { x: x - 720, y: y + 720 }),
    anchor('river', 'rv3_c', true, { x, y }),
    anchor('river', 'rv3_s', true, { x: x + 720, y: y - 720 }),
    anchor('blue_half', 'bh3_a', true, { x: 0.34 * width, y: 0.34 * height }),
    anchor('blue_half', 'bh3_b', false, { x: 0.42 * width, y: 0.24 * height }),
    anchor('red_half', 'rh3_a', true, { x: 0.66 * width, y: 0.66 * height }),
    anchor('red_half', 'rh3_b', false, { x: 0.58 * width, y: 0.76 * height }),
  ];
}

function anchor(
  bucket: SpiritCrystalBucket,
  id: string,
  earlyEligible: boolean,
  { x, y }: Vec2,
): SpiritCrystalAnchor {
  return { id, bucket, earlyEligible, x, y };
}
