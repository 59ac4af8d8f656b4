/*
 * Defines feedback tickets and the tribunal's cases and appeals. Repeats are handled in three
 * ways: a new ticket is recognised by its `requestId`, an update is checked against the ticket's
 * revision, and an appeal is settled once.
 */
import type { FeedbackCategoryId, FeedbackStatusId } from '../social/feedback-labels';
import { get, inRegion, post, settledOnce } from './operation';

/**
 * The pattern for match ids is anchored at both ends, so `ab-12` passes, while an empty id, one
 * with a space or one of 65 characters fails.
 */
export const TICKET_LIMITS = {
  minContent: 4,
  minFollowUp: 2,
  maxText: 1000,
  maxContact: 64,
  maxMessages: 80,
  pageSize: 10,
  matchId: /^[\w-]{1,64}$/,
} as const;

export interface NewTicket {
  category: FeedbackCategoryId;
  content: string;
  contact?: string;
  matchId?: string;
  regionId?: string;
}

export interface FeedbackTicket {
  id: string;
  category: FeedbackCategoryId;
  status: FeedbackStatusId;
  content: string;
  matchId: string;
  updatedAt: string;
  messages: { by: 'staff' | 'player'; reopened: boolean; at: string; text: string }[];
  rating?: number;
  /**
   * Send this back with the next update. If it was read as 3 and the ticket has changed since, an
   * update with 3 is refused and the ticket must be read again.
   */
  revision: number;
}

/**
 * `revision` is the one the caller last read; if the ticket has changed since then, the update is refused.
 */
export type FeedbackUpdate =
  | { action: 'rate'; revision: number; rating: number }
  | { action: 'append' | 'reopen'; revision: number; text: string };

export const APPEAL_LENGTH = { min: 4, max: 500 } as const;

export interface TribunalCase {
  caseId: string;
  caseNo: string;
  /** The caller's role in the case. */
  role: 'reporter' | 'accused';
  categoryLabel: string;
  status: string;
  /** In percent. */
  confidence: number;
  createdAt: string;
  verdictSummary: string;
  punishment?: { summaryZh: string };
  canAppeal: boolean;
}

export interface TribunalAppeal {
  caseId: string;
  status: string;
  reason: string;
  reviewNote: string;
}

/**
 * Appeals refer to their cases by `caseId`. The reply to `appealVerdict` is a whole docket too, so
 * it can replace the one on display.
 */
export interface TribunalDocket {
  cases: TribunalCase[];
  appeals: TribunalAppeal[];
}

export const SUPPORT_OPERATIONS = {
  /** Repeating a request with the same `requestId` returns the original ticket. */
  submitFeedback: post('/feedback', (ticket: NewTicket & { requestId: string }) => ticket).answers<{
    ticketId: string;
  }>(),
  myFeedback: get('/feedback', (offset: number) => ({ offset })).answers<{
    items: FeedbackTicket[];
    /**
     * Whether it is worth asking again with a larger offset.
     */
    more: boolean;
  }>(),
  updateFeedback: post('/feedback/:ticketId', (ticketId: string, update: FeedbackUpdate) => ({
    ticketId,
    update,
  })).answers<{ ticket: FeedbackTicket }>(),

  tribunalCases: get('/tribunal', inRegion).answers<TribunalDocket>(),
  appealVerdict: settledOnce(
    post('/tribunal/:caseId/appeal', (regionId: string, caseId: string, text: string) => ({
      regionId,
      caseId,
      text,
    })).answers<TribunalDocket>(),
  ),
};
