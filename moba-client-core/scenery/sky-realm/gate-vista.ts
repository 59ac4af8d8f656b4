/*
 * Lays out the gate as data, from tables of rocks, spires, halls, pagodas and clouds. Spires,
 * halls, towers and the archway write their pieces into the role lists of a single `Compound`, so
 * pieces of one role share a look across the whole vista. Only when these lists are full are they
 * turned into parts, next to the rocks, the sunrise, the plaque and the clouds. Positions in the
 * tables are relative to the gate's centre, with heights counted from 0.
 */
import { PlaneGeometry, type Vector3Tuple } from 'three';
import { packGeometry } from '#client/render/packed-geometry';
import { buildPaifangArchGeos } from '#client/scenery/sky-realm/pieces/archway';
import { Compound, type RealmPart, type SculptingRules } from '#client/scenery/sky-realm/realm-parts';
import { GATE_VISTA } from '#client/scenery/sky-realm/realm-places';
import { floatingPeak } from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { createCloudPuffGeo } from '#client/scenery/sky-realm/shapes/cloud-puff';
import { createFloatingSpirePeakGeo } from '#client/scenery/sky-realm/shapes/floating-rock';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

type Role = 'base' | 'wall' | 'window' | 'roof' | 'alternateRoof' | 'trim' | 'pillar' | 'spire';

/**
 * The heavenly gate: halls and towers on floating rocks among pinnacles of stone, in front of a rising sun.
 */
export function buildNantianmenVista(rules: SculptingRules): RealmPart {
  const vista = new Compound<Role>({
    base: 'whiteJadeMat',
    wall: 'celadonWallMat',
    window: 'warmWindowMat',
    roof: 'emeraldTileMat',
    alternateRoof: 'buddhaGoldTileMat',
    trim: 'goldTrimMat',
    pillar: 'cinnabarPillarMat',
    spire: 'cliffRockMat',
  });
  const { lists } = vista;
  // `at` is split off because it places the finished shape; the remaining fields describe the
  // shape itself.
  for (const { at, ...spire } of SPIRES) {
    lists.spire.add(createFloatingSpirePeakGeo({ ...spire, style: rules.cliffStyle }), placedAt(...at));
  }
  for (const hall of HALLS) addVistaTwoStoreyHall(lists, hall);
  for (const tower of PAGODAS) addVistaPagodaTower(lists, tower);
  // The archway's builder knows some roles by other names. The aliases point to the same lists, so
  // its jade, gold and lanterns end up with the base, the trim and the windows of the other
  // buildings.
  const arch = { ...lists, jade: lists.base, gold: lists.trim, lantern: lists.window };
  buildPaifangArchGeos(arch, placedAt(...GATE_AT, 0, GATE_SCALE));
  // The sunrise at z = -96 lies behind everything else: the rearmost spire stands at -74 with a
  // radius of 19 and so reaches about -93. `vista.toParts()` has to come after all the builders
  // above.
  return {
    name: 'NantianmenVista',
    at: [GATE_VISTA.x, 0, GATE_VISTA.z],
    parts: [
      {
        look: 'sunriseGlowMat',
        shape: packGeometry(new PlaneGeometry(250, 140)),
        at: [26, 42, -96],
      },
      ...ROCKS.map((rock) => floatingPeak(rules, { ...rock, isPlateau: true })),
      ...vista.toParts(),
      { look: 'gatePlaqueMat', shape: packGeometry(new PlaneGeometry(5.6, 2.4)), at: PLAQUE_AT },
      ...cloudsAtTheFoot(),
    ],
  };
}

/**
 * Also enters the plaque's position, which therefore follows a change of scale: 2.4 × 8.15 = 19.56
 * high and 2.4 × 0.95 = 2.28 in front of the arch.
 */
const GATE_SCALE = 2.4;
/**
 * The z of 19 is written out again in `PLAQUE_AT`; move both together.
 */
const GATE_AT: Vector3Tuple = [0, 0, 19];
/** In front of the jewel on the archway's own plaque, which would cover the middle of the name. */
const PLAQUE_AT: Vector3Tuple = [0, GATE_SCALE * 8.15, 19 + GATE_SCALE * 0.95];

/**
 * The buildings stand on these rocks, and their heights are repeated in `HALLS` and `PAGODAS`: 0,
 * 7, 9, 20 and 24. A rock that is raised or lowered needs the same change there.
 */
const ROCKS = [
  { seed: 703.1, radius: 36, depth: 74, at: [0, 0, 0] as Vector3Tuple },
  { seed: 717.9, radius: 19, depth: 50, at: [-60, 7, -12] as Vector3Tuple },
  { seed: 729.3, radius: 19, depth: 50, at: [60, 9, -14] as Vector3Tuple },
  { seed: 741.7, radius: 14, depth: 44, at: [-33, 20, -58] as Vector3Tuple },
  { seed: 755.5, radius: 14, depth: 44, at: [36, 24, -60] as Vector3Tuple },
] as const;

/**
 * Their origins lie below 0, deeper than those of the rocks that carry buildings.
 */
const SPIRES: readonly {
  at: Vector3Tuple;
  seed: number;
  radius: number;
  spireHeight: number;
  depth: number;
}[] = [
  { at: [2, -6, -74], seed: 801.3, radius: 19, spireHeight: 84, depth: 46 },
  { at: [-64, -10, -60], seed: 813.7, radius: 14, spireHeight: 58, depth: 40 },
  { at: [70, -10, -58], seed: 827.1, radius: 15, spireHeight: 66, depth: 42 },
  { at: [-98, -12, -28], seed: 839.9, radius: 12, spireHeight: 44, depth: 36 },
  { at: [100, -12, -30], seed: 851.3, radius: 12, spireHeight: 48, depth: 36 },
];

interface VistaHall {
  at: Vector3Tuple;
  width: number;
  depth: number;
  /**
   * Chooses the gold tiles instead of the emerald ones; left out, it counts as false.
   */
  isAlternate?: boolean;
}

const HALLS: readonly VistaHall[] = [
  { at: [0, 0, -6], width: 27, depth: 14, isAlternate: true },
  { at: [-62, 7, -14], width: 14, depth: 9 },
  { at: [62, 9, -16], width: 14, depth: 9 },
];

interface VistaPagoda {
  at: Vector3Tuple;
  tiers: number;
  radius: number;
  tierHeight: number;
  isAlternate?: boolean;
}

const PAGODAS: readonly VistaPagoda[] = [
  { at: [-25, 0, 4], tiers: 5, radius: 4.6, tierHeight: 4.4 },
  { at: [25, 0, 4], tiers: 5, radius: 4.6, tierHeight: 4.4 },
  { at: [-51, 7, -4], tiers: 4, radius: 3.4, tierHeight: 3.6, isAlternate: true },
  { at: [51, 9, -5], tiers: 4, radius: 3.4, tierHeight: 3.6, isAlternate: true },
  { at: [-33, 20, -58], tiers: 7, radius: 5, tierHeight: 4.6, isAlternate: true },
  { at: [36, 24, -60], tiers: 6, radius: 5, tierHeight: 4.6, isAlternate: true },
];

type Lists = Compound<Role>['lists'];

/**
 * Stacks the tiers from the bottom up, with `y` as the floor of the current one. For five tiers of
 * 4.4 it starts at 2.6 on top of the base, grows by 1.14 × 4.4 = 5.016 each time and ends at
 * 27.68, where the tip goes.
 */
function addVistaPagodaTower(lists: Lists, tower: VistaPagoda): void {
  const { at, tiers, radius: r, tierHeight: h, isAlternate } = tower;
  const roof = isAlternate ? 'alternateRoof' : 'roof';
  const rows: PieceRow<Role>[] = [
    { list: 'base', shape: 'cylinder', sizes: [1.22 * r, 1.42 * r, 2.6, 8], at: [0, 1.3, 0] },
  ];
  let y = 2.6;
  for (let tier = 0; tier < tiers; tier += 1) {
    // Dividing by the number of tiers keeps the slimmest tier above 0.48 of the full radius,
    // however many there are. Five tiers give 1, 0.896, 0.792, 0.688 and 0.584.
    const taper = 1 - (0.52 / tiers) * tier;
    const u = r * taper;
    const middle = [0, y + h / 2, 0] as const;
    // Halfway up, the wall's radius is 0.81 u, so the window band at 0.82 u shows just outside it.
    rows.push(
      { list: 'wall', shape: 'cylinder', sizes: [0.78 * u, 0.84 * u, h, 8], at: middle },
      { list: 'window', shape: 'cylinder', sizes: [0.82 * u, 0.82 * u, 0.42 * h, 8], at: middle },
      {
        list: roof,
        shape: 'eavesRoof',
        sizes: [1.44 * u, 0.72 * h, 8, 0.55 * taper],
        at: [0, y + 0.94 * h, 0],
      },
    );
    // More than one tier height, so that the next wall starts 0.2 h above the point where this
    // roof is placed.
    y += 1.14 * h;
  }
  rows.push({ list: 'trim', shape: 'cone', sizes: [0.58, 4, 6], at: [0, y + 2.4, 0] });
  // The rows are written around the tower's own origin and moved to their place in one step here.
  writePieces(rows, lists, placedAt(...at));
}

function addVistaTwoStoreyHall(lists: Lists, { at, width: w, depth: d, isAlternate }: VistaHall): void {
  const roof = isAlternate ? 'alternateRoof' : 'roof';
  // Only width and depth scale; the heights are fixed and overlap slightly to leave no gaps. The
  // lower wall spans 2.4 to 7.2 and its roof sits at 7.1; the upper wall spans 9.6 to 13 and its
  // roof sits at 12.9. The window box is narrower than the wall but 4% deeper, so it shows at the
  // front and back and stays hidden at the ends.
  const rows: PieceRow<Role>[] = [
    { list: 'base', shape: 'box', sizes: [1.22 * w, 2.4, 1.22 * d], at: [0, 1.2, 0] },
    { list: 'wall', shape: 'box', sizes: [w, 4.8, d], at: [0, 4.8, 0] },
    { list: 'window', shape: 'box', sizes: [0.74 * w, 2.6, 1.04 * d], at: [0, 4.8, 0] },
    { list: roof, shape: 'hallRoof', sizes: [1.38 * w, 1.42 * d, 3.2, 1.28, 1.15], at: [0, 7.1, 0] },
    { list: 'wall', shape: 'box', sizes: [0.68 * w, 3.4, 0.68 * d], at: [0, 11.3, 0] },
    { list: roof, shape: 'hallRoof', sizes: [1.02 * w, 1.04 * d, 2.9, 1.28, 1.05], at: [0, 12.9, 0] },
  ];
  writePieces(rows, lists, placedAt(...at));
}

/** Position along x, height, position along z, and size. */
const PUFFS = [
  [-46, -9, 26, 2.2],
  [-18, -13, 38, 2.6],
  [16, -12, 40, 2.4],
  [48, -8, 24, 2.3],
  [-80, -5, -6, 2.4],
  [82, -4, -8, 2.6],
  [-30, 6, -42, 1.8],
  [34, 8, -44, 1.9],
  [-8, -2, -50, 2.4],
] as const;

function cloudsAtTheFoot(): RealmPart[] {
  // Packed once and shared by all puffs, since `PartHanger` creates one geometry per packed
  // object.
  const shape = packGeometry(createCloudPuffGeo());
  return PUFFS.map(([x, y, z, scale]) => {
    // The x position doubles as the rotation in radians. It differs for every puff, so the
    // repeated shape is seen from different sides.
    return { look: 'volumetricCloudMat', shape, at: [x, y, z], turn: [0, x, 0], scale };
  });
}
