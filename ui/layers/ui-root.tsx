import '#ui/theme/base.css';
import { createContext, type ReactNode, useEffect, useRef, useState } from 'react';
import { pressWithSecondFinger } from '#ui/layers/second-finger';
import { Toasts } from '#ui/layers/toasts.tsx';
import { followTurnedTouches } from '#ui/layers/turned-touches';
import styles from './ui-root.module.css';

// The first screens' share of the brush face, and the list of its slices, are each larger than all other styles: nothing
// waits for them.
import('#ui/theme/first-titles.css').catch(() => {});
import('@fontsource/ma-shan-zheng/400.css').catch(() => {});

/** The element into which windows and tooltips mount. */
export const LayerHost = createContext<HTMLElement | null>(null);

/**
 * The app's root: the container "app" that style sheets ask for their room, and the home of all layers.
 * While `turned`, all of it lies a quarter turn clockwise inside a portrait screen.
 */
export function UiRoot({ turned = false, children }: { turned?: boolean; children: ReactNode }) {
  const root = useRef<HTMLDivElement>(null);
  const [host, setHost] = useState<HTMLElement | null>(null);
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
