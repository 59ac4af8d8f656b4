/*
 * Creates the three particle clouds of the intro and adds them to its group: mist around the
 * camera's ascent, sparks along the meteors' paths and water thrown up where they land. Each build
 * function fills a `PointCloud` with start positions, times and velocities, and then `add` turns
 * it into a tracked geometry and material. Nothing is simulated here afterwards; the shaders move
 * the points by the shared `uTime`. If the landing points change, `syncDropletOrigins` rewrites
 * the droplets' positions in place.
 */
import { BufferAttribute, BufferGeometry, type Group, type IUniform, Points, Vector3 } from 'three';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { displayColor } from '#client/scenery/glow-palette';
import { createCloudMaterial } from '#client/scenery/opening/intro-cloud-shaders';
import type { IntroMeteor } from '#client/scenery/opening/meteor-models';
import { evalMeteorPosAtTime, type HelixFrame, smoothstepRange } from '#client/scenery/opening/meteor-path';
import { type IntroDetail, METEOR_PALETTES } from '#client/scenery/opening/meteor-schedule';
import { type OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { createSeededUnitRandom } from '#client/scenery/seeded-unit-random';
import { TURN } from '#core/kernel/geometry';

/**
 * Fixed seeds make a build with the same input come out the same. The order of the random draws is
 * part of that result.
 */
const SEEDS = { mist: 832207966, sparks: 1816324121, droplets: 2836649287 };
const PIXEL_SCALE = { mist: 480, other: 450 };
const GOLD = '#FFD96B';
const DROPLET_LIFT_M = 0.08;

export interface IntroSky {
  helix: HelixFrame;
  meteors: readonly IntroMeteor[];
  detail: IntroDetail;
  group: Group;
  owned: OwnedResources;
  /**
   * Goes into all three materials as the same object, so one write per frame advances every cloud.
   */
  uTime: IUniform<number>;
}

/** Wisps of cloud in a ring outside the corner of the map, through which the camera rises. */
export function buildAscentCloudMist(sky: IntroSky, uCloudFade: IUniform<number>): Points {
  // The distances below are multiplied by the map scale, so the ring shrinks along with a smaller
  // map.
  const { mapCenter, mapScale: k } = sky.helix;
  const random = createSeededUnitRandom(SEEDS.mist);
  const cloud = new PointCloud(sky.detail.mist, ['aVisual']);
  for (let point = 0; point < cloud.count; point++) {
    const angle = TURN * random();
    const away = (12 + 110 * random()) * k;
    const height = (24 + 48 * random()) * k;
    // The ring's centre is offset from the map's by 150 and 165 at scale 1, and the wisps lie 12
    // to 122 away from it.
    const x = mapCenter.x + 150 * k + Math.cos(angle) * away;
    const z = mapCenter.z + 165 * k + Math.sin(angle) * away;
    cloud.place(point, x, height, z);
    const size = (14 + 22 * random()) * k;
    // The order is size, phase, speed and tint, as the mist shader reads them.
    cloud.write('aVisual', point, size, TURN * random(), 0.35 + 0.55 * random(), random());
  }
  const uniforms = { uTime: sky.uTime, uCloudFade, uPixelScale: { value: PIXEL_SCALE.mist } };
  return add(sky, cloud, 'mist', uniforms, ['IntroAscentCloudMist', DRAW_ORDER.introMist]);
}

/** Sparks along the paths of all meteors. */
export function buildTrailSparkCloud(sky: IntroSky): Points {
  const random = createSeededUnitRandom(SEEDS.sparks);
  const { sparks } = sky.detail;
  const cloud = new PointCloud(sparks * sky.meteors.length, ['aMeta', 'aDrift']);
  // One vector serves the whole loop; its values are copied into the cloud before the next spark
  // overwrites them.
  const at = new Vector3();
  for (const [index, meteor] of sky.meteors.entries()) {
    for (let spark = 0; spark < sparks; spark++) {
      const point = index * sparks + spark;
      // Spreads the sparks evenly over the flight, with some jitter inside each one's slot. With
      // 10 sparks, the first and a draw of 0.5 give a share of 0.05.
      const share = Math.min(0.985, Math.max(0.02, (spark + 0.15 + 0.7 * random()) / sparks));
      // For a flight from second 2 to second 6, a share of 0.25 gives a birth at second 3. The
      // spark is placed where the meteor is at that moment, so it lights up as the meteor passes.
      const birth = meteor.startSec + share * (meteor.impactSec - meteor.startSec);
      evalMeteorPosAtTime(meteor, sky.helix, birth, at);
      const away = 0.5 + 1.45 * random();
      const angle = TURN * random();
      const height = at.y + (random() - 0.5) * 1.3;
      cloud.place(point, at.x + Math.cos(angle) * away, height, at.z + Math.sin(angle) * away);
      const life = 0.75 + 0.9 * random();
      // Sparks near the start of the path are smaller: the factor grows from 0.45 to 1 over the
      // first 22 percent.
      const size = (0.48 + 0.82 * random()) * (0.45 + 0.55 * smoothstepRange(0, 0.22, share));
      // The last number mixes blue and red in the shader, so a team needs no material of its own.
      cloud.write('aMeta', point, birth, life, size, meteor.team === 'red' ? 1 : 0);
      const x = (random() - 0.5) * 4.4;
      cloud.write('aDrift', point, x, 0.6 + 3.2 * random(), (random() - 0.5) * 4.4, TURN * random());
    }
  }
  const uniforms = {
    uTime: sky.uTime,
    uPixelScale: { value: PIXEL_SCALE.other },
    uBlueCol: { value: displayColor(METEOR_PALETTES.blue.mid) },
    uRedCol: { value: displayColor(METEOR_PALETTES.red.mid) },
    uGoldCol: { value: displayColor(GOLD) },
  };
  return add(sky, cloud, 'sparks', uniforms, ['MeteorTrailSparks', DRAW_ORDER.meteorSparks]);
}

/** Drops, puffs and sparkles from each impact. */
export function buildWaterSplashDropletCloud(sky: IntroSky): Points {
  const random = createSeededUnitRandom(SEEDS.droplets);
  const { droplets } = sky.detail;
  const cloud = new PointCloud(droplets * sky.meteors.length, ['aThrow', 'aMeta']);
  for (const [index, { landingPoint, impactSec }] of sky.meteors.entries()) {
    for (let droplet = 0; droplet < droplets; droplet++) {
      const point = index * droplets + droplet;
      // Every fifth point is a puff and every seventh a sparkle. Where both hold, as for point 0,
      // the puff decides motion, life and size, while the sparkle decides the kind.
      const isPuff = droplet % 5 === 0;
      const isSparkle = droplet % 7 === 0;
      // The directions divide a full turn evenly, so the splash has no empty side. The returned
      // angle, jitter included, also sets the throw, so a drop flies away from the impact.
      const angle = scatter(cloud, point, landingPoint, (TURN * droplet) / droplets, random);
      const level = isPuff ? 1.4 + 2.8 * random() : 2.3 + 4.8 * random();
      // Drawn once and used by whichever branch applies. Each droplet thus takes the same number
      // of draws, and changing one's kind does not shift the others.
      const up = random();
      const others = isSparkle ? 6.4 + 6.8 * up : 6 + 7.6 * up;
      // An ordinary drop that starts upward at 7.9 with gravity 15.8 is back at its starting
      // height after one second. Puffs fall far more slowly.
      const gravity = isPuff ? 5.2 : isSparkle ? 9.5 : 15.8;
      const rise = isPuff ? 3.8 + 3.8 * up : others;
      cloud.write('aThrow', point, Math.cos(angle) * level, rise, Math.sin(angle) * level, gravity);
      const birth = impactSec + 0.12 * random();
      const life = isPuff ? 1.15 + 0.55 * random() : 0.95 + 0.58 * random();
      const girth = random();
      const small = isSparkle ? 0.36 + 0.24 * girth : 0.38 + 0.34 * girth;
      const kind = isSparkle ? 2 : isPuff ? 1 : 0;
      cloud.write('aMeta', point, birth, life, isPuff ? 0.88 + 0.55 * girth : small, kind);
    }
  }
  const uniforms = {
    uTime: sky.uTime,
    uPixelScale: { value: PIXEL_SCALE.other },
    uWaterDeep: { value: displayColor('#0E8EB0') },
    uWaterAqua: { value: displayColor('#5DF2F5') },
    uFoamWhite: { value: displayColor('#F5FFFF') },
    uGoldCol: { value: displayColor(GOLD) },
  };
  return add(sky, cloud, 'droplets', uniforms, ['FountainWaterSplashDroplets', DRAW_ORDER.splashDroplets]);
}

/** Moves the drops to the places where the meteors now land. */
export function syncDropletOrigins({ geometry }: Points, meteors: readonly IntroMeteor[]): void {
  const random = createSeededUnitRandom(SEEDS.droplets);
  const position = geometry.getAttribute('position') as BufferAttribute;
  // The build gives each meteor an equal, consecutive block, so 120 points for 10 meteors make
  // blocks of 12. The meteors must be as many as at the build and in the same order.
  const each = Math.max(1, Math.floor(position.count / Math.max(1, meteors.length)));
  // Lets `scatter` write straight into the existing attribute as if it were a cloud. Binding is
  // needed because `setXYZ` relies on `this`.
  const seats = { place: position.setXYZ.bind(position) };
  for (let point = 0; point < position.count; point++) {
    const { landingPoint } = meteors[Math.floor(point / each)]!;
    scatter(seats, point, landingPoint, (TURN * (point % each)) / each, random);
  }
  // Without this flag, three.js would not upload the changed positions to the graphics card.
  position.needsUpdate = true;
}

/** Places a drop near the impact of its meteor, and returns its direction from there. */
function scatter(
  cloud: Pick<PointCloud, 'place'>,
  point: number,
  { x, y, z }: Vector3,
  direction: number,
  random: () => number,
): number {
  // The jitter is at most 0.225 radians to either side.
  const angle = direction + (random() - 0.5) * 0.45;
  const away = 0.18 + 0.72 * random();
  cloud.place(point, x + Math.cos(angle) * away, y + DROPLET_LIFT_M, z + Math.sin(angle) * away);
  return angle;
}

function add(
  { group, owned }: IntroSky,
  cloud: PointCloud,
  kind: 'mist' | 'sparks' | 'droplets',
  uniforms: Record<string, IUniform>,
  [name, renderOrder]: [string, number],
): Points {
  // Geometry and material are both handed to `owned`, so whoever holds the sky's resources also
  // holds these.
  const geometry = owned.track(cloud.toGeometry());
  const points = withoutPicking(new Points(geometry, owned.track(createCloudMaterial(kind, uniforms))));
  // Culling would judge by the stored positions, but the shaders move points away from them. A
  // cloud could then vanish while parts of it were still in view.
  Object.assign(points, { name, renderOrder, frustumCulled: false });
  group.add(points);
  return points;
}

/** Particles whose attributes have four numbers each. */
class PointCloud {
  private readonly positions: Float32Array;
  private readonly attributes: Map<string, Float32Array>;

  constructor(
    readonly count: number,
    names: readonly string[],
  ) {
    this.positions = new Float32Array(3 * count);
    this.attributes = new Map(names.map((name) => [name, new Float32Array(4 * count)]));
  }

  place(point: number, x: number, y: number, z: number): void {
    this.positions.set([x, y, z], 3 * point);
  }

  write(name: string, point: number, ...values: [number, number, number, number]): void {
    // A name that was not given to the constructor is ignored silently, so a misspelt attribute
    // leaves zeros instead of raising an error.
    this.attributes.get(name)?.set(values, 4 * point);
  }

  /**
   * The attributes wrap the cloud's own arrays without a copy, so fill the cloud before the
   * geometry is first drawn.
   */
  toGeometry(): BufferGeometry {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new BufferAttribute(this.positions, 3));
    for (const [name, values] of this.attributes) geometry.setAttribute(name, new BufferAttribute(values, 4));
    return geometry;
  }
}
