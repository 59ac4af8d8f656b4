/*
 * Plays one match from a seed and gathers its report while it runs. After each tick the events are
 * drained into the report, and once a second of match time the heroes are sampled and the idle
 * watch looks at them. Totals that the heroes carry themselves are copied only at the end.
 * Throughout, the heroes of the report and the players share the same indices, so neither list may
 * be sorted or filtered on its own.
 */
import { performance } from 'node:perf_hooks';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import { countCompletedItems } from '#core/bots/shopping/item-choice';
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { TurretLane, TurretTier } from '#core/model/map-layout';
import type { MatchEvent } from '#core/model/match-events';
import type { SeatRole } from '#core/model/systems';
import { MatchWorld } from '#core/world/match-world';
import { timeCalls } from '../bench/time-calls';
import type { Lineup, Player } from '../matches/match-seats';
import { type IdleStretch, IdleWatch } from './idle-watch';
import { seatLobbyLineUp } from './lobby-line-up';

/**
 * The match stops after this many minutes of match time if nobody has won by then.
 */
export interface MatchRequest extends Pick<Lineup, 'tiers'> {
  modeId: string;
  seed: number;
  minutes: number;
}

export interface MatchReport {
  seed: number;
  lengthSec: number;
  winner: PlayTeam | null;
  winReason: string | null;
  heroes: HeroReport[];
  /** Epic monsters and the team that killed each. */
  objectives: { type: string; team: PlayTeam; atSec: number }[];
  turrets: TurretFall[];
  idle: IdleStretch[];
  /** Total milliseconds of all ticks, and the bots' part of them. */
  totalMs: number;
  botMs: number;
}

export interface HeroReport {
  heroId: string;
  team: PlayTeam;
  role: SeatRole;
  level: number;
  kills: number;
  deaths: number;
  assists: number;
  cs: number;
  gold: number;
  wards: number;
  /** Absent if the match ended earlier. */
  csAt10?: number;
  itemsAt20?: number;
  items: string[];
  /** Share of the decisions for each intent, the most frequent first. */
  intents: [BotIntent, number][];
}

export interface TurretFall {
  /** The team that lost the turret. */
  team: PlayTeam;
  lane: TurretLane;
  tier: TurretTier;
  atSec: number;
  /** Whether a turret further out on the same lane was still standing. */
  isOutOfOrder: boolean;
}

const CREEPS_AT_SEC = 600;
const ITEMS_AT_SEC = 1200;
/**
 * Ordered from the outermost turret inwards; the check for the order of falls compares positions
 * in this list.
 */
const TIERS: readonly TurretTier[] = ['T1', 'T2', 'T3', 'nexus'];

/** Plays a match of bots and records what distinguishes good play from bad. */
export function playWatchedMatch({ modeId, seed, minutes, tiers }: MatchRequest): MatchReport {
  const world = new MatchWorld({ modeId, seed });
  const players = seatLobbyLineUp(world, tiers);
  world.ai.telemetry.setEnabled(true);
  const idleWatch = new IdleWatch(world, players);
  // Wards are counted up from 0 during the match, while the other zeros are placeholders until
  // finishReport overwrites them.
  const heroes = players.map(({ hero, seat }): HeroReport => {
    const { heroId = '' } = hero;
    const { team, role } = seat;
    const counts = { level: 0, kills: 0, deaths: 0, assists: 0, cs: 0, gold: 0, wards: 0 };
    return { heroId, team, role, ...counts, items: [], intents: [] };
  });
  const report: MatchReport = {
    seed,
    lengthSec: 0,
    winner: null,
    winReason: null,
    heroes,
    objectives: [],
    turrets: [],
    idle: idleWatch.stretches,
    totalMs: 0,
    botMs: 0,
  };

  // Has to be set up before the first tick, or the bots' part would lack the calls made until
  // then.
  timeCalls(world.ai, 'step', (ms) => (report.botMs += ms));
  const lastTick = minutes * 60 * TICKS_PER_SECOND;
  // The limit is in ticks, so how fast the machine runs does not change where a match is cut off.
  while (!world.winner && world.tick < lastTick) {
    const startedAt = performance.now();
    world.stepTick();
    // Measured around the tick alone, which keeps the cost of taking notes out of the total.
    report.totalMs += performance.now() - startedAt;
    for (const event of world.drainEvents()) noteEvent(report, world, players, event);
    if (world.tick % TICKS_PER_SECOND === 0) noteSecond(report, world, players, idleWatch);
  }
  // Adds the stretches still running to the list that the report already holds as idle.
  idleWatch.finish();
  finishReport(report, world, players);
  return report;
}

function noteEvent(report: MatchReport, world: MatchWorld, players: Player[], event: MatchEvent): void {
  if (event.type === 'ObjectiveKill') {
    report.objectives.push({ type: event.objectiveType, team: event.killerTeam, atSec: event.timeSec });
  } else if (event.type === 'WardPlace') {
    // Wards whose owner is not among the players give -1 and are skipped.
    const owner = players.findIndex(({ hero }) => hero.id === event.ownerId);
    if (owner >= 0) report.heroes[owner]!.wards++;
  } else if (event.type === 'TowerDestroy') {
    const fallen = world.getUnit(event.turretId)?.turretData;
    if (!fallen || event.team === 'neutral') return;
    const { lane, tier } = fallen;
    // Looks for a living turret of the same team and lane with a smaller position in TIERS. If T2
    // falls while T1 stands, 1 is found before 2 in the lane and the fall is out of order; a T1
    // never is, since nothing precedes it.
    const isOutOfOrder = world.allStructures.some(
      ({ alive, team, turretData }) =>
        alive &&
        team === event.team &&
        turretData?.lane === lane &&
        TIERS.indexOf(turretData.tier) < TIERS.indexOf(tier),
    );
    report.turrets.push({ team: event.team, lane, tier, atSec: event.timeSec, isOutOfOrder });
  }
}

function noteSecond({ heroes }: MatchReport, world: MatchWorld, players: Player[], idle: IdleWatch): void {
  idle.look();
  players.forEach(({ hero }, index) => {
    // The exact comparison picks a single sample, which works because this runs on whole seconds.
    // A match that ends before then leaves the figure absent.
    if (world.timeSec === CREEPS_AT_SEC) heroes[index]!.csAt10 = hero.cs;
    if (world.timeSec === ITEMS_AT_SEC) heroes[index]!.itemsAt20 = countCompletedItems(hero);
  });
}

function finishReport(report: MatchReport, world: MatchWorld, players: Player[]): void {
  report.lengthSec = Math.round(world.timeSec);
  report.winner = world.winner;
  report.winReason = world.winReason;
  players.forEach(({ hero }, index) => {
    const { level, kills, deaths, assists, cs, totalGoldEarned: gold, inventory, trinket } = hero;
    // Empty slots are dropped, so the list can be shorter than the inventory and positions in it
    // do not tell the slot.
    const items = [...inventory, trinket].flatMap((item) => (item ? [item.itemId] : []));
    // The copy lets the sort below leave the telemetry untouched, and a hero without metrics gets
    // an empty list.
    const ticks = [...(world.ai.telemetry.getHeroMetrics(hero.id)?.intentTicks ?? [])];
    // The total turns counts into shares: 30, 60 and 10 become 0.6, 0.3 and 0.1 after sorting.
    // Without any entries nothing is divided.
    const turns = ticks.reduce((sum, [, count]) => sum + count, 0);
    const intents = ticks
      .sort((a, b) => b[1] - a[1])
      .map(([intent, count]): [BotIntent, number] => [intent, count / turns]);
    // Merges into the existing entry, which keeps the wards and the samples taken at 10:00 and
    // 20:00.
    Object.assign(report.heroes[index]!, {
      level,
      kills,
      deaths,
      assists,
      cs,
      gold,
      items,
      intents,
    });
  });
}
