/*
 * Holds bilingual labels for feedback and match reports as plain constant tables, with the id
 * types taken from the keys of the feedback tables.
 */
import type { MatchReport } from '#shared/account-api/matches';
import type { TextPair } from '#shared/text/text-pair';

/** Chinese and English labels, in the order in which the feedback centre offers the categories. */
export const FEEDBACK_CATEGORIES = {
  bug: ['BUG 反馈', 'Bug'],
  complaint: ['投诉举报', 'Complaint'],
  suggestion: ['产品建议', 'Suggestion'],
  support: ['问题咨询', 'Support'],
  partnership: ['商务合作', 'Partnership'],
  other: ['其他问题', 'Other'],
} as const;

export const FEEDBACK_STATUSES = {
  open: ['待受理', 'Open'],
  assigned: ['处理中', 'In progress'],
  resolved: ['已解决', 'Resolved'],
} as const;

/**
 * The `Record` type stops compilation if a report category lacks a label or an unknown one is
 * added.
 */
export const REPORT_CATEGORY_NAMES: Record<MatchReport['category'], TextPair> = {
  afk: ['挂机离场', 'Idling or leaving'],
  feeding: ['恶意送分', 'Feeding'],
  abuse: ['言语辱骂', 'Abusive language'],
  cheating: ['外挂作弊', 'Cheating'],
  other: ['其他违规', 'Other misconduct'],
};

/**
 * A new entry in the table extends this union by itself.
 */
export type FeedbackCategoryId = keyof typeof FEEDBACK_CATEGORIES;
export type FeedbackStatusId = keyof typeof FEEDBACK_STATUSES;
