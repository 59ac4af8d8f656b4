/*
 * Sets up one renderer, asset store and map for the page, and offers a function on `window` that
 * stages a play and draws it at a chosen moment. Each request gets new units, a new overlay and a
 * new camera, while the renderer, assets and map are shared. The play then advances in fixed steps
 * up to the requested time, and only the last frame has to be drawn in full. The result holds the
 * renderer's counts and the middle script times per frame.
 */
import { AssetManager } from '#client/assets/asset-manager';
import { BattleCamera } from '#client/camera/battle-camera';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import { MapScene } from '#client/map/map-scene';
import { CombatOverlay } from '#client/overlay/combat-overlay';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';
import { UnitVisualManager } from '#client/units/unit-visual-manager';
import { openPlay } from './plays';

/** Plays staged situations with the units, overlay and camera of a real battle view. */
const query = new URLSearchParams(location.search);
const quality = (query.get('quality') ?? 'high') as QualityName;
const platform = choosePlatformAdapter();
const canvas = document.querySelector<HTMLCanvasElement>('#view')!;
const overlayCanvas = document.querySelector<HTMLCanvasElement>('#overlay')!;
// The canvas has the screen's real pixels, whereas `overlay.render` is given the size in CSS
// pixels.
overlayCanvas.width = innerWidth * devicePixelRatio;
overlayCanvas.height = innerHeight * devicePixelRatio;
const renderer = new SceneRenderer({ platform, canvas, width: innerWidth, height: innerHeight, quality });
const assets = new AssetManager({ platform, quality });
const map = new MapScene({
  scene: renderer.scene,
  assets,
  quality,
  variant: 'classic_5v5',
});
/**
 * Decides by the window's height alone, and switches overlay, units and camera together.
 */
const isPhone = innerHeight < 500;
/**
 * Begins when the page loads and runs once. Every request awaits the same promise.
 */
const ready = assets.loadManifest().then(() => map.load());
const STEP_SEC = 1 / 60;

let units: UnitVisualManager | null = null;

/** Draws one moment of a play, such as `teamfight?t=1.4`, and returns the cost of the frames before it. */
async function show(request: string): Promise<object> {
  await Promise.all([ready, paintEffects()]);
  const [name = '', search] = request.split('?');
  const options = new URLSearchParams(search);
  const { place, actors } = openPlay(name, options);
  // The units of the request before are in the same scene, so they have to go before new ones
  // come.
  units?.dispose();
  units = new UnitVisualManager(renderer.scene, assets, renderer.getUnitEnvMap(), quality);
  const overlay = new CombatOverlay({ isMobile: isPhone, locale: options.has('en') ? 'en' : 'zh' });
  const context = overlayCanvas.getContext('2d')!;
  units.setCover(map.cover);
  units.setMobileReadability(isPhone);
  units.setViewerContext('blue', 1);
  overlay.setViewerContext('blue', 1);
  const camera = new BattleCamera({ mode: isPhone ? 'mobile' : 'pc', aspect: innerWidth / innerHeight });
  camera.jumpToCore(Number(options.get('x') ?? place[0]), Number(options.get('y') ?? place[1]));
  // Without `distance`, the camera keeps its normal mode and `pitch` has no effect.
  if (options.has('distance')) {
    camera.setMode('free');
    camera.setFreeAngles(0, Number(options.get('pitch') ?? 56), Number(options.get('distance')));
    camera.setDistanceMeters(Number(options.get('distance')));
  }
  map.setFogViewMode('all');

  const cast = actors.map(({ unit }) => unit);
  // A step of zero presents the cast without letting time pass, so that the wait below concerns
  // these units.
  units.syncUnits(cast, 0, camera.getFocusThree(), camera.camera);
  await Promise.all([units.waitForPendingVisuals(30_000), assets.whenFiguresLoaded()]);
  const seconds = Number(options.get('t') ?? 1.5);
  const times = { units: [] as number[], overlay: [] as number[], drawing: [] as number[] };
  // With `timed`, as in `crowd?timed&t=10`, all frames on the way are drawn too.
  const isTimed = options.has('timed');
  const drawAgain = isTimed ? leaveOutDraws() : undefined;
  // Time advances by steps and not by the clock, so slow loading or drawing doesn't change which
  // moment is shown. The default of 1.5 seconds takes about 90 steps.
  for (let sec = 0; sec < seconds; sec += STEP_SEC) {
    for (const { unit, act } of actors) act?.(unit, sec);
    if (options.has('numbers')) spawnNumbers(overlay, cast, sec);
    // Starts after the acts and the new numbers, so their cost is not part of the units' time.
    const started = performance.now();
    units.syncUnits(cast, STEP_SEC, camera.getFocusThree(), camera.camera);
    const between = performance.now();
    overlay.render(context, innerWidth, innerHeight, camera.camera, cast, STEP_SEC);
    times.units.push(between - started);
    times.overlay.push(performance.now() - between);
    if (isTimed) times.drawing.push(timeDrawing(camera));
  }
  // Has to come before the final drawing, which would otherwise leave no picture.
  drawAgain?.();
  map.update(0.3, camera.camera);
  renderer.updateShadowTarget(camera.getFocusThree(), camera.getDistanceMeters());
  renderer.render(camera.camera);
  const { drawCalls, triangles, geometries, textures } = renderer.getPerfMetrics();
  return {
    drawCalls,
    triangles,
    geometries,
    textures,
    unitsMs: middle(times.units),
    overlayMs: middle(times.overlay),
    drawingMs: middle(times.drawing),
  };
}

/** Script time for drawing one frame. */
function timeDrawing(camera: BattleCamera): number {
  const started = performance.now();
  map.update(STEP_SEC, camera.camera);
  renderer.updateShadowTarget(camera.getFocusThree(), camera.getDistanceMeters());
  renderer.render(camera.camera);
  return performance.now() - started;
}

/**
 * All commands except the draw calls still reach the driver. Returns a function that restores the draw calls.
 */
function leaveOutDraws(): () => void {
  const gl = renderer.renderer!.getContext();
  const draws = [
    'drawArrays',
    'drawElements',
    'drawArraysInstanced',
    'drawElementsInstanced',
    'clear',
    'blitFramebuffer',
  ];
  // The functions belong to the context's prototype. Those set here on the object itself hide
  // them, and deleting these later brings the real ones back.
  for (const name of draws) Reflect.set(gl, name, () => {});
  return () => {
    for (const name of draws) Reflect.deleteProperty(gl, name);
  };
}

/**
 * `physical` is listed twice, so it comes up twice as often as any other kind.
 */
const KINDS = ['physical', 'magical', 'crit', 'true', 'physical', 'heal', 'burn', 'gold'];

function spawnNumbers(
  overlay: CombatOverlay,
  cast: ReturnType<typeof openPlay>['actors'][number]['unit'][],
  sec: number,
): void {
  // Adding up steps leaves small errors in `sec`; rounding gives the whole frame number that the
  // remainders below need.
  const frame = Math.round(sec / STEP_SEC);
  // One number every nine frames, going round the first ten units at most. Frame 18 gives the
  // third unit a `crit` of 40 + 666 % 300 = 106.
  if (frame % 9 !== 0) return;
  const unit = cast[(frame / 9) % Math.min(10, cast.length)]!;
  const kind = KINDS[(frame / 9) % KINDS.length]!;
  const value = 40 + ((frame * 37) % 300);
  overlay.spawnFloatingText({
    unitId: unit.id,
    sourceId: 1,
    kind,
    value,
    coreX: unit.x,
    coreY: unit.y,
  } as never);
}

/**
 * Leaves out the first ten frames, so that costs at the start don't count, and takes the median,
 * which single slow frames hardly move. Of 90 times, 80 remain and the 41st in order is returned,
 * to a thousandth of a millisecond. With ten or fewer the result is 0, as for `drawingMs` without
 * `timed`.
 */
function middle(times: number[]): number {
  const sorted = times.slice(10).sort((a, b) => a - b);
  return Math.round((sorted[Math.floor(sorted.length / 2)] ?? 0) * 1000) / 1000;
}

// Names in a module are not global, so this is what makes `show` callable from outside.
Object.assign(window, { show });
