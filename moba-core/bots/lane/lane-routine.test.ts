/*
 * Stages small matches and checks which orders, attack targets and memory values a laner ends up
 * with. The typical case places a bot with minions or an opponent, calls runLaneWaveRoutine once
 * and reads the result. The farming case runs a whole match for 300 seconds instead, and the
 * support case questions findCarry before it gives the bot a turn. Helpers inside the tests build
 * a fresh match for each variation, except in the step-back case, which changes one memory field
 * between two calls.
 */
import { expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import { findCarry } from '#core/bots/lane/support-lane';
import { SKILL_KEYS, type SkillKey, type Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { botScenario } from '#core/testing/bot-scenario';
import { laneMinion } from '#core/testing/lane-scenario';

it('farms its lane, and better at a higher tier', () => {
  const farm = (tier: string) => {
    const match = botScenario({ map: 'real', structures: true, spawners: true });
    const laners = (['blue', 'red'] as const).map((team) => {
      const { x, y } = match.world.map.fountain[team];
      // Both laners get the same tier and the same reaction time, so a difference between two farm
      // calls does not come from reactionMs.
      return match.bot(team, { heroId: 'vespera', role: 'mid', tier, profile: { reactionMs: 200 }, x, y });
    });
    match.run(300);
    return laners.reduce((creeps, laner) => creeps + laner.cs, 0);
  };
  const best = farm('doom');
  expect(best).toBeGreaterThan(45);
  // The ratio demands a real gap between tiers: if the best pair takes 46 creeps, the novices may
  // have 35 (1.3 * 35 = 45.5) but not 36 (46.8).
  expect(best).toBeGreaterThan(1.3 * farm('novice'));
});

it('does not return at once to minions from which it has stepped back', () => {
  const match = botScenario({ map: 'real', isQuiet: true, atSec: 200 });
  const laner = match.bot('blue', { heroId: 'kazim', role: 'mid', tier: 'hard', x: 6000, y: 6000 });
  for (const [team, at] of [
    ['blue', 6500],
    ['red', 6650],
  ] as const) {
    for (let i = 0; i < 3; i++) laneMinion(match, team, 'melee', { lane: 'mid', x: at, y: at + 40 * i });
  }
  match.ticks(1);
  const returnsAfter = (seconds: number) => {
    // Dating the end of the step into the past makes isSteppingBack false in both calls, so what
    // is tested is the wait after the step, not the step itself.
    botMemory(laner)._stepBackUntil = match.world.timeSec - seconds;
    runLaneWaveRoutine(match.context(laner));
    return match.ordersOf(laner, 'Move').length > 0;
  };
  // After 0.3 seconds the 0.7 seconds of LET_GO_SEC still block a move towards the wave; after 2
  // seconds they have passed.
  expect([returnsAfter(0.3), returnsAfter(2)]).toEqual([false, true]);
});

it('trades again a few seconds after its last poke', () => {
  const match = botScenario({ map: 'real' });
  const laner = match.bot('blue', { heroId: 'vespera', role: 'mid', tier: 'hard', x: 7000, y: 7000 });
  match.hero('red', { x: 7300, y: 7300 });
  match.place('minion', 'red', { x: 7700, y: 7700 });
  match.place('minion', 'blue', { x: 7500, y: 7500 });
  const memory = botMemory(laner);
  // A tier that trades at all has a pokeSpacingSkill of at least 0.28, which gives a pause of at
  // most about 2.97 seconds, so 4 seconds are enough even for a poke that is not urgent.
  memory._lastLanePokeAt = match.world.timeSec - 4;
  runLaneWaveRoutine(match.context(laner));
  // tryLaneTrade stores the time only once a skill or an attack has been ordered, so the new value
  // proves that a trade took place.
  expect(memory._lastLanePokeAt).toBe(match.world.timeSec);
});

it('strikes an opponent in its reach in spite of a few minions, but not of a whole wave', () => {
  const strikes = (heroId: string, minions: number) => {
    const match = botScenario({ map: 'real', isQuiet: true, atSec: 200 });
    const laner = match.bot('blue', { heroId, role: 'mid', tier: 'hard', level: 3, x: 7000, y: 7000 });
    const foe = match.hero('red', { x: 7100, y: 7100, level: 3 });
    for (let i = 0; i < 3; i++)
      laneMinion(match, 'blue', 'melee', { lane: 'mid', x: 7050 + 40 * i, y: 7350 });
    for (let i = 0; i < minions; i++)
      laneMinion(match, 'red', 'melee', { lane: 'mid', x: 7150 + 40 * i, y: 7450 });
    match.ticks(1);
    runLaneWaveRoutine(match.context(laner));
    // An attack counts only if it is aimed at the opponent, because the laner may also attack
    // minions here. For a cast, the target is not checked.
    return laner.autoAttack.targetId === foe.id || match.ordersOf(laner, 'Cast').length > 0;
  };
  expect([strikes('kazim', 4), strikes('kazim', 6)]).toEqual([true, false]);
  expect([strikes('vespera', 3), strikes('vespera', 5)]).toEqual([true, false]);
});

it('uses skills that cost nothing on its opponent, but never jumps at him', () => {
  const castsAt = (modeId: string, slot: SkillKey) => {
    const match = botScenario({ map: 'real', modeId, isQuiet: true, atSec: 200 });
    const profile = { comboBasicRate: 1 };
    const laner = match.bot('blue', { heroId: 'vespera', tier: 'hard', profile, level: 3, x: 7000, y: 7000 });
    // With a single ranked skill, a cast can be traced to that slot.
    for (const key of SKILL_KEYS) laner.skills![key].rank = key === slot ? 1 : 0;
    match.hero('red', { x: 7000, y: 7450, level: 3 });
    for (let i = 0; i < 5; i++) {
      laneMinion(match, 'blue', 'melee', { lane: 'mid', x: 7300, y: 7000 + 40 * i });
      laneMinion(match, 'red', 'melee', { lane: 'mid', x: 7400, y: 7000 + 40 * i });
    }
    match.ticks(1);
    runLaneWaveRoutine(match.context(laner));
    return match.ordersOf(laner, 'Cast').length;
  };
  // The same Q stays unused in classic_5v5 and is cast once in urf, so the mode makes the
  // difference. W is not cast even in urf, where pokeForFree asks tryCombo to keep the hero's
  // place.
  expect([castsAt('classic_5v5', 'Q'), castsAt('urf', 'Q'), castsAt('urf', 'W')]).toEqual([0, 1, 0]);
});

it('gives way to a lone wave in its lane, but not in front of its nexus or among allies', () => {
  const strikes = (at: (map: MapLayout) => Vec2, { modeId = 'classic_5v5', allies = 0 } = {}) => {
    // Unless a hard push is forced, isInPushingParty rejects any group during the laning phase, so
    // the last expectation depends on this late start.
    const match = botScenario({ map: 'real', modeId, atSec: 700 });
    const { x, y } = at(match.world.map);
    const laner = match.bot('blue', { heroId: 'vespera', role: 'mid', tier: 'hard', level: 6, x, y });
    for (let i = 0; i < allies; i++) match.hero('blue', { x: x - 200, y });
    for (let i = 0; i < 9; i++) laneMinion(match, 'red', 'melee', { lane: 'mid', x: x + 150, y: y + 20 * i });
    match.ticks(1);
    runLaneWaveRoutine(match.context(laner));
    // There is no enemy hero in this match, so any target shows that the laner stood its ground
    // against the wave.
    return laner.autoAttack.targetId !== null;
  };
  const inLane = () => ({ x: 6000, y: 6000 });
  expect(strikes(inLane)).toBe(false);
  expect(strikes(inLane, { modeId: 'classic_1v1' })).toBe(false);
  // In its own base the laner stands firm, which skips both giveWay and stepOutOfMinions.
  expect(strikes(({ nexus }) => nexus.blue)).toBe(true);
  expect(strikes(inLane, { allies: 2 })).toBe(true);
});

it('leaves the last hits to whoever plays the lane, and stays beside a carry rather than another support', () => {
  const match = botScenario({ map: 'real', isQuiet: true, atSec: 200 });
  const { x, y } = match.world.map.lanes.bot[2]!;
  const support = match.bot('blue', { heroId: 'kazim', role: 'support', x, y });
  match.bot('blue', { heroId: 'orik', role: 'support', x: x + 50, y });
  // This has to be checked before the bots with the role 'bot' join, while another support is the
  // only ally.
  expect(findCarry(match.context(support))).toBeUndefined();

  const healer = match.bot('blue', { heroId: 'lyra', role: 'bot', x: x + 1000, y });
  expect(findCarry(match.context(support))).toBe(healer);
  match.bot('blue', { heroId: 'aeria_frost_archer', role: 'bot', x: x + 1000, y });
  match.assign(support, { lane: 'bot' });
  match.turn(support);
  // The other support stands at x + 50 and the carries at x + 1000, so a goal beyond x + 600 can
  // only mean the way to the carries.
  expect(match.ordersOf(support, 'Move')[0]?.x).toBeGreaterThan(x + 600);
});
