/*
 * Opens a short engage window on the team blackboard when a hero whose profile suits starting
 * fights goes for another hero that has a living ally of the bot nearby. Each qualifying call
 * rewrites the window, while the ping that goes with it is limited by a pause kept in the bot's
 * memory.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { PingKind } from '#core/model/unit-command';

const COMPANY_RADIUS_SQ = 1350 * 1350;
const WINDOW_SEC = 3.5;
const PING_PAUSE_SEC = 12;

/** Tells the team about the start of a fight, so that others can join. */
export function announceTeamEngage({ world, hero, allies, tactical }: BotCombatContext, engaged: Unit): void {
  if (!tactical || engaged.kind !== 'hero' || hero.team === 'neutral') return;
  const { isEngage, hasHardCc, archetype } = getBotHeroProfile(hero.heroId ?? '');
  if (!isEngage && !hasHardCc && archetype !== 'tank') return;
  const { x, y, id: targetId } = engaged;
  const hasCompany = allies.some(
    (ally) => ally !== hero && ally.alive && distSq(ally.x, ally.y, x, y) <= COMPANY_RADIUS_SQ,
  );
  if (!hasCompany) return;

  const now = world.timeSec;
  const expiresAt = now + WINDOW_SEC;
  tactical.blackboard.teamEngageWindow = { targetId, initiatorId: hero.id, x, y, expiresAt };
  const memory = botMemory(hero);
  // The window is already renewed here, so only the ping pauses: 5 seconds after a ping, expiresAt
  // still moves to now + 3.5.
  if (now - memory._lastEngagePingAt < PING_PAUSE_SEC) return;
  memory._lastEngagePingAt = now;
  world.applyUnitCommand(hero, { type: 'Ping', pingType: PingKind.normal, x, y, targetId });
}
