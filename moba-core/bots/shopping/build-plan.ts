/*
 * Works out what a bot buys, in order. It starts from the hero's standard build order, replaces
 * what does not suit the role, and then lets a draft take in answers to the enemy team, as far as
 * the bot's difficulty allows. Position 0 holds the starter item and position 1 the boots, so the
 * counter items go to positions from 3 on. The price function builds the plan anew on each call
 * and therefore follows changes in the enemy team.
 */
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { type EnemyCensus, findFedEnemy, takeEnemyCensus } from '#core/bots/shopping/enemy-census';
import { pickStarterItem } from '#core/bots/shopping/item-choice';
import { ownsFinishedBoots, PlanDraft } from '#core/bots/shopping/plan-draft';
import { getItemDef } from '#core/catalogs/item-catalog';
import { holdsItem } from '#core/combat/unit-loadout';
import { computeItemPurchaseCost } from '#core/content/items/purchase-cost';
import { hasSmite } from '#core/content/items/shop';
import type { BotHeroProfile } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a bot plans to buy in this match. */
export interface BotBuildPlan {
  /** In the order of purchase. */
  items: string[];
  /** Items chosen to counter the enemy team. */
  swappedItems: ReadonlySet<string>;
  /** The enchant for the boots. */
  enchantId?: string;
}

const ENCHANT_DISCIPLINE = 0.7;

/** The hero's build order, adapted to the enemy team according to the bot's difficulty. */
export function planBuildPath(
  world: World,
  hero: Unit,
  role: SeatRole,
  profile: BotDifficultyProfile,
): BotBuildPlan {
  const heroProfile = getBotHeroProfile(hero.heroId ?? '');
  const draft = new PlanDraft(hero, startingPlan(world, hero, role, heroProfile), profile.situationalSlots);
  // Without situational slots no census is taken, and the plan stays as the hero's profile and
  // role define it.
  const census =
    profile.situationalSlots > 0 && hero.team !== 'neutral' ? takeEnemyCensus(world, hero) : undefined;
  if (census) answerEnemies({ draft, census, heroProfile, role, profile });
  const plan: BotBuildPlan = { items: draft.items, swappedItems: draft.swappedItems };
  if (profile.economyDiscipline >= ENCHANT_DISCIPLINE) {
    // A bot without a census counts as having no turrets destroyed, so its enchant follows from
    // the archetype alone.
    plan.enchantId = pickEnchant(heroProfile, census?.ownTurrets ?? 0);
  }
  return plan;
}

/** Support and jungle items are only bought by those roles. */
function startingPlan(world: World, hero: Unit, role: SeatRole, { buildOrder }: BotHeroProfile): string[] {
  const hasCamps = world.map.camps.length > 0;
  const isSupport = role === 'support' && !hasSmite(hero) && hasCamps;
  const isJungler = role === 'jungle' && hasSmite(hero) && hasCamps;
  // The first entry is replaced whatever the build order says. Role items are swapped one for one,
  // so the other positions do not shift.
  return buildOrder.map((itemId, index) => {
    if (index === 0) return pickStarterItem(world, hero, role);
    if (itemId === 'i_sup1' && !isSupport) return 'i_banshee';
    return itemId === 'i_jg' && !isJungler ? 'i_bc' : itemId;
  });
}

/** Heroes who attack distant turrets benefit from a fast way back. */
function pickEnchant({ archetype }: BotHeroProfile, ownTurrets: number): string {
  // The count matters only from 1 to 5. At 0, or at 6 and more, the archetype decides.
  if (ownTurrets >= 1 && ownTurrets <= 5) return 'i_ench_home';
  if (archetype === 'marksman' || archetype === 'fighter') return 'i_ench_furor';
  return archetype === 'support' || archetype === 'tank' ? 'i_ench_home' : 'i_ench_alac';
}

// ---------------------------------------------------------------- counter items

interface Answer {
  draft: PlanDraft;
  census: EnemyCensus;
  heroProfile: BotHeroProfile;
  role: SeatRole;
  profile: BotDifficultyProfile;
}

const FED_SKILL = 0.3;
const PROMOTION_SKILL = 0.3;
const PROMOTION_DISCIPLINE = 0.65;
const MANY = 3;

/**
 * Boots and promotions come before the added counters, because addCounters uses only the places
 * they have left.
 */
function answerEnemies(answer: Answer): void {
  const { census, profile } = answer;
  const fed = profile.adaptBuildSkill >= FED_SKILL ? findFedEnemy(census) : undefined;
  const fedProfile = fed && getBotHeroProfile(fed.heroId ?? '');
  chooseBoots(answer, fedProfile);
  // Either skill is enough. A bot with adaptBuildSkill 0.2 and economyDiscipline 0.7 still
  // promotes items, but without regard to a fed enemy.
  if (profile.adaptBuildSkill >= PROMOTION_SKILL || profile.economyDiscipline >= PROMOTION_DISCIPLINE) {
    promoteCounters(answer, fedProfile);
  }
  addCounters(answer, fedProfile);
}

function chooseBoots({ draft, census, heroProfile }: Answer, fed: BotHeroProfile | undefined): void {
  const { archetype, vsApBoots, vsAdBoots } = heroProfile;
  const isCarry = archetype === 'marksman' || archetype === 'mage';
  const isFrontline = archetype === 'tank' || archetype === 'fighter' || archetype === 'support';
  // This test comes first, so it wins when both kinds of boots would fit. Three enemies with hard
  // crowd control count as well, except for a marksman or mage, who keeps the standard boots
  // unless magic damage calls for a change.
  if (census.ap >= MANY || fed?.damageProfile === 'ap' || (census.hardCc >= MANY && !isCarry)) {
    draft.place(1, vsApBoots);
  } else if (isFrontline && (census.ad >= MANY || fed?.damageProfile === 'ad' || census.critical >= 2)) {
    draft.place(1, vsAdBoots);
  }
}

const BEHIND = -2200;

/** Moves items that counter the enemy's purchases to the front. */
function promoteCounters(
  { draft, census, heroProfile, role, profile }: Answer,
  fed: BotHeroProfile | undefined,
): void {
  const { archetype, damageProfile: damage, vsTankItem, vsAdItem } = heroProfile;
  const { adaptBuildSkill } = profile;
  // The place is chosen at the moment of the call: position 3 while it is unreplaced, otherwise 4.
  // Two answers can thus stand side by side.
  const promoteNext = (itemId: string) => draft.promote(draft.isReplaced(3) ? 4 : 3, itemId);

  if (census.armored >= 1 && damage === 'ad') draft.promote(3, vsTankItem);
  // A more adaptive bot reacts to a single magic-resistant enemy; below a skill of 0.55 it takes
  // two.
  if (census.magicResistant >= (adaptBuildSkill >= 0.55 ? 1 : 2) && damage === 'ap') {
    draft.promote(3, 'i_void');
  }
  if (census.healthy >= 2 && adaptBuildSkill >= 0.45) {
    if (archetype === 'mage' && !draft.items.includes('i_torment')) promoteNext('i_torment');
    else if (archetype === 'marksman' && !draft.items.includes('i_botrk')) promoteNext('i_botrk');
  }
  if (census.sustained >= 2) {
    // Role and archetype are tested before damage, so a tank who deals physical damage gets
    // i_thorn and not i_mortal.
    if (archetype === 'tank' || role === 'support') draft.promote(3, 'i_thorn');
    else if (damage === 'ad') promoteNext('i_mortal');
    else if (damage === 'ap') promoteNext('i_grimoire');
  }
  // A single critical attacker is enough when the fed enemy deals physical damage.
  const hasCritical = census.critical >= 2 || (census.critical >= 1 && fed?.damageProfile === 'ad');
  if (hasCritical && (archetype === 'tank' || archetype === 'fighter')) promoteNext('i_rand');
  if (census.assassins >= 2 || fed?.archetype === 'assassin') {
    if (archetype === 'mage') draft.promote(3, 'i_qiankun');
    else if (archetype === 'marksman') draft.promote(4, vsAdItem || 'i_ga');
  }
  // For a team that is far behind, damage is more useful than the item that revives.
  if (adaptBuildSkill >= 0.6 && census.goldLead < BEHIND) {
    // i_lw stands in when i_bt is already planned, so the exchange does not list the same item
    // twice. It comes after the promotions, one of which may have brought in i_ga.
    const physical = draft.items.includes('i_bt') ? 'i_lw' : 'i_bt';
    draft.exchange('i_ga', damage === 'ad' ? physical : 'i_rab');
  }
}

/**
 * Position 3 is used last, so the earliest of these purchases keeps its standard item as long as
 * possible.
 */
const FREE_PLACES: readonly number[] = [4, 5, 3];

/** Fills remaining slots with items that counter the enemy's heroes. */
function addCounters({ draft, census, heroProfile }: Answer, fed: BotHeroProfile | undefined): void {
  const { vsCcItem, vsTankItem, vsApItem, vsAdItem } = heroProfile;
  // If position 4 is already replaced, 5 and 3 remain: the first two needed items take them and a
  // third is dropped.
  const places = FREE_PLACES.filter((index) => !draft.isReplaced(index));
  const add = (isNeeded: boolean, itemId: string) => {
    // An item that is already planned leaves without taking a place, which stays free for the next
    // answer.
    if (!isNeeded || !itemId || draft.items.includes(itemId)) return;
    const place = places.shift();
    if (place !== undefined) draft.place(place, itemId);
  };
  // The order of these calls is the priority, since each one may use up a place.
  add(census.hardCc >= MANY, vsCcItem);
  add(census.tanks >= 2, vsTankItem);
  add(census.ap >= MANY || fed?.damageProfile === 'ap', vsApItem);
  add(census.ad >= MANY || fed?.damageProfile === 'ad', vsAdItem);
}

// ---------------------------------------------------------------- next purchase

/**
 * The remaining price of the plan's next finished item, optionally including boots; infinite if the plan is
 * complete.
 */
export function priceOfNextBigItem(
  world: World,
  hero: Unit,
  role: SeatRole,
  profile: BotDifficultyProfile,
  withBoots: boolean,
): number {
  // The starter item is dropped here, as it is never the next big purchase.
  const [, ...later] = planBuildPath(world, hero, role, profile).items;
  const needsBoots = withBoots && !ownsFinishedBoots(hero);
  // Items the hero holds are passed over. With boots included, unfinished boots at position 1 are
  // found before the legendary items behind them.
  const next = later.find((itemId) => {
    const item = holdsItem(hero, itemId) ? undefined : getItemDef(itemId);
    return item?.category === 'legendary' || (needsBoots && item?.bootTier === 2);
  });
  if (next === undefined) return Number.POSITIVE_INFINITY;
  return computeItemPurchaseCost(hero, next).cost;
}
