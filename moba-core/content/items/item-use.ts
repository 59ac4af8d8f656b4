import { cos, sin } from '#core/kernel/deterministic-math';
import type { Vec2 } from '#core/model/basics';
import type { InventoryItem, ItemActive } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';
import type { ShopCtx } from '#core/model/world-contexts';

/** Sandbox sessions may provide only part of a world; effects that need more are skipped. */
export type ItemUseCtx = Pick<ShopCtx, 'timeSec'> & Partial<ShopCtx>;

/** An effect that doesn't reach the aimed point writes here where it takes place instead. */
export interface ItemUseTarget {
  x?: number;
  y?: number;
  targetId?: number;
}

/** One use of an item active. */
export interface ItemUse {
  hero: Unit;
  /** The inventory item that is used up or goes on cooldown. */
  held: InventoryItem;
  active: ItemActive;
  /** How far it reaches, as its text and buttons say. 0 if it only serves the hero. */
  range: number;
  ctx: ItemUseCtx;
  target: ItemUseTarget;
}

/** Performs an active, or returns why it cannot; in that case nothing may have changed. */
export type ItemEffect = (use: ItemUse) => CommandCode;

/**
 * How far beyond the range of an active its target may stand. For enemies, the distance counts up to their
 * body.
 */
export const ITEM_RANGE_LEEWAY = { enemy: 35, ally: 25 };

/** The point the player aimed at, or else a point this far ahead of the hero. */
export function aimedPoint({ hero, target }: ItemUse, ahead: number): Vec2 {
  return {
    x: target.x ?? hero.x + cos(hero.facing) * ahead,
    y: target.y ?? hero.y + sin(hero.facing) * ahead,
  };
}
