import type { CSSProperties } from 'react';
import styles from './gate.module.css';

/** Multiples of irrational numbers are distributed evenly, and identical at every visit. */
const MOTES = Array.from({ length: 26 }, (_, index) => ({
  '--across': (index * 0.618034) % 1,
  '--nearness': (index * Math.SQRT2) % 1,
  '--risen': (index * Math.E) % 1,
}));

/** Golden dust that rises in front of the background. */
export function RisingMotes() {
  return (
    <div className={styles.motes} aria-hidden>
      {MOTES.map((mote) => (
        <i key={mote['--across']} style={mote as CSSProperties} />
      ))}
    </div>
  );
}
