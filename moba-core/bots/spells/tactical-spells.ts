/*
 * Goes once through a hero's summoner spells per call. The surroundings are summed up in one
 * record, which is handed to the rule of each usable spell; a rule answers with an aim or nothing,
 * and an aim becomes a cast command. Flash takes its own path, because a successful escape ends
 * the pass at once. A living snowball mark is followed up even while the spell is not ready.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { countWithin, findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { DEFENSIVE_SPELLS, isFlashDue } from '#core/bots/spells/defensive-spells';
import { castSmartEscapeFlash } from '#core/bots/spells/escape-flash';
import { isReady } from '#core/bots/spells/loadout-slots';
import { isMarkAlive, OFFENSIVE_SPELLS, pickMarkDash } from '#core/bots/spells/offensive-spells';
import { noteControl, type SpellSituation } from '#core/bots/spells/spell-situation';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';

const NEAR_RADIUS = 1050;

/**
 * Rules by spell id. For a repeated id the later entry wins, so an offensive rule would replace a
 * defensive one.
 */
export const SPELL_RULES = new Map([...DEFENSIVE_SPELLS, ...OFFENSIVE_SPELLS]);

/**
 * Uses summoner spells where appropriate, except Smite and Teleport; returns true only after escaping with
 * Flash.
 */
export function tryTacticalSummonerSpells(
  world: BotWorld,
  seat: BotSeat,
  hero: Unit,
  allies: readonly Unit[],
  humanAllyIds: ReadonlySet<number>,
  visibleEnemies: readonly Unit[],
  target: Unit | undefined,
  tier: BotDifficultyProfile,
  takeover: boolean,
  order: MacroOrder,
): boolean {
  const { spells } = hero;
  if (!spells || hero.team === 'neutral') return false;
  // Stands before the readiness check, so that it also runs when no spell can be used.
  noteControl(world, hero);
  if (!spells.some((spell) => isReady(spell) || spell.markTargetId !== undefined)) return false;

  const nearest = findNearest(visibleEnemies, hero);
  // Built once and not refreshed between casts: a second spell in the same pass is judged by the
  // same health and distances.
  const situation: SpellSituation = {
    world,
    seat,
    hero,
    allies,
    humanAllyIds,
    visibleEnemies,
    target,
    tier,
    takeover,
    order,
    nearest,
    nearestDistance: nearest ? dist(hero.x, hero.y, nearest.x, nearest.y) : Number.POSITIVE_INFINITY,
    enemyCount: countWithin(visibleEnemies, hero, NEAR_RADIUS),
    friendCount: countWithin(allies, hero, NEAR_RADIUS),
    health: healthRatio(hero),
  };
  for (let index = 0; index < spells.length; index++) {
    const spell = spells[index]!;
    const slot = FIRST_SPELL_SLOT + index;
    const isMarked = spell.spellId === 's_snowball' && isMarkAlive(spell, world.timeSec);
    if (!isMarked && !isReady(spell)) continue;
    if (spell.spellId === 's_flash') {
      if (!isFlashDue(situation)) continue;
      // If the escape does not come about, the loop goes on and the remaining spells still get
      // their chance.
      if (castSmartEscapeFlash(world, hero, slot, situation.nearest, visibleEnemies)) return true;
      continue;
    }
    const aim = isMarked ? pickMarkDash(situation, spell) : SPELL_RULES.get(spell.spellId)?.(situation);
    // The command's result is not used and the loop continues, so one call can order several
    // casts.
    if (aim) world.applyUnitCommand(hero, { type: 'Cast', slot, ...aim });
  }
  return false;
}
