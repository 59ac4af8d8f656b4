import { BattleAudio } from '#client/battle-audio/battle-audio';

export const SAMPLE_RATE = 32_000;
/** The browser's compressor needs a moment to settle; nothing is played or recorded before. */
const WARM_UP_SEC = 0.3;

export interface Recording {
  channels: Float32Array[];
  /** Nodes still connected after all sounds have ended, not counting those of the silent mix. */
  leftConnected: number;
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

/** Runs the real `BattleAudio` on an offline context. The script controls the clock and the music's timer. */
export async function record(
  seconds: number,
  script: (audio: BattleAudio, waitUntil: (sec: number) => void) => void,
): Promise<Recording> {
  const ctx = new OfflineAudioContext(2, Math.ceil((WARM_UP_SEC + seconds) * SAMPLE_RATE), SAMPLE_RATE);
  let now = 0;
  let timer: { tick(): void; everySec: number; dueSec: number } | undefined;
  Object.defineProperties(ctx, {
    state: { value: 'running' },
    currentTime: { get: () => WARM_UP_SEC + now },
  });
  const { setInterval, clearInterval, AudioContext } = window;
  Object.assign(window, {
    AudioContext: new Proxy(AudioContext, { construct: () => ctx }),
    setInterval(tick: () => void, ms: number) {
      timer = { tick, everySec: ms / 1000, dueSec: now + ms / 1000 };
    },
    clearInterval() {
      timer = undefined;
    },
  });
  const audio = new BattleAudio({ isMiniGame: false, now: () => 1000 * now });
  connected.clear();
  audio.unlock();
  const buses = connected.size;
  script(audio, (sec) => {
    while (timer && timer.dueSec <= sec) {
      now = timer.dueSec;
      timer.dueSec += timer.everySec;
      timer.tick();
    }
    now = sec;
  });
  Object.assign(window, { setInterval, clearInterval, AudioContext });
  const sound = await ctx.startRendering();
  // The events for the end of the last sources arrive a little later.
  await new Promise((resolve) => setTimeout(resolve, 20));
  const channels = [0, 1].map((channel) => sound.getChannelData(channel).subarray(WARM_UP_SEC * SAMPLE_RATE));
  return { channels, leftConnected: connected.size - buses };
}
