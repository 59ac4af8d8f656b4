import { type MouseEvent, useRef } from 'react';

/**
 * For a button that shows the next thing as soon as one is done, such as the next purchase. The second half of a
 * double click does nothing if the button has changed in between, because nobody has seen that yet.
 */
export function useSteadyPress<Subject>(subject: Subject, act: (subject: Subject) => void) {
  const pressedFor = useRef<Subject>(undefined);
  return ({ detail: clicks }: MouseEvent): void => {
    if (clicks > 1 && pressedFor.current !== subject) return;
    pressedFor.current = subject;
    act(subject);
  };
}
