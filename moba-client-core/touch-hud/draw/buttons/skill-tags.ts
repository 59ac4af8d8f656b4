import { GUEST_HEROES } from '#core/heroes/guest-heroes/guest-heroes';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import { isTranslated } from '#shared/text/translate';

type Tags = readonly string[] | undefined;

/** One word for what each skill does, in the order Q, W, E, R. */
const SKILL_TAGS = new Map<string, { zh: Tags; en?: Tags }>([
  ['pk_jianxian', { zh: ['沉默', '护盾', '旋风', '斩杀'], en: ['Silence', 'Shield', 'Spin', 'Execute'] }],
  ['vagner', { zh: ['点燃', '护盾', '界域', '互换'], en: ['Burn', 'Shield', 'Ring', 'Swap'] }],
  ['lyra', { zh: ['弹射', '护盾', '禁锢', '星翼'], en: ['Bounce', 'Shield', 'Root', 'Wings'] }],
  ['libai', { zh: ['突进', '眩晕', '减速', '无踪'], en: ['Dash', 'Stun', 'Slow', 'Vanish'] }],
  ['aeria_frost_archer', { zh: ['攻速', '减速', '击退', '眩晕'], en: ['Haste', 'Slow', 'Push', 'Stun'] }],
  ['valeria_hex_sheriff', { zh: ['贯射', '禁锢', '后跃', '狙击'], en: ['Pierce', 'Root', 'Hop', 'Snipe'] }],
  ['agis', { zh: ['钩拉', '护盾', '震退', '穹顶'], en: ['Hook', 'Shield', 'Push', 'Dome'] }],
  ['orik', { zh: ['减速', '护友', '护盾', '击飞'], en: ['Slow', 'Guard', 'Shield', 'Launch'] }],
  ['kazar', { zh: ['雷符', '禁锢', '护盾', '落碑'], en: ['Bolt', 'Root', 'Shield', 'Stele'] }],
  ['vespera', { zh: ['镜印', '突进', '禁锢', '致盲'], en: ['Mark', 'Dash', 'Root', 'Blind'] }],
  ['kazim', { zh: ['破甲', '冲锋', '嘲讽', '霸体'], en: ['Shred', 'Charge', 'Taunt', 'Rampage'] }],
  ['wukong_jade', { zh: ['破甲', '突进', '筋斗', '击飞'], en: ['Shred', 'Dash', 'Cloud', 'Launch'] }],
  ['lan_zephyr', { zh: ['击飞', '护盾', '突进', '瞬斩'], en: ['Launch', 'Shield', 'Dash', 'Blink'] }],
  ...GUEST_HEROES.map(({ id, tagsZh }) => [id, { zh: tagsZh }] as const),
]);

export function skillTag(heroId: string, slot: number): string {
  const { zh, en = zh } = SKILL_TAGS.get(heroId) ?? {};
  return (isTranslated() ? en : zh)?.[slot] ?? (slot === ULTIMATE_SLOT ? '大招' : '伤害');
}
