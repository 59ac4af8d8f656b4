/*
 * Builds bot profiles for the heroes in the table below by joining two sources: values tuned by
 * hand here, and the lanes, spells and recommended build in the hero's data record. The builder
 * walks the table, looks up the record under the same hero id and merges both into one profile.
 * Two compact notations are expanded on the way: the skill order is a string that gets parsed, and
 * the traits are a list of names that becomes five booleans. Nothing is cached here, so each call
 * does the work again and returns new profile objects.
 */
import { FALLBACK_HERO_SPELLS } from '#core/heroes/data/hero-adapters';
import { HERO_DATA_TABLE, type HeroId } from '#core/heroes/data/hero-data-table';
import {
  type BotHeroProfile,
  type BotHeroTraits,
  parseSkillOrder,
  planFrom,
} from '#core/heroes/profiles/bot-hero-profile';

/**
 * The hand-tuned part of a profile; roles, spells and the rest of the build come from the hero's record.
 */
interface TunedProfile
  extends Required<
    Pick<
      BotHeroProfile,
      | 'archetype'
      | 'vsApItem'
      | 'vsAdItem'
      | 'vsTankItem'
      | 'vsCcItem'
      | 'jungleRoute'
      | 'preferredRange'
      | 'damageProfile'
      | 'powerPhase'
      | 'winConRole'
    >
  > {
  /**
   * Slot letters separated by spaces, in the order the skills are learned. Each entry below has 18
   * letters: five each of Q, W and E, and three R at positions 6, 11 and 16. Keep that balance
   * when reordering.
   */
  skillOrder: string;
  /**
   * Only the traits that hold are listed; one left out becomes false in the profile, not
   * undefined.
   */
  traits: readonly (keyof BotHeroTraits)[];
  /** The last item, where bots should buy another one than players are advised to. */
  lastItem?: string;
}

/**
 * Reads a constant declared further down, so it must not be called while this module is still
 * loading: the constant would not be initialised yet and the access would throw.
 */
export function buildTunedProfiles(): BotHeroProfile[] {
  // The three fields taken out here need converting. What remains in the rest object already has
  // the form a profile needs and is copied unchanged.
  return Object.entries(TUNED_PROFILES).map(([heroId, { traits, skillOrder, lastItem, ...tuned }]) => {
    // A hero without a record still gets a profile: the plan is then made from undefined lanes and
    // build, and the spells come from the fallback.
    const data = HERO_DATA_TABLE.get(heroId);
    // The build is separated from the roles because its last item may still be replaced.
    const { buildOrder, ...roles } = planFrom(data?.lanes, data?.recommendedBuild);
    const has = (trait: keyof BotHeroTraits) => traits.includes(trait);
    // Order matters in this literal. Tuned values override fields of the same name from the plan,
    // and the fields written out below override both. A last item replaces the final entry and
    // adds none: with 'i_gargoyle', a build [a, b, c] becomes [a, b, i_gargoyle], and an empty
    // build becomes just that item.
    return {
      heroId,
      ...roles,
      ...tuned,
      defaultSpells: data?.recommendedBuild?.spells ?? FALLBACK_HERO_SPELLS,
      skillOrder: parseSkillOrder(skillOrder),
      buildOrder: lastItem ? [...buildOrder.slice(0, -1), lastItem] : buildOrder,
      vsApBoots: 'i_boot_merc',
      vsAdBoots: 'i_boot_tabi',
      isEngage: has('isEngage'),
      isPeeler: has('isPeeler'),
      hasHardCc: has('hasHardCc'),
      hasLongRangeProbe: has('hasLongRangeProbe'),
      canSplitPush: has('canSplitPush'),
    };
  });
}

/**
 * The annotation keeps the keys plain strings for the builder, while the satisfies clause at the
 * end checks them against HeroId, so a hero id known to that type cannot be forgotten here. Entry
 * order is also the order of the returned profiles.
 */
const TUNED_PROFILES: Readonly<Record<string, TunedProfile>> = {
  pk_jianxian: {
    archetype: 'fighter',
    skillOrder: 'Q E W E E R E Q E Q R Q Q W W R W W',
    traits: ['isEngage', 'canSplitPush'],
    vsApItem: 'i_maw',
    vsAdItem: 'i_rand',
    vsTankItem: 'i_bc',
    vsCcItem: 'i_lifeline',
    jungleRoute: 'fast3',
    preferredRange: 205,
    damageProfile: 'ad',
    powerPhase: 'mid',
    winConRole: 'bully',
  },
  vagner: {
    archetype: 'mage',
    skillOrder: 'Q E W Q Q R Q E Q E R E E W W R W W',
    traits: ['isEngage', 'isPeeler', 'hasHardCc'],
    vsApItem: 'i_banshee',
    vsAdItem: 'i_qiankun',
    vsTankItem: 'i_void',
    vsCcItem: 'i_banshee',
    jungleRoute: 'full_clear',
    preferredRange: 380,
    damageProfile: 'ap',
    powerPhase: 'mid',
    winConRole: 'engage',
  },
  lyra: {
    archetype: 'support',
    skillOrder: 'Q W E W W R W Q W Q R Q Q E E R E E',
    traits: ['isPeeler', 'hasHardCc', 'hasLongRangeProbe'],
    vsApItem: 'i_banshee',
    vsAdItem: 'i_qiankun',
    vsTankItem: 'i_torment',
    vsCcItem: 'i_mikael',
    jungleRoute: 'full_clear',
    preferredRange: 510,
    damageProfile: 'ap',
    powerPhase: 'mid',
    winConRole: 'peel',
  },
  libai: {
    archetype: 'assassin',
    skillOrder: 'Q E W Q Q R Q W Q W R W W E E R E E',
    traits: ['hasHardCc', 'canSplitPush'],
    vsApItem: 'i_maw',
    vsAdItem: 'i_ga',
    vsTankItem: 'i_lw',
    vsCcItem: 'i_msci',
    jungleRoute: 'fast3',
    preferredRange: 195,
    damageProfile: 'ad',
    powerPhase: 'mid',
    winConRole: 'assassin',
  },
  aeria_frost_archer: {
    archetype: 'marksman',
    skillOrder: 'W Q E W W R W Q W Q R Q Q E E R E E',
    traits: ['isEngage', 'hasHardCc', 'hasLongRangeProbe'],
    vsApItem: 'i_wits',
    vsAdItem: 'i_ga',
    vsTankItem: 'i_lw',
    vsCcItem: 'i_msci',
    jungleRoute: 'full_clear',
    preferredRange: 600,
    damageProfile: 'ad',
    powerPhase: 'late',
    winConRole: 'scaler',
  },
  valeria_hex_sheriff: {
    archetype: 'marksman',
    skillOrder: 'Q W E Q Q R Q W Q W R W W E E R E E',
    traits: ['hasHardCc', 'hasLongRangeProbe'],
    vsApItem: 'i_maw',
    vsAdItem: 'i_ga',
    vsTankItem: 'i_lw',
    vsCcItem: 'i_msci',
    jungleRoute: 'full_clear',
    preferredRange: 650,
    damageProfile: 'ad',
    powerPhase: 'late',
    winConRole: 'scaler',
  },
  agis: {
    archetype: 'support',
    skillOrder: 'Q E W Q Q R Q W Q W R W W E E R E E',
    traits: ['isEngage', 'isPeeler', 'hasHardCc', 'hasLongRangeProbe'],
    vsApItem: 'i_banshee',
    vsAdItem: 'i_iceheart',
    vsTankItem: 'i_thorn',
    vsCcItem: 'i_mikael',
    jungleRoute: 'full_clear',
    preferredRange: 210,
    damageProfile: 'tank',
    powerPhase: 'mid',
    winConRole: 'engage',
  },
  orik: {
    archetype: 'tank',
    skillOrder: 'Q E W Q Q R Q E Q E R E E W W R W W',
    traits: ['isEngage', 'isPeeler', 'hasHardCc'],
    lastItem: 'i_gargoyle',
    vsApItem: 'i_spirit_armor',
    vsAdItem: 'i_rand',
    vsTankItem: 'i_thorn',
    vsCcItem: 'i_gargoyle',
    jungleRoute: 'full_clear',
    preferredRange: 195,
    damageProfile: 'tank',
    powerPhase: 'mid',
    winConRole: 'peel',
  },
  kazar: {
    archetype: 'mage',
    skillOrder: 'Q E W Q Q R Q E Q E R E E W W R W W',
    traits: ['isPeeler', 'hasHardCc', 'hasLongRangeProbe', 'canSplitPush'],
    vsApItem: 'i_banshee',
    vsAdItem: 'i_qiankun',
    vsTankItem: 'i_void',
    vsCcItem: 'i_banshee',
    jungleRoute: 'full_clear',
    preferredRange: 550,
    damageProfile: 'ap',
    powerPhase: 'late',
    winConRole: 'poke',
  },
  vespera: {
    archetype: 'mage',
    skillOrder: 'W Q E W W R W Q W Q R Q Q E E R E E',
    traits: ['hasHardCc', 'hasLongRangeProbe', 'canSplitPush'],
    vsApItem: 'i_banshee',
    vsAdItem: 'i_qiankun',
    vsTankItem: 'i_void',
    vsCcItem: 'i_qiankun',
    jungleRoute: 'full_clear',
    preferredRange: 550,
    damageProfile: 'ap',
    powerPhase: 'early',
    winConRole: 'assassin',
  },
  kazim: {
    archetype: 'tank',
    skillOrder: 'Q W E Q Q R Q W Q W R W W E E R E E',
    traits: ['isEngage', 'isPeeler', 'hasHardCc', 'canSplitPush'],
    vsApItem: 'i_spirit_armor',
    vsAdItem: 'i_rand',
    vsTankItem: 'i_thorn',
    vsCcItem: 'i_gargoyle',
    jungleRoute: 'full_clear',
    preferredRange: 195,
    damageProfile: 'tank',
    powerPhase: 'mid',
    winConRole: 'engage',
  },
  wukong_jade: {
    archetype: 'fighter',
    skillOrder: 'E Q W Q Q R Q E Q E R E E W W R W W',
    traits: ['isEngage', 'hasHardCc', 'canSplitPush'],
    lastItem: 'i_ga',
    vsApItem: 'i_maw',
    vsAdItem: 'i_rand',
    vsTankItem: 'i_bc',
    vsCcItem: 'i_lifeline',
    jungleRoute: 'fast3',
    preferredRange: 205,
    damageProfile: 'ad',
    powerPhase: 'mid',
    winConRole: 'engage',
  },
  lan_zephyr: {
    archetype: 'fighter',
    skillOrder: 'Q E W Q Q R Q E Q E R E E W W R W W',
    traits: ['hasHardCc', 'canSplitPush'],
    lastItem: 'i_ga',
    vsApItem: 'i_wits',
    vsAdItem: 'i_ga',
    vsTankItem: 'i_botrk',
    vsCcItem: 'i_msci',
    jungleRoute: 'full_clear',
    preferredRange: 200,
    damageProfile: 'ad',
    powerPhase: 'late',
    winConRole: 'scaler',
  },
} satisfies Record<HeroId, TunedProfile>;
