import { planLineUp } from '#battle/host/match-line-up';
import { type LocalCoreConfig, resolveLocalCoreConfig } from '#battle/launch-config';
import { isNativeRosterHero, nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { findHeroFor, getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam, type PlayTeam, type Vec2 } from '#core/model/basics';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';
import type { SpawnHeroOptions } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/** What the player has chosen before the battle. The module chooses the rest. */
export type ChosenLineUp = Pick<
  LocalCoreConfig,
  'localRole' | 'localSpells' | 'localRunePage' | 'allyHeroes' | 'enemyHeroes' | 'allyLanes' | 'enemyLanes'
>;

interface LocalSeat extends ChosenLineUp {
  heroId: string;
  playerId: string;
  modeId: string;
}

export interface RosterSeat extends SpawnHeroOptions {
  lane: SeatRole;
}

const MAX_TEAM_SIZE = 10;

/** Where the seats of each side begin on the large map; smaller ones have them at their fountains. */
const CLASSIC_ANCHORS: Readonly<Record<PlayTeam, Vec2>> = {
  blue: { x: 400, y: 420 },
  red: { x: 14450, y: 14470 },
};

/** Where the seats of the blue team stand around its anchor; the red team's are mirrored. */
export const offlineSpawnOffsets: readonly (readonly [dx: number, dy: number])[] = [
  [180, 180],
  [260, 110],
  [110, 260],
  [310, 240],
  [220, 320],
  [360, 160],
  [160, 360],
  [390, 290],
  [290, 390],
  [420, 210],
];

/** The seats of a local match: the player's, the allies' and the enemies'. The bots' have no heroes yet. */
export function buildOfflineRoster(
  modeId: string,
  localHeroId: string,
  localPlayerId: string,
  localTeam: PlayTeam = 'blue',
): SpawnHeroOptions[] {
  const mode = getModeRules(modeId);
  const { width, fountain } = buildMapLayout(mode.mapVariant);
  const anchors = width === MAP_EXTENT ? CLASSIC_ANCHORS : fountain;
  const teamSize = clamp(mode.teamSize, 1, MAX_TEAM_SIZE);
  const seat = (playerId: string, team: PlayTeam, place: number): SpawnHeroOptions => {
    const [dx, dy] = offlineSpawnOffsets[place % offlineSpawnOffsets.length]!;
    const side = team === 'blue' ? 1 : -1;
    const { x, y } = anchors[team];
    const { startingLevel: level, startingGold: gold } = mode;
    return { playerId, team, x: x + side * dx, y: y + side * dy, level, gold };
  };
  const seats: SpawnHeroOptions[] = [{ ...seat(localPlayerId, localTeam, 0), heroId: localHeroId }];
  if (mode.isTrainingMode) return seats;
  for (let place = 1; place < teamSize; place++) seats.push(seat(`bot_ally_${place}`, localTeam, place));
  for (let place = 0; place < teamSize; place++) {
    seats.push(seat(`bot_enemy_${place + 1}`, enemyTeam(localTeam), place));
  }
  return seats;
}

/** The same seats with heroes, lanes and spells, as a match in the page would have them. */
export function buildNativeBotRoster({ heroId, playerId, modeId, ...chosen }: LocalSeat): RosterSeat[] {
  if (!isNativeRosterHero(heroId)) throw new Error('英雄尚未开放');
  const mode = getModeRules(modeId);
  const seats = buildOfflineRoster(modeId, heroId, playerId);
  const picks = pickBotHeroes(heroId, seats.length - 1);
  const { defaultSpells, primaryRole } = getBotHeroProfile(heroId);
  const lineUp = {
    localHeroId: heroId,
    localRole: primaryRole,
    // A chosen lane brings its own spells: few survive in the jungle without Smite.
    localSpells: chosen.localRole ? undefined : [...defaultSpells],
    allyHeroes: picks.slice(0, mode.teamSize - 1),
    enemyHeroes: picks.slice(mode.teamSize - 1),
    ...chosen,
  };
  const { local, allies, enemies } = planLineUp(resolveLocalCoreConfig(lineUp, 0), mode);
  return [local, ...allies, ...enemies].map((plan, index) => ({
    ...seats[index]!,
    heroId: plan.heroId,
    lane: plan.lane,
    spells: plan.spells,
    runePage: index === 0 ? chosen.localRunePage : undefined,
  }));
}

/** Allies for the lanes that the player's hero leaves free, then enemies for all of them. */
function pickBotHeroes(localHeroId: string, count: number): string[] {
  const roster = [...nativeRosterHeroNames.keys()];
  const pool = roster.filter((free) => free !== localHeroId);
  const { primaryRole } = getBotHeroProfile(localHeroId);
  const roles = [...SEAT_ROLES.filter((role) => role !== primaryRole), ...SEAT_ROLES];
  return Array.from({ length: count }, (_, index) => {
    if (pool.length === 0) pool.push(...roster);
    const heroId = findHeroFor(roles[index % roles.length]!, pool) ?? pool[0]!;
    pool.splice(pool.indexOf(heroId), 1);
    return heroId;
  });
}

/**
 * Adds bots for all heroes except the local player's, which gets one only if the player is inactive, and never in
 * training.
 */
export function attachOfflineBots(
  world: MatchWorld,
  seats: readonly RosterSeat[],
  localPlayerId: string,
  tier: string,
): void {
  const { ai, mode, timeSec } = world;
  const doomBuffEnabled = tier === 'doom' || mode.isDoomMode;
  for (const { playerId, lane } of seats) {
    const hero = world.getHeroByPlayerId(playerId)!;
    if (playerId !== localPlayerId) ai.attachBot(hero, { role: lane, tier, doomLevel: 1, doomBuffEnabled });
    else ai.trackHumanPlayer(hero, lane, timeSec, { externalTakeoverManagement: mode.isTrainingMode });
  }
}
