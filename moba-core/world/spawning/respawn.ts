import { clearAllOrders } from '#core/combat/standing-orders';
import { clearShopUndo } from '#core/content/items/shop-undo';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { finishNewUnit } from '#core/world/spawning/create-unit';

export function isRespawnDue(world: MatchWorld, hero: Unit): boolean {
  return hero.respawnAt > 0 && world.timeSec >= hero.respawnAt && hero.team !== 'neutral';
}

/** Respawns a hero at its fountain with full health and no orders. */
export function respawnHero(world: MatchWorld, hero: Unit): void {
  const team = hero.team as PlayTeam;
  const fountain = world.map.fountain[team];
  const place = world.navGrid.clampToWalkable(fountain.x, fountain.y, team);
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
