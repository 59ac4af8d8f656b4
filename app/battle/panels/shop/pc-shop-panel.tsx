/*
 * Shows the shop window: search and gold on top, categories at the side, and inside it the
 * filters, the lists of items, the bag and the details of one item. PcShopPanel draws the frame
 * and derives the shopper from the HUD; Counter is only rendered once there is one. The controls
 * write to useShop, and Counter builds its groups anew from that state, the shopper and the
 * enemies' items. Details are shown for the selected item or, without a selection, for a suggested
 * purchase.
 */
import { type KeyboardEvent, useEffect, useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useBattle } from '#app/battle/battle-model';
import { heroesOf } from '#app/battle/hud/hero-estimates';
import { HudToasts } from '#app/battle/hud/hud-toasts.tsx';
import { Coins } from '#app/battle/hud/pieces.tsx';
import { useSelf } from '#app/battle/hud/use-hud';
import { ItemDetail } from '#app/battle/panels/shop/item-detail.tsx';
import {
  buildShopItemGroups,
  chooseCounterItems,
  findNextPurchase,
} from '#app/battle/panels/shop/item-groups';
import { isOfferFor, ownedIds, type Shopper } from '#app/battle/panels/shop/purchase-check';
import { ShopBag } from '#app/battle/panels/shop/shop-bag.tsx';
import {
  chooseLayout,
  forgetSelection,
  localShopper,
  toggleTag,
  useShop,
} from '#app/battle/panels/shop/shop-model';
import { SHOP_CATEGORY_TABS, SHOP_LIST_LAYOUTS, SHOP_TAG_FILTERS } from '#app/battle/panels/shop/shop-tables';
import { Ware } from '#app/battle/panels/shop/ware.tsx';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import { useViewport } from '#app/shell/viewport-model';
import { getItemDef } from '#core/catalogs/item-catalog';
import { inventoryFromNumericIds } from '#core/content/items/purchase-cost';
import { findAffordableStep } from '#core/content/items/purchase-rules';
import { TextField } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './shop.module.css';
import wares from './wares.module.css';

/**
 * The shop window with all items, details of the selected one and the hero's bag. Purchases are orders to the
 * match.
 */
export function PcShopPanel({ session, onClose }: BattlePartProps) {
  const { say } = useI18n();
  const isTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  const shopper = useSelf(localShopper);
  // The effect only returns forgetSelection as its cleanup, so the selection is dropped when the
  // window closes, not when it opens. Search, tab, tags and pin stay.
  useEffect(() => forgetSelection, []);
  // The selector creates a new object on each call. useShallow compares its fields instead, so the
  // frame does not render again when something else in the store changes, such as the selection.
  const { search, tab } = useShop(useShallow(({ search, tab }) => ({ search, tab })));
  const hint = isTouch
    ? say('拖动装备栏里的装备可换位', 'Drag items in your bag to move them')
    : say('双击或右键购买', 'Double or right click buys');
  // Only shown outside the shop zone, or while there is no shopper yet.
  const closed = shopper?.isShopLeftForGood
    ? say('阵亡时方可交易', 'You can only shop while dead')
    : say('回到泉水方可交易', 'Go back to the fountain to shop');
  const searchLabel = say('搜索装备', 'Search items');
  return (
    <Window
      title={say('仙坊商店', 'Shop')}
      subtitle={shopper?.inShopZone ? hint : closed}
      size="large"
      flush
      onClose={onClose}
      tools={
        <>
          <TextField
            label={searchLabel}
            placeholder={searchLabel}
            hideLabel
            glyph="search"
            className={styles.search}
            value={search}
            onChange={(search) => useShop.setState({ search })}
          />
          <Gold />
        </>
      }
      rail={
        <Tabs
          rail
          label={say('装备分类', 'Categories')}
          className={styles.rail}
          value={tab}
          onChange={(tab) => useShop.setState({ tab, search: '' })}
          options={SHOP_CATEGORY_TABS.map(({ id, zh, shortZh, en }) => ({
            value: id,
            label: say(isTouch ? shortZh : zh, en),
          }))}
        />
      }
    >
      {isTouch && <HudToasts />}
      {shopper && <Counter session={session} shopper={shopper} />}
    </Window>
  );
}

/**
 * A component of its own, so that the constant changes of the gold render only this number.
 * Rounding down avoids showing gold that the hero does not have yet: 349.9 appears as 349, and an
 * item for 350 still needs 1 more.
 */
function Gold() {
  return <Coins className={styles.gold}>{useSelf(({ gold }) => Math.floor(gold))}</Coins>;
}

function Counter({ session, shopper }: Pick<BattlePartProps, 'session'> & { shopper: Shopper }) {
  const { say } = useI18n();
  const { layout, selectedId, search, tab, tags, pinnedId } = useShop();
  // Reduces the enemies to what chooseCounterItems reads. Until there is a result, the empty list
  // below leads to no counter items.
  const enemies = useSelf(({ team }, hud) =>
    heroesOf(hud).flatMap((hero) =>
      hero.team === team ? [] : { heroId: hero.heroId, items: [...hero.items] },
    ),
  );
  const groups = useMemo(
    () =>
      buildShopItemGroups(
        { search, tab, tags, pinnedId },
        shopper,
        chooseCounterItems(shopper.heroId, enemies ?? []),
      ),
    [search, tab, tags, pinnedId, shopper, enemies],
  );
  // Only a successful trade is passed on, and only to the wares that show its item; after a
  // refusal this is null.
  const trade = useSelf((_, { lastShopFeedback: last }) => (last?.ok ? { ...last } : null));
  // This is an object from the catalog, not a copy. It therefore stays the same when the groups
  // are rebuilt with the same outcome, and the memo below holds.
  const next = findNextPurchase(groups, ownedIds(shopper), isOfferFor(shopper));
  // Not chosen anew as the gold grows: the item must not change just before a click on "Buy".
  const step = useMemo(() => {
    // Read once with getState rather than subscribed to. The shopper does not contain gold either,
    // so a new step is chosen only when the next item or the shopper changes.
    const gold = useBattle.getState().hud?.self?.gold ?? 0;
    const inventory = inventoryFromNumericIds(shopper.items);
    // In the shop zone, the suggestion is a step towards the item that fits the present gold.
    // Elsewhere nothing can be bought at once, so the item itself is shown.
    return next && shopper.inShopZone ? findAffordableStep(next, { gold, buyer: shopper, inventory }) : next;
  }, [next, shopper]);
  // Without a selection, or with an id that the catalog does not know, the details follow the
  // suggestion.
  const selected = getItemDef(selectedId ?? '') ?? step;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps its buttons' keys and clicks from the battle and the browser
    <div className={styles.counter} onKeyDown={keepEnter} onContextMenu={(event) => event.preventDefault()}>
      <Filters />
      <div className={styles.shelves}>
        {groups.map(({ id, labelZh, labelEn, items }) => (
          <section key={id}>
            <Heading>{say(labelZh, labelEn)}</Heading>
            <ul className={wares[layout]}>
              {items.map((item) => (
                <Ware
                  key={item.id}
                  item={item}
                  shopper={shopper}
                  layout={layout}
                  tradeId={trade?.itemId === item.id ? trade.id : undefined}
                />
              ))}
            </ul>
          </section>
        ))}
        {!groups[0]?.items[0] && (
          <p className={text.soft}>
            {search.trim()
              ? say('没有符合的装备，换个词试试', 'Nothing fits. Try another word.')
              : say('没有符合的装备，少选几项属性试试', 'Nothing fits. Try fewer tags.')}
          </p>
        )}
      </div>
      <ShopBag engine={session.client} />
      {selected && <ItemDetail item={selected} shopper={shopper} />}
    </div>
  );
}

/**
 * During a search no tag appears pressed, because a search ignores tags. This fits toggleTag: the
 * first click on a tag then ends the search and leaves that tag chosen, even if it was chosen
 * before, and only the next click removes it.
 */
function Filters() {
  const { say } = useI18n();
  const { search, tags, layout } = useShop();
  return (
    <div className={styles.filters}>
      {SHOP_TAG_FILTERS.map(([tag, zh, en]) => (
        <button
          key={tag}
          type="button"
          aria-pressed={!search.trim() && tags.includes(tag)}
          onClick={() => toggleTag(tag)}
        >
          {say(zh, en)}
        </button>
      ))}
      <span data-tone="jade">
        {SHOP_LIST_LAYOUTS.map(({ id, zh, en, hintZh, hintEn }) => (
          <button
            key={id}
            type="button"
            title={say(hintZh, hintEn)}
            aria-pressed={id === layout}
            onClick={() => chooseLayout(id)}
          >
            {say(zh, en)}
          </button>
        ))}
      </span>
    </div>
  );
}

/** Keeps Enter from opening the chat of the battle. */
function keepEnter(event: KeyboardEvent): void {
  // Only propagation is stopped, not the default action, so Enter still presses the focused
  // button.
  if (event.key === 'Enter') event.stopPropagation();
}
