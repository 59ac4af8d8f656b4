/*
 * Shows a glowing path that leads a hero to the end of a lane, and decides when it appears,
 * follows, dissolves and disappears. The constructor samples the path into frames, and the ribbon,
 * both particle clouds and the beacon are built from these and share one set of uniforms. Each
 * `update` first tracks the hero, then advances the reveal or dissolve clock, and finally copies
 * the state into the uniforms. `dissolveElapsedSec` carries the phase: negative while leading, up
 * to LANE_GUIDE_DISSOLVE_SEC while dissolving, and larger once gone.
 */
import { CylinderGeometry, Group, Mesh, PlaneGeometry, Points, type ShaderMaterial, Vector4 } from 'three';
import { easeToward } from '#client/platform/easing';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { QualityName } from '#client/render/quality-presets';
import { compileLater } from '#client/render/shader-prewarm';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import type { GlowPalette } from '#client/scenery/glow-palette';
import {
  createBeaconMaterial,
  createParticleMaterial,
  createRibbonMaterial,
  type GuideUniforms,
} from '#client/scenery/opening/lane-guide-shaders';
import {
  createParticleGeometry,
  createRibbonGeometry,
  placeParticles,
  seatRibbon,
} from '#client/scenery/opening/lane-guide-shapes';
import {
  aimFrame,
  buildLaneGuideWaypoints,
  type LaneGuideFrame,
  normalizeGuideLane,
  sampleLaneGuidePath,
} from '#client/scenery/opening/lane-path';
import { OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { createSeededUnitRandom } from '#client/scenery/seeded-unit-random';
import { clamp, clamp01, distSq, smoothShare } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';

export interface LaneGuidePlan {
  team: PlayTeam;
  lane: SeatRole;
  /**
   * Counted from the moment the guide is first shown and not from `revealStartSec`, so a hold does
   * not shorten it. Zero or less builds nothing.
   */
  durationSec: number;
  /** Nothing is shown before this match time. */
  revealStartSec: number;
  /** The hero's position in map units. */
  heroPos?: Vec2 | null;
}

/**
 * `u` runs along the path, while the two distances are straight lines on the ground, to the
 * nearest frame and to the path's end.
 */
interface LaneGuideProjection {
  u: number;
  perpDistM: number;
  destDistM: number;
}

/**
 * Sets the ribbon's columns as well as the precision of the hero's projection, which moves in
 * steps between frames.
 */
const FRAMES = 112;
/**
 * A shorter path is not drawn at all.
 */
const LEAST_LENGTH_M = 2;
const PIXEL_SCALE = 440;
const LANE_GUIDE_DISSOLVE_SEC = 1.65;
const FADE_IN_SEC = 0.55;
const REVEAL_SEC = 1.35;
/** Players who join later than this after the guide's end do not see it. */
const LATE_SEC = 8;
/**
 * Match time may slip back by up to this much without restarting the guide.
 */
const REWIND_SEC = 0.5;
/** The path behind a hero fades while the hero is within `follow` of it, and reappears beyond `release`. */
const LANE_GUIDE_FOLLOW_DIST_M = 16;
const RELEASE_DIST_M = 26;
/**
 * The path closes behind the hero three times as fast as it comes back.
 */
const RATE = { follow: 7.5, release: 2.5 };
const LANE_GUIDE_ARRIVE_DIST_M = 5.8;
/**
 * Near the end of the path a hero may be up to ARRIVE_ASIDE_M away from it and still arrive,
 * without entering the smaller circle around the end point.
 */
const LANE_GUIDE_ARRIVE_U = 0.94;
const ARRIVE_ASIDE_M = 10;
/** Above the ground at the end of the path. */
const BEACON_LIFT_M = { ring: 0.12, pillar: 0.06 };
const SEEDS = { blue: 795986341, red: 2605527527 };

const LANE_GUIDE_PALETTES: Readonly<Record<SeatRole, GlowPalette>> = {
  top: { deep: '#A85B0E', mid: '#F2AE3A', bright: '#FFF5D1', gold: '#FFD463' },
  jungle: { deep: '#0B754B', mid: '#28D18E', bright: '#D9FFEC', gold: '#F2C249' },
  mid: { deep: '#067985', mid: '#1EE2DC', bright: '#DBFFFD', gold: '#F2C249' },
  bot: { deep: '#B52D46', mid: '#F96880', bright: '#FFE4EA', gold: '#FFD166' },
  support: { deep: '#6634B3', mid: '#B87CFA', bright: '#F4E8FF', gold: '#F2C249' },
};

interface StreamCounts {
  motes: number;
  sparkles: number;
}

const COUNTS: Readonly<Record<QualityName, StreamCounts>> = {
  ultra: { motes: 420, sparkles: 200 },
  high: { motes: 420, sparkles: 200 },
  medium: { motes: 260, sparkles: 120 },
  low: { motes: 130, sparkles: 60 },
};

/**
 * A path of light from the fountain to the hero's lane. It fades behind the hero and dissolves when the hero
 * arrives.
 */
export class XianxiaOpeningLaneGuide {
  readonly group = new Group();
  private readonly team: PlayTeam;
  private readonly lane: SeatRole;
  private readonly durationSec: number;
  private readonly revealStartSec: number;
  private readonly frames: LaneGuideFrame[];
  private readonly totalLengthM: number;
  private readonly owned = new OwnedResources();
  /**
   * All five materials hold these same objects, so change only their `value`. In `uGuided`, `w`
   * says whether a hero is present, and xyz is the hero's position.
   */
  private readonly sharedUniforms: GuideUniforms = {
    uTime: { value: 0 },
    uProgress: { value: 0 },
    uDissolve: { value: 0 },
    uFadeIn: { value: 0 },
    uReveal: { value: 1 },
    uPathLenM: { value: 1 },
    uPixelScale: { value: PIXEL_SCALE },
    uGuided: { value: new Vector4(0, -999, 0, 0) },
  };
  /**
   * Null when nothing was built or after `dispose`; the public methods use this to do nothing in
   * those cases.
   */
  private ribbon: Mesh | null = null;
  private motes: Points | null = null;
  private sparkles: Points | null = null;
  private beaconRingMesh: Mesh | null = null;
  private beaconPillarMesh: Mesh | null = null;

  /**
   * Runs only while the guide is visible and is not reset by a restart, so the shader patterns
   * continue instead of jumping.
   */
  private elapsedAnimSec = 0;
  /**
   * Drives the fade-in, the unrolling of the path and the end after `durationSec`.
   */
  private revealElapsedSec = 0;
  /**
   * Zero also means that no update has come yet, which the check for late players relies on.
   */
  private lastMatchTimeSec = 0;
  /** Negative until it starts to dissolve. */
  private dissolveElapsedSec = -1;
  private smoothedProgressU = 0;
  private arrived = false;
  private readonly projection: LaneGuideProjection = { u: 0, perpDistM: 0, destDistM: 0 };

  constructor(riftMap: MapLayout, plan: LaneGuidePlan, quality: QualityName = 'high') {
    const { team, heroPos } = plan;
    this.team = team;
    // From here on the normalized lane is used, for the path, the palette, the name and the random
    // seed.
    this.lane = normalizeGuideLane(riftMap, plan.lane);
    this.durationSec = Math.max(0, plan.durationSec);
    this.revealStartSec = Math.max(0, plan.revealStartSec);
    this.group.name = `XianxiaOpeningLaneGuide_${team}_${this.lane}`;
    const waypoints = buildLaneGuideWaypoints(riftMap, team, this.lane, heroPos);
    const { frames, totalLengthM } = sampleLaneGuidePath(waypoints, FRAMES);
    this.frames = frames;
    this.totalLengthM = totalLengthM;
    this.group.visible = this.durationSec > 0 && totalLengthM >= LEAST_LENGTH_M;
    // The ribbon stays null, so `update` and `refreshElevation` return at once, while the team,
    // lane and length remain readable.
    if (!this.group.visible) return;
    this.sharedUniforms.uPathLenM.value = totalLengthM;
    const palette = LANE_GUIDE_PALETTES[this.lane];
    this.buildGroundRibbon(palette);
    this.buildParticleStreams(palette, COUNTS[quality]);
    this.buildDestinationBeacon(palette);
    // Comes last, when the group holds all five parts.
    compileLater(this.group);
  }

  getTeam(): PlayTeam {
    return this.team;
  }

  /** The lane that the map has for the hero's role. */
  getLane(): SeatRole {
    return this.lane;
  }

  getPathLengthMeters(): number {
    return this.totalLengthM;
  }

  /**
   * Stays true during the dissolve. It is also true between construction and the first update,
   * when `uFadeIn` is still 0 and the shaders draw nothing visible.
   */
  isActive(): boolean {
    return this.ribbon !== null && this.group.visible;
  }

  /**
   * Returns true in the frame in which the hero arrives. While `held`, nothing is shown and the guide's time
   * stops.
   */
  update(matchTimeSec: number, dtSec: number, hero: ScenePoint | null, held = false): boolean {
    if (!this.ribbon) return false;
    const { group, revealStartSec, durationSec, lastMatchTimeSec } = this;
    // A rewind clears the dissolve and the arrival, so a finished guide can lead again.
    if (matchTimeSec < lastMatchTimeSec - REWIND_SEC) this.startOver();
    // Applies to the first update only, as the previous time is otherwise above zero. With a start
    // at 0 and a duration of 10, a first update at 18 or later is late.
    const isLate = lastMatchTimeSec === 0 && matchTimeSec >= revealStartSec + durationSec + LATE_SEC;
    this.lastMatchTimeSec = matchTimeSec;
    if (isLate) {
      // A value past the end of the dissolve keeps later updates from showing the guide, unless
      // match time rewinds.
      this.dissolveElapsedSec = LANE_GUIDE_DISSOLVE_SEC + 1;
      group.visible = false;
      return false;
    }
    // Goes before the clocks, so an arrival starts to dissolve within the same update.
    const arrives = this.followHero(hero, held, dtSec);
    // Once the dissolve has begun, neither `held` nor the start time can hide the guide.
    const isHeldBack = this.dissolveElapsedSec < 0 && (held || matchTimeSec < revealStartSec);
    // The cap keeps one long frame from skipping the fade-in or using up the duration. The
    // dissolve below takes the uncapped time, so a frame of 2 seconds adds 0.1 here but finishes a
    // dissolve.
    const step = clamp(dtSec, 0, 0.1);
    // Set to zero, not just paused: after a hold the path fades in and unrolls anew and gets its
    // full duration.
    if (isHeldBack) this.revealElapsedSec = 0;
    else if (this.dissolveElapsedSec < 0) {
      this.revealElapsedSec += step;
      if (this.revealElapsedSec >= durationSec) this.dissolveElapsedSec = 0;
    }
    if (this.dissolveElapsedSec >= 0 && this.dissolveElapsedSec <= LANE_GUIDE_DISSOLVE_SEC)
      this.dissolveElapsedSec += Math.max(0, dtSec);
    group.visible = !isHeldBack && this.dissolveElapsedSec <= LANE_GUIDE_DISSOLVE_SEC;
    // An arrival is still reported when nothing is drawn; only the animation is skipped.
    if (!group.visible) return arrives;
    this.elapsedAnimSec += step;
    this.show();
    return arrives;
  }

  /** Returns the nearest point of the path. The next call overwrites the result. */
  projectHeroOntoPath(x: number, z: number): LaneGuideProjection {
    // Compares the hero with every sampled frame and does not interpolate between them, so `u`
    // moves in small steps that the easing in followHero smooths. On a tie the earlier frame wins.
    const { frames, projection } = this;
    let nearest = frames[0]!;
    let nearestSq = Infinity;
    for (const frame of frames) {
      const apartSq = distSq(x, z, frame.x, frame.z);
      if (apartSq >= nearestSq) continue;
      nearest = frame;
      nearestSq = apartSq;
    }
    const end = frames.at(-1)!;
    projection.u = nearest.u;
    projection.perpDistM = Math.sqrt(nearestSq);
    projection.destDistM = Math.sqrt(distSq(x, z, end.x, end.z));
    return projection;
  }

  /** Adjusts the path to the current height of the ground. */
  refreshElevation(): void {
    const { frames, ribbon, motes, sparkles } = this;
    if (!ribbon || !motes || !sparkles) return;
    // Changes the frames in place. All heights are set before the next loop, because aimFrame
    // works on the whole list and not on one frame.
    for (const frame of frames) frame.y = terrainElevationAtCore(frame.coreX, frame.coreY);
    for (const index of frames.keys()) aimFrame(frames, index);
    seatRibbon(ribbon.geometry);
    // Needs the new heights and directions, so it comes after both loops.
    placeParticles(motes.geometry, frames, false);
    placeParticles(sparkles.geometry, frames, true);
    this.seatBeacon();
  }

  dispose(): void {
    this.owned.dispose();
    // With these null, later calls to `update`, `refreshElevation` and `isActive` have no effect
    // instead of touching disposed geometry.
    this.ribbon = this.motes = this.sparkles = this.beaconRingMesh = this.beaconPillarMesh = null;
    this.group.clear();
  }

  private startOver(): void {
    // Visibility is not set here, because `update` decides it later in the same call.
    this.dissolveElapsedSec = -1;
    this.arrived = false;
    this.smoothedProgressU = 0;
    this.revealElapsedSec = 0;
  }

  /** Returns true when the hero arrives. */
  private followHero(hero: ScenePoint | null, held: boolean, dtSec: number): boolean {
    const { uGuided } = this.sharedUniforms;
    // With `w` at 0 the particles no longer brighten or rise around a hero.
    if (!hero) uGuided.value.set(0, -999, 0, 0);
    // Past this point the path is leading. When it returns here with a hero present, `uGuided`
    // keeps its last position, so particles stay lit there during the dissolve. The start time is
    // not checked, so a hero can also arrive before it.
    if (!hero || held || this.arrived || this.dissolveElapsedSec >= 0) return false;
    uGuided.value.set(hero.x, hero.y, hero.z, 1);
    const { u, perpDistM, destDistM } = this.projectHeroOntoPath(hero.x, hero.z);
    const dt = Math.max(0, dtSec);
    // Between 16 and 26 m from the path neither branch runs and the progress holds, which stops
    // the path from flickering when a hero walks along the limit. At 20 m, for example, the faded
    // part stays as it was.
    if (perpDistM <= LANE_GUIDE_FOLLOW_DIST_M)
      this.smoothedProgressU = easeToward(this.smoothedProgressU, u, RATE.follow, dt);
    else if (perpDistM > RELEASE_DIST_M)
      this.smoothedProgressU = easeToward(this.smoothedProgressU, 0, RATE.release, dt);
    this.arrived =
      destDistM <= LANE_GUIDE_ARRIVE_DIST_M || (u >= LANE_GUIDE_ARRIVE_U && perpDistM <= ARRIVE_ASIDE_M);
    // Zero starts the dissolve, and the check above then keeps the arrival from being reported
    // again.
    if (this.arrived) this.dissolveElapsedSec = 0;
    return this.arrived;
  }

  private show(): void {
    const { uTime, uFadeIn, uReveal, uProgress, uDissolve } = this.sharedUniforms;
    // The value -1 clamps to 0 while the guide leads; 0.825 seconds into the dissolve gives 0.5.
    const dissolve = clamp01(this.dissolveElapsedSec / LANE_GUIDE_DISSOLVE_SEC);
    uTime.value = this.elapsedAnimSec;
    uFadeIn.value = clamp01(this.revealElapsedSec / FADE_IN_SEC);
    uReveal.value = smoothShare(this.revealElapsedSec / REVEAL_SEC);
    uProgress.value = this.smoothedProgressU;
    uDissolve.value = dissolve;
    // The ring widens to 1.42 times its size as it dissolves. It lies flat, so y keeps its scale.
    const spread = 1 + 0.42 * dissolve;
    this.beaconRingMesh?.scale.set(spread, 1, spread);
  }

  private buildGroundRibbon(palette: GlowPalette): void {
    const material = createRibbonMaterial(this.sharedUniforms, palette);
    const ribbon = new Mesh(createRibbonGeometry(this.frames), material);
    this.ribbon = this.place(ribbon, 'Ribbon', DRAW_ORDER.guideRibbon);
  }

  private buildParticleStreams(palette: GlowPalette, { motes, sparkles }: StreamCounts): void {
    const { frames, sharedUniforms, team, lane } = this;
    // The same team, lane and quality give the same particles each time. The first letters of the
    // five roles differ, so each lane has its own seed; `Math.imul` keeps the product within 32
    // bits.
    const random = createSeededUnitRandom(SEEDS[team] ^ Math.imul(lane.charCodeAt(0), 2654435761));
    const cloud = (count: number, isSparkle: boolean) =>
      new Points(
        createParticleGeometry(frames, count, random, isSparkle),
        createParticleMaterial(sharedUniforms, palette, isSparkle),
      );
    // Both clouds draw from one generator, so swapping these two lines would change both patterns.
    this.motes = this.place(cloud(motes, false), 'Motes', DRAW_ORDER.guideMotes);
    this.sparkles = this.place(cloud(sparkles, true), 'Sparkles', DRAW_ORDER.guideSparkles);
  }

  private buildDestinationBeacon(palette: GlowPalette): void {
    // The plane is turned to lie on the ground, which makes y its thin axis.
    const ring = new Mesh(
      new PlaneGeometry(4.6, 4.6).rotateX(-Math.PI / 2),
      createBeaconMaterial(this.sharedUniforms, palette, 'ring'),
    );
    // The tube is open at both ends and narrows upward. Moving it up by half its height puts its
    // foot at the origin, so its position is a point on the ground.
    const pillar = new Mesh(
      new CylinderGeometry(0.95, 1.38, 3.2, 28, 1, true).translate(0, 1.6, 0),
      createBeaconMaterial(this.sharedUniforms, palette, 'pillar'),
    );
    this.beaconRingMesh = this.place(ring, 'DestRing', DRAW_ORDER.guideRing);
    this.beaconPillarMesh = this.place(pillar, 'DestPillar', DRAW_ORDER.guidePillar);
    // Follows the two assignments, since seatBeacon skips a mesh that is still null.
    this.seatBeacon();
  }

  private place<Drawn extends Mesh | Points>(drawn: Drawn, part: string, renderOrder: number): Drawn {
    // Tracked geometry and material are released together by `dispose`, so each new part should be
    // added through this method.
    this.owned.track(drawn.geometry);
    this.owned.track(drawn.material as ShaderMaterial);
    // Culling is off because the vertex shader moves particles away from their stored positions,
    // and bounds computed from those would not cover what is drawn.
    Object.assign(drawn, { name: `${this.group.name}_${part}`, renderOrder, frustumCulled: false });
    this.group.add(withoutPicking(drawn));
    return drawn;
  }

  /**
   * Shared by construction and `refreshElevation`, so the beacon follows the last frame when its
   * height changes.
   */
  private seatBeacon(): void {
    const { x, y, z } = this.frames.at(-1)!;
    this.beaconRingMesh?.position.set(x, y + BEACON_LIFT_M.ring, z);
    this.beaconPillarMesh?.position.set(x, y + BEACON_LIFT_M.pillar, z);
  }
}
