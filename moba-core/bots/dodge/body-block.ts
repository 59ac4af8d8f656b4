/*
 * Steps into the path of an enemy skillshot when a hurt carry stands behind the hero. The bot's
 * own fitness is checked once, then each missile for its kind, its timing and whom it threatens.
 * The point on its path must be walkable, not exposed to an enemy turret and low in danger. The
 * first missile that passes starts a sidestep and ends the search. Its id goes into the set that
 * dodgeMissiles also reads, so the two behaviours do not undo each other.
 */
import { perceivesThreat } from '#core/bots/awareness/enemies/perception';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { aheadOfMissile, isBeyondRange, leftOfMissile } from '#core/bots/dodge/missile-line';
import { rolledThreats, startSidestep } from '#core/bots/dodge/sidestep';
import { isMajorSkillshot } from '#core/bots/dodge/threat-kinds';
import { isCarry } from '#core/bots/fight/hero-kinds';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { isPointUnderEnemyTurretUnsafe } from '#core/bots/turrets/turret-cover';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { Missile } from '#core/model/skills';
import type { Unit } from '#core/model/unit';

const DANGER_LIMIT = 4.5;

/** Moves into a skillshot to protect an injured damage dealer; returns whether the bot does so. */
export function tryBodyBlockSkillshot(context: BotActionContext): boolean {
  const { world, hero, team, tactical, telemetry } = context;
  const { missiles } = world.primitives;
  if (missiles.length === 0 || !protectsOthers(context)) return false;
  for (let i = 0; i < missiles.length; i++) {
    const missile = missiles[i]!;
    const { x, y, dirX, dirY, speed, id } = missile;
    if (!canBeBlocked(context, missile)) continue;
    const along = aheadOfMissile(missile, hero);
    if (!isInReach(missile, hero, along) || !threatensCarry(context, missile, along)) continue;
    // The point on the missile's path that is level with the hero. A missile at (3600, 3100)
    // flying towards -x, with the hero at (3000, 3000), gives along = 600 and the point (3000,
    // 3100).
    const to = { x: x + dirX * along, y: y + dirY * along };
    if (!world.navGrid.isWalkable(to.x, to.y, team)) continue;
    if (isPointUnderEnemyTurretUnsafe(world, team, to.x, to.y, hero.radius)) continue;
    if (tactical.sampleDanger(to.x, to.y) >= DANGER_LIMIT) continue;

    telemetry.incHero(hero.id, 'peelActions');
    // Marked as decided, so that the hero does not dodge it afterwards.
    rolledThreats(hero, '_dodgeRolledMissiles').add(id);
    const seconds = Math.min(0.42, along / Math.max(1, speed) + 0.05);
    startSidestep(context, { to, seconds, threat: { kind: 'missile', id } });
    return true;
  }
  return false;
}

const LEAST_SKILL = 0.62;
const FIT_HEALTH = 0.55;

function protectsOthers({ hero, tier, role, allies }: BotActionContext): boolean {
  // The allies can include the hero itself, which threatensCarry skips, so a list of one may hold
  // nobody to protect.
  if (tier.teamfightSkill < LEAST_SKILL || allies.length < 2) return false;
  if (hero.autoAttack.phase === 'windup' || healthRatio(hero) < FIT_HEALTH) return false;
  if (role === 'support') return true;
  const { archetype, isPeeler } = getBotHeroProfile(hero.heroId ?? '');
  return archetype === 'tank' || isPeeler;
}

const LEAST_RADIUS = 55;

function canBeBlocked(context: BotActionContext, missile: Missile): boolean {
  const { alive, team, kind, isTurretShot, pierce, key, radius } = missile;
  if (!alive || team === context.team || kind === 'homing' || isTurretShot || pierce) return false;
  // perceivesThreat comes last because its first call for a missile starts the bot's reaction
  // time.
  return (radius >= LEAST_RADIUS || isMajorSkillshot(key, radius)) && perceivesThreat(context, missile);
}

const LONGEST_STEP = 225;

/** Whether the hero can get in the way in time and is not there yet. */
function isInReach(missile: Missile, hero: Unit, along: number): boolean {
  if (along < 45 || isBeyondRange(missile, along)) return false;
  const aside = Math.abs(leftOfMissile(missile, hero));
  // Within 0.65 of the radius the hero already stands in the way: for a radius of 60, up to 39
  // units from the path.
  if (aside <= 0.65 * missile.radius || aside > LONGEST_STEP) return false;
  const seconds = along / Math.max(1, missile.speed);
  // The walk must end 0.03 s before the missile arrives. With 100 units to walk and 0.67 s of
  // flight, even the lowest assumed speed of 220 is enough, as it takes 0.45 s.
  return seconds >= 0.08 && aside / Math.max(220, hero.stats.ms) <= seconds - 0.03;
}

const HURT = 0.58;

function threatensCarry({ hero, allies }: BotActionContext, missile: Missile, heroAlong: number): boolean {
  for (const ally of allies) {
    if (ally === hero || !ally.alive || healthRatio(ally) > HURT || !isCarry(ally)) continue;
    const along = aheadOfMissile(missile, ally);
    // The ally must be over 40 units farther along the path than the hero, or the missile could
    // reach the ally before the hero can stop it.
    if (along <= heroAlong + 40 || isBeyondRange(missile, along)) continue;
    if (Math.abs(leftOfMissile(missile, ally)) <= missile.radius + ally.radius + 32) return true;
  }
  return false;
}
