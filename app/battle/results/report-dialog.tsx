/*
 * Lets a player report another one and then shows the receipt in the same window. The target in
 * the results model opens it, the category and text are written back to the model with each
 * change, and the model sends them. The receipt that comes back swaps both the form and the
 * footer.
 */
import type { ResultView } from '#app/battle/results/result-view';
import { REPORT_CATEGORIES, REPORT_TEXT_MAX_LENGTH } from '#shared/account-api/matches';
import { REPORT_CATEGORY_NAMES } from '#shared/social/feedback-labels';
import { Button } from '#ui/controls/button.tsx';
import { TextArea } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import styles from './honours.module.css';

export function ReportDialog(view: ResultView) {
  const { reportTarget, reportReceipt: receipt, reportSubmitting, model, say } = view;
  // The target alone decides whether the window is open.
  if (!reportTarget) return null;
  // Clearing the target also resets the category, text, receipt and error, so the next report
  // starts with an empty form. The mark on the reported row stays.
  const close = () => model.setReportTarget(null);
  // With a receipt there is only a button to close, so the same report can't be sent again from
  // here. After a failure the receipt is still null, so the send button stays and the error
  // appears at the text field.
  const footer = receipt ? (
    <Button variant="gold" onClick={close}>
      {say('知道了', 'Done')}
    </Button>
  ) : (
    <Button variant="cinnabar" waiting={reportSubmitting} onClick={model.onSubmitReport}>
      {say('提交举报', 'Send report')}
    </Button>
  );
  // It is locked while a report is under way, because the model stores the receipt when the answer
  // arrives, whether or not a target is still set.
  return (
    <Window
      title={say('天衡司', 'Tianheng Tribunal')}
      subtitle={reportTarget.name}
      size="medium"
      locked={reportSubmitting}
      onClose={close}
      footer={footer}
    >
      {receipt ? (
        <div className={styles.sheet} role="status">
          <p>
            {receipt.caseNo && <Badge tone="gold">{receipt.caseNo}</Badge>} {receipt.verdictSummary}
          </p>
          {receipt.punishmentSummary && <p>{receipt.punishmentSummary}</p>}
        </div>
      ) : (
        <div className={styles.sheet}>
          <Segmented
            label={say('违规类别', 'Category')}
            options={REPORT_CATEGORIES.map((value) => ({
              value,
              label: say(...REPORT_CATEGORY_NAMES[value]),
            }))}
            value={view.reportCategory}
            onChange={(reportCategory) => model.setState({ reportCategory })}
          />
          <TextArea
            label={say('补充说明（可不填）', 'Details (optional)')}
            maxLength={REPORT_TEXT_MAX_LENGTH}
            error={view.reportErr}
            value={view.reportText}
            onChange={(reportText) => model.setState({ reportText })}
          />
        </div>
      )}
    </Window>
  );
}
