/*
 * Draws one item of the shop and turns pointer input into selecting or buying. The price comes
 * from the shopper's quote and is compared with the hero's gold inside a selector, which keeps
 * changes of gold from redrawing the list. Selection and pin are read from the shop store, and
 * purchases go through attemptPurchase. The handlers, the offer and the two text helpers are
 * exported for use outside the list.
 */
import { type MouseEvent, memo, useMemo } from 'react';
import { useSelf } from '#app/battle/hud/use-hud';
import { ownedIds, quoteFor, type Shopper } from '#app/battle/panels/shop/purchase-check';
import { attemptPurchase, selectItem, useShop } from '#app/battle/panels/shop/shop-model';
import { CARD_TONES, ITEM_CATEGORY_BADGES, type ShopListLayout } from '#app/battle/panels/shop/shop-tables';
import { formatItemStatLines } from '#catalog/item-texts';
import type { ItemDefinition } from '#core/model/items';
import { Button } from '#ui/controls/button.tsx';
import { isRightClick } from '#ui/controls/right-click';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { say } from '#ui/language/i18n';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import text from '#ui/theme/text.module.css';
import styles from './wares.module.css';

/** Event handlers for an item: a click or long press selects it, a double click or right click buys it. */
export function wareHandlers(item: ItemDefinition) {
  return {
    onClick: () => selectItem(item.id),
    // The browser sends the clicks before the double click, so the item is already selected when
    // it is bought.
    onDoubleClick: () => attemptPurchase(item),
    onContextMenu: (event: MouseEvent) => {
      // Keeps the browser's own menu from opening over the shop.
      event.preventDefault();
      // A long press on a touch screen raises the same event as a right click. Without this check,
      // holding a finger on an item would buy it.
      if (isRightClick(event)) attemptPurchase(item);
      else selectItem(item.id);
    },
  };
}

/**
 * Price of an item for this shopper, and whether the hero can pay it. An infinite cost stands for
 * an item that cannot be bought yet: no amount of gold reaches it, and it is not shown as
 * discounted.
 */
export function useOffer(item: ItemDefinition, shopper: Shopper) {
  const { effectiveCost: cost, discount } = useMemo(() => quoteFor(item, shopper), [item, shopper]);
  // The selector returns a boolean, not the gold. At a cost of 350, going from 100 to 340 gold
  // changes nothing here, while 350 flips the result. Without a hero, the item counts as not
  // affordable.
  const isAffordable = useSelf(({ gold }) => gold >= cost) ?? false;
  return { cost, isAffordable, isDiscounted: discount > 0 && Number.isFinite(cost) };
}

interface WareProps {
  item: ItemDefinition;
  shopper: Shopper;
  layout: ShopListLayout;
  /** Id of the purchase or sale that this item was part of a moment ago. */
  tradeId: number | undefined;
}

/** One item in the shop. Redrawn only when it becomes affordable, not whenever gold changes. */
export const Ware = memo(function Ware({ item, shopper, layout, tradeId }: WareProps) {
  const { zh } = useI18n();
  const { cost, isAffordable, isDiscounted } = useOffer(item, shopper);
  const isSelected = useShop(({ selectedId }) => selectedId === item.id);
  const isPinned = useShop(({ pinnedId }) => pinnedId === item.id);
  // Counts copies, not stacks: two of the same component in the bag give 2 and are shown as ×2.
  const count = ownedIds(shopper).filter((id) => id === item.id).length;
  // Trinkets and enchants are worn instead of carried, so they get a word in place of a price and
  // no buy button.
  const isWorn = count > 0 && (item.category === 'trinket' || item.category === 'enchant');
  // Looks at gold and place alone. Other obstacles, such as a full bag, do not dim the item.
  const isOnOffer = isAffordable && shopper.inShopZone;
  const price = priceLabel(item, cost, isWorn);
  const category = ITEM_CATEGORY_BADGES[item.category];
  const stats = formatItemStatLines(item, zh);
  const isRow = layout === 'list';
  // The buy button lies beside the face button, not inside it, so its click does not reach the
  // handlers there and the item has to be selected here.
  const buy = (): void => {
    selectItem(item.id);
    attemptPurchase(item);
  };
  // Owned wins over offered, so an item in the bag keeps its mark even when another could be
  // bought. The flash is keyed by the trade id: a new trade replaces the element, which starts its
  // animation again, where a mere update would leave it finished.
  return (
    <li
      className={styles.ware}
      data-tone={CARD_TONES[item.category] ?? 'plain'}
      data-state={count > 0 ? 'owned' : isOnOffer ? 'offered' : 'dim'}
    >
      <button
        type="button"
        className={styles.face}
        aria-pressed={isSelected}
        title={
          layout === 'icons' ? [`${itemName(item)} (${price})`, ...stats.slice(0, 3)].join(' · ') : undefined
        }
        {...wareHandlers(item)}
      >
        <span className={styles.icon}>
          <ItemIcon itemId={item.id} category={item.category} />
          {item.active && <b className={styles.active}>{say('主', 'A')}</b>}
          {count > 0 && !isRow && <b className={styles.owned}>{count > 1 ? `×${count}` : '✓'}</b>}
          {isPinned && count === 0 && <LineGlyphIcon name="star" className={styles.pin} />}
        </span>
        <span className={styles.name}>
          <span className={text.oneLine}>{itemName(item)}</span>
          {isRow && <Badge tone={category.tone}>{say(category.zh, category.en)}</Badge>}
          {isRow && count > 0 && (
            <Badge tone="jade">{count > 1 ? `×${count}` : say('已拥有', 'Owned')}</Badge>
          )}
          {isRow && item.tacticalDescZh && <small className={text.oneLine}>· {tacticalDesc(item)}</small>}
        </span>
        {isRow && (
          <span className={styles.stats}>
            {stats.slice(0, 4).map((line) => (
              <span key={line}>{line}</span>
            ))}
          </span>
        )}
        <span className={styles.price} data-tone={isWorn ? 'jade' : isAffordable ? 'gold' : 'plain'}>
          {price}
          {isDiscounted && layout !== 'icons' && <s>{item.cost}</s>}
        </span>
      </button>
      {isRow && isOnOffer && !isWorn && (
        <Button size="small" variant="jade" onClick={buy}>
          {say('购买', 'Buy')}
        </Button>
      )}
      {tradeId !== undefined && <i key={tradeId} className={styles.flash} />}
    </li>
  );
});

/**
 * Falls back to the Chinese text in English if the item has no translation.
 */
export function tacticalDesc({ tacticalDescZh, tacticalDescEn }: ItemDefinition): string | undefined {
  return say(tacticalDescZh, tacticalDescEn ?? tacticalDescZh);
}

/**
 * Being worn comes before the cost. An infinite cost is explained as the missing boots that an
 * enchant needs.
 */
export function priceLabel({ category }: ItemDefinition, cost: number, isWorn = false): string {
  if (isWorn) return category === 'enchant' ? say('已附魔', 'Active') : say('佩戴中', 'Equipped');
  return Number.isFinite(cost) ? String(cost) : say('需二级鞋', 'Need T2');
}
