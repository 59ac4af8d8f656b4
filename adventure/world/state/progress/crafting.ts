/*
 * Spends the player's stones, materials and crafted goods on sect levels, recipes, artifacts and
 * elixirs. craftRecipe pays what canCraft has checked and stores the product in craftedItems,
 * where heldRecipe later finds it for equipArtifact and takeElixir. Whatever changes the bonuses
 * then calls applyWorldBonuses and recomputeStats, in this order, so that the stats are computed
 * from the new bonuses.
 */
import { MATERIAL_IDS, type WorldRecipe, worldRecipesById } from '#adventure/world/catalog/economy';
import { createSeedSect, SECT_RULES, worldSects } from '#adventure/world/catalog/sects';
import { actionCore, applyWorldBonuses, recomputeStats } from '#adventure/world/state/fight/live-sandbox';
import { grantExp } from '#adventure/world/state/progress/rewards';
import type { Belongings, WorldBonuses } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

/* The player's sect, alchemy and forging. Refused orders change nothing. */

/** A large contribution can give several levels at once. */
export function contributeSect({ player, sect }: WorldState, amount: number): boolean {
  const stones = Math.floor(amount);
  // The negated comparison also refuses NaN, and amounts below 1, which were rounded down to 0.
  if (!(stones > 0) || player.spiritStones < stones) return false;
  player.spiritStones -= stones;
  sect.contribution += stones;
  // Each level uses up its requirement and raises the next. If growth were 1.5, a contribution of
  // 250 at a requirement of 100 would leave 150, meet the new requirement of 150 and end two
  // levels higher with 0 left. At the highest level the contribution just keeps adding up.
  while (sect.level < SECT_RULES.maxLevel && sect.contribution >= sect.nextLevelReq) {
    sect.contribution -= sect.nextLevelReq;
    sect.level++;
    sect.nextLevelReq = Math.round(sect.nextLevelReq * SECT_RULES.requirementGrowth);
  }
  return true;
}

/** Level and contribution are kept, because they belong to the player. */
export function joinSect(state: WorldState, sectId: string): boolean {
  const { player, sect } = state;
  // The player's present sect is refused like an unknown one.
  if (sectId === sect.sectId || !worldSects.some(({ id }) => id === sectId)) return false;
  const { level, contribution, nextLevelReq } = sect;
  const seed = createSeedSect(sectId, player.name, player.cultivationLevel);
  // Puts a new object in place, so a sect reference taken before the change is outdated
  // afterwards.
  state.sect = { ...seed, level, contribution, nextLevelReq };
  return true;
}

/**
 * A material the recipe does not name counts as 0 needed. craftRecipe subtracts by the same rule,
 * so no stock can fall below 0.
 */
export function canCraft({ spiritStones, materials }: Belongings, recipe: WorldRecipe): boolean {
  return (
    spiritStones >= recipe.costStones &&
    MATERIAL_IDS.every((id) => materials[id] >= (recipe.materials[id] ?? 0))
  );
}

export function craftRecipe(state: WorldState, recipeId: string): boolean {
  const { player } = state;
  const recipe = worldRecipesById.get(recipeId);
  if (!recipe || !canCraft(player, recipe)) return false;
  player.spiritStones -= recipe.costStones;
  for (const id of MATERIAL_IDS) player.materials[id] -= recipe.materials[id] ?? 0;
  player.craftedItems[recipeId] = (player.craftedItems[recipeId] ?? 0) + 1;
  // Runs after the count was raised, because equipArtifact only accepts what the player holds. For
  // an elixir it refuses by category and the slot stays empty.
  if (!player.equippedArtifactId) equipArtifact(state, recipeId);
  return true;
}

export function equipArtifact(state: WorldState, recipeId: string): boolean {
  // Equipping does not use up the artifact: its count in craftedItems stays the same.
  if (!heldRecipe(state.player, recipeId, 'artifact')) return false;
  state.player.equippedArtifactId = recipeId;
  applyWorldBonuses(state, actionCore(state));
  recomputeStats(state);
  return true;
}

/** For a copy of the hero on another machine, which does not have the goods themselves. */
export function adoptBonuses(state: WorldState, bonuses: WorldBonuses): void {
  Object.assign(state.player, bonuses);
  applyWorldBonuses(state, actionCore(state));
  recomputeStats(state);
}

export function takeElixir(state: WorldState, recipeId: string): boolean {
  const { player } = state;
  const recipe = heldRecipe(player, recipeId, 'alchemy');
  if (!recipe) return false;
  const { bonusAttack = 0, bonusMaxHp = 0, expGain = 0, healFull } = recipe.effect;
  // heldRecipe has just found a count above 0, so the entry exists and ends at 0 at the lowest.
  player.craftedItems[recipeId]!--;
  // Bonuses add up over elixirs: two with a bonusAttack of 5 give 10.
  player.bonusAttack += bonusAttack;
  player.bonusMaxHp += bonusMaxHp;
  grantExp(state, expGain);
  applyWorldBonuses(state, actionCore(state));
  // Has to come before the event below, which shows the new maxHp.
  recomputeStats(state, healFull);
  state.pushEventAbove(player, 2, {
    kind: 'heal',
    value: player.maxHp,
    label: recipe.nameZh,
    color: '#4ade80',
  });
  return true;
}

/**
 * A count of 0 is falsy, so an item whose last copy was used is treated as not held, although its
 * key remains. The category keeps elixirs from being equipped and artifacts from being drunk.
 */
export function heldRecipe(
  { craftedItems }: Belongings,
  recipeId: string,
  category: WorldRecipe['category'],
): WorldRecipe | undefined {
  const recipe = worldRecipesById.get(recipeId);
  return recipe?.category === category && craftedItems[recipeId] ? recipe : undefined;
}
