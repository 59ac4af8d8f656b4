/*
 * Polls a local AI service during a match and hands its directives to the AI of the teams that
 * have bots. maybePoll decides by match time whether a poll is due and starts it without waiting.
 * The poll freezes a snapshot for each such team, probes the service if it isn't known to be
 * available, requests the directives in parallel and checks each answer against the world as it is
 * by then. Because the match runs on in the meantime, the snapshot's tick and base threat decide
 * whether an answer still fits. The counters per team record what became of the requests.
 */
import type { LocalCoreHost } from '#battle/host/local-core-host';
import { LocalAiClient } from '#battle/services/local-ai-client';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { countLegendaries } from '#core/combat/unit-loadout';
import { BARON_PIT, DRAGON_PIT } from '#core/jungle/camp/camps';
import { enemyTeam, type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { CampAliveInfo } from '#core/model/vision-records';
import type { MatchWorld } from '#core/world/match-world';

const FIRST_POLL_SEC = 75;
const POLL_INTERVAL_SEC = 18;
const PROBE_INTERVAL_SEC = 45;
/** Advice about an older situation is ignored. */
const FRESH_TICKS = 6 * TICKS_PER_SECOND;
/**
 * Used for a coming respawn and for the time before baron's first spawn.
 */
const SOON_SEC = 48;
const SOUL_POINT_DRAGONS = 3;

interface TeamStats {
  requests: number;
  accepted: number;
  droppedStale: number;
  totalLatencyMs: number;
}

/** Regularly asks the local AI service for strategic advice and passes it to the teams' commanders. */
export class MacroCoach {
  private lastPollSec = -99;
  private nextProbeSec = 0;
  private isPolling = false;
  /**
   * Undefined until the first probe. Undefined and false both lead to a probe in the next poll;
   * once true, no further probe is made.
   */
  private isAvailable: boolean | undefined;
  private readonly stats: Record<PlayTeam, TeamStats> = { blue: newStats(), red: newStats() };
  private readonly host: LocalCoreHost;
  private readonly service: LocalAiClient;

  constructor(host: LocalCoreHost, service = new LocalAiClient()) {
    this.host = host;
    this.service = service;
  }

  /** Called after every step. The match continues while the service calculates. */
  maybePoll(): void {
    const { timeSec: now } = this.host.world;
    // All times are match time, so a paused match doesn't poll. The running poll blocks a second
    // one, however long the service takes.
    if (this.isPolling || now < FIRST_POLL_SEC || now - this.lastPollSec < POLL_INTERVAL_SEC) return;
    // After a failed probe the longer interval applies: if the one at 75 s fails, the next try is
    // due at 120 s, not at 93 s.
    if (this.isAvailable === false && now < this.nextProbeSec) return;
    // Set before the poll starts, so the interval runs from the start of a poll and not from its
    // answer.
    this.lastPollSec = now;
    this.isPolling = true;
    this.poll(now).finally(() => {
      // Also reached when the poll fails; otherwise the flag would block further polls.
      this.isPolling = false;
    });
  }

  getStats(): Record<PlayTeam, Omit<TeamStats, 'totalLatencyMs'> & { avgLatencyMs: number }> {
    // The total latency is replaced by the mean, which is 0 as long as nothing was requested.
    const of = ({ totalLatencyMs, ...counts }: TeamStats) => ({
      ...counts,
      avgLatencyMs: counts.requests > 0 ? Math.round(totalLatencyMs / counts.requests) : 0,
    });
    return { blue: of(this.stats.blue), red: of(this.stats.red) };
  }

  private async poll(now: number): Promise<void> {
    const { host, service, stats } = this;
    const { world, clock } = host;
    // The deadline is fixed before the first await, since world.tick moves on during the waits
    // below.
    const freezeTick = world.tick + FRESH_TICKS;
    // Both snapshots are built in the same tick, before anything is awaited, so they describe the
    // same moment. The measured latency starts here as well and thus includes a probe.
    const jobs = (['blue', 'red'] as const)
      .filter((team) => hasBots(world, team))
      .map((team) => ({
        team,
        snapshot: buildFairCoachSnapshot(world, team, now),
        startedAt: clock.monotonicMs(),
      }));
    if (!this.isAvailable) {
      this.isAvailable = (await service.probeLocalAiHealth(true)).ok;
      if (!this.isAvailable) {
        this.nextProbeSec = now + PROBE_INTERVAL_SEC;
        return;
      }
    }
    // The answers keep the order of the jobs, which lets the loop below pair them by index.
    // Nothing is applied until both teams' requests are finished.
    const answers = await Promise.all(
      jobs.map(async ({ team, snapshot, startedAt }) => {
        stats[team].requests++;
        const directive = await service.requestAiCoachDirective(snapshot.payload, now);
        stats[team].totalLatencyMs += Math.max(0, clock.monotonicMs() - startedAt);
        return directive;
      }),
    );
    for (const [index, { team, snapshot }] of jobs.entries()) {
      const directive = answers[index];
      // These cases count neither as accepted nor as stale, so the two counters can add up to less
      // than the requests.
      if (!directive || world.winner || host.overEmitted) continue;
      // An answer exactly at the deadline still counts. Advice also goes stale early when the team
      // has begun or stopped defending its base since the snapshot.
      const isStale = world.tick > freezeTick || isDefendingBase(world, team) !== snapshot.baseThreatAtFreeze;
      if (isStale) stats[team].droppedStale++;
      else {
        stats[team].accepted++;
        world.ai.setExternalMacroDirective(team, directive);
      }
    }
  }
}

/** Describes a team's situation using only what the team can know. */
export function buildFairCoachSnapshot(world: MatchWorld, team: PlayTeam, nowSec: number) {
  const { heroes, mode, jungle, ai } = world;
  const enemy = enemyTeam(team);
  const allies = heroes.filter((hero) => hero.team === team);
  const enemies = heroes.filter((hero) => hero.team === enemy);
  const living = allies.filter(({ alive }) => alive);
  // Enemy gold comes from what this map has observed, never from the heroes' real totals.
  // Legendary items are counted directly on visible enemies and taken from the map's observations
  // for the others.
  const map = ai.tacticalMaps[team];
  const plan = ai.commanders[team].getPlan();
  const camps = jungle.getCampAliveMap();
  const dragon = camps.get(DRAGON_PIT);
  // Baron and herald share this pit, so time tells them apart: a living camp is the herald from
  // pioneerFirstSpawnSec until 15 seconds before baronFirstSpawnSec, and baron from
  // baronFirstSpawnSec on. In between, neither is reported alive.
  const baron = camps.get(BARON_PIT);
  const baseThreat = isDefendingBase(world, team);
  const { baronFirstSpawnSec, pioneerFirstSpawnSec } = mode;
  // The soul point is reported when either team has enough dragons, so it can be a chance or a
  // threat.
  const { teamDragonTotal } = jungle;
  const payload = {
    matchMin: round(nowSec / 60, 1),
    team,
    teamScore: round(plan.teamScore, 2),
    goldDiff: Math.round(
      sum(allies, ({ totalGoldEarned }) => totalGoldEarned) -
        sum(enemies, (hero) => map.getObservedEnemyGold(hero)),
    ),
    killDiff: sum(allies, ({ kills }) => kills) - sum(enemies, ({ kills }) => kills),
    towerDiff: countTurrets(world, team) - countTurrets(world, enemy),
    allyAlive: living.length,
    enemyAlive: enemies.filter(({ alive }) => alive).length,
    avgHpPct: living.length > 0 ? Math.round((100 * sum(living, healthRatio)) / living.length) : 0,
    ultReadyRatio: round(readyUltimates(living), 2),
    dragonAlive: dragon?.alive === true,
    dragonSoon: isSoon(dragon, nowSec),
    baronAlive: baron?.alive === true && nowSec >= baronFirstSpawnSec,
    baronSoon: nowSec >= baronFirstSpawnSec - SOON_SEC && isSoon(baron, nowSec),
    heraldAlive: baron?.alive === true && nowSec >= pioneerFirstSpawnSec && nowSec < baronFirstSpawnSec - 15,
    soulPoint: Math.max(teamDragonTotal.blue, teamDragonTotal.red) >= SOUL_POINT_DRAGONS,
    allyBaronBuff: allies.some((hero) => jungle.hasBaronBuff(hero, nowSec)),
    enemyElderBuff: enemies.some((hero) => jungle.hasElderBuff(hero, nowSec)),
    enemyNexusExposed: world.allStructures.some(
      (unit) => unit.kind === 'nexus' && unit.team === enemy && unit.alive && unit.selectable,
    ),
    baseThreat,
    missingEnemies: map.blackboard.missingEnemyCount,
    legendaryDiff:
      sum(allies, countLegendaries) -
      sum(enemies, (hero) =>
        world.isUnitVisibleToTeam(team, hero)
          ? countLegendaries(hero)
          : map.getObservedEnemyLegendaries(hero.id),
      ),
    enemyJgDead: enemies.some(
      (hero) => !hero.alive && hero.spells?.some(({ spellId }) => spellId === 's_smite'),
    ),
    compStyle: plan.compStyle,
    midWavePushDepth: round(map.getWave('mid')?.pushDepth ?? 0, 2),
  };
  // The base threat is also returned outside the payload, for the comparison in poll.
  return { baseThreatAtFreeze: baseThreat, payload };
}

function hasBots({ ai }: MatchWorld, team: PlayTeam): boolean {
  return ai.getAllSeats().some((seat) => seat.team === team && seat.controller !== 'HUMAN');
}

function isDefendingBase({ ai }: MatchWorld, team: PlayTeam): boolean {
  return ai.commanders[team].getPlan().primaryOrder === 'DEFEND_BASE';
}

function isSoon(camp: CampAliveInfo | undefined, nowSec: number): boolean {
  if (!camp || camp.alive || camp.respawnAt === undefined) return false;
  // At 600 s, a respawn at 640 s is 40 s away and counts as soon; one at 650 s doesn't, nor does
  // one whose time has been reached.
  const inSec = camp.respawnAt - nowSec;
  return inSec > 0 && inSec <= SOON_SEC;
}

function readyUltimates(heroes: readonly Unit[]): number {
  const grown = heroes.filter(({ level, skills }) => level >= 6 && skills);
  // Without a hero of level 6 the ratio is 1, which also avoids a division by zero.
  if (grown.length === 0) return 1;
  // An unlearned ultimate counts as not ready. Two ready ones among three grown heroes give 2/3,
  // sent as 0.67.
  const ready = grown.filter(({ skills }) => skills && skills.R.rank > 0 && skills.R.cooldownRemaining <= 3);
  return ready.length / grown.length;
}

function countTurrets({ allStructures }: MatchWorld, team: PlayTeam): number {
  return allStructures.filter((unit) => unit.kind === 'turret' && unit.team === team && unit.alive).length;
}

function sum(units: readonly Unit[], value: (unit: Unit) => number): number {
  return units.reduce((total, unit) => total + value(unit), 0);
}

function round(value: number, digits: number): number {
  // toFixed returns text, so it is turned back into a number: 100 s are 1.666… minutes and become
  // 1.7.
  return Number(value.toFixed(digits));
}

function newStats(): TeamStats {
  return { requests: 0, accepted: 0, droppedStale: 0, totalLatencyMs: 0 };
}
