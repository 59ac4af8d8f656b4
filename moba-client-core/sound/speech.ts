import { attempt } from '#client/platform/attempt';
import type { Locale } from '#shared/text/locale';

export interface Manner {
  lang: Locale;
  volume: number;
  pitch: number;
  rate: number;
}

const PLEASANT_VOICES = /xiaoxiao|tingting|huihui|yaoyao|google|female|natural/i;

const subtitleListeners = new Set<(text: string) => void>();

/**
 * Calls the listener for every line that the player cannot hear, until the returned function is called.
 */
export function onSubtitle(listener: (text: string) => void): () => void {
  subtitleListeners.add(listener);
  // Some browsers only start loading their voices when they are first requested.
  attempt(() => speechSynthesis.getVoices());
  return () => subtitleListeners.delete(listener);
}

/** For a line that the player asked for and cannot hear. */
export function showSubtitle(text: string): void {
  if (text) for (const listener of subtitleListeners) listener(text);
}

/** Speaks a text and interrupts the current one. Returns whether the platform accepted it. */
export function speak(text: string, manner: Manner): boolean {
  const voice = attempt(() => chooseVoice(manner.lang));
  const isTaken = attempt(() => {
    speechSynthesis.cancel();
    speechSynthesis.speak(Object.assign(new SpeechSynthesisUtterance(text), manner, voice && { voice }));
    return true;
  });
  if (!voice || !isTaken) showSubtitle(text);
  return isTaken ?? false;
}

export function cancelSpeech(): void {
  attempt(() => speechSynthesis.cancel());
}

function chooseVoice(lang: Locale): SpeechSynthesisVoice | undefined {
  const voices = speechSynthesis.getVoices();
  const natives = voices.filter((voice) => voice.lang.toLowerCase() === lang.toLowerCase());
  return (
    natives.find(({ name }) => PLEASANT_VOICES.test(name)) ??
    natives[0] ??
    voices.find((voice) => voice.lang.toLowerCase().startsWith(lang.slice(0, 2)))
  );
}
