/**
 * Fixes the prices, recipes and auction limits of the crafting economy as constant data.
 * MaterialId ties the tables together: stocks, recipe costs and material records are keyed by it,
 * so a new material has to be added to the union and to worldMaterials before it type-checks.
 * Recipes are written as a list, which sets their order, and a map built from that list when the
 * module loads serves lookups by id. Nothing here changes a player's stones or stock; callers read
 * the numbers and apply them.
 */
export type MaterialId = 'spirit_herb' | 'demon_core' | 'star_iron' | 'jade_essence';
export type MaterialStock = Record<MaterialId, number>;

export interface WorldMaterial {
  readonly id: MaterialId;
  readonly nameZh: string;
  readonly nameEn: string;
  /** Minimum and maximum price at the auction, in spirit stones per piece. */
  readonly minPrice: number;
  readonly maxPrice: number;
}

/**
 * Fields left out mean that the recipe does not touch that value. Bonuses are flat amounts, but
 * flightSpeedMult is a factor: 1.15 stands for the 15% named in the text of frost_sword.
 */
export interface RecipeEffect {
  readonly expGain?: number;
  readonly healFull?: boolean;
  readonly bonusAttack?: number;
  readonly bonusMaxHp?: number;
  readonly flightSpeedMult?: number;
}

export interface WorldRecipe {
  readonly id: string;
  /** Elixirs are consumed, artifacts are equipped. */
  readonly category: 'alchemy' | 'artifact';
  readonly nameZh: string;
  readonly nameEn: string;
  readonly descZh: string;
  readonly descEn: string;
  readonly costStones: number;
  /**
   * Pieces used up per craft. Materials that are not needed are absent instead of zero, so a
   * reader must treat undefined as 0.
   */
  readonly materials: Readonly<Partial<MaterialStock>>;
  readonly effect: RecipeEffect;
  readonly minAuctionPrice: number;
  readonly maxAuctionPrice: number;
}

/**
 * A fraction, not a percentage: on a price of 160 stones it comes to 8.
 */
export const auctionTaxRate = 0.05;

export const worldMaterials: Readonly<Record<MaterialId, WorldMaterial>> = {
  spirit_herb: {
    id: 'spirit_herb',
    nameZh: '九叶灵草',
    nameEn: 'Nine-Leaf Spirit Herb',
    minPrice: 12,
    maxPrice: 60,
  },
  demon_core: {
    id: 'demon_core',
    nameZh: '裂隙妖丹',
    nameEn: 'Rift Demon Core',
    minPrice: 28,
    maxPrice: 140,
  },
  star_iron: {
    id: 'star_iron',
    nameZh: '星陨玄铁',
    nameEn: 'Starfall Mystic Iron',
    minPrice: 35,
    maxPrice: 180,
  },
  jade_essence: {
    id: 'jade_essence',
    nameZh: '太初仙玉髓',
    nameEn: 'Primordial Jade Essence',
    minPrice: 80,
    maxPrice: 360,
  },
};

/**
 * Object.keys returns plain strings, hence the cast. It is sound because the Record type of
 * worldMaterials demands exactly the ids of the union. The order is the order in which the table
 * is written.
 */
export const MATERIAL_IDS = Object.keys(worldMaterials) as readonly MaterialId[];

/**
 * Compares without conversion, so null, numbers and inherited names such as 'toString' give false.
 * The cast only satisfies the signature of includes.
 */
export function isMaterialId(value: unknown): value is MaterialId {
  return MATERIAL_IDS.includes(value as MaterialId);
}

/**
 * The effect numbers are repeated by hand in descZh and descEn; change them together, or players
 * read one value and get another.
 */
export const worldRecipes: readonly WorldRecipe[] = [
  {
    id: 'qi_elixir',
    category: 'alchemy',
    nameZh: '回灵丹',
    nameEn: 'Spirit Replenish Elixir',
    descZh: '服用后立即获得 +180 修为并回满生命',
    descEn: 'Consume for +180 Cultivation EXP & full HP restore',
    costStones: 30,
    materials: { spirit_herb: 2 },
    effect: { expGain: 180, healFull: true },
    minAuctionPrice: 40,
    maxAuctionPrice: 160,
  },
  {
    id: 'breakthrough_pill',
    category: 'alchemy',
    nameZh: '破境筑基丹',
    nameEn: 'Breakthrough Pill',
    descZh: '服用后立即获得 +520 修为并回满生命',
    descEn: 'Consume for +520 Cultivation EXP & full HP restore',
    costStones: 80,
    materials: { spirit_herb: 2, demon_core: 2 },
    effect: { expGain: 520, healFull: true },
    minAuctionPrice: 120,
    maxAuctionPrice: 420,
  },
  {
    id: 'golden_pill',
    category: 'alchemy',
    nameZh: '九转金丹',
    nameEn: 'Nine-Turn Golden Pill',
    descZh: '服用后获得 +1400 修为，本次游历大世界攻击 +18',
    descEn: 'Consume for +1400 EXP & +18 PvE Attack for this visit',
    costStones: 200,
    materials: { demon_core: 2, jade_essence: 1 },
    effect: { expGain: 1400, bonusAttack: 18, healFull: true },
    minAuctionPrice: 280,
    maxAuctionPrice: 960,
  },
  {
    id: 'frost_sword',
    category: 'artifact',
    nameZh: '青霜灵剑',
    nameEn: 'Azure Frost Flying Sword',
    descZh: '法宝装备：大世界攻击 +26，御剑速度 +15%',
    descEn: 'Artifact: +26 PvE Attack & +15% Sword Flight Speed',
    costStones: 90,
    materials: { star_iron: 2, spirit_herb: 1 },
    effect: { bonusAttack: 26, flightSpeedMult: 1.15 },
    minAuctionPrice: 150,
    maxAuctionPrice: 520,
  },
  {
    id: 'bagua_mirror',
    category: 'artifact',
    nameZh: '玄天八卦镜',
    nameEn: 'Celestial Bagua Mirror',
    descZh: '法宝装备：大世界气血上限 +280',
    descEn: 'Artifact: +280 PvE Max HP',
    costStones: 110,
    materials: { star_iron: 2, demon_core: 1 },
    effect: { bonusMaxHp: 280 },
    minAuctionPrice: 180,
    maxAuctionPrice: 580,
  },
  {
    id: 'taiji_charm',
    category: 'artifact',
    nameZh: '太极镇魂符',
    nameEn: 'Taiji Soul Talisman',
    descZh: '法宝装备：大世界攻击 +42，气血上限 +160',
    descEn: 'Artifact: +42 PvE Attack & +160 PvE Max HP',
    costStones: 220,
    materials: { star_iron: 2, jade_essence: 1 },
    effect: { bonusAttack: 42, bonusMaxHp: 160 },
    minAuctionPrice: 320,
    maxAuctionPrice: 1100,
  },
];

/**
 * Ids must be unique, since a later recipe with the same id would silently replace the earlier one
 * here while both stay in worldRecipes.
 */
export const worldRecipesById: ReadonlyMap<string, WorldRecipe> = new Map(
  worldRecipes.map((recipe) => [recipe.id, recipe]),
);
