/*
 * Files, lists and updates the feedback tickets of an account, each kept as one JSON record.
 * Filing is idempotent per request id, and an update goes through only if the player has seen the
 * latest revision. The staff message is stored without its wording; `wordedIn` adds that on the
 * way out, so the same ticket reads correctly in either language.
 */
import {
  type FeedbackTicket,
  type FeedbackUpdate,
  type NewTicket,
  TICKET_LIMITS,
} from '#shared/account-api/support';
import { type Language, refuse } from '../frame/refusal';
import { dateText } from '../frame/server';
import type { Call } from '../frame/subject';
import { requirePatience } from '../lobby/chat';

/* Nobody works here. Each ticket is stored, and its only answer says so. */

const NO_STAFF: Record<Language, string> = {
  zh: '本服务器没有客服值守。反馈已存档，如需答复请直接联系服务器管理员。',
  en: 'This server has no support staff. Your ticket is on file. If you need an answer, contact whoever runs the server.',
};

/**
 * `record` is what players get back; the other columns serve lookup or, like `region_id` and
 * `contact`, hold what the record leaves out. The text key leaves SQLite's implicit rowid in
 * place, which gives the filing order used for numbering and listing.
 */
export const TICKET_TABLES = `
  CREATE TABLE tickets (
    id TEXT PRIMARY KEY, account_id TEXT NOT NULL, request_id TEXT NOT NULL, region_id TEXT, contact TEXT, record TEXT NOT NULL,
    UNIQUE (account_id, request_id)
  );
`;

export function fileTicket({ server, accountId }: Call, wish: NewTicket & { requestId: string }): string {
  const { db, clock } = server;
  const { category, content, matchId = '', regionId = null, contact = null, requestId } = wish;
  const earlier = db.get<{ id: string }>(
    'SELECT id FROM tickets WHERE account_id = ? AND request_id = ?',
    accountId,
    requestId,
  );
  // A repeated request gets the id of the first ticket, and its new content is ignored. This comes
  // before `requirePatience`, so a client that retries after a lost answer isn't held up by it.
  if (earlier) return earlier.id;
  requirePatience(server, accountId);
  // On an empty table MAX is null, which becomes 0, so the first ticket is FB-000001; after rowid
  // 41 comes FB-000042. Six digits are a minimum width, not a limit.
  const { filed } = db.get<{ filed: number }>('SELECT IFNULL(MAX(rowid), 0) AS filed FROM tickets')!;
  const id = `FB-${String(filed + 1).padStart(6, '0')}`;
  const updatedAt = dateText(clock.now());
  const ticket: FeedbackTicket = {
    id,
    category,
    content,
    matchId,
    updatedAt,
    status: 'open',
    messages: [{ by: 'staff', reopened: false, at: updatedAt, text: '' }],
    revision: 1,
  };
  // The values follow the column order of `TICKET_TABLES`, as the statement names no columns.
  db.run(
    'INSERT INTO tickets VALUES (?, ?, ?, ?, ?, ?)',
    ...[id, accountId, requestId, regionId, contact, JSON.stringify(ticket)],
  );
  return id;
}

export function listTickets({ server, accountId, language }: Call, offset: number) {
  const { pageSize } = TICKET_LIMITS;
  // One row more than a page is requested, just to learn whether another page exists. With a page
  // size of 10, 11 rows mean `more` is true and the last is cut off; 10 or fewer mean the end.
  const rows = server.db.all<{ record: string }>(
    'SELECT record FROM tickets WHERE account_id = ? ORDER BY rowid DESC LIMIT ? OFFSET ?',
    ...[accountId, pageSize + 1, offset],
  );
  return {
    items: rows.slice(0, pageSize).map(({ record }) => wordedIn(language, JSON.parse(record))),
    more: rows.length > pageSize,
  };
}

export function updateTicket(
  { server, accountId, language }: Call,
  ticketId: string,
  update: FeedbackUpdate,
): FeedbackTicket {
  const { db, clock } = server;
  const row = db.get<{ record: string }>(
    'SELECT record FROM tickets WHERE id = ? AND account_id = ?',
    ticketId,
    accountId,
  );
  // A ticket of another account is refused exactly like one that doesn't exist, so the answer
  // doesn't reveal which ids are taken.
  const ticket: FeedbackTicket = JSON.parse(row?.record ?? refuse('NOT_FOUND'));
  // If two devices both hold revision 3, the first update saves revision 4 and the second is
  // refused instead of overwriting it.
  if (update.revision !== ticket.revision) refuse('VERSION_CONFLICT');
  // Both sides equal means the action doesn't suit the status. A resolved ticket can be rated or
  // reopened but not appended to; any other can only be appended to.
  if ((ticket.status === 'resolved') === (update.action === 'append')) refuse('FORBIDDEN');
  // These changes touch only the parsed copy. A refusal further down leaves the stored record and
  // its revision as they were.
  ticket.revision++;
  ticket.updatedAt = dateText(clock.now());
  if (update.action === 'rate') {
    if (ticket.rating) refuse('FORBIDDEN');
    ticket.rating = update.rating;
  } else {
    // The staff message from filing counts towards the maximum too. At the limit, reopening is
    // refused just like appending.
    if (ticket.messages.length >= TICKET_LIMITS.maxMessages) refuse('FORBIDDEN');
    const reopened = update.action === 'reopen';
    ticket.messages.push({ by: 'player', reopened, at: ticket.updatedAt, text: update.text });
    if (reopened) ticket.status = 'open';
  }
  db.run('UPDATE tickets SET record = ? WHERE id = ?', JSON.stringify(ticket), ticketId);
  return wordedIn(language, ticket);
}

/**
 * Returns a copy. `updateTicket` calls it after saving, so the wording for one language never gets
 * into the record.
 */
function wordedIn(language: Language, ticket: FeedbackTicket): FeedbackTicket {
  const messages = ticket.messages.map((message) =>
    message.by === 'staff' ? { ...message, text: NO_STAFF[language] } : message,
  );
  return { ...ticket, messages };
}
