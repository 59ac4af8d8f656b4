import type { ComboState } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** Fields common to both contexts. */
export interface BotView {
  readonly world: BotWorld;
  readonly hero: Unit;
  /** The profile that the bot uses. */
  readonly tier: BotDifficultyProfile;
  /** Whether the bot replaces an absent player. */
  readonly takeover: boolean;
  /** Living heroes of the team, including the bot's own. */
  readonly allies: readonly Unit[];
  /** Enemy heroes that the bot has noticed. */
  readonly visibleEnemies: readonly Unit[];
  /** When the bot first saw each threat; if absent, everything visible counts as noticed. */
  readonly threatSeenAt?: WeakMap<object, number>;
}

/**
 * A bot's situation, for the routines of lane, jungle, roaming, vision, recall and dodging. Each seat has
 * one record, updated every turn: routines must neither keep nor change it, but may pass on a modified
 * copy.
 */
export interface BotActionContext extends BotView {
  readonly seatId: string;
  readonly team: PlayTeam;
  readonly role: SeatRole;
  /** The lane in which the bot is currently playing. */
  readonly lane: LaneId;
  readonly tactical: TacticalMap;
  /** Heroes of the team controlled by human players. */
  readonly humanAllyIds: ReadonlySet<number>;
  readonly combo: ComboState;
  readonly telemetry: AiTelemetry;
  readonly lastDodgeAt: number;
  readonly setLastDodgeAt: (timeSec: number) => void;
  /** Bots always walk through this function. */
  readonly moveTo: (x: number, y: number, urgent?: boolean) => void;
  /** Bots always attack through this function. */
  readonly attackUnit: (targetId: number) => void;
  readonly isUnsafeUnderEnemyTurret: (x: number, y: number) => boolean;
  readonly rollChance: RollChance;
  /** If set, the lane routine clears the wave regardless of its own plans. */
  readonly forceHardPush?: boolean;
}

/** The context of a fight against one unit. */
export interface BotCombatContext extends BotView {
  /** An enemy hero, monster or other unit. */
  readonly target: Unit;
  readonly humanAllyIds?: ReadonlySet<number>;
  readonly combo: ComboState;
  readonly rollChance: RollChance;
  readonly telemetry?: AiTelemetry;
  readonly tactical?: TacticalMap;
  /** If set, skills that move the hero are not used. */
  readonly keepsPlace?: boolean;
}

/** Returns true with the given probability, usually by using a random number of the bots' stream. */
export type RollChance = (probability: number) => boolean;

export const alwaysHappens: RollChance = () => true;

/**
 * The context for fighting a unit. Against monsters, summoner spells are not used; the flag for replacing
 * an absent player has the same effect.
 */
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
    visibleEnemies,
    allies,
    humanAllyIds,
    combo,
    rollChance,
    telemetry,
    tactical,
  };
}
