/*
 * Builds wards, flags, sheep, props and a generic gem, each from a shape in the library. The
 * builders add their meshes to the given root and then set up its sockets for a height that suits
 * the figure. Where a colour varies, it or the side is part of the key.
 */
import type { Group } from 'three';
import { type FigureLibrary, figureMesh } from '#client/assets/fallback/figure-library';
import { type FigureSide, glowing, matte } from '#client/assets/fallback/figure-palette';
import { ensureStandardSockets } from '#client/assets/model-sockets';

const WARD_COLORS: ReadonlyMap<string, number> = new Map([
  ['control', 0xd946ef],
  ['farsight', 0x38bdf8],
]);

/** A stake with a glowing top. Control wards are magenta for both teams. */
export function buildWardFallback(
  root: Group,
  look: { wardType: string; side: FigureSide },
  library: FigureLibrary,
): Group {
  // Used for ward types without a colour of their own. Neutral wards get the same amber as red
  // ones.
  const sideColor = look.side === 'blue' ? 0x6ee7b7 : 0xfbbf24;
  const color = WARD_COLORS.get(look.wardType) ?? sideColor;
  root.add(figureMesh('ward_stake', library.get('smallThings/wardStake')));
  // The key is the colour as a decimal number, so farsight wards of both teams share `3718648`.
  const light = library.get('smallThings/wardLight', `${color}`, () => ({ light: glowing(color, 1.4) }));
  // The light is a separate mesh so that it can go without shadows while the stake keeps the
  // default settings.
  const orb = figureMesh('ward_orb', light, { cast: false, receive: false });
  orb.position.y = 0.82;
  root.add(orb);
  ensureStandardSockets(root, 1.1);
  return root;
}

/** A banner in the team's colours. */
export function buildFlagFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  const color = side === 'blue' ? 0x38bdf8 : 0xe0483a;
  // Spreading the matte surface keeps its other values and sets a faint glow.
  const banner = library.get('smallThings/flag', `${color}`, () => ({
    cloth: { ...matte(color), glow: 0.25 },
  }));
  root.add(figureMesh('flag', banner));
  ensureStandardSockets(root, 2.5);
  return root;
}

export function buildSheepFallback(root: Group, library: FigureLibrary): Group {
  root.add(figureMesh('fallback_body', library.get('smallThings/sheep')));
  ensureStandardSockets(root, 0.95);
  return root;
}

/** Props, traps and summons that are identified by their asset id alone, with their heights. */
const SPIRIT_PROPS: ReadonlyMap<string, number> = new Map([
  ['prop_spirit_fruit_plant', 1.25],
  ['prop_spirit_fruit_orb', 0.7],
  ['prop_spirit_crystal', 1.45],
  ['summon_qinglian_origin', 0.9],
  ['summon_shenji_trap', 0.6],
]);

/**
 * Returns false for an unknown id and leaves the root untouched, so the caller can still build
 * something else.
 */
export function buildSpiritPropFallback(root: Group, assetId: string, library: FigureLibrary): boolean {
  const height = SPIRIT_PROPS.get(assetId);
  if (height === undefined) return false;
  // The asset id is also the name of the shape, so a new entry in the map needs a shape of that
  // name.
  const geometry = library.get(`smallThings/${assetId}`);
  root.add(figureMesh('fallback_body', geometry, { cast: false, receive: false }));
  ensureStandardSockets(root, height);
  return true;
}

/** A gem in the team's colour, for everything that has no figure of its own. */
export function buildGenericFallback(
  root: Group,
  look: { side: FigureSide; scale: number },
  library: FigureLibrary,
): Group {
  const color = { blue: 0x3f88d6, red: 0xc23838, neutral: 0x7a8a7e }[look.side];
  const geometry = library.get('smallThings/gem', look.side, () => ({
    stone: { color, roughness: 0.45, metalness: 0.35 },
  }));
  const mesh = figureMesh('fallback_body', geometry);
  // Scales the mesh rather than the geometry, whose key does not contain the scale. The sockets
  // must follow: at scale 2 their height is 2.2.
  mesh.scale.setScalar(look.scale);
  root.add(mesh);
  ensureStandardSockets(root, 1.1 * look.scale);
  return root;
}
