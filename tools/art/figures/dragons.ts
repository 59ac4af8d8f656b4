/*
 * Builds the dragon and the hydra from one kind of serpent body plus heads and claws. Each
 * creature lays out a path of points from tail to head, and the body builder turns it into a
 * scaled tube, a pale underside and a row of fins. Heads are placed separately, just past the last
 * point of a path, so moving that end means moving the head too. Parts that belong together are
 * built in a local frame, which lets the same head serve at several sizes and angles.
 */
import { CatmullRomCurve3, Vector3 } from 'three';
import { BONE } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Placement, Triple } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { ball, box, cone, crystal, cylinder, scaled, tube } from '#client/assets/fallback/solids';
import type { CreatureSurfaces } from './creatures';

/** An eastern dragon that winds across the ground and raises its head; about 1.7 high at size 1. */
export function addDragon(s: FigureSculptor, surfaces: CreatureSurfaces): void {
  // The order matters: girth grows from the first point, the fins lean back towards it, and the
  // tail brush is attached to it. The last point, at y 1.42 and z 0.92, lies just behind the
  // head's centre at 1.45 and 1.05.
  const body: Triple[] = [
    [-1.15, 0.5, -0.95],
    [-0.72, 0.22, -1.22],
    [0.05, 0.2, -1.15],
    [0.78, 0.26, -0.78],
    [0.72, 0.34, -0.12],
    [0.05, 0.4, 0.02],
    [-0.58, 0.5, 0.16],
    [-0.62, 0.78, 0.62],
    [-0.16, 1.08, 0.66],
    [0.04, 1.3, 0.72],
    [0, 1.42, 0.92],
  ];
  addSerpent(s, surfaces, { path: body, radius: 0.235, girth: dragonGirth, fins: 34 });
  addHead(s, surfaces, { at: [0, 1.45, 1.05], turn: [0.24, 0, 0], scale: 1.3 });
  // The tail ends in a brush of fins, which continue its line.
  s.within({ at: body[0]!, turn: [0, -1, 0] }, () => {
    // The frame's turn of -1 follows the line from the second path point to the first, whose
    // heading is atan2(-0.43, 0.27), about -1.01. Moving either point calls for a new turn, or the
    // brush no longer continues the tail.
    for (const spread of [-0.55, 0, 0.55]) {
      s.add(cone(0.08, 0.46, 5), surfaces.glow, {
        at: [0.18 * Math.sin(spread), 0.08, 0.15 * Math.cos(spread)],
        turn: [Math.PI / 2 - 0.45, 0, -spread],
        scale: [1, 1, 0.45],
      });
    }
  });
  for (const [at, turn] of [
    [[0.46, 0.26, 0.22], 0.4],
    [[-0.1, 0.26, 0.34], -0.2],
    [[0.98, 0.2, -0.52], 1.2],
    [[0.22, 0.16, -0.82], 0.2],
  ] as const) {
    addClaw(s, surfaces, { at, turn: [0, turn, 0] });
  }
}

/** An ancient dragon with three heads on a coiled body. */
export function addHydra(s: FigureSculptor, surfaces: CreatureSurfaces): void {
  const { dark, glow } = surfaces;
  const coil: Triple[] = [];
  // Fourteen points wind inwards through about one and a half turns. The distance from the centre
  // shrinks from 1.08 to 0.43 while the height climbs from 0.14 to about 0.69, so the inner coil
  // rests higher than the outer one.
  for (let k = 0; k <= 13; k += 1) {
    const angle = 0.9 + k * 0.74;
    const out = 1.08 - 0.05 * k;
    coil.push([Math.sin(angle) * out, 0.14 + 0.042 * k, Math.cos(angle) * out - 0.12]);
  }
  // The tail starts at 0.04 and thickens until the cap of 1.05 takes over at about t = 0.32; from
  // there the coil keeps its thickness.
  const coilGirth = (t: number) => Math.min(1.05, 0.04 + 3.2 * t);
  addSerpent(s, surfaces, { path: coil, radius: 0.27, girth: coilGirth, fins: 38 });
  // This ball hides the joints: the last point of the coil and the first points of the necks lie
  // inside it.
  s.add(ball(0.5, 14, 10), dark, { at: [0, 0.5, -0.12], scale: [1, 0.85, 1] });
  for (const [side, height, reach] of [
    [-1, 1.24, 0.62],
    [1, 1.24, 0.62],
    [0, 1.72, 0.5],
  ] as const) {
    // A side of 0 cancels the x values, so the middle neck rises in the plane x = 0, while the
    // outer two bend away from it. The head repeats the end of this path, 0.02 higher and 0.16
    // further forward.
    const neck: Triple[] = [
      [side * 0.2, 0.55, -0.12],
      [side * 0.58, height * 0.6, -0.42],
      [side * 0.8, height * 0.94, -0.12],
      [side * 0.82, height, reach * 0.62],
    ];
    addSerpent(s, surfaces, { path: neck, radius: 0.2, girth: (t) => 1.2 - 0.35 * t, fins: 11 });
    addHead(s, surfaces, {
      at: [side * 0.82, height + 0.02, reach * 0.62 + 0.16],
      turn: [0.3, side * 0.3, 0],
      scale: side === 0 ? 1.35 : 1.05,
    });
  }
  // Dividing by 9 stops the circle one step before a full turn, so the last spike does not fall on
  // the first. The two turns together lean each spike outwards from the centre.
  for (let k = 0; k < 9; k += 1) {
    const angle = (k / 9) * Math.PI * 2;
    const at = [Math.sin(angle) * 0.42, 0.9, Math.cos(angle) * 0.42 - 0.12] as const;
    s.add(cone(0.08, 0.42, 5), glow, { at, turn: [Math.cos(angle) * 0.8, 0, -Math.sin(angle) * 0.8] });
  }
}

/**
 * Describes one body for addSerpent. The path runs from tail to head, since fins take their lean
 * from its direction.
 */
interface Serpent {
  path: readonly Triple[];
  radius: number;
  /**
   * Multiplies the radius at a place along the path, where t is 0 at the tail and 1 at the head.
   */
  girth(t: number): number;
  /** Adds fins along the back. */
  fins: number;
}

/** A scaled body with a pale belly and a row of flame-like fins. */
function addSerpent(s: FigureSculptor, { hide, belly, glow, dark }: CreatureSurfaces, body: Serpent): void {
  const { path, radius, girth } = body;
  // Six segments per path point keep a longer path as smooth as a short one; the dragon's 11
  // points give 66. The first number passed to scaled matches the around count of its tube, 12
  // here and 8 below.
  const along = path.length * 6;
  s.add(scaled(tube(path, radius, girth, { along, around: 12 }), 12, 2), hide);
  // At girth 1 the underside reaches 0.22 + 0.93 = 1.15 radii below the path, past the 1 of the
  // body, but only 0.71 above it. The belly therefore shows below and stays hidden on top.
  const underside = path.map(([x, y, z]): Triple => [x, y - radius * 0.22, z]);
  s.add(scaled(tube(underside, radius * 0.93, girth, { along, around: 8 }), 8, 1), belly);
  // getPointAt and getTangentAt measure by arc length, so the fins are evenly spaced however
  // unevenly the path points lie. The two vectors below are reused and overwritten in each round.
  const curve = new CatmullRomCurve3(path.map((point) => new Vector3(...point)));
  const at = new Vector3();
  const ahead = new Vector3();
  // Starting at 1 and stopping before the count leaves both ends bare, so a value of 34 gives 33
  // fins.
  for (let k = 1; k < body.fins; k += 1) {
    const t = k / body.fins;
    curve.getPointAt(t, at);
    curve.getTangentAt(t, ahead);
    const size = girth(t);
    // Each fin stands on the back and leans away from the head.
    const heading = Math.atan2(ahead.x, ahead.z);
    // The frame turns about y alone, so fins do not tip with a climbing body. Its height uses the
    // girth at this spot, and 0.85 keeps it below the surface so that the fins are rooted in the
    // back.
    s.within({ at: [at.x, at.y + radius * size * 0.85, at.z], turn: [0, heading, 0] }, () => {
      const surface: Surface = k % 2 === 0 ? glow : dark;
      const fin = { at: [0, 0.09 * size, -0.04], turn: [-0.55, 0, 0], scale: [0.4, 1, 1] } as const;
      s.add(cone(0.1 * size, 0.32 * size, 5), surface, fin);
    });
  }
}

/**
 * Swells from 0.1 at the tail to about 1.01 at t = 0.45, then narrows to about 0.76 at the neck.
 * Both branches give nearly the same value at 0.45; a change to one must keep them meeting, or the
 * body gets a step.
 */
function dragonGirth(t: number): number {
  return t < 0.45 ? 0.1 + 2.02 * t : 1.01 - 0.45 * (t - 0.45);
}

/**
 * Builds a short leg with four talons in the frame of place. The talons are fanned by the angle
 * that also positions them, and an even count leaves the middle free.
 */
function addClaw(s: FigureSculptor, { hide }: CreatureSurfaces, place: Placement): void {
  s.within(place, () => {
    const leg = [
      [0, 0.12, -0.1],
      [0.02, 0.12, 0.06],
      [0, 0.02, 0.14],
    ] as const;
    s.add(
      tube(leg, 0.08, (t) => 1.2 - 0.5 * t, { along: 5, around: 7 }),
      hide,
    );
    for (const turn of [-0.6, -0.2, 0.2, 0.6]) {
      s.add(cone(0.026, 0.16, 5), BONE, {
        at: [Math.sin(turn) * 0.1, 0.03, 0.16 + Math.cos(turn) * 0.08],
        turn: [Math.PI / 2, 0, -turn],
      });
    }
  });
}

/** Antlers, whiskers, a mane and an open jaw. The head faces +z. */
function addHead(s: FigureSculptor, surfaces: CreatureSurfaces, place: Placement): void {
  const { hide, belly, dark, glow, eye } = surfaces;
  s.within(place, () => {
    // The skull sits at the frame's origin, so place gives the centre of the skull, and its scale
    // also enlarges antlers, whiskers and teeth.
    s.add(ball(0.21, 14, 10), hide, { scale: [1, 0.88, 1.15] });
    s.add(cylinder(0.095, 0.16, 0.42, 8), hide, {
      at: [0, 0, 0.3],
      turn: [Math.PI / 2 + 0.05, 0, 0],
      scale: [1, 1, 0.7],
    });
    s.add(crystal(0.07), glow, { at: [0, 0.17, 0.12], turn: [1.1, 0, 0], scale: [0.8, 1.5, 0.6] });
    s.add(ball(0.115, 11, 8), hide, { at: [0, 0.0, 0.49], scale: [1.05, 0.72, 0.8] });
    // The jaw dips by 0.42 and the glowing slab above it by 0.24, so the mouth opens wider towards
    // the front.
    s.add(box(0.18, 0.055, 0.34), belly, { at: [0, -0.15, 0.28], turn: [0.42, 0, 0] });
    s.add(box(0.13, 0.04, 0.26), glow, { at: [0, -0.085, 0.28], turn: [0.24, 0, 0] });
    for (const x of [-1, 1]) {
      s.add(ball(0.075, 9, 7), hide, { at: [x * 0.12, 0.12, 0.16], scale: [0.9, 0.7, 1.2] });
      s.add(ball(0.046, 8, 6), eye, { at: [x * 0.15, 0.1, 0.21] });
      s.add(ball(0.026, 6, 4), dark, { at: [x * 0.06, 0.055, 0.55] });
      s.add(cone(0.04, 0.26, 4), dark, { at: [x * 0.18, 0.19, 0.12], turn: [-1.0, 0, -x * 0.6] });
      const antler = [
        [x * 0.09, 0.15, 0],
        [x * 0.2, 0.34, -0.14],
        [x * 0.19, 0.5, -0.38],
        [x * 0.27, 0.62, -0.5],
      ] as const;
      s.add(
        tube(antler, 0.042, (t) => 1.15 - 0.75 * t, { along: 10, around: 6 }),
        BONE,
      );
      // A tube follows a single line, so the side tines of the antler are separate cones set close
      // to it.
      s.add(cone(0.024, 0.2, 5), BONE, { at: [x * 0.25, 0.4, -0.1], turn: [0.5, 0, -x * 0.6] });
      s.add(cone(0.02, 0.16, 5), BONE, { at: [x * 0.16, 0.56, -0.26], turn: [0.3, 0, x * 0.3] });
      const whisker = [
        [x * 0.1, 0.01, 0.52],
        [x * 0.32, 0.06, 0.66],
        [x * 0.5, -0.1, 0.46],
        [x * 0.68, -0.04, 0.22],
      ] as const;
      s.add(
        tube(whisker, 0.016, (t) => 1.2 - t, { along: 12, around: 5 }),
        glow,
      );
      for (const tooth of [0.28, 0.4, 0.5]) {
        // The half turn points the teeth downwards from the upper jaw.
        s.add(cone(0.018, 0.085, 4), BONE, { at: [x * 0.085, -0.075, tooth], turn: [Math.PI, 0, 0] });
      }
    }
    // The mane streams back like flames.
    for (let k = 0; k < 11; k += 1) {
      // The angle stops at 2 on each side, which leaves the throat free. Even flames are 0.46 long
      // and glow, odd ones are 0.56 long and dark.
      const angle = ((k - 5) / 5) * 2.0;
      const at = [Math.sin(angle) * 0.2, Math.cos(angle) * 0.17, -0.18] as const;
      const turn = [-1.95, 0, -Math.sin(angle) * 0.55] as const;
      s.add(cone(0.062, 0.46 + 0.1 * (k % 2), 5), k % 2 === 0 ? glow : dark, {
        at,
        turn,
        scale: [1, 1, 0.6],
      });
    }
  });
}
