/*
 * Wires up the Web Audio nodes through which every sound of the mix reaches the output. Effects
 * pass through their bus and a duck gain, music and ambience through separate levels and one
 * shared duck gain, and announcer and voice go straight to the master gain, which feeds the
 * compressor if there is one. Duck gains are separate from the buses, so that a dip can return to
 * 1 without knowing the level set on a bus.
 */
import { createGain, holdLevel } from '#client/sound/audio-context';
import { LoopedAudio } from '#client/sound/looped-audio';
import { MusicPlayer } from '#client/sound/music-player';
import { type CacheRule, SoundBuffers } from '#client/sound/sound-buffers';
import { SynthesizedCues } from '#client/sound/synthesized-cues';
import { clamp } from '#core/kernel/geometry';

const AUDIO_BUFFER_CACHE: CacheRule = { limit: 220, drops: 'longest_unused' };
const MASTER_GAIN = 0.92;
const MASTER_COMPRESSOR = { threshold: -14, knee: 18, ratio: 4, attack: 0.004, release: 0.16 };

interface MixOptions {
  masterGain?: number;
  /** The loudness of generated music compared to recorded music. */
  bandGain?: number;
  cache?: CacheRule;
}

/** The mix of battles and screens: its channels, and the sources that play into them. */
export class AudioGraph {
  /** The end of the mix, through which every sound passes. */
  readonly masterOutNode: AudioNode;
  readonly sfxBus: GainNode;
  readonly bgmBus: GainNode;
  readonly announcerBus: GainNode;
  readonly voiceBus: GainNode;
  readonly buffers: SoundBuffers;
  readonly cues: SynthesizedCues;
  readonly music: MusicPlayer;
  readonly ambienceLoop: LoopedAudio;
  readonly master: GainNode;
  readonly bgmDuckGain: GainNode;
  private readonly sfxDuckGain: GainNode;
  private captureDest: MediaStreamAudioDestinationNode | undefined;

  constructor(
    readonly ctx: AudioContext,
    { masterGain = MASTER_GAIN, bandGain = 1, cache = AUDIO_BUFFER_CACHE }: MixOptions = {},
  ) {
    const compressor = createCompressor(ctx.destination, MASTER_COMPRESSOR);
    const master = createGain(compressor ?? ctx.destination, masterGain);
    this.master = master;
    // A capture taps this node, so it gets the mix after compression wherever a compressor exists.
    this.masterOutNode = compressor ?? master;
    this.sfxDuckGain = createGain(master, 1);
    this.bgmDuckGain = createGain(master, 1);
    this.sfxBus = createGain(this.sfxDuckGain, 1);
    // Music stays silent until its player's setLevel raises this gain, which recorded and
    // generated music share.
    this.bgmBus = createGain(this.bgmDuckGain, 0);
    this.announcerBus = createGain(master, 1);
    this.voiceBus = createGain(master, 1);
    this.buffers = new SoundBuffers(ctx, cache);
    this.cues = new SynthesizedCues(this.sfxBus);
    this.music = new MusicPlayer(this.bgmBus, this.buffers, bandGain);
    // Ambience has a level of its own, also 0 at first, but dips together with the music.
    this.ambienceLoop = new LoopedAudio(createGain(this.bgmDuckGain, 0), this.buffers);
  }

  /** Lowers music, ambience and effects while a voice is speaking. */
  duckMix(bgmLevel: number, sfxLevel: number, durationSec: number): void {
    const now = this.ctx.currentTime;
    // With a duration of 2 at time 10, end is 12: music is down at 10.1, held until 11.9 and back
    // at 12.36. A new call replaces a dip still in progress, starting from its current level.
    const end = now + Math.max(0.25, durationSec);
    dip(
      holdLevel(this.bgmDuckGain.gain, now),
      [clamp(bgmLevel, 0.15, 1), 1],
      [now + 0.1, Math.max(now + 0.12, end - 0.1), end + 0.36],
    );
    // Effects are left alone here, so an earlier dip of theirs runs on as planned.
    if (sfxLevel >= 0.99) return;
    dip(
      holdLevel(this.sfxDuckGain.gain, now),
      [clamp(sfxLevel, 0.4, 1), 1],
      [now + 0.08, Math.max(now + 0.1, end - 0.08), end + 0.28],
    );
  }

  getCaptureStream(): MediaStream {
    // Created on first use and then shared by all callers. The connection is an additional one, so
    // the speakers keep playing.
    if (!this.captureDest) {
      this.captureDest = this.ctx.createMediaStreamDestination();
      this.masterOutNode.connect(this.captureDest);
    }
    return this.captureDest.stream;
  }
}

/**
 * The caller must anchor the current value first, as holdLevel does, because a ramp starts from
 * the event before it. The three times must ascend.
 */
export function dip(
  level: AudioParam,
  [low, normal]: readonly [number, number],
  [downAt, heldUntil, backAt]: readonly [number, number, number],
): void {
  level.linearRampToValueAtTime(low, downAt);
  // Without this event the way back would begin at downAt, and the low level would not be held.
  level.setValueAtTime(low, heldUntil);
  level.linearRampToValueAtTime(normal, backAt);
}

type CompressorSetting = 'threshold' | 'knee' | 'ratio' | 'attack' | 'release';

/** Undefined if the platform has no compressor. */
export function createCompressor(
  destination: AudioNode,
  settings: Partial<Record<CompressorSetting, number>>,
): AudioNode | undefined {
  if (!destination.context.createDynamicsCompressor) return undefined;
  const compressor = destination.context.createDynamicsCompressor();
  for (const [name, value] of Object.entries(settings)) compressor[name as CompressorSetting].value = value;
  compressor.connect(destination);
  return compressor;
}
