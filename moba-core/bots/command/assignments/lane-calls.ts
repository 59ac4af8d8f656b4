/*
 * Turns the team's committed order into a `LaneCalls` record for one decision. `callLanes` first
 * works out the threatened lanes and the favoured side, then asks for opening posts, and finally
 * hands the finished record to `sendTowerDefenders` before returning it. The opening plan and the
 * lane swap's log flag live on the commander and so outlast a single decision, while the rest is
 * computed anew. Results that other bot code may want are also written to the tactical blackboard,
 * if there is one.
 */
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { roleOf } from '#core/bots/command/assignments/member-lanes';
import { sendTowerDefenders } from '#core/bots/command/assignments/tower-defenders';
import type { CommanderTurn, CommittedOrder, LaneCalls } from '#core/bots/command/commander-turn';
import { initOpeningPlan } from '#core/bots/command/opening/opening-plan';
import { buildLv1OpeningAssignments } from '#core/bots/command/opening/opening-posts';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/**
 * Decides which lanes need help, which side of the map the team favours and its opening, and sends
 * defenders to undefended turrets.
 */
export function callLanes(turn: CommanderTurn, committed: CommittedOrder): LaneCalls {
  const { situation: s, tactical, commander } = turn;
  const defenceLanes = findDefenceLanes(turn, committed);
  const strongSide = pickStrongSide(turn);
  if (tactical) tactical.blackboard.strongSide = strongSide;
  // Must run before the next line, because it is what creates `commander.openingPlan`. The plan is
  // not cleared here, so its start buff is still copied after the opening has ended.
  const openingAssignments = callOpening(turn, committed);
  const jgStartBuff = commander.openingPlan?.jgStartBuff;
  if (tactical && jgStartBuff) tactical.blackboard.jgStartBuff = jgStartBuff;

  const { order } = committed;
  // The budget is 2 only with at least two threatened lanes and five living allies; with three
  // threatened lanes but four living allies it stays 1.
  const calls: LaneCalls = {
    assignments: new Map(),
    coveredLanes: new Set(),
    defenceLanes,
    sent: 0,
    budget: defenceLanes.length >= 2 && s.allyAlive >= 5 ? 2 : 1,
    isBossOrder: order === 'CONTEST_DRAGON' || order === 'CONTEST_BARON' || order === 'CONTEST_HERALD',
    isLaneSwapOn: checkLaneSwap(turn, strongSide),
    strongSide,
    ...(openingAssignments && { openingAssignments }),
  };
  sendTowerDefenders(turn, committed, calls);
  return calls;
}

const SMALLEST_DEFENCE_WAVE = 4;
const DEFENCE_DEPTH = -0.18;

/**
 * Returns an empty list when the team has better things to do than guard lanes, for instance with
 * a lead of two living heroes or while it defends its base.
 */
function findDefenceLanes({ tactical, situation: s }: CommanderTurn, { order }: CommittedOrder): LaneId[] {
  const lanes: LaneId[] = [];
  if (!tactical || s.singleLaneMap || s.tempoSkill < 0.28 || s.ownBuffed || s.aliveLead > 1) return lanes;
  if (order === 'DEFEND_BASE' || order === 'BACKDOOR') return lanes;
  const isPreparing = order === 'PREPARE_DRAGON' || order === 'PREPARE_BARON';
  if (isPreparing && (s.soulPoint || s.elderAlive)) return lanes;
  for (const lane of LANES) {
    const wave = tactical.getWave(lane);
    const isLeftAlone = !wave.hasAllyLanerNear && wave.enemyMinions >= SMALLEST_DEFENCE_WAVE;
    // A threat to an unattended turret is enough by itself. Otherwise the wave must be big, deep
    // and without an allied laner: 4 minions at depth -0.2 count, 3 minions or a depth of -0.1 do
    // not.
    if (wave.unattendedTowerThreat || (isLeftAlone && wave.pushDepth <= DEFENCE_DEPTH)) lanes.push(lane);
  }
  return lanes;
}

const RICHER_BY = 800;

/**
 * The side of the map that the team favours: that of the next epic monster, otherwise that of the stronger
 * laner.
 */
function pickStrongSide(turn: CommanderTurn): 'top' | 'bot' {
  // The checks run from the most to the least important, and the first match wins, so their order
  // matters: a living baron outweighs a living dragon.
  const { situation: s, humanAllyIds } = turn;
  if (s.singleLaneMap) return 'bot';
  // With baron due in 80 seconds and dragon in 100 this gives top; with dragon in 70 it does not,
  // and the dragon check below gives bottom.
  if (s.baronUp || (s.baronEta <= 90 && s.baronEta < s.dragonEta) || (s.heraldUp && !s.dragonUp))
    return 'top';
  if (s.heraldEta <= 55 && !s.dragonUp && !s.soulPoint) return 'top';
  if (s.dragonUp || s.dragonEta <= 75 || s.soulPoint || s.elderAlive) return 'bot';
  const top = firstWithRole(turn, 'top');
  const bot = firstWithRole(turn, 'bot');
  if (!top) return 'bot';
  // A person in the top lane is favoured unless a person plays at the bottom too; then gold
  // decides.
  if (humanAllyIds.has(top.id) && !(bot && humanAllyIds.has(bot.id))) return 'top';
  // With 4000 gold at the bottom, the top laner needs 4800; at 4799 the side stays bottom.
  return bot && top.totalGoldEarned >= bot.totalGoldEarned + RICHER_BY ? 'top' : 'bot';
}

/**
 * Unlike `roleOf`, which falls back to mid, this skips heroes without a recorded role.
 */
function firstWithRole({ situation, roleByUnitId }: CommanderTurn, role: SeatRole): Unit | undefined {
  for (const hero of situation.rosterAllies) if (roleByUnitId.get(hero.id) === role) return hero;
  return undefined;
}

/** The roles that change places in a lane swap. */
const SWAPPED: ReadonlySet<SeatRole> = new Set<SeatRole>(['mid', 'bot', 'support']);

/**
 * After an outer turret in the bottom lane has fallen, the two bottom players are more useful in the
 * middle. People stay where they are, so bots only swap among themselves.
 */
function checkLaneSwap(turn: CommanderTurn, strongSide: 'top' | 'bot'): boolean {
  const { situation: s, now, tactical, commander, telemetry, team } = turn;
  if (s.singleLaneMap || turn.world.map.lanes.mid.length === 0) return false;
  const { humanAllyIds } = turn;
  if (s.rosterAllies.some((ally) => humanAllyIds.has(ally.id) && SWAPPED.has(roleOf(turn, ally))))
    return false;
  const enemyBotT1Down = now >= 300 && !s.enemyBotOuterAlive;
  const isBotQuiet = !tactical?.getWave('bot').unattendedTowerThreat;
  // From 840 seconds time alone suffices. From 600 the own outer turret must have fallen and the
  // lane must be quiet, which it also counts as when there is no tactical map.
  const platesExpiredOrBotFallen = now >= 840 || (now >= 600 && !s.ownBotOuterAlive && isBotQuiet);
  // A team with a skill of 0.5 swaps once the enemy's outer turret is down, but not because of the
  // time alone.
  const isOn = (enemyBotT1Down && s.tempoSkill >= 0.45) || (platesExpiredOrBotFallen && s.tempoSkill >= 0.55);
  // The flag limits only the log entry; the swap itself is judged again on each call and can end.
  if (isOn && !commander.loggedLaneSwap) {
    commander.loggedLaneSwap = true;
    telemetry?.log(now, 'commander', 'Bot-to-mid lane swap (ADC/Sup -> Mid, Mid -> Bot)', {
      team,
      data: { enemyBotT1Down, platesExpiredOrBotFallen, strongSide },
    });
  }
  return isOn;
}

const OPENING_SEC = 96.5;

function callOpening(
  turn: CommanderTurn,
  { order }: CommittedOrder,
): ReadonlyMap<number, MemberAssignment> | undefined {
  const { world, team, now, situation: s, commander, telemetry } = turn;
  if (order !== 'LANING' || now >= OPENING_SEC || s.rosterAllies.length < 2) return undefined;
  if (s.singleLaneMap || world.map.camps.length === 0) return undefined;
  // Created once and then kept, so the team does not change its opening halfway; the posts below
  // are rebuilt from the current state on each call.
  commander.openingPlan ??= initOpeningPlan(world, team, s.rosterAllies, s.tempoSkill, telemetry);
  return buildLv1OpeningAssignments(world, team, {
    openingPlan: commander.openingPlan,
    roster: s.rosterAllies,
    aliveAllies: s.aliveAllies,
    visibleEnemies: s.visibleEnemies,
    roleByUnitId: turn.roleByUnitId,
    avgHealth: s.avgHealth,
    tempoSkill: s.tempoSkill,
    tacticalMap: turn.tactical,
    humanAllyIds: turn.humanAllyIds,
  });
}
