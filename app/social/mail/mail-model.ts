/*
 * Holds the player's mail in a store and carries out loading, opening, claiming and deleting. With
 * an account, claims and deletions run through `perform` and change things once the server has
 * answered; guests just change the list held here. Each new list passes through `hold`, which
 * keeps the selection valid, clears the failure and updates the badge. Balances are taken from the
 * server's replies and not added up locally.
 */
import { create } from 'zustand';
import { setBadges, setBalances } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { getSelectedRegionId as region } from '#app/account/region-choice';
import { perform } from '#app/shell/server-actions';
import { hasUnclaimed, isMailPending, type MailCategory } from '#shared/account-api/mail';
import type { TextPair } from '#shared/text/text-pair';
import { plural } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { latestAnswer } from '../latest-answer';
import { guestPreviewMails, type Letter, letterOf } from './letters';

/* Players without an account see sample mails. They can be read and claimed, but nothing is saved or paid. */

interface MailState {
  /**
   * Undefined until a list is held, whereas an empty list means that there is no mail.
   */
  mails: Letter[] | undefined;
  /**
   * A failed load sets this and leaves `mails` alone, so letters loaded earlier can still be
   * shown.
   */
  failed: boolean;
  selectedId: string | undefined;
  filter: MailCategory | 'all';
}

export const useMail = create<MailState>(() => ({
  mails: undefined,
  failed: false,
  selectedId: undefined,
  filter: 'all',
}));

const STILL_UNCLAIMED: TextPair = ['尚有未领取附件，无法删除', 'Cannot delete unclaimed mail'];
const NOTHING_TO_CLEAR: TextPair = ['暂无可清理的已读仙邮', 'No read mails to clear'];
const CLAIMED = { read: true, claimed: true };

/**
 * Shared by all loads, because its counter can only recognise an outdated answer if each request
 * goes through the same instance.
 */
const latestMails = latestAnswer();
const heldMails = () => useMail.getState().mails ?? [];

/**
 * Resets the filter and the selection too. An answer still under way is dropped by `latestMails`
 * if the account has changed by then.
 */
export function forgetMail(): void {
  useMail.setState(useMail.getInitialState());
}

/**
 * Guests get the samples only while no mail is held, so loading again does not undo what they have
 * read or claimed. Once they have deleted all of them, the next load brings the samples back.
 */
export async function loadMail(): Promise<void> {
  if (apiClient.loggedIn)
    await latestMails(apiClient.mails(region()), ({ mails }) => hold(mails.map(letterOf))).catch(() =>
      useMail.setState({ failed: true }),
    );
  else if (heldMails().length === 0) hold(guestPreviewMails());
}

export async function openMail({ mailId, read }: Letter): Promise<void> {
  useMail.setState({ selectedId: mailId });
  // The letter is already selected at this point, so it opens without waiting for the server. If
  // the request yields nothing, it stays open but unread.
  if (read || (apiClient.loggedIn && !(await orNothing(apiClient.markMailRead(mailId))))) return;
  hold(changed(mailId, { read: true }));
}

export async function claimMail({ mailId }: Letter): Promise<void> {
  if (!apiClient.loggedIn)
    return pretend(changed(mailId, CLAIMED), [
      '已签收启程体验仙礼！（登录天命账号后永久云端留存）',
      'Starter gift preview claimed! Sign in to sync permanently.',
    ]);
  return perform({
    marker: `claim:${mailId}`,
    failure: ['领取失败', 'Claim failed'],
    reload: reloadWithWallet,
    async run() {
      // Balances and letter change only after the server has accepted the claim; a rejected
      // request leaves both as they were.
      setBalances((await apiClient.claimMail(mailId)).balances);
      hold(changed(mailId, CLAIMED));
      return ['仙邮附件已收入行囊！', 'Mail rewards claimed!'];
    },
  });
}

export async function claimAllMails(): Promise<void> {
  if (!apiClient.loggedIn)
    return pretend(
      heldMails().map((mail) => ({ ...mail, ...CLAIMED })),
      ['已一键签收所有本地预览仙邮附件！', 'Claimed all preview mail rewards!'],
    );
  return perform({
    marker: 'claim_all',
    failure: ['一键领取失败', 'Failed to claim all'],
    reload: reloadWithWallet,
    async run() {
      // Noted before the request, because a letter arriving in the meantime may not be among those
      // the server paid out. Afterwards each one is marked on the list held by then, so a newer
      // list is not overwritten with an old one.
      const waiting = heldMails().filter(hasUnclaimed);
      const { balances, claimed } = await apiClient.claimAllMails(region());
      setBalances(balances);
      for (const { mailId } of waiting) hold(changed(mailId, CLAIMED));
      return claimed > 0
        ? [`已一键领取 ${claimed} 封仙邮附件！`, `Claimed ${plural(claimed, 'mail')}!`]
        : ['暂无可领取附件', 'No unclaimed rewards'];
    },
  });
}

/**
 * For guests, an unclaimed gift is checked here. With an account the request is sent regardless,
 * and the server decides.
 */
export async function deleteMail(mail: Letter): Promise<void> {
  const { mailId } = mail;
  if (!apiClient.loggedIn)
    return hasUnclaimed(mail)
      ? showToast(say(...STILL_UNCLAIMED), { tone: 'cinnabar' })
      : pretend(
          heldMails().filter((other) => other.mailId !== mailId),
          ['已删除该封预览仙邮', 'Preview mail deleted'],
        );
  return perform({
    marker: `del:${mailId}`,
    failure: STILL_UNCLAIMED,
    reload: loadMail,
    async run() {
      await apiClient.deleteMail(mailId);
      return ['已删除该封仙邮', 'Mail deleted'];
    },
  });
}

export async function deleteReadMails(): Promise<void> {
  if (!apiClient.loggedIn) {
    // Pending letters stay, and the count is the difference: of two letters with one pending, one
    // is kept and one is reported as cleared.
    const kept = heldMails().filter(isMailPending);
    const count = heldMails().length - kept.length;
    return pretend(
      kept,
      count > 0 ? [`已清理 ${count} 封已读预览仙邮`, `Cleared ${count} read mails`] : NOTHING_TO_CLEAR,
    );
  }
  return perform({
    marker: 'del_read',
    failure: ['清理失败', 'Clear failed'],
    reload: loadMail,
    async run() {
      const { deleted } = await apiClient.deleteReadMails(region());
      return deleted > 0
        ? [`已清理 ${deleted} 封已读仙邮`, `Cleared ${deleted} read mails`]
        : NOTHING_TO_CLEAR;
    },
  });
}

/** Nobody waits for the whole account: on a bad line, the next mail could not be claimed for half a minute. */
function reloadWithWallet(): Promise<unknown> {
  void refreshAccountData();
  return loadMail();
}

/**
 * Builds a new list without storing it; the caller passes it to `hold`. It reads the store on each
 * call, so after an `await` it starts from the current letters. An unknown `mailId` changes
 * nothing.
 */
function changed(mailId: string, change: Partial<Letter>): Letter[] {
  return heldMails().map((mail) => (mail.mailId === mailId ? { ...mail, ...change } : mail));
}

function pretend(mails: Letter[], news: TextPair): void {
  hold(mails);
  showToast(say(...news));
}

function hold(mails: Letter[]): void {
  // The selection lasts as long as its letter. Deleting the selected B from A, B, C selects A, and
  // an empty list leaves nothing selected.
  const selected = mails.find(({ mailId }) => mailId === useMail.getState().selectedId) ?? mails[0];
  useMail.setState({ mails, failed: false, selectedId: selected?.mailId });
  // The samples of guests do not count towards the account's badge.
  if (apiClient.loggedIn) setBadges({ unreadMail: mails.filter(isMailPending).length });
}
