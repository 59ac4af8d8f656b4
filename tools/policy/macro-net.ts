/*
 * Holds a small network with two hidden layers that can be trained by gradient descent and
 * exported as quantised weights. `learn` runs the network, then walks back through the layers and
 * adds to their gradients; `step` turns the accumulated gradients into a weight update and clears
 * them. The activations live in buffers that are reused by every run, so the backward pass must
 * follow its own forward pass directly. `toSpec` packs the current weights and leaves the network
 * unchanged.
 */
import { MACRO_ORDERS } from '#core/bots/policy/macro-orders';
import { MACRO_FEATURE_COUNT } from '#core/bots/policy/neural-policy';
import type { NeuralNetSpec, QuantizedLayer } from '#core/bots/policy/neural-weights';
import { exp, pow } from '#core/kernel/deterministic-math';
import type { SeededRandom } from '#core/kernel/random-streams';

/**
 * The commander's network during training. Its results are the same as those of `NeuralPolicy` with the same
 * weights.
 */

const HIDDEN = 128;
/**
 * These outputs come after the one output per order. `ORDERS_OF_OUTPUT` in `learning.ts` must list
 * as many entries in the same order.
 */
const STYLE_OUTPUTS = 4;
export const MACRO_OUTPUT_COUNT = MACRO_ORDERS.length + STYLE_OUTPUTS;
// biome-ignore lint/suspicious/noApproximativeNumericConstant: the simulation computes with exactly this number
const SHORTCUT = 0.7071;

/**
 * The weights are stored unit by unit: the one from input `i` to unit `u` is at `u * inDim + i`.
 */
interface Layer {
  inDim: number;
  outDim: number;
  w: Float64Array;
  b: Float64Array;
  /** Running averages of the gradient and of its square, with the weights first. */
  m: Float64Array;
  v: Float64Array;
  /**
   * Sum since the last step, laid out like the averages: all weights, then the biases.
   */
  grad: Float64Array;
}

export class MacroNet {
  private readonly layers: readonly [Layer, Layer, Layer];
  /**
   * Number of updates so far, needed to correct the averages in `step`.
   */
  private steps = 0;
  private readonly z1 = new Float64Array(HIDDEN);
  private readonly h1 = new Float64Array(HIDDEN);
  private readonly z2 = new Float64Array(HIDDEN);
  private readonly h2 = new Float64Array(HIDDEN);
  /**
   * Overwritten by each run, and by `learn` as well; copy it to keep a result.
   */
  readonly out = new Float64Array(MACRO_OUTPUT_COUNT);

  constructor(random: SeededRandom) {
    // The last layer starts with a gain of 0, so an untrained network answers 0 for every output.
    this.layers = [
      newLayer(MACRO_FEATURE_COUNT, HIDDEN, random),
      newLayer(HIDDEN, HIDDEN, random),
      newLayer(HIDDEN, MACRO_OUTPUT_COUNT, random, 0),
    ];
  }

  run(features: ArrayLike<number>): Float64Array {
    const { z1, h1, z2, h2, out } = this;
    const [l1, l2, l3] = this.layers;
    apply(l1, features, z1);
    for (let i = 0; i < HIDDEN; i++) h1[i] = swish(z1[i]!);
    apply(l2, h1, z2);
    // The first hidden layer is added to the second; the factor keeps the sum at a similar size.
    for (let i = 0; i < HIDDEN; i++) h2[i] = (swish(z2[i]!) + h1[i]!) * SHORTCUT;
    apply(l3, h2, out);
    return out;
  }

  /**
   * Adds the gradient of half the squared error, where the prediction is the sum of the outputs, each
   * multiplied by its factor.
   */
  learn(features: ArrayLike<number>, factors: readonly number[], target: number): void {
    // The sum starts at `-target`, so the error is prediction minus target. Outputs 0.2 and -0.1
    // with factors 1 and -1 predict 0.3; for a target of 0.5 the error is -0.2.
    const error = this.run(features).reduce((sum, value, output) => sum + value * factors[output]!, -target);
    const [l1, l2, l3] = this.layers;
    const { h1, h2, z1, z2 } = this;
    const toH2 = new Float64Array(HIDDEN);
    for (const [output, factor] of factors.entries()) {
      const row = output * HIDDEN;
      for (let i = 0; i < HIDDEN; i++) {
        l3.grad[row + i]! += error * factor * h2[i]!;
        // Already includes the shortcut factor, so this is the gradient for both terms of the sum
        // in `run`.
        toH2[i]! += error * factor * l3.w[row + i]! * SHORTCUT;
      }
      l3.grad[l3.w.length + output]! += error * factor;
    }
    // `h1` enters that sum directly, so its gradient starts as a copy; the next call adds the part
    // that flows through the second layer.
    const toH1 = Float64Array.from(toH2);
    backpropagate(l2, h1, z2, toH2, toH1);
    backpropagate(l1, features, z1, toH1, null);
  }

  /** One step of the Adam optimiser, using all gradients since the previous step. */
  step(rate: number, batch: number, decay = 1e-4): void {
    this.steps++;
    // The averages start at 0 and would be too small at first. After one step `m` is 0.1 * g, and
    // dividing by 1 - 0.9 restores g.
    const correct1 = 1 - pow(0.9, this.steps);
    const correct2 = 1 - pow(0.999, this.steps);
    for (const { w, b, m, v, grad } of this.layers) {
      for (let i = 0; i < grad.length; i++) {
        const isWeight = i < w.length;
        const value = isWeight ? w[i]! : b[i - w.length]!;
        // Averages over the batch. Decay pulls the weights towards 0 but leaves the biases alone.
        const g = grad[i]! / batch + (isWeight ? decay * value : 0);
        m[i] = 0.9 * m[i]! + 0.1 * g;
        v[i] = 0.999 * v[i]! + 0.001 * g * g;
        const next = value - (rate * (m[i]! / correct1)) / (Math.sqrt(v[i]! / correct2) + 1e-8);
        if (isWeight) w[i] = next;
        else b[i - w.length] = next;
        grad[i] = 0;
      }
    }
  }

  /**
   * Scales the results of `run` by exactly this factor, because no activation follows the last
   * layer.
   */
  scaleOutputs(factor: number): void {
    const { w, b } = this.layers[2];
    for (const values of [w, b]) for (let i = 0; i < values.length; i++) values[i]! *= factor;
  }

  toSpec(): NeuralNetSpec {
    const [l1, l2, l3] = this.layers.map(quantize) as [QuantizedLayer, QuantizedLayer, QuantizedLayer];
    return {
      inputDim: MACRO_FEATURE_COUNT,
      hidden1: HIDDEN,
      hidden2: HIDDEN,
      outputDim: MACRO_OUTPUT_COUNT,
      l1,
      l2,
      l3,
    };
  }
}

function newLayer(inDim: number, outDim: number, random: SeededRandom, gain = 1): Layer {
  // Wider layers start with smaller weights, which keeps the signal at a similar size: from 128 to
  // 128 units the reach is about 0.15.
  const reach = gain * Math.sqrt(6 / (inDim + outDim));
  const size = inDim * outDim + outDim;
  return {
    inDim,
    outDim,
    w: Float64Array.from({ length: inDim * outDim }, () => random.range(-reach, reach)),
    b: new Float64Array(outDim),
    m: new Float64Array(size),
    v: new Float64Array(size),
    grad: new Float64Array(size),
  };
}

function apply({ inDim, outDim, w, b }: Layer, x: ArrayLike<number>, y: Float64Array): void {
  for (let unit = 0; unit < outDim; unit++) {
    let sum = b[unit]!;
    const row = unit * inDim;
    for (let i = 0; i < inDim; i++) sum += w[row + i]! * x[i]!;
    y[unit] = sum;
  }
}

/**
 * `toOutput` is the gradient after the activation function; the gradient of the inputs is added to `toInput`.
 */
function backpropagate(
  { inDim, outDim, w, grad }: Layer,
  x: ArrayLike<number>,
  z: Float64Array,
  toOutput: Float64Array,
  toInput: Float64Array | null,
): void {
  for (let unit = 0; unit < outDim; unit++) {
    const gate = 1 / (1 + exp(-z[unit]!));
    // The derivative of `swish`, written with the sigmoid `gate`. At z = 0 the gate is 0.5 and so
    // is the slope.
    const g = toOutput[unit]! * gate * (1 + z[unit]! * (1 - gate));
    const row = unit * inDim;
    for (let i = 0; i < inDim; i++) {
      grad[row + i]! += g * x[i]!;
      if (toInput) toInput[i]! += g * w[row + i]!;
    }
    grad[w.length + unit]! += g;
  }
}

function swish(value: number): number {
  return value / (1 + exp(-value));
}

function quantize({ inDim, outDim, w, b }: Layer): QuantizedLayer {
  const pack = (values: Float64Array): { scale: number; text: string } => {
    // The largest magnitude maps to 32767, so nothing overflows 16 bits. The lower bound avoids a
    // division by 0 if all values are 0.
    const scale = Math.max(1e-9, ...values.map(Math.abs)) / 32_767;
    const words = Int16Array.from(values, (value) => Math.round(value / scale));
    return { scale, text: Buffer.from(words.buffer).toString('base64') };
  };
  const weights = pack(w);
  const biases = pack(b);
  return {
    inDim,
    outDim,
    wScale: weights.scale,
    wB64: weights.text,
    bScale: biases.scale,
    bB64: biases.text,
  };
}
