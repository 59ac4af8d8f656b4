import { SAMPLE_RATE } from './offline-stage.ts';

/* Loudness as broadcasters measure it (EBU R128), and peaks between the samples. */

const BLOCK_SEC = 0.4;
const STEP_SEC = 0.1;
const SILENCE_DB = -70;
const GATE_DB = 10;
const OVERSAMPLING = 4;
const SINC_REACH = 12;

export interface Loudness {
  /** Of the whole, without its pauses. */
  lufs: number;
  /** Of each tenth of a second, over the 0.4 s that begin there. */
  moments: number[];
}

export async function measureLoudness(channels: readonly Float32Array[]): Promise<Loudness> {
  const weighted = await Promise.all(channels.map(weigh));
  const step = STEP_SEC * SAMPLE_RATE;
  const powers = Array.from({ length: Math.floor(weighted[0]!.length / step) }, (_, index) =>
    weighted.reduce(
      (sum, samples) => sum + meanSquare(samples.subarray(index * step, (index + 1) * step)),
      0,
    ),
  );
  const steps = BLOCK_SEC / STEP_SEC;
  const blocks = powers.slice(steps - 1).map((_, index) => mean(powers.slice(index, index + steps)));
  const heard = blocks.filter((power) => lufsOf(power) > SILENCE_DB);
  const gate = lufsOf(mean(heard)) - GATE_DB;
  return {
    lufs: lufsOf(mean(heard.filter((power) => lufsOf(power) > gate))),
    moments: blocks.map(lufsOf),
  };
}

/** In dB; above 0 the speakers distort. */
export function truePeakOf(channels: readonly Float32Array[]): number {
  let peak = 0;
  for (const samples of channels) {
    const highest = samples.reduce((max, sample) => Math.max(max, Math.abs(sample)), 0);
    peak = Math.max(peak, highest);
    for (let i = 0; i < samples.length; i++) {
      if (Math.abs(samples[i]!) < 0.6 * highest) continue;
      for (let phase = 1; phase < OVERSAMPLING; phase++)
        peak = Math.max(peak, Math.abs(between(samples, i, phase / OVERSAMPLING)));
    }
  }
  return 20 * Math.log10(peak);
}

/** The curve through the samples, at a fraction of the way to the next one. */
function between(samples: Float32Array, index: number, fraction: number): number {
  let sum = 0;
  for (let k = 1 - SINC_REACH; k <= SINC_REACH; k++) {
    const x = Math.PI * (fraction - k);
    sum += (samples[index + k] ?? 0) * (Math.sin(x) / x) * Math.cos(x / (2 * SINC_REACH)) ** 2;
  }
  return sum;
}

/** Filters the sound as the ear does: low notes count less, high ones more. */
async function weigh(samples: Float32Array): Promise<Float32Array> {
  const ctx = new OfflineAudioContext(1, samples.length, SAMPLE_RATE);
  const buffer = ctx.createBuffer(1, samples.length, SAMPLE_RATE);
  buffer.getChannelData(0).set(samples);
  const source = new AudioBufferSourceNode(ctx, { buffer });
  source
    .connect(new BiquadFilterNode(ctx, { type: 'highshelf', frequency: 1682, gain: 4 }))
    .connect(new BiquadFilterNode(ctx, { type: 'highpass', frequency: 38, Q: -6 }))
    .connect(ctx.destination);
  source.start();
  return (await ctx.startRendering()).getChannelData(0);
}

function lufsOf(power: number): number {
  return 10 * Math.log10(power + 1e-12) - 0.691;
}

function meanSquare(samples: Float32Array): number {
  return samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length;
}

function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / Math.max(1, values.length);
}
