import { LAST_STAND_PHASE_INDEX } from '#core/map/royale-ring';
import type { RoyaleZoneView } from '#shared/view/hud-snapshot';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** Whether the player's hero has died in the last phase of the shrinking ring and will not respawn. */
export function isOutOfMatch(
  { hp, respawnSec }: Pick<SelfHeroHudDetail, 'hp' | 'respawnSec'>,
  ring: RoyaleZoneView | undefined,
): boolean {
  return hp <= 0 && respawnSec <= 0 && ring !== undefined && ring.phaseIndex >= LAST_STAND_PHASE_INDEX;
}
