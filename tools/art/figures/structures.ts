/*
 * Models three buildings and the parts that float above them. The bases are stacked from the
 * ground up with a height passed to sculpt, while the floating parts are built round their own
 * origin with height 0, so they can be placed and rotated separately. Repeated details are set out
 * in loops over an angle about the y axis, with sine giving x and cosine giving z. The functions
 * add to the sculptor they are given and share the surfaces defined at module level, most of which
 * the game colours for each figure.
 */
import { GOLD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import {
  ball,
  box,
  cone,
  crystal,
  cylinder,
  hewn,
  ring,
  sweptRoof,
  tube,
  turned,
} from '#client/assets/fallback/solids';
import { dyes, type Shapes, sculpt } from './shapes';

/** Pagodas, altars and citadels. Floating parts above them are separate shapes. */
export function sculptStructures(): Shapes {
  return {
    turret: sculpt(2.4, addTurret),
    turretCrystal: sculpt(0, (s) => addFloatingCrystal(s, 0.45)),
    inhibitor: sculpt(1.2, addInhibitor),
    inhibitorCrystal: sculpt(0, (s) => addFloatingCrystal(s, 0.88)),
    nexus: sculpt(1.4, addNexus),
    nexusRing: sculpt(0, addNexusRing),
    nexusCrystal: sculpt(0, (s) => addFloatingCrystal(s, 1.2)),
  };
}

/**
 * These serve the bases, the roofs and the nexus ring. addRoof has parameters called tile and trim
 * that hide the two constants of the same name.
 */
const { stone, band, tile, trim, lamp } = dyes(['stone', 'band', 'tile', 'trim'], ['lamp']);
const { light, sparkle } = dyes([], ['light', 'sparkle']);

function addFloatingCrystal(s: FigureSculptor, radius: number): void {
  s.add(crystal(radius), light, { scale: [0.78, 1.25, 0.78] });
  // Narrow facets in a lighter colour make the crystal sparkle while it rotates.
  s.add(crystal(radius), sparkle, { scale: [0.3, 1.27, 0.84], turn: [0, 0.4, 0] });
}

function addTurret(s: FigureSculptor): void {
  // Each course begins at or just below the top of the one beneath, so no gap opens: the plinth
  // ends at 0.28, the next course spans 0.27 to 0.57, and the shaft starts at 0.55. Moving one
  // means moving those above.
  s.add(hewn(cylinder(1.3, 1.42, 0.28, 8)), band, { at: [0, 0.14, 0] });
  s.add(hewn(cylinder(1.12, 1.24, 0.3, 8)), stone, { at: [0, 0.42, 0] });
  s.add(ring(1.14, 0.05, Math.PI * 2, 24), trim, { at: [0, 0.58, 0], turn: [Math.PI / 2, 0, 0] });
  const shaft = [
    [0.98, 0.55],
    [0.82, 0.9],
    [0.72, 1.8],
    [0.7, 2.5],
    [0.84, 2.72],
  ] as const;
  s.add(hewn(turned(shaft, 8)), stone);
  for (let k = 0; k < 8; k += 1) {
    // The half step puts the posts at 22.5, 67.5 degrees and so on, midway between the roof
    // ridges, which start at 0 and follow every 45 degrees.
    const angle = ((k + 0.5) / 8) * Math.PI * 2;
    const out = (radius: number, y: number) =>
      [Math.sin(angle) * radius, y, Math.cos(angle) * radius] as const;
    s.add(box(0.1, 1.95, 0.1), band, { at: out(0.8, 1.65), turn: [0, angle, 0] });
    s.add(box(0.17, 0.42, 0.05), lamp, { at: out(0.71, 1.9), turn: [0, angle + Math.PI / 8, 0] });
  }
  s.add(ring(0.84, 0.07, Math.PI * 2, 24), trim, { at: [0, 2.72, 0], turn: [Math.PI / 2, 0, 0] });
  addRoof(s, { y: 2.82, radius: 1.42, height: 0.56 }, tile, trim);
  s.add(hewn(cylinder(0.5, 0.58, 0.5, 8)), stone, { at: [0, 3.5, 0] });
  for (let k = 0; k < 4; k += 1) {
    const angle = (k / 4) * Math.PI * 2;
    const at = [Math.sin(angle) * 0.53, 3.5, Math.cos(angle) * 0.53] as const;
    s.add(box(0.2, 0.26, 0.06), lamp, { at, turn: [0, angle, 0] });
  }
  addRoof(s, { y: 3.72, radius: 1.02, height: 0.42 }, tile, trim);
  // A lotus cup holds the crystal.
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    const lean = 0.75;
    const at = [Math.sin(angle) * 0.24, 4.24, Math.cos(angle) * 0.24] as const;
    s.add(cone(0.09, 0.34, 4), trim, { at, turn: [Math.cos(angle) * lean, 0, -Math.sin(angle) * lean] });
  }
}

/** An eight-sided roof with gilt ridges that end in curled tips. */
function addRoof(
  s: FigureSculptor,
  roof: { y: number; radius: number; height: number },
  tile: Surface,
  trim: Surface,
): void {
  const { y, radius, height } = roof;
  const lift = height * 0.5;
  // The number of sides has to equal the number of ridges in the loop below, or the ridges no
  // longer match the roof's edges.
  s.add(sweptRoof({ sides: 8, innerRadius: 0.18, outerRadius: radius, height, lift }), tile, {
    at: [0, y, 0],
  });
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    const at = (share: number, up: number) =>
      [Math.sin(angle) * radius * share, y + up, Math.cos(angle) * radius * share] as const;
    // The ridge falls from the top, then climbs again beyond the eaves to form the curl. For the
    // turret's lower roof (y 2.82, radius 1.42, height 0.56, so lift 0.28) the radii are about
    // 0.28, 0.92, 1.53 and 1.70, at heights 3.35, 3.02, 3.09 and 3.24.
    const ridge = [
      at(0.2, height * 0.95),
      at(0.65, height * 0.36),
      at(1.08, lift * 0.96),
      at(1.2, lift * 1.5),
    ];
    s.add(
      tube(ridge, 0.04, (t) => 1.1 - 0.5 * t, { along: 6, around: 4 }),
      trim,
    );
  }
  // On the turret's lower roof this knob, at 3.38, disappears inside the drum above; on the upper
  // roof it shows.
  s.add(ball(0.14, 8, 6), trim, { at: [0, y + height, 0] });
}

function addInhibitor(s: FigureSculptor): void {
  s.add(hewn(cylinder(1.58, 1.7, 0.22, 8)), band, { at: [0, 0.11, 0] });
  s.add(hewn(cylinder(1.36, 1.46, 0.24, 8)), stone, { at: [0, 0.34, 0] });
  s.add(hewn(cylinder(0.78, 0.98, 0.22, 8)), stone, { at: [0, 0.56, 0] });
  s.add(ring(0.8, 0.045, Math.PI * 2, 24), lamp, { at: [0, 0.68, 0], turn: [Math.PI / 2, 0, 0] });
  s.add(ring(1.38, 0.05, Math.PI * 2, 24), trim, { at: [0, 0.47, 0], turn: [Math.PI / 2, 0, 0] });
  for (let k = 0; k < 4; k += 1) {
    const angle = ((k + 0.5) / 4) * Math.PI * 2;
    const out = (radius: number, y: number) =>
      [Math.sin(angle) * radius, y, Math.cos(angle) * radius] as const;
    s.add(cylinder(0.11, 0.14, 0.9, 6), tile, { at: out(1.14, 0.9) });
    s.add(ball(0.15, 8, 6), trim, { at: out(1.14, 1.4) });
    // The claw starts at the centre of the ball, which hides the joint, swings out to 1.2 and then
    // bends in to 0.62 above the middle. Its thickness shrinks from about 0.086 to 0.019.
    const claw = [out(1.14, 1.4), out(1.2, 1.85), out(0.95, 2.25), out(0.62, 2.4)];
    s.add(
      tube(claw, 0.075, (t) => 1.15 - 0.9 * t, { along: 8, around: 5 }),
      trim,
    );
  }
}

function addNexus(s: FigureSculptor): void {
  s.add(hewn(cylinder(2.5, 2.62, 0.24, 12)), band, { at: [0, 0.12, 0] });
  s.add(hewn(cylinder(2.2, 2.32, 0.28, 12)), stone, { at: [0, 0.38, 0] });
  s.add(hewn(cylinder(1.55, 1.75, 0.34, 12)), stone, { at: [0, 0.68, 0] });
  s.add(ring(2.22, 0.06, Math.PI * 2, 36), trim, { at: [0, 0.53, 0], turn: [Math.PI / 2, 0, 0] });
  s.add(ring(1.55, 0.06, Math.PI * 2, 36), lamp, { at: [0, 0.86, 0], turn: [Math.PI / 2, 0, 0] });
  // Two rows of lotus petals round the heart of the base.
  for (const [petals, radius, size, lean] of [
    [12, 1.5, 0.95, 1.0],
    [8, 0.95, 1.1, 0.55],
  ] as const) {
    for (let k = 0; k < petals; k += 1) {
      const angle = (k / petals) * Math.PI * 2;
      s.within({ turn: [0, angle, 0] }, () => {
        const place = { at: [0, 1.02, radius], turn: [lean, 0, 0], scale: [1, 1, 0.35] } as const;
        // The petal count also selects the surface, so changing 12 in the table without changing
        // it here would give the outer row the trim.
        s.add(cone(0.36, size, 6), petals === 12 ? tile : trim, place);
      });
    }
  }
  for (let k = 0; k < 4; k += 1) {
    const angle = ((k + 0.5) / 4) * Math.PI * 2;
    const out = (radius: number, y: number) =>
      [Math.sin(angle) * radius, y, Math.cos(angle) * radius] as const;
    s.add(hewn(cylinder(0.17, 0.24, 1.5, 6)), stone, { at: out(2.08, 1.25) });
    const roof = { sides: 6, innerRadius: 0.05, outerRadius: 0.46, height: 0.26, lift: 0.14 };
    s.add(sweptRoof(roof), tile, { at: out(2.08, 2.0) });
    s.add(ball(0.1, 8, 6), lamp, { at: out(2.08, 2.36) });
  }
}

function addNexusRing(s: FigureSculptor): void {
  s.add(ring(1.65, 0.12, Math.PI * 2, 40), trim);
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    // This ring is left upright, so its crystals circle the z axis in the x-y plane, unlike the
    // loops above, which circle the y axis.
    const at = [Math.cos(angle) * 1.65, Math.sin(angle) * 1.65, 0] as const;
    s.add(crystal(0.19), k % 2 === 0 ? lamp : GOLD, { at });
  }
}
