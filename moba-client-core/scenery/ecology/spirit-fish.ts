/*
 * Simulates small fish that roam two river channels, flee from nearby units and pass their fright
 * on, then writes them into two instanced meshes. A fish's index is the same in the record list,
 * both meshes and the swim attribute. On each step the drawn fish first react to threats, then to
 * startled neighbours, then steer and move, and at last their transforms go to the GPU. Waypoints
 * and fleeing fish use the same channel limits, which depend on the last water measurement.
 * Numbers derived from the index and a per-fish seed stand in for randomness, so the starting
 * layout is the same in each run.
 */
import {
  CircleGeometry,
  Color,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Object3D,
} from 'three';
import { coreToScene, type ScenePoint, wrapAngle } from '#client/platform/scene-coordinates';
import { giveSurface } from '#client/render/material-extension';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import type { EcologySceneOptions } from '#client/scenery/ecology/ecology-options';
import { createSpiritFishGeometry } from '#client/scenery/ecology/fish-shape';
import {
  ALONG_RANGES,
  acrossRiver,
  alongRiver,
  type ChannelProfile,
  measureChannel,
  type RiverChannel,
  type RiverChannelBounds,
  riverChannelBounds,
  riverToSceneX,
  riverToSceneZ,
  waterLineAt,
} from '#client/scenery/ecology/river-channels';
import { withoutPicking } from '#client/scenery/owned-resources';
import { clamp } from '#core/kernel/geometry';

export interface EcologyFish {
  channel: RiverChannel;
  /** In scene metres. */
  x: number;
  z: number;
  /** The direction in which the fish swims is (sin yaw, cos yaw). */
  yaw: number;
  /**
   * Metres per second. It eases toward the wanted speed, but a fright can raise it at once.
   */
  speed: number;
  cruiseSpeed: number;
  /**
   * Where steering aims, in scene metres. It may lie outside the channel after a caught fright,
   * because that target is copied from a neighbour with an offset; the fish itself is still held
   * inside.
   */
  targetX: number;
  targetZ: number;
  state: 'cruise' | 'glide' | 'startled';
  /** Seconds until it changes between cruising and gliding. */
  stateTimer: number;
  /**
   * Seconds of fright left. Its height also tells how fresh the fright is, which decides whether
   * neighbours can catch it.
   */
  scareTimer: number;
  /** Seconds until it makes the next ripple. */
  rippleCooldown: number;
  /**
   * Angle of the tail beat in radians, sent to the vertex shader.
   */
  swimPhase: number;
  scale: number;
  /**
   * State of the fish's own number sequence, advanced for each new waypoint and each choice
   * between cruising and gliding.
   */
  seed: number;
}

/**
 * Flat x, y pairs in map units, 36 numbers for 18 fish. The count must stay even, because both
 * lists are joined before they are read in pairs, and an odd one would shift the pairs of the
 * second list.
 */
export const RIVER_FISH_SPOTS_NW = [
  5073, 8386, 5664, 9386, 3903, 10467, 4923, 9256, 3572, 10957, 6094, 9426, 5284, 8576, 3062, 11658, 4413,
  9316, 4673, 9626, 5974, 8566, 3082, 12008, 4223, 9887, 5914, 9016, 4043, 10197, 4963, 8986, 3302, 11528,
  5704, 8796,
];

export const RIVER_FISH_SPOTS_SE = [
  9066, 5424, 9917, 5964, 10997, 4843, 11828, 3152, 10307, 5093, 9516, 5554, 11408, 3202, 8636, 5844, 10087,
  5694, 9767, 5434, 9076, 6304, 9006, 5874, 11007, 5304, 10547, 4753, 11037, 4473, 11017, 3382, 9937, 6444,
  10537, 5504,
];

const RIVER_FISH_COLORS = [0xff6a3d, 0xffcf4a, 0xf6f8f4, 0xff8b47, 0x78f0de] as const;

/** How far the tail moves sideways, in metres. */
const TAIL_BEAT = { startled: 0.095, glide: 0.022, cruise: 0.054 } as const;
const LEAST_DRAWN = 8;
const UNIT_SCARE_M = 6;
const SCARE_SPREAD_M = 3.2;
/**
 * The square of about 1.449 m. It must not exceed 1.45 squared, or the push in steer would turn
 * into a pull at the rim.
 */
const CALM_DISTANCE_SQ = 2.1;
/**
 * The square of 3.4 m, the reach within which calm fish align with each other.
 */
const SHOAL_DISTANCE_SQ = 11.56;
const RIPPLE_PAUSE_SEC = 0.85;

/** The koi in both stretches of the river. One mesh draws all fish, and another one their shadows. */
export class SpiritFish {
  readonly fishes: EcologyFish[] = buildRiverFish();
  readonly fishMesh: InstancedMesh;
  readonly fishShadowMesh: InstancedMesh;
  private readonly fishSwimAttr: InstancedBufferAttribute;
  private readonly fishDummy = new Object3D();
  private readonly mapSideM: number;
  private waters: Partial<Record<RiverChannel, ChannelProfile>> = {};
  private elapsedSec = 0;

  constructor(private readonly options: EcologySceneOptions) {
    const { length } = this.fishes;
    this.mapSideM = options.riftMap.size / 100;
    // Needs mapSideM, so it runs after that is set.
    this.findWater();
    const geometry = createSpiritFishGeometry();
    // Two numbers per fish: the phase of its tail beat and the width of the swing.
    this.fishSwimAttr = new InstancedBufferAttribute(new Float32Array(length * 2), 2);
    geometry.setAttribute('aFishSwim', this.fishSwimAttr.setUsage(DynamicDrawUsage));
    this.fishMesh = new InstancedMesh(geometry, createFishMaterial(options), length);
    this.fishMesh.name = 'xianxia_river_fish';
    this.fishMesh.renderOrder = DRAW_ORDER.fish;
    // Laid flat first, so that the scaling then works on ground axes: half-widths of about 0.11 m
    // across and 0.32 m along z, the direction in which an unrotated fish swims.
    const disc = new CircleGeometry(0.26, 12).rotateX(-Math.PI / 2).scale(0.44, 1, 1.24);
    this.fishShadowMesh = new InstancedMesh(disc, createFishShadowMaterial(), length);
    this.fishShadowMesh.name = 'xianxia_river_fish_shadows';
    this.fishShadowMesh.renderOrder = DRAW_ORDER.fishShadows;
    for (const mesh of [this.fishMesh, this.fishShadowMesh]) {
      // Bounds computed once would not follow the moving instances, and fish in view could vanish.
      mesh.frustumCulled = false;
      mesh.instanceMatrix.setUsage(DynamicDrawUsage);
      withoutPicking(mesh);
    }
    const color = new Color();
    for (let i = 0; i < length; i += 1)
      this.fishMesh.setColorAt(i, color.set(RIVER_FISH_COLORS[i % RIVER_FISH_COLORS.length]!));
    // Fills the matrices for the whole stock, so that the meshes are valid before the first step.
    this.syncFishTransforms(length);
  }

  /** Measures where the current terrain has water. */
  findWater(): void {
    // Bounds are looked up anew in each step, so a fish left outside by changed terrain is brought
    // back when it next moves.
    this.waters = { nw: measureChannel('nw', this.mapSideM), se: measureChannel('se', this.mapSideM) };
  }

  /** Only this `share` of the fish is updated and drawn. */
  show(share: number): void {
    const { length } = this.fishes;
    // With 36 fish, a share of 0.5 gives 18, while 0.1 would give 4 and is raised to 8. Fish
    // beyond the count keep their last state and go on from there when shown again.
    const count = Math.min(length, Math.max(LEAST_DRAWN, Math.round(length * share)));
    this.fishMesh.count = count;
    this.fishShadowMesh.count = count;
  }

  /** Called every frame; allocates nothing. */
  stepRiverFish(step: number, elapsedSec: number, threats: readonly ScenePoint[]): void {
    this.elapsedSec = elapsedSec;
    const { count } = this.fishMesh;
    // Three separate passes: fright spreads from positions before anyone has moved, and from
    // timers that swim has not yet shortened. Hidden fish take no part, not even as neighbours.
    for (let i = 0; i < count; i += 1) this.fleeFromUnits(i, step, threats);
    for (let i = 0; i < count; i += 1) this.catchFright(i, count);
    for (let i = 0; i < count; i += 1) this.swim(i, count, step);
    this.syncFishTransforms(count);
  }

  private fleeFromUnits(i: number, step: number, threats: readonly ScenePoint[]): void {
    const fish = this.fishes[i]!;
    fish.rippleCooldown = Math.max(0, fish.rippleCooldown - step);
    let nearest: ScenePoint | null = null;
    // Starting at the squared scare radius makes one comparison serve both as range check and as
    // search for the nearest.
    let nearestSq = UNIT_SCARE_M * UNIT_SCARE_M;
    for (let k = 0; k < threats.length; k += 1) {
      const threat = threats[k]!;
      const distanceSq = (fish.x - threat.x) ** 2 + (fish.z - threat.z) ** 2;
      if (distanceSq >= nearestSq) continue;
      nearest = threat;
      nearestSq = distanceSq;
    }
    if (!nearest) return;
    const wasCalm = fish.state !== 'startled';
    fish.state = 'startled';
    // Renewed in each step while a unit is near, so the fright runs down only after the unit has
    // gone. The index spreads it from 1.65 to 2.31 s, so that a group does not calm down in
    // unison.
    fish.scareTimer = 1.65 + 0.22 * (i % 4);
    fish.speed = Math.max(fish.speed, 4.6 + 0.45 * (i % 3));
    const distance = Math.sqrt(nearestSq);
    // Scales the offset from the unit to a length of 8.5 m: at a distance of 2 m the factor is
    // 4.25. A fish exactly on the unit has no direction to flee in, and 0 avoids the division.
    const reach = distance > 0 ? 8.5 / distance : 0;
    const fleeX = fish.x + (fish.x - nearest.x) * reach;
    const fleeZ = fish.z + (fish.z - nearest.z) * reach;
    const [from, to] = ALONG_RANGES[fish.channel].flight;
    const along = clamp(alongRiver(fleeX, fleeZ), from, to);
    const { minAcross, maxAcross } = this.boundsAt(fish.channel, along);
    // Keeps the target half a metre off both banks. In a channel narrower than 1 m the two limits
    // cross, and the outer maximum lets the lower bank's limit win.
    const across = Math.max(
      minAcross + 0.5,
      Math.min(maxAcross - 0.5, acrossRiver(fleeX, fleeZ, this.mapSideM)),
    );
    this.aimAt(fish, along, across);
    // A calm fish ripples at once, even during the pause; one that is already startled waits until
    // the pause is over.
    if (!wasCalm && fish.rippleCooldown > 0) return;
    const dx = fish.targetX - fish.x;
    const dz = fish.targetZ - fish.z;
    // The fallback of 1 yields a zero direction instead of NaN when the target is the fish's own
    // position.
    const length = Math.hypot(dx, dz) || 1;
    this.options.onFishStartle?.(fish.x, fish.z, dx / length, dz / length);
    fish.rippleCooldown = RIPPLE_PAUSE_SEC;
  }

  /** Calm fish also flee when a fish close to them has just been startled. */
  private catchFright(i: number, count: number): void {
    const fish = this.fishes[i]!;
    // Neighbours do not renew a running fright, so it can die away in a shoal.
    if (fish.state === 'startled') return;
    for (let j = 0; j < count; j += 1) {
      const other = this.fishes[j]!;
      // The limit of 1.35 s lets only fresh frights spread. Caught ones start at 1.25, 1.45 or
      // 1.65 s depending on the index, so a third of the fish do not pass theirs on.
      if (j === i || other.state !== 'startled' || other.scareTimer < 1.35) continue;
      if ((fish.x - other.x) ** 2 + (fish.z - other.z) ** 2 >= SCARE_SPREAD_M * SCARE_SPREAD_M) continue;
      fish.state = 'startled';
      fish.scareTimer = 1.25 + 0.2 * (i % 3);
      fish.speed = Math.max(fish.speed, 4.1 + 0.35 * (i % 3));
      // Shares the neighbour's escape target, shifted by up to 1.6 m on each axis so that the
      // group does not converge on one point.
      fish.targetX = other.targetX + 1.6 * ((i % 3) - 1);
      fish.targetZ = other.targetZ + 1.6 * (((i + 1) % 3) - 1);
      return;
    }
  }

  private swim(i: number, count: number, step: number): void {
    const fish = this.fishes[i]!;
    if (fish.state === 'startled') this.calmDown(fish, i, step);
    else this.cruise(fish, step);
    this.steer(fish, i, count, step);
    fish.x += Math.sin(fish.yaw) * fish.speed * step;
    fish.z += Math.cos(fish.yaw) * fish.speed * step;
    // Comes after both the move and the sideways shifts in steer, since either can carry the fish
    // over a bank.
    this.keepInChannel(fish);
    const beat = fish.state === 'startled' ? 18.5 : fish.state === 'glide' ? 3.2 : 6.4 + 1.8 * fish.speed;
    // Wraps after 100 full turns, so the sine in the shader does not jump and the number stays
    // small enough for float precision.
    fish.swimPhase = (fish.swimPhase + step * beat) % (200 * Math.PI);
  }

  private calmDown(fish: EcologyFish, i: number, step: number): void {
    fish.scareTimer -= step;
    // Darts at 4.8 until 0.6 s are left, then slows to 2.1 before cruising takes over.
    const wanted = fish.scareTimer > 0.6 ? 4.8 : 2.1;
    // Closes part of the gap, 7.5% at 60 steps per second. The cap of 1 keeps a long step from
    // overshooting the wanted speed.
    fish.speed += (wanted - fish.speed) * Math.min(1, 4.5 * step);
    if (fish.scareTimer > 0) return;
    fish.state = 'cruise';
    fish.stateTimer = 2 + 0.8 * (i % 4);
    this.pickFishWaypoint(fish);
  }

  private cruise(fish: EcologyFish, step: number): void {
    fish.stateTimer -= step;
    const isThere = (fish.targetX - fish.x) ** 2 + (fish.targetZ - fish.z) ** 2 < 1;
    if (fish.stateTimer <= 0 || isThere) {
      // biome-ignore lint/suspicious/noApproximativeNumericConstant: a step of simple random numbers
      fish.seed = (1.618 * fish.seed + 2.718) % 1000;
      // A glide can only follow a cruise and keeps the old target. For example, seed 11.7 becomes
      // 21.65; its remainder by 10 is 1.65, below 3.2, so the fish glides with a timer of 1.65 s.
      if (fish.state === 'cruise' && fish.seed % 10 < 3.2) {
        fish.state = 'glide';
        fish.stateTimer = 1 + (fish.seed % 1.4);
      } else {
        fish.state = 'cruise';
        fish.stateTimer = 3.2 + (fish.seed % 3.6);
        this.pickFishWaypoint(fish);
      }
    }
    const wanted = fish.state === 'glide' ? 0.45 * fish.cruiseSpeed : fish.cruiseSpeed;
    fish.speed += (wanted - fish.speed) * Math.min(1, 2.6 * step);
  }

  /**
   * Steers toward the destination, away from close neighbours, and slightly in the direction in which the
   * others swim.
   */
  private steer(fish: EcologyFish, i: number, count: number, step: number): void {
    const toX = fish.targetX - fish.x;
    const toZ = fish.targetZ - fish.z;
    const distance = Math.hypot(toX, toZ);
    // This close to the target its direction is unreliable, so the fish keeps its heading.
    let wantX = distance > 0.05 ? toX / distance : Math.sin(fish.yaw);
    let wantZ = distance > 0.05 ? toZ / distance : Math.cos(fish.yaw);
    for (let j = 0; j < count; j += 1) {
      const other = this.fishes[j]!;
      if (j === i || other.channel !== fish.channel) continue;
      const offX = fish.x - other.x;
      const offZ = fish.z - other.z;
      const gapSq = offX * offX + offZ * offZ;
      // The lower bound avoids dividing by a gap of almost zero.
      if (gapSq > 0.0001 && gapSq < CALM_DISTANCE_SQ) {
        const gap = Math.sqrt(gapSq);
        // Once multiplied by the offset, the push has the length 1.45 * (1.45 - gap): 0.65 at a
        // gap of 1 m, against 1 for the pull of the target.
        const push = (1.45 * (1.45 - gap)) / gap;
        wantX += offX * push;
        wantZ += offZ * push;
        if (gap >= 0.72) continue;
        // Very close fish are also shifted directly: a gap of 0.52 m moves this one by 0.09 m. The
        // other is handled in its own turn.
        const part = (0.45 * (0.72 - gap)) / gap;
        fish.x += offX * part;
        fish.z += offZ * part;
      } else if (fish.state !== 'startled' && gapSq < SHOAL_DISTANCE_SQ) {
        wantX += 0.14 * Math.sin(other.yaw);
        wantZ += 0.14 * Math.cos(other.yaw);
      }
    }
    // Largest turn in this step: 9.5 radians per second in flight, 2.3 otherwise.
    const most = (fish.state === 'startled' ? 9.5 : 2.3) * step;
    fish.yaw += clamp(wrapAngle(Math.atan2(wantX, wantZ) - fish.yaw), -most, most);
  }

  private keepInChannel(fish: EcologyFish): void {
    const [from, to] = ALONG_RANGES[fish.channel].bounds;
    const along = alongRiver(fish.x, fish.z);
    const across = acrossRiver(fish.x, fish.z, this.mapSideM);
    // The along position is clamped first, because the banks are looked up at that place.
    const keptAlong = clamp(along, from, to);
    const { minAcross, maxAcross } = this.boundsAt(fish.channel, keptAlong);
    const keptAcross = clamp(across, minAcross, maxAcross);
    if (keptAlong === along && keptAcross === across) return;
    fish.x = riverToSceneX(keptAlong, keptAcross, this.mapSideM);
    fish.z = riverToSceneZ(keptAlong, keptAcross, this.mapSideM);
    // A calm fish needs a new target, or the old one could press it against the bank again. A
    // startled one keeps its escape route.
    if (fish.state !== 'startled') this.pickFishWaypoint(fish);
  }

  private pickFishWaypoint(fish: EcologyFish): void {
    fish.seed = (1.6180339 * fish.seed + 5.713) % 1000;
    // Two fractions from one seed. Seed 11.7 becomes 24.64, which gives 0.25 and 0.80: about 6
    // back along the river, out of at most 12 either way, and 80% across the usable width.
    const ahead = (fish.seed % 100) / 100;
    const aside = ((7.31 * fish.seed) % 100) / 100;
    const [from, to] = ALONG_RANGES[fish.channel].waypoint;
    const along = clamp(alongRiver(fish.x, fish.z) + (ahead - 0.5) * 24, from, to);
    const { minAcross, maxAcross } = this.boundsAt(fish.channel, along);
    const width = maxAcross - minAcross;
    // Stays 1 m off the banks, or 22% of the width in narrow water: 0.44 m at a width of 2 m.
    const margin = Math.min(1, 0.22 * width);
    this.aimAt(fish, along, minAcross + margin + aside * Math.max(0.2, width - 2 * margin));
  }

  private boundsAt(channel: RiverChannel, along: number): RiverChannelBounds {
    return riverChannelBounds(channel, along, BOUNDS, this.waters[channel]);
  }

  private aimAt(fish: EcologyFish, along: number, across: number): void {
    fish.targetX = riverToSceneX(along, across, this.mapSideM);
    fish.targetZ = riverToSceneZ(along, across, this.mapSideM);
  }

  private syncFishTransforms(count: number): void {
    const { fishDummy: dummy, fishSwimAttr: swimming } = this;
    for (let i = 0; i < count; i += 1) {
      const fish = this.fishes[i]!;
      // Map units are hundredths of a metre, and the map's y axis runs against scene z.
      const surface = waterLineAt(fish.x * 100, -fish.z * 100);
      const bob = 0.005 * Math.sin(1.9 * this.elapsedSec + fish.seed);
      dummy.position.set(fish.x, surface + 0.028 + bob, fish.z);
      dummy.rotation.set(0, fish.yaw, 0);
      dummy.scale.setScalar(fish.scale);
      dummy.updateMatrix();
      this.fishMesh.setMatrixAt(i, dummy.matrix);
      // Reuses the rotation and scale of the fish. The shadow does not bob, and stays below the
      // fish even at its lowest, 0.023 above the water.
      dummy.position.set(fish.x + 0.075, surface + 0.012, fish.z + 0.055);
      dummy.updateMatrix();
      this.fishShadowMesh.setMatrixAt(i, dummy.matrix);
      swimming.setXY(i, fish.swimPhase, TAIL_BEAT[fish.state]);
    }
    this.fishMesh.instanceMatrix.needsUpdate = true;
    this.fishShadowMesh.instanceMatrix.needsUpdate = true;
    swimming.needsUpdate = true;
  }
}

/**
 * One scratch object for all bounds lookups, which saves an allocation per call. Callers must take
 * the numbers out at once, as they do by destructuring.
 */
const BOUNDS = { minAcross: 0, maxAcross: 0 };

function buildRiverFish(): EcologyFish[] {
  const spots = [...RIVER_FISH_SPOTS_NW, ...RIVER_FISH_SPOTS_SE];
  return Array.from({ length: spots.length / 2 }, (_, i) => {
    const { x, z } = coreToScene(spots[i * 2]!, spots[i * 2 + 1]!);
    // Heading, speed, phase and size come from the index with uneven factors, so that neighbours
    // differ. Sizes run from 0.38 to just under 0.56.
    const yaw = (2.13 * i) % (2 * Math.PI);
    const cruiseSpeed = 0.85 + 0.11 * (i % 5);
    return {
      channel: i * 2 < RIVER_FISH_SPOTS_NW.length ? 'nw' : 'se',
      x,
      z,
      yaw,
      speed: cruiseSpeed,
      cruiseSpeed,
      targetX: x + 3.5 * Math.sin(yaw),
      targetZ: z + 3.5 * Math.cos(yaw),
      state: 'cruise',
      stateTimer: 1.5 + 1.1 * (i % 4),
      scareTimer: 0,
      rippleCooldown: 0,
      swimPhase: 1.37 * i,
      scale: 0.38 + 0.0018 * ((37 * i) % 100),
      seed: 47.3 * i + 11.7,
    };
  });
}

export function createFishShadowMaterial(): MeshBasicMaterial {
  // Without depth writing, the faint discs do not hide what is drawn after them.
  return new MeshBasicMaterial({ color: 0x053445, transparent: true, opacity: 0.17, depthWrite: false });
}

/**
 * The head stays still while the tail moves. The fish is drawn over the water and tinted like it, the belly
 * more than the back.
 */
export function createFishMaterial({
  injectWorldFog,
}: Pick<EcologySceneOptions, 'injectWorldFog'>): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    vertexColors: true,
    emissive: 0x3a281c,
    emissiveIntensity: 0.09,
    roughness: 0.3,
    metalness: 0.04,
    side: DoubleSide,
  });
  giveSurface(material, {
    key: 'xianxia_river_fish_v2',
    vertex: [
      { anchor: '#include <common>', code: 'attribute vec2 aFishSwim; varying float vFishBack;' },
      { anchor: '#include <begin_vertex>', code: TAIL_WAVE },
    ],
    fragment: [
      { anchor: '#include <common>', code: 'varying float vFishBack;' },
      { anchor: '#include <color_fragment>', code: WATER_TINT },
    ],
  });
  injectWorldFog(material);
  return material;
}

/**
 * The flex is 0 from z = 0.30 forward and 1 from z = -0.42 back; squared, it leaves the middle at
 * z = 0 only 17% of the swing. The shift happens before the instance matrix, so the scale of the
 * fish shrinks it too.
 */
const TAIL_WAVE = /* glsl */ `
float fishFlex = clamp((0.30 - position.z) / 0.72, 0.0, 1.0);
transformed.x += sin(aFishSwim.x - 8.4 * position.z) * fishFlex * fishFlex * aFishSwim.y;
vFishBack = clamp(12.0 * position.y + 0.5, 0.0, 1.0);`;

/**
 * Mixes in 42% water colour at the belly and 22% at the back.
 */
const WATER_TINT = /* glsl */ `
diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.06, 0.52, 0.60), mix(0.42, 0.22, vFishBack));`;
