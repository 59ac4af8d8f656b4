import { GUEST_HEROES } from '#core/heroes/guest-heroes/guest-heroes';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import { isTranslated } from '#shared/text/translate';

type Tags = readonly (string | undefined)[] | undefined;

/** One word for what a skill does, in the order Q, W, E, R. Other ultimates and skills have a common one. */
const SKILL_TAGS = new Map<string, { zh: Tags; en?: Tags }>([
  ['pk_jianxian', { zh: ['沉默', '护盾', '旋风', '斩杀'], en: ['Silence', 'Shield', 'Spin', 'Execute'] }],
  ['vagner', { zh: ['点燃', '护盾', '界域', '互换'], en: ['Burn', 'Shield', 'Ring', 'Swap'] }],
  ['lyra', { zh: ['弹射', '护盾', '禁锢', '星翼'], en: ['Bounce', 'Shield', 'Root', 'Wings'] }],
  // These skills do no damage, so the usual word would be wrong.
  ['aeria_frost_archer', { zh: ['攻速'], en: ['Haste'] }],
  ['agis', { zh: [undefined, '护盾'], en: [undefined, 'Shield'] }],
  ['orik', { zh: [undefined, undefined, '护盾'], en: [undefined, undefined, 'Shield'] }],
  ['lan_zephyr', { zh: [undefined, '护盾'], en: [undefined, 'Shield'] }],
  ...GUEST_HEROES.map(({ id, tagsZh }) => [id, { zh: tagsZh }] as const),
]);

export function skillTag(heroId: string, slot: number): string {
  const { zh, en = zh } = SKILL_TAGS.get(heroId) ?? {};
  return (isTranslated() ? en : zh)?.[slot] ?? (slot === ULTIMATE_SLOT ? '大招' : '伤害');
}
