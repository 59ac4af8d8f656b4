/** Announcements of the app outside of battles, by key. The battle view has a larger table of its own. */
export const ANNOUNCER_LINES: ReadonlyMap<string, { readonly zh: string; readonly en: string }> = new Map([
  [
    'match_start',
    { zh: '欢迎来到穹沙冲突，全军出击！', en: 'Welcome to Vantor Rift! Minions have spawned!' },
  ],
  ['first_blood', { zh: '第一滴血！', en: 'First blood!' }],
  ['double_kill', { zh: '双杀！势如破竹！', en: 'Double kill!' }],
  ['triple_kill', { zh: '三杀！无人能挡！', en: 'Triple kill!' }],
  ['penta_kill', { zh: '五杀！天下无双！', en: 'Penta kill!' }],
  ['turret_destroyed', { zh: '防御塔已被摧毁！', en: 'A turret has been destroyed!' }],
  ['dragon_slain', { zh: '元素灵龙已被击杀！', en: 'The Spirit Dragon has been slain!' }],
  ['baron_slain', { zh: '九渊大龙已被击杀！', en: 'The Abyssal Dragon has been slain!' }],
]);

/**
 * These values are also folder names in the paths below, so a new one needs a folder of its own.
 */
type VoiceLocale = 'zh-CN' | 'en-US';

/**
 * For 'en-US', 'lyra' and 'pick' this gives `assets/audio/vo/en-US/heroes/lyra_pick.m4a`. The path
 * is relative, and nothing here checks that such a file exists.
 */
export function heroVoicePath(locale: VoiceLocale, heroId: string, line: string): string {
  return `assets/audio/vo/${locale}/heroes/${heroId}_${line}.m4a`;
}

/**
 * `key` becomes the file name unchanged: 'first_blood' leads to `announcer/first_blood.m4a` in the
 * folder of the locale.
 */
export function announcerVoicePath(locale: VoiceLocale, key: string): string {
  return `assets/audio/vo/${locale}/announcer/${key}.m4a`;
}
