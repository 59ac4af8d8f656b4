/*
 * Resolves the `templateIdx` of a monster or summoned unit to its model, size and names, and tells
 * which indices stand for epic monsters, particular summons or pickups. Monsters and summons have
 * separate tables, both indexed by position, so an index means something only together with the
 * kind of its unit. The epic kind is derived from the asset id in the monster table, while the
 * checks for summons compare the index with the numbers in `SummonTemplate`.
 */
import type { UnitKind } from '#core/model/basics';

/**
 * Model, size and name of monsters and summoned units by the `templateIdx` of their entities; index 0 means
 * none. Asset ids of epic monsters start with "drake_", "herald_" or "boss_".
 */
export interface TemplateVisual {
  assetId: string;
  /** 1 = the model's own size. */
  scale: number;
  nameZh: string;
  nameEn: string;
}

/**
 * The position of a row is its index, so inserting or moving one would give other monsters the
 * wrong look. Rows may share a model and differ in scale: 1 and 2 both use "mob_blue_buff", at
 * 1.15 and 0.6.
 */
export const MONSTER_TEMPLATE_VISUALS: readonly (TemplateVisual | undefined)[] = [
  undefined,
  visual('mob_blue_buff', 1.15, '青冥石灵', 'Azure Sentinel'),
  visual('mob_blue_buff', 0.6, '石灵幼崽', 'Sentinel Cub'),
  visual('mob_red_buff', 1.15, '赤焰妖猿', 'Cinder Ape'),
  visual('mob_red_buff', 0.6, '赤焰小猿', 'Cinder Monkey'),
  visual('mob_wolf', 1.1, '苍狼王', 'Graywolf King'),
  visual('mob_wolf', 0.72, '苍狼', 'Graywolf'),
  visual('mob_raptor', 1.1, '食铁大雀', 'Great Ironbeak'),
  visual('mob_raptor', 0.65, '食铁雀', 'Ironbeak'),
  visual('mob_golem', 1.1, '山岩力士', 'Crag Titan'),
  visual('mob_golem', 0.7, '小石人', 'Cragling'),
  visual('mob_toad', 1, '金蟾', 'Golden Toad'),
  visual('mob_crab', 1, '河道蟹仙', 'River Crab'),
  visual('drake_fire', 1, '火灵龙', 'Flame Dragon'),
  visual('drake_earth', 1, '山灵龙', 'Mountain Dragon'),
  visual('drake_water', 1, '海灵龙', 'Ocean Dragon'),
  visual('drake_wind', 1, '云灵龙', 'Cloud Dragon'),
  visual('drake_thunder', 1, '雷灵龙', 'Thunder Dragon'),
  visual('drake_elder', 1.2, '远古巨龙', 'Elder Dragon'),
  visual('herald_rift', 1, '裂隙先锋', 'Rift Pioneer'),
  visual('boss_baron', 1, '九渊大龙', 'Abyssal Dragon'),
];

/** Each has its own emblem. */
export type EpicKind = 'dragon' | 'elder' | 'herald' | 'baron';

/** Undefined for the monsters of camps. */
export function epicKindOf(templateIdx: number): EpicKind | undefined {
  // The optional access keeps an index without a row, such as 0, from throwing.
  const assetId = MONSTER_TEMPLATE_VISUALS[templateIdx]?.assetId ?? '';
  // Must come before the prefix check, because "drake_elder" also starts with "drake_" and would
  // become a plain dragon.
  if (assetId === 'drake_elder') return 'elder';
  if (assetId.startsWith('drake_')) return 'dragon';
  if (assetId.startsWith('herald_')) return 'herald';
  return assetId.startsWith('boss_') ? 'baron' : undefined;
}

/** Rows of `SUMMON_TEMPLATE_VISUALS` that are displayed in a special way. */
export const SummonTemplate = {
  SiegePioneer: 1,
  FruitPlant: 3,
  FruitOrb: 4,
  Shadow: 6,
  Origin: 7,
  Trap: 8,
  Decoy: 10,
  SpiritCrystal: 11,
} as const;

/**
 * The kind must be compared too: index 4 is the Spirit Dew among summons, but the Cinder Monkey
 * among monsters.
 */
export function isSummonOf(
  { kind, templateIdx }: { kind: UnitKind; templateIdx: number },
  template: number,
): boolean {
  return kind === 'summon' && templateIdx === template;
}

/** Whether heroes collect such summons by walking over them; nothing can target them. */
export function isPickupTemplate(templateIdx: number): boolean {
  // Only valid for an index already known to belong to a summon; `isPickup` checks the kind first.
  return templateIdx === SummonTemplate.FruitOrb || templateIdx === SummonTemplate.SpiritCrystal;
}

export function isPickup({ kind, templateIdx }: { kind: UnitKind; templateIdx: number }): boolean {
  return kind === 'summon' && isPickupTemplate(templateIdx);
}

/**
 * Rows must stay aligned with `SummonTemplate`: its `SpiritCrystal`, 11, has to find the crystal
 * in the last row.
 */
export const SUMMON_TEMPLATE_VISUALS: readonly (TemplateVisual | undefined)[] = [
  undefined,
  visual('herald_rift', 0.9, '攻城先锋', 'Siege Pioneer'),
  visual('prop_yangjian_flag', 1, '战旗', 'War Banner'),
  visual('prop_spirit_fruit_plant', 1, '甘露灵果', 'Spirit Fruit'),
  visual('prop_spirit_fruit_orb', 1, '灵露仙果', 'Spirit Dew'),
  visual('summon_tibbers', 1, '炎熊', 'Ember Bear'),
  visual('summon_vezore_shadow', 1, '魔影', 'Dark Shadow'),
  visual('summon_qinglian_origin', 1, '青莲本相', 'Lotus Origin'),
  visual('summon_shenji_trap', 1, '神机陷阱', 'Marksman Trap'),
  visual('summon_huanji_clone', 1, '幻姬分身', 'Illusion Clone'),
  visual('summon_qitian_decoy', 1, '齐天替身', 'Sage Decoy'),
  visual('prop_spirit_crystal', 1, '灵兵晶核', 'Spirit Crystal'),
];

/**
 * Has to remain a hoisted function declaration, because the tables above call it while the module
 * loads.
 */
function visual(assetId: string, scale: number, nameZh: string, nameEn: string): TemplateVisual {
  return { assetId, scale, nameZh, nameEn };
}
