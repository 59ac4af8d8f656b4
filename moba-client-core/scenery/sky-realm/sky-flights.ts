import { Vector3 } from 'three';
import {
  GATE_VISTA,
  pointOf,
  SANCTUARY_PLACES,
  SKY_REALM_CENTER,
} from '#client/scenery/sky-realm/realm-places';
import type { SeededRandom } from '#core/kernel/random-streams';

/** The ring-shaped area around the centre of the realm in which objects fly. */
interface FlightBand {
  minR: number;
  maxR: number;
  minY: number;
  maxY: number;
}

export interface Flyer {
  pos: Vector3;
  vel: Vector3;
  target: Vector3;
  speed: number;
  retargetSec: number;
}

/** How a kind of flying object moves. */
export interface FlightHabit {
  band: FlightBand;
  /** It chooses a new destination when it is this close to the old one, in metres. */
  arrival: number;
  /** Seconds until it chooses a new destination anyway. */
  patience: readonly [from: number, to: number];
  agility: number;
  /** Keeps a constant speed. Rocks do not: they speed up and slow down when they turn. */
  isSteady: boolean;
}

export function pickRandomSkyPoint({ minR, maxR, minY, maxY }: FlightBand, rng: SeededRandom): Vector3 {
  const angle = rng.range(0, 2 * Math.PI);
  const radius = minR + Math.sqrt(rng.next()) * (maxR - minR);
  return polarPoint(angle, radius, rng.range(minY, maxY));
}

export function polarPoint(angle: number, radius: number, height: number): Vector3 {
  const { x, z } = SKY_REALM_CENTER;
  return new Vector3(x + radius * Math.cos(angle), height, z + radius * Math.sin(angle));
}

/** Moves an object toward its destination within its area. Allocates only when it chooses a new one. */
export function fly(flyer: Flyer, habit: FlightHabit, dtSec: number, rng: SeededRandom): void {
  const { pos, vel } = flyer;
  const { band, arrival, patience, agility, isSteady } = habit;
  flyer.retargetSec -= dtSec;
  if (flyer.retargetSec <= 0 || pos.distanceToSquared(flyer.target) < arrival * arrival) {
    flyer.target = pickRandomSkyPoint(band, rng);
    flyer.retargetSec = rng.range(...patience);
  }
  wish.copy(flyer.target).sub(pos).normalize().multiplyScalar(flyer.speed);
  vel.lerp(wish, Math.min(1, agility * dtSec));
  if (isSteady && vel.lengthSq() > 0.0001) vel.setLength(flyer.speed);
  pos.addScaledVector(vel, dtSec);
  pos.y = Math.min(band.maxY, Math.max(band.minY, pos.y));
}

/**
 * Moves an object back into the ring, and reverses and weakens the part of its velocity that carried it out.
 */
export function enforceKeepOut(pos: Vector3, vel: Vector3 | null, minR: number, maxR: number): void {
  const { x, z } = SKY_REALM_CENTER;
  const distance = Math.hypot(pos.x - x, pos.z - z) || 0.001;
  const bound = distance < minR ? minR : distance > maxR ? maxR : 0;
  if (bound === 0) return;
  const dirX = (pos.x - x) / distance;
  const dirZ = (pos.z - z) / distance;
  pos.x = x + dirX * bound;
  pos.z = z + dirZ * bound;
  const inward = bound === maxR ? -1 : 1;
  turnBack(vel, dirX * inward, dirZ * inward, 1.6);
}

/** Moves an object out of the circles around the sanctuaries and the heavenly gate. */
export function pushOutsideSanctuaries(pos: Vector3, radius: number, vel: Vector3 | null): void {
  for (const home of SANCTUARY_HOMES) pushOutside(pos, home, radius, vel);
  pushOutside(pos, GATE_VISTA, radius + GATE_MARGIN, vel);
}

const SANCTUARY_HOMES = Object.values(SANCTUARY_PLACES).map(pointOf);
const GATE_MARGIN = 40;

function pushOutside(
  pos: Vector3,
  home: { readonly x: number; readonly z: number },
  radius: number,
  vel: Vector3 | null,
): void {
  const distance = Math.hypot(pos.x - home.x, pos.z - home.z) || 0.001;
  if (distance >= radius) return;
  const dirX = (pos.x - home.x) / distance;
  const dirZ = (pos.z - home.z) / distance;
  pos.x = home.x + dirX * radius;
  pos.z = home.z + dirZ * radius;
  turnBack(vel, dirX, dirZ, 1.5);
}

/** Removes the part of a velocity that points against the direction, multiplied by `bounce`. */
function turnBack(vel: Vector3 | null, dirX: number, dirZ: number, bounce: number): void {
  if (!vel) return;
  const along = vel.x * dirX + vel.z * dirZ;
  if (along >= 0) return;
  vel.x -= bounce * along * dirX;
  vel.z -= bounce * along * dirZ;
}

const wish = new Vector3();
