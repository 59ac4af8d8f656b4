/** 32-bit hashes. All take and return unsigned 32-bit numbers; larger ones are reduced modulo 2^32. */

/** Derives an independent seed from a seed and a salt. */
export function mixSeed(seed: number, salt: number): number {
  let t = seed ^ 0x9e3779b9;
  t = Math.imul(t ^ salt, 0x85ebca6b);
  t = Math.imul(t ^ (t >>> 13), 0xc2b2ae35);
  return (t ^ (t >>> 16)) >>> 0;
}

/** Hash of a text by its UTF-16 code units; equals standard 32-bit FNV-1a for ASCII. */
export function fnv1a32(text: string, basis = 0x811c9dc5): number {
  let hash = basis;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return hash >>> 0;
}

export interface SplitMix32State {
  state: number;
}

/** The next number of the splitmix32 sequence; advances `holder.state`. */
export function splitMix32Next(holder: SplitMix32State): number {
  holder.state = (holder.state + 0x9e3779b9) >>> 0;
  let z = holder.state;
  z = Math.imul(z ^ (z >>> 16), 0x85ebca6b);
  z = Math.imul(z ^ (z >>> 13), 0xc2b2ae35);
  return (z ^ (z >>> 16)) >>> 0;
}
