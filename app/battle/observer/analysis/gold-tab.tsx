/*
 * Draws the gold difference between the teams as an SVG chart with a header. `goldCurveOf` turns
 * the timeline, the current sample and the height into paths, and the component lays guides, areas
 * and an end dot around them. The peaks in the header come from the curve, whereas the signed
 * figure beside them is computed from the present team totals.
 */
import { useId } from 'react';
import { formatCompactGold } from '#app/battle/hud/hud-texts';
import { goldCurveOf, PLOT } from '#app/battle/observer/analysis/gold-curve';
import { useObservation } from '#app/battle/observer/observer-context';
import { formatSigned } from '#app/battle/observer/watched-match';
import { say } from '#ui/language/i18n';
import styles from './analysis.module.css';

export function ObserverGoldCurve() {
  const { match, isNarrow } = useObservation();
  const { hud, blue, red } = match;
  // Ids of clip paths are global to the page, so a unique prefix keeps two charts from clipping
  // with each other's shapes.
  const id = useId();
  // The same height must go to `goldCurveOf` and to the view box, or the zero guide would leave
  // the curve's baseline.
  const height = isNarrow ? 96 : 118;
  const middle = height / 2;
  const diff = blue.gold - red.gold;
  const curve = goldCurveOf(
    hud.spectateAnalytics?.goldTimeline ?? [],
    { timeSec: hud.matchTimeSec, diff },
    height,
  );
  const title = say('双阵营仙币差实时曲线', 'Live Faction Gold Advantage');
  // At a height of 118 the guides lie at 12, 59 and 106, the places where `goldCurveOf` puts a
  // lead of plus `scale`, zero and minus `scale`.
  const guides = [
    { y: PLOT.margin, label: formatSigned(curve.scale) },
    { y: middle, label: '0' },
    { y: height - PLOT.margin, label: formatSigned(-curve.scale) },
  ];
  // The one area path is drawn twice: clipped to the upper half for blue's lead, then to the lower
  // half, from `middle` down, for red's.
  return (
    <>
      <header className={styles.head}>
        {title}
        <span>
          <b data-tone="jade">
            {blue.name} +{formatCompactGold(curve.blueBest)}
          </b>
          <b data-tone="cinnabar">
            {red.name} -{formatCompactGold(curve.redBest)}
          </b>
          <strong data-tone={diff >= 0 ? 'azure' : 'cinnabar'}>{formatSigned(diff)}</strong>
        </span>
      </header>
      <svg className={styles.curve} viewBox={`0 0 ${PLOT.width} ${height}`} role="img" aria-label={title}>
        {(['azure', 'cinnabar'] as const).map((tone, half) => (
          <g key={tone} data-tone={tone}>
            <clipPath id={id + tone}>
              <rect y={half * middle} width={PLOT.width} height={middle} />
            </clipPath>
            <path className={styles.area} d={curve.area} clipPath={`url(#${id}${tone})`} />
          </g>
        ))}
        {guides.map(({ y, label }) => (
          <g key={label}>
            <line
              x1={PLOT.left}
              x2={PLOT.right}
              y1={y}
              y2={y}
              strokeDasharray={y === middle ? undefined : '3 5'}
            />
            <text y={y + 4}>{label}</text>
          </g>
        ))}
        <path className={styles.line} d={curve.line} />
        <circle
          cx={curve.end.x}
          cy={curve.end.y}
          r={4}
          data-tone={curve.isBlueAhead ? 'azure' : 'cinnabar'}
        />
      </svg>
    </>
  );
}
