/*
 * Places a hero between an ally and two enemies and checks which orders its item and rescue logic
 * issues. lastStand builds the scene; a test then changes health, crowd control or tier on the
 * returned units and calls the code under test directly instead of playing a whole bot turn.
 * Results are read from the orders the match has recorded, which pile up during a test, so a
 * second call is checked against the orders of both. Spells take order slots 4 and 5, items start
 * at 6.
 */
import { describe, expect, it, test } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { useConsumablesAndActives } from '#core/bots/spells/item-use';
import { tryDefensiveEmergency } from '#core/bots/spells/last-resort';
import { applyCc } from '#core/combat/crowd-control-effects';
import { dist } from '#core/kernel/geometry';
import type { CcType } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { botScenario } from '#core/testing/bot-scenario';
import type { ScenarioOptions } from '#core/testing/scenario';

/** A bot that uses all items and spells it can, with an ally and two enemies next to it. */
function lastStand(itemIds: readonly string[], options: ScenarioOptions = {}) {
  const match = botScenario(options);
  const hero = match.bot('blue', {
    x: 3000,
    y: 3000,
    spells: ['s_flash', 's_heal'],
    profile: { activeItemUseRate: 1, dodgeFlashProb: 1, dodgeProb: 0.5, retreatCaution: 0 },
  });
  const ally = match.hero('blue', { x: 3300, y: 3000 });
  const foe = match.hero('red', { x: 2800, y: 3000 });
  match.hero('red', { x: 3000, y: 2700 });
  // Index 0 becomes order slot 6, so a list of five items fills slots 6 to 10.
  itemIds.forEach((itemId, slot) => {
    hero.inventory[slot] = { itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
  });
  return { match, hero, ally, foe };
}

type Stand = ReturnType<typeof lastStand>;

function hurt(unit: Unit, share: number): void {
  unit.hp = share * unit.stats.maxHp;
}

describe('items', () => {
  const control = (unit: Unit, type: CcType) => applyCc(unit, { type, duration: 2 }, 0);
  // The changes override single fields of the bot's context, such as tier or takeover, for this
  // one call.
  const use = ({ match, hero, foe }: Stand, changes = {}) => {
    const endsTurn = useConsumablesAndActives(match.context(hero, changes), foe);
    return { endsTurn, used: match.ordersOf(hero, 'UseItem') };
  };

  // A row holds an item, the change that makes it worth using, and the extra fields its order must
  // then carry; an empty object stands for an order with just type and slot.
  test.each<[string, (stand: Stand) => void, (stand: Stand) => object]>([
    ['i_qss', ({ hero }) => control(hero, 'suppression'), () => ({})],
    ['i_qiankun', ({ hero }) => hurt(hero, 0.2), () => ({})],
    ['i_gargoyle', ({ hero }) => hurt(hero, 0.4), () => ({})],
    ['i_locket', ({ ally }) => hurt(ally, 0.5), () => ({})],
    ['i_mikael', ({ ally }) => control(ally, 'stun'), ({ ally }) => ({ targetId: ally.id })],
    ['i_redemption', ({ ally }) => hurt(ally, 0.5), ({ ally: { x, y } }) => ({ x, y })],
    ['i_botrk', ({ foe }) => hurt(foe, 0.4), ({ foe }) => ({ targetId: foe.id })],
    ['i_protobelt', ({ foe }) => Object.assign(foe, { x: 2600 }), () => ({ x: 2600, y: 3000 })],
  ])('%s waits for its moment', (itemId, prepare, aim) => {
    const stand = lastStand([itemId]);
    if (itemId === 'i_botrk') Object.assign(stand.foe, { x: 2600, y: 3000 });
    stand.hero.stats.range = 500;
    // Without this check, the last one could also pass for an item that is used at once.
    expect(use(stand).used).toEqual([]);
    prepare(stand);
    expect(use(stand).used).toEqual([{ type: 'UseItem', slot: 6, ...aim(stand) }]);
  });

  it('are drunk at any tier, the others are not, and a cleanse ends the turn', () => {
    const stand = lastStand(['c_hp', 'c_el_iron', 'i_qss', 'i_gargoyle']);
    const { match, hero } = stand;
    hurt(hero, 0.4);
    // A rate of 0 holds back the item in slot 9, although 0.4 health is enough for it in the table
    // above. The drinks in slots 6 and 7 do not depend on the rate.
    const clumsy = { tier: { ...match.context(hero).tier, activeItemUseRate: 0 } };
    expect(use(stand, clumsy).used.map(({ slot }) => slot)).toEqual([6, 7]);
    control(hero, 'root');
    const { endsTurn, used } = use(stand);
    // Slots 6 and 7 stem from the first call. The second adds the cleanse in 8 and stops there, so
    // 9 stays unused even though the rate is now 1.
    expect([endsTurn, used.map(({ slot }) => slot)]).toEqual([true, [6, 7, 8]]);
  });

  it("of an absent player are used only to save the hero's life", () => {
    const stand = lastStand(['i_hydra', 'i_rand', 'i_youmuu', 'c_hp', 'i_qiankun']);
    hurt(stand.hero, 0.2);
    expect(use(stand, { takeover: true }).used.map(({ slot }) => slot)).toEqual([9, 10]);
  });
});

describe('when it is too late to walk away', () => {
  // 150 from the hero, within the 250 up to which pickLanding replaces the given point by one 380
  // away.
  const NEAR = { x: 3150, y: 3000 };

  it('a safe hero does nothing, an injured one enters stasis, and without that it flashes', () => {
    const { match, hero, foe } = lastStand(['i_qiankun']);
    const save = (severe: boolean) => tryDefensiveEmergency(match.context(hero), NEAR, severe, foe);
    // Above the limit of 0.35, so the call ends before it considers an item or a spell.
    hurt(hero, 0.4);
    expect(save(false)).toBe(false);
    hurt(hero, 0.3);
    expect(save(false)).toBe(true);
    expect(match.ordersOf(hero, 'UseItem')).toHaveLength(1);
    // The match goes on without the bots acting, so the orders recorded are those of save. The
    // stasis item is not available again afterwards, and the second rescue has to fall through to
    // Flash.
    match.world.ai.step = () => {};
    match.run(3);
    expect(save(false)).toBe(true);
    const [flash] = match.ordersOf(hero, 'Cast');
    // Away from the enemy and slightly towards its base, farther than a sidestep would have led.
    expect(dist(hero.x, hero.y, 3000, 3000)).toBeCloseTo(380, 0);
    expect(flash).toMatchObject({ slot: 4, targetKind: 'point' });
    expect(flash!.x).toBeGreaterThan(3000);
    // Health near 0.3 is below 0.32, so keepRunning commits to the retreat, and not below 0.28, so
    // it chooses 3.2 seconds instead of 5.5.
    expect(botMemory(hero)).toMatchObject({
      _escapeFlashUntil: match.world.timeSec + 3.2,
      _retreatCommitUntil: match.world.timeSec + 3.2,
      _escapeFlashThreatPos: { x: foe.x, y: foe.y },
    });
  });

  it('nobody flashes into a cliff', () => {
    // The wall begins 80 to the right of the hero and is 2120 thick. The landing wished for is 380
    // away on that side, and leadsAway asks for at least half of it, 190.
    const cliff = [
      { x: 3080, y: 1600 },
      { x: 5200, y: 1600 },
      { x: 5200, y: 4400 },
      { x: 3080, y: 4400 },
    ];
    const { match, hero, foe } = lastStand([], { walls: [cliff] });
    hurt(hero, 0.2);
    expect(tryDefensiveEmergency(match.context(hero), { x: 3030, y: 3000 }, false, foe)).toBe(false);
    expect(match.ordersOf(hero, 'Cast')).toEqual([]);
  });

  it('decides at random before looking for a place to flash to, and never flashes at the lowest tiers', () => {
    const { match, hero, foe } = lastStand([]);
    // With Flash on cooldown no call can succeed; the recorded rolls show how far each one came.
    hero.spells![0]!.cooldownRemaining = 99;
    hurt(hero, 0.3);
    const rolls: number[] = [];
    // push returns the new length, so this notes the chance and succeeds each time.
    const rollChance = (chance: number) => rolls.push(chance) > 0;
    const save = (changes = {}) =>
      tryDefensiveEmergency(match.context(hero, { rollChance, ...changes }), NEAR, false, foe);
    expect(save()).toBe(false);
    const timid = { ...match.context(hero).tier, dodgeFlashProb: 0 };
    expect(save({ tier: timid })).toBe(false);
    expect(save({ tier: timid, takeover: true })).toBe(false);
    // The first call rolls with dodgeFlashProb 1, the second has chance 0 and skips the roll, and
    // the third uses the fixed 0.45 of a takeover, which ignores the tier.
    expect(rolls).toEqual([1, 0.45]);
  });
});
