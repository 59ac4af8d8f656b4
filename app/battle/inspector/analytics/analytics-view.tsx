/*
 * Draws the summed damage as a histogram over time and, below it, one ranking that the user can
 * switch. It holds no damage data itself: everything comes in through the props, and clicks leave
 * through the callbacks in them. Only the chosen ranking and the hovered bar are kept as state.
 */
import { useState } from 'react';
import { BOARDS, type BoardProps } from '#app/battle/inspector/analytics/boards.tsx';
import styles from '#app/battle/inspector/inspector.module.css';
import { DAMAGE_TYPE_STYLES, DAMAGE_TYPES, optionsOf } from '#app/battle/inspector/inspector-labels';
import { Box, Dot, partsByType } from '#app/battle/inspector/marks.tsx';
import { clockText } from '#app/battle/inspector/value-texts';
import { formatNum as num } from '#core/catalogs/number-format';
import type { DamageTraceBucket } from '#core/combat/inspector/trace-aggregates';
import { translate } from '#shared/text/translate';
import { Segmented } from '#ui/controls/segmented.tsx';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';

interface AnalyticsProps extends BoardProps {
  onSelectTimeBucket(startSec: number, endSec: number): void;
}

/**
 * The keys are those of `BOARDS`, because the chosen option is used directly to look up the
 * component.
 */
const BOARD_NAMES = optionsOf<keyof typeof BOARDS>({
  source: '释放者输出排行',
  target: '受击者承伤与免伤',
  skill: '技能/来源构成',
  pair: '释放者 → 受击者 对抗表',
});

export function CombatAnalyticsView(props: AnalyticsProps) {
  // Kept here and above the early return, so the choice survives while filters leave nothing to
  // show, and the hook runs on every render as React requires.
  const [board, setBoard] = useState<keyof typeof BOARDS>('source');
  if (props.analytics.bySource.length === 0) {
    return (
      <p className={styles.nothing}>
        {say(
          '当前筛选区间内暂无伤害数据，发生战斗或放宽筛选后可查看全战场时间轴直方图与多维排行。',
          'No damage here yet. Fight somebody, or loosen the filters.',
        )}
      </p>
    );
  }
  // The capital letter matters: JSX would take a lowercase name for an HTML element. Another
  // ranking is another component, so state inside a ranking is lost on switching.
  const Board = BOARDS[board];
  return (
    <div className={styles.scroller}>
      <Histogram {...props} />
      <Segmented label={say('排行', 'Ranking')} options={BOARD_NAMES} value={board} onChange={setBoard} />
      <Board {...props} />
    </div>
  );
}

/**
 * A bar is as high as its share of the peak, but at least 4 %, so that small amounts stay visible.
 * With a peak of 1000, a total of 300 gives 30 %, and a part with a share of 0.5 takes 15 %. A
 * total of 10 gives 4 % instead of 1 %. Buckets without damage draw no parts but can still be
 * clicked.
 */
function Histogram({
  analytics: { timelineBuckets: buckets, bucketStepSec },
  onSelectTimeBucket,
}: AnalyticsProps) {
  const [hoveredIndex, setHoveredIndex] = useState(-1);
  // The 1 keeps the division by the peak valid when there are no buckets or all totals are zero.
  const peak = Math.max(1, ...buckets.map(({ total }) => total));
  // Undefined for -1, and also when new filters leave fewer buckets than the hovered index. The
  // line below the bars then shows the peak and the number of bars.
  const hovered = buckets[hoveredIndex];
  const span = ({ startSec, endSec }: DamageTraceBucket) => `${clockText(startSec)}~${clockText(endSec)}`;
  const legend = DAMAGE_TYPES.map((type) => (
    <span key={type}>
      {' '}
      <Dot color={DAMAGE_TYPE_STYLES[type].color} />
      {translate(DAMAGE_TYPE_STYLES[type].label)}
    </span>
  ));
  return (
    <Box
      title={say(
        `时间轴伤害分布（每柱 ${num(bucketStepSec)}s · 点击任意柱子一键聚焦该时间段）`,
        `Damage over time (${num(bucketStepSec)}s a bar · click one to see only its hits)`,
      )}
      figure={legend}
    >
      <div className={styles.histogram}>
        {buckets.map((bucket, index) => (
          <button
            key={bucket.startSec}
            type="button"
            title={say(
              `${span(bucket)} · ${bucket.hits}次命中 · 折后 ${num(bucket.total, 0)}（点击聚焦）`,
              `${span(bucket)} · ${plural(bucket.hits, 'hit')} · ${num(bucket.total, 0)} damage (click to focus)`,
            )}
            onPointerEnter={() => setHoveredIndex(index)}
            onPointerLeave={() => setHoveredIndex(-1)}
            onClick={() => onSelectTimeBucket(bucket.startSec, bucket.endSec)}
          >
            {bucket.total > 0 &&
              partsByType({ ...bucket, true: bucket.trueDmg }, bucket.total).map(({ share, color }) => (
                <i
                  key={color}
                  style={{
                    height: `${100 * share * Math.max(0.04, bucket.total / peak)}%`,
                    background: color,
                  }}
                />
              ))}
          </button>
        ))}
      </div>
      <small className={styles.line}>
        <span>{clockText(buckets[0]?.startSec ?? 0)}</span>
        {hovered
          ? say(
              `${span(hovered)} · ${hovered.hits}次 · 总折后 ${num(hovered.total, 0)} (物${num(hovered.physical, 0)} / 法${num(hovered.magical, 0)} / 真${num(hovered.trueDmg, 0)})`,
              `${span(hovered)} · ${plural(hovered.hits, 'hit')} · ${num(hovered.total, 0)} damage (${num(hovered.physical, 0)} physical / ${num(hovered.magical, 0)} magic / ${num(hovered.trueDmg, 0)} true)`,
            )
          : say(
              `峰值柱 ${num(peak, 0)} · 共 ${buckets.length} 个时段`,
              `Highest bar ${num(peak, 0)} · ${plural(buckets.length, 'bar')}`,
            )}
        <span>{clockText(buckets.at(-1)?.endSec ?? 0)}</span>
      </small>
    </Box>
  );
}
