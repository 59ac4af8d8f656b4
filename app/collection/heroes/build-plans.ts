import { createStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { readStored, writeStored } from '#app/settings/stored-record';
import { showFailure } from '#app/shell/shell-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getHeroGuideProfile } from '#catalog/heroes/hero-guides';
import { BUILD_PLAN_IDS, BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { fieldsOf, listOf } from '#shared/text/outside-values';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { chooseBuild, chosenBuild, repairPlan } from './chosen-builds';

export type BuildPlans = ReturnType<typeof createBuildPlans>;

interface ShownPlans {
  plans: BuildPlan[];
  /** What the account may have instead, as texts: the plans it had when these were read, and those sent since. */
  replaced: readonly unknown[];
}

let opened: BuildPlans | undefined;

/** Plans with unsaved changes, by account and hero. They outlast the window, but not the page. */
const unsaved = new Map<string, ShownPlans>();

export function openBuildPlans(heroId: string): BuildPlans {
  if (opened?.heroId !== heroId) opened = createBuildPlans(heroId);
  return opened;
}

/** The five build plans of a hero: first those stored on the device, then those of the account. */
export function createBuildPlans(heroId: string) {
  const plansKey = plansKeyOf(heroId);
  const unsentKey = unsentKeyOf(heroId);
  const unsavedKey = () => `${apiClient.accountId} ${heroId}`;
  const model = createStore(() => ({
    ...loadDevicePlans(heroId),
    planIndex: 0,
    isEdited: false,
    savingBuilds: false,
    editedSlot: undefined as number | undefined,
  }));

  let underWay = 0;
  const send = async () => {
    const { plans, replaced: before } = model.getState();
    const replaced = [...before, textOf(plans)];
    model.setState({ replaced });
    writeStored(unsentKey, { accountId: apiClient.accountId, replaced });
    const list = plans.map(({ name, items }) => ({ name, items }));
    underWay++;
    await apiClient.saveBuilds(heroId, list).finally(() => underWay--);
    // Another save may be newer, or arrive later and bring older plans back. The next look then sends these again.
    if (underWay > 0 || model.getState().replaced !== replaced) return;
    writeStored(unsentKey, null);
    model.setState({ replaced: [textOf(plans)] });
  };

  return Object.assign(model, {
    heroId,

    async load(): Promise<void> {
      const edited = unsaved.get(unsavedKey());
      const shown = edited ?? loadDevicePlans(heroId);
      model.setState({ ...shown, isEdited: edited !== undefined });
      if (edited || !apiClient.loggedIn) return;
      const account = await orNothing(readAccountPlans(heroId));
      if (!account || model.getState().plans !== shown.plans) return;
      const { builds, isReplaced } = account;
      if (isReplaced) return orNothing(send());
      const plans = builds.length > 0 ? repairPlans(heroId, builds) : shown.plans;
      model.setState({ plans, replaced: [textOf(builds)] });
    },

    /** Removes the item if `itemId` is empty. The items after it move up, so that the list has no gaps. */
    setBuildPlanItem(slot: number, itemId: string): void {
      const { plans: before, planIndex, replaced } = model.getState();
      const plan = before[planIndex]!;
      const items = plan.items.toSpliced(slot, 1, itemId).filter(Boolean);
      const plans = before.with(planIndex, { ...plan, items });
      unsaved.set(unsavedKey(), { plans, replaced });
      model.setState({ plans, isEdited: true, editedSlot: undefined });
    },

    async saveBuildPlans(): Promise<void> {
      const { nameZh, nameEn } = getUiHero(heroId);
      const { plans } = model.getState();
      writeStored(plansKey, plans);
      unsaved.delete(unsavedKey());
      const inUse = plans.find(({ id }) => id === chosenBuild(heroId)?.id);
      if (inUse) chooseBuild(heroId, inUse);
      model.setState({ isEdited: false });
      if (!apiClient.loggedIn) {
        writeStored(unsentKey, null);
        return showToast(say(`已保存【${nameZh}】备战方案（本地）`, `Saved ${nameEn} builds locally`));
      }
      model.setState({ savingBuilds: true });
      try {
        await send();
        showToast(say(`已云端保存【${nameZh}】5 套备战出装方案！`, `Saved ${nameEn} builds to cloud!`));
      } catch (error) {
        showFailure(error, say('已保存至本地备战方案', 'Saved locally'));
      }
      model.setState({ savingBuilds: false });
    },
  });
}

/** The plans that the player has saved for a hero: those of the account, otherwise those stored on the device. */
export async function loadSavedPlans(heroId: string): Promise<readonly BuildPlan[]> {
  const { loggedIn } = apiClient;
  const account = loggedIn ? await orNothing(readAccountPlans(heroId)) : undefined;
  const stored = readStored(plansKeyOf(heroId));
  if (!stored || (account && !account.isReplaced && account.builds.length > 0)) return account?.builds ?? [];
  // The chosen plan may have come from the account, and is newer then.
  const newer = loggedIn && !account ? chosenBuild(heroId) : undefined;
  return repairPlans(heroId, stored).map((plan) => (plan.id === newer?.id ? newer : plan));
}

/** The chosen plan may have been changed on another device since. Never fails. */
export async function renewChosenBuild(heroId: string): Promise<void> {
  const chosen = chosenBuild(heroId);
  const saved = chosen && (await loadSavedPlans(heroId));
  const latest = saved?.find(({ id }) => id === chosen?.id);
  if (latest && chosenBuild(heroId) === chosen) chooseBuild(heroId, latest);
}

/**
 * The account's plans, and whether those saved on this device replace them. Plans that did not reach the server do
 * so until the account's are changed on another device.
 */
async function readAccountPlans(heroId: string) {
  const { builds = [] } = await apiClient.builds(heroId);
  const replaced = readUnsent(heroId);
  const isReplaced = replaced?.includes(textOf(builds)) ?? false;
  if (replaced && !isReplaced) writeStored(unsentKeyOf(heroId), null);
  return { builds, isReplaced };
}

function loadDevicePlans(heroId: string): ShownPlans {
  const stored = readStored(plansKeyOf(heroId));
  const plans = repairPlans(heroId, stored);
  return { plans, replaced: readUnsent(heroId) ?? [textOf(stored ? plans : [])] };
}

function textOf(plans: readonly BuildPlan[]): string {
  return JSON.stringify(plans.map(({ name, items }) => [name, items]));
}

function plansKeyOf(heroId: string): string {
  return `vantor_rift_builds_v1_${heroId}`;
}

/** While a save has not reached the server yet, this contains the account id and what the save replaces. */
function unsentKeyOf(heroId: string): string {
  return `vantor_rift_builds_unsent_v1_${heroId}`;
}

function readUnsent(heroId: string): readonly unknown[] | undefined {
  const { accountId, replaced } = fieldsOf(readStored(unsentKeyOf(heroId)));
  return accountId && accountId === apiClient.accountId ? listOf(replaced) : undefined;
}

export function defaultBuildPlans(heroId: string): BuildPlan[] {
  const advised = getUiHero(heroId).recommendedItems.slice(0, BUILD_SLOTS);
  const { core, situational } = getHeroGuideProfile(heroId).buildPhases;
  const guarded = [...core, ...situational.map(({ itemId }) => itemId)].slice(0, BUILD_SLOTS);
  const sturdy = [...guarded, ...advised.slice(guarded.length)];
  const plans = [
    { name: '当前出装', items: advised },
    { name: '方案 1 · 爆发输出', items: advised },
    { name: '方案 2 · 稳健半肉', items: sturdy },
    { name: '方案 3 · 顺风压制', items: advised },
    { name: '方案 4 · 逆风翻盘', items: sturdy },
  ];
  return plans.map((plan, position) => ({ id: BUILD_PLAN_IDS[position]!, ...plan }));
}

/** Returns five plans with known items, whatever is stored. */
function repairPlans(heroId: string, kept: unknown): BuildPlan[] {
  return defaultBuildPlans(heroId).map(
    (plan, position) => repairPlan(Array.isArray(kept) && kept[position], plan) ?? plan,
  );
}
