/*
 * Runs one stage fight from ticket to outcome. Frame time is collected and spent in fixed ticks;
 * the input of each tick is recorded before the run consumes it, and the resulting events go to
 * sound and effects before the scene is updated. The HUD doesn't read the run every frame but
 * follows a store that gets a new snapshot at intervals. Loading happens in the background and
 * starts the frame loop at its end. Disposal aborts a shared signal, which also stops a load that
 * is still waiting.
 */
import { createStore, type StoreApi } from 'zustand';
import { stageArenaAssetId } from '#adventure/stage/catalog/stage-records';
import { recordStageInput, type StageInputTrace } from '#adventure/stage/run/input-trace';
import { createRunFromTicket, type StageTicket } from '#adventure/stage/run/run-from-ticket';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { ArenaControls } from '#adventure/stage-mode/arena/arena-controls';
import { listenToDesk } from '#adventure/stage-mode/arena/arena-input';
import { ArenaScene } from '#adventure/stage-mode/arena/arena-scene';
import { type Presenters, presentCombatEvent } from '#adventure/stage-mode/arena/event-presentation';
import type { RunOutcome } from '#adventure/stage-mode/hub/stage-hub';
import { type AdventureCanvases, AdventureView } from '#adventure/world-scene/adventure-view';
import type { AdventureAudio } from '#adventure/world-scene/fight-sounds';
import { type AdventureSettings, adventureQuality } from '#adventure/world-scene/touch-hud-bridge';
import type { FrameLoop } from '#client/pacing/frame-loop';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import { TICK_DT } from '#core/model/basics';
import type { KeybindMap } from '#shared/input/keybinds';

export interface ArenaSetup {
  ticket: StageTicket;
  skinId?: string;
  settings: AdventureSettings;
  keybinds: KeybindMap;
  audio?: AdventureAudio;
  /** Called once. */
  onFinish(outcome: RunOutcome): void;
}

/** The data shown by the HUD and the windows. */
export interface ArenaState {
  /**
   * As old as the last publication, so it can lag behind the run by about PUBLISH_SEC.
   */
  snapshot: StageSnapshot;
  cameraYaw: number;
  map: 'loading' | 'ready' | 'failed';
  /**
   * The menu and the leave window pause the run. The shop does so only while the controls report
   * browsing.
   */
  openWindow: 'shop' | 'menu' | 'leave' | null;
}

const FRAMING = { distance: 20.5, pitch: 0.72 };
/** Limits the time simulated per frame; after a pause, the run continues where it was. */
const LONGEST_FRAME_SEC = 0.05;
/**
 * With frames of 0.05 s, every second frame publishes. This spares the HUD a new render on each
 * frame.
 */
const PUBLISH_SEC = 0.1;

/** A run in progress: time, recorded input and display. */
export class Arena {
  readonly sceneMode = 'stage';
  readonly run: StageRun;
  readonly view: AdventureView;
  readonly scene: ArenaScene;
  readonly controls: ArenaControls;
  readonly store: StoreApi<ArenaState>;
  /**
   * Receives one entry point per tick through recordStageInput and is handed over with the
   * outcome.
   */
  private readonly trace: StageInputTrace = [];
  private readonly presenters: Presenters;
  /**
   * Its signal ends the input listeners and the page watch, and tells load that the arena is gone.
   */
  private readonly lifetime = new AbortController();
  readonly loop: FrameLoop;
  /**
   * Time that has passed but doesn't yet fill a tick. It is carried over to the next frame.
   */
  private unsteppedSec = 0;
  private unpublishedSec = 0;

  constructor(
    canvases: AdventureCanvases,
    readonly setup: ArenaSetup,
  ) {
    const { ticket, skinId, settings } = setup;
    this.run = createRunFromTicket(ticket);
    this.view = new AdventureView(canvases, adventureQuality(settings.quality));
    const { orbit } = this.view;
    // The camera's current and target values get the same numbers, so it begins in this framing
    // and has nothing to glide towards.
    Object.assign(orbit, FRAMING, { targetDistance: FRAMING.distance, targetPitch: FRAMING.pitch });
    this.scene = new ArenaScene(this.view, this.run, skinId);
    this.controls = new ArenaControls(this.run, orbit);
    this.store = createStore<ArenaState>(() => ({
      snapshot: this.run.getSnapshot(),
      cameraYaw: 0,
      map: 'loading',
      openWindow: null,
    }));
    this.presenters = {
      scene: this.scene,
      audio: setup.audio,
      shake: (...shake) => setup.settings.screenShake && orbit.addShake(...shake),
    };
    this.loop = this.view.createLoop(this, settings.fpsCap);
    listenToDesk(this, this.lifetime.signal);
    this.view.stillPicture.watchPage(this.lifetime.signal);
    void this.load();
  }

  /** The run starts when the arena is visible. */
  async load(): Promise<void> {
    const { view, scene, run } = this;
    // Set again here as well as in the constructor, so that a repeated call after a failure shows
    // the loading state.
    this.store.setState({ map: 'loading' });
    try {
      await Promise.all([view.showMap(stageArenaAssetId(run.stage.arenaTheme)), scene.player.ready]);
      // The arena may have been disposed of while the map was loading, and the scene must not be
      // touched after that.
      if (this.lifetime.signal.aborted) return;
      // An update of zero seconds creates the figures and puts them in place without advancing the
      // clock. It precedes the prewarming, so that they are already in the scene by then.
      scene.update(this.controls, 0);
      scene.visuals.vfx.setMatchHeroes([run.player, ...run.allies].map(({ heroId }) => heroId));
      scene.visuals.vfx.prewarmLazyMaterials();
      view.orbit.update(run.player.x, 0, run.player.z, 1);
      await view.renderer.prewarm(view.orbit.camera);
    } catch {
      this.store.setState({ map: 'failed' });
      return;
    }
    if (this.lifetime.signal.aborted) return;
    // Must come before the check for a hidden page, because pauseInAbsence does nothing unless the
    // map is ready.
    this.store.setState({ map: 'ready' });
    if (document.hidden) this.pauseInAbsence();
    this.loop.start();
  }

  get touchOrders(): TouchHudCallbacks {
    const { controls, scene, view } = this;
    const tap = () => view.pointer && this.click(view.pointer);
    const isOnFigure = () =>
      view.pointer !== null &&
      view.groundUnder(view.pointer) !== null &&
      controls.enemyPointedAt((id) => scene.enemies.get(id)) !== undefined;
    // The handlers defined here come last and replace those of the same name from the controls. A
    // tap leaves out mayWalk, so it can attack but doesn't send the player walking.
    return { ...controls.touchCallbacks, onTapWorld: tap, onTapStick: tap, isOnFigure };
  }

  /** Attacks the enemy at this position of the page, otherwise walks there if `mayWalk`. */
  click(at: MouseEvent, mayWalk = false): void {
    const { controls, scene, view } = this;
    // There is no point if the pointer doesn't meet the ground, and the click is then dropped. The
    // marker appears when the controls report that the click was taken as a move.
    const point = view.groundUnder(at);
    if (point && controls.click(point, mayWalk, (id) => scene.enemies.get(id)))
      scene.visuals.showMoveMarker(point.x, point.z);
  }

  /** Only heroes with full rules can use the shop. */
  showWindow(openWindow: ArenaState['openWindow']): void {
    if (openWindow !== 'shop' || this.run.usesCoreCombat) this.store.setState({ openWindow });
  }

  /** A hidden page stands still, but the fight must not go on before its player is ready again. */
  pauseInAbsence(): void {
    const isFighting = this.store.getState().map === 'ready' && !this.run.finished;
    // An open leave window stays as it is, since it already pauses. An open shop is replaced by
    // the menu.
    if (isFighting && !this.isPaused) this.showWindow('menu');
  }

  get isPaused(): boolean {
    const { openWindow } = this.store.getState();
    return openWindow === 'menu' || openWindow === 'leave';
  }

  /** Must be called before the mouse's position on the ground is used. */
  aimAtPointer(): void {
    const { controls, scene, view } = this;
    const point = view.groundUnderPointer();
    if (point) controls.aimAt(point, (id) => scene.enemies.get(id));
  }

  /** Everything a frame does except drawing. */
  advance(passedSec: number): void {
    const { run } = this;
    // A frame that took 0.2 s counts as 0.05 s, so the run slows down on a stutter instead of
    // jumping ahead.
    const dtSec = Math.min(passedSec, LONGEST_FRAME_SEC);
    // Remembered before the steps, so that the result is reported in the one frame in which the
    // run ends and not again in later frames.
    const wasFinished = run.finished;
    const isBrowsing = () => this.controls.isBrowsing(this.store.getState().openWindow === 'shop');
    const wasBrowsing = isBrowsing();
    if (!this.isPaused && !wasBrowsing) this.unsteppedSec += dtSec;
    // If two and a half ticks are waiting, two steps run and half a tick remains. The loop also
    // stops at the end of the run, so no input is recorded after it.
    for (; this.unsteppedSec >= TICK_DT && !run.finished; this.unsteppedSec -= TICK_DT) {
      run.step(recordStageInput(this.trace, this.controls.takeInput()));
    }
    // Collects the events of all steps in this frame. Presenting them before the scene update lets
    // a released pose or a hit flash show in the same frame.
    for (const event of run.drainCombatEvents()) presentCombatEvent(event, this.presenters);
    // Repeated in each frame while aiming, because a moving camera changes the ground under a
    // resting pointer.
    if (this.controls.aimingSlot !== null) this.aimAtPointer();
    this.scene.update(this.controls, dtSec);
    const result = wasFinished ? null : run.result;
    this.unpublishedSec += dtSec;
    // Whoever taps twice on a shop that still offers the bought item would buy it again.
    const hasTraded = !wasBrowsing && isBrowsing();
    // The end of the run and the return to browsing are published at once; everything else waits
    // for the interval. The end thus reaches the HUD before onFinish is called.
    if (result || hasTraded || this.unpublishedSec >= PUBLISH_SEC) {
      this.unpublishedSec = 0;
      this.store.setState({ snapshot: run.getSnapshot(), cameraYaw: this.view.orbit.yaw });
    }
    if (!result) return;
    this.presenters.audio?.playVictory(result.victory);
    this.setup.onFinish({ result, trace: this.trace, report: run.getDiagnosticReport() });
  }

  draw(): void {
    this.scene.draw();
  }

  stop(): void {
    this.loop.stop();
  }

  dispose(): void {
    // The loop stops first, so that no frame uses what is disposed of below. The scene goes before
    // the view that it was built on.
    this.stop();
    this.lifetime.abort();
    this.scene.dispose();
    this.view.dispose();
  }
}
