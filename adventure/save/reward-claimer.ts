import { isFiniteNumber } from '#adventure/common/stored-values';
import {
  CONFLICT,
  isVersionConflict,
  type SaveRevisionWriter,
  type SentClaim,
} from '#adventure/save/save-revision-writer';
import { activityChests, worldBounties } from '#adventure/world/catalog/bounties';
import { worldQuests } from '#adventure/world/catalog/quests';
import { claimBountyChest, claimDailyBounty } from '#adventure/world/state/progress/daily-bounties';
import { claimQuestReward } from '#adventure/world/state/progress/quest-progress';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldState } from '#adventure/world/state/world-state';
import type { WorldRewardClaim, WorldRewardReceipt } from '#shared/account-api/world';

export type RewardKind = WorldRewardClaim['kind'];

/** The id of a chest is its number of points; that of a realm's reward is its receipt. */
export type WorldReward = Pick<WorldRewardClaim, 'kind' | 'id'>;

export interface ClaimRoad {
  writer: SaveRevisionWriter;
  /** Saves the world although a claim is in progress. */
  save(): Promise<boolean>;
  /** Only with a server. */
  post?(claim: WorldRewardClaim): Promise<WorldRewardReceipt>;
}

/** Grants a reward that the player has earned and not claimed yet. */
export function applyWorldReward(state: WorldState, { kind, id }: WorldReward, stones = 0): boolean {
  if (state.activeQuestDrill) return false;
  switch (kind) {
    case 'quest': {
      const quest = worldQuests.get(id);
      const kills = state.quests[id]?.kills;
      if (!quest || !Number.isSafeInteger(kills) || kills! < quest.targetKills) return false;
      return claimQuestReward(state, id);
    }
    case 'bounty':
      return (
        isFiniteNumber(state.bounties.find((bounty) => bounty.id === id)?.progress) &&
        claimDailyBounty(state, id)
      );
    case 'chest': {
      const chest = activityChests.find(({ points }) => String(points) === id);
      return (
        chest !== undefined && earnedPoints(state) >= chest.points && claimBountyChest(state, chest.points)
      );
    }
    case 'coop':
      if (!Number.isSafeInteger(stones) || stones <= 0) return false;
      state.player.spiritStones += stones;
      return true;
  }
}

/** The key under which the server records a reward, so that it is only granted once. */
export function claimKeyOf({ kind, id, heroId, day }: Omit<WorldRewardClaim, 'expectedRevision'>): string {
  const span = kind === 'bounty' || kind === 'chest' ? day : 'once';
  return `${span}|reward|${kind}|${kind === 'quest' ? `${heroId}|` : ''}${id}`;
}

/** Whether the reward was lost because a new day has begun since the claim, on `day`. */
export function hasExpired(kind: RewardKind, day: string | undefined, now: string | undefined): boolean {
  return (kind === 'bounty' || kind === 'chest') && day !== undefined && day !== now;
}

/** Claims one reward at a time: immediately on the device, or together with the save on the server. */
export class RewardClaimer {
  pending = false;

  /** Returns false if the reward is not available. Rejects if it is unknown whether it was granted. */
  async claim(state: WorldPlayerState, reward: WorldReward, road: ClaimRoad): Promise<boolean> {
    if (this.pending || road.writer.blocked || state.activeQuestDrill) return false;
    this.pending = true;
    try {
      const { post } = road;
      if (!post) return applyWorldReward(state, reward) && (await road.save());
      const { heroId } = state.player;
      const wanted = () => ({ ...reward, heroId, day: state.dailyKey });
      const isGranted = () => state.saveMetadata.oneTimeClaims?.includes(claimKeyOf(wanted()));
      if (isGranted() || !(await road.save()) || state.player.heroId !== heroId) return false;
      // An earlier claim without a reply was successful and is included in the save.
      if (isGranted()) return true;
      const sent: SentClaim = { settle: async () => sent.claim && settleClaim(state, sent.claim, post) };
      const send = async (expectedRevision: number) => {
        const claim = { ...wanted(), expectedRevision };
        sent.claim = claim;
        try {
          return accept(state, claim, await postTwice(post, claim));
        } catch (error) {
          if (!isDoubtful(error)) sent.claim = undefined;
          throw error;
        }
      };
      await road.writer.write(send, sent);
      return true;
    } finally {
      this.pending = false;
    }
  }
}

type Post = NonNullable<ClaimRoad['post']>;

/** The server returns the same reply for the same claim, so it is repeated once if it may have been granted. */
async function postTwice(post: Post, claim: WorldRewardClaim): Promise<WorldRewardReceipt> {
  try {
    return await post(claim);
  } catch (error) {
    if (!isDoubtful(error)) throw error;
    return post(claim);
  }
}

/**
 * Clarifies a doubtful claim before the next write. Returns the save's revision if it was granted. A refused one
 * has not changed anything, and a server that gives no reasons must not keep the world from being saved.
 */
export async function settleClaim(
  state: WorldPlayerState,
  claim: WorldRewardClaim,
  post: Post,
): Promise<number | undefined> {
  try {
    return accept(state, claim, await post(claim)).revision;
  } catch (error) {
    if (isUnanswered(error) || isVersionConflict(error)) throw error;
    return undefined;
  }
}

function accept(
  state: WorldPlayerState,
  claim: WorldRewardClaim,
  receipt: WorldRewardReceipt,
): WorldRewardReceipt {
  const { claimKey, heroId, revision, stones, day } = receipt;
  // A practice run may have begun since.
  const real = state.drillOrigin ?? state;
  const isInStep =
    claimKey === claimKeyOf(claim) &&
    heroId === claim.heroId &&
    revision === claim.expectedRevision + 1 &&
    real.player.heroId === claim.heroId;
  if (!isInStep || !applyWorldReward(real, claim, stones)) throw new Error(CONFLICT);
  state.noteClaimKey(claimKey);
  state.setRewardDay(day);
  return receipt;
}

/** Native apps may also report a lost connection as a refusal without an error name. */
function isDoubtful(error: unknown): boolean {
  return isUnanswered(error) || Object(error).errorName === '';
}

function isUnanswered(error: unknown): boolean {
  const { errorName, status } = error as { errorName?: unknown; status?: unknown };
  // The server has accepted the claim, but its reply was cut off.
  return errorName === 'SERVICE_UNAVAILABLE' || (errorName === 'INTERNAL' && status === 200);
}

function earnedPoints({ bounties }: WorldState): number {
  return worldBounties.reduce((sum, { id, target, activePoints }) => {
    const record = bounties.find((bounty) => bounty.id === id);
    return record?.claimed && record.progress >= target ? sum + activePoints : sum;
  }, 0);
}
