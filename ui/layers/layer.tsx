import { type ReactNode, use, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { LayerHost } from '#ui/layers/ui-root.tsx';

/**
 * Shows its children above the screen and above all layers that were opened before. The layer covers the
 * whole app but lets the pointer through, so whatever should be pressed needs `pointer-events: auto`.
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
