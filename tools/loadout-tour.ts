/*
 * Tries out items and summoner spells in simulated matches and prints the effects as text. The
 * shopping run uses one hero in one match and prints a line for each order. Each item active and
 * each spell then gets a new stage, is prepared so that its effect has something to act on, and is
 * handed to watch as a callback. There, observations of the four units before, shortly after and
 * some seconds later are compared, and the differences become one line of output.
 */
import { applyCc } from '#core/combat/crowd-control-effects';
import { ITEM_CATALOG } from '#core/content/catalogs/item-catalog';
import { SPELL_PARAMS, SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
import { dist } from '#core/kernel/geometry';
import type { ItemDefinition } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import { type CommandResult, TRINKET_SLOT, type UnitCommand } from '#core/model/unit-command';
import { type Scenario, scenario } from '#core/testing/scenario';

/*
 * Shows what a hero carries at work, in a real match world:
 *
 *   npx tsx tools/loadout-tour.ts
 *
 * A hero buys, undoes and sells its way through a whole build; then every item active and every summoner
 * spell is used once, each in a small fight of its own, and what changed is printed.
 */

const SECONDS_WATCHED = 3.6;
const WOUNDED = 500;
/**
 * These actives get a stun to remove before they are used.
 */
const FREES_FROM_CONTROL: ReadonlySet<string> = new Set(['act_qss', 'act_msci', 'act_mikael']);
const BUILD = ['c_hp', 'i_boot_merc', 'i_sheen', 'i_trinity', 'i_botrk', 'i_wits', 'i_ga', 'i_bt'];

shopThroughBuild();
console.log('\nItem actives');
for (const item of ITEM_CATALOG) if (item.active) tryActive(item);
console.log('\nSummoner spells');
for (const spellId of SUMMONER_SPELLS.keys()) trySpell(spellId);

function shopThroughBuild(): void {
  const match = scenario({ map: 'real' });
  const fountain = match.world.map.fountain.blue;
  const hero = match.hero('blue', { heroId: 'pk_jianxian', ...fountain });
  hero.gold = 25_000;
  // Prints the result code, the change in gold and the slots, with "-" for an empty one. A
  // purchase shows as a negative number and a sale as a positive one. The tick comes after the
  // printing and before the next reading of the gold, so income during that tick is not mistaken
  // for part of a price.
  const give = (command: UnitCommand, text: string): void => {
    const goldBefore = hero.gold;
    const { code } = match.order(hero, command);
    const held = hero.inventory.map((entry) => entry?.itemId ?? '-').join(' ');
    const price = Math.round(hero.gold - goldBefore);
    console.log(`${text.padEnd(22)} ${code.padEnd(14)} gold ${String(price).padStart(6)}  ${held}`);
    match.ticks(1);
  };

  console.log('A build');
  for (const itemId of BUILD) give({ type: 'Buy', itemId }, `buy ${itemId}`);
  give({ type: 'Undo' }, 'undo');
  // Slots count from 0 in the commands but from 1 in the printed text, so a: 1 and b: 5 below are
  // slots 2 and 6.
  give({ type: 'Sell', invSlot: 0 }, 'sell slot 1');
  give({ type: 'SwapItem', a: 1, b: 5 }, 'swap slots 2 and 6');
  give({ type: 'Buy', itemId: 'no_such_item' }, 'buy no_such_item');
}

function tryActive(item: ItemDefinition): void {
  const stage = setStage();
  const { match, hero, ally, foe } = stage;
  // This has to come before the item is used, and it moves the hero to the fountain and back, so
  // the position on the stage is unchanged afterwards.
  const obtained = obtain(item, match, hero);
  const forAlly = item.active?.id === 'act_mikael';
  const sufferer = forAlly ? ally : hero;
  if (item.active && FREES_FROM_CONTROL.has(item.active.id)) {
    // The stun lasts 3 seconds, less than the 3.6 that are watched, so it would also end by
    // itself. A cure by the item shows in the first part of the printed change, and a natural end
    // in the part after "then".
    applyCc(sufferer, { type: 'stun', sourceId: foe.id, duration: 3 }, match.world.timeSec);
  }
  const { id, x, y } = forAlly ? ally : foe;
  // An ordinary item is expected in slot 0, since the stage's hero has bought nothing before; a
  // trinket has a slot of its own.
  const slot = item.category === 'trinket' ? TRINKET_SLOT : 0;
  // If the purchase was refused, the item is not used and the refusal's code is printed in its
  // place.
  watch(stage, item.nameEn ?? item.id, () =>
    obtained.ok ? match.order(hero, { type: 'UseItem', slot, targetId: id, x, y }) : obtained,
  );
}

/** Buys the item in the fountain and comes back with its charges full; what only a quest gives is handed over. */
function obtain(item: ItemDefinition, match: Scenario, hero: Unit): CommandResult {
  // The position is saved now because the next line overwrites it with that of the fountain.
  const { x, y } = hero;
  Object.assign(hero, match.world.map.fountain.blue, { gold: 9000, level: 11 });
  // A trinket that the hero already wears is not bought again, and the result stays OK.
  const isOwned = hero.trinket?.itemId === item.id;
  let result: CommandResult = { ok: true, code: 'OK' };
  if (item.notDirectlyPurchasable) {
    hero.inventory[0] = {
      itemId: item.id,
      stacks: 1,
      cooldownRemaining: 0,
      purchasedAt: 0,
      charges: 1,
      maxCharges: 4,
    };
  } else if (!isOwned) result = match.order(hero, { type: 'Buy', itemId: item.id });
  // The hp is set again too, so that the test starts from the same wound whatever happened at the
  // fountain.
  Object.assign(hero, { x, y, hp: WOUNDED });
  // The item handed over above starts with 1 charge of 4 and has 4 after this. Items without a
  // maximum are left alone.
  for (const held of [hero.inventory[0], hero.trinket]) if (held?.maxCharges) held.charges = held.maxCharges;
  return result;
}

function trySpell(spellId: string): void {
  // The spell under test comes first of the two, and the cast below uses slot 4 for it.
  const stage = setStage([spellId, 's_barrier']);
  const { match, hero, foe, monster } = stage;
  let target = spellId === 's_smite' ? monster : foe;
  if (spellId === 's_cleanse') {
    applyCc(hero, { type: 'slow', sourceId: foe.id, duration: 3, magnitude: 0.5 }, match.world.timeSec);
  }
  // With the mana at 0, any that the spell restores shows up as a change.
  if (spellId === 's_clarity') hero.mp = 0;
  // This spell has a minimum level and an unlock time, so the level is set and the match runs on
  // until then. The allied minion is placed after the wait, so it cannot be lost or moved during
  // it.
  if (spellId === 's_tp') {
    hero.level = SPELL_PARAMS.s_tp.minHeroLevel;
    match.run(SPELL_PARAMS.s_tp.unlockSec);
    target = match.place('minion', 'blue', { x: 5000, y: 5000 });
  }
  const { id: targetId, x, y } = target;
  watch(stage, spellId, () =>
    match.order(hero, { type: 'Cast', slot: 4, targetKind: 'unit', targetId, x, y }),
  );
}

interface Stage {
  match: Scenario;
  hero: Unit;
  ally: Unit;
  foe: Unit;
  monster: Unit;
}

/** A wounded hero with an ally, an enemy and a monster within reach. */
function setStage(spells = ['s_flash', 's_heal']): Stage {
  const match = scenario();
  const hero = match.hero('blue', { spells, set: { hp: WOUNDED } });
  const ally = match.hero('blue', { x: 2850, y: 3000, set: { hp: WOUNDED } });
  const foe = match.hero('red', { x: 3300, y: 3000 });
  const monster = match.place('monster', 'neutral', { x: 3000, y: 3250 });
  // One tick passes before anything is observed, so changes made by the first step of the world
  // are not credited to the item or spell.
  match.ticks(1);
  return { match, hero, ally, foe, monster };
}

/**
 * The action is passed as a function so that the first observation can be made before it. The
 * second follows after 2 ticks and the third after another 3.6 seconds, which separates immediate
 * effects from later ones. A shield of 250 that runs out reads "hero: shield +250 (then shield
 * -250)".
 */
function watch(stage: Stage, name: string, act: () => CommandResult): void {
  const cast = [stage.hero, stage.ally, stage.foe, stage.monster];
  const names = ['hero', 'ally', 'foe', 'monster'];
  const before = cast.map(observe);
  const unitCount = stage.match.world.units.length;
  const { code } = act();
  stage.match.ticks(2);
  const soon = cast.map(observe);
  stage.match.run(SECONDS_WATCHED);
  const changes = cast.flatMap((unit, i) => {
    const first = describeChange(before[i] ?? {}, soon[i] ?? {});
    const later = describeChange(soon[i] ?? {}, observe(unit));
    // Units with no change in either period are left out of the line.
    if (!first && !later) return [];
    return [`${names[i]}: ${first}${later ? ` (then ${later})` : ''}`];
  });
  // This is the net difference in the number of units, so a unit that was removed meanwhile
  // offsets one that was placed.
  const placed = stage.match.world.units.length - unitCount;
  if (placed > 0) changes.push(`${placed} unit placed`);
  console.log(`${name.padEnd(30)} ${code.padEnd(12)} ${changes.join('; ') || 'nothing changed'}`);
}

type Observation = Record<string, number | string>;

/**
 * Lists are joined into strings so that describeChange can compare values with ===, which would
 * treat two new arrays as different. Rounding hides tiny changes in the numbers.
 */
function observe(unit: Unit): Observation {
  return {
    hp: Math.round(unit.hp),
    shield: Math.round(unit.shields.reduce((sum, { amount }) => sum + amount, 0)),
    speed: Math.round(unit.stats.ms),
    place: `${Math.round(unit.x)},${Math.round(unit.y)}`,
    mana: Math.round(unit.mp),
    control: unit.ccs.map(({ type }) => type).join('+'),
    buffs: unit.buffs.map(({ key }) => key).join('+'),
    channel: unit.channelState?.kind ?? '',
  };
}

/**
 * Numbers are printed as signed differences, where a minus sign comes from the number itself.
 * Texts are printed as their new value, or "gone" when empty: a stun that ends gives "control
 * gone".
 */
function describeChange(before: Observation, after: Observation): string {
  const changes: string[] = [];
  for (const [key, value] of Object.entries(after)) {
    const old = before[key];
    if (old === value) continue;
    if (key === 'place') {
      // Both places are joined and split into four numbers: "3000,3000" and "3300,3000" give a
      // distance of 300, printed as "moved 300". Shifts of 5 or less are not reported.
      const [x0 = 0, y0 = 0, x1 = 0, y1 = 0] = `${old},${value}`.split(',').map(Number);
      const way = Math.round(dist(x0, y0, x1, y1));
      if (way > 5) changes.push(`moved ${way}`);
    } else if (typeof value === 'number')
      changes.push(`${key} ${value > Number(old) ? '+' : ''}${value - Number(old)}`);
    else changes.push(`${key} ${value || 'gone'}`);
  }
  return changes.join(', ');
}
