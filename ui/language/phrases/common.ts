import type { Phrases } from '#shared/text/phrase-book';

/** Words and connecting phrases that texts on every subject use. */
export const COMMON_PHRASES: Phrases = {
  未知: 'Unknown',
  关闭: 'Close',
  继续: 'Continue',
  已领取: 'Claimed',
  '{seconds} 秒': '{seconds}s',
  '{minutes} 分钟': '{minutes} min',
  '{level} 级': 'Level {level}',
  '{one}、{rest}': '{one}, {rest}',
  '{one} · {rest}': '{one} · {rest}',
};
