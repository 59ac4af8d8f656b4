import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/*
 * Who reacts when a hero harms an enemy hero. Turrets react to damage, hostile spells and crowd control.
 * Minions also react to the start of an attack and to skills aimed at the victim.
 */

/** A hero damaged an enemy hero. Minions ignore area damage, damage over time and triggered damage. */
export function onHeroDamagedHero(
  world: MatchWorld,
  attacker: Unit,
  victim: Unit,
  request?: DamageRequest,
): void {
  alertTurrets(world, attacker, victim);
  if (!request || drawsMinionAggro(request)) alertMinions(world, attacker, victim);
}

/** A hero used a hostile summoner spell on an enemy hero. */
export function onHeroSpellOnHero(world: MatchWorld, attacker: Unit, victim: Unit): void {
  alertTurrets(world, attacker, victim);
  alertMinions(world, attacker, victim);
}

/** A hero applied hostile crowd control to an enemy hero, which puts both in combat. */
export function notifyHeroHarmHero(world: MatchWorld, attacker: Unit, victim: Unit): void {
  const now = world.timeSec;
  attacker.lastCombatAt = now;
  attacker.lastHeroDamageDealtAt = now;
  victim.lastCombatAt = now;
  victim.lastHeroDamageTakenAt = now;
  onHeroSpellOnHero(world, attacker, victim);
}

/** Makes nearby minions defend a hero who is being attacked. */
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
