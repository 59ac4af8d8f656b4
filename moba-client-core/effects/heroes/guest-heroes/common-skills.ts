/*
 * Builds short-lived effects out of blades, ribbons, flames and orbs in the colours of the cast's
 * palette. A function places its meshes under a group and hands that group to vfx.addEffect with a
 * lifetime and a callback, which moves and ages the meshes by p, the share of the lifetime that
 * has passed. Steady spinning uses the frame time dt instead, so its speed does not depend on the
 * frame rate. Later hits are left to vfx.schedule, and a named burst completes the attack or
 * skill.
 */
import { Group, Mesh, SphereGeometry } from 'three';
import { burst, type PaletteCast } from '#client/effects/heroes/guest-heroes/palette-bursts';
import {
  blade,
  spawnGroundSigil,
  spawnImpactFlash,
  spawnStreak,
  spiral,
  swell,
} from '#client/effects/heroes/guest-heroes/palette-pieces';
import { age, ahead, easeOut, groupAt, put } from '#client/effects/heroes/timed-effects';
import { createProjectileBodyGeometry } from '#client/effects/toolkit/body-geometries';
import {
  around,
  createCurvedBandGeometry,
  createFlameCrownGeometry,
} from '#client/effects/toolkit/strip-geometries';
import { createFlameCrownMaterial, createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';
import {
  createFresnelShellMaterial,
  createProjectileBodyMaterial,
} from '#client/effects/toolkit/volume-materials';
import { TURN } from '#core/kernel/geometry';

/** The attack and the four skills that all heroes without their own effects share. */

const { PI, min, max } = Math;

/**
 * The sweep is wrapped in a function because HALF_SWEEP is a constant further down, not yet
 * readable when this list is made. The other three are function declarations and can be named
 * early.
 */
export const COMMON_SKILLS = [throwLance, raiseOrbit, (cast: PaletteCast) => sweep(cast, HALF_SWEEP), erupt];

export function swing(cast: PaletteCast, isCrit: boolean, side: 1 | -1): void {
  const { vfx, palette, pos, yaw } = cast;
  const root = groupAt(ahead(pos, yaw, 0.28, 1.08), yaw);
  root.rotation.z = side * (isCrit ? 0.28 : 0.22);
  const [inner, outer, arc] = isCrit ? [1.05, 2.55, 1.18] : [0.96, 2.15, 0.96];
  const main = blade(
    cast,
    [inner, outer, arc, 56, 0.16],
    [isCrit ? palette.secondaryHex : palette.primaryHex, 0.96, 2.2],
  );
  // False for a normal hit, hence the checks before the second blade is used.
  const gold =
    isCrit && blade(cast, [1.08 * inner, 1.06 * outer, 0.92 * arc, 52, -0.18], [palette.goldHex, 0.92, 2.6]);
  // A negative scale mirrors the blade, so one shape serves swings from both sides. The golden
  // blade is mirrored the opposite way.
  put(root, main, { order: 32 }).scale.x = side;
  if (gold) put(root, gold, { order: 33, y: 0.08, turn: [0, 0, -0.56 * side] }).scale.x = -side;
  vfx.addEffect(root, isCrit ? 0.36 : 0.28, (p) => {
    // The eased argument reaches 1 at p = 0.45, so the swing itself takes less than half of the
    // lifetime and the rest is left for fading.
    const swung = easeOut(2.2 * p, 3);
    // Turns from 0.36 radians on one side of the facing direction to 0.36 on the other, so the
    // blow is centred on the target.
    root.rotation.y = yaw + side * (0.72 * swung - 0.36);
    root.scale.setScalar(0.88 + 0.24 * swung);
    age(main, p);
    if (gold) age(gold, max(0, 1.05 * p - 0.04));
  });
  const [reachM, sizeM, durationSec] = isCrit ? [1.95, 1.95, 0.3] : [1.65, 1.15, 0.2];
  spawnImpactFlash(cast, ahead(pos, yaw, reachM, 1.08), { sizeM, isCrit, durationSec });
  if (isCrit) spawnGroundSigil(cast, ahead(pos, yaw, reachM), [1.55, 0.42, 0.65, 0.35]);
  burst(cast, isCrit ? 'crit' : 'attack');
}

function throwLance(cast: PaletteCast): void {
  const { vfx, palette, pos, yaw } = cast;
  const { primaryHex, secondaryHex, goldHex, coreHex, deepHex } = palette;
  spawnStreak(cast, {
    colors: [primaryHex, goldHex],
    opacity: 0.72,
    size: [0.54, 5.4],
    at: [3, 0.06],
    life: 0.54,
    narrowsBy: 0.32,
    fadePower: 1.35,
    // Full length is reached at p = 0.29.
    lengthAt: (p) => min(1, 3.4 * p),
  });
  const missile = new Group();
  const root = groupAt(ahead(pos, yaw, 0.45, 1.06), yaw).add(missile);
  const material = createProjectileBodyMaterial({ primaryHex, coreHex, deepHex, opacity: 0.96 });
  const body = put(missile, new Mesh(vfx.shape(createProjectileBodyGeometry, 0.28, 2.15, 24, 10), material), {
    order: 32,
  });
  const edge = put(missile, blade(cast, [0.36, 1.24, 0.86, 40, 0.08], [secondaryHex, 0.92, 2.6]), {
    order: 33,
    z: -0.06,
  });
  const wake = spiral(cast, [0.3, 0.08, 1.95, 0.95, 0.11, 32, 0], [goldHex, 0.8]);
  put(missile, wake, { order: 31, z: 0.18, turn: [-PI / 2, 0, 0] });
  vfx.addEffect(root, 0.58, (p, dt) => {
    // The group starts 0.45 ahead of the caster, so the missile ends at 5.65, next to the impact
    // at 5.6.
    missile.position.z = 5.2 * easeOut(p, 1.38);
    wake.rotation.y += 10.5 * dt;
    // Full opacity until p = 0.8, then a linear fade: at p = 0.9 it is 0.48.
    age(body, p, 0.96 * min(1, (1 - p) / 0.2));
    // Starts partly aged and stops at 0.82, reached at about p = 0.92, so the edge does not run
    // through its whole ageing.
    age(edge, min(0.82, 0.16 + 0.72 * p));
    age(wake, p);
  });
  // The impact comes before the flight of 0.58 ends, while the missile is still visible.
  vfx.schedule(0.4, () => {
    spawnGroundSigil(cast, ahead(pos, yaw, 5.6), [1.55, 0.52, 0.55, 0.45]);
    spawnImpactFlash(cast, ahead(pos, yaw, 5.6, 1.04), { sizeM: 1.65, durationSec: 0.28 });
  });
  burst(cast, 'lance');
}

/**
 * Two bands that tilt and spin against each other. The measures are spread into
 * createCurvedBandGeometry, so their order matters, and the tone must be a key of the palette.
 */
const ORBIT_BANDS = [
  {
    measures: [1.34, 0.14, 1.05 * PI, 40, 0.14],
    y: 0.84,
    turn: [0.18, 0, 0.16],
    spin: 3.8,
    tone: 'primaryHex',
  },
  {
    measures: [1.44, 0.12, 0.92 * PI, 40, -0.14],
    y: 1.18,
    turn: [-0.18, PI, -0.16],
    spin: -4.2,
    tone: 'goldHex',
  },
] as const;

function raiseOrbit(cast: PaletteCast): void {
  const { vfx, palette, pos } = cast;
  spawnGroundSigil(cast, pos, [2.05, 1.2, 0, 0.72]);
  const carousel = new Group();
  const root = groupAt(ahead(pos, 0, 0, 0.06)).add(carousel);
  const bands = ORBIT_BANDS.map(({ measures, y, turn, spin, tone }) => {
    const silk = createSilkRibbonMaterial(palette[tone], palette.coreHex, undefined, 0.86);
    const band = new Mesh(vfx.shape(createCurvedBandGeometry, ...measures), silk);
    return { band: put(root, band, { order: 32, y, turn }), spin };
  });
  // One material for the three orbs, which therefore look alike; they vanish by shrinking, not by
  // fading.
  const shell = createFresnelShellMaterial(palette.primaryHex, palette.coreHex, 0.96);
  for (const [k, y] of [1.12, 0.92, 1.12].entries()) {
    const orb = put(carousel, new Mesh(vfx.shape(createOrbGeometry), shell), { order: 33 });
    orb.position.set(...around((TURN * k) / 3, 1.32, y));
  }
  vfx.addEffect(root, 1.15, (p, dt) => {
    // The cap is about 0.41. From there on swell gets the same input, so the group keeps its size
    // until the end.
    root.scale.setScalar(swell(min(p, 0.14 + 0.04 / 0.15), 0.14, 0.68, 1.04, -0.15));
    carousel.rotation.y += 4.4 * dt;
    // Shrinks during the last 22 percent: at p = 0.89 the scale is 0.5. The lower limit keeps it
    // from reaching zero, which would leave a matrix without an inverse.
    for (const orb of carousel.children) orb.scale.setScalar(max(0.01, min(1, (1 - p) / 0.22)));
    for (const { band, spin } of bands) {
      band.rotation.y += spin * dt;
      // The bands begin to age at p = 0.18 and still finish with the effect: p = 0.59 gives 0.5.
      age(band, max(0, (p - 0.18) / 0.82));
    }
  });
  burst(cast, 'orbit');
}

/**
 * In arcs and scrolls, the first number is for the main blade and the second for the golden one.
 * The angles are in radians: the turn goes from -0.56 to 0.66 around the facing direction.
 */
const HALF_SWEEP = {
  arcs: [1.12, 0.96],
  scrolls: [2.6, 3.1],
  life: 0.52,
  pace: 2.2,
  start: -0.56,
  turn: 1.22,
};

export function sweep(
  cast: PaletteCast,
  { arcs, scrolls, life, pace, start, turn }: typeof HALF_SWEEP,
): void {
  const { vfx, palette, pos, yaw } = cast;
  spawnGroundSigil(cast, pos, [3.05, 0.68, 0.25, 0.55]);
  const root = groupAt(ahead(pos, yaw, 0, 1.02), yaw);
  const first = put(
    root,
    blade(cast, [1.55, 3.15, arcs[0]!, 64, 0.2], [palette.primaryHex, 0.94, scrolls[0]!]),
    { order: 32 },
  );
  const second = blade(cast, [2.1, 3.26, arcs[1]!, 56, -0.1], [palette.goldHex, 0.86, scrolls[1]!]);
  put(root, second, { order: 33, y: 0.18, turn: [0, 0, 0.1] });
  vfx.addEffect(root, life, (p) => {
    const swung = easeOut(pace * p, 3);
    root.rotation.y = yaw + start + turn * swung;
    root.scale.setScalar(0.8 + 0.24 * swung);
    age(first, p);
    // The golden blade starts to age at about p = 0.05 and so trails slightly behind the first.
    age(second, max(0, 1.05 * p - 0.05));
  });
  burst(cast, 'sweep');
}

function erupt(cast: PaletteCast): void {
  const { vfx, palette, pos } = cast;
  const { primaryHex, goldHex, deepHex } = palette;
  spawnGroundSigil(cast, pos, [3.25, 1.85, 0.72, 0.85]);
  const hearth = groupAt(pos);
  const flames = createFlameCrownMaterial({ primaryHex, coreHex: goldHex, deepHex, opacity: 0.9 });
  const crown = put(hearth, new Mesh(vfx.shape(createFlameCrownGeometry, 1.32, 3.15, 2.25, 64), flames), {
    order: 30,
    y: 0.04,
  });
  vfx.addEffect(hearth, 0.96, (p, dt) => {
    const width = swell(p, 0.14, 0.52, 1.08, 0.12);
    // The width serves for both x and z, which keeps the crown round while its height swells on
    // its own curve.
    crown.scale.set(width, swell(p, 0.16, 0.42, 1.2, -1.2 * 0.45), width);
    crown.rotation.y += 0.68 * dt;
    age(crown, p);
  });
  // A group of its own, because the ribbons outlive the flames: 1.32 against 0.96.
  const whirl = groupAt(ahead(pos, 0, 0, 0.06));
  const ribbons = [primaryHex, goldHex, primaryHex].map((color, k) => {
    const odd = k % 2;
    // Spaces the ribbons a third of a turn apart, at 0.35, 2.44 and 4.54 radians. The odd one in
    // the middle also gets larger measures.
    const phase = (TURN * k) / 3 + 0.35;
    const ribbon = spiral(
      cast,
      [1.28 + 0.22 * k, 2.3 + 0.38 * odd, 3.1 + 0.65 * odd, 0.88 + 0.18 * odd, 0.22, 44, phase],
      [color, 0.86],
    );
    return put(whirl, ribbon, { order: 32 });
  });
  vfx.addEffect(whirl, 1.32, (p, dt) => {
    whirl.rotation.y += 2.5 * dt;
    whirl.scale.set(0.86 + 0.22 * p, swell(p, 0.18, 0.42, 1.08, 0.14), 0.86 + 0.22 * p);
    for (const ribbon of ribbons) age(ribbon, max(0, (p - 0.14) / 0.86));
  });
  spawnImpactFlash(cast, ahead(pos, 0, 0, 1.12), { sizeM: 2.35, durationSec: 0.34 });
  burst(cast, 'eruption');
  // Both later bursts fall within the lifetime of the ribbons.
  vfx.schedule(0.42, () => burst(cast, 'aftershock'));
  vfx.schedule(0.88, () => burst(cast, 'lastShock'));
}

function createOrbGeometry(): SphereGeometry {
  return new SphereGeometry(0.135, 16, 12);
}
