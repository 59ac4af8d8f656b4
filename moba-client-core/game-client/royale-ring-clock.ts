import { createRoyaleZone, stepRoyaleZone } from '#core/map/royale-ring';
import type { MapLayout, RoyaleZone } from '#core/model/map-layout';

const STEP_SEC = 1 / 30;

/**
 * The shrinking ring at any match time. It shrinks in fixed steps, which are all simulated for viewers who
 * join later.
 */
export class RoyaleRingClock {
  zone: RoyaleZone;
  private timeSec = 0;
  private readonly map: Pick<MapLayout, 'width' | 'height'>;

  constructor(map: Pick<MapLayout, 'width' | 'height'>) {
    this.map = map;
    this.zone = this.open();
  }

  follow(matchTimeSec: number): void {
    if (matchTimeSec < this.timeSec - STEP_SEC) {
      this.zone = this.open();
      this.timeSec = 0;
    }
    for (; this.timeSec + STEP_SEC <= matchTimeSec; this.timeSec += STEP_SEC)
      stepRoyaleZone(this.zone, STEP_SEC);
  }

  private open(): RoyaleZone {
    return createRoyaleZone(this.map.width / 2, this.map.height / 2);
  }
}
