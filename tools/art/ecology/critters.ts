/*
 * Builds three small animated models and returns each as parts with clips. One function per
 * critter sculpts its pieces about their own origins, then part() names them and sets the pivot
 * where one is needed. Clips are sampled from functions of t, the share of the clip from 0 to 1,
 * which frames() lays out as flat numbers. A track finds its target by bone name, so the names of
 * parts and tracks have to change together.
 */
import { type BufferGeometry, Euler, Quaternion } from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, cylinder } from '#client/assets/fallback/solids';
import { partOf } from '../adventure/rigid-models';
import type { ModelClip, ModelMaterial, ModelPart } from '../files/glb-writer';
import { range } from '../modelling/shapes';
import { addPetals } from './plants';

interface Critter {
  parts: ModelPart[];
  clips: ModelClip[];
}

const { PI, sin, cos, min, max, abs } = Math;

/** Small animals and flowers, measured in metres and facing +z, whose parts move around their pivots. */
export const CRITTERS: Readonly<Record<string, () => Critter>> = {
  prop_spirit_flower: spiritFlower,
  critter_butterfly: butterfly,
  critter_rabbit: rabbit,
};

/** Opens, blooms for a while and withers in a single clip. The game sets the colour of the petals. */
function spiritFlower(): Critter {
  const leaves = sculpt((s) => {
    s.add(cylinder(0.018, 0.032, 0.4, 5), matte(0x4c9a5a), { at: [0, 0.2, 0] });
    addPetals(s, 6, 0.36, { color: 0x62b56a, under: 0x1e5a38, tilt: 0.3 });
    addPetals(s, 2, 0.2, { color: 0x7cc878, under: 0x2f7a48, tilt: 0.5, turn: 0.6 });
  });
  // Modelled about the origin and lifted by the pivot to 0.4, the top of the stem, so that scaling
  // and turning start from there.
  const petals = sculpt((s) => {
    addPetals(s, 6, 0.3, { color: 0xffffff, under: 0xd8c8d8, tilt: 0.25 });
    addPetals(s, 5, 0.2, { color: 0xffffff, under: 0xe8d8e0, tilt: 0.85, turn: 0.3 });
    s.add(ball(0.05, 6, 4), matte(0xfff6c8), { at: [0, 0.06, 0] });
  });
  // Size of the bloom: it grows from 0.35 to 1 in the first 16% of the clip, stays at 1 until 78%
  // and shrinks to 0.25, which it reaches at 0.78 + 0.75 * 0.22 = 0.945. The tracks derive height
  // and twist from it: at 0.35 the height is 0.74 and the turn 0.91 radians.
  const bloom = (t: number) => {
    if (t < 0.16) return 0.35 + (0.65 * t) / 0.16;
    return t < 0.78 ? 1 : max(0.25, 1 - (t - 0.78) / 0.22);
  };
  return {
    parts: [
      part('leaves', leaves, { name: 'leaves' }),
      part('bloom', petals, { name: 'Petal', emissive: '#a04878' }, [0, 0.4, 0]),
    ],
    clips: [
      {
        name: 'bloom',
        duration: 16,
        tracks: [
          scaleTrack('bloom', 48, (t) => [bloom(t), 0.6 + 0.4 * bloom(t), bloom(t)]),
          turnTrack('bloom', 48, (t) => [0, 1.4 * (1 - bloom(t)), 0]),
        ],
      },
    ],
  };
}

function butterfly(): Critter {
  const body = sculpt((s) => s.add(ball(0.03, 5, 4), matte(0x3a2c34), { scale: [1, 1, 5] }));
  // The side is 1 for the left wing at +x and -1 for the right. Both blades start at the origin,
  // so a turn about z hinges them at the body.
  const wing = (side: number) =>
    sculpt((s) => {
      for (const [length, width, turn] of [
        [0.34, 0.8, 0.45],
        [0.24, 0.85, -0.55],
      ] as const)
        s.within({ turn: [0, side * (PI / 2 - turn), 0] }, () =>
          s.add(ball(length / 2, 7, 4), matte(0xffffff), {
            at: [0, 0, length / 2],
            scale: [width, 0.05, 1],
          }),
        );
    });
  // Swings between -0.6 and 1.1 radians, so the wings rise further than they fall. The right wing
  // gets the negated angle, as a turn about z that lifts +x lowers -x.
  const beat = (t: number) => 0.25 + 0.85 * sin(2 * PI * t);
  const look = { name: 'Wing', emissive: '#a08850' };
  return {
    parts: [
      part('thorax', body, { name: 'thorax' }),
      part('wing_left', wing(1), look),
      part('wing_right', wing(-1), look),
    ],
    clips: [
      {
        name: 'flap',
        duration: 0.42,
        tracks: [
          turnTrack('wing_left', 12, (t) => [0, 0, beat(t)]),
          turnTrack('wing_right', 12, (t) => [0, 0, -beat(t)]),
        ],
      },
    ],
  };
}

function rabbit(): Critter {
  const fur = { ...matte(0xfbf8f0, 0.85), under: 0xc8bfb4 };
  const trunk = sculpt((s) => {
    s.add(ball(0.17, 9, 7), fur, { at: [0, 0.17, -0.06], scale: [0.95, 0.95, 1.2] });
    s.add(ball(0.13, 8, 6), fur, { at: [0, 0.19, 0.11], scale: [0.9, 0.95, 1] });
    s.add(ball(0.065, 6, 5), matte(0xffffff, 0.9), { at: [0, 0.2, -0.28] });
    for (const side of [-1, 1]) {
      s.add(ball(0.09, 6, 5), fur, { at: [0.11 * side, 0.1, -0.12], scale: [0.7, 1, 1.3] });
      s.add(ball(0.045, 5, 4), fur, { at: [0.08 * side, 0.035, 0.19], scale: [0.8, 0.8, 1.6] });
    }
  });
  const head = sculpt((s) => {
    s.add(ball(0.105, 9, 7), fur, { at: [0, 0.05, 0.04], scale: [0.92, 0.95, 1.1] });
    s.add(ball(0.018, 4, 3), matte(0xe88a9a), { at: [0, 0.05, 0.155] });
    for (const side of [-1, 1]) {
      s.add(ball(0.02, 5, 4), matte(0x2a1c22, 0.3), { at: [0.075 * side, 0.08, 0.1] });
      const ear = { at: [0.05 * side, 0.22, -0.03] as Triple, turn: [-0.25, 0, -0.18 * side] as Triple };
      s.add(ball(0.12, 6, 5), fur, { ...ear, scale: [0.3, 1, 0.16] });
      s.add(ball(0.09, 6, 5), matte(0xf0b0b4), {
        ...ear,
        at: [0.05 * side, 0.215, -0.012],
        scale: [0.22, 1, 0.1],
      });
    }
  });
  // A single arc, 0 at both ends and 1 in the middle, where the hop peaks at 0.2 m. Multiplied
  // with the cosine it pitches the body nose up by 0.16 radians at a quarter of the clip and down
  // by as much at three quarters.
  const leap = (t: number) => abs(sin(PI * t));
  return {
    parts: [part('trunk', trunk, { name: 'fur' }), part('head', head, { name: 'face' }, [0, 0.26, 0.15])],
    clips: [
      {
        name: 'idle',
        duration: 3.2,
        tracks: [
          turnTrack('head', 32, (t) => [
            0.35 * max(0, sin(2 * PI * t)) + 0.05 * sin(16 * PI * t),
            0.4 * min(0, sin(2 * PI * t)),
            0,
          ]),
          scaleTrack('trunk', 32, (t) => [1, 1 + 0.02 * sin(8 * PI * t), 1]),
        ],
      },
      {
        name: 'hop',
        duration: 0.44,
        tracks: [
          {
            bone: 'body',
            path: 'translation',
            values: frames(12, (t) => [0, 0.2 * leap(t), 0]),
          },
          turnTrack('body', 12, (t) => [-0.32 * cos(PI * t) * leap(t), 0, 0]),
          turnTrack('head', 12, (t) => [0.2 * cos(PI * t), 0, 0]),
        ],
      },
    ],
  };
}

function sculpt(work: (s: FigureSculptor) => void): BufferGeometry {
  const s = new FigureSculptor();
  work(s);
  return s.build();
}

/**
 * The name comes after the spread so that it wins over one set by partOf.
 */
function part(name: string, geometry: BufferGeometry, material: ModelMaterial, pivot?: Triple): ModelPart {
  return { ...partOf(geometry, material), name, pivot };
}

/**
 * Takes Euler angles in radians but stores quaternions, four numbers per frame in the order x, y,
 * z, w.
 */
function turnTrack(bone: string, count: number, turn: (t: number) => Triple): ModelClip['tracks'][number] {
  const values = frames(count, (t) => new Quaternion().setFromEuler(new Euler(...turn(t))).toArray());
  return { bone, path: 'rotation', values };
}

function scaleTrack(bone: string, count: number, scale: (t: number) => Triple): ModelClip['tracks'][number] {
  return { bone, path: 'scale', values: frames(count, scale) };
}

/** Returns one more than `count` frames: the last is the first of the next loop. */
function frames(count: number, at: (t: number) => readonly number[]): number[] {
  // A count of 12 gives 13 frames, at t = 0, 1/12 and so on to 1, which makes 39 numbers for a
  // scale and 52 for a rotation.
  return range(count + 1).flatMap((k) => [...at(k / count)]);
}
