/*
 * Holds what the feedback window shows and does, in a store that its components read. Actions that
 * reach the server run through call, which lets one run at a time and turns a failure into a
 * message in the state. Submitting sends the form, clears it and then loads the first page with
 * the new ticket unfolded; an update swaps the returned ticket into the list. Drafts of replies
 * are kept by ticket id, apart from the list, so turning pages does not lose them.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { apiClient } from '#app/account/api-client';
import { ApiError, isApiError } from '#app/account/api-error';
import { drawRequestId } from '#app/account/client/lost-replies';
import type { FeedbackTicket, FeedbackUpdate, NewTicket } from '#shared/account-api/support';
import type { FeedbackCategoryId } from '#shared/social/feedback-labels';
import { say } from '#ui/language/i18n';

export interface FeedbackOccasion {
  initial: FeedbackCategoryId;
  initialMatchId?: string;
  regionId?: string;
}

interface FeedbackState {
  category: FeedbackCategoryId;
  content: string;
  contact: string;
  matchId: string;
  busy: boolean;
  status: string;
  error: string;
  view: 'form' | 'list';
  list: FeedbackTicket[];
  offset: number;
  more: boolean;
  /** Id of the ticket that is unfolded. */
  active: string;
  /** Replies that have not been sent, by ticket id. */
  drafts: ReadonlyMap<string, string>;
}

/** State and actions of the feedback window: a new ticket and the existing ones. */
export class FeedbackModel {
  readonly store: StoreApi<FeedbackState>;
  /**
   * When the same form is sent again after a failure, its id stays the same, so that the server does not
   * create a second ticket.
   */
  private pending: { body: string; requestId: string } | undefined;

  constructor(private readonly occasion: FeedbackOccasion) {
    this.store = createStore<FeedbackState>(() => ({
      category: occasion.initial,
      content: '',
      contact: '',
      matchId: occasion.initialMatchId ?? '',
      busy: false,
      status: '',
      error: '',
      view: 'form',
      list: [],
      offset: 0,
      more: false,
      active: '',
      drafts: new Map(),
    }));
  }

  /**
   * A match ID that was filled in on opening does not count as unsent. If the window opened with
   * 'm1', the field counts once it reads 'm2', but not while it is 'm1' or empty. The chosen
   * category is not considered either.
   */
  get hasUnsent(): boolean {
    const { content, contact, matchId, drafts } = this.store.getState();
    return [content, contact, matchId !== this.occasion.initialMatchId && matchId, ...drafts.values()].some(
      Boolean,
    );
  }

  showForm(): void {
    this.store.setState({ view: 'form', error: '', status: '' });
  }

  /**
   * The focus is the id of a ticket to unfold; if the loaded page does not contain it, all tickets
   * are folded.
   */
  showPage(offset: number, focus = ''): Promise<void> {
    return this.call(() => this.loadPage(offset, focus));
  }

  toggle(id: string): void {
    this.store.setState(({ active }) => ({ active: active === id ? '' : id }));
  }

  /**
   * Copies the map, because subscribers notice a change by the new reference. A cleared draft
   * stays as an empty string, which hasUnsent treats as nothing.
   */
  editDraft(id: string, text: string): void {
    this.store.setState(({ drafts }) => ({ drafts: new Map(drafts).set(id, text) }));
  }

  submit(): Promise<void> {
    return this.call(async () => {
      const { category, content, contact, matchId } = this.store.getState();
      const ticket: NewTicket = {
        category,
        content: content.trim(),
        contact: contact.trim() || undefined,
        matchId: matchId.trim() || undefined,
        regionId: this.occasion.regionId,
      };
      const body = JSON.stringify(ticket);
      // The comparison uses the trimmed values, so adding a space at the end before a retry keeps
      // the id, while changing a word or the category draws a new one.
      if (this.pending?.body !== body) this.pending = { body, requestId: drawRequestId() };
      const { ticketId } = await apiClient.submitFeedback({ ...ticket, requestId: this.pending.requestId });
      this.pending = undefined;
      this.store.setState({
        content: '',
        contact: '',
        matchId: '',
        status: say(`已提交 · ${ticketId}`, `Submitted · ${ticketId}`),
      });
      // Calls loadPage directly, since showPage would go through call again and return at once
      // while busy is set. If this load fails, the ticket has already been accepted and the form
      // stays cleared.
      await this.loadPage(0, ticketId);
    });
  }

  update(id: string, update: FeedbackUpdate): Promise<void> {
    return this.call(async () => {
      const { ticket } = await apiClient.updateFeedback(id, update);
      const { list, drafts } = this.store.getState();
      // Clears the draft only if it is still the text that was sent; anything different stays. A
      // rating carries no text and leaves the draft alone.
      if (update.action !== 'rate' && drafts.get(id)?.trim() === update.text) this.editDraft(id, '');
      this.store.setState({
        list: list.map((other) => (other.id === id ? ticket : other)),
        status: say('工单已更新', 'Ticket updated'),
      });
    });
  }

  /**
   * The view and the list change together after the reply arrives, so a failed request leaves the
   * previous view in place.
   */
  private async loadPage(offset: number, focus: string): Promise<void> {
    const { items: list, more } = await apiClient.myFeedback(offset);
    this.store.setState({
      view: 'list',
      list,
      offset,
      more,
      active: list.some(({ id }) => id === focus) ? focus : '',
    });
  }

  /**
   * A call made while another is running is dropped, not queued. The returned promise resolves
   * even if the work fails, so callers read the outcome from the store.
   */
  private async call(work: () => Promise<void>): Promise<void> {
    if (this.store.getState().busy) return;
    this.store.setState({ busy: true, error: '', status: '' });
    await work().catch((error) => this.store.setState({ error: complaintOf(error) }));
    this.store.setState({ busy: false });
  }
}

function complaintOf(error: unknown): string {
  if (isApiError(error, 'VERSION_CONFLICT'))
    return say('进度已变化，请刷新工单。', 'Ticket changed. Please refresh.');
  return error instanceof ApiError ? error.message : say('连接失败，请重试。', 'Connection failed. Retry.');
}
