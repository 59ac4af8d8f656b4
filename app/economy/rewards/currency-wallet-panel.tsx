/*
 * Puts reward videos, the earning guide with the gift code strip, and the order table behind three
 * tabs in one scrolling area. The parent owns both the open view and the focused currency, so a
 * tab changes only when the parent passes the new view back. Buttons in the guide go through act,
 * which either switches to the videos here or hands the action to the parent.
 */
import { useRef } from 'react';
import type { EarnAction } from '#app/economy/rewards/earning-guide';
import type { CurrencyBalances, CurrencyId } from '#shared/economy/currencies';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { AdRewardPanel } from './ad-reward-panel.tsx';
import { EarnGuideView } from './earn-guide-view.tsx';
import { GiftCodeStrip } from './gift-code-strip.tsx';
import { OrderTable, type OrderTableProps } from './order-table.tsx';
import styles from './rewards.module.css';

export type RewardsView = 'ads' | 'earn' | 'orders';

interface CurrencyWalletPanelProps extends OrderTableProps {
  balances: CurrencyBalances;
  view: RewardsView;
  onView: (view: RewardsView) => void;
  /** The currency whose sources are shown. */
  focus: CurrencyId;
  onFocus: (currency: CurrencyId) => void;
  /** Leaves the store, so it is missing during a battle. The videos are shown instead. */
  onEarnAction?: (action: EarnAction) => void;
  onBalancesUpdated?: (balances: CurrencyBalances) => void;
  onToast?: (text: string) => void;
}

/** Shows reward videos, the ways to earn each currency, and past orders. */
export function CurrencyWalletPanel(props: CurrencyWalletPanelProps) {
  const { balances, orders, onReloadOrders, view, onView, focus, onFocus } = props;
  const { onEarnAction, onBalancesUpdated, onToast } = props;
  const { say } = useI18n();
  const scroller = useRef<HTMLDivElement>(null);
  // The views share one scroller, so without the reset a new view would open at the offset of the
  // previous one.
  const showFromTop = (view: RewardsView) => {
    scroller.current?.scrollTo(0, 0);
    onView(view);
  };
  // For example, 'ranked' goes to onEarnAction if there is one and otherwise opens the videos,
  // while 'welfare_ads' stays in this panel in either case.
  const act = (action: EarnAction) => {
    if (action === 'welfare_ads') showFromTop('ads');
    else if (onEarnAction) onEarnAction(action);
    else onView('ads');
  };
  // The const assertion keeps the values as literals, so that the tabs' values fit RewardsView
  // rather than widening to string.
  const views = [
    { value: 'ads', label: say('视频福利', 'Video rewards') },
    { value: 'earn', label: say('货币获取', 'How to earn') },
    { value: 'orders', label: say('购买记录', 'Orders') },
  ] as const;
  return (
    <>
      <Tabs label={say('福利中心', 'Rewards')} options={views} value={view} onChange={showFromTop} />
      <div ref={scroller} className={styles.scroller}>
        {view === 'ads' && <AdRewardPanel onBalancesUpdated={onBalancesUpdated} />}
        {view === 'earn' && (
          <div className={styles.stack}>
            <EarnGuideView {...{ balances, focus, onFocus }} onAct={act} />
            <GiftCodeStrip {...{ onBalancesUpdated, onToast }} />
          </div>
        )}
        {view === 'orders' && <OrderTable {...{ orders, onReloadOrders }} />}
      </div>
    </>
  );
}
