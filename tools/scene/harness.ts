import { Mesh, MeshStandardMaterial, type Object3D, PerspectiveCamera, PlaneGeometry, Vector3 } from 'three';
import { AssetManager } from '#client/assets/asset-manager';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { setFigureGait } from '#client/assets/fallback/figure-material';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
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

const shot = query.get('shot') ?? 'heroes';
const spacing = shot === 'structures' || shot === 'monsters' ? 5.5 : 2.1;
showLineup(LINEUPS[shot] ?? [], spacing);
placeCamera(
  new Vector3(0, 0.8, 0),
  Number(query.get('distance') ?? spacing * 4.2),
  Number(query.get('pitch') ?? 32),
);

await renderer.prewarm(camera);
renderer.render(camera);
renderer.render(camera);
Object.assign(window, { sceneReady: renderer.getPerfMetrics() });
