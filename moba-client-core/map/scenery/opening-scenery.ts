/*
 * Runs the short-lived pieces at the start of a match. The barrier is fixed at construction, while
 * the lane guide and the meteor intro can be set up, replaced or cleared at any time. Each frame,
 * step() advances whichever exist and reports what happened, so the caller need not know the
 * pieces. The barrier follows match time and the other two follow show time, which lets a replay
 * run without moving the barrier.
 */
import type { Object3D } from 'three';
import { takeDown } from '#client/map/scenery/map-scenery';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { type LaneGuidePlan, XianxiaOpeningLaneGuide } from '#client/scenery/opening/lane-guide';
import {
  type MeteorIntroStepResult,
  XianxiaMeteorArrivalIntro,
} from '#client/scenery/opening/meteor-arrival-intro';
import { XianxiaFountainStartBarrier } from '#client/scenery/opening/start-barrier';
import type { PlayTeam } from '#core/model/basics';

export interface FountainBarrierPlan {
  durationSec: number;
  startDelaySec: number;
}

export interface OpeningFrame {
  matchTimeSec: number;
  /** The time of the intro and the lane guide: that of the match, or of a replayed opening. */
  showTimeSec: number;
  dtSec: number;
  /** In scene metres. */
  heroes: readonly ScenePoint[];
  localHero: ScenePoint | null;
}

export interface OpeningStep {
  barrierDissolves: boolean;
  /** Whether the barriers or the lane guide can be seen. */
  isShown: boolean;
  /**
   * Null while no meteor intro is configured.
   */
  intro: MeteorIntroStepResult | null;
}

/** The fountain barrier, the lane guide and the heroes' arrival by meteor in the first seconds of a match. */
export class OpeningScenery {
  meteorIntro: XianxiaMeteorArrivalIntro | null = null;
  private readonly fountainBarrier: XianxiaFountainStartBarrier | null = null;
  private laneGuide: XianxiaOpeningLaneGuide | null = null;
  /**
   * Describes the current guide, and counts only while `laneGuide` is set. Clearing the guide can
   * therefore leave it as it is.
   */
  private laneGuideKey = '';

  constructor(
    private readonly root: Object3D,
    private readonly site: ScenerySite,
    { durationSec, startDelaySec }: FountainBarrierPlan,
  ) {
    // Written as a negation so that NaN is turned away along with 0 and negative durations. The
    // barrier then stays null for good.
    if (!(durationSec > 0)) return;
    const { riftMap, qualityName } = site;
    this.fountainBarrier = new XianxiaFountainStartBarrier(riftMap, durationSec, qualityName, startDelaySec);
    root.add(this.fountainBarrier.group);
  }

  step({ matchTimeSec, showTimeSec, dtSec, heroes, localHero }: OpeningFrame): OpeningStep {
    const { fountainBarrier, laneGuide } = this;
    // The intro goes first, because the lane guide needs its `active` state from this same frame.
    const intro = this.meteorIntro?.update(showTimeSec, dtSec) ?? null;
    laneGuide?.update(showTimeSec, dtSec, localHero, intro?.active ?? false);
    const barrierDissolves = fountainBarrier?.update(matchTimeSec, dtSec, heroes) ?? false;
    // Read after the updates, so it reflects this frame. The intro does not count towards it.
    const isShown = fountainBarrier?.group.visible === true || laneGuide?.isActive() === true;
    return { barrierDissolves, isShown, intro };
  }

  /** An unchanged plan keeps the current guide. A duration of 0 removes it. */
  configureLaneGuide(plan: LaneGuidePlan): void {
    if (!(plan.durationSec > 0)) {
      this.clearLaneGuide();
      return;
    }
    // Only these four values decide whether a plan is new. With a duration of 20 and a reveal at 5
    // the key ends in `20:5`; moving the reveal to 6 builds a new guide.
    const key = [plan.team, plan.lane, plan.durationSec, plan.revealStartSec].join(':');
    if (this.laneGuide && this.laneGuideKey === key) return;
    this.clearLaneGuide();
    this.laneGuide = new XianxiaOpeningLaneGuide(this.site.riftMap, plan, this.site.qualityName);
    this.laneGuideKey = key;
    this.root.add(this.laneGuide.group);
  }

  clearLaneGuide(): void {
    if (this.laneGuide) takeDown(this.laneGuide);
    this.laneGuide = null;
  }

  configureMeteorIntro(team: PlayTeam): void {
    // Asking again for the same team keeps the running intro and does not restart it. Without an
    // intro the left side is undefined, so a new one is made.
    if (this.meteorIntro?.getFocusTeam() === team) return;
    this.clearMeteorIntro();
    this.meteorIntro = new XianxiaMeteorArrivalIntro(this.site.riftMap, team, this.site.qualityName);
    this.root.add(this.meteorIntro.group);
  }

  clearMeteorIntro(): void {
    if (this.meteorIntro) takeDown(this.meteorIntro);
    this.meteorIntro = null;
  }

  /**
   * Call it when the terrain's heights change, so that the pieces present rest on the new ground.
   */
  refreshElevation(): void {
    this.fountainBarrier?.refreshElevation();
    this.laneGuide?.refreshElevation();
    this.meteorIntro?.refreshElevation();
  }

  dispose(): void {
    if (this.fountainBarrier) takeDown(this.fountainBarrier);
    this.clearLaneGuide();
    this.clearMeteorIntro();
  }
}
