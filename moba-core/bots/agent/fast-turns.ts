import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { runDodgeRoutine } from '#core/bots/dodge/dodge';
import { findQuickLastHit } from '#core/bots/lane/quick-last-hit';
import { refreshActionContext } from '#core/bots/turn/action-context';
import { canMove } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Quick reactions of a bot between two decisions. */

/**
 * Attacks a minion that the hit would kill. Each hero rolls once per minion whether it notices the
 * opportunity.
 */
export function stepFastLastHitRelease(
  world: World,
  { team }: BotSeat,
  hero: Unit,
  profile: BotDifficultyProfile,
): void {
  const minion = findQuickLastHit(world, hero, team, profile);
  if (minion) world.applyUnitCommand(hero, { type: 'AttackUnit', targetId: minion.id });
}

export function stepFastMissileDodge(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  profile: BotDifficultyProfile,
): void {
  if (!hero.alive || !canMove(hero) || hero.channelState?.kind === 'teleport') return;
  runDodgeRoutine(refreshActionContext(world, seat, hero, profile));
}
