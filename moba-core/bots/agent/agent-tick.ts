/*
 * Runs one tick of the bots in two passes over the seats, with the team plans in between. The
 * first pass settles who controls each seat and which teams have a bot. Those teams are then
 * refreshed if they are due, so a seat that decides in the same tick already works with the new
 * plan. In the second pass, a bot may run its whole brain on its own slot, and on other ticks it
 * can only dodge a missile or release a last hit.
 */
import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { stepFastLastHitRelease, stepFastMissileDodge } from '#core/bots/agent/fast-turns';
import { ensureSeatResolvedDifficulty } from '#core/bots/agent/seat-profiles';
import { hasSkillshotInFlight, isInDanger, isMissileNear, isZoneNear } from '#core/bots/agent/threat-watch';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { checkTakeover } from '#core/bots/people/human-takeover';
import { syncHumanTeamSynergy } from '#core/bots/people/team-synergy';
import { stepAgentBrain } from '#core/bots/turn/brain-steps';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Ticks between two decisions of a team's commander; the two teams decide on different ticks. */
const TEAM_PERIOD = 15;
/**
 * Remainders of the tick number: blue is due at 15 and 30, red at 7 and 22.
 */
const TEAM_TICK: Readonly<Record<PlayTeam, number>> = { blue: 0, red: 7 };
/** Each seat may decide only on every third tick. */
const SLOTS = 3;

/**
 * Bots with a lower dodgeProb do not look for missiles at all, so a shot neither triggers a fast
 * dodge nor forces a decision.
 */
const LEAST_DODGE_FOR_MISSILES = 0.4;
const LEAST_DODGE_FOR_ZONES = 0.25;
const LEAST_LAST_HIT_RATE = 0.52;
const LAST_HIT_INTENTS: ReadonlySet<string> = new Set(['WAVE_CONTROL', 'CATCH_WAVE', 'SIEGE_TOWER']);

/**
 * One tick of all bots: who controls each seat, the teams' plans, and the seats' decisions. Allocates
 * nothing.
 */
export function stepAgent(agent: BotAgent, world: BotWorld): void {
  const { seatList } = agent;
  if (seatList.length === 0) return;
  let hasBlueBot = false;
  let hasRedBot = false;
  for (let i = 0; i < seatList.length; i++) {
    const seat = seatList[i]!;
    if (seat.controller === 'HUMAN' && !seat.externalTakeoverManagement) checkTakeover(world, seat);
    // Asked again, because the check above may have changed the controller. A seat that is taken
    // over then plays from this tick on.
    if (seat.controller === 'HUMAN') continue;
    if (seat.team === 'blue') hasBlueBot = true;
    else hasRedBot = true;
  }
  if (hasBlueBot) refreshTeam(agent, world, 'blue');
  if (hasRedBot) refreshTeam(agent, world, 'red');
  if (!hasBlueBot && !hasRedBot) return;

  // Seats 0, 3 and 6 share the ticks that are divisible by three, which spreads the costly
  // decisions over time.
  const slot = world.tick % SLOTS;
  // Asked once for all seats. Without a shot in flight, no seat has to search for missiles near
  // it.
  const isShotInFlight = hasSkillshotInFlight(world);
  for (let i = 0; i < seatList.length; i++) {
    const seat = seatList[i]!;
    if (seat.controller === 'HUMAN') continue;
    const hero = world.getUnit(seat.unitId);
    if (hero) stepSeat(world, seat, hero, seat.seatIndex % SLOTS === slot, isShotInFlight);
  }
}

/**
 * Updates the team's knowledge, its human players and its plan. The order matters, because each step uses
 * the previous ones.
 */
function refreshTeam(agent: BotAgent, world: BotWorld, team: PlayTeam): void {
  const commander = agent.commanders[team];
  // As long as updatedAt is negative, the team is refreshed on any tick, so its bots need not wait
  // for a first plan.
  if (world.tick % TEAM_PERIOD !== TEAM_TICK[team] && commander.getPlan().updatedAt >= 0) return;
  const tacticalMap = agent.tacticalMaps[team];
  tacticalMap.update(world, agent.collectTeamFogMemories(team));
  syncHumanTeamSynergy(world, team);
  commander.update(world, agent.roleByUnitId, {
    tacticalMap,
    avgTier: agent.computeTeamAverageTier(team),
    telemetry: agent.telemetry,
    humanAllyIds: agent.getHumanAllyUnitIds(team),
    policyMode: agent.teamPolicyMode[team],
    neuralPolicy: agent.customNeuralRuntime ?? undefined,
    trajectoryRecorder: agent.trajectoryRecorder,
  });
}

function stepSeat(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  isOnSlot: boolean,
  isShotInFlight: boolean,
): void {
  const profile = ensureSeatResolvedDifficulty(seat).params;
  const { dodgeProb, decisionHz } = profile;
  const isShotAt =
    isShotInFlight && dodgeProb >= LEAST_DODGE_FOR_MISSILES && isMissileNear(world, seat, hero);
  if (!isOnSlot) {
    if (isShotAt) stepFastMissileDodge(world, seat, hero, profile);
    else if (isFreeToLastHit(seat, hero, profile)) stepFastLastHitRelease(world, seat, hero, profile);
    return;
  }

  // Counts slots, not ticks, and also those with a forced decision, so an emergency does not shift
  // the pattern of skipped slots.
  seat.decisionCounter++;
  // In these situations even a weak bot may not skip its slot. A combo under way, for example,
  // goes on without gaps.
  const mustDecide =
    !hero.alive ||
    seat.combo.activeKey !== null ||
    isShotAt ||
    (dodgeProb >= LEAST_DODGE_FOR_ZONES &&
      (world.timeSec < botMemory(hero)._dodgeMoveUntil || isZoneNear(world, seat, hero))) ||
    isInDanger(world, seat, hero);
  if (mustDecide || isDecisionDue(decisionHz, seat.decisionCounter)) {
    stepAgentBrain(world, seat, hero, profile);
  }
}

/** Each second has ten possible decision times; weaker bots skip some of them. */
function isDecisionDue(decisionHz: number, counter: number): boolean {
  // One slot in three gives 10 / 3 = 3.33 decisions a second. The next steps give 5, then 6.67,
  // then 8.33 by leaving out every sixth slot, and above 9.2 all ten are used.
  if (decisionHz <= 3.5) return counter % 3 === 0;
  if (decisionHz <= 5.5) return counter % 2 === 0;
  if (decisionHz <= 7.2) return counter % 3 !== 0;
  return decisionHz > 9.2 || counter % 6 !== 0;
}

/**
 * Only for a bot that is busy with minions or a tower and whose attack is ready. A cooldown of up
 * to 0.02 already counts as ready.
 */
function isFreeToLastHit(seat: BotSeat, hero: Unit, { lastHitRate }: BotDifficultyProfile): boolean {
  const { phase, cooldownRemaining } = hero.autoAttack;
  return (
    hero.alive &&
    lastHitRate >= LEAST_LAST_HIT_RATE &&
    seat.role !== 'support' &&
    !seat.retreating &&
    LAST_HIT_INTENTS.has(seat.currentIntent) &&
    phase === 'idle' &&
    cooldownRemaining <= 0.02 &&
    !hero.channelState
  );
}
