import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { MmoActor, type MmoActorOptions } from '#adventure/world-scene/actors/world-actor';
import { lightScene } from '#adventure/world-scene/map/map-lighting';
import { type LoadedWorldMap, loadWorldMap } from '#adventure/world-scene/map/map-loader';
import { layPlainGround } from '#adventure/world-scene/map/plain-ground';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { type ScreenRect, WorldNameplateOverlay } from '#adventure/world-scene/overlay/nameplate-overlay';
import { type NameplateEntry, readyNoticeFont } from '#adventure/world-scene/overlay/plate-painter';
import { syncTouchHudSpells } from '#adventure/world-scene/touch-hud-bridge';
import { AssetManager } from '#client/assets/asset-manager';
import { FrameLoop } from '#client/pacing/frame-loop';
import { StillPicture } from '#client/pacing/still-picture';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';
import type { CanvasTouchHud } from '#client/touch-hud/draw/canvas-touch-hud';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { readSafeAreaInsets, watchUsableArea } from '#client/viewport/safe-area';
import { capturePointer, keepTapsFromPage } from '#client/viewport/touch-surface';
import { isLandscapePromptShown, mapClientPointToElement } from '#client/viewport/virtual-landscape';

/** Two canvases of equal size: one for the scene, and one above it for nameplates and touch controls. */
export interface AdventureCanvases {
  scene: HTMLCanvasElement;
  overlay: HTMLCanvasElement;
}

interface SteppedGame {
  advance(dtSec: number): void;
  draw(): void;
  /** For games that wait until their player is ready again. */
  pauseInAbsence?(): void;
  readonly isPaused?: boolean;
}

/**
 * The view shared by arenas and the open world: renderer, models, camera, map and overlay. Adapts to the size
 * of the page.
 */
export class AdventureView {
  readonly renderer: SceneRenderer;
  readonly assets: AssetManager;
  readonly orbit = new WorldOrbitCamera();
  readonly nameplates = new WorldNameplateOverlay();
  readonly stillPicture = new StillPicture();
  map: LoadedWorldMap | null = null;
  touchHud: CanvasTouchHud | null = null;
  width = 1;
  height = 1;
  /** The last mouse movement or touch. The ground below the mouse changes while the camera follows the hero. */
  pointer: MouseEvent | null = null;
  private readonly pen: CanvasRenderingContext2D | null;
  private readonly ignoreArea: () => void;
  private releaseTouches: (() => void) | undefined;
  private mapSeq = 0;

  constructor(
    readonly canvases: AdventureCanvases,
    private quality: QualityName,
  ) {
    const platform = choosePlatformAdapter();
    this.renderer = new SceneRenderer({ platform, canvas: canvases.scene, quality });
    this.assets = new AssetManager({ platform, quality });
    this.pen = canvases.overlay.getContext('2d');
    void readyNoticeFont();
    this.resize();
    this.ignoreArea = watchUsableArea(canvases.scene, () => this.resize());
  }

  setQuality(quality: QualityName): void {
    if (quality === this.quality) return;
    this.quality = quality;
    this.renderer.setQuality(quality);
    this.assets.setQuality(quality);
    // The renderer has returned to the light of a battle.
    if (this.map) lightScene(this.renderer, this.map.mapId, this.map.meta);
  }

  /**
   * Replaces the map. Returns false if another one has been requested or the view has been disposed. Rejects
   * if the map cannot be loaded.
   */
  async showMap(mapId: string): Promise<boolean> {
    const seq = this.dropMap();
    await this.assets.loadManifest();
    const map = await loadWorldMap({ mapId, sceneRenderer: this.renderer, assets: this.assets });
    if (seq === this.mapSeq) {
      this.enterMap(map);
      return true;
    }
    map.dispose();
    // The map arrived too late and has changed the lighting of the current one.
    if (this.map) lightScene(this.renderer, this.map.mapId, this.map.meta);
    return false;
  }

  /** For a region whose map could not be loaded. */
  showPlainGround(mapId: string): void {
    this.dropMap();
    this.enterMap(layPlainGround(mapId, this.renderer));
  }

  /** Creates an actor and adds it to the scene. */
  addActor(options: MmoActorOptions, at: { x: number; y?: number; z: number; facing?: number }): MmoActor {
    const actor = new MmoActor(this.assets, this.renderer.getUnitEnvMap(), options);
    actor.syncTransform(at.x, at.y ?? 0, at.z, at.facing ?? 0, false, 0, true);
    this.renderer.scene.add(actor.root);
    return actor;
  }

  /** From now on, touches of the scene are handled by this HUD. */
  setTouchHud(hud: CanvasTouchHud | null): void {
    this.releaseTouches?.();
    this.touchHud = hud;
    this.releaseTouches = hud ? routeTouches(this, hud) : undefined;
    this.resize();
  }

  groundUnder({ clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>, groundY = 0): ScenePoint | null {
    return this.orbit.raycastGround(clientX, clientY, this.canvases.scene, this.map?.terrainMeshes, groundY);
  }

  /** The ground below the mouse, or null while the game is played by touch. */
  groundUnderPointer(groundY?: number): ScenePoint | null {
    return this.pointer && !this.touchHud ? this.groundUnder(this.pointer, groundY) : null;
  }

  /** Draws the scene around the player's position. */
  render(focus: ScenePoint, { dtSec, timeSec }: { dtSec: number; timeSec: number }, forceWide = false): void {
    const { map, orbit, renderer } = this;
    map?.update(dtSec, timeSec);
    orbit.update(focus.x, focus.y, focus.z, dtSec, forceWide);
    map?.updateSightline(orbit.camera, focus.x, focus.y, focus.z, dtSec);
    renderer.updateShadowTarget(focus);
    // `updateShadowTarget` also sets the fog of a battle, which is wrong here.
    if (map) renderer.fog.density = map.meta.fogDensity;
    renderer.render(orbit.camera, dtSec);
  }

  /**
   * Creates the loop of the adventure, which draws at the player's frame rate. A request to turn the device
   * stops the game, and so does a lost picture: nobody can fight what cannot be seen. A paused game keeps its last
   * picture.
   */
  createLoop(game: SteppedGame, fpsCap: number): FrameLoop {
    const { renderer, orbit, stillPicture } = this;
    const step = (dtSec: number) => {
      if (isLandscapePromptShown()) {
        game.pauseInAbsence?.();
        return;
      }
      if (renderer.getTrouble()) return;
      if (stillPicture.rests(orbit.camera, { pace: game.isPaused ? 0 : 1, timeSec: 0 }, dtSec)) return;
      game.advance(dtSec);
      game.draw();
    };
    const loop = new FrameLoop(renderer.platform, step, (rate) => renderer.setFrameRateCeiling(rate));
    loop.setFpsCap(fpsCap);
    return loop;
  }

  /** Must be called after `render`. Clears the overlay. */
  drawPlates(plates: readonly NameplateEntry[], dtSec: number, blocked?: readonly ScreenRect[]): void {
    if (this.pen)
      this.nameplates.render(this.pen, this.width, this.height, this.orbit.camera, plates, dtSec, blocked);
  }

  /** Must be called after `drawPlates`. */
  drawTouchHud(snapshot: TouchHudSnapshot, spells: readonly string[]): void {
    if (!this.pen || !this.touchHud) return;
    syncTouchHudSpells(this.touchHud, spells);
    this.touchHud.render(this.pen, snapshot, this.width, this.height);
  }

  /** Actors and effects must be disposed before by their owners. */
  dispose(): void {
    this.ignoreArea();
    this.releaseTouches?.();
    this.dropMap();
    this.assets.dispose();
    this.renderer.dispose();
  }

  private enterMap(map: LoadedWorldMap): void {
    this.map = map;
    this.orbit.groundAt = (x, z) => sampleRegionHeight(map.mapId, x, z);
  }

  private dropMap(): number {
    this.map?.dispose();
    this.map = null;
    return ++this.mapSeq;
  }

  private resize(): void {
    const { scene, overlay } = this.canvases;
    this.width = Math.max(1, scene.clientWidth || innerWidth);
    this.height = Math.max(1, scene.clientHeight || innerHeight);
    const { width, height } = this;
    const ratio = Math.min(2, devicePixelRatio || 1);
    this.stillPicture.disturb();
    this.renderer.resize(width, height);
    this.touchHud?.resize(width, height, readSafeAreaInsets());
    this.orbit.resize(width, height, this.touchHud ? besideButtons(this.touchHud) : 0);
    overlay.width = Math.round(width * ratio);
    overlay.height = Math.round(height * ratio);
    this.pen?.setTransform(ratio, 0, 0, ratio, 0, 0);
  }
}

/**
 * The middle between the joystick and the skills lies this far from that of the screen. There, no button covers the
 * hero's surroundings and the way out of a marked area.
 */
const BESIDE_BUTTONS_DP = 38;

function besideButtons({ layout: { screen, actionPadAnchor } }: CanvasTouchHud): number {
  return -actionPadAnchor.dirSign * screen.dp(BESIDE_BUTTONS_DP);
}

function routeTouches(view: AdventureView, hud: CanvasTouchHud): () => void {
  const canvas = view.canvases.scene;
  const listening = new AbortController();
  const on = (
    type: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel',
    handle: (id: number, x: number, y: number) => void,
  ) =>
    canvas.addEventListener(
      type,
      (event) => {
        const { x, y } = mapClientPointToElement(canvas, event.clientX, event.clientY);
        view.pointer = event;
        handle(event.pointerId, x, y);
      },
      { signal: listening.signal },
    );
  on('pointerdown', (id, x, y) => hud.handlePointerDown(id, x, y) && capturePointer(canvas, id));
  on('pointermove', (id, x, y) => hud.handlePointerMove(id, x, y));
  on('pointerup', (id, x, y) => hud.handlePointerUp(id, x, y));
  on('pointercancel', (id) => hud.handlePointerCancel(id));
  keepTapsFromPage(canvas, listening.signal);
  return () => {
    listening.abort();
    hud.resetAllPointers();
  };
}
