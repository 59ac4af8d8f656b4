import { dist } from '#core/kernel/geometry';
import { isOutOfPlay } from '#core/model/crowd-control';
import { LARGE_MINIONS } from '#core/model/minions';
import type { SummonerSpellSlot, Unit } from '#core/model/unit';
import type { CastCommand, CommandCode } from '#core/model/unit-command';
import { isPickup } from '#core/model/unit-kinds';
import type { SpellCtx } from '#core/model/world-contexts';

/** One cast of a summoner spell. */
export interface SpellCast {
  hero: Unit;
  slot: SummonerSpellSlot;
  order: CastCommand;
  ctx: SpellCtx;
  /** The cooldown that the cast starts. */
  cooldown: number;
}

/** Tolerance of the range check. */
const RANGE_MARGIN = 20;

/** Returns the ordered target when the spell may be cast on it, otherwise the reason why not. */
export function findSpellTarget(
  { hero, order, ctx }: SpellCast,
  range: number,
  accepts: (unit: Unit) => boolean,
): Unit | CommandCode {
  const target = order.targetId === undefined ? undefined : ctx.getUnit(order.targetId);
  if (!target?.alive || isOutOfPlay(target)) return 'E_NO_TARGET';
  if (!accepts(target)) return 'E_NO_TARGET';
  if (!ctx.isTargetVisible(hero.team, target)) return 'E_NOT_VISIBLE';
  const distance = dist(hero.x, hero.y, target.x, target.y);
  return distance <= range + target.radius + RANGE_MARGIN ? target : 'E_OUT_OF_RANGE';
}

/** An enemy hero, or any unit that a sandbox session marks as an opponent. */
export function isHostileHero(hero: Unit, unit: Unit): boolean {
  return unit.team !== hero.team && (unit.kind === 'hero' || isSessionOpponent(unit));
}

/** Neutral monsters, and enemy minions and summoned units that are worth it. */
export function isSmiteTarget(hero: Unit, unit: Unit): boolean {
  if (unit.team === hero.team) return false;
  switch (unit.kind) {
    case 'monster':
      return true;
    case 'minion':
      return LARGE_MINIONS.has(unit.minionData?.minionType) || isSessionOpponent(unit);
    case 'summon':
      return unit.summonData?.isTrap !== true && !isPickup(unit);
    default:
      return isSessionOpponent(unit);
  }
}

function isSessionOpponent(unit: Unit): boolean {
  return unit.customState.pveTag !== undefined;
}
