/*
 * Builds the nodes through which effects and music reach the output and plays files, tones and
 * generated music on them. The volumes belong to the caller and are read again at each use, so
 * `applyBusGains` has to be called after they change. The `music` object stands for the current
 * request and lets a slow load notice that it has been replaced.
 */
import type { Tone } from '#client/interface-audio/named-cues';
import { attempt, createGain, holdLevel } from '#client/sound/audio-context';
import { ProceduralMusic } from '#client/sound/procedural-music';
import { createBufferSource, SoundBuffers } from '#client/sound/sound-buffers';
import { SynthesizedCues } from '#client/sound/synthesized-cues';
import { triggerTone } from '#client/sound/tone-kit';
import { clamp } from '#core/kernel/geometry';

/** Each from 0 to 1. */
export interface BusVolumes {
  master: number;
  bgm: number;
  sfx: number;
  voice: number;
  announcer: number;
  ui: number;
  ping: number;
  muted: boolean;
}

const KEPT_SOUNDS = 96;
const MUSIC_SHARE = 0.55;
/**
 * A share of the current music level, not an absolute one: with `bgm` at 0.65 the level is 0.3575
 * and sinks to about 0.114.
 */
const DUCKED_SHARE = 0.32;
const MUSIC_FADE_SEC = 0.6;

/** The audio mix of the screens: a channel for effects and one for music, below a master volume. */
export class InterfaceMix {
  readonly buffers: SoundBuffers;
  readonly cues: SynthesizedCues;
  /** The music that is playing or being loaded. */
  music: { id: string; url: string | undefined; source?: AudioBufferSourceNode } | undefined;
  private readonly master: GainNode;
  private readonly sfxBus: GainNode;
  private readonly bgmBus: GainNode;
  private readonly band: ProceduralMusic;

  constructor(
    readonly ctx: AudioContext,
    private readonly volumes: Readonly<BusVolumes>,
  ) {
    this.master = createGain(ctx.destination, volumes.master);
    this.sfxBus = createGain(this.master, volumes.sfx);
    this.bgmBus = createGain(this.master, this.musicLevel);
    this.buffers = new SoundBuffers(ctx, KEPT_SOUNDS, 'first_stored');
    this.cues = new SynthesizedCues(this.sfxBus);
    this.band = new ProceduralMusic(this.bgmBus, () => true);
  }

  applyBusGains(): void {
    const { muted, master, sfx } = this.volumes;
    const now = this.ctx.currentTime;
    this.master.gain.setTargetAtTime(muted ? 0 : master, now, 0.04);
    this.sfxBus.gain.setTargetAtTime(sfx, now, 0.03);
    // Without music the channel fades to 0, so starting music has to raise it again.
    holdLevel(this.bgmBus.gain, now).setTargetAtTime(this.music ? this.musicLevel : 0, now, 0.08);
  }

  playDecodedSfx(buffer: AudioBuffer, gain: number, pitchJitter: number): void {
    // Gains above 1 are allowed up to 1.3, and even a gain of 0 is raised to 0.01.
    attempt(() =>
      createBufferSource(buffer, [createGain(this.sfxBus, clamp(gain, 0.01, 1.3))], pitchJitter).start(),
    );
  }

  playTone([startFreq, endHz, duration, type, gain, delaySec = 0]: Tone): void {
    const startTime = this.ctx.currentTime + delaySec;
    attempt(() =>
      triggerTone(this.sfxBus, {
        type,
        startFreq,
        endFreq: Math.max(40, endHz),
        startTime,
        duration,
        gain,
        attack: 0.015,
      }),
    );
  }

  /** If there is no file or it cannot be loaded, the music is generated. */
  async playMusic(id: string, url: string | undefined): Promise<void> {
    // Repeating the current request neither restarts the music nor loads it twice.
    if (this.music?.id === id && this.music.url === url) return;
    this.stopMusic();
    const music: typeof this.music = { id, url };
    this.music = music;
    const buffer = url ? await this.buffers.load(url) : undefined;
    // Other music may have been requested, or all music stopped, during the load. Comparing the
    // object rather than the id also catches a stop followed by a new request for the same music.
    if (this.music !== music) return;
    attempt(() => {
      const now = this.ctx.currentTime;
      // Needed because `stopMusic` has just sent this channel towards 0.
      holdLevel(this.bgmBus.gain, now).linearRampToValueAtTime(this.musicLevel, now + MUSIC_FADE_SEC);
      if (!buffer) return this.band.start(id);
      // A recording gets its own fade on top of that of the channel. Generated music relies on the
      // channel alone.
      const fade = createGain(this.bgmBus, 0.001);
      holdLevel(fade.gain, now).linearRampToValueAtTime(1, now + MUSIC_FADE_SEC);
      music.source = createBufferSource(buffer, [fade]);
      music.source.loop = true;
      music.source.start();
    });
  }

  stopMusic(): void {
    attempt(() => this.music?.source?.stop());
    this.band.stop();
    // Must be cleared before the gains are applied, or the channel would stay at the music level.
    this.music = undefined;
    this.applyBusGains();
  }

  duckMusic(ms: number): void {
    // The second step below raises the channel to the music level, which must not happen when no
    // music is wanted.
    if (!this.music) return;
    const now = this.ctx.currentTime;
    holdLevel(this.bgmBus.gain, now).setTargetAtTime(DUCKED_SHARE * this.musicLevel, now, 0.05);
    this.bgmBus.gain.setTargetAtTime(this.musicLevel, now + ms / 1000, 0.18);
  }

  private get musicLevel(): number {
    return MUSIC_SHARE * this.volumes.bgm;
  }
}
