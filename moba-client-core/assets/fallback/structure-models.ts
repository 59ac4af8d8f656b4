import type { Group, Mesh } from 'three';
import { type FigureGeometry, type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import { blend, type FigureSide, glowing, matte, metal } from '#client/assets/fallback/figure-palette';
import type { SurfacesByName } from '#client/assets/fallback/packed-shape';
import { ensureStandardSockets } from '#client/assets/model-sockets';

/** A pagoda of white stone and jade tiles for blue, and of black stone and cinnabar tiles for red. */
export function buildTurretFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  root.add(figureMesh('turret_tower', structureShape('turret', side, library)));
  const color = side === 'blue' ? 0x2fa4d6 : 0xff3d2b;
  root.add(floatingCrystal('turret', { color, glow: 1.8, y: 4.65 }, library));
  // Socket heights follow from this number: 5.1 puts socket_overhead at 5.45, which is 0.8 above
  // the crystal's origin.
  ensureStandardSockets(root, 5.1);
  return root;
}

export function buildInhibitorFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  root.add(figureMesh('inhibitor_altar', structureShape('inhibitor', side, library)));
  const color = side === 'blue' ? 0x2fa4d6 : 0xe03828;
  root.add(floatingCrystal('inhibitor', { color, glow: 1.6, y: 1.65 }, library));
  ensureStandardSockets(root, 2.8);
  return root;
}

export function buildNexusFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  root.add(figureMesh('nexus_citadel', structureShape('nexus', side, library)));
  const halo = figureMesh('nexus_ring', structureShape('nexusRing', side, library), { receive: false });
  halo.position.y = 2.6;
  // Tilts the ring by 45 degrees. Its origin at 2.6 lies just below the crystal's at 2.75, so the
  // ring surrounds the crystal's lower half rather than its exact middle.
  halo.rotation.x = Math.PI / 4;
  root.add(halo);
  const color = side === 'blue' ? 0x2fbdf0 : 0xff3226;
  root.add(floatingCrystal('nexus', { color, glow: 2, y: 2.75 }, library));
  ensureStandardSockets(root, 4.5);
  return root;
}

function structureShape(name: string, side: FigureSide, library: FigureLibrary): FigureGeometry {
  const isBlue = side === 'blue';
  return library.get(`structures/${name}`, isBlue ? 'blue' : 'red', () => structureSurfaces(isBlue));
}

function structureSurfaces(isBlue: boolean): SurfacesByName {
  return {
    stone: matte(isBlue ? 0xc2c9bf : 0x4a3c44, 0.72),
    /** For plinths and the bands between the storeys. */
    band: matte(isBlue ? 0x7f9894 : 0x2c232c, 0.75),
    tile: { color: isBlue ? 0x16867f : 0xb02620, roughness: 0.42, metalness: 0.2 },
    trim: isBlue ? metal(0xd4a64a, 0.35) : metal(0xc9873a, 0.35),
    lamp: glowing(isBlue ? 0x7fe8e0 : 0xff7a3c, 1.3),
  };
}

function floatingCrystal(
  kind: string,
  { color, glow, y }: { color: number; glow: number; y: number },
  library: FigureLibrary,
): Mesh {
  // The key holds the colour as a decimal number but not the glow, so one kind and colour must
  // keep to one glow. A glow of 1.8 becomes 0.36 for the light and 0.54 for the paler sparkle.
  const geometry = library.get(`structures/${kind}Crystal`, `${color}`, () => ({
    light: glowing(color, glow * 0.2),
    sparkle: glowing(blend(color, 0xffffff, 0.5), glow * 0.3),
  }));
  const mesh = figureMesh(`${kind}_crystal`, geometry, { receive: false });
  mesh.position.y = y;
  return mesh;
}
