/*
 * Measures how loud single pitches are in a run of samples, either as a picture or as a list of
 * band strengths. Both paths weight windows of 512 samples (16 ms at 32,000 Hz) with `hann` and
 * then ask `amplitudeAt` about one frequency at a time, so the pitches can be spaced by octaves.
 */
import { SAMPLE_RATE } from './offline-stage.ts';

const WINDOW = 512;
const LOWEST_HZ = 60;
const HIGHEST_HZ = 12_000;
const LOWEST_PITCH_HZ = 400;
const PITCHES = 24;
const FLOOR_DB = -85;
const RANGE_DB = 65;

/**
 * Time runs to the right, pitch upwards in octaves. Brightness shows loudness on the same scale for all
 * sounds.
 */
export function spectrogramOf(samples: Float32Array, width: number, height: number): ImageData {
  const image = new ImageData(width, height);
  const frame = new Float32Array(WINDOW);
  for (let x = 0; x < width; x++) {
    const start = Math.floor((x / width) * samples.length) - WINDOW / 2;
    // The window is centred on its column, so the outer columns reach past the samples, where
    // missing values count as silence.
    for (let i = 0; i < WINDOW; i++) frame[i] = (samples[start + i] ?? 0) * hann(i);
    for (let y = 0; y < height; y++) {
      const db = 20 * Math.log10(amplitudeAt(frame, HIGHEST_HZ * (LOWEST_HZ / HIGHEST_HZ) ** (y / height)));
      // -85 dB gives 0 and -20 dB gives 1. Silence is -Infinity dB and is raised to 0 here.
      const heat = Math.max(0, (db - FLOOR_DB) / RANGE_DB);
      image.data.set([420 * heat, 420 * heat - 170, 140 * Math.sin(4 * heat) + 12, 255], 4 * (y * width + x));
    }
  }
  return image;
}

/** The average loudness in dB at each of some pitches that phones can play. */
export function strengthsOf(samples: Float32Array): number[] {
  const frames: Float32Array[] = [];
  for (let start = 0; start + WINDOW <= samples.length; start += WINDOW / 2)
    frames.push(samples.slice(start, start + WINDOW).map((sample, i) => sample * hann(i)));
  return Array.from({ length: PITCHES }, (_, index) => {
    const hz = LOWEST_PITCH_HZ * (HIGHEST_HZ / LOWEST_PITCH_HZ) ** (index / PITCHES);
    const power = frames.reduce((sum, frame) => sum + amplitudeAt(frame, hz) ** 2, 0) / frames.length;
    // The small addend turns silence into -120 dB instead of -Infinity.
    return 10 * Math.log10(power + 1e-12);
  });
}

function hann(i: number): number {
  return Math.sin((Math.PI * i) / WINDOW) ** 2;
}

/** Uses the Goertzel algorithm. */
function amplitudeAt(frame: Float32Array, hz: number): number {
  const factor = 2 * Math.cos((2 * Math.PI * hz) / SAMPLE_RATE);
  let last = 0;
  let before = 0;
  for (let i = 0; i < WINDOW; i++) {
    const next = frame[i]! + factor * last - before;
    before = last;
    last = next;
  }
  // The window halves a sine's average weight, so a factor of 4 / WINDOW gives back its amplitude.
  return (4 * Math.sqrt(Math.abs(last * last + before * before - factor * last * before))) / WINDOW;
}
