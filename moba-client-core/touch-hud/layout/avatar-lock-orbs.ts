import { DEFAULT_ATTACK_RANGE } from '#client/targeting/attack-targets';
import { between } from '#client/touch-hud/layout/hud-screen';
import { TOUCH_LAYOUT_DP } from '#client/touch-hud/layout/touch-layout-dp';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { enemiesInSightOf, localHeroOf, type TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { clamp01, distanceBetween, rotated } from '#core/kernel/geometry';

/**
 * The portrait of a nearby enemy hero beside the skills. A tap locks onto that enemy; a thumb that is aiming
 * can drag onto it to aim at it.
 */
export interface AvatarLockOrb {
  entityId: number;
  heroId: string | undefined;
  name: string;
  cx: number;
  cy: number;
  visualR: number;
  hitR: number;
  hpRatio: number;
  inAttackRange: boolean;
  /** Direction from the hero to the enemy on the screen. */
  screenDirRad: number;
  locked: boolean;
  aimHovered: boolean;
}

const SEARCH_RADIUS = 1500;
/** Enemies this far outside the attack range are still offered, because one step brings them into range. */
export const LOCK_ATTACK_SLACK = 75;

export function layOutAvatarLockOrbs(hud: TouchHud, snapshot: TouchHudSnapshot): AvatarLockOrb[] {
  const { screen, actionPadAnchor: pad } = hud.layout;
  const hero = localHeroOf(snapshot);
  const hasOrbs =
    hud.displayConfig.showAvatarLock && pad.visible && !hud.sceneCapabilities.combatControlsOnly;
  if (!hero || !hasOrbs) return [];
  const { dp } = screen;
  const slots = TOUCH_LAYOUT_DP.avatarLockSlotsDp;
  const r = dp(15 * pad.scale);
  const reach = (snapshot.self?.attackRange ?? DEFAULT_ATTACK_RANGE) + LOCK_ATTACK_SLACK;
  const near = enemiesInSightOf(snapshot)
    .filter((enemy) => distanceBetween(hero, enemy) <= SEARCH_RADIUS + enemy.radius)
    .sort((a, b) => a.id - b.id)
    .slice(0, slots.length);
  const ids = near.map(({ id }) => id);
  keepPlaces(hud.orbPlaces, ids);
  return near.map((enemy) => {
    const [inward, down] = slots[hud.orbPlaces.indexOf(enemy.id)]!;
    const onScreen = rotated({ x: enemy.x - hero.x, y: enemy.y - hero.y }, -hud.cameraYawRad);
    return {
      entityId: enemy.id,
      heroId: enemy.heroId,
      name: enemy.name,
      cx: screen.fitX(pad.x + pad.dirSign * dp(inward * pad.scale) - r, 2 * r, 6) + r,
      cy: between(pad.y + dp(down * pad.scale), screen.top + dp(68), screen.bottom - r - dp(8)),
      visualR: r,
      hitR: screen.hitRadius(1.35 * r),
      hpRatio: clamp01(enemy.hp / Math.max(1, enemy.maxHp)),
      inAttackRange: distanceBetween(hero, enemy) <= reach + enemy.radius,
      screenDirRad: Math.atan2(-onScreen.y, onScreen.x),
      locked: enemy.id === snapshot.lockedTargetId,
      aimHovered: enemy.id === hud.aimHoveredAvatarId,
    };
  });
}

/**
 * Whoever leaves keeps his place until all have left or a newcomer needs it. Otherwise, a tap would lock the one
 * who moves there.
 */
function keepPlaces(places: number[], ids: readonly number[]): void {
  if (ids.length === 0) places.length = 0;
  for (const id of ids) {
    if (places.includes(id)) continue;
    const isFull = places.length === TOUCH_LAYOUT_DP.avatarLockSlotsDp.length;
    places[isFull ? places.findIndex((other) => !ids.includes(other)) : places.length] = id;
  }
}
