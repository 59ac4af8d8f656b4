import { groundDistance, placeAt } from '#adventure/common/ground-geometry';
import { arriveAt } from '#adventure/open-world/actions/travel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { LATE_THUMB_MS } from '#shared/input/lost-recall';

const RECALL_SEC = 3;
const STANDING_STILL_M = 0.3;

/**
 * The return to the region's spawn point: takes a few seconds, and is interrupted by movement, another order or a hit on
 * the hero. His own last blows and skills may still land.
 */
export class Recall {
  private leftSec = 0;
  private readonly start = { x: 0, z: 0, struckAtSec: 0 };

  constructor(private readonly open: OpenWorld) {}

  get isRunning(): boolean {
    return this.leftSec > 0;
  }

  begin(): void {
    const { open, start } = this;
    const { player, struckAtSec } = open.world;
    if (!player.alive) return;
    open.controls.letGo();
    if (this.isRunning) return;
    const { x, z } = player;
    Object.assign(start, { x, z, struckAtSec });
    this.leftSec = RECALL_SEC;
    open.scene.visuals?.spawnBurst('ring', x, z, '#38bdf8', 2.4, RECALL_SEC);
    open.publish();
  }

  /** Called in every frame. */
  step(dtSec: number): void {
    if (!this.isRunning) return;
    const { open, start } = this;
    const { player, struckAtSec } = open.world;
    if (this.leftSec > RECALL_SEC - LATE_THUMB_MS / 1000) placeAt(start, player);
    const isDisturbed =
      !player.alive ||
      struckAtSec !== start.struckAtSec ||
      open.controls.hasActed ||
      groundDistance(player, start) > STANDING_STILL_M;
    this.leftSec = isDisturbed ? 0 : this.leftSec - dtSec;
    if (isDisturbed) open.notice('回城已打断', 'Recall interrupted');
    // Who has opened the shop on the way goes on reading.
    else if (!this.isRunning) arriveAt(open, player.region);
  }
}
