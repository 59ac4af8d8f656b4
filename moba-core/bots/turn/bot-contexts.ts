import type { ComboState } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** What both contexts carry. */
export interface BotView {
  readonly world: BotWorld;
  readonly hero: Unit;
  /** The profile that the seat plays with. */
  readonly tier: BotDifficultyProfile;
  /** The bot stands in for an absent person. */
  readonly takeover: boolean;
  /** Living heroes of the team, the hero among them. */
  readonly allies: readonly Unit[];
  /** Enemy heroes that the bot has noticed. */
  readonly visibleEnemies: readonly Unit[];
  /** When the bot first saw each threat; without it whatever is in sight counts as noticed. */
  readonly threatSeenAt?: WeakMap<object, number>;
}

/**
 * One bot's situation, for the routines of lane, jungle, roaming, vision, recall and dodging. There is one record for
 * each seat, refreshed on every turn: a routine may pass on a changed copy, but never keeps or changes it.
 */
export interface BotActionContext extends BotView {
  readonly seatId: string;
  readonly team: PlayTeam;
  readonly role: SeatRole;
  /** The lane that the bot works now. */
  readonly lane: LaneId;
  readonly tactical: TacticalMap;
  /** Heroes of the team that people play. */
  readonly humanAllyIds: ReadonlySet<number>;
  readonly combo: ComboState;
  readonly telemetry: AiTelemetry;
  readonly lastDodgeAt: number;
  readonly setLastDodgeAt: (timeSec: number) => void;
  /** The road by which every bot walks. */
  readonly moveTo: (x: number, y: number, urgent?: boolean) => void;
  /** The road by which every bot attacks. */
  readonly attackUnit: (targetId: number) => void;
  /** Whether a turret would shoot at the hero if it attacked the target from here, or on the way there. */
  readonly leadsIntoFire: (target: Unit) => boolean;
  readonly isUnsafeUnderEnemyTurret: (x: number, y: number) => boolean;
  readonly rollChance: RollChance;
  /** The lane routine clears the wave, whatever it would like better. */
  readonly forceHardPush?: boolean;
}

/** A fight against one unit. */
export interface BotCombatContext extends BotView {
  /** An enemy hero, a monster or another unit. */
  readonly target: Unit;
  /** No skill may carry the hero towards the target. */
  readonly keepsDistance?: boolean;
  readonly humanAllyIds?: ReadonlySet<number>;
  readonly combo: ComboState;
  readonly rollChance: RollChance;
  readonly telemetry?: AiTelemetry;
  readonly tactical?: TacticalMap;
}

/** Whether something of this probability happens. As a rule one draw of the bots' stream. */
export type RollChance = (probability: number) => boolean;

export const alwaysHappens: RollChance = () => true;

/** The fight of a bot against a unit. Against a monster it spends no summoner spells, as if it stood in for a person. */
export function combatContextOf(
  context: BotActionContext,
  target: Unit,
  rollChance: RollChance = context.rollChance,
): BotCombatContext {
  const { world, hero, tier, takeover, visibleEnemies, allies, humanAllyIds, combo, telemetry, tactical } =
    context;
  return {
    world,
    hero,
    tier,
    takeover: takeover || target.kind === 'monster',
    target,
    keepsDistance: false,
    visibleEnemies,
    allies,
    humanAllyIds,
    combo,
    rollChance,
    telemetry,
    tactical,
  };
}
