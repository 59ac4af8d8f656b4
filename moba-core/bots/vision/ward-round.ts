import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** One check of the team's and the enemy's wards. */
export interface WardRound {
  readonly world: World;
  readonly hero: Unit;
  readonly team: PlayTeam;
  readonly role: SeatRole;
  readonly profile: BotDifficultyProfile;
  readonly tactical: TacticalMap;
  readonly telemetry: AiTelemetry | undefined;
  readonly visibleIds: ReadonlySet<number>;
  readonly lastWardAt: number;
  /** Whether the team is attacking an epic monster. */
  readonly isForObjective: boolean;
  readonly isContest: boolean;
}
