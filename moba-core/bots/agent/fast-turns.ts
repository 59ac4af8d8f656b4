import { refreshActionContext } from '#core/bots/agent/action-context';
import type { BotSeat } from '#core/bots/behaviours/bot-seat';
import { findQuickLastHit } from '#core/bots/behaviours/lane/quick-last-hit';
import { runDodgeRoutine } from '#core/bots/behaviours/survival/dodge';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { canMove } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** What a bot does between two decisions. */

/** Attacks a minion that the hit would kill. Each hero rolls once for each minion whether it sees the chance. */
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
  world: World,
  seat: BotSeat,
  hero: Unit,
  profile: BotDifficultyProfile,
): void {
  if (!hero.alive || !canMove(hero) || hero.channelState?.kind === 'teleport') return;
  runDodgeRoutine(refreshActionContext(world, seat, hero, profile));
}
