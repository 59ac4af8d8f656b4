/*
 * Lets a bot try an ally-targeted skill when it has no focus target or must stay, at most once
 * every 0.55 seconds.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { tryAllyTargetedSkill } from '#core/bots/skills/ally-skills';
import type { BrainTurn } from '#core/bots/turn/brain-turn';

const SUPPORT_SEC = 0.55;

/** Heals and shields allies outside of fights. */
export function supportAllies({ context, now, focusTarget, mustStay }: BrainTurn): boolean {
  const { world, hero, allies } = context;
  const memory = botMemory(hero);
  if ((focusTarget && !mustStay) || now - memory._lastOocSupportAt < SUPPORT_SEC) return false;
  // Stamped before the attempt, so a failed try also waits out the interval.
  memory._lastOocSupportAt = now;
  return tryAllyTargetedSkill(world, hero, allies);
}
