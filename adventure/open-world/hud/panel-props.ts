/*
 * Gives a HUD panel the world to act on, the snapshot to draw and callbacks out of it.
 */
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';

export interface WorldPanelProps {
  open: OpenWorld;
  snapshot: WorldSnapshot;
  /** The subject passed to `showPanel`. */
  subject?: string;
  onExit(): void;
  onOpenSettings(): void;
}
