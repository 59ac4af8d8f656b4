/*
 * Builds one object out of the live world state. Records that the simulation goes on changing pass
 * through a deep copy, while the region and hero profile are handed over as the same objects the
 * state uses, so readers must not modify them.
 */
import { deepCopy } from '#adventure/common/stored-values';
import { worldActivities } from '#adventure/world/catalog/activities';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { WorldState } from '#adventure/world/state/world-state';

/**
 * Inferred from the returned object, so adding or removing a field there changes this type too.
 */
export type WorldSnapshot = ReturnType<typeof getSnapshot>;

/** A copy of the displayed state for panels. Code that runs in every frame should read the state directly. */
export function getSnapshot(state: WorldState) {
  const { player } = state;
  // The countdown is rounded and never negative: 12.6 gives 13, -3 gives 0. An index without an
  // activity yields 'combo_dojo'. Spreading the damage entries into a new array lets them be
  // sorted, highest first, without reordering the map.
  return {
    region: worldRegions[player.region],
    heroProfile: state.heroProfile,
    timeOfDay: state.timeOfDay,
    visibleMobIds: state.aoi.queryNineGrid(player.x, player.z).map(({ id }) => id),
    antiCheatClamps: state.antiCheatClamps,
    nextRotationSec: Math.max(0, Math.round(state.nextRotationSec)),
    nextRotationKind: worldActivities[state.nextRotationIdx]?.id ?? 'combo_dojo',
    ...deepCopy({
      player,
      heroRoster: state.heroRoster,
      mobs: state.mobs,
      gatherNodes: state.gatherNodes,
      projectiles: state.projectiles,
      telegraphs: state.telegraphs,
      quests: state.quests,
      activeQuestDrill: state.activeQuestDrill,
      bossLeaderboard: [...state.bossDamage.values()].sort((a, b) => b.damage - a.damage),
      sect: state.sect,
      chatMessages: state.chatMessages,
      auctionListings: state.auctionListings,
      style: state.style,
      banner: state.banner,
      pickups: state.pickups,
      activity: state.activity,
      lastActivitySummary: state.lastActivitySummary,
      bounties: state.bounties,
      heroMastery: state.heroMastery,
      activityHighScores: state.activityHighScores,
    }),
  };
}
