/*
 * Puts a recorded damage trace into Chinese text, either as one sentence or as a report for
 * checking the numbers. Both forms branch on the outcome: a normal hit is told step by step from
 * raw damage through crit, resistance, modifiers and shields to health lost, while other outcomes
 * get a fixed sentence and no step list. The figures come from the trace, with little more than
 * differences, sums and the crit factor worked out here. The report can also append stat formulas
 * from the explanations that its caller supplies.
 */
import { formatNum, formatPercent } from '#core/catalogs/number-format';
import type { DamageType } from '#core/model/basics';
import type { DamageTrace, ResistanceBreakdown } from '#core/model/damage-trace';
import type { ExplainedStat, UnitStatExplanation } from '#core/model/unit-stats';

/**
 * The Record type demands a word for each damage type, so a new type fails to compile until it has
 * one.
 */
export const DAMAGE_TYPE_WORDS: Readonly<Record<DamageType, string>> = {
  physical: '物理',
  magical: '法术',
  true: '真实',
};

/** What happened in one hit, in one Chinese sentence and perhaps a note. */
export function describeDamageTrace(trace: DamageTrace): string {
  const { sourceName, targetName, sourceLabel } = trace;
  const raw = formatNum(trace.rawAmount, 1);
  // There is no default case, so an outcome added to DamageOutcome needs its own branch here;
  // without one the function would run off its end.
  switch (trace.outcome) {
    case 'miss_blind':
      return `${sourceName} 的【${sourceLabel}】因处于致盲状态而未命中 ${targetName}，原始伤害 ${raw} 失效（最终伤害 0）。`;
    case 'blocked_spell_shield':
      return `${targetName} 的法术护盾抵挡了 ${sourceName} 的【${sourceLabel}】（原始 ${raw}），未造成伤害。`;
    case 'blocked_invulnerable':
      return `${targetName} 处于无敌状态，免疫了 ${sourceName} 的【${sourceLabel}】（原始 ${raw}）。`;
    case 'blocked_stasis':
    case 'blocked_untargetable': {
      const state = trace.outcome === 'blocked_stasis' ? '凝滞' : '不可选中';
      return `${targetName} 处于${state}状态，完全规避了 ${sourceName} 的【${sourceLabel}】。`;
    }
    case 'blocked_structure_ability':
      return `${targetName} 为防御建筑，免疫普通技能/仙术【${sourceLabel}】伤害（仅承受普攻、普攻附伤或专属拆塔技能）。`;
    case 'ward_rule':
      return `${sourceName} 命中守卫 ${targetName}，触发守卫固定伤害规则，扣除 ${formatNum(trace.finalHpDamage, 0)} 点生命。`;
    case 'normal': {
      const notes = outcomeNotes(trace);
      return `${hitClauses(trace).join(' → ')}。${notes.length > 0 ? `（${notes.join('；')}）` : ''}`;
    }
  }
}

/**
 * Every step of the hit with its numbers, line by line, for checking the balance by hand; then the
 * stat formulas behind it, of each side whose explanation is known.
 */
export function buildDamageVerificationReport(
  trace: DamageTrace,
  attacker?: UnitStatExplanation | null,
  target?: UnitStatExplanation | null,
  summary = describeDamageTrace(trace),
): string {
  // Hits without a source unit carry no level, and the "Lv." part is then dropped.
  const sourceLevel = trace.sourceLevel ? ` Lv.${trace.sourceLevel}` : '';
  const lines = [
    `=== 伤害验算报告 #${trace.id} (T${trace.tick} @ ${trace.timeSec.toFixed(1)}s) ===`,
    `释放者: ${trace.sourceName}${sourceLevel} → 受击者: ${trace.targetName} Lv.${trace.targetLevel}`,
    `来源: ${trace.sourceLabel} [${DAMAGE_TYPE_WORDS[trace.damageType]}伤害]`,
    `白话总结: ${summary}`,
    '',
    `① 原始伤害: ${formatNum(trace.rawAmount, 2)}${trace.rawFormula ? ` | ${trace.rawFormula}` : ''}`,
  ];
  // Outcomes other than 'normal' stop after the raw damage line, since the later steps of the
  // draft may still hold their start values.
  if (trace.outcome === 'normal') lines.push(...pipelineLines(trace));
  if (attacker) lines.push(...statLines('释放者关键属性算式', attacker, ATTACKER_STATS));
  if (target) lines.push(...statLines('受击者关键防御算式', target, TARGET_STATS));
  return lines.join('\n');
}

/**
 * The order here is the order of the printed lines, whatever order the explanation uses. The same
 * holds for TARGET_STATS.
 */
const ATTACKER_STATS: readonly ExplainedStat[] = [
  'ad',
  'ap',
  'crit',
  'critMult',
  'armorPenPct',
  'armorPenFlat',
  'magicPenPct',
  'magicPenFlat',
  'outgoingDamageMult',
];

const TARGET_STATS: readonly ExplainedStat[] = [
  'maxHp',
  'armor',
  'mr',
  'armorShredFlat',
  'armorShredPct',
  'mrShredFlat',
  'mrShredPct',
  'damageReductionPct',
  'damageAmpPct',
  'aaDamageTakenMult',
  'flatAaBlock',
];

/**
 * Builds the clauses in the order the hit was calculated, since describeDamageTrace joins them
 * with arrows. Crit and modifier clauses appear only if they apply; the resistance and health
 * clauses are always there.
 */
function hitClauses(trace: DamageTrace): string[] {
  const { sourceName, sourceLabel, postCritDamage, modifiers, resistance } = trace;
  const type = DAMAGE_TYPE_WORDS[trace.damageType];
  const clauses = [`${sourceName} 用【${sourceLabel}】打出 ${formatNum(trace.rawAmount, 1)} 原始${type}伤害`];
  if (trace.isCrit) {
    clauses.push(`触发暴击（×${formatNum(critFactor(trace), 2)}）放大至 ${formatNum(postCritDamage, 1)}`);
  }
  clauses.push(resistance ? resistanceClause(trace, resistance) : '真实伤害无视双抗与百分比减伤');
  if (modifiers.length > 0) {
    // At most three modifiers are named, each by its label up to the first space, and a suffix
    // stands for the rest. Five modifiers give three names and the suffix.
    const names = modifiers.slice(0, 3).map((step) => step.label.split(' ')[0]);
    const more = modifiers.length > 3 ? '等' : '';
    // Covers all modifiers together, not just those named: 150 after resistance and 120 after
    // mitigation is a change of -30. The plus sign is added by hand, for a change of 0 as well.
    const gain = trace.postMitigationDamage - trace.postResistDamage;
    const change = `${gain >= 0 ? '+' : ''}${formatNum(gain, 1)}`;
    clauses.push(
      `经 ${names.join('、')}${more}修正（${change}）→ 折后 ${formatNum(trace.postMitigationDamage, 1)}`,
    );
  }
  clauses.push(healthClause(trace));
  return clauses;
}

function resistanceClause(trace: DamageTrace, resistance: ResistanceBreakdown): string {
  const word = resistanceWord(resistance);
  const effective = formatNum(resistance.effectiveResist, 1);
  // If shred or penetration played a part, the sentence shows the resistance before and after it;
  // otherwise one number is enough.
  const isWorn =
    resistance.flatShred > 0 || resistance.pctShred > 0 || resistance.pctPen > 0 || resistance.flatPen > 0;
  const subject = isWorn
    ? `${trace.targetName} 面板 ${formatNum(resistance.rawResist, 1)} ${word}经削减/穿透后剩 ${effective} 有效${word}`
    : `${trace.targetName} ${effective} ${word}`;
  const stopped = trace.postCritDamage - trace.postResistDamage;
  const after = formatNum(trace.postResistDamage, 1);
  const { mitigationPct } = resistance;
  // A negative mitigationPct means that the resistance raised the damage. Going from 100 to 120
  // makes `stopped` -20, so both numbers are negated to print as gains behind their plus signs.
  return mitigationPct >= 0
    ? `${subject}抵消了 ${formatPercent(mitigationPct, 1)}（-${formatNum(stopped, 1)}）→ 剩 ${after}`
    : `${subject}触发负抗增伤 +${formatPercent(-mitigationPct, 1)}（+${formatNum(-stopped, 1)}）→ 增至 ${after}`;
}

function healthClause(trace: DamageTrace): string {
  const lost = formatNum(trace.finalHpDamage, 1);
  // With a shield involved, the sentence tells what it took in place of the health before and
  // after.
  if (trace.shieldAbsorbed > 0) {
    const lifeline = trace.lifelineTriggered ? `（含${trace.lifelineTriggered}）` : '';
    return `护盾吸收 ${formatNum(trace.shieldAbsorbed, 1)}${lifeline}，实际扣血 ${lost}`;
  }
  return `最终实际扣血 ${lost}（生命 ${formatNum(trace.targetHpBefore, 0)} → ${formatNum(trace.targetHpAfter, 0)}）`;
}

function outcomeNotes(trace: DamageTrace): string[] {
  const notes: string[] = [];
  if (trace.vampHeals.length > 0) {
    // Sums what was really restored, so healing with no effect can show as a note of 0.
    const healed = trace.vampHeals.reduce((sum, heal) => sum + heal.actualRestored, 0);
    notes.push(`吸血回复 +${formatNum(healed, 1)}`);
  }
  // An execute replaces the plain kill note, so the two do not appear together. Any reason other
  // than 'elder_dragon' gets the second wording.
  if (trace.isExecute)
    notes.push(trace.executeReason === 'elder_dragon' ? '触发远古龙斩杀' : '触发收集者斩杀');
  else if (trace.killed) notes.push('击杀目标');
  if (trace.triggeredRevive) notes.push('触发复活保护');
  if (trace.clampedByTrainingImmortal) notes.push('训练无敌锁血 1 HP');
  return notes;
}

/**
 * Continues the numbering that the report starts with its raw damage line, so steps ② to ⑥ must
 * stay in this order.
 */
function pipelineLines(trace: DamageTrace): string[] {
  const { resistance, modifiers } = trace;
  const crit = trace.isCrit ? `暴击 ×${formatNum(critFactor(trace), 2)}` : '未暴击';
  const lines = [
    `② 暴击判定: ${crit} → ${formatNum(trace.postCritDamage, 2)}`,
    resistance
      ? resistanceLine(resistance, trace.postResistDamage)
      : `③ 抗性计算: 真实伤害无视双抗 → ${formatNum(trace.postResistDamage, 2)}`,
  ];
  if (modifiers.length > 0) {
    // Each modifier brings its own formula text; the damage after mitigation is printed only when
    // there are none.
    lines.push('④ 减伤/增伤修正:', ...modifiers.map((step) => `   - ${step.label}: ${step.formula}`));
  } else {
    lines.push(`④ 减伤/增伤修正: 无 → 折后 ${formatNum(trace.postMitigationDamage, 2)}`);
  }
  const lifeline = trace.lifelineTriggered ? ` (${trace.lifelineTriggered})` : '';
  lines.push(`⑤ 护盾吸收: ${formatNum(trace.shieldAbsorbed, 2)}${lifeline}`);
  const before = formatNum(trace.targetHpBefore, 1);
  const after = formatNum(trace.targetHpAfter, 1);
  const lost = formatNum(trace.finalHpDamage, 2);
  lines.push(`⑥ 最终扣血: -${lost} HP (${before} -> ${after} / ${formatNum(trace.targetMaxHp, 0)})`);
  return lines;
}

/**
 * Prints the stages of the resistance as one chain: flat shred, percent shred, percent
 * penetration, flat penetration. Each link shows the size of the step and the value after it, all
 * read from the breakdown and not recalculated, so stages of 100, 90, 72, 54 and 50 appear just
 * like that. The last value is the effective resistance behind the multiplier.
 */
function resistanceLine(resistance: ResistanceBreakdown, postResistDamage: number): string {
  const steps = [
    `R0=${formatNum(resistance.rawResist, 2)}`,
    `固削(${formatNum(resistance.flatShred, 1)})=${formatNum(resistance.afterFlatShred, 2)}`,
    `%削(${formatPercent(resistance.pctShred, 1)})=${formatNum(resistance.afterPctShred, 2)}`,
    `%穿(${formatPercent(resistance.pctPen, 1)})=${formatNum(resistance.afterPctPen, 2)}`,
    `固穿(${formatNum(resistance.flatPen, 1)})=${formatNum(resistance.effectiveResist, 2)}`,
  ];
  const result = `倍率=${formatNum(resistance.multiplier, 4)} → ${formatNum(postResistDamage, 2)}`;
  return `③ 4步抗性(${resistanceWord(resistance)}): ${steps.join(' -> ')} | ${result}`;
}

function statLines(title: string, unit: UnitStatExplanation, keys: readonly ExplainedStat[]): string[] {
  const lines = ['', `[${title}: ${unit.name} Lv.${unit.level}]`];
  // A stat that the explanation does not contain is skipped without a notice; the title is printed
  // even if no line follows.
  for (const key of keys) {
    const line = unit.lines.find((one) => one.key === key);
    if (line) lines.push(`  ${line.labelZh}: ${line.formula}`);
  }
  return lines;
}

/**
 * A critMult of 2 against a target that takes 0.7 of crit damage gives 1.4, the factor shown to
 * the reader.
 */
function critFactor(trace: DamageTrace): number {
  return trace.critMult * trace.critDamageTakenMult;
}

function resistanceWord(resistance: ResistanceBreakdown): string {
  return resistance.resistType === 'armor' ? '护甲' : '魔抗';
}
