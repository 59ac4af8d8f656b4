/*
 * Keeps the bounties of the day, the activity chests and the keys of one-time claims.
 * advanceBounty raises progress, claimDailyBounty turns a finished bounty into a reward and
 * activity points, and those points open the chests of claimBountyChest. Neither can be claimed
 * during a quest drill. setRewardDay starts the next round and clears outdated claim keys.
 */
import {
  activityChests,
  type BountyId,
  type BountyProgress,
  createDayBounties,
  worldBounties,
} from '#adventure/world/catalog/bounties';
import { grantReward } from '#adventure/world/state/progress/rewards';
import type { WorldPlayer } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

/**
 * The fixed width with leading zeros lets setRewardDay compare days as plain strings: month 09
 * sorts before month 10.
 */
const DAY_FORM = /^\d{4}-\d{2}-\d{2}$/;

interface DayProgress {
  bounties: readonly BountyProgress[];
  player: Pick<WorldPlayer, 'bountyActivePoints' | 'claimedBountyChests'>;
}

export function isBountyReady({ bounties }: DayProgress, bountyId: string): boolean {
  // An unknown id gets an infinite target, so it can never be ready.
  const target = worldBounties.find(({ id }) => id === bountyId)?.target ?? Infinity;
  return bounties.some(({ id, claimed, progress }) => id === bountyId && !claimed && progress >= target);
}

/**
 * Points are reached, not spent: opening a chest leaves them as they are. The list of claimed
 * thresholds is therefore what stops a second claim.
 */
export function isChestReady({ player }: DayProgress, points: number): boolean {
  return player.bountyActivePoints >= points && !player.claimedBountyChests.includes(points);
}

/** The number of bounties and chests whose reward can be claimed now. */
export function countReadyRewards(day: DayProgress): number {
  const readyBounties = worldBounties.filter(({ id }) => isBountyReady(day, id));
  return readyBounties.length + activityChests.filter(({ points }) => isChestReady(day, points)).length;
}

export function advanceBounty({ bounties }: WorldState, bountyId: BountyId, amount: number): void {
  const { target } = worldBounties.find(({ id }) => id === bountyId)!;
  const record = bounties.find(({ id }) => id === bountyId)!;
  // Capped at the target: with a target of 3, progress 2 and amount 5 give 3. Both lookups above
  // rely on the catalog and the day's records holding every BountyId.
  record.progress = Math.min(target, record.progress + amount);
}

export function claimDailyBounty(state: WorldState, bountyId: string): boolean {
  const bounty = worldBounties.find(({ id }) => id === bountyId);
  if (state.activeQuestDrill || !bounty || !isBountyReady(state, bountyId)) return false;
  // isBountyReady has found an unclaimed record with this id, so the lookup cannot fail. Setting
  // the flag makes any further claim on this day fail.
  state.bounties.find(({ id }) => id === bountyId)!.claimed = true;
  state.player.bountyActivePoints += bounty.activePoints;
  grantReward(state, { stones: bounty.rewardStones, exp: bounty.rewardExp });
  return true;
}

export function claimBountyChest(state: WorldState, points: number): boolean {
  const chest = activityChests.find((candidate) => candidate.points === points);
  if (state.activeQuestDrill || !chest || !isChestReady(state, points)) return false;
  // The threshold itself identifies the chest, so two chests with the same points could not be
  // told apart.
  state.player.claimedBountyChests.push(points);
  grantReward(state, { stones: chest.stones, exp: chest.exp, materials: { jade_essence: 1 } });
  return true;
}

/** The day only moves forward. A new one resets the bounties and chests, except for the very first. */
export function setRewardDay(state: WorldState, day: string): void {
  if (!DAY_FORM.test(day)) return;
  // During a drill, the state it started from moves on too, so the new day is still there once the
  // drill ends.
  if (state.drillOrigin) setRewardDay(state.drillOrigin, day);
  const { saveMetadata, player, dailyKey: formerDay } = state;
  if (formerDay && day <= formerDay) return;
  saveMetadata.dailyKey = day;
  // Without a former day there is nothing to renew: the date is noted and the present bounties,
  // points and claims stay.
  if (!formerDay) return;
  state.bounties = createDayBounties();
  player.claimedBountyChests = [];
  player.bountyActivePoints = 0;
  // Keys stay if they begin with 'once' or the new day, followed by ':' or '|reward|'. Keys of
  // former days are dropped, which keeps the list from growing without end.
  const lasting = ['once', day].flatMap((scope) => [`${scope}:`, `${scope}|reward|`]);
  saveMetadata.oneTimeClaims = saveMetadata.oneTimeClaims?.filter((key) =>
    lasting.some((start) => key.startsWith(start)),
  );
}

/** Stores the key of what the server has granted or reported in the save. Returns false if it is there already. */
export function noteClaimKey(state: WorldState, claimKey: string): boolean {
  // During a drill the key goes to the state the drill started from, the same one that takeTrades
  // pays into.
  const { saveMetadata } = state.drillOrigin ?? state;
  const known = saveMetadata.oneTimeClaims ?? [];
  if (known.includes(claimKey)) return false;
  saveMetadata.oneTimeClaims = [...known, claimKey];
  return true;
}
