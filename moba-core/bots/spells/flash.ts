import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { atan2 } from '#core/kernel/deterministic-math';
import { normalize } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Shared by all uses of Flash. */

export const FLASH_RANGE = SPELL_PARAMS.s_flash.range;

/** Returns whether the cast was accepted. */
export function castFlash(world: World, hero: Unit, slot: number, { x, y }: Vec2): boolean {
  return world.applyUnitCommand(hero, { type: 'Cast', slot, targetKind: 'point', x, y }).ok;
}

const AWAY_SHARE = 0.6;
const HOMEWARD_SHARE = 0.4;

/** Towards the own base, but turned away from the threat. */
export function flightAngle(hero: Vec2, home: Vec2, threat: Vec2 | undefined): number {
  const homeward = normalize(home.x - hero.x, home.y - hero.y);
  if (!threat) return atan2(homeward.y, homeward.x);
  const away = normalize(hero.x - threat.x, hero.y - threat.y);
  return atan2(
    AWAY_SHARE * away.y + HOMEWARD_SHARE * homeward.y,
    AWAY_SHARE * away.x + HOMEWARD_SHARE * homeward.x,
  );
}
