/*
 * Checks that the language of the text and the requested gender together select the platform
 * voice, using a stubbed speech interface.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { speakWithWebSpeech } from '#app/caster/voice/platform-speech';

afterEach(() => vi.unstubAllGlobals());

const VOICES = [
  { lang: 'zh-CN', name: 'Microsoft Kangkang' },
  { lang: 'zh-CN', name: 'Microsoft Yaoyao' },
  { lang: 'en-GB', name: 'Daniel' },
  { lang: 'en-US', name: 'Microsoft Zira' },
];

// The third text has 2 Chinese characters among 29, below the share of 0.15, so it counts as
// English. The British voice fits because only the first two letters of the language are compared.
test.each([
  ['莱拉拿下一血！', 'female', 'zh-CN', 'Microsoft Yaoyao'],
  ['Lyra gets first blood!', 'female', 'en-US', 'Microsoft Zira'],
  ['Stop that, 玄霄, says the chat.', 'male', 'en-US', 'Daniel'],
] as const)('"%s" is spoken by a %s voice of its language', (text, gender, lang, name) => {
  const speak = vi.fn();
  vi.stubGlobal('speechSynthesis', { getVoices: () => VOICES, cancel() {}, speak });
  vi.stubGlobal('SpeechSynthesisUtterance', Object);
  speakWithWebSpeech(text, 1.12, gender);
  expect(speak).toHaveBeenCalledWith(
    expect.objectContaining({ lang, voice: expect.objectContaining({ name }) }),
  );
});
