import { DEFAULT_CLIENT_SETTINGS, volumesOf } from '#app/settings/client-settings';
import { BattleAudio } from '#client/battle-audio/battle-audio';
import { AppAudioEngine } from '#client/interface-audio/app-audio';
import { SynthesizedCues } from '#client/sound/synthesized-cues';
import { Mulberry32Random } from '#core/kernel/random-streams';

export const SAMPLE_RATE = 32_000;
/** The browser's compressor needs a moment to settle; nothing is played or recorded before. */
const WARM_UP_SEC = 0.3;

export interface Recording {
  channels: [Float32Array, Float32Array];
  /** Nodes still connected after all sounds have ended, not counting those of the silent mix. */
  leftConnected: number;
}

/** The clock of a recording. */
export interface Clock {
  waitUntil(sec: number): void;
  /** The page is busy until then, so that timers fire late. */
  hangUntil(sec: number): void;
  /** The number of cues that were not played because too many others were playing. */
  readonly dropped: number;
}

/** The mixes in which players hear sounds, with the volumes of a new player. */
export const MIXES = {
  battle() {
    const audio = new BattleAudio({ isMiniGame: false, now: Date.now });
    audio.setVolumes(volumesOf(DEFAULT_CLIENT_SETTINGS.audio));
    audio.unlock();
    return audio;
  },
  screens() {
    const audio = new AppAudioEngine();
    audio.loadVoiceManifestData(undefined);
    audio.setBusVolumes(volumesOf(DEFAULT_CLIENT_SETTINGS.audio));
    audio.unlock();
    return audio;
  },
};

interface Timer {
  tick(): void;
  everySec: number;
  dueSec: number;
}

const connected = new Set<AudioNode>();
const { connect, disconnect } = AudioNode.prototype;
Object.assign(AudioNode.prototype, {
  connect(this: AudioNode, ...to: unknown[]) {
    connected.add(this);
    return Reflect.apply(connect, this, to);
  },
  disconnect(this: AudioNode) {
    connected.delete(this);
    Reflect.apply(disconnect, this, []);
  },
});

let dropped = 0;
const { play } = SynthesizedCues.prototype;
SynthesizedCues.prototype.play = function (...args) {
  const before = connected.size;
  play.apply(this, args);
  if (connected.size === before) dropped++;
};

/** Sound is allowed without a touch. */
Object.defineProperty(navigator, 'userActivation', { value: undefined });

/**
 * Runs the game's real sound on an offline context. The script controls the clock and the timers, and each
 * recording has the same noise.
 */
export async function record<Audio>(
  seconds: number,
  openMix: () => Audio,
  script: (audio: Audio, clock: Clock) => void,
): Promise<Recording> {
  const ctx = new OfflineAudioContext(2, Math.ceil((WARM_UP_SEC + seconds) * SAMPLE_RATE), SAMPLE_RATE);
  let now = 0;
  let lastId = 0;
  const timers = new Map<number, Timer>();
  Object.defineProperties(ctx, {
    state: { value: 'running' },
    currentTime: { get: () => WARM_UP_SEC + now },
  });
  const { setInterval, clearInterval, AudioContext } = window;
  const Studio = OfflineAudioContext;
  const real = { now: Date.now, random: Math.random };
  Object.assign(window, {
    AudioContext: new Proxy(AudioContext, { construct: () => ctx }),
    setInterval(tick: () => void, ms: number) {
      timers.set(++lastId, { tick, everySec: ms / 1000, dueSec: now + ms / 1000 });
      return lastId;
    },
    clearInterval: (id: number) => timers.delete(id),
    // Without it, all music is played note by note.
    OfflineAudioContext: undefined,
  });
  Date.now = () => 1000 * now;
  const random = new Mulberry32Random(1);
  Math.random = () => random.next();
  const fire = (timer: Timer) => {
    timer.dueSec = Math.max(now, timer.dueSec) + timer.everySec;
    timer.tick();
  };
  connected.clear();
  dropped = 0;
  const audio = openMix();
  const buses = connected.size;
  script(audio, {
    get dropped() {
      return dropped;
    },
    waitUntil(sec) {
      for (;;) {
        const [next] = [...timers.values()].sort((a, b) => a.dueSec - b.dueSec);
        if (!next || next.dueSec > sec) break;
        now = next.dueSec;
        fire(next);
      }
      now = sec;
    },
    hangUntil(sec) {
      now = sec;
      for (const timer of timers.values()) if (timer.dueSec <= now) fire(timer);
    },
  });
  Object.assign(window, { setInterval, clearInterval, AudioContext, OfflineAudioContext: Studio });
  Date.now = real.now;
  Math.random = real.random;
  const sound = await ctx.startRendering();
  // The events for the end of the last sources arrive a little later.
  await new Promise((resolve) => setTimeout(resolve, 20));
  const channelOf = (index: number) => sound.getChannelData(index).subarray(WARM_UP_SEC * SAMPLE_RATE);
  return {
    channels: [channelOf(0), channelOf(1)],
    leftConnected: connected.size - buses,
  };
}
