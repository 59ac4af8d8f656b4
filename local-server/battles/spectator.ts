import * as v from 'valibot';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { RoleRecord } from '#shared/account-api/roles';
import { SPECTATE_DELAY_SEC } from '#shared/lobby/running-matches';
import type { ReplayFrame } from '#shared/replay/replay-chunk';
import { ReplayProjection } from '#shared/replay/replay-projection';
import type { HelloMessage } from '#shared/transport/battle-messages';
import type { FogViewMode, SpectateStart } from '#shared/transport/battle-transport';
import { clampPlaybackRate } from '#shared/transport/spectator-choices';
import { joinEventBlocks } from '#shared/wire/event-codec';
import { ChatChannel } from '#shared/wire/wire-enums';
import { Allowance } from '../frame/allowance';
import type { Server } from '../frame/server';
import { rolesOf } from '../roles/roles';
import type { Battle } from './battle';
import type { Attendant } from './battle-socket';
import { allowChat, speak } from './chat';
import type { Line } from './line';
import { TAPE_PRECISION } from './tape';
import { chatMessage, FOG_VIEW, type Received } from './wire';

/** A spectator who has lost the connection can return for this long after the match, to see its end. */
const RETURN_SEC = 90;
const REPORT_INTERVAL_SEC = 1;
/** At high speed, several frames become one. Otherwise a crowd of spectators would slow down all matches. */
const FAST_FRAME_SEC = 1 / 20;
/** A spectator with at most this delay counts as watching live. */
const LIVE_SLACK_MS = 3000;

/**
 * Shows a match's recording at the spectator's own position and view, but never closer to the present than
 * the delay.
 */
export class Spectator implements Attendant {
  private view: FogViewMode = 'all';
  private mode: SpectateStart = 'live';
  private paused = false;
  private rate = 1;
  private playheadMs = 0;
  private epoch = 0;
  private sinceReportSec = 0;
  private sinceFrameSec = 0;
  private hasUnsentFrame = false;
  private unsentEvents: Uint8Array[] = [];
  /** The rest of the current chunk. */
  private ahead: ReplayFrame[] = [];
  private projection!: ReplayProjection;
  /**
   * A jump needs a whole chunk to be read, so their frequency is limited; a delayed jump is replaced by a
   * later one.
   */
  private readonly jumps = new Allowance(8, 4);
  private wantedJumpMs: number | undefined;
  readonly chat = allowChat();
  /** Requests since the last jump: a view or a new time. The client waits for an answer to each, in order. */
  private unanswered: (FogViewMode | 'timeline')[] = [];

  constructor(
    private readonly server: Server,
    private readonly battle: Battle,
    readonly line: Line,
    readonly accountId: string,
  ) {}

  arrive({ spectateVision = 'all', spectateStart = 'live', spectateResume, reconnect }: HelloMessage): void {
    const { server, battle, line } = this;
    const { tick, paused = false, rate = 1 } = spectateResume ?? {};
    this.view = spectateVision;
    this.mode = spectateStart;
    this.paused = paused;
    this.rate = clampPlaybackRate(rate);
    battle.spectators.add(this);
    const welcome = { playerId: 'spectator', heroEntityId: 0, phase: battle.phase, sessionEpoch: 1 };
    line.send({
      t: 'welcome',
      ...welcome,
      team: 'blue',
      serverTime: server.clock.steady(),
      matchMeta: battle.meta,
    });
    if (reconnect) line.notice('reconnected');
    // Frames are recorded in whole milliseconds. With an earlier one, the client would start its recording anew.
    const lastSeenMs = tick && Math.round((tick * 1000) / TICKS_PER_SECOND);
    this.jump(lastSeenMs ?? this.beginningOf(spectateStart));
  }

  /** Called when the account watches the match on another connection. */
  replace(): void {
    this.leave();
    this.line.turnAway('replaced');
  }

  leave(): void {
    const { battle } = this;
    if (battle.spectators.delete(this)) battle.awaitsSpectatorsSec = RETURN_SEC;
  }

  hear(message: Received): void {
    if (message.t === 'resync') this.showAgain();
    if (message.t !== 'chat') return;
    if (message.channel === ChatChannel.All) this.speak(message.text);
    else this.obey(message.text);
  }

  /** Messages to the team control the playback. */
  private obey(text: string): void {
    const [verb, word, value] = text.split(' ');
    if (verb === '/vision' && v.is(FOG_VIEW, word)) {
      this.view = word;
      this.unanswered.push(word);
      this.showAgain();
    } else if (verb === '/spectate') this.steer(word, Number(value) || 0);
  }

  /** Only other spectators hear it, because players must not learn what their team cannot see. */
  private speak(text: string): void {
    const { server, battle, role } = this;
    if (!role || !text) return;
    const said = chatMessage({ channel: 'all', senderId: 0, senderName: role.name, text });
    speak(server, this, said, battle.spectators);
  }

  get roleId(): string | undefined {
    return this.role?.roleId;
  }

  private get role(): RoleRecord | undefined {
    const { server, accountId, battle } = this;
    return rolesOf({ server, accountId }).find(({ regionId }) => regionId === battle.lineUp.regionId);
  }

  step(dtSec: number): void {
    const { battle, wantedJumpMs, liveEdgeMs } = this;
    if (wantedJumpMs !== undefined) {
      if (this.jumps.spend(this.server.clock.steady())) this.jump(wantedJumpMs);
      return;
    }
    if (!this.paused) this.playheadMs = Math.min(liveEdgeMs, this.playheadMs + dtSec * 1000 * this.rate);
    if (this.playheadMs >= liveEdgeMs) this.rate = Math.min(1, this.rate);
    for (let frame = this.takeDueFrame(); frame; frame = this.takeDueFrame()) {
      this.projection.apply(frame);
      const events = this.projection.eventsFor(this.view, frame.events);
      if (events) this.unsentEvents.push(events);
      this.hasUnsentFrame = true;
    }
    this.sinceFrameSec += dtSec;
    if (this.hasUnsentFrame && (this.rate <= 1 || this.sinceFrameSec >= FAST_FRAME_SEC)) this.sendFrame();
    this.sinceReportSec += dtSec;
    if (this.sinceReportSec >= REPORT_INTERVAL_SEC) this.report();
    if (battle.over && this.playheadMs >= battle.tape.recorder.getDurationMs()) {
      this.line.end({ t: 'over', over: battle.over });
      battle.spectators.delete(this);
    }
  }

  private sendFrame(): void {
    const { snapshot } = this.projection.project(this.view, null, false);
    this.line.send({ t: 'frame', snapshot, events: joinEventBlocks(this.unsentEvents) });
    this.unsentEvents = [];
    this.hasUnsentFrame = false;
    this.sinceFrameSec = 0;
  }

  /** After the match, the broadcast runs on to its end at normal speed, so that nobody learns the result earlier. */
  private get liveEdgeMs(): number {
    const { tape, sinceOverSec } = this.battle;
    const delaySec = Math.max(0, SPECTATE_DELAY_SEC - sinceOverSec);
    return Math.max(0, tape.recorder.getDurationMs() - delaySec * 1000);
  }

  private beginningOf(mode: SpectateStart): number {
    return mode === 'live' ? this.liveEdgeMs : 0;
  }

  private steer(word: string | undefined, value: number): void {
    if (word === 'pause') this.paused = value === 1;
    else if (word === 'rate') this.rate = clampPlaybackRate(value);
    else if (word === 'seek') this.showFrom(value * 1000);
    else if (word === 'start' || word === 'live') {
      this.paused = false;
      this.rate = 1;
      this.showFrom(this.beginningOf(word));
    }
    if (this.wantedJumpMs === undefined) this.report();
  }

  private showFrom(timeMs: number): void {
    this.wantedJumpMs = timeMs;
    this.unanswered.push('timeline');
  }

  private showAgain(): void {
    this.wantedJumpMs ??= this.playheadMs;
  }

  /** Restarts the stream with a full frame, after notices that tell the client to discard its data. */
  private jump(timeMs: number): void {
    const { battle, line, view, unanswered } = this;
    this.wantedJumpMs = undefined;
    this.unanswered = [];
    // After a change of the view, they follow with the next frame.
    if (unanswered.includes('timeline')) this.unsentEvents = [];
    this.hasUnsentFrame = false;
    this.playheadMs = Math.min(this.liveEdgeMs, Math.max(0, timeMs));
    this.projection = new ReplayProjection({ mapId: battle.meta.mapId, viewPrecision: TAPE_PRECISION });
    this.ahead = battle.tape.recorder.readChunk(this.playheadMs);
    this.playheadMs = Math.max(this.playheadMs, this.ahead[0]!.timeMs);
    for (let frame = this.takeDueFrame(); frame; frame = this.takeDueFrame()) this.projection.apply(frame);
    this.epoch++;
    const epoch = String(this.epoch);
    if (this.epoch > 1 && !unanswered.includes('timeline')) line.notice('replay_timeline_reset', epoch);
    for (const request of unanswered) {
      if (request === 'timeline') line.notice('spectate_lookahead_reset', epoch);
      else line.notice('spectate_vision', request);
    }
    if (!unanswered.includes(view)) line.notice('spectate_vision', view);
    line.send({ t: 'frame', ...this.projection.project(view, null, true) });
    this.report();
  }

  private takeDueFrame(): ReplayFrame | undefined {
    const { playheadMs } = this;
    const shownMs = this.projection.lastApplied?.timeMs ?? -1;
    if (this.ahead.length === 0 && playheadMs > shownMs)
      this.ahead = this.battle.tape.recorder.readChunk(playheadMs).filter(({ timeMs }) => timeMs > shownMs);
    return (this.ahead[0]?.timeMs ?? Infinity) <= playheadMs ? this.ahead.shift() : undefined;
  }

  private report(): void {
    const { world, sinceOverSec } = this.battle;
    // Whoever pauses falls behind, and whoever watches at high speed catches up.
    if (!this.paused) this.mode = this.playheadMs >= this.liveEdgeMs - LIVE_SLACK_MS ? 'live' : 'start';
    const inSeconds = (timeMs: number) => Math.round(timeMs / 100) / 10;
    const status = {
      delaySec: SPECTATE_DELAY_SEC,
      vision: this.view,
      epoch: this.epoch,
      bufferingSec: Math.max(0, Math.ceil(SPECTATE_DELAY_SEC - world.timeSec - sinceOverSec)),
      mode: this.mode,
      playheadSec: inSeconds(this.playheadMs),
      liveEdgeSec: inSeconds(this.liveEdgeMs),
      matchSec: inSeconds(world.timeSec * 1000),
      playbackRate: this.rate,
      paused: this.paused,
      canStartFromBeginning: true,
      viewPrecision: TAPE_PRECISION,
      rewindMinSec: 0,
    };
    this.sinceReportSec = 0;
    this.line.notice('spectate_delay', JSON.stringify(status));
  }
}
