import {
  Color,
  Group,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  LinearSRGBColorSpace,
  type Material,
  Mesh,
  type Object3D,
  PlaneGeometry,
  Sphere,
  Vector3,
} from 'three';
import { keepFromFirstPicture } from '#client/render/small-things';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import {
  createSpringMist,
  createSpringWater,
  createSpringWisps,
} from '#client/scenery/palaces/steam-shaders';
import { PLAY_TEAMS, type PlayTeam } from '#core/model/basics';

const WISPS = 46;
const MIST_SIDE_M = 17.8;

/** Position in scene metres on the classic map, seed of the steam, and colours of mist, wisps and water. */
const POOLS = {
  blue: {
    name: 'Blue',
    at: [4.8, 1.53, -4.8],
    seed: 192837,
    phase: 0,
    mist: 0xeafffe,
    steam: 0xf0ffff,
    water: [0x1fb8c8, 0x5aeae8, 0xc8fffc],
  },
  red: {
    name: 'Red',
    at: [143.9, 1.53, -143.9],
    seed: 837461,
    phase: 1.3,
    mist: 0xfff8ea,
    steam: 0xfffaf0,
    water: [0x38bfa8, 0x8be4c6, 0xfff0c4],
  },
} as const;

/** Steam over the hot springs of both bases, and their animated water. */
export class XianxiaHotSpringSteamFX {
  readonly group = new Group();
  private readonly owned = new OwnedResources();
  /** Seconds for which the springs have been visible. Steam and water share this time. */
  private readonly elapsed = { value: 0 };

  constructor() {
    this.group.name = 'XianxiaHotSpringSteamFX';
    for (const team of PLAY_TEAMS) this.buildSteamPool(team);
    keepFromFirstPicture(this.group);
  }

  /** Replaces the material of a terrain's hot springs, which are found by the names of their meshes. */
  enhanceLoadedMapRoot(root: Object3D): void {
    root.traverse((object) => {
      const mesh = object as Mesh;
      const name = mesh.name.toLowerCase();
      if (!mesh.isMesh || !name.includes('hotspringwater')) return;
      // The owner of the mesh only releases the material that the mesh has at that time, so the old one must
      // be released here.
      for (const former of [mesh.material].flat() as Material[]) former.dispose();
      mesh.material = this.createWater(name.includes('blue') ? 'blue' : 'red');
      mesh.castShadow = false;
      mesh.receiveShadow = false;
      mesh.renderOrder = DRAW_ORDER.springWater;
    });
  }

  update(dtSec: number): void {
    this.elapsed.value += dtSec;
  }

  dispose(): void {
    this.owned.dispose();
  }

  private buildSteamPool(team: PlayTeam): void {
    const { owned, elapsed: uTime } = this;
    const { name, at, seed, phase, mist, steam } = POOLS[team];
    const pool = new Group();
    pool.name = `HotSpringSteam_${name}`;
    pool.position.fromArray(at);
    const sheet = owned.track(new PlaneGeometry(MIST_SIDE_M, MIST_SIDE_M).rotateX(-Math.PI / 2));
    for (const layer of [0, 1]) {
      const material = createSpringMist({
        uTime,
        uPhase: { value: 2.7 * layer + phase },
        uMistColor: { value: new Color(mist) },
        uOpacity: { value: layer === 0 ? 0.44 : 0.3 },
      });
      const mesh = withoutPicking(new Mesh(sheet, owned.track(material)));
      mesh.position.y = 0.06 + 0.36 * layer;
      mesh.renderOrder = DRAW_ORDER.springMist + layer;
      pool.add(mesh);
    }
    const material = createSpringWisps({ uTime, uSteamColor: { value: new Color(steam) } });
    const wisps = withoutPicking(new Mesh(owned.track(createWispGeometry(seed)), owned.track(material)));
    wisps.renderOrder = DRAW_ORDER.steam;
    this.group.add(pool.add(wisps));
  }

  /** Released together with the terrain that contains the mesh. */
  private createWater(team: PlayTeam): Material {
    const [deep, mid, glow] = POOLS[team].water;
    return createSpringWater({
      uTime: this.elapsed,
      uDeepColor: { value: shown(deep) },
      uMidColor: { value: shown(mid) },
      uGlowColor: { value: shown(glow) },
    });
  }
}

/** Keeps the numbers of a displayed colour without converting it to linear light. */
function shown(color: number): Color {
  return new Color().setHex(color, LinearSRGBColorSpace);
}

/**
 * Each wisp has a phase, a distance from the centre as a share of the pool's radius, an angle and a speed.
 */
export function createWispGeometry(seed: number): InstancedBufferGeometry {
  let state = seed;
  const draw = () => {
    state = (Math.imul(1664525, state) + 1013904223) >>> 0;
    return state / 4294967295;
  };
  const seeds = new Float32Array(WISPS * 4);
  for (let i = 0; i < WISPS; i += 1) {
    const jitter = draw();
    const out = draw();
    const turn = draw();
    seeds.set(
      [i / WISPS + 0.04 * jitter, 0.96 * Math.sqrt(out), 2 * Math.PI * turn, 2 + 1.85 * draw()],
      i * 4,
    );
  }
  const quad = new PlaneGeometry();
  const geometry = new InstancedBufferGeometry();
  geometry.setIndex(quad.index);
  for (const name of ['position', 'normal', 'uv']) geometry.setAttribute(name, quad.getAttribute(name));
  geometry.setAttribute('aSeed', new InstancedBufferAttribute(seeds, 4));
  geometry.instanceCount = WISPS;
  // The shader lets them rise over the whole pool.
  geometry.boundingSphere = new Sphere(new Vector3(0, 1.5, 0), 5);
  return geometry;
}
