import type { Phrases } from '#shared/text/phrase-book';

/** The gate, roles, regions, settings and updates. */
export const ACCOUNT_PHRASES: Phrases = {
  登录状态已失效: 'Your session has expired. Please log in again.',
  '剑指穹沙，问道巅峰': 'Conquer the Celestial Rift',
  流畅: 'Smooth',
  未连接到游戏资源服务: "The game's files can't be reached. Reload the page.",
  资源服务超时: "The game's files take too long. Try again.",
  需要受信启动页: 'Open the game from its start page.',
  浏览器在无痕窗口中不保存离线资源: 'This browser keeps no downloads in a private window.',
  '发行版本已变化，请重新检查': 'There is a newer version by now. Check again.',
};
