/*
 * Draws pictures of figures or map places with the game's own renderer, at the request of a script
 * that calls the functions put on the window. A request is a name with options: a name from
 * LINEUPS gives rows of figures on a plain floor, and any other name a view of the battlefield.
 * These pictures share one renderer, one asset manager and one map, which is built for the first
 * place and merely hidden for line-ups. State left by an earlier picture therefore has to be reset
 * before the next. Two further functions measure frame times and what disposed battles leave in
 * graphics memory.
 */
import { Color, Mesh, MeshStandardMaterial, PerspectiveCamera, PlaneGeometry, Vector3 } from 'three';
import { AssetManager } from '#client/assets/asset-manager';
import { BattleCamera } from '#client/camera/battle-camera';
import { MapScene } from '#client/map/map-scene';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { findFigureMaterials, poseFigure } from '#client/render/figure-material';
import { disposeObjectResources } from '#client/render/object-resources';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';
import { normalizeMinionSkinId } from '#core/catalogs/minion-skins';
import { createRoyaleZone } from '#core/map/royale-ring';
import type { RoyaleZone } from '#core/model/map-layout';
import { LINEUPS, type Lineup } from './lineups';
import { PLACES, Stage } from './stage';

/** What the page was opened with: `?quality=high&variant=aram`. */
const query = new URLSearchParams(location.search);
const platform = choosePlatformAdapter();
const canvas = document.querySelector<HTMLCanvasElement>('#view')!;
const quality = (query.get('quality') ?? 'high') as QualityName;
const renderer = new SceneRenderer({ platform, canvas, width: innerWidth, height: innerHeight, quality });
const assets = new AssetManager({ platform, quality });
/**
 * Filled once, when the map opens, and shown or hidden together with it.
 */
const residents = new Stage(assets);
/**
 * Emptied at the start of each picture, so it holds just the figures of the current request.
 */
const fighters = new Stage(assets);
renderer.scene.add(residents.group, fighters.group);

const floor = new Mesh(
  new PlaneGeometry(120, 120).rotateX(-Math.PI / 2),
  new MeshStandardMaterial({ color: new Color(0x6f8a5c), roughness: 0.95 }),
);
floor.receiveShadow = true;
renderer.scene.add(floor);
/**
 * Stays null until a place is first shown. It is set before loading has ended, so a second request
 * has to wait for the first.
 */
let map: MapScene | null = null;

/** Draws a picture such as `heroes` or `ford?fight=2&fog`, and returns the cost of the frame. */
async function show(request: string): Promise<object> {
  // For "ford?fight=2&fog" the name is "ford" and the rest becomes the options.
  const [name = '', search] = request.split('?');
  const options = new URLSearchParams(search);
  fighters.clear();
  for (const label of document.querySelectorAll('.name')) label.remove();
  const lineup = LINEUPS[name];
  const camera = lineup ? showLineup(lineup, options) : await showPlace(name, options);
  // Waits before the clock starts, so that loading does not count towards the frame time.
  await assets.whenFiguresLoaded();
  const started = performance.now();
  const scriptMs = drawFrame(camera);
  // Blocks until the graphics commands are done. Hence frameMs includes the drawing itself, while
  // scriptMs ends when the commands have been handed over.
  renderer.renderer?.getContext().finish();
  const frameMs = Math.round(performance.now() - started);
  return { ...renderer.getPerfMetrics(), frameMs, scriptMs };
}

/** Milliseconds until the frame was handed to the graphics card. */
function drawFrame(camera: PerspectiveCamera): number {
  const started = performance.now();
  renderer.render(camera);
  return Math.round((performance.now() - started) * 100) / 100;
}

function showLineup({ figures, spacing }: Lineup, options: URLSearchParams): PerspectiveCamera {
  setMapVisible(false);
  // The skin has to be set before the figures are created below.
  assets.setMinionSkinId(normalizeMinionSkinId(options.get('skin')));
  const only = options.get('only');
  // The end is exclusive, and the cut comes after the filter: "part=4,8" keeps the fifth to eighth
  // of the figures that match "only".
  const [from, to] = (options.get('part') ?? '0,99').split(',').map(Number);
  // Without "only" the search text is empty, and every id includes that, so all figures stay.
  const chosen = figures.filter(([assetId]) => assetId.includes(only ?? '')).slice(from, to);
  const rows = Number(options.get('rows') ?? 2);
  // Rounds up, so the last row may be shorter: seven figures in two rows give four and three.
  const perRow = Math.ceil(chosen.length / rows);
  for (const [index, [assetId, spec]] of chosen.entries()) {
    const { root } = assets.createSyncFallbackInstance(assetId, spec);
    const row = Math.floor(index / perRow);
    // Centres a full row on x = 0. Four figures with a spacing of 2 stand at -3, -1, 1 and 3, and
    // two rows lie at z = -1.25 and 1.25.
    const x = ((index % perRow) - (perRow - 1) / 2) * spacing;
    root.position.set(x, 0, (row - (rows - 1) / 2) * spacing * 1.25);
    root.rotation.y = Number(options.get('turn') ?? 0);
    const stride = Number(options.get('stride') ?? 0);
    // The index as phase puts neighbours at different points of their movement.
    poseFigure(findFigureMaterials(root), { phase: index, stride, raise: Number(options.get('raise') ?? 0) });
    fighters.group.add(root);
  }
  const camera = new PerspectiveCamera(Number(options.get('fov') ?? 30), innerWidth / innerHeight, 0.1, 600);
  // Grows with the width of a row, so that wide line-ups fit: four figures with a spacing of 2
  // give 11.2.
  const distance = Number(options.get('distance') ?? spacing * perRow * 1.15 + 2);
  const pitch = (Number(options.get('pitch') ?? 32) * Math.PI) / 180;
  const focus = new Vector3(0, Number(options.get('up') ?? 0.8), 0);
  // Places the camera on a circle around the focus, with the pitch measured from the horizontal.
  // With a pitch of 32 and a distance of 11.2 it stands about 6.7 high and 9.5 in front.
  camera.position.set(0, focus.y + Math.sin(pitch) * distance, Math.cos(pitch) * distance);
  camera.lookAt(focus);
  renderer.updateShadowTarget(focus, distance);
  // The labels are projected before the first render, so the camera's matrices have to be brought
  // up to date here.
  camera.updateMatrixWorld();
  // A figure's index is also its index in the group, because the group was emptied first and
  // filled in the same order.
  for (const [index, [, , name]] of chosen.entries())
    if (name) writeBelow(fighters.group.children[index]!.position, name, camera);
  return camera;
}

function writeBelow(feet: Vector3, name: string, camera: PerspectiveCamera): void {
  // Projection gives -1 to 1 on both axes with y upwards, whereas CSS counts from the top left. A
  // point at x = 0, y = -0.5 lands at 50% and 77%, where the 52 instead of 50 moves the label a
  // little below the feet.
  const { x, y } = feet.clone().project(camera);
  const label = document.body.appendChild(document.createElement('div'));
  label.className = 'name';
  label.textContent = name;
  label.style.cssText = `position: fixed; left: ${50 + 50 * x}%; top: ${52 - 50 * y}%; translate: -50%; color: white; font: 13px sans-serif`;
}

async function showPlace(place: string, options: URLSearchParams): Promise<PerspectiveCamera> {
  const scene = map ?? (await openMap());
  setMapVisible(true);
  // An unknown name takes its point from the options x and y, in the map's own units of 100 to a
  // metre. A missing coordinate counts as 0.
  const point = PLACES[place] ?? ([Number(options.get('x')), Number(options.get('y'))] as const);
  const [x, y] = point;
  // A bare "fight" has an empty value, which becomes 0 and then 1.
  if (options.has('fight')) fighters.fight(point, Number(options.get('fight')) || 1);
  // Undoes the fog of an earlier picture, since the map is kept between requests.
  scene.setFogViewMode('all');
  scene.completeSky();
  if (options.has('fog')) showFog(scene, x, y);
  // Leaves before the battle camera, the run-up, the ring and the "time" option, which therefore
  // have no effect together with "eye".
  if (options.has('eye')) return showFrom(scene, options);
  const isPhone = innerHeight < 500;
  const view = new BattleCamera({ mode: isPhone ? 'mobile' : 'pc', aspect: innerWidth / innerHeight });
  view.jumpToCore(x, y);
  // The option "pitch" counts here just together with "distance", because the free angles are set
  // in this branch.
  if (options.has('distance')) {
    view.setMode('free');
    view.setFreeAngles(0, Number(options.get('pitch') ?? 56), Number(options.get('distance')));
    view.setDistanceMeters(Number(options.get('distance')));
  }
  // Units approach in a run, so that bushes bend and water ripples around them.
  const runners = fighters.group.children.slice(0, 16).map(({ position }) => ({ position, x0: position.x }));
  // Runs 31 steps, from 1.8 m left of each unit's place up to the place itself. A step of 0.06 m
  // at 60 steps a second matches the speed of 3.6 passed along. The figures themselves do not
  // move, as the map gets separate positions.
  for (let frame = 30; frame >= 0 && runners.length > 0; frame -= 1) {
    const units = runners.map(({ position, x0 }) => ({
      x: x0 - frame * 0.06,
      y: position.y,
      z: position.z,
      vx: 3.6,
    }));
    scene.setInteractiveUnitPositions(units);
    scene.update(1 / 60);
  }
  // Passing null removes a ring that an earlier picture has left on the map.
  scene.updateRoyaleZone(options.has('ring') ? ringRound(x, y, Number(options.get('ring'))) : null, 0);
  // Advances in small steps, because plants and animals do not support large ones.
  for (let left = Number(options.get('time') ?? 0.3); left > 0; left -= 0.05)
    scene.update(Math.min(left, 0.05), view.camera);
  renderer.updateShadowTarget(view.getFocusThree(), view.getDistanceMeters());
  return view.camera;
}

/** Positions are in metres: `sky?eye=74,60,120&look=74,0,-74`; `free` shows the sky as spectators see it. */
async function showFrom(scene: MapScene, options: URLSearchParams): Promise<PerspectiveCamera> {
  const pointOf = (name: string) => new Vector3(...(options.get(name) ?? '74,0,-74').split(',').map(Number));
  const camera = new PerspectiveCamera(Number(options.get('fov') ?? 45), innerWidth / innerHeight, 0.5, 1600);
  camera.position.copy(pointOf('eye'));
  camera.lookAt(pointOf('look'));
  camera.updateMatrixWorld();
  scene.setSpectateFreeView(options.has('free'));
  // The scenery around the battlefield is added piece by piece.
  do {
    scene.update(0.05, camera);
    // Gives the browser a turn between steps, so that pending loads and timers can go on. The loop
    // ends when the named group exists, so that name has to match the one the scenery uses.
    await new Promise((resolve) => setTimeout(resolve));
  } while (!scene.root.getObjectByName('SpectateSkyRealmGroup'));
  renderer.updateShadowTarget(pointOf('look'), camera.position.distanceTo(pointOf('look')));
  return camera;
}

/** The shrinking ring with the given radius in metres. */
function ringRound(x: number, y: number, radiusM: number): RoyaleZone {
  // The zone counts 100 units to a metre, so "ring=12" gives a radius of 1200.
  return { ...createRoyaleZone(x, y), currentRadius: 100 * radiusM, shrinking: true };
}

async function openMap(): Promise<MapScene> {
  const started = performance.now();
  // Comes from the page's address, not from the request, and matters once, since later places
  // reuse the map.
  const variant = query.get('variant') ?? 'classic_5v5';
  map = new MapScene({ scene: renderer.scene, assets, quality, variant });
  await map.load();
  console.log(`map built in ${Math.round(performance.now() - started)} ms`);
  // Needs the loaded map, hence its place after the load.
  residents.people(map.riftMap);
  return map;
}

function setMapVisible(visible: boolean): void {
  // The plain floor and the map replace each other. Before the first place there is no map yet,
  // and just the floor and the residents change.
  floor.visible = !visible;
  residents.group.visible = visible;
  if (map) map.root.visible = visible;
}

/** Everything within 8 m of the point is visible; the rest has been seen before. */
function showFog(scene: MapScene, x: number, y: number): void {
  scene.setFogViewMode('blue');
  // In a battle, the whole ground counts as explored.
  const bits = new Uint8Array(2776).fill(255);
  // The grid has 149 by 149 cells with one bit each: 22201 bits need 2776 bytes. This full update
  // has to come before the small one below, which then leaves the rest explored but out of sight.
  scene.updateFogFromBitmap(bits);
  bits.fill(0);
  for (let cell = 0; cell < 149 * 149; cell += 1) {
    const column = cell % 149;
    // The middle of the cell in map units: cell 150 is column 1 of row 1, so both factors are 1.5.
    const cellX = ((column + 0.5) * scene.riftMap.width) / 149;
    const cellY = (((cell - column) / 149 + 0.5) * scene.riftMap.height) / 149;
    // 800 units are 8 m. The lowest bit of a byte is its first cell, so cell 10 is bit 2 of byte
    // 1.
    if (Math.hypot(cellX - x, cellY - y) < 800) bits[cell >> 3]! |= 1 << (cell & 7);
  }
  scene.updateFogFromBitmap(bits);
}

/** Median script time of a frame in milliseconds: map, camera, shadows and drawing calls. */
async function timeFrames(request: string, frames: number): Promise<object> {
  // Draws the place once beforehand, so that building the map and loading figures stay out of the
  // measurement.
  await show(request);
  const view = new BattleCamera({ aspect: innerWidth / innerHeight });
  const [x, y] = PLACES[request.split('?')[0]!] ?? PLACES.ford!;
  const spent = { update: [] as number[], draw: [] as number[] };
  for (let frame = 0; frame < frames; frame += 1) {
    const started = performance.now();
    // Moves on by 3 units in each frame, so the camera and shadows do not stand still while they
    // are timed.
    view.jumpToCore(x + frame * 3, y);
    view.update(1 / 60, null, []);
    map?.update(1 / 60, view.camera);
    renderer.updateShadowTarget(view.getFocusThree(), view.getDistanceMeters());
    const updated = performance.now();
    renderer.render(view.camera);
    spent.update.push(updated - started);
    spent.draw.push(performance.now() - updated);
    // Waits for the software renderer, so that it does not delay the next frame.
    renderer.renderer?.getContext().finish();
    await new Promise(requestAnimationFrame);
  }
  // Sorts in place and takes the middle entry, or the upper of the two middle ones when the number
  // of frames is even.
  const median = (times: number[]) => times.sort((a, b) => a - b)[frames >> 1];
  return { update: median(spent.update), draw: median(spent.draw), ...renderer.getPerfMetrics() };
}

/** Starts and disposes of whole battles, and returns what remains in graphics memory after each. */
async function countLeftovers(battles: number): Promise<object[]> {
  const view = new BattleCamera();
  const counts: object[] = [];
  for (let battle = 0; battle < battles; battle += 1) {
    // Each battle has its own assets, map and stage, so all of them can be disposed of without
    // touching those of the pictures. The renderer is shared, because its counters are what is
    // compared.
    const ownAssets = new AssetManager({ platform, quality });
    const scene = new MapScene({
      scene: renderer.scene,
      assets: ownAssets,
      quality,
    });
    await scene.load();
    const stage = new Stage(ownAssets);
    renderer.scene.add(stage.group);
    stage.people(scene.riftMap);
    view.jumpToCore(...PLACES.ford!);
    stage.fight(PLACES.ford!, 1);
    // Three.js uploads geometries, textures and programs when they are first drawn, so without
    // this frame there would be little to release.
    renderer.render(view.camera);
    stage.group.removeFromParent();
    disposeObjectResources(stage.group);
    scene.dispose();
    ownAssets.dispose();
    // Draws once more without the battle, before the counters are read. Numbers that stay equal
    // from one battle to the next mean that nothing piles up.
    renderer.render(view.camera);
    const { memory, programs } = renderer.renderer!.info;
    counts.push({ ...memory, programs: programs?.length });
  }
  return counts;
}

Object.assign(window, { show, timeFrames, countLeftovers });
