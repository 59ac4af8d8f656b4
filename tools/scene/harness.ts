import { Mesh, MeshStandardMaterial, type Object3D, PerspectiveCamera, PlaneGeometry, Vector3 } from 'three';
import { AssetManager } from '#client/assets/asset-manager';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { setFigureGait } from '#client/assets/fallback/figure-material';
import { MapScene } from '#client/map/map-scene';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { coreFacingToSceneYaw, coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { QualityName } from '#client/render/quality-presets';
import { SceneRenderer } from '#client/render/scene-renderer';

/** What the page was asked to show: `?shot=heroes&quality=high`. */
const query = new URLSearchParams(location.search);
const platform = choosePlatformAdapter();
const canvas = document.querySelector<HTMLCanvasElement>('#view')!;
const quality = (query.get('quality') ?? 'high') as QualityName;
const renderer = new SceneRenderer({ platform, canvas, width: innerWidth, height: innerHeight, quality });
const assets = new AssetManager({ platform, quality });
const camera = new PerspectiveCamera(42, innerWidth / innerHeight, 0.1, 600);

type Figure = readonly [assetId: string, spec?: FallbackModelSpec];

const LINEUPS: Record<string, readonly Figure[]> = {
  heroes: [
    ['hero_pk_jianxian', { team: 'blue' }],
    ['hero_libai', { team: 'blue' }],
    ['hero_aeria_frost_archer', { team: 'blue' }],
    ['hero_valeria_hex_sheriff', { team: 'blue' }],
    ['hero_agis', { team: 'red' }],
    ['hero_orik', { team: 'red' }],
    ['hero_kazar', { team: 'red' }],
    ['hero_vespera', { team: 'red' }],
    ['hero_kazim', { team: 'blue' }],
    ['hero_wukong_jade', { team: 'red' }],
  ],
  minions: [
    'melee',
    'ranged',
    'cannon',
    'super',
    'super_ranged',
    'healer',
    'vanguard',
    'mage',
    'warlord',
  ].flatMap((subType, index): Figure[] => [
    [`minion_${subType}`, { kind: 'minion', subType, team: index % 2 ? 'red' : 'blue' }],
  ]),
  monsters: [
    ['mob_blue_buff'],
    ['mob_red_buff'],
    ['mob_wolf'],
    ['mob_raptor'],
    ['mob_golem'],
    ['mob_toad'],
    ['mob_crab'],
    ['herald_rift', { kind: 'monster' }],
    ['drake_fire'],
    ['boss_baron'],
  ],
  beasts: [
    ['drake_water'],
    ['boss_baron'],
    ['drake_fire'],
    ['herald_rift', { kind: 'monster' }],
    ['mob_wolf'],
    ['mob_raptor'],
  ],
  structures: [
    ['tower_celestial_blue', { team: 'blue' }],
    ['tower_celestial_red', { team: 'red' }],
    ['inhibitor_crystal_blue', { team: 'blue' }],
    ['nexus_citadel_blue', { team: 'blue' }],
    ['nexus_citadel_red', { team: 'red' }],
    ['tower_celestial_blue_ruin', { kind: 'turret', team: 'blue' }],
    ['nexus_citadel_red_ruin', { kind: 'nexus', team: 'red' }],
  ],
  small: [
    ['ward_stealth', { team: 'blue' }],
    ['ward_control', { kind: 'ward', subType: 'control' }],
    ['prop_yangjian_flag', { kind: 'flag', team: 'red' }],
    ['sheep'],
    ['prop_spirit_fruit_plant'],
    ['prop_spirit_fruit_orb'],
    ['prop_spirit_crystal'],
    ['summon_qinglian_origin'],
    ['summon_shenji_trap'],
    ['summon_unknown', { team: 'blue' }],
  ],
};

function showLineup(figures: readonly Figure[], spacing: number): Object3D[] {
  const ground = new Mesh(
    new PlaneGeometry(60, 60),
    new MeshStandardMaterial({ color: 0x5f7f52, roughness: 0.9 }),
  );
  ground.rotation.x = -Math.PI / 2;
  ground.receiveShadow = true;
  renderer.scene.add(ground);
  const perRow = Math.ceil(figures.length / 2);
  return figures.map(([assetId, spec], index) => {
    const { root } = assets.createSyncFallbackInstance(assetId, spec);
    const row = Math.floor(index / perRow);
    root.position.set(((index % perRow) - (perRow - 1) / 2) * spacing, 0, (row - 0.5) * spacing * 1.3);
    setFigureGait(root, index, 0.5);
    renderer.scene.add(root);
    return root;
  });
}

function placeCamera(focus: Vector3, distance: number, pitchDeg: number): void {
  const pitch = (pitchDeg * Math.PI) / 180;
  camera.position.set(focus.x, focus.y + Math.sin(pitch) * distance, focus.z + Math.cos(pitch) * distance);
  camera.lookAt(focus);
  renderer.updateShadowTarget(focus, distance);
}

/** Map points that show the battlefield's different faces. */
const PLACES: Record<string, readonly [x: number, y: number]> = {
  base: [1750, 1750],
  fountain: [700, 700],
  red_base: [13100, 13050],
  gate: [3300, 3300],
  lane: [5950, 6150],
  top_lane: [980, 8300],
  river: [9300, 5600],
  ford: [7435, 7435],
  pit: [9780, 4300],
  jungle: [4040, 7500],
  edge: [13200, 1600],
};

/** Where `setUnit` puts a figure: a map point and the map direction it looks in. */
function standAt(assetId: string, spec: FallbackModelSpec, x: number, y: number, facing = 0): void {
  const { root } = assets.createSyncFallbackInstance(assetId, spec);
  const { x: sceneX, z } = coreToScene(x, y);
  root.position.set(sceneX, terrainElevationAtCore(x, y), z);
  root.rotation.y = coreFacingToSceneYaw(facing);
  setFigureGait(root, x + y, 0.5);
  renderer.scene.add(root);
}

function peopleMap(map: MapScene): void {
  const { turrets, inhibitors, nexus, camps } = map.riftMap;
  for (const { team, pos } of turrets) standAt(`tower_celestial_${team}`, { team }, pos.x, pos.y);
  for (const { team, pos } of inhibitors) standAt(`inhibitor_crystal_${team}`, { team }, pos.x, pos.y);
  for (const team of ['blue', 'red'] as const) {
    standAt(`nexus_citadel_${team}`, { team }, nexus[team].x, nexus[team].y);
  }
  const species = {
    blue: 'blue_buff',
    red: 'red_buff',
    wolf: 'wolf',
    bird: 'raptor',
    golem: 'golem',
    gromp: 'toad',
  };
  for (const { campType, pos, facing } of camps) {
    standAt(`mob_${species[campType]}`, { kind: 'monster' }, pos.x, pos.y, facing);
  }
}

/** Two teams and their waves in battle round a point. */
function stageFight(x: number, y: number): void {
  const heroes = LINEUPS.heroes ?? [];
  for (const [index, [assetId]] of heroes.entries()) {
    const team = index % 2 === 0 ? 'blue' : 'red';
    const side = team === 'blue' ? -1 : 1;
    const across = (Math.floor(index / 2) - 2) * 200;
    const out = 190 + 110 * (index % 3);
    const at = [x + (side * out - across) * Math.SQRT1_2, y + (side * out + across) * Math.SQRT1_2] as const;
    standAt(assetId, { team }, ...at, team === 'blue' ? 0.8 : -2.4);
  }
  const ranks = ['melee', 'melee', 'melee', 'ranged', 'ranged', 'cannon', 'super'];
  for (const team of ['blue', 'red'] as const) {
    const side = team === 'blue' ? -1 : 1;
    for (const [index, subType] of ranks.entries()) {
      const across = (index % 3) * 110 - 450;
      const out = 90 + 120 * Math.floor(index / 3);
      const at = [
        x + (side * out - across) * Math.SQRT1_2,
        y + (side * out + across) * Math.SQRT1_2,
      ] as const;
      standAt(`minion_${subType}`, { kind: 'minion', subType, team }, ...at, team === 'blue' ? 0.8 : -2.4);
    }
  }
}

async function showMap(place: string): Promise<void> {
  const started = performance.now();
  const map = new MapScene({
    scene: renderer.scene,
    assets,
    quality,
    variant: query.get('variant') ?? 'classic_5v5',
  });
  await map.load();
  console.log(`map built in ${Math.round(performance.now() - started)} ms`);
  const { width, height } = map.riftMap;
  const [x, y] = PLACES[place] ?? [Number(query.get('x') ?? width / 2), Number(query.get('y') ?? height / 2)];
  peopleMap(map);
  if (query.has('fight')) stageFight(x, y);
  if (query.has('fog')) showFog(map, x, y);
  map.update(3);
  const ground = coreToScene(x, y);
  camera.fov = Number(query.get('fov') ?? 40);
  camera.updateProjectionMatrix();
  placeCamera(
    new Vector3(ground.x, terrainElevationAtCore(x, y), ground.z),
    Number(query.get('distance') ?? 19),
    Number(query.get('pitch') ?? 56),
  );
}

/** Sight of 12 m round the point; the ground beyond was seen before. */
function showFog(map: MapScene, x: number, y: number): void {
  map.setFogViewMode('blue');
  const bits = new Uint8Array(2776);
  for (let cell = 0; cell < 149 * 149; cell += 1) {
    const column = cell % 149;
    const cellX = ((column + 0.5) * map.riftMap.width) / 149;
    const cellY = (((cell - column) / 149 + 0.5) * map.riftMap.height) / 149;
    if (Math.hypot(cellX - x, cellY - y) < 800) bits[cell >> 3]! |= 1 << (cell & 7);
  }
  map.updateFogFromBitmap(bits);
}

const shot = query.get('shot') ?? 'heroes';
const lineup = LINEUPS[shot];
if (lineup) {
  const spacing = shot === 'structures' || shot === 'monsters' ? 5.5 : 2.1;
  showLineup(lineup, spacing);
  const distance = Number(query.get('distance') ?? spacing * 4.2);
  placeCamera(new Vector3(0, 0.8, 0), distance, Number(query.get('pitch') ?? 32));
} else {
  await showMap(shot);
}

await renderer.prewarm(camera);
renderer.render(camera);
const frames = Number(query.get('frames') ?? 1);
const started = performance.now();
for (let frame = 0; frame < frames; frame += 1) renderer.render(camera);
renderer.renderer?.getContext().finish();
const frameMs = Math.round((performance.now() - started) / frames);
Object.assign(window, { sceneReady: { ...renderer.getPerfMetrics(), frameMs } });
