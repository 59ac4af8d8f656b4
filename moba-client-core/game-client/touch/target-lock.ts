import type { GameClient } from '#client/game-client/game-client';
import { pickUnitAtScreen } from '#client/game-client/unit-picking';

const ATTACK_SELECTION_MS = 5000;
/** A locked enemy stays locked if it is out of sight for less than this, for example in a bush. */
const LOST_LOCK_SEC = 2.5;

/**
 * The enemy that the player has locked, which attacks and skills prefer, and the unit that the target panel
 * shows.
 */
export class TargetLock {
  lockedTargetId: number | null = null;
  private lockedTargetUnseenSec = 0;
  private passingSelection: { id: number; untilMs: number } | null = null;

  constructor(private readonly client: GameClient) {}

  lock(id: number | null): void {
    this.choose(id, id);
  }

  /** Allies are only selected. A tap on the ground clears the lock and the selection. */
  tapWorld(nx: number, ny: number): void {
    const unit = pickUnitAtScreen(this.client, nx, ny);
    const id = unit?.id ?? null;
    this.choose(id, unit?.team === this.client.session.getViewerTeam() ? null : id);
  }

  /** Selects a unit that an attack button has chosen. */
  selectBriefly(id: number, nowMs: number): void {
    this.passingSelection = { id, untilMs: nowMs + ATTACK_SELECTION_MS };
    if (this.client.selectedTargetId !== id) this.client.selectUnit(id);
  }

  step(dtSec: number, nowMs: number): void {
    const { client, passingSelection, lockedTargetId } = this;
    if (passingSelection && nowMs >= passingSelection.untilMs) {
      this.passingSelection = null;
      if (client.selectedTargetId === passingSelection.id) client.selectUnit(lockedTargetId);
    }
    if (lockedTargetId === null) return;
    const unit = client.latestUnitById.get(lockedTargetId);
    this.lockedTargetUnseenSec = unit?.visible ? 0 : this.lockedTargetUnseenSec + dtSec;
    if (unit?.alive !== false && this.lockedTargetUnseenSec <= LOST_LOCK_SEC) return;
    this.lockedTargetId = null;
    client.selectUnit(client.selectedTargetId === lockedTargetId ? null : client.selectedTargetId);
  }

  private choose(selectedId: number | null, lockedId: number | null): void {
    this.lockedTargetId = lockedId;
    this.lockedTargetUnseenSec = 0;
    this.passingSelection = null;
    this.client.selectUnit(selectedId);
    if (selectedId !== null) this.client.vibrate(10);
  }
}
