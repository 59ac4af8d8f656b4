/*
 * Turns a guest hero template into the commentary kit and the caster profile, by setting its names
 * into fixed Chinese sentences. Both functions read nothing but the template, so heroes made here
 * differ in names, descriptions and archetype while they share the combo, the skill roles and the
 * sentence patterns. A template without a weapon gets a generic word for one in either result.
 */
import type { HeroCasterProfile, HeroCommentaryKit } from '#catalog/heroes/hero-commentary';
import type { CasterArchetype, KitLine } from '#catalog/heroes/hero-meta';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import { SKILL_KEYS } from '#core/model/basics';

/**
 * Indexed by slot, as are mechanics and castLines in templateKit, so all three must keep the order
 * of SKILL_KEYS: Q, W, E, R.
 */
const ROLES = ['burst', 'shield', 'burst', 'zone'] as const;

/** All template heroes have the same four skills with different names. */
export function templateKit(template: HeroTemplate): HeroCommentaryKit {
  const { id: heroId, nameZh, titleZh, weaponZh = '兵刃', skillNamesZh: names } = template;
  const { Q, W, E, R } = names;
  const mechanics = [template.qDescZh, template.wDescZh, template.eDescZh, template.rDescZh];
  const castLines: KitLine[] = [
    ({ hero, zone, victim = '对手' }) => `${Q}！！${zone}${hero}挥动${weaponZh}直取${victim}！`,
    ({ hero, zone }) => `${W}！！${zone}${hero}撑起护体灵光！`,
    ({ hero, zone, victim = '前排' }) => `${E}！！${zone}${hero}横扫${victim}！`,
    ({ hero, zone, victim = '敌阵' }) => `${R}！！${zone}${hero}在${victim}头顶引爆领域！`,
  ];
  // The trigger slots must agree with comboNameZh: slot 2 is E and slot 0 is Q. The figures in
  // level6SpikeZh are plain text shared by all templates, so they do not follow a change to the
  // skill itself.
  return {
    heroId,
    nameZh,
    passiveName: template.passiveNameZh,
    passiveNoteZh: template.passiveDescZh ?? '',
    signatureComboZh: `W ${W} → E ${E} → Q ${Q} → R ${R}`,
    level6SpikeZh: `六级解锁【${R}】，320范围爆发并留下3秒余波，对残血目标追加25%斩杀伤害`,
    counterplayZh: `避开【${R}】的核心区域，等${W}的护盾消失再集火${nameZh}。`,
    comboTrigger: {
      firstSlot: 2,
      secondSlot: 0,
      comboNameZh: `${E}接${Q}`,
      callout: ({ hero, zone, victim = '敌阵' }) =>
        `${titleZh}发威！！${zone}${hero}${E}起手破甲，${Q}贯穿${victim}！`,
    },
    skills: SKILL_KEYS.map((key, slot) => ({
      slot,
      key,
      name: names[key],
      role: ROLES[slot]!,
      highlightOnCast: true,
      mechanicZh: mechanics[slot] ?? '',
      castLines: [castLines[slot]!],
    })),
  };
}

/**
 * Renames the archetype 'support' to 'sustain' and passes others through; the cast keeps the
 * compiler from checking that they are known to the casters.
 */
export function templateProfile(template: HeroTemplate): HeroCasterProfile {
  const { nameZh, titleZh, passiveNameZh, weaponZh = '兵刃', casterArchetype = 'skirmisher' } = template;
  const { W, R } = template.skillNamesZh;
  return {
    epithet: titleZh,
    archetype: (casterArchetype === 'support' ? 'sustain' : casterArchetype) as CasterArchetype,
    kitFlavor: `${passiveNameZh}叠层联动、${W}护体与${R}团战绝杀`,
    carryCue: `${nameZh}挥动${weaponZh}大开大合，一记${R}直接把团战局面瞬间撕裂`,
  };
}
