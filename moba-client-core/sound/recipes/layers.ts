import type { SfxCue } from '#client/sound/sound-cues';
import {
  triggerBellChime,
  triggerFlute,
  triggerGuzhengPluck,
  triggerNoise,
  triggerTone,
} from '#client/sound/tone-kit';

/*
 * One part of a sound. Durations are seconds until it is silent; it is clearly audible for about half of
 * that.
 */

export interface Layer {
  /** Seconds after the start of the sound. */
  at: number;
  sec: number;
  /** `pitch` multiplies all frequencies. */
  play(destination: AudioNode, startTime: number, pitch: number): AudioScheduledSourceNode;
}

export type Recipes = Partial<Record<SfxCue, readonly Layer[]>>;

/** Changes from the first frequency to the second. */
type Glide = readonly [fromHz: number, toHz: number];
type Shape = readonly [sec: number, gain: number, attackSec?: number];
type Instrument = (freq: number, shape: Shape) => Layer;

export const sine = wave('sine');
export const triangle = wave('triangle');
/** A sawtooth wave whose brightness depends on its pitch, for horns, growls and sparks. */
export const brass = wave('sawtooth', 5);
const reed = wave('square', 4);

/** Moving air. */
export const air = noise('bandpass', 1.4);
export const whistle = noise('bandpass', 9);
export const hiss = noise('highpass', 0.7);
export const rumble = noise('lowpass', 0.7, true);

export const bell = struck(triggerBellChime);
/** Has the dissonant overtones of a blade, a coin or a gong. */
export const metal = struck((destination, note) => triggerBellChime(destination, note, true));
export const pluck = struck(triggerGuzhengPluck);
export const flute = struck(triggerFlute);

/** The sharp beginning of a hit. */
export function crack(freq: number, gain: number): Layer {
  return air([freq, 0.6 * freq], [0.07, 2 * gain, 0.002]);
}

/** The low part of a hit, with overtones that are audible on a phone's speaker. */
export function thud(freq: number, [sec, gain]: Shape): Layer {
  return triangle([freq, 0.3 * freq], [sec, gain, 0.003]);
}

export function drum(gain: number): Layer[] {
  return [thud(150, [0.6, gain]), crack(700, 0.6 * gain)];
}

export function after(sec: number, ...layers: Layer[]): Layer[] {
  return layers.map((layer) => ({ ...layer, at: layer.at + sec }));
}

/** Several notes, one after the other. */
export function run(
  instrument: Instrument,
  freqs: readonly number[],
  [stepSec, ...shape]: [number, ...Shape],
): Layer[] {
  return freqs.flatMap((freq, index) => after(index * stepSec, instrument(freq, shape)));
}

/** Instruments for `run`. */
export const blip: Instrument = (freq, shape) => triangle([freq, freq], shape);
export const buzz: Instrument = (freq, shape) => reed([freq, freq], shape);
export const horn: Instrument = (freq, [sec, gain]) => brass([0.99 * freq, freq], [sec, gain, 0.07]);
export const grit: Instrument = (freq, [sec, gain]) => air([freq, 0.7 * freq], [sec, gain, 0.002]);

function wave(type: OscillatorType, brightness?: number) {
  return ([from, to]: Glide, [sec, gain, attack]: Shape): Layer => ({
    at: 0,
    sec,
    play: (destination, startTime, pitch) =>
      triggerTone(destination, {
        type,
        startFreq: from * pitch,
        endFreq: to * pitch,
        startTime,
        duration: sec,
        gain,
        attack,
        ...(brightness && {
          filterType: 'lowpass',
          filterFreq: brightness * from,
          filterEndFreq: brightness * to,
        }),
      }),
  });
}

function noise(filterType: BiquadFilterType, filterQ: number, brown = false) {
  return ([from, to]: Glide, [sec, gain, attack]: Shape): Layer => ({
    at: 0,
    sec,
    play: (destination, startTime, pitch) =>
      triggerNoise(destination, {
        brown,
        filterType,
        filterQ,
        filterFreq: from * pitch,
        filterEndFreq: to * pitch,
        startTime,
        duration: sec,
        gain,
        attack,
      }),
  });
}

function struck(trigger: typeof triggerFlute): Instrument {
  return (freq, [sec, gain]) => ({
    at: 0,
    sec,
    play: (destination, startTime, pitch) =>
      trigger(destination, { freq: freq * pitch, startTime, duration: sec, gain }),
  });
}
