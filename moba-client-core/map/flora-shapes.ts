/*
 * Builds small plants and stones as single geometries from code, without model files. Most shapes
 * add coloured solids to a FigureSculptor and take its merged result. Leafy ones share one helper
 * that dents and flattens a boulder and then rounds its normals. Grass tufts skip the sculptor and
 * write their triangles straight into buffers.
 */
import { BufferAttribute, BufferGeometry, Color } from 'three';
import { glowing, matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import { boulder, cylinder, sweptRoof, tube } from '#client/assets/fallback/solids';
import { randomAt } from '#client/assets/tiling-noise';

/** Plants and stones of the map, each about its natural size and standing on its origin. */

/** A wind-bent pine whose needles lie in flat clouds. */
export function pineShape(detail: number): BufferGeometry {
  const s = new FigureSculptor();
  // The trunk begins 0.2 below the origin, so its foot stays covered where the ground is slightly
  // uneven.
  const trunk = [
    [0, -0.2, 0],
    [0.1, 0.8, 0.04],
    [-0.12, 1.6, 0],
    [0.06, 2.4, -0.04],
  ] as const;
  // The thickness factor falls from 1.2 at t = 0 to 0.5 at t = 1.
  s.add(
    tube(trunk, 0.13, (t) => 1.2 - 0.7 * t, { along: 6, around: 5 }),
    matte(0x6a4c38),
  );
  const pads: readonly (readonly [Triple, number])[] = [
    [[0.55, 1.25, 0.2], 0.62],
    [[-0.6, 1.62, -0.1], 0.7],
    [[0.3, 2.05, -0.35], 0.62],
    [[-0.05, 2.5, 0.05], 0.72],
  ];
  // The index serves as seed, so pads of equal radius, such as the first and third, still get
  // different bumps.
  for (const [index, [at, radius]] of pads.entries()) {
    addLeafCloud(s, at, radius, { light: 0x5fae6e, dark: 0x1f5f4a, flatness: 0.36, seed: index, detail });
  }
  return s.build();
}

/** A peach tree in bloom. */
export function peachShape(detail: number): BufferGeometry {
  const s = new FigureSculptor();
  const trunk = [
    [0, -0.2, 0],
    [-0.08, 0.6, 0.05],
    [0.1, 1.2, 0],
  ] as const;
  s.add(
    tube(trunk, 0.12, (t) => 1.2 - 0.5 * t, { along: 5, around: 5 }),
    matte(0x4f3a34),
  );
  const crowns: readonly (readonly [Triple, number])[] = [
    [[0.42, 1.5, 0.15], 0.55],
    [[-0.42, 1.62, -0.1], 0.58],
    [[0.05, 1.95, -0.15], 0.6],
    [[0, 1.55, 0.45], 0.42],
  ];
  // Seeds start at 10 here and at 20 for the shrub, which keeps their bumps different from the
  // pine's.
  for (const [index, [at, radius]] of crowns.entries()) {
    addLeafCloud(s, at, radius, {
      light: 0xffc9d8,
      dark: 0xc9628a,
      flatness: 0.72,
      seed: 10 + index,
      detail,
    });
  }
  return s.build();
}

/** A rounded shrub for the tops of cliffs. */
export function shrubShape(): BufferGeometry {
  const s = new FigureSculptor();
  const crowns: readonly (readonly [Triple, number])[] = [
    [[0, 0.28, 0], 0.42],
    [[0.34, 0.2, 0.12], 0.3],
    [[-0.26, 0.18, 0.22], 0.28],
  ];
  // Without a detail parameter, the shrub has the same number of faces wherever it is used.
  for (const [index, [at, radius]] of crowns.entries()) {
    addLeafCloud(s, at, radius, {
      light: 0x86b45c,
      dark: 0x2f6a41,
      flatness: 0.78,
      seed: 20 + index,
      detail: 1,
    });
  }
  return s.build();
}

export function rockShape(): BufferGeometry {
  const s = new FigureSculptor();
  const stone = matte(0x8f948e);
  // The three stones differ in size and turn, so the shared basic shape is hard to notice.
  s.add(boulder(0.45), stone, { at: [0, 0.16, 0], scale: [1.1, 0.8, 0.9], turn: [0.3, 0.4, 0.1] });
  s.add(boulder(0.27), matte(0x7c837f), { at: [0.42, 0.08, 0.2], turn: [0.1, 1, 0.4] });
  s.add(boulder(0.2), stone, { at: [-0.32, 0.06, 0.3], turn: [1, 0.2, 0.4] });
  return s.build();
}

/** A stone lantern with a lit chamber under its roof. */
export function lanternShape(): BufferGeometry {
  const s = new FigureSculptor();
  const stone = matte(0xb9bdb4);
  // The parts overlap slightly to leave no gaps. Measured about their middles, the foot spans 0 to
  // 0.16, the post 0.1 to 0.9, the bowl 0.88 to 1.02 and the chamber 1.0 to 1.28, with the roof
  // set at 1.26.
  s.add(cylinder(0.24, 0.3, 0.16, 6), stone, { at: [0, 0.08, 0] });
  s.add(cylinder(0.09, 0.12, 0.8, 6), stone, { at: [0, 0.5, 0] });
  s.add(cylinder(0.24, 0.14, 0.14, 6), stone, { at: [0, 0.95, 0] });
  s.add(cylinder(0.22, 0.2, 0.28, 6), glowing(0xffc46a, 1.8), { at: [0, 1.14, 0] });
  const roof = { sides: 6, innerRadius: 0.03, outerRadius: 0.32, height: 0.18, lift: 0.12 };
  s.add(sweptRoof(roof), matte(0x6d7c78), { at: [0, 1.26, 0] });
  s.add(boulder(0.07), stone, { at: [0, 1.48, 0] });
  return s.build();
}

/** A floating leaf with a lotus on it. */
export function lotusShape(): BufferGeometry {
  const s = new FigureSculptor();
  const leaf = matte(0x3f8f62, 0.5);
  s.add(cylinder(0.42, 0.4, 0.03, 10), leaf, { at: [0, 0.015, 0] });
  s.add(cylinder(0.28, 0.26, 0.03, 9), matte(0x57a873, 0.5), { at: [0.58, 0.012, 0.24] });
  for (let k = 0; k < 6; k += 1) {
    // Six petals stand 60 degrees apart on a circle of radius 0.08. The turn uses the same angle,
    // so that each leans outwards: for k = 0 the petal sits at z = 0.08 and tilts by 0.8 about the
    // x axis.
    const angle = (k / 6) * Math.PI * 2;
    const at = [Math.sin(angle) * 0.08, 0.11, Math.cos(angle) * 0.08] as const;
    const petal = {
      at,
      turn: [Math.cos(angle) * 0.8, 0, -Math.sin(angle) * 0.8],
      scale: [0.5, 1.4, 0.5],
    } as const;
    s.add(boulder(0.08), matte(0xffb3cf), petal);
  }
  return s.build();
}

export interface BladeLook {
  blades: number;
  height: number;
  /** Half the width of a blade at its foot. */
  width: number;
  /** How far the blades stand from the middle. */
  spread: number;
  /**
   * Colours at the foot and the tip of a blade; vertex colours blend between them.
   */
  root: number;
  tip: number;
  /** Colour of a flower head on some blades. */
  flower?: number;
}

/** A tuft of single-triangle blades; all normals point up, so that it is lit like the ground. */
export function tuftShape(look: BladeLook): BufferGeometry {
  const positions: number[] = [];
  const colors: number[] = [];
  const root = new Color(look.root);
  const tip = new Color(look.tip);
  // Keeps both arrays in step, one colour for each corner. There is no index, so three calls make
  // a triangle.
  const push = (x: number, y: number, z: number, color: Color) => {
    positions.push(x, y, z);
    colors.push(color.r, color.g, color.b);
  };
  for (let blade = 0; blade < look.blades; blade += 1) {
    // Steps of 2.4 radians, nearly the golden angle, keep blades from lining up in rows.
    const angle = blade * 2.4;
    // The square root spreads the blades evenly over the area instead of crowding the middle. With
    // four blades the first stands at 0.35 of the spread and the last at 0.94.
    const out = look.spread * Math.sqrt((blade + 0.5) / look.blades);
    const x = Math.cos(angle) * out;
    const z = Math.sin(angle) * out;
    const turn = randomAt(31, blade) * Math.PI;
    const dx = Math.cos(turn) * look.width;
    const dz = Math.sin(turn) * look.width;
    // For random values from 0 to 1 a blade reaches between 65 and 100 percent of the full height.
    const height = look.height * (0.65 + 0.35 * randomAt(32, blade));
    const lean = look.height * 0.35;
    // Both lines pass the same arguments to randomAt, so one factor scales x and z and the blade
    // leans straight away from the middle.
    const tipX = x + Math.cos(angle) * lean * randomAt(33, blade);
    const tipZ = z + Math.sin(angle) * lean * randomAt(33, blade);
    push(x - dx, 0, z - dz, root);
    push(x + dx, 0, z + dz, root);
    push(tipX, height, tipZ, tip);
    // Flowers grow on even blades, so five blades carry three. Comparing with undefined lets the
    // colour 0, black, count as a flower.
    if (look.flower === undefined || blade % 2 === 1) continue;
    const bloom = new Color(look.flower);
    // Three triangles about 120 degrees apart form a shallow cup: their shared point lies 0.01
    // below the tip, their outer corners 0.02 above it.
    for (const quarter of [0, 2.1, 4.2]) {
      push(tipX, height - 0.01, tipZ, bloom);
      push(tipX + Math.cos(quarter) * 0.07, height + 0.02, tipZ + Math.sin(quarter) * 0.07, bloom);
      push(
        tipX + Math.cos(quarter + 1.4) * 0.07,
        height + 0.02,
        tipZ + Math.sin(quarter + 1.4) * 0.07,
        bloom,
      );
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
  const normals = new Float32Array(positions.length);
  // The array starts with zeros, so setting every third value from index 1 makes each normal (0,
  // 1, 0).
  for (let i = 1; i < normals.length; i += 3) normals[i] = 1;
  geometry.setAttribute('normal', new BufferAttribute(normals, 3));
  return geometry;
}

/** A lumpy cushion of leaves, lighter on top. */
function addLeafCloud(
  s: FigureSculptor,
  at: Triple,
  radius: number,
  look: { light: number; dark: number; flatness: number; seed: number; detail: number },
): void {
  const lump = boulder(radius, look.detail);
  const position = lump.getAttribute('position');
  for (let i = 0; i < position.count; i += 1) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // Equal corners of neighbouring faces move alike.
    const [u, v, w] = [x / radius, y / radius, z / radius];
    // The two waves change the radius by at most 23 percent, so a corner never crosses the centre.
    // The seed shifts just the first wave.
    const swell =
      1 + 0.16 * Math.sin(u * 4.1 + look.seed) * Math.cos(w * 3.7 + v * 3) + 0.07 * Math.sin(u * 9 + w * 8);
    // Only the height is flattened: a pine pad of radius 0.62 rises about 0.22 before swelling, as
    // its flatness is 0.36.
    position.setXYZ(i, x * swell, y * swell * look.flatness, z * swell);
  }
  // Must follow the loop, because the normals are derived from the moved corners.
  roundNormals(lump);
  s.add(lump, { ...matte(look.light, 0.85), under: look.dark }, { at });
}

/** Shades a lump like a soft cushion instead of showing its facets. */
function roundNormals(lump: BufferGeometry): void {
  const position = lump.getAttribute('position');
  const normal = lump.getAttribute('normal');
  for (let i = 0; i < position.count; i += 1) {
    // Stretching y by 1.6 makes the normals of a flattened lump point more up or down. They depend
    // on position alone, so corners that coincide get the same normal and the edges between faces
    // vanish.
    const [x, y, z] = [position.getX(i), position.getY(i) * 1.6, position.getZ(i)];
    // A corner exactly at the centre would have length 0; dividing by 1 instead avoids NaN.
    const length = Math.hypot(x, y, z) || 1;
    normal.setXYZ(i, x / length, y / length, z / length);
  }
}
