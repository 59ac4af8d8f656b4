/*
 * A hunter stuns his prey once through the ordinary combat rules, as if it were a mob, and the
 * steps of the area carry the stun over to the real player. The prey must be told of one hit and
 * be held for a shortened time.
 */
import { expect, test } from 'vitest';
import type { WorldPush } from '#adventure/visit/world-messages';
import { applyCc } from '#core/combat/crowd-control-effects';
import { Area } from './area';
import { Visitor } from './visitor';

test('a stun by another player strikes once, and ends', () => {
  const area = new Area('yaoyu', 1, { report() {}, rewardKill() {} });
  const heard: WorldPush[] = [];
  const [hunter, prey] = ['hunter', 'prey'].map((name) => {
    const send = (push: WorldPush) => void (name === 'prey' && heard.push(push));
    const identity = { accountId: name, roleId: name, name, now: () => 0, steady: () => 0, send, end() {} };
    const visitor = new Visitor(identity, area, { heroId: 'lyra', level: 5 });
    area.enter(visitor);
    visitor.moves++;
    return visitor;
  }) as [Visitor, Visitor];
  const stunnedSteps = (steps: number) => {
    let count = 0;
    for (; steps > 0; steps--) {
      area.step(1 / 30);
      if (prey.state.player.stunTimer > 0) count++;
    }
    return count;
  };
  hunter.state.setPkMode('free');
  // These two steps give the hunter a combat that already knows the prey as an enemy; the lines
  // below rely on both.
  stunnedSteps(2);
  const { combat } = hunter.state;
  const stun = { type: 'stun', sourceId: combat!.hero.id, duration: 1.5 } as const;
  applyCc(combat!.enemy('prey')!, stun, combat!.world.timeSec);
  // Sixty steps are 2 s, longer than the stun of 1.5 s, so a repeated stun would be counted too.
  // The tolerance accepts 26 to 28 stunned steps.
  expect(stunnedSteps(60) / 30).toBeCloseTo(0.9, 1);
  expect(heard.filter(({ t }) => t === 'world_pvp_hit')).toHaveLength(1);
});
