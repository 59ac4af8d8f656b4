import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { keepAwayFromStronger, takeStance } from '#core/bots/fight/fight-stance';
import { continueCombo, fightFocusTarget } from '#core/bots/fight/fight-steps';
import { holdAgainstFog, holdSplitPush } from '#core/bots/lane/holding-back';
import { followJungler, roamToMid, standBesideCarry, stayBesideCarry } from '#core/bots/lane/support-steps';
import { advance, waitWithoutMovement, workNearbyWave } from '#core/bots/movement/advance';
import { growRestless } from '#core/bots/movement/idle-loops';
import { contestObjective, smiteEpicMonster } from '#core/bots/objectives/objective-fight';
import { takeSpiritCrystal, takeSpiritFruit } from '#core/bots/objectives/pickups';
import { keepPromise } from '#core/bots/people/promises';
import {
  followTeamSignal,
  leashFirstBuff,
  receiveBuff,
  summonPioneer,
  supportAllies,
  teleportToTask,
} from '#core/bots/people/team-steps';
import { recallToGetReady } from '#core/bots/recall/getting-ready';
import {
  recallBetweenWaves,
  recallToDefend,
  recallWhenDue,
  walkToRecall,
} from '#core/bots/recall/recall-steps';
import { retreat } from '#core/bots/retreat/retreat';
import { decideRetreat } from '#core/bots/retreat/retreat-decision';
import { coverMidRiver, escortToCrab, roamToSideLane } from '#core/bots/roam/roaming';
import { coverRetreat, takeFreeShot } from '#core/bots/skills/passing-casts';
import type { BrainStep } from '#core/bots/turn/brain-turn';
import { evaluateSituation } from '#core/bots/turn/evaluation';
import { chooseIntent } from '#core/bots/turn/intent-choice';
import {
  clearJungle,
  gankOrRoam,
  invadeBuff,
  layAmbush,
  siegeTower,
  workWave,
} from '#core/bots/turn/intent-execution';
import { openTurn } from '#core/bots/turn/opening';
import {
  dodgeThreats,
  keepChannelling,
  keepOutOfTurretReach,
  leaveTurretReach,
  restInFountain,
  sizeUpFight,
  useSpellsAndItems,
  walkIntoRing,
} from '#core/bots/turn/opening-steps';
import { stormTurret } from '#core/bots/turrets/storming';
import {
  holdVision,
  patrolSweep,
  tendWards,
  walkToUrgentWard,
  walkToWard,
} from '#core/bots/vision/vision-steps';
import type { Unit } from '#core/model/unit';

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
export function stepAgentBrain(world: BotWorld, seat: BotSeat, hero: Unit, tier: BotDifficultyProfile): void {
  const turn = openTurn(world, seat, hero, tier);
  if (!turn) return;
  for (let i = 0; i < BRAIN_STEPS.length; i++) if (BRAIN_STEPS[i]!(turn)) return;
}
