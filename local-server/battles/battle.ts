import { randomInt, randomUUID } from 'node:crypto';
import { doctrineChat, doctrineNoticesFor, pingReplyChat } from '#battle/host/frame-encoder';
import { ScoreSheet } from '#battle/host/score-sheet';
import { Sightings } from '#battle/host/sightings';
import { absentSecOf } from '#core/bots/people/human-takeover';
import { type PlayTeam, TICK_DT, TICKS_PER_SECOND } from '#core/model/basics';
import type { DoctrineNotice } from '#core/model/doctrine';
import type { MatchEvent } from '#core/model/match-events';
import { SEAT_ROLES } from '#core/model/systems';
import { groundOf } from '#core/world/ground';
import { MatchWorld } from '#core/world/match-world';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import type { MatchMeta, MatchOverInfo } from '#shared/transport/battle-transport';
import { Settling } from '../frame/settling';
import type { LineUp } from '../lobby/neighbours';
import type { FoughtSeat } from '../matches/settlement';
import { awaitPlayer, introduce, type PlayerSeat, type Seat, spawnSeats } from './seats';
import type { Spectator } from './spectator';
import { countsInVotes, showSurrenderVotes } from './surrender';
import { Tape } from './tape';
import { chatMessage, type Sent } from './wire';

const TICKS_PER_FRAME = 2;
const LOADING_LIMIT_SEC = 90;
/** How long a match continues after all players have left, or if none of them has ever come. */
const ABANDONED_AFTER_SEC = { left: 180, neverCame: 60 };
/** After this silence, a player can't stop the hero whom he steers. A client reports every second. */
const SILENT_SEC = 2;
/** Whoever leaves within this time of each other was cut off by the same fault, as far as anybody can tell. */
const SAME_OUTAGE_SEC = 5;
const TEAMS: readonly PlayTeam[] = ['blue', 'red'];

/** An online match: its world, which runs in real time, and a view for each player. */
export class Battle {
  readonly matchId = randomUUID();
  readonly world: MatchWorld;
  readonly seats: readonly Seat[];
  readonly players: readonly PlayerSeat[];
  readonly spectators = new Set<Spectator>();
  readonly meta: MatchMeta;
  private readonly scores: ScoreSheet;
  readonly sightings: Sightings;
  readonly tape: Tape;
  phase: 'loading' | 'playing' = 'loading';
  /** Set when the result has been recorded. Spectators can still watch the delayed rest of the match. */
  over: MatchOverInfo | undefined;
  /** Set when the match ends without a result. */
  isCalledOff = false;
  /** The delayed broadcast reaches the end this much closer. */
  sinceOverSec = 0;
  /** How much longer the match is kept after its end for spectators who have lost the connection. */
  awaitsSpectatorsSec = 0;
  readonly settling = new Settling();
  private creditSec = 0;

  constructor(
    readonly lineUp: LineUp,
    readonly startedAt: number,
  ) {
    const modeId = modeIdFromMatchInfo(lineUp.mapMode, lineUp.ruleset);
    const world = new MatchWorld({ modeId, seed: randomInt(2 ** 31), ...groundOf(modeId).share() });
    this.world = world;
    this.seats = spawnSeats(world, lineUp);
    this.players = this.seats.filter(({ isBot }) => !isBot).map((seat) => awaitPlayer(world, seat));
    this.meta = {
      matchId: this.matchId,
      mapId: world.mode.mapVariant,
      modeId,
      // Wherever players see both teams side by side, opponents on a lane stand at the same place.
      players: this.seats
        .toSorted((a, b) => SEAT_ROLES.indexOf(a.lane) - SEAT_ROLES.indexOf(b.lane))
        .map(introduce),
    };
    this.scores = new ScoreSheet(world);
    this.sightings = new Sightings(world);
    // Calculates visibility for the first frame; the resulting events are discarded.
    runOptimizedVisionUpdate(world);
    world.drainEvents();
    this.tape = new Tape(world, this.meta);
  }

  /** The results of each seat, used for the settlement. */
  readScores(): FoughtSeat[] {
    const { ai, timeSec } = this.world;
    return this.seats.map(({ hero, playerId, roleId, partyId, name, team, lane, heroId, isBot }) => {
      const { unitId: _, ...score } = this.scores.scoreOf(hero);
      const absentSec = absentSecOf(ai, playerId, timeSec);
      const player = this.players.find((seat) => seat.playerId === playerId);
      const heldOut = player && countsInVotes(this.world, player) && !player.surrenderVote?.agrees;
      const conduct = { absentSec, heldOut, partyId };
      return { ...score, ...conduct, playerId, roleId, playerName: name, team, lane, heroId, isBot };
    });
  }

  seatOf(accountId: string): PlayerSeat | undefined {
    return this.players.find((seat) => seat.accountId === accountId);
  }

  /**
   * Advances the match by the time that has passed. When the world has a winner, the last frame has been
   * sent.
   */
  step(dtSec: number): void {
    const { world } = this;
    this.creditSec += dtSec;
    if (this.phase === 'loading' && !world.winner) {
      if (this.creditSec < LOADING_LIMIT_SEC && !this.players.every(({ isLoaded }) => isLoaded)) return;
      this.phase = 'playing';
      this.creditSec = 0;
    }
    for (; this.creditSec >= TICK_DT && !world.winner; this.creditSec -= TICK_DT) {
      for (const { line, castDue } of this.players) if (line) castDue?.();
      world.stepTick();
      if (world.tick % TICKS_PER_FRAME === 0) this.sendFrames();
      if (world.tick % TICKS_PER_SECOND === 0) this.eachSecond();
    }
    if (world.winner) this.sendFrames();
  }

  /** Sends a message to the players of one team or to everyone. */
  tell(message: Sent, team?: PlayTeam): void {
    for (const seat of this.players) if (!team || seat.team === team) seat.line?.send(message);
  }

  reportDoctrine(team: PlayTeam, notice?: DoctrineNotice): void {
    this.tell(
      { t: 'minion_doctrine_state', state: { ...this.world.getMinionDoctrineSnapshot(team), notice } },
      team,
    );
    if (notice) this.tell(chatMessage(doctrineChat(notice.summary)), team);
  }

  sendFrame({ frames, line }: PlayerSeat, events: MatchEvent[], forceFull = false): void {
    if (!line) return;
    const { snapshotBytes, eventBytes } = frames.encode(forceFull, events);
    line.send({ t: 'frame', snapshot: snapshotBytes, events: eventBytes });
  }

  private sendFrames(): void {
    const { world } = this;
    const events = world.drainEvents();
    this.tape.record(events);
    for (const seat of this.players) {
      this.sendFrame(seat, events);
      const isTakenOver = world.ai.seats.get(seat.playerId)?.controller === 'AI_TAKEOVER';
      if (seat.wasTakenOver && !isTakenOver) seat.line?.notice('ai_takeover_released');
      seat.wasTakenOver = isTakenOver;
    }
    for (const team of TEAMS) {
      for (const notice of doctrineNoticesFor(team, events)) this.reportDoctrine(team, notice);
      for (const reply of world.ai.consumeTeamPingResponses(team))
        this.tell(chatMessage(pingReplyChat(reply)), team);
    }
  }

  /** When everyone has left, the team that was deserted first loses. A match that nobody reached has no loser. */
  private eachSecond(): void {
    const { world, players } = this;
    this.sightings.note();
    for (const { hero, heardAtSec } of players)
      if (world.timeSec - heardAtSec > SILENT_SEC) hero.analogDir = null;
    for (const team of TEAMS) {
      this.reportDoctrine(team);
      showSurrenderVotes(this, team);
    }
    const { left, neverCame } = ABANDONED_AFTER_SEC;
    const isExpected = ({ line, leftAtSec, epoch }: PlayerSeat) =>
      line || world.timeSec - leftAtSec < (epoch > 0 ? left : neverCame);
    if (players.some(isExpected)) return;
    const [blue, red] = [this.desertedAtSec('blue'), this.desertedAtSec('red')];
    const hasBegun = players.some(({ epoch }) => epoch > 0);
    if (!hasBegun || Math.abs(blue - red) < SAME_OUTAGE_SEC) this.isCalledOff = true;
    else world.declareWinner(blue < red ? 'red' : 'blue', 'surrender');
  }

  /** When the last player of a team left. Bots never leave. */
  private desertedAtSec(team: PlayTeam): number {
    const own = this.players.filter((seat) => seat.team === team);
    return own.length > 0 ? Math.max(...own.map(({ leftAtSec }) => leftAtSec)) : Number.POSITIVE_INFINITY;
  }
}
