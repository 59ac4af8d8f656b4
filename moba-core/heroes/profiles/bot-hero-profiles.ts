import { buildGuestProfiles } from '#core/heroes/guest-heroes/guest-bot-profiles';
import { type BotHeroProfile, parseSkillOrder } from '#core/heroes/profiles/bot-hero-profile';
import { buildTunedProfiles } from '#core/heroes/profiles/tuned-profiles';

/** For readers that have defaults of their own: a hero without a profile has none here. */
export const BotHeroProfiles = {
  get: (heroId: string): BotHeroProfile | undefined => profilesById().get(heroId),
};

/** The profile of any hero; an unknown one counts as a fighter of the jungle. */
export function getBotHeroProfile(heroId: string): BotHeroProfile {
  return BotHeroProfiles.get(heroId) ?? createFallbackProfile(heroId);
}

let profiles: ReadonlyMap<string, BotHeroProfile> | undefined;

/** Built on first use: the profiles read hero data, and rooms that read profiles are loaded with those. */
function profilesById(): ReadonlyMap<string, BotHeroProfile> {
  profiles ??= new Map(
    [...buildTunedProfiles(), ...buildGuestProfiles()].map((profile) => [profile.heroId, profile]),
  );
  return profiles;
}

function createFallbackProfile(heroId: string): BotHeroProfile {
  return {
    heroId,
    primaryRole: 'jungle',
    secondaryRole: 'top',
    archetype: 'fighter',
    defaultSpells: ['s_ignite', 's_flash'],
    skillOrder: parseSkillOrder('Q E W Q Q R Q E Q E R E E W W R W W'),
    buildOrder: ['i_long', 'i_boot_tabi', 'i_trinity', 'i_bc', 'i_lifeline', 'i_ga'],
    vsApBoots: 'i_boot_merc',
    vsApItem: 'i_maw',
    vsAdBoots: 'i_boot_tabi',
    vsAdItem: 'i_rand',
    vsTankItem: 'i_lw',
    vsCcItem: 'i_msci',
    isEngage: true,
    isPeeler: false,
    hasHardCc: true,
    hasLongRangeProbe: false,
    canSplitPush: true,
    jungleRoute: 'fast3',
    preferredRange: 175,
    damageProfile: 'ad',
  };
}
