/*
 * Checks the catalogue of each region against the terrain built from its layout, so that moving a
 * landmark, pool, spawn or quest cannot quietly make a place unreachable. The last cases test the
 * clamping of positions on their own, with the arena and an unknown id.
 */
import { describe, expect, test } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { BRAWL_RING } from '#adventure/world/catalog/activities';
import { type WorldQuest, worldQuests } from '#adventure/world/catalog/quests';
import { worldRegionList } from '#adventure/world/catalog/regions';
import {
  clampToRegion,
  getRegionTerrain,
  PLAYER_RADIUS,
  sampleRegionHeight,
} from '#adventure/world/terrain/region-terrain';
import type { ScenePoint } from '#core/sessions/arena-scene';

describe.each(worldRegionList)('$id', (region) => {
  const { obstacles } = getRegionTerrain(region.mapAssetId)!;
  const { id, spawns, gatherNodes, npcs, teleports, spawnPoint } = region;
  const quests = [...worldQuests.values()].filter((quest) => quest.region === id);
  const waypoint = (quest: WorldQuest) => ({ x: quest.waypointX, z: quest.waypointZ });

  test('all that a player looks for stands on free, dry ground', () => {
    const places = [spawnPoint, ...spawns, ...gatherNodes, ...npcs, ...teleports, ...quests.map(waypoint)];
    const misplaced = places.filter(
      ({ x, z }) => clampToRegion(id, x, z).blocked || sampleRegionHeight(id, x, z) < 0,
    );
    expect(misplaced.map(({ x, z }) => [x, z])).toEqual([]);
  });

  test('a player fits between any two obstacles, so that no place is closed off', () => {
    // Overlapping obstacles fail as well. Random props keep 2.4 m between them, more than the 1.5
    // m needed here, but landmarks are placed unchecked, so this test is what guards their
    // spacing.
    const tight = obstacles.filter((a) =>
      obstacles.some((b) => a !== b && groundDistance(a, b) < a.r + b.r + 2 * PLAYER_RADIUS),
    );
    expect(tight).toEqual([]);
  });

  test('the ring of the brawl is free, and no monster notices a player who arrives', () => {
    expect(
      obstacles.filter(
        (obstacle) => groundDistance(obstacle, BRAWL_RING) < BRAWL_RING.startRadius + obstacle.r,
      ),
    ).toEqual([]);
    expect(spawns.filter((spawn) => groundDistance(spawn, spawnPoint) < 30)).toEqual([]);
    expect(spawns.filter(({ isWorldBoss }) => isWorldBoss)).toHaveLength(1);
  });

  test.each(quests)('$id leads to what it asks for', (quest) => {
    // Quests that are neither for gathering nor for a boss count ordinary spawns; a spawn without
    // the flag is ordinary. As a region has exactly one world boss, a boss quest can ask for one
    // kill at most.
    const sought: readonly ScenePoint[] =
      quest.kind === 'gather'
        ? gatherNodes.filter(({ materialId }) => materialId === quest.targetMaterial)
        : spawns.filter(({ isWorldBoss = false }) => isWorldBoss === (quest.kind === 'boss'));
    expect(
      sought.filter((place) => groundDistance(place, waypoint(quest)) <= 25).length,
    ).toBeGreaterThanOrEqual(quest.targetKills);
  });
});

// In order: the rim pulls a body back to the playable radius less its own 0.75; a pillar pushes it
// 2.5 along x, as happens to a body on the pillar's centre; a flying body ignores the pillar; an
// unknown id changes nothing.
test.each([
  ['stage_arena_jade', [40, 0], false, [27.75, 0]],
  ['stage_arena_jade', [14, 14], false, [16.5, 14]],
  ['stage_arena_jade', [14, 14], true, [14, 14]],
  ['nowhere', [400, 0], false, [400, 0]],
] as const)('in %s a body at %j (flying: %s) comes to %j', (id, [x, z], flies, expected) => {
  expect(clampToRegion(id, x, z, 0.75, flies)).toMatchObject({
    x: expect.closeTo(expected[0]),
    z: expect.closeTo(expected[1]),
  });
});
