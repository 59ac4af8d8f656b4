import { BufferAttribute, type BufferGeometry } from 'three';
import { GOLD, matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, cylinder, hewn, sweptRoof, turned } from '#client/assets/fallback/solids';
import { lotusShape, peachShape, pineShape, tuftShape } from '#client/map/procedural/flora-shapes';
import { range } from '../modelling/shapes';

const { PI, sin, cos, min, max } = Math;

/** How deep the roots of a tree reach into the ground, in metres. */
const ROOTS_M = 0.5;
/** These trees are larger than those of the terrain, which stand beside them. */
const DETAIL = 3;

/**
 * Plants and lanterns that are drawn in large numbers: each is a single mesh, in metres. Those that sway have
 * a second pair of texture coordinates: how far a vertex moves, and when in a gust.
 */
export const PLANTS: Readonly<Record<string, () => BufferGeometry>> = {
  prop_xianxia_peach_tree: () => tree(peachShape(DETAIL), 1.3),
  prop_xianxia_jade_pine: () => tree(pineShape(DETAIL), 1.3),
  prop_xianxia_spirit_flowers: flowerCluster,
  prop_xianxia_river_lotus: () => lotusShape().scale(1.2, 1.2, 1.2),
  prop_xianxia_jade_lantern: jadeLantern,
};

function tree(shape: BufferGeometry, scale: number): BufferGeometry {
  const grown = shape.scale(scale, scale, scale).translate(0, ROOTS_M, 0);
  return swaying(grown, (height) => 0.8 * min(1, max(0, (height - 1.2) / 2.6)));
}

function swaying(geometry: BufferGeometry, flexAt: (height: number) => number): BufferGeometry {
  const { position } = geometry.attributes;
  const pairs = range(position!.count).flatMap((k) => {
    const [x, y, z] = [position!.getX(k), position!.getY(k), position!.getZ(k)];
    return [flexAt(y), 0.5 + 0.2 * sin(1.3 * x + 1.9 * z)];
  });
  return geometry.setAttribute('uv1', new BufferAttribute(new Float32Array(pairs), 2));
}

/** Seven glowing bells of different heights over a bed of blades. */
function flowerCluster(): BufferGeometry {
  const s = new FigureSculptor();
  s.add(
    tuftShape({ blades: 16, height: 0.34, width: 0.035, spread: 0.42, root: 0x2f6b44, tip: 0x8fd68a }),
    matte(0xffffff),
  );
  const colors = [0xffa6d6, 0xd9b6ff, 0xffe7a8, 0xa8e8ff];
  for (const k of range(7)) {
    const angle = 2.4 * k;
    const out = 0.13 * Math.sqrt(k) + 0.02 * k;
    const height = 0.5 - 0.045 * k;
    const [x, z] = [out * sin(angle), out * cos(angle)];
    s.add(cylinder(0.01, 0.016, height, 3), matte(0x4f9a5c), { at: [x, height / 2, z] });
    s.within({ at: [x, height, z], turn: [0.3 * cos(angle), 0, -0.3 * sin(angle)] }, () => {
      addPetals(s, 5, 0.115, { color: colors[k % 4]!, tilt: 0.5 });
      s.add(ball(0.035, 5, 3), matte(0xfff2b0), { at: [0, 0.035, 0] });
    });
  }
  return swaying(s.build(), (height) => 0.5 * min(1, max(0, height)));
}

export interface PetalLook {
  color: number;
  /** Angle between the petals and the horizontal, in radians. */
  tilt: number;
  under?: number;
  turn?: number;
}

/** A ring of petals about the origin, each `length` long. */
export function addPetals(s: FigureSculptor, count: number, length: number, look: PetalLook): void {
  for (const k of range(count)) {
    const angle = (2 * PI * k) / count + (look.turn ?? 0);
    s.within({ turn: [0, angle, 0] }, () =>
      s.within({ turn: [-look.tilt, 0, 0] }, () =>
        s.add(
          ball(length / 2, 4, 3),
          { ...matte(look.color), under: look.under ?? look.color },
          {
            at: [0, 0, length / 2],
            scale: [0.62, 0.16, 1],
          },
        ),
      ),
    );
  }
}

/** The bowl is open at the top, where the fire burns. */
function jadeLantern(): BufferGeometry {
  const s = new FigureSculptor();
  const jade = { ...matte(0xb9e3cd, 0.42), under: 0x5c8f7c };
  const stone = { ...matte(0xe4e2d4, 0.6), under: 0x8c9490 };
  const profile = [
    [0.46, 0],
    [0.44, 0.12],
    [0.3, 0.2],
    [0.17, 0.34],
    [0.15, 0.62],
    [0.3, 0.74],
    [0.34, 0.8],
    [0, 0.81],
  ] as const;
  s.add(hewn(turned(profile, 8)), stone);
  for (const k of range(6)) {
    const angle = (2 * PI * k) / 6;
    const post: Triple = [0.27 * sin(angle), 1, 0.27 * cos(angle)];
    s.add(cylinder(0.035, 0.04, 0.4, 5), jade, { at: post });
  }
  s.add(cylinder(0.17, 0.19, 0.38, 6), matte(0xffd08a), { at: [0, 1, 0] });
  const roof = { sides: 6, innerRadius: 0.26, outerRadius: 0.56, height: 0.2, lift: 0.12 };
  s.add(sweptRoof(roof), jade, { at: [0, 1.2, 0] });
  const bowl = [
    [0.16, 1.36],
    [0.3, 1.46],
    [0.34, 1.58],
    [0.28, 1.58],
    [0.1, 1.5],
    [0, 1.5],
  ] as const;
  s.add(turned(bowl, 10), GOLD);
  return s.build();
}
