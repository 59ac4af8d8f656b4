/*
 * Describes the islands on the horizon: six sanctuaries with builders of their own and eight
 * smaller peaks made by one shared function. Each row of the two tables holds a place as angle,
 * distance and height. `placeIsland` turns that place into a position and a rotation, and adds
 * both to the part that the builder returned. The result is plain data; no scene object is created
 * here.
 */
import { createFloatingMountainPeak, type MountainPeak } from '#client/scenery/sky-realm/floating-peak';
import type { RealmPart, SculptingRules } from '#client/scenery/sky-realm/realm-parts';
import {
  type IslandPlace,
  pointOf,
  SANCTUARY_PLACES,
  SKY_REALM_CENTER,
} from '#client/scenery/sky-realm/realm-places';
import type { SanctuaryBuilder } from '#client/scenery/sky-realm/sanctuaries/common-frame';
import { buildFactionSkyPalace } from '#client/scenery/sky-realm/sanctuaries/faction-palace';
import { buildGuanyinPutuoSanctuary } from '#client/scenery/sky-realm/sanctuaries/guanyin-sanctuary';
import { buildKunlunYuxuDaoHall } from '#client/scenery/sky-realm/sanctuaries/kunlun-hall';
import { buildLaojunTushitaPalace } from '#client/scenery/sky-realm/sanctuaries/laojun-palace';
import { buildRulaiLeiyinTemple } from '#client/scenery/sky-realm/sanctuaries/rulai-temple';

interface SanctuaryPlan {
  place: IslandPlace;
  seed: number;
  build: SanctuaryBuilder;
}

/**
 * `buildFactionSkyPalace` runs once per side when the module loads and returns the builder; the
 * other entries are builders already. Output order follows this table.
 */
const SANCTUARIES: readonly SanctuaryPlan[] = [
  { place: SANCTUARY_PLACES.bluePalace, seed: 11.3, build: buildFactionSkyPalace('blue') },
  { place: SANCTUARY_PLACES.rulaiTemple, seed: 19.7, build: buildRulaiLeiyinTemple },
  { place: SANCTUARY_PLACES.laojunPalace, seed: 33.1, build: buildLaojunTushitaPalace },
  { place: SANCTUARY_PLACES.redPalace, seed: 27.7, build: buildFactionSkyPalace('red') },
  { place: SANCTUARY_PLACES.guanyinSanctuary, seed: 47.9, build: buildGuanyinPutuoSanctuary },
  { place: SANCTUARY_PLACES.kunlunHall, seed: 61.4, build: buildKunlunYuxuDaoHall },
];

/**
 * A row serves twice: as the place for `placeIsland` and as the measurements for
 * `createFloatingMountainPeak`. The seed is left out because it comes from the index.
 */
const PEAKS: readonly (IslandPlace & Omit<MountainPeak, 'seed'>)[] = [
  { angle: 192, distance: 168, height: -3.5, style: 'pagoda', radius: 15, depth: 46, isRed: false },
  { angle: 242, distance: 194, height: -4.5, style: 'bridge', radius: 14, depth: 44, isRed: false },
  { angle: 316, distance: 248, height: 4.5, style: 'pavilion', radius: 18, depth: 56, isRed: true },
  { angle: 6, distance: 170, height: -4, style: 'swordpeak', radius: 14, depth: 45, isRed: true },
  { angle: 70, distance: 168, height: -3.5, style: 'pavilion', radius: 15, depth: 48, isRed: false },
  { angle: 126, distance: 176, height: -4.5, style: 'bridge', radius: 14, depth: 44, isRed: false },
  { angle: 208, distance: 262, height: 6, style: 'pavilion', radius: 21, depth: 64, isRed: false },
  { angle: 350, distance: 268, height: 7.5, style: 'pagoda', radius: 22, depth: 66, isRed: true },
];

/** First the sanctuaries, then the peaks. All of them face the battlefield. */
export function buildDistantCelestialSanctuaries(rules: SculptingRules): RealmPart[] {
  const sanctuaries = SANCTUARIES.map(({ build, seed, place }) => placeIsland(place, build(rules, seed)));
  const peaks = PEAKS.map((peak, i) => {
    const name = `FloatingXianxiaPeak_${i}_${peak.style}`;
    // Seeds run from 100 for the first peak to 221.1 for the eighth, so inserting a row changes
    // the seeds of those after it. The height is passed only so that the peak can work out where
    // its mist belongs; `placeIsland` does the lifting.
    const parts = createFloatingMountainPeak(rules, { ...peak, seed: 100 + 17.3 * i }, peak.height);
    return placeIsland(peak, { name, parts });
  });
  return [...sanctuaries, ...peaks];
}

function placeIsland(place: IslandPlace, island: RealmPart): RealmPart {
  const { x, z } = pointOf(place);
  // Turns the island's local +z towards the centre. If the centre lies 100 m away along +z, the
  // result is atan2(0, 100) = 0, no turn; if it lies along +x, it is π/2.
  const yaw = Math.atan2(SKY_REALM_CENTER.x - x, SKY_REALM_CENTER.z - z);
  // `at` and `turn` come after the spread, so they replace whatever the builder may have set for
  // the outermost part.
  return { ...island, at: [x, place.height, z], turn: [0, yaw, 0] };
}
