import '#ui/theme/base.css';
import { createContext, type ReactNode, useEffect, useRef, useState } from 'react';
import { pressWithSecondFinger } from '#ui/layers/second-finger';
import { countTaps } from '#ui/layers/tap-count';
import { Toasts } from '#ui/layers/toasts.tsx';
import { followTurnedTouches } from '#ui/layers/turned-touches';
import styles from './ui-root.module.css';

// The subset of the title font that the first screens need, and the list of its other parts, are each larger
// than all other style sheets together. They load in the background, and nothing waits for them.
import('#ui/theme/first-titles.css').catch(() => {});
import('@fontsource/ma-shan-zheng/400.css').catch(() => {});

/** The element that windows and tooltips are mounted in. */
export const LayerHost = createContext<HTMLElement | null>(null);

/**
 * The app's root element. It is the container "app" that style sheets query for the room between notches, and it
 * holds all layers. While `turned`, it is drawn a quarter turn clockwise inside a portrait screen.
 */
export function UiRoot({ turned = false, children }: { turned?: boolean; children: ReactNode }) {
  const root = useRef<HTMLDivElement>(null);
  const [host, setHost] = useState<HTMLElement | null>(null);
  useEffect(countTaps, []);
  useEffect(() => (root.current ? pressWithSecondFinger(root.current) : undefined), []);
  useEffect(() => (turned && root.current ? followTurnedTouches(root.current) : undefined), [turned]);
  return (
    <div ref={root} className={styles.root} data-ui-root data-turned={turned}>
      <LayerHost value={host}>
        <div className={styles.screens}>{children}</div>
      </LayerHost>
      <div className={styles.layers} ref={setHost} />
      <Toasts />
    </div>
  );
}
