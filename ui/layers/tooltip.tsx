import { type ReactNode, use, useEffect, useId, useRef, useState } from 'react';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { type Box, placeTooltip } from '#ui/layers/place-tooltip';
import { LayerHost } from '#ui/layers/ui-root.tsx';
import styles from './tooltip.module.css';

const DELAY_MS = 280;
/** A finger that goes on holding the child for so long reads about it, and doesn't press it. */
const READING_MS = 220;

/**
 * Explains its only child while the pointer hovers over it, a finger holds it or it has the keyboard focus.
 */
export function Tooltip({ content, children }: { content: ReactNode; children: ReactNode }) {
  const { translate } = useI18n();
  const host = use(LayerHost);
  const id = useId();
  const timer = useRef(0);
  const shownToFingerAt = useRef(Infinity);
  const [anchor, setAnchor] = useState<Element | null>(null);
  useEffect(() => () => clearTimeout(timer.current), []);

  const show = (wrapper: Element, isByFinger = false) => {
    clearTimeout(timer.current);
    shownToFingerAt.current = Infinity;
    timer.current = window.setTimeout(() => {
      setAnchor(wrapper.firstElementChild);
      if (isByFinger) shownToFingerAt.current = performance.now();
    }, DELAY_MS);
  };
  const hide = () => {
    clearTimeout(timer.current);
    setAnchor(null);
  };
  const place = (tip: HTMLElement | null) => {
    if (!tip || !anchor || !host) return;
    const size = { width: tip.offsetWidth, height: tip.offsetHeight };
    const room = { width: host.clientWidth, height: host.clientHeight };
    const { left, top } = placeTooltip(boxWithin(anchor, host), size, room);
    tip.style.translate = `${Math.round(left)}px ${Math.round(top)}px`;
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens to events of its child.
    <span
      className={styles.anchor}
      aria-describedby={anchor ? id : undefined}
      onPointerEnter={(event) => show(event.currentTarget, event.pointerType === 'touch')}
      onPointerLeave={hide}
      onClickCapture={(event) => {
        const isByKey = event.detail === 0;
        const readMs = event.timeStamp - shownToFingerAt.current;
        if (content && !isByKey && readMs > READING_MS) event.stopPropagation();
      }}
      onFocus={(event) => event.target.matches(':focus-visible') && show(event.currentTarget)}
      onBlur={hide}
    >
      {children}
      {anchor && content && (
        <Layer>
          <div ref={place} id={id} role="tooltip" className={styles.tooltip}>
            {typeof content === 'string' ? translate(content) : content}
          </div>
        </Layer>
      )}
    </span>
  );
}

/**
 * The element's box in the coordinates of its host. They differ from the screen's while the app is turned.
 */
function boxWithin(element: Element, host: HTMLElement): Box {
  const box = element.getBoundingClientRect();
  const frame = host.getBoundingClientRect();
  return host.closest('[data-turned="true"]')
    ? { left: box.top - frame.top, top: frame.right - box.right, width: box.height, height: box.width }
    : { left: box.left - frame.left, top: box.top - frame.top, width: box.width, height: box.height };
}
