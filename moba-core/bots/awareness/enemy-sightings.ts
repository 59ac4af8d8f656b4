import type { FogMemory } from '#core/bots/awareness/fog-memory';
import { laneSideOfPoint } from '#core/bots/awareness/map-queries';
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import { hasSmite } from '#core/content/items/shop';
import { distSq } from '#core/kernel/geometry';
import { settleShape } from '#core/kernel/record-shape';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a team knows of an enemy hero: where it is, or where it was before it got out of sight. */
export interface EnemySighting extends Vec2 {
  readonly hero: Unit;
  /** Carries smite: no laner, and the one whom lanes fear. */
  readonly isJungler: boolean;
  /** Velocity when last seen. */
  vx: number;
  vy: number;
  /** Health as a share of the whole, when last seen. */
  health: number;
  seenAt: number;
  isVisible: boolean;
}

/** How far from its last place an unseen hero may have come. */
export const ROAMING_SPEED = 340;
/** A hero behind a corner is not missing yet. */
const LOST_AFTER_SEC = 3;

/**
 * Brings the sightings up to date: one for each enemy hero, in spawn order. A dead hero is expected at its fountain
 * from its respawn on, and so is everybody while the gates are shut.
 */
export function refreshSightings(map: TacticalMap, world: World, fogMemories: readonly FogMemory[]): void {
  const { sightings, team } = map;
  const now = world.timeSec;
  const gatesShut = world.isFountainBarrierActive();
  let count = 0;
  for (const hero of world.heroes) {
    if (hero.team === team || hero.team === 'neutral') continue;
    if (sightings[count]?.hero !== hero) sightings[count] = firstSighting(world, hero, hero.team);
    const sighting = sightings[count++]!;
    sighting.isVisible = hero.alive && world.isUnitVisibleToTeam(team, hero);
    if (sighting.isVisible) {
      note(sighting, hero.x, hero.y, hero.vx, hero.vy, hero.hp, now);
    } else if (!hero.alive || gatesShut) {
      const home = world.map.fountain[hero.team];
      note(sighting, home.x, home.y, 0, 0, hero.stats.maxHp, hero.alive ? now : hero.respawnAt);
    } else {
      recall(sighting, fogMemories);
    }
  }
  sightings.length = count;
  updateBlackboard(map, now);
}

function firstSighting(world: World, hero: Unit, team: PlayTeam): EnemySighting {
  const { x, y } = world.map.fountain[team];
  const isJungler = hasSmite(hero);
  return settleShape({ hero, isJungler, x, y, vx: 0, vy: 0, health: 1, seenAt: 0, isVisible: false });
}

function note(
  sighting: EnemySighting,
  x: number,
  y: number,
  vx: number,
  vy: number,
  hp: number,
  seenAt: number,
): void {
  sighting.x = x;
  sighting.y = y;
  sighting.vx = vx;
  sighting.vy = vy;
  sighting.health = hp / Math.max(1, sighting.hero.stats.maxHp);
  sighting.seenAt = seenAt;
}

/** A bot may have seen the hero after the refresh before this one. */
function recall(sighting: EnemySighting, fogMemories: readonly FogMemory[]): void {
  for (const memory of fogMemories) {
    const entry = memory.get(sighting.hero.id);
    if (!entry || entry.seenAt <= sighting.seenAt) continue;
    note(sighting, entry.x, entry.y, entry.vx, entry.vy, entry.hp, entry.seenAt);
  }
}

function updateBlackboard({ blackboard, sightings }: TacticalMap, now: number): void {
  let missing = 0;
  for (const sighting of sightings) {
    if (isMissing(sighting, now)) missing++;
    if (!sighting.isVisible) continue;
    if (hasLiveBuff(sighting.hero, 'buff_red', now)) blackboard.enemyBuffSeenAt.red = now;
    if (hasLiveBuff(sighting.hero, 'buff_blue', now)) blackboard.enemyBuffSeenAt.blue = now;
    if (!sighting.isJungler) continue;
    const seen = blackboard.enemyJunglerSighting;
    const side = laneSideOfPoint(sighting.x, sighting.y);
    if (seen) {
      seen.side = side;
      seen.seenAt = now;
    } else {
      blackboard.enemyJunglerSighting = { side, seenAt: now };
    }
  }
  blackboard.missingEnemyCount = missing;
}

/** Whether the team has lost track of a living hero. */
export function isMissing({ hero, isVisible, seenAt }: EnemySighting, now: number): boolean {
  return hero.alive && !isVisible && now - seenAt > LOST_AFTER_SEC;
}

/** Whether an unseen hero can have come within a distance of the point since it was seen. */
export function canHaveReached(
  sighting: EnemySighting,
  x: number,
  y: number,
  within: number,
  now: number,
): boolean {
  const reach = (now - sighting.seenAt) * ROAMING_SPEED + within;
  return reach > 0 && distSq(sighting.x, sighting.y, x, y) <= reach * reach;
}
