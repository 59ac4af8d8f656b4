/*
 * Puts a recorded hit into words. The Chinese sentence comes from the combat core, while the
 * English one is assembled here. Hits that were stopped or follow the ward rule get a fixed
 * sentence; a normal hit becomes a chain of steps joined by arrows, in the order of the
 * calculation, with closing notes in brackets.
 */
import { inspectedName } from '#app/battle/inspector/unit-names';
import { explained } from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import { DAMAGE_TYPE_WORDS, describeDamageTrace } from '#core/combat/inspector/trace-report';
import type { DamageTrace, ResistanceBreakdown } from '#core/model/damage-trace';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

/** What happened in one hit, in one sentence and perhaps a note. */
export function hitSummary(trace: DamageTrace): string {
  // Both sentences are built on each call, whichever language is shown, because say receives
  // finished strings.
  return say(describeDamageTrace(trace), describeInEnglish(trace));
}

function describeInEnglish(trace: DamageTrace): string {
  const [source, target] = [trace.sourceName, trace.targetName].map(inspectedName);
  const label = `“${explained(trace.sourceLabel)}”`;
  const raw = num(trace.rawAmount, 1);
  // There is no default case: with strict null checks, an outcome added to the type without a case
  // here is a compile error, not a silent undefined.
  switch (trace.outcome) {
    case 'miss_blind':
      return `${source} was blinded, so ${label} missed ${target}: ${raw} raw damage lost.`;
    case 'blocked_spell_shield':
      return `${target}'s spell shield stopped ${label} from ${source} (${raw} raw damage): no damage.`;
    case 'blocked_invulnerable':
      return `${target} was invulnerable to ${label} from ${source} (${raw} raw damage).`;
    case 'blocked_stasis':
      return `${target} was in stasis and avoided ${label} from ${source}.`;
    case 'blocked_untargetable':
      return `${target} was untargetable and avoided ${label} from ${source}.`;
    case 'blocked_structure_ability':
      return `${target} is a structure, immune to ${label}: only attacks, their effects and siege skills hurt it.`;
    case 'ward_rule':
      return `${source} hit ${target}. A ward loses a fixed amount: ${num(trace.finalHpDamage, 0)} HP.`;
    case 'normal': {
      // Without notes this is an empty string, and the template below then adds no brackets.
      const notes = outcomeNotes(trace).join('; ');
      return `${source} hit with ${label}: ${hitSteps(trace, target!).join(' → ')}.${notes && ` (${notes})`}`;
    }
  }
}

/**
 * Lists what became of the damage, leaving out stages that didn't apply. For example, 100 raw, a
 * crit of ×1.75, 100 armor and a shield of 20 read as 100, then 175, then 87.5, then 20 taken by
 * shields, then 67.5 HP lost.
 */
function hitSteps(trace: DamageTrace, target: string): string[] {
  const { resistance, modifiers, shieldAbsorbed, lifelineTriggered } = trace;
  const steps = [`${num(trace.rawAmount, 1)} raw ${translate(`${DAMAGE_TYPE_WORDS[trace.damageType]}伤害`)}`];
  if (trace.isCrit) {
    // Combines the crit multiplier with the one for crit damage taken: 1.75 and 0.8 show as ×1.4.
    const factor = num(trace.critMult * trace.critDamageTakenMult, 2);
    steps.push(`${num(trace.postCritDamage, 1)} by a crit (×${factor})`);
  }
  steps.push(resistance ? resistanceStep(trace, resistance, target) : 'no resistance counts');
  if (modifiers.length > 0) {
    // Names at most three modifiers and cuts each label at the first " (", which drops details in
    // brackets. The damage figure beside them still includes the effect of all modifiers.
    const names = modifiers.slice(0, 3).map(({ label }) => explained(label).split(' (')[0]);
    const more = modifiers.length > 3 ? ' and more' : '';
    steps.push(`${num(trace.postMitigationDamage, 1)} by ${names.join(', ')}${more}`);
  }
  // Unlike the steps before it, this one gives the amount absorbed, not the damage that remains.
  if (shieldAbsorbed > 0) {
    const lifeline = lifelineTriggered ? ` (${explained(lifelineTriggered)})` : '';
    steps.push(`${num(shieldAbsorbed, 1)} taken by shields${lifeline}`);
  }
  const health = `${num(trace.targetHpBefore, 0)} → ${num(trace.targetHpAfter, 0)}`;
  return [...steps, `${target} lost ${num(trace.finalHpDamage, 1)} HP (${health})`];
}

function resistanceStep(trace: DamageTrace, resistance: ResistanceBreakdown, target: string): string {
  const { resistType, rawResist, effectiveResist, mitigationPct } = resistance;
  const resist = `${num(effectiveResist, 1)} ${{ armor: 'armor', mr: 'magic resist' }[resistType]}`;
  const before = effectiveResist === rawResist ? '' : ` (${num(rawResist, 1)} before shred and penetration)`;
  // The sign describes the damage, not the resistance: a mitigation of 0.5 reads as -50%, and one
  // of -0.2, from a negative resistance, as +20%.
  const change = `${mitigationPct >= 0 ? '-' : '+'}${pct(Math.abs(mitigationPct), 1)}`;
  return `${num(trace.postResistDamage, 1)} against ${target}'s ${resist}${before}: ${change}`;
}

function outcomeNotes(trace: DamageTrace): string[] {
  const healed = trace.vampHeals.reduce((sum, heal) => sum + heal.actualRestored, 0);
  // Each entry is a text or exactly false, as the filter below removes nothing else; a condition
  // that gives undefined or 0 would slip through. An execution takes the place of the plain
  // "killed". The healing note depends on the number of heals, so it can read "healed 0".
  const ends = [
    trace.vampHeals.length > 0 && `healed ${num(healed, 1)}`,
    trace.isExecute
      ? `executed${trace.executeReason === 'elder_dragon' ? ' by the Elder Dragon' : ''}`
      : trace.killed && 'killed',
    trace.triggeredRevive && 'revives',
    trace.clampedByTrainingImmortal && 'kept at 1 HP for training',
  ];
  return ends.filter((note) => note !== false);
}
