import type { Phrases } from '#shared/text/phrase-book';

/** The gate, roles, regions, settings and updates. */
export const ACCOUNT_PHRASES: Phrases = {
  登录状态已失效: 'Your session has expired. Please log in again.',
  '剑指穹沙，问道巅峰': 'Sword drawn, summit in sight',
  流畅: 'Smooth',
};
