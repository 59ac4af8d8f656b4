import { floatingPeak, type SanctuaryBuilder } from '#client/scenery/sky-realm/sanctuaries/common-frame';

/** An alchemist's palace under turning rings. */
export const buildLaojunTushitaPalace: SanctuaryBuilder = (rules, seed) => {
  const peak = floatingPeak(rules, { seed, radius: 35, depth: 72, warmth: 0, isPlateau: true });
  return { name: 'LaojunTushitaPalace', parts: [peak] };
};
