/*
 * Lets the user explore damage over time, from the whole match down to a single hit. One hook
 * holds the choices and derives from them the roster and the timeline; controls, chart and panels
 * get the choices and hand back partial changes, which are merged into them. The hits of the
 * selected period are then narrowed to the focused ones, and a focused hit is explained at the
 * bottom. Jumping to the list of hits is left to the parent through callbacks.
 */
import { useMemo, useState } from 'react';
import { HitExplanation } from '#app/battle/inspector/hits/hit-explanation.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { type CombatInspectorData, sidesOf } from '#app/battle/inspector/inspector-data';
import { option, optionsOf } from '#app/battle/inspector/inspector-labels';
import { RowButton, UnitName } from '#app/battle/inspector/marks.tsx';
import { TimelineChart } from '#app/battle/inspector/timeline/timeline-chart.tsx';
import {
  firstChoices,
  focusedHits,
  isWindowLost,
  NO_FOCUS,
  rosterOf,
  type TimelineChoices,
} from '#app/battle/inspector/timeline/timeline-choices';
import { WindowPanels } from '#app/battle/inspector/timeline/window-panels.tsx';
import { inspectedName } from '#app/battle/inspector/unit-names';
import { clockText, hitCount } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/catalogs/number-format';
import { buildDamageTimeline } from '#core/combat/inspector/damage-timeline';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { say } from '#ui/language/i18n';

interface TimelineProps extends Omit<CombatInspectorData, 'matchTimeSec'> {
  /**
   * Preselected in the roster, and selected once more when the first hit on it arrives.
   */
  defaultTargetId: number;
  localHeroId: number;
  /**
   * Only an explicit false stacks the panels; when left out, they stand side by side.
   */
  wide?: boolean;
  onJumpToTraceDetail(traceId: number): void;
  onSyncTimeRangeToTraces(startSec: number, endSec: number): void;
}

/**
 * Changes just the given fields and keeps the others.
 */
type Choose = (change: Partial<TimelineChoices>) => void;

/** Shows damage over time. A selected period is broken down by unit, skill and hit. */
export function DamageTimelineView(props: TimelineProps) {
  const { choices, choose, roster, timeline } = useTimeline(props);
  const { windowSummary: summary } = timeline;
  // Narrows the hits of the period to those in focus, and picks the one that is explained below.
  // There may be none, hence the checks on it further down.
  const { hits, focused } = focusedHits(summary.windowTraces, choices);
  // With units 3 and 7 selected, a click on 7 leaves 3, and a click on 9 gives 3, 7 and 9. The
  // focus is dropped as well, because it may belong to hits that the new selection no longer
  // contains.
  const toggleUnit = (id: number) => {
    const ids = choices.selectedUnitIds;
    choose({
      ...NO_FOCUS,
      selectedUnitIds: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id],
    });
  };
  // Controls and roster stay visible when nothing matches, as they are the way out of an empty
  // selection.
  return (
    <div className={styles.scroller}>
      <TimelineControls choices={choices} choose={choose} />
      <div className={styles.roster}>
        {roster.map(({ id, name, team, damage }) => (
          <RowButton key={id} chosen={choices.selectedUnitIds.includes(id)} onClick={() => toggleUnit(id)}>
            <UnitName
              name={id === props.localHeroId ? inspectedName(name) + say('（我）', ' (me)') : name}
              team={team}
            />{' '}
            <small>{num(damage, 0)}</small>
          </RowButton>
        ))}
      </div>
      {timeline.matchedCount === 0 ? (
        <p className={styles.nothing}>
          {say('所选单位暂无伤害记录，换一个单位或视角试试。', 'No hits of these units. Try others.')}
        </p>
      ) : (
        <>
          <TimelineChart timeline={timeline} choices={choices} choose={choose} />
          <div className={styles.controls}>
            <b
              className={styles.grow}
            >{`${clockText(summary.startSec)} ~ ${clockText(summary.endSec)} · ${hitCount(summary.hits)} · ${say('折后', 'damage')} ${num(summary.totalPostMit, 0)} · DPS ${num(summary.dps, 0)}`}</b>
            <Button size="small" disabled={!choices.window} onClick={() => choose({ window: null })}>
              {say('全部时段', 'Whole match')}
            </Button>
            <Button
              size="small"
              onClick={() => props.onSyncTimeRangeToTraces(summary.startSec, summary.endSec)}
            >
              {say('在明细中查看时段', 'Show these hits')}
            </Button>
            <Button
              size="small"
              disabled={!focused}
              onClick={() => focused && props.onJumpToTraceDetail(focused.id)}
            >
              {say('在明细中查看此击', 'Show this hit')}
            </Button>
          </div>
          <div className={props.wide === false ? styles.stack : styles.thirds}>
            <WindowPanels {...{ timeline, choices, choose, hits }} focusedHitId={focused?.id} />
          </div>
          {focused && <HitExplanation trace={focused} {...sidesOf(focused, props)} />}
        </>
      )}
    </div>
  );
}

/**
 * Holds the choices and computes the roster and the timeline from them. It also corrects choices
 * that new data has overtaken.
 */
function useTimeline({ traces, units, defaultTargetId }: TimelineProps) {
  // The default target counts only for the first render here; later changes of the property do not
  // reset the choices.
  const [choices, setChoices] = useState(() => firstChoices(defaultTargetId));
  // Makes sure that the default target is selected by itself only once, so that later hits on it
  // do not undo the user's selection.
  const [hasMetDefault, setHasMetDefault] = useState(false);
  // Builds on the latest choices rather than those of this render, so two changes made in one
  // render, as can happen below, do not overwrite each other.
  const choose: Choose = (change) => setChoices((before) => ({ ...before, ...change }));
  const { mode, heroesOnly, selectedUnitIds, stackBy, metric, binSec, window } = choices;

  // Depends only on the mode and the hero switch among the choices, so moving the period or
  // changing the step does not build the roster again.
  const roster = useMemo(
    () => rosterOf(units, traces, { mode, heroesOnly }),
    [units, traces, mode, heroesOnly],
  );
  // Compared as text, because the list is created again whenever the health of a unit changes.
  const presentIds = JSON.stringify(selectedUnitIds.filter((id) => roster.some((unit) => unit.id === id)));
  // Gets the selected ids as text and parses them back, so equal lists keep the earlier result.
  // Selected units missing from the roster are ignored here but stay in the choices: with 3 and 7
  // selected and only 3 listed, the timeline is built for 3, and 7 counts again as soon as it
  // appears.
  const timeline = useMemo(() => {
    // Without a selected period both bounds are undefined.
    const range = { rangeStartSec: window?.startSec, rangeEndSec: window?.endSec };
    return buildDamageTimeline(traces, {
      mode,
      selectedUnitIds: JSON.parse(presentIds),
      heroesOnly,
      stackBy,
      metric,
      binSec,
      ...range,
    });
  }, [traces, mode, presentIds, heroesOnly, stackBy, metric, binSec, window]);

  // Sets state while rendering, so React renders again at once with the new selection, before the
  // outdated one reaches the screen. The flag must be set in the same step, or this would repeat
  // without end.
  if (!hasMetDefault && traces.some(({ targetId }) => targetId === defaultTargetId)) {
    setHasMetDefault(true);
    choose({ selectedUnitIds: [defaultTargetId] });
  }
  // Gives up a period that the timeline no longer covers. This cannot loop, because the condition
  // fails once the period is null.
  if (window && isWindowLost(window, timeline)) choose({ window: null });
  return { choices, choose, roster, timeline };
}

const MODES = optionsOf<TimelineChoices['mode']>({
  received: '承受的伤害',
  dealt: '造成的伤害',
  all: '全部相关',
});
const STACKINGS = optionsOf<TimelineChoices['stackBy']>({
  source: '来源',
  target: '目标',
  damageType: '伤害类型',
  skill: '技能',
});
const CHARTS = optionsOf<TimelineChoices['chartMode']>({
  stacked: '堆叠',
  cumulative: '累计',
  lines: '分线',
});
const METRICS = optionsOf<TimelineChoices['metric']>({
  postMit: '折后伤害',
  finalHp: '实际扣血',
  raw: '原始伤害',
  mitigated: '免除伤害',
});
/**
 * A step of 0 stands for the automatic one and gets a word as its label instead of a number of
 * seconds.
 */
const BINS = [0, 0.1, 0.25, 0.5, 1, 2, 5].map((value) => option(value, value ? `${value}s` : '自动'));

/**
 * Each control reports only its own field, except the choice of perspective. That one also drops
 * the focus, and for damage received it switches the split to sources; the other perspectives keep
 * the current split.
 */
function TimelineControls({ choices, choose }: { choices: TimelineChoices; choose: Choose }) {
  return (
    <div className={styles.fields}>
      <Select
        label={say('视角', 'Show')}
        options={MODES}
        value={choices.mode}
        onChange={(mode) =>
          choose({ ...NO_FOCUS, mode, stackBy: mode === 'received' ? 'source' : choices.stackBy })
        }
      />
      <Select
        label={say('分层', 'Split by')}
        options={STACKINGS}
        value={choices.stackBy}
        onChange={(stackBy) => choose({ stackBy })}
      />
      <Select
        label={say('图形', 'Chart')}
        options={CHARTS}
        value={choices.chartMode}
        onChange={(chartMode) => choose({ chartMode })}
      />
      <Select
        label={say('数值', 'Value')}
        options={METRICS}
        value={choices.metric}
        onChange={(metric) => choose({ metric })}
      />
      <Select
        label={say('粒度', 'Step')}
        options={BINS}
        value={choices.binSec}
        onChange={(binSec) => choose({ binSec })}
      />
      <Checkbox checked={choices.heroesOnly} onChange={(heroesOnly) => choose({ heroesOnly })}>
        {say('仅英雄', 'Heroes only')}
      </Checkbox>
    </div>
  );
}
