import type { SpectateResume } from '#shared/transport/battle-messages';
import type { FogViewMode, SpectateStart } from '#shared/transport/battle-transport';

/** A spectator's settings and position, used to continue after a reconnect. */
export class SpectatorChoices {
  desiredFogView: FogViewMode | undefined;
  desiredPaused: boolean | undefined;
  desiredPlaybackRate: number | undefined;
  /** Server tick of the last frame. */
  lastSpectateTick: number | undefined;

  /** A new session starts from the beginning, but keeps the selected view. */
  forgetPlace(): void {
    this.lastSpectateTick = undefined;
    this.desiredPaused = undefined;
    this.desiredPlaybackRate = undefined;
  }

  /** Undefined fields are omitted from the JSON text. */
  resume(): SpectateResume {
    return {
      tick: this.lastSpectateTick,
      paused: this.desiredPaused ?? false,
      rate: this.desiredPlaybackRate ?? 1,
    };
  }

  /**
   * Reads the server's message about the position of the delayed broadcast. Returns the kind of start if
   * included; unreadable messages are ignored.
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

/** Spectators control the server's broadcast by sending these texts as team chat. */
export const SpectatorCommand = {
  vision: (view: FogViewMode) => `/vision ${view}`,
  start: (mode: SpectateStart) => `/spectate ${mode}`,
  pause: (paused: boolean) => `/spectate pause ${paused ? 1 : 0}`,
  rate: (rate: number) => `/spectate rate ${rate}`,
  seek: (timeMs: number) => `/spectate seek ${Math.max(0, timeMs / 1000 || 0).toFixed(2)}`,
};
