/*
 * Chooses and casts the next skill of a template hero in a fight. The state of both heroes is
 * gathered once into an Exchange, which the steps then read without changing it. The steps run in
 * a fixed order, W or E first, then Q, then R, and the first one that reports a cast ends the
 * turn's combo. Q also leads to the Flash engage when the target is out of its reach. Steps report
 * failure by returning false, which hands the turn to the next one.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio, manaRatio } from '#core/bots/awareness/unit-ratios';
import { isPrizedTarget } from '#core/bots/fight/hero-kinds';
import { upcomingEpicObjectivePos } from '#core/bots/objectives/objective-timers';
import { predictAimPoint } from '#core/bots/skills/aim';
import { castDirectionalSkill, castPointSkill } from '#core/bots/skills/guarded-casts';
import { castSelfSkill, countAdvancedCombo, countBasicCombo } from '#core/bots/skills/self-casts';
import { isSkillReady, skillRangeOr } from '#core/bots/skills/skills';
import { announceTeamEngage } from '#core/bots/skills/team-engage';
import { shouldCastUltimate } from '#core/bots/skills/ultimate';
import { castFlash } from '#core/bots/spells/flash';
import { flashSlot } from '#core/bots/spells/loadout-slots';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { hasSmite } from '#core/content/items/shop';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq, normalize, pointBetween } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import { hasMinionCoverAtTurret } from '#core/lanes/structures/turret-threat';
import type { Unit } from '#core/model/unit';

/** The input for the steps of the combo. */
interface Exchange {
  readonly context: BotCombatContext;
  /**
   * Handed in by the caller and not measured again between the steps.
   */
  readonly distance: number;
  readonly archetype: BotArchetype;
  readonly isAgainstHero: boolean;
  readonly isMelee: boolean;
  readonly health: number;
  readonly targetHealth: number;
  readonly mana: number;
  /** Whether somebody has just harmed the hero. */
  readonly isHurt: boolean;
  /** Stacks of the hero's passive. */
  readonly stacks: number;
}

/**
 * A hero with this many stacks casts E and Q even when it would otherwise save mana.
 */
const FULL_STACKS = 4;
const CAST_SEC = 0.14;
const Q_SPEED = 1950;

/** The combo of heroes with the template kit: line shot, self-buff, cone and ground area. */
export function runTemplateHeroCombo(context: BotCombatContext, distance: number): boolean {
  const { world, hero, target } = context;
  const now = world.timeSec;
  // Health, mana and stacks are read here once, so all steps judge the same moment.
  const exchange: Exchange = {
    context,
    distance,
    archetype: getBotHeroProfile(hero.heroId ?? '').archetype,
    isAgainstHero: target.kind === 'hero',
    isMelee: hero.stats.rangeType === 'melee',
    health: healthRatio(hero),
    targetHealth: healthRatio(target),
    mana: manaRatio(hero),
    isHurt: now - hero.lastHeroDamageTakenAt < 1.35 || now - hero.lastDamagedAt < 0.9,
    stacks: hero.buffs.find(({ key }) => key === `${hero.heroId}_p_stacks`)?.stacks ?? 0,
  };
  // A support's W comes before E, while for the other archetypes E goes first and W follows only
  // if E was not cast.
  const hasCast = supportWithW(exchange) || strikeWithE(exchange) || strengthenWithW(exchange);
  if (hasCast) countBasicCombo(context);
  // Q and R keep their own combo counts, because a Flash engage and an ultimate count as advanced.
  return hasCast || shootWithQ(exchange) || strikeWithR(exchange);
}

// ---------------------------------------------------------------- W and E

function supportWithW({ context, archetype, health, distance, isHurt }: Exchange): boolean {
  const { world, hero, allies } = context;
  if (archetype !== 'support' || !isSkillReady(world, hero, 'W')) return false;
  // An ally needs help if it is below 68% health or was harmed by a hero within the last 1.25
  // seconds.
  const isNeeded = allies.some(
    (ally) =>
      ally !== hero &&
      ally.alive &&
      distSq(hero.x, hero.y, ally.x, ally.y) <= 415 * 415 &&
      (healthRatio(ally) < 0.68 || world.timeSec - ally.lastHeroDamageTakenAt < 1.25),
  );
  // With no ally in need, the support casts for itself when below 64% health, or when hurt with
  // the target within 255 units.
  if (!isNeeded && health >= 0.64 && (distance > 255 || !isHurt)) return false;
  return castSelfSkill(world, hero, 'W');
}

function strikeWithE({ context, distance, isAgainstHero, mana, targetHealth, stacks }: Exchange): boolean {
  const { world, hero, target, tier, tactical } = context;
  // A skill range of 360 gives a reach of 400, and a very short range still counts as 260 before
  // the 40 are added.
  const reach = Math.max(260, skillRangeOr(hero, 'E', 360)) + 40;
  if (distance > reach || !isSkillReady(world, hero, 'E')) return false;
  // Nearly out of mana, the hero holds E against a healthy enemy hero unless its stacks are full.
  // Other targets are not subject to this.
  if (isAgainstHero && mana < 0.14 && targetHealth > 0.45 && stacks < FULL_STACKS) return false;
  // The 0 stands where Q passes its projectile speed, so the cast time is the only delay given.
  const { x, y } = predictAimPoint(world, hero, target, 0, CAST_SEC, tier, tactical);
  return castDirectionalSkill(world, hero, 'E', x, y, target);
}

function strengthenWithW(exchange: Exchange): boolean {
  const { world, hero } = exchange.context;
  // Supports are excluded because supportWithW has already decided for them.
  if (exchange.archetype === 'support' || !isSkillReady(world, hero, 'W')) return false;
  return isWorthStrengthening(exchange) && castSelfSkill(world, hero, 'W');
}

function isWorthStrengthening(exchange: Exchange): boolean {
  const { context, distance, archetype, isAgainstHero, isMelee } = exchange;
  const { health, targetHealth, mana, isHurt, stacks } = exchange;
  const { hero, target, visibleEnemies } = context;
  const { range } = hero.stats;
  const isCharged = stacks >= FULL_STACKS;
  const isFrontliner = archetype === 'tank' || archetype === 'fighter';
  // Tanks and fighters strengthen themselves earlier, at 78% health instead of 70%.
  if (health < (isFrontliner ? 0.78 : 0.7)) return true;
  if (isHurt && distance <= Math.max(range + 150, 440)) return true;
  // Up close almost any sign of a real fight is enough, and against a target that is no hero
  // closeness alone suffices.
  if (distance <= 265 && (!isAgainstHero || targetHealth < 0.94 || health < 0.9 || isCharged)) return true;
  // The rules that follow spend W on chasing or attacking, which is reserved for enemy heroes.
  if (!isAgainstHero) return false;
  // With a range of 150, a melee hero counts as chasing from just over 210 up to 680 units.
  const isChasing = isMelee && distance > range + 60 && distance <= 680;
  if (isChasing && targetHealth < 0.85 && mana >= 0.32) return true;
  const isAttacker = archetype === 'marksman' || archetype === 'assassin' || archetype === 'fighter';
  // Adding both radii measures the gap between the edges of the units, with 45 units of slack.
  if (!isAttacker || distance > range + hero.radius + target.radius + 45 || mana < 0.28) return false;
  return targetHealth < 0.82 || isCharged || visibleEnemies.length >= 2;
}

// ---------------------------------------------------------------- Q

const EARLY_SEC = 540;

function shootWithQ(exchange: Exchange): boolean {
  const { context, distance, isAgainstHero, mana, targetHealth, isHurt, stacks } = exchange;
  const { world, hero, target, tier, tactical } = context;
  if (!isSkillReady(world, hero, 'Q')) return false;
  const reach = Math.max(300, skillRangeOr(hero, 'Q', 620)) + 75;
  // Early in the game an unhurt hero keeps its last mana unless the target is weak or the stacks
  // are full.
  const savesMana =
    isAgainstHero &&
    world.timeSec < EARLY_SEC &&
    mana < 0.22 &&
    targetHealth > 0.34 &&
    !isHurt &&
    stacks < FULL_STACKS;
  // When only mana is the reason, the target is within reach, so engageWithFlash refuses at once
  // and no Q is cast.
  if (distance > reach || savesMana) return engageWithFlash(exchange, reach);
  const { x, y } = predictAimPoint(world, hero, target, Q_SPEED, CAST_SEC, tier, tactical);
  const hasCast = castDirectionalSkill(world, hero, 'Q', x, y, target);
  if (hasCast) countBasicCombo(context);
  return hasCast;
}

/**
 * Limits both the gap beyond Q's reach and the Flash itself. With a reach of 695, targets up to
 * 1065 away qualify, and a full Flash brings the farthest just within reach.
 */
const LONGEST_ENGAGE = 370;

/** Uses Flash to reach an enemy who cannot escape, and attacks. */
function engageWithFlash(exchange: Exchange, reach: number): boolean {
  const { context, distance } = exchange;
  const { world, hero, target } = context;
  if (distance <= reach || distance > reach + LONGEST_ENGAGE || !isFitToEngage(exchange)) return false;
  const slot = flashSlot(hero);
  // The roll comes last, so chance is only consulted when everything before it allows the engage.
  if (slot < 0 || isNeededAtObjective(context) || !context.rollChance(engageChance(context))) return false;
  const towards = normalize(target.x - hero.x, target.y - hero.y);
  // Aims to end 80 units inside the reach. A target only 5 units too far would need 85, which the
  // lower bound raises to 120.
  const length = Math.min(LONGEST_ENGAGE, Math.max(120, distance - reach + 80));
  const x = hero.x + towards.x * length;
  const y = hero.y + towards.y * length;
  // The landing spot is checked before the cast, since a Flash cannot be taken back.
  if (isLandingUnsafe(context, x, y)) return false;
  if (!castFlash(world, hero, slot, { x, y })) return false;
  // Recorded only after Flash was cast, so a refused cast leaves no trace in the memory.
  botMemory(hero)._lastFlashEngageAt = world.timeSec;
  announceTeamEngage(context, target);
  if (!castDirectionalSkill(world, hero, 'Q', target.x, target.y, target)) return false;
  countAdvancedCombo(context);
  return true;
}

function isFitToEngage({ context, isAgainstHero, targetHealth, health }: Exchange): boolean {
  const { world, hero, target, tier, takeover, visibleEnemies, allies, tactical } = context;
  // Only a hero at 32% health or less is worth Flash, and the attacker needs at least 48% itself.
  if (takeover || !isAgainstHero || targetHealth > 0.32 || health < 0.48) return false;
  if (tier.comboAdvancedRate < 0.35 || tier.comboCancelSkill < 0.25) return false;
  if (visibleEnemies.length > countWithin(allies, hero, 1050)) return false;
  const { archetype } = getBotHeroProfile(target.heroId ?? '');
  // A support is only worth it if its Flash is known to be on cooldown. Without a tactical map
  // this counts as unknown, so the answer is no.
  return archetype !== 'support' || tactical?.isEnemyFlashOnCd(target.id, world.timeSec) === true;
}

function isNeededAtObjective({ world, hero, target, tier }: BotCombatContext): boolean {
  // A target with Smite or a prized one justifies Flash even while an objective is near.
  if (tier.objectiveSetupSkill < 0.5 || hasSmite(target) || isPrizedTarget(target)) return false;
  const pit = upcomingEpicObjectivePos(world, 45);
  // Only a hero more than 2200 units from the pit is held back.
  return pit !== undefined && dist(hero.x, hero.y, pit.x, pit.y) > 2200;
}

/**
 * A rate of 0.7 becomes 0.9 if both summoner spells are down, 0.85 if only Flash is, and stays 0.7
 * otherwise.
 */
function engageChance({ world, target, tier, tactical }: BotCombatContext): number {
  const rate = tier.comboAdvancedRate;
  if (tactical?.isEnemyBothSummonersOnCd(target.id, world.timeSec)) return Math.min(0.98, rate + 0.2);
  if (tactical?.isEnemyFlashOnCd(target.id, world.timeSec)) return Math.min(0.96, rate + 0.15);
  return Math.min(0.85, rate);
}

function isLandingUnsafe({ world, hero }: BotCombatContext, x: number, y: number): boolean {
  const { team, radius, stats } = hero;
  if (!world.navGrid.isWalkable(x, y, team)) return true;
  // An enemy turret does not rule out a spot as long as minions give cover there.
  return world.allStructures.some(
    (turret) =>
      turret.kind === 'turret' &&
      turret.alive &&
      turret.team !== team &&
      dist(x, y, turret.x, turret.y) <= turretReach(turret, radius) + 35 &&
      !hasMinionCoverAtTurret(world.spatialHash, team, turret, stats.rangeType === 'melee'),
  );
}

// ---------------------------------------------------------------- R

const R_CAST_SEC = 0.22;
const CROWD_RADIUS_SQ = 320 * 320;
/**
 * Lets the ultimate be considered for a target beyond its range: 560 becomes 815. The aim is then
 * pulled back into range, so the area may still reach the target.
 */
const R_SPREAD = 255;

function strikeWithR(exchange: Exchange): boolean {
  const { context, distance, isMelee } = exchange;
  const { world, hero, target, visibleEnemies } = context;
  const range = Math.max(320, skillRangeOr(hero, 'R', 560));
  if (distance > range + R_SPREAD) return false;
  // Enemies are gathered around the target, which counts itself when it is among the visible ones.
  const crowd = visibleEnemies.filter(
    ({ alive, x, y }) => alive && distSq(target.x, target.y, x, y) <= CROWD_RADIUS_SQ,
  );
  if (!isUltimateWanted(exchange, crowd.length) || !shouldCastUltimate(context, true, isMelee)) return false;
  // A lone target is aimed at directly, which also keeps the list from being empty.
  const { x, y } = aimAtCrowd(context, crowd.length >= 2 ? crowd : [target], range);
  if (!castPointSkill(world, hero, 'R', x, y, target)) return false;
  announceTeamEngage(context, target);
  countAdvancedCombo(context);
  return true;
}

function isUltimateWanted(exchange: Exchange, crowdSize: number): boolean {
  const { context, distance, isMelee, health, targetHealth } = exchange;
  const { world, target, tactical } = context;
  // Two enemies close together or a target below 44% are reason enough, whatever the hero's own
  // health.
  if (crowdSize >= 2 || targetHealth < 0.44) return true;
  if (isMelee && targetHealth < 0.65 && health >= 0.32 && distance <= 480) return true;
  // Without a tactical map nobody counts as caught.
  const isCaught = tactical?.isEnemyFlashOnCd(target.id, world.timeSec) === true;
  return isCaught && targetHealth < 0.72 && health >= 0.34;
}

/** The expected centre of the group, limited to the skill's range. */
function aimAtCrowd(
  { world, hero, tier, tactical }: BotCombatContext,
  crowd: readonly Unit[],
  range: number,
) {
  // Adds up the mean of the predicted positions, each weighted by one over the group's size, so
  // the group must not be empty.
  const aim = { x: 0, y: 0 };
  for (const unit of crowd) {
    const { x, y } = predictAimPoint(world, hero, unit, 0, R_CAST_SEC, tier, tactical);
    aim.x += x / crowd.length;
    aim.y += y / crowd.length;
  }
  const distance = dist(hero.x, hero.y, aim.x, aim.y);
  if (distance <= range) return aim;
  // Stops 4 units short of the limit: with a range of 560 and a distance of 800 the fraction is
  // 556 / 800 = 0.695.
  return pointBetween(hero, aim, (range - 4) / distance);
}
