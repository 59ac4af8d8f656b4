/*
 * Turns a mesh's name into flags by testing for prefixes and parts, so that the dressing code can
 * pick shaders, shadows and drawing order. The flags overlap, which makes the order of a caller's
 * branches matter. The exported name tests compare with lower-case text and don't convert their
 * argument, so callers must pass a lower-case name.
 */
import type { Object3D } from 'three';

/** What a mesh in a complete map scene is, according to its name. Several of these may be true. */
export interface MeshClasses {
  name: string;
  isTile: boolean;
  isStairs: boolean;
  /** Its textures repeat beyond their edges. */
  keepsWrap: boolean;
  isStatue: boolean;
  isSanctuaryWall: boolean;
  isMidRiver: boolean;
  isKunlunWall: boolean;
  isStructure: boolean;
  isWall: boolean;
  isBush: boolean;
  isFoliage: boolean;
  isMedallion: boolean;
  isRiverWater: boolean;
  isSpringWater: boolean;
  isDecal: boolean;
  isBackdrop: boolean;
}

/** The numbers belong to individual bushes and walls in the map's files. */
const BUSHES = ['playable_bushes', 'de1926f8', 'ffe8b078'];
const MID_PARAPETS = ['de192438', 'de1921b8', 'de18ff78', 'de199278', 'de198578'];
const STRUCTURES = [
  'kunlun_baserampart_',
  'kunlun_outerlanewall_',
  'kunlun_sanctuarytrilobe_',
  'kunlun_nexuspodium_',
  'kunlun_hotspringbasin_',
  'kunlun_hotspringlotus_',
];

/** A mesh without a name uses that of its parent. */
function nameOf({ name, parent }: Object3D): string {
  // Only the direct parent is asked. If that has no name either, the result is empty and no prefix
  // or part matches.
  return (name || parent?.name || '').toLowerCase();
}

export function classifyMesh(mesh: Object3D): MeshClasses {
  const name = nameOf(mesh);
  const begins = (...prefixes: string[]) => prefixes.some((prefix) => name.startsWith(prefix));
  const contains = (...parts: string[]) => parts.some((part) => name.includes(part));
  const isStairs = begins('s38_terrain_stairs') || contains('fountainstairs', 'highgroundstairs');
  const isStatue = contains('sanctuary_rulai', 'sanctuary_guanyin');
  const isSanctuaryWall =
    begins('s38_sanctuarywall_') || contains('sanctuaryamphitheater', 'sanctuarydaisparapet');
  // Tested before the Kunlun walls because the names overlap: "kunlun_wall_w_mid_river_nw" has the
  // wall prefix, but becomes a mid-river structure and no wall.
  const isMidRiver = contains('w_mid_river_', 'midbridgepier');
  const isKunlunWall = !isMidRiver && begins('kunlun_wall_');
  const isBush = isBushName(name);
  const isMedallion = contains('midbridgeheartsmedallion');
  // For example, "s38_sanctuarywall_rulai" is a sanctuary wall and thus a wall, but no statue,
  // since it doesn't contain "sanctuary_rulai" in one piece.
  return {
    name,
    isTile: begins('kunlun_terrain_tile_', 's38_terrain'),
    isStairs,
    keepsWrap: isStairs || contains('fountainbase', 'patch'),
    isStatue,
    isSanctuaryWall,
    isMidRiver,
    isKunlunWall,
    isStructure: isMidRiver || begins(...STRUCTURES) || contains('highgroundstaircarvings'),
    isWall: !isStatue && !isMidRiver && (isKunlunWall || begins('s38_walls') || isSanctuaryWall),
    isBush,
    isFoliage: !isBush && (begins('s38_foliage') || contains('lilypads')),
    isMedallion,
    isRiverWater: contains('river_and_pit_water'),
    isSpringWater: contains('hotspringwater'),
    isDecal: begins('s38_decals') || isMedallion,
    isBackdrop: begins('s38_backdrop'),
  };
}

/**
 * The prefix must open the name, while the listed parts may stand anywhere in it.
 */
export function isBushName(name: string): boolean {
  return name.startsWith('s38_bush') || BUSHES.some((part) => name.includes(part));
}

export function isMidParapet(name: string): boolean {
  return MID_PARAPETS.some((part) => name.includes(part));
}

export function isJungleWall(name: string): boolean {
  return name.includes('xianxiajungle') || name.includes('tripogarden');
}
