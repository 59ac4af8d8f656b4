/*
 * Tests the combat sandbox through its public methods, with real sessions instead of mocks. The
 * cases cover changes of build, saved equipment, enemies addressed by scene id, the choice of a
 * keystone and the death of a hero's copy. Each session comes from the same helper, so no test
 * depends on another.
 */
import { expect, test } from 'vitest';
import type { BuildSyncRequest } from '#core/sessions/build-sync';
import { CombatSandbox } from '#core/sessions/combat-sandbox';
import { restoreEquipmentState, snapshotEquipmentState } from '#core/sessions/equipment-state';
import { runePageWithKeystone } from '#core/sessions/rune-page-choice';

function sandbox(): CombatSandbox {
  return new CombatSandbox({
    arena: { id: 'sandbox', halfExtentM: 15 },
    hero: { heroId: 'pk_jianxian', level: 3, spells: ['s_flash', 's_ignite'] },
  });
}

test('a build is accepted completely or not at all', () => {
  const scene = sandbox();
  const { hero } = scene;
  // An unusual value, to recognise it after the exchange of spells below.
  hero.spells![0]!.cooldownRemaining = 77;
  scene.syncBuild({
    level: 5,
    spells: ['s_ignite', 's_smite'],
    items: [null, 'i_long'],
    skillRanks: { Q: 2, W: 1 },
  });
  // Five levels minus the three points in Q and W leave two.
  expect([hero.level, hero.skillPoints, hero.skills?.Q.rank]).toEqual([5, 2, 2]);
  // s_ignite was kept and moved to the first slot, so s_smite takes over the cooldown of s_flash,
  // the only spell given up.
  expect(hero.spells?.[1]).toMatchObject({ spellId: 's_smite', charges: 2, cooldownRemaining: 77 });
  expect(hero.inventory[1]?.itemId).toBe('i_long');
  const helper = sandbox();
  helper.syncBuild({ items: ['i_sup2'] });
  expect(helper.hero.inventory[0]).toMatchObject({ itemId: 'i_sup2', questGold: 400 });

  // Each request below must leave this snapshot unchanged; it covers what state() reports.
  const before = JSON.stringify(scene.state());
  // The requests meet the hero as built above, at level 5. Three ranks each in Q, W and E are
  // refused for their sum of 9, while R fails by itself.
  for (const [request, reason] of [
    [{ heroId: 'lyra' }, '不能在战斗中替换英雄'],
    [{ level: 19 }, '等级超出对战范围'],
    [{ xp: 1e9 }, '经验与英雄等级不匹配'],
    [{ gold: -1 }, '金币无效'],
    [{ skillRanks: { R: 1 } }, '技能等级无效 R'],
    [{ skillRanks: { Q: 3, W: 3, E: 3 } }, '技能点不足'],
    [{ items: ['t_yellow'] }, '背包装备不合法 t_yellow'],
    [{ items: Array(7).fill(null) }, '背包已满'],
    [{ items: ['i_boot_merc', 'i_boot_tabi'] }, '背包装备不合法 i_boot_tabi'],
  ] as const) {
    expect(() => scene.syncBuild(request as BuildSyncRequest)).toThrow(reason);
  }
  expect(JSON.stringify(scene.state())).toBe(before);
});

test('saved slots are restored as far as they are plausible', () => {
  const saved = (itemId: string, more: object) => ({ itemId, stacks: 1, cooldownRemaining: 0, ...more });
  const restored = restoreEquipmentState(
    {
      slots: [saved('i_sup1', { charges: 9, questGold: 900 }), saved('c_hp', { stacks: 99 }), null],
      trinket: saved('t_yellow', { charges: 1, chargeTimer: 200 }),
    },
    ['i_sup1', 'c_hp', null],
    18,
  );
  // Values beyond the limits are reduced instead of refused: 9 charges become 3, and 900 quest
  // gold becomes 399, just below the 400 that goes with i_sup2.
  expect(restored?.slots[0]).toMatchObject({ charges: 3, questGold: 399 });
  expect(restored?.slots[1]?.stacks).toBeLessThan(10);
  expect(restored?.trinket).toMatchObject({ charges: 1, chargeTimer: 90 });
  const { hero } = sandbox();
  expect(snapshotEquipmentState(hero).trinket?.itemId).toBe('t_yellow');
});

test('enemies are found by the names of their scene', () => {
  const scene = sandbox();
  const spec = { id: 'wolf', x: 1, z: 1, hp: 500, maxHp: 600 };
  const wolf = scene.upsertEnemy(spec);
  // The same id finds the existing wolf: its position changes, but the hp of 1 is ignored and
  // stays at 500.
  scene.upsertEnemy({ ...spec, x: 2, hp: 1 });
  expect([wolf.hp, scene.coreToScene(wolf.x, wolf.y).x]).toEqual([500, 2]);
  expect(scene.attack('wolf').ok).toBe(true);
  expect(scene.attack('nobody').reasonZh).toBe('目标无效或不可见');
  expect(scene.cast(2.5).code).toBe('E_BAD_ARG');
  // Slots count from 0, so 6 is already outside the inventory.
  expect(scene.shop({ type: 'Sell', invSlot: 6 }).ok).toBe(false);

  const { hp } = scene.hero;
  // True damage arrives undiminished, so the loss can be compared with the amount itself.
  expect(scene.damageHero('wolf', 100, 'true')).toBeCloseTo(100);
  expect(scene.hero.hp).toBeCloseTo(hp - 100);
  scene.stunHero('wolf', 1);
  expect(scene.state().stunTimer).toBeGreaterThan(0.5);
  expect(scene.removeEnemy('wolf')).toBe(true);
  expect(scene.enemy('wolf')).toBeUndefined();
});

test('another keystone brings a valid page, an unknown one the own page', () => {
  const own = runePageWithKeystone('lyra');
  // toBe demands the very same page object, not just an equal one.
  expect(runePageWithKeystone('lyra', 'no_such_rune')).toBe(own);
  // Every plain object inherits toString, so a lookup that didn't check for own keys would take it
  // for a rune.
  expect(runePageWithKeystone('lyra', 'toString')).toBe(own);
});

test('a copy of a hero gives no reward and does not respawn', () => {
  const scene = sandbox();
  const { hero } = scene;
  const { gold, xp } = hero;
  const shadow = scene.upsertEnemy({ id: 's', x: 1, z: 0, hp: 1, maxHp: 1, tag: 'enemy_hero_shadow' });
  scene.attack('s');
  const told = new Set<string>();
  // 600 ticks give the hero time to kill the copy and would also reveal a late respawn or reward.
  for (let tick = 0; tick < 20 * 30; tick++) for (const { type } of scene.stepTick().events) told.add(type);
  expect([shadow.alive, told.has('Kill'), scene.world.heroes.length]).toEqual([false, false, 1]);
  expect([hero.gold, hero.xp, hero.kills]).toEqual([gold, xp, 0]);
});
