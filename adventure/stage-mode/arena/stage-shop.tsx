/*
 * The shop window of a stage run: shelves, the wares of the open shelf, details of one item, and
 * the bag with its trade buttons. Prices, refunds and permission to trade come from the shop
 * adapter, and every purchase, sale or undo goes back to it as an order. The window itself holds
 * just the open shelf, the picked item and whether a trade has been made. The shown item is worked
 * out anew on each render, so it follows the bag and the gold.
 */
import { useState } from 'react';
import { beastNotesOf } from '#adventure/common/beast-notes';
import { nextPurchase, SHOP_SHELVES } from '#adventure/common/shop-shelves';
import type { ShopOrder } from '#adventure/stage/run/input-trace';
import type { ShopAdapter } from '#adventure/stage/run/shop-adapter';
import { formatItemEffectLines, formatItemStatLines } from '#catalog/item-texts';
import { getItemDef } from '#core/catalogs/item-catalog';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Tabs } from '#ui/controls/tabs.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import styles from './stage-shop.module.css';

interface StageShopProps {
  heroId: string;
  shop: ShopAdapter;
  onClose(): void;
}

/** The run continues while the shop is open, except inside the supply circle. */
export function StageShop({ heroId, shop, onClose }: StageShopProps) {
  const { say, translate, zh } = useI18n();
  const [shelf, setShelf] = useState(0);
  /** Until then, the last message is about an item that was used in the fight. */
  const [hasTraded, setTraded] = useState(false);
  // A pick from the bag carries its slot and offers a sale. A pick from the shelf has none and
  // offers a purchase.
  const [picked, setPicked] = useState<{ itemId: string; bagSlot?: number }>();
  const shelved = SHOP_SHELVES[shelf]!.wares(heroId);
  // Judged by the open shelf, the items already held and what can be bought right now, so the
  // suggestion may change after each trade.
  const nextId = nextPurchase(
    shelved.map(({ id }) => id),
    shop.items,
    (id) => shop.quote(id).canBuy,
  );
  const next = getItemDef(nextId ?? '');
  // The suggestion can be an item that isn't on this shelf, such as a part of one. It is then put
  // in front, so that it can be seen and picked.
  const wares = !next || shelved.includes(next) ? shelved : [next, ...shelved];
  const missing = shelved.find(({ id }) => !shop.items.includes(id));
  // The player's pick comes first, then the suggestion, then the first ware not in the bag. If the
  // bag holds the whole shelf, the first ware is shown, so there is an item to display as long as
  // the shelf isn't empty.
  const item = getItemDef(picked?.itemId ?? '') ?? next ?? missing ?? wares[0]!;
  // The slot counts only while it still holds the picked item. After slot 2 is sold and empty,
  // this becomes undefined and the same item is offered for purchase instead. Without it, the sell
  // button could act on whatever had moved into the slot.
  const bagSlot = shop.items[picked?.bagSlot ?? -1] === item.id ? picked?.bagSlot : undefined;
  // Stays 0 when no bag slot is selected or the slot has no refund. The sell button is then
  // disabled.
  const refund = shop.itemRefunds[bagSlot ?? -1] ?? 0;
  const quote = shop.quote(item.id);
  const parts = item.from.map((id) => itemName(getItemDef(id)!)).join(' + ');
  const trade = (order: ShopOrder) => {
    // From now on the message of the shop refers to a trade made in this window and may be shown.
    setTraded(true);
    shop.trade(order);
  };
  const buy = () => trade({ buyItemId: item.id });

  // Without a pick, buying changes the suggestion, and a quick second click would hit a different
  // item. That is why the handler is wrapped in onFirstClick in that case. A picked item stays the
  // same after the purchase, so repeated clicks may buy it again.
  const bag = (
    <div className={styles.bag}>
      {[...shop.items.entries()].map(([slot, itemId]) => (
        <Card
          key={slot}
          disabled={!itemId}
          selected={slot === bagSlot}
          aria-label={`${say('行囊', 'Bag')} ${slot + 1}`}
          onClick={() => itemId && setPicked({ itemId, bagSlot: slot })}
        >
          {itemId && <ItemIcon itemId={itemId} />}
          {shop.itemStacks[slot]! > 1 && <small>{shop.itemStacks[slot]}</small>}
        </Card>
      ))}
      <Button disabled={!shop.canUndo} onClick={() => trade({ undoPurchase: true })}>
        {say('撤销', 'Undo')}
      </Button>
      {bagSlot === undefined ? (
        <Button variant="gold" disabled={!quote.canBuy} onClick={picked ? buy : onFirstClick(buy)}>
          {say('购买', 'Buy')} {quote.cost}
        </Button>
      ) : (
        <Button
          variant="cinnabar"
          disabled={!shop.shopZone || refund === 0}
          onClick={() => trade({ sellItemSlot: bagSlot })}
        >
          {refund > 0 ? `${say('出售', 'Sell')} +${refund}` : say('不可出售', "Can't be sold")}
        </Button>
      )}
    </div>
  );
  // The line under the item's name gives the reason for a refusal if it can't be bought. If it
  // can, or if a bag slot is selected, the line holds the shop's message, but not before the first
  // trade.
  return (
    <Window
      size="large"
      title={say('补给', 'Supplies')}
      subtitle={
        shop.shopZone
          ? undefined
          : say('回到起点的补给圈内方可交易', 'Trade inside the circle where you began')
      }
      tools={
        <Badge tone="gold">
          {say(`金币 ${Math.floor(shop.gold)}`, `${formatNumber(Math.floor(shop.gold))} gold`)}
        </Badge>
      }
      rail={
        <Tabs
          rail
          label={say('货架', 'Shelves')}
          value={shelf}
          onChange={setShelf}
          options={SHOP_SHELVES.map(({ label: [zhLabel, enLabel] }, value) => ({
            value,
            label: say(zhLabel, enLabel),
          }))}
        />
      }
      footer={bag}
      onClose={onClose}
    >
      <div className={styles.shop}>
        <div className={styles.wares}>
          {wares.map((ware) => {
            // The price is marked as dear by comparing it with the gold alone. A ware can
            // therefore look affordable and still be refused for another reason, which the details
            // show once it is picked.
            const { cost } = shop.quote(ware.id);
            return (
              <Card
                key={ware.id}
                selected={ware === item && bagSlot === undefined}
                aria-label={itemName(ware)}
                onClick={() => setPicked({ itemId: ware.id })}
              >
                <ItemIcon itemId={ware.id} size={44} />
                <span data-dear={cost > shop.gold}>{cost}</span>
              </Card>
            );
          })}
        </div>
        <aside>
          <h3>{itemName(item)}</h3>
          <p className={styles.refusal}>
            {translate(
              quote.canBuy || bagSlot !== undefined ? (hasTraded && shop.message) || '' : quote.reasonZh,
            )}
          </p>
          {[
            ...formatItemStatLines(item, zh),
            ...formatItemEffectLines(item, zh),
            parts && say(`合成：${parts}`, `From: ${parts}`),
            ...beastNotesOf(item).map((note) => say(...note)),
          ].map((line) => line && <p key={line}>{line}</p>)}
        </aside>
      </div>
    </Window>
  );
}
