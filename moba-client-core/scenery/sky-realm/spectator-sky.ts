/*
 * Simulates objects that wander between the islands and writes their poses for drawing. Rocks,
 * cranes and clouds are plain records whose index is also their slot in a crowd, while each boat
 * owns a scene object. Every update moves an object, corrects its position at the borders, then
 * fills the shared `pose` and stores its matrix. Sparse mode works on the first half of each
 * crowd, so drawing and updating have to use the same share.
 */
import { Euler, Group, Object3D, Vector3 } from 'three';
import { wrapAngleDelta } from '#client/platform/scene-coordinates';
import type { Crowd, RealmBatches, RealmObject } from '#client/scenery/sky-realm/realm-batches';
import { SKY_REALM_CENTER } from '#client/scenery/sky-realm/realm-places';
import type { SculptedRealm } from '#client/scenery/sky-realm/sculpt-realm';
import {
  enforceKeepOut,
  type FlightHabit,
  type Flyer,
  fly,
  pickRandomSkyPoint,
  polarPoint,
  pushOutsideSanctuaries,
} from '#client/scenery/sky-realm/sky-flights';
import { clamp } from '#core/kernel/geometry';
import type { SeededRandom } from '#core/kernel/random-streams';

interface WanderingRock extends Flyer {
  scale: Vector3;
  rot: Euler;
  rotSpeed: Vector3;
}

interface CloudBoat extends Flyer {
  group: RealmObject;
  bobPhase: number;
  /**
   * The current roll, kept between frames because it follows the wanted one with a delay.
   */
  bankRad: number;
}

interface Crane extends Flyer {
  scale: number;
}

interface DriftingCloud {
  pos: Vector3;
  /**
   * The height around which the cloud bobs. The drawn height is computed from it, so the bobbing
   * does not add up in `pos`.
   */
  baseY: number;
  vx: number;
  vz: number;
  scale: Vector3;
  rotY: number;
  bobPhase: number;
  bobAmp: number;
  /**
   * Taken from the cloud's band. The outer limit is CLOUD_REACH for all bands.
   */
  minR: number;
}

/**
 * The crowds have even sizes so that half of them is a whole number: 18 rocks, 14 cranes and 42
 * clouds. The boats are not halved.
 */
const ROCKS = 36;
const BOATS = 6;
const CRANES = 28;
const CLOUDS = 84;

/**
 * Agility is the share of the velocity error corrected per second: at 0.1 s a rock corrects 4.5
 * percent of it in one update.
 */
const ROCK_HABIT: FlightHabit = {
  band: { minR: 126, maxR: 290, minY: -28, maxY: 24 },
  arrival: 10,
  patience: [6, 18],
  agility: 0.45,
  isSteady: false,
};
const BOAT_HABIT: FlightHabit = {
  band: { minR: 136, maxR: 265, minY: -4, maxY: 24 },
  arrival: 15,
  patience: [9, 23],
  agility: 0.55,
  isSteady: true,
};
/**
 * `fly` squares the arrival distance, so a crane chooses a new destination below 160 square
 * metres, or about 12.6 m.
 */
const CRANE_HABIT: FlightHabit = {
  band: { minR: 128, maxR: 250, minY: -2, maxY: 28 },
  arrival: Math.sqrt(160),
  patience: [4, 13],
  agility: 0.85,
  isSteady: true,
};

interface CloudBand {
  minR: number;
  maxR: number;
  height: readonly [number, number];
  haste: number;
  size: readonly [number, number];
}

/**
 * Clouds take these bands in turn, 28 each. Half the crowd still holds 14 of each, because the
 * first 42 go round the list evenly.
 */
const CLOUD_BANDS: readonly CloudBand[] = [
  { minR: 114, maxR: 220, height: [-24, -13], haste: 1, size: [2.2, 4] },
  { minR: 142, maxR: 310, height: [-18, -10], haste: 1, size: [1.5, 3.1] },
  { minR: 258, maxR: 355, height: [14, 32], haste: 1.25, size: [1.5, 3.1] },
];
/** A cloud that drifts out of this range comes back on the other side, slightly closer. */
const CLOUD_REACH = 375;
/**
 * Must stay below 1, or a returning cloud would be out of range again. One that leaves at 376 m
 * reappears at about 346 m on the opposite side.
 */
const RETURN_SHARE = 0.92;

/**
 * Berths are radii around the sanctuaries. The gate adds its own margin of 40, so rocks stay 88 m
 * away from it.
 */
const ROCK_BERTH = 48;
const CLOUD_BERTH = 52;
const STEEPEST_PITCH = 0.22;
const STEEPEST_BANK = 0.26;

/**
 * Objects that are only visible to spectators with the free camera: rocks, boats, cranes and clouds between
 * the islands.
 */
export class SpectatorSky {
  /** Contains the boats. */
  readonly group = new Group();
  private readonly rocks: WanderingRock[];
  private readonly boats: CloudBoat[];
  private readonly cranes: Crane[];
  private readonly clouds: DriftingCloud[];
  private readonly rockCrowd: Crowd;
  private readonly craneCrowd: Crowd;
  private readonly cloudCrowd: Crowd;
  /** The share of objects that is updated and drawn. */
  private share = 1;

  constructor(
    { rock, crane, cloud, blueBoat, redBoat }: SculptedRealm,
    batches: RealmBatches,
    private readonly rng: SeededRandom,
  ) {
    this.rocks = Array.from({ length: ROCKS }, () => createRock(rng));
    this.cranes = Array.from({ length: CRANES }, () => createCrane(rng));
    this.clouds = Array.from({ length: CLOUDS }, (_, k) => createCloud(k, rng));
    this.boats = Array.from({ length: BOATS }, (_, k) => {
      // Even numbers are blue and odd ones red, three of each.
      const group = batches.add(k % 2 === 0 ? blueBoat : redBoat);
      group.name = `XianxiaCloudBoat_${k}`;
      return createBoat(group, rng);
    });
    this.group.name = 'SpectateSkyRealmGroup';
    this.group.add(...this.boats.map(({ group }) => group));
    this.rockCrowd = batches.addCrowd(rock, ROCKS);
    this.craneCrowd = batches.addCrowd(crane, CRANES);
    this.cloudCrowd = batches.addCrowd(cloud, CLOUDS);
    // Runs while `share` is still 1, so every slot gets a pose, including those that sparse mode
    // never updates afterwards.
    this.update(0, 0);
  }

  /** Weak devices update and draw only half of the objects. The others keep their positions. */
  show(isShown: boolean, isSparse: boolean): void {
    this.share = isSparse ? 0.5 : 1;
    const drawn = isShown ? this.share : 0;
    this.rockCrowd.show(ROCKS * drawn);
    this.craneCrowd.show(CRANES * drawn);
    this.cloudCrowd.show(CLOUDS * drawn);
    for (const { group } of this.boats) group.show(isShown);
  }

  /** `t` is the realm's time. Allocates only when an object chooses a new destination. */
  update(dtSec: number, t: number): void {
    this.moveRocks(dtSec);
    for (const boat of this.boats) this.sail(boat, dtSec, t);
    this.moveCranes(dtSec);
    this.moveClouds(dtSec, t);
  }

  private moveRocks(dtSec: number): void {
    const { minR, maxR } = ROCK_HABIT.band;
    for (let i = 0; i < ROCKS * this.share; i += 1) {
      const rock = this.rocks[i]!;
      const { pos, vel, rot, rotSpeed } = rock;
      fly(rock, ROCK_HABIT, dtSec, this.rng);
      pushOutsideSanctuaries(pos, ROCK_BERTH, vel);
      // The ring comes last and therefore wins if pushing a rock away from a sanctuary has moved
      // it across the border.
      enforceKeepOut(pos, vel, minR, maxR);
      rot.set(rot.x + rotSpeed.x * dtSec, rot.y + rotSpeed.y * dtSec, rot.z + rotSpeed.z * dtSec);
      // `pose` still holds the values of the previous object, so position, rotation and scale must
      // all be set.
      pose.position.copy(pos);
      pose.rotation.copy(rot);
      pose.scale.copy(rock.scale);
      writePose(this.rockCrowd, i);
    }
  }

  private sail(boat: CloudBoat, dtSec: number, t: number): void {
    const { pos, vel, group } = boat;
    // Read before `fly` changes the velocity, to measure how far the boat turns in this frame.
    const before = Math.atan2(vel.x, vel.z);
    fly(boat, BOAT_HABIT, dtSec, this.rng);
    enforceKeepOut(pos, vel, BOAT_HABIT.band.minR, BOAT_HABIT.band.maxR);
    const heading = Math.atan2(vel.x, vel.z);
    // The heading jumps at plus or minus pi, so the difference has to be wrapped. A turn of 0.04
    // rad in one frame already gives the steepest bank, 6.5 * 0.04 = 0.26.
    const bank = clamp(-6.5 * wrapAngleDelta(before, heading), -STEEPEST_BANK, STEEPEST_BANK);
    // Closes the gap by 30 percent at 0.1 s. The cap of 1 prevents overshooting on long steps.
    boat.bankRad += (bank - boat.bankRad) * Math.min(1, 3 * dtSec);
    const climb = Math.atan2(vel.y, Math.hypot(vel.x, vel.z));
    // The bobbing is added to the drawn position alone, so it does not disturb the flight.
    group.position.set(pos.x, pos.y + 0.55 * Math.sin(1.15 * t + boat.bobPhase), pos.z);
    // With the order YXZ the heading is the outermost turn, so pitch and bank stay relative to the
    // boat. The climb is negated because a positive turn about x lowers the bow at +z.
    group.rotation.set(clamp(-climb, -STEEPEST_PITCH, STEEPEST_PITCH), heading, boat.bankRad, 'YXZ');
    group.settle();
  }

  private moveCranes(dtSec: number): void {
    const { minR, maxR } = CRANE_HABIT.band;
    for (let i = 0; i < CRANES * this.share; i += 1) {
      const crane = this.cranes[i]!;
      fly(crane, CRANE_HABIT, dtSec, this.rng);
      enforceKeepOut(crane.pos, crane.vel, minR, maxR);
      pose.position.copy(crane.pos);
      // `lookAt` turns +z toward the target and starts from `pose.position`, which therefore has
      // to be set first.
      pose.lookAt(ahead.copy(crane.pos).add(crane.vel));
      pose.scale.setScalar(crane.scale);
      writePose(this.craneCrowd, i);
    }
  }

  private moveClouds(dtSec: number, t: number): void {
    const { x, z } = SKY_REALM_CENTER;
    for (let i = 0; i < CLOUDS * this.share; i += 1) {
      const cloud = this.clouds[i]!;
      const { pos, scale, bobPhase } = cloud;
      pos.x += cloud.vx * dtSec;
      pos.z += cloud.vz * dtSec;
      // The offset from the centre is mirrored and shortened, so the cloud enters again upwind and
      // drifts across once more.
      if (Math.hypot(pos.x - x, pos.z - z) > CLOUD_REACH) {
        pos.x = x - RETURN_SHARE * (pos.x - x);
        pos.z = z - RETURN_SHARE * (pos.z - z);
      } else {
        // Without a velocity to reverse, a cloud that meets the inner border is set back onto it
        // each frame and slides around it.
        enforceKeepOut(pos, null, cloud.minR, CLOUD_REACH);
      }
      pushOutsideSanctuaries(pos, CLOUD_BERTH, null);
      const breath = 1 + 0.04 * Math.sin(0.25 * t + bobPhase);
      pose.position.set(pos.x, cloud.baseY + cloud.bobAmp * Math.sin(0.35 * t + bobPhase), pos.z);
      // Also clears the tilt that the cranes have left in `pose`.
      pose.rotation.set(0, cloud.rotY + 0.015 * t, 0);
      pose.scale.set(scale.x * breath, scale.y, scale.z * breath);
      writePose(this.cloudCrowd, i);
    }
  }
}

function createRock(rng: SeededRandom): WanderingRock {
  const { band } = ROCK_HABIT;
  const pos = polarPoint(
    rng.range(0, 2 * Math.PI),
    rng.range(band.minR, band.maxR),
    rng.range(band.minY, band.maxY),
  );
  pushOutsideSanctuaries(pos, ROCK_BERTH, null);
  const slight = () => rng.range(-0.07, 0.07);
  // `launch` sets just the initial velocity. The `speed` below replaces the one from
  // `startFlight`, and `fly` gradually steers toward it.
  return {
    ...startFlight(pos, ROCK_HABIT, { launch: rng.range(1.5, 3.7), retargetSec: rng.range(4, 14) }, rng),
    speed: rng.range(1.4, 4),
    scale: new Vector3(rng.range(0.75, 2.85), rng.range(0.75, 3.15), rng.range(0.75, 2.85)),
    rot: new Euler(rng.range(-0.2, 0.2), rng.range(0, 2 * Math.PI), rng.range(-0.2, 0.2)),
    rotSpeed: new Vector3(slight(), rng.range(-0.12, 0.12), slight()),
  };
}

function createBoat(group: RealmObject, rng: SeededRandom): CloudBoat {
  const pos = pickRandomSkyPoint(BOAT_HABIT.band, rng);
  const start = { launch: rng.range(5.5, 9), retargetSec: rng.range(7, 18) };
  const flight = startFlight(pos, BOAT_HABIT, start, rng);
  const bobPhase = rng.range(0, 2 * Math.PI);
  // The boat's own speed replaces the launch speed and applies from the first `fly`, because boats
  // are steady.
  return { ...flight, speed: rng.range(5.5, 9.3), group, bobPhase, bankRad: 0 };
}

function createCrane(rng: SeededRandom): Crane {
  const pos = pickRandomSkyPoint(CRANE_HABIT.band, rng);
  const start = { launch: rng.range(7.5, 12), retargetSec: rng.range(4, 12) };
  return { ...startFlight(pos, CRANE_HABIT, start, rng), scale: rng.range(1.05, 1.6) };
}

function startFlight(
  pos: Vector3,
  { band }: FlightHabit,
  { launch, retargetSec }: { launch: number; retargetSec: number },
  rng: SeededRandom,
): Flyer {
  const target = pickRandomSkyPoint(band, rng);
  // The target is cloned because `sub` changes its vector in place. `pos` itself goes into the
  // flyer, so the caller must not reuse it.
  const vel = target.clone().sub(pos).setLength(launch);
  return { pos, vel, target, speed: launch, retargetSec };
}

function createCloud(k: number, rng: SeededRandom): DriftingCloud {
  const { minR, maxR, height, haste, size } = CLOUD_BANDS[k % CLOUD_BANDS.length]!;
  // Clouds are spaced evenly by about 0.075 rad. The random shift of up to 0.125 is larger, so
  // neighbours may swap places.
  const angle = (2 * Math.PI * k) / CLOUDS + rng.range(-0.125, 0.125);
  const pos = polarPoint(angle, rng.range(minR, maxR), rng.range(...height));
  pushOutsideSanctuaries(pos, CLOUD_BERTH, null);
  // All clouds share roughly one wind, from 0.105 to 0.655 rad, so each drifts toward both +x and
  // +z.
  const heading = 0.38 + rng.range(-0.275, 0.275);
  const speed = rng.range(1.4, 3.6) * haste;
  const s = rng.range(...size);
  return {
    pos,
    baseY: pos.y,
    vx: speed * Math.cos(heading),
    vz: speed * Math.sin(heading),
    scale: new Vector3(s * rng.range(1.15, 1.55), 0.56 * s, s * rng.range(0.9, 1.25)),
    rotY: rng.range(0, 2 * Math.PI),
    bobPhase: rng.range(0, 2 * Math.PI),
    bobAmp: rng.range(0.5, 1.4),
    minR,
  };
}

function writePose(crowd: Crowd, index: number): void {
  // `pose` belongs to no scene, so its matrix is composed here by hand.
  pose.updateMatrix();
  crowd.placeAt(index, pose.matrix);
}

/**
 * Scratch objects that spare an allocation per object and frame. Their contents are valid only
 * until the next object is posed.
 */
const pose = new Object3D();
const ahead = new Vector3();
