import type { SpectateResume } from '#shared/transport/battle-messages';
import type { FogViewMode, SpectateStart } from '#shared/transport/battle-transport';

/** What a spectator chose and saw last, so that a new connection can resume there. */
export class SpectatorChoices {
  desiredFogView: FogViewMode | undefined;
  desiredPaused: boolean | undefined;
  desiredPlaybackRate: number | undefined;
  /** Server tick of the last frame. */
  lastSpectateTick: number | undefined;

  /** A new session starts from its beginning; the fog view stays chosen. */
  forgetPlace(): void {
    this.lastSpectateTick = undefined;
    this.desiredPaused = undefined;
    this.desiredPlaybackRate = undefined;
  }

  /** Members without a value do not reach the message's text. */
  resume(): SpectateResume {
    return {
      tick: this.lastSpectateTick,
      paused: this.desiredPaused ?? false,
      rate: this.desiredPlaybackRate ?? 1,
    };
  }

  /**
   * The server tells where the delayed broadcast stands. Returns the kind of start when the notice names one; a
   * notice that cannot be read changes nothing.
   */
  noteDelay(detail: string | undefined): SpectateStart | undefined {
    let delay: { mode?: unknown; paused?: unknown; playbackRate?: unknown } | null;
    try {
      delay = JSON.parse(detail ?? 'null');
    } catch {
      return undefined;
    }
    if (typeof delay?.paused === 'boolean') this.desiredPaused = delay.paused;
    if (Number.isFinite(delay?.playbackRate)) this.desiredPlaybackRate = delay?.playbackRate as number;
    return delay?.mode === 'start' || delay?.mode === 'live' ? delay.mode : undefined;
  }
}

export function clampPlaybackRate(rate: number): number {
  return Math.min(8, Math.max(0.25, Number(rate) || 1));
}

/** Spectators steer the server's broadcast with these lines of team chat. */
export const SpectatorCommand = {
  vision: (view: FogViewMode) => `/vision ${view}`,
  start: (mode: SpectateStart) => `/spectate ${mode}`,
  pause: (paused: boolean) => `/spectate pause ${paused ? 1 : 0}`,
  rate: (rate: number) => `/spectate rate ${rate}`,
  seek: (timeMs: number) => `/spectate seek ${Math.max(0, timeMs / 1000 || 0).toFixed(2)}`,
};
