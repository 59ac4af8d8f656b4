import { createStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { showFailure } from '#app/shell/shell-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { chooseBuild, chosenBuild } from './chosen-builds';
import {
  keepEdited,
  keepOnDevice,
  noteUnsent,
  readAccountPlans,
  readDevicePlans,
  readEdited,
  repairPlans,
  textOf,
} from './saved-plans';

export type BuildPlans = ReturnType<typeof createBuildPlans>;

let opened: BuildPlans | undefined;

export function openBuildPlans(heroId: string): BuildPlans {
  if (opened?.heroId !== heroId) opened = createBuildPlans(heroId);
  return opened;
}

/** The five build plans of a hero: first those stored on the device, then those of the account. */
export function createBuildPlans(heroId: string) {
  const model = createStore(() => ({
    ...readDevicePlans(heroId),
    planIndex: 0,
    isEdited: false,
    savingBuilds: false,
    editedSlot: undefined as number | undefined,
  }));

  /** Another device may have changed the other plans since these were read. */
  const takeLatest = async () => {
    const { builds = [] } = await apiClient.builds(heroId);
    const { plans, replaced, edited } = model.getState();
    if (builds.length === 0 || replaced.includes(textOf(builds))) return;
    const latest = repairPlans(heroId, builds);
    const joined = plans.map((plan, position) => (edited.includes(position) ? plan : latest[position]!));
    keepOnDevice(heroId, joined);
    model.setState({ plans: joined, replaced: [...replaced, textOf(builds)] });
  };

  let underWay = 0;
  const send = async () => {
    const { plans, replaced: before } = model.getState();
    const replaced = [...before, textOf(plans)];
    model.setState({ replaced });
    noteUnsent(heroId, replaced);
    const list = plans.map(({ name, items }) => ({ name, items }));
    underWay++;
    await apiClient.saveBuilds(heroId, list).finally(() => underWay--);
    // Another save may be newer, or arrive later and bring older plans back. The next look then sends these again.
    if (underWay > 0 || model.getState().replaced !== replaced) return;
    noteUnsent(heroId, null);
    model.setState((now) => ({ replaced: [textOf(plans)], edited: now.plans === plans ? [] : now.edited }));
  };

  return Object.assign(model, {
    heroId,

    async load(): Promise<void> {
      const edited = readEdited(heroId);
      const shown = edited ?? readDevicePlans(heroId);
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
      model.setState({ editedSlot: undefined });
      const { plans: before, planIndex, replaced, edited: others } = model.getState();
      const plan = before[planIndex]!;
      if (plan.items[slot] === itemId) return;
      const items = plan.items.toSpliced(slot, 1, itemId).filter(Boolean);
      const plans = before.with(planIndex, { ...plan, items });
      const edited = [...others, planIndex];
      keepEdited(heroId, { plans, replaced, edited });
      model.setState({ plans, edited, isEdited: true });
    },

    /** Shows the saved plans again, also those that another device has saved since. */
    discardEdits(): Promise<void> {
      keepEdited(heroId, null);
      return this.load();
    },

    async saveBuildPlans(): Promise<void> {
      const { nameZh, nameEn } = getUiHero(heroId);
      const { plans } = model.getState();
      keepOnDevice(heroId, plans);
      keepEdited(heroId, null);
      const inUse = plans.find(({ id }) => id === chosenBuild(heroId)?.id);
      if (inUse) chooseBuild(heroId, inUse);
      model.setState({ isEdited: false });
      if (!apiClient.loggedIn) {
        noteUnsent(heroId, null);
        return showToast(say(`已保存【${nameZh}】备战方案（本地）`, `Saved ${nameEn} builds locally`));
      }
      model.setState({ savingBuilds: true });
      try {
        // If the page is closed before that has an answer, the next look sends them.
        noteUnsent(heroId, model.getState().replaced);
        await takeLatest();
        await send();
        showToast(say(`已云端保存【${nameZh}】5 套备战出装方案！`, `Saved ${nameEn} builds to cloud!`));
      } catch (error) {
        showFailure(error, say('已保存至本地备战方案', 'Saved locally'));
      }
      model.setState({ savingBuilds: false });
    },
  });
}
