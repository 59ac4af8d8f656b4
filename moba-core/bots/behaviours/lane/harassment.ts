import { botMemory } from '#core/bots/awareness/bot-memory';
import { LANING_UNTIL_SEC } from '#core/bots/awareness/farm-pace';
import type { BotActionContext } from '#core/bots/behaviours/bot-contexts';
import { findNearest } from '#core/bots/behaviours/toolkit/heroes-around';
import { healthRatio } from '#core/bots/behaviours/toolkit/unit-ratios';
import { lerp } from '#core/kernel/geometry';

/*
 * How hard a laner presses its opponent is a matter of its tier, not of its hero: one with a skill that cannot miss
 * would else keep the other at home for the whole of the early game.
 */

/** Burns and minions that were drawn in belong to the trade. */
const TRADE_SEC = 1.5;

/** Adds up what trades and ganks take off the nearest enemy's health bar. For every turn. */
export function watchHarassment({ world, hero, visibleEnemies }: BotActionContext): void {
  if (world.timeSec >= LANING_UNTIL_SEC) return;
  const memory = botMemory(hero);
  const enemy = findNearest(visibleEnemies, hero);
  const health = enemy ? healthRatio(enemy) : 0;
  if (enemy?.id === memory._watchedEnemyId && world.timeSec - enemy.lastHeroDamageTakenAt < TRADE_SEC) {
    memory._harassedBars += Math.max(0, memory._watchedHealth - health);
  }
  memory._watchedEnemyId = enemy?.id ?? -1;
  memory._watchedHealth = health;
}

/** In which time the mildest and the fiercest laner mean to take a whole health bar. */
const SEC_PER_BAR = { mild: 520, fierce: 50 };

/**
 * Whether an early laner's opponent has come to all the harm that the laner meant for it by now: then it farms, and keeps its mana and health for
 * the junglers.
 */
export function hasHarassedEnough({ world, hero, tier }: BotActionContext): boolean {
  if (world.timeSec >= LANING_UNTIL_SEC || world.map.camps.length === 0) return false;
  const secPerBar = lerp(SEC_PER_BAR.mild, SEC_PER_BAR.fierce, tier.pokeSpacingSkill);
  return botMemory(hero)._harassedBars > world.timeSec / secPerBar;
}
