import { BattleClient } from '#battle/client/battle-client';
import { AssetManager } from '#client/assets/asset-manager';
import type { Audience } from '#client/battle-audio/announcer-choice';
import { BattleAudio } from '#client/battle-audio/battle-audio';
import { BattleCamera } from '#client/camera/battle-camera';
import { CutVeil } from '#client/director/cut-veil';
import type { CommentaryCue, CommentaryFocusReceipt } from '#client/director/director-records';
import { SpectatorDirector } from '#client/director/spectator-director';
import { VfxSystem } from '#client/effects/system/vfx-system';
import { BattleLoader, type LoadProgress } from '#client/game-client/battle-loader';
import { MatchChronicle } from '#client/game-client/chronicle/match-chronicle';
import { MatchEventRouter } from '#client/game-client/events/match-event-router';
import { MatchNews } from '#client/game-client/events/match-news';
import { stepBattleFrame } from '#client/game-client/frame-step';
import {
  atLeastUsable,
  type GameClientOptions,
  hudIntervalFor,
  hudIntervalOfCamera,
  resolveModeQuality,
  viewSizeOf,
} from '#client/game-client/game-client-options';
import {
  HighlightReplay,
  type HighlightReplayOptions,
  type HighlightReplayStop,
} from '#client/game-client/highlight-replay';
import { HudSnapshots } from '#client/game-client/hud-snapshots';
import { loadBundledVoManifest } from '#client/game-client/loading/voice-manifest';
import { LANE_GUIDE_SEC, MatchOpening, planFountainBarrier } from '#client/game-client/match-opening';
import { ActionPrediction } from '#client/game-client/orders/action-prediction';
import { CommandDispatch } from '#client/game-client/orders/command-dispatch';
import { Emotes } from '#client/game-client/orders/emotes';
import { RoyaleRingClock } from '#client/game-client/royale-ring-clock';
import { Soundtrack } from '#client/game-client/soundtrack';
import { TouchOrders } from '#client/game-client/touch/touch-orders';
import { WorldWatch } from '#client/game-client/watch/world-watch';
import { SkillIndicators } from '#client/indicators/skill-indicators';
import { MapScene } from '#client/map/map-scene';
import { CombatOverlay } from '#client/overlay/combat-overlay';
import type { TacticalSniperAimState } from '#client/overlay/snipe-overlay';
import { FrameLoop } from '#client/pacing/frame-loop';
import { StillPicture } from '#client/pacing/still-picture';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';
import { CanvasTouchHud } from '#client/touch-hud/draw/canvas-touch-hud';
import type { Box } from '#client/touch-hud/layout/layout-records';
import type { MobileUiHandlers } from '#client/touch-hud/touch-hud-callbacks';
import { defaultCapabilities } from '#client/touch-hud/touch-hud-options';
import { UnitVisualManager } from '#client/units/unit-visual-manager';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam } from '#core/model/basics';
import type { MapLayout, RoyaleZone } from '#core/model/map-layout';
import type { SeatRole } from '#core/model/systems';
import type { HudDisplayConfig } from '#shared/hud/hud-display-config';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { SafeInsets } from '#shared/hud/hud-scene-config';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { CameraMode, HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { DirectorStyle, HighlightMoment } from '#shared/view/spectate-records';
import type { WireOrder } from '#shared/wire/command-record';

export type TurretRangeMode = 'off' | 'near' | 'always';

const MAX_OVERLAY_DENSITY = 2;
/** From this replay speed on, glow and shadow updates are switched off. */
const FAST_FORWARD_RATE = 4;
/** The times of a recording may differ by this much from those of the match. */
const RECORDING_SLACK_SEC = 0.5;

/**
 * The 3D view of a battle, wherever it runs. The owner creates it, awaits `init`, calls `start` and finally
 * disposes it. Its parts are public, because input, screens and recorders use them.
 */
export class GameClient {
  readonly platform: PlatformAdapter;
  readonly renderer: SceneRenderer;
  readonly assets: AssetManager;
  readonly mapScene: MapScene;
  /** For code that names places, lanes and objectives. */
  readonly placeNameMap: MapLayout;
  readonly units: UnitVisualManager;
  readonly vfx: VfxSystem;
  readonly indicators: SkillIndicators;
  readonly overlay3d: CombatOverlay;
  readonly camera: BattleCamera;
  readonly director: SpectatorDirector;
  readonly cutVeil = new CutVeil();
  readonly audio: BattleAudio;
  readonly soundtrack: Soundtrack;
  readonly session: BattleClient;
  readonly mobileHud: CanvasTouchHud;
  readonly prediction = new ActionPrediction(this);
  readonly worldWatch = new WorldWatch(this);
  readonly chronicle = new MatchChronicle(this);
  readonly highlightReplay = new HighlightReplay(this);
  readonly overlayCtx: CanvasRenderingContext2D | null;

  readonly commands: CommandDispatch;
  readonly touch: TouchOrders;
  readonly emotes = new Emotes(this);
  readonly matchEvents: MatchEventRouter;
  readonly hud: HudSnapshots;
  readonly news = new MatchNews(() => this.session.getMatchTimeSec());
  readonly loader: BattleLoader;
  readonly opening: MatchOpening;
  readonly royaleRing: RoyaleRingClock | null;
  readonly postRenderListeners = new Set<(dtSec: number) => void>();
  readonly stillPicture = new StillPicture();

  readonly modeId: string;
  width: number;
  height: number;
  hudIntervalSec: number;
  forceHudPublishNextFrame = false;
  selectedTargetId: number | null = null;
  /** Heroes whose pings and emotes the player has muted. */
  mutedUnitIds: ReadonlySet<number> = new Set();
  latestUnits: InterpolatedUnit[] = [];
  readonly latestUnitById = new Map<number, InterpolatedUnit>();
  /** When the ranges of enemy turrets are shown. */
  turretRangeMode: TurretRangeMode = 'near';
  /** Mini-games cannot generate music, so it starts when its file is known to exist. */
  miniBattleMusicPending = false;
  /** Handlers for the touch HUD's buttons that the surrounding screen provides. */
  mobileUiHandlers: MobileUiHandlers = {};
  disposed = false;

  private readonly ownTouchCtx: CanvasRenderingContext2D | null;
  private readonly loop: FrameLoop;
  private readonly onFrameError: GameClientOptions['onFrameError'];
  private quality: QualityName;
  private isVibrationEnabled = true;

  constructor(options: GameClientOptions) {
    const platform = choosePlatformAdapter(options.platform);
    const { width, height } = viewSizeOf(options);
    const modeId = options.modeId ?? 'classic_5v5';
    const mode = getModeRules(modeId);
    const cameraMode = options.cameraMode ?? (platform.isMiniGame ? 'mobile' : 'pc');
    const wantedQuality = options.quality ?? (platform.isMiniGame ? 'medium' : 'high');
    const quality = resolveModeQuality(wantedQuality, modeId, cameraMode);
    this.platform = platform;
    this.width = width;
    this.height = height;
    this.modeId = modeId;
    this.quality = quality;
    this.onFrameError = options.onFrameError;
    this.hudIntervalSec = hudIntervalFor(modeId, options.hudPublishHz);
    this.renderer = new SceneRenderer({
      platform,
      canvas: options.canvas3d,
      width,
      height,
      quality,
      enableDebugPerf: options.enableDebugPerf,
      maxPixelRatioOverride: options.maxPixelRatioOverride,
    });
    this.assets = new AssetManager({ platform, quality, onProgress: options.onAssetProgress });
    const { scene } = this.renderer;
    const veils = planFountainBarrier(mode, options.openingMeteorIntroEnabled);
    this.mapScene = new MapScene({
      scene,
      assets: this.assets,
      variant: options.mapVariant ?? mode.mapVariant,
      quality,
      spectateFreeView: cameraMode === 'free',
      fountainBarrierDurationSec: veils.durationSec,
      fountainBarrierStartDelaySec: veils.startDelaySec,
    });
    const envMap = this.renderer.getUnitEnvMap();
    this.units = new UnitVisualManager(scene, this.assets, envMap, quality);
    this.units.setCover(this.mapScene.cover);
    this.units.setMobileReadability(cameraMode === 'mobile');
    if (options.localHeroSkinId) this.units.setLocalHeroSkinId(options.localHeroSkinId);
    if (options.localMinionSkinId) this.units.setLocalMinionSkinId(options.localMinionSkinId);

    this.vfx = new VfxSystem(scene, quality, envMap, this.units.buffParticles);
    if (options.localMinionSkinId) this.vfx.setLocalMinionSkinId(options.localMinionSkinId);
    this.vfx.stage.isDoomMode = mode.isDoomMode;
    this.vfx.setMapGeometry(this.mapScene.riftMap);
    this.indicators = new SkillIndicators(scene);
    this.overlay3d = new CombatOverlay({
      isMobile: cameraMode === 'mobile',
      spectateMode: cameraMode === 'free',
    });
    this.camera = new BattleCamera({
      mode: cameraMode,
      cameraHeight: options.cameraHeight,
      aspect: width / height,
    });
    this.audio = new BattleAudio(platform);
    this.soundtrack = new Soundtrack(this);
    this.session = new BattleClient(options.transport, platform);
    this.overlayCtx = options.canvasOverlay?.getContext('2d') ?? null;
    this.ownTouchCtx = options.canvasMobileHud?.getContext('2d') ?? null;
    this.sizeOverlay();

    this.placeNameMap = this.mapScene.riftMap;
    this.director = new SpectatorDirector(this.placeNameMap);
    this.director.setEnabled(cameraMode === 'free');
    this.mobileHud = new CanvasTouchHud({
      width,
      height,
      safeInsets: options.safeInsets,
      practiceMenuLeft: options.practiceMenuLeft,
      layoutProfile: options.mobileLayoutProfile,
      displayConfig: options.mobileHudConfig,
      sceneCapabilities: { ...defaultCapabilities(mode.isTrainingMode), showRecall: mode.allowRecall },
      loadImage: (url) => this.platform.loadImage(url),
      hasPicture: options.hasPicture,
      now: () => this.platform.now(),
    });
    this.mobileHud.setMapGeometry(this.mapScene.riftMap);

    this.royaleRing = mode.isRoyaleMode ? new RoyaleRingClock(this.mapScene.riftMap) : null;
    // Created before the shaders are compiled, so that its own are included.
    this.mapScene.updateRoyaleZone(this.royaleZone, 0);
    this.loop = new FrameLoop(platform, this.onFrame, (rate) => this.renderer.setFrameRateCeiling(rate));
    this.commands = new CommandDispatch(this);
    this.touch = new TouchOrders(this);
    this.matchEvents = new MatchEventRouter(this);
    this.hud = new HudSnapshots(this, options.chosenBuildOf);
    this.opening = new MatchOpening(this, options);
    this.loader = new BattleLoader(this, options.onBootTimeline);
    this.matchEvents.wireSessionEvents();
    void loadBundledVoManifest(this);
  }

  // ---------------------------------------------------------------- life

  /**
   * Loads and connects. Resolves when the view can run or has been disposed, and rejects if the connection is
   * refused.
   */
  init(connectOptions?: { spectate?: boolean }, progress?: LoadProgress): Promise<void> {
    return this.loader.load(connectOptions, progress);
  }

  start(): void {
    if (this.running || this.disposed) return;
    this.renderer.resetPerfSmoothing();
    this.loader.deferred.schedule();
    this.soundtrack.start();
    this.loop.start();
  }

  stop(): void {
    this.loop.stop();
  }

  get running(): boolean {
    return this.loop.isRunning;
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    this.matchEvents.matchEnd.dispose();
    this.loader.deferred.dispose();
    this.stop();
    this.session.disconnect();
    this.soundtrack.dispose();
    this.audio.dispose();
    this.indicators.dispose();
    this.vfx.dispose();
    this.units.dispose();
    this.mapScene.dispose();
    this.assets.dispose();
    this.renderer.dispose();
    this.worldWatch.reset();
    this.hud.dispose();
    this.postRenderListeners.clear();
  }

  private readonly onFrame = (dtSec: number): void => {
    try {
      this.stepFrame(dtSec);
    } catch (error) {
      this.stop();
      this.onFrameError?.(error);
      throw error;
    }
  };

  /** Updates one display frame: first the match, then everything that shows it. */
  stepFrame(dtSec: number): void {
    stepBattleFrame(this, dtSec);
    if (!this.miniBattleMusicPending || !this.running) return;
    this.miniBattleMusicPending = false;
    this.soundtrack.start();
  }

  /** Takes over from the session which team and hero the player has. */
  adoptSession(): void {
    const { session, units, camera, overlay3d, mapScene } = this;
    const team = session.getViewerTeam();
    const heroId = session.getLocalHeroId();
    units.setViewerContext(team, heroId);
    units.setMatchHeroSkins(session.getMatchHeroSkins());
    this.vfx.setViewerTeam(team);
    camera.setViewerTeam(team);
    const { nexus } = mapScene.riftMap;
    camera.isHomeAbove = nexus[team].y > nexus[enemyTeam(team)].y;
    overlay3d.setViewerContext(team, heroId);
    mapScene.setFogViewMode(camera.getFogViewMode());
    this.updateFog();
    this.sampleUnits();
    const spells = this.getLocalHeroRenderState()?.spells;
    if (spells) this.setMobileLocalSpells(spells);
    this.opening.begin();
  }

  sampleUnits(): void {
    this.latestUnits = this.session.sampleInterpolatedUnits();
    this.latestUnitById.clear();
    for (const unit of this.latestUnits) this.latestUnitById.set(unit.id, unit);
  }

  /** Also called when the fog is switched off completely. */
  updateFog(): void {
    if (!this.session.fogDirty) return;
    const fogGrid = this.session.consumeDirtyFogGrid();
    this.mapScene.updateFogFromBitmap(fogGrid);
    this.mobileHud.setFogGrid(fogGrid);
  }

  // ---------------------------------------------------------------- what input and screens use

  /** Every order of the player is sent through this method. */
  sendCommand(order: WireOrder): number {
    return this.commands.send(order);
  }

  sendChat(channel: 'all' | 'team', text: string): void {
    this.session.sendChat(channel, text);
  }

  getLatestUnits(): readonly InterpolatedUnit[] {
    return this.latestUnits;
  }

  /** All heroes of the match, visible or not. */
  getMatchHeroes(): InterpolatedUnit[] {
    return this.session.getAllMatchHeroes(this.latestUnits);
  }

  getLocalHeroRenderState(): InterpolatedUnit | null {
    return this.latestUnitById.get(this.session.getLocalHeroId()) ?? null;
  }

  isLocalHeroDead(): boolean {
    return this.touch.hands.moment()?.isDead ?? false;
  }

  /** Can also be used while events are being handled between two frames. */
  findUnit(id: number): InterpolatedUnit | undefined {
    return this.session.getLastInterpolatedUnit(id) ?? this.latestUnitById.get(id);
  }

  getAudience(): Audience {
    const { camera, session } = this;
    const isSpectate = camera.getMode() === 'free' || session.getLocalHeroId() <= 0;
    return { viewerTeam: session.getViewerTeam(), isSpectate };
  }

  /** The canvas for the touch controls, which depends on the camera mode. */
  get mobileHudCtx(): CanvasRenderingContext2D | null {
    return this.ownTouchCtx ?? (this.camera.getMode() === 'mobile' ? this.overlayCtx : null);
  }

  get royaleZone(): RoyaleZone | null {
    return this.royaleRing?.zone ?? null;
  }

  selectUnit(id: number | null): void {
    this.selectedTargetId = id;
    this.units.setSelectedUnitId(id);
    this.overlay3d.setLockedTargetId(id);
    this.forceHudPublishNextFrame = true;
  }

  subscribeHudState(listener: (snapshot: HudSnapshot) => void): () => void {
    return this.hud.subscribe(listener);
  }

  getHudSnapshot(): HudSnapshot | undefined {
    return this.hud.last;
  }

  /** Runs after every rendered frame, with its time step, until the returned function is called. */
  registerPostRenderListener(listener: (dtSec: number) => void): () => void {
    this.postRenderListeners.add(listener);
    this.stillPicture.disturb();
    return () => this.postRenderListeners.delete(listener);
  }

  exportRecordedReplay(): Uint8Array | null {
    return this.session.exportRecordedReplay();
  }

  /**
   * Whether this moment can be shown again. The recording starts anew when a spectator changes the view or the
   * time, so it may also end before the moment, and a long one loses its beginning.
   */
  hasRecorded({ timeSec }: Pick<HighlightMoment, 'timeSec'>): boolean {
    const untilSec = this.recording.getDurationMs() / 1000 + RECORDING_SLACK_SEC;
    return timeSec >= this.getRecordedFromSec() && timeSec <= untilSec;
  }

  getRecordedFromSec(): number {
    return this.recording.getStartMs() / 1000;
  }

  private get recording(): Pick<ReplayTransport, 'getStartMs' | 'getDurationMs'> {
    const { transport, recording } = this.session;
    return transport instanceof ReplayTransport ? transport : recording.recorder;
  }

  /** Returns whether the emote was played or sent. */
  triggerLocalEmote(emoteId = 1): boolean {
    return this.emotes.play(emoteId);
  }

  vibrate(ms: number): void {
    if (this.isVibrationEnabled) this.platform.vibrate?.(ms);
  }

  /** The page's tools stand beside it, even if the player has hidden it. */
  getMobileScoreboardBounds(): Box {
    return this.mobileHud.layout.scoreboardRect;
  }

  setTacticalSniperAimState(state: TacticalSniperAimState | null): void {
    this.overlay3d.setTacticalSniperAimState(state);
  }

  /** Shows the path to a lane. Without a lane or duration, the path is removed. */
  setOpeningLaneGuide(lane: SeatRole | null, durationSec = LANE_GUIDE_SEC): void {
    this.opening.setLaneGuide(lane, durationSec);
  }

  replayOpeningCinematics(lane?: SeatRole): void {
    this.opening.replay(lane);
  }

  // ---------------------------------------------------------------- spectators

  /** Called when the viewer moves the camera, so that the director stops moving it. */
  notifyManualCameraInput(): void {
    this.director.notifyManualOverride();
  }

  /**
   * Follows a hero: permanently as the director's point of view if `locksPov` is set, otherwise the viewer
   * keeps control of the camera.
   */
  focusSpectateHero(id: number, locksPov: boolean): void {
    this.director.setPreferredHeroId(id);
    if (locksPov) {
      this.director.setStyle('pov');
      this.selectUnit(id);
    } else {
      this.notifyManualCameraInput();
      this.camera.followEntity(id);
    }
  }

  /* With these three, the viewer gives up his selection: the director also chooses the hero in focus. */

  toggleDirector(): boolean {
    const isOn = this.director.toggle();
    if (isOn) this.selectUnit(null);
    return isOn;
  }

  cycleDirectorStyle(): DirectorStyle {
    this.selectUnit(null);
    return this.director.cycleStyle();
  }

  nextCinematicShot(): void {
    this.selectUnit(null);
    this.director.nextCinematicShot();
  }

  /** Returns whether the camera will show what the commentary talks about. */
  cueDirectorCommentaryFocus(cue: CommentaryCue): boolean {
    return this.cueDirectorCommentaryFocusWithReceipt(cue).accepted;
  }

  cueDirectorCommentaryFocusWithReceipt(cue: CommentaryCue): CommentaryFocusReceipt {
    return this.director.cueCommentaryFocusWithReceipt(cue);
  }

  releaseDirectorCommentaryFocus(): void {
    this.director.releaseCommentaryFocus();
  }

  setDirectorStoryboardActive(on: boolean): void {
    this.director.setStoryboardActive(on);
  }

  setDirectorEpoch(epoch: number): void {
    this.director.setEpoch(epoch);
  }

  startInstantHighlightReplay(highlight: HighlightMoment, options?: HighlightReplayOptions): boolean {
    return this.highlightReplay.start(highlight, options);
  }

  stopInstantHighlightReplay(options?: HighlightReplayStop): void {
    this.highlightReplay.stop(options);
  }

  getActiveInstantReplay(): HighlightMoment | null {
    return this.highlightReplay.active?.highlight ?? null;
  }

  isInInstantReplay(): boolean {
    return this.session.isInInstantReplay();
  }

  /** Requests another fog view, which the match has to confirm. */
  setFogViewMode(view: FogViewMode): void {
    this.session.transport.setFogViewMode?.(view);
  }

  /** Sets the speed at which a delayed broadcast is played. */
  setReplayFastForward(rate: number): void {
    this.session.setSpectatePlaybackRate(rate);
    this.presentAtRate(rate);
  }

  /** At high speed, sound and renderer leave out what nobody could follow. */
  presentAtRate(rate: number): void {
    this.audio.setReplayPlaybackRate(rate);
    this.renderer.setFastForwardMode(rate >= FAST_FORWARD_RATE);
  }

  // ---------------------------------------------------------------- settings

  setExportCaptureMode(enabled: boolean): void {
    this.renderer.setExportCaptureMode(enabled);
  }

  /** For films, whose sound doesn't wait for the picture: see `FrameLoop.keepTime`. */
  keepTime(keepsTime: boolean): void {
    this.loop.keepTime(keepsTime);
  }

  setTurretRangeMode(mode: TurretRangeMode): void {
    this.turretRangeMode = mode;
  }

  setQuality(quality: QualityName): void {
    const resolved = resolveModeQuality(quality, this.modeId, this.camera.getMode());
    // Called for every change of any setting, but a change of quality restarts the renderer.
    if (resolved === this.quality) return;
    this.quality = resolved;
    this.renderer.setQuality(resolved);
    this.assets.setQuality(resolved);
    this.mapScene.setQuality(resolved);
    this.units.setQuality(resolved);
    this.vfx.setQuality(resolved);
  }

  setFpsCap(fps: number): void {
    this.loop.setFpsCap(fps);
  }

  setMobileVibrationEnabled(enabled: boolean): void {
    this.isVibrationEnabled = enabled;
  }

  setMobileLocalSpells(spells: readonly string[]): void {
    this.mobileHud.setLocalSpells(spells);
  }

  setMobileHudConfig(config: Partial<HudDisplayConfig>): void {
    this.mobileHud.setDisplayConfig(config);
  }

  setMobileLayoutProfile(profile: HudLayoutProfile): void {
    this.mobileHud.setLayoutProfile(profile);
  }

  setCameraMode(mode: CameraMode): void {
    const { camera, units, overlay3d, mapScene } = this;
    this.mobileHud.resetAllPointers();
    camera.setMode(mode);
    units.setMobileReadability(mode === 'mobile');
    this.hudIntervalSec = hudIntervalOfCamera(mode, this.modeId);
    overlay3d.setOptions({ isMobile: mode === 'mobile', spectateMode: mode === 'free' });
    this.director.setEnabled(mode === 'free');
    mapScene.setSpectateFreeView(mode === 'free');
    mapScene.setFogViewMode(camera.getFogViewMode());
    mapScene.updateFogFromBitmap(this.session.getCurrentFogGrid());
  }

  /** The fog view that the match has confirmed for a spectator. */
  applyConfirmedFogViewMode(view: FogViewMode): void {
    this.camera.setFogViewMode(view);
    this.director.setFogViewMode(view);
    this.mapScene.setFogViewMode(view);
    this.mapScene.updateFogFromBitmap(this.session.getCurrentFogGrid());
  }

  resize(width: number, height: number, safeInsets?: SafeInsets): void {
    const size = atLeastUsable({ width, height });
    this.width = size.width;
    this.height = size.height;
    this.stillPicture.disturb();
    this.renderer.resize(size.width, size.height);
    this.camera.setAspect(size.width / size.height);
    this.mobileHud.resize(size.width, size.height, safeInsets);
    this.sizeOverlay();
  }

  /** Health bars and texts must be sharp, so their resolution doesn't depend on the frame rate. */
  private sizeOverlay(): void {
    if (!this.overlayCtx) return;
    const { canvas } = this.overlayCtx;
    const density = Math.min(MAX_OVERLAY_DENSITY, this.platform.devicePixelRatio || 1);
    canvas.width = Math.round(this.width * density);
    canvas.height = Math.round(this.height * density);
  }
}
