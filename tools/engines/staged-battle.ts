import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { distSq } from '#core/kernel/geometry';
import { type PlayTeam, SKILL_KEYS, TICKS_PER_SECOND } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import { castOrderAt } from '#core/testing/cast-order';
import { placeCamp } from '#core/testing/jungle-scenario';
import { laneMinion } from '#core/testing/lane-scenario';
import { type Scenario, scenario } from '#core/testing/scenario';
import { MatchDigest, playInTurn, type SteppedMatch } from './match-digest';

/*
 * A battle that is in full swing from the first tick: each hero casts whatever it can, two waves meet, and a
 * dragon stands in the middle. Bots give orders in between. It is small enough for engines without a
 * compiler.
 */

const CENTRE = 3000;
const SEED = 11;
const LEVEL = 16;
const WAVE: readonly MinionType[] = ['melee', 'melee', 'melee', 'ranged', 'healer', 'cannon'];
const ORDERS_EVERY_TICKS = 6;
const REINFORCED_EVERY_TICKS = 750;

/** Fingerprints of the battle, one every `every` ticks. */
export function playStagedBattle(ticks: number, every: number): string[] {
  return playInTurn([new StagedBattle(SEED)], ticks, every)[0]!;
}

export class StagedBattle implements SteppedMatch {
  private readonly match: Scenario;
  private readonly digest: MatchDigest;

  constructor(seed: number) {
    this.match = stage(seed);
    this.digest = new MatchDigest(this.match.world);
  }

  step(): void {
    const { match, digest } = this;
    const { world } = match;
    if (world.tick % REINFORCED_EVERY_TICKS === 0) reinforce(match);
    if (world.tick % ORDERS_EVERY_TICKS === 0) giveOrders(match, world.tick / ORDERS_EVERY_TICKS);
    world.stepTick();
    digest.note(world.drainEvents());
  }

  read(): string {
    return this.digest.read();
  }
}

function stage(seed: number): Scenario {
  const match = scenario({
    seed,
    fog: true,
    spawners: true,
    walls: [square(2500, 2300), square(3400, 3600)],
  });
  match.world.minions.paused = true;
  for (const [index, heroId] of DEFAULT_HERO_ROSTER_IDS.entries()) {
    const team: PlayTeam = index % 2 === 0 ? 'blue' : 'red';
    const hero = match.hero(team, { heroId, level: LEVEL, x: side(team, 450), y: 2500 + index * 80 });
    match.world.ai.attachBot(hero, { tier: 'nightmare' });
    for (let point = 0; point < LEVEL; point++) {
      for (const slot of [3, 0, 1, 2]) match.order(hero, { type: 'LevelUp', slot });
    }
  }
  return match;
}

/** Adds a new dragon and two new waves. */
function reinforce(match: Scenario): void {
  placeCamp(match, 'dragon', { x: CENTRE, y: CENTRE });
  for (const team of ['blue', 'red'] as const) {
    for (const [index, type] of WAVE.entries()) {
      laneMinion(match, team, type, { x: side(team, 300 + index * 50), y: CENTRE - 400 });
    }
  }
}

/** Each hero casts its next skill at the nearest enemy, and attacks or walks in between. */
function giveOrders(match: Scenario, turn: number): void {
  const { heroes, timeSec } = match.world;
  for (const [index, hero] of heroes.entries()) {
    if (!hero.alive) continue;
    // Heroes never run out of mana and rarely die.
    hero.mp = hero.stats.maxMp;
    if ((turn + index) % TICKS_PER_SECOND === 0) hero.hp = hero.stats.maxHp;
    const target = nearestEnemy(match, hero);
    if (!target) {
      // Respawned heroes are alone at the fountain and walk back.
      match.order(hero, { type: 'AttackMove', x: CENTRE, y: CENTRE });
      continue;
    }
    const slot = SKILL_KEYS[(turn + index) % SKILL_KEYS.length]!;
    if (match.order(hero, castOrderAt(hero, slot, target)).ok) continue;
    if (turn % 3 === 0) match.order(hero, { type: 'AttackUnit', targetId: target.id });
    else if (turn % 7 === index % 7) {
      match.order(hero, {
        type: 'Move',
        x: CENTRE + ((index * 211) % 900) - 450,
        y: CENTRE + (timeSec % 9) * 50,
      });
    }
  }
}

function nearestEnemy({ world }: Scenario, hero: Unit): Unit | undefined {
  let nearest: Unit | undefined;
  for (const unit of world.units) {
    if (!unit.alive || unit.team === hero.team || !world.isUnitVisibleToTeam(hero.team, unit)) continue;
    if (!nearest || distSq(hero.x, hero.y, unit.x, unit.y) < distSq(hero.x, hero.y, nearest.x, nearest.y)) {
      nearest = unit;
    }
  }
  return nearest;
}

function side(team: PlayTeam, distance: number): number {
  return team === 'blue' ? CENTRE - distance : CENTRE + distance;
}

function square(x: number, y: number) {
  const size = 220;
  return [
    { x, y },
    { x: x + size, y },
    { x: x + size, y: y + size },
    { x, y: y + size },
  ];
}
