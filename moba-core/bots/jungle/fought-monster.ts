/*
 * Looks around a hero for living, non-epic monsters that target this hero, and keeps the closest.
 * The monster's own target decides, so the hero's current attack or order plays no part.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const RADIUS = 750;

/** The nearest camp monster that fights the hero, also while the hero steps aside between two attacks. */
export function findFoughtMonster({ spatialHash, ai }: BotWorld, hero: Unit): Unit | undefined {
  const around = ai.spatialScratch;
  // Only the first count entries of the shared scratch array belong to this query; the loop must
  // not read past them.
  const count = spatialHash.queryRadius(hero.x, hero.y, RADIUS, around);
  let nearest: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    const monster = around[i]!;
    const data = monster.monsterData;
    if (!data || !monster.alive || data.isEpic || data.resetting || data.aggroTargetId !== hero.id) continue;
    const distanceSq = distSq(hero.x, hero.y, monster.x, monster.y);
    if (distanceSq >= leastSq) continue;
    nearest = monster;
    leastSq = distanceSq;
  }
  return nearest;
}
