import { decodeBase64 } from '#core/kernel/base64';

/** The bots' trained neural networks: layers of integers with a scale, encoded as base64. */
export interface NeuralWeightsBundle {
  version: number;
  /** These three fields only document the training run. */
  trainedAt: string;
  trainedMatches: number;
  proVideosUsed: number;
  macroScale: number;
  heroScale: number;
  /** Absent if no network has been trained. */
  macro?: NeuralNetSpec;
  hero?: NeuralNetSpec;
}

export interface NeuralNetSpec {
  inputDim: number;
  hidden1: number;
  hidden2: number;
  outputDim: number;
  l1: QuantizedLayer;
  l2: QuantizedLayer;
  l3: QuantizedLayer;
}

export interface QuantizedLayer {
  inDim: number;
  outDim: number;
  wScale: number;
  bScale: number;
  /** Signed 16-bit little-endian integers, grouped by output. */
  wB64: string;
  bB64: string;
}

export interface DecodedLayer {
  inDim: number;
  outDim: number;
  w: Float32Array;
  b: Float32Array;
}

/** A network ready to run, with reusable vectors. */
export interface DecodedNet {
  l1: DecodedLayer;
  l2: DecodedLayer;
  l3: DecodedLayer;
  h1: Float32Array;
  h2: Float32Array;
  out: Float32Array;
}

/** Null if the network or one of its layers is missing. */
export function decodeNeuralNet(spec: NeuralNetSpec | undefined): DecodedNet | null {
  if (!spec?.l1?.wB64 || !spec.l2?.wB64 || !spec.l3?.wB64) return null;
  return {
    l1: decodeQuantizedLayer(spec.l1),
    l2: decodeQuantizedLayer(spec.l2),
    l3: decodeQuantizedLayer(spec.l3),
    h1: new Float32Array(spec.hidden1),
    h2: new Float32Array(spec.hidden2),
    out: new Float32Array(spec.outputDim),
  };
}

export function decodeQuantizedLayer(layer: QuantizedLayer): DecodedLayer {
  const { inDim, outDim } = layer;
  return {
    inDim,
    outDim,
    w: dequantizeInt16(layer.wB64, layer.wScale, outDim * inDim),
    b: dequantizeInt16(layer.bB64, layer.bScale, outDim),
  };
}

/** Returns exactly `count` numbers: missing ones are 0, additional ones are ignored. */
export function dequantizeInt16(text: string, scale: number, count: number): Float32Array {
  const bytes = decodeBase64(text) ?? [];
  const values = new Float32Array(count);
  const stored = Math.min(count, bytes.length >> 1);
  for (let i = 0; i < stored; i++) {
    const word = bytes[2 * i]! | (bytes[2 * i + 1]! << 8);
    values[i] = ((word << 16) >> 16) * scale;
  }
  return values;
}
