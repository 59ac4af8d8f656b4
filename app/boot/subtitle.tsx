import { useEffect, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { useViewport } from '#app/shell/viewport-model';
import { onSubtitle } from '#client/sound/speech';
import styles from './subtitle.module.css';

const SHOWN_MS = 2600;

/** Shows what the announcer or a hero says if the device has no voice for it. */
export function Subtitle() {
  const [line, setLine] = useState<{ text: string }>();
  // Hidden when the result screen or the line of a caster is shown in the same place.
  const isSaid = useBattle(({ result, liveCasterLine }) => result !== null || liveCasterLine !== null);
  const isPlaying = useBattle(({ hud }) => Boolean(hud?.self));
  const isByTouch = useViewport(({ controlMode }) => controlMode === 'mobile');
  useEffect(() => onSubtitle((text) => setLine({ text })), []);
  useEffect(() => {
    const timer = line && setTimeout(() => setLine(undefined), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [line]);
  return (
    line &&
    !isSaid && (
      <p className={styles.subtitle} data-below-controls={isPlaying && isByTouch}>
        {line.text}
      </p>
    )
  );
}
