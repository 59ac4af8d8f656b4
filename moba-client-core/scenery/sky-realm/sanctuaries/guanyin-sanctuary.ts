import { floatingPeak, type SanctuaryBuilder } from '#client/scenery/sky-realm/sanctuaries/common-frame';

/** A lotus sanctuary among purple bamboo. */
export const buildGuanyinPutuoSanctuary: SanctuaryBuilder = (rules, seed) => {
  const peak = floatingPeak(rules, { seed, radius: 35, depth: 72, warmth: 0, isPlateau: true });
  return { name: 'GuanyinPutuoSanctuary', parts: [peak] };
};
