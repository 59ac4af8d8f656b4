import { attempt } from '#client/platform/attempt';
import { createGain, holdLevel } from '#client/sound/audio-context';
import { createBufferSource, type SoundBuffers } from '#client/sound/sound-buffers';
import { SILENT } from '#client/sound/tone-kit';

/** Plays one file in a loop. The next file fades in over it. */
export class LoopedAudio {
  private playing: { url: string; source: AudioBufferSourceNode; gain: GainNode } | undefined;
  /** Number of the latest request; a file that has loaded is ignored if another one was requested since. */
  private requestCount = 0;

  constructor(
    private readonly bus: GainNode,
    private readonly buffers: SoundBuffers,
  ) {}

  /** Returns false if the file is still wanted but could not be loaded. */
  async start(url: string, fadeSec: number): Promise<boolean> {
    const wish = ++this.requestCount;
    if (this.playing?.url === url) return true;
    const buffer = await this.buffers.load(url);
    if (wish !== this.requestCount) return true;
    this.stop(fadeSec);
    this.playing = buffer && attempt(() => ({ url, ...this.fadeIn(buffer, fadeSec) }));
    return this.playing !== undefined;
  }

  stop(fadeSec: number): void {
    const { playing } = this;
    const now = this.bus.context.currentTime;
    this.requestCount++;
    this.playing = undefined;
    if (!playing) return;
    attempt(() => {
      holdLevel(playing.gain.gain, now).linearRampToValueAtTime(SILENT, now + fadeSec);
      playing.source.stop(now + fadeSec + 0.05);
    });
  }

  setLevel(level: number, timeConstant: number): void {
    const now = this.bus.context.currentTime;
    attempt(() => holdLevel(this.bus.gain, now).setTargetAtTime(level, now, timeConstant));
  }

  private fadeIn(buffer: AudioBuffer, fadeSec: number) {
    const now = this.bus.context.currentTime;
    const gain = createGain(this.bus, SILENT);
    holdLevel(gain.gain, now).linearRampToValueAtTime(1, now + fadeSec);
    const source = createBufferSource(buffer, [gain]);
    source.loop = true;
    source.start();
    return { source, gain };
  }
}
