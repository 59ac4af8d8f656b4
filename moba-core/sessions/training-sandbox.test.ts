/*
 * Runs the training sandbox against a real match world and checks what a player would notice:
 * dummies, assistance, cooldown resets, the attack drill, teleports and disposal. Each test gets
 * its own match, hero and sandbox from one helper, whose run function advances them together.
 * Expected positions and times follow from 30 ticks per second and the default patrol values of
 * the dummies.
 */
import { expect, test } from 'vitest';
import { createInventoryItem } from '#core/content/items/item-charges';
import { getItemSlotCooldown } from '#core/content/items/slot-cooldown';
import { TrainingSandbox } from '#core/sessions/training-sandbox';
import { scenario } from '#core/testing/scenario';

/**
 * Options go straight to the sandbox; without them a default enemy dummy is spawned.
 */
function practice(options = {}) {
  const match = scenario({ map: 'real', modeId: 'training' });
  const hero = match.hero('blue', { heroId: 'pk_jianxian', x: 7400, y: 7400 });
  const sandbox = new TrainingSandbox(match.world, hero, options);
  const run = (seconds: number): void => {
    // The order matters: the sandbox reads the events of the tick that has just run, so they are
    // drained only after it.
    for (let i = 0; i < seconds * 30; i++) {
      match.world.stepTick();
      sandbox.stepAfterWorldTick();
      match.world.drainEvents();
    }
  };
  return { match, hero, sandbox, run };
}

test('dummies stand, walk, survive everything and have a maximum number', () => {
  const { match, hero, sandbox, run } = practice();
  const [defaultId] = sandbox.getDummyIds();
  const dummy = match.world.getUnit(defaultId!)!;
  expect([dummy.team, dummy.stats.maxHp]).toEqual(['red', 10_000]);
  const walker = sandbox.spawnDummy(
    'red',
    { trajectory: 'strafe', hp: 50, armor: -5 },
    { x: 7400, y: 7600 },
  )!;
  expect([walker.stats.maxHp, walker.stats.armor]).toEqual([100, 0]);
  const { x } = walker;
  run(0.5);
  // Half a second at speed 320 is 160. The precision of -1 accepts a difference below 5.
  expect(walker.x - x).toBeCloseTo(160, -1);
  walker.x += 900;
  run(0.5);
  // The first of the 15 ticks puts the walker back at 380 and turns it. The other 14 move it 14 ×
  // 320 / 30, about 149, towards the anchor.
  expect(walker.x - x, 'back from the end of its way').toBeCloseTo(380 - 149, -1);
  match.world.dealDamage({ source: hero, target: walker, amount: 99_999, damageType: 'true' });
  run(0.1);
  // Only 0.1 seconds have passed since the hit, so healing has not begun and the health is still
  // at its floor.
  expect([walker.alive, Math.round(walker.hp)]).toEqual([true, 1]);
  // Together with the 0.1 seconds before, this exceeds the 2.5 seconds without damage that healing
  // needs.
  run(2.6);
  expect(walker.hp).toBe(walker.stats.maxHp);
  for (let i = 0; i < 9; i++) sandbox.spawnDummy('red');
  // Two dummies exist before the loop, so four of the nine attempts succeed and the others return
  // nothing.
  expect(sandbox.getDummyIds()).toHaveLength(6);
});

test('helping actions end the standard run; impossible ones change nothing', () => {
  const { hero, sandbox, match } = practice({ spawnDefaultDummy: false });
  expect(sandbox.applyCommand({ type: 'add_gold', amount: 0 }).isStandardEligible).toBe(true);
  expect(sandbox.applyCommand({ type: 'set_spells', spells: ['s_flash', 's_flash'] }).spells).not.toEqual([
    's_flash',
    's_flash',
  ]);
  sandbox.applyCommand({ type: 'toggle_no_cd' });
  const { statusBannerZh } = sandbox.applyCommand({ type: 'add_gold' });
  // The labels follow the order of the sandbox's label table, not the order in which the assists
  // were used.
  expect(statusBannerZh).toBe('自由练习（无冷却 / 已补金） · 本轮不计标准成绩');
  sandbox.applyCommand({ type: 'max_level' });
  expect([hero.level, hero.skillPoints]).toEqual([18, 0]);
  sandbox.applyCommand({ type: 'teleport_fountain' });
  const fountain = match.world.map.fountain.blue;
  expect(Math.hypot(hero.x - fountain.x, hero.y - fountain.y)).toBeLessThan(400);
  sandbox.dispose();
  // Disposal clears the assist flags, yet a disposed sandbox must not become eligible again.
  expect(sandbox.getStatus().isStandardEligible).toBe(false);
});

test('a reset also ends the item cooldowns that are stored on the hero', () => {
  const { hero, sandbox, run } = practice({ spawnDefaultDummy: false });
  const items = ['i_ga', 'i_trinity', 'i_maw', 'i_luden', 'i_qss'];
  hero.inventory = items.map((itemId) => ({ ...createInventoryItem(itemId, 0), cooldownRemaining: 30 }));
  // Finds the cooldown fields by name, so those that the reset clears one by one are covered
  // without a list here.
  for (const key of Object.keys(hero)) if (/[a-z]Cooldown$/.test(key)) Object.assign(hero, { [key]: 30 });
  run(0.1);
  const left = () => items.map((_, slot) => Math.round(getItemSlotCooldown(hero, slot)));
  // About 29.9 seconds are left after the short run, which rounds to 30.
  expect(left()).toEqual(items.map(() => 30));
  sandbox.applyCommand({ type: 'reset_cd' });
  expect(left()).toEqual(items.map(() => 0));
});

test('three attacks standing open the walking part of the drill', () => {
  const { match, hero, sandbox, run } = practice({ spawnDefaultDummy: false });
  const dummy = sandbox.spawnDummy('red', {}, { x: 7500, y: 7400 })!;
  match.order(hero, { type: 'AttackUnit', targetId: dummy.id });
  run(6);
  const { calibration } = sandbox.getStatus();
  expect(calibration.phase).toBe('moving_orb_walk');
  expect(calibration.totalDamage).toBeGreaterThan(0);
  expect(calibration.recentDps).toBeGreaterThan(0);
});

test('"max_level" fills and marks a hero that is at the top already', () => {
  const { hero, sandbox } = practice();
  // At the level cap no experience is granted, so the refill and the mark must come from the
  // action itself.
  Object.assign(hero, { level: 18, hp: 1 });
  expect(sandbox.applyCommand({ type: 'max_level' }).assists.boostedLevel).toBe(true);
  expect(hero.hp).toBe(hero.stats.maxHp);
});

test("a disposed sandbox keeps the drill's results and touches the world no more", () => {
  const { match, hero, sandbox, run } = practice();
  match.order(hero, { type: 'AttackUnit', targetId: sandbox.getDummyIds()[0]! });
  run(8);
  const { calibration } = sandbox.getStatus();
  const minion = match.place('minion', 'red', { x: 7000, y: 7000 });
  sandbox.dispose();
  sandbox.clearMinions();
  expect(sandbox.getStatus().calibration).toEqual(calibration);
  // The minion was placed before disposal, so it survives only if the later clearing call does
  // nothing.
  expect(minion.alive).toBe(true);
});

test('a teleport ends the recall that would undo it', () => {
  const { match, hero, sandbox, run } = practice();
  match.order(hero, { type: 'Recall' });
  run(1);
  sandbox.applyCommand({ type: 'teleport_mid' });
  // Read after the teleport, because the target is clamped to walkable ground and may differ from
  // the middle.
  const { x, y } = hero;
  run(9);
  expect([hero.x, hero.y]).toEqual([x, y]);
});
