import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { readStored, writeStored } from '#app/settings/stored-record';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getHeroGuideProfile } from '#catalog/heroes/hero-guides';
import { BUILD_PLAN_IDS, BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { fieldsOf, listOf } from '#shared/text/outside-values';
import { chooseBuild, chosenBuild, repairPlan } from './chosen-builds';

export interface ShownPlans {
  plans: BuildPlan[];
  /** What the account may have instead, as texts: the plans it had when these were read, and those sent since. */
  replaced: readonly unknown[];
  /** The positions of plans that were changed here and have not reached the account. */
  edited: readonly number[];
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

/**
 * The chosen plan may have been changed on another device since. Until the player chooses one, his first is in use: it
 * is called the current one. Never fails.
 */
export async function renewChosenBuild(heroId: string): Promise<void> {
  const chosen = chosenBuild(heroId);
  const saved = await loadSavedPlans(heroId);
  const latest = chosen ? saved.find(({ id }) => id === chosen.id) : saved[0];
  if (latest && chosenBuild(heroId) === chosen) chooseBuild(heroId, latest);
}

/**
 * The account's plans, and whether those saved on this device replace them. Plans that did not reach the server do
 * so until the account's are changed on another device.
 */
export async function readAccountPlans(heroId: string) {
  const { builds = [] } = await apiClient.builds(heroId);
  // Earlier releases only noted the account, and replaced whatever it had.
  if (readStored(unsentKeyOf(heroId)) === apiClient.accountId) noteUnsent(heroId, [textOf(builds)]);
  const replaced = readUnsent(heroId);
  const isReplaced = replaced?.includes(textOf(builds)) ?? false;
  if (replaced && !isReplaced) noteUnsent(heroId, null);
  return { builds, isReplaced };
}

export function readDevicePlans(heroId: string): ShownPlans {
  const stored = readStored(plansKeyOf(heroId));
  const plans = repairPlans(heroId, stored);
  return { plans, replaced: readUnsent(heroId) ?? [textOf(stored ? plans : [])], edited: [] };
}

/** Plans with unsaved changes outlast their window and the page, which phones may close at any time. */
export function keepEdited(heroId: string, edited: ShownPlans | null): void {
  writeStored(editedKeyOf(heroId), edited);
}

export function readEdited(heroId: string): ShownPlans | undefined {
  const stored = readStored(editedKeyOf(heroId));
  if (!stored) return undefined;
  const { plans, replaced, edited } = fieldsOf(stored);
  return {
    plans: repairPlans(heroId, plans),
    replaced: listOf(replaced),
    edited: listOf(edited) as number[],
  };
}

export function textOf(plans: readonly BuildPlan[]): string {
  return JSON.stringify(plans.map(({ name, items }) => [name, items]));
}

export function keepOnDevice(heroId: string, plans: readonly BuildPlan[]): void {
  writeStored(plansKeyOf(heroId), plans);
}

/** While a save has not reached the server yet, the device remembers what it replaces there. */
export function noteUnsent(heroId: string, replaced: ShownPlans['replaced'] | null): void {
  writeStored(unsentKeyOf(heroId), replaced && { accountId: apiClient.accountId, replaced });
}

function plansKeyOf(heroId: string): string {
  return `vantor_rift_builds_v1_${heroId}`;
}

function editedKeyOf(heroId: string): string {
  return `vantor_rift_builds_edited_v1_${apiClient.accountId}_${heroId}`;
}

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
    { name: '方案 1', items: advised },
    { name: '方案 2', items: sturdy },
    { name: '方案 3', items: advised },
    { name: '方案 4', items: sturdy },
  ];
  return plans.map((plan, position) => ({ id: BUILD_PLAN_IDS[position]!, ...plan }));
}

/** Returns five plans with known items, whatever is stored. */
export function repairPlans(heroId: string, kept: unknown): BuildPlan[] {
  return defaultBuildPlans(heroId).map(
    (plan, position) => repairPlan(Array.isArray(kept) && kept[position], plan) ?? plan,
  );
}
