/*
 * Follows what the hero does in its combat core and carries it over into the stage run. Each
 * counted cast is filed in `coreCasts` under its slot, and later damage is traced back to it by
 * cause id, to credit trial hits and settle the aim chance the cast opened. Healing is matched to
 * the Q cast by tick instead. A cast must therefore be observed before the damage and healing that
 * it causes.
 */
import { noteCounterAttack, openAimChance, SUCCESS, settleChance } from '#adventure/stage/run/run-lesson';
import type { SandboxHero } from '#adventure/stage/run/sandbox-hero';
import { isDrillExecution } from '#adventure/stage/run/trial-segments';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { CastEvent, DamageEvent, HealEvent, MatchEvent } from '#core/model/match-events';

export const CORE_HIT_COLOR = '#DFB658';
export const SKILL_HEAL_COLOR = '#62D48A';

/** Second halves of skills with two casts; only the first one is counted. */
const UNCOUNTED_CASTS: readonly string[] = ['pk_daomei_e', 'pk_daomei_w_recast'];

/** Converts events of a hero's sandbox to events of the run and records for lessons and trials. */
export function observeCoreEvent(hero: SandboxHero, event: MatchEvent): void {
  const heroId = hero.combat.hero.id;
  if (event.type === 'Cast' && event.casterId === heroId) observeCast(hero, event);
  if (event.type === 'Damage' && event.sourceId === heroId) observeDamage(hero, event);
  if (event.type === 'Heal' && event.sourceId === heroId && event.targetId === heroId)
    observeHeal(hero, event);
}

function observeCast(
  { run, combat, coreCasts }: SandboxHero,
  { slot, skillId, tick, x, y }: CastEvent,
): void {
  if (typeof slot === 'number' || UNCOUNTED_CASTS.includes(skillId)) return;
  const { player } = run;
  const skill = run.skills[slot];
  const definition = combat.hero.heroDef?.skills[slot];
  // Looks 1 m beyond the skill's range, so a range of 8 finds enemies up to 9 m away. Skills that
  // aren't aimed pass no target.
  const target = definition && isAimedSkill(definition) ? run.findNearestEnemy(skill.rangeM + 1) : null;
  // A new cast replaces the slot's earlier entry. The `_recast` ending is cut off so that damage
  // from either half matches the same id.
  coreCasts.set(slot, {
    id: skillId.replace(/_recast$/, ''),
    eventTick: tick,
    tick: run.tickCount,
    trialIndex: run.trackTrialCast(slot),
    opportunityId: openAimChance(run, target, { slot, criteria: `Core skill impact ${skillId}` }),
  });
  // Compared with `undefined` because 0 is a valid coordinate.
  const point = x !== undefined && y !== undefined ? combat.coreToScene(x, y) : undefined;
  run.pushEvent({
    kind: 'skill_cast',
    slot,
    heroId: player.heroId,
    x: player.x,
    z: player.z,
    targetX: point?.x,
    targetZ: point?.z,
    label: skill.nameZh,
    radius: skill.radiusM,
    color: skill.color,
  });
}

function isAimedSkill({ targetType }: SkillDefinition): boolean {
  return targetType === 'direction' || targetType === 'ground' || targetType === 'vector';
}

function observeDamage({ run, combat, coreCasts }: SandboxHero, event: DamageEvent): void {
  const { amount, causeId } = event;
  const enemy = run.livingEnemy(combat.enemyId(event.targetId));
  if (!enemy || amount <= 0) return;
  noteCounterAttack(run);
  const kind = event.isCrit ? 'crit' : 'damage';
  run.pushEvent({ kind, x: enemy.x, z: enemy.z, value: Math.round(amount), color: CORE_HIT_COLOR });
  // A basic attack is booked as cast and hit together, at the moment it deals damage.
  if (event.isAutoAttack) run.trackTrialHit(run.trackTrialCast('A'), enemy);
  if (!causeId) return;

  // A cast with id `a_q` matches the causes `a_q` and `a_q_burn`, but not `a_q2`: the underscore
  // keeps similar ids apart.
  for (const cast of coreCasts.values()) {
    // The further effects of a skill carry its id and a suffix.
    if (causeId !== cast.id && !causeId.startsWith(`${cast.id}_`)) continue;
    const record = run.trialCastAt(cast.trialIndex);
    // Late damage from a cast recorded in an earlier wave earns nothing in the current one.
    if (record && record.wave !== run.spawnedWaves) continue;
    run.trackTrialHit(cast.trialIndex, enemy);
    // The core's health tells whether this hit was the fatal one; if so, the player's position at
    // that moment is kept.
    if (isDrillExecution(run, causeId, enemy) && combat.enemies.get(enemy.id)!.hp <= 0) {
      run.executionPos = { x: run.player.x, z: run.player.z };
    }
    settleChance(run, cast.opportunityId, SUCCESS);
    // Cleared so that further hits of the same cast don't settle the chance again.
    cast.opportunityId = undefined;
  }
}

function observeHeal({ run, coreCasts }: SandboxHero, { amount, tick, isMana, isVamp }: HealEvent): void {
  if (amount <= 0 || isMana) return;
  const cast = coreCasts.get('Q');
  const record = run.trialCastAt(cast?.trialIndex);
  // Counts only healing in the very tick of the Q cast and not from vamp. The amount is assigned,
  // not added, so the last such heal stands. Vamp healing still gets its event below.
  if (record && cast?.eventTick === tick && !isVamp) record.effectiveHealAmount = amount;
  const { x, z } = run.player;
  run.pushEvent({ kind: 'heal', x, z, value: Math.round(amount), color: SKILL_HEAL_COLOR });
}
