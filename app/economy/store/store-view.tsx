/*
 * Draws the store's tab rail and the page of the open tab. Components read the shared store of the
 * model through `useStore` and hold no state of their own. A choice of tab, category, filter or
 * search text goes back as a partial place through `model.go`, and the changed state then redraws
 * the page. `StoreView` picks the page by tab, and the goods and exchange pages pick their grid by
 * category in the same way.
 */
import { useStore } from 'zustand';
import { currencyDisplayName } from '#app/economy/currency-labels';
import { CurrencyWalletPanel } from '#app/economy/rewards/currency-wallet-panel.tsx';
import { FRAGMENT_ITEM_IDS } from '#shared/economy/hero-offers';
import { formatRewardLabel, item } from '#shared/economy/reward-grants';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { Icon, InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, List } from '#ui/surfaces/list.tsx';
import { CrystalExchangePanel } from './crystal-exchange-panel.tsx';
import { CurrencyStoreGrid, NoMatch } from './currency-store-grid.tsx';
import { HeroFragmentExchangeGrid, SkinFragmentExchangeGrid } from './fragment-exchange.tsx';
import { HeroOfferCard, SkinOfferCard } from './offer-cards.tsx';
import { PurchaseDialog } from './purchase-dialog.tsx';
import styles from './store.module.css';
import { buildSkinStoreEntries, filteredHeroes, filteredSkins, ROLE_FILTERS } from './store-entries';
import { StoreHome } from './store-home.tsx';
import type { StoreModel } from './store-model';
import { toGoods } from './store-state';

export function StoreTabRail({ model }: { model: StoreModel }) {
  const { say } = useI18n();
  const sign = (name: string) => <Icon folder="ui" name={name} size={28} />;
  const tabs = [
    { value: 'home', label: say('首页', 'Home'), icon: sign('menu_store') },
    { value: 'goods', label: say('商品', 'Goods'), icon: sign('menu_bag') },
    { value: 'exchange', label: say('兑换', 'Exchange'), icon: sign('menu_skins') },
    { value: 'welfare', label: say('福利', 'Rewards'), icon: sign('menu_rewards') },
  ] as const;
  // The selector limits redraws to changes of the tab, so typing in the search field does not
  // redraw the rail.
  const current = useStore(model.store, ({ tab }) => tab);
  return (
    <Tabs
      rail
      label={say('商城', 'Store')}
      options={tabs}
      value={current}
      onChange={(tab) => model.go({ tab })}
    />
  );
}

export function StoreView({ model }: { model: StoreModel }) {
  // Without a selector, any change in the store redraws the page, which keeps the wallet, the
  // orders and the purchase question up to date.
  const { tab, wallet, orders, rewards, currencyFocus, question } = useStore(model.store);
  // The home tab takes over the whole view. The page wrapper and the purchase dialog below belong
  // to the other three tabs.
  if (tab === 'home') return <StoreHome model={model} />;
  return (
    <div className={styles.page}>
      {tab === 'goods' && <Goods model={model} />}
      {tab === 'exchange' && <Exchange model={model} />}
      {tab === 'welfare' && (
        <CurrencyWalletPanel
          balances={wallet}
          orders={orders}
          onReloadOrders={() => model.refreshStore()}
          view={rewards}
          onView={(rewards) => model.go({ rewards })}
          focus={currencyFocus}
          onFocus={(currencyFocus) => model.go({ currencyFocus })}
          onEarnAction={model.host.onEarnAction}
          onToast={model.host.onToast}
          onBalancesUpdated={(balances) => model.adoptBalances(balances)}
        />
      )}
      {question && <PurchaseDialog question={question} />}
    </div>
  );
}

function Goods({ model }: { model: StoreModel }) {
  const { say, zh } = useI18n();
  // A shortage left by a refused purchase shows a button to the ways of earning that currency.
  // Changing the category clears the search, as the old text could hide everything in the new one;
  // the role filter stays.
  const { goods, search, shortage } = useStore(model.store);
  const categories = [
    { value: 'featured', label: say('精选', 'Featured') },
    { value: 'hero', label: say('英雄', 'Heroes') },
    { value: 'skin', label: say('皮肤', 'Skins') },
    { value: 'item', label: say('道具', 'Items') },
    { value: 'pack', label: say('礼包', 'Packs') },
  ] as const;
  // Items and packs share one grid. The other categories, 'featured' included, go to the list of
  // heroes and skins.
  return (
    <>
      <div className={styles.head}>
        <Tabs
          label={say('商品', 'Goods')}
          options={categories}
          value={goods}
          onChange={(goods) => model.go({ goods, search: '' })}
        />
        <TextField
          hideLabel
          glyph="search"
          label={say('搜索', 'Search')}
          placeholder={say('搜索', 'Search')}
          value={search}
          onChange={(search) => model.go({ search })}
        />
      </div>
      {shortage && (
        <button type="button" className={styles.shortage} onClick={() => model.openEarnGuide(shortage)}>
          {say(
            `${currencyDisplayName(shortage, zh)}不足？查看全部免费获取途径 ›`,
            `Short of ${currencyDisplayName(shortage, zh)}? See how to earn more ›`,
          )}
        </button>
      )}
      {goods === 'item' || goods === 'pack' ? (
        <CurrencyStoreGrid model={model} />
      ) : (
        <HeroesAndSkins model={model} />
      )}
    </>
  );
}

/**
 * "Featured" contains heroes and skins, those with a price first. The order does not change after a purchase,
 * so that a double click does not buy the next product.
 */
function HeroesAndSkins({ model }: { model: StoreModel }) {
  const { say } = useI18n();
  const state = useStore(model.store);
  const { goods, role } = state;
  // Each category leaves out the other kind, so 'featured' leaves out neither and starts with
  // skins before heroes. The spread makes a new array, which may be sorted in place without
  // touching the filtered lists.
  const entries = [
    ...(goods === 'hero' ? [] : filteredSkins(state)),
    ...(goods === 'skin' ? [] : filteredHeroes(state)),
  ];
  // Sorts by number of offers, highest first: entries with 0, 2 and 1 offers come out as 2, 1, 0.
  // The sort is stable, so among equals skins stay before heroes and each group keeps its filtered
  // order.
  if (goods === 'featured') entries.sort((one, other) => other.offers.length - one.offers.length);
  const roles = ROLE_FILTERS.map(({ id, zh, en }) => ({ value: id, label: say(zh, en) }));
  // Tests the unfiltered skins, not `entries`. If skins exist but the role or search hides them
  // all, the list below shows `NoMatch` and the role filter stays within reach. The button leads
  // to the heroes with search and role reset, so no old filter hides them.
  if (goods === 'skin' && buildSkinStoreEntries(state).length === 0) {
    return (
      <Empty
        glyph="star"
        title={say('暂无在售皮肤', 'No skins are on sale')}
        hint={say('每位仙将都自带经典造型', 'Every hero comes with a classic look')}
      >
        <Button size="small" onClick={() => model.go(toGoods('hero'))}>
          {say('查看英雄', 'See the heroes')}
        </Button>
      </Empty>
    );
  }
  // The key gives each category a list of its own, so nothing the list holds carries over to the
  // next one. Only hero entries have `meta`, which decides the card for each entry.
  return (
    <>
      <div className={styles.bar}>
        <Segmented
          label={say('定位', 'Role')}
          options={roles}
          value={role}
          onChange={(role) => model.go({ role })}
        />
      </div>
      <List key={goods} items={entries} keyOf={({ id }) => id} empty={<NoMatch />} className={styles.wares}>
        {(entry) =>
          'meta' in entry ? (
            <HeroOfferCard model={model} hero={entry} />
          ) : (
            <SkinOfferCard model={model} skin={entry} />
          )
        }
      </List>
    </>
  );
}

function Exchange({ model }: { model: StoreModel }) {
  const { say, zh } = useI18n();
  const { exchange, itemCounts } = useStore(model.store);
  const vaults = [
    { value: 'honor_crystal', label: say('瑶光水晶', 'Honor Vault') },
    { value: 'king_crystal', label: say('星耀水晶', 'Star Vault') },
  ] as const;
  // A vault needs a count above zero or must be the open one. So when the last 'king_crystal' is
  // spent in its own vault, the tab stays selected there and disappears only once the player moves
  // to another tab.
  const kinds = [
    { value: 'skin', label: say('皮肤碎片', 'Skins') },
    { value: 'hero', label: say('英雄碎片', 'Heroes') },
    // Crystals are no longer given out, so their vaults only open for those who still have some.
    ...vaults.filter(({ value }) => value === exchange || itemCounts.get(value)),
  ] as const;
  // Heroes and skins are paid for with fragments, whose count is shown above the grid, as 0 if the
  // player has none. A vault's crystal is handed to its own panel instead.
  return (
    <>
      <Tabs
        label={say('兑换', 'Exchange')}
        options={kinds}
        value={exchange}
        onChange={(exchange) => model.go({ exchange })}
      />
      {exchange === 'hero' || exchange === 'skin' ? (
        <>
          <p className={styles.held}>
            <InventoryItemIcon itemId={FRAGMENT_ITEM_IDS[exchange]} size={28} />
            {formatRewardLabel(
              item(FRAGMENT_ITEM_IDS[exchange], itemCounts.get(FRAGMENT_ITEM_IDS[exchange]) ?? 0),
              zh,
            )}
          </p>
          {exchange === 'hero' ? (
            <HeroFragmentExchangeGrid model={model} />
          ) : (
            <SkinFragmentExchangeGrid model={model} />
          )}
        </>
      ) : (
        <CrystalExchangePanel model={model} crystal={exchange} />
      )}
    </>
  );
}
