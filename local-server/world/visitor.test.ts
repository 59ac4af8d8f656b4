import { expect, test } from 'vitest';
import { Area } from './area';
import { Visitor } from './visitor';

test('beasts leave a hero alone who waits while his player fights in a co-op realm, but not his friends', () => {
  const area = new Area('taoyuan', 1, { report() {}, rewardKill() {} });
  const wolf = area.mobs.find(({ id }) => id.startsWith('ty_wolf'))!;
  const [hero, friend] = ['hero', 'friend'].map((name) => {
    const identity = {
      accountId: name,
      roleId: name,
      name,
      now: () => 0,
      steady: () => 0,
      send() {},
      end() {},
    };
    const visitor = new Visitor(identity, area, { heroId: 'lyra', level: 9 });
    area.enter(visitor);
    return visitor;
  }) as [Visitor, Visitor];
  const stand = (visitor: Visitor, asideM: number) =>
    visitor.move({
      x: wolf.homeX + asideM,
      y: 0,
      z: wolf.homeZ,
      facing: 0,
      flying: false,
      action: 'idle',
      heroId: 'lyra',
    });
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
  expect(isHurtWithin(8, () => hero.order({ dodge: false }))).toBe(true);
  const moods = new Set<string>();
  const orderSlowly = (step: number) => {
    if (step % 60 === 0) hero.order({ dodge: false });
    moods.add(wolf.aggroState);
  };
  expect(isHurtWithin(8, orderSlowly)).toBe(true);
  expect(moods).not.toContain('idle');
  expect(isHurtWithin(8, () => (state.struckByPlayerAtSec = state.simTimeSec))).toBe(true);
  state.struckByPlayerAtSec = -Infinity;

  isHurtWithin(3.5);
  expect(isHurtWithin(8)).toBe(false);
  expect(friend.wounds).toBe(0);
  expect(isHurtWithin(8, () => stand(friend, 5))).toBe(false);
  expect(friend.wounds).toBeGreaterThan(0);
});
