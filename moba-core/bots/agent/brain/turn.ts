/*
 * Runs a bot's turn as an ordered list of steps that share one mutable turn record. A step returns
 * true to end the turn and false to pass it on, so an earlier step wins over every later one.
 * Order also carries data: evaluateSituation writes the siege findings, chooseIntent turns them
 * into the seat's intent, and the steps after that act on it. With no focus target and a structure
 * that is safe to hit, for example, the intent becomes SIEGE_TOWER, and if no step between ends
 * the turn, siegeTower orders the attack and nothing later runs.
 */
import { advance, waitWithoutMovement, workNearbyWave } from '#core/bots/agent/brain/advance';
import type { BrainStep } from '#core/bots/agent/brain/brain-turn';
import { evaluateSituation } from '#core/bots/agent/brain/evaluation';
import { keepAwayFromStronger, takeStance } from '#core/bots/agent/brain/fight-stance';
import { continueCombo, fightFocusTarget } from '#core/bots/agent/brain/fight-steps';
import { recallToGetReady } from '#core/bots/agent/brain/getting-ready';
import { holdAgainstFog, holdSplitPush } from '#core/bots/agent/brain/holding-back';
import { growRestless } from '#core/bots/agent/brain/idle-loops';
import { chooseIntent } from '#core/bots/agent/brain/intent-choice';
import {
  clearJungle,
  gankOrRoam,
  invadeBuff,
  layAmbush,
  siegeTower,
  workWave,
} from '#core/bots/agent/brain/intent-execution';
import { contestObjective, smiteEpicMonster } from '#core/bots/agent/brain/objective-fight';
import { openTurn } from '#core/bots/agent/brain/opening';
import {
  dodgeThreats,
  keepChannelling,
  keepOutOfTurretReach,
  leaveTurretReach,
  restInFountain,
  sizeUpFight,
  useSpellsAndItems,
  walkIntoRing,
} from '#core/bots/agent/brain/opening-steps';
import { coverRetreat, takeFreeShot } from '#core/bots/agent/brain/passing-casts';
import { takeSpiritCrystal, takeSpiritFruit } from '#core/bots/agent/brain/pickups';
import { keepPromise } from '#core/bots/agent/brain/promises';
import {
  recallBetweenWaves,
  recallToDefend,
  recallWhenDue,
  walkToRecall,
} from '#core/bots/agent/brain/recall-steps';
import { retreat } from '#core/bots/agent/brain/retreat';
import { decideRetreat } from '#core/bots/agent/brain/retreat-decision';
import { coverMidRiver, escortToCrab, roamToSideLane } from '#core/bots/agent/brain/roaming';
import { stormTurret } from '#core/bots/agent/brain/storming';
import {
  followJungler,
  roamToMid,
  standBesideCarry,
  stayBesideCarry,
} from '#core/bots/agent/brain/support-steps';
import {
  followTeamSignal,
  leashFirstBuff,
  receiveBuff,
  summonPioneer,
  supportAllies,
  teleportToTask,
} from '#core/bots/agent/brain/team-steps';
import {
  holdVision,
  patrolSweep,
  tendWards,
  walkToUrgentWard,
  walkToWard,
} from '#core/bots/agent/brain/vision-steps';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a bot thinks of, in this order. Tools that want to know why a bot does something put their own steps around these. */
export const BRAIN_STEPS: BrainStep[] = [
  // To stay alive.
  keepChannelling,
  dodgeThreats,
  walkIntoRing,
  stormTurret,
  leaveTurretReach,
  sizeUpFight,
  takeStance,
  decideRetreat,
  smiteEpicMonster,
  useSpellsAndItems,
  restInFountain,
  growRestless,

  // What must win over any plan.
  keepPromise,
  coverRetreat,
  retreat,
  teleportToTask,
  walkToRecall,
  recallToDefend,
  followTeamSignal,
  tendWards,
  recallWhenDue,
  recallToGetReady,
  recallBetweenWaves,
  patrolSweep,
  supportAllies,
  takeSpiritFruit,
  takeSpiritCrystal,
  leashFirstBuff,
  receiveBuff,
  summonPioneer,
  continueCombo,
  takeFreeShot,
  evaluateSituation,
  chooseIntent,

  // The intent is carried out; each step knows its own.
  walkToUrgentWard,
  holdVision,
  contestObjective,
  invadeBuff,
  siegeTower,
  layAmbush,
  gankOrRoam,
  fightFocusTarget,
  clearJungle,
  workWave,

  // Nothing to do here: where to be instead.
  walkToWard,
  workNearbyWave,
  standBesideCarry,
  waitWithoutMovement,
  keepAwayFromStronger,
  keepOutOfTurretReach,
  roamToMid,
  followJungler,
  escortToCrab,
  roamToSideLane,
  coverMidRiver,
  stayBesideCarry,
  holdSplitPush,
  holdAgainstFog,
  advance,
];

/** One decision of one bot. It ends with the first step that gives the hero an order or lets it wait. */
export function stepAgentBrain(world: World, seat: BotSeat, hero: Unit, tier: BotDifficultyProfile): void {
  // Made anew for each decision, so what the steps write on it is gone by the next turn; whatever
  // must last belongs on the seat or in the bot's memory.
  const turn = openTurn(world, seat, hero, tier);
  // No record means the hero is dead after levelling and shopping, and no step may run without
  // one.
  if (!turn) return;
  // The list as it stands cannot run out without a result, since advance comes last and returns
  // true every time. A step placed behind it would never be reached. The waiting step also returns
  // true without giving an order, which keeps the walking steps after it from moving a hero that
  // is winding up an attack.
  for (let i = 0; i < BRAIN_STEPS.length; i++) if (BRAIN_STEPS[i]!(turn)) return;
}
