import type { CasterGender } from '#app/caster/desk/personas';
import { languageOf } from '#app/caster/voice/spoken-language';
import type { Locale } from '#shared/text/locale';

const PITCHES: Readonly<Record<CasterGender, number>> = { female: 1.12, male: 0.92 };
/** Platforms give their voices names but rarely a gender, so it is recognised by well-known names. */
const VOICES: Readonly<Record<Locale, Readonly<Record<CasterGender, RegExp>>>> = {
  'zh-CN': {
    female: /yaoyao|huihui|xiaoyi|xiaoxiao|female/i,
    male: /kangkang|yunjian|yunxi|yunyang|(?<!fe)male/i,
  },
  'en-US': {
    female: /zira|aria|jenny|samantha|karen|hazel|female/i,
    male: /david|mark|guy|daniel|george|alex|(?<!fe)male/i,
  },
};
const FULL_VOLUME = 0.92;
const WATCHDOG_MS = 480;

let current: SpeechSynthesisUtterance | undefined;
let watchdog: ReturnType<typeof setTimeout> | undefined;

/**
 * Uses the platform's own speech synthesis if there is no better voice. For lines with a recording, it is
 * cancelled if it does not start at once. The level is that of the player's volume settings, which the platform
 * does not know.
 */
export function speakWithWebSpeech(
  text: string,
  rate = 1.15,
  gender: CasterGender = 'male',
  audioUrl?: string,
  level = 1,
): void {
  if (!globalThis.speechSynthesis || !text.trim()) return;
  clearTimeout(watchdog);
  try {
    speechSynthesis.cancel();
    const lang = languageOf(text);
    const names = VOICES[lang][gender];
    const utterance = new SpeechSynthesisUtterance(text.trim());
    const voice = voicesOf(lang).find(({ name }) => names.test(name)) ?? null;
    const follow = ({ type }: Event): void => {
      if (current !== utterance) return;
      clearTimeout(watchdog);
      if (type !== 'start') current = undefined;
    };
    current = Object.assign(utterance, {
      lang,
      rate,
      pitch: PITCHES[gender],
      volume: FULL_VOLUME * level,
      voice,
    });
    utterance.onstart = utterance.onend = utterance.onerror = follow;
    if (audioUrl) watchdog = setTimeout(cancelWebSpeech, WATCHDOG_MS);
    speechSynthesis.speak(utterance);
  } catch {
    // Some web views offer the interface without any voice. The subtitle is still shown.
  }
}

/** Many devices only have voices for their own language, and some web views have none. */
export function hasPlatformVoice(text: string): boolean {
  return voicesOf(languageOf(text)).length > 0;
}

/** Some platforms never report the end of a line. */
export function isWebSpeechRunning(): boolean {
  return current !== undefined;
}

/** Stops only speech started by the casters, since the announcer may also use the platform's voice. */
export function cancelWebSpeech(): void {
  clearTimeout(watchdog);
  if (current) speechSynthesis.cancel();
  current = undefined;
}

function voicesOf(lang: Locale): SpeechSynthesisVoice[] {
  const voices = globalThis.speechSynthesis?.getVoices() ?? [];
  return voices.filter((voice) => voice.lang.toLowerCase().startsWith(lang.slice(0, 2)));
}
