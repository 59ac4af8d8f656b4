/*
 * Each test stages a match with TeamScenario, asks the team for a decision, and reads the
 * resulting plan or the order of a single role. The commander of a scenario keeps its plan, locks
 * and counters between decisions, so a second decision in a test depends on the first, and the
 * order of the calls matters. Changes to the world take effect at the next decision. Where a test
 * checks candidateOrder, it means the choice before commitOrder may hold an older order;
 * primaryOrder is what the team really does.
 */
import { describe, expect, it } from 'vitest';
import { MACRO_ORDERS } from '#core/bots/policy/macro-orders';
import { NeuralPolicy } from '#core/bots/policy/neural-policy';
import { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { TeamScenario } from '#core/testing/team-scenario';

/**
 * From MIDDLE, both pits are about 3900 to 4000 units away. At the nominal 385 units per second
 * that is a walk of roughly 10 seconds, just under the 11.5 seconds after which the contest rules
 * call an arrival too late.
 */
const MIDDLE = { x: 7435, y: 7435 };
const DRAGON = { x: 9900, y: 4400 };
const BARON = { x: 4900, y: 10500 };

function heroesOf(team: Record<string, Unit>): Unit[] {
  return Object.values(team);
}

describe('a dragon', () => {
  it('is attacked with more heroes', () => {
    const team = new TeamScenario({ at: MIDDLE });
    // contestDragon adds 10 points per hero of lead and 15 for a dead enemy jungler. Either fact
    // also cancels the deduction for rushing an untouched dragon.
    team.kill(team.red.jungle, team.red.bot);
    expect(team.decide().primaryOrder).toBe('CONTEST_DRAGON');
    expect(team.orderOf('jungle')).toMatchObject({ order: 'CONTEST_DRAGON', lane: 'bot' });
  });

  it('is given up with fewer heroes, for a turret on the other side', () => {
    const team = new TeamScenario({ at: MIDDLE });
    // Three against five is a lead of -2. mayContestDragon refuses that unless the dragon brings a
    // soul or is an elder, or a Smite could steal it at very low health.
    team.kill(team.blue.jungle, team.blue.bot);
    team.gather(heroesOf(team.red), DRAGON);
    // While the rift pioneer is alive, the team would prefer it to a turret.
    team.kill(team.match.world.units.find(({ monsterData }) => monsterData?.monsterType === 'pioneer')!);
    // The camp has its own set of living monsters, so it is emptied as well to make the pit count
    // as vacant.
    team.match.world.jungle.camps.get('pit_baron')!.aliveIds.clear();
    const { primaryOrder } = team.decide();
    expect(primaryOrder).toBe('CROSS_MAP_TRADE');
    const outer = team.structure('red', 'top', 'T1');
    expect(team.orderOf('mid')).toMatchObject({ lane: 'top', targetStructureId: outer.id });
  });

  it('is taken in exchange for a baron that cannot be saved', () => {
    const team = new TeamScenario({ atSec: 1300, at: MIDDLE });
    team.kill(team.blue.jungle, team.blue.top);
    team.gather(heroesOf(team.red), BARON);
    const baron = team.match.world.units.find(({ monsterData }) => monsterData?.monsterType === 'baron')!;
    // At 60% health the baron is far above the 20% below which mayContestBaron lets a team that is
    // two heroes short try a steal with Smite.
    baron.hp *= 0.6;
    expect(team.decide().primaryOrder).toBe('CONTEST_DRAGON');
  });
});

describe('a march to an epic monster', () => {
  // Empties a pit and sets its next spawn relative to the current match time: 20 seconds at 280
  // gives a spawn at 300. The scenario must therefore exist and have its time before this is
  // called.
  const spawning = (pit: string, inSec: number, team: TeamScenario) => {
    const { world } = team.match;
    Object.assign(world.jungle.camps.get(pit)!, { aliveIds: new Set(), respawnAt: world.timeSec + inSec });
  };

  it('begins before it spawns, unless the team is too weak for it', () => {
    const team = new TeamScenario({ atSec: 280 });
    spawning('pit_dragon', 20, team);
    expect(team.decide().candidateOrder).toBe('PREPARE_DRAGON');
    // Level 4 is below the average of 5 that isTooEarlyForDragon demands before 360 seconds. Both
    // teams are lowered, so neither gains a lead in levels.
    for (const hero of [...heroesOf(team.blue), ...heroesOf(team.red)]) hero.level = 4;
    expect(team.decide().candidateOrder).toBe('LANING');
  });

  // Each row holds the end of the title, the match time, and the expected orders for top, bot and
  // support in that sequence.
  it.each([
    ['begins without the bottom lane', 470, ['PREPARE_BARON', 'LANING', 'LANING']],
    [
      'ends with a fight for it, also with a wave at home',
      490,
      ['CONTEST_HERALD', 'LANING', 'CONTEST_HERALD'],
    ],
  ])('for the rift pioneer %s', (_, atSec, orders) => {
    const team = new TeamScenario({ atSec, at: { x: BARON.x, y: BARON.y - 600 } });
    spawning('pit_dragon', 200, team);
    // At 470 the pit is emptied and spawns at 480. At 490 it stays as the scenario built it,
    // because the second row needs a living monster to fight for.
    if (atSec < 480) spawning('pit_baron', 10, team);
    team.wave('red', 'top', { x: 1500, y: 12500 });
    // Without the enemy jungler, mayContestHerald is content with two living allies instead of
    // three, and the deduction for an early, untouched monster no longer applies.
    team.kill(team.red.jungle);
    team.decide();
    expect((['top', 'bot', 'support'] as const).map((role) => team.orderOf(role).order)).toEqual(orders);
  });
});

describe('the siege', () => {
  it('continues where the base is open, and ends the game there with more heroes', () => {
    const team = new TeamScenario({ atSec: 1000, at: MIDDLE });
    expect(team.decide().pushLane).toBe('mid');
    const lost = (['T1', 'T2', 'T3', 'inhibitor'] as const).map((tier) => team.structure('red', 'bot', tier));
    // The flags are set directly, so the inhibitor behind the turrets has to be made selectable by
    // hand below.
    for (const turret of lost.slice(0, 3)) turret.alive = false;
    const inhibitor = lost[3]!;
    inhibitor.selectable = true;
    expect(team.decide().pushLane).toBe('bot');

    inhibitor.alive = false;
    // Two dead enemies give the lead in heroes that ending the game requires. BACKDOOR is among
    // the orders that break through a lock, so it could not be held back by the earlier decision.
    team.kill(team.red.top, team.red.mid);
    const { primaryOrder, primaryAnchor } = team.decide();
    const { x, y } = team.match.world.map.nexus.red;
    expect(primaryOrder).toBe('BACKDOOR');
    expect(Math.hypot(primaryAnchor.x - x, primaryAnchor.y - y)).toBeLessThan(10);
  });

  it('fetches the next wave, but nobody leaves a player who calls for a turret', () => {
    const team = new TeamScenario({ atSec: 1000, at: MIDDLE });
    const { x, y } = team.structure('red', 'mid', 'T1');
    // The expiry lies far beyond the match time, so the buff lasts for the whole test. The cast is
    // needed because just two fields of a buff are given.
    team.blue.top.buffs.push({ key: 'buff_baron', expireAt: 9999 } as Unit['buffs'][number]);
    team.decide();
    expect(team.orderOf('support')).toMatchObject({ order: 'GROUP_FIGHT', fetchesWave: true });
    const call = { pingType: 7, intent: 'siege', targetId: 0, issuerUnitId: 0 } as const;
    team.map.blackboard.humanPing = { ...call, x, y, createdAt: 1000, expiresAt: 1010 };
    team.decide();
    expect(team.orderOf('support')).toMatchObject({ order: 'GROUP_FIGHT', urgency: 0.9 });
    // The field has to be absent, not false, once the player's call keeps the support with the
    // group.
    expect(team.orderOf('support').fetchesWave).toBeUndefined();
  });

  it('ends when the own base is in danger', () => {
    const team = new TeamScenario({ at: MIDDLE });
    const { x, y } = team.structure('blue', 'mid', 'inhibitor');
    // The two enemies stand about 850 units from the inhibitor, diagonally in front of it.
    team.gather([team.red.top, team.red.mid], { x: x + 600, y: y + 600 });
    expect(team.decide().primaryOrder).toBe('DEFEND_BASE');
    expect(team.orderOf('support')).toMatchObject({ order: 'DEFEND_BASE', urgency: 1 });
  });
});

describe('a wave at an unguarded turret', () => {
  // Builds a new scenario per call, because decisions leave state in the commander. The wave is
  // 1500 units beyond the turret, and the top laner is about 2570 units from it on the other side,
  // near enough to be the natural defender.
  function threatened(): TeamScenario {
    const team = new TeamScenario({ atSec: 400, at: MIDDLE });
    const turret = team.structure('blue', 'top', 'T1');
    team.wave('red', 'top', { x: 1000, y: turret.y + 1500 });
    team.gather([team.blue.top], { x: turret.x + 600, y: turret.y - 2500 });
    return team;
  }

  it('gets one defender, who stays with it', () => {
    const team = threatened();
    // Six decisions half a second apart would reveal a defender who is swapped, doubled or dropped
    // from one decision to the next.
    for (let i = 0; i < 6; i++) {
      const assignments = [...team.decide().memberAssignments.values()];
      expect(assignments.filter(({ order }) => order === 'CATCH_WAVE')).toHaveLength(1);
      expect(team.orderOf('top')).toMatchObject({ lane: 'top', taskRole: 'defender' });
      team.wait(0.5);
    }
  });

  it('is not assigned to players, and the team is informed if nobody can come', () => {
    const team = threatened();
    const telemetry = new AiTelemetry();
    telemetry.setEnabled(true);
    // With the whole team listed as people, there is no bot left to send. The top laner keeps a
    // plain lane order, and the log tells that the turret stays unattended.
    team.decide({ telemetry, humanAllyIds: new Set(heroesOf(team.blue).map(({ id }) => id)) });
    expect(team.orderOf('top').order).toBe('LANING');
    expect(telemetry.getLogs().map(({ message }) => message)).toContain('unattended_tower_unreachable_top');
  });
});

it('approaches an open nexus on a lane that the map has', () => {
  const team = new TeamScenario({ modeId: 'classic_3v3', atSec: 900 });
  const { top, bot } = team.match.world.map.lanes;
  // Leaves red with nothing but its nexus, open to attack, so no turret can decide the lane. The
  // choice then depends on the waves: blue's is one point short of the end of top, red's is one
  // point after the start of bot.
  for (const structure of team.match.world.allStructures) {
    if (structure.team === 'red')
      Object.assign(structure, { alive: structure.kind === 'nexus', selectable: true });
  }
  team.wave('blue', 'top', top[top.length - 2]!);
  team.wave('red', 'bot', bot[1]!);
  expect(team.decide().pushLane).toBe('top');
});

it('sends a guard home in time before a wave reaches the open nexus of a small team', () => {
  const team = new TeamScenario({ modeId: 'classic_3v3', atSec: 900, at: { x: 9000, y: 9000 } });
  // Inside the callback, `team` is the side of the structure and hides the scenario of the same
  // name.
  const nexus = team.match.world.allStructures.find(({ kind, team }) => kind === 'nexus' && team === 'blue')!;
  const [wave] = team.match.world.map.lanes.top.slice(4);
  team.wave('red', 'top', wave!, 8, 'super');
  const countGuards = (isOpen: boolean) => {
    nexus.selectable = isOpen;
    const assignments = [...team.decide().memberAssignments.values()];
    return assignments.filter(({ order }) => order === 'DEFEND_BASE').length;
  };
  // The array is evaluated from left to right, so the closed nexus is tried first. No time passes
  // between the two decisions; the open nexus is the one difference that can bring the guard home.
  expect([countGuards(false), countGuards(true)]).toEqual([0, 1]);
});

describe('an order', () => {
  it('is kept while nothing happens, even if a weak team is undecided', () => {
    for (const tier of ['novice', 'normal', 'hard', 'nightmare'] as const) {
      const team = new TeamScenario({ atSec: 600, at: MIDDLE, tier });
      // 240 steps of half a second make two minutes per tier. In that time noteSwitch may count at
      // most 11 switches and no return to an earlier order without a result. The second argument
      // of expect names the tier if a check fails.
      for (let i = 0; i < 240; i++) {
        team.decide();
        team.wait(0.5);
      }
      expect(team.commander.unproductiveOscillations, tier).toBe(0);
      expect(team.commander.exactOrderSwitches, tier).toBeLessThan(12);
    }
  });

  it.each(['classic_5v5', 'classic_3v3'])(
    'to farm is not given up early on, also on the map of %s',
    (modeId) => {
      expect(new TeamScenario({ modeId, atSec: 180 }).decide().primaryOrder).toBe('LANING');
    },
  );

  it('is kept for some seconds, unless another one is urgent', () => {
    const team = new TeamScenario({ atSec: 600, at: MIDDLE });
    // Both pits stay empty until 900, five minutes away, so no order about an epic monster
    // competes with the two under test.
    for (const pit of ['pit_dragon', 'pit_baron']) {
      Object.assign(team.match.world.jungle.camps.get(pit)!, { aliveIds: new Set(), respawnAt: 900 });
    }
    // This first decision is adopted without a lock. Only the switch to GROUP_FIGHT five seconds
    // later starts one, which lasts 5.5 to 8.5 seconds.
    team.decide();
    team.blue.top.buffs.push({ key: 'buff_baron', expireAt: 9999 } as Unit['buffs'][number]);
    team.wait(5);
    expect(team.decide().primaryOrder).toBe('GROUP_FIGHT');
    // The reason for the fight is gone and the rules want LANING, but that order does not break
    // through a lock, so the fight is held.
    team.blue.top.buffs.length = 0;
    const held = team.decide();
    expect(held).toMatchObject({
      primaryOrder: 'GROUP_FIGHT',
      candidateOrder: 'LANING',
      hysteresisHeld: true,
    });
    expect(held.holdReason).toMatch(/^hold_GROUP_FIGHT_until_\d+\.\d$/);
    // Nine seconds exceed the longest possible lock of 8.5, so the next decision is free.
    team.wait(9);
    expect(team.decide().primaryOrder).toBe('LANING');
  });
});

describe('people and coaches', () => {
  it('are followed for a limited time', () => {
    const team = new TeamScenario({ atSec: 1300, at: MIDDLE });
    const { blackboard } = team.map;
    const ping = { pingType: 1, x: 0, y: 0, targetId: 0, issuerUnitId: 1, createdAt: 1300 };
    blackboard.humanPing = { ...ping, intent: 'objective_baron', expiresAt: 1310 };
    team.kill(team.blue.top);
    // One hero down, contestBaron would start from 76 - 12 = 64 points. The exact value of 130
    // shows that the ping sets the worth of the order, not the usual scoring.
    expect(team.decide()).toMatchObject({
      primaryOrder: 'CONTEST_BARON',
      chosenEv: 130,
      bossTurnOnEnemy: false,
    });
    team.wait(10);
    expect(team.decide().candidateOrder).not.toBe('CONTEST_BARON');
  });

  it('lend the commander their name for a ping only when no bot is alive', () => {
    // Returns the position of the ping's sender in the blue team, or -1 if it is nobody there. The
    // support is dead: with people on top and jungle, the first living bot is mid at 2; with four
    // people, no living bot remains and the top player at 0 is used.
    const speakerAmong = (...people: SeatRole[]) => {
      const team = new TeamScenario({ at: MIDDLE });
      team.kill(team.red.jungle, team.red.bot, team.blue.support);
      team.decide({ humanAllyIds: new Set(people.map((role) => team.blue[role].id)) });
      const ping = team.match.world.drainEvents().find(({ type }) => type === 'Ping');
      return Object.values(team.blue).findIndex(({ id }) => id === (ping as { senderId?: number }).senderId);
    };
    expect(speakerAmong('top', 'jungle')).toBe(2);
    expect(speakerAmong('top', 'jungle', 'mid', 'bot')).toBe(0);
  });

  it('cannot force an order with an invalid number', () => {
    const team = new TeamScenario({ at: MIDDLE });
    const plain = team.decide();
    // The directive names the order that wins anyway, so the difference in chosenEv is the bonus
    // of the directive alone.
    const directive = { primaryOrder: plain.candidateOrder!, expiresAtSec: 9999 };
    const gain = (aggression: number) =>
      team.decide({ externalDirective: { ...directive, aggression } }).chosenEv - team.decide().chosenEv;
    // A huge aggression ends at a bonus of 22, so it is capped. NaN yields 16 instead of spreading
    // into the score, where it would make comparisons between orders meaningless.
    expect(gain(1e9)).toBeCloseTo(22);
    expect(gain(Number.NaN)).toBeCloseTo(16);
  });
});

it('follows a network only where the rules rate orders almost equally', () => {
  // Replaces the network's inference by fixed output in which LANING alone stands out by the given
  // logit. Policy and team are new for each call, so the override count starts from zero.
  const decide = (policyMode: string, logit: number) => {
    const policy = new NeuralPolicy();
    policy.macroOut.active = true;
    policy.macroOut.orderLogits.fill(0);
    policy.macroOut.orderLogits[MACRO_ORDERS.indexOf('LANING')] = logit;
    policy.inferMacro = () => policy.macroOut;
    const team = new TeamScenario({ atSec: 600, at: MIDDLE });
    team.kill(team.red.jungle);
    const plan = team.decide({ policyMode, neuralPolicy: policy });
    return [plan.candidateOrder, plan.neuralOverrideCount];
  };
  const [byRules] = decide('off', 0);
  expect(byRules).not.toBe('LANING');
  expect(decide('neural', 0.6)).toEqual([byRules, 0]);
  expect(decide('neural', 100)).toEqual(['LANING', 1]);
  // In shadow mode the rules keep the decision, yet a disagreement of the network is counted. With
  // the mode off, the same logit changes neither the order nor the count.
  expect(decide('shadow', 100)).toEqual([byRules, 1]);
  expect(decide('off', 100)).toEqual([byRules, 0]);
});

describe('the features of the moment', () => {
  it('know the health of a monster only while it is seen', () => {
    const team = new TeamScenario({ fog: true });
    const { world } = team.match;
    const dragon = world.units.find(({ monsterData }) => monsterData?.monsterType === 'dragon')!;
    // The feature array is filled during a decision, so one has to be made before slot 43 is read.
    const dragonHealth = () => {
      team.decide();
      return team.commander.macroFeatScratch[43];
    };
    expect(dragonHealth()).toBe(1);
    dragon.hp = 0.5 * dragon.stats.maxHp;
    team.gather([team.blue.top], dragon);
    expect(dragonHealth()).toBeCloseTo(0.5);
    team.gather([team.blue.top], world.map.fountain.blue);
    team.wait(5);
    // Once the dragon is out of sight, the slot returns to 1 and does not keep the 0.5 seen last.
    expect(dragonHealth()).toBe(1);
  });

  it('contain the time until the baron, and limit extreme values', () => {
    const team = new TeamScenario({ atSec: 1000 });
    // Returns the commander's own array, which the next decision overwrites, so values are picked
    // out at once. Each call makes another decision.
    const features = () => {
      team.decide();
      return team.commander.macroFeatScratch;
    };
    expect([features()[16], features()[34]]).toEqual([0, 0]);
    team.wait(1155 - team.match.world.timeSec);
    expect([features()[16], features()[34]]).toEqual([0.5, 1]);
    // This much gold for a single enemy drives the slot to its lower limit of -1.5; the sign is
    // negative because the enemy is ahead.
    team.red.mid.totalGoldEarned = 20000;
    expect(features()[2]).toBe(-1.5);
    // With nobody alive, averages over the team would divide by zero. The slots must still hold
    // plain numbers.
    team.kill(...heroesOf(team.blue));
    expect([5, 7, 8, 31].map((slot) => features()[slot])).toEqual([0, -1, 0, 0]);
  });
});
