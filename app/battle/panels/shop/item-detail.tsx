/*
 * Shows everything about one item of the shop: its price, build tree, stats, passives, active
 * ability and the button to buy it. The owned items of the shopper mark the parts of the tree that
 * are already there, and the gold of the player's hero decides what the button says. Pinning and
 * buying go through the shop model, which also holds the selected and the pinned item. The
 * component itself keeps no state, so it can be given another item at any time.
 */
import { Coins } from '#app/battle/hud/pieces.tsx';
import { useSelf } from '#app/battle/hud/use-hud';
import { type BuildTreeNode, markOwnedBuildTree, passivesOf } from '#app/battle/panels/shop/item-groups';
import { checkItemPurchase, ownedIds, type Shopper } from '#app/battle/panels/shop/purchase-check';
import { attemptPurchase, togglePin, useShop } from '#app/battle/panels/shop/shop-model';
import { ITEM_CATEGORY_BADGES } from '#app/battle/panels/shop/shop-tables';
import { priceLabel, tacticalDesc, useOffer, wareHandlers } from '#app/battle/panels/shop/ware.tsx';
import { formatItemStatLines } from '#catalog/item-texts';
import { ITEM_ACTIVES } from '#core/catalogs/item-catalog';
import type { ItemActive, ItemDefinition } from '#core/model/items';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import styles from './item-detail.module.css';

interface DetailProps {
  item: ItemDefinition;
  shopper: Shopper;
}

export function ItemDetail({ item, shopper }: DetailProps) {
  const { say, zh } = useI18n();
  // At most one item is pinned, because the shop model holds a single id.
  const isPinned = useShop(({ pinnedId }) => pinnedId === item.id);
  const category = ITEM_CATEGORY_BADGES[item.category];
  return (
    <aside className={styles.detail}>
      <header>
        <span className={styles.icon}>
          <ItemIcon itemId={item.id} category={item.category} />
        </span>
        <div>
          <h3>{itemName(item)}</h3>
          <Coins>{item.cost}</Coins> <Badge tone={category.tone}>{say(category.zh, category.en)}</Badge>
        </div>
        <IconButton
          glyph="star"
          label={say('锁定为预购目标', 'Pin as target')}
          aria-pressed={isPinned}
          onClick={() => togglePin(item.id)}
        />
      </header>
      <div className={styles.words}>
        <ul className={styles.tree} aria-label={say('合成路线', 'Build tree')}>
          <TreeNode node={markOwnedBuildTree(ownedIds(shopper), item)} shopper={shopper} />
        </ul>
        <p className={styles.stats}>
          {formatItemStatLines(item, zh).map((line) => (
            <span key={line}>{line}</span>
          ))}
        </p>
        {passivesOf(item).map(({ nameZh, nameEn, descZh, descEn, unique }) => (
          <p key={nameZh}>
            <b>
              {say(
                `【${unique ? '唯一' : ''}被动·${nameZh}】`,
                `[${unique ? 'Unique' : 'Passive'} · ${nameEn}] `,
              )}
            </b>
            {say(descZh, descEn)}
          </p>
        ))}
        {item.active && <ActiveBlock active={item.active} />}
        <p className={text.faint}>{tacticalDesc(item)}</p>
      </div>
      <BuyButton item={item} shopper={shopper} />
    </aside>
  );
}

/**
 * Describes the active ability from two sources: the item has its own values, such as cooldown and
 * range, while names and description come from the shared catalog of actives.
 */
function ActiveBlock({ active }: { active: ItemActive }) {
  const { say } = useI18n();
  const info = ITEM_ACTIVES.get(active.id);
  // An active without a catalog entry has no name or text to show, so the whole block is left out.
  if (!info) return null;
  // An entry that doesn't apply is false, zero, undefined or empty, and the drawing below skips
  // it. A cooldown of 60 that can be shortened reads `60s CDR` in English, and a range of zero
  // gives no chip.
  const chips = [
    active.cooldown > 0 && `${active.cooldown}s ${active.affectedByCdr ? say('享冷缩', 'CDR') : ''}`,
    active.range && `${say('射程', 'Range')} ${active.range}`,
    active.usableWhileDead && say('阵亡可用', 'Usable Dead'),
    (info.usableWhileCc ?? 'none') !== 'none' && say('受控可用', 'Usable CCed'),
  ];
  return (
    <div>
      <p className={styles.chips}>
        <b>{say(`【主动·${info.nameZh}】`, `[Active · ${info.nameEn}]`)}</b>
        {chips.map((chip) =>
          chip ? (
            <Badge key={chip} tone="jade">
              {chip}
            </Badge>
          ) : null,
        )}
      </p>
      {say(info.descZh, info.descEn)}
    </div>
  );
}

/**
 * Draws an item and, nested below it, the parts it is built from. The function calls itself for
 * each part and ends at items without parts.
 */
function TreeNode({ node: { item, isOwned, parts }, shopper }: { node: BuildTreeNode; shopper: Shopper }) {
  const { say } = useI18n();
  // Each node is a component of its own, so this hook can run once per item, whatever the size of
  // the tree.
  const { cost, isAffordable } = useOffer(item, shopper);
  // Owned comes before affordable: an owned part is marked as such and shows no price, even if the
  // player could pay for another one.
  return (
    <li>
      <button
        type="button"
        title={itemName(item)}
        data-tone={isOwned ? 'jade' : isAffordable ? 'gold' : 'plain'}
        {...wareHandlers(item)}
      >
        <ItemIcon itemId={item.id} category={item.category} size={30} />
        {isOwned && <i>✓</i>}
        <span className={text.oneLine}>{itemName(item)}</span>
        <b className={text.oneLine}>{isOwned ? say('已拥有', 'Owned') : priceLabel(item, cost)}</b>
      </button>
      {parts.length > 0 && (
        <ul>
          {parts.map((part) => (
            <TreeNode key={part.key} node={part} shopper={shopper} />
          ))}
        </ul>
      )}
    </li>
  );
}

/**
 * Always enabled, because a refusal explains the reason. Clicking again on an item that the shop proposes buys it once,
 * however late the match answers.
 */
function BuyButton({ item, shopper }: DetailProps) {
  const { say } = useI18n();
  // The check runs on the current gold of the hero, so the button changes as gold comes in. It may
  // have no result, hence the `?.` below, and the button then has the plain `ink` look.
  const check = useSelf(({ gold }) => checkItemPurchase(item, shopper, gold));
  // Tells an item that the player selected from one that the shop merely proposes. Only the
  // proposed one needs protection from a second click, because the proposal can change after a
  // purchase.
  const isChosen = useShop(({ selectedId }) => selectedId === item.id);
  // The label is the reason given by the check, whether it allows or refuses the purchase. For a
  // selected item each click is a new attempt, so several of the same item can be asked for in a
  // row.
  return (
    <Button
      variant={check?.ok ? 'gold' : 'ink'}
      className={styles.buy}
      onClick={isChosen ? () => attemptPurchase(item) : onFirstClick(() => attemptPurchase(item, true))}
    >
      {say(check?.reasonZh, check?.reasonEn)}
    </Button>
  );
}
