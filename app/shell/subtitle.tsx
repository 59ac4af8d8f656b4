import { useEffect, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { onSubtitle } from '#client/sound/speech';
import styles from './subtitle.module.css';

const SHOWN_MS = 2600;

/** What the announcer or a hero says, on a device that has no voice for it. */
export function Subtitle() {
  const [line, setLine] = useState<{ text: string }>();
  // The result says it in larger letters and a caster in better words, just where the line would stand.
  const isSaid = useBattle(({ result, liveCasterLine }) => result !== null || liveCasterLine !== null);
  useEffect(() => onSubtitle((text) => setLine({ text })), []);
  useEffect(() => {
    const timer = line && setTimeout(() => setLine(undefined), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [line]);
  return line && !isSaid && <p className={styles.subtitle}>{line.text}</p>;
}
