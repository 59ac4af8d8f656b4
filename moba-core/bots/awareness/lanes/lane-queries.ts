import { isSmallTeam } from '#core/bots/awareness/team/party-size';
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Queries about minions, structures and the own base. */

export function hasVisibleEnemyMinionNear(
  { units }: World,
  team: PlayTeam,
  x: number,
  y: number,
  radius: number,
  visibleIds: ReadonlySet<number>,
): boolean {
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'minion' || !unit.alive || unit.team === team || unit.team === 'neutral') continue;
    if (distSq(unit.x, unit.y, x, y) <= radius * radius && visibleIds.has(unit.id)) return true;
  }
  return false;
}

/** Siege pioneers count as well. */
export function hasAlliedMinionNearPoint(
  { units }: World,
  team: PlayTeam,
  x: number,
  y: number,
  radius: number,
): boolean {
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!unit.alive || unit.team !== team || distSq(unit.x, unit.y, x, y) > radius * radius) continue;
    if (unit.kind === 'minion' || unit.summonData?.siegePioneer) return true;
  }
  return false;
}

/** The nearest one within the radius. */
export function findAttackableEnemyStructure(
  { allStructures }: World,
  hero: Unit,
  radius: number,
): Unit | undefined {
  let nearest: Unit | undefined;
  let nearestSq = radius * radius;
  for (let i = 0; i < allStructures.length; i++) {
    const structure = allStructures[i]!;
    if (!structure.alive || !structure.selectable || structure.team === hero.team) continue;
    if (structure.team === 'neutral') continue;
    const distanceSq = distSq(hero.x, hero.y, structure.x, structure.y);
    if (distanceSq >= nearestSq) continue;
    nearest = structure;
    nearestSq = distanceSq;
  }
  return nearest;
}

/** Closer to its fountain than this, a bot counts as being at home. */
export const FOUNTAIN_RADIUS = 1200;

export function isInOwnFountain({ map }: World, { team, x, y }: Unit): boolean {
  if (team === 'neutral') return false;
  const fountain = map.fountain[team];
  return distSq(x, y, fountain.x, fountain.y) <= FOUNTAIN_RADIUS * FOUNTAIN_RADIUS;
}

/**
 * The nexus of a small team, once an inhibitor has fallen and waves reach it. Such a team attacks together, so that
 * nobody would be at home; of a larger one, somebody always is.
 */
export function findOpenNexus({ mode, allStructures }: World, team: PlayTeam): Unit | undefined {
  if (!isSmallTeam(mode.teamSize)) return undefined;
  let nexus: Unit | undefined;
  let isOpen = false;
  for (const unit of allStructures) {
    if (unit.team !== team || !unit.alive) continue;
    if (unit.kind === 'nexus') nexus = unit;
    isOpen ||= unit.selectable && (unit.kind === 'nexus' || unit.turretData?.tier === 'nexus');
  }
  return isOpen ? nexus : undefined;
}
