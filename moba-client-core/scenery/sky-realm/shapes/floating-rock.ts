/*
 * Shapes floating rocks from stacked rings that are roughened by noise and shifted toward one
 * side. The rings are joined into a surface, two hanging spikes are added, and the indexes are
 * reordered so that rock and grass form two draw groups. Another function can cut one of these
 * groups out as a geometry of its own. The variant with a pinnacle puts a deformed cone on such a
 * rock. The same seed gives the same direction of lean and the same outline.
 */
import { BufferAttribute, BufferGeometry, Color, ConeGeometry, Vector3 } from 'three';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { placedAt } from '#client/scenery/sky-realm/shapes/piece-table';
import { buildRingSurface, type SurfacePoint } from '#client/scenery/sky-realm/shapes/ring-surface';
import {
  blend,
  type CliffStyle,
  rockColoursOf,
  WARM_ROCK,
} from '#client/scenery/sky-realm/shapes/rock-colours';
import { seededHash01, smoothNoise2D } from '#client/scenery/sky-realm/shapes/rock-noise';
import { clamp01 } from '#core/kernel/geometry';

/**
 * Radius as a share of the rock's radius, height as a share of its depth, roughness, and how far it is
 * shifted sideways.
 */
interface PeakRing {
  radius: number;
  height: number;
  noise: number;
  lean: number;
}

/**
 * Both kinds of top need exactly two grassy rings followed by the rim, because the number of
 * summit faces is computed from that.
 */
const POINTED_TOP: readonly PeakRing[] = [
  { radius: 0.36, height: 0.08, noise: 0.12, lean: 0 },
  { radius: 0.88, height: 0.02, noise: 0.16, lean: 0 },
  { radius: 1.04, height: -0.05, noise: 0.2, lean: 0.03 },
];
const PLATEAU_TOP: readonly PeakRing[] = [
  { radius: 0.36, height: 0, noise: 0.02, lean: 0 },
  { radius: 0.96, height: -0.005, noise: 0.035, lean: 0 },
  { radius: 1.04, height: -0.05, noise: 0.06, lean: 0.03 },
];
/**
 * From the rim down toward the tip. The shift grows with the depth, so the rock bends instead of
 * standing tilted.
 */
const FLANKS: readonly PeakRing[] = [
  { radius: 0.96, height: -0.16, noise: 0.22, lean: 0.05 },
  { radius: 0.82, height: -0.3, noise: 0.24, lean: 0.08 },
  { radius: 0.64, height: -0.48, noise: 0.26, lean: 0.11 },
  { radius: 0.44, height: -0.66, noise: 0.24, lean: 0.14 },
  { radius: 0.24, height: -0.84, noise: 0.2, lean: 0.16 },
  { radius: 0.08, height: -0.96, noise: 0.14, lean: 0.18 },
];
/** Number of rings that are covered with grass. */
const SUMMIT_RINGS = 2;

/**
 * A floating rock with its top at the origin. Draw group 0 is bare rock and group 1 the grassy top. A single
 * material draws both.
 */
export function createFloatingPeakGeo(
  seed: number,
  radius: number,
  depth: number,
  warmth = 0,
  isPlateau = false,
  style: CliffStyle = 'qinglv',
): BufferGeometry {
  const segments = isPlateau ? 48 : 36;
  const leanAngle = 2 * Math.PI * seededHash01(seed, 19.3);
  const lean = new Vector3(Math.cos(leanAngle), 0, Math.sin(leanAngle));
  const colourAt = peakColours(depth, style === 'slate_cracked' ? 0 : warmth, style);
  // A whole number, so that the texture meets itself where the circle closes. For a radius of 34
  // and a divisor of 28, the result is 213.6 / 28 = 7.6, rounded to 8.
  const wraps = Math.max(2, Math.round((2 * Math.PI * radius) / (style === 'slate_cracked' ? 24 : 28)));

  const rings = [...(isPlateau ? PLATEAU_TOP : POINTED_TOP), ...FLANKS].map((ring, e) =>
    Array.from({ length: segments + 1 }, (_, c): SurfacePoint => {
      // The last column repeats the angle of the first one exactly, so the surface closes. It is
      // still a separate point, because its texture coordinate is `wraps` and not 0.
      const angle = (2 * Math.PI * (c % segments)) / segments;
      const cos = Math.cos(angle);
      const sin = Math.sin(angle);
      // Sampled along a circle in the noise plane, so the end of a ring continues its beginning
      // without a jump.
      const bump =
        smoothNoise2D(2.1 * cos + 3.1 * seed + 0.37 * e, 2.1 * sin - 1.9 * seed + 0.41 * e, 3) - 0.5;
      // Adds at most 0.09 on a plateau and 0.22 on a pointed rock, where the absolute values also
      // make sharp creases.
      const ridges = isPlateau
        ? (0.5 + 0.5 * Math.sin(3 * angle + 1.7 * seed)) * 0.055 +
          (0.5 + 0.5 * Math.cos(2 * angle - 2.3 * seed)) * 0.035
        : Math.abs(Math.sin(3 * angle + 1.7 * seed)) * 0.14 +
          Math.abs(Math.cos(5 * angle - 2.3 * seed)) * 0.08;
      const share = ring.radius * ((isPlateau ? 0.93 : 0.84) + ridges + bump * 2 * ring.noise);
      // Keeps the narrow rings open. With a radius of 2.8, the lowest ring would be only about 0.2
      // wide and is raised to 0.35.
      const out = Math.max(0.35, radius * share);
      const isSummit = e < SUMMIT_RINGS;
      // A plateau gets no jitter on its grassy rings, so the ground there stays even.
      const jitter = isSummit ? (isPlateau ? 0 : bump * 0.06 * radius) : bump * 0.05 * depth;
      const at = new Vector3(out * cos, ring.height * depth + jitter, out * sin);
      // Must come before the texture coordinates and the colour are read from `at`. Grass is
      // mapped from above by x and z, and rock by the way around and the height.
      at.addScaledVector(lean, radius * ring.lean);
      return {
        at,
        uv: isSummit ? [0.06 * at.x, 0.06 * at.z] : [(c / segments) * wraps, 0.055 * at.y],
        colour: colourAt(at.y, isSummit),
      };
    }),
  );
  const top = isPlateau ? 0 : 0.09 * depth;
  const summit: SurfacePoint = { at: new Vector3(0, top, 0), uv: [0, 0], colour: colourAt(top, true) };
  // A little further along the lean than the lowest ring, which is shifted by 0.18. The clone
  // matters, because these vector methods change the object itself.
  const tip: SurfacePoint = {
    at: lean
      .clone()
      .multiplyScalar(0.2 * radius)
      .setY(-depth),
    uv: [0, -0.055 * depth],
    colour: colourAt(-depth, false),
  };

  const rock = new PieceList(true);
  // Has to be the first piece in the list. `withSummitLast` takes the summit faces from the start
  // of the index.
  rock.add(buildRingSurface(rings, { summit, tip }));
  const { fang, warmFang } = rockColoursOf(style);
  const fangTint = new Color(warmth > 0.3 ? warmFang : fang);
  for (const k of [0, 1]) {
    const angle = leanAngle + (k === 0 ? 1.85 : -1.95) + 0.6 * seededHash01(seed, 7.1 * k);
    // A cone points up, so half a turn makes it hang. The first spike covers 0.15 to 0.61 of the
    // depth and the second 0.2 to 0.8.
    const spike = new ConeGeometry(radius * (0.28 + 0.08 * k), depth * (0.46 + 0.14 * k), 10).rotateX(
      Math.PI,
    );
    const out = 0.54 * radius;
    const place = placedAt(out * Math.cos(angle), -depth * (0.38 + 0.12 * k), out * Math.sin(angle));
    rock.add(spike, place, fangTint);
  }
  // The faces in the middle of the top, and the ring around them.
  return withSummitLast(rock.build(), segments * (3 + 6));
}

function peakColours(depth: number, warmth: number, style: CliffStyle) {
  const { grassDark, grassLight, high, middle, low } = rockColoursOf(style);
  return (y: number, isSummit: boolean): Color => {
    // 0 at the tip and 1 at 0.12 of the depth above the origin. The level of a plateau, y = 0,
    // gives 1 / 1.12 = 0.89.
    const h = clamp01((y + depth) / (1.12 * depth));
    if (isSummit) {
      return blend(grassDark, grassLight, clamp01(1.1 * h)).lerp(new Color(WARM_ROCK.high), 0.65 * warmth);
    }
    // Both halves reach `middle` at 0.6, so the colours meet without an edge.
    const stone = h > 0.6 ? blend(middle, high, (h - 0.6) / 0.4) : blend(low, middle, h / 0.6);
    return stone.lerp(new Color(h > 0.55 ? WARM_ROCK.high : WARM_ROCK.low), 0.52 * warmth);
  };
}

/**
 * Moves the first `summitIndexes` entries to the end and changes the given geometry. With 48
 * segments, the fan in the middle takes 48 * 3 indexes and the ring around it 48 * 6, together
 * 432. The groups must describe the new order, rock first.
 */
function withSummitLast(geometry: BufferGeometry, summitIndexes: number): BufferGeometry {
  const faces = geometry.index!.array as Uint32Array;
  const reordered = new Uint32Array(faces.length);
  const rockIndexes = faces.length - summitIndexes;
  reordered.set(faces.subarray(summitIndexes));
  reordered.set(faces.subarray(0, summitIndexes), rockIndexes);
  geometry.setIndex(new BufferAttribute(reordered, 1));
  geometry.addGroup(0, rockIndexes, 0);
  geometry.addGroup(rockIndexes, summitIndexes, 1);
  return geometry;
}

/** Returns one draw group as a separate geometry. */
export function drawGroupOf({ attributes, index, groups }: BufferGeometry, group: number): BufferGeometry {
  // A group that doesn't exist makes this line throw.
  const { start, count } = groups[group]!;
  const newIndexOf = new Map<number, number>();
  const faces = new Uint32Array(count);
  for (let k = 0; k < count; k += 1) {
    const vertex = index!.getX(start + k);
    // Numbers the vertices in the order of their first use: 7, 9, 7 becomes 0, 1, 0. Vertices of
    // other groups are left out.
    if (!newIndexOf.has(vertex)) newIndexOf.set(vertex, newIndexOf.size);
    faces[k] = newIndexOf.get(vertex)!;
  }
  const part = new BufferGeometry().setIndex(new BufferAttribute(faces, 1));
  for (const [name, { array, itemSize }] of Object.entries(attributes)) {
    const chosen = new Float32Array(newIndexOf.size * itemSize);
    for (const [from, to] of newIndexOf) {
      for (let c = 0; c < itemSize; c += 1) chosen[to * itemSize + c] = array[from * itemSize + c]!;
    }
    part.setAttribute(name, new BufferAttribute(chosen, itemSize));
  }
  return part;
}

interface SpirePeak {
  seed: number;
  radius: number;
  spireHeight: number;
  depth: number;
  style: CliffStyle;
}

/** A floating rock with a pinnacle on top, for a single material. */
export function createFloatingSpirePeakGeo(spec: SpirePeak): BufferGeometry {
  const { seed, radius, spireHeight, depth, style } = spec;
  const needle = new ConeGeometry(0.88 * radius, spireHeight, 9, 4);
  const { position } = needle.attributes;
  const colours = new Float32Array(position!.count * 3);
  for (let k = 0; k < position!.count; k += 1) {
    const [x, y, z] = [position!.getX(k), position!.getY(k), position!.getZ(k)];
    // 0 at the base and 1 at the tip, because a cone is centred on its height.
    const up = clamp01((y + spireHeight / 2) / spireHeight);
    const angle = Math.atan2(z, x);
    // Depends on the angle, not on the vertex number, so the doubled vertices at the seam move
    // together and the cone stays closed.
    const lobes =
      1 + 0.18 * Math.sin(3 * angle + seed) * (1 - 0.45 * up) + 0.11 * Math.cos(5 * angle - 1.7 * seed);
    // Lifts the cone by slightly less than half its height. The base ends up 0.02 of the height
    // below the origin and is hidden in the rock.
    position!.setXYZ(k, lobes * x, y + 0.48 * spireHeight, lobes * z);
    // The bands must be sorted by `to`, and the last one must reach 1. Without a matching band,
    // this line would throw.
    const { from, to, low, high } = rockColoursOf(style).spire.find((band) => up <= band.to)!;
    blend(low, high, (up - from) / (to - from)).toArray(colours, k * 3);
  }
  needle.setAttribute('color', new BufferAttribute(colours, 3));
  // Only after the loop, because the normals depend on the moved vertices.
  needle.computeVertexNormals();
  const rock = new PieceList(true);
  rock.add(createFloatingPeakGeo(seed, radius, depth, 0, false, style));
  rock.add(needle);
  return rock.build();
}
