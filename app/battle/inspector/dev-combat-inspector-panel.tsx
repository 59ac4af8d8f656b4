/*
 * Draws the frame of the damage inspector: a small button while closed, or a header with tabs
 * above the chosen view while open. The hook at the end creates the model for a session, feeds it
 * the hero and target from the props, connects it and listens for the hotkey. What is drawn comes
 * from the model's store, and the controls write back to the model, so the views need nothing but
 * the model itself.
 */
import { type SyntheticEvent, useEffect, useMemo } from 'react';
import { AnalyticsTab } from '#app/battle/inspector/analytics/analytics-tab.tsx';
import { HitsTab } from '#app/battle/inspector/hits/hits-tab.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { optionsOf } from '#app/battle/inspector/inspector-labels';
import {
  createInspectorModel,
  type InspectedSession,
  type InspectorModel,
  type InspectorTab,
} from '#app/battle/inspector/inspector-model';
import { useInspector } from '#app/battle/inspector/inspector-selections';
import { TimelineTab } from '#app/battle/inspector/timeline/timeline-tab.tsx';
import { PreviewTab, UnitsTab } from '#app/battle/inspector/units/unit-tabs.tsx';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { KeyCap } from '#ui/marks/badge.tsx';
import { classNames } from '#ui/theme/class-names';

interface InspectorProps {
  session: InspectedSession;
  localHeroId?: number | null;
  selectedTargetId?: number | null;
  toggleButtonClassName?: string;
  /** Always shows the panel, without a button for opening it. */
  embedded?: boolean;
  /**
   * Goes into the creation of the model, as defaultTab does. Changing either later builds a new
   * model instead of adjusting the current one.
   */
  defaultOpen?: boolean;
  defaultTab?: InspectorTab;
  /** Switches to the tab each time a new object is passed. */
  requestedTab?: { tab: InspectorTab };
  className?: string;
  headerSubtitle?: string;
  /**
   * Follows embedded when left out, so an embedded panel ignores F8 unless this is explicitly
   * false.
   */
  hideToggleHotkey?: boolean;
}

const TABS = optionsOf<InspectorTab>({
  traces: '伤害明细',
  analytics: '战场统计',
  timeline: '时间轴',
  units: '单位属性',
  preview: '伤害预览',
});
/**
 * Looked up by the current tab without a fallback, so a new InspectorTab needs an entry here as
 * well as a label in TABS.
 */
const TAB_VIEWS = {
  traces: HitsTab,
  analytics: AnalyticsTab,
  timeline: TimelineTab,
  units: UnitsTab,
  preview: PreviewTab,
};

/**
 * Keeps pointer presses and wheel turns on the button and the panel from bubbling to the handlers
 * of surrounding components.
 */
const keepFromBattle = (event: SyntheticEvent) => event.stopPropagation();
const SHIELDED = { onPointerDown: keepFromBattle, onWheel: keepFromBattle };

/**
 * Explains every hit of a battle with all its modifiers. The match only records hits while the panel is open.
 */
export function DevCombatInspectorPanel(props: InspectorProps) {
  const { embedded = false, className, headerSubtitle } = props;
  const model = useInspectorModel(props);
  // Renders all parts again when the language changes.
  useI18n();
  // A session that has answered has units, so an empty unit list is taken to mean that no data
  // came in. The panel then shows a notice in place of the view, while the header stays usable.
  const { isOpen, tab, paused, isAnswered } = useInspector(model, ({ isOpen, tab, paused, data }) => ({
    isOpen,
    tab,
    paused,
    isAnswered: data.units.length > 0,
  }));
  // This early return has to stay below all hooks, since React needs them to run in the same order
  // whether the panel is open or closed.
  if (!isOpen) {
    return (
      <Button
        size="small"
        className={props.toggleButtonClassName ?? styles.toggle}
        title={say('打开 DEV 战斗伤害与全单位属性计算面板 [F8]', 'Open the damage inspector [F8]')}
        onClick={() => model.set({ isOpen: true })}
        {...SHIELDED}
      >
        {say('DEV 伤害算式', 'Damage inspector')} <KeyCap>F8</KeyCap>
      </Button>
    );
  }
  // The capital letter matters: JSX would take a lowercase name for an HTML tag. Switching tabs
  // swaps the component, so local state inside the former view is lost, while anything in the
  // model stays.
  const TabView = TAB_VIEWS[tab];
  return (
    <section
      className={classNames(styles.inspector, !embedded && styles.floating, className)}
      aria-label={say('DEV 伤害算式', 'Damage inspector')}
      {...SHIELDED}
    >
      <header className={styles.header}>
        <h3>
          {say('DEV 伤害算式', 'Damage inspector')} <small>{headerSubtitle}</small>
        </h3>
        <Tabs label={say('视图', 'View')} options={TABS} value={tab} onChange={(tab) => model.set({ tab })} />
        <Checkbox checked={paused} onChange={(paused) => model.set({ paused })}>
          {say('暂停记录', 'Pause')}
        </Checkbox>
        <IconButton glyph="trash" label={say('清空记录', 'Clear the records')} onClick={model.clear} />
        {!embedded && (
          <IconButton
            glyph="close"
            label={say('关闭', 'Close')}
            onClick={() => model.set({ isOpen: false })}
          />
        )}
      </header>
      {isAnswered ? (
        <TabView model={model} />
      ) : (
        // Only a match on this device answers.
        <p className={styles.nothing}>
          {say(
            '尚未收到对局数据。联机对局与回放不提供伤害记录。',
            'No data from the match yet. Online matches and replays keep no record of hits.',
          )}
        </p>
      )}
    </section>
  );
}

function useInspectorModel(props: InspectorProps): InspectorModel {
  const {
    session,
    localHeroId,
    selectedTargetId,
    embedded = false,
    defaultOpen = false,
    defaultTab = 'traces',
    requestedTab,
  } = props;
  const { hideToggleHotkey = embedded } = props;
  // The model is kept between renders and replaced when one of these four values changes, which
  // starts over with a fresh state. An embedded panel starts open whatever defaultOpen says.
  const model = useMemo(
    () => createInspectorModel(session, { isOpen: embedded || defaultOpen, tab: defaultTab }),
    [session, embedded, defaultOpen, defaultTab],
  );
  // A missing hero or target, null or undefined, is stored as 0. This effect stands before the one
  // that connects, so a new model knows both ids by then.
  useEffect(
    () => model.set({ localHeroId: localHeroId ?? 0, selectedTargetId: selectedTargetId ?? 0 }),
    [model, localHeroId, selectedTargetId],
  );
  // React treats what connect returns as the cleanup, run when the model is replaced or the panel
  // unmounts.
  useEffect(() => model.connect(), [model]);
  // Compares the object, not the tab in it. A parent that writes the object inline makes a new one
  // on each render and would keep pulling the user back to that tab.
  useEffect(() => requestedTab && model.set({ tab: requestedTab.tab }), [model, requestedTab]);
  useEffect(() => {
    if (hideToggleHotkey) return;
    const toggle = (event: KeyboardEvent) => {
      if (event.key !== 'F8') return;
      event.preventDefault();
      // Reads the store at the moment of the key press, so the listener need not be attached again
      // after each toggle. When embedded, the key can only open the panel, never close it.
      model.set({ isOpen: embedded || !model.store.getState().isOpen });
    };
    window.addEventListener('keydown', toggle);
    return () => window.removeEventListener('keydown', toggle);
  }, [model, embedded, hideToggleHotkey]);
  return model;
}
