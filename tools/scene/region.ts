/**
 * Shows the map of an adventure with the real loader and renderer:
 * `npx tsx tools/scene/screenshots.ts OUT_DIR "world_taoyuan?page=region&x=0&z=18&yaw=180"`. By default, the
 * camera follows a player at that place as in the game; `look=eye` shows the view from the player's eyes,
 * `look=air` the view of a flying player. Angles are in degrees: `yaw` turns left from the north, `pitch`
 * looks down.
 */
import { MathUtils, PerspectiveCamera } from 'three';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import type { MmoActor } from '#adventure/world-scene/actors/world-actor';
import { AdventureView } from '#adventure/world-scene/adventure-view';
import type { QualityName } from '#client/render/quality-presets';

const LOOKS = {
  behind: { up: 0, pitch: 30, fov: 48 },
  eye: { up: 1.9, pitch: 0, fov: 62 },
  air: { up: 38, pitch: 24, fov: 60 },
};

const element = (id: string) => document.getElementById(id) as HTMLCanvasElement;
const quality = (new URLSearchParams(location.search).get('quality') ?? 'high') as QualityName;
const view = new AdventureView({ scene: element('scene'), overlay: element('overlay') }, quality);

async function show(request: string): Promise<object> {
  const [mapId = '', search] = request.split('?');
  const options = new URLSearchParams(search);
  const number = (key: string, otherwise: number) => Number(options.get(key) ?? otherwise);
  const started = performance.now();
  if (view.map?.mapId !== mapId) {
    await view.showMap(mapId);
    await settle(mapId);
  }
  const loadMs = Math.round(performance.now() - started);
  const [x, z] = [number('x', 0), number('z', 18)];
  const look = LOOKS[(options.get('look') ?? 'behind') as keyof typeof LOOKS];
  const focus = { x, y: sampleRegionHeight(mapId, x, z), z };
  const yaw = MathUtils.degToRad(number('yaw', 0));
  const pitch = MathUtils.degToRad(number('pitch', look.pitch));
  const camera = new PerspectiveCamera(look.fov, view.width / view.height, 0.4, 520);
  camera.rotation.set(-pitch, yaw, 0, 'YXZ');
  camera.position.set(x, focus.y + number('up', look.up), z);
  if (look === LOOKS.behind) {
    camera.position.y += 1.65;
    camera.translateZ(number('distance', 17.5));
  }
  camera.updateMatrixWorld();
  view.map!.update(0, number('time', 3));
  view.map!.updateSightline(camera, focus.x, focus.y, focus.z, 0);
  view.renderer.updateShadowTarget(focus);
  view.renderer.fog.density = view.map!.meta.fogDensity;
  view.renderer.render(camera, 1 / 60);
  const { drawCalls, triangles } = view.renderer.getPerfMetrics();
  return { loadMs, drawCalls, triangles };
}

const residents: MmoActor[] = [];

/** Replaces the villagers of the previous region. */
async function settle(mapId: string): Promise<void> {
  for (const resident of residents.splice(0)) resident.dispose();
  const region = worldRegionList.find(({ mapAssetId }) => mapAssetId === mapId);
  for (const { id, modelId, modelScale, x, z, facing } of region?.npcs ?? []) {
    const place = { x, y: sampleRegionHeight(mapId, x, z), z, facing };
    residents.push(view.addActor({ id, assetId: modelId, scale: modelScale }, place));
  }
  await Promise.all(residents.map(({ ready }) => ready));
  for (const resident of residents) resident.update(0.1, 0.1);
}

Object.assign(window, { show });
