/*
 * Derives bot profiles for guest heroes straight from their records. Each kind of record first
 * goes through a small adapter that settles three facts (attack range, hard crowd control, long
 * Q), because the two kinds store them in different places. Both adapters then feed one shared
 * derivation, which turns class, lanes, range type and damage profile into items, skill order and
 * tactical flags. Nothing is cached, so each call builds a fresh list, with the template heroes
 * ahead of the catalog heroes.
 */
import { type CatalogHero, spellPairOf } from '#core/heroes/guest-heroes/catalog-hero';
import { CATALOG_HEROES, HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import { type BotHeroProfile, parseSkillOrder, planFrom } from '#core/heroes/profiles/bot-hero-profile';

const HARD_CC_RATING = 5;

/** Nobody tunes these heroes for bots, so their profiles are derived from their records. */
export function buildGuestProfiles(): BotHeroProfile[] {
  return [...HERO_TEMPLATES.map(deriveTemplateProfile), ...CATALOG_HEROES.map(deriveCatalogProfile)];
}

function deriveTemplateProfile(hero: HeroTemplate): BotHeroProfile {
  // Template heroes share one kit of damage, shields, heals and resistance cuts, none of which
  // stuns or holds a target, so this flag is fixed.
  return deriveProfile(hero, {
    attackRange: hero.attackRange,
    hasHardCc: false,
    hasLongQ: hero.qRange >= 760,
  });
}

export function deriveCatalogProfile(hero: CatalogHero): BotHeroProfile {
  // Missing ratings or a missing Q range count as 0, which yields false for the fact concerned.
  return deriveProfile(hero, {
    attackRange: hero.stats.attackRange,
    hasHardCc: (hero.ratings?.control ?? 0) >= HARD_CC_RATING,
    hasLongQ: (hero.skills.Q.range ?? 0) >= 750,
  });
}

function deriveProfile(
  hero: HeroTemplate | CatalogHero,
  facts: { attackRange: number; hasHardCc: boolean; hasLongQ: boolean },
): BotHeroProfile {
  const { id, role, lanes, rangeType, damageProfile, build } = hero;
  const isMelee = rangeType === 'melee';
  const isTank = role === '坦克';
  const isFighter = role === '战士';
  const isAssassin = role === '刺客';
  const isSupport = role === '辅助';
  // The spells go into their own profile field; what remains of the build is the item plan.
  const { spells, ...items } = build;
  // The plan is spread first, so a field named below it wins over one of the same name. Both skill
  // orders list 18 level-ups: five for each basic skill and three for R, at levels 6, 11 and 16.
  return {
    heroId: id,
    ...planFrom(lanes, items),
    archetype: hero.aiArchetype,
    defaultSpells: spellPairOf({ spells }),
    skillOrder: parseSkillOrder(
      isSupport ? 'W Q E W W R W Q W Q R Q Q E E R E E' : 'Q E W Q Q R Q E Q E R E E W W R W W',
    ),
    vsApBoots: 'i_boot_merc',
    vsAdBoots: 'i_boot_tabi',
    ...(damageProfile === 'ap' ? COUNTERS_OF_CASTERS : COUNTERS_OF_OTHERS),
    isEngage: isTank || (isSupport && isMelee),
    isPeeler: isTank || isSupport,
    hasHardCc: facts.hasHardCc,
    hasLongRangeProbe: !isMelee || facts.hasLongQ,
    canSplitPush: isFighter || isAssassin,
    jungleRoute: isAssassin || (isFighter && lanes[0] === 'jungle') ? 'fast3' : 'full_clear',
    preferredRange: facts.attackRange,
    damageProfile,
    powerPhase: isAssassin || (isFighter && isMelee) ? 'early' : role === '射手' ? 'late' : 'mid',
    winConRole: winConRoleOf(role, isMelee),
  };
}

const COUNTERS_OF_CASTERS = {
  vsApItem: 'i_banshee',
  vsAdItem: 'i_qiankun',
  vsTankItem: 'i_void',
  vsCcItem: 'i_banshee',
};
const COUNTERS_OF_OTHERS = {
  vsApItem: 'i_maw',
  vsAdItem: 'i_rand',
  vsTankItem: 'i_lw',
  vsCcItem: 'i_msci',
};

/**
 * A class without a case of its own, 战士 among them, ends up as 'bully'.
 */
function winConRoleOf(role: string, isMelee: boolean): BotHeroProfile['winConRole'] {
  switch (role) {
    case '坦克':
      return 'engage';
    case '辅助':
      return isMelee ? 'engage' : 'peel';
    case '刺客':
      return 'assassin';
    case '射手':
      return 'scaler';
    case '法师':
      return 'poke';
    default:
      return 'bully';
  }
}
