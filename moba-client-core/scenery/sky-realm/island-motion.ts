/*
 * Computes the slow motion of the floating islands and of the ornaments on them.
 * `createIslandEntry` records an island's rest pose and draws its amplitudes, frequencies and
 * phases once. From then on the two update functions write absolute values for the time `t` and
 * call `settle` on what they changed. No state is carried from one frame to the next.
 */
import type { RealmObject, RealmOrnament } from '#client/scenery/sky-realm/realm-batches';
import type { SeededRandom } from '#core/kernel/random-streams';

/**
 * How an island sways around its position while a spectator uses the free camera. In metres, radians and
 * seconds.
 */
export interface FloatingIslandEntry {
  group: RealmObject;
  /**
   * The rest pose, copied when the entry is created. Create entries before the first drift, or a
   * displaced position becomes the new home.
   */
  homeX: number;
  homeY: number;
  homeZ: number;
  baseYaw: number;
  driftRadiusX: number;
  driftRadiusZ: number;
  bobAmp: number;
  /**
   * In radians per second. A sanctuary's 0.042 to 0.07 means one swing along x in about 150 to 90
   * seconds.
   */
  freqX: number;
  freqY: number;
  freqZ: number;
  phaseX: number;
  phaseY: number;
  phaseZ: number;
  yawSwayAmp: number;
  yawFreq: number;
}

type Range = readonly [from: number, to: number];
type Sway = Record<'drift' | 'bobAmp' | 'freqX' | 'freqY' | 'freqZ' | 'yawSwayAmp' | 'yawFreq', Range>;

/** Small peaks move more than sanctuaries. */
export const ISLAND_SWAYS = {
  sanctuary: {
    drift: [3, 6.4],
    bobAmp: [1.4, 2.5],
    freqX: [0.042, 0.07],
    freqY: [0.22, 0.34],
    freqZ: [0.036, 0.06],
    yawSwayAmp: [0.03, 0.05],
    yawFreq: [0.065, 0.105],
  },
  peak: {
    drift: [4, 10.5],
    bobAmp: [1.2, 3],
    freqX: [0.055, 0.1],
    freqY: [0.28, 0.5],
    freqZ: [0.048, 0.088],
    yawSwayAmp: [0.04, 0.09],
    yawFreq: [0.08, 0.14],
  },
} as const satisfies Record<string, Sway>;

/**
 * Takes eleven numbers from `rng` in the order of the fields below. Reordering fields, or adding
 * an island earlier in a shared sequence, changes the motion of those that follow.
 */
export function createIslandEntry(group: RealmObject, sway: Sway, rng: SeededRandom): FloatingIslandEntry {
  // `drift` is drawn twice, so the radii along x and z usually differ.
  const draw = ([from, to]: Range) => rng.range(from, to);
  const phase = () => rng.range(0, 2 * Math.PI);
  const { x, y, z } = group.position;
  return {
    group,
    homeX: x,
    homeY: y,
    homeZ: z,
    baseYaw: group.rotation.y,
    driftRadiusX: draw(sway.drift),
    driftRadiusZ: draw(sway.drift),
    bobAmp: draw(sway.bobAmp),
    freqX: draw(sway.freqX),
    freqY: draw(sway.freqY),
    freqZ: draw(sway.freqZ),
    phaseX: phase(),
    phaseY: phase(),
    phaseZ: phase(),
    yawSwayAmp: draw(sway.yawSwayAmp),
    yawFreq: draw(sway.yawFreq),
  };
}

/**
 * Positions depend only on the time, so islands that were not updated for a while continue correctly.
 * Allocates nothing.
 */
export function driftIslands(islands: readonly FloatingIslandEntry[], t: number): void {
  for (const island of islands) {
    const { group, phaseX } = island;
    // Offsets are added to the home position and not to the current one, so rounding errors cannot
    // build up.
    group.position.set(
      island.homeX + island.driftRadiusX * Math.sin(island.freqX * t + phaseX),
      island.homeY + island.bobAmp * Math.sin(island.freqY * t + island.phaseY),
      island.homeZ + island.driftRadiusZ * Math.cos(island.freqZ * t + island.phaseZ),
    );
    // Yaw has no phase of its own and borrows that of x, but it runs at its own frequency.
    group.rotation.y = island.baseYaw + island.yawSwayAmp * Math.sin(island.yawFreq * t + phaseX);
    group.settle();
  }
}

/** Allocates nothing. */
export function turnOrnaments(ornaments: readonly RealmOrnament[], t: number): void {
  for (const ornament of ornaments) {
    const { rotation } = ornament.object;
    switch (ornament.kind) {
      case 'halo':
        // `continue` goes to the next ornament and so skips `settle` too: a still halo keeps the
        // rotation it was hung with.
        if (ornament.speed === 0) continue;
        rotation.z = t * ornament.speed;
        break;
      case 'orbitSwords':
        rotation.y = 0.42 * t;
        break;
      case 'floatingLanterns':
        rotation.y = 0.16 * t;
        break;
      case 'armillaryRing': {
        const { ring } = ornament;
        // Neighbouring rings turn in opposite directions, the higher ones faster: 0.22, -0.36,
        // then 0.5 radians per second.
        rotation.y = t * (0.22 + 0.14 * ring) * (ring % 2 === 0 ? 1 : -1);
        // Each ring leans 0.35 further than the one before and rocks by 0.18 around that angle.
        rotation.x = 0.35 + 0.35 * ring + 0.18 * Math.sin(t * (0.18 + 0.08 * ring));
        break;
      }
    }
    ornament.object.settle();
  }
}
