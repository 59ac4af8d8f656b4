/*
 * Shows the bag below the shop's lists, with its slots and the buttons to sell and undo. On each
 * render, every slot is turned into a record with its item, refund and sell function, which both
 * the right click and the Sell button use. Selling and undoing only send commands through the
 * engine; the slots change when the HUD does. The selection is shared with the rest of the shop
 * through useShop.
 */
import {
  heldIn,
  SlotMarks,
  useBagKeyLabels,
  useSwapByDragging,
} from '#app/battle/hud/action-bar/bag-slots.tsx';
import { Slot } from '#app/battle/hud/action-bar/slot.tsx';
import { useSelf } from '#app/battle/hud/use-hud';
import { selectItem, useShop } from '#app/battle/panels/shop/shop-model';
import type { GameClient } from '#client/game-client/game-client';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { computeItemRefund } from '#core/content/items/purchase-cost';
import { BAG_SLOTS } from '#core/model/items';
import { WireCommandType } from '#shared/wire/wire-enums';
import { Button } from '#ui/controls/button.tsx';
import { isRightClick } from '#ui/controls/right-click';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import styles from './shop.module.css';

/** Shows the hero's items. They can be rearranged and sold, and the last purchase can be undone. */
export function ShopBag({ engine }: { engine: GameClient }) {
  const { say } = useI18n();
  const dragging = useSwapByDragging(engine);
  const keys = useBagKeyLabels();
  const { selectedId, selectedSlot } = useShop();
  const mayUndo = useSelf(({ undoDepth }) => undoDepth > 0);
  // The position in BAG_SLOTS also serves as the slot number in commands and as the index of the
  // key label, so that list must be in slot order. Without a hero there are no slots.
  const slots = (useSelf((self) => BAG_SLOTS.map((slot) => heldIn(self, slot))) ?? []).map((held, slot) => {
    const item = getItemByNumericId(held.numericId);
    // Undefined means that there is nothing to sell. The checks below compare with undefined,
    // since a refund of 0 would still be a valid sale.
    const refund = item?.sellable
      ? computeItemRefund({ itemId: item.id, enchantId: held.enchantId })
      : undefined;
    const sell = () =>
      refund !== undefined && engine.sendCommand({ type: WireCommandType.Sell, invSlot: slot });
    return { slot, held, item, refund, sell, key: keys[slot]! };
  });
  // After a swap or an undo, the slot may hold something else than what the player has selected.
  const selected = slots.find(({ slot, item }) => slot === selectedSlot && item?.id === selectedId);
  return (
    <footer className={styles.bag}>
      {slots.map(({ slot, held, item, refund, sell, key }) => {
        const name = item ? itemName(item) : say(`装备槽 ${key}`, `Slot ${key}`);
        const title =
          refund === undefined
            ? name
            : say(`${name} (拖拽换位 · 右键出售 +${refund}g)`, `${name} (Drag swap · RMB sell +${refund}g)`);
        // Clicking an empty slot leaves the selection as it is. This also handles context menu
        // events that isRightClick does not accept, so that they select instead of selling.
        const select = () => item && selectItem(item.id, slot);
        return (
          <Slot
            key={slot}
            keyLabel={key}
            title={title}
            aria-label={name}
            aria-pressed={slot === selected?.slot}
            onClick={select}
            onContextMenu={(event) => (isRightClick(event) ? sell() : select())}
            {...dragging(slot, Boolean(item))}
          >
            {item && <ItemIcon itemId={item.id} category={item.category} />}
            <SlotMarks slot={slot} held={held} />
          </Slot>
        );
      })}
      <div className={styles.trades}>
        <Button
          size="small"
          variant="cinnabar"
          disabled={selected?.refund === undefined}
          onClick={selected?.sell}
        >
          {say('出售', 'Sell')}
          {selected?.refund !== undefined && ` +${selected.refund}`}
        </Button>
        <Button
          size="small"
          disabled={!mayUndo}
          onClick={() => engine.sendCommand({ type: WireCommandType.Undo })}
        >
          {say('撤销', 'Undo')}
        </Button>
      </div>
    </footer>
  );
}
