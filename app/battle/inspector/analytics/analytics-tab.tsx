/*
 * Joins the filter bar and the charts to the inspector model. The traces that pass the current
 * filters are summed up for the charts, and each click in a chart goes back to the model as a
 * filter, which in turn changes the traces.
 */
import { useMemo } from 'react';
import { CombatAnalyticsView } from '#app/battle/inspector/analytics/analytics-view.tsx';
import { FilterBar } from '#app/battle/inspector/hits/filter-bar.tsx';
import {
  type InspectorModel,
  type TraceFilters,
  timeRangeFilter,
} from '#app/battle/inspector/inspector-model';
import { useShownTraces } from '#app/battle/inspector/inspector-selections';
import { aggregateDamageTraces } from '#core/combat/inspector/trace-aggregates';

/** Charts of all hits. A click on a bar or row adds a filter and opens the list of these hits. */
export function AnalyticsTab({ model }: { model: InspectorModel }) {
  const { items } = useShownTraces(model);
  // Summed up again only when the list itself is replaced, not on every render.
  const analytics = useMemo(() => aggregateDamageTraces(items), [items]);
  // Each chart passes only the filters it knows; a pair sets source and target together.
  const narrow = (filters: Partial<TraceFilters>) => {
    model.filter(filters);
    model.set({ tab: 'traces' });
  };
  return (
    <>
      <FilterBar model={model} />
      <CombatAnalyticsView
        analytics={analytics}
        onSelectTimeBucket={(startSec, endSec) => narrow(timeRangeFilter(startSec, endSec))}
        onFilterBySource={(sourceId) => narrow({ sourceId })}
        onFilterByTarget={(targetId) => narrow({ targetId })}
        onFilterBySkill={(searchText) => narrow({ searchText })}
        onFilterByPair={(sourceId, targetId) => narrow({ sourceId, targetId })}
      />
    </>
  );
}
