import type { CurrencyBalances } from '../economy/currencies';
import type { RewardGrant } from '../economy/reward-grants';
import { get, inRegion, post, settledOnce } from './operation';

/**
 * Values for the placeholders of a mail's texts. If a value is a pair, the one in the reader's language is
 * used.
 */
export type MailParams = Record<string, string | number | { zh: string; en: string }>;

export type MailCategory = 'system' | 'social' | 'sect' | 'tribunal';

export interface MailRecord {
  mailId: string;
  category: MailCategory;
  /** The texts are "mail.<topic>.title" and "mail.<topic>.body" in the dictionary. */
  topic: string;
  params: MailParams;
  /** From servers that write the texts themselves. */
  title?: string;
  body?: string;
  attachments: readonly RewardGrant[];
  read: boolean;
  claimed: boolean;
  createdAt: string;
  /** Missing if the mail waits until it is claimed. */
  expiresAt?: string;
}

type MailState = Pick<MailRecord, 'attachments' | 'read' | 'claimed'>;

export const hasUnclaimed = (mail: MailState) => mail.attachments.length > 0 && !mail.claimed;
export const isMailPending = (mail: MailState) => !mail.read || hasUnclaimed(mail);

const ofMail = (mailId: string) => ({ mailId });

export const MAIL_OPERATIONS = {
  /** Newest first; `unread` counts the pending ones. */
  mails: get('/mails', inRegion).answers<{ mails: MailRecord[]; unread: number }>(),
  markMailRead: post('/mails/:mailId/read', ofMail).answers(),
  claimMail: settledOnce(post('/mails/:mailId/claim', ofMail).answers<{ balances: CurrencyBalances }>()),
  deleteMail: post('/mails/:mailId/delete', ofMail).answers(),
  claimAllMails: settledOnce(
    post('/mails/claim', inRegion).answers<{ balances: CurrencyBalances; claimed: number }>(),
  ),
  deleteReadMails: post('/mails/delete', inRegion).answers<{ deleted: number }>(),
};
