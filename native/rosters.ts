import { assignLanesToHeroes } from '#battle/host/lane-assignment';
import { allowedSpells } from '#battle/host/match-line-up';
import { isNativeRosterHero, nativeRosterHeroNames } from '#core/content/catalogs/native-roster';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { clamp } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam, PLAY_TEAMS, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { ModeRules } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';
import type { SpawnHeroOptions } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { defaultSpellsForLane, teamLanesOn } from '#shared/lanes/lane-defaults';

interface LocalSeat {
  heroId: string;
  playerId: string;
  modeId: string;
}

const MAX_TEAM_SIZE = 10;
const LANE_ROLES: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];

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

/** The same seats with heroes: the allies take the lanes that the player leaves free, the enemies all of them. */
export function buildNativeBotRoster({ heroId, playerId, modeId }: LocalSeat): SpawnHeroOptions[] {
  if (!isNativeRosterHero(heroId)) throw new Error('英雄尚未开放');
  const roster = [...nativeRosterHeroNames.keys()];
  const pool = roster.filter((free) => free !== heroId);
  const { primaryRole } = getBotHeroProfile(heroId);
  const roles = [...LANE_ROLES.filter((role) => role !== primaryRole), ...LANE_ROLES];
  const seats = buildOfflineRoster(modeId, heroId, playerId);
  for (const [index, seat] of seats.slice(1).entries()) {
    if (pool.length === 0) pool.push(...roster);
    seat.heroId = pickHero(pool, roles[index % roles.length]!);
    pool.splice(pool.indexOf(seat.heroId), 1);
  }
  const mode = getModeRules(modeId);
  for (const seat of seats) {
    seat.spells = allowedSpells(sharedHeroRegistry.get(seat.heroId!)!.defaultSpells, mode);
  }
  for (const team of PLAY_TEAMS)
    armJungler(
      seats.filter((seat) => seat.team === team),
      playerId,
      mode,
    );
  return seats;
}

/** Without Smite, a jungler falls behind everybody else. */
function armJungler(team: SpawnHeroOptions[], playerId: string, mode: ModeRules): void {
  const jungler = team[lanesOfTeam(team, mode).indexOf('jungle')];
  if (!jungler || jungler.playerId === playerId || jungler.spells!.includes('s_smite')) return;
  jungler.spells = allowedSpells(defaultSpellsForLane('jungle'), mode);
}

/** Each member of a team has a different lane of the map. */
function lanesOfTeam(heroes: readonly { heroId?: string }[], { mapVariant }: ModeRules): SeatRole[] {
  return assignLanesToHeroes(
    heroes.map(({ heroId = '' }) => heroId),
    teamLanesOn(mapVariant),
  );
}

function pickHero(pool: readonly string[], role: SeatRole): string {
  return (
    pool.find((heroId) => getBotHeroProfile(heroId).primaryRole === role) ??
    pool.find((heroId) => getBotHeroProfile(heroId).secondaryRole === role) ??
    pool[0]!
  );
}

/**
 * Adds bots for all heroes except the local player's, which gets one only if the player is inactive.
 */
export function attachOfflineBots(world: MatchWorld, localPlayerId: string, tier: string): void {
  const { ai, mode, timeSec } = world;
  const doomBuffEnabled = tier === 'doom' || mode.isDoomMode;
  for (const team of ['blue', 'red'] as const) {
    const heroes = world.heroes.filter((hero) => hero.team === team && !hero.customState.isTrainingDummy);
    const lanes = lanesOfTeam(heroes, mode);
    for (const [index, hero] of heroes.entries()) {
      if (hero.playerId !== localPlayerId)
        ai.attachBot(hero, { role: lanes[index], tier, doomLevel: 1, doomBuffEnabled });
      // In training, inactive players are not replaced by a bot.
      else ai.trackHumanPlayer(hero, undefined, timeSec, { externalTakeoverManagement: mode.isTrainingMode });
    }
  }
}
