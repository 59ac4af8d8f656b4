/*
 * Plays one seeded skirmish twice, with and without an attached collector, and demands identical
 * events and final states, so that watching a match cannot change it. The watched run is then
 * checked against its own events: traces and damage events must agree in number, order and amount,
 * and the stats stored for the first hit must match its trace.
 */
import { expect, it } from 'vitest';
import { CombatDebugCollector } from '#core/combat/inspector/combat-debug-collector';
import { describeDamageTrace } from '#core/combat/inspector/trace-report';
import type { RunePage } from '#core/model/runes';
import { scenario } from '#core/testing/scenario';

const runePage: RunePage = {
  primaryTree: 'pojun',
  keystone: 'r_k_conq',
  primaryMinors: ['r_m_coup', 'r_m_legend', 'r_m_triumph'],
  secondaryTree: 'panshi',
  secondaryMinors: ['r_m_bone', 'r_m_grow'],
  shards: ['adaptive', 'adaptive', 'hp'],
};

/** Two heroes fight against two others in the open, until well after the first deaths. */
function skirmish(isWatched: boolean) {
  const match = scenario({ seed: 11 });
  // The collector is created in both runs, so attaching it is the only difference between them.
  const collector = new CombatDebugCollector(match.world);
  if (isWatched) collector.attach();
  const heroes = (['blue', 'red', 'blue', 'red'] as const).map((team, index) => {
    const hero = match.hero(team, { x: 3000 + 40 * index, level: 9, runePage });
    const itemIds = ['i_ie', 'i_bt', 'i_lifeline', 'i_botrk', 'i_bc', 'i_ga'];
    hero.inventory = itemIds.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 }));
    // The inventory is written directly, so the stats have to be marked as out of date by hand.
    hero.dirtyStats = true;
    return hero;
  });
  for (let round = 0; round < 20; round++) {
    heroes.forEach((hero, index) => {
      // Teams alternate along the list, so the next hero is an enemy for each index, including the
      // last, which wraps round to the first.
      const foe = heroes[(index + 1) % 4]!;
      if (hero.alive && foe.alive) match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    });
    match.run(1);
  }
  const states = heroes.map(({ x, y, hp, mp, gold, xp, level, stats, buffs, shields, statRevision }) => {
    return { x, y, hp, mp, gold, xp, level, stats, buffs, shields, statRevision };
  });
  return { events: match.events, states, traces: collector.getTraces(), collector };
}

it('plays the same match with and without an inspector', () => {
  const watched = skirmish(true);
  const alone = skirmish(false);
  expect(watched.events).toEqual(alone.events);
  expect(watched.states).toEqual(alone.states);
  // Makes sure the fight got as far as a death; otherwise the comparison would leave kills
  // untested.
  expect(alone.events.some((event) => event.type === 'Kill')).toBe(true);
  expect(alone.traces).toEqual([]);

  const landed = watched.traces.filter((trace) => trace.outcome === 'normal');
  const reported = watched.events.filter((event) => event.type === 'Damage' && event.preHp !== undefined);
  expect(landed.map((trace) => trace.finalHpDamage)).toEqual(
    reported.map((event) => event.type === 'Damage' && event.amount),
  );
  // The snapshot under this key must show the armor that the first hit was calculated with.
  const hit = landed[0]!;
  const explained = watched.collector.getSnapshot(hit.targetBreakdownKey!);
  expect(explained?.stats.armor).toBe(hit.resistance?.rawResist);
  expect(describeDamageTrace(hit)).toContain('普通攻击');
});
