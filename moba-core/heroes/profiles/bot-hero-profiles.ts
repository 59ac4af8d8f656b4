import { buildGuestProfiles } from '#core/heroes/guest-heroes/guest-bot-profiles';
import { type BotHeroProfile, parseSkillOrder } from '#core/heroes/profiles/bot-hero-profile';
import { buildTunedProfiles } from '#core/heroes/profiles/tuned-profiles';
import type { SeatRole } from '#core/model/systems';

/** For callers that have their own defaults: returns undefined for a hero without a profile. */
export const BotHeroProfiles = {
  get: (heroId: string): BotHeroProfile | undefined => profilesById().get(heroId),
};

/** The profile of any hero; unknown ones are treated as junglers of the fighter class. */
export function getBotHeroProfile(heroId: string): BotHeroProfile {
  return BotHeroProfiles.get(heroId) ?? createFallbackProfile(heroId);
}

/** The first whose main role it is, else the first who can also play it. */
export function findHeroFor(role: SeatRole, heroIds: readonly string[]): string | undefined {
  return (
    heroIds.find((heroId) => getBotHeroProfile(heroId).primaryRole === role) ??
    heroIds.find((heroId) => getBotHeroProfile(heroId).secondaryRole === role)
  );
}

const STARTER_BY_DAMAGE = { ap: 'i_doran_ring', tank: 'i_doran_shield', ad: 'i_doran_blade' } as const;

/** What a hero buys first if he has no quest in the jungle or as a support. */
export function laneStarterOf(heroId: string): string {
  return STARTER_BY_DAMAGE[getBotHeroProfile(heroId).damageProfile];
}

let profiles: ReadonlyMap<string, BotHeroProfile> | undefined;

/**
 * Built on first use, because modules that import profiles are loaded together with the hero data that
 * profiles read.
 */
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
