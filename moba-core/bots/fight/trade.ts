/*
 * Weighs one fight between a bot's hero and an enemy into a single signed score and the yes-or-no
 * decisions drawn from it. The score is the share of the target's health that the bot's side can
 * remove, minus the share of the hero's health that the other side can remove, plus small bonuses
 * and penalties for levels, cooldowns, items and risk. evaluateTrade gathers the damage of both
 * heroes first, then of allies, enemies, turret and minions, and compares the result with
 * thresholds that depend on the bot's awareness. Each call refills a module-level list and reads
 * the world's scratch list, so nothing may keep either of them.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { type BotDifficultyProfile, deriveBotCognition } from '#core/bots/difficulty/difficulty-profile';
import { estimateAttackDamageWindow } from '#core/bots/fight/damage-window';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { countLegendaries } from '#core/combat/unit-loadout';
import { clamp, distSq } from '#core/kernel/geometry';
import { turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import type { Team } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Evaluation of a fight between a bot's hero and one enemy hero, including everyone nearby. */
export interface TradeEvaluation {
  /**
   * Damage of the hero alone, already lowered if the target is expected to answer with s_exhaust.
   */
  myBurstDmg: number;
  /**
   * Health plus shields, and for keen bots the expected heal or barrier. It is at least 1, so
   * dividing by it works.
   */
  targetEffectiveHp: number;
  canSoloKill: boolean;
  /**
   * The target's damage in full plus the reduced share of other enemies near it.
   */
  enemyThreatDmg: number;
  minionCounterDmg: number;
  /** Positive if the bot has the advantage. */
  tradeAdvantage: number;
  /** Whether the bot may start or continue the fight. */
  safeToEngage: boolean;
  /** Whether the bot should use everything it has. */
  shouldAllIn: boolean;
}

/**
 * A missing option counts as zero and leaves the score unchanged.
 */
export interface TradeEvaluationOptions {
  /** How dangerous this enemy has been so far. */
  matchupDangerBias?: number;
  /** Probability that hidden enemies come to the lane. */
  fogLaneRisk?: number;
}

/** Below this value, a bot only considers its own health. */
const LEAST_AWARENESS = 0.25;
/** From this value on, it also considers spells, levels and items. */
const KEEN_AWARENESS = 0.45;
/**
 * Measured from the target, not from the bot's hero, for allies and enemies alike.
 */
const FIGHT_RADIUS_SQ = 850 * 850;
/** Other enemies count less, because they may not join. */
const ENEMY_SHARE = 0.75;
/**
 * Lower than the enemies' share, so equal numbers on both sides count slightly against the bot.
 */
const ALLY_SHARE = 0.65;
/**
 * A burst of 920 is enough against 1000 effective health.
 */
const SOLO_KILL = 0.92;
const RECALL_BONUS = 0.32;

/**
 * Runs on every turn near an enemy, including a plan of casts for each hero nearby, so it allocates only
 * its result.
 */
export function evaluateTrade(
  world: BotWorld,
  hero: Unit,
  target: Unit,
  allies: readonly Unit[],
  enemies: readonly Unit[],
  tactical: TacticalMap,
  profile: BotDifficultyProfile,
  { matchupDangerBias = 0, fogLaneRisk = 0 }: TradeEvaluationOptions = {},
): TradeEvaluation {
  const now = world.timeSec;
  const { tradeAwareness } = profile;

  // First the two opponents.
  let burst = estimateAttackDamageWindow(world, hero, target, allies, enemies, profile, tactical);
  let targetHp = Math.max(1, target.hp + getShieldTotal(target));
  // An enemy whose stasis is known to be on cooldown gets neither the extra health nor the exhaust
  // reduction below.
  const isStasisReady = !tactical.isEnemyStasisOnCd(target.id, now);
  if (target.kind === 'hero' && tradeAwareness >= KEEN_AWARENESS && isStasisReady) {
    if (holdsSpell(target, 's_heal') || holdsSpell(target, 's_barrier')) {
      // At level 10 and an awareness of 0.5 this adds (90 + 140) * 0.5 = 115 health.
      targetHp += (90 + 14 * target.level) * tradeAwareness;
    }
    // The exhaust only counts within its own range, whereas the heal and the barrier count at any
    // distance.
    const isInExhaustRange = distSq(hero.x, hero.y, target.x, target.y) <= EXHAUST_RANGE_SQ;
    if (isInExhaustRange && holdsSpell(target, 's_exhaust')) burst *= 1 - 0.14 * tradeAwareness;
  }
  // The lower bound of 1 keeps the division in the score finite.
  const heroHp = Math.max(1, hero.hp + getShieldTotal(hero));
  const canSoloKill = burst >= SOLO_KILL * targetHp;

  // Then everyone who would join.
  justHero[0] = hero;
  // The roles are swapped here: the target strikes, and the hero is the only one it can strike.
  let threat = estimateAttackDamageWindow(world, target, hero, enemies, justHero, profile);
  let enemyCount = 1;
  for (let i = 0; i < enemies.length; i++) {
    const enemy = enemies[i]!;
    // The target is skipped because its damage and its place in the count are already included.
    if (enemy === target || !isAtFight(enemy, target)) continue;
    enemyCount++;
    threat += ENEMY_SHARE * estimateAttackDamageWindow(world, enemy, hero, enemies, justHero, profile);
  }
  let allyDamage = 0;
  // Starts at 1 for the hero itself, as the enemy count does for the target.
  let allyCount = 1;
  for (let i = 0; i < allies.length; i++) {
    const ally = allies[i]!;
    if (ally === hero || !isAtFight(ally, target)) continue;
    allyCount++;
    allyDamage +=
      ALLY_SHARE * estimateAttackDamageWindow(world, ally, target, allies, enemies, profile, tactical);
  }
  // The turret adds damage but is not counted as an ally. It lifts the outnumbered rule further
  // down instead.
  const turret = findOwnTurretAt(world, hero, target);
  if (turret) allyDamage += turretDamage(turret, target);

  // Minions matter more while heroes have low levels.
  const isEarly = hero.level < 6;
  const { minionAggroWeight } = profile;
  const minionPressure = minionPressureOn(world, hero, hero.team, false);
  // From level 6 on, enemy minions weigh 0.35 instead of 1, while the help of own minions drops
  // from 0.85 to 0.25.
  const minionCounterDmg = minionPressure * minionAggroWeight * (isEarly ? 1 : 0.35);
  const minionHelp =
    minionPressureOn(world, target, hero.team, true) * minionAggroWeight * (isEarly ? 0.85 : 0.25);

  const isRecalling = isGoingHome(target);
  const { fogInference, matchupAdaptation } = deriveBotCognition(profile);
  // With 500 damage against 1000 health and 300 damage coming back at 1000 health, the score
  // starts at 0.5 - 0.3 = 0.2 before the other terms.
  const tradeAdvantage =
    (burst + allyDamage + minionHelp) / targetHp -
    (threat + minionCounterDmg) / heroHp +
    levelSpike(world, hero, target, tradeAwareness, allyCount >= 2 && minionPressure < 0.28 * heroHp) +
    knownWeaknesses(world, hero, target, tactical, profile, canSoloKill) +
    (isRecalling ? RECALL_BONUS : 0) -
    fogLaneRisk * 0.28 * fogInference -
    matchupDangerBias * matchupAdaptation;

  const danger = tactical.sampleDanger(target.x, target.y);
  // Being fewer does not matter when the hero can kill the target alone or an own turret covers
  // the spot.
  const isOutnumbered = enemyCount > allyCount && !canSoloKill && !turret;
  // A slightly losing trade still passes. Bots with an awareness of 0.65 or more accept less of a
  // loss than the others.
  const isWinning = tradeAdvantage >= (tradeAwareness >= 0.65 ? -0.1 : -0.18);
  const isFavourable =
    !isOutnumbered && danger < 3.2 && (isWinning || canSoloKill || turret !== undefined || isRecalling);
  const health = healthRatio(hero);
  // The least aware bots look at their own health alone. For the others, greater numbers can
  // replace a favourable score if health and danger allow it.
  const safeToEngage =
    tradeAwareness < LEAST_AWARENESS
      ? health > 0.28
      : isFavourable || (allyCount > enemyCount && health > 0.42 && danger < 3.4);
  // Implies safeToEngage, so a caller never sees an all-in for a fight that was turned down.
  const shouldAllIn =
    safeToEngage &&
    (canSoloKill ||
      (isRecalling && healthRatio(target) < 0.45) ||
      (burst + allyDamage >= 0.95 * targetHp && allyCount >= enemyCount) ||
      tradeAdvantage >= 0.35);
  return {
    myBurstDmg: burst,
    targetEffectiveHp: targetHp,
    canSoloKill,
    enemyThreatDmg: threat,
    minionCounterDmg,
    tradeAdvantage,
    safeToEngage,
    shouldAllIn,
  };
}

/**
 * Read only when evaluateTrade runs, by which time the module has finished loading, so it may
 * stand below its use.
 */
const EXHAUST_RANGE_SQ = 680 * 680;
/** Reused list containing only the bot's hero, as the target of all enemies. */
const justHero: Unit[] = [];

/**
 * Either of the two spell slots may hold it, and a unit without spells never does.
 */
function holdsSpell({ spells }: Unit, spellId: string): boolean {
  return spells !== null && (spells[0]?.spellId === spellId || spells[1]?.spellId === spellId);
}

function isAtFight({ alive, x, y }: Unit, target: Unit): boolean {
  return alive && distSq(x, y, target.x, target.y) <= FIGHT_RADIUS_SQ;
}

/** Whether the unit is recalling or teleporting. */
export function isGoingHome({ channelState }: Unit): boolean {
  return channelState?.kind === 'recall' || channelState?.kind === 'teleport';
}

// ---------------------------------------------------------------- turrets

const TURRET_MARGIN = 35;

/**
 * Returns the first matching turret in list order, not the nearest. The target's radius and the
 * margin widen the reach.
 */
function findOwnTurretAt({ allStructures }: World, hero: Unit, target: Unit): Unit | undefined {
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (!turret.alive || !turret.turretData || turret.team !== hero.team) continue;
    const reach = turretReachWithMargin(turret, target.radius, TURRET_MARGIN);
    if (distSq(turret.x, turret.y, target.x, target.y) <= reach * reach) return turret;
  }
  return undefined;
}

function turretDamage({ stats, turretData }: Unit, target: Unit): number {
  // A turret already aiming at the target gets more shots in than one that must switch first.
  const shots = turretData?.currentTargetId === target.id ? 2.6 : 1.7;
  // With 200 attack damage, 2.6 shots and 100 armor this gives 200 * 2.6 * 100 / 200 = 260.
  // Negative armor counts as zero.
  return (stats.ad * shots * 100) / (100 + Math.max(0, target.stats.armor));
}

// ---------------------------------------------------------------- knowledge of skilled bots

const SPIKE_UNTIL_SEC = 420;
const LEVEL_TWO_UNTIL_SEC = 230;

/** Whoever gets a new skill first has an advantage for a while. */
function levelSpike(
  { timeSec }: World,
  { level }: Unit,
  { level: targetLevel }: Unit,
  tradeAwareness: number,
  hasBacking: boolean,
): number {
  // Equal levels end here, so the lines below only deal with a real difference.
  if (timeSec >= SPIKE_UNTIL_SEC || tradeAwareness < 0.5 || level === targetLevel) return 0;
  // Without backing, level 2 against level 1 falls through to the ordinary bonus of 0.22.
  if (timeSec < LEVEL_TWO_UNTIL_SEC && level === 2 && targetLevel === 1 && hasBacking)
    return 0.3 * tradeAwareness;
  // Being ahead only counts at a spike: level 6 against 5 earns the bonus, level 5 against 4 earns
  // nothing.
  if (level > targetLevel) return isSpike(level) ? 0.22 * tradeAwareness : 0;
  return isSpike(targetLevel) ? -0.22 * tradeAwareness : 0;
}

function isSpike(level: number): boolean {
  return level === 2 || level === 3 || level === 6;
}

/** Compares spells, items and streaks of both heroes. */
function knownWeaknesses(
  { timeSec: now }: World,
  hero: Unit,
  target: Unit,
  tactical: TacticalMap,
  { tradeAwareness, retreatCaution }: BotDifficultyProfile,
  canSoloKill: boolean,
): number {
  const { _punishEnemyId, _punishEnemyUntil } = botMemory(hero);
  let sum = 0;
  // The floor of 0.45 gives even unaware bots a bonus of 0.09 for the enemy they mean to punish.
  if (_punishEnemyId === target.id && now < _punishEnemyUntil) sum += 0.2 * Math.max(0.45, tradeAwareness);
  if (tradeAwareness >= KEEN_AWARENESS) {
    const isUltOnCd = tactical.isEnemyUltOnCd(target.id, now);
    let known = 0;
    // Both spells being down already covers Flash, so only one of the two bonuses applies.
    if (tactical.isEnemyBothSummonersOnCd(target.id, now)) known += 0.22;
    else if (tactical.isEnemyFlashOnCd(target.id, now)) known += 0.1;
    if (tactical.isEnemyHardCcOnCd(target.id, now)) known += 0.15;
    // An enemy ultimate that may be ready only hurts when both heroes have reached level 6 and the
    // hero's own is unlearned-proof far away.
    if (isUltOnCd) known += 0.12;
    else if (target.level >= 6 && hero.level >= 6 && isUltimateFar(hero)) known -= 0.12;
    if (!canSoloKill && getShieldTotal(target) >= 0.14 * target.stats.maxHp) known -= 0.16;
    // The clamp holds the item lead to two, so it moves this sum by at most 0.28 either way.
    known += 0.14 * clamp(countLegendaries(hero) - countLegendaries(target), -2, 2);
    sum += known * tradeAwareness;
  }
  // A cautious hero on a streak of four or more asks for a better trade, above all against a
  // target that keeps dying.
  if (hero.killStreak >= 4 && retreatCaution >= 0.6) {
    sum -= 0.14 * retreatCaution;
    if (!canSoloKill && target.deathStreak >= 3) sum -= 0.1;
  }
  return sum;
}

/**
 * An ultimate that has not been learned does not count as far.
 */
function isUltimateFar({ skills }: Unit): boolean {
  return skills !== null && skills.R.rank > 0 && skills.R.cooldownRemaining > 3.5;
}

// ---------------------------------------------------------------- minions

const OWN_RADIUS = 560;
const ENEMY_RADIUS = 600;
const OWN_SEC = 2.2;
const ENEMY_SEC = 2.5;

/** Damage that minions could deal to a hero during a fight: those of the given team, or all others. */
function minionPressureOn({ spatialHash, ai }: BotWorld, hero: Unit, team: Team, isOwn: boolean): number {
  // The query fills this shared list and returns how many entries are valid. Anything beyond that
  // count must not be read.
  const around = ai.spatialScratch;
  const count = spatialHash.queryRadius(hero.x, hero.y, isOwn ? OWN_RADIUS : ENEMY_RADIUS, around);
  let damage = 0;
  for (let i = 0; i < count; i++) {
    const { kind, alive, team: side, stats } = around[i]!;
    // The comparison selects the given team's minions if isOwn is true and those of all other
    // sides if it is false.
    if (kind === 'minion' && alive && (side === team) === isOwn) damage += stats.ad * stats.as;
  }
  // Three minions with 20 damage and one attack per second deal 60 * 2.5 = 150 in the enemy
  // window, which 50 armor lowers to 100.
  return (damage * (isOwn ? OWN_SEC : ENEMY_SEC) * 100) / (100 + Math.max(0, hero.stats.armor));
}
