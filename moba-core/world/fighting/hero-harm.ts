import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/*
 * Who answers when a hero harms an enemy hero. Turrets answer damage, hostile spells and crowd control;
 * minions also answer attacks that only begin and skills aimed at the victim.
 */

/** Damage of a hero on an enemy hero. Area damage, damage over time and procs leave minions calm. */
export function onHeroDamagedHero(
  world: MatchWorld,
  attacker: Unit,
  victim: Unit,
  request?: DamageRequest,
): void {
  alertTurrets(world, attacker, victim);
  if (!request || drawsMinionAggro(request)) alertMinions(world, attacker, victim);
}

/** A hostile summoner spell of a hero landed on an enemy hero. */
export function onHeroSpellOnHero(world: MatchWorld, attacker: Unit, victim: Unit): void {
  alertTurrets(world, attacker, victim);
  alertMinions(world, attacker, victim);
}

/** A hostile crowd control of a hero landed on an enemy hero; it counts as combat of both. */
export function notifyHeroHarmHero(world: MatchWorld, attacker: Unit, victim: Unit): void {
  const now = world.timeSec;
  attacker.lastCombatAt = now;
  attacker.lastHeroDamageDealtAt = now;
  victim.lastCombatAt = now;
  victim.lastHeroDamageTakenAt = now;
  onHeroSpellOnHero(world, attacker, victim);
}

/** The minions' call for help, for a hero that threatens an enemy hero. */
export function alertMinionsOfAttack(world: MatchWorld, attacker: Unit, target: Unit): void {
  if (attacker.kind !== 'hero' || target.kind !== 'hero') return;
  if (attacker.team === target.team || target.team === 'neutral') return;
  alertMinions(world, attacker, target);
}

function drawsMinionAggro(request: DamageRequest): boolean {
  return request.drawsMinionAggro ?? !(request.isAoE || request.isDoT || request.isProc);
}

function alertTurrets(world: MatchWorld, attacker: Unit, victim: Unit): void {
  world.structures.onHeroHarmHero(
    world.units,
    attacker,
    victim,
    world.isUnitVisibleToTeam,
    world.timeSec,
    world.getUnit,
    world.ai.telemetry,
  );
}

function alertMinions(world: MatchWorld, attacker: Unit, victim: Unit): void {
  world.minions.onHeroHarmHero(
    world.units,
    attacker,
    victim,
    world.timeSec,
    world.ai.telemetry,
    world.isUnitVisibleToTeam,
    world.getUnit,
  );
}
