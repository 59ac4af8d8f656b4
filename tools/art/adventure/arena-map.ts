/*
 * Builds the files of one arena map from its design: terrain model, paving mask, ground light and
 * metadata. Mask and props share metres from the centre and an angle of 0 towards positive z, so
 * paving and objects line up. The props are placed once and passed both to the light and to the
 * metadata, so that the two agree.
 */
import sharp from 'sharp';
import { BufferAttribute, type BufferGeometry, Color, MathUtils } from 'three';
import { STAGE_ARENA_RADIUS, stageArenaPillars, stageSupplyPoint } from '#adventure/common/arena-geometry';
import { createStageRandom, hashStageKey } from '#adventure/stage/catalog/stage-random';
import { type WorldPropPlacement, worldMapFiles } from '#adventure/world-scene/map/map-meta';
import { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { range } from '../modelling/shapes';
import type { ArenaDesign, Paving } from './arena-designs';
import { addInlay, addSupplyRing, wearAt } from './floors';
import { paintGroundLight, type Tone } from './ground-light';
import { partOf, publishFile, writeRigidGlb } from './rigid-models';
import { mapUv, polarSheet } from './sheets';

const { PI, sin, cos } = Math;
const HALF_SIZE = 40;
const EDGE = STAGE_ARENA_RADIUS + 3;
const LIQUID_Y = -1.3;
const SHORE = 38;
const SPLAT_SIZE = 256;
/**
 * The index is the channel in the splat: road red, river green, jade blue, demon alpha. 'wild' is
 * absent and leaves all four at zero.
 */
const SPLAT_CHANNELS: readonly Paving[] = ['road', 'river', 'jade', 'demon'];

/**
 * An arena has a level, round floor, surrounded by a moat or by clouds. Only its four pillars block the way.
 */
export async function publishArena(mapId: string, design: ArenaDesign): Promise<void> {
  const files = worldMapFiles(mapId);
  // Level up to 0.1 m past the edge, then it drops 2.4 m per metre: at EDGE + 1.2 it is at -2.64,
  // already below the liquid.
  const floor = mapUv(
    polarSheet([0, 15, EDGE, EDGE + 0.1, EDGE + 1.2, EDGE + 2], (r) => Math.min(0, 2.4 * (EDGE + 0.1 - r))),
    { halfSize: HALF_SIZE },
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
  const props = placeProps(mapId, design);
  publishFile(
    files.light,
    await paintGroundLight({ halfSize: HALF_SIZE, size: 384, props, toneAt: toneOfFloor }),
  );
  const meta = { halfSize: HALF_SIZE, ...design.air, props };
  publishFile(
    files.meta,
    JSON.stringify(meta, (_, value) => (typeof value === 'number' ? Number(value.toFixed(4)) : value)),
  );
}

/** The floor is unevenly worn, lighter in some places and darker in others. */
function toneOfFloor(x: number, z: number): Tone {
  const tone = 1 + 0.12 * wearAt(0.9 * x, 0.9 * z) + 0.06 * wearAt(3 * z, 3 * x);
  return [tone, tone, tone];
}

/**
 * The bank climbs from -2.5 at r = 35 to 0.4 at r = 40, before the fine noise; the hills start at
 * 46 and reach full height at 85. `placeProps` uses this too, so props follow the same surface as
 * the model.
 */
function landHeight(r: number, x: number, z: number): number {
  const bank = MathUtils.lerp(-2.5, 0.4, MathUtils.smoothstep(r, SHORE - 3, SHORE + 2));
  return bank + MathUtils.smoothstep(r, 46, 85) * (20 + 16 * wearAt(0.45 * x, 0.45 * z)) + 0.5 * wearAt(x, z);
}

function sculptLand([low, high]: readonly [number, number]): BufferGeometry {
  const land = polarSheet([SHORE - 3, SHORE, SHORE + 2, 44, 48, 53, 59, 66, 74, 84, 96], landHeight);
  const position = land.getAttribute('position');
  const colors = range(position.count).flatMap((k) => {
    // Without noise, a height of 9 m is an even mix and 18 m the pure upper colour; the clamp
    // keeps ground below 0 at the lower one.
    const share = position.getY(k) / 18 + 0.25 * wearAt(position.getX(k), position.getZ(k));
    return new Color(low).lerp(new Color(high), MathUtils.clamp(share, 0, 1)).toArray();
  });
  return land.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
}

/** Includes the boundary of the arena and the circle in which players may shop. */
function sculptInlay({ inlay: [color, points] }: ArenaDesign): BufferGeometry {
  const s = new FigureSculptor();
  // The trigrams stand clear of the circle.
  addInlay(s, { color, points, rims: [[STAGE_ARENA_RADIUS + 0.3, 0.3]], trigramsM: 12.8 });
  addSupplyRing(s, stageSupplyPoint);
  return s.build();
}

/** Each texel is the average of nine samples, which softens the borders. */
function paintSplat({ floor }: ArenaDesign): Promise<Buffer> {
  const texels = new Uint8Array(4 * SPLAT_SIZE * SPLAT_SIZE);
  // Samples lie at the centres of a grid 768 wide: sample 0 is at about -39.95 m, sample 767 at
  // 39.95 m.
  const metres = (sample: number) => HALF_SIZE * ((2 * (sample + 0.5)) / (3 * SPLAT_SIZE) - 1);
  for (const row of range(3 * SPLAT_SIZE)) {
    for (const column of range(3 * SPLAT_SIZE)) {
      const [x, z] = [metres(column), metres(row)];
      const channel = SPLAT_CHANNELS.indexOf(
        floor({ r: Math.hypot(x, z), angle: Math.atan2(x, z), wear: wearAt(x, z) }),
      );
      // Nine samples of 28 make 252, which fits into a byte; 29 would give 261 and wrap around.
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
  // Seeded by the map id. All strewn props draw from this one sequence, so an added, removed or
  // reordered draw changes those after it.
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
    // Props on land sink 0.3 m into the slope; without land they hang up to 4 m below the liquid
    // level.
    const y = r < EDGE ? 0 : land ? landHeight(r, place.x, place.z) - 0.3 : LIQUID_Y - 4 * random();
    return { ...place, y, rotY: 2 * PI * random(), scale: (r < EDGE ? 0.7 : 1) + 0.5 * random() };
  };
  // Place 16 is at angle PI, where the landmark stands, so 15 to 17 stay empty and 29 remain.
  const rimPlaces = 32;
  return [
    ...stageArenaPillars.map(({ x, z }) => ({ type: pillar, x, y: 0, z })),
    {
      ...at(landmark, PI, EDGE + (landmark === 'prop_memorial_arch' ? -1 : 1)),
      // Twice as high as those around it.
      ...(landmark === 'prop_obsidian_spike' && { scale: 2.4 }),
    },
    ...range(rimPlaces)
      .filter((k) => Math.abs(k - rimPlaces / 2) > 1)
      .map((k) => at(rim[k % rim.length]!, (2 * PI * k) / rimPlaces, EDGE - 1.2)),
    ...range(land ? 56 : 20).map((k) => strewn(beyond[k % beyond.length]!, SHORE + 2, 54)),
    ...(litter ? range(22).map(() => strewn(litter, 18, 27)) : []),
  ];
}
