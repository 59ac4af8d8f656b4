import { GUEST_HEROES } from '#core/heroes/guest-heroes/guest-heroes';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import { isTranslated } from '#shared/text/translate';

type Tags = readonly (string | undefined)[] | undefined;

/** One word for what a skill does, in the order Q, W, E, R. Other ultimates and skills have a common one. */
const SKILL_TAGS = new Map<string, { zh: Tags; en?: Tags }>([
  ['pk_jianxian', { zh: ['沉默', '护盾', '旋风', '斩杀'], en: ['Silence', 'Shield', 'Spin', 'Execute'] }],
  ['vagner', { zh: ['点燃', '护盾', '界域', '互换'], en: ['Burn', 'Shield', 'Ring', 'Swap'] }],
  ['lyra', { zh: ['弹射', '护盾', '禁锢', '星翼'], en: ['Bounce', 'Shield', 'Root', 'Wings'] }],
  ['libai', { zh: ['突进', '眩晕', '减速'], en: ['Dash', 'Stun', 'Slow'] }],
  ['aeria_frost_archer', { zh: ['攻速', '减速', '击退'], en: ['Haste', 'Slow', 'Push'] }],
  ['valeria_hex_sheriff', { zh: [undefined, '禁锢', '后跃'], en: [undefined, 'Root', 'Retreat'] }],
  ['agis', { zh: ['牵引', '护盾', '击飞'], en: ['Pull', 'Shield', 'Toss'] }],
  ['orik', { zh: ['减速', '突进', '护盾'], en: ['Slow', 'Dash', 'Shield'] }],
  ['kazar', { zh: [undefined, '禁锢'], en: [undefined, 'Root'] }],
  ['vespera', { zh: [undefined, '突进', '禁锢'], en: [undefined, 'Dash', 'Root'] }],
  ['kazim', { zh: ['减速', '冲锋', '嘲讽'], en: ['Slow', 'Charge', 'Taunt'] }],
  ['wukong_jade', { zh: [undefined, '突进', '突进'], en: [undefined, 'Dash', 'Dash'] }],
  ['lan_zephyr', { zh: [undefined, '护盾', '突进'], en: [undefined, 'Shield', 'Dash'] }],
  ...GUEST_HEROES.map(({ id, tagsZh }) => [id, { zh: tagsZh }] as const),
]);

export function skillTag(heroId: string, slot: number): string {
  const { zh, en = zh } = SKILL_TAGS.get(heroId) ?? {};
  return (isTranslated() ? en : zh)?.[slot] ?? (slot === ULTIMATE_SLOT ? '大招' : '伤害');
}
