/*
 * Turns the launch configuration and the rules of a mode into heroes, lanes and spells for both
 * teams. The local seat is settled first, because its hero and lane limit what the allies get;
 * planTeam then fills allies and enemies by the same steps with different offsets. Within a team,
 * given heroes and lanes are kept in their places, and the gaps are filled from the roster in a
 * fixed order. There is no randomness, so the same input leads to the same line-up.
 */
import { assignLanesToHeroes } from '#battle/host/lane-assignment';
import { type PlayedSeat, type ResolvedLocalCoreConfig, seatsForTeam } from '#battle/launch-config';
import { CATALOG_HERO_DEFS, DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { findHeroFor, getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { ModeRules } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';
import { laneOfSpells, laneOn, teamLanesOn } from '#shared/lanes/lane-defaults';
import { isSpellAllowedIn, spellsForLane } from '#shared/lobby/mode-spells';

/** Who plays in a local match. Places are counted from 0 within a team; the local player has the first. */
export interface LineUp {
  local: SeatPlan;
  allies: SeatPlan[];
  enemies: SeatPlan[];
}

export interface SeatPlan {
  heroId: string;
  lane: SeatRole;
  spells: string[];
  /** What the launch says of the seat, when it gave a full line-up. */
  seat: PlayedSeat | undefined;
}

/** Always returns a valid line-up; invalid heroes, lanes and seats are replaced. */
export function planLineUp(config: ResolvedLocalCoreConfig, mode: ModeRules): LineUp {
  const { spectate, localRole } = config;
  const localSeats = seatsForTeam(config.blueSeats, mode.teamSize);
  const otherSeats = seatsForTeam(config.redSeats, mode.teamSize);
  const heroId = usableLocalHero(config);
  // An empty list is treated like a missing one, so that the lane's default spells can take over.
  const configuredSpells = config.localSpells?.length ? config.localSpells : undefined;
  // A spectator's seat follows the line-up or the hero's primary role; the configured role and
  // spells count only for someone who plays.
  const wishedLane = spectate
    ? (localSeats?.[0]?.lane ?? getBotHeroProfile(heroId).primaryRole)
    : inferLocalLane(heroId, configuredSpells, localRole);
  const lane = laneOn(mode.mapVariant, wishedLane);
  const localSpells = (spectate ? undefined : configuredSpells) ?? spellsForLane(mode.id, lane);
  const local: SeatPlan = { heroId, lane, spells: allowedSpells(localSpells, mode), seat: localSeats?.[0] };
  // Training has just the local player, whatever seats or heroes the configuration lists.
  if (mode.isTrainingMode) return { local, allies: [], enemies: [] };

  const lanes = teamLanesOn(mode.mapVariant);
  // The allies' seats begin at the second one, since the first is the local player's. Lanes other
  // than the player's come first, and the full list follows so that larger teams don't run out.
  const allies = planTeam({
    mode,
    seats: localSeats?.slice(1),
    heroIds: config.allyHeroes,
    heroLanes: config.allyLanes,
    count: mode.teamSize - 1,
    rosterOffset: 1,
    pickOffset: 1,
    lanes: [...lanes.filter((free) => free !== lane), ...lanes],
    localHeroId: heroId,
    cloneOf: mode.isCloneMode ? heroId : undefined,
  });
  // The enemies have no local player, so they fill the whole team size and start from the full
  // list of lanes.
  const enemies = planTeam({
    mode,
    seats: otherSeats ?? undefined,
    heroIds: config.enemyHeroes,
    heroLanes: config.enemyLanes,
    count: mode.teamSize,
    rosterOffset: 5,
    pickOffset: 4,
    lanes: [...lanes, ...lanes],
    localHeroId: heroId,
    cloneOf: mode.isCloneMode ? enemyCloneHero(config, otherSeats, heroId) : undefined,
  });
  return { local, allies, enemies };
}

/**
 * What planTeam needs for one team. Seats, when present, take precedence over heroIds and
 * heroLanes.
 */
interface TeamRequest {
  mode: ModeRules;
  seats: readonly PlayedSeat[] | undefined;
  /** The lobby prepares five seats of larger teams; the others are filled here. */
  heroIds: readonly string[] | undefined;
  /**
   * Lanes for the first heroes of the list, in the same order.
   */
  heroLanes: readonly SeatRole[] | undefined;
  count: number;
  /** Where an unusable hero's replacement is looked up in the roster. */
  rosterOffset: number;
  /**
   * Where the search for bots starts in the pool; it differs between the teams so that they don't
   * begin with the same heroes.
   */
  pickOffset: number;
  /** In the order in which they are taken; at least one for each seat. */
  lanes: readonly SeatRole[];
  localHeroId: string;
  /**
   * When set, the whole team plays this hero and the given heroes are ignored.
   */
  cloneOf: string | undefined;
}

function planTeam(request: TeamRequest): SeatPlan[] {
  const { mode, seats, count, heroLanes = [] } = request;
  const lanes = request.lanes.slice(0, count);
  const heroIds = heroesOfTeam(request, lanes);
  // May be shorter than the team; the heroes behind it get their lanes from assignLanesToHeroes.
  const chosen = (seats?.map(({ lane }) => lane) ?? heroLanes).slice(0, count);
  const open = [...lanes];
  // Takes out one entry per chosen lane, not all equal ones, as a lane can occur twice in larger
  // teams. Of top, mid and bot, a chosen mid leaves top and bot open.
  for (const lane of chosen) if (open.includes(lane)) open.splice(open.indexOf(lane), 1);
  const assigned = [...chosen, ...assignLanesToHeroes(heroIds.slice(chosen.length), open)];
  return heroIds.map((heroId, index) => {
    const lane = assigned[index]!;
    return { heroId, lane, spells: spellsForLane(mode.id, lane), seat: seats?.[index] };
  });
}

function heroesOfTeam(request: TeamRequest, lanes: readonly SeatRole[]): string[] {
  const { seats, heroIds = [], count, rosterOffset, pickOffset, localHeroId, cloneOf } = request;
  if (cloneOf) return Array.from({ length: count }, () => cloneOf);
  const wanted = (seats?.map(({ heroId }) => heroId) ?? heroIds).slice(0, count);
  // The replacement depends on the place: with a rosterOffset of 1, an unusable third ally has
  // index 2 and gets roster entry 3.
  const given = wanted.map((heroId, index) => usableHero(heroId, index + rosterOffset));
  // The given heroes use up the first lanes of the list; the bots are picked for the roles that
  // remain.
  const rest = lanes.slice(given.length);
  return [...given, ...pickBotHeroesForRoles([localHeroId, ...given], rest, rest.length, pickOffset)];
}

function enemyCloneHero(
  { enemyHeroes }: ResolvedLocalCoreConfig,
  seats: readonly PlayedSeat[] | null,
  localHeroId: string,
): string {
  const wanted = seats?.[0]?.heroId ?? enemyHeroes?.[0];
  // The whole enemy team copies the first enemy hero if the roster has it, otherwise the first
  // roster hero that differs from the local one.
  if (wanted !== undefined && DEFAULT_HERO_ROSTER_IDS.includes(wanted)) return wanted;
  return DEFAULT_HERO_ROSTER_IDS.find((heroId) => heroId !== localHeroId) ?? localHeroId;
}

function usableLocalHero({ localHeroId = '', allowDevVuzHeroes }: ResolvedLocalCoreConfig): string {
  // This wider choice from the catalog holds for the local player alone; other seats must use the
  // roster.
  const isCatalogHero = allowDevVuzHeroes && CATALOG_HERO_DEFS.some(({ id }) => id === localHeroId);
  return isCatalogHero ? localHeroId : usableHero(localHeroId, 0);
}

function usableHero(heroId: string, slot: number): string {
  if (DEFAULT_HERO_ROSTER_IDS.includes(heroId)) return heroId;
  // The modulo keeps slots beyond the end of the roster valid by starting over.
  return DEFAULT_HERO_ROSTER_IDS[slot % DEFAULT_HERO_ROSTER_IDS.length]!;
}

// ---------------------------------------------------------------- heroes and lanes

/** Suitable heroes for bots by role. Not random, so that a match can be repeated. */
export function pickBotHeroesForRoles(
  excludedHeroIds: readonly string[],
  roles: readonly SeatRole[],
  count: number,
  offset: number,
): string[] {
  // If the exclusions leave nobody, the whole roster is used again, since an empty pool could not
  // fill a seat.
  const others = DEFAULT_HERO_ROSTER_IDS.filter((heroId) => !excludedHeroIds.includes(heroId));
  const pool = others.length > 0 ? others : DEFAULT_HERO_ROSTER_IDS;
  const picks: string[] = [];
  // Lists the pool from a starting place, wrapping round at its end, without the heroes already
  // picked.
  const freeFrom = (start: number): string[] =>
    pool.map((_, i) => pool[(start + i) % pool.length]!).filter((heroId) => !picks.includes(heroId));
  for (let seat = 0; seat < count; seat++) {
    const role = roles[seat];
    // The start moves on by three for each seat. With ten heroes in the pool and an offset of 4,
    // seat 2 starts at 4 + 6 = 10, which wraps to 0.
    const suited = role && findHeroFor(role, freeFrom(offset + 3 * seat));
    // Without a suited hero the next free one is taken, and when all are picked, heroes repeat.
    picks.push(suited ?? freeFrom(offset + seat)[0] ?? pool[(seat + offset) % pool.length]!);
  }
  return picks;
}

function inferLocalLane(heroId: string, spells: readonly string[] = [], lane?: SeatRole): SeatRole {
  // A stated lane wins over the spells, and these over the hero's primary role.
  return lane ?? laneOfSpells(spells) ?? getBotHeroProfile(heroId).primaryRole;
}

// ---------------------------------------------------------------- spells

const SPELLS_FOR_BANNED = ['s_ignite', 's_heal', 's_ghost'];

/** Spells that the mode forbids are replaced. */
function allowedSpells(spells: readonly string[], { id }: ModeRules): string[] {
  const isFree = (spellId: string) => isSpellAllowedIn(id, spellId);
  const allowed = [...spells];
  for (const [index, spellId] of allowed.entries()) {
    if (isFree(spellId)) continue;
    // Writing into the list at once keeps a spare from being used twice: if two spells are
    // forbidden and all spares are free, they become s_ignite and s_heal. Without a usable spare
    // the spell stays.
    allowed[index] = SPELLS_FOR_BANNED.find((spare) => isFree(spare) && !allowed.includes(spare)) ?? spellId;
  }
  return allowed;
}
