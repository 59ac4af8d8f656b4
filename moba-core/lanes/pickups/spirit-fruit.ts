/*
 * Grows healing plants in up to two jungle zones and turns a harvested plant into orbs that heroes
 * eat by coming close. On a tick the spawner first tends its zones, then looks for a taker for
 * each ripe orb. A zone alternates between holding a living plant and waiting for its next spawn
 * time; harvesting or losing the plant starts the next wait. Orbs are ordinary units that carry
 * their own ripening time, so the spawner keeps no list of them. Spawn times, spots and orb flight
 * draw from the passed random stream, so the order of the draws is part of the result.
 */
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyHeal, restoreMana } from '#core/combat/heals-and-shields';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import type { Xoshiro128Random } from '#core/kernel/random-streams';
import { getSpiritFruitSpots, type SpiritFruitSpot } from '#core/lanes/pickups/fruit-spots';
import { findNearestTaker, usePickup } from '#core/lanes/pickups/neutral-pickup';
import type { MapLayout, ModeRules } from '#core/model/map-layout';
import type { SpiritFruitZoneId } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { SPIRIT_FRUIT_ORB_TEMPLATE_ID } from '#core/model/unit-kinds';
import type { SpiritFruitCallbacks } from '#core/model/world-contexts';

export const SPIRIT_FRUIT_PLANT_TEMPLATE_ID = 'spirit_fruit_plant';

const PLANT = { name: '甘露灵果', radius: 58 };
const ORB = {
  name: '灵露仙果',
  radius: 36,
  lifetimeSec: 60,
  /** Time before a new orb can be eaten. */
  ripenSec: 0.28,
  reach: 115,
};
const SCHEDULE = { firstMinSec: 180, firstMaxSec: 240, respawnMinSec: 210, respawnMaxSec: 300 };
/**
 * Chance to reroute a draw that hit the previous spot. With four spots, the same one comes up
 * again in 0.25 * 0.28, or 7 percent of cases.
 */
const MOVE_AWAY_CHANCE = 0.72;
/**
 * Angles are in radians. An orb is aimed 160 to 305 units away from the plant, which is `nearest`
 * plus a random part of `spread`.
 */
const SCATTER = {
  orbs: 5,
  nearest: 160,
  spread: 145,
  /** Half the angle of the fan in which orbs fly, away from the hero who broke the plant. */
  fan: 1.12,
  jitter: 0.22,
  /** A hero closer to the plant than this gives no direction. */
  noDirectionWithin: 5,
  landingRadius: 28,
  landingSearch: 240,
};
/**
 * Shares are fractions of the hero's maximum, to which a flat part and a part per level are added.
 */
const MEAL = {
  hpShare: 0.035,
  hp: 12,
  hpPerLevel: 7,
  mpShare: 0.06,
  mp: 15,
  mpPerLevel: 4,
  slow: 0.35,
  slowSec: 0.25,
};
/** Heals from this amount on are reported by the heal function itself; smaller ones are reported here. */
const SELF_REPORTED_HEAL = 8;

export interface SpiritFruitOptions {
  firstSpawnMinSec?: number;
  firstSpawnMaxSec?: number;
  respawnMinSec?: number;
  respawnMaxSec?: number;
}

/**
 * State of one jungle zone. While `activePlantId` is set, `nextSpawnAt` is ignored; it counts
 * again once the plant is gone.
 */
export interface SpiritFruitZone {
  zone: SpiritFruitZoneId;
  spots: readonly SpiritFruitSpot[];
  activePlantId: number | null;
  lastSpotId: string | null;
  nextSpawnAt: number;
}

/** Plants in the upper and lower jungle that burst into fruit orbs, which heal any hero. */
export class SpiritFruitSpawner {
  /** Upper before lower; the order determines which random numbers they get. */
  readonly zones: readonly SpiritFruitZone[];
  readonly firstMin: number;
  readonly firstMax: number;
  readonly respawnMin: number;
  readonly respawnMax: number;
  /**
   * Whether the first spawn times have been drawn. Until then the zones hold `firstMin` as a
   * placeholder, because the constructor has no random stream.
   */
  initializedTimers = false;

  constructor(map: MapLayout, _mode: ModeRules, options: SpiritFruitOptions = {}) {
    this.firstMin = options.firstSpawnMinSec ?? SCHEDULE.firstMinSec;
    this.firstMax = options.firstSpawnMaxSec ?? SCHEDULE.firstMaxSec;
    this.respawnMin = options.respawnMinSec ?? SCHEDULE.respawnMinSec;
    this.respawnMax = options.respawnMaxSec ?? SCHEDULE.respawnMaxSec;
    this.zones = createZones(map, this.firstMin);
  }

  /** Runs every tick over all units. */
  step(
    now: number,
    tick: number,
    rng: Xoshiro128Random,
    callbacks: SpiritFruitCallbacks,
    spawning = true,
  ): void {
    // With `spawning` off, no timers are drawn and no zone is freed or planted, but orbs already
    // lying around can still be eaten.
    if (spawning) this.growPlants(now, rng, callbacks);
    const units = callbacks.getUnits();
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      // An orb without `collectableAt` counts as ripe at once.
      if (!unit.alive || !isOrb(unit) || now < (unit.customState.collectableAt ?? 0)) continue;
      const hero = findNearestTaker(units, unit, ORB.reach);
      if (hero) eatOrb(hero, unit, now, tick, callbacks);
    }
  }

  /**
   * Moves the plant to walkable ground near the given point. Without a `zone` the plant belongs to
   * none, so harvesting it throws orbs but starts no respawn timer. With one, its id replaces
   * whatever plant the zone had noted.
   */
  spawnPlantAt(x: number, y: number, callbacks: SpiritFruitCallbacks, zone?: SpiritFruitZoneId): Unit {
    const spot = callbacks.navGrid.findNearestWalkable(x, y, 'neutral', true);
    const plant = callbacks.spawnNeutralPlant({
      templateId: SPIRIT_FRUIT_PLANT_TEMPLATE_ID,
      name: PLANT.name,
      x: spot.x,
      y: spot.y,
      radius: PLANT.radius,
      selectable: true,
      durationSec: Infinity,
    });
    const home = this.zones.find((candidate) => candidate.zone === zone);
    if (home) home.activePlantId = plant.id;
    return plant;
  }

  /** Frees the plant's zone and spawns the fruit orbs, which it returns. */
  onPlantHarvested(
    plant: Unit,
    harvester: Unit | null,
    now: number,
    rng: Xoshiro128Random,
    callbacks: SpiritFruitCallbacks,
  ): Unit[] {
    // Finds nothing for a plant that was spawned without a zone.
    const home = this.zones.find(({ activePlantId }) => activePlantId === plant.id);
    // This draws a random number before the orbs do; swapping the two would change where orbs land
    // for the same seed.
    if (home) this.restZone(home, now, rng);

    const hasDirection =
      harvester !== null && dist(harvester.x, harvester.y, plant.x, plant.y) > SCATTER.noDirectionWithin;
    // The angle points from the harvester through the plant. A hero at (0, 0) who breaks a plant
    // at (100, 0) gets angle 0, so the orbs fly on to the far side. Without a usable direction the
    // base is random.
    const base = hasDirection
      ? atan2(plant.y - harvester.y, plant.x - harvester.x)
      : rng.next() * 2 * Math.PI;
    // The offsets below are doubled, so this is the reach to either side: 1.12 for the fan, or
    // half a turn each way for a full circle.
    const spread = hasDirection ? SCATTER.fan : Math.PI;
    const orbs: Unit[] = [];
    for (let i = 0; i < SCATTER.orbs; i++) {
      // Runs evenly from -0.5 to 0.5. Five orbs get -0.5, -0.25, 0, 0.25 and 0.5, which in the fan
      // means -1.12, -0.56, 0, 0.56 and 1.12 before jitter. The division needs at least two orbs.
      const offset = i / (SCATTER.orbs - 1) - 0.5;
      const angle = base + offset * spread * 2 + (rng.next() - 0.5) * SCATTER.jitter;
      orbs.push(throwOrb(plant, angle, SCATTER.nearest + rng.next() * SCATTER.spread, now, callbacks));
    }
    return orbs;
  }

  private growPlants(now: number, rng: Xoshiro128Random, callbacks: SpiritFruitCallbacks): void {
    // First times are points on the match clock, not delays from now. If spawning starts after
    // such a time, the plant grows in this same call.
    if (!this.initializedTimers && this.zones.length > 0) {
      this.initializedTimers = true;
      for (const zone of this.zones) zone.nextSpawnAt = rollBetween(rng, this.firstMin, this.firstMax);
    }
    for (const zone of this.zones) {
      if (zone.activePlantId !== null) {
        // A plant that disappeared without being harvested also frees its zone.
        if (!callbacks.getUnit(zone.activePlantId)?.alive) this.restZone(zone, now, rng);
      } else if (now >= zone.nextSpawnAt) {
        const spot = chooseSpot(zone, rng);
        // Must be noted for the next `chooseSpot`, which compares against it.
        zone.lastSpotId = spot.id;
        this.spawnPlantAt(spot.x, spot.y, callbacks, zone.zone);
      }
    }
  }

  /**
   * The wait starts at the harvest or at the tick that notices the loss: a plant harvested at 400
   * is followed by one between 610 and 700 by default.
   */
  private restZone(zone: SpiritFruitZone, now: number, rng: Xoshiro128Random): void {
    zone.activePlantId = null;
    zone.nextSpawnAt = now + rollBetween(rng, this.respawnMin, this.respawnMax);
  }
}

export function isSpiritFruitUnit(unit: Unit): boolean {
  return isOrb(unit) || isSpiritFruitPlant(unit);
}

export function isSpiritFruitPlant(unit: Unit): boolean {
  return unit.kind === 'summon' && unit.summonData?.templateId === SPIRIT_FRUIT_PLANT_TEMPLATE_ID;
}

/** A number in [min, max); returns `min` without using a random number when the range is empty. */
export function rollBetween(rng: Xoshiro128Random, min: number, max: number): number {
  return max <= min ? min : min + rng.next() * (max - min);
}

function isOrb(unit: Unit): boolean {
  return unit.kind === 'summon' && unit.summonData?.templateId === SPIRIT_FRUIT_ORB_TEMPLATE_ID;
}

/**
 * Zones without spots are dropped, so `chooseSpot` can rely on having at least one.
 */
function createZones(map: MapLayout, nextSpawnAt: number): SpiritFruitZone[] {
  const spots = getSpiritFruitSpots(map);
  return (['upper', 'lower'] as const)
    .map((zone) => ({
      zone,
      spots: spots.filter((spot) => spot.zone === zone),
      activePlantId: null,
      lastSpotId: null,
      nextSpawnAt,
    }))
    .filter((zone) => zone.spots.length > 0);
}

/** Usually avoids the previous spot. */
function chooseSpot({ spots, lastSpotId }: SpiritFruitZone, rng: Xoshiro128Random): SpiritFruitSpot {
  const spot = spots[rng.int(0, spots.length)]!;
  // The second random number is drawn just when the first pick repeats the previous spot and there
  // is another to go to.
  if (spots.length === 1 || spot.id !== lastSpotId || rng.next() >= MOVE_AWAY_CHANCE) return spot;
  // Takes the first other spot in list order, without a further draw.
  return spots.find(({ id }) => id !== lastSpotId) ?? spot;
}

function throwOrb(
  plant: Unit,
  angle: number,
  distance: number,
  now: number,
  { navGrid, spawnNeutralPlant }: SpiritFruitCallbacks,
): Unit {
  // The aimed point may not be usable ground, so the orb is placed at the point the grid returns.
  const spot = navGrid.resolveBlinkPoint(
    plant.x,
    plant.y,
    plant.x + cos(angle) * distance,
    plant.y + sin(angle) * distance,
    distance,
    SCATTER.landingRadius,
    'neutral',
    SCATTER.landingSearch,
  );
  const orb = spawnNeutralPlant({
    templateId: SPIRIT_FRUIT_ORB_TEMPLATE_ID,
    name: ORB.name,
    x: spot.x,
    y: spot.y,
    radius: ORB.radius,
    selectable: false,
    durationSec: ORB.lifetimeSec,
  });
  // `step` compares this with the match time before it looks for a taker.
  orb.customState.collectableAt = now + ORB.ripenSec;
  return orb;
}

function eatOrb(hero: Unit, orb: Unit, now: number, tick: number, { events }: SpiritFruitCallbacks): void {
  usePickup(orb);
  const { maxHp, maxMp } = hero.stats;
  // A level 10 hero with 2000 maximum health gets 70 + 12 + 70 = 152.
  const meal = MEAL.hpShare * maxHp + MEAL.hp + MEAL.hpPerLevel * hero.level;
  const healed = applyHeal(orb, hero, meal, now, { events, tick });
  restoreMana(hero, MEAL.mpShare * maxMp + MEAL.mp + MEAL.mpPerLevel * hero.level);
  applyCc(
    hero,
    {
      type: 'slow',
      duration: MEAL.slowSec,
      magnitude: MEAL.slow,
      sourceId: orb.id,
      key: 'spirit_fruit_slow',
    },
    now,
  );
  // A heal of 5 is emitted below, one of 8 or more would be reported twice, and one of 0 is not
  // worth an event.
  if (healed <= 0 || healed >= SELF_REPORTED_HEAL) return;
  events.emit({
    type: 'Heal',
    tick,
    timeSec: now,
    sourceId: orb.id,
    targetId: hero.id,
    amount: healed,
  });
}
