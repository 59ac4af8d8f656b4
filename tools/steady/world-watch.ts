/*
 * Collects a short list of faults from a match that is being played. Events enter through hear,
 * while look inspects the world and each of its units; both pass what they find to report, which
 * drops repeats. The two depend on each other: look complains of a quiet match unless hear has
 * been given the damage events. Calls to look must be one second of match time apart, because time
 * spent in a wall is counted in looks.
 */
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { findBadNumber } from './bad-numbers';

export interface Fault {
  tick: number;
  text: string;
}

/** There can be 260 minions; the others are monsters, structures, wards, summons and heroes. */
const MOST_UNITS = 450;
const MOST_EVENTS_A_TICK = 600;
const QUIET_SEC = 180;
const WALLED_IN_SEC = 5;
const LATE_RESPAWN_SEC = 2;
/** Dashes, pushes and pulls never take this long. */
const LONG_MOTION_SEC = 4;
/** The same fault is often found again every second, so reports are limited. */
const MOST_FAULTS = 12;

/** Checks a running match once a second for states that must never occur. */
export class WorldWatch {
  readonly faults: Fault[] = [];
  /**
   * Keys of the faults reported so far.
   */
  private readonly known = new Set<string>();
  /**
   * For each hero, how many looks in a row have found it in a wall.
   */
  private readonly secondsInWall = new Map<number, number>();
  /** The current dash or displacement of each unit, and when it was first seen. */
  private readonly motions = new Map<number, { id: number; sinceSec: number }>();
  /**
   * Starts at 0, so a match without any damage is reported once it has run for more than 180
   * seconds.
   */
  private lastHarmSec = 0;

  constructor(private readonly world: MatchWorld) {}

  /** Receives the events of a tick. */
  hear(events: readonly MatchEvent[]): void {
    if (events.length > MOST_EVENTS_A_TICK) this.report('events', `${events.length} events in one tick`);
    for (const event of events) {
      if (event.type === 'Damage') this.lastHarmSec = event.timeSec;
      const place = findBadNumber(event);
      if (place) this.report(`event ${event.type} ${place}`, `event ${event.type} has ${place}`);
    }
  }

  look(): void {
    const { world } = this;
    const { units, timeSec } = world;
    if (units.length > MOST_UNITS) this.report('units', `${units.length} units`);
    if (timeSec - this.lastHarmSec > QUIET_SEC) this.report('quiet', `nobody was hurt for ${QUIET_SEC} s`);
    for (const unit of units) this.lookAt(unit);
    for (const records of [world.primitives.missiles, world.primitives.areas]) {
      const place = findBadNumber(records);
      if (place) this.report(`record ${place}`, `missile or area with ${place}`);
    }
  }

  report(key: string, text: string): void {
    // When the list is full, further faults are dropped and their keys are not remembered.
    if (this.known.has(key) || this.faults.length >= MOST_FAULTS) return;
    this.known.add(key);
    this.faults.push({ tick: this.world.tick, text });
  }

  private lookAt(unit: Unit): void {
    const { width, height } = this.world.map;
    const { x, y, hp, stats, alive } = unit;
    // The key names the kind of unit but not its id. If ten minions leave the map, only the first
    // is reported, while the text still tells which one it was.
    const complain = (key: string, text: string) =>
      this.report(`${unit.kind} ${key}`, `${unit.kind} ${unit.id} ${unit.heroId ?? unit.name} ${text}`);

    const place = findBadNumber(unit);
    if (place) complain(place, `has ${place}`);
    // Written as a negated range because every comparison with NaN is false: a NaN position fails
    // here too, and so does NaN health in the next check.
    if (!(x >= 0 && x <= width && y >= 0 && y <= height)) complain('place', `is off the map at ${x}, ${y}`);
    if (alive && !(hp > 0)) complain('undead', `lives with ${hp} health`);
    // One point of slack is allowed: 1001 of 1000 health passes, 1001.5 does not.
    if (hp > stats.maxHp + 1) complain('overfull', `has ${hp} of ${stats.maxHp} health`);
    if (unit.gold < 0 || unit.mp < 0) complain('debt', `has ${unit.gold} gold and ${unit.mp} mana`);
    this.lookAtMotion(unit, complain);
    if (unit.kind === 'hero') this.lookAtHero(unit, complain);
  }

  private lookAtMotion(unit: Unit, complain: (key: string, text: string) => void): void {
    const { motions, world } = this;
    // A push or pull hides a dash that is active at the same time.
    const motion = unit.activeDisplace ?? unit.activeDash;
    const known = motions.get(unit.id);
    // Without a motion the unit is forgotten, and a motion with a new id restarts the time. Two
    // dashes of 3 seconds with different ids are therefore no fault, but one that is still active
    // 4 seconds after it was first seen is.
    if (!motion) motions.delete(unit.id);
    else if (known?.id !== motion.id) motions.set(unit.id, { id: motion.id, sinceSec: world.timeSec });
    else if (world.timeSec - known.sinceSec >= LONG_MOTION_SEC) {
      const means = unit.activeDisplace ? 'a push or pull' : `a dash of ${unit.activeDash?.sourceSkillId}`;
      complain('motion', `is held by ${means} at ${unit.x}, ${unit.y}`);
    }
  }

  private lookAtHero(hero: Unit, complain: (key: string, text: string) => void): void {
    const { world, secondsInWall } = this;
    const isLate = !hero.alive && world.timeSec > hero.respawnAt + LATE_RESPAWN_SEC;
    // Late heroes are not reported while the world has a royaleZone.
    if (isLate && !world.royaleZone) complain('late', `is still dead ${LATE_RESPAWN_SEC} s after its time`);
    // Dashes and displacements may cross walls, so only a living hero without either is counted.
    const isWalledIn =
      hero.alive &&
      !hero.activeDash &&
      !hero.activeDisplace &&
      !world.navGrid.isWalkable(hero.x, hero.y, hero.team);
    // A single look outside a wall sets the count back to 0, so it takes five looks in a row to
    // report a hero.
    const seconds = isWalledIn ? (secondsInWall.get(hero.id) ?? 0) + 1 : 0;
    secondsInWall.set(hero.id, seconds);
    if (seconds >= WALLED_IN_SEC) complain('wall', `stands in a wall at ${hero.x}, ${hero.y}`);
  }
}
