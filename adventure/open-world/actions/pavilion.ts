import { hasSettledDeals } from '#adventure/open-world/actions/auction';
import { confirmChange } from '#adventure/open-world/actions/changes';
import { mustRiseFirst } from '#adventure/open-world/actions/interaction';
import { travelTo } from '#adventure/open-world/actions/travel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { worldRecipesById } from '#adventure/world/catalog/economy';
import { fightHealthOf } from '#adventure/world/state/fight/player-fights';
import { heldRecipe } from '#adventure/world/state/progress/crafting';

/* Actions of the pavilion: the player's sect, alchemy and forging. */

export async function contributeToSect(open: OpenWorld, stones: number): Promise<void> {
  if (!(await hasSettledDeals(open))) return;
  const { level } = open.world.sect;
  if (!open.world.contributeSect(stones)) return;
  confirmChange(open);
  const { sect } = open.world;
  if (sect.level > level)
    open.notice(`宗门升至 ${sect.level} 级，灵脉更盛`, `Your sect has reached level ${sect.level}`);
  else open.notice(`已捐献 ${stones} 灵石`, `You gave ${stones} stones`);
}

export function visitSanctuary(open: OpenWorld): void {
  // Fallen heroes rise where they would have arrived in the region.
  if (mustRiseFirst(open)) return;
  const { sanctuaryRegion, sanctuaryX: x, sanctuaryZ: z } = open.world.sect;
  travelTo(open, sanctuaryRegion, { x, z });
}

export function joinSect(open: OpenWorld, sectId: string): void {
  if (!open.world.joinSect(sectId)) return;
  open.link.follow();
  confirmChange(open);
  const { nameZh, nameEn } = open.world.sect;
  open.notice(`已拜入${nameZh}`, `You have joined the ${nameEn}`);
}

export async function craft(open: OpenWorld, recipeId: string): Promise<void> {
  if (!(await hasSettledDeals(open))) return;
  // A double click would pay for a second artifact, which is of no use.
  if (heldRecipe(open.world.player, recipeId, 'artifact')) return;
  if (open.world.craftRecipe(recipeId)) succeed(open, recipeId, ['炼成', 'made']);
}

export function takeElixir(open: OpenWorld, recipeId: string): void {
  // Its healing would be lost.
  if (mustRiseFirst(open)) return;
  if (isFightingPlayer(open)) {
    open.notice(
      '与道友交手时丹药无法回血，请稍后服用',
      "Elixirs can't heal you while you fight a player. Drink it afterwards.",
    );
    return;
  }
  // biome-ignore lint/correctness/useHookAtTopLevel: it is no hook.
  if (open.world.useElixir(recipeId)) succeed(open, recipeId, ['已服用', 'taken']);
}

/** The health lost to other players is kept by the server, which accepts no healing from this device. */
function isFightingPlayer({ ring, world }: OpenWorld): boolean {
  return ring.duel?.isOnline === true || fightHealthOf(world) !== undefined;
}

export function equipArtifact(open: OpenWorld, recipeId: string): void {
  if (open.world.equipArtifact(recipeId)) succeed(open, recipeId, ['本次游历佩带', 'worn until you leave']);
}

function succeed(open: OpenWorld, recipeId: string, [zh, en]: readonly [string, string]): void {
  const { nameZh, nameEn } = worldRecipesById.get(recipeId)!;
  confirmChange(open);
  open.notice(`${zh}【${nameZh}】`, `${nameEn} ${en}`);
}
