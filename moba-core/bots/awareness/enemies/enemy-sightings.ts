import type { FogMemory } from '#core/bots/awareness/enemies/fog-memory';
import { laneSideOfPoint } from '#core/bots/awareness/places/map-queries';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import { hasSmite } from '#core/content/items/shop';
import { distSq } from '#core/kernel/geometry';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a team knows about an enemy hero: its position, or the last one before it disappeared. */
export interface EnemySighting extends Vec2 {
  readonly hero: Unit;
  /** Whether it has Smite, so that it does not play a lane but may attack any of them. */
  readonly isJungler: boolean;
  /** Velocity when last seen. */
  vx: number;
  vy: number;
  /** Health as a share of the whole, when last seen. */
  health: number;
  seenAt: number;
  isVisible: boolean;
}

/** Assumed walking speed of a hero that is not visible. */
export const ROAMING_SPEED = 340;
/** A hero that has just disappeared behind a corner does not count as missing yet. */
const LOST_AFTER_SEC = 3;

/**
 * Updates the sightings, one for each enemy hero in spawn order. Dead heroes are assumed to be at their
 * fountain after their respawn, as is everyone before the start barrier opens.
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
  return fixRecordLayout({ hero, isJungler, x, y, vx: 0, vy: 0, health: 1, seenAt: 0, isVisible: false });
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

/** A bot may have seen the hero more recently than the team's last update. */
function recall(sighting: EnemySighting, fogMemories: readonly FogMemory[]): void {
  for (const memory of fogMemories) {
    const entry = memory.get(sighting.hero.id);
    if (!entry || entry.seenAt <= sighting.seenAt) continue;
    note(sighting, entry.x, entry.y, entry.vx, entry.vy, entry.hp, entry.seenAt);
  }
}

function updateBlackboard({ blackboard, sightings, enemyBuffSeenAt }: TacticalMap, now: number): void {
  let missing = 0;
  for (const sighting of sightings) {
    if (isMissing(sighting, now)) missing++;
    if (!sighting.isVisible) continue;
    if (hasLiveBuff(sighting.hero, 'buff_red', now)) enemyBuffSeenAt.red = now;
    if (hasLiveBuff(sighting.hero, 'buff_blue', now)) enemyBuffSeenAt.blue = now;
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

/** Whether the hero is alive and the team does not know where it is. */
export function isMissing({ hero, isVisible, seenAt }: EnemySighting, now: number): boolean {
  return hero.alive && !isVisible && now - seenAt > LOST_AFTER_SEC;
}

/** Whether a hidden hero could have come within a distance of the point since it was last seen. */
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
