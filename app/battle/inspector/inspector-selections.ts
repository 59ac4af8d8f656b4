/*
 * Derives what the inspector shows from the model's store: the filtered hits and the list of units
 * to choose from. Both list hooks read the store through one selecting hook and recompute their
 * result only when a selected part changes. The texts of the time fields become seconds here, just
 * before the hits are filtered.
 */
import { useDeferredValue, useMemo } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { type KnownUnit, knownUnits } from '#app/battle/inspector/inspector-data';
import { TEAM_LABELS } from '#app/battle/inspector/inspector-labels';
import type { InspectorModel, InspectorState } from '#app/battle/inspector/inspector-model';
import { inspectedName } from '#app/battle/inspector/unit-names';
import { explained, parseTimeFilterText } from '#app/battle/inspector/value-texts';
import { filterDamageTraces } from '#core/combat/inspector/trace-filter';
import { isTranslated, translate } from '#shared/text/translate';

/**
 * The shallow comparison lets callers select several parts in a new object literal: the component
 * renders again only if one of those parts differs.
 */
export function useInspector<Part>({ store }: InspectorModel, select: (state: InspectorState) => Part): Part {
  return useStore(store, useShallow(select));
}

/**
 * The hits that match the filters, and their totals. Filters are applied with a delay, so that typing
 * remains smooth.
 */
export function useShownTraces(model: InspectorModel) {
  const filters = useDeferredValue(useInspector(model, (state) => state.filters));
  // The match time is read only while a recent window is set, and in whole seconds: 61.2 and 61.9
  // both give 61, so small steps of time do not filter the hits again.
  const { traces, localHeroId, referenceTimeSec } = useInspector(model, ({ data, localHeroId }) => ({
    traces: data.traces,
    localHeroId,
    referenceTimeSec:
      filters.recentWindowSec && data.matchTimeSec > 0 ? Math.floor(data.matchTimeSec) : undefined,
  }));
  return useMemo(() => {
    const timeFromSec = parseTimeFilterText(filters.timeFromText);
    const timeToSec = parseTimeFilterText(filters.timeToText);
    // A window of 0 counts as no window.
    const recentWindowSec = filters.recentWindowSec || null;
    return filterDamageTraces(traces, {
      ...filters,
      recentWindowSec,
      localHeroId,
      referenceTimeSec,
      timeFromSec,
      timeToSec,
      inOtherWords: isTranslated() ? explained : undefined,
    });
  }, [traces, filters, localHeroId, referenceTimeSec]);
}

/** The player's hero comes first, then the other heroes, then all other units. */
export function useUnitChoices(model: InspectorModel): { value: number; label: string }[] {
  const { units, traces, localHeroId } = useInspector(model, ({ data: { units, traces }, localHeroId }) => ({
    units,
    traces,
    localHeroId,
  }));
  return useMemo(() => {
    // Equal ranks go by id: if 7 is the player's hero, heroes 3 and 9 and minion 2 are listed as
    // 7, 3, 9, 2.
    const rank = ({ id, kind }: KnownUnit) => (id === localHeroId ? 0 : kind === 'hero' ? 1 : 2);
    return knownUnits(units, traces)
      .sort((a, b) => rank(a) - rank(b) || a.id - b.id)
      .map(({ id, name, team }) => ({
        value: id,
        label: `${inspectedName(name)} · ${translate(TEAM_LABELS[team])} #${id}`,
      }));
  }, [units, traces, localHeroId]);
}
