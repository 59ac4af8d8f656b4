import type {
  DirectorCandidate,
  DirectorEvent,
  HeatImpulse,
  HighlightLock,
  KillSpotlight,
  StoryLock,
} from '#client/director/director-records';
import { type Pit, pitsOf } from '#client/director/pits';
import { MAP_EXTENT } from '#client/platform/scene-coordinates';
import { clamp, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { TextPair } from '#shared/text/text-pair';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { HeatLevel } from '#shared/view/spectate-records';

export const LONG_AGO = -99;
/** Everything within this distance belongs to the same scene. */
export const SCENE_REACH = 1650;
/** Moves beyond the first distance count as a new shot. Those beyond the second cross the map and are cut. */
export const MAJOR_MOVE = 1100;
export const CROSS_MAP_MOVE = 2200;
const KEPT_ORIGINS = 3;

/** Everything that the director knows about a match. A reset creates a new one. */
export class DirectorState {
  playheadSec = 0;
  hasPlayhead = false;

  readonly pendingEvents: DirectorEvent[] = [];
  readonly impulses: HeatImpulse[] = [];
  spotlights: KillSpotlight[] = [];
  nextSpotlightId = 1;
  recentUltCaster: (Vec2 & { heroId: number; timeSec: number }) | null = null;

  /** Velocities are per second of real time, so that a slowed match is followed at its own speed. */
  readonly heroMotion = new Map<number, Vec2 & { vx: number; vy: number }>();
  readonly lastSeenHeroSec = new Map<number, number>();
  readonly lastAliveHeroes: InterpolatedUnit[] = [];
  /** Heroes seen dead and not alive since. In the view of one team, others may only be out of sight. */
  readonly fallenHeroIds = new Set<number>();
  lastFall: (Vec2 & { timeSec: number }) | null = null;

  highlightLock: HighlightLock | null = null;
  storyLock: StoryLock | null = null;
  storyboardActive = false;
  storyEmptySinceSec: number | null = null;

  activeCandidate: DirectorCandidate | null = null;
  activeSinceSec = LONG_AGO;
  lastMajorSwitchSec = LONG_AGO;
  lastCrossMapSwitchSec = LONG_AGO;
  readonly recentShotOrigins: (Vec2 & { leftAtSec: number })[] = [];
  missingSinceSec: number | null = null;
  activeCalmHeroId: number | null = null;
  lastCalmSwitchSec = LONG_AGO;
  calmRotateCursor = 0;

  cinemaSmoothedBaseYawRad = 0;
  shotMoveIndex = 0;
  shotMoveStartSec = 0;
  preferredHeroId: number | null = null;
  povTrackedHeroId: number | null = null;
  povLastSwitchSec = LONG_AGO;
  povDeathLingerUntilSec = LONG_AGO;
  povLastAlivePos: Vec2 | null = null;

  readonly focus: Vec2 = { x: MAP_EXTENT / 2, y: MAP_EXTENT / 2 };
  smoothedSpread = 340;
  /** Whether a shot has been composed yet. */
  smoothedInitialized = false;
  lastHeatLevel: HeatLevel = 'calm';
  lastFocusHeroId: number | null = null;
  lastReason: TextPair = ['智能导播待命', 'Auto-Director Ready'];
  lastShotTag: TextPair = ['智能构图', 'Smart Frame'];

  readonly pits: readonly Pit[];

  constructor(readonly map: MapLayout) {
    this.pits = pitsOf(map);
  }

  get storyInForce(): StoryLock | null {
    return this.storyLock && this.storyLock.untilSec > this.playheadSec ? this.storyLock : null;
  }

  findHero(id: number | null | undefined): InterpolatedUnit | undefined {
    return this.lastAliveHeroes.find((hero) => hero.id === id);
  }

  /** Records a change of the shot. Returns whether it crosses the map. */
  recordShotMove(distance: number): boolean {
    if (!this.smoothedInitialized || distance <= MAJOR_MOVE) return false;
    this.activeSinceSec = this.lastMajorSwitchSec = this.playheadSec;
    const origins = this.recentShotOrigins;
    if (origins.push({ ...this.focus, leftAtSec: this.playheadSec }) > KEPT_ORIGINS) origins.shift();
    if (distance <= CROSS_MAP_MOVE) return false;
    this.lastCrossMapSwitchSec = this.playheadSec;
    return true;
  }

  isRecentShotOrigin(place: Vec2, windowSec: number): boolean {
    return this.recentShotOrigins.some(
      (origin) => this.playheadSec - origin.leftAtSec < windowSec && isWithin(origin, place, CROSS_MAP_MOVE),
    );
  }
}

export function isStoryShot(candidate: DirectorCandidate | null): boolean {
  return candidate?.id.startsWith('story_') === true;
}

/** Keeps the view inside the map, since there is nothing to see beyond its edge. */
export function insideMap({ x, y }: Vec2, margin = 600): Vec2 {
  return { x: clamp(x, margin, MAP_EXTENT - margin), y: clamp(y, margin, MAP_EXTENT - margin) };
}

export function meanPoint<Point extends Vec2>(points: readonly Point[], weightOf = (_: Point) => 1): Vec2 {
  let x = 0;
  let y = 0;
  let total = 0;
  for (const point of points) {
    const weight = weightOf(point);
    x += point.x * weight;
    y += point.y * weight;
    total += weight;
  }
  return { x: x / total, y: y / total };
}

/** If several have the highest score, the first one is returned. */
export function bestOf<Item>(items: readonly Item[], scoreOf: (item: Item) => number): Item | undefined {
  let best: Item | undefined;
  let highest = -Infinity;
  for (const item of items) {
    const score = scoreOf(item);
    if (score <= highest) continue;
    best = item;
    highest = score;
  }
  return best;
}
