import { floatingPeak, type SanctuaryBuilder } from '#client/scenery/sky-realm/sanctuaries/common-frame';

/** A hall in the clouds with a ring of swords. */
export const buildKunlunYuxuDaoHall: SanctuaryBuilder = (rules, seed) => {
  const peak = floatingPeak(rules, { seed, radius: 35, depth: 72, warmth: 0, isPlateau: true });
  return { name: 'KunlunYuxuDaoHall', parts: [peak] };
};
