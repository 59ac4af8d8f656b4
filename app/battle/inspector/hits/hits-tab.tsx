/*
 * Joins the filters, the totals, the list of hits and the explanation of one hit. The filtered
 * list from useShownTraces feeds all of it, the export included, so the figures match what is
 * listed. A click in the list goes to the model and comes back as selectedTraceId.
 */
import { FilterBar } from '#app/battle/inspector/hits/filter-bar.tsx';
import { HitExplanation } from '#app/battle/inspector/hits/hit-explanation.tsx';
import { CombatTraceList } from '#app/battle/inspector/hits/trace-list.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { keepReferencedSnapshots, sidesOf } from '#app/battle/inspector/inspector-data';
import type { InspectorModel } from '#app/battle/inspector/inspector-model';
import { useInspector, useShownTraces } from '#app/battle/inspector/inspector-selections';
import { byTypeText } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/catalogs/number-format';
import { Button } from '#ui/controls/button.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { downloadFile } from '#ui/files/download-file';
import { say } from '#ui/language/i18n';

export function HitsTab({ model }: { model: InspectorModel }) {
  const { items, summary } = useShownTraces(model);
  // Selects the whole state, so this tab renders again on any change in the store.
  const { data, followNewest, selectedTraceId } = useInspector(model, (state) => state);
  // Falls back to the first listed hit both while following and when the picked hit is filtered
  // out. With hits 9, 8, 7 listed and 7 picked, following shows 9 and otherwise 7 shows, until a
  // filter removes it. An empty list gives undefined, and the explanation is left out.
  const selected = (followNewest ? undefined : items.find(({ id }) => id === selectedTraceId)) ?? items[0];
  // Saves the listed hits, not all recorded ones, and passes the stat snapshots through a filter
  // by those same hits. The file name carries the rounded match time, so 93.6 seconds gives
  // "combat-calc-traces-94s.json".
  const exportShown = () => {
    const { matchTimeSec } = data;
    const statSnapshots = keepReferencedSnapshots(data.statSnapshots, items);
    const text = JSON.stringify(
      { exportedAt: new Date().toISOString(), matchTimeSec, summary, traces: items, statSnapshots },
      null,
      2,
    );
    downloadFile(
      new Blob([text], { type: 'application/json' }),
      `combat-calc-traces-${Math.round(matchTimeSec)}s.json`,
    );
  };
  return (
    <>
      <FilterBar model={model} />
      <div className={styles.controls}>
        <p className={styles.grow}>
          {summary.count}/{data.traces.length} {say('次 · 折后', 'hits · damage')}{' '}
          <b>{num(summary.totalPostMit, 0)}</b>
          {say(`（${byTypeText(summary.byType)}）`, ` (${byTypeText(summary.byType)}) `)}·{' '}
          {say('盾吸', 'shielded')} {num(summary.totalShieldAbsorbed, 0)} · {say('实扣', 'HP lost')}{' '}
          <b>{num(summary.totalFinalHp, 0)}</b> · DPS {num(summary.dps, 0)}
        </p>
        <Checkbox checked={followNewest} onChange={(followNewest) => model.set({ followNewest })}>
          {say('跟随最新', 'Follow the newest')}
        </Checkbox>
        <Button size="small" glyph="download" onClick={exportShown}>
          {say('导出 JSON', 'Export JSON')}
        </Button>
      </div>
      <div className={styles.split}>
        <CombatTraceList
          items={items}
          totalRecorded={data.traces.length}
          selectedId={selected?.id}
          onSelect={model.select}
        />
        <div className={styles.scroller}>
          {selected && <HitExplanation trace={selected} {...sidesOf(selected, data)} />}
        </div>
      </div>
    </>
  );
}
