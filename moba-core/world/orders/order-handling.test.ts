/*
 * Plays orders in simulated matches and checks the answers, the events they cause and where the
 * heroes end up. Most tests build a match, place heroes, give orders and then let time pass with
 * run() or ticks(). Orders given without time between them meet the same moment, so their sequence
 * alone decides which one waits, replaces another or follows it. Many tests use home-made skills
 * that do no more than record their commit, so a Damage event there comes from an attack and not
 * from the skill.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { SkillKey } from '#core/model/basics';
import { type CcType, hasCc } from '#core/model/crowd-control';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/** A skill that records the time of each commit. */
function skill(slot: SkillKey, def: Partial<SkillDefinition>, commits: number[] = []): SkillDefinition {
  // The cooldown of 10 s is longer than most tests run, so a skill that is pressed twice is still
  // cast once. `def` is spread last and can replace any of these defaults.
  return {
    id: `test_${slot.toLowerCase()}`,
    name: slot,
    slot,
    targetType: 'none',
    castTime: 0,
    cooldown: [10],
    cost: [50],
    // `void` drops the new length that push returns.
    onCommit: ({ world }) => void commits.push(world.timeSec),
    ...def,
  };
}

/** A hero who has learned the given skills. */
function caster(match: Scenario, skills: SkillDefinition[], options: ScenarioHeroOptions = {}): Unit {
  const hero = match.hero('blue', {
    x: 1000,
    y: 1000,
    skills: Object.fromEntries(skills.map((def) => [def.slot, def])),
    ...options,
  });
  // The rank is set directly, so the hero spends no level points and needs no LevelUp order.
  for (const { slot } of skills) hero.skills![slot].rank = 1;
  return hero;
}

/**
 * Slots 0 to 3 are Q, W, E and R, 4 and 5 the two spells, and from 6 on come the items, so cast(6)
 * uses inventory slot 0.
 */
const cast = (slot: number, aim: Partial<Extract<UnitCommand, { type: 'Cast' }>> = {}): UnitCommand => ({
  type: 'Cast',
  slot,
  targetKind: 'none',
  ...aim,
});

/**
 * `analog` marks a walk steered by joystick. A Stop after it means that the stick was let go:
 * forgetOlderOrders then clears the `next` of a waiting skill instead of setting it to Stop.
 */
const STEER: UnitCommand = { type: 'Move', x: 1000, y: 1800, analog: true };

describe('what an order may hold', () => {
  // Many values lie just past a limit: cast slot 13 after 12, LevelUp slot 4 after 3, emote 256
  // after 255. 'constructor' and 'toString' exist on every plain object, so a careless lookup by
  // key would find something. An item id of 'toString' passes the length check of findOrderFault,
  // so its refusal shows that the id is looked up as well.
  const malformed: unknown[] = [
    null,
    'Move',
    { type: 'Dance' },
    { type: 'constructor' },
    { type: 'Move', x: Number.NaN, y: 0 },
    { type: 'Move', x: 1 },
    { type: 'AttackMove', x: 1, y: Number.POSITIVE_INFINITY },
    { type: 'AttackUnit' },
    { type: 'Cast', slot: 13, targetKind: 'none' },
    { type: 'Cast', slot: 0.5, targetKind: 'none' },
    { type: 'Cast', slot: 0, targetKind: 'point', x: 5 },
    { type: 'Cast', slot: 0, targetKind: 'unit' },
    { type: 'Cast', slot: 0, targetKind: 'toString' },
    { type: 'UseItem', slot: -1 },
    { type: 'UseItem', slot: 0, x: '5', y: 5 },
    { type: 'LevelUp', slot: 4 },
    { type: 'Buy', itemId: 'toString' },
    { type: 'Buy', itemId: '' },
    { type: 'Sell', invSlot: 6 },
    { type: 'SwapItem', a: 0, b: 'length' },
    { type: 'Ping', pingType: 9, x: 0, y: 0 },
    { type: 'Emote', emoteId: 256 },
    { type: 'BuyWard', kind: 4 },
  ];
  test.each(malformed)('%j is refused and changes nothing', (order) => {
    const match = scenario({ modeId: 'training' });
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    // The state is kept as text, because the arrays themselves could be changed in place and would
    // then equal themselves.
    const before = JSON.stringify([hero.x, hero.moveWaypoints, hero.gold, hero.inventory, hero.bufferedCmds]);
    // Both entrances must refuse the order: the one by player id and the one for a given unit.
    for (const answer of [
      match.world.applyCommand(hero.playerId!, order as UnitCommand),
      match.order(hero, order as UnitCommand),
    ]) {
      expect(answer).toMatchObject({ ok: false, code: 'E_BAD_ARG' });
    }
    // An order that was buffered in spite of the refusal would show its effect in these ticks.
    match.ticks(2);
    const after = JSON.stringify([hero.x, hero.moveWaypoints, hero.gold, hero.inventory, hero.bufferedCmds]);
    expect(after).toBe(before);
  });

  test('a player without a hero gets only that answer', () => {
    const order = { type: 'Stop' } as const;
    // The order itself is valid, so the refusal can only be about the missing hero. toEqual also
    // rules out any further field in the answer.
    expect(scenario().world.applyCommand('nobody', order)).toEqual({ ok: false, code: 'E_NO_TARGET' });
  });

  test('the dead do not walk, cast or recall, but they shop and learn', () => {
    const match = scenario({ modeId: 'training' });
    const hero = match.hero('blue', { gold: 3000 });
    match.world.dealDamage({ source: null, target: hero, amount: 1e5, damageType: 'true' });
    expect(hero.alive).toBe(false);
    // Slot 0 is a skill and slot 4 a spell, so both kinds of cast are tried on the dead hero.
    for (const order of [
      { type: 'Move', x: 1, y: 1 },
      cast(0),
      cast(4),
      { type: 'Recall' },
    ] as UnitCommand[]) {
      expect(match.order(hero, order).code).toBe('E_DEAD');
    }
    expect(match.order(hero, { type: 'LevelUp', slot: 0 }).code).toBe('OK');
    expect(match.order(hero, { type: 'Buy', itemId: 'i_long' }).code).toBe('OK');
  });
});

describe('skills', () => {
  test('an instant skill takes effect before the order returns, and pays', () => {
    const match = scenario();
    const commits: number[] = [];
    const hero = caster(match, [skill('Q', {}, commits)]);
    expect(match.order(hero, cast(0)).code).toBe('OK');
    // No time has passed since the match began, so a commit at 0 happened inside the call of
    // order().
    expect(commits).toEqual([0]);
    // The skill costs 50, which leaves 450 of 500 mana.
    expect(hero.mp).toBe(450);
    expect(match.order(hero, cast(0)).code).toBe('E_COOLDOWN');
    expect(match.order(hero, cast(1)).code).toBe('E_NOT_LEARNED');
  });

  test('what comes too early waits for the cast that is running, however long it is', () => {
    const match = scenario();
    const commits: number[] = [];
    // The windup lasts 0.7 s, and with 0 here a walk may break the recovery as soon as it begins.
    const recovery = { recovery: 0.8, moveCancelableAfter: 0 };
    const hero = caster(match, [skill('Q', { castTime: 0.7, ...recovery }), skill('W', {}, commits)]);
    match.order(hero, cast(0));
    match.run(0.1);
    expect(match.order(hero, cast(1)).code).toBe('OK');
    match.order(hero, { type: 'Move', x: 1350, y: 1000 });
    // This makes 0.6 s in all, still within the windup, so the hero must not have moved. The next
    // run leads to 0.8 s, when the walk has begun and W has been cast.
    match.run(0.5);
    expect(hero.x).toBe(1000);
    match.run(0.2);
    expect(hero.x).toBeGreaterThan(1000);
    expect(commits).toHaveLength(1);
  });

  test('an attack ordered after two quick skills and an item waits for all of them', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { castTime: 0.3 }), skill('W', { castTime: 0.6 })]);
    // cast(6) below finds the item here, because 6 minus the first item slot, 6, gives index 0.
    hero.inventory[0] = { itemId: 'i_youmuu', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    const foe = match.hero('red', { x: 1100, y: 1000 });
    const attack = { type: 'AttackUnit', targetId: foe.id } as const;
    for (const order of [cast(0), cast(1), cast(6), attack]) match.order(hero, order);
    // The casts take 0.3 and 0.6 s, so the attack waits for about 0.9 s. It lasts that long
    // because flushHero extends the time of whatever still waits each time it carries out an
    // order.
    match.run(2);
    expect(match.eventsOf('Cast')).toHaveLength(3);
    expect(match.eventsOf('Damage').length).toBeGreaterThan(0);
  });

  test('an order that cannot be executed in time is dropped', () => {
    const match = scenario();
    const commits: number[] = [];
    const hero = caster(match, [skill('Q', {}, commits)]);
    applyCc(hero, { type: 'silence', duration: 0.3, sourceId: 0 }, 0);
    expect(match.order(hero, cast(0)).code).toBe('OK');
    match.run(0.2);
    // The order was accepted with a waiting time that fits the first silence, which ends at 0.3 s.
    // This one lasts from 0.2 to 0.7 s, so the order expires while its gate is still closed, and
    // flushHero removes it without a cast.
    applyCc(hero, { type: 'silence', duration: 0.5, sourceId: 0 }, match.world.timeSec);
    match.run(2);
    expect(commits).toEqual([]);
    expect(hero.bufferedCmds).toEqual([]);
  });

  test('a recall ordered during a skill also waits for its recoil', () => {
    const match = scenario();
    const hero = match.hero('blue', { heroId: 'valeria_hex_sheriff' });
    hero.skills!.E.rank = 1;
    match.order(hero, cast(2, { targetKind: 'direction', angle: 0 }));
    // The gate for a recall needs both the cast and any dash to be over, so it stays closed beyond
    // the end of the cast if the recoil still moves the hero.
    match.order(hero, { type: 'Recall' });
    match.run(1);
    expect(hero.channelState?.kind).toBe('recall');
  });

  test('a newer order replaces the waiting one', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { castTime: 0.3 })]);
    match.order(hero, cast(0));
    match.order(hero, { type: 'Move', x: 2000, y: 1000 });
    match.order(hero, { type: 'Stop' });
    match.run(1);
    // Had the walk survived the Stop, the hero would have set off for 2000 when the cast ended
    // after 0.3 s.
    expect(hero.x).toBe(1000);
  });

  test('a spell that needs not wait leaves another one waiting', () => {
    const match = scenario();
    const hero = caster(match, [], { spells: ['s_cleanse', 's_flash'] });
    applyCc(hero, { type: 'stun', duration: 0.3, sourceId: 0 }, 0);
    expect(match.order(hero, cast(5, { targetKind: 'direction', angle: 0 })).code).toBe('OK');
    // Flash in slot 5 has to wait for the end of the stun, but Cleanse in slot 4 works at once and
    // ends it. So the hero has flashed from 1000 to 1400 after 0.2 s, though the stun would have
    // lasted 0.3 s.
    expect(match.order(hero, cast(4)).code).toBe('OK');
    match.run(0.2);
    expect(hero.x).toBe(1400);
  });

  test('who flashes at the end of a root casts after it what he ordered next', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { castTime: 0.25 })], { spells: ['s_cleanse', 's_flash'] });
    applyCc(hero, { type: 'root', duration: 0.2, sourceId: 0 }, 0);
    match.order(hero, cast(5, { targetKind: 'direction', angle: 0 }));
    // A root alone need not stop this skill, but its cast time is above 0, so isSkillGateOpen
    // keeps it back while a Flash waits. After the Flash at about 0.2 s the windup of 0.25 s
    // begins, and at 0.3 s it is still running.
    match.order(hero, cast(0));
    match.run(0.3);
    expect([hero.x, hero.castState?.phase]).toEqual([1400, 'windup']);
    match.run(0.5);
    // A cooldown above 0 shows that the cast went through and was not broken off.
    expect(hero.skills!.Q.cooldownRemaining).toBeGreaterThan(0);
  });

  test('a silenced hero gets a refusal at once if the silence lasts too long', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', {})]);
    // A silence of 0.3 s is short enough to wait for, as another test shows; 2 s is not, so
    // nothing is buffered and the player learns it at once.
    applyCc(hero, { type: 'silence', duration: 2, sourceId: 0 }, 0);
    expect(match.order(hero, cast(0)).code).toBe('E_STATE');
  });

  test('a cleanse waits for the end of a knock-up only if something is left to remove then', () => {
    const match = scenario();
    const hero = caster(match, [], { spells: ['s_cleanse', 's_flash'] });
    const suffer = (type: CcType, duration: number) =>
      applyCc(hero, { type, duration, sourceId: 0 }, match.world.timeSec);
    suffer('airborne', 0.3);
    // When the knock-up ends, nothing would be left to cleanse, so waiting is pointless.
    expect(match.order(hero, cast(4)).code).toBe('E_STATE');
    // The stun outlasts the knock-up by far, so the same order is now worth keeping. After 0.5 s
    // the stun must be gone, although it would run for 2 s.
    suffer('stun', 2);
    expect(match.order(hero, cast(4)).code).toBe('OK');
    match.run(0.5);
    expect(hasCc(hero, 'stun')).toBe(false);
  });

  test('a target out of range is walked to', () => {
    const match = scenario();
    const commits: number[] = [];
    const hero = caster(match, [skill('Q', { targetType: 'enemyUnit', castRange: 400 }, commits)]);
    const foe = match.hero('red', { x: 2000, y: 1000 });
    expect(match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id })).code).toBe('OK');
    match.runUntil(() => commits.length > 0, 4);
    // At 1600 the centres would be exactly 400 apart. The hero casts a little earlier, so the
    // skill reaches somewhat further than its range from centre to centre.
    expect(hero.x).toBeGreaterThan(1500);
    expect(hero.x).toBeLessThan(1600);
    match.run(0.5);
    // Once he has cast, the hero stands still and does not run on to the target.
    expect(hero.vx).toBe(0);
  });

  test('a skill for a distant enemy replaces a walk that was ordered during the skill before it', () => {
    const match = scenario();
    const commits: number[] = [];
    const far = skill('Q', { targetType: 'enemyUnit', castRange: 400 }, commits);
    const hero = caster(match, [far, skill('W', { castTime: 0.3 })]);
    const foe = match.hero('red', { x: 2000, y: 1000 });
    match.order(hero, cast(1));
    match.order(hero, { type: 'Move', x: 1000, y: 2000 });
    // W is still being cast, so the walk waits. This order needs a walk of its own towards the
    // foe, and the older one to y 2000 would lead away from him.
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    match.run(4);
    expect(commits).toHaveLength(1);
  });

  // Slot 0 is the hero's dash and slot 4 his Flash. Both wait for the end of the stun.
  test.each([0, 4])(
    'slot %i: who is sent away after a dash or flash that waits goes there after it',
    (slot) => {
      const match = scenario();
      const hero = match.hero('blue', { x: 1000, y: 1000, heroId: 'libai', spells: ['s_flash', 's_ghost'] });
      hero.skills!.Q.rank = 1;
      applyCc(hero, { type: 'stun', duration: 0.3 }, 0);
      match.order(hero, cast(slot, { targetKind: 'point', x: 1400, y: 1000 }));
      // The way from 1000 to 1400 runs along x, and this point lies straight to its side.
      // forgetWayBack computes (1400 - 1400) * 400 + (1500 - 1000) * 0 = 0, which is not below 0,
      // so the walk is kept.
      match.order(hero, { type: 'Move', x: 1400, y: 1500 });
      match.run(4);
      expect([hero.x, hero.y]).toEqual([1400, 1500]);
    },
  );

  test.each<[string, (neighbour: Unit) => UnitCommand]>([
    ['was sent elsewhere', () => ({ type: 'Move', x: 1000, y: 2000 })],
    ['was to attack another enemy', ({ id }) => ({ type: 'AttackUnit', targetId: id })],
  ])('a skill for a distant target comes out, though the hero %s just before', (_what, orderBefore) => {
    const match = scenario();
    const far = skill('E', { targetType: 'enemyUnit', castRange: 200 });
    const hero = caster(match, [skill('Q', { castTime: 0.3 }), skill('W', { castTime: 0.2 }), far]);
    const foe = match.hero('red', { x: 1900, y: 1000 });
    const before = orderBefore(match.hero('red', { x: 1000, y: 1100 }));
    const last = cast(2, { targetKind: 'unit', targetId: foe.id });
    // The first cast starts at once and the others arrive during it. The foe is 900 away and the
    // range is 200, so a third Cast event needs a walk to him, from which the older order must not
    // draw the hero away.
    for (const order of [cast(0), cast(1), before, last]) match.order(hero, order);
    match.run(4);
    expect(match.eventsOf('Cast')).toHaveLength(3);
  });

  // The leap goes from 1000 to 1400. For a walk to 400, forgetWayBack gets (400 - 1400) * 400,
  // which is negative: the walk leads back and is dropped, so the hero stays at 1400. For 2000 it
  // gets (2000 - 1400) * 400, which is positive, and he walks on.
  test.each([
    ['a dash away from', 0, 400, 1400],
    ['a flash away from', 4, 400, 1400],
    ['a dash towards', 0, 2000, 2000],
  ])('%s the place where the hero was sent during a skill', (_what, slot, sentTo, end) => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, heroId: 'libai', spells: ['s_flash', 's_ghost'] });
    hero.skills!.Q.rank = hero.skills!.W.rank = 1;
    match.order(hero, cast(1));
    match.order(hero, { type: 'Move', x: sentTo, y: 1000 });
    match.order(hero, cast(slot, { targetKind: 'point', x: 1400, y: 1000 }));
    match.run(5);
    expect(Math.abs(hero.x - end)).toBeLessThan(50);
  });

  test('who flashes, is sent back and dashes on, all at the end of a stun, stays where he lands', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, heroId: 'libai', spells: ['s_flash', 's_ghost'] });
    hero.skills!.Q.rank = 1;
    applyCc(hero, { type: 'stun', duration: 0.3 }, 0);
    match.order(hero, cast(4, { targetKind: 'point', x: 1400, y: 1000 }));
    // After the Flash to 1400 this point lies behind the hero, so the walk is given up. If it were
    // carried out before or after the dash, he would end far from 1800.
    match.order(hero, { type: 'Move', x: 400, y: 1000 });
    match.order(hero, cast(0, { targetKind: 'point', x: 1800, y: 1000 }));
    match.run(3);
    expect(hero.x).toBeGreaterThan(1700);
  });

  // One cast means that only W came out, two that Q followed it. A walk or a Stop becomes the
  // `next` of the waiting Q and ends the pursuit. Letting the joystick go clears `next`, so the
  // hero still walks up to his target.
  test.each<[string, UnitCommand[], { casts: number; y: number }]>([
    ['who is sent away does not run after', [{ type: 'Move', x: 1000, y: 1500 }], { casts: 1, y: 1500 }],
    ['who is told to stop does not run after', [{ type: 'Stop' }], { casts: 1, y: 1000 }],
    ['who lets the joystick go still walks up to', [STEER, { type: 'Stop' }], { casts: 2, y: 1000 }],
  ])('after a skill that waits, %s a target that has escaped it', (_what, orders, { casts, y }) => {
    const match = scenario();
    const near = skill('Q', { targetType: 'enemyUnit', castRange: 400 });
    const hero = caster(match, [near, skill('W', { castTime: 0.3 })]);
    const foe = match.hero('red', { x: 1300, y: 1000 });
    match.order(hero, cast(1));
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    for (const order of orders) match.order(hero, order);
    // When Q was ordered, the foe was 300 away and within its range of 400. Now he is 1000 away,
    // so Q is possible only after a walk.
    match.world.setUnitPosition(foe.id, 2000, 1000);
    match.run(4);
    expect(match.eventsOf('Cast')).toHaveLength(casts);
    expect(hero.y).toBe(y);
  });

  // What counts is where the hero is sent, not what he passes on the way. From 1350 the target at
  // 1280 is 70 away and within the range of 150, so the skill is kept. From 1600 it is 320 away
  // and from 990 it is 290, so the walk replaces the skill, even though the way to 1600 leads past
  // the target.
  test.each([
    ['AttackUnit', 1280, 1],
    ['AttackMove', 1350, 1],
    ['Move', 1350, 1],
    ['Move', 1600, 0],
    ['Move', 990, 0],
  ] as const)('a skill that waits for a target at 1280, and then %s to %i: %i cast', (type, x, casts) => {
    const match = scenario();
    const commits: number[] = [];
    const hero = caster(match, [skill('Q', { targetType: 'enemyUnit', castRange: 150 }, commits)]);
    const foe = match.hero('red', { x: 1280, y: 1000 });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    // The targetId matters for AttackUnit; the check of the walking orders does not read it.
    match.order(hero, { type, x, y: 1000, targetId: foe.id });
    match.run(2.5);
    expect(commits).toHaveLength(casts);
    // The skill may come out on the way, but the walk must still end exactly where it was sent.
    if (type === 'Move') expect(hero.x).toBe(x);
  });

  test.each(['enemy', 'mate'])('who walks up to an %s for a skill goes on attacking after it', (whom) => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { targetType: 'anyUnit', castRange: 400 })]);
    const foe = match.hero('red', { x: 2000, y: 1000 });
    const mate = match.hero('blue', { x: 1000, y: 2000 });
    const targetId = whom === 'mate' ? mate.id : foe.id;
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    // Pressing twice must neither cast twice nor make the hero forget the attack that he was
    // ordered before.
    for (let presses = 0; presses < 2; presses++)
      match.order(hero, cast(0, { targetKind: 'unit', targetId }));
    match.runUntil(() => match.eventsOf('Damage').length > 0, 8);
    expect(match.eventsOf('Cast')).toHaveLength(1);
  });

  test('who loses sight of the target of an attack and a waiting skill goes on after it', () => {
    const match = scenario({ fog: true });
    const hero = caster(match, [skill('Q', { targetType: 'enemyUnit', castRange: 400 })]);
    const foe = match.hero('red', { x: 2000, y: 1000 });
    match.ticks(3);
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    match.run(0.5);
    match.world.setUnitPosition(foe.id, 5500, 5500);
    match.run(4);
    // The foe was last seen at 2000. The hero goes there and stops; he doesn't follow him to the
    // new place, which he can't know.
    expect(hero.x).toBe(2000);
  });

  test('a target that walks away does not escape the skill for which the hero has caught up with it', () => {
    const match = scenario();
    const commits: number[] = [];
    const ability = skill('Q', { targetType: 'enemyUnit', castRange: 400, castTime: 0.3 }, commits);
    const hero = caster(match, [ability]);
    // The hero must be the faster one, since the foe keeps walking. During the windup of 0.3 s the
    // foe may leave the range again, and the skill must commit all the same.
    hero.stats.ms = 450;
    const foe = match.hero('red', { x: 1600, y: 1000 });
    match.order(foe, { type: 'Move', x: 5500, y: 1000 });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    match.run(4);
    expect(commits).toHaveLength(1);
  });

  test('who comes near the target of a waiting skill during another one still uses what was ordered last', () => {
    const match = scenario();
    const hero = caster(match, [
      skill('Q', { targetType: 'enemyUnit', castRange: 400 }),
      skill('W', { castTime: 0.5 }),
      skill('E', {}),
    ]);
    const foe = match.hero('red', { x: 2000, y: 1000 });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    match.order(hero, cast(1));
    match.order(hero, cast(2));
    // The foe is now 300 away, within the range of 400, so Q needs no more walking. It was ordered
    // first but comes last, and it must not push out E, which was ordered after it.
    match.world.setUnitPosition(foe.id, 1300, 1000);
    match.run(2);
    expect(match.eventsOf('Cast').map(({ skillId }) => skillId)).toEqual(['test_w', 'test_e', 'test_q']);
  });

  test('a skill whose target has come near during another one is used, even if the hero is then sent away', () => {
    const match = scenario();
    const near = skill('Q', { targetType: 'enemyUnit', castRange: 400 });
    const hero = caster(match, [near, skill('W', { castTime: 0.5 })]);
    const foe = match.hero('red', { x: 2000, y: 1000 });
    match.order(hero, cast(1));
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    // From here on Q needs no walk, so the later Move has no reason to replace it. The final x of
    // 1000 shows that the hero took no step towards the foe before he went to y 1500.
    match.world.setUnitPosition(foe.id, 1300, 1000);
    match.run(0.1);
    match.order(hero, { type: 'Move', x: 1000, y: 1500 });
    match.run(3);
    expect(match.eventsOf('Cast')).toHaveLength(2);
    expect([hero.x, hero.y]).toEqual([1000, 1500]);
  });

  test('who is silenced while he walks up to his target casts afterwards', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { targetType: 'enemyUnit', castRange: 150 })]);
    const foe = match.hero('red', { x: 1280, y: 1000 });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    match.run(0.1);
    // A new cast would be refused under so long a silence, but this order was accepted before it.
    // The silence ends at 1.6 s, and the test runs to 3.1 s.
    applyCc(hero, { type: 'silence', duration: 1.5, sourceId: 0 }, match.world.timeSec);
    match.run(3);
    expect(match.eventsOf('Cast')).toHaveLength(1);
  });

  test('who is silenced while he walks up to the enemy he attacks strikes until he can cast', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { targetType: 'enemyUnit', castRange: 300 })]);
    const foe = match.hero('red', { x: 1450, y: 1000 });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    applyCc(hero, { type: 'silence', duration: 1.5, sourceId: 0 }, 0);
    // At 1.4 s the silence still lasts, so any damage comes from attacks. It ends at 1.5 s, and by
    // 1.7 s the skill must have been cast once.
    match.run(1.4);
    expect(match.eventsOf('Damage').length).toBeGreaterThan(0);
    match.run(0.3);
    expect(match.eventsOf('Cast')).toHaveLength(1);
  });

  test('who is silenced beside the target of a waiting skill still goes where he is sent', () => {
    const match = scenario();
    const hero = caster(match, [skill('Q', { targetType: 'enemyUnit', castRange: 150 })]);
    const foe = match.hero('red', { x: 1280, y: 1000 });
    match.order(hero, cast(0, { targetKind: 'unit', targetId: foe.id }));
    applyCc(hero, { type: 'silence', duration: 3, sourceId: 0 }, 0);
    match.run(0.7);
    // From 1350 the target stays within reach, so the skill may go on waiting. The silence lasts
    // until 3 s, though, and the walk must not wait for it: it is checked at 1.7 s.
    match.order(hero, { type: 'Move', x: 1350, y: 1000 });
    match.run(1);
    expect(hero.x).toBe(1350);
  });

  test('who can be aimed at', () => {
    const match = scenario({ fog: true });
    const hero = caster(match, [
      skill('Q', { targetType: 'enemyUnit', castRange: 400 }),
      skill('W', { targetType: 'allyUnit', castRange: 400, selfTargetByDefault: true }),
    ]);
    const ally = match.hero('blue', { x: 1100, y: 1000 });
    const hidden = match.hero('red', { x: 5000, y: 5000 });
    const spy = match.hero('red', { x: 1300, y: 1000 });
    // The ward belongs to the enemy and stands 350 away, within the range of 400, so only its
    // being a ward can make it an invalid target.
    const ward = match.world.placeWard(spy, 'control', 1350, 1000, 60)!;
    match.ticks(3);
    const at = (slot: number, targetId: number) =>
      match.order(hero, cast(slot, { targetKind: 'unit', targetId }));
    expect(at(0, ally.id).code).toBe('E_NO_TARGET');
    expect(at(0, 999).code).toBe('E_NO_TARGET');
    expect(at(0, ward.id).code, 'a skill would be wasted on it').toBe('E_NO_TARGET');
    expect(at(0, hidden.id).code).toBe('E_NOT_VISIBLE');
    // Without a target Q is refused, while the same order for W falls back to the hero himself
    // because of selfTargetByDefault.
    expect(match.order(hero, cast(0)).code).toBe('E_NO_TARGET');
    expect(match.order(hero, cast(1)).code).toBe('OK');
    match.ticks(1);
    expect(match.eventsOf('Cast')).toMatchObject([{ skillId: 'test_w', targetId: hero.id }]);
  });

  test('a long cast shows its warning zone, and takes it along when it breaks', () => {
    const match = scenario();
    const def = { castTime: 1, targetType: 'ground', castRange: 300, windupZoneKey: 'warning' } as const;
    const hero = caster(match, [skill('E', def)]);
    match.order(hero, cast(2, { targetKind: 'point', x: 2000, y: 1000 }));
    match.ticks(1);
    // The aim is 1000 away but the range is 300, so the zone is drawn at 1300, where the skill
    // would really land.
    expect(match.world.primitives.areas).toMatchObject([{ key: 'warning', x: 1300, y: 1000 }]);
    applyCc(hero, { type: 'stun', duration: 1, sourceId: 0 }, match.world.timeSec);
    match.ticks(1);
    expect(match.world.primitives.areas).toEqual([]);
  });
});

describe('other orders', () => {
  test('levels are spent as the rank rules allow', () => {
    const match = scenario();
    const hero = match.hero('blue', { level: 2 });
    const learn = (slot: number) => match.order(hero, { type: 'LevelUp', slot }).code;
    // Level 2 gives two points. R and a second rank of Q come too early and are refused without
    // costing a point, so Q and W use up both and E finds none left.
    expect([learn(3), learn(0), learn(0), learn(1), learn(2)]).toEqual([
      'E_STATE',
      'OK',
      'E_STATE',
      'OK',
      'E_NO_POINTS',
    ]);
  });

  // The two values start the hero once with little health and once with much, since a trade that
  // changes the maximum could treat them differently.
  test.each([100, 1000])(
    'a trade and its undo leave %i health, and what was healed or lost in between',
    (hp) => {
      const match = scenario({ modeId: 'training' });
      const hero = match.hero('blue', { gold: 9000, set: { hp } });
      const gainOf = (healed: number, ...orders: UnitCommand[]) => {
        const { hp } = hero;
        for (const order of orders) {
          match.order(hero, order);
          match.ticks(1);
          // Simulates healing or damage between a trade and its undo. It is skipped after Undo, so
          // a pair of both adds `healed` once and the expected gain is just that value.
          if (order.type !== 'Undo') hero.hp += healed;
        }
        return hero.hp - hp;
      };
      const buy: UnitCommand = { type: 'Buy', itemId: 'i_ruby' };
      expect(gainOf(0, buy, { type: 'Undo' })).toBe(0);
      // Makes room below the maximum, so that the 50 healed next are not cut off.
      hero.hp -= 50;
      expect(gainOf(50, buy, { type: 'Undo' })).toBe(50);
      // This ruby is kept, so the next lines have something to sell in slot 0.
      gainOf(0, buy);
      expect(gainOf(0, { type: 'Sell', invSlot: 0 }, { type: 'Undo' })).toBe(0);
      expect(gainOf(-50, { type: 'Sell', invSlot: 0 }, { type: 'Undo' })).toBe(-50);
      gainOf(0, { type: 'Buy', itemId: 'i_long' });
      // The first sale does not move the second item, which is still in slot 1. Two undos then
      // have to take back both sales, one after the other.
      for (const invSlot of [0, 1]) match.order(hero, { type: 'Sell', invSlot });
      expect(gainOf(0, { type: 'Undo' }, { type: 'Undo' })).toBe(0);
    },
  );

  test('a recall takes 8 s, and neither walking nor damage may come between', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 3000, y: 3000 });
    const recalls = () => match.eventsOf('Recall').map(({ state }) => state);
    match.order(hero, { type: 'Recall' });
    match.run(4);
    // The walk comes after half of the 8 s and must end the recall. The hero arrives at 3100,
    // which serves below as the sign that he has not been taken home.
    match.order(hero, { type: 'Move', x: 3100, y: 3000 });
    match.run(1);
    expect(recalls()).toEqual(['start', 'interrupted']);
    match.order(hero, { type: 'Recall' });
    match.run(4);
    match.world.dealDamage({ source: null, target: hero, amount: 10, damageType: 'true' });
    // Together with the 4 s before the damage this makes 9 s, so an unbroken recall would have
    // finished by now.
    match.run(5);
    expect(hero.x).toBe(3100);
    match.order(hero, { type: 'Recall' });
    match.run(8);
    expect(recalls().at(-1)).toBe('complete');
    expect(hero).toMatchObject(match.world.map.fountain.blue);
    const royale = scenario({ modeId: 'royale' });
    expect(royale.order(royale.hero('blue'), { type: 'Recall' }).code).toBe('E_FORBIDDEN_MODE');
  });

  test('six pings in ten seconds, no more', () => {
    const match = scenario();
    const hero = match.hero('blue');
    const order = { type: 'Ping', pingType: 2, x: 5, y: 6 } as const;
    const ping = () => match.world.applyCommand(hero.playerId!, order).code;
    // All seven pings come at the same moment, so the limit counts them and does not depend on
    // time between them.
    expect(Array.from({ length: 7 }, ping)).toEqual([...Array(6).fill('OK'), 'E_PING_LIMIT']);
    // Just over ten seconds later the first six no longer count.
    match.run(10.1);
    expect(ping()).toBe('OK');
    match.ticks(1);
    expect(match.eventsOf('Ping')[0]).toMatchObject({
      senderId: hero.id,
      team: 'blue',
      pingType: 2,
      x: 5,
      y: 6,
    });
  });

  test('a repeated attack order keeps the windup; a step away cancels it', () => {
    const match = scenario();
    // A windup of half the attack's duration is long enough to be hit by repeated orders, and
    // later by the step away.
    const hero = match.hero('blue', { x: 1000, y: 1000, base: { attackWindupPct: 0.5 } });
    const foe = match.hero('red', { x: 1100, y: 1000 });
    const attack = { type: 'AttackUnit', targetId: foe.id } as const;
    // The order is given anew on every tick. If each one restarted the windup, no strike would
    // ever land; exactly one must.
    for (let i = 0; i < 17; i++) {
      match.order(hero, attack);
      match.ticks(1);
    }
    expect(match.eventsOf('Damage')).toHaveLength(1);
    match.run(0.6);
    expect(hero.autoAttack.phase).toBe('windup');
    // The second windup is running here. The step away must break it, so the number of strikes
    // stays at one.
    match.order(hero, { type: 'Move', x: 900, y: 1000 });
    match.run(0.6);
    expect(match.eventsOf('Damage')).toHaveLength(1);
  });

  // The foe stands at 1100, so steering to 1800 points towards him and steering to 200 away from
  // him. With 0 ticks between them, both orders arrive before the attack has begun at all.
  test.each([
    ['to the target lets the attack strike', 1800, 1, 1],
    ['to the target lets it strike, also if both orders arrive at once', 1800, 0, 1],
    ['elsewhere cancels it', 200, 1, 0],
  ])('steering %s', (_name, x, ticksLater, strikes) => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const foe = match.hero('red', { x: 1100, y: 1000 });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id, noChase: true });
    match.ticks(ticksLater);
    match.order(hero, { type: 'Move', x, y: 1000, analog: true });
    match.run(0.6);
    expect(match.eventsOf('Damage')).toHaveLength(strikes);
  });

  test('spells and items are announced by slot and id', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000, spells: ['s_flash', 's_heal'] });
    const observed: string[] = [];
    // Replaces the hook through which the computer players learn of casts, and keeps the kind and
    // whether the time given is above 0. The item is announced as an event as well, but it must
    // not turn up in this list.
    match.world.ai.onObservedHeroCast = (_world, _caster, kind, sec) =>
      void observed.push(`${kind} ${sec > 0}`);
    hero.inventory[2] = { itemId: 'i_youmuu', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    match.order(hero, cast(4, { targetKind: 'point', x: 1400, y: 1000 }));
    // Slot 8 means inventory slot 2, where the item was put above. The event keeps the number 8 as
    // it was ordered.
    match.order(hero, { type: 'UseItem', slot: 8 });
    match.ticks(1);
    expect(hero.x).toBe(1400);
    expect(match.eventsOf('Cast')).toMatchObject([
      { slot: 4, skillId: 's_flash', x: 1400, y: 1000 },
      { slot: 8, skillId: 'i_youmuu' },
    ]);
    expect(observed).toEqual(['flash true']);
    // Slot 2 reaches the same item as slot 8 did, so its cooldown is already running. Slot 3 is
    // empty, which gives a different refusal.
    expect(match.order(hero, { type: 'UseItem', slot: 2 }).code).toBe('E_COOLDOWN');
    expect(match.order(hero, { type: 'UseItem', slot: 3 }).code).toBe('E_NOT_OWNED');
  });
});
