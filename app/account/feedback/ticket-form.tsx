/*
 * Renders the form for a new ticket and checks its input before it can be submitted. The fields
 * are controlled by the model's store: typing writes to it, and the new state comes back as the
 * value shown, so the text survives a switch to the list. The button stays disabled until the
 * content is long enough and the match ID is acceptable, then hands over to the model's submit.
 */
import { useStore } from 'zustand';
import layout from '#app/shell/window-layout.module.css';
import { TICKET_LIMITS } from '#shared/account-api/support';
import { FEEDBACK_CATEGORIES, type FeedbackCategoryId } from '#shared/social/feedback-labels';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { TextArea, TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './feedback.module.css';
import type { FeedbackModel } from './feedback-model';

/**
 * Used as the label of the text area, so the question changes with the category. The Record type
 * requires a hint for each category id.
 */
const FEEDBACK_CATEGORY_HINTS: Record<FeedbackCategoryId, TextPair> = {
  bug: [
    '哪个界面或英雄？请写出操作步骤、实际结果与预期结果。',
    'Which screen or hero? Include steps, expected and actual results.',
  ],
  complaint: [
    '请写明被投诉角色、事件时间与经过。对局投诉可附对局编号。',
    'Include player name, time and what happened. Add a match ID if relevant.',
  ],
  suggestion: ['哪部分体验可以改进？你希望怎样调整？', 'What could be improved? What would you change?'],
  support: ['遇到了什么困难？请说明问题发生的时间和场景。', 'Tell us what happened and when.'],
  partnership: [
    '请介绍团队、合作方向与计划。需要回访时请留下商务联系方式。',
    'Describe your team, proposed collaboration and preferred contact.',
  ],
  other: ['请描述问题和希望得到的帮助。', 'Describe the issue and how we can help.'],
};

export function TicketForm({ model }: { model: FeedbackModel }) {
  const { say } = useI18n();
  const { category, content, contact, matchId } = useStore(model.store);
  // The store merges what it is given, so passing a single field leaves the others as they are.
  const change = model.store.setState;
  const { maxText, maxContact } = TICKET_LIMITS;
  // Object.entries types its keys as plain strings, hence the cast back to the category id.
  const categories = Object.entries(FEEDBACK_CATEGORIES).map(([id, [zh, en]]) => ({
    value: id as FeedbackCategoryId,
    label: say<string>(zh, en),
  }));
  // The ID is optional, so a blank field passes. Surrounding spaces are ignored here because
  // submit trims them as well: ' ab1 ' is tested and sent as 'ab1'.
  const isMatchIdSound = !matchId.trim() || TICKET_LIMITS.matchId.test(matchId.trim());
  // The counter shows the untrimmed length, the one that maxLength limits, while the button goes
  // by the trimmed length. Spaces at either end therefore raise the count without helping to reach
  // minContent.
  return (
    <>
      <div className={layout.scroll}>
        <Segmented
          label={say('类别', 'Category')}
          options={categories}
          value={category}
          onChange={(category) => change({ category })}
        />
        <TextArea
          required
          label={say(...FEEDBACK_CATEGORY_HINTS[category])}
          hint={`${content.length} / ${maxText} · ${say('请勿填写密码、验证码或身份证号。', 'Never include passwords, codes or ID numbers.')}`}
          rows={4}
          maxLength={maxText}
          value={content}
          onChange={(content) => change({ content })}
        />
        <div className={styles.pair}>
          <TextField
            label={say('对局编号（选填）', 'Match ID (optional)')}
            error={
              isMatchIdSound ? null : say('最多 64 位字母、数字、_ 或 -', 'Up to 64 letters, digits, _ or -')
            }
            value={matchId}
            onChange={(matchId) => change({ matchId })}
          />
          <TextField
            label={say('回访联系方式（选填）', 'Contact (optional)')}
            maxLength={maxContact}
            value={contact}
            onChange={(contact) => change({ contact })}
          />
        </div>
      </div>
      <div className={layout.bar}>
        <p className={layout.note}>
          {say('回复可在我的工单和邮件查看。', 'Replies arrive here and in your mailbox.')}
        </p>
        <Button
          variant="gold"
          className={layout.end}
          disabled={content.trim().length < TICKET_LIMITS.minContent || !isMatchIdSound}
          onClick={() => model.submit()}
        >
          {say('提交反馈', 'Submit')}
        </Button>
      </div>
    </>
  );
}
