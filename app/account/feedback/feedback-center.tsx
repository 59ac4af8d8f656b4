/*
 * Shows the help window, which switches between a form for a new ticket and the list of existing
 * ones. A FeedbackModel made for this window holds the shared state; the form and the list receive
 * that model, and its busy flag locks the window and disables the controls. The window is tied to
 * the account it was opened under and closes when that session ends or changes. Signed-out players
 * see a request to sign in instead.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { useViewport } from '#app/shell/viewport-model';
import layout from '#app/shell/window-layout.module.css';
import { IconButton } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import styles from './feedback.module.css';
import { FeedbackModel, type FeedbackOccasion } from './feedback-model';
import { TicketForm } from './ticket-form.tsx';
import { TicketList } from './ticket-list.tsx';

export function FeedbackCenter({ onClose, ...occasion }: FeedbackOccasion & { onClose: () => void }) {
  const { say } = useI18n();
  // The initializer runs once per mount, so drafts survive re-rendering, and a later change of the
  // occasion props has no effect on an open window.
  const [model] = useState(() => new FeedbackModel(occasion));
  // Remembers the account at the time of opening, to compare with after a session change.
  const [accountId] = useState(apiClient.accountId);
  const isPc = useViewport(({ controlMode }) => controlMode === 'pc');
  const [isAsking, setIsAsking] = useState(false);
  const { busy, status, error, view, offset, active } = useStore(model.store);
  // Closes on sign-out or a switch to another account, so that one player's tickets and drafts do
  // not stay open for the next. A session change that keeps the same account leaves the window
  // open. This path calls onClose directly, without asking about drafts.
  useEffect(
    () =>
      apiClient.onSessionChange(
        () => (!apiClient.loggedIn || apiClient.accountId !== accountId) && onClose(),
      ),
    [accountId, onClose],
  );
  const title = say('客服与反馈', 'Help & feedback');
  const views = [
    { value: 'form', label: say('新建反馈', 'New ticket') },
    { value: 'list', label: say('我的工单', 'My tickets') },
  ] as const;
  // Placed in the window's tools on a phone and inside the body on a PC. Choosing the list starts
  // at offset 0, whereas refreshing keeps the current offset and the unfolded ticket.
  const bar = apiClient.loggedIn && (
    <fieldset disabled={busy} className={styles.views}>
      <Segmented
        label={title}
        options={views}
        value={view}
        onChange={(next) => (next === 'form' ? model.showForm() : model.showPage(0))}
      />
      {view === 'list' && (
        <IconButton
          glyph="refresh"
          label={say('刷新', 'Refresh')}
          onClick={() => model.showPage(offset, active)}
        />
      )}
    </fieldset>
  );
  return (
    <Window
      title={title}
      lead={<LineGlyphIcon name="help" size={22} />}
      // On a phone, a line of its own would push the form's last fields out of sight.
      tools={!isPc && bar}
      size="large"
      flush
      locked={busy}
      className={layout.body}
      onClose={() => (model.hasUnsent ? setIsAsking(true) : onClose())}
    >
      {apiClient.loggedIn ? (
        <fieldset disabled={busy} className={styles.desk}>
          {isPc && bar}
          <div className={layout.bar}>
            <p role="alert" className={layout.toned} data-tone="cinnabar">
              {error}
            </p>
            <p role="status" className={layout.toned} data-tone="jade">
              {busy ? say('处理中…', 'Working…') : status}
            </p>
          </div>
          {view === 'form' ? <TicketForm model={model} /> : <TicketList model={model} />}
        </fieldset>
      ) : (
        <Empty title={say('请先登录，再提交或查询工单。', 'Sign in to submit or review tickets.')} />
      )}
      {isAsking && (
        <ConfirmDialog title={title} danger onConfirm={onClose} onCancel={() => setIsAsking(false)}>
          {say('放弃所有未提交的内容？', 'Discard all drafts?')}
        </ConfirmDialog>
      )}
    </Window>
  );
}
