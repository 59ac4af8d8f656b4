import { createStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { readStored, writeStored } from '#app/settings/stored-record';
import { showFailure } from '#app/shell/shell-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getHeroGuideProfile } from '#catalog/heroes/hero-guides';
import { BUILD_PLAN_IDS, BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { chooseBuild, chosenBuild, repairPlan } from './chosen-builds';

export type BuildPlans = ReturnType<typeof createBuildPlans>;

let opened: BuildPlans | undefined;

/** Plans with unsaved changes, by account and hero. They outlast the window, but not the page. */
const unsaved = new Map<string, BuildPlan[]>();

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
    plans: repairPlans(heroId, readStored(plansKey)),
    planIndex: 0,
    isEdited: false,
    editedSlot: undefined as number | undefined,
  }));

  const send = async (plans: readonly BuildPlan[]) => {
    writeStored(unsentKey, apiClient.accountId);
    await apiClient.saveBuilds(
      heroId,
      plans.map(({ name, items }) => ({ name, items })),
    );
    writeStored(unsentKey, null);
  };

  return Object.assign(model, {
    heroId,

    async load(): Promise<void> {
      const edited = unsaved.get(unsavedKey());
      const plans = edited ?? repairPlans(heroId, readStored(plansKey));
      model.setState({ plans, isEdited: edited !== undefined });
      if (edited || !apiClient.loggedIn) return;
      if (readStored(unsentKey) === apiClient.accountId) return orNothing(send(plans));
      const { builds = [] } = (await orNothing(apiClient.builds(heroId))) ?? {};
      if (builds.length > 0 && model.getState().plans === plans)
        model.setState({ plans: repairPlans(heroId, builds) });
    },

    /** Removes the item if `itemId` is empty. The items after it move up, so that the list has no gaps. */
    setBuildPlanItem(slot: number, itemId: string): void {
      const { plans: before, planIndex } = model.getState();
      const plan = before[planIndex]!;
      const items = plan.items.toSpliced(slot, 1, itemId).filter(Boolean);
      const plans = before.with(planIndex, { ...plan, items });
      unsaved.set(unsavedKey(), plans);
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
      if (!apiClient.loggedIn)
        return showToast(say(`已保存【${nameZh}】备战方案（本地）`, `Saved ${nameEn} builds locally`));
      try {
        await send(plans);
        showToast(say(`已云端保存【${nameZh}】5 套备战出装方案！`, `Saved ${nameEn} builds to cloud!`));
      } catch (error) {
        showFailure(error, say('已保存至本地备战方案', 'Saved locally'));
      }
    },
  });
}

/** The plans that the player has saved for a hero: those of the account, otherwise those stored on the device. */
export async function loadSavedPlans(heroId: string): Promise<readonly BuildPlan[]> {
  const stored = readStored(plansKeyOf(heroId));
  const isUnsent = stored && readStored(unsentKeyOf(heroId)) === apiClient.accountId;
  const { builds } = apiClient.loggedIn && !isUnsent ? await apiClient.builds(heroId) : { builds: [] };
  return builds.length > 0 || !stored ? builds : repairPlans(heroId, stored);
}

/** The chosen plan may have been changed on another device since. Never fails. */
export async function renewChosenBuild(heroId: string): Promise<void> {
  const chosen = chosenBuild(heroId);
  const saved = chosen && (await orNothing(loadSavedPlans(heroId)));
  const latest = saved?.find(({ id }) => id === chosen?.id);
  if (latest && chosenBuild(heroId) === chosen) chooseBuild(heroId, latest);
}

function plansKeyOf(heroId: string): string {
  return `vantor_rift_builds_v1_${heroId}`;
}

/** Contains the account id while a save has not reached the server yet. */
function unsentKeyOf(heroId: string): string {
  return `vantor_rift_builds_unsent_v1_${heroId}`;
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
