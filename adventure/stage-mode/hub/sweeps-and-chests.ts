/*
 * Pays out sweeps and chapter chests. Both functions branch on `hub.isSignedIn`: for an account
 * the server names the amounts, otherwise they are worked out from the stage or chest definition.
 * Either way the outcome goes through `hub.changeProgress` and is then announced in a toast. A
 * request that fails throws before that call, so these functions then change no progress and only
 * report the failure.
 */
import { chestIdOf } from '#adventure/save/stage-profile';
import type { StageChest } from '#adventure/stage/catalog/campaign-stages';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { StageHub } from '#adventure/stage-mode/hub/stage-hub';
import { say } from '#ui/language/i18n';

export async function sweepStage(hub: StageHub, stage: StageDefinition, count: number): Promise<void> {
  const { account, onToast, onAssetsUpdated } = hub.services;
  const { accountId } = account;
  // Sweeping a stage that costs 6 stamina 5 times needs 30 at once; there is no partial sweep.
  const cost = stage.staminaCost * count;
  // An account's stamina returns while the screen is open, but only the server counts it.
  if (hub.isSignedIn && hub.state.progress.stamina < cost) await hub.readProfile().catch(() => undefined);
  // Computed after the possible refresh above, so it uses the newest stamina. With 40 left and a
  // cost of 30 it is 10, which becomes the new value when there is no server.
  const stamina = hub.state.progress.stamina - cost;
  if (stamina < 0) return onToast(say(`仙露体力不足（需 ${cost} 点）`, `Need ${cost} stamina`));
  // A further tap during a running request is dropped without a message.
  if (hub.gate.inFlight) return;
  try {
    const { profile, rewardSpiritStones: stones } = hub.isSignedIn
      ? await hub.gate.request({ sweep: stage.id, count, accountId }, (key) =>
          account.stageSweep(stage.id, count, key),
        )
      : { profile: { stamina }, rewardSpiritStones: stage.rewardSpiritStones * count };
    // For an account this is the server's stamina, not the local subtraction.
    hub.changeProgress({ stamina: profile.stamina }, stones);
    if (hub.isSignedIn) onAssetsUpdated?.();
    const news = say(`⚡ 扫荡 ${count} 次成功！获得 +${stones} 灵石`, `Swept x${count}! +${stones} Stones`);
    onToast(hub.isSignedIn ? news : `${news} · ${whoIsPaid()}`);
  } catch (error) {
    hub.toastFailure(error, say('扫荡失败，请检查体力与三星通关条件', 'Sweep failed'));
  }
}

/** `listed` is the content of the chest if there is no server. */
export async function claimChapterChest(
  hub: StageHub,
  chapter: number,
  chestNumber: number,
  listed: StageChest,
): Promise<void> {
  const { account, onToast, onAssetsUpdated } = hub.services;
  const chestId = chestIdOf(chapter, chestNumber);
  // A claimed chest is neither requested nor counted twice.
  if (hub.state.progress.claimedChests.includes(chestId)) return;
  try {
    const { rewardSpiritStones: stones, rewardJade: jade } = hub.isSignedIn
      ? await account.stageClaimChest(chapter, chestNumber)
      : listed;
    // Another chest may have been claimed since this one was asked for.
    hub.changeProgress({ claimedChests: [...hub.state.progress.claimedChests, chestId] }, stones);
    if (hub.isSignedIn) onAssetsUpdated?.();
    const news = say(`🎁 开启章节宝箱！+${stones} 灵石 +${jade} 仙玉`, 'Chest Claimed!');
    onToast(hub.isSignedIn ? news : `${news} · ${whoIsPaid()}`);
  } catch (error) {
    hub.toastFailure(error, say('章节宝箱领取失败', 'Chest claim failed'));
  }
}

/** Without a server, rewards are only counted. */
export function whoIsPaid(): string {
  return say('未登录，不会到账', 'Not signed in, so not paid');
}
