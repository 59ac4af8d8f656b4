/*
 * Shows the products sold for currencies, with a filter for the currency and a shortcut to ways of
 * earning more. Filter and tab live in the store model: a click calls `model.go`, the store
 * changes, and `filteredProducts` yields the new list. Each `ProductCard` reads wallet, purchase
 * counts and running action from that same store, and passes a purchase to the model.
 */
import { useStore } from 'zustand';
import { currencyDisplayName, productIconId, purchaseLimitLabel } from '#app/economy/currency-labels';
import { CurrencyGlyph } from '#app/economy/currency-marks.tsx';
import { choicePackWarning } from '#app/economy/gift-claims';
import type { ShopProduct } from '#shared/account-api/store';
import { formatRewardLabel } from '#shared/economy/reward-grants';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './store.module.css';
import { filteredProducts, lendsNothingNew } from './store-entries';
import type { StoreModel } from './store-model';
import { toVideos } from './store-state';

/** Shows items and packs that are sold for currencies. */
export function CurrencyStoreGrid({ model }: { model: StoreModel }) {
  const { say } = useI18n();
  const state = useStore(model.store);
  // Apart from 'all', the values are currency ids as used in product prices, not the names shown
  // to players: 'spirit_stone' is labelled gold and 'jade' diamonds.
  const filters = [
    { value: 'all', label: say('全部货币', 'All') },
    { value: 'spirit_stone', label: say('金币可购', 'Gold') },
    { value: 'jade', label: say('钻石可购', 'Diamonds') },
    { value: 'coupon', label: say('点券可购', 'Vouchers') },
  ] as const;
  // The list is keyed by `goods`, so a change of goods builds a new list instead of reusing the
  // old one with its state. A change of the currency filter keeps it. The shortcut leads to the
  // videos if there are any, otherwise to the other free rewards.
  return (
    <>
      <div className={styles.bar}>
        <Segmented
          label={say('货币', 'Currency')}
          options={filters}
          value={state.priceFilter}
          onChange={(priceFilter) => model.go({ priceFilter })}
        />
        {state.hasVideos ? (
          <Button size="small" variant="quiet" onClick={() => model.go(toVideos())}>
            {say('缺货币？看广告免费领点券/钻石/金币', 'Need Currency? Watch Free Ads')}
          </Button>
        ) : (
          <Button size="small" variant="quiet" onClick={() => model.go({ tab: 'welfare', rewards: 'earn' })}>
            {say('缺货币？免费领点券/钻石/金币', 'Need Currency? Earn It Free')}
          </Button>
        )}
      </div>
      <List
        key={state.goods}
        items={filteredProducts(state)}
        keyOf={({ id }) => id}
        empty={<NoMatch />}
        className={styles.products}
      >
        {(product) => <ProductCard {...{ model, product }} />}
      </List>
    </>
  );
}

/**
 * Exported so that other store lists can show the same text when a filter leaves nothing.
 */
export function NoMatch() {
  const { say } = useI18n();
  return <Empty glyph="search" title={say('当前筛选条件下暂无上架商品', 'No items match current filter')} />;
}

function ProductCard({ model, product }: { model: StoreModel; product: ShopProduct }) {
  const { say, translate, zh } = useI18n();
  // The whole state is read, not a part of it, because `lendsNothingNew` needs it too. So each
  // card is drawn again on any change in the store.
  const state = useStore(model.store);
  const { wallet, limits, busyActionId } = state;
  const { id, price, limit } = product;
  const name = translate(product.name);
  // A product without a recorded purchase counts as bought 0 times.
  const bought = limits[id]?.bought ?? 0;
  // A product without a limit can't sell out. With a limit of 3, it is still offered at 2 bought
  // and sold out at 3.
  const isSoldOut = limit !== undefined && bought >= limit.count;
  const isOwned = lendsNothingNew(product, state);
  // The exact amount is enough: a balance of 100 buys a product for 100. A currency missing from
  // the wallet counts as 0.
  const isAffordable = (wallet[price.currency] ?? 0) >= price.amount;
  const isOffered = !isSoldOut && !isOwned;
  // Returning an empty array makes `flatMap` drop grants that are not items, so the pack warning
  // gets item ids alone.
  const itemIds = product.grants.flatMap((grant) => (grant.type === 'item' ? grant.id : []));
  // The first reason that applies is shown. Sold out and owned come first because they hold
  // whatever the balance is; a lack of money is mentioned last.
  const buttonText = () => {
    if (isSoldOut) return say('已售罄', 'Sold Out');
    if (isOwned) return say('已拥有', 'Owned');
    if (busyActionId === `prod:${id}`) return say('购买中...', 'Buying...');
    return isAffordable ? say('立即购买', 'Buy') : say('余额不足', 'Insufficient');
  };
  // Vouchers get the gold button and other currencies the blue one. It is used only if the product
  // is offered and affordable. A lack of balance changes colour and text but does not disable the
  // button.
  const offerVariant = price.currency === 'coupon' ? 'gold' : 'azure';
  return (
    <article aria-label={name} className={styles.product}>
      <InventoryItemIcon itemId={productIconId(product)} size={56} />
      <div>
        <strong>{name}</strong>{' '}
        {limit && (
          <Badge tone={isSoldOut ? 'plain' : 'gold'}>
            {purchaseLimitLabel(limit.period, bought, limit.count, zh)}
          </Badge>
        )}
        <p className={text.faint}>{translate(product.desc)}</p>
        <p className={text.soft}>{choicePackWarning(itemIds, state.ownedHeroIds)}</p>
      </div>
      <p className={styles.chips}>
        {product.grants
          .map((grant) => formatRewardLabel(grant, zh))
          .map((label) => (
            <Badge key={label} tone="azure">
              {label}
            </Badge>
          ))}
      </p>
      <footer>
        <CurrencyGlyph currency={price.currency} />
        <strong>{formatNumber(price.amount)}</strong>
        <span className={text.faint}>{currencyDisplayName(price.currency, zh)}</span>
        <Button
          size="small"
          variant={isOffered && isAffordable ? offerVariant : 'ink'}
          disabled={!isOffered || busyActionId !== undefined}
          onClick={() => void model.purchaseShopProduct(product)}
        >
          {buttonText()}
        </Button>
      </footer>
    </article>
  );
}
