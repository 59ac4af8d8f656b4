/*
 * Builds short synthetic notes out of Web Audio nodes. A note runs from an oscillator or a looped
 * noise buffer, mostly through a filter, into a gain node that shapes its volume, and from there
 * into the destination. Everything is scheduled ahead on the context's clock, so a call returns at
 * once and the sound follows at `startTime`. The trigger functions start and stop their sources
 * and hand back one of them, by which a caller can tell when the note ends. The create functions
 * only connect a source and leave starting, stopping and releasing it to the caller.
 */
import { createGain, releaseAtEnd } from '#client/sound/audio-context';
import { clamp } from '#core/kernel/geometry';

/*
 * The instruments. Each plays one note into `destination` and then disconnects its nodes. Times are in
 * seconds.
 */

export interface Note {
  startTime: number;
  duration: number;
  /** The maximum volume. */
  gain: number;
}

export interface FilterSpec {
  filterType: BiquadFilterType;
  filterFreq: number;
  filterEndFreq?: number;
  filterQ?: number;
}

export interface ToneSpec extends Note, Partial<FilterSpec> {
  type: OscillatorType;
  startFreq: number;
  endFreq?: number;
  attack?: number;
}

export interface NoiseSpec extends Note, FilterSpec {
  brown?: boolean;
  attack?: number;
}

export interface PitchedNote extends Note {
  freq: number;
}

/** An exponential ramp cannot reach 0. */
export const SILENT = 0.0001;
/**
 * Lowest peak of an envelope. It lies above SILENT, so that even a note with a gain of 0 has a
 * valid, falling curve.
 */
const FAINTEST = 0.0005;
const NOISE_SEC = 2;

/** Each value is relative to the main tone: frequency, volume and duration. */
// biome-ignore format: a table
const BELL_PARTIALS = {
  plain: [[1, 1, 1], [2, 0.34, 0.65], [3.01, 0.16, 0.42]],
  rich: [[1, 1, 1], [2, 0.42, 0.72], [2.756, 0.28, 0.52], [4.07, 0.14, 0.34]],
} as const;

/**
 * Noise is computed once per audio context and shared by all its sources. The weak keys let a
 * discarded context take its buffers with it.
 */
const noiseByContext = new WeakMap<BaseAudioContext, Record<'white' | 'brown', AudioBuffer>>();

export function triggerTone(destination: AudioNode, spec: ToneSpec): AudioScheduledSourceNode {
  const { startTime, startFreq, endFreq, filterType, filterFreq } = spec;
  const duration = Math.max(0.015, spec.duration);
  const note = { ...spec, duration };
  // The attack may fill at most 60% of the note, so the peak comes before the end: a 0.04 s note
  // that asks for an attack of 0.05 s gets 0.024 s.
  const envelope = createEnvelope(destination, note, clamp(spec.attack ?? 0.008, 0.002, 0.6 * duration));
  // Without both a type and a frequency there is no filter, and the oscillator feeds the envelope
  // directly.
  const input =
    filterType && filterFreq ? createFilter(envelope, { ...note, filterType, filterFreq }, 30) : envelope;
  const source = createOscillator(input, spec.type, Math.max(20, startFreq));
  // A ramp starts from the previous scheduled event, so this one ties the slide to the start of
  // the note.
  source.frequency.setValueAtTime(Math.max(20, startFreq), startTime);
  if (endFreq) source.frequency.exponentialRampToValueAtTime(Math.max(20, endFreq), startTime + duration);
  source.start(startTime);
  // The source outlasts its envelope slightly, so that it is cut off only after it has faded.
  source.stop(startTime + duration + 0.025);
  releaseAtEnd(source, [input, envelope]);
  return source;
}

export function triggerNoise(destination: AudioNode, spec: NoiseSpec): AudioScheduledSourceNode {
  const duration = Math.max(0.02, spec.duration);
  const note = { ...spec, duration };
  const envelope = createEnvelope(destination, note, clamp(spec.attack ?? 0.006, 0.002, 0.5 * duration));
  const filter = createFilter(envelope, note, 40);
  const source = createNoise(filter, spec.brown ? 'brown' : 'white');
  // A random starting point keeps repeated hits from sounding identical. A 0.5 s burst starts
  // somewhere in the first 1.45 s of the buffer; one longer than 1.95 s starts at 0 and relies on
  // the loop.
  source.start(spec.startTime, Math.random() * Math.max(0, NOISE_SEC - duration - 0.05));
  source.stop(spec.startTime + duration + 0.02);
  releaseAtEnd(source, [filter, envelope]);
  return source;
}

/** Returns the overtone that sounds longest. */
export function triggerBellChime(
  destination: AudioNode,
  note: PitchedNote,
  rich = false,
): AudioScheduledSourceNode {
  // A plain note of 500 Hz, gain 0.2 and 1 s becomes 500, 1000 and 1505 Hz with gains of 0.2,
  // 0.068 and 0.032, lasting 1, 0.65 and 0.42 s.
  const partials = BELL_PARTIALS[rich ? 'rich' : 'plain'].map(([ratio, gain, length]) =>
    triggerTone(destination, {
      type: 'sine',
      startFreq: note.freq * ratio,
      startTime: note.startTime,
      duration: note.duration * length,
      gain: note.gain * gain,
      attack: 0.005,
    }),
  );
  // This relies on the first row of each table having the greatest length.
  return partials[0]!;
}

/** A plucked string that bends up to its pitch. */
export function triggerGuzhengPluck(
  destination: AudioNode,
  note: PitchedNote,
  bend = false,
): AudioScheduledSourceNode {
  const { freq, startTime, duration } = note;
  // The duration has no lower limit here, so a note must last longer than this attack of 9 ms.
  const envelope = createEnvelope(destination, note, 0.009);
  // The string starts bright and gets duller: at 440 Hz the cutoff falls from 1848 to 506 Hz.
  const cutoff = { filterFreq: Math.min(3200, 4.2 * freq), filterEndFreq: Math.max(360, 1.15 * freq) };
  const filter = createFilter(envelope, { ...note, ...cutoff, filterType: 'lowpass', filterQ: 1.1 }, 360);
  const string = createOscillator(filter, 'triangle', freq);
  if (bend) {
    string.frequency.setValueAtTime(0.92 * freq, startTime);
    string.frequency.exponentialRampToValueAtTime(freq, startTime + 0.055);
  }
  // The octave joins before the filter and so shares the string's cutoff and envelope. It does not
  // take part in the bend.
  const octaveGain = createGain(filter, 0.24);
  const octave = createOscillator(octaveGain, 'sine', 2 * freq);
  for (const source of [string, octave]) {
    source.start(startTime);
    source.stop(startTime + duration + 0.03);
  }
  releaseAtEnd(string, [octave, octaveGain, filter, envelope]);
  return string;
}

/**
 * A long note that slides up to its pitch with a sound of breath. The longer it lasts, the stronger its
 * vibrato gets.
 */
export function triggerFlute(destination: AudioNode, note: PitchedNote): AudioScheduledSourceNode {
  const { freq, startTime, duration, gain } = note;
  const endTime = startTime + duration;
  const envelope = createGain(destination, 0);
  envelope.gain.setValueAtTime(0, startTime);
  // A 2 s note peaks after 0.12 s, sinks to 70% at 1.4 s and reaches 0 at its end. Linear ramps,
  // unlike exponential ones, may end at 0.
  envelope.gain.linearRampToValueAtTime(gain, startTime + Math.min(0.12, 0.3 * duration));
  envelope.gain.linearRampToValueAtTime(0.7 * gain, startTime + 0.7 * duration);
  envelope.gain.linearRampToValueAtTime(0, endTime);
  const pipe = createOscillator(envelope, 'triangle', freq);
  pipe.frequency.setValueAtTime(0.97 * freq, startTime);
  pipe.frequency.exponentialRampToValueAtTime(freq, startTime + 0.07);
  // The slow oscillator swings between -1 and 1; this gain turns that into cents of detuning. The
  // depth grows from 0 to 12 cents over a 1 s note and is capped at 22.
  const cents = destination.context.createGain();
  cents.gain.setValueAtTime(0, startTime);
  cents.gain.linearRampToValueAtTime(Math.min(22, 12 * duration), endTime);
  cents.connect(pipe.detune);
  const vibrato = createOscillator(cents, 'sine', 5.2);
  for (const source of [pipe, vibrato]) {
    source.start(startTime);
    source.stop(endTime + 0.02);
  }
  releaseAtEnd(pipe, [vibrato, cents, envelope]);
  const breath = { attack: 0.05, gain: 0.7 * gain, filterFreq: 3 * freq, filterQ: 3 };
  triggerNoise(destination, { startTime, duration, filterType: 'bandpass', ...breath });
  return pipe;
}

/** Plays until it is stopped. */
export function createNoise(destination: AudioNode, colour: 'white' | 'brown'): AudioBufferSourceNode {
  const { context } = destination;
  const buffers = noiseByContext.get(context) ?? createNoiseBuffers(context);
  noiseByContext.set(context, buffers);
  const source = context.createBufferSource();
  source.buffer = buffers[colour];
  source.loop = true;
  source.connect(destination);
  return source;
}

export function createOscillator(destination: AudioNode, type: OscillatorType, freq: number): OscillatorNode {
  const source = destination.context.createOscillator();
  source.type = type;
  source.frequency.value = freq;
  source.connect(destination);
  return source;
}

function createEnvelope(
  destination: AudioNode,
  { startTime, duration, gain }: Note,
  attack: number,
): GainNode {
  const envelope = createGain(destination, 0);
  envelope.gain.setValueAtTime(SILENT, startTime);
  // The order matters: each ramp begins where the event before it ended.
  envelope.gain.linearRampToValueAtTime(Math.max(FAINTEST, gain), startTime + attack);
  envelope.gain.exponentialRampToValueAtTime(SILENT, startTime + duration);
  return envelope;
}

function createFilter(destination: AudioNode, spec: Note & FilterSpec, lowestHz: number): BiquadFilterNode {
  const { startTime, duration, filterEndFreq, filterQ } = spec;
  const filter = destination.context.createBiquadFilter();
  filter.type = spec.filterType;
  filter.frequency.setValueAtTime(spec.filterFreq, startTime);
  if (filterEndFreq)
    filter.frequency.exponentialRampToValueAtTime(Math.max(lowestHz, filterEndFreq), startTime + duration);
  if (filterQ !== undefined) filter.Q.value = filterQ;
  filter.connect(destination);
  return filter;
}

function createNoiseBuffers(context: BaseAudioContext): Record<'white' | 'brown', AudioBuffer> {
  const sampleRate = context.sampleRate || 44100;
  const length = Math.floor(sampleRate * NOISE_SEC);
  const white = context.createBuffer(1, length, sampleRate);
  const brown = context.createBuffer(1, length, sampleRate);
  const whiteSamples = white.getChannelData(0);
  const brownSamples = brown.getChannelData(0);
  for (let i = 0, drift = 0; i < length; i++) {
    const sample = 2 * Math.random() - 1;
    // Each sample keeps about 97% of the running value and adds a little noise, which favours low
    // frequencies. The value cannot leave -1 to 1, but usually stays far smaller, hence the
    // amplification before the clamp.
    drift = (drift + 0.03 * sample) / 1.03;
    whiteSamples[i] = sample;
    brownSamples[i] = clamp(3.5 * drift, -1, 1);
  }
  return { white, brown };
}
