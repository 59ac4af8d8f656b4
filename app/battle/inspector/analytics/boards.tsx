/*
 * Renders the battle's damage totals in four forms: per attacker, per target, per skill and per
 * attacker-target pair. A board takes one list from the shared aggregates and draws its rows in
 * the order they arrive, so sorting has to happen before. Clicking a row hands its ids or its
 * label to the matching filter callback, and the boards keep no state of their own.
 */
import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES } from '#app/battle/inspector/inspector-labels';
import { Bar, Line, partsByType, RowButton, TypeBadge, UnitName } from '#app/battle/inspector/marks.tsx';
import { byTypeText, explained, hitCount, sideAndKind } from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import type { DamageTraceAggregates, DamageTraceUnitRow } from '#core/combat/inspector/trace-aggregates';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

/**
 * One shape serves all four boards, although a board reads just one list and calls just one
 * callback. That makes the entries of BOARDS interchangeable for whoever renders them.
 */
export interface BoardProps {
  analytics: DamageTraceAggregates;
  onFilterBySource(unitId: number): void;
  onFilterByTarget(unitId: number): void;
  onFilterBySkill(searchText: string): void;
  onFilterByPair(sourceId: number, targetId: number): void;
}

/**
 * The boards can be named here before their code because function declarations are hoisted;
 * turning one into a const arrow function below this line would throw on loading.
 */
export const BOARDS = { source: SourceBoard, target: TargetBoard, skill: SkillBoard, pair: PairBoard };

/**
 * Caps the drawn rows only. The percentages in SkillBoard still refer to the sum over all skills.
 */
const MOST_SKILLS = 30;
const MOST_PAIRS = 40;
/**
 * Chinese and English headings, in the same order as the cells written out in PairBoard; a new
 * column needs a change in both places. The Chinese text is also the React key, so it must be
 * unique.
 */
const PAIR_COLUMNS = [
  ['释放者 → 受击者', 'Attacker → target'],
  ['次数', 'Hits'],
  ['原始总伤', 'Raw'],
  ['折后总伤', 'Dealt'],
  ['免伤%', 'Resisted'],
  ['盾吸', 'Shielded'],
  ['实际扣血', 'HP lost'],
] as const;

function SourceBoard({ analytics: { bySource }, onFilterBySource }: BoardProps) {
  // The first row sets the full width of the bars, which relies on the list arriving with the
  // largest total first. The floor of 1 covers an empty list and a first row of zero.
  const scale = Math.max(1, bySource[0]?.totalPostMit ?? 0);
  // The crit and kill counts are compared with 0 so that a zero yields false, which React leaves
  // out; a bare number would print as "0".
  return bySource.map((row) => (
    <RowButton key={row.id} onClick={() => onFilterBySource(row.id)}>
      <Line
        figure={say(
          `原 ${num(row.totalRaw, 0)} → 折后 ${num(row.totalPostMit, 0)} · 实扣 ${num(row.totalFinalHp, 0)}`,
          `${num(row.totalRaw, 0)} raw → ${num(row.totalPostMit, 0)} dealt · ${num(row.totalFinalHp, 0)} HP lost`,
        )}
      >
        <Who row={row} /> {hitCount(row.hits)}
        {row.crits > 0 && say(` · 暴击${row.crits}`, ` · ${plural(row.crits, 'crit')}`)}
        {row.kills > 0 && say(` · 击杀${row.kills}`, ` · ${plural(row.kills, 'kill')}`)}
      </Line>
      <Bar parts={partsByType(row.byType, scale)} />
      <Line
        quiet
        figure={say(
          `被对方抗性/减伤抵消 ${pct(row.mitigationPct, 1)}（点击切到明细）`,
          `${pct(row.mitigationPct, 1)} resisted (click for the hits)`,
        )}
      >
        {byTypeText(row.byType)}
      </Line>
    </RowButton>
  ));
}

function TargetBoard({ analytics: { byTarget }, onFilterByTarget }: BoardProps) {
  const scale = Math.max(1, byTarget[0]?.totalPostCrit ?? 0);
  return byTarget.map((row) => {
    // Stays an empty string when no shield helped, so the figure below closes up without a gap or
    // a stray dot.
    const shielded =
      row.totalShieldAbsorbed > 0
        ? say(` · 盾吸 ${num(row.totalShieldAbsorbed, 0)}`, ` · ${num(row.totalShieldAbsorbed, 0)} shielded`)
        : '';
    // Splits the damage aimed at the unit by where it went. With a scale of 2000, a row with 900
    // HP lost, 300 shielded and 800 resisted gets shares of 0.45, 0.15 and 0.4. The colours must
    // agree with the legend text in the quiet line below.
    const parts = [
      { share: row.totalFinalHp / scale, color: 'var(--cinnabar)', title: say('实际掉血', 'HP lost') },
      { share: row.totalShieldAbsorbed / scale, color: 'var(--azure)', title: say('护盾吸收', 'Shielded') },
      {
        share: row.totalMitigated / scale,
        color: 'var(--jade)',
        title: say('护甲/魔抗/减伤免伤', 'Resisted'),
      },
    ];
    return (
      <RowButton key={row.id} onClick={() => onFilterByTarget(row.id)}>
        <Line
          figure={say(
            `免伤 ${num(row.totalMitigated, 0)} (${pct(row.mitigationPct, 1)})${shielded} · 掉血 ${num(row.totalFinalHp, 0)}`,
            `${num(row.totalMitigated, 0)} resisted (${pct(row.mitigationPct, 1)})${shielded} · ${num(row.totalFinalHp, 0)} HP lost`,
          )}
        >
          <Who row={row} /> {say(`受击 ${row.hits}次`, `${plural(row.hits, 'hit')} taken`)}
        </Line>
        <Bar parts={parts} />
        <Line
          quiet
          figure={say(
            '红=掉血 · 蓝=盾吸 · 绿=抗性/减伤免除（点击看受击明细）',
            'Red: HP lost · blue: shielded · green: resisted (click for the hits)',
          )}
        >
          {say('承受税前总伤', 'Damage aimed at it')} {num(row.totalPostCrit, 0)}
        </Line>
      </RowButton>
    );
  });
}

function SkillBoard({ analytics: { bySkill }, onFilterBySkill }: BoardProps) {
  // Sums every skill, including those beyond the cap, so the shown percentages may add up to less
  // than 100%. The floor of 1 avoids dividing by zero.
  const total = Math.max(
    1,
    bySkill.reduce((sum, row) => sum + row.totalPostMit, 0),
  );
  // The click passes on the label as displayed, not the row's key, because the filter is a text
  // search. A bar is at least 0.015 wide to stay visible: 50 of 10000 damage reads as 0.5% but is
  // drawn as 1.5%.
  return bySkill.slice(0, MOST_SKILLS).map(({ key, label, damageType, hits, totalPostMit }) => (
    <RowButton key={key} onClick={() => onFilterBySkill(explained(label))}>
      <Line figure={`${num(totalPostMit, 0)} (${pct(totalPostMit / total, 1)})`}>
        <TypeBadge type={damageType} /> {explained(label)} <small>{hitCount(hits)}</small>
      </Line>
      <Bar
        parts={[
          { share: Math.max(0.015, totalPostMit / total), color: DAMAGE_TYPE_STYLES[damageType].color },
        ]}
      />
    </RowButton>
  ));
}

function PairBoard({ analytics: { byPair }, onFilterByPair }: BoardProps) {
  // The click handler sits on the table row, and the button inside has none: its clicks, including
  // those from the keyboard, bubble up to the row. A second handler on the button would apply the
  // filter twice.
  return (
    <table className={styles.pairs}>
      <thead>
        <tr>
          {PAIR_COLUMNS.map(([zh, en]) => (
            <th key={zh}>{say(zh, en)}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {byPair.slice(0, MOST_PAIRS).map((row) => (
          <tr key={row.key} onClick={() => onFilterByPair(row.sourceId, row.targetId)}>
            <td>
              <button type="button" className={styles.link}>
                <UnitName name={row.sourceName} team={row.sourceTeam} /> →{' '}
                <UnitName name={row.targetName} team={row.targetTeam} />
              </button>
            </td>
            <td>{row.hits}</td>
            <td>{num(row.totalRaw, 0)}</td>
            <td>{num(row.totalPostMit, 0)}</td>
            <td>{pct(row.mitigationPct, 1)}</td>
            <td>{num(row.totalShieldAbsorbed, 0)}</td>
            <td>{num(row.totalFinalHp, 0)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

function Who({ row }: { row: DamageTraceUnitRow }) {
  return (
    <>
      <UnitName name={row.name} team={row.team} /> <small>{sideAndKind(row)}</small>
    </>
  );
}
