/*
 * Puts the rules of a playable world behind one object. Apart from a few small reads and one
 * assignment, the methods hold no logic: they pass the world itself to a free function from a
 * module for the topic, which works on the state inherited from WorldState and hands back its
 * result. Construction loads the region's entities and then copies combat state, so both are done
 * before the host's first step. The item and skill getters read the live combat object or the
 * active hero's character directly. A replay drill can build a second world of this same class
 * from a save.
 */
import type { RegionId } from '#adventure/world/catalog/region-records';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import { stopActivity } from '#adventure/world/state/activities/activity-end';
import { type ActivityOptions, startActivity } from '#adventure/world/state/activities/activity-runner';
import { resetDojoCooldowns } from '#adventure/world/state/activities/combo-dojo';
import type { Detonation } from '#adventure/world/state/fight/hazards';
import {
  activateItem,
  castSummonerSpell,
  type OrderAim,
  resolveTargetMob,
} from '#adventure/world/state/fight/hero-orders';
import { actionCore, copyCombatState, isInShopZone } from '#adventure/world/state/fight/live-sandbox';
import { damageMob } from '#adventure/world/state/fight/mob-damage';
import { damagePlayer, stunPlayer, type WorldHit } from '#adventure/world/state/fight/player-damage';
import type { WorldShield } from '#adventure/world/state/fight/sandbox-mirror';
import { addStylePoints, triggerPerfectDodge } from '#adventure/world/state/fight/style';
import {
  type AuctionPurchaseResult,
  buyAuctionListing,
  cancelAuctionListing,
  type ListingResult,
  listMaterialOnAuction,
} from '#adventure/world/state/progress/auction';
import {
  adoptBonuses,
  contributeSect,
  craftRecipe,
  equipArtifact,
  joinSect,
  takeElixir,
} from '#adventure/world/state/progress/crafting';
import {
  claimBountyChest,
  claimDailyBounty,
  noteClaimKey,
  setRewardDay,
} from '#adventure/world/state/progress/daily-bounties';
import {
  type DuelResult,
  recordDuelResult,
  recordPvpDeath,
  recordPvpKill,
} from '#adventure/world/state/progress/duels';
import { findNearestGatherNode, startGathering } from '#adventure/world/state/progress/gathering';
import {
  levelUpSkill,
  saveCustomPreset,
  setSummonerSpells,
} from '#adventure/world/state/progress/hero-build';
import {
  applyPresetSmartBuy,
  buyMobaEquipment,
  canUndoMobaEquipment,
  type PresetBuyResult,
  quoteMobaEquipment,
  type SellResult,
  type ShopTradeResult,
  sellMobaEquipment,
  swapMobaEquipment,
  type UndoResult,
  undoMobaEquipment,
} from '#adventure/world/state/progress/item-shop';
import { startQuestReplayDrill, stopQuestReplayDrill } from '#adventure/world/state/progress/quest-drill';
import { acceptQuest, claimQuestReward } from '#adventure/world/state/progress/quest-progress';
import { equipTitle, grantExp } from '#adventure/world/state/progress/rewards';
import { enterRegion, loadRegionEntities, teleportTo } from '#adventure/world/state/region-entry';
import { switchHero, syncActiveHeroToRoster } from '#adventure/world/state/roster';
import { serialize } from '#adventure/world/state/serialize';
import {
  applyServerBoss,
  applyServerBossImpact,
  applyServerCombatEffect,
  applyServerGatherNodes,
  applyServerMobImpact,
  applyServerMobs,
  applyServerProgressPatch,
  applyServerPvpHit,
  applyServerShields,
  ignoreServerHit,
  type ServerBossHit,
  type ServerCombatEffect,
  type ServerGatherNode,
  type ServerMob,
  type ServerMobHit,
  type ServerProgressPatch,
  setOnline,
} from '#adventure/world/state/server-patches';
import {
  type GatherNode,
  type PkMode,
  WORLD_STEP_SEC,
  type WorldBonuses,
  type WorldMob,
  type WorldStepInput,
} from '#adventure/world/state/world-records';
import type { WorldSave } from '#adventure/world/state/world-save';
import { getSnapshot, type WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { WorldState, type WorldStateOptions } from '#adventure/world/state/world-state';
import { stepWorld } from '#adventure/world/state/world-step';
import { computeItemRefund } from '#core/content/items/purchase-cost';
import type { SkillKey } from '#core/model/basics';
import type { SandboxHeroState } from '#core/sessions/combat-sandbox';

/**
 * The complete open world of the local player. The host advances it 30 times a second, calls its functions
 * between steps and collects its events. It never draws, waits or uses a network.
 */
export class WorldPlayerState extends WorldState {
  /**
   * The order matters. The base constructor has to run first because `this.player` comes from it,
   * and the region to load is read from that player. The combat core is requested last, once the
   * entities of that region have been loaded.
   */
  constructor(options: WorldStateOptions) {
    super(options);
    loadRegionEntities(this, this.player.region);
    copyCombatState(this, actionCore(this));
  }

  // ---------------------------------------------------------------- time and saves

  step(input: WorldStepInput, dt = WORLD_STEP_SEC): void {
    // `dt` is in seconds and defaults to the fixed step length, so a host on the normal rhythm
    // passes just the input. A different value goes to stepWorld as it is, without clamping here.
    stepWorld(this, input, dt);
  }

  getSnapshot(): WorldSnapshot {
    // The bare name refers to the imported function, not to this method, which would need `this.`
    // in front. The same holds for the other methods that share a name with their import, so none
    // of them calls itself. Renaming or dropping such an import breaks the method of that name.
    return getSnapshot(this);
  }

  serialize(): WorldSave {
    // The replay drill uses the same function to build its world, so a save has to carry what the
    // constructor needs through its `save` option.
    return serialize(this);
  }

  setRewardDay(day: string): void {
    setRewardDay(this, day);
  }

  noteClaimKey(claimKey: string): boolean {
    return noteClaimKey(this, claimKey);
  }

  // ---------------------------------------------------------------- heroes and regions

  switchHero(heroId: string): boolean {
    return switchHero(this, heroId);
  }

  syncActiveHeroToRoster(): WorldCharacter {
    return syncActiveHeroToRoster(this);
  }

  /**
   * The coordinates may be left out here and then reach the region module as undefined, while
   * teleportTo demands both.
   */
  enterRegion(regionId: RegionId, x?: number, z?: number): void {
    enterRegion(this, regionId, x, z);
  }

  teleportTo(regionId: RegionId, x: number, z: number): void {
    teleportTo(this, regionId, x, z);
  }

  // ---------------------------------------------------------------- fighting

  /** Calculates a region's walkable ground in advance, which would otherwise delay the first fight. */
  prepareFight(): void {
    // The returned core is dropped on purpose: the call counts for the work done inside
    // actionCore, the function the constructor also goes through.
    actionCore(this);
  }

  castSummonerSpell(spellIndex: number, aim?: OrderAim): boolean {
    return castSummonerSpell(this, spellIndex, aim);
  }

  /**
   * Of an order's aim, the signature asks for the target id alone, unlike castSummonerSpell, which
   * accepts a whole OrderAim.
   */
  useActiveItem(slot: number, order?: Pick<OrderAim, 'targetId'>): boolean {
    return activateItem(this, slot, order);
  }

  resolveTargetMob(reach: number, preferredId?: string | null): WorldMob | undefined {
    return resolveTargetMob(this, reach, preferredId);
  }

  damagePlayer(amount: number, hit?: Omit<WorldHit, 'amount'>): void {
    // `amount` is written after the spread so that the argument wins. The Omit type does not stop
    // a variable holding a full WorldHit from being passed: with amount 40 and a hit that carries
    // 10, the player takes a hit of 40. Spreading an undefined `hit` adds nothing, and the
    // caller's object is not altered by building this new one.
    damagePlayer(this, { ...hit, amount });
  }

  stunPlayer(seconds: number): void {
    stunPlayer(this, seconds);
  }

  damageMob(mob: WorldMob, amount: number, isCrit?: boolean): void {
    damageMob(this, mob, amount, isCrit);
  }

  addStylePoints(amount: number, text?: string, color?: string): void {
    addStylePoints(this, amount, text, color);
  }

  /**
   * Gives undefined as long as there is no combat object, so callers must handle that case.
   */
  getCombatState(): SandboxHeroState | undefined {
    return this.combat?.state();
  }

  get itemStacks(): number[] {
    // The live fight comes first, then the slots stored on the active hero's character, then an
    // empty list. The result can therefore have length 0 when neither source exists.
    const slots = this.combat?.hero.inventory ?? this.getActiveHeroChar().equipment?.slots ?? [];
    // Empty slots are kept as 0 instead of being filtered out, so an index in the result is still
    // the slot number. Slots holding 3 stacks, nothing, and an item without stacks give [3, 0, 0].
    return slots.map((held) => held?.stacks ?? 0);
  }

  /** What each slot sells for; 0 if nothing. */
  get itemRefunds(): number[] {
    // Unlike itemStacks, this reads the character's own lists and never the live combat inventory.
    const { items, equipment } = this.getActiveHeroChar();
    // The two lists are joined by index: the item at position 2 takes its enchantment from
    // equipment slot 2, so both must keep the same order. With no equipment, or an empty slot
    // there, the enchantment is undefined and the refund is computed from the item id alone.
    return items.map((itemId, slot) =>
      itemId ? computeItemRefund({ itemId, enchantId: equipment?.slots[slot]?.enchantId }) : 0,
    );
  }

  /**
   * Without a combat object the answer is 0, which a caller cannot tell apart from a skill that
   * costs nothing.
   */
  skillManaCost(slot: SkillKey): number {
    return this.combat?.skillCost(slot) ?? 0;
  }

  /**
   * Takes effect at once on the player record; no condition is checked here and no other module is
   * called.
   */
  setPkMode(mode: PkMode): void {
    this.player.pkMode = mode;
  }

  recordPvpKill(bounty?: number): number {
    return recordPvpKill(this, bounty);
  }

  recordPvpDeath(): void {
    recordPvpDeath(this);
  }

  recordDuelResult(won: boolean): DuelResult {
    return recordDuelResult(this, won);
  }

  // ---------------------------------------------------------------- quests and rewards

  acceptQuest(questId: string): void {
    acceptQuest(this, questId);
  }

  claimQuestReward(questId: string): boolean {
    return claimQuestReward(this, questId);
  }

  startQuestReplayDrill(questId: string): boolean {
    // The third argument is a factory, so the drill module can create a world without importing
    // this class back, which would form an import cycle. It runs when the drill calls it, and the
    // save is taken from `origin` at that moment. The new world gets the same player name and
    // clock, and goes through the full constructor, including region loading and the combat copy.
    return startQuestReplayDrill(
      this,
      questId,
      (origin) =>
        new WorldPlayerState({ playerName: origin.player.name, save: serialize(origin), now: origin.now }),
    );
  }

  stopQuestReplayDrill(): boolean {
    return stopQuestReplayDrill(this);
  }

  grantExp(amount: number): void {
    grantExp(this, amount);
  }

  findNearestGatherNode(maxDistance?: number): GatherNode | undefined {
    return findNearestGatherNode(this, maxDistance);
  }

  startGathering(nodeId?: string): boolean {
    return startGathering(this, nodeId);
  }

  claimDailyBounty(bountyId: string): boolean {
    return claimDailyBounty(this, bountyId);
  }

  claimBountyChest(points: number): boolean {
    return claimBountyChest(this, points);
  }

  equipTitle(titleId: string): boolean {
    return equipTitle(this, titleId);
  }

  startActivity(activityId: string, options?: ActivityOptions): boolean {
    return startActivity(this, activityId, options);
  }

  stopActivity(): void {
    stopActivity(this);
  }

  resetDojoCooldowns(): void {
    resetDojoCooldowns(this);
  }

  // ---------------------------------------------------------------- stones and materials

  contributeSect(amount: number): boolean {
    return contributeSect(this, amount);
  }

  joinSect(sectId: string): boolean {
    return joinSect(this, sectId);
  }

  craftRecipe(recipeId: string): boolean {
    return craftRecipe(this, recipeId);
  }

  useElixir(recipeId: string): boolean {
    return takeElixir(this, recipeId);
  }

  equipArtifact(recipeId: string): boolean {
    return equipArtifact(this, recipeId);
  }

  adoptBonuses(bonuses: WorldBonuses): void {
    adoptBonuses(this, bonuses);
  }

  listMaterialOnAuction(materialId: string, quantity: number, unitPrice: number): ListingResult {
    return listMaterialOnAuction(this, materialId, quantity, unitPrice);
  }

  buyAuctionListing(listingId: string): AuctionPurchaseResult {
    return buyAuctionListing(this, listingId);
  }

  cancelAuctionListing(listingId: string): boolean {
    return cancelAuctionListing(this, listingId);
  }

  // ---------------------------------------------------------------- the hero's build

  isInShopZone(): boolean {
    return isInShopZone(this);
  }

  /**
   * Shares its result type with buyMobaEquipment, so a caller can handle a quote and a purchase
   * with the same code.
   */
  quoteMobaEquipment(itemId: string): ShopTradeResult {
    return quoteMobaEquipment(this, itemId);
  }

  buyMobaEquipment(itemId: string): ShopTradeResult {
    return buyMobaEquipment(this, itemId);
  }

  sellMobaEquipment(slot: number): SellResult {
    return sellMobaEquipment(this, slot);
  }

  swapMobaEquipment(slotA: number, slotB: number): boolean {
    return swapMobaEquipment(this, slotA, slotB);
  }

  undoMobaEquipment(): UndoResult {
    return undoMobaEquipment(this);
  }

  canUndoMobaEquipment(): boolean {
    return canUndoMobaEquipment(this);
  }

  applyPresetSmartBuy(index: number): PresetBuyResult {
    return applyPresetSmartBuy(this, index);
  }

  saveCustomPreset(index: number, name?: string): boolean {
    return saveCustomPreset(this, index, name);
  }

  setSummonerSpells(first: string, second: string): boolean {
    return setSummonerSpells(this, first, second);
  }

  levelUpSkill(slot: SkillKey): boolean {
    return levelUpSkill(this, slot);
  }

  // ---------------------------------------------------------------- the world server

  setOnline(isOnline: boolean): void {
    setOnline(this, isOnline);
  }

  /**
   * The list is readonly in the type, so the caller's array is not to be reordered or extended
   * while it is applied.
   */
  applyServerMobs(mobs: readonly ServerMob[]): void {
    applyServerMobs(this, mobs);
  }

  /**
   * Accepts health and the alive flag but no id or position, so the caller cannot say through this
   * type which mob is meant.
   */
  applyServerBoss(boss: Pick<WorldMob, 'hp' | 'maxHp' | 'alive'>): void {
    applyServerBoss(this, boss);
  }

  applyServerGatherNodes(nodes: readonly ServerGatherNode[]): void {
    applyServerGatherNodes(this, nodes);
  }

  applyServerCombatEffect(effect: ServerCombatEffect): void {
    applyServerCombatEffect(this, effect);
  }

  applyServerMobImpact(hit: ServerMobHit): void {
    applyServerMobImpact(this, hit);
  }

  /**
   * Uses the same hit shape as applyServerMobImpact. Nothing here tells the two kinds apart, so
   * the caller has to choose the right method.
   */
  applyServerPvpHit(hit: ServerMobHit): void {
    applyServerPvpHit(this, hit);
  }

  /**
   * Needs just the wounds of the hit, though a complete ServerMobHit fits as well.
   */
  ignoreServerHit(hit: Pick<ServerMobHit, 'wounds'>): void {
    ignoreServerHit(this, hit);
  }

  /**
   * The hit may be left out, so a detonation can be passed on by itself.
   */
  applyServerBossImpact(warning: Detonation, hit?: ServerBossHit): void {
    applyServerBossImpact(this, warning, hit);
  }

  applyServerShields(shields: readonly WorldShield[]): void {
    applyServerShields(this, shields);
  }

  applyServerProgressPatch(patch: ServerProgressPatch): void {
    applyServerProgressPatch(this, patch);
  }

  /**
   * Lets code outside the step report a perfect dodge, through the same style module that handles
   * addStylePoints.
   */
  recordPerfectDodgeExternal(): void {
    triggerPerfectDodge(this);
  }
}
