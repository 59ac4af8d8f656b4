import { nothing } from '#client/game-client/ports/nothing';
import type { ScannerZoneView } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/**
 * Finds what no event tells in the difference between two frames, and shows it: sweeps, regeneration, states that
 * begin and end, threatening turrets, the camps' leashes, what came into the bag.
 */
export interface WorldWatch {
  sync(units: readonly InterpolatedUnit[], dtSec: number): void;
  /** An event has shown this much healing: it is not to be found again. */
  creditHeal(unitId: number, amount: number): void;
  getScannerZones(): ScannerZoneView[] | undefined;
  /** The next frame does not follow from the last. */
  reset(): void;
}

export const NO_WORLD_WATCH: WorldWatch = {
  sync: nothing,
  creditHeal: nothing,
  getScannerZones: () => undefined,
  reset: nothing,
};
