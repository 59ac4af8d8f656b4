import { memo, useState } from 'react';
import { beastNotesOf } from '#adventure/beast-notes';
import { buyEquipment, sellEquipment, undoTrade } from '#adventure/open-world/actions/equipment';
import { HeroBuild } from '#adventure/open-world/hud/shop/hero-build.tsx';
import { itemActiveText, itemStatText } from '#adventure/open-world/hud/shop/item-stat-text';
import type { WorldPanelProps } from '#adventure/open-world/hud/world-panel.tsx';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { affordableWares, SHOP_SHELVES } from '#adventure/stage/arena/shop-shelves';
import { activitiesById } from '#adventure/world/catalog/activities';
import { RIVAL_KILL } from '#adventure/world/state/activities/battle-royale';
import type { ShopTradeResult } from '#adventure/world/state/progress/item-shop';
import { formatItemEffectLines } from '#catalog/item-texts';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import type { ItemDefinition } from '#core/model/items';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/surfaces/badge.tsx';
import styles from './equipment-shop.module.css';

const BUILD = 'build';
/** One row on a desktop. */
const SHOWN_FIRST = 3;

/** The item shop of a match, with further tabs for skills, spells, runes and builds. */
export function WorldEquipmentShopPanel({ open, snapshot }: WorldPanelProps) {
  const { say } = useI18n();
  const { heroId, items, gold, skillPoints } = snapshot.player;
  const [shelf, setShelf] = useState<number | typeof BUILD>(0);
  const isOpen = open.world.isInShopZone();
  return (
    <Window
      size="large"
      title={say('装备', 'Shop')}
      subtitle={
        isOpen ? undefined : say('回到补给圈内方可交易', 'Trade inside the circle where heroes arrive')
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
              count={open.world.itemStacks[slot]}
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

interface WaresProps {
  open: OpenWorld;
  shelf: number;
  heroId: string;
  gold: number;
  /** The ids of the owned items, as one text. */
  held: string;
  isOpen: boolean;
}

/** Offers are only recalculated if something that affects them has changed. */
const Wares = memo(function Wares({ open, shelf, heroId, gold, held }: WaresProps) {
  const owned = held.split(',');
  const canBuy = (itemId: string) => open.world.quoteMobaEquipment(itemId).ok;
  const first = shelf === 0 ? affordableWares(heroId, canBuy).slice(0, SHOWN_FIRST) : [];
  const wares = new Set([...first, ...SHOP_SHELVES[shelf]!.wares(heroId)]);
  const isShort = [...wares].some(({ cost, id }) => cost > gold && !owned.includes(id));
  return (
    <div className={styles.wares}>
      {isShort && <GoldSource open={open} />}
      {[...wares].map((item) => (
        <ItemCard
          key={item.id}
          item={item}
          quote={open.world.quoteMobaEquipment(item.id)}
          isOwned={owned.includes(item.id)}
          onBuy={() => buyEquipment(open, item.id)}
        />
      ))}
    </div>
  );
});

/** Unlike in a match, beasts drop no gold. */
function GoldSource({ open }: { open: OpenWorld }) {
  const { say } = useI18n();
  const { nameZh, nameEn } = activitiesById.get('battle_royale')!;
  return (
    <p className={styles.source}>
      <span>
        {say(
          `金币来自击败敌方英雄：「${nameZh}」中每胜一人 +${RIVAL_KILL.bounty}G`,
          `Gold is won from other heroes: ${RIVAL_KILL.bounty}G for each one beaten in the ${nameEn}`,
        )}
      </span>
      <Button size="small" variant="jade" onClick={() => open.showPanel('activities')}>
        {say('前往奇遇', 'Activities')}
      </Button>
    </p>
  );
}

interface ItemCardProps {
  item: ItemDefinition;
  quote: ShopTradeResult;
  isOwned: boolean;
  onBuy(): void;
}

function ItemCard({ item, quote, isOwned, onBuy }: ItemCardProps) {
  const { say, translate, zh } = useI18n();
  const { id, name, nameEn = name, cost: listCost, from, active } = item;
  const { ok, cost, reasonZh } = quote;
  const effects = formatItemEffectLines({ ...item, active: undefined }, zh);
  const notes = beastNotesOf(item).map((note) => say(...note));
  const discount = Math.max(0, listCost - cost);
  const offer =
    discount > 0
      ? say(`合成购买 (${cost}G)`, `Upgrade (${formatNumber(cost)}G)`)
      : say(`购买 (${cost}G)`, `Buy (${formatNumber(cost)}G)`);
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
      {[...effects, ...notes].map((line) => (
        <p key={line} className={styles.passive}>
          {line}
        </p>
      ))}
      {active && <p className={styles.active}>{itemActiveText(active.id)}</p>}
      {from.length > 0 && (
        <p className={styles.recipe}>
          {say('合成：', 'From: ')}
          {from.map((part) => itemName(getItemDef(part)!)).join(' + ')}
        </p>
      )}
      <Button size="small" variant={ok ? 'jade' : 'ink'} disabled={!ok} onClick={onBuy}>
        {ok ? offer : translate(reasonZh)}
      </Button>
    </article>
  );
}

interface BagSlotProps {
  slot: number;
  itemId: string | null;
  count: number | undefined;
  refund: number | undefined;
  onSell(): void;
}

function BagSlot({ slot, itemId, count = 1, refund = 0, onSell }: BagSlotProps) {
  const { say } = useI18n();
  const item = getItemDef(itemId ?? '');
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
        {count > 1 && ` ×${count}`}
      </span>
    </button>
  );
}
