/*
 * Builds the scenery around the battlefield and sorts it into eight sections by compass direction
 * from the centre of the realm. The tables further down say what stands where;
 * buildCloudTopPerimeter walks through them, asks for the lists of the section that a position
 * falls in, and lets the piece builders add geometry there. A section's compound is opened on
 * first use and shared by whatever lands in it later. At the end each compound becomes one child
 * part of the perimeter.
 */
import type { Vector3Tuple } from 'three';
import { SCENE_MAP_EXTENT_M as W } from '#client/platform/scene-coordinates';
import { buildPaifangArchGeos } from '#client/scenery/sky-realm/pieces/archway';
import { type BalustradeRun, buildBalustradeWallGeos } from '#client/scenery/sky-realm/pieces/balustrade';
import { buildSaggingChainGeos } from '#client/scenery/sky-realm/pieces/chain';
import { buildOctagonalPavilionGeos } from '#client/scenery/sky-realm/pieces/pavilion';
import { Compound, type RealmPart, type SculptingRules } from '#client/scenery/sky-realm/realm-parts';
import { PERIMETER, pointOf, SKY_REALM_CENTER } from '#client/scenery/sky-realm/realm-places';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { createFloatingPeakGeo } from '#client/scenery/sky-realm/shapes/floating-rock';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

/**
 * Derived from openCompound, so a list added there can be used by the rows without further
 * changes.
 */
type Lists = ReturnType<typeof openCompound>['lists'];
type Row = PieceRow<keyof Lists>;

/**
 * Terraces, railings, gates and pavilions along the edge of the battlefield, and shrines on islands that are
 * chained to it.
 */
export function buildCloudTopPerimeter({ cliffStyle }: SculptingRules): RealmPart {
  const stretches = new Map<number, ReturnType<typeof openCompound>>();
  /** The lists for one section of the edge, so that sections outside the view need not be drawn. */
  const listsAt = (x: number, z: number): Lists => {
    // Rounds the direction to the nearest 45 degrees. The result runs from -4 to 4, and the mask
    // wraps it to 0 to 7, so that -4 and 4, both pointing toward -x, become the same section. A
    // bearing of 220 degrees arrives as -140, rounds to -3 and gives section 5.
    const stretch =
      Math.round((4 / Math.PI) * Math.atan2(z - SKY_REALM_CENTER.z, x - SKY_REALM_CENTER.x)) & 7;
    let compound = stretches.get(stretch);
    if (!compound) {
      compound = openCompound();
      stretches.set(stretch, compound);
    }
    return compound.lists;
  };
  // The rock goes to the section of its own centre, even where it reaches into the next one.
  const addRock = ([x, y, z]: Readonly<Vector3Tuple>, { seed, radius, depth, warmth = 0 }: Rock) => {
    const rock = createFloatingPeakGeo(seed, radius, depth, warmth, false, cliffStyle);
    listsAt(x, z).cliff.add(rock, placedAt(x, y, z));
  };

  // Written one at a time, because the ledges lie on different sides and need different sections.
  for (const ledge of LEDGES) writePieces([ledge], listsAt(ledge.at[0], ledge.at[2]));
  // The start of a run picks the section for its whole length.
  for (const run of BALUSTRADES) buildBalustradeWallGeos(listsAt(...run.from), run);
  addRock([74, -3.2, -158], { seed: 301.2, radius: 14.5, depth: 26 });
  // These rows already hold scene positions, so no placement is passed; the point only picks the
  // section.
  writePieces(FAR_TERRACE, listsAt(74, -158));

  for (const { rock, rockAt, at, yaw, isRed } of ARCHES) {
    addRock(rockAt, rock);
    // The section comes from the arch, not from its rock, whose centre lies a little farther out.
    buildPaifangArchGeos(roofed(listsAt(at[0], at[2]), isRed), placedAt(...at, yaw, 0.92));
  }
  for (const { at, scale, isRed = false, seed } of PAVILIONS) {
    const [x, y, z] = at;
    // The island grows with its pavilion: a scale of 1.06 gives a radius of 9.75 and a depth of
    // 25.4, with the rock placed 1.7 below the pavilion.
    const rock = { seed, radius: 9.2 * scale, depth: 24 * scale, warmth: isRed ? 0.25 : 0 };
    addRock([x, y - 1.6 * scale, z], rock);
    buildOctagonalPavilionGeos(roofed(listsAt(x, z), isRed), { at, scale, isRed });
  }
  for (const [x, y, z] of CORNER_GATES) {
    // One quarter turn of 45 degrees serves both gates, since their corners are at opposite ends
    // of the same diagonal.
    writePieces(CORNER_GATE, listsAt(x, z), placedAt(x, y, z, Math.PI / 4));
  }
  for (const [index, island] of SHRINES.entries()) {
    const { radius, depth, isRed = false } = island;
    const { x, z } = pointOf(island);
    // The seed depends on the place in the table, from 600 for the first island to 761.7 for the
    // eighth. Reordering SHRINES therefore changes the rocks.
    addRock([x, island.height, z], { seed: 600 + 23.1 * index, radius, depth, warmth: isRed ? 0.3 : 0 });
    raiseShrine(island, listsAt(x, z));
  }
  // A section in which nothing was placed has no compound, and so adds no part.
  return { name: PERIMETER, parts: [...stretches.values()].map((stretch) => ({ parts: stretch.toParts() })) };
}

/**
 * Adds a `roof` list for builders that don't know about teams. The copy is shallow, so whatever
 * they add to `roof` still ends up in the section's own red or emerald list.
 */
function roofed(lists: Lists, isRed: boolean) {
  return { ...lists, roof: isRed ? lists.redRoof : lists.emeraldRoof };
}

/**
 * The keys are the names that rows use in `list`. Gold and chain share a material but remain
 * separate lists.
 */
function openCompound() {
  return new Compound({
    cliff: 'cliffRockMat',
    jade: 'whiteJadeMat',
    wall: 'celadonWallMat',
    pillar: 'cinnabarPillarMat',
    emeraldRoof: 'emeraldTileMat',
    redRoof: 'vermilionTileMat',
    gold: 'goldTrimMat',
    chain: 'goldTrimMat',
    lantern: 'warmWindowMat',
    spirit: 'spiritCyanMat',
    trunk: 'trunkMat',
    foliage: 'foliageMat',
  });
}

/**
 * Shape of a floating rock. Warmth is 0 unless given; the red places pass 0.22 to 0.3.
 */
interface Rock {
  seed: number;
  radius: number;
  depth: number;
  warmth?: number;
}

/** Height of the top, and sizes along x and z. */
const LEDGES = (
  [
    [[-6.2, -0.72, -96], 11.6, 108],
    [[60, -0.72, -152.8], 102, 10],
    [[154.6, -0.72, -60], 11.2, 102],
    [[94, -1.65, 6.2], 92, 11],
  ] as const
).map(([[x, top, z], sizeX, sizeZ]) => {
  // Boxes are positioned by their centre, so half the height of 7.5 is taken off the top: a top at
  // -0.72 puts the centre at -4.47.
  const row = { list: 'cliff', shape: 'box', sizes: [sizeX, 7.5, sizeZ], tint: 0x357d76 } as const;
  return { ...row, at: [x, top - 3.75, z] as const };
});

const ARCHES: readonly { rock: Rock; rockAt: Vector3Tuple; at: Vector3Tuple; yaw: number; isRed: boolean }[] =
  [
    {
      rock: { seed: 311.7, radius: 11.5, depth: 25 },
      rockAt: [-12.5, -2.8, -62],
      at: [-11.2, -0.6, -62],
      yaw: Math.PI / 2,
      isRed: false,
    },
    {
      rock: { seed: 323.4, radius: 11.5, depth: 25, warmth: 0.22 },
      rockAt: [161, -2.8, -93],
      at: [159.8, -0.6, -93],
      yaw: -Math.PI / 2,
      isRed: true,
    },
  ];

/**
 * The gaps are left for what stands on the edge. On the side at x = -8.6, the gap from -104.5 to
 * -89.5 is centred on the pavilion at z = -97, and at x = 157.2 the gap from -101 to -85 on the
 * arch at -93. Move such a piece and its railings together.
 */
const BALUSTRADES: readonly BalustradeRun[] = [
  { from: [12, -152.5], to: [16, -152.5], y: -0.35 },
  { from: [28.5, -152.5], to: [58, -152.5], y: -0.35 },
  { from: [90, -152.5], to: [105.5, -152.5], y: -0.35 },
  { from: [-8.6, -141], to: [-8.6, -104.5], y: -0.45 },
  { from: [-8.6, -89.5], to: [-8.6, -70.5], y: -0.45 },
  { from: [157.2, -105], to: [157.2, -101], y: -0.45 },
  { from: [157.2, -85], to: [157.2, -67.5], y: -0.45 },
  { from: [157.2, -52.5], to: [157.2, -18], y: -0.45 },
  { from: [54, 10.6], to: [86, 10.6], y: -1.75, isLow: true },
  { from: [100, 10.6], to: [134, 10.6], y: -1.75, isLow: true },
];

/**
 * The second copy lands at x = 59.8 + 28.4 = 88.2, so the pair is even about the terrace's middle
 * at 74.
 */
const PEDESTALS = { times: 2, step: [28.4, 0, 0] } as const;

/** A platform in the middle of the far edge, with steps down toward the clouds. */
const FAR_TERRACE: Row[] = [
  { list: 'jade', shape: 'box', sizes: [30, 1.4, 7.6], at: [74, -1, -156.2] },
  { list: 'gold', shape: 'box', sizes: [30.6, 0.36, 8], at: [74, -0.25, -156.2] },
  { list: 'jade', shape: 'box', sizes: [1.4, 1.8, 1.4], at: [59.8, 0.5, -158.8], repeat: PEDESTALS },
  {
    list: 'lantern',
    shape: 'cylinder',
    sizes: [0.45, 0.38, 0.95, 8],
    at: [59.8, 1.85, -158.8],
    repeat: PEDESTALS,
  },
  { list: 'gold', shape: 'cone', sizes: [0.85, 0.55, 8], at: [59.8, 2.55, -158.8], repeat: PEDESTALS },
  ...[0, 1, 2, 3, 4].map((k): Row => {
    // Each step is 1.05 lower and 2.1 farther out than the last. With a depth of 2.2 they overlap
    // by 0.1 seen from above, which hides the gaps. The fifth is at y = -5.1, z = -169.6.
    const at = [74, -0.9 - 1.05 * k, -161.2 - 2.1 * k] as const;
    return { list: 'jade', shape: 'box', sizes: [9.6 - 0.4 * k, 0.85, 2.2], at };
  }),
];

const PAVILIONS: readonly { at: Vector3Tuple; scale: number; isRed?: boolean; seed: number }[] = [
  { at: [-13.2, -0.9, -97], scale: 1.06, seed: 401.1 },
  { at: [22, -0.7, -156.5], scale: 0.96, seed: 412.3 },
  { at: [113.5, -0.7, -156.2], scale: 0.96, isRed: true, seed: 423.7 },
  { at: [161.5, -0.9, -60], scale: 1.06, isRed: true, seed: 434.9 },
  { at: [-13.2, -1.2, -152.5], scale: 0.95, seed: 446.2 },
  { at: [158, -4, 12], scale: 0.88, isRed: true, seed: 457.5 },
];

/** In the two corners that contain no base. */
const CORNER_GATES: readonly Vector3Tuple[] = [
  [-3.2, -1.4, -W - 3.1],
  [W + 3.1, -2.4, 3.2],
];

const BOTH_SIDES = { isMirrored: true };

/**
 * Relative to the middle of the gate. The mirrored pieces give it a pier at x = 6.4 and another at
 * -6.4.
 */
const CORNER_GATE: Row[] = [
  { list: 'jade', shape: 'box', sizes: [2.1, 4.8, 2.4], at: [6.4, 1.4, 0], repeat: BOTH_SIDES },
  { list: 'gold', shape: 'box', sizes: [2.4, 0.35, 2.7], at: [6.4, 3.9, 0], repeat: BOTH_SIDES },
  { list: 'spirit', shape: 'octahedron', sizes: [0.55], at: [6.4, 4.7, 0], repeat: BOTH_SIDES },
  ...[0, 1, 2, 3, 4].map((k): Row => {
    // Takes the middle of each fifth of the span, so the five blocks sit at x = -4.48 to 4.48,
    // 2.24 apart. They are 2.45 wide and so overlap. The sine lifts the middle block to 4.25,
    // against about 3.25 at the ends.
    const u = (k + 0.5) / 5;
    const at = [-5.6 + 11.2 * u, 2.8 + 1.45 * Math.sin(Math.PI * u), 0] as const;
    return { list: 'jade', shape: 'box', sizes: [2.45, 0.72, 1.85], at };
  }),
];

interface ShrineIsland {
  /** Degrees from +x toward +z, and metres from the centre of the realm. */
  angle: number;
  distance: number;
  /**
   * Height of the island's top, from which the shrine, the pine and the end of the chain are
   * measured.
   */
  height: number;
  /** Distance of the post that holds the chain. */
  anchorDistance: number;
  /**
   * Base level for the post, whose centre is 3.8 above it.
   */
  anchorHeight: number;
  radius: number;
  depth: number;
  /**
   * Picks the rows of SHRINE_PIECES that stand on the island.
   */
  shrine: keyof typeof SHRINE_PIECES;
  /**
   * Affects the rock and the pine only; the shrine's rows name their lists themselves.
   */
  isRed?: boolean;
}

/**
 * The `as const` keeps each row a tuple, so that the values unpacked below have their own types.
 * The posts stand 28 or 30 metres closer to the centre than their islands.
 */
const SHRINES: readonly ShrineIsland[] = [
  [220, 126, -4.2, 98, -5.5, 8.6, 26, 'lotus', false] as const,
  [254, 112, -4.5, 84, -4.8, 7.8, 24, 'pavilion', false] as const,
  [294, 114, -4.2, 86, -4.8, 8.2, 25, 'stele', true] as const,
  [342, 118, -5, 88, -5.5, 8, 24, 'lantern', true] as const,
  [24, 120, -5.8, 90, -5.8, 8.8, 27, 'lotus', false] as const,
  [64, 118, -8.5, 88, -7, 7.6, 24, 'lantern', false] as const,
  [118, 120, -8.2, 90, -6.8, 7.8, 24, 'stele', false] as const,
  [184, 112, -4.8, 84, -5, 8.2, 25, 'pavilion', false] as const,
].map(([angle, distance, height, anchorDistance, anchorHeight, radius, depth, shrine, isRed]) => {
  return { angle, distance, height, anchorDistance, anchorHeight, radius, depth, shrine, isRed };
});

/**
 * Puts the post, chain, pine and shrine into the lists of the island's section. The post shares
 * the island's angle, so the chain runs straight out from the centre.
 */
function raiseShrine(island: ShrineIsland, lists: Lists): void {
  const { angle, height, anchorHeight, radius, shrine, isRed } = island;
  const { x, z } = pointOf(island);
  const anchor = pointOf({ angle, distance: island.anchorDistance });
  const post = [anchor.x, anchorHeight + 3.8, anchor.z] as const;
  writePieces([{ list: 'jade', shape: 'cylinder', sizes: [0.62, 0.78, 1.8, 6], at: post }], lists);
  // The post is 1.8 high around anchorHeight + 3.8, so the chain starts 0.3 below its top at +
  // 4.7.
  buildSaggingChainGeos(lists, {
    from: [anchor.x, anchorHeight + 4.4, anchor.z],
    to: [x, height + 1.1, z],
    sag: 2.2,
    radius: 0.34,
  });
  const yaw = (angle * Math.PI) / 180;
  const out = 0.48 * radius;
  // The pine stands almost halfway to the rim, 1.2 radians round from the outward direction. The
  // chain comes in from the opposite, inward side, so the two keep apart.
  const at = [x + out * Math.cos(yaw + 1.2), height + 0.5, z + out * Math.sin(yaw + 1.2)] as const;
  buildCliffPineGeos({ at, scale: 0.85, yaw, colour: isRed ? 0xd98456 : 0x3b9b88 }, lists);
  // No yaw is passed, so the shrines aren't turned to match their island's angle.
  writePieces(SHRINE_PIECES[shrine], lists, placedAt(x, height, z));
}

/** Relative to the top of an island. */
const SHRINE_PIECES: Readonly<Record<'pavilion' | 'lotus' | 'stele' | 'lantern', Row[]>> = {
  pavilion: [
    { list: 'jade', shape: 'cylinder', sizes: [3.2, 3.6, 1, 6], at: [0, 0.9, 0] },
    {
      list: 'pillar',
      shape: 'cylinder',
      sizes: [0.18, 0.21, 3, 6],
      at: [0, 2.8, 0],
      repeat: { times: 6, ring: 2.2 },
    },
    { list: 'emeraldRoof', shape: 'eavesRoof', sizes: [3.9, 2.2, 6, 0.55], at: [0, 4.3, 0] },
    { list: 'lantern', shape: 'octahedron', sizes: [0.45], at: [0, 2.8, 0] },
  ],
  lotus: [
    { list: 'jade', shape: 'lotusRing', sizes: [0.9, 3.2, 1.5, 8, 1.6, 0.3], at: [0, 0.9, 0] },
    { list: 'spirit', shape: 'octahedron', sizes: [0.95, 1], at: [0, 2.7, 0] },
  ],
  stele: [
    { list: 'jade', shape: 'cylinder', sizes: [2.6, 3, 0.9, 8], at: [0, 0.8, 0] },
    { list: 'jade', shape: 'box', sizes: [1.1, 5.2, 0.42], at: [0, 3.8, 0] },
    { list: 'spirit', shape: 'box', sizes: [0.55, 3.4, 0.5], at: [0, 3.9, 0] },
  ],
  lantern: [
    { list: 'jade', shape: 'cylinder', sizes: [2.2, 2.6, 1.1, 6], at: [0, 0.9, 0] },
    { list: 'jade', shape: 'cylinder', sizes: [0.42, 0.52, 3.4, 6], at: [0, 3, 0] },
    { list: 'lantern', shape: 'octahedron', sizes: [0.75], at: [0, 5.2, 0] },
  ],
};
