import { holdsItem } from '#core/combat/unit-loadout';
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';
import type { DoctrineTeamState } from '#core/model/doctrine';
import type { HeroRoleLookup, SupportElectionContext } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/**
 * Chooses which hero commands a team's minions. Runs every tick for all heroes, so it allocates nothing.
 */

/**
 * Appoints the team's best candidate, the first one in a tie unless anybody will do. A team without heroes
 * keeps its commander; a team whose heroes cannot command has none.
 */
export function electCommander(state: DoctrineTeamState, context: SupportElectionContext): void {
  const { units } = context;
  let hasHeroes = false;
  let commander: Unit | null = null;
  let bestClaim = Claim.None;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'hero' || unit.team !== state.team) continue;
    hasHeroes = true;
    const claim = claimOf(unit, context);
    if (claim > bestClaim || (claim === bestClaim && claim !== Claim.Anybody)) continue;
    bestClaim = claim;
    commander = unit;
  }
  if (hasHeroes) appoint(state, commander);
}

export function isSupportHero(hero: Unit, getHeroRole: HeroRoleLookup): boolean {
  if (hero.kind !== 'hero' || hero.team === 'neutral') return false;
  const role = getHeroRole(hero);
  return role === 'support' || holdsSupportItem(hero) || (role === undefined && isSupportByNature(hero));
}

/** How suitable a hero is, best first. */
enum Claim {
  Seat,
  Item,
  Nature,
  /** A hero whose secondary role is support; only teams of three or more accept one. */
  SecondNature,
  /** All others of such a team. The last one commands, as bots are seated after people. */
  Anybody,
  None,
}

function claimOf(hero: Unit, { getHeroRole, isTrainingMode, teamSize }: SupportElectionContext): Claim {
  const role = getHeroRole(hero);
  if (role === 'support') return Claim.Seat;
  if (holdsSupportItem(hero)) return Claim.Item;
  if (role === undefined && isSupportByNature(hero)) return Claim.Nature;
  if (isTrainingMode || teamSize < 3) return Claim.None;
  return canAlsoSupport(hero) ? Claim.SecondNature : Claim.Anybody;
}

function holdsSupportItem(hero: Unit): boolean {
  return holdsItem(hero, 'i_sup1') || holdsItem(hero, 'i_sup2');
}

function isSupportByNature(hero: Unit): boolean {
  const profile = profileOf(hero);
  return profile?.primaryRole === 'support' || profile?.archetype === 'support';
}

function canAlsoSupport(hero: Unit): boolean {
  const profile = profileOf(hero);
  return profile?.secondaryRole === 'support' && profile.archetype !== 'marksman';
}

/** A hero without a profile counts as a jungler, not as a support. */
function profileOf(hero: Unit) {
  return hero.heroId ? BotHeroProfiles.get(hero.heroId) : undefined;
}

function appoint(state: DoctrineTeamState, hero: Unit | null): void {
  const heroId = hero?.id ?? null;
  const playerId = hero?.playerId ?? null;
  if (heroId === state.supportHeroId && playerId === state.supportPlayerId) return;
  state.supportHeroId = heroId;
  state.supportPlayerId = playerId;
  state.supportName = hero?.name ?? '';
  state.revision++;
}
