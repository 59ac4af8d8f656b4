/*
 * Sorts a killing blow into one kind by testing the request and its source in a fixed order, where
 * the first match wins.
 */
import { skillSlotForSourceKey } from '#core/combat/skill-keys';
import type { DamageRequest, LethalCause, LethalCauseKind } from '#core/model/damage';
import type { Unit } from '#core/model/unit';

/** Names what dealt the killing blow, for the kill feed and the death screen. */
export function resolveLethalCause(
  request: DamageRequest | null | undefined,
  source: Unit | null | undefined,
  killer: Unit | null | undefined,
): LethalCause {
  if (!request) return { causeKind: 'unknown' };
  const { sourceKey } = request;
  if (request.isFountainLaser) return cause('fountain', sourceKey ?? 'fountain_laser');
  // The kind of the source is tested before the flags of the request, so a turret's shot counts as
  // 'turret' even if it is flagged as an auto attack.
  if (source?.kind === 'turret') return cause('turret', sourceKey ?? 'turret_shot');
  if (source?.kind === 'monster') return cause('monster', sourceKey ?? 'monster_hit');
  // Stands before the isDoT test, so an ignite that ticks as a DoT is still a summoner spell.
  if (request.isSummonerSpell || sourceKey === 's_smite' || sourceKey === 's_ignite') {
    return cause('summoner_spell', sourceKey);
  }
  if (request.isPet || source?.kind === 'summon') return cause('summon', sourceKey);
  if (request.isDoT) return cause('dot', sourceKey);
  if (request.isAutoAttack) return cause('auto_attack', sourceKey ?? 'auto_attack');
  // If the kill is credited to a unit other than the source, an ability ends up as 'unknown'.
  if (request.isAbility && source && source === killer) {
    const skillSlot = skillSlotForSourceKey(killer, sourceKey);
    return { ...cause('skill', sourceKey), ...(skillSlot === undefined ? undefined : { skillSlot }) };
  }
  return cause('unknown', sourceKey);
}

function cause(causeKind: LethalCauseKind, causeId: string | undefined): LethalCause {
  return causeId === undefined ? { causeKind } : { causeId, causeKind };
}
