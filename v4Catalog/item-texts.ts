/*
 * Turns item definitions into tooltip lines in Chinese or English. Stats are formatted on demand
 * from a table that fixes order, unit and label, while passive and active texts are built once at
 * load in both languages and then only looked up.
 */
import { ITEM_ACTIVES, ITEM_PASSIVES } from '#core/catalogs/item-catalog';
import type { ItemDefinition } from '#core/model/items';

/** Returns a line for each stat of the item, such as "+40 AD" or "+25% AS". */
export function formatItemStatLines({ stats }: Pick<ItemDefinition, 'stats'>, zh: boolean): string[] {
  return STAT_LINES.flatMap(([key, kind, labelZh, labelEn]) => {
    const value = stats[key];
    // Drops absent stats and zeros alike.
    if (!value) return [];
    // Percent stats are stored as fractions and rounded to whole percents: 0.125 becomes 13%. Flat
    // values are printed unrounded.
    return `+${kind === 'flat' ? value : `${Math.round(value * 100)}%`} ${zh ? labelZh : labelEn}`;
  });
}

/** Returns a line for each passive of the item and for its active. */
export function formatItemEffectLines(
  { passives = [], uniquePassives = [], active }: ItemDefinition,
  zh: boolean,
): string[] {
  const effects = [...passives, ...uniquePassives].map((id) => ITEM_PASSIVE_TEXT.get(id));
  // An id without a text yields undefined, then an empty array, which flatMap removes.
  return [...effects, ITEM_ACTIVE_TEXT.get(active?.id ?? '')].flatMap(
    (line) => line?.[zh ? 'zh' : 'en'] ?? [],
  );
}

interface TooltipLine {
  readonly zh: string;
  readonly en: string;
}

const ITEM_PASSIVE_TEXT: ReadonlyMap<string, TooltipLine> = new Map(
  [...ITEM_PASSIVES].map(([id, passive]) => [
    id,
    tooltipLine(passive, passive.unique ? ['唯一被动', 'Unique Passive'] : ['被动', 'Passive']),
  ]),
);

export const ITEM_ACTIVE_TEXT: ReadonlyMap<string, TooltipLine> = new Map(
  [...ITEM_ACTIVES].map(([id, active]) => [id, tooltipLine(active, ['主动', 'Active'])]),
);

/**
 * Must stay a hoisted function, because the two maps above call it while the module loads.
 */
function tooltipLine(
  { nameZh, nameEn, descZh, descEn }: Record<`${'name' | 'desc'}${'Zh' | 'En'}`, string>,
  [kindZh, kindEn]: [string, string],
): TooltipLine {
  return { zh: `${kindZh}·${nameZh}：${descZh}`, en: `${kindEn} (${nameEn}): ${descEn}` };
}

type StatLine = readonly [keyof ItemDefinition['stats'], kind: 'flat' | 'percent', zh: string, en: string];

/**
 * The order here is the order on screen, and a stat without a row is not shown. ms and msPct share
 * a label; only the percent sign tells them apart.
 */
const STAT_LINES: readonly StatLine[] = [
  ['ad', 'flat', '攻击', 'AD'],
  ['ap', 'flat', '法强', 'AP'],
  ['as', 'percent', '攻速', 'AS'],
  ['crit', 'percent', '暴击', 'Crit'],
  ['ls', 'percent', '吸血', 'LS'],
  ['sv', 'percent', '法吸', 'SV'],
  ['omnivamp', 'percent', '全能吸血', 'Vamp'],
  ['healPowerBonus', 'percent', '治疗护盾', 'Heal/Shield'],
  ['armorPenFlat', 'flat', '护穿', 'Lethality'],
  ['armorPenPct', 'percent', '护甲穿透', 'ArPen'],
  ['magicPenFlat', 'flat', '法穿', 'MPen'],
  ['magicPenPct', 'percent', '法术穿透', 'MPen%'],
  ['hp', 'flat', '生命', 'HP'],
  ['mp', 'flat', '法力', 'MP'],
  ['hpRegen5', 'flat', '回血/5s', 'HP5'],
  ['mpRegen5', 'flat', '回蓝/5s', 'MP5'],
  ['armor', 'flat', '护甲', 'AR'],
  ['mr', 'flat', '魔抗', 'MR'],
  ['cdr', 'percent', '冷缩', 'CDR'],
  ['tenacity', 'percent', '韧性', 'Tenacity'],
  ['ms', 'flat', '移速', 'MS'],
  ['msPct', 'percent', '移速', 'MS'],
];
