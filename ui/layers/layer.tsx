import { type ReactNode, use, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { LayerHost } from '#ui/layers/ui-root.tsx';

/**
 * Shows its children over the screen and over every layer opened before. The layer fills the app's root and lets
 * the pointer through: what is to be pressed sets `pointer-events: auto`.
 */
export function Layer({ children }: { children: ReactNode }) {
  const host = use(LayerHost);
  const [sheet, setSheet] = useState<HTMLElement | null>(null);
  useLayoutEffect(() => {
    if (!host) return;
    const element = host.appendChild(document.createElement('div'));
    setSheet(element);
    return () => element.remove();
  }, [host]);
  return sheet && createPortal(children, sheet);
}
