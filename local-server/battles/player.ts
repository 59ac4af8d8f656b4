import {
  applyCommands,
  applyDoctrineOrder,
  type Commander,
  SURRENDER_VOTES,
} from '#battle/host/command-intake';
import { TICK_DT } from '#core/model/basics';
import { type CommandBatch, SurrenderVote, type WireCommand } from '#shared/wire/command-record';
import { ChatChannel, CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';
import { CastRhythm, LATEST_CAST_SEC } from '../frame/cast-rhythm';
import type { Server } from '../frame/server';
import { noteArrival } from '../lobby/matches';
import type { Battle } from './battle';
import type { Attendant } from './battle-socket';
import { speak } from './chat';
import type { Line } from './line';
import type { PlayerSeat } from './seats';
import { voteOnSurrender } from './surrender';
import { chatMessage, type Received } from './wire';

const { Move, AttackUnit, AttackMove, Stop, Hold, Recall, Cast } = WireCommandType;
const STEERING: ReadonlySet<WireCommandType> = new Set([Move, AttackUnit, AttackMove, Stop, Hold, Recall]);
/** Clients report every second. After a longer silence, the line delivers at once what it has held up. */
const STALL_SEC = 1.25;

/** The connection of a player to a seat. Its messages can only control this seat's hero. */
export class Player implements Attendant, Commander {
  readonly playerId;
  readonly frames;
  private readonly rhythm = new CastRhythm();
  /** Casts that still wait. */
  private readonly casts: { atSec: number; commands: WireCommand[] }[] = [];
  /** The latest order to go elsewhere since the last of them was given. */
  private steering: WireCommand[] = [];
  /** Match time at which the line last delivered again after a stall. */
  private stallEndSec = 0;

  constructor(
    private readonly server: Server,
    private readonly battle: Battle,
    private readonly seat: PlayerSeat,
    private readonly line: Line,
  ) {
    this.playerId = seat.playerId;
    this.frames = seat.frames;
  }

  arrive(): void {
    const { server, battle, seat, line, playerId } = this;
    const { world, phase, meta } = battle;
    const { hero, team } = seat;
    const isBack = seat.epoch > 0;
    seat.line?.turnAway('replaced');
    if (isBack && !seat.line) this.tellAllies('player_reconnected');
    seat.line = line;
    seat.castDue = () => this.castDue();
    seat.epoch = (seat.epoch % 255) + 1;
    // After a welcome, the client numbers its orders from 0 again.
    seat.frames.lastAckSeq = 0xffff;
    seat.wasTakenOver = false;
    // The order to stop may have died with the old line. Whoever still steers repeats his order all the time.
    hero.analogDir = null;
    // Whoever is still loading sees nothing of the battle, and would return to a hero that was left standing in it.
    world.ai.markPlayerDisconnected(playerId, world.timeSec);
    const welcome = {
      playerId,
      heroEntityId: hero.id,
      team,
      phase,
      sessionEpoch: seat.epoch,
      matchMeta: meta,
      knownHeroes: battle.sightings.enemiesOf(team),
    };
    line.send({ t: 'welcome', ...welcome, serverTime: server.clock.steady() });
    battle.sendFrame(seat, [], true);
    battle.reportDoctrine(team);
    if (isBack) line.notice('reconnected');
  }

  /**
   * A client that was only cut off reports at once, after the welcome, that it has loaded. If its player had been
   * idle before, nobody may sit there, so the bot goes on until the next order.
   */
  private takeSeat(): void {
    const { seat, playerId } = this;
    const { world } = this.battle;
    const { ai, timeSec } = world;
    const control = ai.seats.get(playerId)!;
    seat.isLoaded = true;
    if ((control.takeoverStartedAt ?? timeSec) < (control.disconnectedAt ?? timeSec))
      control.disconnectedAt = null;
    else ai.markPlayerReconnected(playerId, timeSec, world);
  }

  leave(): void {
    const { battle, seat } = this;
    if (seat.line !== this.line) return;
    seat.line = undefined;
    if (battle.over) return;
    seat.leftAtSec = battle.world.timeSec;
    battle.world.ai.markPlayerDisconnected(seat.playerId, seat.leftAtSec);
    this.tellAllies('player_disconnected');
  }

  hear(message: Received): void {
    const { battle, seat, line } = this;
    if (battle.over && message.t !== 'chat') return;
    const { timeSec } = battle.world;
    if (timeSec - seat.heardAtSec > STALL_SEC) this.stallEndSec = timeSec;
    seat.heardAtSec = timeSec;
    switch (message.t) {
      case 'load':
        // Whoever was cut off before he could read the welcome doesn't report, and must be called again.
        noteArrival(this.server, seat.roleId!);
        if (message.progress >= 100) this.takeSeat();
        break;
      case 'cmd':
        if (message.batch.sessionEpoch === seat.epoch) this.take(message.batch);
        break;
      case 'vote':
        if (SURRENDER_VOTES.has(message.voteKind)) this.voteOnSurrender(true);
        else if (message.voteKind === SurrenderVote.Against) this.voteOnSurrender(false);
        break;
      case 'chat':
        this.speak(message.channel === ChatChannel.All ? 'all' : 'team', message.text);
        break;
      case 'minion_doctrine': {
        const outcome = applyDoctrineOrder(battle.world, seat.hero, message.action);
        if (outcome?.refusal) line.notice('minion_doctrine_rejected', outcome.refusal);
        else if (outcome) battle.reportDoctrine(seat.team, outcome.notice);
        break;
      }
      case 'resync':
        seat.frames.forgetBaseline();
        break;
    }
  }

  /**
   * Other orders count at once: the latest replaces the earlier ones. On a line that is slow without stalling, casts
   * are as late as everything else, and come out.
   */
  private take({ clientTick, commands }: CommandBatch): void {
    const steering = commands.filter(({ type }) => STEERING.has(type));
    if (steering.length > 0) this.steering = steering;
    const givenSec = clientTick * TICK_DT;
    if (!commands.some(({ type }) => type === Cast)) this.obey(commands);
    else if (this.stallEndSec - givenSec > LATEST_CAST_SEC)
      for (const { seq } of commands) this.refuse({ seq, code: CmdRejectCode.InvalidState, extra: 0 });
    else {
      this.casts.push({ atSec: this.rhythm.next(givenSec, this.nowSec), commands });
      this.steering = [];
      this.castDue();
    }
  }

  /** Where the player has gone since counts more than a target out of reach. */
  private castDue(): void {
    const { casts } = this;
    while (casts[0] && casts[0].atSec <= this.nowSec)
      this.obey([...casts.shift()!.commands, ...this.steering]);
  }

  /** Not the match's time, which passes more slowly on a busy server. */
  private get nowSec(): number {
    return this.server.clock.steady() / 1000;
  }

  /**
   * Purchases are shown at once, and everything is while others still load: the match sends no frames then, and
   * the player would buy or learn again what doesn't appear.
   */
  private obey(commands: readonly WireCommand[]): void {
    const { battle, seat } = this;
    const hasShopped = applyCommands(battle.world, this, commands);
    if (hasShopped || battle.phase === 'loading') battle.sendFrame(seat, []);
  }

  readonly refuse: Commander['refuse'] = (ack) => this.line.send({ t: 'cmd_ack', ack });

  voteOnSurrender(agrees: boolean): void {
    voteOnSurrender(this.battle, this.seat, agrees);
  }

  private speak(channel: 'team' | 'all', text: string): void {
    const { server, battle, seat } = this;
    const { hero, name, team } = seat;
    if (!text) return;
    const said = chatMessage({ channel, senderId: hero.id, senderName: name, text });
    const hearers = battle.players.filter((hearer) => channel === 'all' || hearer.team === team);
    speak(server, seat, said, hearers);
  }

  private tellAllies(code: string): void {
    this.battle.tell({ t: 'notice', code, detail: this.seat.name }, this.seat.team);
  }
}
