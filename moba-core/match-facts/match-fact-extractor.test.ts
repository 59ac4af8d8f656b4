/*
 * Checks the facts made from kill and objective events, together with the hero names and the
 * narrated sentences that build on the same data. Every test starts with a fresh scenario holding
 * one blue hero A and one red hero B. Events are written by hand and passed straight to an
 * extractor, so the world itself is not changed by them.
 */
import { beforeEach, expect, it } from 'vitest';
import { disambiguateHeroName } from '#core/match-facts/hero-names';
import { MatchFactExtractor } from '#core/match-facts/match-fact-extractor';
import { ObjectiveContestTracker } from '#core/match-facts/objective-contest-tracker';
import { narrateObjectiveKill } from '#core/match-facts/objective-narration';
import type { KillEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';

let match: Scenario;
let blue: Unit;
let red: Unit;
beforeEach(() => {
  match = scenario();
  blue = match.hero('blue', { set: { name: 'A' } });
  red = match.hero('red', { x: 2000, set: { name: 'B' } });
});

/**
 * By default a kill of the red hero that claims a shutdown and a double kill. The bounty of 300.4
 * has a fraction so that the rounding to 300 shows.
 */
function kill(killerId: number, more: Partial<KillEvent> = {}): KillEvent {
  return {
    type: 'Kill',
    tick: 915,
    timeSec: 30.5,
    seqInTick: 3,
    killerId,
    victimId: red.id,
    assisterIds: [],
    bountyGold: 300.4,
    isFirstBlood: false,
    isShutdown: true,
    isExecuted: false,
    multiKill: 2,
    lethalCauseKind: 'skill',
    lethalSkillSlot: 3,
    ...more,
  };
}

it('tells who killed whom', () => {
  // The second kill names a victim that is not in the world, so it yields no fact.
  const facts = new MatchFactExtractor().ingestEvents(match.world, [
    kill(blue.id),
    kill(blue.id, { victimId: 999 }),
  ]);
  expect(facts).toEqual([
    expect.objectContaining({
      eventId: 'local:915:3',
      actorName: 'A',
      targetName: 'B',
      team: 'blue',
      position: { x: 2000, y: 3000 },
      skillSlot: 3,
      scored: true,
      isShutdown: true,
      multiKill: 2,
      evidence: { assisterIds: [], bountyGold: 300, victimTeam: 'red' },
    }),
  ]);
});

it('scores nothing for a turret', () => {
  const turret = match.place('turret', 'blue', { x: 1000, y: 1000 });
  // The event claims first blood, a shutdown and a double kill, yet a killer that is not a hero
  // turns the kill into an execution and cancels all three.
  const [fact] = new MatchFactExtractor().ingestEvents(match.world, [
    kill(turret.id, { isFirstBlood: true }),
  ]);
  expect(fact).toMatchObject({ actorName: '防御塔', isExecuted: true, scored: false, multiKill: 0 });
  expect([fact?.actorId, fact?.team, fact?.isFirstBlood, fact?.isShutdown]).toEqual([
    undefined,
    undefined,
    false,
    false,
  ]);
});

it('finds first blood by itself only where the event does not say', () => {
  const extractor = new MatchFactExtractor();
  // The cast is needed because the event type requires the flag that this case leaves out.
  const silent = { ...kill(blue.id), isFirstBlood: undefined } as unknown as KillEvent;
  const firstBloods = (events: KillEvent[]) =>
    extractor.ingestEvents(match.world, events).map((fact) => fact.isFirstBlood);
  // Both kills pass through one call: the first sees a count of 0, the second a count of 1.
  expect(firstBloods([silent, silent])).toEqual([true, false]);
  extractor.reset({ consumedFromMatchStart: false });
  // After this reset the count is 0 again, but the extractor no longer claims to know the whole
  // match, so it does not infer first blood. An explicit flag still counts.
  expect(firstBloods([silent, kill(blue.id, { isFirstBlood: true })])).toEqual([false, true]);
});

it('tells how an epic monster fell', () => {
  // Unit id 0 stands for no monster, so the position falls back to that of the killer.
  const fall = {
    type: 'ObjectiveKill' as const,
    tick: 1,
    timeSec: 1,
    killerId: blue.id,
    killerTeam: 'blue' as const,
    objectiveUnitId: 0,
    lethalIsSmite: true,
  };
  const events = [
    { ...fall, objectiveType: 'crab' as const },
    { ...fall, objectiveType: 'baron' as const },
  ];
  // The crab gives no fact but still takes index 0 of the batch. The baron has no sequence number
  // of its own, so its index 1 ends the id local:1:1. No damage was recorded, hence the verdict
  // secure.
  expect(new MatchFactExtractor().ingestEvents(match.world, events)).toEqual([
    expect.objectContaining({
      eventId: 'local:1:1',
      team: 'blue',
      actorName: 'A',
      causeKind: 'summoner_spell',
      position: { x: blue.x, y: blue.y },
      objectiveEvidence: expect.objectContaining({ verdict: 'secure' }),
    }),
  ]);
});

it('distinguishes heroes with the same name', () => {
  const hero = (id: number, team: 'blue' | 'red', role?: string) => ({ id, name: 'X', team, role });
  const names = (heroes: ReturnType<typeof hero>[]) => heroes.map((one) => disambiguateHeroName(one, heroes));
  expect(names([hero(1, 'blue')])).toEqual(['X']);
  // The two blue heroes have no role to tell them apart and get their numbers; the red one is
  // alone in its team, so the team label is enough.
  expect(names([hero(1, 'blue'), hero(2, 'blue'), hero(3, 'red')])).toEqual(['蓝方X#1', '蓝方X#2', '红方X']);
  expect(names([hero(1, 'blue', 'mid'), hero(2, 'blue', 'support')])).toEqual(['蓝方中路X', '蓝方辅助X']);
  expect(names([hero(1, 'blue', 'bot'), hero(2, 'blue', 'adc')])).toEqual(['蓝方下路X', '蓝方下路X']);
});

it('narrates objectives', () => {
  // A fall without recorded damage supplies a complete evidence object, of which each case below
  // overrides only the fields it is about.
  const plain = new ObjectiveContestTracker().resolveKill({
    objectiveType: 'dragon',
    killerTeam: 'red',
    killerId: 1,
    timeSec: 0,
  });
  expect(narrateObjectiveKill({ ...plain, verdict: 'smite_steal' }, '灵龙', {}, 'A')).toBe('A用惩戒抢下灵龙');
  expect(narrateObjectiveKill({ ...plain, verdict: 'contested', isSmiteDuel: true }, '灵龙')).toBe(
    '双方拼惩戒，双方争夺，红方拿下灵龙',
  );
  expect(narrateObjectiveKill({ ...plain, killerTeam: null }, '灵龙')).toBe('灵龙倒下');
});
