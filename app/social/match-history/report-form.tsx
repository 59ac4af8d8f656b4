/*
 * Shows the window for reporting a player and, after sending, the outcome in its place. The target
 * comes in as a prop, the category and text live in component state, and submitPlayerReport
 * receives all three. The answer isn't returned to this component: it arrives as lastReportResult
 * in the useHistory store and swaps the fields for the verdict. Closing sets the store's target to
 * null, which makes the parent stop rendering the form.
 */
import { useState } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useIsRunning } from '#app/shell/server-actions';
import { type MatchReport, REPORT_CATEGORIES, REPORT_TEXT_MAX_LENGTH } from '#shared/account-api/matches';
import { REPORT_CATEGORY_NAMES } from '#shared/social/feedback-labels';
import { Button } from '#ui/controls/button.tsx';
import { Select, TextArea } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import { openReportForm, type ReportTarget, submitPlayerReport, useHistory } from './history-model';

export function ReportForm({ target }: { target: ReportTarget }) {
  const { say } = useI18n();
  // While this is set, both the input fields and the submit button are gone, so the same window
  // can't send a second report.
  const receipt = useHistory((history) => history.lastReportResult);
  // Disables the button while a 'report' action is running, which keeps a second click from
  // sending the report twice.
  const isSending = useIsRunning('report');
  // A category is preselected, so the report has a valid one even if the player never touches the
  // list. The text may stay empty.
  const [category, setCategory] = useState<MatchReport['category']>('afk');
  const [text, setText] = useState('');
  const submit = (
    <Button variant="gold" disabled={isSending} onClick={() => submitPlayerReport(target, category, text)}>
      {say('提交举报', 'Submit report')}
    </Button>
  );
  return (
    <Window
      size="small"
      title={say('天衡司', 'Tribunal')}
      subtitle={`${target.playerName} · ${target.heroName}`}
      footer={!receipt && submit}
      className={layout.stack}
      onClose={() => openReportForm(null)}
    >
      {receipt ? (
        <Empty
          glyph="tribunal"
          title={receipt.verdictSummary}
          hint={[receipt.caseNo, receipt.punishmentSummary].filter(Boolean).join(' · ')}
        />
      ) : (
        <>
          <Select
            label={say('违规类型', 'Reason')}
            options={REPORT_CATEGORIES.map((value) => ({
              value,
              label: say(...REPORT_CATEGORY_NAMES[value]),
            }))}
            value={category}
            onChange={setCategory}
          />
          <TextArea
            label={say('补充说明（选填）', 'Details (optional)')}
            maxLength={REPORT_TEXT_MAX_LENGTH}
            value={text}
            onChange={setText}
          />
        </>
      )}
    </Window>
  );
}
