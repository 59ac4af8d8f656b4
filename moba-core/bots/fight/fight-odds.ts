import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { clamp, dist } from '#core/kernel/geometry';
import { isInTurretReach } from '#core/lanes/structures/turret-reach';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * The expected result of a fight between everyone nearby, if it took place between the hero and this enemy:
 * 1 is even, 2 is like two against one. A side's strength is its damage multiplied by the damage it can
 * take. Allocates nothing.
 */
export function weighFightOdds(
  { world, hero, allies, visibleEnemies }: BotActionContext,
  enemy: Unit,
): number {
  site.x = (hero.x + enemy.x) / 2;
  site.y = (hero.y + enemy.y) / 2;
  const own = strengthOf(allies, turretHarm(world.allStructures, hero, enemy));
  const theirs = strengthOf(visibleEnemies, turretHarm(world.allStructures, enemy, hero));
  return Math.sqrt(own / Math.max(1, theirs));
}

const site: Vec2 = { x: 0, y: 0 };

/** Heroes count fully up to the first distance and not at all from the second one. */
const PRESENT = 800;
const ABSENT = 1700;

function strengthOf(heroes: readonly Unit[], turretHarmRate: number): number {
  let harmRate = turretHarmRate;
  let toughness = 0;
  for (let i = 0; i < heroes.length; i++) {
    const hero = heroes[i]!;
    const presence = clamp((ABSENT - dist(hero.x, hero.y, site.x, site.y)) / (ABSENT - PRESENT), 0, 1);
    if (presence === 0) continue;
    const { armor, mr, maxHp } = hero.stats;
    // A hero's damage counts less the less health it has, because it will soon die or leave.
    harmRate += presence * harmRateOf(hero) * Math.min(1, hero.hp / (STAYING_HEALTH * maxHp));
    toughness += presence * (hero.hp + getShieldTotal(hero)) * (1 + (armor + mr) / 200);
  }
  return harmRate * toughness;
}

const STAYING_HEALTH = 0.4;
const SKILL_HARM_PER_LEVEL = 7;
const SKILL_HARM_PER_POWER = 0.35;

/** Approximate damage per second. */
function harmRateOf({ stats: { ad, as, crit, critMult, ap, bonusAd }, level }: Unit): number {
  const attacks = ad * as * (1 + crit * (critMult - 1));
  return attacks + SKILL_HARM_PER_LEVEL * level + SKILL_HARM_PER_POWER * (ap + bonusAd);
}

/** Factor for turrets, because their damage increases with consecutive shots. */
const TURRET_HEAT = 1.5;

function turretHarm(structures: readonly Unit[], defender: Unit, attacker: Unit): number {
  for (let i = 0; i < structures.length; i++) {
    const turret = structures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team !== defender.team) continue;
    if (isInTurretReach(turret, attacker)) return TURRET_HEAT * turret.stats.ad * turret.stats.as;
  }
  return 0;
}
