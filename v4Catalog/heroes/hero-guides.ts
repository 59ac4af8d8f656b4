/*
 * Writes the guide of each hero: story, skill order, combo, matchups and purchases. Most of it
 * comes from the metadata and hero data, but the combo texts, the English title and the items are
 * read from the catalog, so that guide and hero page agree. The catalog must therefore be complete
 * before the guides are written, and it must not import this module in turn. Much of the advice on
 * matchups is the same stock sentence for every hero.
 */
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { HeroV1Meta } from '#catalog/heroes/hero-meta';
import { tabulateHeroes, type WholeHeroData } from '#catalog/heroes/hero-metadata';
import { FACTION_NAMES_EN, FALLBACK_HERO_ID } from '#catalog/heroes/hero-record';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { ECONOMY_CONFIG } from '#core/model/economy-config';

/** The story of a hero and advice on how to play it. */
export interface HeroGuideProfile {
  readonly factionZh: string;
  readonly factionEn: string;
  readonly mottoZh: string;
  readonly mottoEn: string;
  readonly weaponNameZh: string;
  readonly weaponNameEn: string;
  readonly loreChaptersZh: readonly string[];
  readonly loreFullEn: string;
  readonly skillMaxOrder: SkillMaxOrder;
  readonly combos: readonly HeroCombo[];
  readonly laningTipsZh: string;
  readonly teamfightTipsZh: string;
  readonly strongAgainst: readonly HeroMatchup[];
  readonly weakAgainst: readonly HeroMatchup[];
  readonly buildPhases: {
    readonly starter: readonly string[];
    readonly core: readonly string[];
    readonly situational: readonly {
      readonly itemId: string;
      readonly noteZh: string;
      readonly noteEn: string;
    }[];
  };
  readonly recommendedSpells: readonly [string, string];
  readonly runeReasonZh: string;
  /** Keyed by skin id. */
  readonly skinLoreZh: ReadonlyMap<string, string>;
}

/**
 * Keeps the primary and secondary skill of the metadata next to the plan derived from them.
 */
export type SkillMaxOrder = HeroV1Meta['maxOrder'] & {
  /** The skill to improve at each level, starting with level 1. */
  readonly levels: readonly SkillKey[];
};

export interface HeroCombo {
  readonly nameZh: string;
  readonly nameEn: string;
  readonly keys: readonly string[];
  readonly difficulty: '基础' | '进阶' | '绝技';
  readonly descZh: string;
  readonly descEn: string;
}

export interface HeroMatchup {
  readonly heroId: string;
  readonly reasonZh: string;
  readonly reasonEn: string;
}

/**
 * Must be set before writeGuide first runs, so it stands above the table that is built with it.
 * The same holds for the next constant.
 */
const CORE_ITEMS = 4;
const ADVANCED_DIFFICULTY = 3;

export const HERO_GUIDE_PROFILES: ReadonlyMap<string, HeroGuideProfile> = tabulateHeroes(writeGuide);

/** Returns the guide of the fallback hero if there is none for this id. */
export function getHeroGuideProfile(heroId?: string | null): HeroGuideProfile {
  return HERO_GUIDE_PROFILES.get(heroId ?? '') ?? HERO_GUIDE_PROFILES.get(FALLBACK_HERO_ID)!;
}

function writeGuide(meta: HeroV1Meta, data: WholeHeroData): HeroGuideProfile {
  // Takes the record that players see, which is the template's if a template shares this id. An id
  // unknown to the catalog would silently bring in the texts of the fallback hero.
  const { titleEn, comboZh, comboEn, recommendedItems } = getUiHero(meta.id);
  const { tips, strongAgainst, weakAgainst } = meta;
  const { comboNameZh } = meta.comboTrigger;
  const [skin] = data.skins;
  // A faction without an English name keeps its Chinese one. The item list is cut after the fourth
  // entry: of six items, four are core and two situational, and a list of four or fewer leaves the
  // situational part empty. Difficulty 3 and above marks the combo as 进阶, and 绝技 is not given
  // here.
  return {
    factionZh: `${data.faction} · ${data.species}`,
    factionEn: `${FACTION_NAMES_EN.get(data.faction) ?? data.faction} · ${titleEn}`,
    mottoZh: meta.mottoZh,
    mottoEn: meta.mottoEn,
    weaponNameZh: meta.weaponZh,
    weaponNameEn: meta.weaponEn,
    loreChaptersZh: [data.lore, data.designNote],
    loreFullEn: meta.loreEn,
    skillMaxOrder: planSkillLevels(meta.maxOrder),
    combos: [
      {
        nameZh: comboNameZh,
        nameEn: `${titleEn} Combo`,
        keys: meta.combo.map(([key]) => key),
        difficulty: meta.difficulty >= ADVANCED_DIFFICULTY ? '进阶' : '基础',
        descZh: comboZh,
        descEn: comboEn,
      },
    ],
    laningTipsZh: tips.laning,
    teamfightTipsZh: tips.teamfight,
    strongAgainst: [
      {
        heroId: strongAgainst[0],
        reasonZh: `凭借${comboNameZh}与射程/机动优势稳定压制。`,
        reasonEn: 'Outplays with combo tempo and spacing.',
      },
      {
        heroId: strongAgainst[1],
        reasonZh: '技能机制契合克制对手输出节奏。',
        reasonEn: 'Kit directly disrupts opponent play pattern.',
      },
    ],
    weakAgainst: [
      {
        heroId: weakAgainst[0],
        reasonZh: '需提防其先手控制或反打爆发，注意保持安全身位。',
        reasonEn: 'Respect engage and burst windows.',
      },
      {
        heroId: weakAgainst[1],
        reasonZh: '避免在关键技能冷却时强行接战。',
        reasonEn: 'Avoid trading while key cooldowns are down.',
      },
    ],
    buildPhases: {
      starter: data.recommendedBuild.starter,
      core: recommendedItems.slice(0, CORE_ITEMS),
      situational: recommendedItems.slice(CORE_ITEMS).map((itemId) => ({
        itemId,
        noteZh: '根据敌方阵容抗性与爆发灵活补出。',
        noteEn: 'Adapt to enemy resistances and burst.',
      })),
    },
    recommendedSpells: data.recommendedBuild.spells,
    runeReasonZh: meta.runeReasonZh,
    skinLoreZh: new Map([[skin.id, skin.theme]]),
  };
}

/** First all basic skills are learned, then each level improves the most important skill that it can. */
function planSkillLevels(order: HeroV1Meta['maxOrder']): SkillMaxOrder {
  // The set keeps the first occurrence of each key, so with W as primary and Q as secondary the
  // order is R, W, Q, E. The ultimate leads because it should be raised whenever the rules permit.
  const wanted = [...new Set<SkillKey>(['R', order.primary, order.secondary, ...SKILL_KEYS])];
  // Without R, which cannot be learned yet, the first three levels are W, Q, E in this example.
  const levels = wanted.slice(1);
  // Counts the levels spent so far, so the result changes as the loop adds to the list.
  const rankOf = (key: SkillKey) => levels.filter((raised) => raised === key).length;
  for (let level = levels.length + 1; level <= ECONOMY_CONFIG.levelCap.default; level++) {
    // Some skill must be able to rise at every level up to the cap, or undefined would enter the
    // plan. At level 6 of the example R is possible and chosen; at level 7 it is not, so W is
    // next.
    levels.push(wanted.find((key) => canRankUpSkill(level, SKILL_KEYS.indexOf(key), rankOf(key)))!);
  }
  return { ...order, levels };
}
