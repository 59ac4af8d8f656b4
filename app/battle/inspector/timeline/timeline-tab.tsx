/*
 * Feeds the timeline view from the inspector's state and sends its requests back to the model:
 * jumping to a hit sets an empty filter before selecting it, while syncing a period filters the
 * model by that time range.
 */
import { type InspectorModel, timeRangeFilter } from '#app/battle/inspector/inspector-model';
import { useInspector } from '#app/battle/inspector/inspector-selections';
import { DamageTimelineView } from '#app/battle/inspector/timeline/damage-timeline-view.tsx';

export function TimelineTab({ model }: { model: InspectorModel }) {
  const { data, targetId, localHeroId } = useInspector(model, (state) => state);
  return (
    <DamageTimelineView
      {...data}
      defaultTargetId={targetId}
      localHeroId={localHeroId}
      onJumpToTraceDetail={(traceId) => {
        model.showOnly({});
        model.select(traceId);
      }}
      onSyncTimeRangeToTraces={(startSec, endSec) => model.showOnly(timeRangeFilter(startSec, endSec))}
    />
  );
}
