import type { MouseEvent } from 'react';

/**
 * For controls that may appear under the pointer between two clicks, for those that pay without a question, and for
 * switches that a double click would turn back. Its second click was meant for something else, or for nothing, and is
 * ignored.
 */
export function onFirstClick(act: () => unknown) {
  return ({ detail: clicks }: Pick<MouseEvent, 'detail'>) => clicks <= 1 && act();
}
