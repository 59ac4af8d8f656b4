/*
 * Builds the sounds of a broadcast from Web Audio nodes: commentators' voices, the cheering crowd
 * and short stingers. A voice passes through its own filters to the master output while the music
 * bus is lowered under it, and `restoreMusic` brings that bus back. Cheers and stingers go to the
 * effects bus and release their nodes when their source ends.
 */
import { createGain, holdLevel, releaseAtEnd } from '#client/sound/audio-context';
import { type AudioGraph, createCompressor, dip } from '#client/sound/audio-graph';
import { createBufferSource } from '#client/sound/sound-buffers';
import { createNoise, createOscillator, SILENT } from '#client/sound/tone-kit';
import { clamp } from '#core/kernel/geometry';

export type StingerKind = keyof typeof STINGERS;

type Band = readonly [type: BiquadFilterType, freq: number, gainDb?: number, q?: number];

const LOW_CUT: Band = ['highpass', 85];
const PLAIN_EQUALISER: readonly Band[] = [['peaking', 2700, 2, 1.2]];
// biome-ignore format: a table
const EQUALISERS = new Map<string | undefined, readonly Band[]>([
  ['moyuan', [['lowshelf', 190, 1.8], ['peaking', 2200, 1.2, 1.1]]],
  ['lingxi', [['peaking', 3200, 1.8, 1.2]]],
]);
const VOICE_COMPRESSOR = { threshold: -16, ratio: 3, attack: 0.006, release: 0.12 };
/**
 * A share of the present music level, not an absolute one: music at 0.5 drops to 0.21.
 */
const MUSIC_UNDER_CASTER = 0.42;

const STINGERS = {
  climax: { notes: [293.66, 440, 587.33, 880], gain: 0.16, sec: 0.95 },
  highlight: { notes: [329.63, 440, 659.25], gain: 0.11, sec: 0.65 },
};

export interface CasterVoice {
  buffer: AudioBuffer;
  gain: number;
  casterId: string | undefined;
}

/**
 * Starts a commentator's line and lowers the music for it. The line itself is not affected by the master
 * volume or any lowering.
 */
export function startCasterVoice(
  graph: AudioGraph,
  voice: CasterVoice,
  musicLevel: number,
): AudioBufferSourceNode {
  const { ctx } = graph;
  const output = createGain(graph.masterOutNode, clamp(voice.gain, 0.05, 1.4));
  const chain = createCasterVoiceChain(output, voice.casterId);
  const now = ctx.currentTime;
  const end = now + voice.buffer.duration;
  const level = Math.max(0.001, musicLevel);
  // For a line of 3 s, the music is down after 0.14 s, begins to return at 2.88 s and is back at
  // 3.35 s. For a line of 0.1 s, the second time would be before the first, so it is held at 0.16
  // s.
  dip(
    holdLevel(graph.bgmBus.gain, now),
    [MUSIC_UNDER_CASTER * level, level],
    [now + 0.14, Math.max(now + 0.16, end - 0.12), end + 0.35],
  );
  const source = createBufferSource(voice.buffer, chain);
  source.start();
  return source;
}

/**
 * Builds the filters that give a commentator's voice its sound, from the node that receives the voice to
 * `output`.
 */
export function createCasterVoiceChain(
  output: AudioNode,
  casterId: string | undefined,
): [AudioNode, ...AudioNode[]] {
  // Built from back to front: each filter is connected to the present head and becomes the new
  // head. Because the bands are reversed, the voice meets the low cut first, then the equaliser,
  // the compressor and `output`. Without a compressor, `output` takes its place and is in the list
  // twice.
  const chain: [AudioNode, ...AudioNode[]] = [createCompressor(output, VOICE_COMPRESSOR) ?? output, output];
  for (const [type, freq, gainDb = 0, q = 1] of [
    LOW_CUT,
    ...(EQUALISERS.get(casterId) ?? PLAIN_EQUALISER),
  ].reverse()) {
    const filter = output.context.createBiquadFilter();
    filter.type = type;
    filter.frequency.value = freq;
    filter.gain.value = gainDb;
    filter.Q.value = q;
    filter.connect(chain[0]);
    chain.unshift(filter);
  }
  return chain;
}

export function restoreMusic({ ctx, bgmBus }: AudioGraph, musicLevel: number): void {
  // Has the same lower limit as the dip in `startCasterVoice`, so both return the music to the
  // same level.
  holdLevel(bgmBus.gain, ctx.currentTime).linearRampToValueAtTime(
    Math.max(0.001, musicLevel),
    ctx.currentTime + 0.25,
  );
}

export function playStadiumCheer({ ctx, sfxBus }: AudioGraph, gain: number): void {
  const now = ctx.currentTime;
  // With a gain of 0.4, the crowd swells to 0.4 in 0.35 s, holds it, steps to 0.34 at 1.15 s and
  // fades out by 2.8 s. Exponential ramps cannot end at zero, so `SILENT` has to be above it.
  const level = clamp(gain, 0.03, 0.45);
  const envelope = createGain(sfxBus, SILENT);
  envelope.gain.setValueAtTime(SILENT, now);
  envelope.gain.linearRampToValueAtTime(level, now + 0.35);
  envelope.gain.setValueAtTime(0.85 * level, now + 1.15);
  envelope.gain.exponentialRampToValueAtTime(SILENT, now + 2.8);
  const throats = ctx.createBiquadFilter();
  throats.type = 'bandpass';
  throats.Q.value = 0.9;
  // The pitch of the crowd rises quickly with the swell and sinks slowly during the fade.
  throats.frequency.setValueAtTime(620, now);
  throats.frequency.exponentialRampToValueAtTime(1180, now + 0.55);
  throats.frequency.exponentialRampToValueAtTime(740, now + 2.6);
  throats.connect(envelope);
  const crowd = createNoise(throats, 'brown');
  crowd.start(now);
  // Slightly later than the end of the fade, so that the noise is not cut off audibly.
  crowd.stop(now + 2.85);
  releaseAtEnd(crowd, [throats, envelope]);
}

export function playBroadcastStinger({ ctx, sfxBus }: AudioGraph, kind: StingerKind, level: number): void {
  const { notes, gain, sec } = STINGERS[kind];
  for (const [index, freq] of notes.entries()) {
    // The notes enter 55 ms apart and overlap. The third note of `highlight` starts at 0.11 s and
    // has faded at 0.76 s.
    const start = ctx.currentTime + 0.055 * index;
    const envelope = createGain(sfxBus, SILENT);
    envelope.gain.setValueAtTime(SILENT, start);
    envelope.gain.exponentialRampToValueAtTime(gain * clamp(level, 0.05, 1), start + 0.02);
    envelope.gain.exponentialRampToValueAtTime(SILENT, start + sec);
    const source = createOscillator(envelope, index === 0 ? 'triangle' : 'sine', freq);
    source.start(start);
    // Must remain later than the longest `sec`, now 0.95, or the fade is cut off.
    source.stop(start + 1);
    releaseAtEnd(source, [envelope]);
  }
}
