/**
 * Shows many effects side by side, each at three moments, on the real ground and with the real renderer:
 * `npx tsx tools/scene/screenshots.ts OUT_DIR "bursts?page=sheet&part=2"`. Options: `part` (the page of a
 * long sheet), `only` (a pattern for the names of rows), `cell` (width of a picture in pixels), `place`,
 * `quality`. A new effect is a row in a file of `sheet/`, a new sheet a line in `SHEETS`.
 */
import { Group, PerspectiveCamera, Vector3 } from 'three';
import { blankUnit } from '#battle/client/entity-view';
import { AssetManager } from '#client/assets/asset-manager';
import { paintEffects } from '#client/effects/toolkit/awaited-textures';
import { MapScene } from '#client/map/map-scene';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';
import { UnitVisualManager } from '#client/units/unit-visual-manager';
import { AMBIENCE_ROWS } from './sheet/ambience-rows';
import { BURST_ROWS } from './sheet/burst-rows';
import type { SheetRow, SheetSite } from './sheet/sheet-row';
import { MATERIAL_ROWS, SHAPE_ROWS, SPRITE_ROWS } from './sheet/toolkit-rows';
import { PLACES } from './stage';

const SHEETS: Readonly<Record<string, readonly SheetRow[]>> = {
  sprites: SPRITE_ROWS,
  materials: MATERIAL_ROWS,
  shapes: SHAPE_ROWS,
  bursts: BURST_ROWS,
  ambience: AMBIENCE_ROWS,
};

const STEP_SEC = 1 / 60;
/**
 * Seconds from the start of an effect, in ascending order, because `playRow` runs time only
 * forwards. A row's own `moments` replace them.
 */
const MOMENTS = [0.07, 0.2, 0.36];
const SPAN_M = 3.6;
const EYE = { distanceM: 22, pitch: (56 * Math.PI) / 180, aboveGroundM: 1 };
/** Long enough for all effects of the previous row to end. */
const CLEARING_SEC = 1.5;

const quality = (new URLSearchParams(location.search).get('quality') ?? 'high') as QualityName;
const platform = choosePlatformAdapter();
const sheet = document.querySelector<HTMLCanvasElement>('#sheet')!;
const canvas = document.createElement('canvas');
const renderer = new SceneRenderer({ platform, canvas, width: 160, height: 160, quality });
const assets = new AssetManager({ platform, quality });
const map = new MapScene({
  scene: renderer.scene,
  assets,
  quality,
  variant: 'classic_5v5',
});
const units = new UnitVisualManager(renderer.scene, assets, renderer.getUnitEnvMap(), quality);
/**
 * The aspect of 1 fits the square pictures, and the range of 8 to 40 m encloses the 22 m between
 * eye and focus. `aimCamera` replaces the field of view for each row.
 */
const camera = new PerspectiveCamera(10, 1, 8, 40);
/**
 * Loading starts once with the page, and each call of `show` waits for this same promise.
 */
const ready = assets.loadManifest().then(() => map.load());

async function show(request: string): Promise<object> {
  await Promise.all([ready, paintEffects()]);
  const [name = '', search] = request.split('?');
  const options = new URLSearchParams(search);
  const cell = Number(options.get('cell') ?? 160);
  const wanted = new RegExp(options.get('only') ?? '');
  const rows = (SHEETS[name] ?? []).filter((row) => wanted.test(row.name));
  // The row with the most moments sets the width for all. Three moments in cells of 160 pixels
  // make 480, so a window of 1920 by 1080 holds 4 columns of 6 rows, and part 2 starts at row 24,
  // counted from 0.
  const rowWidth = cell * Math.max(...rows.map(({ moments = MOMENTS }) => moments.length));
  const columns = Math.floor(innerWidth / rowWidth);
  const perPart = columns * Math.floor(innerHeight / cell);
  const first = perPart * (Number(options.get('part') ?? 1) - 1);

  map.setFogViewMode('all');
  map.update(0.3);
  renderer.resize(cell, cell);
  // Setting the size also blanks the canvas, so nothing of an earlier request remains.
  sheet.width = innerWidth;
  sheet.height = innerHeight;
  const pen = sheet.getContext('2d')!;
  for (const [k, row] of rows.slice(first, first + perPart).entries()) {
    const [left, top] = [rowWidth * (k % columns), cell * Math.floor(k / columns)];
    // One canvas serves all pictures, so the callback has to copy it before the next render.
    playRow(row, PLACES[options.get('place') ?? 'lane']!, (moment) =>
      pen.drawImage(canvas, left + moment * cell, top, cell, cell),
    );
    pen.strokeRect(left, top, rowWidth, cell);
    label(pen, row.name, left, top);
  }
  return { rows: rows.length, parts: Math.ceil(rows.length / perPart) };
}

/** Updates everything in the order of a battle frame, and calls `take` at each moment to copy the canvas. */
function playRow(row: SheetRow, [x, y]: readonly [number, number], take: (moment: number) => void): void {
  // Only a missing `unit` gets the default. Null stays null and leaves `cast` empty below.
  const { moments = MOMENTS, spanM = SPAN_M, unit = {} } = row;
  const hero = {
    ...blankUnit(1),
    kind: 'hero' as const,
    heroId: 'lyra',
    team: 'blue' as const,
    hp: 1000,
    maxHp: 1000,
    radius: 60,
    facing: -1,
    x,
    y,
  };
  // The map counts in hundredths of a metre, and its y runs against z: the lane at 5950, 6150 lies
  // at x 59.5, z -61.5.
  const at = new Vector3(x / 100, terrainElevationAtCore(x, y), -y / 100);
  const site: SheetSite = { at, group: new Group(), particles: units.buffParticles, hero, camera };
  const cast = unit ? [hero] : [];
  // The rows share one particle system, so time passes here in coarse steps before the new effect
  // starts. The hero is still plain; the row's state is assigned afterwards to the same object
  // that `cast` holds, so its effects begin together with the row's clock.
  for (let sec = 0; sec < CLEARING_SEC; sec += 0.1) units.syncUnits(cast, 0.1);
  Object.assign(hero, unit);
  aimCamera(at, spanM);
  renderer.scene.add(site.group);
  // The camera is aimed by now, which rows that turn a mesh towards it rely on.
  row.begin?.(site);
  let sec = 0;
  for (const [index, moment] of moments.entries()) {
    // `sec` carries on from one moment to the next. Steps are whole, so a picture can be a little
    // late: 0.07 takes 5 steps and shows 0.083 s. A moment of 0 takes none and shows what `begin`
    // made.
    for (; sec < moment; sec += STEP_SEC) {
      units.syncUnits(cast, STEP_SEC);
      row.step?.(site, sec + STEP_SEC, STEP_SEC);
      site.particles.flushNewlyEmitted();
    }
    renderer.render(camera);
    take(index);
  }
  disposeObjectResources(site.group.removeFromParent());
}

function aimCamera(at: Vector3, spanM: number): void {
  const focus = at.clone().setY(at.y + EYE.aboveGroundM);
  // The eye keeps its distance and the angle follows from the span: 3.6 m seen from 22 m gives 2 ·
  // atan(1.8 / 22), about 9.4 degrees.
  camera.fov = (2 * Math.atan(spanM / 2 / EYE.distanceM) * 180) / Math.PI;
  camera.updateProjectionMatrix();
  camera.position.set(0, Math.sin(EYE.pitch), Math.cos(EYE.pitch)).multiplyScalar(EYE.distanceM).add(focus);
  camera.lookAt(focus);
  renderer.updateShadowTarget(focus, EYE.distanceM);
}

function label(pen: CanvasRenderingContext2D, text: string, left: number, top: number): void {
  pen.font = '13px sans-serif';
  pen.fillStyle = '#000b';
  pen.fillRect(left, top, pen.measureText(text).width + 8, 17);
  pen.fillStyle = '#fff';
  pen.fillText(text, left + 4, top + 13);
}

Object.assign(window, { show });
