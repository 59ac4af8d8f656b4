import type { BufferGeometry, Group } from 'three';
import { buildCrystalShardGeometry, buildStoneShardGeometry } from '#client/assets/fallback/debris-shards';
import { type FigureSide, glowing, matte } from '#client/assets/fallback/figure-palette';
import {
  type FigureLibrary,
  FigureSculptor,
  figureMesh,
  type Placement,
  type Surface,
  type Triple,
} from '#client/assets/fallback/figure-sculptor';
import { boulder, cylinder, ring, sweptRoof } from '#client/assets/fallback/solids';
import { ensureStandardSockets } from '#client/assets/model-sockets';

type RuinKind = 'turret' | 'inhibitor' | 'nexus';

export function buildTurretRuinFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  return buildRuin(root, { kind: 'turret', side }, library);
}

export function buildInhibitorRuinFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  return buildRuin(root, { kind: 'inhibitor', side }, library);
}

export function buildNexusRuinFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  return buildRuin(root, { kind: 'nexus', side }, library);
}

/** What is left of a fallen structure: a broken stump, scattered stone and embers of its crystal. */
function buildRuin(root: Group, look: { kind: RuinKind; side: FigureSide }, library: FigureLibrary): Group {
  const { kind, side } = look;
  const isBlue = side === 'blue';
  const geometry = library.get(`ruin:${kind}:${isBlue}`, () => {
    const sculptor = new FigureSculptor();
    const surfaces = ruinSurfaces(kind, isBlue);
    for (const part of RUINS[kind].parts) sculptor.add(part.solid(), surfaces[part.surface], part);
    for (const [index, [at, scale, turn, shard]] of RUINS[kind].shards.entries()) {
      const isCrystal = shard === 'crystal';
      const solid = isCrystal ? buildCrystalShardGeometry() : buildStoneShardGeometry();
      const isGilt = kind === 'inhibitor' ? index === 4 : index % 3 === 0;
      const surface = isCrystal ? 'ember' : isGilt ? 'gilt' : 'rubble';
      sculptor.add(solid, surfaces[surface], { at, scale, turn });
    }
    return sculptor.build(0.9);
  });
  root.add(figureMesh('ruin', geometry));
  ensureStandardSockets(root, RUINS[kind].height);
  return root;
}

interface RuinSurfaces {
  /** Shattered roofs and pillars. */
  tile: Surface;
  stone: Surface;
  rubble: Surface;
  gilt: Surface;
  ember: Surface;
}

function ruinSurfaces(kind: RuinKind, isBlue: boolean): RuinSurfaces {
  const emberGlow = { turret: 0.65, inhibitor: 0.75, nexus: 0.9 }[kind];
  return {
    tile: { color: isBlue ? 0x1c7a74 : 0x8f2a22, roughness: 0.55, metalness: 0.15 },
    stone: matte(isBlue ? 0x76817a : 0x57454a, 0.87),
    rubble: matte(isBlue ? 0x505c57 : 0x6b4a46, 0.92),
    gilt: { color: isBlue ? 0xdfb658 : 0xdfb45e, roughness: 0.45, metalness: 0.42 },
    ember: glowing(isBlue ? 0x4ef2f0 : 0xff541c, emberGlow),
  };
}

function brokenRoof(radius: number): BufferGeometry {
  return sweptRoof({ sides: 8, innerRadius: 0.3, outerRadius: radius, height: 0.42, lift: 0.2 });
}

interface RuinPart extends Placement {
  solid: () => BufferGeometry;
  surface: keyof RuinSurfaces;
}

type ShardRow = readonly [at: Triple, scale: Triple, turn: Triple, shard: 'stone' | 'crystal'];

const TURN = Math.PI;

const RUINS: Readonly<Record<RuinKind, { height: number; parts: RuinPart[]; shards: ShardRow[] }>> = {
  turret: {
    height: 1.8,
    parts: [
      { solid: () => cylinder(1.38, 1.62, 0.42, 8), surface: 'stone', at: [0, 0.21, 0] },
      {
        solid: () => cylinder(0.68, 0.98, 1.15, 7),
        surface: 'stone',
        at: [0.08, 0.82, -0.06],
        turn: [0.14, 0.4, -0.18],
      },
      { solid: () => boulder(0.32), surface: 'ember', at: [-0.08, 0.62, 0.12], scale: [1.2, 0.55, 1.1] },
      { solid: () => ring(0.86, 0.08), surface: 'gilt', at: [0.35, 0.48, 0.38], turn: [1.18, 0.35, -0.42] },
      { solid: () => brokenRoof(1.1), surface: 'tile', at: [-0.5, 0.5, 0.62], turn: [0.75, 0.5, 0.35] },
      {
        solid: () => cylinder(0.14, 0.17, 1.2, 7),
        surface: 'rubble',
        at: [0.85, 0.5, -0.5],
        turn: [0.4, 0, -1.15],
      },
      {
        solid: () => cylinder(0.13, 0.15, 0.8, 7),
        surface: 'rubble',
        at: [-0.75, 0.78, -0.55],
        turn: [0.2, 0, 0.15],
      },
    ],
    shards: [
      [[1.15, 0.18, 0.55], [3.2, 2.8, 2.8], [0.2, 0.5, -0.3], 'stone'],
      [[-1.08, 0.2, 0.72], [2.9, 3.1, 3], [-0.25, 1.2, 0.22], 'stone'],
      [[0.45, 0.16, -1.18], [3.6, 2.4, 2.9], [0.18, -0.6, 0.34], 'stone'],
      [[-0.86, 0.22, -0.82], [3.3, 3.4, 3.2], [-0.32, 0.9, -0.28], 'stone'],
      [[0.82, 0.12, -0.45], [2.6, 2, 2.5], [0.12, 2.1, 0.15], 'stone'],
      [[-0.32, 0.14, 1.12], [3, 2.1, 2.4], [-0.15, -1.3, 0.24], 'stone'],
    ],
  },
  inhibitor: {
    height: 1.15,
    parts: [
      { solid: () => cylinder(1.42, 1.68, 0.38, 8), surface: 'stone', at: [0, 0.19, 0] },
      { solid: () => cylinder(0.88, 0.65, 0.16, 8), surface: 'rubble', at: [0, 0.36, 0] },
      { solid: () => boulder(0.42), surface: 'ember', at: [0, 0.44, 0], scale: [1.25, 0.42, 1.25] },
      {
        solid: () => cylinder(0.11, 0.14, 0.5, 7),
        surface: 'tile',
        at: [0.82, 0.6, 0.8],
        turn: [0.25, 0, -0.2],
      },
      {
        solid: () => cylinder(0.11, 0.14, 0.9, 7),
        surface: 'tile',
        at: [-0.9, 0.5, 0.2],
        turn: [1.3, 0.4, 0.3],
      },
    ],
    shards: [
      [[0.72, 0.46, 0.42], [3.2, 4, 3.2], [0.42, 0.6, -0.55], 'crystal'],
      [[-0.68, 0.42, 0.54], [2.9, 3.5, 2.9], [-0.48, 1.3, 0.38], 'crystal'],
      [[0.18, 0.4, -0.78], [3.4, 3.2, 3.2], [0.52, -0.8, 0.25], 'crystal'],
      [[-1.02, 0.18, -0.48], [3.1, 2.8, 3], [-0.22, 0.9, -0.28], 'stone'],
      [[1.08, 0.17, -0.46], [3.4, 2.5, 2.8], [0.18, -0.5, 0.3], 'stone'],
      [[0.05, 0.16, 1.12], [3.2, 2.2, 2.7], [0.14, 1.9, -0.18], 'stone'],
    ],
  },
  nexus: {
    height: 1.65,
    parts: [
      { solid: () => cylinder(2.15, 2.55, 0.52, 12), surface: 'stone', at: [0, 0.26, 0] },
      {
        solid: () => cylinder(0.95, 1.38, 0.82, 8),
        surface: 'stone',
        at: [-0.12, 0.72, 0.1],
        turn: [0.18, 0.5, -0.22],
      },
      { solid: () => boulder(0.68), surface: 'ember', at: [0.15, 0.68, -0.08], scale: [1.35, 0.46, 1.25] },
      {
        solid: () => ring(1.45, 0.13, 1.45 * TURN),
        surface: 'gilt',
        at: [0.45, 0.56, 0.42],
        turn: [1.24, 0.35, -0.52],
      },
      {
        solid: () => ring(1.18, 0.11, 1.15 * TURN),
        surface: 'gilt',
        at: [-0.68, 0.44, -0.55],
        turn: [1.38, -0.6, 0.85],
      },
      { solid: () => brokenRoof(0.95), surface: 'tile', at: [1.35, 0.62, -0.6], turn: [-0.6, 0.4, -0.5] },
      { solid: () => brokenRoof(0.8), surface: 'tile', at: [-1.3, 0.6, 0.85], turn: [0.7, 0.2, 0.45] },
      {
        solid: () => cylinder(0.2, 0.25, 1.1, 7),
        surface: 'rubble',
        at: [-1.45, 0.95, -0.8],
        turn: [0.1, 0, 0.12],
      },
      {
        solid: () => cylinder(0.2, 0.25, 1.5, 7),
        surface: 'rubble',
        at: [0.5, 0.66, 1.35],
        turn: [0.2, 0.5, 1.4],
      },
    ],
    shards: [
      [[1.55, 0.24, 0.78], [4.2, 3.4, 3.6], [0.22, 0.4, -0.35], 'stone'],
      [[-1.48, 0.26, 0.92], [3.8, 3.8, 3.8], [-0.28, 1.1, 0.24], 'stone'],
      [[0.62, 0.22, -1.62], [4.5, 3, 3.5], [0.2, -0.7, 0.38], 'stone'],
      [[-1.18, 0.28, -1.16], [4, 4, 3.9], [-0.34, 0.8, -0.26], 'stone'],
      [[0.95, 0.54, -0.38], [4, 4.8, 4], [0.48, 0.5, -0.45], 'crystal'],
      [[-0.84, 0.48, 0.58], [3.8, 4.4, 3.8], [-0.52, -0.9, 0.42], 'crystal'],
      [[0.12, 0.2, 1.56], [3.8, 2.8, 3.2], [0.16, -1.4, 0.22], 'stone'],
      [[-0.22, 0.5, -0.92], [3.6, 4, 3.5], [0.44, 1.7, 0.35], 'crystal'],
    ],
  },
};
