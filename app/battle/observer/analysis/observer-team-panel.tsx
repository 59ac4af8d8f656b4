/*
 * Frames the analysis views with a row of tabs. The chosen tab lives in the battle's observer
 * state, so a click goes through `choose` and comes back through `useBattle`, which selects the
 * view to mount. On narrow screens a further button hides the panel.
 */
import { useBattle } from '#app/battle/battle-model';
import { ObserverDamageTab } from '#app/battle/observer/analysis/damage-tab.tsx';
import { ObserverFocusTab } from '#app/battle/observer/analysis/focus-tab.tsx';
import { ObserverGoldCurve } from '#app/battle/observer/analysis/gold-tab.tsx';
import { ObserverTeamTab } from '#app/battle/observer/analysis/team-tab.tsx';
import { choose, useObservation } from '#app/battle/observer/observer-context';
import { Tool } from '#app/battle/observer/tool.tsx';
import { say } from '#ui/language/i18n';
import styles from './analysis.module.css';

/**
 * The order here is the order of the buttons. An `id` is what gets stored as `activeTab`, so
 * renaming one must be matched wherever that state is set.
 */
const TABS = [
  { id: 'team', zh: '出装', en: 'Items', View: ObserverTeamTab },
  { id: 'individual', zh: '聚焦', en: 'Focus', View: ObserverFocusTab },
  { id: 'gold', zh: '经济', en: 'Gold', View: ObserverGoldCurve },
  { id: 'damage', zh: '伤害', en: 'DMG', View: ObserverDamageTab },
  // A fight is shown outside of this panel while it lasts.
  { id: 'teamfight', zh: '团战', en: 'TFUI', View: undefined },
];

/** Compares the two teams. */
export function ObserverTeamPanel() {
  const { isNarrow } = useObservation();
  const activeTab = useBattle(({ observer }) => observer.activeTab);
  // Undefined for the fight tab and for an unknown id; the panel then keeps its tabs, drops the
  // content and sets `data-empty`. The capital letter lets JSX treat the variable as a component.
  const View = TABS.find(({ id }) => id === activeTab)?.View;
  return (
    <section className={styles.panel} aria-label={say('数据分析', 'Analysis')} data-empty={!View}>
      <div className={styles.tabs}>
        {TABS.map(({ id, zh, en }) => (
          <Tool
            key={id}
            label={say(zh, en)}
            isOn={id === activeTab}
            onClick={() => choose({ activeTab: id })}
          />
        ))}
        {isNarrow && <Tool label={say('收起', 'Hide')} onClick={() => choose({ showsPanel: false })} />}
      </div>
      {View && (
        <div className={styles.content}>
          <View />
        </div>
      )}
    </section>
  );
}
