import type { TimelineMarker } from '#app/battle/battle-model';
import { MAP_EXTENT } from '#client/platform/scene-coordinates';
import { clockOf } from '#shared/text/clock';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { say } from '#ui/language/i18n';

const RATES = [0.5, 1, 2, 4, 8];
/** Playback starts this long before the marker. */
export const BOOKMARK_LEAD_MS = 3000;
const LOOK_BACK_SEC = 8;

export function nextRate(rate: number): number {
  const index = RATES.findIndex((offered) => offered >= rate);
  return RATES[(index + 1) % RATES.length]!;
}

export const NEXT_FOG_VIEW: Readonly<Record<FogViewMode, FogViewMode>> = {
  all: 'blue',
  blue: 'red',
  red: 'all',
};

/**
 * The marker to jump to. During the lead time before the last target, the position counts as being at that
 * marker.
 */
export function findBookmark(
  bookmarks: readonly TimelineMarker[],
  direction: 1 | -1,
  { playheadMs, jumpedToMs = -Infinity }: { playheadMs: number; jumpedToMs?: number },
): TimelineMarker | undefined {
  const marks = bookmarks.toSorted((a, b) => a.timeMs - b.timeMs);
  if (direction < 0) return marks.findLast(({ timeMs }) => timeMs < playheadMs - 2500);
  const isInLead = jumpedToMs - playheadMs <= BOOKMARK_LEAD_MS + 500;
  // A fallen turret has two markers close together, and a jump from one to the other would look like none.
  const fromMs = isInLead ? Math.max(playheadMs, jumpedToMs) : playheadMs;
  return marks.find(({ timeMs }) => timeMs > fromMs + 1500);
}

/** Creates a highlight from the last seconds, to be shown on the whole screen or in a small window. */
export function lastSecondsOf(
  { matchTimeSec, spectatorDirector: director }: HudSnapshot,
  control: 'mob' | 'pip',
): HighlightMoment {
  const timeSec = Math.max(2, matchTimeSec);
  const clock = `(${clockOf(timeSec)})`;
  const [titleEn, summaryZh, summaryEn] =
    control === 'mob'
      ? ['Last 8s', '60帧慢放回看刚刚的战场画面', '60fps slow-mo replay']
      : [`Last 8s ${clock}`, '画中画小窗慢放回看刚刚的战场画面', 'PiP slow-mo replay of last 8s'];
  return {
    id: `${control}_now_${Math.floor(timeSec)}`,
    kind: 'solo_kill',
    timeSec,
    startSec: Math.max(0, timeSec - LOOK_BACK_SEC),
    endSec: timeSec,
    focusCoreX: director?.focusCoreX ?? MAP_EXTENT / 2,
    focusCoreY: director?.focusCoreY ?? MAP_EXTENT / 2,
    focusHeroId: director?.focusHeroId ?? null,
    heroName: say('实时回看', 'Live Replay'),
    victimName: '',
    team: 'blue',
    multiKill: 0,
    goldSwing: 0,
    score: 60,
    titleZh: say(`近 8 秒回放 ${clock}`, titleEn),
    titleEn,
    summaryZh: say(summaryZh, summaryEn),
    summaryEn,
  };
}
