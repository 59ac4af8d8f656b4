/*
 * Decides the team's order for one turn in two stages. Fixed rules come first, and a hit there
 * ends the decision without creating an OrderScoring, so neither the network nor the noise has a
 * say. Otherwise the rules propose candidates to a new OrderScoring, whose winner may still be
 * marked as bait.
 */
import type { CommanderTurn, OrderChoice } from '#core/bots/command/commander-turn';
import { defensePoint } from '#core/bots/command/situation/base-threats';
import { proposeOrders } from '#core/bots/command/team-order/order-rules';
import { OrderScoring } from '#core/bots/command/team-order/order-scoring';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { Vec2 } from '#core/model/basics';

/** Returns the forced order if the situation requires one, otherwise the one with the best score. */
export function chooseOrder(turn: CommanderTurn): OrderChoice {
  const forced = forceOrder(turn);
  if (forced) return forced;
  const scoring = new OrderScoring(turn);
  proposeOrders(scoring);
  const choice = scoring.finish();
  // A bait flag set by the rules is kept. The coach's trap flag applies to any order that won,
  // while the network's wish counts only for great monsters.
  choice.bait ||= isBaitWise(choice.order, scoring) || scoring.directive?.bossBaitTrap === true;
  return choice;
}

/**
 * The sequence is the priority: zone, base defence, ending the game, then human requests. A
 * request for the baron therefore cannot pull the team away from a base that needs full defence.
 */
function forceOrder({ world, situation: s }: CommanderTurn): OrderChoice | undefined {
  const { royaleZone } = world;
  if (royaleZone) return choiceOf('GROUP_FIGHT', { x: royaleZone.centerX, y: royaleZone.centerY }, 150);
  if (s.threatenedStructure && s.fullDefense) {
    return choiceOf('DEFEND_BASE', defensePoint(world.map, s.threatenedStructure), 140);
  }
  if (s.enemyNexus && canEndGame(s))
    return choiceOf('BACKDOOR', { x: s.enemyNexus.x, y: s.enemyNexus.y }, 135);
  if (s.humanAsksBaron) return choiceOf(s.baronUp ? 'CONTEST_BARON' : 'PREPARE_BARON', s.baronAnchor, 130);
  if (s.humanAsksDragon)
    return choiceOf(s.dragonUp ? 'CONTEST_DRAGON' : 'PREPARE_DRAGON', s.dragonAnchor, 130);
  return s.humanAsksHerald ? choiceOf('CONTEST_HERALD', s.baronAnchor, 130) : undefined;
}

function canEndGame(s: CommanderTurn['situation']): boolean {
  if (s.aceWindow) return true;
  // A fallen inhibitor alone is not enough; it also takes a lead of two living heroes.
  const isBaseOpen = s.enemyNexusExposed || (s.enemyInhibDownLanes.size > 0 && s.aliveLead >= 2);
  // The minimum shrinks with the roster, so a team of one can still finish the game alone.
  if (!isBaseOpen || s.allyAlive < Math.min(2, s.rosterSize)) return false;
  // At an even count without the buff, three living allies are needed: with an exposed nexus, 3
  // against 3 goes in, 2 against 2 does not.
  return s.aliveLead >= 1 || s.ownBuffed || (s.allyAlive >= Math.min(3, s.rosterSize) && s.aliveLead >= 0);
}

function choiceOf(order: MacroOrder, anchor: Vec2, value: number): OrderChoice {
  const flags = { turn: false, bait: false, pullOff: false };
  // The mask stays 0 because no candidates were scored, and the lane is only the default filler.
  return { order, anchor, value, tradeLane: 'top', ...flags, availableMask: 0 };
}

/** Whether the network prefers to ambush the enemy at an epic monster rather than kill it. */
function isBaitWise(order: MacroOrder, { policy, turn }: OrderScoring): boolean {
  const { situation: s } = turn;
  const isGreat = order === 'CONTEST_BARON' || (order === 'CONTEST_DRAGON' && (s.soulPoint || s.elderAlive));
  // The check for a missing policy must come before the read of baitProb, as the policy is
  // undefined when the network is off or inactive.
  return (
    policy !== undefined &&
    isGreat &&
    !s.enemyJunglerDead &&
    s.allyAlive >= 4 &&
    s.enemyAlive >= 4 &&
    s.teamScore >= -0.08 &&
    policy.baitProb > 0.88 &&
    s.teamSkillElo >= 0.78
  );
}
