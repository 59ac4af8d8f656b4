import type { SaveRevisionWriter } from '#adventure/save/save-revision-writer';
import { activityChests, worldBounties } from '#adventure/world/catalog/bounties';
import { worldQuests } from '#adventure/world/catalog/quests';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { StoredSave } from '#adventure/world/state/world-save';
import { isFiniteNumber, readList } from '#adventure/world/stored-values';

export type RewardKind = 'quest' | 'bounty' | 'chest' | 'coop';

/** The id of a chest is its points, written out; that of a realm's reward its receipt. */
export interface WorldReward {
  kind: RewardKind;
  id: string;
}

export interface WorldRewardClaim extends WorldReward {
  expectedRevision: number;
  heroId: string;
  day?: string;
}

export interface WorldRewardReceipt {
  claimKey: string;
  heroId: string;
  revision: number;
  /** Of a realm's reward. */
  stones?: number;
  day?: string;
}

export interface ClaimRoad {
  writer: SaveRevisionWriter;
  /** Saves past the claim that is under way. */
  save(): Promise<boolean>;
  /** Only with a server. */
  post?(claim: WorldRewardClaim): Promise<WorldRewardReceipt>;
  /** The stored save, for a claim whose answer was lost. */
  readStored?(): Promise<StoredSave | null>;
}

const CONFLICT = 'VERSION_CONFLICT';

/** Gives the state a reward that it has earned and not had. */
export function applyWorldReward(state: WorldPlayerState, { kind, id }: WorldReward, stones = 0): boolean {
  if (state.activeQuestDrill) return false;
  switch (kind) {
    case 'quest': {
      const quest = worldQuests.get(id);
      const kills = state.quests[id]?.kills;
      if (!quest || !Number.isSafeInteger(kills) || kills! < quest.targetKills) return false;
      return state.claimQuestReward(id);
    }
    case 'bounty':
      return (
        isFiniteNumber(state.bounties.find((bounty) => bounty.id === id)?.progress) &&
        state.claimDailyBounty(id)
      );
    case 'chest': {
      const chest = activityChests.find(({ points }) => String(points) === id);
      return (
        chest !== undefined && earnedPoints(state) >= chest.points && state.claimBountyChest(chest.points)
      );
    }
    case 'coop':
      if (!Number.isSafeInteger(stones) || stones <= 0) return false;
      state.player.spiritStones += stones;
      return true;
  }
}

/** What the server notes a reward under, so that it is granted once. */
export function claimKeyOf({ kind, id, heroId, day }: WorldRewardClaim): string {
  const span = kind === 'bounty' || kind === 'chest' ? day : 'once';
  return `${span}|reward|${kind}|${kind === 'quest' ? `${heroId}|` : ''}${id}`;
}

/** Claims one reward at a time: on the device at once, with a server in step with the stored save. */
export class RewardClaimer {
  pending = false;

  /** False when it can't be had. It rejects when nobody knows whether it was granted. */
  async claim(state: WorldPlayerState, reward: WorldReward, road: ClaimRoad): Promise<boolean> {
    if (this.pending || road.writer.blocked || state.activeQuestDrill) return false;
    this.pending = true;
    try {
      const { post } = road;
      if (!post) return applyWorldReward(state, reward) && (await road.save());
      const { heroId } = state.player;
      if (!(await road.save()) || state.player.heroId !== heroId) return false;
      let claim: WorldRewardClaim = { ...reward, expectedRevision: road.writer.revision, heroId };
      const send = async (expectedRevision: number) => {
        claim = { ...claim, expectedRevision, day: state.dailyKey };
        const receipt = await postTwice(post, claim);
        accept(state, claim, receipt);
        return receipt;
      };
      await road.writer.write(send, async () => acceptLate(state, claim, await road.readStored?.()));
      return true;
    } finally {
      this.pending = false;
    }
  }
}

/** The server knows a repeated claim by its key, so an answer that was lost is asked for again. */
async function postTwice(post: NonNullable<ClaimRoad['post']>, claim: WorldRewardClaim) {
  try {
    return await post(claim);
  } catch (error) {
    const { errorName, message } = error as { errorName?: unknown; message?: unknown };
    if (errorName || message === CONFLICT) throw error;
    return post(claim);
  }
}

function accept(state: WorldPlayerState, claim: WorldRewardClaim, receipt: WorldRewardReceipt): void {
  const { claimKey, heroId, revision, stones, day } = receipt;
  const isInStep =
    claimKey === claimKeyOf(claim) &&
    heroId === claim.heroId &&
    revision === claim.expectedRevision + 1 &&
    state.player.heroId === claim.heroId;
  if (!isInStep || !applyWorldReward(state, claim, stones)) throw new Error(CONFLICT);
  state.noteClaimKey(claimKey);
  if (day) state.setRewardDay(day);
}

/** Before the next write: was it granted after all? A realm's reward has no amount but in its receipt. */
function acceptLate(
  state: WorldPlayerState,
  claim: WorldRewardClaim,
  stored: StoredSave | null | undefined,
): number | undefined {
  const claimKey = claimKeyOf(claim);
  const revision = claim.expectedRevision + 1;
  if (stored?.revision !== revision || !readList(stored.oneTimeClaims).includes(claimKey)) return undefined;
  accept(state, claim, { claimKey, revision, heroId: claim.heroId });
  return revision;
}

function earnedPoints({ bounties }: WorldPlayerState): number {
  return worldBounties.reduce((sum, { id, target, activePoints }) => {
    const record = bounties.find((bounty) => bounty.id === id);
    return record?.claimed && record.progress >= target ? sum + activePoints : sum;
  }, 0);
}
