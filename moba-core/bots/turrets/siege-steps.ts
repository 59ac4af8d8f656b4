import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { findAttackableEnemyStructure } from '#core/bots/awareness/lanes/lane-queries';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { decisiveLead, partySize } from '#core/bots/awareness/team/party-size';
import { heroAttackDamageOn } from '#core/bots/fight/attack-damage';
import { castTemplateSelfW } from '#core/bots/guest-heroes/template-w';
import { isBigMinion } from '#core/bots/lane/last-hit-choice';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { MODIFIER_FACTORS } from '#core/combat/damage/damage-modifiers';
import { distSq, isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

// ---------------------------------------------------------------- the last blow

/** Nobody retreats from a nexus that falls within a few seconds, because that ends the match. */
export function finishNexus({ seat, context }: BrainTurn): boolean {
  const { world, hero, team, allies, attackUnit, telemetry } = context;
  const nexus = world.allStructures.find((unit) => unit.kind === 'nexus' && unit.team !== team);
  if (!nexus?.alive || !nexus.selectable || !isWithin(hero, nexus, PARTY_RANGE)) return false;
  if (nexus.hp > ENDURANCE_SEC * attackersOf(nexus, allies).damagePerSec) return false;
  seat.currentIntent = 'SIEGE_TOWER';
  telemetry.recordIntent(hero.id, 'SIEGE_TOWER');
  attackUnit(nexus.id);
  return true;
}

// ---------------------------------------------------------------- attacking without minions

const LEAST_SKILL = 0.3;
/** Heroes already under the turret may stay with less health than is needed to start. */
const HEALTH = { toBegin: 0.65, toGoOn: 0.5, toFinish: 0.3 };
const COMMIT_SEC = 0.5;

/**
 * If hardly anybody can defend, a group attacks a turret without minions to distract it. The heroes take
 * turns in taking its shots, and fight whoever gets close on the spot. Unless the turret is nearly
 * destroyed, a wave has to be near enough to remove its protection.
 */
export function stormTurret(turn: BrainTurn): boolean {
  const { seat, context, now, order, health, assignment, canMove, visibleIds } = turn;
  const { world, hero, team, tier, visibleEnemies, moveTo, attackUnit } = context;
  if ((order !== 'GROUP_FIGHT' && order !== 'BACKDOOR') || isLaningPhase(world)) return false;
  if (seat.retreating || tier.macroTempoSkill < LEAST_SKILL) return false;
  if (world.ai.isDiveSuppressedByHumanRetreat(team, now)) return false;
  const targetId = assignment?.targetStructureId;
  const turret = targetId === undefined ? undefined : world.getUnit(targetId);
  if (!turret?.alive || !turret.turretData || !isWithin(hero, turret, PARTY_RANGE)) return false;
  const isFalling = fallsSoon(context, turret);
  if (turret.turretData.backdoorActive && !isFalling) return false;
  const isAtIt = hero.autoAttack.targetId === turret.id;
  const leastHealth = isFalling ? HEALTH.toFinish : isAtIt ? HEALTH.toGoOn : HEALTH.toBegin;
  if (health < leastHealth || !isLeftToUs(context, turret, isFalling)) return false;

  botMemory(hero)._diveCommitUntil = now + COMMIT_SEC;
  turn.isStorming = true;
  if (countWithin(visibleEnemies, hero, CONTACT) > 0) return false;
  seat.currentIntent = 'SIEGE_TOWER';
  context.telemetry.recordIntent(hero.id, 'SIEGE_TOWER');
  if (visibleIds.has(turret.id)) attackUnit(turret.id);
  else if (canMove) moveTo(turret.x, turret.y, true);
  return true;
}

const PARTY_RANGE = 1500;
const DEFENDER_RANGE = 2200;
/** Distance from which a hero considers fighting a defender. */
const CONTACT = 650;

/**
 * How long a hero can take a turret's shots. A turret that falls within this time is destroyed by whoever is
 * there, even without a wave. If nobody defends it, the attackers take turns.
 */
const ENDURANCE_SEC = 4;

function fallsSoon({ allies, visibleEnemies }: BotActionContext, turret: Unit): boolean {
  const { count, damagePerSec } = attackersOf(turret, allies);
  const share = turret.turretData?.backdoorActive ? MODIFIER_FACTORS.turretBackdoor : 1;
  const isAbandoned = countWithin(visibleEnemies, turret, DEFENDER_RANGE) === 0;
  return turret.hp <= damagePerSec * share * ENDURANCE_SEC * (isAbandoned ? count : 1);
}

function attackersOf(structure: Unit, allies: readonly Unit[]): { count: number; damagePerSec: number } {
  let count = 0;
  let damagePerSec = 0;
  for (const ally of allies) {
    if (!ally.alive || !isWithin(ally, structure, PARTY_RANGE)) continue;
    count++;
    damagePerSec += heroAttackDamageOn(ally, structure) * ally.stats.as;
  }
  return { count, damagePerSec };
}

function isLeftToUs(
  { world, allies, visibleEnemies }: BotActionContext,
  turret: Unit,
  isFalling: boolean,
): boolean {
  const { teamSize } = world.mode;
  const attackers = countWithin(allies, turret, PARTY_RANGE);
  const defenders = countWithin(visibleEnemies, turret, DEFENDER_RANGE);
  if (isFalling) return attackers >= defenders;
  return attackers > 1 && attackers >= Math.max(partySize(teamSize), defenders + decisiveLead(teamSize));
}

// ---------------------------------------------------------------- attacking behind a wave

const BEGINNERS_MISTAKES = 0.35;

/**
 * A beginner takes outer turrets by itself, but attacks those behind them only in company. Otherwise new
 * players who lose their lane would lose the match to a single opponent.
 */
export function daresToSiege(
  { world, tier, allies }: BotActionContext,
  { kind, x, y, turretData }: Unit,
): boolean {
  if (kind !== 'turret' || turretData?.tier === 'T1' || tier.mistakeRate < BEGINNERS_MISTAKES) return true;
  return countWithin(allies, { x, y }, PARTY_RANGE) >= Math.min(2, world.mode.teamSize);
}

export function siegeTower(turn: BrainTurn): boolean {
  const { seat, context, siegeStructure, isSiegeSafe, canMove, visibleIds } = turn;
  if (seat.currentIntent !== 'SIEGE_TOWER' || !siegeStructure || !isSiegeSafe) return false;
  if (!visibleIds.has(siegeStructure.id)) {
    // Structures on raised ground are not visible from below, so the hero walks towards them first.
    if (canMove) context.moveTo(siegeStructure.x, siegeStructure.y, true);
    return true;
  }
  const minion = findMinionBetween(turn, siegeStructure);
  if (!minion) castTemplateSelfW(context.world, context.hero);
  context.attackUnit((minion ?? siegeStructure).id);
  return true;
}

const LEAST_LAST_HIT_RATE = 0.45;
const NEARLY_DOWN = 0.18;
const FINISH_TEMPO_SKILL = 0.45;
const REACH_MARGIN = 10;
const SURE_HIT = 0.985;

/** A minion worth killing between two attacks on a turret. */
function findMinionBetween({ context, order, visibleIds }: BrainTurn, structure: Unit): Unit | undefined {
  const { world, hero, team, role, tier } = context;
  if (role === 'support' || tier.lastHitRate < LEAST_LAST_HIT_RATE || structure.kind !== 'turret') {
    return undefined;
  }
  const isOnSiege = order === 'GROUP_FIGHT' || order === 'CROSS_MAP_TRADE' || order === 'SPLIT_PUSH';
  if (structure.hp < NEARLY_DOWN * structure.stats.maxHp) return undefined;
  if (isOnSiege && tier.macroTempoSkill >= FINISH_TEMPO_SKILL) return undefined;
  let best: Unit | undefined;
  let bestValue = Number.NEGATIVE_INFINITY;
  for (const minion of world.units) {
    if (minion.kind !== 'minion' || !minion.alive || minion.team === team) continue;
    const reach = hero.stats.range + hero.radius + minion.radius + REACH_MARGIN;
    if (distSq(hero.x, hero.y, minion.x, minion.y) > reach * reach || !visibleIds.has(minion.id)) continue;
    if (minion.hp > SURE_HIT * heroAttackDamageOn(hero, minion)) continue;
    const value = (isBigMinion(minion) ? 300 : 100) - minion.hp;
    if (value <= bestValue) continue;
    best = minion;
    bestValue = value;
  }
  return best;
}

// ---------------------------------------------------------------- the siege pioneer

const PIONEER_RADIUS = 1650;

/** Summons the siege pioneer if there is a turret for it to attack. */
export function summonPioneer({ context }: BrainTurn): boolean {
  const { world, hero, lane } = context;
  if (!hero.customState.hasPioneerEye) return false;
  const structure = findAttackableEnemyStructure(world, hero, PIONEER_RADIUS);
  if (structure?.kind !== 'turret') return false;
  const turretLane = structure.turretData?.lane;
  return world.summonSiegePioneer(hero, turretLane && turretLane !== 'nexus' ? turretLane : lane) !== null;
}
