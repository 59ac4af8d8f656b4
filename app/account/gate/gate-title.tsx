import type { ReactNode } from 'react';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './gate-title.module.css';

/**
 * The eight trigrams, clockwise from the top. Lines are listed from the inside to the outside; 1 is a solid
 * line, 0 a broken one.
 */
const TRIGRAMS = ['111', '011', '010', '001', '000', '100', '101', '110'];

/** The name of the game in front of a slowly rotating circle that is split by a beam of light. */
export function GateTitle({ name, line, children }: { name: string; line: string; children?: ReactNode }) {
  return (
    <header className={styles.title}>
      <div className={styles.formation} aria-hidden>
        <TrigramRing />
        <StarRing />
        <span className={styles.rift} />
      </div>
      <h1 className={classNames(styles.name, text.lettering)}>{name}</h1>
      <p className={styles.twin}>{line}</p>
      {children}
    </header>
  );
}

function TrigramRing() {
  return (
    <svg className={styles.ring} viewBox="-100 -100 200 200" aria-hidden="true">
      <circle r="98" strokeWidth="0.3" />
      <circle r="95" strokeWidth="2" pathLength="360" strokeDasharray="0.25 2.25" />
      <circle r="92" strokeWidth="0.7" />
      <circle r="76" strokeWidth="0.3" />
      {TRIGRAMS.map((lines, place) => (
        <g key={lines} transform={`rotate(${place * 45})`}>
          <path strokeWidth="1.7" d={trigramPath(lines)} />
          <path
            strokeWidth="0.4"
            transform="rotate(22.5)"
            d="M0-88l2.6 4-2.6 4-2.6-4zM-5-84q-7-3-13 2M5-84q7-3 13 2"
          />
        </g>
      ))}
    </svg>
  );
}

function StarRing() {
  return (
    <svg className={classNames(styles.ring, styles.inner)} viewBox="-100 -100 200 200" aria-hidden="true">
      <circle r="72" strokeWidth="0.5" pathLength="56" strokeDasharray="1.6 0.4" />
      <path strokeWidth="0.3" d="M0-69 69 0 0 69-69 0zM-48.8-48.8h97.6v97.6h-97.6z" />
    </svg>
  );
}

function trigramPath(lines: string): string {
  return [...lines]
    .map((line, row) => `M-7 ${-80.6 - row * 3.4}${line === '1' ? 'h14' : 'h5.8m2.4 0h5.8'}`)
    .join('');
}
