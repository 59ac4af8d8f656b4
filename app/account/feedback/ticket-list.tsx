/*
 * Lists the player's tickets page by page and lets them unfold one to read its messages, rate it
 * or reply. Which ticket is open and what has been typed live in the model's store, so folding a
 * ticket keeps its draft. Ratings and replies go through the model's update together with the
 * ticket's revision, and the ticket that comes back replaces the one shown.
 */
import { useStore } from 'zustand';
import { useViewport } from '#app/shell/viewport-model';
import layout from '#app/shell/window-layout.module.css';
import { type FeedbackTicket, TICKET_LIMITS } from '#shared/account-api/support';
import { FEEDBACK_CATEGORIES, FEEDBACK_STATUSES } from '#shared/social/feedback-labels';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { TextArea } from '#ui/controls/fields.tsx';
import { formatDate } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, List } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './feedback.module.css';
import type { FeedbackModel } from './feedback-model';

/**
 * Length of the excerpt in a ticket's heading; the full content appears once it is unfolded.
 */
const SUMMARY_LENGTH = 56;
const STARS = [1, 2, 3, 4, 5];

interface TicketProps {
  model: FeedbackModel;
  ticket: FeedbackTicket;
}

export function TicketList({ model }: { model: FeedbackModel }) {
  const { say } = useI18n();
  const isPc = useViewport(({ controlMode }) => controlMode === 'pc');
  const { list, offset, more, busy, error } = useStore(model.store);
  // Moves by whole pages: turn(1) adds one pageSize to the offset and turn(-1) takes one away. The
  // Previous button is disabled at offset 0, so the result does not go below zero from there.
  const turn = (pages: number) => model.showPage(offset + pages * TICKET_LIMITS.pageSize);
  // Shown only when nothing is loading and nothing has failed; otherwise a failed request would
  // look like an empty list. The button for a new ticket is limited to the PC layout.
  const empty = !busy && !error && (
    <Empty title={say('暂无工单', 'No tickets yet.')}>
      {isPc && (
        <Button size="small" onClick={() => model.showForm()}>
          {say('新建反馈', 'New ticket')}
        </Button>
      )}
    </Empty>
  );
  // On a PC the paging bar is left out when there is neither an earlier nor a later page. On a
  // phone it is always there, with the buttons disabled as needed.
  return (
    <>
      <List items={list} keyOf={({ id }) => id} className={layout.fill} empty={empty}>
        {(ticket) => <Ticket {...{ model, ticket }} />}
      </List>
      {(!isPc || offset > 0 || more) && (
        <div className={layout.bar}>
          <Button size="small" disabled={offset === 0} onClick={() => turn(-1)}>
            {say('上一页', 'Previous')}
          </Button>
          <Button size="small" disabled={!more} className={layout.end} onClick={() => turn(1)}>
            {say('下一页', 'Next')}
          </Button>
        </div>
      )}
    </>
  );
}

/**
 * Draws the heading of one ticket and, when it is the active one, its thread. The draft marker
 * appears only while the ticket is folded, because the open one shows the draft itself. Rating is
 * offered for resolved tickets only, whereas the reply box follows in any status.
 */
function Ticket({ model, ticket }: TicketProps) {
  const { say, zh } = useI18n();
  const { id, category, status, content, matchId, messages } = ticket;
  const isOpen = useStore(model.store, ({ active }) => active === id);
  const hasDraft = useStore(model.store, ({ drafts }) => Boolean(drafts.get(id)));
  // A category or status that the label tables do not know is shown by its raw id instead of
  // breaking the list.
  const labels = [
    FEEDBACK_CATEGORIES[category]?.[zh ? 0 : 1] ?? category,
    FEEDBACK_STATUSES[status]?.[zh ? 0 : 1] ?? status,
  ];
  return (
    <Panel inset className={layout.column}>
      <button
        type="button"
        className={styles.summary}
        aria-expanded={isOpen}
        onClick={() => model.toggle(id)}
      >
        <b>{labels.join(' · ') + (hasDraft && !isOpen ? say(' · 有草稿', ' · Draft') : '')}</b>
        <span className={layout.note}>{formatDate(ticket.updatedAt)}</span>
        <span className={layout.prose}>{content.slice(0, SUMMARY_LENGTH)}</span>
      </button>
      {isOpen && (
        <>
          <p className={layout.note}>{`${id} ${matchId}`}</p>
          <p className={layout.prose}>{content}</p>
          {messages.map(({ by, reopened, at, text }) => (
            <div key={by + at} className={styles.message} data-tone={by === 'staff' ? 'jade' : 'plain'}>
              <p className={layout.note}>
                {`${by === 'staff' ? say('客服', 'Support') : reopened ? say('申请重开', 'Reopened') : say('我', 'Me')} · ${formatDate(at)}`}
              </p>
              <p className={layout.prose}>{text}</p>
            </div>
          ))}
          {status === 'resolved' && <Rating {...{ model, ticket }} />}
          <FollowUp {...{ model, ticket }} />
        </>
      )}
    </Panel>
  );
}

/**
 * A ticket without a rating counts as 0, which leaves the stars enabled. Once a rating is given
 * they are all disabled: with 3, stars 1 to 3 appear pressed, and none of the five can be clicked
 * again.
 */
function Rating({ model, ticket: { id, revision, rating: given = 0 } }: TicketProps) {
  const { say } = useI18n();
  return (
    <div className={styles.rating}>
      {say('服务评价', 'Rating')}
      {STARS.map((rating) => (
        <IconButton
          key={rating}
          glyph="star"
          label={`${rating} / ${STARS.length}`}
          aria-pressed={rating <= given}
          disabled={given > 0}
          onClick={() => model.update(id, { action: 'rate', revision, rating })}
        />
      ))}
    </div>
  );
}

/**
 * Lets the player add to a ticket. The same box reopens a resolved ticket and appends to one in
 * any other status, so the action follows from the status rather than from a choice.
 */
function FollowUp({ model, ticket: { id, revision, status, messages } }: TicketProps) {
  const { say } = useI18n();
  const draft = useStore(model.store, ({ drafts }) => drafts.get(id) ?? '');
  // The trimmed text is what gets measured and sent. The model compares it with the trimmed draft
  // afterwards to decide whether the draft can be cleared.
  const text = draft.trim();
  const action = status === 'resolved' ? 'reopen' : 'append';
  // A full thread takes neither a follow-up nor a reopening, so a note replaces the box. This
  // return has to stay below the hooks, which React needs to run in the same order on each render.
  if (messages.length >= TICKET_LIMITS.maxMessages)
    return (
      <p className={layout.note}>
        {say('会话已达上限，请新建工单并注明原编号。', 'Thread full. Open a new ticket quoting this ID.')}
      </p>
    );
  return (
    <div className={layout.bar}>
      <TextArea
        hideLabel
        label={say('补充说明', 'Follow-up')}
        placeholder={say('补充信息或说明未解决的原因', 'Additional information or reason for reopening')}
        rows={2}
        maxLength={TICKET_LIMITS.maxText}
        className={layout.fill}
        value={draft}
        onChange={(typed) => model.editDraft(id, typed)}
      />
      <Button
        size="small"
        disabled={text.length < TICKET_LIMITS.minFollowUp}
        onClick={() => model.update(id, { action, revision, text })}
      >
        {action === 'reopen' ? say('重新打开', 'Reopen') : say('补充说明', 'Send follow-up')}
      </Button>
    </div>
  );
}
