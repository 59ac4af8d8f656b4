/*
 * Turns mail records from the server into letters ready for display and words their attachments
 * and expiry. `letterOf` settles texts and defaults once, so that views need not know about topics
 * or absent fields. The guest samples are built directly in the same shape and can therefore pass
 * through the same views and actions.
 */
import { mailText } from '#app/online/link/mail-text';
import type { MailRecord } from '#shared/account-api/mail';
import { CURRENCIES, type CurrencyId, isCurrencyId } from '#shared/economy/currencies';
import { DAY_MS } from '#shared/economy/economy-day';
import { gold, item, REWARD_ITEM_NAMES, type RewardGrant } from '#shared/economy/reward-grants';
import { seasonIdAt } from '#shared/matchmaking/ranked-config';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

/** A mail with its title and text in the player's language. */
export type Letter = Omit<MailRecord, 'topic' | 'params'> & { title: string; body: string };

/**
 * Counted from the moment the samples are built, so `expiryLabel` starts them at "29 days left".
 */
const PREVIEW_DAYS = 29;

/** In Chinese, mails have names of their own for the currencies. */
const CURRENCY_GIFTS: Record<CurrencyId, { zh: string; iconId: string }> = {
  spirit_stone: { zh: '灵石', iconId: 'spirit_chest' },
  jade: { zh: '仙玉', iconId: 'honor_crystal' },
  coupon: { zh: '仙券', iconId: 'draw_voucher' },
};

/**
 * These names win over `REWARD_ITEM_NAMES`. An id found in neither table is shown as it is.
 */
const ITEM_NAMES: ReadonlyMap<string, TextPair> = new Map([
  ['skin_fragment', ['皮肤碎片', 'Skin Shards']],
  ['hero_fragment', ['英雄碎片', 'Hero Shards']],
  ['gold_double', ['双倍金币卡', '2x Gold Card']],
  ['exp_double', ['双倍经验卡', '2x EXP Card']],
  ['hero_choice_pack', ['英雄自选礼包', 'Hero Choice Pack']],
  ['rename_card', ['仙尊改名卡', 'Rename Scroll']],
]);

/**
 * A title or body sent with the record wins; otherwise the text is looked up by topic, so topic
 * `x` leads to `mail.x.title`. Because of `??`, an empty title counts as sent and stays empty.
 */
export function letterOf(record: MailRecord): Letter {
  // `topic` and `params` are taken out here so that the spread below does not carry them into the
  // letter, whose type excludes them.
  const { topic, params, category = 'system', attachments = [], ...mail } = record;
  return {
    ...mail,
    category,
    attachments,
    title: mail.title ?? mailText(`mail.${topic}.title`, params),
    body: mail.body ?? mailText(`mail.${topic}.body`, params),
  };
}

/** Servers may leave out what goes without saying. */
export function mailAttachmentLabel(attachment: RewardGrant): { label: string; iconId: string } {
  if (attachment.type === 'currency') {
    const { amount = 0 } = attachment;
    // An unknown currency is shown as spirit stones. Without this fallback, the lookup below would
    // give undefined and taking it apart would throw.
    const currency = isCurrencyId(attachment.currency) ? attachment.currency : 'spirit_stone';
    const { zh, iconId } = CURRENCY_GIFTS[currency];
    return { label: `${amount} ${say(zh, CURRENCIES[currency].nameEn)}`, iconId };
  }
  // A missing amount means one piece here, but 0 for currencies above. `{ id: 'rename_card' }`
  // thus reads "Rename Scroll ×1" in English.
  const { id, amount = 1 } = attachment;
  if (!id) return { label: `${say('仙礼礼盒', 'Gift Box')} ×${amount}`, iconId: 'spirit_chest' };
  const { zh, en } = REWARD_ITEM_NAMES.get(id) ?? { zh: id, en: id };
  return { label: `${say(...(ITEM_NAMES.get(id) ?? [zh, en]))} ×${amount}`, iconId: id };
}

export function expiryLabel(expiresAt?: string): string {
  if (!expiresAt) return say('不会过期', 'Never expires');
  // Rounds to the nearest day: 36 hours are 1.5 days and read "2 days left", while 35 hours round
  // to 1 and read "Expires soon". Dates in the past end up there too, as does an unreadable date,
  // because comparing NaN gives false.
  const days = Math.round((Date.parse(expiresAt) - Date.now()) / DAY_MS);
  return days > 1 ? say(`${days} 天后过期`, `${days} days left`) : say('即将过期', 'Expires soon');
}

/** Sample mails for players who are not signed in. */
export function guestPreviewMails(): Letter[] {
  const now = Date.now();
  const season = seasonIdAt(now).toUpperCase();
  // `as const` keeps the category a literal type, so that the letters built with this spread fit
  // `Letter`.
  const common = {
    category: 'system',
    createdAt: new Date(now).toISOString(),
    expiresAt: new Date(now + PREVIEW_DAYS * DAY_MS).toISOString(),
  } as const;
  return [
    {
      ...common,
      mailId: 'guest_welcome_gift',
      title: say('欢迎踏入九霄仙界 · 新秀启程礼', 'Welcome to Vantor Rift · Starter Gift'),
      body: say(
        '仙友，欢迎来到《穹沙冲突》！登录后可在这里查看好友赠礼、宗门传书和系统通知。当前展示的是邮件示例，实际奖励以登录后的邮箱为准。',
        'Welcome to Vantor Rift! Sign in to see friend gifts, sect mail and system notices. This is a sample message. Your inbox will show your actual rewards.',
      ),
      attachments: [gold(500), item('skin_fragment', 5)],
      read: false,
      claimed: false,
    },
    {
      ...common,
      mailId: 'guest_season_notice',
      title: say(`${season} 赛季排位与天衡公正公告`, `${season} Season Ranked & Fairness Notice`),
      body: say(
        '赛季须知：\n1. 五场定级赛期间，战败不掉段位。\n2. 对局中有人长时间挂机或离场，无辜队友自动保星，与其组队者除外。\n3. 完成每日活跃任务，可领取仙玉、仙券与碎片。',
        `${season} Season introduces 10 Cultivation Ranked Tiers and automated loss-protection shields.`,
      ),
      attachments: [],
      read: true,
      claimed: true,
    },
  ];
}
