/*
 * Three separate, stateless decorations for headings and labels: a divider, a ribbon and a title
 * between two flourishes. The divider and the plaque take their SVG colours from the shared tone
 * tables and also pass the tone on as `data-tone` for the style sheet. The ribbon draws no SVG and
 * is coloured by a class alone.
 */
import { BRACKET_TONES, ORNAMENT_TONES, type OrnamentProps } from '#ui/ornaments/ornament-tones';
import { classNames } from '#ui/theme/class-names';
import { rem } from '#ui/theme/rem';
import text from '#ui/theme/text.module.css';
import styles from './plaques.module.css';

/**
 * Takes no size, because its drawing has one fixed viewBox.
 */
export function OrnamentDivider({ tone = 'gold', className }: Omit<OrnamentProps, 'size'>) {
  const { main, hi, gem } = BRACKET_TONES[tone];
  return (
    <div className={classNames(styles.divider, className)} data-tone={tone}>
      <svg viewBox="0 0 26 10" aria-hidden="true">
        <path d="M4 5h4M18 5h4" stroke={main} />
        <path d="m13 1 4 4-4 4-4-4z" fill={gem} stroke={hi} />
        <circle cx={1.5} cy={5} r={1} fill={main} />
        <circle cx={24.5} cy={5} r={1} fill={main} />
      </svg>
    </div>
  );
}

interface RibbonLabelProps {
  label: string;
  /**
   * Also the name of a class in the style sheet, so a new variant needs a class there.
   */
  variant?: 'cinnabar' | 'gold' | 'jade' | 'purple';
  size?: 'xs' | 'sm' | 'md';
  className?: string;
}

export function RibbonLabel({ label, variant = 'cinnabar', size = 'sm', className }: RibbonLabelProps) {
  return (
    <span className={classNames(styles.ribbon, styles[variant], className)} data-size={size}>
      {label}
    </span>
  );
}

const FLOURISH_WIDTHS = { sm: 36, md: 52, lg: 76 };

export function TitlePlaque(props: OrnamentProps & { title: string; subtitle?: string }) {
  const { title, subtitle, size = 'md', className } = props;
  // A missing or unknown tone becomes gold, so the lookup below always finds an entry.
  const tone = props.tone === 'jade' || props.tone === 'cinnabar' ? props.tone : 'gold';
  const { bright, main, gem } = ORNAMENT_TONES[tone];
  // The flourish is computed for its width, not stretched. At 52 the line ends at x = 38, where
  // the diamond begins, and the gem sits at 50; only the wave scales in proportion.
  const width = FLOURISH_WIDTHS[size];
  const flourish = (
    <svg viewBox={`0 0 ${width} 12`} style={{ width: rem(width) }} fill="none" aria-hidden="true">
      <path d={`M0 7H${width - 14}`} stroke={main} opacity={0.75} />
      <path
        d={`M${width * 0.15} 4.5q${width * 0.12} -4 ${width * 0.24} -1t${width * 0.24} -1`}
        stroke={bright}
        strokeWidth={0.8}
      />
      <path d={`m${width - 10} 3 4 4-4 4-4-4z`} fill={bright} stroke={main} />
      <circle cx={width - 2} cy={7} r={1.5} fill={gem} />
    </svg>
  );
  // The flourish contains no ids, so the same element can stand on both sides of the title.
  return (
    <div className={classNames(styles.plaque, className)} data-tone={tone} data-size={size}>
      {flourish}
      <h2 className={text.lettering}>{title}</h2>
      {flourish}
      {subtitle && <p>{subtitle}</p>}
    </div>
  );
}
