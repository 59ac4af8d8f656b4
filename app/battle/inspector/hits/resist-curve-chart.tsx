/*
 * Plots the share of damage removed against resistance and places labelled markers on the curve.
 * The curve takes its values from the combat code's own multiplier, so it follows any change
 * there. Curve, guides and markers share the same scaling functions, which keeps them aligned.
 */
import styles from '#app/battle/inspector/inspector.module.css';
import { formatPercent as pct } from '#core/catalogs/number-format';
import { resistanceMultiplier } from '#core/combat/damage/resistance';
import { clamp } from '#core/kernel/geometry';
import { say } from '#ui/language/i18n';

interface ResistMarker {
  resist: number;
  /**
   * Also serves as the React key, so the markers of one chart need different labels.
   */
  label: string;
  color: string;
  hollow?: boolean;
}

/**
 * In units of the 280 wide view box: the left margin leaves room for the percent labels, and the
 * plot ends at 270.
 */
const LEFT = 26;
const WIDTH = 244;
const SEGMENTS = 40;

/** Shows how much damage is blocked at each value of a resistance. */
export function ResistCurveChart({
  markers,
  compact,
}: {
  markers: readonly ResistMarker[];
  compact?: boolean;
}) {
  const height = compact ? 74 : 92;
  // The axis covers at least -40 to 260 and grows in round steps with some room to spare: a marker
  // at -50 moves the lower end to -80, one at 300 the upper end to 340.
  const low = Math.min(-40, ...markers.map(({ resist }) => Math.floor(resist / 20) * 20 - 20));
  const high = Math.max(260, ...markers.map(({ resist }) => Math.ceil(resist / 50) * 50 + 40));
  const xOf = (resist: number) => LEFT + ((clamp(resist, low, high) - low) / (high - low)) * WIDTH;
  // Maps shares from 0.85 at the top to -0.35 at the bottom, a span of 1.2, and holds values
  // outside at the edge. At a height of 92, a share of 0.5 lies at 10 + 0.35 / 1.2 * 64, about
  // 28.7.
  const yOfShare = (mitigation: number) =>
    10 + ((0.85 - clamp(mitigation, -0.35, 0.85)) / 1.2) * (height - 28);
  const yOf = (resist: number) => yOfShare(1 - resistanceMultiplier(resist));
  const through = (resists: number[]) => resists.map((resist) => `${xOf(resist)},${yOf(resist)}`).join(' ');
  // With exactly two markers more than 0.5 apart, a dashed line joins them.
  const resists = markers.map(({ resist }) => resist);
  return (
    <svg
      className={styles.curve}
      viewBox={`0 0 280 ${height}`}
      role="img"
      aria-label={say('抗性与减伤曲线', 'What resistance takes away')}
    >
      {[0, 0.5].map((share) => (
        <g key={share}>
          <path className={styles.guide} d={`M${LEFT} ${yOfShare(share)}h${WIDTH}`} />
          <text x={LEFT - 3} y={yOfShare(share) + 3} textAnchor="end">
            {pct(share, 0)}
          </text>
        </g>
      ))}
      <path stroke="var(--line)" d={`M${xOf(0)} 10V${height - 18}`} />
      {[0, 100, 200].map((resist) => (
        <text key={resist} x={xOf(resist)} y={height - 6} textAnchor="middle">
          {resist}
        </text>
      ))}
      <polyline
        fill="none"
        stroke="var(--jade)"
        strokeWidth={1.5}
        points={through(
          Array.from({ length: SEGMENTS + 1 }, (_, step) => low + ((high - low) * step) / SEGMENTS),
        )}
      />
      {resists.length === 2 && Math.abs(resists[0]! - resists[1]!) > 0.5 && (
        <polyline stroke="var(--gold)" strokeDasharray="2 2" points={through(resists)} />
      )}
      {markers.map(({ resist, label, color, hollow }, index) => (
        <g key={label}>
          <circle
            cx={xOf(resist)}
            cy={yOf(resist)}
            r={hollow ? 3.8 : 4.3}
            stroke={color}
            fill={hollow ? 'none' : color}
          />
          <text
            x={clamp(xOf(resist) + (index === 0 ? 5 : -5), 30, 238)}
            y={Math.max(18, yOf(resist) - 6)}
            textAnchor={index === 0 ? 'start' : 'end'}
            style={{ fill: color }}
          >
            {label}
          </text>
        </g>
      ))}
    </svg>
  );
}
