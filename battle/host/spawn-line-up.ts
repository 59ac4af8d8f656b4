import { botNameAt } from '#battle/host/bot-names';
import { planLineUp, type SeatPlan } from '#battle/host/match-line-up';
import { type ResolvedLocalCoreConfig, resolveSkinId } from '#battle/launch-config';
import type { BotAttachOptions } from '#core/bots/agent/seats';
import { resolveTierSpec } from '#core/bots/difficulty/realms';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { cos, sin } from '#core/kernel/deterministic-math';
import { enemyTeam, type PlayTeam, type Vec2 } from '#core/model/basics';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import type { MatchPlayerInfo } from '#shared/transport/battle-transport';

export interface SpawnedLineUp {
  localHero: Unit;
  /** For the welcome, by lane, so that opponents stand at the same place of both teams. */
  players: MatchPlayerInfo[];
  roles: Map<number, SeatRole>;
}

/** Puts both teams into a new world: the local player's hero first, then its allies, then the enemies. */
export function spawnLineUp(world: MatchWorld, config: ResolvedLocalCoreConfig): SpawnedLineUp {
  const { localTeam, localPlayerId, spectate, playerName } = config;
  const lineUp = planLineUp(config, world.mode);
  const players: MatchPlayerInfo[] = [];
  const roles = new Map<number, SeatRole>();

  const spawn = (plan: SeatPlan, team: PlayTeam, place: number, playerId: string): Unit => {
    const isLocal = playerId === localPlayerId;
    const hero = world.spawnHero({
      playerId,
      team,
      heroId: plan.heroId,
      ...spawnPoint(world, team, place),
      spells: plan.spells,
      runePage: isLocal ? (config.localRunePage ?? DEFAULT_RUNE_PAGE) : undefined,
    });
    roles.set(hero.id, plan.lane);
    return hero;
  };
  const introduce = (hero: Unit, plan: SeatPlan, skinId: string, isBot: boolean): void => {
    const given = hero.spells?.map(({ spellId }) => spellId) ?? [];
    players.push({
      entityId: hero.id,
      playerId: hero.playerId ?? '',
      name: hero.name,
      heroId: plan.heroId,
      skinId,
      team: hero.team as PlayTeam,
      isBot,
      spells: given.length >= 2 ? given.slice(0, 2) : plan.spells,
    });
  };

  const { local } = lineUp;
  const localHero = spawn(local, localTeam, 0, localPlayerId);
  if (spectate) world.ai.attachBot(localHero, seatDifficulty(config, world, local, false));
  else {
    if (playerName) localHero.name = playerName;
    const { isTrainingMode } = world.mode;
    // Nobody chooses a lane to practise on. By the hero's own one, a born support commands the waves there. And no bot
    // takes the hero of a player who gives no orders: he may be busy with the panel, and reads no warning.
    world.ai.trackHumanPlayer(localHero, isTrainingMode ? undefined : local.lane, 0, {
      externalTakeoverManagement: isTrainingMode,
    });
  }
  introduce(localHero, local, resolveSkinId(local.heroId, config.localSkinId), spectate);

  const addBots = (plans: readonly SeatPlan[], team: PlayTeam, firstPlace: number): void => {
    const isEnemy = team !== localTeam;
    for (const [index, plan] of plans.entries()) {
      const place = firstPlace + index;
      const hero = spawn(plan, team, place, `bot_${team}_${isEnemy ? place + 1 : place}`);
      if (!spectate) hero.name = botNameAt(place, isEnemy);
      world.ai.attachBot(hero, seatDifficulty(config, world, plan, isEnemy));
      introduce(hero, plan, resolveSkinId(plan.heroId, undefined), true);
    }
  };
  addBots(lineUp.allies, localTeam, 1);
  addBots(lineUp.enemies, enemyTeam(localTeam), 0);
  const placeOf = ({ entityId }: MatchPlayerInfo) => SEAT_ROLES.indexOf(roles.get(entityId)!);
  return { localHero, players: players.toSorted((a, b) => placeOf(a) - placeOf(b)), roles };
}

const SEATS_PER_ARC = 5;
const SEAT_ANGLE = 0.34;
const FIRST_ARC_DISTANCE = 245;
const ARC_SPACING = 165;

/** Five seats on an arc in front of the fountain, the next five on a wider one behind them. */
export function spawnPoint({ map, navGrid }: MatchWorld, team: PlayTeam, place: number): Vec2 {
  const angle = Math.PI / 4 + ((place % SEATS_PER_ARC) - 2) * SEAT_ANGLE;
  const towardsCentre = team === 'red' ? -1 : 1;
  const distance = towardsCentre * (FIRST_ARC_DISTANCE + Math.floor(place / SEATS_PER_ARC) * ARC_SPACING);
  const { x, y } = map.fountain[team];
  return navGrid.clampToWalkable(x + cos(angle) * distance, y + sin(angle) * distance, team);
}

/** A seat of a full line-up plays at its own rating or realm, every other bot at the match's difficulty. */
export function seatDifficulty(
  { aiTier, doomLevel }: Pick<ResolvedLocalCoreConfig, 'aiTier' | 'doomLevel'>,
  { mode }: MatchWorld,
  { lane, seat }: Pick<SeatPlan, 'lane' | 'seat'>,
  isEnemy: boolean,
): BotAttachOptions {
  if (mode.isDoomMode && isEnemy) {
    const level = doomLevel ?? mode.doomTier ?? 1;
    return {
      role: lane,
      tier: 'doom',
      difficultySource: 'doomsday',
      displayMmr: seat?.mmr,
      doomLevel: level,
      doomBuffEnabled: true,
    };
  }
  const match = mode.isDoomMode ? { tier: 'doom', rankRealm: undefined } : resolveTierSpec(aiTier);
  const { tier, rankRealm = match.rankRealm } = seat ? resolveTierSpec(seat.rankRealm) : match;
  return {
    role: lane,
    tier,
    rankRealm,
    difficultySource: seat?.mmr !== undefined ? 'decision_mmr' : rankRealm ? 'realm' : 'tier',
    decisionMmr: seat?.mmr,
    displayMmr: seat?.mmr,
    doomBuffEnabled: false,
  };
}
