/*
 * Holds the cosmetic skin sets of minions and turns loose input into data that is fit to draw.
 * Skin text from storage or a caller goes through normalizeMinionSkinId, which gives a known id;
 * the set, palette and asset id functions build on that step, so they need not reject a bad value.
 * Load and save share one storage key and go on without an error when storage fails. The team
 * picks the side: red has its own colours and asset ids, and other teams share the blue ones.
 */
import type { Team } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';

/**
 * A new id must get an entry in PALETTES to compile, but nothing checks MINION_SKIN_SETS or
 * SKIN_ALIASES. Without an alias, normalizeMinionSkinId turns the new id into 'default'.
 */
export type MinionSkinId = 'default' | 'hextech_infernal' | 'astral_bloodmoon';

/** A cosmetic set of minion models, chosen on the player's device and seen only there. */
export interface MinionSkinSet {
  /**
   * This value is what saveMinionSkinChoice stores, so a renamed id needs its old text kept as an
   * alias, or stored choices fall back to the default.
   */
  id: MinionSkinId;
  nameZh: string;
  nameEn: string;
  shortLabelZh: string;
  blueFactionZh: string;
  redFactionZh: string;
  subtitleZh: string;
  subtitleEn: string;
  badgeZh: string;
  badgeEn: string;
  /**
   * A '#rrggbb' string, while the palettes hold numbers. The two are set apart: default blue is
   * #2563eb here and 0x0284c7 in PALETTES.
   */
  bluePreviewHex: string;
  redPreviewHex: string;
  accentHex: string;
  /** Appended to the asset id of a minion model. */
  assetSuffix: string;
  stageDir: string;
}

/** The first set is the fallback. */
export const MINION_SKIN_SETS: readonly MinionSkinSet[] = [
  {
    id: 'default',
    nameZh: '皮肤1（默认）· 符文苍蓝 vs 赤焰符文',
    nameEn: 'Skin 1 (Default) · Runic Azure vs Crimson Flame',
    shortLabelZh: '皮肤1 · 默认',
    blueFactionZh: '符文苍蓝神兵',
    redFactionZh: '赤焰符文神兵',
    subtitleZh: '全 8 类 16 套 4K PBR 原创符文神兵（11 套 60fps LINEAR 动作）',
    subtitleEn:
      'All 8 classes / 16 unique 4K PBR original runic minions with 11 canonical 60fps LINEAR clips each',
    badgeZh: '默认皮肤 · 4K PBR',
    badgeEn: 'Default · 4K PBR',
    bluePreviewHex: '#2563eb',
    redPreviewHex: '#dc2626',
    accentHex: '#dfb658',
    assetSuffix: '',
    stageDir: 'skin1_default',
  },
  {
    id: 'hextech_infernal',
    nameZh: '皮肤2 · 晶枢灵能 vs 熔岩炼狱',
    nameEn: 'Skin 2 · Crystal Engine vs Infernal Magma',
    shortLabelZh: '皮肤2 · 晶枢/熔岩',
    blueFactionZh: '晶枢灵能神兵',
    redFactionZh: '熔岩炼狱神兵',
    subtitleZh: '全 8 类 16 套 4K PBR 晶能炼狱主题小兵（仅个人本地可见外观）',
    subtitleEn:
      'All 8 classes / 16 unique 4K PBR Crystal Engine & Infernal themed minions (client-local cosmetic)',
    badgeZh: '皮肤2 · 4K PBR',
    badgeEn: 'Skin 2 · 4K PBR',
    bluePreviewHex: '#06b6d4',
    redPreviewHex: '#ea580c',
    accentHex: '#facc15',
    assetSuffix: '_skin2',
    stageDir: 'skin2_hextech_infernal',
  },
  {
    id: 'astral_bloodmoon',
    nameZh: '皮肤3 · 星界曜岚 vs 猩红之月',
    nameEn: 'Skin 3 · Astral Celestial vs Crimson Moon',
    shortLabelZh: '皮肤3 · 星界/猩红',
    blueFactionZh: '星界曜岚神兵',
    redFactionZh: '猩红之月神兵',
    subtitleZh: '全 8 类 16 套 4K PBR 曜岚血月主题小兵（仅个人本地可见外观）',
    subtitleEn:
      'All 8 classes / 16 unique 4K PBR Astral & Crimson Moon themed minions (client-local cosmetic)',
    badgeZh: '皮肤3 · 4K PBR',
    badgeEn: 'Skin 3 · 4K PBR',
    bluePreviewHex: '#6366f1',
    redPreviewHex: '#be123c',
    accentHex: '#38bdf8',
    assetSuffix: '_skin3',
    stageDir: 'skin3_astral_bloodmoon',
  },
];

/** Local storage key of the choice; the value is a skin id or one of its aliases. */
export const MINION_SKIN_STORAGE_KEY = 'vantor_rift_local_minion_skin_v1';

/**
 * Keys must be lower case without outer spaces, because the lookup trims and lowers its input
 * first. The default skin needs no row, as text that is not found here already means 'default'.
 */
const SKIN_ALIASES: ReadonlyMap<string, MinionSkinId> = new Map([
  ['hextech_infernal', 'hextech_infernal'],
  ['skin2', 'hextech_infernal'],
  ['2', 'hextech_infernal'],
  ['skin2_hextech_infernal', 'hextech_infernal'],
  ['astral_bloodmoon', 'astral_bloodmoon'],
  ['skin3', 'astral_bloodmoon'],
  ['3', 'astral_bloodmoon'],
  ['skin3_astral_bloodmoon', 'astral_bloodmoon'],
]);

export function normalizeMinionSkinId(text: string | null | undefined): MinionSkinId {
  // ' Skin2 ' becomes 'skin2' and gives 'hextech_infernal'; null, undefined and 'skin9' find no
  // row and give 'default'.
  return SKIN_ALIASES.get((text ?? '').trim().toLowerCase()) ?? 'default';
}

export function getMinionSkinSet(text: string | null | undefined): MinionSkinSet {
  const id = normalizeMinionSkinId(text);
  return MINION_SKIN_SETS.find((set) => set.id === id) ?? MINION_SKIN_SETS[0]!;
}

/** The player's stored choice, or the default set when storage is empty or unavailable. */
export function loadMinionSkinChoice(): MinionSkinId {
  try {
    // Reading the property can itself throw in a browser that blocks storage, so it stands inside
    // the try. Where the global does not exist, the optional call gives undefined, which
    // normalizes to 'default'.
    const { localStorage } = globalThis as { localStorage?: { getItem(key: string): string | null } };
    return normalizeMinionSkinId(localStorage?.getItem(MINION_SKIN_STORAGE_KEY));
  } catch {
    return 'default';
  }
}

/**
 * Stores the id itself, not an alias. A failed write is dropped and the caller is not told.
 */
export function saveMinionSkinChoice(id: MinionSkinId): void {
  try {
    const { localStorage } = globalThis as { localStorage?: { setItem(key: string, value: string): void } };
    localStorage?.setItem(MINION_SKIN_STORAGE_KEY, id);
  } catch {
    // Storage may be unavailable in private windows.
  }
}

export interface MinionSkinPalette {
  /** Colours as 0xRRGGBB. */
  primaryHex: number;
  secondaryHex: number;
  accentHex: number;
  /** Keys of `MINION_PROJECTILE_PROPS`. */
  rangedPropKey: string;
  cannonPropKey: string;
  casterPropKey: string;
}

/**
 * Spread into both sides of a skin, so blue and red differ in colour but use the same models.
 */
const THUNDER_PROPS = {
  rangedPropKey: 'sword_bolt',
  cannonPropKey: 'cannon_thunder',
  casterPropKey: 'talisman_orb',
};
const JADE_PROPS = {
  rangedPropKey: 'phoenix_arrow',
  cannonPropKey: 'cannon_jade',
  casterPropKey: 'talisman_orb',
};

/**
 * The Record type makes a missing skin or side a compile error, so getMinionSkinPalette can index
 * without a check.
 */
const PALETTES: Readonly<Record<MinionSkinId, { blue: MinionSkinPalette; red: MinionSkinPalette }>> = {
  hextech_infernal: {
    blue: { primaryHex: 0x06b6d4, secondaryHex: 0x22d3ee, accentHex: 0xfacc15, ...THUNDER_PROPS },
    red: { primaryHex: 0xea580c, secondaryHex: 0xf97316, accentHex: 0xfde047, ...THUNDER_PROPS },
  },
  astral_bloodmoon: {
    blue: { primaryHex: 0x6366f1, secondaryHex: 0x38bdf8, accentHex: 0xa5f3fc, ...JADE_PROPS },
    red: { primaryHex: 0xe11d48, secondaryHex: 0xfb7185, accentHex: 0xfef08a, ...JADE_PROPS },
  },
  default: {
    blue: { primaryHex: 0x0284c7, secondaryHex: 0x38bdf8, accentHex: 0x0ea5e9, ...JADE_PROPS },
    red: { primaryHex: 0xdc2626, secondaryHex: 0xf97316, accentHex: 0xfbbf24, ...JADE_PROPS },
  },
};

/** Colours and projectile models of minion effects; every team except red uses the blue side's. */
export function getMinionSkinPalette(skinId: string | null | undefined, team: Team): MinionSkinPalette {
  return PALETTES[normalizeMinionSkinId(skinId)][team === 'red' ? 'red' : 'blue'];
}

/** Asset ids of projectile models by key. */
export const MINION_PROJECTILE_PROPS: Readonly<Record<string, string>> = Object.fromEntries(
  [
    'sword_bolt',
    'phoenix_arrow',
    'bamboo_dart',
    'talisman_orb',
    'cannon_jade',
    'cannon_thunder',
    'cannon_bamboo',
  ].map((key) => [key, `prop_minion_${key}`]),
);

/** Minion types in the order of their wire numbers. */
const TYPE_BY_SUBTYPE: readonly MinionType[] = [
  'melee',
  'ranged',
  'cannon',
  'super',
  'healer',
  'vanguard',
  'super_ranged',
  'mage',
  'warlord',
];

/** Unknown numbers count as melee minions. */
export function minionTypeFromSubtype(subtype: number): MinionType {
  // 2 gives 'cannon'; 9, -1 and 1.5 have no element and give 'melee'. New types go at the end of
  // the list, since inserting one would shift the numbers after it.
  return TYPE_BY_SUBTYPE[subtype] ?? 'melee';
}

export interface MinionAssetIds {
  baseAssetId: string;
  skinAssetId: string;
  isAlternateSkin: boolean;
}

export function resolveMinionAssetIds(
  minionType: string,
  team: Team,
  skinId: string | null | undefined,
): MinionAssetIds {
  // 'ranged' on team red with 'skin2' gives the base id 'minion_ranged_red' and the skin id
  // 'minion_ranged_red_skin2'; the team part comes before the skin suffix.
  const baseAssetId = `minion_${minionType}${team === 'red' ? '_red' : ''}`;
  const { assetSuffix } = getMinionSkinSet(skinId);
  return { baseAssetId, skinAssetId: baseAssetId + assetSuffix, isAlternateSkin: assetSuffix !== '' };
}
