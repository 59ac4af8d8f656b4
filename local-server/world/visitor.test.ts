import { expect, test } from 'vitest';
import { Area } from './area';
import { Visitor } from './visitor';

test('beasts do not hurt a hero who waits while his player fights in a co-op realm, but one who goes hunting', () => {
  const area = new Area('taoyuan', 1, { report() {}, rewardKill() {} });
  const identity = { accountId: 'a', roleId: 'a', name: 'a', now: () => 0, send() {}, end() {} };
  const visitor = new Visitor(identity, area, { heroId: 'lyra', level: 9 });
  area.enter(visitor);
  const wolf = area.mobs.find(({ id }) => id.startsWith('ty_wolf'))!;
  const pose = {
    x: wolf.homeX,
    y: 0,
    z: wolf.homeZ,
    facing: 0,
    flying: false,
    action: 'idle',
    heroId: 'lyra',
  };
  const woundsAfter = (seconds: number, act = () => {}) => {
    for (let step = 0; step < 30 * seconds; step++) {
      act();
      visitor.move(pose);
      visitor.shelter();
      area.step(1 / 30);
    }
    return visitor.wounds;
  };
  const atFirst = woundsAfter(1.5);
  expect(woundsAfter(8)).toBe(atFirst);
  expect(woundsAfter(8, () => visitor.order({ dodge: false }))).toBeGreaterThan(atFirst);
});
