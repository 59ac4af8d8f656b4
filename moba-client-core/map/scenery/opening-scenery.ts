import type { Object3D } from 'three';
import { takeDown } from '#client/map/scenery/map-scenery';
import type {
  FountainBarrier,
  FountainBarrierPlan,
  LaneGuide,
  LaneGuidePlan,
  MeteorIntro,
  MeteorIntroStep,
  SceneryFactories,
  ScenerySite,
} from '#client/map/scenery/scenery-ports';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { PlayTeam } from '#core/model/basics';

export interface OpeningHero {
  id: number;
  /** Scene metres. */
  position: ScenePoint;
}

export interface OpeningStep {
  barrierDissolves: boolean;
  guideReached: boolean;
  intro: MeteorIntroStep | null;
}

/** The barrier, lane guide and meteor arrival of a match's first seconds. */
export class OpeningScenery {
  private fountainBarrier: FountainBarrier | null = null;
  private laneGuide: LaneGuide | null = null;
  private laneGuideKey = '';
  private meteorIntro: MeteorIntro | null = null;
  private meteorTeam: PlayTeam | null = null;

  constructor(
    private readonly root: Object3D,
    private readonly factories: SceneryFactories,
    private readonly site: ScenerySite,
    barrier: FountainBarrierPlan,
  ) {
    if (!(barrier.durationSec > 0)) return;
    this.fountainBarrier = factories.createFountainBarrier(site, barrier);
    root.add(this.fountainBarrier.group);
  }

  step(
    matchTimeSec: number,
    dtSec: number,
    heroes: readonly OpeningHero[],
    localHeroId: number | null,
  ): OpeningStep {
    const positions = heroes.map(({ position }) => position);
    const local = heroes.find(({ id }) => id === localHeroId)?.position ?? null;
    const intro = this.meteorIntro?.update(matchTimeSec, dtSec) ?? null;
    return {
      barrierDissolves: this.fountainBarrier?.update(matchTimeSec, dtSec, positions) ?? false,
      guideReached: this.laneGuide?.update(matchTimeSec, dtSec, local, intro?.active ?? false) ?? false,
      intro,
    };
  }

  /** The same plan keeps the guide that stands; a duration of 0 removes it. */
  configureLaneGuide(plan: LaneGuidePlan): void {
    if (!(plan.durationSec > 0)) {
      this.clearLaneGuide();
      return;
    }
    const key = [plan.team, plan.lane, plan.durationSec, plan.revealStartSec].join(':');
    if (this.laneGuide && this.laneGuideKey === key) return;
    this.clearLaneGuide();
    this.laneGuide = this.factories.createLaneGuide(this.site, plan);
    this.laneGuideKey = key;
    this.root.add(this.laneGuide.group);
  }

  clearLaneGuide(): void {
    if (this.laneGuide) takeDown(this.laneGuide);
    this.laneGuide = null;
  }

  configureMeteorIntro(team: PlayTeam): void {
    if (this.meteorIntro && this.meteorTeam === team) return;
    this.clearMeteorIntro();
    this.meteorIntro = this.factories.createMeteorIntro(this.site, team);
    this.meteorTeam = team;
    this.root.add(this.meteorIntro.group);
  }

  restartMeteorIntro(): void {
    this.meteorIntro?.restart();
  }

  clearMeteorIntro(): void {
    if (this.meteorIntro) takeDown(this.meteorIntro);
    this.meteorIntro = null;
  }

  refreshElevation(): void {
    this.fountainBarrier?.refreshElevation();
    this.laneGuide?.refreshElevation();
    this.meteorIntro?.refreshElevation();
  }

  dispose(): void {
    if (this.fountainBarrier) takeDown(this.fountainBarrier);
    this.fountainBarrier = null;
    this.clearLaneGuide();
    this.clearMeteorIntro();
  }
}
