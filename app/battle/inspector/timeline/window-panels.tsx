/*
 * Breaks the chosen period down by unit and by skill and lists its hits one by one. The unit and
 * skill rows come from the timeline's window summary, while the hits arrive as a prop. Clicking a
 * row or a hit only reports a change through choose; the highlighting follows from the choices and
 * the hit id that are passed in. Colours are looked up in the chart's series, so that a unit looks
 * the same here as in the chart.
 */
import { CombatTraceList, HitLines } from '#app/battle/inspector/hits/trace-list.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES, TEAM_LABELS } from '#app/battle/inspector/inspector-labels';
import { Bar, Box, Line, partsByType, RowButton, TypeBadge, UnitName } from '#app/battle/inspector/marks.tsx';
import { listsTargets, type TimelinePart } from '#app/battle/inspector/timeline/timeline-choices';
import { seriesColor } from '#app/battle/inspector/timeline/timeline-shapes';
import { byTypeText, explained, hitCount } from '#app/battle/inspector/value-texts';
import { formatNum as num, formatPercent as pct } from '#core/catalogs/number-format';
import type { DamageTimeline } from '#core/combat/inspector/damage-timeline';
import type { DamageTrace } from '#core/model/damage-trace';
import { translate } from '#shared/text/translate';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

/** Shows the selected period by unit, by skill and as single hits. */
export function WindowPanels({
  hits,
  focusedHitId,
  ...part
}: TimelinePart & { hits: readonly DamageTrace[]; focusedHitId: number | undefined }) {
  // What remains in part after taking out the hits is exactly what the two row panels need.
  const { timeline, choose } = part;
  return (
    <>
      <UnitRows {...part} />
      <SkillRows {...part} />
      <Box title={say('逐击记录', 'Hit by hit')}>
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
              tail={` · ${say('扣', 'HP -')}${num(trace.finalHpDamage, 0)}`}
            />
          )}
        />
      </Box>
    </>
  );
}

/**
 * Clicking the focused row again sets the focus back to null, and clicking another row moves it
 * there. The rows are not narrowed by the focus here, so the other units stay within reach.
 */
function UnitRows({ timeline, choices, choose }: TimelinePart) {
  const { byTarget, bySource, byType, totalPostMit } = timeline.windowSummary;
  // Shares are divided by this, so a period without damage shows 0% instead of NaN.
  const total = Math.max(1e-6, totalPostMit);
  // The same test as in focusedHits. If the two differed, the id of a clicked target would be
  // compared with the sources of the hits.
  const isTargets = listsTargets(choices);
  return (
    <Box
      title={
        isTargets
          ? say('受击目标分布 (打在谁身上)', 'Who was hit')
          : say('伤害来源角色构成 (由谁造成)', 'Who dealt it')
      }
    >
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
                {translate(TEAM_LABELS[row.team])} {hitCount(row.hits)}
                {row.crits > 0 && say(`·暴${row.crits}`, ` · ${plural(row.crits, 'crit')}`)}
              </small>
            </Line>
            <Line
              quiet
              figure={say(
                `实扣 ${num(row.totalFinalHp, 0)} · 免伤 ${pct(row.mitigationPct, 1)}`,
                `${num(row.totalFinalHp, 0)} HP lost · ${pct(row.mitigationPct, 1)} resisted`,
              )}
            >
              {byTypeText(row.byType)}
            </Line>
          </RowButton>
        ))}
      </div>
    </Box>
  );
}

/**
 * Toggles its focus like the unit rows, but independently of them, so a unit and a skill can be
 * focused together. The key of the row is stored as it is and compared there with the key built
 * from each hit. The bar has a minimum share of 0.02 to stay visible: a skill with 0.004 of the
 * damage gets a bar of 0.02, while its figure is still formatted from 0.004.
 */
function SkillRows({ timeline, choices: { focusedSkillKey }, choose }: TimelinePart) {
  return (
    <Box title={say('技能构成', 'By skill')}>
      <div className={styles.scroller}>
        {timeline.windowSummary.bySourceSkill.map((row) => {
          // A source without a series of its own, as can happen when the chart is not stacked by
          // source, takes the colour of the damage type.
          const color = unitColor(timeline, row.sourceId) ?? DAMAGE_TYPE_STYLES[row.damageType].color;
          return (
            <RowButton
              key={row.key}
              chosen={row.key === focusedSkillKey}
              onClick={() => choose({ focusedSkillKey: row.key === focusedSkillKey ? null : row.key })}
            >
              <Line figure={`${num(row.totalPostMit, 1)} (${pct(row.sharePct, 1)})`}>
                <UnitName name={row.sourceName} team={row.sourceTeam} color={color} /> ·{' '}
                {explained(row.sourceLabel)} <TypeBadge type={row.damageType} />{' '}
                <small>{hitCount(row.hits)}</small>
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
  // If several series belong to the unit, the first one decides. With none the result is
  // undefined, and the callers choose a substitute: unit rows use the palette by row position,
  // skill rows the damage type.
  const first = series.find((entry) => entry.unitId === unitId);
  return first && seriesColor(first.colorIdx);
}
