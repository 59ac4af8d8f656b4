import { type Playback, useBattle } from '#app/battle/battle-model';
import { BOOKMARK_LEAD_MS, findBookmark } from '#app/battle/observer/playback';
import type { BattleSession } from '#app/battle/session/battle-session';
import { SpectatorConfirmQueue } from '#app/battle/session/spectator-confirm-queue';
import { SPECTATE_DELAY_SEC } from '#shared/lobby/running-matches';
import { clockOf } from '#shared/text/clock';
import { fieldsOf } from '#shared/text/outside-values';
import type { FogViewMode, SpectateStart } from '#shared/transport/battle-transport';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** Handles the requests of a spectator and the replies of the match or replay. */
export class Spectating {
  readonly confirmQueue = new SpectatorConfirmQueue();
  /** Used to report each state of a delayed broadcast only once. */
  private lastStatusKey: string | undefined;
  /** The time of the marker that the spectator last jumped to. */
  private jumpedToMs: number | undefined;
  /** The time that the spectator last asked for. */
  private soughtMs: number | undefined;
  /** What the spectator has chosen and no report has confirmed yet. Those under way still tell the former state. */
  private chosen: Partial<Playback> = {};

  constructor(private readonly session: BattleSession) {}

  // ---------------------------------------------------------------- requests of the spectator

  setPlayback(change: Partial<Playback>): void {
    const { transport, client, launch } = this.session;
    const { player } = client.highlightReplay;
    if (player) {
      // Afterwards, the match or replay continues as it was left.
      if (change.paused !== undefined) player.setPaused(change.paused);
      return;
    }
    const playback = { ...useBattle.getState().playback, ...change };
    useBattle.setState({ playback });
    if (launch.kind === 'online') Object.assign(this.chosen, change);
    client.director.setPlaybackPaused(playback.paused);
    if (change.paused !== undefined) transport.setPaused?.(playback.paused);
    if (change.rate === undefined) return;
    transport.setPlaybackRate?.(playback.rate);
    client.setReplayFastForward(playback.rate);
  }

  togglePause(): void {
    this.setPlayback({ paused: !this.isPaused });
  }

  /** Whether the picture stands still, be it that of the match or of an instant replay. */
  get isPaused(): boolean {
    return this.session.client.highlightReplay.player?.isPaused() ?? useBattle.getState().playback.paused;
  }

  /** In a local broadcast, playback can only move forward. */
  seek(timeMs: number): void {
    const { transport } = this.session;
    if (!transport.seek) return;
    this.soughtMs = Math.max(0, timeMs);
    this.prepareRequest('timeline');
    transport.seek(this.soughtMs);
  }

  seekBy(deltaMs: number): void {
    this.seek(this.playheadMs + deltaMs);
  }

  jumpToMarker(step: 1 | -1): void {
    const { playheadMs, jumpedToMs } = this;
    const marker = findBookmark(useBattle.getState().markers, step, { playheadMs, jumpedToMs });
    if (!marker) return;
    this.jumpedToMs = marker.timeMs;
    this.seek(marker.timeMs - BOOKMARK_LEAD_MS);
  }

  switchMode(mode: SpectateStart): void {
    this.soughtMs = undefined;
    this.chosen = {};
    this.prepareRequest('timeline');
    this.session.transport.setSpectateMode?.(mode);
  }

  /** The view that is shown, or will be once the match has answered. */
  get fogView(): FogViewMode {
    return this.confirmQueue.lastView ?? this.session.client.camera.getFogViewMode();
  }

  changeFogView(view: FogViewMode): void {
    this.prepareRequest(view);
    const { client, launch } = this.session;
    client.setFogViewMode(view);
    // Replays answer at once. Many only contain what their viewer or player saw.
    if (launch.kind === 'replay' && client.camera.getFogViewMode() !== view)
      showToast(say('这份录像只有录制时的视野', 'This replay only has the vision it was recorded with'));
  }

  /** Steps add up, even if the picture of the last one has not arrived yet. */
  private get playheadMs(): number {
    const underWayMs = this.confirmQueue.awaits('timeline') ? this.soughtMs : undefined;
    return underWayMs ?? this.session.client.session.getMatchTimeSec() * 1000;
  }

  /** An instant replay covers the match or replay, and its end would take the request back. */
  private prepareRequest(token: FogViewMode | 'timeline'): void {
    const { client, instantReplays, launch } = this.session;
    if (client.getActiveInstantReplay()) instantReplays.exit();
    if (launch.kind === 'online') this.confirmQueue.request(token);
  }

  // ---------------------------------------------------------------- replies of the match

  takeVision(view: unknown): void {
    if (!isFogView(view)) return;
    this.session.client.applyConfirmedFogViewMode(view);
    this.confirmQueue.confirm(view);
    this.applyPlayback();
  }

  /** What no report has confirmed may have been lost with the old line, and is asked for again. */
  takeReconnection(): void {
    const { chosen } = this;
    const soughtMs = this.confirmQueue.awaits('timeline') ? this.soughtMs : undefined;
    this.confirmQueue.clear();
    this.chosen = {};
    this.lastStatusKey = undefined;
    if (soughtMs !== undefined) this.seek(soughtMs);
    this.setPlayback(chosen);
  }

  takeDelay(report: object): void {
    const fields = fieldsOf(report);
    const seconds = (key: string, otherwise = 0) => Math.max(0, Number(fields[key] ?? otherwise) || 0);
    const mode = fields.mode === 'start' ? 'start' : 'live';
    const delaySec = Math.round(seconds('delaySec', SPECTATE_DELAY_SEC));
    const bufferingSec = Math.round(seconds('bufferingSec'));
    const { vision } = fields;
    const { paused, playbackRate: rate } = this.newsOf(fields);
    if (isFogView(vision)) this.session.client.applyConfirmedFogViewMode(vision);
    useBattle.setState(({ playback }) => ({
      spectateDelay: {
        mode,
        delaySec,
        bufferingSec,
        liveEdgeSec: seconds('liveEdgeSec'),
        rewindMinSec: seconds('rewindMinSec'),
        canStartFromBeginning: fields.canStartFromBeginning !== false,
      },
      playback: {
        paused: typeof paused === 'boolean' ? paused : playback.paused,
        rate: typeof rate === 'number' && Number.isFinite(rate) ? rate : playback.rate,
      },
    }));
    this.applyPlayback();

    const statusKey = `${mode}_${bufferingSec > 0 ? 'buf' : paused === true ? 'paused' : 'ready'}`;
    if (statusKey === this.lastStatusKey) return;
    this.lastStatusKey = statusKey;
    if (bufferingSec > 0) showToast(bufferingText(bufferingSec, delaySec));
    else if (mode === 'live' && paused !== true) showToast(liveText(delaySec));
    else showToast(formatSpectatePosition(seconds('playheadSec'), paused === true));
  }

  /** What a report tells of the playback, unless it is older than the spectator's choice. */
  private newsOf({ paused, playbackRate }: Record<string, unknown>): Record<string, unknown> {
    const { chosen } = this;
    // During an instant replay the match is paused, whether or not the viewer has paused it.
    if (this.session.client.isInInstantReplay()) {
      this.chosen = {};
      return { paused: useBattle.getState().playback.paused };
    }
    if (chosen.paused === paused) delete chosen.paused;
    if (chosen.rate === playbackRate) delete chosen.rate;
    return {
      paused: chosen.paused === undefined ? paused : undefined,
      playbackRate: chosen.rate === undefined ? playbackRate : undefined,
    };
  }

  /** Only applied to the view. Sending it back to the match would cause an endless exchange. */
  private applyPlayback(): void {
    if (this.session.client.isInInstantReplay()) return;
    const { rate, paused } = useBattle.getState().playback;
    this.session.client.setReplayFastForward(rate);
    this.session.client.director.setPlaybackPaused(paused);
  }
}

function isFogView(view: unknown): view is FogViewMode {
  return view === 'all' || view === 'blue' || view === 'red';
}

function bufferingText(bufferingSec: number, delaySec: number): string {
  return say(
    `防窥屏延迟缓冲中：约 ${bufferingSec} 秒后开播（实时观战固定延迟 ${delaySec} 秒）`,
    `Buffering anti-ghosting delay: ~${bufferingSec}s remaining (${delaySec}s live delay)`,
  );
}

function liveText(delaySec: number): string {
  if (delaySec === 0) return say('已进入实时观战', 'Live spectate active');
  return say(`已进入实时观战（防窥屏固定延迟 ${delaySec} 秒）`, `Live spectate active (${delaySec}s delay)`);
}

function formatSpectatePosition(seconds: number, paused: boolean): string {
  const position = clockOf(Number.isFinite(seconds) ? seconds : 0);
  return paused
    ? say(`观战已暂停在 ${position}`, `Spectate paused at ${position}`)
    : say(`正在从 ${position} 观战`, `Spectating from ${position}`);
}
