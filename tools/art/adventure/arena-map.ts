import sharp from 'sharp';
import { BufferAttribute, BufferGeometry, Color, MathUtils, PlaneGeometry, RingGeometry } from 'three';
import {
  STAGE_ARENA_RADIUS,
  stageArenaPillars,
  stageSupplyPoint,
} from '#adventure/stage/catalog/arena-geometry';
import { createStageRandom, hashStageKey } from '#adventure/stage/catalog/stage-random';
import { type WorldPropPlacement, worldMapFiles } from '#adventure/world-scene/map/map-meta';
import { matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { range } from '../modelling/shapes';
import type { ArenaDesign, Paving } from './arena-designs';
import { partOf, publishFile, writeRigidGlb } from './rigid-models';

const { PI, sin, cos } = Math;
const HALF_SIZE = 40;
const EDGE = STAGE_ARENA_RADIUS + 3;
const LIQUID_Y = -1.3;
const SHORE = 38;
const SPLAT_SIZE = 256;
const SPLAT_CHANNELS: readonly Paving[] = ['road', 'river', 'jade', 'demon'];

/** A level round floor, in a moat or over the clouds. Only the four pillars stand in anybody's way. */
export async function publishArena(mapId: string, design: ArenaDesign): Promise<void> {
  const files = worldMapFiles(mapId);
  const floor = polarSheet([0, 15, EDGE, EDGE + 0.1, EDGE + 1.2, EDGE + 2], (r) =>
    Math.min(0, 2.4 * (EDGE + 0.1 - r)),
  );
  const parts = [
    partOf(floor, { name: 'floor' }),
    partOf(sculptInlay(design), { name: 'outer_inlay' }),
    partOf(
      polarSheet(design.land ? [EDGE, SHORE + 4] : [EDGE, 45, 70, 120, 270], () => LIQUID_Y),
      { name: 'water' },
    ),
  ];
  if (design.land) parts.push(partOf(sculptLand(design.land), { name: 'outer_land' }));
  publishFile(files.terrain, await writeRigidGlb(mapId, parts));
  publishFile(files.splat, await paintSplat(design));
  const meta = { halfSize: HALF_SIZE, ...design.air, props: placeProps(mapId, design) };
  publishFile(
    files.meta,
    JSON.stringify(meta, (_, value) => (typeof value === 'number' ? Number(value.toFixed(4)) : value)),
  );
}

function wearAt(x: number, z: number): number {
  return (
    0.6 * sin(0.31 * x + 1.7 * sin(0.23 * z)) * cos(0.27 * z + 1.3 * sin(0.19 * x)) +
    0.3 * sin(0.9 * x + z) * sin(0.8 * z - 0.5 * x)
  );
}

function landHeight(r: number, x: number, z: number): number {
  const bank = MathUtils.lerp(-2.5, 0.4, MathUtils.smoothstep(r, SHORE - 3, SHORE + 2));
  return bank + MathUtils.smoothstep(r, 46, 85) * (20 + 16 * wearAt(0.45 * x, 0.45 * z)) + 0.5 * wearAt(x, z);
}

function polarSheet(
  radii: readonly number[],
  heightAt: (r: number, x: number, z: number) => number,
): BufferGeometry {
  const sides = 72;
  const points = radii.flatMap((r) =>
    range(sides).map((k) => {
      const [x, z] = [r * sin((2 * PI * k) / sides), r * cos((2 * PI * k) / sides)];
      return [x, heightAt(r, x, z), z] as const;
    }),
  );
  const uvs = points.flatMap(([x, , z]) =>
    [x, z].map((along) => MathUtils.clamp(0.5 + along / (2 * HALF_SIZE), 0, 1)),
  );
  const corners = range(sides * (radii.length - 1)).flatMap((inner) => {
    const next = inner - (inner % sides) + ((inner + 1) % sides);
    return [inner, inner + sides, next + sides, inner, next + sides, next];
  });
  const sheet = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(new Float32Array(points.flat()), 3))
    .setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2))
    .setIndex(corners);
  sheet.computeVertexNormals();
  // The middle's corners that belong only to flat triangles have no normal of their own.
  const normals = sheet.getAttribute('normal');
  if (radii[0] === 0) for (const k of range(sides)) normals.setXYZ(k, 0, 1, 0);
  return sheet;
}

function sculptLand([low, high]: readonly [number, number]): BufferGeometry {
  const land = polarSheet([SHORE - 3, SHORE, SHORE + 2, 44, 48, 53, 59, 66, 74, 84, 96], landHeight);
  const position = land.getAttribute('position');
  const colors = range(position.count).flatMap((k) => {
    const share = position.getY(k) / 18 + 0.25 * wearAt(position.getX(k), position.getZ(k));
    return new Color(low).lerp(new Color(high), MathUtils.clamp(share, 0, 1)).toArray();
  });
  return land.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
}

/** The arena's bound, a star within the eight trigrams, and the circle in which one may shop. */
function sculptInlay({ inlay: [color, points] }: ArenaDesign): BufferGeometry {
  const s = new FigureSculptor();
  const lay = (shape: BufferGeometry, tint = color) =>
    s.add(shape.rotateX(-PI / 2), matte(tint), { at: [0, 0.02, 0] });
  const circle = (radius: number, width: number) => new RingGeometry(radius - width, radius, 72);
  const bar = (length: number, radius: number, angle: number, shift = 0) =>
    new PlaneGeometry(length, 0.14).translate(shift, radius, 0).rotateZ(angle);
  for (const radius of [1.6, 5.6, 14.6]) lay(circle(radius, 0.12));
  lay(circle(STAGE_ARENA_RADIUS + 0.3, 0.3));
  const half = (PI * Math.max(1, Math.ceil(points / 3))) / points;
  for (const k of range(points)) lay(bar(11 * sin(half), 5.5 * cos(half), (2 * PI * k) / points));
  for (const trigram of range(8)) {
    for (const line of range(3)) {
      const [radius, angle] = [10 + 0.5 * line, (PI * (trigram + 0.5)) / 4];
      if ((trigram >> line) & 1) lay(bar(2.2, radius, angle));
      else for (const shift of [-0.65, 0.65]) lay(bar(0.9, radius, angle, shift));
    }
  }
  const { x, z, radius } = stageSupplyPoint;
  for (const k of range(16))
    lay(
      new RingGeometry(radius - 0.14, radius, 3, 1, (PI * k) / 8, PI / 12).translate(x, -z, 0.005),
      0x60e0b0,
    );
  return s.build();
}

/** Each texel is the mean of nine samples, which rounds the borders. */
function paintSplat({ floor }: ArenaDesign): Promise<Buffer> {
  const texels = new Uint8Array(4 * SPLAT_SIZE * SPLAT_SIZE);
  const metres = (sample: number) => HALF_SIZE * ((2 * (sample + 0.5)) / (3 * SPLAT_SIZE) - 1);
  for (const row of range(3 * SPLAT_SIZE)) {
    for (const column of range(3 * SPLAT_SIZE)) {
      const [x, z] = [metres(column), metres(row)];
      const channel = SPLAT_CHANNELS.indexOf(
        floor({ r: Math.hypot(x, z), angle: Math.atan2(x, z), wear: wearAt(x, z) }),
      );
      if (channel >= 0)
        texels[4 * (Math.floor(row / 3) * SPLAT_SIZE + Math.floor(column / 3)) + channel]! += 28;
    }
  }
  return sharp(texels, { raw: { width: SPLAT_SIZE, height: SPLAT_SIZE, channels: 4 } })
    .png({ compressionLevel: 9 })
    .toBuffer();
}

function placeProps(
  mapId: string,
  { pillar, rim, landmark, beyond, litter, land }: ArenaDesign,
): WorldPropPlacement[] {
  const random = createStageRandom(hashStageKey(mapId));
  const at = (type: string, angle: number, r: number) => ({
    type,
    x: r * sin(angle),
    y: 0,
    z: r * cos(angle),
    rotY: angle + PI,
  });
  const strewn = (type: string, from: number, to: number) => {
    const r = MathUtils.lerp(from, to, random());
    const place = at(type, 2 * PI * random(), r);
    const y = r < EDGE ? 0 : land ? landHeight(r, place.x, place.z) - 0.3 : LIQUID_Y - 4 * random();
    return { ...place, y, rotY: 2 * PI * random(), scale: (r < EDGE ? 0.7 : 1) + 0.5 * random() };
  };
  const rimPlaces = 32;
  return [
    ...stageArenaPillars.map(({ x, z }) => ({ type: pillar, x, y: 0, z })),
    at(landmark, PI, EDGE + (landmark === 'prop_memorial_arch' ? -1 : 1)),
    ...range(rimPlaces)
      .filter((k) => Math.abs(k - rimPlaces / 2) > 1)
      .map((k) => at(rim[k % rim.length]!, (2 * PI * k) / rimPlaces, EDGE - 1.2)),
    ...range(land ? 56 : 20).map((k) => strewn(beyond[k % beyond.length]!, SHORE + 2, 54)),
    ...(litter ? range(22).map(() => strewn(litter, 18, 27)) : []),
  ];
}
