/*
 * Holds the state of the timeline's selections and the rules derived from it. The choices decide
 * which units are offered with which damage, and which hits remain after focusing on a unit or a
 * skill. Whether a focused unit is meant as target or as source depends on mode and stacking, so
 * that test is shared with the panel that sets the focus.
 */
import { type KnownUnit, knownUnits } from '#app/battle/inspector/inspector-data';
import type { ChartMode } from '#app/battle/inspector/timeline/timeline-shapes';
import type { DamageTimeline, DamageTimelineOptions } from '#core/combat/inspector/damage-timeline';
import type { DamageTrace } from '#core/model/damage-trace';

export interface TimeWindow {
  startSec: number;
  endSec: number;
  /** Set if a single bin was selected by a click. */
  isLocked?: boolean;
}

/** Everything selected in the timeline. */
export interface TimelineChoices
  extends Required<Omit<DamageTimelineOptions, 'rangeStartSec' | 'rangeEndSec'>> {
  chartMode: ChartMode;
  /**
   * Null while no period is chosen.
   */
  window: TimeWindow | null;
  focusedUnitId: number | null;
  /**
   * Has the form sourceId|sourceLabel|damageType, which focusedHits rebuilds for each hit; a key
   * in another form would match nothing.
   */
  focusedSkillKey: string | null;
  selectedHitId: number | null;
}

/**
 * Spread into the choices to clear both focuses together.
 */
export const NO_FOCUS = { focusedUnitId: null, focusedSkillKey: null };

export function firstChoices(defaultTargetId: number): TimelineChoices {
  // A default target of 0 or less leaves the selection of units empty.
  return {
    mode: 'received',
    selectedUnitIds: defaultTargetId > 0 ? [defaultTargetId] : [],
    heroesOnly: false,
    stackBy: 'source',
    chartMode: 'stacked',
    metric: 'postMit',
    binSec: 0,
    window: null,
    ...NO_FOCUS,
    selectedHitId: null,
  };
}

/** The units that can be selected with their damage, the highest first. */
export function rosterOf(
  units: readonly KnownUnit[],
  traces: readonly DamageTrace[],
  { mode, heroesOnly }: Pick<TimelineChoices, 'mode' | 'heroesOnly'>,
) {
  // A hit of 100 from unit 3 on unit 7 adds 100 to 7 when received, to 3 when dealt, and to both
  // in any other mode.
  const sums = new Map<number, number>();
  for (const { sourceId, targetId, postMitigationDamage } of traces) {
    if (mode !== 'received') sums.set(sourceId, (sums.get(sourceId) ?? 0) + postMitigationDamage);
    if (mode !== 'dealt') sums.set(targetId, (sums.get(targetId) ?? 0) + postMitigationDamage);
  }
  // Units without a counted hit stay listed with 0. Sums within 0.0001 of each other rank by id,
  // so rounding errors do not decide the order.
  return knownUnits(units, traces)
    .filter(({ kind }) => !heroesOnly || kind === 'hero')
    .map((unit) => ({ ...unit, damage: sums.get(unit.id) ?? 0 }))
    .sort((a, b) => (Math.abs(b.damage - a.damage) > 1e-4 ? b.damage - a.damage : a.id - b.id));
}

export function isWindowLost(
  { startSec, endSec }: TimeWindow,
  { matchedCount, minSec, maxSec }: DamageTimeline,
): boolean {
  // Half a second of slack: for a timeline from 10 to 20 s, a period ending at 9.6 is kept and one
  // ending at 9.4 is lost.
  return matchedCount === 0 || endSec < minSec - 0.5 || startSec > maxSec + 0.5;
}

export function listsTargets({ mode, stackBy }: TimelineChoices): boolean {
  return mode === 'dealt' && stackBy === 'target';
}

/** The selected hits, and the one to explain: the one chosen in the list, otherwise the hardest. */
export function focusedHits(windowTraces: readonly DamageTrace[], choices: TimelineChoices) {
  const { focusedUnitId, focusedSkillKey, selectedHitId } = choices;
  // A focus that is null lets every hit through; if both are set, a hit must match both.
  const hits = windowTraces.filter(
    ({ sourceId, targetId, sourceLabel, damageType }) =>
      (focusedUnitId === null || focusedUnitId === (listsTargets(choices) ? targetId : sourceId)) &&
      (focusedSkillKey === null || focusedSkillKey === `${sourceId}|${sourceLabel}|${damageType}`),
  );
  // Of equally hard hits the first wins. Starting from hits[0] makes an empty list yield
  // undefined, where a reduce without a start value would throw.
  const hardest = hits.reduce(
    (best, hit) => (best && best.postMitigationDamage >= hit.postMitigationDamage ? best : hit),
    hits[0],
  );
  // A selected hit that the focuses have filtered out is passed over in favour of the hardest.
  return { hits, focused: hits.find(({ id }) => id === selectedHitId) ?? hardest };
}

/** Props of the chart and the panels below it. */
export interface TimelinePart {
  timeline: DamageTimeline;
  choices: TimelineChoices;
  choose(change: Partial<TimelineChoices>): void;
}
