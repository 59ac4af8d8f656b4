import { BOT_INTENTS } from '#core/bots/policy/bot-intents';
import { DefaultNeuralWeights } from '#core/bots/policy/default-weights';
import { MACRO_ORDERS } from '#core/bots/policy/macro-orders';
import {
  type DecodedLayer,
  type DecodedNet,
  decodeNeuralNet,
  type NeuralWeightsBundle,
} from '#core/bots/policy/neural-weights';
import { exp, pow } from '#core/kernel/deterministic-math';

/** "shadow": the network runs, but only for comparison with the rules. "off": it does not run. */
export type NeuralPolicyMode = 'neural' | 'macro_only' | 'shadow' | 'off';

export const MACRO_FEATURE_COUNT = 56;

export interface MacroPolicyOutput {
  /** Added to the score of each order, in the order of `MACRO_ORDERS`. */
  orderLogits: Float32Array;
  /** These three, from -0.18 to 0.18, increase the preference for fights, objectives and split pushing. */
  aggression: number;
  objCommit: number;
  splitBias: number;
  /** Probability that an epic monster should be used as bait. */
  baitProb: number;
  /** If false, the network had no result and all values are neutral. */
  active: boolean;
}

export interface HeroPolicyOutput {
  intentLogits: Float32Array;
  engageDelta: number;
  retreatFloorDelta: number;
  kiteAggression: number;
  diveCommitDelta: number;
  wavePushBias: number;
  active: boolean;
}

const DEFAULT_SCALE = 6.5;
const SCALE_TO_GAIN = 0.07;
const MOST_GAIN = 0.45;
const UNSKILLED = 0.15;
const MOST_LOGIT = 1.4;
const STYLE_REACH = 0.18;
// biome-ignore lint/suspicious/noApproximativeNumericConstant: networks are trained with exactly this number
const SHORTCUT_SCALE = 0.7071;

/**
 * Small neural networks that adjust decisions made by rules, mainly when two orders have almost the same
 * score. Each call overwrites and returns the same output record.
 */
export class NeuralPolicy {
  readonly macroNet: DecodedNet | null;
  readonly heroNet: DecodedNet | null;
  readonly version: number;
  readonly macroScale: number;
  readonly heroScale: number;
  readonly macroOut: MacroPolicyOutput;
  readonly heroOut: HeroPolicyOutput;

  constructor(bundle: NeuralWeightsBundle = DefaultNeuralWeights) {
    this.macroNet = decodeNeuralNet(bundle.macro);
    this.heroNet = decodeNeuralNet(bundle.hero);
    this.version = bundle.version;
    this.macroScale = Math.min(MOST_GAIN, (bundle.macroScale || DEFAULT_SCALE) * SCALE_TO_GAIN);
    this.heroScale = Math.min(MOST_GAIN, (bundle.heroScale || DEFAULT_SCALE) * SCALE_TO_GAIN);
    this.macroOut = {
      orderLogits: new Float32Array(MACRO_ORDERS.length),
      aggression: 0,
      objCommit: 0,
      splitBias: 0,
      baitProb: 0.5,
      active: false,
    };
    this.heroOut = {
      intentLogits: new Float32Array(BOT_INTENTS.length),
      engageDelta: 0,
      retreatFloorDelta: 0,
      kiteAggression: 0,
      diveCommitDelta: 0,
      wavePushBias: 0,
      active: false,
    };
  }

  hasTrainedMacro(): boolean {
    return this.macroNet !== null;
  }

  hasTrainedHero(): boolean {
    return this.heroNet !== null;
  }

  /** Replaces invalid features in place, and writes the skill (0 to 1) into the last one. */
  inferMacro(features: Float32Array, skill: number): MacroPolicyOutput {
    const { macroNet, macroOut } = this;
    const logits = macroOut.orderLogits;
    const out = runNet(macroNet, features, skill, logits.length + 4);
    macroOut.active = out !== null;
    readLogits(logits, out, skillGain(skill) * this.macroScale);
    const first = logits.length;
    macroOut.aggression = styleAt(out, first);
    macroOut.objCommit = styleAt(out, first + 1);
    macroOut.splitBias = styleAt(out, first + 2);
    macroOut.baitProb = out ? sigmoid(out[first + 3]!, 8) : 0.5;
    return macroOut;
  }

  /** Like `inferMacro`, with 64 features of one hero. */
  inferHero(features: Float32Array, skill: number): HeroPolicyOutput {
    const { heroNet, heroOut } = this;
    const logits = heroOut.intentLogits;
    const out = runNet(heroNet, features, skill, logits.length + 5);
    heroOut.active = out !== null;
    readLogits(logits, out, skillGain(skill) * this.heroScale);
    const first = logits.length;
    heroOut.engageDelta = styleAt(out, first);
    heroOut.retreatFloorDelta = styleAt(out, first + 1);
    heroOut.kiteAggression = styleAt(out, first + 2);
    heroOut.diveCommitDelta = styleAt(out, first + 3);
    heroOut.wavePushBias = styleAt(out, first + 4);
    return heroOut;
  }
}

let defaultPolicy: NeuralPolicy | undefined;

/** Shared by all commanders of this process. */
export function getDefaultNeuralPolicy(): NeuralPolicy {
  defaultPolicy ??= new NeuralPolicy();
  return defaultPolicy;
}

/** Null if there is no network, the number of features does not match, or the result is invalid. */
function runNet(
  net: DecodedNet | null,
  features: Float32Array,
  skill: number,
  outputs: number,
): Float32Array | null {
  if (!net || features.length !== net.l1.inDim) return null;
  for (let i = 0; i < features.length; i++) if (!Number.isFinite(features[i])) features[i] = 0;
  features[features.length - 1] = skill;

  const { h1, h2, out } = net;
  runLayer(net.l1, features, h1, true);
  runLayer(net.l2, h1, h2, true);
  if (h1.length === h2.length) {
    for (let i = 0; i < h2.length; i++) h2[i] = (h2[i]! + h1[i]!) * SHORTCUT_SCALE;
  }
  runLayer(net.l3, h2, out, false);
  for (let i = 0; i < outputs; i++) if (!Number.isFinite(out[i])) return null;
  return out;
}

/** Products are summed in groups of four. Changing this would change the rounding and therefore matches. */
function runLayer(
  { inDim, outDim, w, b }: DecodedLayer,
  x: Float32Array,
  y: Float32Array,
  swish: boolean,
): void {
  for (let unit = 0; unit < outDim; unit++) {
    const row = unit * inDim;
    let sum = b[unit]!;
    let i = 0;
    for (; i + 3 < inDim; i += 4) {
      const at = row + i;
      sum += w[at]! * x[i]! + w[at + 1]! * x[i + 1]! + w[at + 2]! * x[i + 2]! + w[at + 3]! * x[i + 3]!;
    }
    for (; i < inDim; i++) sum += w[row + i]! * x[i]!;
    y[unit] = swish ? sum * sigmoid(sum, 18) : sum;
  }
}

function readLogits(logits: Float32Array, out: Float32Array | null, gain: number): void {
  for (let i = 0; i < logits.length; i++) {
    logits[i] = out ? Math.max(-MOST_LOGIT, Math.min(MOST_LOGIT, out[i]!)) * gain : 0;
  }
}

/** Only skilled teams are influenced by the network. */
function skillGain(skill: number): number {
  return pow(Math.max(0, (skill - UNSKILLED) / (1 - UNSKILLED)), 1.45);
}

function styleAt(out: Float32Array | null, index: number): number {
  return out ? tanh(out[index]!) * STYLE_REACH : 0;
}

function sigmoid(value: number, limit: number): number {
  return 1 / (1 + exp(-Math.min(limit, Math.max(-limit, value))));
}

function tanh(value: number): number {
  return 2 * sigmoid(2 * value, 40) - 1;
}
