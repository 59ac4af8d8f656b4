/*
 * Holds the words and colors for the inspector's types, teams, units and stat sources, and turns
 * such tables into options for controls. Most tables are keyed by a union type, so a new member
 * without an entry fails to compile. The two keyed by plain strings need a fallback for unknown
 * keys instead. Options translate their label when it is read, not when they are built.
 */
import type { DamageType, Team, UnitKind } from '#core/model/basics';
import type { DamageOutcome, DamageSourceTag, VampHeal } from '#core/model/damage-trace';
import { translate } from '#shared/text/translate';
import type { Tone } from '#ui/theme/tone';

/* Labels are in Chinese here and are translated where they are displayed. */

export const DAMAGE_TYPES: readonly DamageType[] = ['physical', 'magical', 'true'];

export const DAMAGE_TYPE_STYLES: Readonly<Record<DamageType, { label: string; color: string }>> = {
  physical: { label: '物理', color: '#fb923c' },
  magical: { label: '法术', color: '#a78bfa' },
  true: { label: '真实', color: '#7dd3fc' },
};

/**
 * Keyed by any string, so a lookup may find nothing; the shield card then shows the raw type. The
 * key is "magic" here, whereas the damage type is "magical".
 */
export const SHIELD_TYPE_LABELS: Readonly<Record<string, string>> = {
  physical: '物理盾',
  magic: '法术盾',
  universal: '全能盾',
};

/**
 * The detail view uses these for hits that ended early, so the normal entry is there to complete
 * the record.
 */
export const DAMAGE_OUTCOME_LABELS: Readonly<Record<DamageOutcome, string>> = {
  normal: '命中',
  miss_blind: '致盲落空',
  blocked_structure_ability: '建筑免疫技能',
  blocked_stasis: '凝滞免疫',
  blocked_untargetable: '不可选取',
  blocked_invulnerable: '无敌免疫',
  blocked_spell_shield: '法术屏障',
  ward_rule: '守卫规则',
};

export const VAMP_KIND_LABELS: Readonly<Record<VampHeal['kind'], string>> = {
  lifesteal: '物理吸血',
  spellvamp: '法术吸血',
  omnivamp: '全能吸血',
  elixir_wrath: '愤怒合剂',
};

export const SOURCE_TAG_LABELS: Readonly<Record<DamageSourceTag, string>> = {
  auto_attack: '普攻',
  ability: '技能',
  summoner: '通用法术',
  dot: '持续伤害',
  turret: '防御塔',
  item_proc: '装备',
  rune_proc: '符文',
  fountain: '泉水',
  other: '其他',
};

/**
 * Damage can come from no team at all, which is why the environment is added to the teams here and
 * in the colors below.
 */
export const TEAM_LABELS: Readonly<Record<Team | 'environment', string>> = {
  blue: '蓝方',
  red: '红方',
  neutral: '中立',
  environment: '环境',
};

export const TEAM_COLORS: Readonly<Record<Team | 'environment', string>> = {
  blue: 'var(--azure)',
  red: 'var(--cinnabar)',
  neutral: 'var(--gold)',
  environment: 'var(--text-faint)',
};

export const UNIT_KIND_LABELS: Readonly<Record<UnitKind | 'environment', string>> = {
  hero: '英雄',
  minion: '小兵',
  monster: '野怪',
  turret: '防御塔',
  inhibitor: '水晶',
  nexus: '基地',
  ward: '守卫',
  summon: '召唤物',
  flag: '旗帜',
  environment: '环境',
};

interface CategoryStyle {
  label: string;
  tone: Tone;
  color: string;
}

/**
 * Serves both as the entry for "base" and as the fallback for unknown categories.
 */
const BASE_STYLE: CategoryStyle = { label: '基础', tone: 'plain', color: '#94a3b8' };

/**
 * A map, because categories arrive as plain strings: an unknown one gives undefined, and names
 * such as "constructor" can't hit an inherited property.
 */
const CONTRIBUTION_CATEGORY_STYLES: ReadonlyMap<string, CategoryStyle> = new Map<string, CategoryStyle>([
  ['base', BASE_STYLE],
  ['growth', { label: '成长', tone: 'jade', color: '#5eead4' }],
  ['form', { label: '形态', tone: 'violet', color: '#e879f9' }],
  ['buff', { label: '增益', tone: 'jade', color: '#4ade80' }],
  ['item', { label: '装备', tone: 'gold', color: '#fbbf24' }],
  ['enchant', { label: '附魔', tone: 'gold', color: '#fde68a' }],
  ['item_passive', { label: '装备被动', tone: 'gold', color: '#fb923c' }],
  ['rune', { label: '符文', tone: 'violet', color: '#a78bfa' }],
  ['inscription', { label: '铭文', tone: 'azure', color: '#38bdf8' }],
  ['shard', { label: '碎片', tone: 'violet', color: '#c4b5fd' }],
  ['adaptive', { label: '适应', tone: 'azure', color: '#818cf8' }],
  ['cc', { label: '控制', tone: 'cinnabar', color: '#f87171' }],
  ['dragon', { label: '龙魂', tone: 'cinnabar', color: '#fb7185' }],
  ['mode', { label: '模式', tone: 'plain', color: '#d6d3d1' }],
]);

/**
 * Never returns undefined, so callers can read label, tone and color directly.
 */
export function categoryStyle(category: string): CategoryStyle {
  return CONTRIBUTION_CATEGORY_STYLES.get(category) ?? BASE_STYLE;
}

/** Converts labels to options of a control, in the current language. */
export function optionsOf<Value extends string | number>(labels: Readonly<Record<Value, string>>) {
  // Options appear in the order in which the table lists its names, so rearranging a table
  // rearranges the control.
  return (Object.keys(labels) as Value[]).map((value) => option(value, labels[value]));
}

export function option<Value>(value: Value, labelZh: string) {
  return {
    value,
    // A getter, so options built once at startup still follow a later change of language.
    // Spreading or copying an option freezes the text in the language of that moment.
    get label() {
      return translate(labelZh);
    },
  };
}
