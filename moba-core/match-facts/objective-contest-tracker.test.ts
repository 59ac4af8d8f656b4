/*
 * Checks how damage on an epic monster leads to a verdict, when earlier damage is forgotten, and
 * how the verdict is packed into a byte and put on a match event. Apart from the last test, all
 * hits go to unit 5, a dragon, through the two helpers below. Each resolved fall removes the
 * tracked state, so hits after it start a new tally within the same test.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { ObjectiveContestTracker, type ObjectiveHit } from '#core/match-facts/objective-contest-tracker';
import { decodeObjectiveEvidence, encodeObjectiveEvidence } from '#core/match-facts/objective-evidence';
import type { PlayTeam } from '#core/model/basics';
import { scenario } from '#core/testing/scenario';

const DRAGON = { unitId: 5, objectiveType: 'dragon' as const };
let tracker: ObjectiveContestTracker;
beforeEach(() => {
  tracker = new ObjectiveContestTracker();
});

function hit(sourceTeam: PlayTeam, amount: number, timeSec: number, more: Partial<ObjectiveHit> = {}) {
  tracker.recordDamage({ ...DRAGON, sourceTeam, amount, timeSec, ...more });
}
const smite = { causeId: 's_smite' };
const fallToBlue = (timeSec: number, lethalCauseId?: string, lethalIsSmite?: boolean) =>
  tracker.resolveKill({ ...DRAGON, killerTeam: 'blue', killerId: 1, timeSec, lethalCauseId, lethalIsSmite });

describe('verdict', () => {
  it('is contested if the losers dealt less damage than a steal requires', () => {
    // Red dealt 6500 of 11400, a share of 0.5702, which stays below the 0.6 a steal has to exceed.
    hit('blue', 4000, 99);
    hit('red', 6500, 99);
    hit('blue', 900, 100, smite);
    expect(fallToBlue(100, 's_smite')).toMatchObject({
      opponentDamageShare: 0.5702,
      verdict: 'contested',
      isSteal: false,
      isContested: true,
    });
  });

  it('is a steal by smite, and a duel when the losers smote, too', () => {
    // Red's share is 0.9 and its hit is one second old, so blue steals. Red did not smite, so
    // there is no duel.
    hit('red', 9000, 99);
    hit('blue', 1000, 100, smite);
    expect(fallToBlue(100, 's_smite')).toMatchObject({ verdict: 'smite_steal', isSmiteDuel: false });

    // Red's smite is recent. Blue's is known only from the flag on the fall, which is enough for a
    // duel.
    hit('red', 9000, 99, smite);
    hit('blue', 1000, 100);
    expect(fallToBlue(100, undefined, true)).toMatchObject({ verdict: 'smite_steal', isSmiteDuel: true });
  });

  it('is no steal if the losers have left, and the named cause has priority over the flag', () => {
    // Red's hit is 3.5 seconds old and thus outside the window, despite a share of 0.9.
    hit('red', 9000, 96.5);
    hit('blue', 1000, 100);
    expect(fallToBlue(100)).toMatchObject({ verdict: 'contested', opponentActiveWithin3s: false });
    // Just inside both limits: a share of 0.61, and a hit exactly 3 seconds old. The named cause
    // is not smite, so the true flag is ignored.
    hit('red', 6100, 97);
    hit('blue', 3900, 100);
    expect(fallToBlue(100, 's_ignite', true)).toMatchObject({ verdict: 'steal', isSmiteSteal: false });
  });

  it('is unknown without a killer', () => {
    hit('red', 900, 99);
    // A killer id alone is not enough; without a team nobody can be the opponent, though the
    // damage is still reported.
    const evidence = tracker.resolveKill({ ...DRAGON, killerTeam: null, killerId: 3, timeSec: 100 });
    expect(evidence).toMatchObject({ verdict: 'unknown_fall', redEffectiveDamage: 900, isContested: false });
  });
});

describe('damage', () => {
  it('counts up to the health that was left, and only hits that landed', () => {
    // Of 5000 damage only the remaining 1200 count. The blocked, non-numeric and negative hits add
    // nothing.
    hit('blue', 5000, 10, { preHp: 1200 });
    hit('blue', 300, 10, { isBlocked: true });
    hit('blue', Number.NaN, 10);
    hit('blue', -5, 10);
    expect(fallToBlue(10).blueEffectiveDamage).toBe(1200);
  });

  it('is forgotten when the monster resets or heals', () => {
    // The hit leaves 5940 health. Seeing 5950 of 6000 next is a rise to above 98.5 percent, which
    // counts as healed.
    hit('red', 60, 10, { preHp: 6000 });
    tracker.observeUnitState(5, 'dragon', 5950, 6000, false);
    expect(tracker.getOrCreate(5, 'dragon')).toMatchObject({ resetEpoch: 1, redEffectiveDamage: 0 });

    hit('red', 3000, 20, { preHp: 5950 });
    // Resetting stays true for both observations, but only the change to it wipes the tally, so
    // the epoch goes from 1 to 2 and not to 3.
    for (const hp of [2950, 3100]) tracker.observeUnitState(5, 'dragon', hp, 6000, true);
    expect(fallToBlue(21)).toMatchObject({ resetEpoch: 2, verdict: 'secure', spawnBatch: 1 });
    // The previous fall removed the state, so the same unit id now counts as the second dragon.
    hit('red', 1, 30);
    expect(fallToBlue(30).spawnBatch).toBe(2);
  });
});

it('fits its verdict into one byte', () => {
  hit('red', 9000, 99);
  // Only red dealt damage, so its share is 1, and blue took the monster one second later.
  const steal = fallToBlue(100);
  expect(encodeObjectiveEvidence(steal)).toBe(48);
  expect(decodeObjectiveEvidence(48, true)).toMatchObject({ verdict: 'steal', isSmiteDuel: false });
  // With false as the second argument the same byte is not read as a verdict.
  expect(decodeObjectiveEvidence(48, false)).toMatchObject({ verdict: 'unknown_fall', isContested: false });
  expect(decodeObjectiveEvidence(0, true).verdict).toBe('secure');
});

it('puts place and verdict, in which a neutral servant counts for its owner, on the event of a match before anybody reads it', () => {
  const match = scenario();
  const { world } = match;
  const blue = match.hero('blue', { x: 2000, y: 2000 });
  const red = match.hero('red', { x: 2100, y: 2000 });
  const monster = match.place('monster', 'neutral', { x: 2050, y: 2100, base: { hp: 5000 } });
  // Without both values the monster would not be tracked and its damage would be ignored.
  Object.assign(monster.monsterData!, { isEpic: true, monsterType: 'baron' });
  const hurt = (source: typeof blue, amount: number) =>
    world.dealDamage({ source, target: monster, amount, damageType: 'true' });
  const servant = match.place('minion', 'neutral', { x: 2100, y: 2100 });
  // The servant's 1000 damage goes to red through its owner, making 4000 of 4500, or about 0.89.
  servant.ownerId = red.id;
  hurt(red, 3000);
  hurt(servant, 1000);
  hurt(blue, 500);
  world.events.emit({
    type: 'ObjectiveKill',
    tick: 0,
    timeSec: 0,
    objectiveType: 'baron',
    killerId: blue.id,
    killerTeam: 'blue',
    objectiveUnitId: monster.id,
  });
  // No test code calls the tracker here, so the fields must have been added by the world.
  const fall = world.drainEvents().find((event) => event.type === 'ObjectiveKill');
  expect(fall).toMatchObject({
    objectivePosition: { x: 2050, y: 2100 },
    objectiveEvidence: { verdict: 'steal', redEffectiveDamage: 4000, blueEffectiveDamage: 500 },
  });
});
