/*
 * Lets the player buy, sell and undo, with advice on what to buy next. Clicks only send commands
 * to the client; gold, bag and prices change on screen when a new hero detail comes in. The advice
 * and the chosen shelf both draw their items as Ware buttons, so price and affordability are
 * worked out in one place. The open shelf is the only state kept here.
 */
import { useState } from 'react';
import { describeItem, nameOf, summarizeItem } from '#app/plain-hud/item-words';
import { ItemTile } from '#app/plain-hud/tiles.tsx';
import type { GameClient } from '#client/game-client/game-client';
import { priceForHero } from '#client/game-client/recommended-purchases';
import {
  getItemByNumericId,
  getItemDef,
  getItemNumericId,
  ITEM_CATALOG,
} from '#core/content/catalogs/item-catalog';
import { computeItemRefund } from '#core/content/items/purchase-cost';
import type { ItemDefinition } from '#core/model/items';
import type { HudSnapshot, RecommendedPurchase } from '#shared/view/hud-snapshot';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { WireCommandType } from '#shared/wire/wire-enums';
import { say } from '#ui/language/i18n';

interface ShopProps {
  client: GameClient;
  self: SelfHeroHudDetail;
  snapshot: HudSnapshot;
  onClose: () => void;
}

/**
 * The filter makes a new array, so sorting it leaves the shared catalogue in its order. The order
 * follows the list price, not what the hero would pay after counting owned parts.
 */
const BUYABLE = ITEM_CATALOG.filter((item) => !item.notDirectlyPurchasable).sort(
  (first, second) => first.cost - second.cost,
);
/** Up to here a hero has yet to choose what to start with. */
const STARTING_GOLD = 600;
const BAG_SLOTS = 6;
const MOST_RECOMMENDED = 4;

/** What the hero's build wants next, and everything else by kind. */
export function Shop({ client, self, snapshot, onClose }: ShopProps) {
  // Empty places stay in the array as gaps. They must not be filtered out: the index is the
  // invSlot that a sale sends, and it also finds the enchantment for the refund.
  const bag = self.items.slice(0, BAG_SLOTS).map(getItemByNumericId);
  // With 500 gold and an empty bag the shop opens on starters; with 500 gold and one item, or with
  // 601 gold, it opens on legendaries.
  const isStarting = self.gold <= STARTING_GOLD && !bag.some(Boolean);
  // The first value counts only when the shop is mounted, so buying a starter does not switch the
  // shelf under the player's hand.
  const [category, setCategory] = useState(isStarting ? 'starter' : 'legendary');
  const buy = ({ id }: ItemDefinition): void => {
    // The catalogue knows items by string id, the command carries the numeric one.
    client.sendCommand({ type: WireCommandType.Buy, itemId: getItemNumericId(id) });
  };
  return (
    <section className="shop" aria-label={say('商店', 'Shop')}>
      <header>
        <h2>{say('珍宝阁', 'Treasure house')}</h2>
        <b className="coins">{Math.floor(self.gold)}</b>
        <button
          type="button"
          disabled={self.undoDepth === 0}
          onClick={() => client.sendCommand({ type: WireCommandType.Undo })}
        >
          {say('撤销', 'Undo')}
        </button>
        <button type="button" onClick={onClose} aria-label={say('关闭', 'Close')}>
          ✕
        </button>
      </header>
      {!self.inShopZone && (
        <p className="shop-hint">{say('回到泉水才能购买', 'Return to the fountain to buy')}</p>
      )}
      <h3>{say('推荐', 'Recommended')}</h3>
      <div className="wares">
        {advise(snapshot.recommendedItems, self).map((item) => (
          <Ware key={item.id} item={item} self={self} onBuy={buy} />
        ))}
      </div>
      <nav>
        {CATEGORIES.map((name) => (
          <button type="button" key={name} aria-pressed={name === category} onClick={() => setCategory(name)}>
            {CATEGORY_NAMES.get(name)}
          </button>
        ))}
      </nav>
      <div className="wares">
        {BUYABLE.filter((item) => item.category === category).map((item) => (
          <Ware key={item.id} item={item} self={self} onBuy={buy} />
        ))}
      </div>
      {bag.some((item) => item?.sellable) && <h3>{say('出售', 'Sell')}</h3>}
      <div className="wares">
        {bag.map((item, invSlot) =>
          item?.sellable ? (
            <button
              type="button"
              // biome-ignore lint/suspicious/noArrayIndexKey: the place is the identity
              key={invSlot}
              className="ware"
              onClick={() => client.sendCommand({ type: WireCommandType.Sell, invSlot })}
            >
              <ItemTile numericId={getItemNumericId(item.id)} />
              <span>{nameOf(item)}</span>
              <b>
                +
                {computeItemRefund({
                  itemId: item.id,
                  enchantId: self.itemSlotEnchants?.[invSlot] ?? undefined,
                })}
              </b>
            </button>
          ) : null,
        )}
      </div>
    </section>
  );
}

/** The build's next items; while the first is too dear, also the parts of it that the gold can buy. */
function advise(build: readonly RecommendedPurchase[], self: SelfHeroHudDetail): ItemDefinition[] {
  // The second tier of boots ends all advice on boots; the first tier does not, since its upgrade
  // may still be due.
  const isShod = self.items.some((numericId) => getItemByNumericId(numericId)?.bootTier === 2);
  const isPast = ({ category }: ItemDefinition): boolean =>
    (category === 'starter' && self.level > 1) || (category === 'boots' && isShod);
  // An id without a definition becomes an empty list and drops out, so what follows can count on
  // real items.
  const items = build.flatMap(({ itemId }) => getItemDef(itemId) ?? []).filter((item) => !isPast(item));
  // Walks down the recipe: an owned part gives nothing, an affordable one gives itself, and one
  // too dear is replaced by its own parts. Say 500 gold, an item at 3000 made of A at 1300 and B
  // at 450, and A made of C at 350 and D at 400: the result is C, D, B. Each price is held against
  // the full gold, not against what buying the others would leave.
  const partsOf = (item: ItemDefinition): ItemDefinition[] => {
    if (self.items.includes(getItemNumericId(item.id))) return [];
    if (priceForHero(item, self) <= self.gold) return [item];
    return (item.from ?? []).flatMap((partId) => getItemDef(partId) ?? []).flatMap(partsOf);
  };
  const [next] = items;
  // The goal comes first even when it is too dear, then its parts, then the rest of the build
  // until four are reached. The Set drops the repeat when the goal is affordable and partsOf gives
  // it back.
  return next ? [...new Set([next, ...partsOf(next), ...items])].slice(0, MOST_RECOMMENDED) : [];
}

interface WareProps {
  item: ItemDefinition;
  self: SelfHeroHudDetail;
  onBuy: (item: ItemDefinition) => void;
}

function Ware({ item, self, onBuy }: WareProps) {
  // The hero's own price, used both for the label and for disabling the button, so the two cannot
  // disagree.
  const cost = priceForHero(item, self);
  return (
    <button
      type="button"
      className="ware"
      title={describeItem(item)}
      disabled={self.gold < cost}
      onClick={() => onBuy(item)}
    >
      <ItemTile numericId={getItemNumericId(item.id)} />
      <span>
        {nameOf(item)}
        <small>{summarizeItem(item)}</small>
      </span>
      <b>{cost}</b>
    </button>
  );
}

/**
 * The order here is the order of the tabs. Keys must equal the items' category values, or a tab
 * stays empty; a category left out has no tab.
 */
const CATEGORY_NAMES: ReadonlyMap<string, string> = new Map([
  ['starter', say('出门装', 'Starter')],
  ['boots', say('鞋履', 'Boots')],
  ['legendary', say('神兵', 'Legendary')],
  ['epic', say('中件', 'Epic')],
  ['basic', say('散件', 'Basic')],
  ['enchant', say('附魔', 'Enchants')],
  ['jungle', say('打野', 'Jungle')],
  ['support', say('辅助', 'Support')],
  ['consumable', say('丹药', 'Potions')],
  ['trinket', say('饰品', 'Trinkets')],
]);
const CATEGORIES = [...CATEGORY_NAMES.keys()];
