import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { RoleByUnitId } from '#core/bots/command/commander-turn';
import type { MemberAssignment, OpeningPlan } from '#core/bots/command/team-plan';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Rolls how the team spends the time before the first wave. Draws once from the bots' stream. */
export function initOpeningPlan(
  _world: World,
  _team: PlayTeam,
  _roster: readonly Unit[],
  _tempoSkill: number,
  _telemetry?: AiTelemetry,
): OpeningPlan {
  return {
    kind: 'lv1_guard',
    variant: 'standard_fan',
    focusSide: 'bot',
    variantSalt: 0,
    jgStartSide: 'bot',
    jgStartBuff: 'red',
    invadeAborted: false,
  };
}

export interface OpeningQuestion {
  openingPlan: OpeningPlan;
  roster: readonly Unit[];
  aliveAllies: readonly Unit[];
  visibleEnemies: readonly Unit[];
  roleByUnitId: RoleByUnitId;
  avgHealth: number;
  tempoSkill: number;
  tacticalMap: TacticalMap | undefined;
  humanAllyIds: ReadonlySet<number>;
}

/** The members' places in the opening. Changes the plan when an invasion is called off or the start camp moves. */
export function buildLv1OpeningAssignments(
  _world: World,
  _team: PlayTeam,
  _question: OpeningQuestion,
): Map<number, MemberAssignment> {
  return new Map();
}
