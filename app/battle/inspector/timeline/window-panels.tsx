import { CombatTraceList, HitLines } from '#app/battle/inspector/hits/trace-list.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES, TEAM_LABELS } from '#app/battle/inspector/inspector-labels';
import { Bar, Box, Line, partsByType, RowButton, TypeBadge, UnitName } from '#app/battle/inspector/marks.tsx';
import { listsTargets, type TimelinePart } from '#app/battle/inspector/timeline/timeline-choices';
import { seriesColor } from '#app/battle/inspector/timeline/timeline-shapes';
import { byTypeText } from '#app/battle/inspector/value-texts';
import type { DamageTimeline } from '#core/combat/inspector/damage-timeline';
import { formatNum as num, formatPercent as pct } from '#core/content/catalogs/number-format';
import type { DamageTrace } from '#core/model/damage-trace';

/** The chosen window by units, by skills, and hit by hit. */
export function WindowPanels({
  hits,
  focusedHitId,
  ...part
}: TimelinePart & { hits: readonly DamageTrace[]; focusedHitId: number | undefined }) {
  const { timeline, choose } = part;
  return (
    <>
      <UnitRows {...part} />
      <SkillRows {...part} />
      <Box title="逐击记录">
        <CombatTraceList
          items={hits}
          totalRecorded={timeline.matchedCount}
          selectedId={focusedHitId}
          onSelect={(selectedHitId) => choose({ selectedHitId })}
          describe={(trace) => (
            <HitLines
              trace={trace}
              amount={trace.postMitigationDamage}
              sourceColor={unitColor(timeline, trace.sourceId)}
              tail={` · 扣${num(trace.finalHpDamage, 0)}`}
            />
          )}
        />
      </Box>
    </>
  );
}

function UnitRows({ timeline, choices, choose }: TimelinePart) {
  const { byTarget, bySource, byType, totalPostMit } = timeline.windowSummary;
  const total = Math.max(1e-6, totalPostMit);
  const isTargets = listsTargets(choices);
  return (
    <Box title={isTargets ? '受击目标分布 (打在谁身上)' : '伤害来源角色构成 (由谁造成)'}>
      <Bar parts={partsByType(byType, total)} />
      <div className={styles.scroller}>
        {(isTargets ? byTarget : bySource).map((row, index) => (
          <RowButton
            key={row.id}
            chosen={row.id === choices.focusedUnitId}
            onClick={() => choose({ focusedUnitId: row.id === choices.focusedUnitId ? null : row.id })}
          >
            <Line figure={`${num(row.totalPostMit, 1)} (${pct(row.totalPostMit / total, 1)})`}>
              <UnitName {...row} color={unitColor(timeline, row.id) ?? seriesColor(index)} />{' '}
              <small>
                {TEAM_LABELS[row.team]} {row.hits}次{row.crits > 0 && `·暴${row.crits}`}
              </small>
            </Line>
            <Line quiet figure={`实扣 ${num(row.totalFinalHp, 0)} · 免伤 ${pct(row.mitigationPct, 1)}`}>
              {byTypeText(row.byType)}
            </Line>
          </RowButton>
        ))}
      </div>
    </Box>
  );
}

function SkillRows({ timeline, choices: { focusedSkillKey }, choose }: TimelinePart) {
  return (
    <Box title="技能构成">
      <div className={styles.scroller}>
        {timeline.windowSummary.bySourceSkill.map((row) => {
          const color = unitColor(timeline, row.sourceId) ?? DAMAGE_TYPE_STYLES[row.damageType].color;
          return (
            <RowButton
              key={row.key}
              chosen={row.key === focusedSkillKey}
              onClick={() => choose({ focusedSkillKey: row.key === focusedSkillKey ? null : row.key })}
            >
              <Line figure={`${num(row.totalPostMit, 1)} (${pct(row.sharePct, 1)})`}>
                <UnitName name={row.sourceName} team={row.sourceTeam} color={color} /> · {row.sourceLabel}{' '}
                <TypeBadge type={row.damageType} /> <small>{row.hits}次</small>
              </Line>
              <Bar parts={[{ share: Math.max(0.02, row.sharePct), color }]} />
            </RowButton>
          );
        })}
      </div>
    </Box>
  );
}

function unitColor({ series }: DamageTimeline, unitId: number): string | undefined {
  const first = series.find((entry) => entry.unitId === unitId);
  return first && seriesColor(first.colorIdx);
}
