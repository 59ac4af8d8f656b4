/*
 * Gives a retreating hero one last way out per call. A ready protective spell goes first and ends
 * the attempt; only when none helps are the stricter conditions for Flash checked, and the landing
 * is left to castSmartEscapeFlash. The distance to the pursuer steers both stages.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { castSmartEscapeFlash } from '#core/bots/spells/escape-flash';
import { flashSlot, isReady } from '#core/bots/spells/loadout-slots';
import { isCleansable, isNovice } from '#core/bots/spells/spell-situation';
import { dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import { canFlash } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/** Used when a retreating hero is about to die: a protective spell, otherwise Flash. */
export function tryEmergencySpells(
  world: BotWorld,
  hero: Unit,
  tier: BotDifficultyProfile,
  threat: Unit | undefined,
  visibleEnemies: readonly Unit[] = [],
  nearEnemyCount = 1,
): void {
  if (!hero.spells) return;
  const pursuer = threat ?? findNearest(visibleEnemies, hero);
  // Infinity makes the distance tests fail without a pursuer, yet a recent hit or removable
  // control can still trigger a protective spell.
  const distance = pursuer ? dist(hero.x, hero.y, pursuer.x, pursuer.y) : Number.POSITIVE_INFINITY;
  if (castProtection(world, hero, distance)) return;
  const slot = flashSlot(hero);
  if (slot < 0 || !pursuer || world.ai.getSeatOfHero(hero)?.controller === 'AI_TAKEOVER') return;
  const health = healthRatio(hero);
  if (hero.team === 'neutral' || !canFlash(hero) || (isNovice(tier) && health >= 0.16)) return;
  if (health >= (nearEnemyCount >= 2 ? 0.34 : 0.28)) return;
  // A pursuer with range 600 counts up to 750 away, a short-ranged one up to 520.
  if (distance > Math.max(520, pursuer.stats.range + 150)) return;
  // Flash is kept in two opposite cases: under 11% health among four or more enemies with the
  // pursuer within 220, and against a lone pursuer who would have to follow into turret range.
  const isLastStand = nearEnemyCount >= 4 && health < 0.11 && distance <= 220;
  const isSafe = nearEnemyCount <= 1 && health >= 0.22 && isBehindOwnTurret(world, hero, pursuer);
  if (!isLastStand && !isSafe) castSmartEscapeFlash(world, hero, slot, pursuer, visibleEnemies);
}

const JUST_HIT_SEC = 1.5;

function castProtection(world: World, hero: Unit, threatDistance: number): boolean {
  const isHit = world.timeSec - hero.lastHeroDamageTakenAt <= JUST_HIT_SEC;
  const isRunning = hero.buffs.some(({ key }) => key === 's_ghost');
  // Slot order is the priority: the first ready spell that helps is cast and the rest stay unused.
  // The index also yields the command slot. The caller has already made sure that the hero has
  // spells.
  for (const [index, spell] of hero.spells!.entries()) {
    if (!isReady(spell)) continue;
    const { spellId } = spell;
    const helps =
      ((spellId === 's_heal' || spellId === 's_barrier') && (threatDistance <= 860 || isHit)) ||
      (spellId === 's_ghost' && !isRunning && threatDistance <= 880) ||
      (spellId === 's_cleanse' && isCleansable(hero));
    if (!helps) continue;
    world.applyUnitCommand(hero, { type: 'Cast', slot: FIRST_SPELL_SLOT + index, targetKind: 'none' });
    return true;
  }
  return false;
}

/** Pursuers would have to enter the turret's range. */
function isBehindOwnTurret({ allStructures }: World, hero: Unit, pursuer: Unit): boolean {
  return allStructures.some(
    (turret) =>
      turret.kind === 'turret' &&
      turret.alive &&
      turret.team === hero.team &&
      dist(hero.x, hero.y, turret.x, turret.y) <= turretReach(turret, hero.radius) + 40 &&
      dist(pursuer.x, pursuer.y, turret.x, turret.y) > turretReach(turret, pursuer.radius),
  );
}
