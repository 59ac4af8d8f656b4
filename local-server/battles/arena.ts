import type { PlayTeam } from '#core/model/basics';
import type { MatchDetail } from '#shared/account-api/matches';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import { noteFault } from '../frame/fault-log';
import type { Server } from '../frame/server';
import { runePageOfSeat } from '../inscriptions/account-inscriptions';
import { endLobbyMatch } from '../lobby/matches';
import type { LineUp } from '../lobby/neighbours';
import { keepReplay } from '../matches/replay-store';
import { settleMatch } from '../matches/settlement';
import { describeOverload } from '../operator-words';
import { Battle } from './battle';

const STEP_MS = 8;
/** No more than a frame of each match at once, and then a rest: requests and the open world also need their turn. */
const MAX_STEP_SEC = 1 / 15;
const LEAST_REST_MS = 4;
/** Maximum time to catch up; an overloaded server slows matches down instead. */
const MAX_OWED_SEC = 0.25;
/** After half a minute and more of such steps in a row, the operator is told. */
const MANY_LATE_STEPS = 500;
/** While the losing nexus collapses before their eyes, players thank each other. */
const LAST_WORDS_MS = 3000;

/**
 * All battles of the server, advanced by one timer that only runs while there are any. They are not stored.
 */
export class Arena {
  readonly battles = new Map<string, Battle>();
  private timer: NodeJS.Timeout | undefined;
  private steppedAt = 0;
  private owedSec = 0;
  private lateSteps = 0;

  constructor(private readonly server: Server) {
    server.onClose(() => clearTimeout(this.timer));
  }

  get running(): Battle[] {
    return [...this.battles.values()].filter(({ over }) => !over);
  }

  open(lineUp: LineUp): Battle {
    const seats = lineUp.seats.map((seat) => ({ ...seat, runePage: runePageOfSeat(this.server, seat) }));
    const battle = new Battle({ ...lineUp, seats }, this.server.clock.now());
    if (this.battles.size === 0) {
      this.steppedAt = performance.now();
      this.timer = setTimeout(() => this.stepAll(), STEP_MS);
    }
    this.battles.set(battle.matchId, battle);
    return battle;
  }

  private stepAll(): void {
    const now = performance.now();
    this.owedSec = Math.min(MAX_OWED_SEC, this.owedSec + (now - this.steppedAt) / 1000);
    this.steppedAt = now;
    this.lateSteps = this.owedSec < MAX_OWED_SEC ? 0 : this.lateSteps + 1;
    if (this.lateSteps === MANY_LATE_STEPS) console.warn(describeOverload(this.running.length));
    const dtSec = Math.min(MAX_STEP_SEC, this.owedSec);
    this.owedSec -= dtSec;
    for (const battle of this.battles.values()) {
      try {
        this.step(battle, dtSec);
      } catch (error) {
        noteFault('battle', error);
        this.abort(battle);
      }
    }
    if (this.battles.size === 0) return;
    const restMs = Math.max(LEAST_REST_MS, STEP_MS - (performance.now() - now));
    this.timer = setTimeout(() => this.stepAll(), restMs);
  }

  private step(battle: Battle, dtSec: number): void {
    if (!battle.over && this.steppedAt >= battle.settling.waitUntil) {
      battle.step(dtSec);
      if (battle.isCalledOff) this.abort(battle);
      else if (battle.world.winner) this.finish(battle, battle.world.winner);
    }
    if (battle.over) battle.sinceOverSec += dtSec;
    for (const spectator of battle.spectators) spectator.step(dtSec);
    if (!battle.over || battle.spectators.size > 0) return;
    battle.awaitsSpectatorsSec -= dtSec;
    if (battle.awaitsSpectatorsSec <= 0) this.battles.delete(battle.matchId);
  }

  /**
   * Players are informed only after the result has been stored, because their result screen requests it
   * immediately.
   */
  private finish(battle: Battle, winner: PlayTeam): void {
    const { server } = this;
    const { matchId, world, lineUp, tape } = battle;
    const { modeId, mapMode, ruleset } = lineUp;
    const end = { winner, reason: world.winReason ?? 'nexus_destroyed', durationSec: world.timeSec };
    const fought = { matchId, modeId, mapMode, ruleset, ...end, seats: battle.readScores() };
    const match = battle.settling.attempt('battle', this.steppedAt, () => settleMatch(server, fought));
    if (!match) return;
    battle.over = overInfoOf(match);
    endLobbyMatch(server, matchId, { durationSec: match.durationSec, players: match.players });
    for (const { line } of battle.players) line?.end({ t: 'over', over: battle.over }, LAST_WORDS_MS);
    try {
      keepReplay(server, matchId, tape.recorder.exportBytes(winner)!);
    } catch (error) {
      noteFault('battle', error);
    }
  }

  /** A match that throws an error or is called off ends without affecting others, and does not count. */
  private abort({ matchId, players, spectators }: Battle): void {
    this.battles.delete(matchId);
    for (const { line } of [...players, ...spectators]) line?.turnAway('not_in_match');
    endLobbyMatch(this.server, matchId);
  }
}

const createArena = (server: Server) => new Arena(server);

export function arenaOf(server: Server): Arena {
  return server.state(createArena);
}

export function overInfoOf({ winner, reason, durationSec, players }: MatchDetail): MatchOverInfo {
  const mvpPlayerId = players.find(({ mvp }) => mvp === 'mvp')?.playerId ?? null;
  return { winner, invalid: false, reason, durationSec, mvpPlayerId };
}
