/*
 * Connects the sect operations of the account API with the functions that carry them out. Each
 * handler pairs a shape, which checks the request, with an answer. Requests that name a region
 * mostly go through inRegion, which turns the caller into an Actor before the function runs. The
 * world operations at the end name no region, let actorOf find the role and reply in the shorter
 * form of world-view. SECTS bundles the handlers with the tables and with the lobby's access to
 * memberships.
 */
import * as v from 'valibot';
import type { SECT_OPERATIONS } from '#shared/account-api/sects';
import { MAX_ACCOUNT_LEVEL } from '#shared/economy/progression';
import {
  isSectOfficer,
  SECT_CRESTS,
  SECT_DONATIONS,
  SECT_MEMBER_ACTIONS,
  SECT_TEXT_LIMITS,
} from '#shared/social/sect-rules';
import { refuse } from '../frame/refusal';
import { ID, NOTHING, text, wholeNumber } from '../frame/shapes';
import { isLegible, shownText } from '../frame/shown-text';
import type { Call, Handlers, Subject } from '../frame/subject';
import { serveLobby } from '../lobby/neighbours';
import { checkIn, donate, readStatus } from './duties';
import { foundSect, listForming, startForming, toggleSupport } from './founding';
import { askToJoin, findSect, leaveSect, manageMember, reviewApplication, takesAtOnce } from './membership';
import { claimQuest } from './quests';
import {
  type Actor,
  actorOf,
  foundedSects,
  memberIdsOf,
  membershipOf,
  requireMembership,
  SECT_TABLES,
  saveSect,
  summarize,
} from './sect-records';
import { describeWorldSect, readWorldStatus } from './world-view';

const REGION = v.object({ regionId: ID });
/**
 * Checks only the range. An amount between two of the offered donations passes here and is left to
 * donate.
 */
const AMOUNT = wholeNumber(1, Math.max(...SECT_DONATIONS));
/**
 * What a sect may change later. The name and the region tag are in CHARTER alone, and v.object
 * drops unknown keys, so a change of settings cannot rename a sect or raise its level.
 */
const TERMS = {
  mottoZh: shownText(SECT_TEXT_LIMITS.motto),
  autoApprove: v.boolean(),
  minLevel: wholeNumber(1, MAX_ACCOUNT_LEVEL),
  crestId: wholeNumber(1, SECT_CRESTS.length),
};
/**
 * The name is trimmed before its minimum length is checked, so spaces cannot fill up a short name,
 * and a padded copy of an existing name is recognised as taken.
 */
const CHARTER = {
  ...TERMS,
  nameZh: v.pipe(
    text(SECT_TEXT_LIMITS.name),
    v.trim(),
    v.minLength(SECT_TEXT_LIMITS.minName),
    v.check(isLegible),
  ),
  regionTag: shownText(SECT_TEXT_LIMITS.regionTag),
};

const handlers: Handlers<typeof SECT_OPERATIONS> = {
  socialSects: {
    shape: REGION,
    answer: ({ server }, { regionId }) => ({
      sects: foundedSects(server, regionId).map((sect) => summarize(server, sect)),
    }),
  },
  socialSectForming: {
    shape: REGION,
    answer: ({ server }, { regionId }) => ({ forming: listForming(server, regionId) }),
  },
  mySectStatus: inRegion({}, readStatus),
  createSocialSect: inRegion(CHARTER, foundSect),
  startSectForming: inRegion(CHARTER, startForming),
  supportSectForming: inRegion({ formingId: ID }, (actor, { formingId }) => toggleSupport(actor, formingId)),
  joinSocialSect: inRegion(
    { sectId: ID, message: v.optional(shownText(SECT_TEXT_LIMITS.message)) },
    (actor, { sectId, message }) => ({
      status: askToJoin(actor, findSect(actor, sectId), message),
    }),
  ),
  leaveSocialSect: inRegion({}, leaveSect),
  socialSectCheckIn: inRegion({}, checkIn),
  socialSectDonate: inRegion({ amount: AMOUNT }, (actor, { amount }) => {
    // The donation returns the whole sect record; the summary replaces it in the reply.
    const gift = donate(actor, amount);
    return { ...gift, sect: summarize(actor.server, gift.sect) };
  }),
  claimSectQuest: inRegion({ questId: ID }, (actor, { questId }) => claimQuest(actor, questId)),
  reviewSectApp: inRegion({ applicationId: ID, approve: v.boolean() }, (actor, { applicationId, approve }) =>
    reviewApplication(actor, applicationId, approve),
  ),
  manageSectMember: inRegion(
    { roleId: ID, action: v.picklist(SECT_MEMBER_ACTIONS), seenRole: v.optional(ID) },
    manageMember,
  ),
  updateSectSettings: inRegion(
    { ...TERMS, announcement: shownText(SECT_TEXT_LIMITS.announcement) },
    (actor, settings) =>
      saveSect(actor.server, { ...requireMembership(actor, isSectOfficer).sect, ...settings }),
  ),

  worldSects: {
    shape: NOTHING,
    answer({ server, accountId }) {
      // Without an account there is neither a region nor a level to compare, so the list covers
      // all regions and asks only for autoApprove. With one, it holds the sects of the region that
      // would admit this player now.
      const actor = accountId ? actorOf({ server, accountId }) : null;
      const open = foundedSects(server, actor?.regionId ?? null).filter((sect) =>
        actor ? takesAtOnce(actor, sect) : sect.autoApprove,
      );
      return { sects: open.map((sect) => describeWorldSect(server, sect)) };
    },
  },
  sectStatus: { shape: NOTHING, answer: (call) => readWorldStatus(actorOf(call)) },
  joinSect: {
    shape: v.object({ sectId: ID }),
    answer(call, { sectId }) {
      const actor = actorOf(call);
      const sect = findSect(actor, sectId);
      if (askToJoin(actor, sect) !== 'joined') refuse('SECT_PERMISSION_DENIED');
      // The sect was read before the player joined, but its members are queried here, so the reply
      // includes him.
      return { sect: describeWorldSect(call.server, sect) };
    },
  },
  sectCheckIn: {
    shape: NOTHING,
    // The check-in has to stand first: the spreads run in order, and the status must already count
    // it.
    answer: (call) => ({ ...checkIn(actorOf(call)), ...readWorldStatus(actorOf(call)) }),
  },
  donateSect: {
    shape: v.object({ amount: AMOUNT }),
    answer(call, { amount }) {
      const gift = donate(actorOf(call), amount);
      return { ...gift, sect: describeWorldSect(call.server, gift.sect) };
    },
  },
};

export const SECTS = {
  name: 'sects',
  migrations: [SECT_TABLES],
  handlers,
  start: (server) =>
    serveLobby(server, {
      // Looks the membership up at each call, so the lobby follows joins and departures without
      // being told. A player with no sect gives undefined.
      sectOf(roleId) {
        const sect = membershipOf(server, roleId)?.sect;
        return sect && { name: sect.nameZh, roleIds: memberIdsOf(server, sect.sectId) };
      },
    }),
} satisfies Subject;

/** Creates a handler that receives the caller's role in the region of the request. */
function inRegion<Fields extends v.ObjectEntries, Reply>(
  fields: Fields,
  act: (actor: Actor, request: v.InferOutput<v.ObjectSchema<Fields, undefined>>) => Reply,
) {
  // The region is added to the fields of each operation, so act can read it from the request as
  // well as from the actor.
  type Request = Parameters<typeof act>[1] & { regionId: string };
  return {
    shape: v.object({ ...fields, regionId: ID }) as v.GenericSchema<unknown, Request>,
    answer: (call: Call, request: Request) => act(actorOf(call, request.regionId), request),
  };
}
