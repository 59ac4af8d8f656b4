/*
 * Renders a labelled range input that keeps no value of its own: a drag reports a number through
 * `onChange`, and the caller passes it back as `value`.
 */
import type { CSSProperties } from 'react';
import { classNames } from '#ui/theme/class-names';
import styles from './slider.module.css';

interface SliderProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
  /** Formats the value that is shown beside the track. Without it no value is shown. */
  format?: (value: number) => string;
  disabled?: boolean;
  className?: string;
}

export function Slider({
  label,
  value,
  onChange,
  min = 0,
  max = 100,
  format,
  className,
  ...range
}: SliderProps) {
  // Position of the value as a fraction: 30 between 20 and 70 gives 10 / 50 = 0.2. An empty range
  // would divide by zero, so it counts as 0.
  const filled = { '--share': max > min ? (value - min) / (max - min) : 0 } as CSSProperties;
  return (
    <div className={classNames(styles.slider, className)}>
      <input
        type="range"
        aria-label={label}
        aria-valuetext={format?.(value)}
        style={filled}
        onChange={(event) => onChange(event.target.valueAsNumber)}
        {...{ value, min, max, ...range }}
      />
      {format && <span aria-hidden>{format(value)}</span>}
    </div>
  );
}
