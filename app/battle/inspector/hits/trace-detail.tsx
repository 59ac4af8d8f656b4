/*
 * Walks through one recorded hit from raw damage to healing, one box per stage, each showing the
 * damage as it stands after that stage. The figures are read from the trace and not recalculated,
 * so the boxes tell what the match really computed. The stats of attacker and defender only
 * explain where those figures came from, and either may be unknown. A hit that ended early shows
 * its outcome and the raw damage instead of the full walk.
 */
import { CalcWhyNote } from '#app/battle/inspector/hits/calc-why-note.tsx';
import { ShieldCalcCard } from '#app/battle/inspector/hits/shield-card.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import type { HitSides } from '#app/battle/inspector/inspector-data';
import { DAMAGE_OUTCOME_LABELS, VAMP_KIND_LABELS } from '#app/battle/inspector/inspector-labels';
import { Box, Line } from '#app/battle/inspector/marks.tsx';
import { StatCompositionCard } from '#app/battle/inspector/units/stat-composition.tsx';
import { explained, factorFormula, lineOf, RESIST_WORDS } from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import type { DamageTrace, VampHeal } from '#core/model/damage-trace';
import type { StatExplanationLine } from '#core/model/unit-stats';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';

/**
 * Each step takes the whole hit and picks the parts it needs, which lets the steps be called
 * alike.
 */
type Hit = HitSides & { trace: DamageTrace };

/** Shows the seven steps from the base damage to the lost health. */
export function DamageTraceDetail(hit: Hit) {
  const { trace } = hit;
  // A stopped hit has no meaningful later stages, so it leaves here with two boxes. The ward rule
  // is worded apart from the rest because a ward does lose health, while the other outcomes report
  // the raw damage as stopped entirely.
  if (trace.outcome !== 'normal') {
    const why =
      trace.outcome === 'ward_rule'
        ? say(
            ` — 守卫仅受普攻固定 1 点伤害（防御塔/野怪直接清除），实际扣血 ${num(trace.finalHpDamage, 0)}`,
            `: wards lose ${num(trace.finalHpDamage, 0)} to any attack`,
          )
        : say(
            ` — 原始伤害 ${num(trace.rawAmount, 1)} 被拦截，最终伤害 = 0`,
            `: all ${num(trace.rawAmount, 1)} damage stopped`,
          );
    return (
      <>
        <Box title={say('提前结算：', '') + translate(DAMAGE_OUTCOME_LABELS[trace.outcome]) + why} />
        <RawStep {...hit} />
      </>
    );
  }
  // The boxes follow the order of the calculation, and their titles carry fixed numbers, so moving
  // one means renumbering. The healing box appears only if something was healed. Its lines use the
  // kind as their key, which relies on a trace having at most one heal of each kind.
  return (
    <>
      <RawStep {...hit} />
      <CritStep {...hit} />
      <ResistanceStep {...hit} />
      <ModifierStep {...hit} />
      <ShieldCalcCard trace={trace} defender={hit.defender} />
      <HealthStep {...hit} />
      {trace.vampHeals.length > 0 && (
        <Box title={say('⑦ 吸血 / 续航结算（按折后伤害计算）', '⑦ Healing from damage')}>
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
  // Ability power matters to magical damage even at zero, so its line is kept there. For other
  // damage it would be clutter unless it is above zero.
  const ap = trace.damageType === 'magical' ? lineOf(attacker, 'ap') : ifAboveZero(lineOf(attacker, 'ap'));
  // The attack damage and ability power stored in the trace stand in when the attacker's stats are
  // unknown. They need a recorded attack damage; a missing ability power reads as 0.
  return (
    <Box title={say('① 原始伤害 (Packet Raw Amount)', '① Raw damage')} figure={num(trace.rawAmount, 2)}>
      {trace.rawFormula && (
        <p>
          {say('算式：', '')}
          {explained(trace.rawFormula)}
        </p>
      )}
      {!attacker && trace.sourceAd !== undefined && (
        <p>{`${say('当次释放者面板：', 'Attacker: ')}AD ${num(trace.sourceAd, 1)} · AP ${num(trace.sourceAp ?? 0, 1)}`}</p>
      )}
      <StatCompositionCard
        compact
        line={lineOf(attacker, 'ad')}
        titleOverride={say('释放者攻击力 (AD) 详细组成', "The attacker's attack damage")}
      />
      <StatCompositionCard
        compact
        line={ap}
        titleOverride={say('释放者法术强度 (AP) 详细组成', "The attacker's ability power")}
      />
    </Box>
  );
}

/**
 * Spells out the product behind a crit: 100 raw × 1.75 × 1 gives 175. The result is the recorded
 * one, and the factors are there to explain it. Without a crit the same figure is shown as carried
 * over.
 */
function CritStep({ trace }: Hit) {
  const result = num(trace.postCritDamage, 2);
  const chance = pct(trace.critChance, 1);
  return (
    <Box title={say('② 暴击判定 (PRD Crit)', '② Critical hit')} figure={result}>
      {trace.isCrit
        ? say(
            `触发暴击！${num(trace.rawAmount, 2)} × 暴击倍率 ${num(trace.critMult, 2)} × 目标受暴倍率 ${num(trace.critDamageTakenMult, 2)} = ${result}（暴击率 ${chance}）`,
            `Crit! ${num(trace.rawAmount, 2)} × ${num(trace.critMult, 2)} × ${num(trace.critDamageTakenMult, 2)} (target) = ${result}, with a chance of ${chance}`,
          )
        : say(
            `未暴击（暴击率 ${chance}，技能/建筑默认不暴击）→ 保持 ${result}`,
            `No crit (chance ${chance}) → still ${result}`,
          )}
    </Box>
  );
}

function ResistanceStep({ trace, attacker, defender }: Hit) {
  // Missing steps, not the damage type, are what this box takes as true damage. The check below
  // has to come before anything reads the steps.
  const { resistance: steps } = trace;
  const result = num(trace.postResistDamage, 2);
  // The type of resistance picks its words from a small table, so the title is ready for both the
  // short and the full version of the box.
  const kind = steps
    ? { armor: say('物理护甲', 'armor'), mr: say('法术魔抗', 'magic resist') }[steps.resistType]
    : say('真实伤害无视抗性', 'true damage ignores it');
  const title = say(`③ 抗性削减与穿透 4 步计算 (${kind})`, `③ Resistance in 4 steps (${kind})`);
  if (!steps)
    return (
      <Box title={title} figure={result}>
        {say(
          `真实伤害跳过抗性计算与 Step 6 百分比减伤/增伤 → 保持 ${result}`,
          `True damage → still ${result}`,
        )}
      </Box>
    );

  // These are stat line keys, not amounts. The shred key is looked up on the defender, the two
  // penetration keys on the attacker.
  const { name: nameZh, pctShred, pctPen, flatPen } = RESIST_WORDS[steps.resistType];
  const name = translate(nameZh);
  // R0 to R3 are the values after each step, and each line starts from the one before: 100 less 20
  // is 80, less 30% is 56, less 40% is 33.6, less 10 is 23.6. A resistance below zero makes the
  // mitigation negative; its sign is then flipped, so -0.1 reads as 10% more damage. The source
  // cards for percent shred and both penetrations drop out when their value isn't above zero.
  return (
    <Box title={title} figure={result}>
      <div className={styles.cells}>
        <p>{`${say(`目标面板${name}`, name)} R0: ${num(steps.rawResist, 2)}`}</p>
        <p>{`1) ${say('固定削减', 'Flat shred')} (-${num(steps.flatShred, 1)}): R1 = ${num(steps.afterFlatShred, 2)}`}</p>
        <p>{`2) ${say('百分比削减', 'Percent shred')} (-${pct(steps.pctShred, 1)}): R2 = ${num(steps.afterPctShred, 2)}`}</p>
        <p>{`3) ${say('百分比穿透', 'Percent penetration')} (-${pct(steps.pctPen, 1)}): R3 = ${num(steps.afterPctPen, 2)}`}</p>
        <p>{`4) ${say('固定穿透', 'Flat penetration')} (-${num(steps.flatPen, 1)}): ${say(`有效${name}`, 'left')} = ${num(steps.effectiveResist, 2)}`}</p>
        <p>
          {steps.mitigationPct >= 0
            ? `${say('等效减伤', 'Resisted')}: ${pct(steps.mitigationPct, 2)}`
            : `${say('负抗增伤', 'More, below 0')}: +${pct(-steps.mitigationPct, 2)}`}
        </p>
      </div>
      <p>{`${factorFormula(steps, 2)} · ${num(trace.postCritDamage, 2)} × ${num(steps.multiplier, 4)} = ${result}`}</p>
      <StatCompositionCard
        compact
        line={lineOf(defender, steps.resistType)}
        titleOverride={say(`目标面板${name} R0 详细组成`, `The target's ${name.toLowerCase()}`)}
      />
      <StatCompositionCard
        compact
        line={ifAboveZero(lineOf(defender, pctShred))}
        titleOverride={say(`② 百分比削${name}来源`, 'Percent shred')}
      />
      <StatCompositionCard
        compact
        line={ifAboveZero(lineOf(attacker, pctPen))}
        titleOverride={say(`③ 百分比穿${name}来源`, 'Percent penetration')}
      />
      <StatCompositionCard
        compact
        line={ifAboveZero(lineOf(attacker, flatPen))}
        titleOverride={say(`④ 固定穿${name}来源`, 'Flat penetration')}
      />
      <CalcWhyNote topic="resist" />
    </Box>
  );
}

/**
 * Its figure is what the shield box starts from as pending damage. Modifiers are listed in the
 * order of the trace, each with its own formula.
 */
function ModifierStep({ trace }: Hit) {
  return (
    <Box
      title={say('④ 减伤 / 增伤 / 格挡修正 → 折后伤害', '④ Reductions and bonuses → damage dealt')}
      figure={num(trace.postMitigationDamage, 2)}
    >
      {trace.modifiers.length === 0 && <p>{say('无额外百分比减伤、易伤、格挡或建筑/野怪修正', 'None')}</p>}
      {trace.modifiers.map(({ id, label, detail, formula }) => (
        <Line key={id} figure={explained(formula)}>
          {explained(label)} {detail && `(${explained(detail)})`}
        </Line>
      ))}
      <CalcWhyNote topic="modifiers" />
    </Box>
  );
}

function HealthStep({ trace }: Hit) {
  // Conditions that don't hold leave a falsy entry, which is skipped when drawing, so several
  // badges can appear together. The text is also the key of its badge, so two entries must not
  // share the same words. An execute for any reason other than the Elder Dragon uses the 5%
  // wording.
  const tags = [
    trace.clampedByTrainingImmortal && say('训练木桩/无敌锁血 1 HP', 'Kept at 1 HP for training'),
    trace.isExecute &&
      (trace.executeReason === 'elder_dragon'
        ? say('触发斩杀（远古龙<20%）', 'Executed (Elder Dragon, below 20%)')
        : say('触发斩杀（收集者<5%）', 'Executed (below 5%)')),
    trace.triggeredRevive && say('触发复活凝滞保护', 'Revives'),
    trace.killed && say('目标阵亡', 'Killed'),
  ];
  return (
    <Box title={say('⑥ 最终生命扣除 & 结算', '⑥ Health')} figure={`-${num(trace.finalHpDamage, 2)} HP`}>
      <p className={styles.chips}>
        {`${say('生命：', 'HP ')}${num(trace.targetHpBefore, 1)} → ${num(trace.targetHpAfter, 1)} / ${num(trace.targetMaxHp, 0)}`}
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

/**
 * Shows the theoretical heal beside the health really restored. Both come from the trace, so they
 * may differ by more than the wounds shown. A coefficient of 1 is left out; a rate of 0.12 with a
 * coefficient of 0.33 reads "12.0% × 33%".
 */
function VampLine({ kind, rate, coeff, rawHeal, actualRestored, grievousWounds }: VampHeal) {
  const wounds = grievousWounds > 0 ? ` (${say('重伤', 'wounds ')}-${pct(grievousWounds, 0)})` : '';
  return (
    <Line
      figure={`${say('理论 ', '')}+${num(rawHeal, 1)} → ${say('实回', 'healed')} +${num(actualRestored, 1)}${wounds}`}
    >
      {`${translate(VAMP_KIND_LABELS[kind])} (${pct(rate, 1)}${coeff === 1 ? '' : ` × ${say('系数', '')}${pct(coeff, 0)}`})`}
    </Line>
  );
}

/**
 * Turns a line that is zero, negative or missing into undefined, so its card is given nothing to
 * show.
 */
function ifAboveZero(line: StatExplanationLine | undefined): StatExplanationLine | undefined {
  return line && line.finalValue > 0 ? line : undefined;
}
