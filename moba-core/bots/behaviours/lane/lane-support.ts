/*
 * Describes a jungler's help for a lane as a point with a lane and a kind, and separates choosing
 * such a task from carrying it out.
 */
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A lane that a jungler should help. */
export interface LaneSupportTask extends Vec2 {
  lane: LaneId;
  kind: 'post_gank_shove' | 'cover_lane' | 'help_push';
}

/**
 * Null stands for no task; check for it before handing the result to `executeLaneSupportTask`,
 * which accepts only a real one.
 */
export function pickLaneSupportTask(
  _world: World,
  _hero: Unit,
  _team: PlayTeam,
  _profile: BotDifficultyProfile,
  _tactical: TacticalMap,
  _allies: readonly Unit[],
): LaneSupportTask | null {
  return null;
}

/** Works the wave near the task's point, or walks there. */
export function executeLaneSupportTask(_context: BotActionContext, _task: LaneSupportTask): boolean {
  return false;
}
