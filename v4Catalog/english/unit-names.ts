import { EXHIBITION_PLAYERS } from '#catalog/english/exhibition-players';
import { ENGLISH_HEROES } from '#catalog/english/heroes';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { MINION_TYPES } from '#core/lanes/commander/doctrine-model';
import { MONSTER_TEMPLATE_VISUALS, SUMMON_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';

/**
 * Matches contain Chinese unit names. Names that do not come from the game, such as those of players, are
 * returned unchanged.
 */
export function englishUnitName(name: string): string {
  return UNIT_NAMES.get(name) ?? name;
}

const BOTS = {
  穹沙剑仙: 'Swordsage',
  太乙真人: 'Taiyi',
  赤脚大仙: 'Barefoot',
  东华帝君: 'Donghua',
  紫微星君: 'Ziwei',
  青莲居士: 'Qinglian',
  南极仙翁: 'Nanji',
  清源真君: 'Qingyuan',
  瑶池使者: 'Yaochi',
  九头虫: 'Ninehead',
  金角妖王: 'Goldhorn',
  青狮精: 'Bluemane',
  白象怪: 'Elephant',
  黑熊精: 'Black Bear',
  六耳猕猴: 'Six-Ears',
  蜘蛛妖后: 'Spider',
  蜈蚣精: 'Centipede',
  混世魔王: 'Havoc',
  铁背苍狼: 'Ironback',
};

const LARGEST_TEAM = 10;
/** Bots in online matches are numbered. */
const ONLINE_BOTS = Array.from({ length: LARGEST_TEAM }, (_, place) => ({
  [`天庭神将 ${place + 1}`]: `Celestial ${place + 1}`,
  [`妖盟战将 ${place + 1}`]: `Demon ${place + 1}`,
}));

const KINDS = {
  仙将: 'Hero',
  超级神兵: 'Super Minion',
  先锋神兵: 'Vanguard',
  远程神兵: 'Super Ranged Minion',
  守卫: 'Ward',
  失效的守卫: 'Disabled Ward',
  灵物: 'Spirit',
  野怪: 'Monster',
  防御塔: 'Turret',
  高地水晶: 'Inhibitor',
  水晶枢纽: 'Nexus',
  元素灵龙: 'Spirit Dragon',
  演武木桩: 'Dummy',
  友方木桩: 'Allied Dummy',
  // Causes of death that are not units.
  泉水禁制: 'Fountain',
  毒瘴: 'Poison Mist',
  未知: 'Unknown',
  // A side takes the credit if the unit that struck was out of sight.
  天庭: 'Celestial',
  妖盟: 'Demon',
  // Name of a player without an account in the chat of a local match.
  我: 'Me',
};

/** Chinese name → English name. */
export const UNIT_NAMES: ReadonlyMap<string, string> = new Map([
  ...Object.entries({ ...BOTS, ...EXHIBITION_PLAYERS, ...KINDS }),
  ...ONLINE_BOTS.flatMap(Object.entries<string>),
  ...Object.values(MINION_TYPES).flatMap(({ blueNameZh, redNameZh, nameEn }) =>
    [blueNameZh, redNameZh].map((name) => [name, nameEn] as const),
  ),
  ...[...MONSTER_TEMPLATE_VISUALS, ...SUMMON_TEMPLATE_VISUALS].flatMap((visual) =>
    visual ? [[visual.nameZh, visual.nameEn] as const] : [],
  ),
  ...[...HERO_DATA_TABLE.values()].map(
    ({ id, name }) => [name, ENGLISH_HEROES.get(id)?.name ?? name] as const,
  ),
]);
