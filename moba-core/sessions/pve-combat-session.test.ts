/*
 * Plays short fights in a small arena with one pillar and checks arenas, starting options,
 * walking, shopping, attack reports and snapshots. `fight` creates a session with a fixed seed,
 * and `placeFoe` adds a sturdy enemy without base movement speed or attack damage, so the same
 * script can be played twice and compared. The snapshot tests change the fight after capturing,
 * restore it and then look for anything left over.
 */
import { expect, test } from 'vitest';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';
import { type ArenaDescription, buildArenaMap, getArenaScene } from '#core/sessions/arena-scene';
import { PveCombatSession, type PveHeroOptions, validateSkillPlan } from '#core/sessions/pve-combat-session';

const arena: ArenaDescription = {
  id: 'test',
  halfExtentM: 20,
  playableRadiusM: 18,
  pillars: [{ id: 'p1', x: 5, z: 0, radiusM: 1, thin: false, blocksVision: true }],
};

function fight(hero: Partial<PveHeroOptions> = {}, seed = 3): PveCombatSession {
  return new PveCombatSession({ arena, seed, hero: { heroId: 'pk_jianxian', ...hero } });
}

function placeFoe(session: PveCombatSession, x = 0, z = 2) {
  return session.spawnSceneUnit({
    tag: 'monster',
    team: 'red',
    name: 'foe',
    sx: x,
    sz: z,
    baseStats: { ...session.hero.baseStats, hp: 4000, ms: 0, ad: 0 },
  });
}

test('arenas measure up and share their bake, not their obstacles', () => {
  // 5 m and 8 m both expect 2400, so small arenas share a minimum size. The origin is expected in
  // the middle of the map.
  for (const [halfExtentM, size] of [
    [5, 2400],
    [8, 2400],
    [20, 4800],
  ] as const) {
    const { map, origin } = buildArenaMap({ id: 'a', halfExtentM });
    expect([map.size, origin.originX]).toEqual([size, size / 2]);
  }
  const [one, other] = [getArenaScene(arena), getArenaScene(arena)];
  one.navGrid.addDynamicCircleWall(2400, 2400, 200, 60, 'all', true, false);
  // The point lies 230 units from the centre of the wall. It must be blocked in one grid only, or
  // the walls of one fight would stop heroes in another.
  expect(one.navGrid.isWalkable(2630, 2400)).toBe(false);
  expect(other.navGrid.isWalkable(2630, 2400)).toBe(true);
});

test('a hero starts as its options say, or with a reason why not', () => {
  const { hero } = fight({ level: 3, skillPlan: ['Q', 'W', 'Q'], items: ['i_boots', 'i_long'], gold: 120 });
  // Three planned skills use up the points of level 3, and the gold is still 120 because starting
  // items cost nothing.
  expect([hero.level, hero.gold, hero.skillPoints]).toEqual([3, 120, 0]);
  expect(hero.inventory.map((held) => held?.itemId)).toEqual([
    'i_boots',
    'i_long',
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
  // An error object given to toThrow is compared by its whole message, so these texts have to
  // match exactly.
  for (const [options, reason] of [
    [{ spells: ['s_flash', 's_flash'] }, '仙术组合不符合常规对战规则'],
    [{ spells: ['s_flash', 's_snowball'] }, '仙术组合不符合常规对战规则'],
    [{ level: 3, xp: 1e9 }, '起始经验与英雄等级不一致'],
    [{ items: ['no_item'] }, '起始装备不合法 no_item'],
    [{ level: 2, skillPlan: ['Q', 'W', 'E'] }, 'Skill plan length 3 exceeds level 2'],
  ] as const) {
    expect(() => fight(options as Partial<PveHeroOptions>)).toThrow(new RangeError(reason));
  }
  // The first entry of a plan is checked at level 1, so R is refused there even for a hero of
  // level 18.
  expect(validateSkillPlan(18, ['R'])).toMatchObject({ ok: false });
});

test('the stick walks, the shop quotes, an attack is told phase by phase', () => {
  const session = fight();
  const { hero } = session;
  const before = hero.y;
  session.setAnalogMoveScene(0, 1);
  for (let i = 0; i < 10; i++) session.stepTick();
  // Scene z runs against core y, so pushing the stick towards positive z lowers y. Ten ticks are a
  // third of a second.
  expect(hero.y).toBeLessThan(before - 50);
  expect(session.setAnalogMoveScene(0, 0)).toMatchObject({ ok: true, reasonZh: '' });

  expect(session.quoteItem('i_boots')).toMatchObject({ canBuy: true, reasonZh: '' });
  expect(session.quoteItem('i_ga')).toMatchObject({ canBuy: false, reasonZh: '缺金币' });
  // Plain objects inherit a property of this name, so a careless lookup by id would find
  // something.
  expect(session.quoteItem('toString')).toMatchObject({ canBuy: false, reasonZh: '物品不可购买' });
  hero.gold = 1000;
  session.dispatchCommand({ type: 'Buy', itemId: 'i_boots' });
  // This text and the limit of 5 below are not in the table of reasons: they arrive as messages of
  // the purchase check.
  expect(session.quoteItem('i_boots').reasonZh).toBe('同类唯一限制');
  for (let i = 0; i < 5; i++) session.dispatchCommand({ type: 'Buy', itemId: 'c_hp' });
  expect(session.quoteItem('c_hp').reasonZh).toBe('最多携带 5 个');
  session.setInShopZone(false);
  expect(session.dispatchCommand({ type: 'Buy', itemId: 'i_boots' }).reasonZh).toBe('需回补给点');

  // The hero has walked away from the centre, so the foe is placed one metre from where he stands
  // now.
  const foe = placeFoe(session, session.getHeroScenePos().x, session.getHeroScenePos().z + 1);
  session.dispatchCommand({ type: 'AttackUnit', targetId: foe.id });
  const told = new Set<string>();
  for (let i = 0; i < 60; i++) {
    const { attackTelemetry } = session.stepTick();
    for (const [name, happened] of Object.entries(attackTelemetry)) if (happened === true) told.add(name);
  }
  // Over two seconds of undisturbed attacking, neither of the cancellation flags may appear even
  // once.
  expect([...told].sort()).toEqual(['committed', 'windupStarted']);
  expect(foe.hp).toBeLessThan(foe.stats.maxHp);
});

test.each(DEFAULT_HERO_ROSTER_IDS)('a restored fight of %s repeats itself to the last digit', (heroId) => {
  const session = fight({ heroId, level: 6, skillPlan: ['Q', 'W', 'E', 'Q', 'Q', 'R'] });
  const foe = placeFoe(session);
  const snapshot = session.captureSnapshot();
  const play = (): string[] => {
    const digests: string[] = [];
    session.dispatchCommand({ type: 'AttackUnit', targetId: foe.id });
    for (let i = 0; i < 150; i++) {
      // One cast per second: i = 0, 30, 60, 90 and 120 use slots 0, 1, 2, 3 and 0 again.
      if (i % 30 === 0) session.castSlotAtScene((i / 30) % SKILL_KEYS.length, 0, 2, foe.id);
      session.stepTick();
      digests.push(`${session.computeStateDigest()} ${foe.hp}`);
    }
    return digests;
  };
  const first = play();
  // Created after the capture, so restoring has to remove it.
  const late = placeFoe(session, 3, 3);
  session.restoreSnapshot(snapshot);
  expect(session.world.getUnit(late.id)).toBeUndefined();
  expect(session.stepTick().tick).toBe(snapshot.tick + 1);
  // The tick just played has changed the fight again. The second restore also shows that the first
  // left the snapshot unaltered.
  session.restoreSnapshot(snapshot);
  expect(play()).toEqual(first);
  expect(first[0]).toMatch(/^[0-9a-f]{8} /);
});

test('after restoring a fight, nobody continues to fly', () => {
  const session = fight({ heroId: 'agis', level: 3, skillPlan: ['E'] });
  const foe = placeFoe(session, 3, 0);
  const { x } = foe;
  const snapshot = session.captureSnapshot();
  session.castSlotAtScene(2, 3, 0, foe.id);
  // Waits until the skill has thrown the foe, so that the restore happens in mid-flight. The loop
  // ends only if the skill hits.
  while (!foe.activeDisplace) session.stepTick();
  session.restoreSnapshot(snapshot);
  for (let i = 0; i < 5; i++) session.stepTick();
  // Exact equality is possible because the foe cannot walk: any difference would come from a
  // displacement that survived the restore.
  expect(foe.x).toBe(x);
});
