/*
 * Feeds hand-made situations to selectBestIntent and compares the chosen intent with the expected
 * one. The helper opens one real turn for a blue bot facing a red hero, and a test then overrides
 * single fields of that turn. Facts that are not read from the turn's own fields, such as hit
 * times, positions and the lock, are written to the units, the bot memory or the seat before
 * choosing. The results hang on sums of base score, weight and habit, so a changed number in the
 * rules can tip a case.
 */
import { expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TradeEvaluation } from '#core/bots/fight/trade';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { selectBestIntent } from '#core/bots/turn/intent-choice';
import { openTurn } from '#core/bots/turn/opening';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { botScenario } from '#core/testing/bot-scenario';

const EVEN: TradeEvaluation = {
  myBurstDmg: 300,
  targetEffectiveHp: 900,
  canSoloKill: false,
  enemyThreatDmg: 300,
  minionCounterDmg: 0,
  tradeAdvantage: 0,
  safeToEngage: true,
  shouldAllIn: false,
};
/**
 * In weighFight this adds 20 * 0.5 = 10 for the advantage and 32 for the all-in.
 */
const WON: TradeEvaluation = { ...EVEN, tradeAdvantage: 0.5, shouldAllIn: true };
const LOST: TradeEvaluation = { ...EVEN, tradeAdvantage: -0.6, safeToEngage: false };
/**
 * OBJECTIVE_CONTEST needs an assignment besides the order. For a mid laner the anchor is not
 * weighed, so it scores a plain 74.
 */
const DRAGON = { order: 'CONTEST_DRAGON', lane: 'mid', anchor: { x: 9838, y: 4346 }, urgency: 1 } as const;

/**
 * The anchor must be more than 3000 from the bot. Only then does WAVE_CONTROL drop from 56 to 36,
 * below the 45 of ADVANCE_MACRO.
 */
const FAR_DEFENCE = { order: 'DEFEND_BASE', lane: 'top', anchor: { x: 1000, y: 9000 }, urgency: 1 } as const;

/** A bot on the real map, and a function that returns its intent in a modified situation. */
function chooser(role: SeatRole = 'mid') {
  const match = botScenario({ map: 'real' });
  const bot = match.bot('blue', { role });
  const foe = match.hero('red', { x: 3300, y: 3000 });
  const { tier } = match.context(bot);
  const turn = openTurn(match.world, match.seat(bot), bot, tier)!;
  // The changes are spread last, so a test can replace even the order. Choosing does not write to
  // the seat, so repeated calls do not lock each other.
  const choose = (changes: Partial<BrainTurn>) => selectBestIntent({ ...turn, order: 'LANING', ...changes });
  return { match, foe, seat: match.seat(bot), choose };
}

// The changes are functions because the foe does not exist until the test body has built its
// scenario.
it.each<[string, BotIntent, (foe: Unit) => Partial<BrainTurn>, SeatRole?]>([
  ['farms while a fight promises nothing', 'WAVE_CONTROL', (foe) => ({ focusTarget: foe, trade: EVEN })],
  ['takes a kill in its lane', 'FIGHT_ENGAGE', (foe) => ({ focusTarget: foe, trade: WON })],
  [
    'does not follow it under a turret',
    'WAVE_CONTROL',
    (foe) => ({ focusTarget: foe, trade: WON, dive: { decision: 'abort' } }),
  ],
  [
    'fights whom it meets with its team',
    'FIGHT_ENGAGE',
    (foe) => ({ order: 'GROUP_FIGHT', focusTarget: foe, trade: EVEN }),
  ],
  [
    'but not a lost fight',
    'ADVANCE_MACRO',
    (foe) => ({ order: 'GROUP_FIGHT', focusTarget: foe, trade: LOST }),
  ],
  ['attacks what is safe to hit', 'SIEGE_TOWER', (foe) => ({ siegeStructure: foe, isSiegeSafe: true })],
  ['clears its camps', 'JUNGLE_CLEAR', () => ({}), 'jungle'],
  [
    'leaves them when the base is in danger',
    'ADVANCE_MACRO',
    () => ({ order: 'DEFEND_BASE', assignment: FAR_DEFENCE }),
    'jungle',
  ],
  ['fights for the dragon', 'OBJECTIVE_CONTEST', () => ({ order: 'CONTEST_DRAGON', assignment: DRAGON })],
])('%s', (_, expected, changes, role) => {
  const { foe, choose } = chooser(role);
  expect(choose(changes(foe))).toBe(expected);
});

it('strikes together with its partner on the lane', () => {
  const { match, foe, choose } = chooser('support');
  const partner = match.hero('blue', { x: 3100, y: 3200 });
  const bot = match.world.getUnit(match.world.ai.seatList[0]!.unitId)!;
  match.context(bot);
  const trade = { ...EVEN, tradeAdvantage: 0.1 };
  // Without the partner the laning penalty leaves 34 + 2 + 22 - 40 = 18, below the 52 for the
  // wave. Fresh hits by the partner and on the foe lift the penalty, which makes 58.
  const chosen = [-99, 0].map((struckAt) => {
    partner.lastHeroDamageDealtAt = struckAt;
    foe.lastHeroDamageTakenAt = struckAt;
    return choose({ focusTarget: foe, trade, stance: 'press' });
  });
  expect(chosen).toEqual(['WAVE_CONTROL', 'FIGHT_ENGAGE']);
});

it("turns from a turret to whoever keeps striking it, but not as a beginners' bot", () => {
  const chosen = ['novice', 'hard'].map((id) => {
    const match = botScenario({ map: 'real', atSec: 700 });
    const bot = match.bot('blue', { tier: id });
    const foe = match.hero('red', { x: 3300, y: 3000 });
    const turn = openTurn(match.world, match.seat(bot), bot, match.context(bot).tier)!;
    // Five seconds of being struck exceeds the patience of 10 * mistakeRate only for a rate below
    // 0.5. The answer then raises the fight from 38 + 6 to 38 + 26 = 64, above the 58 for the
    // wave.
    botMemory(bot)._leftAloneAt = match.world.timeSec - 5;
    return selectBestIntent({ ...turn, order: 'SPLIT_PUSH', focusTarget: foe, trade: EVEN });
  });
  expect(chosen).toEqual(['WAVE_CONTROL', 'FIGHT_ENGAGE']);
});

it('passes enemies on its way to the nexus, but fights those who hold it up there', () => {
  const { match, foe, choose } = chooser();
  const bot = match.world.getUnit(match.world.ai.seatList[0]!.unitId)!;
  const nexus = match.world.map.nexus.red;
  // The two distances lie on either side of the 3000 radius. Inside it the base scores of
  // GROUP_FIGHT apply, so the fight gets 54 + 6 = 60 against 50 for walking on.
  const chosen = [5000, 1500].map((away) => {
    Object.assign(bot, { x: nexus.x - away, y: nexus.y });
    return choose({ order: 'BACKDOOR', focusTarget: foe, trade: EVEN });
  });
  expect(chosen).toEqual(['ADVANCE_MACRO', 'FIGHT_ENGAGE']);
});

it('keeps a locked intent against all but a fight, and while it has what it needs', () => {
  const { foe, seat, choose } = chooser();
  const siege = { siegeStructure: foe, isSiegeSafe: true };
  seat.currentIntent = 'WAVE_CONTROL';
  seat.intentLockedUntil = 5;
  expect(choose({ ...siege, now: 4.9 })).toBe('WAVE_CONTROL');
  // The lock ends at exactly 5. Both intents then have 56, the wave through its habit bonus of 4,
  // and the siege wins the tie because its rule comes first.
  expect(choose({ ...siege, now: 5 })).toBe('SIEGE_TOWER');
  expect(choose({ now: 4.9, focusTarget: foe, trade: WON })).toBe('FIGHT_ENGAGE');
  seat.currentIntent = 'SIEGE_TOWER';
  // An unsafe siege has no score at all, so the lock does not hold it.
  expect(choose({ ...siege, isSiegeSafe: false, now: 4.9 })).toBe('WAVE_CONTROL');
});
