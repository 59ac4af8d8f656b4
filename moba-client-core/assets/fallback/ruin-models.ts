/*
 * Builds the remains of three kinds of buildings. The exported functions differ only in shape
 * name, socket height and strength of the embers; `buildRuin` does the rest with colours for the
 * side.
 */
import type { Group } from 'three';
import { type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import { type FigureSide, glowing, matte, metal } from '#client/assets/fallback/figure-palette';
import type { SurfacesByName } from '#client/assets/fallback/packed-shape';
import { ensureStandardSockets } from '#client/assets/model-sockets';

export function buildTurretRuinFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  return buildRuin(root, { name: 'turret', height: 1.8, emberGlow: 0.65, side }, library);
}

export function buildInhibitorRuinFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  return buildRuin(root, { name: 'inhibitor', height: 1.15, emberGlow: 0.75, side }, library);
}

export function buildNexusRuinFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  return buildRuin(root, { name: 'nexus', height: 1.65, emberGlow: 0.9, side }, library);
}

/**
 * `name` selects the shape. `height` only places the sockets and does not scale the mesh.
 */
interface Ruin {
  name: string;
  height: number;
  emberGlow: number;
  side: FigureSide;
}

function buildRuin(root: Group, { name, height, emberGlow, side }: Ruin, library: FigureLibrary): Group {
  // Any side but blue, neutral included, gets the red colours.
  const isBlue = side === 'blue';
  const dress = (): SurfacesByName => ({
    stone: matte(isBlue ? 0x8b958c : 0x57454a, 0.87),
    rubble: matte(isBlue ? 0x5f6c67 : 0x6b4a46, 0.92),
    tile: matte(isBlue ? 0x1c7a74 : 0x8f2a22, 0.55),
    gilt: metal(0xb8924a, 0.45),
    ember: glowing(isBlue ? 0x1fb4c8 : 0xff4414, emberGlow),
  });
  // The colour key uses the same test as `dress`, so neutral and red share one. `emberGlow` needs
  // no key, because it is fixed for each name.
  root.add(figureMesh('ruin', library.get(`ruins/${name}`, isBlue ? 'blue' : 'red', dress)));
  ensureStandardSockets(root, height);
  return root;
}
