import type { GameClient } from '#client/game-client/game-client';
import type { GameClientOptions } from '#client/game-client/game-client-options';
import type { OpeningHero } from '#client/map/scenery/opening-scenery';
import { getModeRules } from '#core/map/mode-rules';
import type { LaneId, PlayTeam } from '#core/model/basics';

export const LANE_GUIDE_SEC = 10;
/** The scenery of the opening has this long after the barrier and the guide to fade away. */
const AFTERGLOW_SEC = 5;

/** A match's first seconds: which of meteor intro, fountain barrier and lane guide are shown, and their clock. */
export class MatchOpening {
  private lane: LaneId | null;
  private laneGuideSec: number;
  private hasMeteorIntro: boolean;
  private readonly barrierEndSec: number;
  /** Match time from which nothing of the opening is left. */
  private endSec = 0;
  private isOver = false;

  constructor(
    private readonly client: GameClient,
    options: GameClientOptions,
  ) {
    const { fountainBarrierDurationSec, openingIntroDurationSec } = getModeRules(client.modeId);
    const hasBarrier = fountainBarrierDurationSec > 0;
    this.lane = options.localLane ?? null;
    this.laneGuideSec = options.openingLaneGuideDurationSec ?? (hasBarrier ? LANE_GUIDE_SEC : 0);
    this.hasMeteorIntro = options.openingMeteorIntroEnabled ?? hasBarrier;
    this.barrierEndSec = openingIntroDurationSec + fountainBarrierDurationSec;
  }

  /** Once the view knows its side. */
  begin(): void {
    this.client.mapScene.configureOpeningMeteorIntro(this.side(), this.hasMeteorIntro);
    this.setLaneGuide(this.lane, this.laneGuideSec);
  }

  setLaneGuide(lane: LaneId | null, durationSec: number): void {
    const { mapScene, session } = this.client;
    this.lane = lane;
    this.laneGuideSec = lane ? Math.max(0, durationSec) : 0;
    this.endSec = session.getMatchTimeSec() + this.barrierEndSec + this.laneGuideSec + AFTERGLOW_SEC;
    this.isOver = false;
    mapScene.clearOpeningLaneGuide();
    if (!lane || this.laneGuideSec === 0) return;
    const hero = this.client.getLocalHeroRenderState();
    mapScene.configureOpeningLaneGuide(this.side(), lane, durationSec, 0, hero && { x: hero.x, y: hero.y });
  }

  replay(lane: LaneId | null = this.lane): void {
    this.lane = lane;
    this.laneGuideSec = LANE_GUIDE_SEC;
    this.hasMeteorIntro = true;
    this.begin();
    this.client.mapScene.restartOpeningMeteorIntro();
  }

  /** Every frame; it costs nothing once the opening is over, until a replay goes back into it. */
  step(dtSec: number): void {
    const { mapScene, session, units } = this.client;
    const matchTimeSec = session.getMatchTimeSec();
    if (this.isOver && matchTimeSec > this.endSec) return;
    this.isOver = matchTimeSec > this.endSec;
    const heroes: OpeningHero[] = [];
    for (const { id, kind, root } of units.records.values()) {
      if (kind === 'hero') heroes.push({ id, position: root.position });
    }
    mapScene.updateOpening(matchTimeSec, dtSec, heroes, session.getLocalHeroId() || null);
  }

  private side(): PlayTeam {
    const team = this.client.getLocalHeroRenderState()?.team;
    return team === 'blue' || team === 'red' ? team : this.client.session.getViewerTeam();
  }
}
