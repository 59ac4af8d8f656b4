import { clearAllOrders } from '#core/combat/standing-orders';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { pullTowardsCentre, ringRadiusIn } from '#core/map/royale-ring';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { finishNewUnit } from '#core/world/spawning/create-unit';

export function isRespawnDue(world: MatchWorld, hero: Unit): boolean {
  return hero.respawnAt > 0 && world.timeSec >= hero.respawnAt && hero.team !== 'neutral';
}

/** A hero who respawns in the shrinking ring has this long before it reaches the place. */
const RING_AHEAD_SEC = 10;

/** The fountain, or the nearest place that is still inside the shrinking ring. */
function respawnPlace({ map, navGrid, royaleZone }: MatchWorld, team: PlayTeam): Vec2 {
  const place = { ...map.fountain[team] };
  if (royaleZone) pullTowardsCentre(royaleZone, place, ringRadiusIn(royaleZone, RING_AHEAD_SEC));
  return navGrid.clampToWalkable(place.x, place.y, team);
}

/** Respawns a hero with full health and no orders. */
export function respawnHero(world: MatchWorld, hero: Unit): void {
  const team = hero.team as PlayTeam;
  const place = respawnPlace(world, team);
  hero.x = place.x;
  hero.y = place.y;
  hero.z = 0;
  hero.vx = 0;
  hero.vy = 0;
  hero.alive = true;
  hero.respawnAt = 0;
  hero.facing = team === 'blue' ? Math.PI / 4 : (-3 * Math.PI) / 4;
  clearAllOrders(hero);
  hero.autoAttack.phase = 'idle';
  hero.leftFountainSinceRespawn = false;
  clearShopUndo(hero);
  finishNewUnit(world, hero);
  world.visionDirty = true;
}
