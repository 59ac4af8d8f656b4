import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Judgement of a fight between a bot's hero and one enemy hero, with everybody around them. */
export interface TradeEvaluation {
  myBurstDmg: number;
  targetEffectiveHp: number;
  canSoloKill: boolean;
  enemyThreatDmg: number;
  minionCounterDmg: number;
  /** Positive favours the bot. */
  tradeAdvantage: number;
  /** The bot may start the fight, or go on with it. */
  safeToEngage: boolean;
  /** The bot should commit everything. */
  shouldAllIn: boolean;
}

export interface TradeEvaluationOptions {
  /** How dangerous this enemy has proved. */
  matchupDangerBias?: number;
  /** How likely unseen enemies come to the lane. */
  fogLaneRisk?: number;
}

export function evaluateTrade(
  _world: World,
  _hero: Unit,
  target: Unit,
  _allies: readonly Unit[],
  _enemies: readonly Unit[],
  _tactical: TacticalMap,
  _profile: BotDifficultyProfile,
  _options?: TradeEvaluationOptions,
): TradeEvaluation {
  return {
    myBurstDmg: 0,
    targetEffectiveHp: Math.max(1, target.hp),
    canSoloKill: false,
    enemyThreatDmg: 0,
    minionCounterDmg: 0,
    tradeAdvantage: 0,
    safeToEngage: false,
    shouldAllIn: false,
  };
}
