import { lookaheadEventKey } from '#app/caster/calls/headline-keys';
import { bestOf } from '#app/caster/facts/ranking';
import { SIDE_NAMES, zoneNameAt } from '#app/caster/facts/zones';
import type { CasterScript } from '#app/caster/script/script';
import type {
  LookaheadBeat,
  LookaheadEvent,
  LookaheadEventKind,
  LookaheadHeroFact,
} from '#battle/host/lookahead-beat';
import { PLAY_TEAMS, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

const KEPT_BEHIND_SEC = 15;
const LEAST_BEATS = 4;
const GOLD = { everySec: 15, kept: 24, trendFromSec: 75, trendUntilSec: 125 };
const OPENING_SEC = 35;
/** The picture and the kill feed are slightly behind the match clock. */
const FEED_LAG_SEC = 0.75;
const NEWS: ReadonlySet<LookaheadEventKind> = new Set(['kill', 'objective_kill', 'tower_destroy']);

/** What the simulation has already played beyond a delayed broadcast, and how far it has been planned for. */
export class Foresight {
  teamNames: Readonly<Record<PlayTeam, string>> = SIDE_NAMES;
  /** Oldest first. */
  readonly beats: LookaheadBeat[] = [];
  events: LookaheadEvent[] = [];
  compThesis = '';
  /** Keys of the events that a plan already covers. */
  readonly consumedKeys = new Set<string>();
  plannedUntilSec = 0;
  openingDone = false;
  private readonly seenKeys = new Set<string>();
  private readonly goldHistory: { timeSec: number; diff: number }[] = [];

  constructor(private readonly script: CasterScript) {}

  get enabled(): boolean {
    return this.beats.length > 0;
  }

  get latestSimTimeSec(): number {
    return this.beats.at(-1)?.simTimeSec ?? 0;
  }

  /** Stores a beat, unless it is malformed or not ahead of both the broadcast and the previous beat. */
  take(beat: LookaheadBeat, teamNames: Foresight['teamNames'], playheadSec: number): void {
    const { simTimeSec, displayTimeSec, delaySec, events, heroes } = beat;
    const isAhead = delaySec > 0 && simTimeSec > displayTimeSec && simTimeSec >= this.latestSimTimeSec;
    if (
      !isAhead ||
      !Number.isFinite(simTimeSec - displayTimeSec) ||
      !Array.isArray(events) ||
      !Array.isArray(heroes)
    )
      return;
    if (displayTimeSec >= OPENING_SEC && !this.openingDone) {
      this.openingDone = true;
      this.plannedUntilSec = Math.max(this.plannedUntilSec, displayTimeSec + 0.5);
    }
    const { beats, goldHistory, seenKeys } = this;
    this.teamNames = teamNames;
    beats.push(beat);
    if (simTimeSec - (goldHistory.at(-1)?.timeSec ?? -Infinity) >= GOLD.everySec) {
      if (goldHistory.push({ timeSec: simTimeSec, diff: goldDiffOf(beat) }) > GOLD.kept) goldHistory.shift();
    }
    if (!this.compThesis && heroes.length >= 6) {
      const { compTiming, compThesis } = this.script.briefs;
      const [blueComp, redComp] = PLAY_TEAMS.map(
        (side) => compTiming[describeCompTimingZh(heroes.filter(({ team }) => team === side))],
      ) as [string, string];
      this.compThesis = compThesis({ ...teamNames, blueComp, redComp });
    }
    const cutOffSec = Math.max(0, playheadSec - KEPT_BEHIND_SEC);
    while (beats.length > LEAST_BEATS && beats[0]!.simTimeSec < cutOffSec) beats.shift();
    const isNew = (event: LookaheadEvent) => {
      const key = lookaheadEventKey(event);
      // The time of a beat is rounded to hundredths of a second, the times of its events are not.
      return event.timeSec <= simTimeSec + 0.01 && !seenKeys.has(key) && seenKeys.add(key);
    };
    this.events = [...this.events, ...events.filter(isNew)].filter(({ timeSec }) => timeSec >= cutOffSec);
  }

  /**
   * Whether a major event is so close that a line started now would be interrupted or would delay its
   * announcement.
   */
  isNewsWithin(nowSec: number, seconds: number): boolean {
    return this.events.some(
      ({ kind, timeSec }) => NEWS.has(kind) && timeSec > nowSec - FEED_LAG_SEC && timeSec <= nowSec + seconds,
    );
  }

  findLookaheadBeatNearest(atSec: number): LookaheadBeat | undefined {
    return bestOf(this.beats, ({ simTimeSec }) => -Math.abs(simTimeSec - atSec));
  }

  /** How much the gold difference has moved towards the blue team in about two minutes. */
  goldTrendAt(beat: LookaheadBeat): number {
    const base = this.goldHistory.find(({ timeSec }) => {
      const ageSec = beat.simTimeSec - timeSec;
      return ageSec >= GOLD.trendFromSec && ageSec <= GOLD.trendUntilSec;
    });
    return base ? goldDiffOf(beat) - base.diff : 0;
  }

  /** The pits of epic monsters are called by the name of their river half while they are empty. */
  describeLookaheadZoneZh(map: MapLayout, place: Vec2, atSec: number): string {
    const zone = zoneNameAt(map, place);
    const beat = this.findLookaheadBeatNearest(atSec);
    if (!beat) return zone;
    if (zone.includes('大龙')) return beat.baronAlive || beat.pioneerAlive ? zone : '上半河道';
    return zone.includes('灵龙') && !beat.dragonAlive ? '下半河道' : zone;
  }

  /** Allows events that the broadcast has not reached to be planned again. */
  forgetPlans(playheadSec: number): void {
    this.plannedUntilSec = 0;
    for (const event of this.events)
      if (event.timeSec > playheadSec) this.consumedKeys.delete(lookaheadEventKey(event));
  }
}

export function goldDiffOf({ blueGold, redGold }: LookaheadBeat): number {
  return Math.round(blueGold - redGold);
}

function describeCompTimingZh(
  heroes: readonly LookaheadHeroFact[],
): keyof CasterScript['briefs']['compTiming'] {
  const count = (...archetypes: string[]) =>
    heroes.filter(({ archetype }) => archetypes.includes(archetype)).length;
  if (count('tank', 'fighter', 'assassin') >= 3) return 'early';
  return count('marksman', 'mage') >= 3 ? 'late' : 'steady';
}
