import { LoopedAudio } from '#client/sound/looped-audio';
import { ProceduralMusic } from '#client/sound/procedural-music';
import type { SoundBuffers } from '#client/sound/sound-buffers';

const GIVE_WAY_SEC = 0.22;
const INAUDIBLE = 0.002;

/** Plays one piece at a time: from its file, or generated if it has none or the file cannot be loaded. */
export class MusicPlayer {
  private readonly loop: LoopedAudio;
  private readonly band: ProceduralMusic;
  private level = 0;
  private piece: { id: string; url: string | undefined } | undefined;

  constructor(bus: GainNode, buffers: SoundBuffers, bandGain: number) {
    this.loop = new LoopedAudio(bus, buffers);
    this.band = new ProceduralMusic(bus, bandGain, () => this.level > INAUDIBLE);
  }

  /** Does nothing if the piece is already playing. */
  start(id: string, url: string | undefined, fadeSec: number): void {
    if (this.piece?.id === id && this.piece.url === url) return;
    this.piece = { id, url };
    if (url) {
      this.band.stop();
      void this.loop.start(url, fadeSec).then((isHad) => isHad || this.band.start(id));
    } else {
      this.loop.stop(GIVE_WAY_SEC);
      this.band.start(id);
    }
  }

  stop(): void {
    if (!this.piece) return;
    this.piece = undefined;
    this.band.stop();
    this.loop.stop(GIVE_WAY_SEC);
  }

  setLevel(level: number, timeConstant: number): void {
    this.level = level;
    this.loop.setLevel(level, timeConstant);
  }
}
