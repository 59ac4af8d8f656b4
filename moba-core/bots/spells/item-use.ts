/*
 * Walks the inventory once per call and uses what fits the moment. Items with an entry in
 * ITEM_RULES go through an aim function, a difficulty-based chance and, for takeover bots, an
 * extra filter; the rest are only checked as potions or elixirs. An aim is either undefined,
 * meaning not now, or an object merged into the command. Several items can be used in one call
 * until one with endsTurn is accepted.
 */
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio, manaRatio } from '#core/bots/awareness/unit-ratios';
import { isReady } from '#core/bots/spells/loadout-slots';
import type { BotView } from '#core/bots/turn/bot-contexts';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { isElixirBuff } from '#core/content/items/elixirs';
import { dist, isWithin } from '#core/kernel/geometry';
import { CC_FLAGS, isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';

/**
 * Uses potions, elixirs and item actives where appropriate. Returns true only if the turn should end
 * afterwards; minor uses return false.
 */
export function useConsumablesAndActives(context: BotView, target?: Unit): boolean {
  const { world, hero, tier, takeover } = context;
  const { inventory } = hero;
  for (let i = 0; i < inventory.length; i++) {
    const held = inventory[i];
    if (!held || !isReady(held)) continue;
    const slot = FIRST_ITEM_SLOT + i;
    const rule = ITEM_RULES.get(held.itemId);
    // A potion does not end the turn, so the loop goes on to the other slots.
    if (!rule && needsPotion(context, held.itemId)) world.applyUnitCommand(hero, { type: 'UseItem', slot });
    if (!rule || tier.activeItemUseRate <= 0 || (takeover && rule.isLeftToPerson)) continue;
    const aim = rule.aim(context, target);
    // The draw happens only for an item worth using, so a rate of 0.6 means 60% of those moments
    // and not of all turns. A failed draw can succeed on a later call.
    if (!aim || world.rng.ai.next() >= tier.activeItemUseRate) continue;
    if (world.applyUnitCommand(hero, { type: 'UseItem', slot, ...aim }).ok && rule.endsTurn) return true;
  }
  return false;
}

// ---------------------------------------------------------------- potions and elixirs

const LOW_HEALTH = 0.65;
const LOW_MANA = 0.35;

function needsPotion({ hero }: BotView, itemId: string): boolean {
  // An active elixir blocks every other one, whatever its kind.
  if (itemId.startsWith('c_el_')) return !hero.buffs.some(isElixirBuff);
  if (itemId === 'c_hp') {
    if (healthRatio(hero) >= LOW_HEALTH) return false;
    // Two buff keys count as a running health potion, and either one prevents a second.
    return !findBuffByKey(hero, 'consumable_hp_pot') && !findBuffByKey(hero, 'pot_hp');
  }
  if (itemId !== 'c_mp' || manaRatio(hero) >= LOW_MANA) return false;
  return !findBuffByKey(hero, 'consumable_mp_pot');
}

// ---------------------------------------------------------------- item actives

interface ItemRule {
  /** How to aim the item; undefined if it is not worth using now. */
  aim: (context: BotView, target: Unit | undefined) => ItemAim | undefined;
  endsTurn?: true;
  /** Not used by bots that replace an absent player, who only use what keeps the hero alive. */
  isLeftToPerson?: true;
}

interface ItemAim {
  targetId?: number;
  x?: number;
  y?: number;
}

/**
 * Empty but truthy, which sets it apart from undefined: use the item, without a target or point.
 */
const ON_THE_SPOT: ItemAim = {};

/**
 * Control that both kinds of release share. Each user adds its own flag: BREAK_FREE adds
 * suppression, freeAlly adds silence.
 */
const HOLDING_CC =
  CC_FLAGS.stun |
  CC_FLAGS.root |
  CC_FLAGS.charm |
  CC_FLAGS.fear |
  CC_FLAGS.polymorph |
  CC_FLAGS.sleep |
  CC_FLAGS.taunt |
  CC_FLAGS.freeze;

const BREAK_FREE: ItemRule = {
  aim: ({ hero }) => when((hero.ccMask & (HOLDING_CC | CC_FLAGS.suppression)) !== 0),
  endsTurn: true,
};

const CLEAVE: ItemRule = {
  aim: ({ hero, visibleEnemies }) => when(countWithin(visibleEnemies, hero, 360) > 0),
  isLeftToPerson: true,
};

/** When bots use the active of an item, potions and elixirs aside. Without a rule they never do. */
export const ITEM_RULES: ReadonlyMap<string, ItemRule> = new Map<string, ItemRule>([
  ['i_qss', BREAK_FREE],
  ['i_msci', BREAK_FREE],
  ['i_qiankun', { aim: fleeIntoStasis, endsTurn: true }],
  ['i_gargoyle', { aim: hardenAmongEnemies, endsTurn: true }],
  ['i_locket', { aim: shieldHurtAllies }],
  ['i_mikael', { aim: freeAlly }],
  ['i_redemption', { aim: healFromAfar, isLeftToPerson: true }],
  ['i_shurelya', { aim: hurryTogether, isLeftToPerson: true }],
  [
    'i_rand',
    {
      aim: ({ hero, visibleEnemies }) => when(countWithin(visibleEnemies, hero, 460) >= 2),
      isLeftToPerson: true,
    },
  ],
  ['i_botrk', { aim: drainTarget, isLeftToPerson: true }],
  ['i_tiamat', CLEAVE],
  ['i_hydra', CLEAVE],
  ['i_youmuu', { aim: chase, isLeftToPerson: true }],
  ['i_protobelt', { aim: dashAtHero, isLeftToPerson: true }],
]);

function when(isWorthIt: boolean): ItemAim | undefined {
  return isWorthIt ? ON_THE_SPOT : undefined;
}

function fleeIntoStasis({ world, hero, visibleEnemies }: BotView): ItemAim | undefined {
  // At 30% health the hero goes into stasis only if it took hero damage within the last 0.85
  // seconds; below 26% no recent hit is needed. An enemy must be near in both cases.
  const isJustHit = world.timeSec - hero.lastHeroDamageTakenAt < 0.85;
  return when(healthRatio(hero) < (isJustHit ? 0.38 : 0.26) && countWithin(visibleEnemies, hero, 720) > 0);
}

function hardenAmongEnemies({ hero, visibleEnemies }: BotView): ItemAim | undefined {
  return when(healthRatio(hero) < 0.45 && countWithin(visibleEnemies, hero, 680) >= 2);
}

function shieldHurtAllies({ hero, allies, visibleEnemies }: BotView): ItemAim | undefined {
  const isHurt = (ally: Unit) => ally.alive && healthRatio(ally) < 0.58 && isWithin(ally, hero, 600);
  return when(visibleEnemies.length > 0 && allies.some(isHurt));
}

function freeAlly({ hero, allies }: BotView): ItemAim | undefined {
  // The first match in list order wins, whatever the kind of control.
  const held = allies.find(
    (ally) =>
      ally.alive && (ally.ccMask & (HOLDING_CC | CC_FLAGS.silence)) !== 0 && isWithin(ally, hero, 650),
  );
  return held && { targetId: held.id };
}

/** The ally in the item's range that most needs it. */
function healFromAfar({ hero, allies, visibleEnemies }: BotView): ItemAim | undefined {
  let weakest: Unit | undefined;
  // Serves as the entry limit and then as the lowest health so far: allies at 50%, 40% and 45%
  // leave the one at 40%.
  let least = 0.55;
  for (const ally of allies) {
    const health = healthRatio(ally);
    if (!ally.alive || isOutOfPlay(ally) || health >= least || !isWithin(ally, hero, 5500)) continue;
    // An ally with no visible enemy within 800 is passed over, however weak, and does not lower
    // the limit.
    if (countWithin(visibleEnemies, ally, 800) === 0) continue;
    weakest = ally;
    least = health;
  }
  return weakest && { x: weakest.x, y: weakest.y };
}

function hurryTogether({ hero, allies, visibleEnemies }: BotView): ItemAim | undefined {
  return when(countWithin(visibleEnemies, hero, 900) > 0 && countWithin(allies, hero, 600) >= 2);
}

/** To slow a fleeing target, to keep a close one away, or to finish one. */
function drainTarget({ hero }: BotView, target: Unit | undefined): ItemAim | undefined {
  if (!target?.alive || target.kind !== 'hero') return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  if (distance > 580) return undefined;
  // With range 500, targets beyond 550 or closer than 360 qualify at once; in between they must be
  // below 50% health.
  const isWorthIt = distance > hero.stats.range + 50 || distance < 360 || healthRatio(target) < 0.5;
  return isWorthIt ? { targetId: target.id } : undefined;
}

function chase({ hero }: BotView, target: Unit | undefined): ItemAim | undefined {
  if (!target?.alive) return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  // Unlike drainTarget and dashAtHero, this accepts any living target and not just heroes. Closer
  // than 250 there is hardly a gap left to close.
  return when(distance >= 250 && distance <= 950);
}

function dashAtHero({ hero }: BotView, target: Unit | undefined): ItemAim | undefined {
  if (!target?.alive || target.kind !== 'hero') return undefined;
  const distance = dist(hero.x, hero.y, target.x, target.y);
  return distance >= 260 && distance <= 680 ? { x: target.x, y: target.y } : undefined;
}
