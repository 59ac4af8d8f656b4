import { deepCopy } from '#adventure/common/stored-values';
import { deliverGoods } from '#adventure/world/state/progress/auction';
import { syncActiveHeroToRoster } from '#adventure/world/state/roster';
import { RECEIPTS_KEPT, type WorldSave } from '#adventure/world/state/world-save';
import type { WorldState } from '#adventure/world/state/world-state';

/** Returns the save with the active hero updated. Changes made in a drill are not included. */
export function serialize(state: WorldState): WorldSave {
  if (state.drillOrigin) return serialize(state.drillOrigin);
  const { heroId, region, x, z, level, exp } = syncActiveHeroToRoster(state);
  const { player, quests, sect, bounties, heroMastery, activityHighScores } = state;
  const { sinValue, materials, craftedItems, equippedTitleId, unlockedTitles } = player;
  const { duelWinStreak, bestDuelWinStreak, bountyActivePoints, claimedBountyChests } = player;
  const save = deepCopy<WorldSave>({
    version: 3,
    ...state.saveMetadata,
    paidLives: [...state.paidLives].slice(-RECEIPTS_KEPT),
    heroId,
    region,
    x,
    z,
    cultivationLevel: level,
    exp: Math.round(exp),
    spiritStones: Math.round(player.spiritStones),
    sinValue,
    quests,
    roster: { ...state.retiredHeroes, ...state.heroRoster } as WorldSave['roster'],
    bonusAttack: 0,
    bonusMaxHp: 0,
    materials,
    craftedItems,
    equippedArtifactId: null,
    sect,
    equippedTitleId,
    unlockedTitles,
    duelWinStreak,
    bestDuelWinStreak,
    bountyActivePoints,
    claimedBountyChests,
    bounties,
    heroMastery,
    activityHighScores,
  });
  // Listings are not saved, so materials offered by the player are saved as if they were not on offer.
  for (const listing of state.auctionListings) if (listing.isPlayerOwned) deliverGoods(save, listing);
  return save;
}
