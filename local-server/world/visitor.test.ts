/*
 * Plays short scenes between beasts and two players in a real area, without a server or sockets.
 * `meet` builds the scene, and time passes only through `area.step`, at 30 steps per second. What
 * a test leaves out matters as much as what it does: steps without a move from a hero look like a
 * stalled line. Results are read from the wounds, the cooldowns and the messages that the friend
 * hears.
 */
import { expect, test } from 'vitest';
import type { WorldPush } from '#adventure/visit/world-messages';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { Area } from './area';
import { Visitor } from './visitor';

/** A hero and a friend in the region of this beast. */
function meet(beastId: string) {
  const rewarded: string[] = [];
  const area = new Area('taoyuan', 1, {
    report() {},
    rewardKill: (_, accountIds) => void rewarded.push(...accountIds),
  });
  // Ids of mobs begin with the kind of beast, so this takes the first of its kind in the region.
  const beast = area.mobs.find(({ id }) => id.startsWith(beastId))!;
  const heard: WorldPush[] = [];
  const [hero, friend] = ['hero', 'friend'].map((name) => {
    const identity = {
      accountId: name,
      roleId: name,
      name,
      // These clocks stand still, so nothing in a scene may depend on them to move on.
      now: () => 0,
      steady: () => 0,
      send: (push: WorldPush) => void (name === 'friend' && heard.push(push)),
      end() {},
    };
    const visitor = new Visitor(identity, area, { heroId: 'lyra', level: 9 });
    area.enter(visitor);
    return visitor;
  }) as [Visitor, Visitor];
  // Puts a visitor beside the beast's home by an ordinary move, which also counts as a sign of
  // life from his device.
  const stand = (visitor: Visitor, asideM: number) =>
    visitor.move({
      x: beast.homeX + asideM,
      y: 0,
      z: beast.homeZ,
      facing: 0,
      flying: false,
      action: 'idle',
      heroId: 'lyra',
    });
  return { area, beast, hero, friend, stand, heard, rewarded };
}

test('beasts leave a hero alone who waits while his player fights in a co-op realm, but not his friends', () => {
  const { area, beast: wolf, hero, friend, stand } = meet('ty_wolf');
  // Moves and shelters the hero anew in each step, after `act`, so that the action under test
  // comes first. Wounds are compared with their earlier value, since they add up over the whole
  // test.
  const isHurtWithin = (seconds: number, act: (step: number) => unknown = () => {}) => {
    const before = hero.wounds;
    for (let step = 0; step < 30 * seconds; step++) {
      act(step);
      stand(hero, 0);
      hero.shelter();
      area.step(1 / 30);
    }
    return hero.wounds > before;
  };
  // It shelters nobody who goes hunting, or fights with another player.
  const { state } = hero;
  // An order with `dodge: false` asks for nothing, but still shows that the player is acting.
  expect(isHurtWithin(8, () => hero.order({ dodge: false }))).toBe(true);
  const moods = new Set<string>();
  const orderSlowly = (step: number) => {
    // One order in 60 steps, thus every 2 s, must be enough to keep the shelter away, without the
    // wolf becoming idle in between.
    if (step % 60 === 0) hero.order({ dodge: false });
    moods.add(wolf.aggroState);
  };
  expect(isHurtWithin(8, orderSlowly)).toBe(true);
  expect(moods).not.toContain('idle');
  // Renewed in each step, so that the last blow by a player stays recent. The next line takes it
  // back, or the hero would still count as fighting.
  expect(isHurtWithin(8, () => (state.struckByPlayerAtSec = state.simTimeSec))).toBe(true);
  state.struckByPlayerAtSec = -Infinity;

  // The shelter does not work at once after a fight, so wounds in these seconds are allowed and
  // the result is ignored.
  isHurtWithin(3.5);
  expect(isHurtWithin(8)).toBe(false);
  expect(friend.wounds).toBe(0);
  // The friend now stands 5 m from the wolf's home and is hurt, while the hero in the middle of it
  // is still spared.
  expect(isHurtWithin(8, () => stand(friend, 5))).toBe(false);
  expect(friend.wounds).toBeGreaterThan(0);
});

test('beasts wait for a hero whose line holds everything up, but not for a hidden page, and not without end', () => {
  const { area, beast, hero, friend, stand } = meet('ty_wolf_king');
  // Without `act`, no moves arrive, and that is the stall. The hero is healed first, so that he
  // survives one measurement after another. The result says whether the hero and the friend were
  // hurt, in this order.
  const woundsIn = (seconds: number, act = () => {}) => {
    hero.state.player.hp = hero.state.player.maxHp;
    const before = [hero.wounds, friend.wounds];
    for (let step = 0; step < 30 * seconds; step++) {
      act();
      area.step(1 / 30);
    }
    return [hero.wounds > before[0]!, friend.wounds > before[1]!];
  };
  const fight = () => {
    woundsIn(2, () => stand(hero, 3));
    // Half its health makes it visible later whether the beast has kept its wounds while waiting.
    beast.hp = beast.maxHp / 2;
  };
  fight();
  // The first seconds may be a short stall, and the last blow still lands.
  expect(woundsIn(3.5)).toEqual([true, false]);
  expect(woundsIn(3)).toEqual([false, false]);
  expect(woundsIn(3, () => stand(friend, -3))).toEqual([false, true]);
  // With the friend gone, nobody is left to fight, and the beast must still wait with its health
  // unchanged.
  area.leave(friend, 0);
  expect(woundsIn(2)).toEqual([false, false]);
  expect(beast.hp).toBe(beast.maxHp / 2);
  // The stall has lasted 3.5 + 3 + 3 + 2 = 11.5 s by now. Patience ends within the next 4 s, and
  // the hero is struck again.
  expect(woundsIn(4)).toEqual([true, false]);

  fight();
  woundsIn(3.5);
  // A page that still answers but sends no moves is hidden, not stalled, so one ping ends the
  // waiting.
  hero.notePing();
  expect(woundsIn(3)).toEqual([true, false]);
});

test('what a stall has held up is cast one after the other, and again as soon as its late cooldown is over', () => {
  const { area, hero, stand } = meet('ty_wolf');
  stand(hero, 3);
  const skillRanks = { Q: 1, W: 1, E: 1, R: 1 };
  hero.sync({ heroId: 'lyra', level: 9, items: [], keystone: '', skillRanks, spells: [] });
  area.step(1 / 30);
  const { player } = hero.state;
  // A cooldown that rises between two steps reveals a cast. Mana is refilled before each step, so
  // that a missing cast cannot be due to it.
  const castsWithin = (seconds: number) => {
    const casts: string[] = [];
    let before = { ...player.cooldowns };
    for (let step = 0; step < 30 * seconds; step++) {
      player.mp = player.maxMp;
      area.step(1 / 30);
      for (const key of SKILL_KEYS) if (player.cooldowns[key] > before[key]) casts.push(key);
      before = { ...player.cooldowns };
    }
    return casts.join('');
  };
  const cast = (castSkill: SkillKey, givenSec?: number) =>
    hero.order({ castSkill, aimX: player.x, aimZ: player.z + 3 }, givenSec);
  // These attacks are queued ahead of the skills and must not keep them from being cast in time.
  for (let blow = 0; blow < 12; blow++) hero.order({ attack: true });
  // All four arrive together, but were given at 12, 12.35, 12.7 and 13.05 s. They must neither
  // replace one another nor change their order.
  for (const [index, key] of SKILL_KEYS.entries()) cast(key, 12 + 0.35 * index);
  expect(castsWithin(3)).toBe('QWER');
  // Lets time pass until Q needs about 0.9 s more, so the next order comes too early and has to
  // wait for it.
  castsWithin(player.cooldowns.Q - 0.9);
  cast('Q', 30);
  expect(castsWithin(2)).toBe('Q');
});

test("all are told of an elite's attack on one of them, and whom it has struck; its death pays whoever has hit it", () => {
  const { area, beast, hero, friend, stand, heard, rewarded } = meet('ty_wolf_king');
  // Makes the special attack due at once, so that its warning and its blow both fit into the 50
  // steps.
  beast.specialCooldown = 0;
  const told = (type: WorldPush['t']) => heard.filter(({ t }) => t === type);
  for (let step = 0; step < 50; step++) {
    stand(hero, 3);
    stand(friend, 5);
    area.step(1 / 30);
  }
  expect(told('world_boss_telegraph')).toHaveLength(1);
  expect(told('world_boss_resolve')).toMatchObject([
    { cancelled: false, hits: [{ targetId: 'hero', cc: 'stun' }, { targetId: 'friend' }] },
  ]);
  // One hit now kills. The friend was struck but has not hit back, so the reward goes to the hero
  // alone.
  beast.hp = 1;
  hero.order({ attack: true, targetId: beast.id });
  for (let step = 0; step < 60; step++) {
    stand(hero, 3);
    area.step(1 / 30);
  }
  expect([beast.alive, rewarded]).toEqual([false, ['hero']]);
});

test('hits name the beast that has struck, also from afar', () => {
  const { area, beast: toad, hero, stand, heard } = meet('ty_toad');
  for (let step = 0; step < 60; step++) {
    stand(hero, 6);
    area.step(1 / 30);
  }
  // The friend's messages are searched, although the hero is the one struck: bystanders must learn
  // the source too.
  const hits = heard.flatMap((push) => (push.t === 'world_combat_vfx' ? [push.event] : []));
  expect(hits[0]).toMatchObject({ kind: 'mob_hit', sourceId: toad.id, targetId: 'hero' });
});
