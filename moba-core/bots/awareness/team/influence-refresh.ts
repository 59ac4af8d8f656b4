import type { EnemySighting } from '#core/bots/awareness/enemies/enemy-sightings';
import { GRID_SIZE } from '#core/bots/awareness/team/influence-grid';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { turretAttackRange } from '#core/lanes/structures/turret-reach';
import { hasMinionCoverAtTurret } from '#core/lanes/structures/turret-threat';
import { enemyTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/*
 * Scale of danger: one equally strong enemy counts as 1.5, two as 3, and bots avoid places above 4.5.
 * Nearby allies halve the danger.
 */
const EVEN_HERO = 1.5;
const HERO_CELLS = 2;
const ALLY_RELIEF = 0.5;
/** A turret alone is above 4.5 even for two heroes together. */
const LIVE_TURRET = 6;
const COVERED_TURRET = 1;
const FOUNTAIN = 12;
/** Range of the fountain's laser plus some space to turn around. */
const FOUNTAIN_REACH = 1500;
/** Danger extends this far beyond the actual range: half a cell, because each cell has only one value. */
const RIM = 250;

const MEMORY_SEC = 8;
/** Even heroes with little health count at least this much. */
const LEAST_HEALTH_SHARE = 0.3;
const STRENGTH_PER_LEVEL = 0.09;
const GOLD_PER_STRENGTH = 6000;

/** Recalculates the grids of team strength and danger from current heroes and turrets. */
export function refreshInfluence(map: TacticalMap, world: World): void {
  const { allyPower, enemyPower, turretDanger, danger, team, sightings } = map;
  allyPower.fill(0);
  enemyPower.fill(0);
  turretDanger.fill(0);

  const even = ownMeanStrength(map, world);
  for (const hero of world.heroes) {
    if (hero.team !== team || !hero.alive) continue;
    const health = hero.hp / Math.max(1, hero.stats.maxHp);
    map.stampRadius(allyPower, hero.x, hero.y, HERO_CELLS, powerOf(hero, health, even));
  }
  for (const sighting of sightings) {
    const power = powerOf(sighting.hero, sighting.health, even) * certainty(sighting, world.timeSec);
    if (power > 0) map.stampRadius(enemyPower, sighting.x, sighting.y, HERO_CELLS, power);
  }
  paintTurrets(map, world);
  for (let i = 0; i < danger.length; i++) {
    danger[i] = Math.max(0, enemyPower[i]! + turretDanger[i]! - allyPower[i]! * ALLY_RELIEF);
  }
}

function ownMeanStrength({ team }: TacticalMap, { heroes }: World): number {
  let sum = 0;
  let count = 0;
  for (const hero of heroes) {
    if (hero.team !== team) continue;
    sum += strengthOf(hero);
    count++;
  }
  return count > 0 ? sum / count : 1;
}

function strengthOf({ level, totalGoldEarned }: Unit): number {
  return 1 + (level - 1) * STRENGTH_PER_LEVEL + totalGoldEarned / GOLD_PER_STRENGTH;
}

function powerOf(hero: Unit, health: number, even: number): number {
  const fitness = LEAST_HEALTH_SHARE + (1 - LEAST_HEALTH_SHARE) * health;
  return EVEN_HERO * (strengthOf(hero) / even) * fitness;
}

/** 1 for a visible hero; decreases with the time since it was last seen. */
function certainty({ hero, isVisible, seenAt }: EnemySighting, now: number): number {
  if (!hero.alive) return 0;
  return isVisible ? 1 : Math.max(0, 1 - (now - seenAt) / MEMORY_SEC);
}

function paintTurrets(map: TacticalMap, world: World): void {
  const { team } = map;
  for (const turret of world.allStructures) {
    if (turret.kind !== 'turret' || !turret.alive || turret.team === team) continue;
    const isCovered = hasMinionCoverAtTurret(world.spatialHash, team, turret);
    paintThreat(map, turret.x, turret.y, turretAttackRange(turret), isCovered ? COVERED_TURRET : LIVE_TURRET);
  }
  const { x, y } = world.map.fountain[enemyTeam(team)];
  paintThreat(map, x, y, FOUNTAIN_REACH, FOUNTAIN);
}

/** Constant within the whole range, because turrets are equally dangerous everywhere in it. */
function paintThreat(map: TacticalMap, x: number, y: number, reach: number, value: number): void {
  const { turretDanger, cellWidth, cellHeight, startX, startY } = map;
  const far = reach + RIM;
  for (let row = map.gy(y - far); row <= map.gy(y + far); row++) {
    const dy = startY + (row + 0.5) * cellHeight - y;
    for (let column = map.gx(x - far); column <= map.gx(x + far); column++) {
      const dx = startX + (column + 0.5) * cellWidth - x;
      const share = (far - Math.sqrt(dx * dx + dy * dy)) / RIM;
      if (share <= 0) continue;
      const cell = row * GRID_SIZE + column;
      turretDanger[cell] = turretDanger[cell]! + value * Math.min(1, share);
    }
  }
}
