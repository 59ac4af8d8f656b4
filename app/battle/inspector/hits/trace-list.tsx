/*
 * Shows recorded hits as a scrolling list that stays quick with many entries, because only the
 * rows near the visible part are built. The scroll position and the height of the box decide which
 * slice that is, and blank space takes the place of the rows above it. The content of a row can be
 * swapped by the caller; the two-line layout is exported so that other lists can reuse it with
 * their own figures.
 */
import { type ReactNode, useState } from 'react';
import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES } from '#app/battle/inspector/inspector-labels';
import { Line, RowButton, TypeBadge, UnitName, useBoxSize } from '#app/battle/inspector/marks.tsx';
import { clockText, explained, hitResultText } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/catalogs/number-format';
import type { DamageTrace } from '#core/model/damage-trace';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { classNames } from '#ui/theme/class-names';

/**
 * In pixels, and used both to size the rows and to work out which are visible. Rows of another
 * height would drift away from the scroll position.
 */
const ROW_HEIGHT = 52;
/**
 * Spare rows above and below the visible part, so that quick scrolling doesn't uncover gaps.
 */
const OVERSCAN = 6;

interface TraceListProps {
  items: readonly DamageTrace[];
  /**
   * Decides which message an empty list shows: at 0 nothing was recorded yet, otherwise the
   * filters hide everything.
   */
  totalRecorded: number;
  selectedId: number | undefined;
  onSelect(traceId: number): void;
  className?: string;
  /** Replaces the default description of a hit. */
  describe?(trace: DamageTrace): ReactNode;
}

/** Only renders the visible rows. */
export function CombatTraceList({
  items,
  totalRecorded,
  selectedId,
  onSelect,
  className,
  describe = describeHit,
}: TraceListProps) {
  const [measure, { height }] = useBoxSize({ width: 0, height: 420 });
  const [scrollTop, setScrollTop] = useState(0);
  // Scrolled to 1040, the top row is number 20, so building starts at 14. Near the top it stops at
  // 0.
  const first = Math.max(0, Math.floor(scrollTop / ROW_HEIGHT) - OVERSCAN);
  // A height of 420 needs 9 rows, plus 12 spare ones makes 21. At the end of the list the slice
  // simply comes out shorter.
  const built = items.slice(first, first + Math.ceil(height / ROW_HEIGHT) + 2 * OVERSCAN);
  // The inner height stands for the whole list, which keeps the scrollbar true to its length. The
  // padding is capped at that length, since a filter can shorten the list while the old scroll
  // position still applies.
  return (
    <div
      ref={measure}
      className={classNames(styles.hitList, className)}
      onScroll={(event) => setScrollTop(event.currentTarget.scrollTop)}
    >
      {items.length === 0 && (
        <p className={styles.nothing}>
          {totalRecorded === 0
            ? say(
                '尚无伤害记录。攻击木桩、小兵或敌方英雄后，每一次完整计算过程会实时显示在此。',
                'No hits yet. Attack something, and every hit shows up here.',
              )
            : say('当前筛选条件或时间段内没有匹配的伤害记录。', 'No hits match these filters.')}
        </p>
      )}
      <div
        style={{ height: items.length * ROW_HEIGHT, paddingTop: Math.min(first, items.length) * ROW_HEIGHT }}
      >
        {built.map((trace) => (
          <RowButton
            key={trace.id}
            style={{ height: ROW_HEIGHT }}
            chosen={trace.id === selectedId}
            onClick={() => onSelect(trace.id)}
          >
            {describe(trace)}
          </RowButton>
        ))}
      </div>
    </div>
  );
}

/**
 * True damage has no resistance, so its factor is undefined and the second line leaves it out.
 */
function describeHit(trace: DamageTrace): ReactNode {
  return (
    <HitLines trace={trace} amount={trace.finalHpDamage} factor={trace.resistance?.multiplier}>
      {trace.killed && (
        <Badge tone="cinnabar">{trace.isExecute ? say('斩杀', 'Executed') : say('击杀', 'Killed')}</Badge>
      )}
    </HitLines>
  );
}

interface HitLinesProps {
  trace: DamageTrace;
  /**
   * Passed separately from the trace, so a list can put a figure other than the lost health on the
   * right.
   */
  amount: number;
  factor?: number;
  sourceColor?: string;
  /** Shown after the numbers in the second line. */
  tail?: string;
  children?: ReactNode;
}

export function HitLines({ trace, amount, factor, sourceColor, tail = '', children }: HitLinesProps) {
  // Only undefined hides the factor; a factor of 1 is still shown as ×1.00.
  const resisted = factor === undefined ? '' : ` · ×${num(factor, 2)}`;
  const shielded =
    trace.shieldAbsorbed > 0 ? ` · ${say('盾', 'shield ')}-${num(trace.shieldAbsorbed, 0)}` : '';
  return (
    <>
      <Line
        figure={
          <span style={{ color: DAMAGE_TYPE_STYLES[trace.damageType].color }}>
            {hitResultText(trace, amount)}
          </span>
        }
      >
        <small>{clockText(trace.timeSec)}</small>{' '}
        <UnitName name={trace.sourceName} team={trace.sourceTeam} color={sourceColor} /> →{' '}
        <UnitName name={trace.targetName} team={trace.targetTeam} />
      </Line>
      <Line quiet figure={`${say('原', 'raw ')}${num(trace.rawAmount, 0)}${resisted}${shielded}${tail}`}>
        <TypeBadge type={trace.damageType} /> {explained(trace.sourceLabel)}{' '}
        {trace.isCrit && <Badge tone="gold">{say('暴击', 'Crit')}</Badge>} {children}
      </Line>
    </>
  );
}
