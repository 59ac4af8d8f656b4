import { type MouseEvent, useState } from 'react';
import { ignoreRestOfClick, STRAY_CLICK_MS } from '#ui/layers/tap-count';

/**
 * A double click opens a window with its first half. The second half was not meant for whatever the window has
 * put under the pointer: it would confirm a question unread, or close it unseen. Nor were the next taps of
 * somebody who was typing when the window took the place of the phone's keyboard. If the first half closes the
 * window, the second was not meant for what lay below it.
 */
export function useStrayClickGuard(isAsleep = false) {
  const [openedAt] = useState(() => performance.now());
  const [wasTyping] = useState(() => globalThis.document?.activeElement?.matches(':read-write'));
  return (event: MouseEvent): void => {
    const isStray = (event.detail > 1 || wasTyping) && event.timeStamp - openedAt <= STRAY_CLICK_MS;
    if (!isStray && !isAsleep) ignoreRestOfClick(event.currentTarget);
    else {
      event.preventDefault();
      event.stopPropagation();
    }
  };
}
