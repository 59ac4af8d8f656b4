import { type DragEvent, type PointerEvent, type SyntheticEvent, useRef } from 'react';
import { useHud } from '#app/battle/hud/use-hud';
import { useSettings } from '#app/settings/settings-model';
import type { GameClient } from '#client/game-client/game-client';
import { itemSlotKeys } from '#shared/input/key-actions';
import { formatKeyCodeLabel, resolveKeybinds } from '#shared/input/keybinds';
import type { ItemSlotBadge } from '#shared/view/hud-buffs';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { WireCommandType } from '#shared/wire/wire-enums';
import { useI18n } from '#ui/language/use-i18n';
import styles from './bag.module.css';

/* Shared by the item slots of the action bar and of the shop. */

export interface HeldItem {
  numericId: number;
  badge: ItemSlotBadge | undefined;
  enchantId: string | undefined;
}

export function heldIn(
  { items, itemSlotBadges, itemSlotEnchants }: SelfHeroHudDetail,
  slot: number,
): HeldItem {
  const badge = itemSlotBadges?.[slot];
  return {
    numericId: items[slot] ?? 0,
    badge: badge ? { ...badge } : undefined,
    enchantId: itemSlotEnchants?.[slot] ?? undefined,
  };
}

/** The keys that use the items of the six slots. */
export function useBagKeyLabels(): string[] {
  return itemSlotKeys(resolveKeybinds(useSettings((state) => state.keybinds))).map(formatKeyCodeLabel);
}

/** Returns the props of a slot that let the player drag an item onto another slot to swap them. */
export function useSwapByDragging(engine: GameClient) {
  const source = useRef<number>(undefined);
  const forget = (): void => {
    source.current = undefined;
  };
  const swap = (slotA: number, slotB: number): void => {
    if (slotA !== slotB) engine.sendCommand({ type: WireCommandType.SwapItem, slotA, slotB });
  };
  return (slot: number, isFilled: boolean) => ({
    'data-bag-slot': slot,
    draggable: isFilled,
    // Many phones drag nothing for a finger, so its path is followed here.
    style: { touchAction: 'none' },
    onPointerUp: ({ pointerType, clientX, clientY }: PointerEvent) => {
      const under = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-bag-slot]');
      if (pointerType === 'touch' && isFilled && under) swap(slot, Number(under.dataset.bagSlot));
    },
    // The surrounding panel cancels the default action of presses, which would also prevent dragging.
    onMouseDown: (event: SyntheticEvent) => event.stopPropagation(),
    onMouseUp: (event: SyntheticEvent<HTMLElement>) => event.currentTarget.blur(),
    onDragStart: (event: DragEvent<HTMLElement>) => {
      source.current = slot;
      event.dataTransfer.setData('text/plain', String(slot));
      event.currentTarget.blur();
    },
    onDragOver: (event: DragEvent) => source.current !== undefined && event.preventDefault(),
    onDrop: (event: DragEvent) => {
      event.preventDefault();
      if (source.current !== undefined) swap(source.current, slot);
      forget();
    },
    onDragEnd: forget,
  });
}

/** Shown on top of an item: its enchantment, its counter, and a flash after it was bought or swapped. */
export function SlotMarks({ slot, held: { badge, enchantId } }: { slot: number; held: HeldItem }) {
  const { say } = useI18n();
  const tradeId = useHud(({ lastShopFeedback: trade }) =>
    trade?.ok && trade.slotIndex === slot ? trade.id : undefined,
  );
  const tone =
    badge?.kind === 'tear' ? 'azure' : badge?.kind === 'energize' && badge.value >= 100 ? 'gold' : 'jade';
  return (
    <>
      {enchantId && <b className={styles.enchant}>{say('附', 'E')}</b>}
      {badge && (
        <b className={styles.counter} data-tone={tone}>
          {badge.value}
        </b>
      )}
      {tradeId !== undefined && <i key={tradeId} className={styles.flash} />}
    </>
  );
}
