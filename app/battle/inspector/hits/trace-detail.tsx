import { CalcWhyNote } from '#app/battle/inspector/hits/calc-why-note.tsx';
import { ShieldCalcCard } from '#app/battle/inspector/hits/shield-card.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import type { HitSides } from '#app/battle/inspector/inspector-data';
import { DAMAGE_OUTCOME_LABELS, VAMP_KIND_LABELS } from '#app/battle/inspector/inspector-labels';
import { Box, Line } from '#app/battle/inspector/marks.tsx';
import { StatCompositionCard } from '#app/battle/inspector/units/stat-composition.tsx';
import { factorFormula, lineOf, RESIST_WORDS } from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/content/catalogs/number-format';
import type { DamageTrace, VampHeal } from '#core/model/damage-trace';
import type { StatExplanationLine } from '#core/model/unit-stats';
import { Badge } from '#ui/surfaces/badge.tsx';

type Hit = HitSides & { trace: DamageTrace };

/** The seven steps from a raw amount to lost health. */
export function DamageTraceDetail(hit: Hit) {
  const { trace } = hit;
  if (trace.outcome !== 'normal') {
    const why =
      trace.outcome === 'ward_rule'
        ? ` — 守卫仅受普攻固定 1 点伤害（防御塔/野怪直接清除），实际扣血 ${num(trace.finalHpDamage, 0)}`
        : ` — 原始伤害 ${num(trace.rawAmount, 1)} 被拦截，最终伤害 = 0`;
    return (
      <>
        <Box title={`提前结算：${DAMAGE_OUTCOME_LABELS[trace.outcome]}${why}`} />
        <RawStep {...hit} />
      </>
    );
  }
  return (
    <>
      <RawStep {...hit} />
      <CritStep {...hit} />
      <ResistanceStep {...hit} />
      <ModifierStep {...hit} />
      <ShieldCalcCard trace={trace} defender={hit.defender} />
      <HealthStep {...hit} />
      {trace.vampHeals.length > 0 && (
        <Box title="⑦ 吸血 / 续航结算（按折后伤害计算）">
          {trace.vampHeals.map((heal) => (
            <VampLine key={heal.kind} {...heal} />
          ))}
          <CalcWhyNote topic="vamp" />
        </Box>
      )}
    </>
  );
}

function RawStep({ trace, attacker }: Hit) {
  const ap = trace.damageType === 'magical' ? lineOf(attacker, 'ap') : ifAboveZero(lineOf(attacker, 'ap'));
  return (
    <Box title="① 原始伤害 (Packet Raw Amount)" figure={num(trace.rawAmount, 2)}>
      {trace.rawFormula && <p>算式：{trace.rawFormula}</p>}
      {!attacker && trace.sourceAd !== undefined && (
        <p>{`当次释放者面板：AD ${num(trace.sourceAd, 1)} · AP ${num(trace.sourceAp ?? 0, 1)}`}</p>
      )}
      <StatCompositionCard compact line={lineOf(attacker, 'ad')} titleOverride="释放者攻击力 (AD) 详细组成" />
      <StatCompositionCard compact line={ap} titleOverride="释放者法术强度 (AP) 详细组成" />
    </Box>
  );
}

function CritStep({ trace }: Hit) {
  const result = num(trace.postCritDamage, 2);
  const chance = pct(trace.critChance, 1);
  return (
    <Box title="② 暴击判定 (PRD Crit)" figure={result}>
      {trace.isCrit
        ? `触发暴击！${num(trace.rawAmount, 2)} × 暴击倍率 ${num(trace.critMult, 2)} × 目标受暴倍率 ${num(trace.critDamageTakenMult, 2)} = ${result}（暴击率 ${chance}）`
        : `未暴击（暴击率 ${chance}，技能/建筑默认不暴击）→ 保持 ${result}`}
    </Box>
  );
}

function ResistanceStep({ trace, attacker, defender }: Hit) {
  const { resistance: steps } = trace;
  const result = num(trace.postResistDamage, 2);
  const kind = steps ? { armor: '物理护甲', mr: '法术魔抗' }[steps.resistType] : '真实伤害无视抗性';
  const title = `③ 抗性削减与穿透 4 步计算 (${kind})`;
  if (!steps)
    return (
      <Box
        title={title}
        figure={result}
      >{`真实伤害跳过抗性计算与 Step 6 百分比减伤/增伤 → 保持 ${result}`}</Box>
    );

  const { name, pctShred, pctPen, flatPen } = RESIST_WORDS[steps.resistType];
  return (
    <Box title={title} figure={result}>
      <div className={styles.cells}>
        <p>{`目标面板${name} R0: ${num(steps.rawResist, 2)}`}</p>
        <p>{`1) 固定削减 (-${num(steps.flatShred, 1)}): R1 = ${num(steps.afterFlatShred, 2)}`}</p>
        <p>{`2) 百分比削减 (-${pct(steps.pctShred, 1)}): R2 = ${num(steps.afterPctShred, 2)}`}</p>
        <p>{`3) 百分比穿透 (-${pct(steps.pctPen, 1)}): R3 = ${num(steps.afterPctPen, 2)}`}</p>
        <p>{`4) 固定穿透 (-${num(steps.flatPen, 1)}): 有效${name} = ${num(steps.effectiveResist, 2)}`}</p>
        <p>
          {steps.mitigationPct >= 0
            ? `等效减伤: ${pct(steps.mitigationPct, 2)}`
            : `负抗增伤: +${pct(-steps.mitigationPct, 2)}`}
        </p>
      </div>
      <p>{`${factorFormula(steps, 2)} · ${num(trace.postCritDamage, 2)} × ${num(steps.multiplier, 4)} = ${result}`}</p>
      <StatCompositionCard
        compact
        line={lineOf(defender, steps.resistType)}
        titleOverride={`目标面板${name} R0 详细组成`}
      />
      <StatCompositionCard
        compact
        line={ifAboveZero(lineOf(defender, pctShred))}
        titleOverride={`② 百分比削${name}来源`}
      />
      <StatCompositionCard
        compact
        line={ifAboveZero(lineOf(attacker, pctPen))}
        titleOverride={`③ 百分比穿${name}来源`}
      />
      <StatCompositionCard
        compact
        line={ifAboveZero(lineOf(attacker, flatPen))}
        titleOverride={`④ 固定穿${name}来源`}
      />
      <CalcWhyNote topic="resist" />
    </Box>
  );
}

function ModifierStep({ trace }: Hit) {
  return (
    <Box title="④ 减伤 / 增伤 / 格挡修正 → 折后伤害" figure={num(trace.postMitigationDamage, 2)}>
      {trace.modifiers.length === 0 && <p>无额外百分比减伤、易伤、格挡或建筑/野怪修正</p>}
      {trace.modifiers.map(({ id, label, detail, formula }) => (
        <Line key={id} figure={formula}>
          {label} {detail && `(${detail})`}
        </Line>
      ))}
      <CalcWhyNote topic="modifiers" />
    </Box>
  );
}

function HealthStep({ trace }: Hit) {
  const tags = [
    trace.clampedByTrainingImmortal && '训练木桩/无敌锁血 1 HP',
    trace.isExecute &&
      (trace.executeReason === 'elder_dragon' ? '触发斩杀（远古龙<20%）' : '触发斩杀（收集者<5%）'),
    trace.triggeredRevive && '触发复活凝滞保护',
    trace.killed && '目标阵亡',
  ];
  return (
    <Box title="⑥ 最终生命扣除 & 结算" figure={`-${num(trace.finalHpDamage, 2)} HP`}>
      <p className={styles.chips}>
        {`生命：${num(trace.targetHpBefore, 1)} → ${num(trace.targetHpAfter, 1)} / ${num(trace.targetMaxHp, 0)}`}
        {tags.map(
          (tag) =>
            tag && (
              <Badge key={tag} tone="cinnabar">
                {tag}
              </Badge>
            ),
        )}
      </p>
    </Box>
  );
}

function VampLine({ kind, rate, coeff, rawHeal, actualRestored, grievousWounds }: VampHeal) {
  const wounds = grievousWounds > 0 ? ` (重伤-${pct(grievousWounds, 0)})` : '';
  return (
    <Line figure={`理论 +${num(rawHeal, 1)} → 实回 +${num(actualRestored, 1)}${wounds}`}>
      {`${VAMP_KIND_LABELS[kind]} (${pct(rate, 1)}${coeff === 1 ? '' : ` × 系数${pct(coeff, 0)}`})`}
    </Line>
  );
}

function ifAboveZero(line: StatExplanationLine | undefined): StatExplanationLine | undefined {
  return line && line.finalValue > 0 ? line : undefined;
}
