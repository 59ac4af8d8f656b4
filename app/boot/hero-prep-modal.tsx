/*
 * Shows the preparation window, whose tabs share one frame, one row of balances and one store for
 * the active tab. `prepPanelOn` makes a panel that opens on a given tab; from then on
 * `showPrepTab` writes the choice to the store and the window looks up title and view in `TABS`.
 * Closing the window clears what the visit left in several models.
 */
import { useEffect } from 'react';
import { balancesOf, useAccount } from '#app/account/account-model';
import { tryHero } from '#app/battle/launch/player-launches';
import { forgetDemoBag } from '#app/collection/bag/bag-model';
import { BagTab } from '#app/collection/bag/bag-tab.tsx';
import { forgetHeroLook } from '#app/collection/heroes/hero-choice';
import { HeroesTab } from '#app/collection/heroes/heroes-tab.tsx';
import styles from '#app/collection/prep/prep.module.css';
import { type PrepTab, showPrepTab, usePrep } from '#app/collection/prep/prep-model';
import { endVisit } from '#app/collection/prep/use-visit';
import { Balances } from '#app/economy/currency-marks.tsx';
import { EventsTab } from '#app/economy/events/events-tab.tsx';
import { openPanel, type PanelProps } from '#app/shell/shell-model';
import { HistoryTab } from '#app/social/match-history/history-tab.tsx';
import { SectTab } from '#app/social/sects/sect-tab.tsx';
import { forgetWorldSects } from '#app/social/sects/world-sects';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';

/**
 * The keys are the values of `PrepTab`, and their order here is the order of the tabs on screen.
 * Each pair holds Chinese first and English second, as `say` expects; `as const` keeps the pairs
 * as tuples, so both indexes are known to exist.
 */
const TABS = {
  heroes: { title: ['仙将录', 'Heroes'], label: ['仙将', 'Heroes'], View: HeroesTab },
  bag: { title: ['乾坤袋', 'Bag'], label: ['背包', 'Bag'], View: BagTab },
  sect: { title: ['仙门录', 'Sect'], label: ['宗门', 'Sect'], View: SectTab },
  history: { title: ['战绩簿', 'History'], label: ['战绩', 'History'], View: HistoryTab },
  tasks: { title: ['悬赏榜', 'Events'], label: ['活动', 'Events'], View: EventsTab },
} as const;

interface HeroPrepProps {
  initialTab: PrepTab;
  /**
   * Passed to whichever tab is open, not only to the events.
   */
  initialEventCat?: string;
  onClose: () => void;
}

export function HeroPrepBagSectModal({ initialTab, initialEventCat, onClose }: HeroPrepProps) {
  const { say } = useI18n();
  // A tab in the store wins over `initialTab`, which only counts while the store has none.
  const activeTab = usePrep((prep) => prep.activeTab) ?? initialTab;
  const profile = useAccount((account) => account.profile);
  const claims = useAccount((account) => account.badges.events);
  // The effect does nothing on mounting and returns `forgetVisit` as its clean-up. With no
  // dependencies, switching tabs does not trigger it; unmounting the window does.
  useEffect(() => forgetVisit, []);
  const { title, View } = TABS[activeTab];
  // `Object.entries` widens the keys to `string`, hence the cast. Only the events tab can carry a
  // badge, and only while there are claims.
  const options = Object.entries(TABS).map(([value, { label }]) => ({
    value: value as PrepTab,
    label: say<string>(label[0], label[1]),
    badge: value === 'tasks' && claims > 0,
  }));
  const tools = (
    <>
      <Tabs
        label={say('备战', 'Preparation')}
        className={styles.mainTabs}
        options={options}
        value={activeTab}
        onChange={showPrepTab}
      />
      <div className={styles.wallet}>
        <Balances balances={balancesOf(profile)} onEarn={(currency) => openPanel('store', currency)} />
      </div>
    </>
  );
  return (
    <Window
      size="full"
      flush
      title={say<string>(title[0], title[1])}
      className={styles.body}
      {...{ tools, onClose }}
    >
      <View {...{ initialEventCat }} onTryHero={tryHero} />
    </Window>
  );
}

/** Creates the window for one tab. Its subject is a category of the events. */
export function prepPanelOn(initialTab: PrepTab) {
  // Each call returns a new component type. Call it once outside rendering, or React would remount
  // the window on every render and so forget the visit.
  return ({ subject, onClose }: PanelProps) => (
    <HeroPrepBagSectModal {...{ initialTab, onClose }} initialEventCat={subject} />
  );
}

function forgetVisit(): void {
  // `true` replaces the whole state instead of merging, so fields that are absent from the initial
  // state disappear too.
  usePrep.setState(usePrep.getInitialState(), true);
  forgetDemoBag();
  forgetHeroLook();
  endVisit();
  forgetWorldSects();
}
