import { floatingPeak, type SanctuaryBuilder } from '#client/scenery/sky-realm/sanctuaries/common-frame';

/** A golden-roofed temple on a lotus terrace. */
export const buildRulaiLeiyinTemple: SanctuaryBuilder = (rules, seed) => {
  const peak = floatingPeak(rules, { seed, radius: 37, depth: 76, warmth: 0.36, isPlateau: true });
  return { name: 'RulaiLeiyinTemple', parts: [peak] };
};
