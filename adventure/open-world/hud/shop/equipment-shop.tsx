/*
 * Shows the wares of one shelf at a time with their current quotes, and turns clicks into trades.
 * Quotes, refunds and the shop zone are read from the world while rendering; the trade actions get
 * the same world object, and no gold or item total is changed here. The chosen shelf is the
 * panel's own state and selects either the build tab or a grid of wares. That grid is memoized, so
 * whatever a quote depends on has to reach it as a prop, even where its code never reads that
 * prop.
 */
import { memo, useRef, useState } from 'react';
import { affordableWares, SHOP_SHELVES } from '#adventure/common/shop-shelves';
import { buyEquipment, sellEquipment, undoTrade } from '#adventure/open-world/actions/equipment';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { HeroBuild } from '#adventure/open-world/hud/shop/hero-build.tsx';
import { ITEM_ACTIVE_LABELS, itemStatText } from '#adventure/open-world/hud/shop/item-stat-text';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { ShopTradeResult } from '#adventure/world/state/progress/item-shop';
import { getItemDef } from '#core/catalogs/item-catalog';
import type { ItemDefinition } from '#core/model/items';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import styles from './equipment-shop.module.css';

/**
 * A text cannot collide with the other tab values, which are the numeric positions in
 * SHOP_SHELVES.
 */
const BUILD = 'build';
/** One row on a desktop. */
const SHOWN_FIRST = 3;

/** The item shop of a match, with further tabs for skills, spells, runes and builds. */
export function WorldEquipmentShopPanel({ open, snapshot }: WorldPanelProps) {
  const { say } = useI18n();
  const { heroId, items, gold, skillPoints } = snapshot.player;
  // Starts on shelf 0, the one that also puts affordable wares in front.
  const [shelf, setShelf] = useState<number | typeof BUILD>(0);
  // Read afresh at each render and not stored. It picks the subtitle here and is handed to the
  // grid, so that crossing the edge of the zone refreshes the quotes.
  const isOpen = open.world.isInShopZone();
  return (
    <Window
      size="large"
      title={say('装备', 'Shop')}
      subtitle={
        isOpen
          ? say(
              '渡劫闯关获胜、大乱斗击败对手可得金币',
              'Win trials, or beat rivals in the Battle Royale, for gold',
            )
          : say('回到补给圈内方可交易', 'Trade inside the circle where heroes arrive')
      }
      tools={
        <Badge tone="gold">{say(`金币 ${Math.floor(gold)}`, `${formatNumber(Math.floor(gold))}G`)}</Badge>
      }
      rail={
        <Tabs<number | typeof BUILD>
          rail
          label={say('货架', 'Shelves')}
          value={shelf}
          onChange={setShelf}
          options={[
            ...SHOP_SHELVES.map(({ label }, value) => ({ value, label: say(label[0], label[1]) })),
            { value: BUILD, label: say('修行', 'Build'), badge: skillPoints },
          ]}
        />
      }
      footer={
        <div className={styles.bag}>
          {[...items.entries()].map(([slot, itemId]) => (
            <BagSlot
              key={slot}
              {...{ slot, itemId }}
              refund={open.world.itemRefunds[slot]}
              onSell={() => sellEquipment(open, slot)}
            />
          ))}
          <Button disabled={!open.world.canUndoMobaEquipment()} onClick={() => undoTrade(open)}>
            {say('撤销', 'Undo')}
          </Button>
        </div>
      }
      onClose={() => open.closePanel()}
    >
      {shelf === BUILD ? (
        <HeroBuild {...{ open, snapshot }} />
      ) : (
        <Wares {...{ open, shelf, heroId, isOpen }} gold={Math.floor(gold)} held={items.join()} />
      )}
    </Window>
  );
}

/**
 * Props that memo compares one by one. Apart from the world object they are plain numbers, texts
 * and a boolean, so equal values from a new snapshot do not cause a redraw.
 */
interface WaresProps {
  open: OpenWorld;
  shelf: number;
  heroId: string;
  /**
   * Whole gold, rounded down by the panel: going from 350.2 to 350.9 changes nothing, reaching 351
   * redraws the offers. The grid itself does not read it.
   */
  gold: number;
  /** The ids of the owned items, as one text. */
  held: string;
  /**
   * Not read by the grid either. It is passed so that entering or leaving the shop zone makes the
   * grid ask for new quotes.
   */
  isOpen: boolean;
}

/** Offers are only recalculated if something that affects them has changed. */
const Wares = memo(function Wares({ open, shelf, heroId, held }: WaresProps) {
  // The item on which the current run of quick clicks began. A ref keeps it across the redraw that
  // a purchase causes, without causing one itself.
  const pressed = useRef('');
  // A purchase may move another item under the pointer, for which the next quick clicks were not meant.
  const buy = (itemId: string, clicks: number) => {
    // The browser counts quick clicks as 1, 2, 3, and reports 0 for a press by keyboard, so both 0
    // and 1 start a new run. If click 1 buys A and click 2 lands on B, the ref still holds A and B
    // is not bought; a second click on A buys again.
    if (clicks <= 1) pressed.current = itemId;
    if (itemId === pressed.current) buyEquipment(open, itemId);
  };
  // Joining writes an empty slot as an empty text, so the list keeps one entry per slot.
  const owned = held.split(',');
  const canBuy = (itemId: string) => open.world.quoteMobaEquipment(itemId).ok;
  // Only the first shelf gets this extra row, with at most three wares that the world would sell
  // right now.
  const first = shelf === 0 ? affordableWares(heroId, canBuy).slice(0, SHOWN_FIRST) : [];
  // A set keeps the order of insertion, so affordable wares stay in front. It compares objects by
  // identity: a ware in both lists appears once if both hold the same definition object.
  const wares = new Set([...first, ...SHOP_SHELVES[shelf]!.wares(heroId)]);
  return (
    <div className={styles.wares}>
      {[...wares].map((item) => (
        <ItemCard
          key={item.id}
          item={item}
          quote={open.world.quoteMobaEquipment(item.id)}
          isOwned={owned.includes(item.id)}
          onBuy={(clicks) => buy(item.id, clicks)}
        />
      ))}
    </div>
  );
});

/**
 * The card decides nothing about the trade: the quote says whether it is possible, at what price,
 * or why not.
 */
interface ItemCardProps {
  item: ItemDefinition;
  quote: ShopTradeResult;
  isOwned: boolean;
  /** Called with the number of clicks in quick succession. */
  onBuy(clicks: number): void;
}

function ItemCard({ item, quote, isOwned, onBuy }: ItemCardProps) {
  const { say, translate } = useI18n();
  // An item without an English name shows its main name in both languages.
  const { id, name, nameEn = name, cost: listCost, from, active } = item;
  const { ok, cost, reasonZh } = quote;
  // Stays undefined for an item without an active, and for an active that has no label; the card
  // then leaves that line out.
  const activeLabel = active && ITEM_ACTIVE_LABELS.get(active.id);
  // What the owned parts save. With a list price of 3000 and a quote of 1800 it is 1200, and the
  // button offers an upgrade for 1800. A quote at or above the list price gives 0, which turns the
  // offer into a plain purchase.
  const discount = Math.max(0, listCost - cost);
  const offer =
    discount > 0
      ? say(`合成购买 (${cost}G)`, `Upgrade (${formatNumber(cost)}G)`)
      : say(`购买 (${cost}G)`, `Buy (${formatNumber(cost)}G)`);
  // Owned takes precedence over the quote in the look, but not on the button, which depends on the
  // quote alone. An owned item can thus be bought again if the world agrees.
  return (
    <article className={styles.ware} data-look={isOwned ? 'owned' : ok ? 'offered' : 'refused'}>
      <header>
        <ItemIcon itemId={id} size={44} />
        <div>
          <h3>
            {say(name, nameEn)} {isOwned && <em>✓{say('已持', 'Owned')}</em>}
          </h3>
          <p className={styles.price}>
            {say(`${cost}`, formatNumber(cost))}G {discount > 0 && <s>(-{discount})</s>}
          </p>
        </div>
      </header>
      <p>{itemStatText(item)}</p>
      {activeLabel && <p className={styles.active}>{say(...activeLabel)}</p>}
      {from.length > 0 && (
        <p className={styles.recipe}>
          {say('合成：', 'From: ')}
          {from.map((part) => itemName(getItemDef(part)!)).join(' + ')}
        </p>
      )}
      <Button
        size="small"
        variant={ok ? 'jade' : 'ink'}
        disabled={!ok}
        onClick={({ detail }) => onBuy(detail)}
      >
        {ok ? offer : translate(reasonZh)}
      </Button>
    </article>
  );
}

interface BagSlotProps {
  slot: number;
  itemId: string | null;
  refund: number | undefined;
  onSell(): void;
}

/**
 * Draws one slot of the bag. A missing refund counts as 0, which selects the title for items that
 * can't be sold.
 */
function BagSlot({ slot, itemId, refund = 0, onSell }: BagSlotProps) {
  const { say } = useI18n();
  // An empty slot and an id without a definition take the same path: a disabled button without an
  // icon.
  const item = getItemDef(itemId ?? '');
  // Slots count from 0 in the world and from 1 for the player, so slot 0 is shown as place 1.
  const place = slot + 1;
  if (!item)
    return (
      <button type="button" disabled title={say(`空槽位 ${place}`, `Empty slot ${place}`)}>
        {say('空栏位', 'Empty')}
      </button>
    );
  const name = itemName(item);
  return (
    <button
      type="button"
      title={
        refund > 0
          ? say(`${name} · 点击出售 +${refund}G`, `Sell ${name} for ${formatNumber(refund)}G`)
          : say(`${name} · 不可出售`, `${name} can't be sold`)
      }
      onClick={onSell}
    >
      <ItemIcon itemId={item.id} size={32} />
      <span>
        <i>[{place}]</i> {item.active && <em>{say('主动', 'Active')}</em>} {name}
      </span>
    </button>
  );
}
