import { floatingPeak, type SanctuaryBuilder } from '#client/scenery/sky-realm/sanctuaries/common-frame';
import type { PlayTeam } from '#core/model/basics';

/** The palace of a side: a hall of two storeys between two lantern towers. */
export function buildFactionSkyPalace(faction: PlayTeam): SanctuaryBuilder {
  const isRed = faction === 'red';
  return (rules, seed) => {
    const warmth = isRed ? 0.52 : 0;
    const peak = floatingPeak(rules, { seed, radius: 35, depth: 72, warmth, isPlateau: true });
    return { name: isRed ? 'YaoMengDanxiaPalace' : 'TianTingGrandPalace', parts: [peak] };
  };
}
