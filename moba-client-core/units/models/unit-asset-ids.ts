/*
 * Turns what is known about a unit into the id of the model to draw. Heroes and minions first try
 * the model of their skin and fall back to the plain one if the catalog has no file for it. Other
 * kinds are resolved without the catalog: structures by team, monsters and summons by template,
 * then by words in their name. A monster that is still unresolved is judged by its size and
 * position. Nothing is stored between calls.
 */
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import {
  minionTypeFromSubtype,
  normalizeMinionSkinId,
  resolveMinionAssetIds,
} from '#core/catalogs/minion-skins';
import type { Team, Vec2 } from '#core/model/basics';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { MONSTER_TEMPLATE_VISUALS, SUMMON_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';

/** Which model a hero or a minion is drawn with. */
export interface UnitAssetSpec {
  assetId: string;
  /** The skin has its own model, so no tint is applied. */
  usesDedicatedSkinAsset: boolean;
  /**
   * For a hero this stays the requested skin even when the plain model is used, so the two can
   * differ.
   */
  skinId: string | null;
}

/** The parts of the asset catalog that are needed to choose between a skin's model and the normal one. */
export interface ModelCatalog {
  hasModelFile(assetId: string): boolean;
}

/** The description from which a sculpted figure of the unit is built. */
export function fallbackSpecOf(unit: InterpolatedUnit): FallbackModelSpec {
  // Minions pass on their type derived from the number, other units their ward kind or, without
  // one, their name.
  const { kind, team, heroId, subType, wardKind, name } = unit;
  return {
    kind,
    team,
    heroId,
    subType: kind === 'minion' ? minionTypeFromSubtype(subType) : (wardKind ?? name),
  };
}

export function resolveHeroAssetSpec(
  catalog: ModelCatalog,
  heroId: string | undefined,
  skinId: string | null | undefined,
): UnitAssetSpec {
  // An empty hero id also leads to the default hero, because || is used and not ??.
  const base = `hero_${heroId || DEFAULT_HERO_ID}`;
  if (!skinId) return { assetId: base, usesDedicatedSkinAsset: false, skinId: null };
  const dedicated = skinId.startsWith('hero_') ? skinId : `hero_${skinId}`;
  // "libai_moon" becomes "hero_libai_moon" and is used if the catalog has it. A classic skin, or
  // one whose id equals the plain model's, never counts as dedicated.
  const isDedicated = !skinId.endsWith('_classic') && dedicated !== base && catalog.hasModelFile(dedicated);
  return { assetId: isDedicated ? dedicated : base, usesDedicatedSkinAsset: isDedicated, skinId };
}

export function resolveMinionAssetSpec(
  catalog: ModelCatalog,
  { subType, team }: { subType: number; team: Team },
  minionSkinId: string,
): UnitAssetSpec {
  const ids = resolveMinionAssetIds(minionTypeFromSubtype(subType), team, minionSkinId);
  // The catalog is asked only for an alternate skin, so the default look needs no model file to
  // resolve.
  const isDedicated = ids.isAlternateSkin && catalog.hasModelFile(ids.skinAssetId);
  return {
    assetId: isDedicated ? ids.skinAssetId : ids.baseAssetId,
    usesDedicatedSkinAsset: isDedicated,
    skinId: normalizeMinionSkinId(minionSkinId),
  };
}

/** For all kinds except heroes and minions, which also depend on skins. */
export function resolvePlainAssetId(unit: InterpolatedUnit): string {
  switch (unit.kind) {
    case 'turret':
      return `tower_celestial_${structureSide(unit.team)}`;
    case 'inhibitor':
      return `inhibitor_crystal_${structureSide(unit.team)}`;
    case 'nexus':
      return `nexus_citadel_${structureSide(unit.team)}`;
    case 'monster':
      return resolveMonsterAssetId(unit);
    case 'ward':
      return `ward_${unit.wardKind ?? 'stealth'}`;
    case 'flag':
      return 'prop_yangjian_flag';
    case 'summon':
      return resolveSummonAssetId(unit);
    default:
      return `summon_${unit.name}`;
  }
}

/**
 * Neutral structures get the blue model, as there is no third variant.
 */
function structureSide(team: Team): 'red' | 'blue' {
  return team === 'red' ? 'red' : 'blue';
}

/**
 * Words must be in lower case, because names are lowered before the comparison. A word also
 * matches in the middle of a name.
 */
type NameRule = readonly [assetId: string, words: readonly string[]];

/** The order matters: "大龙" and "远古" names also contain "龙", and "石灵" contains "石". */
const MONSTER_NAMES: readonly NameRule[] = [
  ['boss_baron', ['baron', '大龙', '魔尊']],
  ['herald_rift', ['herald', 'pioneer', '先锋']],
  ['drake_elder', ['elder', '远古']],
  ['drake', ['drake', 'dragon', '龙']],
  ['mob_red_buff', ['red', 'bramble', '红', '赤焰', '猿']],
  ['mob_blue_buff', ['blue', 'sentinel', '蓝', '青冥', '石灵']],
  ['mob_raptor', ['bird', 'raptor', '雀', '鸟']],
  ['mob_toad', ['toad', 'gromp', '蟾']],
  ['mob_crab', ['crab', '蟹']],
  ['mob_wolf', ['wolf', '狼']],
  ['mob_golem', ['golem', '石']],
];

/**
 * Consulted only after a name has matched the general "drake" rule, which is a marker and not a
 * final id. "Mountain Dragon" matches "dragon" there and "mountain" here, giving drake_earth. A
 * drake without any of these words becomes drake_fire.
 */
const DRAKE_ELEMENTS: readonly NameRule[] = [
  ['drake_earth', ['mountain', 'earth', '土']],
  ['drake_water', ['ocean', 'water', '水']],
  ['drake_wind', ['cloud', 'wind', '风']],
  ['drake_thunder', ['thunder', '雷']],
];

/** The order matters: the plant's name is the beginning of the orb's name. */
const SUMMON_NAMES: readonly NameRule[] = [
  ['herald_rift', ['pioneer', '先锋']],
  ['prop_spirit_fruit_orb', ['spirit_fruit_orb', '灵露']],
  ['prop_spirit_fruit_plant', ['spirit_fruit', '甘露']],
  ['prop_spirit_crystal', ['spirit_crystal', '灵兵晶核']],
];

/** Camps of large monsters, each with its mirrored position. */
const LARGE_CAMPS: readonly { assetId: string; reach: number; centres: readonly Vec2[] }[] = [
  { assetId: 'mob_red_buff', reach: 1100, centres: [at(7800, 4000), at(10870, 7070)] },
  { assetId: 'mob_blue_buff', reach: 1100, centres: [at(3800, 7900), at(6970, 11070)] },
  { assetId: 'mob_wolf', reach: 1000, centres: [at(3800, 6500), at(8370, 11070)] },
];

const MAP_MIDDLE_Y = 7435;

/**
 * Goes from the surest clue to the weakest: template, name, then epic or large flag with the
 * position.
 */
function resolveMonsterAssetId(unit: InterpolatedUnit): string {
  const template = MONSTER_TEMPLATE_VISUALS[unit.templateIdx];
  if (template) return template.assetId;
  const name = unit.name.toLowerCase();
  const byName = assetNamedIn(name, MONSTER_NAMES);
  if (byName === 'drake') return assetNamedIn(name, DRAKE_ELEMENTS) ?? 'drake_fire';
  if (byName) return byName;
  const { x, y } = unit;
  if (unit.isEpic) return y > MAP_MIDDLE_Y ? 'boss_baron' : 'drake_fire';
  // The difference between x and y grows with the distance from the diagonal x = y; 2500
  // corresponds to about 1768 map units from it.
  if (!unit.isLarge) return Math.abs(x - y) > 2500 ? 'mob_wolf' : 'mob_golem';
  // The first camp in reach wins, not the nearest. The circles of blue buff and wolf overlap:
  // (3800, 7000) is 900 from the one and 500 from the other, and resolves to mob_blue_buff.
  const camp = LARGE_CAMPS.find(({ reach, centres }) =>
    centres.some((centre) => Math.hypot(x - centre.x, y - centre.y) <= reach),
  );
  return camp?.assetId ?? 'mob_golem';
}

/**
 * Lower case serves only the comparison. The final fallback keeps the name's spelling, so "Ghost"
 * gives summon_Ghost.
 */
function resolveSummonAssetId({ templateIdx, name }: InterpolatedUnit): string {
  const template = SUMMON_TEMPLATE_VISUALS[templateIdx];
  return template?.assetId ?? assetNamedIn(name.toLowerCase(), SUMMON_NAMES) ?? `summon_${name}`;
}

/**
 * Returns the id of the first rule with a matching word, so specific rules must precede general
 * ones; undefined lets the caller try its next clue.
 */
function assetNamedIn(name: string, rules: readonly NameRule[]): string | undefined {
  return rules.find(([, words]) => words.some((word) => name.includes(word)))?.[0];
}

function at(x: number, y: number): Vec2 {
  return { x, y };
}
