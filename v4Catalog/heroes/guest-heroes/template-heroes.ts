/*
 * Builds the display record and the inscription preset texts of a guest hero from its template.
 * The work lies mostly in filling gaps: an absent part falls back to a related one, and to a fixed
 * value if there is none. The rune page is the exception, since it is taken whole from the build
 * or replaced whole.
 */
import { heroSplashUrl } from '#catalog/heroes/hero-art';
import { fullMatrix, type HeroPresetTexts } from '#catalog/heroes/hero-meta';
import { type HeroDisplay, roleOfClass } from '#catalog/heroes/hero-record';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import { SKILL_KEYS } from '#core/model/basics';

/**
 * The order in which the combo is cast, not the slot order of SKILL_KEYS.
 */
const COMBO_KEYS = ['W', 'E', 'Q', 'R'] as const;

/** Optional parts of the template get default values. English texts default to the Chinese ones. */
export function displayTemplateHero(template: HeroTemplate): HeroDisplay {
  const { id, nameZh, titleZh, skillNamesZh, passiveNameZh, build } = template;
  const { titleEn = titleZh, skillNamesEn = skillNamesZh, passiveNameEn = passiveNameZh } = template;
  const { lanesZh = '', loreZh = '', passiveDescZh = '', primaryColor = '#e3b659' } = template;
  // Without descriptions the skill names stand in, in slot order. The English list falls back to
  // this one in turn, so a template with neither shows the Chinese names in both languages.
  const skillDescsZh = template.skillDescsZh ?? SKILL_KEYS.map((key) => skillNamesZh[key]);
  // The secondary colour follows the primary one, so a template with no colours gets the same
  // default for both. Slicing the boots takes at most one pair and adds nothing if the list is
  // empty, where an index would add undefined to the items.
  return {
    legacyHeroId: id,
    splashUrl: heroSplashUrl(id),
    nameZh,
    nameEn: template.nameEn ?? nameZh,
    titleZh,
    titleEn,
    role: roleOfClass(template.role),
    race: template.race ?? '',
    speciesZh: template.species ?? '',
    factionZh: template.faction ?? '',
    lanesZh,
    lanesEn: template.lanesEn ?? lanesZh,
    difficulty: template.difficulty ?? 1,
    accentColor: primaryColor,
    secondaryColor: template.secondaryColor ?? primaryColor,
    loreZh,
    loreEn: template.loreEn ?? loreZh,
    comboZh: COMBO_KEYS.map((key) => `${key} ${skillNamesZh[key]}`).join(' → '),
    comboEn: COMBO_KEYS.map((key) => `${key} ${skillNamesEn[key]}`).join(' -> '),
    ratings: template.v4Ratings ?? { attack: 5, magic: 5, defense: 5, control: 5 },
    passiveDescZh: `${passiveNameZh}：${passiveDescZh}`,
    passiveDescEn: `${passiveNameEn}: ${template.passiveDescEn ?? passiveDescZh}`,
    skillDescsZh,
    skillDescsEn: template.skillDescsEn ?? skillDescsZh,
    recommendedItems: [...build.boots.slice(0, 1), ...build.core, ...build.situational],
    recommendedRune: runePageOf(build),
    skins: [
      {
        id: `${id}_classic`,
        nameZh: titleZh,
        nameEn: titleEn,
        tier: 'classic',
        priceCoupons: 0,
        accent: primaryColor,
      },
    ],
  };
}

/** Incomplete rune pages cannot be used in a match, so the default page replaces them. */
function runePageOf(build: HeroTemplate['build']): HeroDisplay['recommendedRune'] {
  const { runeTree, keystone, primaryMinors, secondaryTree, secondaryMinors, shards } = build;
  // One absent part is enough to drop the build's own keystone too: a build with a keystone but no
  // shards gets the default page, not a mixture. An empty list counts as present and is passed on.
  if (!primaryMinors || !secondaryTree || !secondaryMinors || !shards) return DEFAULT_RUNE_PAGE;
  return { primaryTree: runeTree, keystone, primaryMinors, secondaryTree, secondaryMinors, shards };
}

export function templatePresetTexts(template: HeroTemplate): HeroPresetTexts {
  const { nameZh, titleZh, role, weaponZh = '兵刃', skillNamesZh: skills } = template;
  // The core and the skill preset differ in their third id alone, and the balanced one shares that
  // id with the core preset. No tag is given for the balanced preset.
  return {
    coreNameZh: `${titleZh}核心输出流`,
    coreTagZh: `${role}核心`,
    coreDescZh: `围绕 ${nameZh} 的 ${weaponZh} 输出节奏配置高穿透与续航铭文。`,
    coreMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_ruisun'),
    balNameZh: `${titleZh}均衡团战流`,
    balDescZh: `兼顾血量回复、护盾与穿透，提升 ${nameZh} 中后期团战容错。`,
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_ruisun'),
    specNameZh: `${titleZh}高频技能流`,
    specTagZh: '高频技能',
    specDescZh: `缩短 Q ${skills.Q}、E ${skills.E} 与 R ${skills.R} 冷却，持续压制战局。`,
    specMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_chengming'),
  };
}
