/*
 * Declares the operations for gifts and videos, with the shape of each input and the function that
 * answers it. The logic and the tables come from the two neighbouring modules, whose functions fit
 * as answers without wrappers.
 */
import * as v from 'valibot';
import type { REWARD_OPERATIONS } from '#shared/account-api/rewards';
import { ID, NOTHING, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { claimOnlineReward, GIFT_TABLES, redeemGiftCode } from './gifts';
import { claimTicket, claimVideoChest, issueTicket, readVideoStatus, VIDEO_TABLES } from './videos';

const handlers: Handlers<typeof REWARD_OPERATIONS> = {
  claimOnlineReward: { shape: v.object({ tierId: ID }), answer: claimOnlineReward },
  redeemGiftCode: { shape: v.object({ code: text(256) }), answer: redeemGiftCode },
  adStatus: { shape: NOTHING, answer: readVideoStatus },
  createAdSession: {
    shape: v.object({ placementId: ID, channel: ID, matchId: v.optional(ID) }),
    answer: issueTicket,
  },
  claimAdSession: { shape: v.object({ sessionId: ID, adToken: ID, provider: ID }), answer: claimTicket },
  claimAdMilestone: { shape: v.object({ target: wholeNumber() }), answer: claimVideoChest },
};

/**
 * `satisfies` checks the object against `Subject` but keeps its own, more precise type for those
 * who import it.
 */
export const REWARDS = {
  name: 'rewards',
  migrations: [GIFT_TABLES, VIDEO_TABLES],
  handlers,
} satisfies Subject;
