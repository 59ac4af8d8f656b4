import {
  GUEST_PROJECTILE_SLOTS,
  TWO_STAGE_CAST,
} from '#client/game-client/events/guest-heroes/guest-projectiles';

const PROJECTILE_SLOTS: ReadonlyMap<string, readonly number[]> = new Map([
  ['lyra', [0]],
  ...GUEST_PROJECTILE_SLOTS,
]);

/**
 * Whether a cast is drawn as the launch of a missile. Only the effects of guest heroes use this; those of our own, such
 * as Lyra's, know their skills. `reach` is the distance from the caster to the aimed point.
 */
export function isProjectileCastSlot(heroId: string | undefined, slot: number, reach: number): boolean {
  if (heroId === TWO_STAGE_CAST.heroId && reach <= TWO_STAGE_CAST.selfReach) return false;
  return PROJECTILE_SLOTS.get(heroId ?? '')?.includes(slot) ?? false;
}
