/*
 * Derives a reduced copy of each snapshot and leaves the original untouched. An event belongs to
 * the timeline in which its id was first seen, and passes only while that timeline is current and
 * its time has been reached.
 */
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import type { SpectateAnalytics } from '#shared/view/spectate-records';

interface TimedEvent {
  id: number;
  timeSec: number;
}

/**
 * Removes what the casters must not know: events after the current playback time, places hidden by the fog,
 * and events from before the last reset.
 */
export class SnapshotFilter {
  private timeline = 0;
  /** Id of an event → the timeline in which it first appeared. */
  private readonly eventTimeline = new Map<string, number>();

  /**
   * Must run before the first snapshot after a reset is filtered. Otherwise its new events are
   * assigned to the old timeline and disappear.
   */
  startTimeline(): void {
    this.timeline++;
  }

  filter(hud: HudSnapshot): HudSnapshot {
    const { matchTimeSec: nowSec, spectateAnalytics } = hud;
    // The timeline is looked up before the time is compared, so events that are still in the
    // future are registered too and stay excluded after a reset.
    const passes = (list: string) => (event: TimedEvent) =>
      this.timelineOf(`${list}${event.id}`) === this.timeline && event.timeSec <= nowSec;
    return {
      ...hud,
      killFeed: hud.killFeed.filter(passes('kill')).map(withoutFogSecrets),
      recentSkillCasts: hud.recentSkillCasts?.filter(passes('cast')),
      recentMicroEvents: hud.recentMicroEvents?.filter(passes('micro')),
      spectateAnalytics: spectateAnalytics && analyticsUntil(spectateAnalytics, nowSec),
    };
  }

  private timelineOf(event: string): number {
    const timeline = this.eventTimeline.get(event) ?? this.timeline;
    this.eventTimeline.set(event, timeline);
    return timeline;
  }
}

function withoutFogSecrets(entry: KillFeedEntry): KillFeedEntry {
  // Only an explicit false hides the place; undefined counts as known.
  if (entry.positionKnown !== false) return entry;
  return { ...entry, coreX: undefined, coreY: undefined, lethalSkillSlot: undefined };
}

function analyticsUntil(analytics: SpectateAnalytics, nowSec: number): SpectateAnalytics {
  const { goldTimeline, teamfight: fight, baronPowerplay } = analytics;
  // A finished fight appears only at its end: start 100 and duration 20 give 120.
  const isFightKnown = fight && fight.startTimeSec + (fight.active ? 0 : fight.durationSec) <= nowSec;
  return {
    ...analytics,
    goldTimeline: goldTimeline.filter(({ timeSec }) => timeSec <= nowSec),
    teamfight: isFightKnown ? fight : null,
    baronPowerplay: baronPowerplay && baronPowerplay.startTimeSec <= nowSec ? baronPowerplay : null,
  };
}
