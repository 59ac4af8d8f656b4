/*
 * Turns a team into a builder for its palace. The team selects a row of FACTIONS, which holds
 * looks, colours and the halo, while the geometry in PALACE is the same for both teams. Each run
 * of the builder fills a fresh Compound from the table, the archway and the pines, and then packs
 * it into meshes. Pieces must be written before toParts is called, since it builds the lists as
 * they are at that moment.
 */
import { buildPaifangArchGeos } from '#client/scenery/sky-realm/pieces/archway';
import { Compound, type RealmLook } from '#client/scenery/sky-realm/realm-parts';
import {
  addSanctuaryTwinWaterfalls,
  floatingPeak,
  type SanctuaryBuilder,
  sanctuaryHalo,
} from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildCliffPineGeos } from '#client/scenery/sky-realm/shapes/cliff-pine';
import { type PieceRow, placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';
import type { PlayTeam } from '#core/model/basics';

type Role = 'stone' | 'wall' | 'pillar' | 'roof' | 'trim' | 'window' | 'glow' | 'trunk' | 'foliage';

/** The palace of a team: a two-storey hall behind an archway, between two towers with lanterns. */
export function buildFactionSkyPalace(faction: PlayTeam): SanctuaryBuilder {
  const { name, looks, warmth, pine, halo, haloSpeed } = FACTIONS[faction];
  return (rules, seed) => {
    // Roles with equal looks share a list. Blue uses goldTrimMat for both pillar and trim, so its
    // nine roles give eight meshes; the red roles have nine different looks and give nine.
    const palace = new Compound<Role>(looks);
    const { lists } = palace;
    writePieces(PALACE, lists);
    // The archway has its own names for its lists. These are further references to the palace's
    // lists, not copies, so the arch adds no mesh of its own.
    const arch = { ...lists, jade: lists.stone, gold: lists.trim, lantern: lists.window };
    // Stands over the foot of the stair, whose first step is at z = 19 in PALACE. Move the two
    // together.
    buildPaifangArchGeos(arch, placedAt(0, 2.6, 18.8, 0, 0.86));
    // Multiplying both x and yaw by the side makes the left pines mirror the right ones.
    for (const side of [-1, 1]) {
      buildCliffPineGeos({ at: [25 * side, 2.4, -6.5], scale: 1.45, yaw: 0.8 * side, colour: pine }, lists);
      const back = [16.5 * side, 2.8, -15.5] as const;
      buildCliffPineGeos({ at: back, scale: 1.25, yaw: -1.2 * side, colour: pine }, lists);
    }
    // The waterfalls at x = ±29.5 and z = 19.5 are about 35.4 from the centre, just beyond the
    // rock's radius of 35. A change of radius needs new values there too.
    return {
      name,
      parts: [
        floatingPeak(rules, { seed, radius: 35, depth: 72, warmth, isPlateau: true }),
        ...palace.toParts(),
        sanctuaryHalo(halo, 54, [0, 23, -15.5], haloSpeed),
        ...addSanctuaryTwinWaterfalls({
          halfSpan: 29.5,
          y: 0.5,
          z: 19.5,
          width: 7.6,
          height: 80,
          mistY: -38,
        }),
      ],
    };
  };
}

/**
 * Must stay above FACTIONS, which spreads it while the module loads. Together with a team's own
 * entries it has to cover every Role, or the Record type does not compile.
 */
const SHARED_LOOKS = {
  wall: 'celadonWallMat',
  trim: 'goldTrimMat',
  window: 'warmWindowMat',
  trunk: 'trunkMat',
  foliage: 'foliageMat',
} as const;

interface Faction {
  name: string;
  looks: Record<Role, RealmLook>;
  warmth: number;
  /** Colour of the pines. */
  pine: number;
  halo: RealmLook;
  /**
   * The sign is the direction of rotation. At 0.18 a full turn takes 2π / 0.18, about 35 seconds,
   * and red's -0.18 turns the other way at the same pace.
   */
  haloSpeed: number;
}

const FACTIONS: Readonly<Record<PlayTeam, Faction>> = {
  blue: {
    name: 'TianTingGrandPalace',
    looks: {
      ...SHARED_LOOKS,
      stone: 'whiteJadeMat',
      pillar: 'goldTrimMat',
      roof: 'emeraldTileMat',
      glow: 'spiritCyanMat',
    },
    warmth: 0,
    pine: 0x3b9b88,
    halo: 'haloRingMatBlue',
    haloSpeed: 0.18,
  },
  red: {
    name: 'YaoMengDanxiaPalace',
    looks: {
      ...SHARED_LOOKS,
      stone: 'danxiaStoneMat',
      pillar: 'cinnabarPillarMat',
      roof: 'vermilionTileMat',
      glow: 'spiritGoldMat',
    },
    warmth: 0.52,
    pine: 0xd98658,
    halo: 'haloRingMatRed',
    haloSpeed: -0.18,
  },
};

const BOTH_SIDES = { isMirrored: true };

/**
 * Heights are those of a piece's centre, so each level depends on the one below: the first terrace
 * is 2.8 high at y = 1.4 and ends at 2.8, where the second, 2.4 high at y = 4, begins. Repeated
 * rows are laid out symmetrically by hand: the pillars run from -8.55 in six steps of 2.85 to
 * 8.55. Change the start along with the count or the step.
 */
const PALACE: PieceRow<Role>[] = [
  // Terraces and stair
  { list: 'stone', shape: 'cylinder', sizes: [27, 30, 2.8, 8], at: [0, 1.4, 0] },
  { list: 'stone', shape: 'cylinder', sizes: [20.5, 22.8, 2.4, 8], at: [0, 4, 0] },
  { list: 'stone', shape: 'box', sizes: [22.5, 2.2, 15.5], at: [0, 6.2, -2] },
  {
    list: 'stone',
    shape: 'box',
    sizes: [8, 0.95, 2.4],
    at: [0, 0.8, 19],
    repeat: { times: 6, step: [0, 1.05, -2.2] },
  },
  // Hall
  { list: 'wall', shape: 'box', sizes: [18.6, 6, 11.8], at: [0, 10.2, -2] },
  {
    list: 'pillar',
    shape: 'cylinder',
    sizes: [0.45, 0.52, 6.2, 8],
    at: [-8.55, 10.2, 4.4],
    repeat: { times: 7, step: [2.85, 0, 0] },
  },
  { list: 'window', shape: 'box', sizes: [4.8, 4.8, 0.7], at: [0, 9.7, 4] },
  { list: 'roof', shape: 'hallRoof', sizes: [24.6, 16, 4, 1.26, 1.32], at: [0, 13.1, -2] },
  { list: 'wall', shape: 'box', sizes: [13.2, 4.5, 8.2], at: [0, 18, -2] },
  { list: 'window', shape: 'box', sizes: [8.2, 2.5, 8.5], at: [0, 18, -2] },
  {
    list: 'trim',
    shape: 'box',
    sizes: [0.28, 2.7, 8.75],
    at: [-3.3, 18, -2],
    repeat: { times: 5, step: [1.65, 0, 0] },
  },
  { list: 'roof', shape: 'hallRoof', sizes: [18.4, 12, 3.8, 1.27, 1.2], at: [0, 20.1, -2] },
  { list: 'trim', shape: 'box', sizes: [11.4, 0.65, 0.65], at: [0, 23.8, -2] },
  // Crown
  { list: 'wall', shape: 'cylinder', sizes: [4, 4.5, 3.2, 8], at: [0, 24.8, -2] },
  { list: 'roof', shape: 'eavesRoof', sizes: [6.6, 4.4, 8, 1.08], at: [0, 26.3, -2] },
  { list: 'trim', shape: 'cone', sizes: [0.88, 5, 6], at: [0, 32.8, -2] },
  { list: 'glow', shape: 'octahedron', sizes: [1.15], at: [0, 35.8, -2] },
  // Lantern towers, and the arched ways that join them to the hall
  { list: 'stone', shape: 'cylinder', sizes: [4.8, 5.6, 2.8, 8], at: [19.5, 4, 4.6], repeat: BOTH_SIDES },
  {
    list: 'stone',
    shape: 'cylinder',
    sizes: [0.3, 0.34, 5.2, 6],
    at: [19.5, 7.8, 4.6],
    repeat: { times: 6, ring: 3.4, ...BOTH_SIDES },
  },
  { list: 'roof', shape: 'eavesRoof', sizes: [6, 3.1, 8, 0.8], at: [19.5, 10.2, 4.6], repeat: BOTH_SIDES },
  { list: 'roof', shape: 'eavesRoof', sizes: [4, 2.7, 8, 0.66], at: [19.5, 13.8, 4.6], repeat: BOTH_SIDES },
  { list: 'trim', shape: 'cone', sizes: [0.5, 2.6, 6], at: [19.5, 17.6, 4.6], repeat: BOTH_SIDES },
  { list: 'window', shape: 'octahedron', sizes: [0.85], at: [19.5, 7.8, 4.6], repeat: BOTH_SIDES },
  ...[0, 1, 2, 3, 4].map((k): PieceRow<Role> => {
    // The middle of each fifth of the way: 0.1, 0.3, 0.5, 0.7 and 0.9. The divisor must equal the
    // number of blocks.
    const q = (k + 0.5) / 5;
    // The sine lifts the middle of the way and leaves its ends low. Block 2 has q = 0.5 and lies
    // at [13.7, 6.4, 3]. Blocks are 1.68 apart in x but 2.4 wide, so they overlap and leave no
    // gaps.
    const at = [9.5 + 8.4 * q, 4.8 + 1.6 * Math.sin(Math.PI * q), 1.6 + 2.8 * q] as const;
    return { list: 'stone', shape: 'box', sizes: [2.4, 0.78, 2.9], at, repeat: BOTH_SIDES };
  }),
];
