import type { Group } from 'three';
import { type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import { blend, glowing, matte } from '#client/assets/fallback/figure-palette';
import type { SurfacesByName } from '#client/assets/fallback/packed-shape';
import { ensureStandardSockets } from '#client/assets/model-sockets';

interface Species {
  /** The first species with one of its words in the monster's name or asset id is used. */
  words: readonly string[];
  /** Scales the figure and its sockets. */
  size: number;
  /** Scales only the figure, for species whose shape was made small. */
  bulk?: number;
  hide: number;
  glow: number;
  /** Several species may use the same one. */
  shape: string;
}

/** `name` is the monster's asset id, or any text that contains its species. */
export function buildMonsterFallback(
  root: Group,
  look: { name: string; scale: number },
  library: FigureLibrary,
): Group {
  const name = look.name.toLowerCase();
  const species = SPECIES.find(({ words }) => words.some((word) => name.includes(word))) ?? GOLEM;
  const geometry = library.get(`monsters/${species.shape}`, `${species.hide}`, () =>
    speciesSurfaces(species),
  );
  const mesh = figureMesh('fallback_body', geometry);
  const size = species.size * look.scale;
  mesh.scale.setScalar(size * (species.bulk ?? 1));
  root.add(mesh);
  ensureStandardSockets(root, 1.85 * size);
  return root;
}

/** The colours of the belly and of dark parts are derived from the hide. */
function speciesSurfaces({ hide, glow }: Species): SurfacesByName {
  return {
    hide: { color: hide, roughness: 0.55, metalness: 0.12 },
    belly: matte(blend(hide, 0xf0e2c0, 0.45)),
    dark: matte(blend(hide, 0x15161d, 0.55)),
    glow: glowing(glow, 0.75),
    eye: glowing(0xffd25a, 1.2),
  };
}

const GOLEM: Species = {
  words: ['golem', 'krug'],
  size: 1,
  hide: 0x6f7363,
  glow: 0x9fe07a,
  shape: 'mossGiant',
};

const SPECIES: readonly Species[] = [
  { words: ['baron'], size: 2.4, hide: 0x6b3fa0, glow: 0x5ff0d8, shape: 'hydra' },
  { words: ['herald', 'pioneer'], size: 1.7, hide: 0x5a4a9c, glow: 0xff7ad1, shape: 'siegeBeast' },
  { words: ['elder'], size: 2.1, hide: 0x1d4a48, glow: 0xffc83c, shape: 'dragon' },
  { words: ['drake_earth', 'mountain'], size: 2.1, hide: 0x8a6a45, glow: 0xffb45a, shape: 'dragon' },
  { words: ['drake_water', 'ocean'], size: 2.1, hide: 0x2f8fa0, glow: 0x7ff3ff, shape: 'dragon' },
  { words: ['drake_wind', 'cloud'], size: 2.1, hide: 0xa9c4c8, glow: 0xe8ffff, shape: 'dragon' },
  { words: ['drake_thunder'], size: 2.1, hide: 0x5a54b8, glow: 0xb9a4ff, shape: 'dragon' },
  { words: ['drake', 'dragon'], size: 2.1, hide: 0xd47a2a, glow: 0xff5a2a, shape: 'dragon' },
  { words: ['blue'], size: 1.45, hide: 0x3b86cc, glow: 0x6fe6ff, shape: 'crystalGiant' },
  { words: ['red'], size: 1.45, hide: 0xb53c24, glow: 0xff8a2a, shape: 'flameApe' },
  { words: ['raptor', 'bird'], size: 1, hide: 0xc2452f, glow: 0xffc24a, shape: 'bird' },
  { words: ['wolf'], size: 1, bulk: 1.2, hide: 0x6f86a8, glow: 0x8fd0ff, shape: 'wolf' },
  { words: ['toad', 'gromp'], size: 1, bulk: 1.25, hide: 0xd09a2c, glow: 0x5fe0a8, shape: 'toad' },
  { words: ['crab'], size: 1, hide: 0x2f9c94, glow: 0xa6fff0, shape: 'crab' },
  { words: ['tibbers', 'bear'], size: 1.5, hide: 0x5a3a2c, glow: 0xff6a2a, shape: 'flameApe' },
  GOLEM,
];
