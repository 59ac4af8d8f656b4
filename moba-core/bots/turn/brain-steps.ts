/*
 * Holds the priority list of a bot's decision and the loop that runs it. One turn object is opened
 * per decision and passed down the list; a step either ends the turn by returning true or leaves
 * it to the next one, possibly after storing results in the object. Position in the list is
 * therefore both priority and data flow. The evaluation, for example, stands before the choice of
 * intent, which can then read the siege, trade and dive results, and after the survival steps,
 * which often make it unnecessary.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { dodgeThreats, walkIntoRing } from '#core/bots/dodge/dodge';
import { takeStance } from '#core/bots/fight/fight-stance';
import { continueCombo, fightFocusTarget, sizeUpFight } from '#core/bots/fight/fight-steps';
import { clearJungle, invadeBuff, leashFirstBuff, receiveBuff } from '#core/bots/jungle/jungle-steps';
import { holdAgainstFog, holdSplitPush } from '#core/bots/lane/holding-back';
import { defendNexus } from '#core/bots/lane/nexus-defence';
import { followJungler, roamToMid, standBesideCarry, stayBesideCarry } from '#core/bots/lane/support-steps';
import { workWave } from '#core/bots/lane/wave-steps';
import { advance, waitWithoutMovement, workNearbyWave } from '#core/bots/movement/advance';
import { escapeStandstill } from '#core/bots/movement/idle-loops';
import { contestObjective, smiteEpicMonster } from '#core/bots/objectives/objective-fight';
import { takeSpiritCrystal, takeSpiritFruit } from '#core/bots/objectives/pickups';
import { followTeamSignal, keepPromise } from '#core/bots/people/call-steps';
import {
  keepChannelling,
  recallToDefend,
  recallWhenDue,
  restInFountain,
  walkToRecall,
} from '#core/bots/recall/recall-steps';
import { retreat } from '#core/bots/retreat/retreat';
import { decideRetreat } from '#core/bots/retreat/retreat-decision';
import {
  coverMidRiver,
  escortToCrab,
  gankOrRoam,
  layAmbush,
  roamToSideLane,
} from '#core/bots/roam/roam-steps';
import { supportAllies } from '#core/bots/skills/cast-steps';
import { teleportToTask, useSpellsAndItems } from '#core/bots/spells/spell-steps';
import type { BrainStep } from '#core/bots/turn/brain-turn';
import { evaluateSituation } from '#core/bots/turn/evaluation';
import { chooseIntent } from '#core/bots/turn/intent-choice';
import { openTurn } from '#core/bots/turn/opening';
import { finishNexus, siegeTower, stormTurret, summonPioneer } from '#core/bots/turrets/siege-steps';
import { leaveTurretReach } from '#core/bots/turrets/turret-escape';
import {
  holdVision,
  patrolSweep,
  tendWards,
  walkToUrgentWard,
  walkToWard,
} from '#core/bots/vision/vision-steps';
import type { Unit } from '#core/model/unit';

/**
 * All steps of a bot's decision, in order of priority. Debugging tools wrap these steps to find out why a
 * bot does something.
 */
export const BRAIN_STEPS: BrainStep[] = [
  // Survival.
  keepChannelling,
  dodgeThreats,
  finishNexus,
  walkIntoRing,
  stormTurret,
  leaveTurretReach,
  sizeUpFight,
  takeStance,
  decideRetreat,
  smiteEpicMonster,
  useSpellsAndItems,
  restInFountain,
  escapeStandstill,

  // Tasks more important than any plan.
  keepPromise,
  retreat,
  teleportToTask,
  walkToRecall,
  recallToDefend,
  followTeamSignal,
  tendWards,
  recallWhenDue,
  patrolSweep,
  supportAllies,
  takeSpiritFruit,
  takeSpiritCrystal,
  leashFirstBuff,
  receiveBuff,
  summonPioneer,
  continueCombo,
  evaluateSituation,
  defendNexus,
  chooseIntent,

  // Carrying out the intent; each step checks whether it applies.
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

  // Nothing to do here, so go somewhere else.
  walkToWard,
  workNearbyWave,
  standBesideCarry,
  waitWithoutMovement,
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

/** One decision of one bot. Ends with the first step that gives the hero an order or lets it wait. */
export function stepAgentBrain(world: BotWorld, seat: BotSeat, hero: Unit, tier: BotDifficultyProfile): void {
  // Created anew for every decision, so results stored by the steps do not carry over to the next
  // one through this object. A step that reads a field filled by another step must stand after it
  // in the list.
  const turn = openTurn(world, seat, hero, tier);
  // Without a turn there is nothing to decide, and not a single step runs.
  if (!turn) return;
  // The array is read again at each index, so an entry replaced by a wrapper takes effect without
  // any change here. A step that gives an order but returns false lets later steps give another in
  // the same turn. If all of them return false, the decision simply ends.
  for (let i = 0; i < BRAIN_STEPS.length; i++) if (BRAIN_STEPS[i]!(turn)) return;
}
