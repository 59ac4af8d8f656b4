/*
 * Builds the subject that answers requests about friends, bonds, gifts, mail, feedback tickets and
 * appeals. An entry pairs a valibot shape for the input with an answer that turns the call and the
 * input into arguments for a function of another module. Answers about another player mostly go
 * through `pairOf`, which yields the caller's role and the peer together; answers about one mail
 * go through `ownMail`. `SOCIAL` merges the three groups, lists the table scripts in the order
 * they must run, and on start hands the lobby functions for looking up ties.
 */
import * as v from 'valibot';
import { type FRIEND_OPERATIONS, REMARK_MAX_LENGTH } from '#shared/account-api/friends';
import { isMailPending, type MAIL_OPERATIONS } from '#shared/account-api/mail';
import { APPEAL_LENGTH, type SUPPORT_OPERATIONS, TICKET_LIMITS } from '#shared/account-api/support';
import { FEEDBACK_CATEGORIES, type FeedbackCategoryId } from '#shared/social/feedback-labels';
import { ID, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { presenceOf } from '../lobby/attendance';
import { postChat } from '../lobby/chat';
import { serveLobby } from '../lobby/neighbours';
import { CHAT_FIELDS } from '../lobby/requests';
import {
  claimAllMails,
  claimMail,
  deleteMail,
  deleteReadMails,
  listMails,
  MAIL_TABLES,
  markRead,
  ownMail,
  REFUSALS_FORGOTTEN,
} from '../mail/mail';
import { ownRole } from '../roles/roles';
import { answerProposal, endBond, proposeBond, readBondLists } from './bonds';
import {
  acceptRequest,
  askForFriendship,
  closeRequest,
  readFriendLists,
  removeFriend,
  setBlock,
  setRemark,
} from './friends';
import { giveGift } from './gifts';
import { pairOf, readPublicProfile, searchPlayers } from './players';
import { fileTicket, listTickets, TICKET_TABLES, updateTicket } from './tickets';
import { bondOf, ENDED_FRIENDSHIPS, friendIdsOf, friendshipOf, isBlocked, TIE_TABLES } from './ties';
import { APPEAL_TABLES, fileAppeal, readDocket } from './tribunal';

const REGION = v.object({ regionId: ID });
/**
 * Bare fields rather than a finished `v.object`, so that shapes can spread them and add fields of
 * their own, such as `giftId` or `accept`.
 */
const PEER = { regionId: ID, roleId: ID };
const MAIL = v.object({ mailId: ID });
/**
 * The keys must match the picklist of `friendAction`, because the answer looks the function up by
 * the action's name. That works only while all three take a single pair.
 */
const FRIEND_ACTIONS = { accept: acceptRequest, decline: closeRequest, remove: removeFriend };

/**
 * The minimum is checked after trimming, so spaces don't count towards it: with `min` 2, "  a  "
 * shrinks to one character and fails. With `min` 0 a blank text passes.
 */
const words = (min: number, max: number) => v.pipe(text(max), v.trim(), v.minLength(min));

const friends: Handlers<typeof FRIEND_OPERATIONS> = {
  friends: {
    shape: REGION,
    answer: (call, { regionId }) => readFriendLists(call.server, ownRole(call, regionId).roleId),
  },
  searchPlayers: {
    shape: v.object({ regionId: ID, query: v.optional(words(0, 64), '') }),
    // The search gets the whole role of the caller, not just its id as `readFriendLists` does. A
    // missing query takes the shape's default, so `searchPlayers` gets a string either way.
    answer: (call, { regionId, query }) => ({
      players: searchPlayers(call.server, ownRole(call, regionId), query),
    }),
  },
  publicProfile: {
    shape: v.object(PEER),
    answer: (call, wish) => ({ player: readPublicProfile(pairOf(call, wish)) }),
  },
  friendRequest: {
    shape: v.object({ regionId: ID, roleId: v.optional(ID), name: v.optional(ID) }),
    // The shape accepts a role id, a name, both or neither, so settling on one peer is left to
    // `pairOf`.
    answer: (call, wish) => ({ status: askForFriendship(pairOf(call, wish)) }),
  },
  friendAction: {
    shape: v.object({ ...PEER, action: v.picklist(['accept', 'decline', 'remove']) }),
    answer: (call, wish) => FRIEND_ACTIONS[wish.action](pairOf(call, wish)),
  },
  setFriendRemark: {
    shape: v.object({ ...PEER, remark: v.nullable(words(0, REMARK_MAX_LENGTH)) }),
    // The shape lets null through, and here it becomes the same empty remark that a blank text is
    // trimmed to. `setRemark` therefore has one case for clearing a remark.
    answer: (call, wish) => setRemark(pairOf(call, wish), wish.remark ?? ''),
  },
  setBlock: {
    shape: v.object({ ...PEER, blocked: v.boolean() }),
    answer: (call, wish) => setBlock(pairOf(call, wish), wish.blocked),
  },
  sendGift: {
    shape: v.object({ ...PEER, giftId: ID }),
    answer: (call, wish) => giveGift(pairOf(call, wish), wish.giftId),
  },
  sendPrivateChat: {
    shape: v.object({ regionId: ID, toRoleId: ID, text: CHAT_FIELDS.text, key: CHAT_FIELDS.key }),
    // `message` holds just `toRoleId`, `text` and `key`, so spreading it after `channel` can't
    // replace 'private'. The line is posted before presence is read, and a refused post leaves no
    // answer at all. `delivered` means that the peer wasn't offline at that moment, not that
    // anyone confirmed receipt.
    answer: (call, { regionId, ...message }) => ({
      line: postChat(call.server, ownRole(call, regionId).roleId, { channel: 'private', ...message }),
      delivered: presenceOf(call.server, message.toRoleId) !== 'offline',
    }),
  },
  socialRelations: {
    shape: REGION,
    answer: (call, { regionId }) => readBondLists(call.server, ownRole(call, regionId).roleId),
  },
  proposeRelation: {
    shape: v.object({ ...PEER, relationType: ID }),
    answer: (call, wish) => proposeBond(pairOf(call, wish), wish.relationType),
  },
  respondRelation: {
    shape: v.object({ ...PEER, accept: v.boolean() }),
    answer: (call, wish) => answerProposal(pairOf(call, wish), wish.accept),
  },
  unbindRelation: { shape: v.object(PEER), answer: (call, wish) => endBond(pairOf(call, wish)) },
};

/**
 * Operations on one mail name only the mail and resolve it with `ownMail` before acting on it.
 * Those on many mails name a region instead.
 */
const mail: Handlers<typeof MAIL_OPERATIONS> = {
  mails: {
    shape: REGION,
    answer(call, { regionId }) {
      // The count is taken from the list just read, so the two agree within one answer: five mails
      // of which two are pending give `unread` 2.
      const mails = listMails(call, regionId);
      return { mails, unread: mails.filter(isMailPending).length };
    },
  },
  markMailRead: { shape: MAIL, answer: (call, { mailId }) => markRead(call, ownMail(call, mailId)) },
  claimMail: { shape: MAIL, answer: (call, { mailId }) => claimMail(call, ownMail(call, mailId)) },
  deleteMail: { shape: MAIL, answer: (call, { mailId }) => deleteMail(call, ownMail(call, mailId)) },
  claimAllMails: { shape: REGION, answer: (call, { regionId }) => claimAllMails(call, regionId) },
  deleteReadMails: { shape: REGION, answer: (call, { regionId }) => deleteReadMails(call, regionId) },
};

const support: Handlers<typeof SUPPORT_OPERATIONS> = {
  submitFeedback: {
    shape: v.object({
      category: v.picklist(Object.keys(FEEDBACK_CATEGORIES) as FeedbackCategoryId[]),
      content: words(TICKET_LIMITS.minContent, TICKET_LIMITS.maxText),
      contact: v.optional(text(TICKET_LIMITS.maxContact)),
      matchId: v.optional(v.pipe(v.string(), v.regex(TICKET_LIMITS.matchId))),
      regionId: v.optional(ID),
      requestId: ID,
    }),
    // The whole wish is passed on, including `requestId`, by which `fileTicket` recognizes a
    // repeated submission and returns the same ticket id.
    answer: (call, wish) => ({ ticketId: fileTicket(call, wish) }),
  },
  myFeedback: {
    shape: v.object({ offset: wholeNumber() }),
    // The offset counts tickets, not pages: a client that has received 10 items asks for offset 10
    // next.
    answer: (call, { offset }) => listTickets(call, offset),
  },
  updateFeedback: {
    shape: v.object({
      ticketId: ID,
      update: v.variant('action', [
        v.object({ action: v.literal('rate'), revision: wholeNumber(), rating: wholeNumber(1, 5) }),
        v.object({
          action: v.picklist(['append', 'reopen']),
          revision: wholeNumber(),
          text: words(TICKET_LIMITS.minFollowUp, TICKET_LIMITS.maxText),
        }),
      ]),
    }),
    // The variant ties the fields to the action: `rate` brings a rating from 1 to 5, the other two
    // bring a text. `updateTicket` relies on this when it branches on the action. Each form
    // carries the revision the player last saw.
    answer: (call, { ticketId, update }) => ({ ticket: updateTicket(call, ticketId, update) }),
  },
  tribunalCases: { shape: REGION, answer: (call, { regionId }) => readDocket(call, regionId) },
  appealVerdict: {
    shape: v.object({ regionId: ID, caseId: ID, text: words(APPEAL_LENGTH.min, APPEAL_LENGTH.max) }),
    answer: fileAppeal,
  },
};

/**
 * `migrate` remembers only how many steps have run, so new steps belong at the end: a file that
 * has run four of these six gets just the last two. Inserting or reordering steps would skip one
 * or repeat another. `ENDED_FRIENDSHIPS` alters a table that `TIE_TABLES` creates, so it must
 * follow it. An operation name used in two groups would silently keep the later handler.
 */
export const SOCIAL = {
  name: 'social',
  migrations: [TIE_TABLES, MAIL_TABLES, TICKET_TABLES, APPEAL_TABLES, REFUSALS_FORGOTTEN, ENDED_FRIENDSHIPS],
  handlers: { ...friends, ...mail, ...support },
  // `ties.ts` imports from the lobby; passing functions lets the lobby ask about ties without
  // importing back. They query the database on each call, so a new block or friendship counts from
  // the next question on.
  start(server) {
    serveLobby(server, {
      friendsOf: (roleId) => friendIdsOf(server, roleId),
      isBlocked: (me, peer) => isBlocked({ server, me, peer }),
      bondBetween(me, peer) {
        const pair = { server, me, peer };
        const bond = bondOf(pair);
        // Bond and friendship are looked up separately, and either may be missing. A bond row
        // whose `active` is 0 yields no relation type, and without a current friendship `intimacy`
        // is undefined, which differs from an intimacy of 0.
        return { relationType: bond?.active ? bond.type : undefined, intimacy: friendshipOf(pair)?.intimacy };
      },
    });
  },
} satisfies Subject;
