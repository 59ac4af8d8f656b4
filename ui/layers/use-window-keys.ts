import { type RefCallback, useCallback, useLayoutEffect, useRef } from 'react';
import { noteOpenWindow } from '#client/viewport/open-windows';
import { isForInputMethod } from '#ui/controls/input-method';

const WINDOW_MARK = 'data-window';
const FOCUSABLE = ':is(button, input, select, textarea):enabled, a[href], [tabindex="0"]';

/** The element that had the focus when each window was opened. */
const openers = new WeakMap<Element, Element | null>();

/** What Escape does in each open window. */
const closers = new WeakMap<Element, () => void>();

/** Does in the top window what Escape would do there. Returns false if no window is open. */
export function closeTopWindow(): boolean {
  const top = topWindow();
  if (top) closers.get(top)?.();
  return top !== undefined;
}

/**
 * Adds the element that gets the returned ref to the stack of open windows. It takes the focus and gives it
 * back when it closes. Only the top window reacts to Escape and, if it has `aria-modal`, keeps Tab inside.
 */
export function useWindowKeys(onClose: (() => void) | undefined): RefCallback<HTMLElement> {
  const latest = useRef(onClose);
  useLayoutEffect(() => {
    latest.current = onClose;
  });
  // Read during rendering, because a field of the window may already have taken the focus when the ref is
  // set.
  const opener = useRef<Element | null>(null);
  const isOpen = useRef(false);
  if (!isOpen.current) opener.current = globalThis.document?.activeElement;

  return useCallback((element: HTMLElement) => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.defaultPrevented || isForInputMethod(event) || topWindow() !== element) return;
      if (event.key === 'Tab' && element.ariaModal === 'true') {
        // A battle would take the key for its scores. A held one was meant for them, so the focus stays.
        if (!event.repeat) event.stopPropagation();
        keepFocusInside(element, event);
      }
      if (event.key !== 'Escape') return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (!event.repeat) latest.current?.();
    };
    isOpen.current = true;
    openers.set(element, opener.current);
    closers.set(element, () => latest.current?.());
    element.setAttribute(WINDOW_MARK, '');
    const forgetWindow = noteOpenWindow(element);
    element.tabIndex = -1;
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    document.addEventListener('keydown', onKeyDown, true);
    return () => {
      isOpen.current = false;
      element.removeAttribute(WINDOW_MARK);
      forgetWindow();
      document.removeEventListener('keydown', onKeyDown, true);
      const holdsFocus = document.activeElement === document.body || element.contains(document.activeElement);
      if (holdsFocus) returnFocus(opener.current);
    };
  }, []);
}

/**
 * If the opener has been removed together with its own window, the focus goes to the element that opened that
 * window.
 */
function returnFocus(opener: Element | null): void {
  let heir = opener;
  while (heir && !heir.isConnected) heir = openers.get(heir) ?? heir.parentElement;
  if (heir instanceof HTMLElement) heir.focus({ preventScroll: true });
}

function topWindow(): Element | undefined {
  if (document.querySelector('dialog[open]')) return undefined;
  return [...document.querySelectorAll(`[${WINDOW_MARK}]`)].at(-1);
}

function keepFocusInside(window: HTMLElement, event: KeyboardEvent): void {
  const stops = [...window.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (stop) => stop.tabIndex >= 0 && stop.getClientRects().length > 0,
  );
  if (event.shiftKey) stops.reverse();
  const focused = document.activeElement;
  if (window.contains(focused) && focused !== window && focused !== stops.at(-1)) return;
  event.preventDefault();
  stops[0]?.focus();
}
