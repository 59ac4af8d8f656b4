import { create } from 'zustand';
import { readStored, writeStored } from '#app/settings/stored-record';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { fieldsOf } from '#shared/platform/outside-fields';

const WORN_KEY = 'vantor_rift_worn_builds_v1';

/**
 * The build last chosen or saved for each hero on this device. Its items are recommended in the battle's
 * shop.
 */
const useWornBuilds = create(() => ({ byHero: loadWornBuilds() }));

export const useWornBuild = (heroId: string) => useWornBuilds(({ byHero }) => byHero.get(heroId));
export const wornBuild = (heroId: string) => useWornBuilds.getState().byHero.get(heroId);

export function wearBuild(heroId: string, build: BuildPlan): void {
  const byHero = new Map(useWornBuilds.getState().byHero).set(heroId, build);
  useWornBuilds.setState({ byHero });
  writeStored(WORN_KEY, Object.fromEntries(byHero));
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

function loadWornBuilds(): ReadonlyMap<string, BuildPlan | undefined> {
  return new Map(
    Object.entries(fieldsOf(readStored(WORN_KEY))).map(([heroId, kept]) => [
      heroId,
      repairPlan(kept, { id: String(fieldsOf(kept).id), name: '' }),
    ]),
  );
}
