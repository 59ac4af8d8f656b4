/*
 * Pays for campaign progress without a run: stones for sweeping a stage, stones and jade for the
 * chests of a chapter. Both ways look up the catalog, compare the stored stars, book the grant in
 * the ledger under a key that counts once, and change the profile last.
 */
import { chapterStars, chestIdOf, FULL_STARS } from '#adventure/save/stage-profile';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import { findStageById } from '#adventure/stage/catalog/find-stage';
import { gold, jade } from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import { applyLedger, wasClaimed } from '../wallet/ledger';
import { type Adventurer, changeProfile, readProfile, spendStamina } from './stage-profiles';

/**
 * Exchanges stamina for stones without playing, on a stage with all stars. Repeated requests return the
 * same reply without paying again.
 */
export function sweepStage(
  player: Adventurer,
  { stageId, count, idempotencyKey }: { stageId: string; count: number; idempotencyKey: string },
) {
  const { server, accountId } = player;
  const stage = findStageById(stageId) ?? refuse('NOT_FOUND');
  const profile = readProfile(player);
  if (profile.starsByStage[stage.id] !== FULL_STARS) refuse('TASK_NOT_COMPLETE');
  const rewardSpiritStones = stage.rewardSpiritStones * count;
  // A request is a repeated one only if stage, count and idempotencyKey agree. The same
  // idempotencyKey with count 3 and then 5 gives two keys, and so two sweeps.
  const key = `stage_sweep:${stageId}:${count}:${idempotencyKey}`;
  if (wasClaimed(server, accountId, key)) return { profile, rewardSpiritStones };
  applyLedger(server, {
    accountId,
    reason: `stage_sweep:${stageId}`,
    once: { key, refusal: 'TASK_CLAIMED' },
    grant: [gold(rewardSpiritStones)],
  });
  return { profile: spendStamina(player, stage.staminaCost * count), rewardSpiritStones };
}

export function claimChest(player: Adventurer, wanted: { chapter: number; chestNumber: number }) {
  const { server, accountId } = player;
  const chapter = stageChapters.find((one) => one.chapter === wanted.chapter) ?? refuse('NOT_FOUND');
  // Chests are numbered from 1: number 1 reads chests[0], and a number past the last chest finds
  // nothing.
  const { starsRequired, rewardSpiritStones, rewardJade } =
    chapter.chests[wanted.chestNumber - 1] ?? refuse('NOT_FOUND');
  const before = readProfile(player);
  if (chapterStars(before, chapter) < starsRequired) refuse('TASK_NOT_COMPLETE');
  const chestId = chestIdOf(wanted.chapter, wanted.chestNumber);
  const key = `stage_chest:${chestId}`;
  applyLedger(server, {
    accountId,
    reason: key,
    once: { key, refusal: 'TASK_CLAIMED' },
    grant: [gold(rewardSpiritStones), jade(rewardJade)],
  });
  // A second claim is refused by the ledger above, so the id isn't appended twice.
  const profile = changeProfile(player, { claimedChests: [...before.claimedChests, chestId] });
  return { profile, rewardSpiritStones, rewardJade };
}
