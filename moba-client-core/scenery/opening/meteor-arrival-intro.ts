import { Group, type IUniform, type Points } from 'three';
import type { CameraPose } from '#client/camera/camera-poses';
import type { QualityName } from '#client/render/quality-presets';
import {
  buildAscentCloudMist,
  buildTrailSparkCloud,
  buildWaterSplashDropletCloud,
  syncDropletOrigins,
} from '#client/scenery/opening/intro-clouds';
import { IntroDirector, pickIntroShotStyle, shotStyleLabelZh } from '#client/scenery/opening/intro-shots';
import { flyMeteor, showStrike } from '#client/scenery/opening/meteor-flight';
import { aimMeteor, buildMeteors, hideMeteor, type IntroMeteor } from '#client/scenery/opening/meteor-models';
import { buildHelixFrame, type HelixFrame, smoothstepRange } from '#client/scenery/opening/meteor-path';
import {
  HAND_BACK_SEC,
  INTRO_DETAIL,
  INTRO_SEC,
  LATE_MATCH_SEC,
  LAUNCH_CUE_SEC,
  LOCAL_SLOT,
  LONGEST_STEP_SEC,
} from '#client/scenery/opening/meteor-schedule';
import { OwnedResources } from '#client/scenery/owned-resources';
import { clamp } from '#core/kernel/geometry';
import { PLAY_TEAMS, type PlayTeam } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

export interface MeteorIntroStepResult {
  active: boolean;
  justLaunched: boolean;
  /** Strength of the strongest impact of the camera's team in this step, 0 to 1. */
  impactIntensity: number;
  localHeroJustLanded: boolean;
  justFinished: boolean;
}

/** Positions are in map units. */
export interface ArrivingHero {
  id: number;
  team: string;
  isLocal: boolean;
  x: number;
  y: number;
}

/** If the match time jumps back by more than this, to within the first second, the intro starts again. */
const REWIND_SEC = 0.5;
/** A meteor that lands sooner than this keeps its target. */
const AIMED_SEC = 0.15;
const EMERGENCE_SEC = { from: 0.05, to: 0.35 };
const IMPACT = { local: 1, second: 0.72, first: 0.55 };

/**
 * The first ten seconds of a match. For each team, five meteors fall from the sky in a spiral and hit the
 * ground, where the heroes then appear. The intro has its own clock, and its camera follows one team.
 */
export class XianxiaMeteorArrivalIntro {
  readonly group = new Group();
  private readonly meteors: IntroMeteor[];
  private readonly heroIdToMeteor = new Map<number, IntroMeteor>();
  private readonly owned = new OwnedResources();
  private readonly helix: HelixFrame;
  private readonly director: IntroDirector;
  private readonly uTime: IUniform<number> = { value: 0 };
  private readonly uCloudFade: IUniform<number> = { value: 1 };
  private readonly cloudMistPoints: Points;
  private readonly splashDroplets: Points;
  private directorStyle: string;
  private heroSlotsBound = false;
  private active = true;
  private completed = false;
  private launchedCueFired = false;
  private elapsedSec = 0;
  /** Negative before the first step. */
  private lastMatchTimeSec = -1;
  private disposed = false;

  constructor(
    riftMap: MapLayout,
    private readonly focusTeam: PlayTeam = 'blue',
    quality: QualityName = 'high',
    requestedStyle?: string,
  ) {
    const { group, owned, uTime } = this;
    const detail = INTRO_DETAIL[quality];
    this.directorStyle = pickIntroShotStyle(requestedStyle);
    group.name = `XianxiaMeteorArrivalIntro_${focusTeam}`;
    this.helix = buildHelixFrame(riftMap);
    const { trailSegments } = detail;
    this.meteors = buildMeteors({ riftMap, helix: this.helix, group, owned, trailSegments, uTime });
    this.director = new IntroDirector(this.helix, this.meteors, focusTeam);
    const sky = { helix: this.helix, meteors: this.meteors, detail, group, owned, uTime };
    this.cloudMistPoints = buildAscentCloudMist(sky, this.uCloudFade);
    buildTrailSparkCloud(sky);
    this.splashDroplets = buildWaterSplashDropletCloud(sky);
  }

  /** Updates the intro for one display frame. */
  update(matchTimeSec: number, dtSec: number): MeteorIntroStepResult {
    const result: MeteorIntroStepResult = {
      active: false,
      justLaunched: false,
      impactIntensity: 0,
      localHeroJustLanded: false,
      justFinished: false,
    };
    if (this.disposed) return result;
    const { lastMatchTimeSec } = this;
    const isRewound =
      lastMatchTimeSec >= 0 && matchTimeSec < lastMatchTimeSec - REWIND_SEC && matchTimeSec < 1;
    if (isRewound) this.restart();
    else if (lastMatchTimeSec < 0 && matchTimeSec > LATE_MATCH_SEC) this.skip();
    this.lastMatchTimeSec = matchTimeSec;
    this.group.visible = this.isActive();
    if (!this.group.visible) return result;

    this.elapsedSec += clamp(dtSec, 0, LONGEST_STEP_SEC);
    const now = this.elapsedSec;
    this.uTime.value = now;
    this.uCloudFade.value = smoothstepRange(0.15, 0.85, now) * (1 - smoothstepRange(2.9, 4.1, now));
    this.cloudMistPoints.visible = this.uCloudFade.value > 0.01;
    result.justLaunched = !this.launchedCueFired && now >= LAUNCH_CUE_SEC;
    this.launchedCueFired ||= result.justLaunched;
    for (let index = 0; index < this.meteors.length; index++) this.stepMeteor(index, now, result);

    result.justFinished = now >= INTRO_SEC;
    if (result.justFinished) this.finish();
    result.active = this.active;
    return result;
  }

  /** Assigns a meteor to every hero and aims it at the hero's position. The player's own hero lands last. */
  syncHeroTargets(heroes: readonly ArrivingHero[]): void {
    if (this.disposed || heroes.length === 0) return;
    let hasMoved = false;
    for (const team of PLAY_TEAMS) {
      const own = heroes.filter((hero) => hero.team === team);
      const local = own.find(({ isLocal }) => isLocal);
      const others = own.filter(({ isLocal }) => !isLocal).sort((a, b) => a.id - b.id);
      let next = 0;
      for (const meteor of this.meteors) {
        if (meteor.team !== team) continue;
        const hero = local && meteor.slotIndex === LOCAL_SLOT ? local : others[next++];
        if (hero && this.bind(meteor, hero)) hasMoved = true;
      }
    }
    if (!hasMoved) return;
    this.heroSlotsBound = true;
    syncDropletOrigins(this.splashDroplets, this.meteors);
  }

  hasHeroLanded(heroId: number, team: string): boolean {
    const meteor = this.isActive() ? this.meteorOf(heroId, team) : undefined;
    return !meteor || this.elapsedSec >= meteor.impactSec + EMERGENCE_SEC.from;
  }

  /** 0 while a hero's meteor is still falling, 1 once the hero has fully appeared. */
  getHeroEmergenceProgress(heroId: number, team: string): number {
    const meteor = this.isActive() ? this.meteorOf(heroId, team) : undefined;
    if (!meteor) return 1;
    const { impactSec } = meteor;
    return smoothstepRange(impactSec + EMERGENCE_SEC.from, impactSec + EMERGENCE_SEC.to, this.elapsedSec);
  }

  /**
   * The position of the intro's camera, which ends at the given pose of the player's camera. Call it only
   * while the intro is active.
   */
  computeCameraPose(gameplay: CameraPose): CameraPose {
    return this.director.pose(this.elapsedSec, this.directorStyle, gameplay);
  }

  /** Starts the intro again. Heroes keep their meteors. */
  restart(requestedStyle?: string): void {
    if (this.disposed) return;
    this.directorStyle = pickIntroShotStyle(requestedStyle);
    this.active = true;
    this.completed = false;
    this.launchedCueFired = false;
    this.elapsedSec = 0;
    this.lastMatchTimeSec = -1;
    this.group.visible = this.cloudMistPoints.visible = true;
    for (const meteor of this.meteors) {
      meteor.impactFired = false;
      hideMeteor(meteor);
    }
  }

  skip(): void {
    this.finish();
    for (const meteor of this.meteors) meteor.impactFired = true;
  }

  /** Adjusts the landing points to the current height of the ground. */
  refreshElevation(): void {
    if (this.disposed) return;
    for (const meteor of this.meteors)
      aimMeteor(meteor, 100 * meteor.landingPoint.x, -100 * meteor.landingPoint.z);
    syncDropletOrigins(this.splashDroplets, this.meteors);
  }

  getFocusTeam(): PlayTeam {
    return this.focusTeam;
  }

  getDirectorStyle(): string {
    return this.directorStyle;
  }

  getDirectorStyleLabelZh(): string | undefined {
    return shotStyleLabelZh(this.directorStyle);
  }

  isActive(): boolean {
    return !this.disposed && this.active && !this.completed;
  }

  /** All heroes have landed, and the camera moves to the position of the player's camera. */
  isHandingBack(): boolean {
    return this.elapsedSec >= HAND_BACK_SEC;
  }

  isCompleted(): boolean {
    return this.completed;
  }

  getElapsedSec(): number {
    return this.elapsedSec;
  }

  getMeteorCount(): number {
    return this.meteors.length;
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    this.owned.dispose();
    this.meteors.length = 0;
    this.heroIdToMeteor.clear();
    this.group.clear();
  }

  private finish(): void {
    this.active = false;
    this.completed = true;
    this.group.visible = false;
  }

  private stepMeteor(index: number, now: number, result: MeteorIntroStepResult): void {
    const meteor = this.meteors[index]!;
    if (now < meteor.startSec) return;
    if (now < meteor.impactSec) {
      flyMeteor(meteor, this.helix, now, index);
      return;
    }
    showStrike(meteor, this.helix, now);
    if (meteor.impactFired) return;
    meteor.impactFired = true;
    if (meteor.team !== this.focusTeam) return;
    const isLocal = meteor.slotIndex === LOCAL_SLOT;
    const others = meteor.batch === 2 ? IMPACT.second : IMPACT.first;
    result.impactIntensity = Math.max(result.impactIntensity, isLocal ? IMPACT.local : others);
    result.localHeroJustLanded ||= isLocal;
  }

  /** Returns whether the meteor's target has changed. */
  private bind(meteor: IntroMeteor, { id, x, y }: ArrivingHero): boolean {
    if (this.heroSlotsBound && meteor.boundHeroId === id) return false;
    meteor.boundHeroId = id;
    this.heroIdToMeteor.set(id, meteor);
    if (meteor.impactFired || this.elapsedSec >= meteor.impactSec - AIMED_SEC) return false;
    aimMeteor(meteor, x, y);
    return true;
  }

  private meteorOf(heroId: number, team: string): IntroMeteor | undefined {
    return (
      this.heroIdToMeteor.get(heroId) ??
      this.meteors.find((meteor) => meteor.team === team && meteor.slotIndex === LOCAL_SLOT)
    );
  }
}
