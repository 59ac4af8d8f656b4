/*
 * Stores the mails of roles and hands out their attachments. A letter is kept as JSON as its
 * sender wrote it, while the read and claimed flags are columns of their own. Reading goes through
 * readMails, which turns rows into records and drops expired ones. markRead, claimMail and
 * deleteMail take such a record and don't check whose it is, so it must come from ownMail or
 * listMails.
 */
import { randomUUID } from 'node:crypto';
import { hasUnclaimed, isMailPending, type MailRecord } from '#shared/account-api/mail';
import { DAY_MS } from '#shared/economy/economy-day';
import { refuse } from '../frame/refusal';
import { dateText, type Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { pushToRole } from '../roles/presence';
import { ownRole } from '../roles/roles';
import { readBalances } from '../wallet/holdings';
import { applyLedger } from '../wallet/ledger';

export const MAIL_TABLES = `
  CREATE TABLE mails (
    id TEXT PRIMARY KEY, role_id TEXT NOT NULL, letter TEXT NOT NULL, created_at INTEGER NOT NULL,
    read INTEGER NOT NULL DEFAULT 0, claimed INTEGER NOT NULL DEFAULT 0
  );
  CREATE INDEX mails_of_role ON mails (role_id, created_at);
`;

/** Sects no longer write to those whom they turn down. */
export const REFUSALS_FORGOTTEN = `DELETE FROM mails WHERE letter LIKE '%"topic":"sect.declined"%';`;

/**
 * Used for deleting and for the expiry date alike, so that both agree: a mail is gone once it is
 * exactly 30 days old.
 */
const KEPT_MS = 30 * DAY_MS;
/** They wait until they are claimed: a lobby left open may have fetched them while its player was away. */
const SEASON_REWARDS = ['season_reward', 'rank.milestone'];

/**
 * What a sender provides. Everything else in a MailRecord comes from the row.
 */
type Letter = Pick<MailRecord, 'category' | 'topic'> & Partial<Pick<MailRecord, 'params' | 'attachments'>>;

interface MailRow {
  id: string;
  letter: string;
  created_at: number;
  read: number;
  claimed: number;
}

/** Used by all subjects to send messages and items to a role, whether it is online or not. */
export function sendMail(server: Server, roleId: string, letter: Letter): void {
  const { category, topic, params } = letter;
  const mailId = randomUUID();
  // Old mails are cleared whenever the role gets a new one. json_array_length gives NULL for a
  // letter without attachments, hence the IFNULL.
  const now = server.clock.now();
  // Unclaimed items are kept: the machine's clock may only be ahead.
  server.db.run(
    `DELETE FROM mails WHERE role_id = ? AND created_at <= ?
       AND (claimed OR IFNULL(json_array_length(letter, '$.attachments'), 0) = 0)`,
    ...[roleId, now - KEPT_MS],
  );
  server.db.run(
    'INSERT INTO mails (id, role_id, letter, created_at) VALUES (?, ?, ?, ?)',
    ...[mailId, roleId, JSON.stringify(letter), now],
  );
  // Tells a lobby that is open about the mail, without its attachments. The topic "season_reward"
  // gives the key "mail.season_reward.title".
  pushToRole(server, roleId, { t: 'mail.new', mailId, titleKey: `mail.${topic}.title`, params, category });
}

export function listMails(call: Call, regionId: string): MailRecord[] {
  // Mails of the same millisecond are ordered by rowid, so the one inserted later still comes
  // first.
  const sql = 'SELECT * FROM mails WHERE role_id = ? ORDER BY created_at DESC, rowid DESC';
  return readMails(call.server, sql, ownRole(call, regionId).roleId);
}

/** Mails of other players are treated like expired ones. */
export function ownMail({ server, accountId }: Call, mailId: string): MailRecord {
  // Accepts a mail of any role of the account, so no region is needed.
  const sql = 'SELECT * FROM mails WHERE id = ? AND role_id IN (SELECT id FROM roles WHERE account_id = ?)';
  return readMails(server, sql, mailId, accountId)[0] ?? refuse('MAIL_NOT_FOUND');
}

export function markRead({ server }: Call, { mailId }: MailRecord): void {
  server.db.run('UPDATE mails SET read = 1 WHERE id = ?', mailId);
}

export function claimMail({ server, accountId }: Call, { mailId, topic, attachments }: MailRecord) {
  server.db.run('UPDATE mails SET read = 1, claimed = 1 WHERE id = ?', mailId);
  // The update above doesn't look at the old flag. The key, unique to the mail, is what lets the
  // ledger refuse a second claim.
  const once = { key: `mail:${mailId}`, refusal: 'MAIL_ALREADY_CLAIMED' } as const;
  return { balances: applyLedger(server, { accountId, reason: `mail:${topic}`, once, grant: attachments }) };
}

export function claimAllMails(call: Call, regionId: string) {
  // Mails without anything to claim are left alone and keep their read flag.
  const waiting = listMails(call, regionId).filter(hasUnclaimed);
  for (const mail of waiting) claimMail(call, mail);
  return { claimed: waiting.length, balances: readBalances(call.server, call.accountId) };
}

export function deleteMail({ server }: Call, mail: MailRecord): void {
  if (hasUnclaimed(mail)) refuse('MAIL_HAS_ATTACHMENTS');
  server.db.run('DELETE FROM mails WHERE id = ?', mail.mailId);
}

export function deleteReadMails(call: Call, regionId: string) {
  // deleteMail checks for unclaimed items once more and would refuse the whole call if it found
  // any.
  const done = listMails(call, regionId).filter((mail) => !isMailPending(mail));
  for (const mail of done) deleteMail(call, mail);
  return { deleted: done.length };
}

/** Leaves out the expired ones. */
function readMails({ db, clock }: Server, sql: string, ...values: string[]): MailRecord[] {
  // Dates are compared as text, so dateText must give texts that sort by time.
  const now = dateText(clock.now());
  const mails = db.all<MailRow>(sql, ...values).map(toRecord);
  return mails.filter(({ expiresAt }) => !expiresAt || expiresAt > now);
}

function toRecord(row: MailRow): MailRecord {
  const letter: Letter = JSON.parse(row.letter);
  const claimed = row.claimed === 1;
  // Once claimed, a season reward expires like other mails, counted from its creation: one that is
  // 40 days old disappears from the list at once.
  const waits = !claimed && SEASON_REWARDS.includes(letter.topic);
  // The order matters: the letter replaces the defaults, and the row's values replace both. A
  // param left undefined by the sender is dropped by JSON.stringify, so it can't overwrite its
  // default.
  return {
    params: {},
    attachments: [],
    ...letter,
    mailId: row.id,
    read: row.read === 1,
    claimed,
    createdAt: dateText(row.created_at),
    expiresAt: waits ? undefined : dateText(row.created_at + KEPT_MS),
  };
}
