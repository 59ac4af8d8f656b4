/*
 * Turns a minion's sub-type, asset id and side into one mesh under the given root. The names
 * decide the rank, which selects the shape and the height for the sockets. Side and skin decide
 * three colours, from which the surfaces are made; healers and mages replace the glow with one of
 * their own.
 */
import type { Group } from 'three';
import { type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import {
  blend,
  type FigureSide,
  GOLD,
  glowing,
  matte,
  SIDE_CLOTH,
} from '#client/assets/fallback/figure-palette';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { ensureStandardSockets } from '#client/assets/model-sockets';
import { getMinionSkinPalette, type MinionSkinId } from '#core/catalogs/minion-skins';

export type MinionRank =
  'melee' | 'ranged' | 'cannon' | 'super' | 'super_ranged' | 'healer' | 'vanguard' | 'mage' | 'warlord';

/** Standing height in metres. */
export const MINION_HEIGHTS: Readonly<Record<MinionRank, number>> = {
  super: 1.58,
  super_ranged: 1.52,
  cannon: 1.32,
  warlord: 1.28,
  vanguard: 0.96,
  ranged: 0.88,
  mage: 0.88,
  healer: 0.86,
  melee: 0.92,
};

/** The first of these words that the sub-type or the asset id contains decides. */
const RANK_WORDS: readonly MinionRank[] = [
  'super_ranged',
  'super',
  'warlord',
  'cannon',
  'vanguard',
  'healer',
  'mage',
  'ranged',
];

/**
 * Matches words anywhere in either name, ignoring case. The order of the list matters:
 * "super_ranged" also contains "super" and "ranged", so the longest word has to come first. Melee
 * is missing from the list because it is the result when nothing matches.
 */
function minionRankOf(subType: string, assetId: string): MinionRank {
  const text = `${subType} ${assetId}`.toLowerCase();
  return RANK_WORDS.find((word) => text.includes(word)) ?? 'melee';
}

/** A terracotta soldier in the team's colours. Every rank has its own outline. */
export function buildMinionFallback(
  root: Group,
  look: { side: FigureSide; subType: string; assetId: string },
  library: FigureLibrary,
): Group {
  const rank = minionRankOf(look.subType, look.assetId);
  const { minionSkinId } = library;
  // The two keys name everything that the surfaces depend on, for example `minions/mage` with
  // `blue:default`. Anything else that comes to influence the colours belongs in a key as well.
  const geometry = library.get(`minions/${rank}`, `${look.side}:${minionSkinId}`, () =>
    minionSurfaces(rank, uniformOf(look.side, minionSkinId)),
  );
  root.add(figureMesh('fallback_body', geometry));
  ensureStandardSockets(root, MINION_HEIGHTS[rank]);
  return root;
}

/**
 * The colours that a team or a skin can choose. The dark parts are mixed from `body`, and the
 * metal is the same for all.
 */
interface Uniform {
  body: number;
  cloth: number;
  glow: number;
}

const UNIFORMS: Readonly<Record<FigureSide, Uniform>> = {
  blue: { body: 0x2458c0, cloth: SIDE_CLOTH.blue, glow: 0x4ef2f0 },
  red: { body: 0xbe2f28, cloth: SIDE_CLOTH.red, glow: 0xff6624 },
  neutral: { body: 0x7c847a, cloth: SIDE_CLOTH.neutral, glow: 0xff6624 },
};

/**
 * The default skin takes the fixed team colours; any other skin brings its own palette for the
 * side.
 */
function uniformOf(side: FigureSide, skinId: MinionSkinId): Uniform {
  if (skinId === 'default') return UNIFORMS[side];
  const { primaryHex, secondaryHex, accentHex } = getMinionSkinPalette(skinId, side);
  return { body: primaryHex, cloth: secondaryHex, glow: accentHex };
}

export type MinionSurfaces = Record<'body' | 'dark' | 'metal' | 'glow' | 'side', Surface>;

function minionSurfaces(rank: MinionRank, { body, cloth, glow }: Uniform): MinionSurfaces {
  // The cast to `string` permits a lookup with ranks that have no entry. They yield undefined and
  // fall back to the uniform's glow below.
  const glowOfRank = { healer: 0x34d399, mage: 0xf59e0b }[rank as string];
  return {
    body: { color: body, roughness: 0.55, metalness: 0.15 },
    dark: matte(blend(body, 0x1a1c22, 0.62)),
    // Less polished than other gold, because flat faces would reflect the sun like mirrors.
    metal: { ...GOLD, roughness: 0.5, metalness: 0.6 },
    glow: glowing(glowOfRank ?? glow, 1.2),
    side: matte(cloth),
  };
}
