/*
 * Turns numbers already computed by the damage modifiers into trace steps: a label, a written-out
 * formula and the values before and after. Scaling steps record a factor and choose their wording
 * by id, while the two flat blocks record a delta instead. Nothing here feeds back into the
 * damage, so the percentages written into the texts must be kept equal to the constants of the
 * rules.
 */
import { formatNum, formatPercent } from '#core/catalogs/number-format';
import type { DamageFacts } from '#core/combat/damage/damage-modifiers';
import type { DamageModifierId, DamageModifierStep } from '#core/model/damage-trace';

// Texts of the combat inspector for the steps between resistance and shields. Not used while no inspector
// is attached.

export type ScalingModifierId = Exclude<DamageModifierId, 'flat_aa_block' | 'r_m_bone'>;

export function describeScaling(
  id: ScalingModifierId,
  facts: DamageFacts,
  before: number,
  after: number,
  factor: number,
): DamageModifierStep {
  const step: DamageModifierStep = {
    id,
    label: scalingLabel(id, facts, factor),
    formula: `${formatNum(before, 2)} × ${factorText(id, facts, factor)} = ${formatNum(after, 2)}`,
    before,
    after,
    factor,
  };
  // The label shows only the sum, so the split is added once this attacker has a share of its own:
  // 10% general and 5% own read as 15% there and separately here.
  if (id === 'vulnerability_amp' && facts.ownVulnerability !== 0) {
    const general = formatPercent(facts.vulnerability, 1);
    step.detail = `全局易伤 ${general} + 专属易伤 ${formatPercent(facts.ownVulnerability, 1)}`;
  }
  return step;
}

export function describeFlatBlock(before: number, after: number, flatAaBlock: number): DamageModifierStep {
  // The 0.4 repeats `flatBlockShare`. For a hit of 50 against a block of 30 the limits are min(20,
  // 30), and the result is 30.
  const limits = `min(${formatNum(0.4 * before, 2)}, ${formatNum(flatAaBlock, 2)})`;
  return {
    id: 'flat_aa_block',
    label: '固定普攻格挡 (寒铁)',
    formula: `${formatNum(before, 2)} - ${limits} = ${formatNum(after, 2)}`,
    before,
    after,
    delta: after - before,
  };
}

/**
 * `chargesLeft` is the count after this hit has used its charge, so the first of three blocked
 * hits shows 2.
 */
export function describeBonePlating(
  before: number,
  after: number,
  block: number,
  chargesLeft: number,
): DamageModifierStep {
  return {
    id: 'r_m_bone',
    label: `符文·骨甲格挡 (剩余${chargesLeft}层)`,
    formula: `max(0, ${formatNum(before, 2)} - ${formatNum(block, 2)}) = ${formatNum(after, 2)}`,
    before,
    after,
    delta: after - before,
  };
}

function scalingLabel(id: ScalingModifierId, facts: DamageFacts, factor: number): string {
  // There is no default branch: under strict null checks the compiler then rejects a new id that
  // has no label.
  switch (id) {
    case 'damage_reduction_pct':
      return `目标百分比减伤 (-${formatPercent(facts.damageReductionPct, 1)})`;
    case 'aa_damage_taken_mult':
      return `普攻承伤倍率 (×${formatNum(factor, 2)})`;
    case 'outgoing_damage_mult':
      return `释放者输出倍率 (×${formatNum(factor, 2)})`;
    case 'turret_fortified':
      return '防御塔镀层加固 (-50%)';
    case 'turret_backdoor':
      return '防御塔无兵偷塔保护 (-80%)';
    case 'minion_vs_structure':
      return `兵种对建筑特化 (${facts.minionType ?? 'minion'} ×${formatNum(factor, 2)})`;
    case 'baron_gaze':
      return '大龙凝视 (-50%)';
    case 'dragon_vengeance_dr':
      // Whole percents per stack, matching 0.07 in the rules: 3 stacks read -21% beside a factor
      // of 0.79.
      return `元素龙复仇减伤 (${facts.dragonReductionStacks}层 -${7 * facts.dragonReductionStacks}%)`;
    case 'dragon_vengeance_amp':
      return `元素龙复仇增伤 (${facts.dragonAmpStacks}层 +${15 * facts.dragonAmpStacks}%)`;
    case 'jungle_item_monster':
      return '打野装对野怪增伤 (+12%)';
    case 'vulnerability_amp':
      return `目标易伤增幅 (+${formatPercent(totalVulnerability(facts), 1)})`;
    case 'r_m_coup':
      return '符文·斩杀 (<40%生命 +8%)';
    case 'r_k_glacial':
      return '符文·冰魄减速减伤 (-10%)';
  }
}

/**
 * Percentage modifiers show how the factor arises, such as (1 - 20%) instead of 0.8; the others
 * show the factor itself.
 */
function factorText(id: ScalingModifierId, facts: DamageFacts, factor: number): string {
  switch (id) {
    case 'damage_reduction_pct':
      return `(1 - ${formatPercent(facts.damageReductionPct, 1)})`;
    case 'vulnerability_amp':
      return `(1 + ${formatPercent(totalVulnerability(facts), 1)})`;
    case 'turret_fortified':
    case 'turret_backdoor':
    case 'baron_gaze':
    case 'r_k_glacial':
      // Keeps both decimals of these fixed factors, so 0.5 reads 0.50.
      return factor.toFixed(2);
    default:
      return formatNum(factor, 2);
  }
}

/**
 * Must stay the same sum that `amplifyDamage` adds to 1, or label and formula would contradict the
 * recorded factor.
 */
function totalVulnerability(facts: DamageFacts): number {
  return facts.vulnerability + facts.ownVulnerability;
}
