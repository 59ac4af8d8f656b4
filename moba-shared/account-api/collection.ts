import { get, post, settledOnce } from './operation';

export const BUILD_PLAN_IDS = ['current', 'slot_1', 'slot_2', 'slot_3', 'slot_4'] as const;
export const BUILD_SLOTS = 6;

export interface BuildPlan {
  /** The id of the page's position in the list. */
  id: string;
  name: string;
  /** Contains no gaps. */
  items: readonly string[];
}

/**
 * The hero choice pack offers every hero; one that is already owned is converted into this many fragments.
 */
export const OWNED_CHOICE_FRAGMENTS = 50;
export const GOLD_PER_HERO_FRAGMENT = 20;
export const JADE_PER_SKIN_FRAGMENT = 5;

export interface ItemUse {
  itemId: string;
  count: number;
  /** Only for the hero choice pack. */
  choiceHeroId?: string;
  /** Only for the forget potion. */
  targetHeroId?: string;
}

export const COLLECTION_OPERATIONS = {
  builds: get('/builds/:heroId', (heroId: string) => ({ heroId })).answers<{ builds: BuildPlan[] }>(),
  saveBuilds: post('/builds/:heroId', (heroId: string, builds: Omit<BuildPlan, 'id'>[]) => ({
    heroId,
    builds,
  })).answers(),
  /** The message may be empty. */
  useInventoryItem: settledOnce(post('/bag/use', (use: ItemUse) => use).answers<{ message: string }>()),
};
