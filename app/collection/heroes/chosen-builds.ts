import { create } from 'zustand';
import { readStored, writeStored } from '#app/settings/stored-record';
import { getItemDef } from '#core/catalogs/item-catalog';
import { BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { fieldsOf } from '#shared/text/outside-values';

const STORAGE_KEY = 'vantor_rift_worn_builds_v1';

/** The build last chosen for each hero on this device. Its items are recommended in the battle's shop. */
const useChosenBuilds = create(() => ({ byHero: loadChosenBuilds() }));

export const useChosenBuild = (heroId: string) => useChosenBuilds(({ byHero }) => byHero.get(heroId));
export const chosenBuild = (heroId: string) => useChosenBuilds.getState().byHero.get(heroId);

export function chooseBuild(heroId: string, build: BuildPlan): void {
  const byHero = new Map(useChosenBuilds.getState().byHero).set(heroId, build);
  useChosenBuilds.setState({ byHero });
  writeStored(STORAGE_KEY, Object.fromEntries(byHero));
}

/** Returns a stored plan without unknown items, or undefined if the value is not a plan. */
export function repairPlan(kept: unknown, fallback: Omit<BuildPlan, 'items'>): BuildPlan | undefined {
  const { name, items } = fieldsOf(kept);
  if (!Array.isArray(items)) return undefined;
  return {
    id: fallback.id,
    name: typeof name === 'string' ? name : fallback.name,
    items: items.filter(getItemDef).slice(0, BUILD_SLOTS),
  };
}

function loadChosenBuilds(): ReadonlyMap<string, BuildPlan | undefined> {
  return new Map(
    Object.entries(fieldsOf(readStored(STORAGE_KEY))).map(([heroId, kept]) => [
      heroId,
      repairPlan(kept, { id: String(fieldsOf(kept).id), name: '' }),
    ]),
  );
}
