import type { CSSProperties, ReactNode } from 'react';
import { classNames } from '#ui/theme/class-names';
import type { Tone } from '#ui/theme/tone';
import styles from './progress.module.css';

interface ProgressProps {
  label: string;
  /** Absent while the progress is unknown. */
  value?: number;
  max?: number;
  tone?: Tone;
  className?: string;
  /** Shown after the bar. */
  children?: ReactNode;
}

export function Progress({ label, value, max = 1, tone = 'gold', className, children }: ProgressProps) {
  const share = Math.min(1, Math.max(0, (value ?? 0) / max || 0));
  return (
    <div className={classNames(styles.progress, className)} data-tone={tone}>
      <div
        role="progressbar"
        aria-label={label}
        aria-valuenow={value}
        aria-valuemax={max}
        className={classNames(styles.track, value === undefined && styles.unknown)}
        style={{ '--share': share } as CSSProperties}
      />
      {children}
    </div>
  );
}

/** Two fish that chase each other in a circle. They take the colour and size of the text around them. */
export function Spinner({ className }: { className?: string }) {
  return (
    <svg className={classNames(styles.spinner, className)} viewBox="-12 -12 24 24" aria-hidden="true">
      {[0, 180].map((turn) => (
        <path
          key={turn}
          transform={`rotate(${turn})`}
          d="M-10.5 2A10.7 10.7 0 0 1 2.5-10.4 3.2 3.2 0 0 1 1.5-4.2C-2-5-8-5.5-10.5 2Z"
        />
      ))}
    </svg>
  );
}
