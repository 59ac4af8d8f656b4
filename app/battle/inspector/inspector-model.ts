import { createStore } from 'zustand';
import { type CombatInspectorData, mergePayload, NO_DATA } from '#app/battle/inspector/inspector-data';
import { withReadableNames } from '#app/battle/inspector/unit-names';
import { clockText } from '#app/battle/inspector/value-texts';
import type { BattleClient } from '#battle/client/battle-client';
import type { DamageTraceFilter } from '#core/combat/inspector/trace-filter';

export type InspectedSession = Pick<BattleClient, 'onCombatDebug' | 'setCombatDebugSubscription'>;
export type InspectorTab = 'traces' | 'analytics' | 'timeline' | 'units' | 'preview';

/** The values of the filter controls. Times are still unparsed text. */
export interface TraceFilters
  extends Omit<DamageTraceFilter, 'localHeroId' | 'referenceTimeSec' | 'timeFromSec' | 'timeToSec'> {
  timeFromText: string;
  timeToText: string;
}

export const NO_FILTERS: TraceFilters = {
  perspective: 'all',
  sourceId: 'all',
  sourceKind: 'all',
  sourceTeam: 'all',
  targetId: 'all',
  targetKind: 'all',
  targetTeam: 'all',
  damageType: 'all',
  sourceKindTag: 'all',
  onlyCrit: false,
  onlyShielded: false,
  onlyKilled: false,
  onlyBlockedOrMissed: false,
  recentWindowSec: null,
  timeFromText: '',
  timeToText: '',
  searchText: '',
  sortBy: 'time',
  sortDir: 'desc',
};

/** An id of 0 means that no unit is selected. */
export interface InspectorState {
  data: CombatInspectorData;
  isOpen: boolean;
  tab: InspectorTab;
  paused: boolean;
  followNewest: boolean;
  selectedTraceId: number | null;
  filters: TraceFilters;
  localHeroId: number;
  selectedTargetId: number;
  attackerId: number;
  targetId: number;
}

export type InspectorModel = ReturnType<typeof createInspectorModel>;

/** State of the inspector of one battle, and its requests to the match host. */
export function createInspectorModel(session: InspectedSession, start: Partial<InspectorState> = {}) {
  const store = createStore<InspectorState>(() => ({
    data: NO_DATA,
    isOpen: false,
    tab: 'traces',
    paused: false,
    followNewest: true,
    selectedTraceId: null,
    filters: NO_FILTERS,
    localHeroId: 0,
    selectedTargetId: 0,
    attackerId: 0,
    targetId: 0,
    ...start,
  }));
  const set = (change: Partial<InspectorState>) =>
    store.setState((state) => withInspectedUnits({ ...state, ...change }));

  return {
    store,
    set,
    /** Receives data from the host and sends it the current selection. Returns a function that stops this. */
    connect(): () => void {
      let lastWish = '';
      let wasOpen = false;
      const tellHost = ({
        isOpen,
        paused,
        localHeroId,
        selectedTargetId,
        attackerId,
        targetId,
      }: InspectorState) => {
        const inspectUnitIds = [...new Set([localHeroId, selectedTargetId, attackerId, targetId])].filter(
          (id) => id > 0,
        );
        const wish = { enabled: isOpen, paused, inspectUnitIds };
        if (JSON.stringify(wish) === lastWish) return;
        const requestFullSync = isOpen && !wasOpen;
        // If the host runs in the same thread, it replies during this call.
        lastWish = JSON.stringify(wish);
        wasOpen = isOpen;
        session.setCombatDebugSubscription({ ...wish, requestFullSync });
      };
      const stopListening = session.onCombatDebug((payload) =>
        set({ data: mergePayload(store.getState().data, withReadableNames(payload)) }),
      );
      const stopTelling = store.subscribe(tellHost);
      tellHost(store.getState());
      return () => {
        stopListening();
        stopTelling();
        session.setCombatDebugSubscription({ enabled: false });
      };
    },
    filter(change: Partial<TraceFilters>): void {
      set({ filters: { ...store.getState().filters, ...change } });
    },
    /** Opens the list with only these hits. */
    showOnly(filters: Partial<TraceFilters>): void {
      set({ tab: 'traces', filters: { ...NO_FILTERS, ...filters } });
    },
    select(selectedTraceId: number): void {
      set({ selectedTraceId, followNewest: false });
    },
    clear(): void {
      const { data, isOpen, paused } = store.getState();
      set({ data: { ...data, traces: [], statSnapshots: {} }, selectedTraceId: null });
      session.setCombatDebugSubscription({ enabled: isOpen, clearHistory: true, paused });
    },
  };
}

/** Replaces missing or unselected units by the player's hero and its most likely opponent. */
function withInspectedUnits(state: InspectorState): InspectorState {
  const {
    localHeroId,
    selectedTargetId,
    data: { units },
  } = state;
  const isGone = (id: number) => id === 0 || (units.length > 0 && !units.some((unit) => unit.id === id));
  const attackerId = localHeroId > 0 && isGone(state.attackerId) ? localHeroId : state.attackerId;
  const chosenId = selectedTargetId > 0 && isGone(state.targetId) ? selectedTargetId : state.targetId;
  const ownTeam = units.find(({ id }) => id === localHeroId)?.team ?? 'blue';
  const foe =
    units.find(({ kind, team }) => kind === 'hero' && team !== ownTeam) ??
    units.find(({ id }) => id !== localHeroId);
  return { ...state, attackerId, targetId: chosenId || (foe?.id ?? 0) };
}

/** Widened to the tenths of a second that the fields show, so that no hit of the range is left out. */
export function timeRangeFilter(startSec: number, endSec: number): Partial<TraceFilters> {
  return {
    recentWindowSec: null,
    timeFromText: clockText(Math.floor(startSec * 10) / 10),
    timeToText: clockText(Math.ceil(endSec * 10) / 10),
  };
}
