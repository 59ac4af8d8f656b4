import { getItemDef } from '#core/catalogs/item-catalog';
import { ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { accepted } from '#core/content/command-results';
import { buyItem } from '#core/content/items/shop';
import { useItemActive } from '#core/content/items/use-active';
import { mayUseItemActive } from '#core/model/cast-permission';
import { TRINKET_INDEX } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import {
  type CastCommand,
  type CommandResult,
  FIRST_ITEM_SLOT,
  type UseItemCommand,
  WARD_ITEMS,
} from '#core/model/unit-command';
import { buildShopCtx } from '#core/world/combat-contexts';
import type { MatchWorld } from '#core/world/match-world';
import { holdOrder } from '#core/world/orders/order-flush';
import { inventorySlotOf } from '#core/world/orders/order-gates';
import { getRemainingBlockingCcSec } from '#core/world/orders/pending-casts';
import { reportCast } from '#core/world/orders/spell-orders';

/** Life-saving actives can be used during casts and dashes. */
const LAST_RESORTS: ReadonlySet<string> = new Set(['act_stasis', 'act_qss', 'act_msci']);

export function buyWardOrder(world: MatchWorld, unit: Unit, kind: number): CommandResult {
  return buyItem(unit, WARD_ITEMS[kind]!, buildShopCtx(world), true);
}

/** Whether a dead hero may use an item depends on the item. */
export function itemUseOrder(
  world: MatchWorld,
  unit: Unit,
  command: CastCommand | UseItemCommand,
): CommandResult {
  const slot = inventorySlotOf(command.slot);
  // The eye is no item, but crowd control stops its owner from using it as well.
  const mayCallPioneer = slot === TRINKET_INDEX && unit.alive && mayUseItemActive(unit, undefined);
  if (mayCallPioneer && world.tryConsumePioneerEye(unit)) return accepted();
  const item = slot === TRINKET_INDEX ? unit.trinket : unit.inventory[slot];
  const itemId = item?.itemId ?? '';
  const activeId = getItemDef(itemId)?.active?.id;
  if (unit.alive && activeId && isBusy(unit) && !LAST_RESORTS.has(activeId))
    return holdOrder(world, unit, command);
  const { x, y, targetId } = command;
  const target = { x, y, targetId };
  const result = useItemActive(unit, slot, buildShopCtx(world), target);
  if (result.ok) {
    reportCast(world, unit, slot + FIRST_ITEM_SLOT, itemId, { ...command, ...target });
    if (activeId === 'act_stasis') {
      world.ai.onObservedHeroCast(world, unit, 'stasis', item?.cooldownRemaining ?? 0);
    }
  } else if (result.code === 'E_STATE' && isFreeInTime(world, unit, activeId)) {
    return holdOrder(world, unit, command);
  }
  return result;
}

/** Whether crowd control, and nothing else, prevents the use, and ends while an order may wait. */
function isFreeInTime({ timeSec }: MatchWorld, unit: Unit, activeId: string | undefined): boolean {
  const controlledSec = getRemainingBlockingCcSec(unit, timeSec, (state) =>
    mayUseItemActive(state, activeId),
  );
  return controlledSec > 0 && controlledSec <= ORDER_WAIT_SEC;
}

/** Casts and dashes end soon, so the order can wait. */
function isBusy(unit: Unit): boolean {
  return unit.castState !== null || unit.activeDash !== null;
}
