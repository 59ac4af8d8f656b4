import type { MouseEvent } from 'react';

/**
 * For controls that may appear under the pointer between two clicks, and for those that pay without a question.
 * The second click of a double click was meant for something else, or for nothing, and is ignored.
 */
export function onFirstClick(act: () => unknown) {
  return ({ detail: clicks }: Pick<MouseEvent, 'detail'>) => clicks <= 1 && act();
}
