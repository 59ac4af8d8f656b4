/*
 * Shows store, account and settings in one window, with a switch between the three views. Three
 * models hold the state of the views and live as long as the window, so switching views loses
 * nothing they keep. The props are handed to the models after each render, and the models report
 * changes through the callbacks in them. The views read the models, and the profile in the props
 * also tells when the store needs a refresh.
 */
import { useCallback, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { AccountButtons, AccountDialogs } from '#app/account/tab/account-dialogs.tsx';
import { AccountTab } from '#app/account/tab/account-tab.tsx';
import { type AccountTabHost, AccountTabModel } from '#app/account/tab/account-tab-model';
import { Balances } from '#app/economy/currency-marks.tsx';
import { type StoreHost, StoreModel } from '#app/economy/store/store-model';
import { openingStoreState, type StorePlace, type StoreTab } from '#app/economy/store/store-state';
import { StoreTabRail, StoreView } from '#app/economy/store/store-view.tsx';
import styles from '#app/menu/settings/settings.module.css';
import { SettingsEditor, type SettingsHost } from '#app/menu/settings/settings-editor';
import { offeredSettingsTabs, SettingsTabRail } from '#app/menu/settings/settings-tabs.tsx';
import { useEachDay } from '#app/shell/use-each-day';
import { useViewport } from '#app/shell/viewport-model';
import type { CurrencyId } from '#shared/economy/currencies';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';

export interface AccountAndSettingsProps extends StoreHost, AccountTabHost, SettingsHost {
  /**
   * The initial values are read on the first render only. Changing them later does not move an
   * open window to another view, tab or currency.
   */
  initialTab: 'store' | 'account' | 'settings';
  initialStoreTab?: StoreTab;
  initialGoods?: StorePlace['goods'];
  initialCurrencyFocus?: CurrencyId;
  /** Hides signing out during a battle. */
  inBattle?: boolean;
}

/** The common window of store, account and settings. */
export function AccountAndSettingsModal(props: AccountAndSettingsProps) {
  const { say } = useI18n();
  const isMobile = useViewport(({ controlMode }) => controlMode === 'mobile');
  const [view, setView] = useState(props.initialTab);
  const { store, account, editor } = useModels(props);
  const tabs = offeredSettingsTabs(isMobile);
  const [tabId, setTabId] = useState('basic');
  // The chosen tab can vanish while the window is open: when the controls turn to mobile,
  // "keybinds" is no longer offered and the first tab takes its place.
  const tab = tabs.find(({ id }) => id === tabId) ?? tabs[0]!;

  const { blueEssence, jade, starGems } = props.profile;
  // biome-ignore lint/correctness/useExhaustiveDependencies: balances that change elsewhere tell of other changes too.
  useEffect(() => {
    // Runs on entering the store and again when one of the three balances changes while it is
    // shown. The effects of useModels were registered earlier, so the store already has the
    // current props here.
    if (view === 'store') void store.refreshStore();
  }, [view, store, blueEssence, jade, starGems]);
  // The callback keeps its identity between renders because the store never changes. Unlike the
  // effect before it, this refresh does not depend on the view.
  useEachDay(useCallback(() => store.refreshStore(), [store]));

  const views = [
    { value: 'store', label: say('商城', 'Store') },
    { value: 'account', label: say('账号', 'Profile') },
    { value: 'settings', label: say('设置', 'Settings') },
  ] as const;
  const titles = {
    store: say('仙宝阁', 'Store'),
    account: say('仙籍', 'Profile'),
    settings: say('设置', 'Settings'),
  };
  // The account buttons appear in the settings view as well as in the account view, but not during
  // a battle.
  const tools = (
    <>
      {view === 'store' ? (
        <StoreBalances store={store} />
      ) : (
        !props.inBattle && <AccountButtons model={account} />
      )}
      <Segmented
        className={styles.views}
        label={say('页面', 'Views')}
        options={views}
        value={view}
        onChange={setView}
      />
    </>
  );
  const rails = {
    store: <StoreTabRail model={store} />,
    account: undefined,
    settings: <SettingsTabRail tabs={tabs} value={tab.id} onChange={setTabId} />,
  };
  // The dialogs stand outside the views because the account buttons can be pressed in the settings
  // too. The key on the section remounts it for each settings tab, so state inside one tab does
  // not leak into the next.
  return (
    <>
      <Window
        flush
        size="full"
        title={titles[view]}
        subtitle={
          view === 'settings' && (
            <span className={styles.sync}>
              <SyncStatus editor={editor} />
            </span>
          )
        }
        tools={tools}
        rail={rails[view]}
        onClose={props.onClose}
      >
        {view === 'store' && <StoreView model={store} />}
        {view === 'account' && <AccountTab model={account} />}
        {view === 'settings' && (
          <section key={tab.id} aria-label={say(...tab.label)} className={styles.page}>
            <tab.View {...{ editor, isMobile }} host={props} />
          </section>
        )}
      </Window>
      <AccountDialogs model={account} />
    </>
  );
}

/**
 * Creates the models once and ties them to the life of the window.
 */
function useModels(props: AccountAndSettingsProps) {
  // The initialiser runs on the first render only. Building the models on each render would throw
  // away their stores and any pending sync check.
  const [models] = useState(() => {
    const place = {
      tab: props.initialStoreTab,
      goods: props.initialGoods,
      currencyFocus: props.initialCurrencyFocus,
    };
    return {
      store: new StoreModel(props, openingStoreState(props.profile, place)),
      account: new AccountTabModel(props),
      editor: new SettingsEditor(props),
    };
  });
  // Without a dependency list this runs after every render. The editor merges each patch into
  // host.settings, so an outdated host would write old values back over newer ones.
  useEffect(() => {
    for (const model of Object.values(models)) model.host = props;
  });
  // The function that open returns becomes the cleanup, which cancels a pending sync check when
  // the window closes.
  useEffect(() => models.editor.open(), [models]);
  // Does nothing on mounting; only the returned cleanup closes the rename editor, as the window
  // goes away.
  useEffect(() => () => models.account.closeRenameEditor(), [models]);
  return models;
}

/**
 * Subscribes to the wallet alone, so other changes in the store model do not render the balances
 * again.
 */
function StoreBalances({ store }: { store: StoreModel }) {
  return (
    <Balances
      balances={useStore(store.store, ({ wallet }) => wallet)}
      onEarn={(currency) => store.openEarnGuide(currency)}
    />
  );
}

function SyncStatus({ editor }: { editor: SettingsEditor }) {
  const { say } = useI18n();
  const { syncStatus, version } = useStore(editor.store);
  // All three texts are built each time and one is picked. The version may still be undefined
  // while idle, but it is set in the same step as "synced", the one state that shows it.
  return {
    idle: say('已保存在本机', 'Saved on this device'),
    syncing: say('云端同步中…', 'Saving…'),
    synced: say(`已同步云端 · v${version}`, 'Saved to your account'),
  }[syncStatus];
}
