import { BufferAttribute, BufferGeometry, CircleGeometry, Color, Vector3 } from 'three';
import { blend, glowing, matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, boulder, cylinder, sweptRoof, tube } from '#client/assets/fallback/solids';
import { randomAt } from '#client/assets/tiling-noise';

/** The plants and stones of the map, in about their natural size, with the foot at the origin. */

/** A wind-bent pine with needles in flat layers. */
export function pineShape(detail: number): BufferGeometry {
  const s = new FigureSculptor();
  const trunk = [
    [0, -0.2, 0],
    [0.12, 0.8, 0.04],
    [-0.16, 1.6, 0],
    [0.06, 2.4, -0.04],
  ] as const;
  s.add(
    tube(trunk, 0.13, (t) => 1.2 - 0.7 * t, { along: 6, around: 5, isOpen: true }),
    matte(0x7a5238),
  );
  addCrowns(s, detail, { light: 0x6fb56a, dark: 0x1d5a4a, flatness: 0.34, leaf: [0.32, 0.085] }, [
    [[0.6, 1.25, 0.2], 0.66],
    [[-0.66, 1.62, -0.1], 0.74],
    [[0.34, 2.05, -0.4], 0.64],
    [[-0.05, 2.52, 0.08], 0.76],
  ]);
  return s.build();
}

/** A peach tree in bloom. */
export function peachShape(detail: number): BufferGeometry {
  return broadTree(detail, { light: 0xffc4d6, dark: 0xc45a86, flatness: 0.72, leaf: [0.25, 0.075] });
}

/** A maple in autumn colours. */
export function mapleShape(detail: number): BufferGeometry {
  return broadTree(detail, { light: 0xff9a3c, dark: 0xa8281c, flatness: 0.7, leaf: [0.3, 0.08] });
}

function broadTree(detail: number, look: CrownLook): BufferGeometry {
  const s = new FigureSculptor();
  const trunk = [
    [0, -0.2, 0],
    [-0.08, 0.6, 0.05],
    [0.1, 1.2, 0],
  ] as const;
  s.add(
    tube(trunk, 0.12, (t) => 1.2 - 0.5 * t, { along: 5, around: 5, isOpen: true }),
    matte(0x5a3f36),
  );
  addCrowns(s, detail, look, [
    [[0.45, 1.5, 0.15], 0.56],
    [[-0.45, 1.62, -0.1], 0.6],
    [[0.05, 1.98, -0.15], 0.62],
    [[0, 1.55, 0.48], 0.44],
  ]);
  return s.build();
}

/** A rounded shrub for cliff tops. */
export function shrubShape(detail: number): BufferGeometry {
  const s = new FigureSculptor();
  addCrowns(s, detail, { light: 0x9cc85c, dark: 0x2f6f3f, flatness: 0.78, leaf: [0.17, 0.055] }, [
    [[0, 0.26, 0], 0.42],
    [[0.34, 0.18, 0.12], 0.3],
    [[-0.26, 0.16, 0.22], 0.28],
  ]);
  return s.build();
}

export function rockShape(): BufferGeometry {
  const s = new FigureSculptor();
  const stone = matte(0x8f948e);
  s.add(boulder(0.45), stone, { at: [0, 0.16, 0], scale: [1.1, 0.8, 0.9], turn: [0.3, 0.4, 0.1] });
  s.add(boulder(0.27), matte(0x7c837f), { at: [0.42, 0.08, 0.2], turn: [0.1, 1, 0.4] });
  s.add(boulder(0.2), stone, { at: [-0.32, 0.06, 0.3], turn: [1, 0.2, 0.4] });
  return s.build();
}

/** A stone lantern with a lit chamber under its roof. */
export function lanternShape(): BufferGeometry {
  const s = new FigureSculptor();
  const stone = matte(0xb9bdb4);
  s.add(cylinder(0.24, 0.3, 0.16, 6), stone, { at: [0, 0.08, 0] });
  s.add(cylinder(0.09, 0.12, 0.8, 6), stone, { at: [0, 0.5, 0] });
  s.add(cylinder(0.24, 0.14, 0.14, 6), stone, { at: [0, 0.95, 0] });
  s.add(cylinder(0.22, 0.2, 0.28, 6), glowing(0xffc46a, 1.8), { at: [0, 1.14, 0] });
  const roof = { sides: 6, innerRadius: 0.03, outerRadius: 0.32, height: 0.18, lift: 0.12 };
  s.add(sweptRoof(roof), matte(0x6d7c78), { at: [0, 1.26, 0] });
  s.add(boulder(0.07), stone, { at: [0, 1.48, 0] });
  return s.build();
}

/** Floating leaves, notched and with a paler heart, and a lotus on the larger one. */
export function lotusShape(): BufferGeometry {
  const s = new FigureSculptor();
  for (const [x, z, radius, notch, rim, heart] of [
    [0, 0, 0.42, 4.4, 0x2c7a4f, 0x469a64],
    [0.58, 0.24, 0.28, 0.6, 0x3a8c58, 0x60b078],
  ] as const) {
    for (const [share, y, tint] of [
      [1, 0.02, rim],
      [0.8, 0.032, heart],
    ] as const) {
      const leaf = new CircleGeometry(share * radius, 13, notch, Math.PI * 2 - 0.5).rotateX(-Math.PI / 2);
      s.add(leaf, matte(tint, 0.5), { at: [x, y, z] });
    }
  }
  for (let k = 0; k < 6; k += 1) {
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
  /** Half the width of a blade where it is widest. */
  width: number;
  /** Distance of the blades from the centre. */
  spread: number;
  root: number;
  tip: number;
  /** The colour of the flowers on some blades. */
  flower?: number;
}

/**
 * A tuft of blades with one triangle each, which grows out of the ground as a point, or its root would look
 * like a cutting. All normals point up, so that it is lit like the ground.
 */
export function tuftShape(look: BladeLook): BufferGeometry {
  const positions: number[] = [];
  const colors: number[] = [];
  const root = new Color(look.root);
  const tip = new Color(look.tip);
  const numbers: number[] = [];
  let number = 0;
  const push = (x: number, y: number, z: number, color: Color) => {
    positions.push(x, y, z);
    colors.push(color.r, color.g, color.b);
    numbers.push(number, y / look.height);
  };
  for (let blade = 0; blade < look.blades; blade += 1) {
    number = (blade + 0.5) / look.blades;
    const angle = blade * 2.4;
    const out = look.spread * Math.sqrt((blade + 0.5) / look.blades);
    const x = Math.cos(angle) * out;
    const z = Math.sin(angle) * out;
    const turn = randomAt(31, blade) * Math.PI;
    const dx = Math.cos(turn) * 2 * look.width;
    const dz = Math.sin(turn) * 2 * look.width;
    const height = look.height * (0.65 + 0.35 * randomAt(32, blade));
    const lean = look.height * 0.35;
    const tipX = x + Math.cos(angle) * lean * randomAt(33, blade);
    const tipZ = z + Math.sin(angle) * lean * randomAt(33, blade);
    push(x, 0, z, root);
    push(x + dx, 0.3 * height, z + dz, root);
    push(tipX, height, tipZ, tip);
    if (look.flower === undefined || blade % 2 === 1) continue;
    const bloom = new Color(look.flower);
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
  for (let i = 1; i < normals.length; i += 3) normals[i] = 1;
  geometry.setAttribute('normal', new BufferAttribute(normals, 3));
  // All corners of a blade need the same number, so that it moves as a whole.
  geometry.setAttribute('uv', new BufferAttribute(new Float32Array(numbers), 2));
  return geometry;
}

export interface CrownLook {
  light: number;
  dark: number;
  /** Height of a crown as a share of its width. */
  flatness: number;
  /** Length and half width of a leaf in metres. */
  leaf: readonly [length: number, halfWidth: number];
}

interface CrownDetail {
  /** Factor for the size of the leaves. */
  leaf: number;
  /** How many times the leaves cover the crown. */
  cover: number;
  /** How far down they grow; the underside is never visible. */
  depth: number;
  /** How much they stand off the crown. */
  lift: number;
  /** How much the core resembles the leaves. With fewer leaves there are gaps, so it must be closer to them. */
  likeness: number;
  core: readonly [size: number, columns: number, rows: number];
}

/** From distant trees to those that are shown larger than life, where leaves of the usual size would be too large. */
const CROWN_DETAILS: readonly CrownDetail[] = [
  { leaf: 2.4, cover: 6, depth: 1.45, lift: 0.5, likeness: 0.42, core: [0.9, 6, 4] },
  { leaf: 1, cover: 6, depth: 1.45, lift: 0.5, likeness: 0.42, core: [0.86, 8, 6] },
  { leaf: 1, cover: 9.5, depth: 1.45, lift: 0.5, likeness: 0.12, core: [0.86, 8, 6] },
  { leaf: 0.8, cover: 6.2, depth: 1.12, lift: 0.16, likeness: 0.16, core: [0.84, 6, 4] },
];

type Crown = readonly [at: Triple, radius: number];

interface CrownStyle {
  look: CrownLook;
  detail: CrownDetail;
}

/** Rounded crowns of separate leaves over a dark core. */
export function addCrowns(s: FigureSculptor, level: number, look: CrownLook, crowns: readonly Crown[]): void {
  const detail = CROWN_DETAILS[level]!;
  const [size, columns, rows] = detail.core;
  const heart = matte(blend(look.dark, look.light, detail.likeness), 0.95);
  const leaves = { ...matte(look.light, 0.85), under: look.dark };
  for (const [index, [at, radius]] of crowns.entries()) {
    s.add(ball(radius * size, columns, rows), heart, { at, scale: [1, look.flatness, 1] });
    s.add(leafCloud(crowns, index, { look, detail }), leaves, { at });
  }
}

/** Whether a leaf lies wholly inside the core of a crown, where nobody sees it. */
function isCovered({ x, y, z }: Vector3, crowns: readonly Crown[], { look, detail }: CrownStyle): boolean {
  return crowns.some(([at, radius]) => {
    const depth = 0.9 * detail.core[0] * radius - 0.6 * detail.leaf * look.leaf[0];
    return depth > 0 && Math.hypot(x - at[0], (y - at[1]) / look.flatness, z - at[2]) < depth;
  });
}

/** Leaves that overlap like shingles on a flattened sphere. Each is lighter toward its tip. */
function leafCloud(crowns: readonly Crown[], index: number, style: CrownStyle): BufferGeometry {
  const [at, radius] = crowns[index]!;
  const { look, detail } = style;
  const { leaf: leafSize, flatness } = look;
  const seed = 40 + index;
  const [length, halfWidth] = [leafSize[0] * detail.leaf, leafSize[1] * detail.leaf];
  // As many leaves as needed to cover the crown, depending on their size.
  const area = (radius * radius * Math.max(0.55, flatness)) / (length * halfWidth);
  const count = Math.round(detail.cover * area);
  const positions: number[] = [];
  const normals: number[] = [];
  const colors: number[] = [];
  const outward = new Vector3();
  const along = new Vector3();
  const across = new Vector3();
  const corner = new Vector3();
  const middle = new Vector3(...at);
  for (let leaf = 0; leaf < count; leaf += 1) {
    // Distributes the leaves evenly over the sphere.
    const up = 1 - (detail.depth * (leaf + 0.5)) / count;
    const turn = leaf * 2.39996;
    const flat = Math.sqrt(Math.max(0, 1 - up * up));
    outward.set(Math.cos(turn) * flat, up, Math.sin(turn) * flat);
    const roll = randomAt(seed, leaf * 3);
    const reach = radius * (0.84 + 0.22 * roll);
    corner.set(outward.x * reach, outward.y * reach * flatness, outward.z * reach);
    if (isCovered(corner.add(middle), crowns, style)) continue;
    // Leaves point downhill, slightly turned.
    along.set(outward.x * up, -flat, outward.z * up).addScaledVector(outward, detail.lift + 0.5 * roll);
    along.x += 0.9 * (randomAt(seed, leaf * 3 + 1) - 0.5);
    along.z += 0.9 * (randomAt(seed, leaf * 3 + 2) - 0.5);
    along.normalize();
    across.crossVectors(along, outward).normalize();
    const size = 0.75 + 0.5 * randomAt(seed + 1, leaf);
    const light = 0.78 + 0.34 * randomAt(seed + 2, leaf);
    for (const [forward, side, shade] of LEAF) {
      corner.set(outward.x * reach, outward.y * reach * flatness, outward.z * reach);
      corner.addScaledVector(along, forward * length * size);
      corner.addScaledVector(across, side * halfWidth * size);
      positions.push(corner.x, corner.y, corner.z);
      normals.push(outward.x, outward.y + 0.35, outward.z);
      colors.push(light * shade, light * shade, light * shade);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.setAttribute('normal', new BufferAttribute(new Float32Array(normals), 3));
  geometry.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
  return geometry;
}

/** Two triangles. For each corner: position along the leaf, position across it, and brightness. */
const LEAF = [
  [-0.4, 0, 0.62],
  [0.1, 1, 0.95],
  [0.1, -1, 0.95],
  [0.1, 1, 0.95],
  [0.6, 0, 1.25],
  [0.1, -1, 0.95],
] as const;
