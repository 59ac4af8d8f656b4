/*
 * Spawns collectable crystals on a schedule and rewards the heroes who pick them up. Each step
 * first spawns what is due, choosing a bucket, then an anchor, then a random walkable point near
 * it, and afterwards looks for a taker for each living crystal. The spawner keeps only timers and
 * counters; units, eligibility, experience and essence are handled through callbacks. Random
 * numbers come from the stream passed in, so adding, dropping or reordering a draw changes what
 * follows from the same seed.
 */
import { restoreMana } from '#core/combat/heals-and-shields';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { applyBuff, modifiersPerStack } from '#core/content/buffs/apply-buff';
import { cos, sin } from '#core/kernel/deterministic-math';
import { distSq } from '#core/kernel/geometry';
import type { Xoshiro128Random } from '#core/kernel/random-streams';
import {
  getSpiritCrystalAnchors,
  type SpiritCrystalAnchor,
  type SpiritCrystalBucket,
} from '#core/lanes/pickups/crystal-anchors';
import { findNearestTaker, usePickup } from '#core/lanes/pickups/neutral-pickup';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout, ModeRules } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import { isSpiritCrystalUnit, SPIRIT_CRYSTAL_TEMPLATE_ID } from '#core/model/unit-kinds';
import type { SpiritCrystalCallbacks } from '#core/model/world-contexts';

const NAME = '灵兵晶核';
const RADIUS = 42;
const LIFETIME_SEC = 180;

/**
 * `jitterSec` is the full width of the variation: 6 means up to 3 s earlier or later.
 */
const SCHEDULE = {
  firstSec: 45,
  firstTrainingSec: 8,
  firstCount: 2,
  earlyIntervalSec: 42,
  lateIntervalSec: 35,
  jitterSec: 6,
  shortestSec: 15,
  /** From this time on, crystals spawn more often, and more of them in the river. */
  lateFromSec: 600,
  /** Before this time, only positions near early fights are used. */
  earlyPlacesUntilSec: 240,
};
const RIVER_CHANCE = { early: 0.42, late: 0.5 };
const MOST_ALIVE = { classic: 5, small: 3 };

/**
 * A spawn point lies 80 to 440 from its anchor, before it is moved to walkable ground.
 */
const PLACEMENT = { tries: 12, nearest: 80, spread: 360, farFromOthers: 1600 };
/**
 * Minimum distances, except `pitShare`, which is a share of each pit's own radius. `base` applies
 * to structures that are not turrets.
 */
const KEEP_OFF = { fountain: 3500, smallMapFountain: 2200, pitShare: 0.88, turret: 900, base: 700 };

/**
 * `reach` is added to the hero's radius. With 1000 maximum mana a crystal restores 80; below 312.5
 * the minimum of 25 takes over.
 */
const PICKUP = { reach: 125, essence: 45, xp: 15, leastMana: 25, manaShare: 0.08 };
/**
 * `one` and `two` are the total speed bonus at one and two stacks, not the bonus per stack.
 */
const HASTE = { key: 'spirit_crystal_haste', durationSec: 5, maxStacks: 2, one: 0.18, two: 0.3 };

/**
 * Each value given replaces its default, and 0 counts as given.
 */
export interface SpiritCrystalOptions {
  firstSpawnSec?: number;
  initialCount?: number;
  respawnEarlySec?: number;
  respawnLateSec?: number;
  maxActive?: number;
  lifetimeSec?: number;
}

export interface SpiritCrystalStats {
  totalSpawned: number;
  sideBalance: number;
  collectedByTeam: Record<PlayTeam, number>;
  nextSpawnAt: number;
}

/**
 * Crystals in the river and jungle that only support commanders can collect. They give essence to the team
 * and speed to the hero.
 */
export class SpiritCrystalSpawner {
  readonly anchors: readonly SpiritCrystalAnchor[];
  readonly firstSpawnSec: number;
  readonly initialCount: number;
  readonly respawnEarlySec: number;
  readonly respawnLateSec: number;
  readonly maxActive: number;
  readonly lifetimeSec: number;

  /**
   * Set at the first due spawn, whether or not that wave could place a crystal.
   */
  initialWaveSpawned = false;
  nextSpawnAt: number;
  /** Number of crystals spawned in the blue half minus those in the red half. */
  sideBalance = 0;
  /**
   * Counts crystals from `spawnCrystalAt` too, which leave `sideBalance` as it is.
   */
  totalSpawned = 0;
  readonly collectedByTeam: Record<PlayTeam, number> = { blue: 0, red: 0 };

  constructor(
    readonly map: MapLayout,
    mode: ModeRules,
    options: SpiritCrystalOptions = {},
  ) {
    this.anchors = getSpiritCrystalAnchors(map);
    this.firstSpawnSec =
      options.firstSpawnSec ?? (mode.isTrainingMode ? SCHEDULE.firstTrainingSec : SCHEDULE.firstSec);
    this.initialCount = options.initialCount ?? SCHEDULE.firstCount;
    this.respawnEarlySec = options.respawnEarlySec ?? SCHEDULE.earlyIntervalSec;
    this.respawnLateSec = options.respawnLateSec ?? SCHEDULE.lateIntervalSec;
    this.maxActive = options.maxActive ?? (isSmallMap(map) ? MOST_ALIVE.small : MOST_ALIVE.classic);
    this.lifetimeSec = options.lifetimeSec ?? LIFETIME_SEC;
    this.nextSpawnAt = this.firstSpawnSec;
  }

  /** Runs every tick over all units. */
  step(
    now: number,
    tick: number,
    rng: Xoshiro128Random,
    callbacks: SpiritCrystalCallbacks,
    spawning = true,
  ): void {
    // With `spawning` off, pickups go on and the due time stays put, so an overdue spawn follows
    // in the first step that allows it. However late it is, one step handles a single due spawn.
    if (spawning && this.anchors.length > 0 && now >= this.nextSpawnAt) this.spawnDue(now, rng, callbacks);
    const units = callbacks.getUnits();
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      if (!unit.alive || !isSpiritCrystalUnit(unit)) continue;
      // Eligibility is part of the search, so a nearer hero who may not collect does not block one
      // who may.
      const hero = findNearestTaker(callbacks.getHeroes(), unit, PICKUP.reach, callbacks.canHeroPickup);
      // Only blue and red have a counter.
      if (!hero || hero.team === 'neutral') continue;
      // Used up before the reward, so the callbacks already see a dead crystal and it cannot be
      // collected twice.
      usePickup(unit);
      this.collectedByTeam[hero.team]++;
      rewardCollector(hero, unit, now, tick, callbacks);
    }
  }

  /**
   * Places a crystal on the nearest walkable ground without looking at the limit, the safety
   * distances or the balance. Callers that need those go through `spawnRandomCrystal`.
   */
  spawnCrystalAt(
    x: number,
    y: number,
    callbacks: SpiritCrystalCallbacks,
    lifetimeSec = this.lifetimeSec,
  ): Unit {
    const spot = callbacks.navGrid.findNearestWalkable(x, y, 'neutral');
    this.totalSpawned++;
    return callbacks.spawnNeutralCrystal({
      templateId: SPIRIT_CRYSTAL_TEMPLATE_ID,
      name: NAME,
      x: spot.x,
      y: spot.y,
      radius: RADIUS,
      durationSec: lifetimeSec,
    });
  }

  /** Spawns one crystal, far from the others if possible; null when there are enough already. */
  spawnRandomCrystal(
    now: number,
    rng: Xoshiro128Random,
    callbacks: SpiritCrystalCallbacks,
    forcedBucket?: SpiritCrystalBucket,
  ): Unit | null {
    const alive = listAliveSpiritCrystals(callbacks.getUnits());
    if (this.anchors.length === 0 || alive.length >= this.maxActive) return null;
    const bucket = forcedBucket ?? this.chooseFairBucket(now, rng);
    const { x, y } = this.findSpot(this.candidates(bucket, now), alive, rng, callbacks);
    // Follows the chosen bucket, forced or not, rather than the final position. If the first wave
    // used the blue half, the balance is 1 and the next jungle crystal drawn goes to red.
    if (bucket === 'blue_half') this.sideBalance++;
    if (bucket === 'red_half') this.sideBalance--;
    return this.spawnCrystalAt(x, y, callbacks);
  }

  /** The river is neutral; the two halves of the jungle alternate. */
  chooseFairBucket(now: number, rng: Xoshiro128Random): SpiritCrystalBucket {
    // At 300 s with a balance of 1, a draw below 0.42 gives the river and anything else the red
    // half. Only a balance of 0 needs a second draw.
    const riverChance = now >= SCHEDULE.lateFromSec ? RIVER_CHANCE.late : RIVER_CHANCE.early;
    if (rng.next() < riverChance) return 'river';
    if (this.sideBalance >= 1) return 'red_half';
    if (this.sideBalance <= -1) return 'blue_half';
    return randomHalf(rng);
  }

  /** Outside bases, epic monster pits and the range of turrets. */
  isSafeSpawnPoint(x: number, y: number, structures: readonly Unit[]): boolean {
    const { fountain, pits } = this.map;
    const fountainGap = isSmallMap(this.map) ? KEEP_OFF.smallMapFountain : KEEP_OFF.fountain;
    if (isWithin(fountain.blue, x, y, fountainGap) || isWithin(fountain.red, x, y, fountainGap)) return false;
    if (pits.some(({ center, radius }) => isWithin(center, x, y, radius * KEEP_OFF.pitShare))) return false;
    // Only living structures count, so ground opens up once a turret has fallen.
    return !structures.some(
      (unit) => unit.alive && isWithin(unit, x, y, unit.kind === 'turret' ? KEEP_OFF.turret : KEEP_OFF.base),
    );
  }

  /**
   * The team counters are copied, so the result is a snapshot that later pickups do not change.
   */
  getStats(): SpiritCrystalStats {
    const { totalSpawned, sideBalance, collectedByTeam, nextSpawnAt } = this;
    return { totalSpawned, sideBalance, collectedByTeam: { ...collectedByTeam }, nextSpawnAt };
  }

  private spawnDue(now: number, rng: Xoshiro128Random, callbacks: SpiritCrystalCallbacks): void {
    if (this.initialWaveSpawned) {
      this.spawnRandomCrystal(now, rng, callbacks);
    } else {
      this.initialWaveSpawned = true;
      this.spawnFirstWave(now, rng, callbacks);
    }
    // The next time is set even if the limit prevented a spawn, so a full map skips its turn
    // instead of retrying each tick. By default the gap is 39 to 45 s early and 32 to 38 s late;
    // the 15 s minimum matters only for shorter intervals from the options.
    const interval = now >= SCHEDULE.lateFromSec ? this.respawnLateSec : this.respawnEarlySec;
    const jitter = (rng.next() - 0.5) * SCHEDULE.jitterSec;
    this.nextSpawnAt = now + Math.max(SCHEDULE.shortestSec, interval + jitter);
  }

  private spawnFirstWave(now: number, rng: Xoshiro128Random, callbacks: SpiritCrystalCallbacks): void {
    // Two or more mean one crystal in the river and one in a random half, so both teams have a
    // shared target at the start. A count of 1 takes the fair choice, and 0 spawns nothing.
    if (this.initialCount >= 2) {
      this.spawnRandomCrystal(now, rng, callbacks, 'river');
      this.spawnRandomCrystal(now, rng, callbacks, randomHalf(rng));
      return;
    }
    for (let i = 0; i < this.initialCount; i++) this.spawnRandomCrystal(now, rng, callbacks);
  }

  private candidates(bucket: SpiritCrystalBucket, now: number): readonly SpiritCrystalAnchor[] {
    const inBucket = this.anchors.filter((anchor) => anchor.bucket === bucket);
    const early =
      now < SCHEDULE.earlyPlacesUntilSec ? inBucket.filter((anchor) => anchor.earlyEligible) : inBucket;
    // Widens from early places to the whole bucket to all anchors. The result is never empty,
    // because the caller has already ruled out a spawner without anchors; the random index in
    // `findSpot` depends on that.
    return [early, inBucket, this.anchors].find((list) => list.length > 0)!;
  }

  /** Tries random points and returns the first one far from all crystals, or else the farthest. */
  private findSpot(
    candidates: readonly SpiritCrystalAnchor[],
    alive: readonly Unit[],
    rng: Xoshiro128Random,
    { navGrid, getStructures }: SpiritCrystalCallbacks,
  ): Vec2 {
    let best: Vec2 | null = null;
    let bestGapSq = -1;
    for (let i = 0; i < PLACEMENT.tries; i++) {
      const anchor = candidates[rng.int(0, candidates.length)]!;
      const angle = rng.next() * 2 * Math.PI;
      const away = PLACEMENT.nearest + rng.next() * PLACEMENT.spread;
      const [x, y] = [anchor.x + cos(angle) * away, anchor.y + sin(angle) * away];
      // Moved to walkable ground before the safety check, since the move itself could lead into
      // the range of a turret.
      const spot = navGrid.findNearestWalkable(x, y, 'neutral');
      if (!this.isSafeSpawnPoint(spot.x, spot.y, getStructures())) continue;
      // Without other crystals the minimum of nothing is Infinity, so the first safe point wins
      // and ends the loop.
      const gapSq = Math.min(...alive.map((crystal) => distSq(crystal.x, crystal.y, spot.x, spot.y)));
      if (gapSq > bestGapSq) {
        best = spot;
        bestGapSq = gapSq;
      }
      if (gapSq >= PLACEMENT.farFromOthers * PLACEMENT.farFromOthers) break;
    }
    // When no try was safe, an anchor itself serves, and `spawnCrystalAt` still moves it to
    // walkable ground.
    return best ?? candidates[rng.int(0, candidates.length)]!;
  }
}

/**
 * Includes crystals placed by `spawnCrystalAt`, which therefore take up room under the limit.
 */
export function listAliveSpiritCrystals(units: readonly Unit[]): Unit[] {
  return units.filter((unit) => unit.alive && isSpiritCrystalUnit(unit));
}

function rewardCollector(
  hero: Unit,
  crystal: Unit,
  now: number,
  tick: number,
  callbacks: SpiritCrystalCallbacks,
): void {
  // An expired haste may still be found on the hero, so its stacks count only before `expireAt`.
  // The new number is worked out before the buff is applied because the modifiers depend on it:
  // one live stack gives 2 and the 30 % bonus, and two stay at 2.
  const held = findBuffByKey(hero, HASTE.key);
  const stacks = Math.min(HASTE.maxStacks, (held && now < held.expireAt ? held.stacks : 0) + 1);
  applyBuff(hero, {
    key: HASTE.key,
    sourceId: hero.id,
    now,
    duration: HASTE.durationSec,
    maxStacks: HASTE.maxStacks,
    addStacks: 1,
    modifiers: modifiersPerStack({ msPct: stacks === 1 ? HASTE.one : HASTE.two }, stacks),
  });
  restoreMana(hero, Math.max(PICKUP.leastMana, PICKUP.manaShare * hero.stats.maxMp));
  callbacks.grantHeroXp(hero, PICKUP.xp);
  // Essence is not added here; the receiver of this callback gets the amount to credit.
  callbacks.onCrystalCollected({
    collector: hero,
    crystal,
    essenceGained: PICKUP.essence,
    stacks,
    now,
    tick,
  });
}

function randomHalf(rng: Xoshiro128Random): SpiritCrystalBucket {
  return rng.next() < 0.5 ? 'blue_half' : 'red_half';
}

function isSmallMap(map: MapLayout): boolean {
  return map.variant === 'classic_3v3';
}

/**
 * A point exactly on the radius counts as outside. Comparing squares avoids a square root.
 */
function isWithin(centre: Vec2, x: number, y: number, radius: number): boolean {
  return distSq(centre.x, centre.y, x, y) < radius * radius;
}
