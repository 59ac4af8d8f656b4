import type { CasterGender } from '#app/caster/desk/personas';

const VOICES: Readonly<Record<CasterGender, { pitch: number; names: RegExp }>> = {
  female: { pitch: 1.12, names: /yaoyao|huihui|xiaoyi|xiaoxiao|female/i },
  male: { pitch: 0.92, names: /kangkang|yunjian|yunxi|yunyang|(?<!fe)male/i },
};
const VOLUME = 0.92;
const WATCHDOG_MS = 480;

let current: SpeechSynthesisUtterance | undefined;
let watchdog: ReturnType<typeof setTimeout> | undefined;

/** The last resort among the voices. A line that has a recording is given up unless it starts at once. */
export function speakWithWebSpeech(
  text: string,
  rate = 1.15,
  gender: CasterGender = 'male',
  audioUrl?: string,
): void {
  if (!globalThis.speechSynthesis || !text.trim()) return;
  clearTimeout(watchdog);
  try {
    speechSynthesis.cancel();
    const { pitch, names } = VOICES[gender];
    const utterance = new SpeechSynthesisUtterance(text.trim());
    const voice =
      speechSynthesis.getVoices().find(({ lang, name }) => /^zh/i.test(lang) && names.test(name)) ?? null;
    const follow = ({ type }: Event): void => {
      if (current !== utterance) return;
      clearTimeout(watchdog);
      if (type !== 'start') current = undefined;
    };
    current = Object.assign(utterance, { lang: 'zh-CN', rate, pitch, volume: VOLUME, voice });
    utterance.onstart = utterance.onend = utterance.onerror = follow;
    if (audioUrl) watchdog = setTimeout(cancelWebSpeech, WATCHDOG_MS);
    speechSynthesis.speak(utterance);
  } catch {
    // Some web views have the interface and no voice behind it; the subtitle remains.
  }
}

/** Some web views offer speech without a single voice. */
export function hasPlatformVoice(): boolean {
  return (globalThis.speechSynthesis?.getVoices().length ?? 0) > 0;
}

/** Only what the casters began: the announcer may speak through the platform too. */
export function cancelWebSpeech(): void {
  clearTimeout(watchdog);
  if (current) speechSynthesis.cancel();
  current = undefined;
}
