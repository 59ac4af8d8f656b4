/*
 * Gives a hero its seat, the record that holds a player's controller, difficulty, role and running
 * state. Bots and humans start from the same human-controlled defaults; a bot then gets its
 * resolved difficulty written over them, a human an input time and a takeover setting.
 * Registration follows these writes and makes the seat findable by player id, in the ordered list
 * and, for its role, by unit id. Automatic roles depend on the seats already registered, so the
 * order of joining decides who gets a preferred role.
 */
import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotRealmId } from '#core/bots/difficulty/realm-profiles';
import { resolveTierSpec } from '#core/bots/difficulty/realms';
import { type DifficultySource, resolveBotDifficulty } from '#core/bots/difficulty/seat-difficulty';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { PlayTeam } from '#core/model/basics';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { PingKind } from '#core/model/unit-command';

export interface BotAttachOptions {
  role?: SeatRole;
  /** A difficulty tier, a realm or an old rank name. */
  tier?: string;
  /** Takes precedence over the realm in `tier`. */
  rankRealm?: BotRealmId;
  difficultySource?: DifficultySource;
  decisionMmr?: number;
  displayMmr?: number;
  mmr?: number;
  doomLevel?: number;
  doomBuffEnabled?: boolean;
}

export interface HumanTrackOptions {
  externalTakeoverManagement?: boolean;
}

export function attachBot(agent: BotAgent, hero: Unit, options: BotAttachOptions): BotSeat {
  // One string can name a tier or a realm, so it is split first; its realm counts only if
  // `rankRealm` is null or undefined.
  const label = resolveTierSpec(options.tier);
  const { difficultySource, decisionMmr, displayMmr, mmr, doomLevel = 1, doomBuffEnabled } = options;
  const resolved = resolveBotDifficulty({
    source: difficultySource,
    tier: label.tier,
    rankRealm: options.rankRealm ?? label.rankRealm,
    decisionMmr,
    displayMmr,
    mmr,
    doomLevel,
    doomBuffEnabled,
    controller: 'BOT',
  });
  const seat = createSeat(agent, hero, 'bot', options.role);
  // These keys all exist on the seat already, so values are replaced and no property is added.
  // `satisfies` makes the compiler check them, which `Object.assign` alone would not. `mmr`
  // repeats the resolved decision value, so `options.mmr` acts only through the resolver.
  Object.assign(seat, {
    controller: 'BOT',
    tier: resolved.tier,
    rankRealm: resolved.rankRealm,
    difficultySource: resolved.source,
    displayMmr: resolved.displayMmr,
    decisionMmr: resolved.decisionMmr,
    mmr: resolved.decisionMmr,
    doomLevel: resolved.doomLevel,
    doomBuffEnabled: resolved.doomBuffEnabled,
    resolvedDifficulty: resolved,
  } satisfies Partial<BotSeat>);
  registerSeat(agent, seat);
  // Needs the resolved tier and the final role, hence after the assignment above.
  agent.telemetry.registerHero(seat.unitId, seat.playerId, seat.team, seat.tier, seat.role);
  return seat;
}

export function trackHumanPlayer(
  agent: BotAgent,
  hero: Unit,
  role: SeatRole | undefined,
  nowSec: number,
  { externalTakeoverManagement }: HumanTrackOptions,
): BotSeat {
  const seat = createSeat(agent, hero, 'human', role);
  // Idle time counts from joining; with the default of 0, a late joiner would seem idle since the
  // match began.
  seat.lastGameplayInputAt = nowSec;
  seat.externalTakeoverManagement = externalTakeoverManagement;
  registerSeat(agent, seat);
  agent.humanHeroes.set(seat, hero);
  return seat;
}

export function registerSeat({ seats, seatList, roleByUnitId }: BotAgent, seat: BotSeat): void {
  // Looked up before `set` replaces the entry. Without the removal, a player who registers twice
  // would be in the list twice; the new seat goes to the end.
  const older = seats.get(seat.playerId);
  if (older) seatList.splice(seatList.indexOf(older), 1);
  seats.set(seat.playerId, seat);
  seatList.push(seat);
  roleByUnitId.set(seat.unitId, seat.role);
}

/** The first of the hero's roles that is still free in the team, otherwise any free role. */
export function pickUnassignedRole(
  seats: readonly BotSeat[],
  team: PlayTeam,
  primary: SeatRole,
  secondary: SeatRole,
): SeatRole {
  const taken = new Set(seats.filter((seat) => seat.team === team).map((seat) => seat.role));
  // With the primary role taken, the secondary is tried, then `SEAT_ROLES` in order. If all are
  // taken the primary is returned, so a role can occur twice in a team.
  return [primary, secondary, ...SEAT_ROLES].find((role) => !taken.has(role)) ?? primary;
}

/** Creates a seat controlled by a human player. */
function createSeat(agent: BotAgent, hero: Unit, idPrefix: 'bot' | 'human', role?: SeatRole): BotSeat {
  // Any team but red, neutral included, is seated as blue.
  const team = hero.team === 'red' ? 'red' : 'blue';
  const { primaryRole, secondaryRole } = getBotHeroProfile(hero.heroId ?? '');
  // The seat is not in the list yet, so the length is its future position when no older seat is
  // replaced. Indices 0 to 2 give a `decisionCounter` of 0, 3 to 5 give 1.
  const seatIndex = agent.seatList.length;
  // A role passed in is used unchecked, even if a teammate has it. Without a player id, hero 12
  // becomes `bot_12` or `human_12`.
  const seat: BotSeat = {
    playerId: hero.playerId ?? `${idPrefix}_${hero.id}`,
    unitId: hero.id,
    team,
    seatIndex,
    role: role ?? pickUnassignedRole(agent.seatList, team, primaryRole, secondaryRole),
    controller: 'HUMAN',
    tier: 'normal',
    rankRealm: undefined,
    difficultySource: undefined,
    displayMmr: undefined,
    decisionMmr: undefined,
    mmr: undefined,
    resolvedDifficulty: undefined,
    externalTakeoverManagement: undefined,
    configuringDoctrine: undefined,
    context: undefined,
    doomLevel: 1,
    doomBuffEnabled: false,
    disconnectedAt: null,
    lastGameplayInputAt: 0,
    takeoverStartedAt: null,
    totalTakeoverSec: 0,
    followedCalls: {
      [PingKind.retreat]: { lastAt: -99, restedAt: -99 },
      [PingKind.rally]: { lastAt: -99, restedAt: -99 },
    },
    lastMoveGoal: null,
    lastMoveAt: -99,
    lastWardAt: -99,
    lastShopAt: -99,
    lastDodgeAt: -99,
    // Different start values, so that seats sharing a tick skip different decision times.
    decisionCounter: Math.floor(seatIndex / 3),
    currentIntent: 'WAVE_CONTROL',
    intentLockedUntil: 0,
    retreating: false,
    retreatReason: undefined,
    recallReposition: null,
    jungleRouteIdx: 0,
    combo: { activeKey: null, step: 0, targetId: null, startedAt: 0, expiresAt: 0 },
    fogMemory: new Map(),
    enemyFirstSeenAt: new Map(),
    enemyLastSeenAt: new Map(),
    threatSeenAt: new WeakMap(),
    matchupDangerBias: new Map(),
    lastTrackedDeaths: hero.deaths,
    lastTrackedKills: hero.kills,
  };
  return fixRecordLayout(seat, ['unitId', 'seatIndex', 'decisionCounter', 'jungleRouteIdx']);
}
