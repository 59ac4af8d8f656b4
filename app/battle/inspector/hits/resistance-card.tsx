/*
 * Lays out how a hit's armor or magic resist was worn down in a fixed order: flat shred, percent
 * shred, percent penetration, flat penetration. The values after each step arrive ready in the
 * resistance breakdown. Only two things are recalculated with the core resistance functions: the
 * factor without any reduction, and the what-if table for shred stacks. The main card hands the
 * whole hit on to the four-step bar and, for armor hits with the cleaver, to that table; both show
 * their figures in the same small boxes. Nothing here keeps state, so the same hit gives the same
 * card.
 */
import { ResistCurveChart } from '#app/battle/inspector/hits/resist-curve-chart.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import type { HitSides } from '#app/battle/inspector/inspector-data';
import { Bar, Box } from '#app/battle/inspector/marks.tsx';
import {
  factorFormula,
  lineOf,
  RESIST_WORDS,
  summarizeStatLineSources,
} from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import { computeEffectiveResistance, resistanceMultiplier } from '#core/combat/damage/resistance';
import type { ResistanceBreakdown } from '#core/model/damage-trace';
import { translate } from '#shared/text/translate';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';

interface ResistedHit extends HitSides {
  resistance: ResistanceBreakdown;
  postCritDamage: number;
  postResistDamage: number;
  /**
   * Left out counts as no, because the card compares it with true.
   */
  hasCleaver?: boolean;
}

/** Shows how armor reduction and penetration changed a resistance and how much damage they added. */
export function ArmorCalcCard(hit: ResistedHit) {
  const { resistance, postCritDamage, postResistDamage } = hit;
  const { rawResist, effectiveResist, multiplier, mitigationPct } = resistance;
  const name = translate(RESIST_WORDS[resistance.resistType].name);
  // The factor this hit would have met with the full resistance. It is the yardstick for the gain,
  // the extra damage and the first line beside the chart.
  const plainFactor = resistanceMultiplier(rawResist);
  // Relative gain over the unreduced factor: 0.625 against 0.5 gives 0.25, shown as +25%. A factor
  // of almost zero would blow up the division, so the gain is then 0 and the badge stays away.
  // Shred counts towards it as well as penetration.
  const gain = plainFactor > 1e-6 ? multiplier / plainFactor - 1 : 0;
  const plainDamage = postCritDamage * plainFactor;
  // Already formatted text, so it is for display and not for further sums. With 200 damage after
  // the crit, a plain factor of 0.5 and 125 dealt, it is 125 - 100 = 25.
  const extra = num(postResistDamage - plainDamage, 1);
  // Gains up to 0.1% are treated as none, which keeps tiny rounding differences from showing a
  // badge and a comparison that say nothing.
  const hasGain = gain > 0.001;
  // The stacks take armor, so a magic resist hit gets no table even if the flag is set. FourSteps
  // receives this narrowed value instead of the original flag, which keeps its percent shred note
  // in line with the table.
  const comparesCleaver = hit.hasCleaver === true && resistance.resistType === 'armor';
  const markers = [
    {
      resist: rawResist,
      label: `${say('原', 'Base ')}${num(rawResist, 0)}`,
      color: 'var(--text-faint)',
      hollow: true,
    },
    {
      resist: effectiveResist,
      label: `${say('效', 'Left ')}${num(effectiveResist, 0)}`,
      color: 'var(--gold)',
    },
  ];
  return (
    <Box
      title={say(
        `${name}计算过程：面板 ${num(rawResist, 1)} → 有效 ${num(effectiveResist, 1)} (承伤 ${pct(multiplier, 1)} · 减伤 ${pct(mitigationPct, 1)})`,
        `${name}: ${num(rawResist, 1)} → ${num(effectiveResist, 1)} left (takes ${pct(multiplier, 1)}, resists ${pct(mitigationPct, 1)})`,
      )}
      figure={
        hasGain && (
          <Badge tone="gold">{`${say('穿透/削减增伤', 'Penetration')} +${pct(gain, 1)} (+${extra})`}</Badge>
        )
      }
    >
      <FourSteps {...hit} hasCleaver={comparesCleaver} />
      <p>
        {say('折算公式：', '') + factorFormula(resistance, 1)}
        {mitigationPct >= 0
          ? say(`（减伤 ${pct(mitigationPct, 1)}）`, ` (${pct(mitigationPct, 1)} resisted)`)
          : say(`（负抗增伤 +${pct(-mitigationPct, 1)}）`, ` (${pct(-mitigationPct, 1)} more below 0)`)}
      </p>
      <p>
        {say('代入本击：', 'This hit: ')}
        {`${num(postCritDamage, 1)} × ${num(multiplier, 4)} = ${num(postResistDamage, 1)}`}
        {say(
          `（${name}抵消 -${num(postCritDamage - postResistDamage, 1)}`,
          ` (${num(postCritDamage - postResistDamage, 1)} resisted`,
        )}
        {hasGain &&
          say(
            ` · 无穿透仅打 ${num(plainDamage, 1)}，穿透多打 +${extra}`,
            ` · ${num(plainDamage, 1)} without penetration`,
          )}
        {say('）', ')')}
      </p>
      {comparesCleaver && <CleaverComparison {...hit} />}
      <div className={styles.cells}>
        <ResistCurveChart compact markers={markers} />
        <div>
          <p>
            {say(
              `原${name}承伤：${pct(plainFactor, 1)}（减伤 ${pct(1 - plainFactor, 1)}）`,
              `With all of it: takes ${pct(plainFactor, 1)}`,
            )}
          </p>
          <p>
            {say(
              `有效${name}承伤：${pct(multiplier, 1)}（减伤 ${pct(mitigationPct, 1)}）`,
              `With what is left: takes ${pct(multiplier, 1)}`,
            )}
          </p>
          <small>
            {say(
              '每 +100 抗性 = +100% 有效生命（固定顺序：①固削 → ②%削 → ③%穿 → ④固穿）',
              'Every 100 points are worth another health bar',
            )}
          </small>
        </div>
      </div>
    </Box>
  );
}

/**
 * The order matters: entry number n is paired with the drop from value n to value n + 1 in
 * FourSteps. Moving an entry would put its words and color on another step's amount.
 */
const REMOVALS = [
  { words: '1) 固定削减移除', color: 'var(--cinnabar)' },
  { words: '2) 百分比削减移除', color: 'var(--violet)' },
  { words: '3) 百分比穿透移除', color: 'var(--azure)' },
  { words: '4) 固定穿透移除', color: 'var(--jade)' },
];

/**
 * Shows the same reduction twice, as one stacked bar and as five boxes. Shred is looked up among
 * the defender's stat lines and penetration among the attacker's, since that is where each is
 * recorded.
 */
function FourSteps({ resistance, attacker, defender, hasCleaver }: ResistedHit) {
  const {
    rawResist,
    flatShred,
    afterFlatShred,
    pctShred,
    afterPctShred,
    pctPen,
    afterPctPen,
    flatPen,
    effectiveResist,
  } = resistance;
  // Besides the name, the entry holds the stat line keys for this kind of resistance, so the boxes
  // below work for armor and magic resist alike.
  const { name: nameZh, ...keys } = RESIST_WORDS[resistance.resistType];
  const name = translate(nameZh);
  // Resistance can drop below zero, but a bar segment can't have a negative length. The bar
  // therefore counts from zero, while the boxes print the unclamped values.
  const left = [rawResist, afterFlatShred, afterPctShred, afterPctPen, effectiveResist].map((resist) =>
    Math.max(0, resist),
  );
  const parts = REMOVALS.map(({ words, color }, step) => {
    // Values of 100, 80, 56, 33.6 and 23.6 give removals of 20, 24, 22.4 and 10. A step that
    // raised the value counts as 0.
    const amount = Math.max(0, left[step]! - left[step + 1]!);
    return { amount, color, title: `${translate(words)}: -${num(amount, 1)}` };
  });
  // What remains closes the bar: 23.6 in the example above, which brings the sum back to 100.
  parts.push({
    amount: left[4]!,
    color: 'var(--gold)',
    title: `${say(`最终有效${name}`, `${name} left`)}: ${num(effectiveResist, 1)}`,
  });
  // The floor of 1 avoids dividing by zero when the resistance starts at or below zero and all
  // segments are empty. Taking the sum into account keeps the shares from adding up to more than
  // 1.
  const scale = Math.max(
    1,
    rawResist,
    parts.reduce((sum, { amount }) => sum + amount, 0),
  );
  const sources = (unit: HitSides['attacker'], key: string, isPercent = false) =>
    summarizeStatLineSources(lineOf(unit, key), isPercent);
  // Reversing puts the remaining resistance first and the first removal last. It reorders the
  // array in place, which works because the scale is already known and nothing reads the parts
  // afterwards.
  return (
    <>
      <Bar parts={parts.reverse().map((part) => ({ ...part, share: part.amount / scale }))} />
      <div className={styles.steps}>
        <Step
          title={`0. ${say(`目标面板${name}`, name)}`}
          isLit
          value={num(rawResist, 1)}
          note={sources(defender, resistance.resistType) ?? `${say('基础', 'Base')} ${num(rawResist, 1)}`}
        />
        <Step
          title={say('① 固定削减', '1. Flat shred')}
          isLit={flatShred > 0}
          value={`-${num(flatShred, 1)} → ${num(afterFlatShred, 1)}`}
          note={sources(defender, keys.flatShred) ?? say('无固定削减', 'None')}
        />
        <Step
          title={say('② 百分比削减', '2. Percent shred')}
          isLit={pctShred > 0}
          value={`-${pct(pctShred, 0)} → ${num(afterPctShred, 1)}`}
          note={
            sources(defender, keys.pctShred, true) ??
            (hasCleaver
              ? say('黑煞斩第2击起叠层', 'Blackbane Cleaver adds some from hit 2')
              : say('无百分比削减', 'None'))
          }
        />
        <Step
          title={say('③ 百分比穿透', '3. Percent penetration')}
          isLit={pctPen > 0}
          value={`-${pct(pctPen, 0)} → ${num(afterPctPen, 1)}`}
          note={sources(attacker, keys.pctPen, true) ?? say('无百分比穿透', 'None')}
        />
        <Step
          title={say(`④ 固定穿透 → 有效${name}`, '4. Flat penetration')}
          isLit={flatPen > 0}
          value={`-${num(flatPen, 1)} → ${num(effectiveResist, 1)}`}
          note={sources(attacker, keys.flatPen) ?? say('无固定穿透', 'None')}
        />
      </div>
    </>
  );
}

/**
 * A fraction, not a percentage: six stacks make 0.3.
 */
const SHRED_PER_STACK = 0.05;

/**
 * Recalculates this hit for several stack counts. The shred of the stacks takes the place of the
 * hit's percent shred, and the other three reductions stay as they were.
 */
function CleaverComparison({
  resistance: { rawResist, flatShred, pctShred, pctPen, flatPen },
  postCritDamage,
}: ResistedHit) {
  return (
    <>
      <p>
        {say(
          '黑煞斩·撕裂破甲 叠层实算对照（每段物理伤害后 +1 层 -5% 护甲，最多 6 层 -30%，持续 6s）',
          'Each physical hit adds a stack that takes 5% armor, up to 30% for 6s:',
        )}
      </p>
      <p>
        {say('当前命中：', 'This hit: ')}
        {pctShred > 0
          ? `${say('已削甲', 'armor')} -${pct(pctShred, 0)}`
          : say('0层(第1击命中后挂第1层)', 'no stack yet')}
      </p>
      <div className={styles.steps}>
        {[0, 1, 3, 6].map((stacks) => {
          const shred = stacks * SHRED_PER_STACK;
          const effective = computeEffectiveResistance(rawResist, flatShred, shred, pctPen, flatPen);
          const factor = resistanceMultiplier(effective);
          // Compares within half a stack because fractions are inexact: 3 * 0.05 is slightly more
          // than 0.15. A shred of 0.1, or two stacks, is 0.05 away from both neighbors in the
          // table, so no box is lit.
          const isCurrent = Math.abs(pctShred - shred) < SHRED_PER_STACK / 2;
          const title =
            (stacks === 0
              ? say('第1击 (0层)', 'First hit')
              : `${say(`${stacks}层`, plural(stacks, 'stack'))} (-${pct(shred, 0)})`) +
            (isCurrent ? say(' · 当前', ' · now') : '');
          return (
            <Step
              key={stacks}
              title={title}
              isLit={isCurrent}
              value={`${say('效甲', 'Armor')} ${num(effective, 1)} · ${pct(factor, 1)}`}
              note={`${say('折后', 'Deals')} ${num(postCritDamage * factor, 1)}`}
            />
          );
        })}
      </div>
    </>
  );
}

/**
 * A step that removed nothing is still drawn, just not lit, so the numbering stays complete.
 */
function Step({ title, value, note, isLit }: { title: string; value: string; note: string; isLit: boolean }) {
  return (
    <div className={styles.step} data-lit={isLit}>
      {title}
      <b>{value}</b>
      <small>{note}</small>
    </div>
  );
}
