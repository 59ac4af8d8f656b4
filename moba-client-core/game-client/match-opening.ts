import type { GameClient } from '#client/game-client/game-client';
import type { GameClientOptions } from '#client/game-client/game-client-options';
import type { FountainBarrierPlan, OpeningStep } from '#client/map/scenery/opening-scenery';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { inferOpeningLane } from '#client/scenery/opening/lane-path';
import type { ArrivingHero } from '#client/scenery/opening/meteor-arrival-intro';
import { roleWordsOf } from '#core/heroes/data/hero-classes';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { gatesOpenSec, getModeRules } from '#core/map/mode-rules';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { ModeRules } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

export const LANE_GUIDE_SEC = 10;
/** How long the scenery of the opening may take to fade after the barrier and the lane guide have ended. */
const AFTERGLOW_SEC = 5;
/** If the match time jumps further than this in one frame, the player has moved the replay's position. */
const LEAP_SEC = 4;
/** On a slow device the intro ends after this time, in modes without a barrier that holds the heroes back. */
const LONGEST_INTRO_SEC = 25;
/**
 * The intro's time at which the meteors are aimed. Bots have walked to their places in the fountain by then, and
 * no meteor has left the spiral yet.
 */
const AIM_SEC = 3.1;
const SHAKE = { intensityM: 0.5, sec: 0.45 };
const SOUNDS = {
  launch: 'ult_tempest',
  strike: 'ult_impact_slam',
  barrierOpens: 'shield_break',
};

/**
 * If there is no intro, the barriers are shown from the start. They open together with the match's own
 * barrier in any case.
 */
export function planFountainBarrier(mode: ModeRules, wantsIntro?: boolean): FountainBarrierPlan {
  const { fountainBarrierDurationSec: barrierSec, openingIntroDurationSec: introSec } = mode;
  if (!(barrierSec > 0)) return { durationSec: 0, startDelaySec: 0 };
  return (wantsIntro ?? true)
    ? { durationSec: barrierSec, startDelaySec: introSec }
    : { durationSec: introSec + barrierSec, startDelaySec: 0 };
}

/**
 * The start of a match: meteors bring the heroes while the camera follows them, barriers keep the heroes in
 * their fountain, and a path of light guides the player to the lane. Viewers who join late or jump in a
 * replay only see what belongs to the current time.
 */
export class MatchOpening {
  /** Whether the camera shows the arrival from afar, where a pointer finds no place near the hero. */
  isScene = false;
  private lane: SeatRole | null;
  private laneGuideSec: number;
  private hasMeteorIntro: boolean;
  /** When the match allows the heroes to leave their fountains. */
  private readonly unlockSec: number;
  /** The time of a replayed opening, or null. */
  private replaySec: number | null = null;
  /** Infinite before the first frame, which is no leap. */
  private lastMatchTimeSec = Infinity;
  /** After this time of the intro and the lane guide, nothing of the opening is left. */
  private endSec = 0;
  private isOver = false;
  private isGuideLaid = false;
  private isFilming = false;
  private boundHeroes = 0;
  private readonly heroPositions: ScenePoint[] = [];

  constructor(
    private readonly client: GameClient,
    options: GameClientOptions,
  ) {
    this.unlockSec = gatesOpenSec(getModeRules(client.modeId));
    const hasBarrier = this.unlockSec > 0;
    this.lane = options.localLane ?? null;
    this.laneGuideSec = options.openingLaneGuideDurationSec ?? (hasBarrier ? LANE_GUIDE_SEC : 0);
    this.hasMeteorIntro = options.openingMeteorIntroEnabled ?? hasBarrier;
  }

  /** Call it when the player's team is known. */
  begin(): void {
    this.client.mapScene.configureOpeningMeteorIntro(this.side(), this.hasMeteorIntro);
    this.prepareGuide();
  }

  /**
   * Creates the path to the lane when the player's hero is known, preferably before the shaders are compiled.
   */
  prepareGuide(): void {
    if (!this.isGuideLaid) this.layGuide();
  }

  /** Whether the match has just started, so that its heroes have to wait in their fountains for a while. */
  holdsHeroes(): boolean {
    return this.client.session.getMatchTimeSec() < this.unlockSec / 2;
  }

  /** Without a lane or duration, the guide is removed. */
  setLaneGuide(lane: SeatRole | null, durationSec: number): void {
    this.lane = lane;
    this.laneGuideSec = lane ? Math.max(0, durationSec) : 0;
    // The match's own opening is over, so the guide runs with its own time.
    if (this.client.session.getMatchTimeSec() >= this.unlockSec) this.replaySec = 0;
    this.recreateGuide();
  }

  /**
   * Shows the intro and the guide again with a separate clock. Heroes who can already move remain visible,
   * and the player keeps control of the camera.
   */
  replay(lane: SeatRole | null = this.lane): void {
    const { mapScene } = this.client;
    this.lane = lane;
    this.laneGuideSec = LANE_GUIDE_SEC;
    this.hasMeteorIntro = true;
    this.replaySec = 0;
    this.boundHeroes = 0;
    mapScene.configureOpeningMeteorIntro(this.side());
    mapScene.restartOpeningMeteorIntro();
    this.recreateGuide();
  }

  /**
   * Called every frame, before the camera moves. After the opening it does almost nothing, until a replay
   * jumps back into it.
   */
  step(dtSec: number): void {
    const { mapScene, session } = this.client;
    const matchTimeSec = session.getMatchTimeSec();
    const hasLeapt = matchTimeSec > this.lastMatchTimeSec + LEAP_SEC;
    this.lastMatchTimeSec = matchTimeSec;
    if (this.replaySec !== null) this.replaySec += dtSec;
    const showTimeSec = this.replaySec ?? matchTimeSec;
    const isPast = matchTimeSec > this.unlockSec + AFTERGLOW_SEC && showTimeSec > this.endSec;
    if (this.isOver) {
      if (isPast) return;
      this.reopen(matchTimeSec);
    }
    if (hasLeapt || (this.replaySec === null && matchTimeSec >= this.introLimitSec)) this.skipIntro();
    if (!isPast) this.prepareGuide();
    this.bindHeroes();
    const step = mapScene.updateOpening({
      matchTimeSec,
      showTimeSec,
      // The heroes arrive when the picture begins to move.
      dtSec: session.awaitsBroadcast ? 0 : dtSec,
      heroes: this.locateHeroes(),
      localHero: this.client.units.records.get(session.getLocalHeroId())?.root.position ?? null,
    });
    if (step) this.accompany(step);
    // During the intro there are no heroes yet whose health bars could be shown.
    const intro = this.bringsHeroes ? mapScene.openingMeteorIntro : null;
    this.client.overlay3d.showsBars = intro?.hasHeroLanded(0, this.side()) ?? true;
    // After a leap, or on a slow device, the barriers and the lane guide take longer to fade.
    if (isPast && !step?.isShown) this.end();
  }

  /**
   * Controls the camera during the arrival. Returns false afterwards, for players who have disabled it, and
   * for spectators with their own camera. Before a broadcast begins, there is nothing to film.
   */
  film(dtSec: number): boolean {
    const { camera, director, mapScene, session } = this.client;
    const intro = mapScene.openingMeteorIntro;
    const isLed = camera.getMode() === 'free' ? director.isEnabled() : this.bringsHeroes;
    const mayFilm = isLed && !camera.isReducedMotion() && !session.awaitsBroadcast;
    const wasFilming = this.isFilming;
    this.isFilming = mayFilm && intro?.isActive() === true;
    this.setScene(this.isFilming && intro !== null && !intro.isHandingBack());
    if (this.isFilming && intro) {
      const { camPos, lookAt, fovDeg, rollDeg } = intro.computeCameraPose(
        camera.getStandardGameplayPose(this.homePoint()),
      );
      camera.applyCinematicOverride(camPos, lookAt, fovDeg, dtSec, rollDeg);
    } else if (wasFilming) {
      // A spectator who takes over the camera has just moved it.
      const isTakenOver = camera.getMode() === 'free' && !isLed;
      camera.endCinematicOverride(isTakenOver ? undefined : this.homePoint());
      // If the viewer has jumped ahead, nobody is at the fountain any more.
      camera.hasInitialHeroSnap = this.client.session.getMatchTimeSec() < this.introLimitSec;
    }
    return this.isFilming;
  }

  /** During the camera flight, the whole map is visible. */
  private setScene(isScene: boolean): void {
    if (isScene === this.isScene) return;
    this.isScene = isScene;
    this.client.mapScene.fog.lift(isScene);
  }

  private end(): void {
    const { mapScene, overlay3d, units } = this.client;
    this.isOver = true;
    this.replaySec = null;
    mapScene.clearOpeningMeteorIntro();
    units.setHeroArrivals(null);
    overlay3d.showsBars = true;
  }

  /**
   * Called when a replay has jumped back into the opening. The meteors are only shown from their start. A lane
   * guide that appeared with the open gates starts over by itself.
   */
  private reopen(matchTimeSec: number): void {
    this.isOver = false;
    if (matchTimeSec < this.unlockSec) this.isGuideLaid = false;
    this.boundHeroes = 0;
    this.client.mapScene.configureOpeningMeteorIntro(this.side(), this.hasMeteorIntro && matchTimeSec < 1);
  }

  /** False if the meteors are replayed while the heroes can already move. */
  private get bringsHeroes(): boolean {
    return this.replaySec === null || this.client.session.getMatchTimeSec() < this.unlockSec;
  }

  /** The player must control the camera as soon as the hero can move. */
  private get introLimitSec(): number {
    return this.unlockSec || LONGEST_INTRO_SEC;
  }

  private skipIntro(): void {
    const intro = this.client.mapScene.openingMeteorIntro;
    if (intro?.isActive()) intro.skip();
  }

  private recreateGuide(): void {
    this.client.mapScene.clearOpeningLaneGuide();
    this.isOver = this.isGuideLaid = false;
    this.layGuide();
  }

  private layGuide(): void {
    const { mapScene, session } = this.client;
    const isHeld = this.replaySec === null && session.getMatchTimeSec() < this.unlockSec;
    const revealStartSec = isHeld ? this.unlockSec : 0;
    this.endSec = Math.max(this.introLimitSec, revealStartSec + this.laneGuideSec) + AFTERGLOW_SEC;
    const hero = this.client.getLocalHeroRenderState();
    if (!hero || this.laneGuideSec === 0) return;
    this.isGuideLaid = true;
    const lane = this.lane ?? guessLane(hero);
    mapScene.configureOpeningLaneGuide(this.side(), lane, this.laneGuideSec, revealStartSec, hero);
  }

  /** Aims the meteors again whenever more heroes are known. */
  private bindHeroes(): void {
    const intro = this.client.mapScene.openingMeteorIntro;
    if (!intro?.isActive()) return;
    const { latestUnits, session, units } = this.client;
    units.setHeroArrivals(this.bringsHeroes ? intro : null);
    if (!this.bringsHeroes || intro.getElapsedSec() < AIM_SEC) return;
    let known = 0;
    for (const { kind } of latestUnits) if (kind === 'hero') known += 1;
    if (known === this.boundHeroes) return;
    this.boundHeroes = known;
    const localId = session.getLocalHeroId();
    const heroes = latestUnits.filter(({ kind }) => kind === 'hero');
    intro.syncHeroTargets(
      heroes.map(({ id, team, x, y }): ArrivingHero => ({ id, team, x, y, isLocal: id === localId })),
    );
  }

  private accompany({ intro, barrierDissolves }: OpeningStep): void {
    const { audio, camera, units } = this.client;
    if (barrierDissolves) audio.playSfx(SOUNDS.barrierOpens);
    if (!intro) return;
    const { active, justLaunched, impactIntensity } = intro;
    if (justLaunched) audio.playSfx(SOUNDS.launch);
    if (impactIntensity > 0) {
      audio.playSfx(SOUNDS.strike, undefined, impactIntensity);
      camera.addScreenShake(SHAKE.intensityM * impactIntensity, SHAKE.sec);
    }
    if (!active) units.setHeroArrivals(null);
  }

  /** The next call overwrites the list. */
  private locateHeroes(): readonly ScenePoint[] {
    const { heroPositions } = this;
    heroPositions.length = 0;
    for (const { kind, root } of this.client.units.records.values())
      if (kind === 'hero') heroPositions.push(root.position);
    return heroPositions;
  }

  /** The position of the player's camera after the intro. */
  private homePoint(): Vec2 {
    return this.client.getLocalHeroRenderState() ?? this.client.mapScene.riftMap.fountain[this.side()];
  }

  private side(): PlayTeam {
    const team = this.client.getLocalHeroRenderState()?.team;
    return team === 'blue' || team === 'red' ? team : this.client.session.getViewerTeam();
  }
}

function guessLane({ heroId = '', spells }: InterpolatedUnit): SeatRole {
  const definition = sharedHeroRegistry.get(heroId);
  return inferOpeningLane(definition && roleWordsOf(definition), spells);
}
