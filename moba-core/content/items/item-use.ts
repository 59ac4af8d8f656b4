import { cos, sin } from '#core/kernel/deterministic-math';
import type { Vec2 } from '#core/model/basics';
import type { InventoryItem, ItemActive } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';
import type { ShopCtx } from '#core/model/world-contexts';

/** Sandboxes may use items with part of a world; each effect does what its part allows. */
export type ItemUseCtx = Pick<ShopCtx, 'timeSec'> & Partial<ShopCtx>;

export interface ItemUseTarget {
  x?: number;
  y?: number;
  targetId?: number;
}

/** One use of an item active. */
export interface ItemUse {
  hero: Unit;
  /** The slot record that pays for it. */
  held: InventoryItem;
  active: ItemActive;
  ctx: ItemUseCtx;
  target: ItemUseTarget;
}

/** Does what an active does, or tells why not without having changed anything. */
export type ItemEffect = (use: ItemUse) => CommandCode;

/** The aimed point; without one, the point so far ahead of the hero. */
export function aimedPoint({ hero, target }: ItemUse, ahead: number): Vec2 {
  return {
    x: target.x ?? hero.x + cos(hero.facing) * ahead,
    y: target.y ?? hero.y + sin(hero.facing) * ahead,
  };
}
