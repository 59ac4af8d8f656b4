/*
 * Sends gifts between friends and applies what follows from them. A gift passes the giver's daily
 * limit and the receiver's daily gold allowance, then the giver pays, the count and the intimacy
 * are stored, and the gold travels as a mail attachment. High intimacy also earns both players a
 * frame, and a legendary gift is announced in the giver's region. Days are economy days, taken
 * from the server's clock.
 */
import { randomUUID } from 'node:crypto';
import { economyDayKey } from '#shared/economy/economy-day';
import { gold, item } from '#shared/economy/reward-grants';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { DAILY_DEW_ID, FRIEND_GIFTS, GIFT_GOLD_PER_DAY } from '#shared/social/friend-gifts';
import { BOND_FRAME_LEVEL, intimacyLevelFor } from '#shared/social/intimacy-levels';
import { writeInBook } from '../events/account-book';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { sendMail } from '../mail/mail';
import { onlineRoleIds, pushToRole } from '../roles/presence';
import { findRole } from '../roles/roles';
import { amountHeld } from '../wallet/holdings';
import { applyLedger } from '../wallet/ledger';
import { nameOf, type Pair, requireFriendship, tellPeer } from './ties';

/** The giver pays. Both gain intimacy, and the friend receives the gift by mail. */
export function giveGift(pair: Pair, giftId: string) {
  const { server, me, peer } = pair;
  const gift = FRIEND_GIFTS.find(({ id }) => id === giftId) ?? refuse('NOT_FOUND');
  const { costCurrency: currency, costAmount: amount, intimacyGain: gained } = gift;
  const intimacy = requireFriendship(pair).intimacy + gained;
  const given = giftsGivenToday(pair, giftId);
  // The limit applies to this gift and this friend, so the same gift can still go to somebody
  // else.
  if (given >= gift.dailyPerFriendLimit) refuse('GIFT_DAILY_LIMIT');
  // Comes before the payment, so a giver whose friend can receive no more gold today is not
  // charged.
  receiveGold(pair, gift.recipientSpiritStones);
  const { role, accountId } = findRole(server, me)!;
  const balances = applyLedger(server, {
    accountId,
    reason: `gift:${giftId}`,
    spend: currency === 'free' ? [] : [{ type: 'currency', currency, amount }],
  });
  // Stores the new total rather than adding to it: the first gift of the day writes 1, the next
  // one 2.
  server.db.run(
    'INSERT OR REPLACE INTO friend_gifts VALUES (?, ?, ?, ?, ?)',
    ...[me, peer, giftId, today(server), given + 1],
  );
  // Writes the same intimacy into both directions, as either player's row may be read later.
  server.db.run(
    'UPDATE friendships SET intimacy = ?3 WHERE role_id IN (?1, ?2) AND friend_id IN (?1, ?2)',
    ...[me, peer, intimacy],
  );
  sendMail(server, peer, {
    category: 'social',
    topic: giftId === DAILY_DEW_ID ? 'social.daily_dew' : 'social.gift',
    params: { fromName: role.name, giftName: { zh: gift.nameZh, en: gift.nameEn }, intimacy: gained },
    attachments: [gold(gift.recipientSpiritStones)],
  });
  tellPeer(pair, 'friend.changed');
  const intimacyLevel = intimacyLevelFor(intimacy);
  // Runs for each gift from this level on, and relies on giveBondFrame to skip a player who has
  // the frame.
  if (intimacyLevel.level >= BOND_FRAME_LEVEL) for (const roleId of [me, peer]) giveBondFrame(server, roleId);
  if (gift.rarity === 'legendary')
    proclaim(server, role.regionId, `${role.name} ♥ ${nameOf(server, peer)} · ${gift.nameZh}`);
  return { balances, gained, intimacyLevel };
}

function giveBondFrame(server: Server, roleId: string): void {
  const { accountId } = findRole(server, roleId)!;
  const frame = item('frame_bond', 1);
  if (amountHeld(server, accountId, frame) === 0)
    applyLedger(server, { accountId, reason: 'bond_frame', grant: [frame] });
}

/** Refuses a gift whose gold would exceed what the friend can receive in a day. */
function receiveGold({ server, peer }: Pair, amount: number): void {
  const { accountId } = findRole(server, peer)!;
  writeInBook({ server, accountId }, (book) => {
    // Reaching the limit exactly is allowed. The parameters distinguish this refusal from the
    // giver's own limit, which has the same code.
    if (book.count('giftGold', 'day') + amount > GIFT_GOLD_PER_DAY)
      refuse('GIFT_DAILY_LIMIT', { whose: 'friend', name: nameOf(server, peer) });
    // Counted when the gift is sent, not when the mail is claimed.
    book.add('giftGold', amount);
  });
}

/**
 * The count is kept after the friendship ends, so that ending and renewing it does not allow another free
 * gift.
 */
export function giftsGivenToday({ server, me, peer }: Pair, giftId: string): number {
  const sql = 'SELECT count FROM friend_gifts WHERE from_id = ? AND to_id = ? AND gift_id = ? AND day = ?';
  return server.db.get<{ count: number }>(sql, me, peer, giftId, today(server))?.count ?? 0;
}

/**
 * The day is part of the stored key, so counts start at 0 on a new economy day without any
 * cleanup.
 */
function today({ clock }: Server): string {
  return economyDayKey(clock.now());
}

function proclaim(server: Server, regionId: string, text: string): void {
  const at = server.clock.now();
  const line: LobbyChatLine = {
    id: randomUUID(),
    channel: 'world',
    kind: 'system',
    fromRoleId: 'system',
    fromName: '',
    text,
    at,
  };
  // Each hearer gets the same line with the same id. It is only pushed here, not stored.
  for (const hearer of onlineRoleIds(server, regionId)) pushToRole(server, hearer, { t: 'chat', line });
}
