import { type ChangeEvent, useState } from 'react';

/* Input methods turn several keys into one word, as for Chinese. */

/** The code that browsers give to keys that an input method has already used. */
const USED_KEY_CODE = 229;

/**
 * Whether an input method used the key, such as the Enter that accepts a word or the Escape that drops it.
 * Safari tells of those only when the word is finished, so `isComposing` alone would miss them.
 */
export function isForInputMethod({ isComposing, keyCode }: KeyboardEvent): boolean {
  return isComposing || keyCode === USED_KEY_CODE;
}

/**
 * The ref of text fields that may disappear while someone types. If the field is removed with the focus,
 * Safari's input method keeps all further letters to itself.
 */
export function letGoBeforeLeaving(field: HTMLElement | null): () => void {
  return () => field?.blur();
}

/**
 * While an input method builds a word, the field shows exactly what was typed. An owner who shortens the text or
 * writes it in capitals would otherwise break the word off and double its letters.
 */
export function useTyping(value: string, onChange: (value: string) => void) {
  const [unfinished, setUnfinished] = useState<string | null>(null);
  return {
    // An emptied field has been sent.
    value: value && (unfinished ?? value),
    onChange({ target, nativeEvent }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) {
      const { isComposing } = nativeEvent as InputEvent;
      setUnfinished(isComposing ? target.value : null);
      onChange(target.value);
    },
    onCompositionEnd: () => setUnfinished(null),
  };
}
