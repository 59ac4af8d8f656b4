import type { Group } from 'three';
import { type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import { blend, GOLD, glowing, matte } from '#client/assets/fallback/figure-palette';
import type { SurfacesByName } from '#client/assets/fallback/packed-shape';
import { ensureStandardSockets } from '#client/assets/model-sockets';

export interface CreatureLook {
  /** Several creatures may use the same one. */
  shape: `${'monsters' | 'beasts' | 'minions'}/${string}`;
  hide: number;
  glow: number;
  /** A paler hide by default. */
  belly?: number;
  /** Scales the figure and its sockets; 1 by default. */
  size?: number;
  /** Scales only the figure, for shapes that were made small. */
  bulk?: number;
}

interface Species extends CreatureLook {
  /** The first species with one of its words in the monster's name or asset id is used. */
  words: readonly string[];
}

/** `name` is the monster's asset id, or any text that contains its species. It is not used if there is a look. */
export function buildMonsterFallback(
  root: Group,
  { name, scale, look }: { name: string; scale: number; look?: CreatureLook },
  library: FigureLibrary,
): Group {
  const words = name.toLowerCase();
  const species = look ?? SPECIES.find((known) => known.words.some((word) => words.includes(word))) ?? GOLEM;
  const { shape, hide, glow, belly = '' } = species;
  const geometry = library.get(shape, `${hide} ${glow} ${belly}`, () => surfacesOf(species));
  const mesh = figureMesh('fallback_body', geometry);
  const size = (species.size ?? 1) * scale;
  mesh.scale.setScalar(size * (species.bulk ?? 1));
  root.add(mesh);
  ensureStandardSockets(root, 1.85 * size);
  return root;
}

/** The last three are those of soldiers. */
function surfacesOf({ hide, glow, belly = blend(hide, 0xf0e2c0, 0.45) }: CreatureLook): SurfacesByName {
  const skin = { color: hide, roughness: 0.55, metalness: 0.12 };
  return {
    hide: skin,
    belly: matte(belly),
    dark: matte(blend(hide, 0x15161d, 0.55)),
    glow: glowing(glow, 0.75),
    eye: glowing(0xffd25a, 1.2),
    body: skin,
    side: matte(belly),
    metal: { ...GOLD, roughness: 0.5, metalness: 0.6 },
  };
}

/** For all other monsters. */
const GOLEM: CreatureLook = {
  hide: 0x6f7363,
  glow: 0x9fe07a,
  shape: 'monsters/mossGiant',
};

const SPECIES: readonly Species[] = [
  { words: ['baron'], size: 2.4, hide: 0x6b3fa0, glow: 0x5ff0d8, shape: 'monsters/hydra' },
  { words: ['herald', 'pioneer'], size: 1.7, hide: 0x5a4a9c, glow: 0xff7ad1, shape: 'monsters/siegeBeast' },
  { words: ['elder'], size: 2.1, hide: 0x1d4a48, glow: 0xffc83c, shape: 'monsters/dragon' },
  { words: ['drake_earth', 'mountain'], size: 2.1, hide: 0x8a6a45, glow: 0xffb45a, shape: 'monsters/dragon' },
  { words: ['drake_water', 'ocean'], size: 2.1, hide: 0x2f8fa0, glow: 0x7ff3ff, shape: 'monsters/dragon' },
  { words: ['drake_wind', 'cloud'], size: 2.1, hide: 0xa9c4c8, glow: 0xe8ffff, shape: 'monsters/dragon' },
  { words: ['drake_thunder'], size: 2.1, hide: 0x5a54b8, glow: 0xb9a4ff, shape: 'monsters/dragon' },
  { words: ['drake', 'dragon'], size: 2.1, hide: 0xd47a2a, glow: 0xff5a2a, shape: 'monsters/dragon' },
  { words: ['blue'], size: 1.45, hide: 0x3b86cc, glow: 0x6fe6ff, shape: 'monsters/crystalGiant' },
  { words: ['red'], size: 1.45, hide: 0xb53c24, glow: 0xff8a2a, shape: 'monsters/flameApe' },
  { words: ['raptor', 'bird'], size: 1, hide: 0xc2452f, glow: 0xffc24a, shape: 'monsters/bird' },
  { words: ['wolf'], size: 1, bulk: 1.2, hide: 0x6f86a8, glow: 0x8fd0ff, shape: 'monsters/wolf' },
  { words: ['toad', 'gromp'], size: 1, bulk: 1.25, hide: 0xd09a2c, glow: 0x5fe0a8, shape: 'monsters/toad' },
  { words: ['crab'], size: 1, hide: 0x2f9c94, glow: 0xa6fff0, shape: 'monsters/crab' },
  { words: ['tibbers', 'bear'], size: 1.5, hide: 0x5a3a2c, glow: 0xff6a2a, shape: 'monsters/flameApe' },
];
