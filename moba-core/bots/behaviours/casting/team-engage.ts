import type { BotCombatContext } from '#core/bots/behaviours/bot-contexts';
import type { Unit } from '#core/model/unit';

/** Tells the team that a fight has begun, so that others join it. */
export function announceTeamEngage(_context: BotCombatContext, _engaged: Unit): void {}
