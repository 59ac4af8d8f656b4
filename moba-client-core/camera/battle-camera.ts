import { MathUtils, PerspectiveCamera } from 'three';
import type { CameraPose, DirectorPose } from '#client/camera/camera-poses';
import {
  CAMERA_LIMITS,
  type CameraHeight,
  type CameraPreset,
  cameraPreset,
  EASE_RATE,
  FREE_PRESET,
  PITCH_DEG,
  SCOPE,
} from '#client/camera/camera-presets';
import { placeCamera } from '#client/camera/camera-transform';
import { endCinematicShot, placeCinematicCamera, standardGameplayPose } from '#client/camera/cinematic-pose';
import { DirectorFlight } from '#client/camera/director-flight';
import { createFreeKeys, type FreeKeys, panFree, stepFreeMode } from '#client/camera/free-mode';
import { groundUnderScreenPoint, screenPointOfGround } from '#client/camera/ground-picking';
import { noteHeroTransitions, stepMobileMode, stepPcMode } from '#client/camera/player-modes';
import { ScreenShake } from '#client/camera/screen-shake';
import {
  jumpTo,
  lookAheadOfAim,
  moveMinimapPeek,
  openScope,
  panWithFinger,
} from '#client/camera/view-requests';
import { easeToward } from '#client/platform/easing';
import { coreToScene, MAP_EXTENT, type ScenePoint, wrapAngle } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { CameraMode } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

export interface BattleCameraOptions {
  mode?: CameraMode;
  cameraHeight?: CameraHeight;
  viewerTeam?: PlayTeam;
  /** Red players see the map from their own base. By default only on touch screens. */
  flipRedSide?: boolean;
  edgePanEnabled?: boolean;
  /** In map units per second. */
  edgePanSpeedCore?: number;
  aspect?: number;
}

/** On touch screens, the camera moves back by this factor while a long-range skill is aimed. */
const AIM_ZOOM = 1.35;
/** How far the picture moves down for players whose opponents come from below, as a share of the distance. */
const LOWERED_SHARE = 2.5 / 19;
/** A shorter press on the minimap is a tap. */
const LONGEST_TAP_MS = 250;

/**
 * The camera of the battle view. It has a focus on the ground, an angle and a distance, from which each frame
 * computes the position of the renderer's camera. For players it follows their hero; spectators can move it
 * freely. Members without a caller here serve other clients.
 */
export class BattleCamera {
  readonly camera: PerspectiveCamera;
  mode: CameraMode;
  cameraHeight: CameraHeight;
  viewerTeam: PlayTeam;
  flipRedSide: boolean;
  /** Whether the player's base lies above that of the opponents on the map. */
  isHomeAbove = false;
  edgePanEnabled: boolean;
  edgePanSpeedCore: number;
  reducedMotion = false;
  /** Map units per pixel of a finger's movement. */
  mobilePanScaleCorePerPx = 9.5;

  /** Stored for the map scene. The camera itself draws no fog. */
  fogViewMode: FogViewMode;
  private fogViewExplicitlySet = false;

  focusCoreX = 1600;
  focusCoreY = 1600;
  /** Height of the focus in metres. It follows the ground smoothly. */
  focusY = 0;
  hasInitialHeroSnap = false;
  /** Whether the camera sticks to its target instead of moving towards it smoothly. */
  lockedFollowSettled = false;
  locked = true;
  localHeroAlive = true;
  tempCenterHeld = false;
  allyPeekSlot: number | null = null;
  followEntityId: number | null = null;
  /** Last visible position of the followed unit. */
  lastFollow: Vec2 | null = null;

  yawRad = 0;
  pitchDeg = 56;
  distanceM = 19;
  targetDistanceM = 19;
  fovDeg = 40;
  // The next six only affect the free camera.
  focusHeightOffsetM = 0;
  rollDeg = 0;
  screenOffsetRightM = 0;
  steadicamAmpM = 0;
  steadicamPhase = 0;
  terrainLiftOffsetM = 0;

  pointerNormX = 0.5;
  pointerNormY = 0.5;
  minimapPeekActive = false;
  minimapPeekTimer = 0;
  readonly minimapPeek: Vec2 = { x: MAP_EXTENT / 2, y: MAP_EXTENT / 2 };

  readonly aimOffsetTarget: Vec2 = { x: 0, y: 0 };
  readonly aimOffset: Vec2 = { x: 0, y: 0 };
  globalZoomMult = 1;
  skillZoomActive = false;
  skillZoomTargetDistM = 68;
  mobilePanActive = false;
  readonly mobilePanOffset: Vec2 = { x: 0, y: 0 };
  readonly freeKeys: FreeKeys = createFreeKeys();

  readonly shake = new ScreenShake();
  /** Only a director may shake the free camera. */
  freeShakeAllowed = false;
  readonly directorFlight = new DirectorFlight(this);

  constructor(options: BattleCameraOptions = {}) {
    this.mode = options.mode ?? 'pc';
    this.cameraHeight = options.cameraHeight ?? 'standard';
    this.viewerTeam = options.viewerTeam ?? 'blue';
    this.fogViewMode = this.viewerTeam;
    this.flipRedSide = options.flipRedSide ?? this.mode === 'mobile';
    this.edgePanEnabled = options.edgePanEnabled ?? true;
    this.edgePanSpeedCore = options.edgePanSpeedCore ?? 1800;
    this.camera = new PerspectiveCamera(this.preset().fovDeg, options.aspect ?? 16 / 9, 0.5, 1600);
    this.applyModeDefaults();
    placeCamera(this);
  }

  getMode(): CameraMode {
    return this.mode;
  }

  setMode(mode: CameraMode): void {
    this.mode = mode;
    this.resetDirectorSpring();
    this.applyModeDefaults();
    placeCamera(this);
  }

  getCameraHeight(): CameraHeight {
    return this.cameraHeight;
  }

  /** In free mode the height is only stored, and takes effect when the mode ends. */
  setCameraHeight(height: CameraHeight): void {
    if (height === this.cameraHeight) return;
    this.cameraHeight = height;
    if (this.mode === 'free') return;
    this.applyPreset();
    placeCamera(this);
  }

  setAspect(aspect: number): void {
    if (!Number.isFinite(aspect) || aspect <= 0) return;
    this.camera.aspect = aspect;
    this.camera.updateProjectionMatrix();
  }

  setViewerTeam(team: PlayTeam, flipRedSide = this.flipRedSide): void {
    this.viewerTeam = team;
    this.flipRedSide = flipRedSide;
    if (this.mode === 'free') return;
    this.yawRad = this.playerYaw();
    this.fogViewMode = team;
  }

  setFlipRedSide(flipped: boolean): void {
    if (flipped === this.flipRedSide) return;
    this.flipRedSide = flipped;
    if (this.mode === 'free') return;
    this.yawRad = this.playerYaw();
    placeCamera(this);
  }

  getFogViewMode(): FogViewMode {
    return this.fogViewMode;
  }

  setFogViewMode(mode: FogViewMode): void {
    this.fogViewMode = mode;
    this.fogViewExplicitlySet = true;
  }

  // ---------------------------------------------------------------- lock, follow and peeks

  isLocked(): boolean {
    return this.locked;
  }

  /** Whether the view follows the local hero right now. */
  isEffectivelyLocked(): boolean {
    return this.mode !== 'free' && this.locked && this.localHeroAlive;
  }

  setLocked(locked: boolean): void {
    this.locked = locked;
    if (locked) this.lockedFollowSettled = false;
  }

  toggleLock(): boolean {
    this.setLocked(!this.locked);
    return this.locked;
  }

  setTempCenterHeld(held: boolean): void {
    if (held && !this.tempCenterHeld) this.lockedFollowSettled = false;
    this.tempCenterHeld = held;
  }

  setAllyFocusSlot(slot: number | null): void {
    this.allyPeekSlot = slot;
  }

  followEntity(id: number | null): void {
    if (id !== this.followEntityId) this.lastFollow = null;
    this.followEntityId = id;
  }

  getFollowEntityId(): number | null {
    return this.followEntityId;
  }

  /** Shows a point of the map: temporarily while the camera follows the hero, otherwise permanently. */
  jumpToCore(x: number, y: number): void {
    jumpTo(this, x, y);
  }

  beginMinimapDrag(x: number, y: number): void {
    this.resetDirectorSpring();
    this.minimapPeekActive = true;
    moveMinimapPeek(this, x, y);
  }

  moveMinimapDrag(x: number, y: number): void {
    if (this.minimapPeekActive) moveMinimapPeek(this, x, y);
    else this.beginMinimapDrag(x, y);
  }

  /** A locked camera returns to the hero at once after a drag, but shows a tapped place for a while. */
  endMinimapDrag(heldMs = Infinity): void {
    if (!this.minimapPeekActive) return;
    const { x, y } = this.minimapPeek;
    if (!this.isEffectivelyLocked()) moveMinimapPeek(this, x, y);
    this.stopMinimapPeek();
    if (heldMs < LONGEST_TAP_MS) this.jumpToCore(x, y);
  }

  /** Whoever steers, attacks or casts by touch wants to see his hero, unless his thumb still holds the minimap. */
  endGlance(): void {
    this.minimapPeekTimer = 0;
  }

  // ---------------------------------------------------------------- finger, pointer and aim

  /** Takes the movement of a finger on the screen, in pixels. */
  panMobileDrag(dxPx: number, dyPx: number, scale = this.mobilePanScaleCorePerPx): void {
    if (this.mode === 'mobile') panWithFinger(this, dxPx * scale, -dyPx * scale);
  }

  /** The camera then moves back to the hero. */
  endMobileDrag(): void {
    this.mobilePanActive = false;
  }

  getMobilePanOffset(): Vec2 {
    return { ...this.mobilePanOffset };
  }

  setMobilePanScale(corePerPx: number): void {
    this.mobilePanScaleCorePerPx = clamp(corePerPx, 4, 18);
  }

  getMobilePanScale(): number {
    return this.mobilePanScaleCorePerPx;
  }

  setEdgePanEnabled(enabled: boolean): void {
    this.edgePanEnabled = enabled;
  }

  setEdgePanSpeedCore(speed: number): void {
    this.edgePanSpeedCore = clamp(speed, 700, 4500);
  }

  /** The position of the pointer as a share of the view, from the top left. */
  setPointerNormalized(x: number, y: number): void {
    this.pointerNormX = x;
    this.pointerNormY = y;
  }

  /** Shifts the view in the direction of a long-range skill that is aimed on a touch screen. */
  setSkillAimOffset(dirX: number, dirY: number, rangeCore: number, strength: number, zoom = false): void {
    this.globalZoomMult = zoom && strength > 0 ? AIM_ZOOM : 1;
    lookAheadOfAim(this, { x: dirX, y: dirY }, rangeCore, strength);
  }

  /** The special view for skills that reach beyond the screen. */
  setTacticalSkillZoom(on: boolean, rangeCore = 2400): void {
    this.skillZoomActive = on && this.mode !== 'free';
    if (this.skillZoomActive) openScope(this, rangeCore);
  }

  isTacticalSkillZoomActive(): boolean {
    return this.skillZoomActive;
  }

  // ---------------------------------------------------------------- zoom and free flight

  setFreeKeys(keys: Partial<FreeKeys>): void {
    Object.assign(this.freeKeys, keys);
  }

  zoomByWheel(steps: number): void {
    this.targetDistanceM = this.clampZoom(this.targetDistanceM * CAMERA_LIMITS[this.mode].zoomStep ** steps);
  }

  setDistanceMeters(distance: number): void {
    this.targetDistanceM = this.clampZoom(distance);
    this.distanceM = this.targetDistanceM;
    placeCamera(this);
  }

  /** Takes the movement of the mouse in pixels. `sensitivity` is in degrees per pixel. */
  rotateFree(dx: number, dy: number, sensitivity = 0.25): void {
    if (this.mode !== 'free') return;
    this.resetDirectorSpring();
    this.yawRad = wrapAngle(this.yawRad - MathUtils.degToRad(dx * sensitivity));
    this.pitchDeg = clampPitch(this.pitchDeg + dy * sensitivity);
    placeCamera(this);
  }

  nudgeYawDeg(degrees: number): void {
    if (this.mode !== 'free') return;
    this.yawRad = wrapAngle(this.yawRad + MathUtils.degToRad(degrees));
    placeCamera(this);
  }

  panFreeByScreenDelta(dx: number, dy: number, speed = 3.2): void {
    if (this.mode !== 'free') return;
    this.resetDirectorSpring();
    panFree(this, dx, dy, speed);
    placeCamera(this);
  }

  resetFreeAngles(): void {
    this.resetDirectorSpring();
    this.yawRad = 0;
    this.pitchDeg = FREE_PRESET.pitchDeg;
    this.targetDistanceM = FREE_PRESET.distanceM;
    this.levelFreeView();
    this.terrainLiftOffsetM = 0;
    this.setFov(FREE_PRESET.fovDeg);
    placeCamera(this);
  }

  setFreeAngles(yawDeg: number, pitchDeg: number, distance: number): void {
    if (this.mode !== 'free') return;
    this.resetDirectorSpring();
    this.yawRad = wrapAngle(MathUtils.degToRad(yawDeg));
    this.pitchDeg = clampPitch(pitchDeg);
    this.targetDistanceM = this.clampZoom(distance);
    this.rollDeg = 0;
    placeCamera(this);
  }

  // ---------------------------------------------------------------- directors and scripted shots

  /**
   * Called every frame, before `update`. Returns false outside the free mode, and while the viewer controls
   * the camera.
   */
  driveDirectorPose(pose: DirectorPose, dtSec: number): boolean {
    return this.directorFlight.drive(pose, dtSec);
  }

  /** Where the player's camera would be for a point on the map. */
  getStandardGameplayPose(point: Vec2 = this.getFocusCore()): CameraPose {
    return standardGameplayPose(this, point);
  }

  /** Called in every frame of a scripted shot, instead of `update`. */
  applyCinematicOverride(
    camPos: ScenePoint,
    lookAt: ScenePoint,
    fovDeg: number,
    dtSec: number,
    rollDeg = 0,
  ): void {
    placeCinematicCamera(this, { camPos, lookAt, fovDeg, rollDeg }, dtSec);
  }

  endCinematicOverride(point?: Vec2): void {
    endCinematicShot(this, point);
  }

  // ---------------------------------------------------------------- shaking

  setScreenShakeEnabled(enabled: boolean): void {
    this.shake.isEnabled = enabled;
    if (!enabled) this.shake.stop();
  }

  addScreenShake(intensityM = 0.35, durationSec = 0.22): void {
    if (this.mode !== 'free' && !this.reducedMotion) this.shake.add(intensityM, durationSec);
  }

  setReducedMotion(reduced: boolean): void {
    this.reducedMotion = reduced;
    if (!reduced) return;
    this.rollDeg = 0;
    this.steadicamAmpM = 0;
    this.shake.stop();
  }

  isReducedMotion(): boolean {
    return this.reducedMotion;
  }

  // ---------------------------------------------------------------- questions, and the frame

  getYawDeg(): number {
    return MathUtils.radToDeg(this.yawRad);
  }

  getPitchDeg(): number {
    return this.pitchDeg;
  }

  getDistanceMeters(): number {
    return this.distanceM;
  }

  getTargetDistanceMeters(): number {
    return this.targetDistanceM;
  }

  getFovDeg(): number {
    return this.fovDeg;
  }

  getFocusHeightOffsetM(): number {
    return this.focusHeightOffsetM;
  }

  getRollDeg(): number {
    return this.rollDeg;
  }

  getScreenOffsetRightM(): number {
    return this.screenOffsetRightM;
  }

  getFocusCore(): Vec2 {
    return { x: this.focusCoreX, y: this.focusCoreY };
  }

  getFocusThree(): ScenePoint {
    return coreToScene(this.focusCoreX, this.focusCoreY, this.focusY * 100);
  }

  /** The point on the ground below a screen point (0..1 from the top left), or null above the horizon. */
  screenToGroundCore(nx: number, ny: number): Vec2 | null {
    return groundUnderScreenPoint(this.camera, nx, ny);
  }

  /** The screen position of a map point, `heightM` above the ground, or null outside the view's depth. */
  projectCoreToNormalized(x: number, y: number, heightM = 0): Vec2 | null {
    return screenPointOfGround(this.camera, { x, y }, heightM);
  }

  /** Updates the camera for one display frame. Allocates nothing. */
  update(dtSec: number, localHero: InterpolatedUnit | null, units: readonly InterpolatedUnit[]): void {
    const dt = clamp(dtSec, 0.0001, 0.1);
    this.stepZoomAndPitch(dt);
    if (this.mode === 'free') {
      stepFreeMode(this, dt, units);
    } else {
      if (localHero) noteHeroTransitions(this, localHero);
      if (this.mode === 'mobile') stepMobileMode(this, dt, localHero);
      else stepPcMode(this, dt, localHero, units);
    }
    const ground = terrainElevationAtCore(this.focusCoreX, this.focusCoreY);
    this.focusY = easeToward(this.focusY, ground, EASE_RATE.ground, dt);
    this.shake.step(dt);
    this.freeShakeAllowed &&= this.shake.amplitudeM > 0;
    placeCamera(this);
  }

  // ---------------------------------------------------------------- for the modes' own steps

  moveFocus(x: number, y: number): void {
    this.focusCoreX = this.clampFocusCoord(x);
    this.focusCoreY = this.clampFocusCoord(y);
  }

  /** Moves the focus by map units, in the directions of the screen. */
  panFocus(right: number, up: number): void {
    const cos = Math.cos(this.yawRad);
    const sin = Math.sin(this.yawRad);
    this.moveFocus(this.focusCoreX + right * cos - up * sin, this.focusCoreY + right * sin + up * cos);
  }

  easeFocus({ x, y }: Vec2, rate: number, dt: number): void {
    this.focusCoreX = easeToward(this.focusCoreX, x, rate, dt);
    this.focusCoreY = easeToward(this.focusCoreY, y, rate, dt);
  }

  /** Moves the focus to a point, and to the height of its ground, at once. */
  snapFocus(x: number, y: number): void {
    this.moveFocus(x, y);
    this.focusY = terrainElevationAtCore(this.focusCoreX, this.focusCoreY);
    this.hasInitialHeroSnap = true;
  }

  clampFocusCoord(value: number): number {
    const { margin } = CAMERA_LIMITS[this.mode];
    return clamp(value, -margin, MAP_EXTENT + margin);
  }

  stopMinimapPeek(): void {
    this.minimapPeekActive = false;
    this.minimapPeekTimer = 0;
  }

  stopMobilePan(): void {
    this.mobilePanActive = false;
    this.mobilePanOffset.x = 0;
    this.mobilePanOffset.y = 0;
  }

  resetDirectorSpring(): void {
    this.directorFlight.reset();
  }

  /** Players look along the map from their own side when the red side is flipped. */
  playerYaw(): number {
    return this.viewerTeam === 'red' && this.flipRedSide ? Math.PI : 0;
  }

  /**
   * How far below the focus the middle of the picture lies, in metres. At the desk, players who look towards their
   * own base would otherwise have their opponents behind the panels at the lower edge. It grows with the distance, so
   * that zooming doesn't move the hero on the screen.
   */
  loweringM(distanceM: number): number {
    return this.mode === 'pc' && this.isHomeAbove && this.yawRad === 0 ? LOWERED_SHARE * distanceM : 0;
  }

  preset(): CameraPreset {
    return cameraPreset(this.mode, this.cameraHeight);
  }

  setFov(fovDeg: number): void {
    this.fovDeg = fovDeg;
    this.camera.fov = fovDeg;
    this.camera.updateProjectionMatrix();
  }

  private applyModeDefaults(): void {
    this.skillZoomActive = false;
    this.stopMobilePan();
    this.levelFreeView();
    if (this.mode === 'free') {
      this.setFov(FREE_PRESET.fovDeg);
      this.locked = false;
      if (!this.fogViewExplicitlySet) this.fogViewMode = 'all';
      this.pitchDeg = clampPitch(this.pitchDeg);
      this.targetDistanceM = this.clampZoom(this.targetDistanceM);
      return;
    }
    this.applyPreset();
    this.yawRad = this.playerYaw();
    if (this.mode === 'mobile') this.locked = true;
  }

  applyPreset(): void {
    const { pitchDeg, distanceM, fovDeg } = this.preset();
    this.pitchDeg = pitchDeg;
    this.distanceM = distanceM;
    this.targetDistanceM = distanceM;
    this.setFov(fovDeg);
  }

  private levelFreeView(): void {
    this.focusHeightOffsetM = 0;
    this.rollDeg = 0;
    this.screenOffsetRightM = 0;
    this.steadicamAmpM = 0;
  }

  private stepZoomAndPitch(dt: number): void {
    const isScoped = this.skillZoomActive && this.mode !== 'free';
    const zoom = this.mode === 'mobile' ? this.globalZoomMult : 1;
    this.distanceM = isScoped
      ? easeToward(this.distanceM, this.skillZoomTargetDistM, EASE_RATE.scopeZoom, dt)
      : easeToward(this.distanceM, this.targetDistanceM * zoom, EASE_RATE.zoom, dt);
    if (this.mode === 'free') return;
    const pitch = isScoped ? SCOPE.pitchDeg : this.preset().pitchDeg;
    const isClose = Math.abs(pitch - this.pitchDeg) <= 0.01;
    this.pitchDeg = isClose ? pitch : easeToward(this.pitchDeg, pitch, EASE_RATE.pitch, dt);
  }

  private clampZoom(distance: number): number {
    const { nearestM, farthestM } = CAMERA_LIMITS[this.mode];
    return clamp(distance, nearestM, farthestM);
  }
}

function clampPitch(pitchDeg: number): number {
  return clamp(pitchDeg, PITCH_DEG.lowest, PITCH_DEG.highest);
}
