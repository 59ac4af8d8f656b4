import {
  applyItemDamageDealtPassives,
  applyItemDamageTakenPassives,
} from '#core/content/items/damage-passives';
import { applyRuneDamageDealtProcs } from '#core/content/runes/rune-triggers';
import { applySiegePioneerRearEyeProc } from '#core/jungle/epic/siege-pioneer';
import { applyTurretAggroForSummonDamage } from '#core/lanes/structures/turret-targeting';
import type { DamageRequest, DamageResult } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

/**
 * All reactions to a hit. Not called for damage that is itself a reaction or has no source. Damage dealt by
 * a reaction must set `isProc`; otherwise two reactions could trigger each other forever.
 */
export function dispatchPostDamageHooks(
  world: MatchWorld,
  request: DamageRequest,
  result: DamageResult,
): void {
  const { source, target } = request;
  if (!source) return;
  const now = world.timeSec;
  const telemetry = world.ai.telemetry;
  const damageCtx = world.getDamageCtx();
  const dealt = result.postMitigationDamage;

  if (target.kind === 'monster') {
    const hero = creditedHero(world, source);
    const amount = dealt > 0 ? dealt : request.amount;
    if (hero) {
      world.jungle.onMonsterDamagedByHero(target, hero, now, world.units, amount, damageCtx, telemetry);
    }
  }
  if (dealt <= 0) return;

  applyItemDamageDealtPassives(request, damageCtx);
  applyItemDamageTakenPassives(request, damageCtx);
  applyRuneDamageDealtProcs(request, damageCtx);
  world.jungle.onHeroDealDamage(source, target, request.isAutoAttack === true, now, damageCtx);
  if (source.kind === 'hero' && target.kind === 'hero') world.jungle.onHeroTakeHeroDamage(target, now);
  if (source.kind === 'hero' && target.kind === 'summon') {
    applySiegePioneerRearEyeProc(target, source, now, damageCtx, telemetry);
  }
  if (source.kind === 'summon' && target.kind === 'hero') {
    applyTurretAggroForSummonDamage(
      world.units,
      source,
      ownerOf(world, source),
      target,
      world.isUnitVisibleToTeam,
      now,
      world.getUnit,
      telemetry,
    );
  }
  target.customState._lastHitWasAoE = request.isAoE === true;
  source.heroDef?.passive?.onDamage?.(world, source, target, dealt, request.damageType);
  // A revived hero is safe for now; its passive must not waste a shield or an escape on that.
  if (result.triggeredRevive) return;
  target.heroDef?.passive?.onTakeDamage?.(world, target, source, dealt, request.damageType);
}

/** The source itself if it is a hero, otherwise the hero who owns the summoned unit. */
function creditedHero(world: MatchWorld, source: Unit): Unit | undefined {
  const credited = source.kind === 'summon' ? ownerOf(world, source) : source;
  return credited?.kind === 'hero' ? credited : undefined;
}

function ownerOf(world: MatchWorld, unit: Unit): Unit | undefined {
  return unit.ownerId === undefined ? undefined : world.getUnit(unit.ownerId);
}
