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

/**
 * For controls that may appear under the pointer between two clicks, and for those that pay without a question.
 * The second click of a double click was meant for something else, or for nothing, and is ignored.
 */
export function onFirstClick(act: () => unknown) {
  return ({ detail: clicks }: Pick<MouseEvent, 'detail'>) => clicks <= 1 && act();
}
