/*
 * Builds the texts of the action bar's tooltips as plain data, which TooltipCard then draws. The
 * skill and passive tooltips are computed from the hero state, so they follow rank, cost and time
 * left; those for spells and items get an id or a definition from their slot. The language is read
 * through say and isChinese at the moment of the call, so a result must be rebuilt, not kept, when
 * the language changes. Optional parts are written as conditions in a list, and present drops
 * those that do not apply.
 */
import { passiveOf, skillOf } from '#app/battle/hud/action-bar/slot-states';
import { heroName, spellWords } from '#app/battle/hud/hud-texts';
import { describeHeroAbility } from '#catalog/ability-texts';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { formatItemEffectLines, formatItemStatLines } from '#catalog/item-texts';
import { stripSkillNamePrefix } from '#catalog/skill-labels';
import { getItemDef } from '#core/catalogs/item-catalog';
import { computeItemRefund } from '#core/content/items/purchase-cost';
import { SUPPORT_QUEST_END_GOLD, SUPPORT_QUEST_UPGRADE_GOLD } from '#core/content/items/support-quest';
import type { SkillTargetType } from '#core/model/hero-definition';
import type { ItemDefinition } from '#core/model/items';
import type { TextPair } from '#shared/text/text-pair';
import type { ItemSlotBadge } from '#shared/view/hud-buffs';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { isChinese, say } from '#ui/language/i18n';
import { itemName } from '#ui/language/item-name';

/** The content of a tooltip in the action bar. */
export interface HudTooltip {
  title: string;
  /** Of the title. */
  color?: string;
  /**
   * May be empty, in which case the card leaves out the paragraph.
   */
  desc: string;
  meta: string;
  /**
   * TooltipCard uses the tags as React keys, so one tooltip must not repeat a tag.
   */
  tags?: string[];
  stats?: string[];
}

/**
 * The Record type demands a label for each target type, so adding a type does not compile until it
 * is named here. The pairs are in the order that say expects, Chinese and then English.
 */
const TARGET_TYPE_LABELS: Readonly<Record<SkillTargetType, TextPair>> = {
  enemyUnit: ['单体指向', 'Unit Target'],
  allyUnit: ['友方指向', 'Ally Target'],
  anyUnit: ['指向目标', 'Unit Target'],
  direction: ['方向弹道', 'Skillshot'],
  ground: ['区域施法', 'Area'],
  self: ['自身释放', 'Self'],
  none: ['自身释放', 'Self'],
  vector: ['矢量施法', 'Vector'],
};
/** The match sends the gold as half its value, in one byte. */
const MOST_SENT_QUEST_GOLD = 510;
/**
 * Highest stack counts by item id. badgeLine treats an item that is not listed here as having
 * plain stacks or charges.
 */
const MOST_GLORY: ReadonlyMap<string, number> = new Map([
  ['i_dark_seal', 10],
  ['i_mejai', 25],
]);

export function skillTooltip(self: SelfHeroHudDetail, slot: number, keyLabel: string): HudTooltip {
  const { letter, record, rank, maxRank, cost, fullCooldownSec, usesEnergy } = skillOf(self, slot);
  const { skillDescsZh, skillDescsEn } = getUiHero(self.heroId);
  // In English the name comes from the ability texts and falls back to the record's own name. The
  // slot letter is the last resort in both languages.
  const name =
    say(record?.name, describeHeroAbility(self.heroId, letter, 'en')?.name ?? record?.name) ?? letter;
  const range = Math.round(self.skillRanges[slot] ?? 0);
  const cooldowns = record?.cooldown ?? [];
  // The separator belongs to the price, so a free skill shows its cooldown alone.
  const price = cost > 0 ? `${Math.round(cost)} ${usesEnergy ? say('气', 'EN') : say('灵', 'MP')} · ` : '';
  // Turning the rounded text back into a number drops a trailing zero: 8 s reads "8s" and 7.46 s
  // reads "7.5s". The line of cooldowns by rank appears just when they differ: 10, 9 and 8 give
  // "10/9/8s", while three equal values give no line.
  return {
    title: `[${keyLabel}] ${name} (Lv.${rank}/${maxRank})`,
    desc: stripSkillNamePrefix(say(skillDescsZh, skillDescsEn)[slot] ?? '', name),
    meta: `${price}${Number(fullCooldownSec.toFixed(1))}s`,
    tags: present([
      letter === 'R' && say('终极绝技', 'Ultimate'),
      record && say(...TARGET_TYPE_LABELS[record.targetType]),
      range > 0 && `${say('射程', 'Range')} ${range}`,
    ]),
    stats: present([new Set(cooldowns).size > 1 && `${say('各阶冷却', 'CD')} ${cooldowns.join('/')}s`]),
  };
}

export function passiveTooltip(self: SelfHeroHudDetail): HudTooltip {
  const { passiveDescZh, passiveDescEn } = getUiHero(self.heroId);
  // Undefined while no matching buff runs. An active passive with no noticeable time left has an
  // empty left, which adds nothing after the word for active.
  const active = passiveOf(self);
  return {
    title: `${say('被动', 'Passive')} · ${heroName(self.heroId)}`,
    desc: say(passiveDescZh, passiveDescEn),
    meta: active
      ? say('生效中', 'Active') + (active.left && ` · ${active.left}s`)
      : say('天生被动', 'Passive'),
  };
}

export function spellTooltip(spellId: string, keyLabel: string): HudTooltip {
  const { name, desc } = spellWords(spellId);
  return { title: `[${keyLabel}] ${name}`, desc, meta: say('仙术', 'Immortal Spell') };
}

export function emptyTrinketTooltip(keyLabel: string): HudTooltip {
  return {
    title: `[${keyLabel}] ${say('灵眼守卫', 'Ward Trinket')}`,
    desc: say('在目标位置放置隐形守卫，点亮周边迷雾视野。', 'Place a stealth ward to reveal fog of war.'),
    meta: say('饰品', 'Trinket'),
    tags: [say('主动', 'Active'), say('视野', 'Vision')],
  };
}

export function pioneerEyeTooltip(keyLabel: string): HudTooltip {
  return {
    title: `[${keyLabel}] ${say('先锋之眼', 'Pioneer Eye')}`,
    desc: say(
      '在你所在的一路召唤攻城先锋。用掉之前不能使用饰品。',
      'Summons the Siege Pioneer on your lane. Until then, your trinket has to wait.',
    ),
    meta: say('一次性', 'Single use'),
    tags: [say('主动', 'Active')],
  };
}

export function itemSlotTooltip(
  item: ItemDefinition,
  keyLabel: string,
  { badge, enchantId }: { badge?: ItemSlotBadge; enchantId?: string },
): HudTooltip {
  const { passives = [], uniquePassives = [], active } = item;
  const enchant = getItemDef(enchantId ?? '');
  const stats = formatItemStatLines(item, isChinese());
  // The order is what the player reads: the counter, then the enchantment, then the item's own
  // effects. An enchantment contributes just its first effect line, or its name if it has none.
  const lines = present([
    badge && badgeLine(item, badge),
    enchant &&
      (formatItemEffectLines(enchant, isChinese())[0] ?? `${say('附魔：', 'Enchant: ')}${itemName(enchant)}`),
    ...formatItemEffectLines(item, isChinese()),
  ]);
  // Used just when there are no lines at all, so that the description is never empty.
  const plain =
    stats.length > 0
      ? say('已装备属性加成', 'Equipped stat bonus')
      : say('战场道具 / 守望信物', 'Battle item / vision trinket');
  // The enchantment is passed along because the refund is computed for the item together with it.
  // The amount is shown just for items that have a price and give something back.
  const refund = computeItemRefund({ itemId: item.id, enchantId });
  return {
    title: `[${keyLabel}] ${itemName(item)}`,
    desc: lines.join(' · ') || plain,
    meta:
      item.cost > 0
        ? `${item.cost}g${refund > 0 ? ` · ${say('售', 'Sell')} ${refund}g` : ''}`
        : say('免费', 'Free'),
    stats,
    tags: present([
      active && say('主动', 'Active'),
      active?.usableWhileDead && say('阵亡可用', 'Usable Dead'),
      passives.length > 0 && say('可叠加被动', 'Stackable'),
      uniquePassives.length > 0 && say('唯一被动', 'Unique'),
      enchant && say('已附魔', 'Enchanted'),
      item.category === 'trinket' && say('饰品', 'Trinket'),
    ]),
  };
}

/**
 * The kind of badge decides first, then the item's id, and the category last. An item listed in
 * MOST_GLORY is therefore shown with its stack limit even if its category is consumable.
 */
function badgeLine({ id, category }: ItemDefinition, { kind, value }: ItemSlotBadge): string {
  if (kind === 'tear') return say(`法力积蓄：${value} / 360 法力`, `Mana Charge: ${value} / 360 MP`);
  if (kind === 'energize') return say(`盈能充能：${value} / 100`, `Energized: ${value} / 100`);
  if (kind === 'quest') {
    const goal = id === 'i_sup1' ? SUPPORT_QUEST_UPGRADE_GOLD : SUPPORT_QUEST_END_GOLD;
    // Half the value must fit in a byte, so 255 × 2 = 510 is the highest amount that can arrive.
    // At 510 the true amount may be higher, hence "510+", while 508 is shown as it is.
    const earned = value < MOST_SENT_QUEST_GOLD ? value : `${value}+`;
    return say(`任务赏金：${earned} / ${goal} 金`, `Quest Gold: ${earned} / ${goal}g`);
  }
  const most = MOST_GLORY.get(id);
  if (most) return say(`荣耀层数：${value} / ${most} 层`, `Glory Stacks: ${value} / ${most}`);
  return category === 'consumable'
    ? say(`当前堆叠：${value} 层`, `Stacks: ${value}`)
    : say(`剩余充能：${value} 层`, `Charges: ${value}`);
}

function present(texts: (string | false | undefined)[]): string[] {
  // An empty string is kept; just false and undefined are dropped. The typeof test also narrows
  // the result to string[].
  return texts.filter((text) => typeof text === 'string');
}
