/*
 * Holds the fixed announcements of the server in each language and hands them out in the one
 * requested.
 */
import type { Announcement } from '#shared/account-api/service';
import type { Language } from '../frame/refusal';

/**
 * The Record demands a title and a body for each Language, so a notice without one of its
 * translations does not compile.
 */
type Notice = Pick<Announcement, 'id' | 'kind'> & Record<Language, Pick<Announcement, 'title' | 'body'>>;

/**
 * An announcement needs an end, so those that should stay get a date far in the future.
 */
const NEVER = '2999-01-01T00:00:00.000Z';

/** Information about this server for players, shown in all regions. */
const NOTICES: readonly Notice[] = [
  {
    id: 'welcome',
    kind: 'marquee',
    zh: {
      title: '山门初开，恭迎道友',
      body: '创建第一个角色即获八位英雄与一份金币、钻石和点券，排位赛同时开放。\n游客进度只记在本机浏览器：换设备或清数据之前，请先绑定账号。',
    },
    en: {
      title: 'The gate is open',
      body: 'Your first character comes with eight heroes, some gold, diamonds and vouchers, and ranked play unlocked.\nOnly this browser remembers a guest. Set a password before you change devices or clear its data.',
    },
  },
  {
    id: 'local-server',
    kind: 'notice',
    zh: {
      title: '关于本机服务器',
      body: '账号与进度保存在运行本服务器的电脑上，在线人数均为真人。\n这里没有充值、激励广告、微信登录与大模型解说服务。',
    },
    en: {
      title: 'About the local server',
      body: 'Accounts and progress are kept on the computer that runs this server, and every player counted as online is real.\nThere are no payments, rewarded videos, WeChat sign-in or language-model commentary here.',
    },
  },
];

/**
 * The rest pattern leaves only the translations in texts; the chosen one is spread into the
 * result, and the other is not sent.
 */
export function noticesIn(language: Language): Announcement[] {
  return NOTICES.map(({ id, kind, ...texts }) => ({ id, kind, ...texts[language], endsAt: NEVER }));
}
