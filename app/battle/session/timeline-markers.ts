import type { TimelineMarker } from '#app/battle/battle-model';
import { sideName, unitName } from '#app/battle/hud/hud-texts';
import type { ReplayMarker, ReplayMarkerKind } from '#shared/replay/replay-file';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { say } from '#ui/language/i18n';

/** Number of older markers that are kept. */
const KEPT_MARKERS = 40;

const OBJECTIVES = [
  { count: 'blueTowers', kind: 'tower', zh: '蓝方推塔', en: 'Blue Tower' },
  { count: 'redTowers', kind: 'tower', zh: '红方推塔', en: 'Red Tower' },
  { count: 'blueDragons', kind: 'dragon', zh: '蓝方击杀灵龙', en: 'Blue Dragon' },
  { count: 'redDragons', kind: 'dragon', zh: '红方击杀灵龙', en: 'Red Dragon' },
] as const;

/**
 * The longest time between two snapshots while a match is watched, even at the highest speed. If more has passed, the
 * viewer has jumped or was away. An event that he watches again differs by less from the time of its marker.
 */
const LONGEST_STEP_MS = 5000;

/** Creates timeline markers for the events of a running match. */
export class TimelineMarkers {
  private previous: HudSnapshot | undefined;

  /** Returns the same list if there are no new events. */
  extend(markers: TimelineMarker[], hud: HudSnapshot): TimelineMarker[] {
    const events: TimelineMarker[] = [];
    for (const { timeSec, kind = 'kill', ...entry } of hud.killFeed) {
      const label = () =>
        `${unitName(entry.killerName || sideName(entry.killerTeam))} → ${unitName(entry.victimName)}`;
      events.push({ timeMs: Math.round(timeSec * 1000), kind, label });
    }
    const { previous = hud } = this;
    const timeMs = Math.round(hud.matchTimeSec * 1000);
    // The counters include events that the viewer has not seen, whose time is unknown.
    const followsOn = timeMs - previous.matchTimeSec * 1000 <= LONGEST_STEP_MS;
    for (const { count, kind, zh, en } of OBJECTIVES) {
      if (followsOn && hud[count] > previous[count]) events.push({ timeMs, kind, label: () => say(zh, en) });
    }
    this.previous = hud;
    const added = events.filter((event) => !markers.some((marker) => isSameEvent(marker, event)));
    return added.length > 0 ? [...markers.slice(-KEPT_MARKERS), ...added] : markers;
  }
}

function isSameEvent(a: TimelineMarker, b: TimelineMarker): boolean {
  return Math.abs(a.timeMs - b.timeMs) <= LONGEST_STEP_MS && a.label() === b.label();
}

/** The event that each kind of marker in a replay file stands for. */
const MARKER_EVENTS: Record<
  ReplayMarkerKind,
  readonly [kind: TimelineMarker['kind'], zh: string, en: string]
> = {
  kill: ['kill', '击杀', 'Kill'],
  turret: ['tower', '推塔', 'Turret'],
  dragon: ['dragon', '击杀灵龙', 'Dragon'],
  baron: ['baron', '击杀大龙', 'Abyssal Dragon'],
  herald: ['herald', '击杀先锋', 'Pioneer'],
  teamfight: ['kill', '团战', 'Teamfight'],
};

/** Creates a marker from those stored in a replay file. */
export function markerOfReplay(marker: ReplayMarker): TimelineMarker {
  const { timeMs, kind: fileKind, team, detail } = marker;
  const [kind, zh, en] = MARKER_EVENTS[fileKind];
  const [zhSide, enSide] = team === 'blue' ? ['蓝方', 'Blue'] : ['红方', 'Red'];
  const label = () => detail ?? say(`${zhSide} ${zh}`, `${enSide} ${en}`);
  return { timeMs, kind, label };
}
