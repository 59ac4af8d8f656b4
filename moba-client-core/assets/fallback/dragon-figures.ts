/*
 * Sculpts two creatures by adding tubes, cones, balls, boxes and plates to the sculptor they are
 * given. A body or neck is a list of points that a tube is drawn through; the belly and the spines
 * are derived from the same points and follow when these are edited. Heads stand at fixed places
 * near the end of a curve and must be moved by hand. Pairs are mirrored by a factor of -1 or 1.
 */
import type { CreatureSurfaces } from '#client/assets/fallback/creature-models';
import { BONE } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Placement, Triple } from '#client/assets/fallback/figure-sculptor';
import { ball, box, cone, plate, tube } from '#client/assets/fallback/solids';

/** An eastern dragon, coiled once and ready to strike; about 1.8 high at size 1. */
export function addDragon(s: FigureSculptor, surfaces: CreatureSurfaces): void {
  const { hide, belly, dark, glow } = surfaces;
  // From the tail to the neck. The order matters, because bodyGirth is thin at the start.
  const body: Triple[] = [
    [-0.75, 0.12, -0.9],
    [-0.2, 0.2, -0.95],
    [0.52, 0.26, -0.6],
    [0.66, 0.3, 0.02],
    [0.2, 0.34, 0.42],
    [-0.38, 0.42, 0.22],
    [-0.4, 0.66, -0.3],
    [0, 0.98, -0.36],
    [0.1, 1.32, -0.06],
    [0, 1.46, 0.28],
  ];
  s.add(tube(body, 0.25, bodyGirth, { along: 44, around: 9 }), hide);
  // A slightly thinner tube, a little lower and further forward, so that it shows along the
  // underside while the hide covers it from above.
  const underside = body.map(([x, y, z]): Triple => [x, y - 0.05, z + 0.03]);
  s.add(tube(underside, 0.225, bodyGirth, { along: 44, around: 7 }), belly);
  addSpines(s, body, surfaces);
  // Just beyond the last point of the body, (0, 1.46, 0.28).
  addHead(s, surfaces, { at: [0, 1.5, 0.46], turn: [0.15, 0, 0] });
  for (const x of [-1, 1] as const) {
    for (const [z, y] of [
      [0.34, 0.2],
      [-0.55, 0.18],
    ] as const) {
      // Half a turn stands the cone on its tip. The 0.06 is not mirrored: the legs stand at -0.56
      // and 0.68, both shifted to the same side.
      s.add(cone(0.1, 0.34, 6), dark, { at: [x * 0.62 + 0.06, y, z], turn: [Math.PI, 0, x * 0.5] });
      for (const spread of [-0.5, 0, 0.5]) {
        const at = [x * 0.72 + 0.06, 0.05, z + 0.08 + spread * 0.1] as const;
        s.add(cone(0.03, 0.16, 4), BONE, { at, turn: [Math.PI / 2, 0, spread] });
      }
    }
    addWing(s, x, surfaces);
  }
}

/** Three heads over one coil: the oldest dweller of the deep. */
export function addHydra(s: FigureSculptor, surfaces: CreatureSurfaces): void {
  const { hide, belly, dark, glow } = surfaces;
  const coil: Triple[] = [];
  // Thirteen points over 8.64 radians, about 1.4 turns. Meanwhile the coil narrows from 0.86 to
  // 0.44 and climbs from 0.16 to 0.58.
  for (let k = 0; k <= 12; k += 1) {
    const angle = 0.6 + k * 0.72;
    const out = 0.86 - 0.035 * k;
    coil.push([Math.sin(angle) * out, 0.16 + 0.035 * k, Math.cos(angle) * out - 0.1]);
  }
  s.add(
    tube(coil, 0.3, (t) => 0.25 + Math.min(0.75, 2.4 * t), { along: 52, around: 9 }),
    hide,
  );
  addSpines(s, coil, surfaces);
  s.add(ball(0.52, 12, 9), dark, { at: [0, 0.5, -0.1], scale: [1, 0.8, 1] });
  // Side, height and reach of each neck. With side 0, the x values become zero, so the middle neck
  // rises straight and the outer two lean away from it.
  for (const [side, height, reach] of [
    [0, 1.62, 0.5],
    [-1, 1.26, 0.42],
    [1, 1.26, 0.42],
  ] as const) {
    const neck: Triple[] = [
      [side * 0.16, 0.55, -0.1],
      [side * 0.42, height * 0.62, -0.36],
      [side * 0.56, height * 0.92, -0.16],
      [side * 0.58, height, reach * 0.5],
    ];
    s.add(
      tube(neck, 0.21, (t) => 1.15 - 0.35 * t, { along: 16, around: 8 }),
      hide,
    );
    const throat = neck.map(([x, y, z]): Triple => [x, y - 0.03, z + 0.06]);
    s.add(
      tube(throat, 0.185, (t) => 1.15 - 0.35 * t, { along: 16, around: 7 }),
      belly,
    );
    addSpines(s, neck, surfaces);
    // Follows the neck's last point, 0.02 higher and 0.18 further forward. The outer heads are
    // smaller and turned to their own side.
    addHead(s, surfaces, {
      at: [side * 0.58, height + 0.02, reach * 0.5 + 0.18],
      turn: [0.25, side * 0.35, 0],
      scale: side === 0 ? 1.15 : 0.85,
    });
  }
  // A ring around the same axis as the coil. The tilt uses the sine and cosine of the position, so
  // that the spikes lean outward all around.
  for (let k = 0; k < 7; k += 1) {
    const angle = (k / 7) * Math.PI * 2;
    const at = [Math.sin(angle) * 0.4, 0.86, Math.cos(angle) * 0.4 - 0.1] as const;
    s.add(cone(0.09, 0.4, 5), glow, { at, turn: [Math.cos(angle) * 0.8, 0, -Math.sin(angle) * 0.8] });
  }
}

/** A finned wing that spreads from the shoulder to the side `x`. */
function addWing(s: FigureSculptor, x: 1 | -1, { glow, hide }: CreatureSurfaces): void {
  // The membrane and its bones share this limb, so that they count as one wing.
  const limb = { kind: 'wing', joint: [x * 0.15, 1.05], share: x * 0.8 } as const;
  // Nearly a quarter turn lays the outline flat, so that its second number points forward along z,
  // as it does for the bones.
  const place = { at: [x * 0.12, 1.08, -0.32], turn: [Math.PI / 2 - 0.25, 0, 0], limb } as const;
  // The sign of the turn changes with the side, which lifts both wing tips.
  s.within({ at: [0, 0, 0], turn: [0, 0, x * 0.32] }, () => {
    const outline = WING.map(([out, forward]) => [out * x, forward] as const);
    s.add(plate(outline, 0.03), { ...hide, under: glow.color }, place);
    for (const [out, forward] of WING_BONES) {
      const bone = [
        [x * 0.12, 1.1, -0.28],
        [x * (0.12 + out * 0.6), 1.12, -0.16 + forward * 0.5],
        [x * (0.12 + out), 1.1, -0.32 + forward],
      ] as const;
      s.add(
        tube(bone, 0.04, (t) => 1.2 - 0.9 * t, { along: 6, around: 5 }),
        glow,
        { limb },
      );
    }
  });
}

/** Outline of a wing: how far out and how far forward each corner lies. */
const WING = [
  [0, 0.1],
  [0.5, 0.34],
  [1.05, 0.36],
  [1.62, 0.1],
  [1.3, -0.12],
  [1.14, -0.5],
  [0.88, -0.24],
  [0.66, -0.68],
  [0.44, -0.3],
  [0.2, -0.52],
  [0.02, -0.16],
] as const;

/**
 * The bones end at three corners of WING. Change these together with the outline.
 */
const WING_BONES = [
  [1.62, 0.1],
  [1.14, -0.5],
  [0.66, -0.68],
] as const;

/**
 * Both parts meet at t = 0.25, where 0.25 + 3 × 0.25 = 1, so the girth has no step. It stays full
 * up to 0.5 and falls to 0.825 at the end.
 */
function bodyGirth(t: number): number {
  return t < 0.25 ? 0.25 + 3 * t : 1 - 0.35 * Math.max(0, t - 0.5);
}

/** Antlers, whiskers, a mane and an open jaw; looks along +z. */
function addHead(s: FigureSculptor, surfaces: CreatureSurfaces, place: Placement): void {
  const { hide, belly, dark, glow, eye } = surfaces;
  // Everything inside is measured from the middle of the skull, so that the callers can place,
  // turn and scale the head as a whole.
  s.within(place, () => {
    s.add(ball(0.23), hide, { scale: [0.95, 0.85, 1.15] });
    s.add(box(0.26, 0.12, 0.42), hide, { at: [0, -0.01, 0.34], turn: [0.08, 0, 0] });
    s.add(box(0.21, 0.07, 0.36), belly, { at: [0, -0.15, 0.28], turn: [0.4, 0, 0] });
    // Its tilt lies between those of the muzzle (0.08) and the lower jaw (0.4), so it fills the
    // open mouth.
    s.add(box(0.17, 0.05, 0.26), glow, { at: [0, -0.08, 0.28], turn: [0.24, 0, 0] });
    for (const x of [-1, 1]) {
      s.add(ball(0.05, 7, 6), eye, { at: [x * 0.15, 0.1, 0.17] });
      s.add(ball(0.05, 6, 5), hide, { at: [x * 0.09, 0.06, 0.53] });
      const antler = [
        [x * 0.1, 0.16, -0.02],
        [x * 0.2, 0.36, -0.16],
        [x * 0.17, 0.52, -0.4],
      ] as const;
      s.add(
        tube(antler, 0.045, (t) => 1.1 - 0.7 * t, { along: 7, around: 5 }),
        BONE,
      );
      s.add(cone(0.028, 0.18, 4), BONE, { at: [x * 0.24, 0.4, -0.12], turn: [0.5, 0, -x * 0.5] });
      const whisker = [
        [x * 0.11, 0, 0.52],
        [x * 0.34, 0.03, 0.62],
        [x * 0.46, -0.14, 0.38],
        [x * 0.6, -0.1, 0.2],
      ] as const;
      s.add(
        tube(whisker, 0.017, (t) => 1.2 - t, { along: 9, around: 4 }),
        glow,
      );
      for (const tooth of [0.3, 0.42]) {
        s.add(cone(0.02, 0.09, 4), BONE, { at: [x * 0.1, -0.1, tooth], turn: [Math.PI, 0, 0] });
      }
    }
    // Fans seven cones from -1.7 to 1.7 radians around the back of the skull, with the fourth at
    // the top. They point backwards, and glowing and dark ones alternate.
    for (let k = 0; k < 7; k += 1) {
      const angle = ((k - 3) / 3) * 1.7;
      const at = [Math.sin(angle) * 0.2, Math.cos(angle) * 0.17, -0.2] as const;
      const turn = [-1.9, 0, -Math.sin(angle) * 0.5] as const;
      s.add(cone(0.07, 0.4, 4), k % 2 === 0 ? glow : dark, { at, turn });
    }
  });
}

/** Fins along the back of a body that was drawn through the same points. */
function addSpines(s: FigureSculptor, body: readonly Triple[], { glow, dark }: CreatureSurfaces): void {
  // Starts at the second point and stops before the last, which keeps the tail's tip and the head
  // free. The dragon's ten points give 8 × 2 = 16 spines, a neck's four give 4.
  for (let k = 1; k + 1 < body.length; k += 1) {
    const here = body[k];
    const next = body[k + 1];
    if (!here || !next) continue;
    for (const share of [0, 0.5]) {
      const at: Triple = [
        here[0] + (next[0] - here[0]) * share,
        here[1] + (next[1] - here[1]) * share + 0.24,
        here[2] + (next[2] - here[2]) * share,
      ];
      s.add(cone(0.055, 0.2, 4), share === 0 ? glow : dark, { at });
    }
  }
}
