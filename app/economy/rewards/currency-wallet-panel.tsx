import { useState } from 'react';
import type { ShopOrder, ShopProduct } from '#shared/account-api/store';
import type { CurrencyBalances, CurrencyId } from '#shared/economy/currencies';
import type { EarnAction } from '#shared/economy/earning-guide';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { AdRewardPanel } from './ad-reward-panel.tsx';
import { EarnGuideView } from './earn-guide-view.tsx';
import { GiftCodeStrip } from './gift-code-strip.tsx';
import { OrderTable } from './order-table.tsx';
import styles from './rewards.module.css';

interface CurrencyWalletPanelProps {
  balances: CurrencyBalances;
  orders: readonly ShopOrder[];
  products: readonly ShopProduct[];
  /** Opens the panel at the ways to earn this currency. It also scrolls there when the value changes. */
  initialCurrencyFocus?: CurrencyId;
  /** Leaves the store, so it is missing during a battle. */
  onEarnAction?: (action: EarnAction) => void;
  onBalancesUpdated?: (balances: CurrencyBalances) => void;
  onToast?: (text: string) => void;
}

/** Shows reward videos, the ways to earn each currency, and past orders. */
export function CurrencyWalletPanel(props: CurrencyWalletPanelProps) {
  const { balances, orders, products, initialCurrencyFocus, onEarnAction, onBalancesUpdated, onToast } =
    props;
  const { say } = useI18n();
  const [view, setView] = useState('ads');
  const [focus, setFocus] = useState<CurrencyId>('spirit_stone');
  const [asked, setAsked] = useState<CurrencyId>();
  if (initialCurrencyFocus && initialCurrencyFocus !== asked) {
    setAsked(initialCurrencyFocus);
    setFocus(initialCurrencyFocus);
    setView('earn');
  }
  const act = (action: EarnAction) => (action === 'welfare_ads' ? setView('ads') : onEarnAction?.(action));
  const views = [
    { value: 'ads', label: say('视频福利', 'Video rewards') },
    { value: 'earn', label: say('货币获取', 'How to earn') },
    { value: 'orders', label: say('购买记录', 'Orders') },
  ];
  return (
    <>
      <Tabs label={say('福利中心', 'Rewards')} options={views} value={view} onChange={setView} />
      <div key={view} className={styles.scroller}>
        {view === 'ads' && <AdRewardPanel onBalancesUpdated={onBalancesUpdated} />}
        {view === 'earn' && (
          <div className={styles.stack}>
            <EarnGuideView
              {...{ balances, focus }}
              onFocus={setFocus}
              onAct={act}
              leadsTo={(action) => onEarnAction !== undefined || action === 'welfare_ads'}
            />
            <GiftCodeStrip {...{ onBalancesUpdated, onToast }} />
          </div>
        )}
        {view === 'orders' && <OrderTable {...{ orders, products }} />}
      </div>
    </>
  );
}
