import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES, TEAM_LABELS, UNIT_KIND_LABELS } from '#app/battle/inspector/inspector-labels';
import { Bar, Line, partsByType, RowButton, TypeBadge, UnitName } from '#app/battle/inspector/marks.tsx';
import { byTypeText } from '#app/battle/inspector/value-texts';
import type { DamageTraceAggregates, DamageTraceUnitRow } from '#core/combat/inspector/trace-aggregates';
import { formatNum as num, formatPercent as pct } from '#core/content/catalogs/number-format';

export interface BoardProps {
  analytics: DamageTraceAggregates;
  onFilterBySource(unitId: number): void;
  onFilterByTarget(unitId: number): void;
  onFilterBySkill(label: string): void;
  onFilterByPair(sourceId: number, targetId: number): void;
}

export const BOARDS = { source: SourceBoard, target: TargetBoard, skill: SkillBoard, pair: PairBoard };

const MOST_SKILLS = 30;
const MOST_PAIRS = 40;

function SourceBoard({ analytics: { bySource }, onFilterBySource }: BoardProps) {
  const scale = Math.max(1, bySource[0]?.totalPostMit ?? 0);
  return bySource.map((row) => (
    <RowButton key={row.id} onClick={() => onFilterBySource(row.id)}>
      <Line
        figure={`原 ${num(row.totalRaw, 0)} → 折后 ${num(row.totalPostMit, 0)} · 实扣 ${num(row.totalFinalHp, 0)}`}
      >
        <Who row={row} /> {row.hits}次{row.crits > 0 && ` · 暴击${row.crits}`}
        {row.kills > 0 && ` · 击杀${row.kills}`}
      </Line>
      <Bar parts={partsByType(row.byType, scale)} />
      <Line quiet figure={`被对方抗性/减伤抵消 ${pct(row.mitigationPct, 1)}（点击切到明细）`}>
        {byTypeText(row.byType)}
      </Line>
    </RowButton>
  ));
}

function TargetBoard({ analytics: { byTarget }, onFilterByTarget }: BoardProps) {
  const scale = Math.max(1, byTarget[0]?.totalPostCrit ?? 0);
  return byTarget.map((row) => {
    const shielded = row.totalShieldAbsorbed > 0 ? ` · 盾吸 ${num(row.totalShieldAbsorbed, 0)}` : '';
    const parts = [
      { share: row.totalFinalHp / scale, color: 'var(--cinnabar)', title: '实际掉血' },
      { share: row.totalShieldAbsorbed / scale, color: 'var(--azure)', title: '护盾吸收' },
      { share: row.totalMitigated / scale, color: 'var(--jade)', title: '护甲/魔抗/减伤免伤' },
    ];
    return (
      <RowButton key={row.id} onClick={() => onFilterByTarget(row.id)}>
        <Line
          figure={`免伤 ${num(row.totalMitigated, 0)} (${pct(row.mitigationPct, 1)})${shielded} · 掉血 ${num(row.totalFinalHp, 0)}`}
        >
          <Who row={row} /> 受击 {row.hits}次
        </Line>
        <Bar parts={parts} />
        <Line quiet figure="红=掉血 · 蓝=盾吸 · 绿=抗性/减伤免除（点击看受击明细）">
          承受税前总伤 {num(row.totalPostCrit, 0)}
        </Line>
      </RowButton>
    );
  });
}

function SkillBoard({ analytics: { bySkill }, onFilterBySkill }: BoardProps) {
  const total = Math.max(
    1,
    bySkill.reduce((sum, row) => sum + row.totalPostMit, 0),
  );
  return bySkill.slice(0, MOST_SKILLS).map(({ key, label, damageType, hits, totalPostMit }) => (
    <RowButton key={key} onClick={() => onFilterBySkill(label)}>
      <Line figure={`${num(totalPostMit, 0)} (${pct(totalPostMit / total, 1)})`}>
        <TypeBadge type={damageType} /> {label} <small>{hits}次</small>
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
  return (
    <table className={styles.pairs}>
      <thead>
        <tr>
          {['释放者 → 受击者', '次数', '原始总伤', '折后总伤', '免伤%', '盾吸', '实际扣血'].map((column) => (
            <th key={column}>{column}</th>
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
      <UnitName name={row.name} team={row.team} />{' '}
      <small>{`${TEAM_LABELS[row.team]}·${UNIT_KIND_LABELS[row.kind]}`}</small>
    </>
  );
}
