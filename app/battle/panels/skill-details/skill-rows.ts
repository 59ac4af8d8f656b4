/*
 * Builds the display data for the skill panel, one row for each slot key. The rows merge the
 * hero's registry definition, UI descriptions, commentary kit and, when there is one, the live HUD
 * state of the player's own hero. The slot index ties these sources together, so their skill lists
 * must share one order. Missing data leads to a fallback value, not a missing row.
 */
import { describeHeroAbility } from '#catalog/ability-texts';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import {
  formatSkillRange,
  SKILL_ROLE_TAGS,
  SKILL_SLOT_KEYS,
  SKILL_TARGET_LABELS,
  skillResourceLabel,
} from '#catalog/skill-labels';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { skillOfForm } from '#core/model/hero-definition';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/**
 * The first item is the property read from the skill, followed by its Chinese and English labels.
 * Flags appear in this order.
 */
const MECHANICS = [
  ['isMobility', '位移', 'Dash'],
  ['flashBufferable', '支持闪现改向', 'Flash Buffer'],
  ['resetsAA', '重置普攻', 'AA Reset'],
  ['castableWhileDashing', '突进中可放', 'Cast in Dash'],
  ['castableWhileCC', '受控可放', 'Cast under CC'],
  ['isFormSwitch', '切换形态', 'Form Switch'],
  ['ignoreCdr', '不受冷却缩减', 'Ignores CDR'],
] as const;

export type SkillDetailRow = ReturnType<typeof buildSkillDetailRows>[number];

/** Q, W and E of the hero's form, and the ultimate, which is the same in all forms. */
export function buildSkillDetailRows(
  heroId: string,
  self: SelfHeroHudDetail | null,
  formId: string | undefined,
  zh: boolean,
) {
  const definition = sharedHeroRegistry.get(heroId);
  const { skillDescsZh, skillDescsEn } = getUiHero(heroId);
  const language = zh ? 'zh' : 'en';
  return SKILL_SLOT_KEYS.map((slot, slotIdx) => {
    const skill = skillOfForm(definition, formId, slotIdx);
    const told = HERO_COMMENTARY_KITS.get(heroId)?.skills[slotIdx];
    const rank = self?.skillLevels[slotIdx] ?? 0;
    // The list is never empty, which is what makes the non-null assertion on the next line hold.
    const cooldowns = skill?.cooldown?.length ? skill.cooldown : [10];
    // Ranks start at 1 and the list may be shorter than the ranks. With [10, 9, 8], rank 0 reads
    // 10 and rank 5 reads 8.
    const baseCd = cooldowns[Math.min(cooldowns.length, Math.max(1, rank)) - 1]!;
    // An unlearned skill gives 0, which makes liveMaxCd fall back to baseCd. A live 7.26 is shown
    // as 7.3.
    const liveCd = rank > 0 ? self?.skillMaxCooldownsSec[slotIdx] : 0;
    const castTime = skill?.castTime ?? 0;
    // Matters just for skills told as poke, which are tagged engage when they leap.
    const leaps = formId === 'hammer' || (skill?.isMobility && skill.targetType === 'enemyUnit');
    const tag = told && SKILL_ROLE_TAGS[told.role === 'poke' && leaps ? 'engage' : told.role];
    return {
      slotIdx,
      slot,
      rank,
      cooldowns,
      baseCd,
      name: (zh ? skill : describeHeroAbility(heroId, slot, 'en'))?.name ?? told?.name ?? slot,
      maxRank: skill?.maxRank ?? (slot === 'R' ? 3 : 5),
      liveMaxCd: liveCd ? Math.round(liveCd * 10) / 10 : baseCd,
      costs: skill?.cost?.length ? skill.cost : [0],
      resourceLabel: skillResourceLabel(skill?.costType ?? definition?.resourceType, zh),
      rangeText: skill ? formatSkillRange(skill.castRange ?? 0, zh) : '—',
      castTimeText: castTime > 0.01 ? `${castTime.toFixed(2)}s` : { zh: '瞬发', en: 'Instant' }[language],
      targetLabel: (skill ? SKILL_TARGET_LABELS[skill.targetType] : { zh: '主动技能', en: 'Active' })[
        language
      ],
      roleTag: tag && { label: tag[language], tone: tag.tone },
      mechanicFlags: MECHANICS.filter(([flag]) => skill?.[flag]).map(([, nameZh, nameEn]) =>
        zh ? nameZh : nameEn,
      ),
      description: (zh ? skillDescsZh : skillDescsEn)[slotIdx] ?? '',
    };
  });
}
