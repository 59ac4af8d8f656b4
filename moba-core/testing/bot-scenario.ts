import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import { refreshActionContext } from '#core/bots/turn/action-context';
import { type BotActionContext, type BotCombatContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { stepAgentBrain } from '#core/bots/turn/brain-steps';
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { CommandResult, UnitCommand, UnitCommandType } from '#core/model/unit-command';
import { Scenario, type ScenarioHeroOptions, type ScenarioOptions } from '#core/testing/scenario';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';

/*
 * A small real match with bots in it:
 *
 *   const match = botScenario();
 *   const bot = match.bot('blue', { role: 'mid', tier: 'hard', profile: { kitingSkill: 1 }, x: 1000, y: 1000 });
 *   const foe = match.hero('red', { x: 1200, y: 1000 });
 *   expect(match.turn(bot)).toContainEqual({ type: 'AttackUnit', targetId: foe.id });
 *   expect(tryLaneTrade(match.context(bot, { lane: 'top' }), 2)).toBe(true);
 *   match.run(2);
 *
 * In `run`, bots take their turns by themselves, unless the scenario is quiet.
 */

export interface ScenarioBotOptions extends ScenarioHeroOptions {
  role?: SeatRole;
  /** "normal" when absent. */
  tier?: string;
  /**
   * Changes to the tier's profile. Unless a reaction time is given, the bot notices everything immediately.
   */
  profile?: Partial<BotDifficultyProfile>;
}

/** An order given to a unit, and the world's result. */
export interface GivenOrder {
  unitId: number;
  command: UnitCommand;
  result: CommandResult;
}

export interface BotScenarioOptions extends ScenarioOptions {
  /** Bots only decide when `turn` is called, not while the match runs. */
  isQuiet?: boolean;
  /** Match time at which the scenario starts, in seconds. */
  atSec?: number;
}

export function botScenario(options: BotScenarioOptions = {}): BotScenario {
  return new BotScenario(options);
}

export class BotScenario extends Scenario {
  /** All orders so far, including refused ones. */
  readonly orders: GivenOrder[] = [];

  constructor({ isQuiet = false, atSec = 0, ...options }: BotScenarioOptions) {
    super(options);
    const { world, orders } = this;
    const apply = world.applyUnitCommand.bind(world);
    world.applyUnitCommand = (unit, command) => {
      const result = apply(unit, command);
      orders.push({ unitId: unit.id, command, result });
      return result;
    };
    world.ai.telemetry.setEnabled(true);
    if (isQuiet) world.ai.step = () => {};
    if (atSec > 0) Object.assign(world, { timeSec: atSec, tick: atSec * TICKS_PER_SECOND });
  }

  bot(team: PlayTeam, options: ScenarioBotOptions = {}): Unit {
    const { role = 'mid', tier, profile, ...heroOptions } = options;
    const hero = this.hero(team, heroOptions);
    const seat = this.world.ai.attachBot(hero, { role, tier });
    const resolved = seat.resolvedDifficulty!;
    seat.resolvedDifficulty = { ...resolved, params: { ...resolved.params, reactionMs: 0, ...profile } };
    return hero;
  }

  /** Lets the bot make one decision now; returns the accepted orders it gave to its hero. */
  turn(bot: Unit): UnitCommand[] {
    this.look();
    const given = this.orders.length;
    stepAgentBrain(this.world, this.seat(bot), bot, this.profile(bot));
    return this.orders
      .slice(given)
      .filter(({ unitId, result }) => unitId === bot.id && result.ok)
      .map(({ command }) => command);
  }

  /** The context that bot routines receive at this moment, with the given changes. */
  context(bot: Unit, changes: Partial<BotActionContext> = {}): BotActionContext {
    this.look();
    return { ...refreshActionContext(this.world, this.seat(bot), bot, this.profile(bot)), ...changes };
  }

  /** The context for fighting the target. */
  fight(bot: Unit, target: Unit, changes: Partial<BotCombatContext> = {}): BotCombatContext {
    return { ...combatContextOf(this.context(bot), target), ...changes };
  }

  /** Sets the commander's assignment for the bot until the commander decides again. */
  assign(bot: Unit, assignment: Partial<MemberAssignment>): void {
    const { team } = this.seat(bot);
    const commander = this.world.ai.commanders[team];
    const { x, y } = bot;
    const full = { order: 'LANING', lane: 'mid', anchor: { x, y }, urgency: 0.5, ...assignment } as const;
    const memberAssignments = new Map([...commander.plan.memberAssignments, [bot.id, full]]);
    commander.plan = { ...commander.plan, updatedAt: this.world.timeSec, memberAssignments };
  }

  seat(bot: Unit): BotSeat {
    const seat = this.world.ai.getSeatOfHero(bot);
    if (!seat) throw new Error(`${bot.name} has no seat`);
    return seat;
  }

  intent(bot: Unit): BotIntent {
    return this.seat(bot).currentIntent;
  }

  /** The accepted orders of one type that the unit got. */
  ordersOf<Type extends UnitCommandType>(unit: Unit, type: Type): Extract<UnitCommand, { type: Type }>[] {
    return this.orders
      .filter(({ unitId, result, command }) => unitId === unit.id && result.ok && command.type === type)
      .map(({ command }) => command as Extract<UnitCommand, { type: Type }>);
  }

  private profile(bot: Unit): BotDifficultyProfile {
    return this.world.ai.resolveSeatTier(this.seat(bot));
  }

  /** Updates vision and look-ups, so that units just placed are found. */
  private look(): void {
    this.world.rebuildSpatialHash();
    runOptimizedVisionUpdate(this.world);
  }
}
