import { groundDistance } from '#adventure/common/ground-geometry';
import { inFrontOf } from '#adventure/visit/path-steering';
import type { WorldQuest } from '#adventure/world/catalog/quests';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** Whoever is this close to a quest's place has found it. */
const FOUND_M = 25;
/** A boss sees the hero from there and comes. Whoever walked on would end up behind it. */
const BEFORE_BOSS_M = 8;

/** Where to go for a quest: to what it asks for, the nearest to its place, or to the hero once he is there. */
export function wayToQuest({ player, mobs, gatherNodes }: WorldPlayerState, quest: WorldQuest): ScenePoint {
  const { kind, targetMaterial, waypointX, waypointZ } = quest;
  const place = { x: waypointX, z: waypointZ };
  if (kind === 'boss') return inFrontOf(place, player, BEFORE_BOSS_M);
  const start = groundDistance(player, place) > FOUND_M ? place : player;
  const sought: ScenePoint[] =
    kind === 'gather'
      ? gatherNodes.filter(({ available, materialId }) => available && materialId === targetMaterial)
      : mobs.filter((mob) => mob.alive && !mob.isElite && !mob.isWorldBoss && !mob.activityTag);
  const [{ x, z } = place] = sought.sort((a, b) => groundDistance(start, a) - groundDistance(start, b));
  return { x, z };
}
