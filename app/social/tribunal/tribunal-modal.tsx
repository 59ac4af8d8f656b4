/*
 * Lists the player's tribunal cases by side, and offers an appeal where the case allows one. The
 * docket, the load error and the appeal being written live in useTribunal: loadDocket fills it,
 * the form writes to it, and submitAppeal replaces the docket with the server's answer, which
 * redraws the list. TribunalModal hands each case to CaseEntry together with the appeal that has
 * the same case id. As the store holds a single id for the open form, only one case can show it at
 * a time.
 */
import { useEffect } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { SignedOut } from '#app/account/signed-out.tsx';
import { useIsRunning } from '#app/shell/server-actions';
import type { PanelProps } from '#app/shell/shell-model';
import layout from '#app/shell/window-layout.module.css';
import { APPEAL_LENGTH, type TribunalAppeal, type TribunalCase } from '#shared/account-api/support';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { Button } from '#ui/controls/button.tsx';
import { TextArea } from '#ui/controls/fields.tsx';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import { Heading, Panel } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import { APPEAL_STATES, type StateChip, VERDICT_STATES } from './case-states';
import { loadDocket, submitAppeal, useTribunal } from './tribunal-model';

/** Verdicts on the player come first: only those can be appealed. */
const SIDES: readonly { role: TribunalCase['role']; name: TextPair }[] = [
  { role: 'accused', name: ['对我的裁决', 'Against me'] },
  { role: 'reporter', name: ['我的举报', 'My reports'] },
];

export function TribunalModal({ onClose }: Pick<PanelProps, 'onClose'>) {
  const { say } = useI18n();
  const { docket, error } = useTribunal();
  // Is not displayed; it only makes the loading effect below run again when it changes.
  const verdicts = useAccount(({ badges }) => badges.tribunalVerdicts);
  // An appeal that is being written is kept, because a tap beside the window closes it.
  useEffect(() => () => useTribunal.setState({ docket: undefined, error: null }), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new verdict is the reason to load.
  useEffect(() => void loadDocket(), [verdicts]);
  // Without a docket both sides have no cases, just as with an empty one. The list below therefore
  // gets undefined until the docket is there, so that waiting does not look like having no cases.
  const sides = SIDES.map(({ role, name }) => ({
    name,
    cases: docket?.cases.filter((entry) => entry.role === role) ?? [],
  }));
  const empty = (
    <Empty
      glyph="tribunal"
      title={say('清誉无瑕，并无案件', 'No cases')}
      hint={say('你的举报与对你的裁决会列在这里', 'Your reports, and verdicts on you, appear here')}
    />
  );
  return (
    <Window
      title={say('天衡裁决庭', 'Tianheng Tribunal')}
      size="large"
      flush
      className={layout.body}
      onClose={onClose}
      footer={
        <p className={text.soft}>
          {say(
            '每完成一场联机对局恢复 1 点信誉分，自定义房间除外',
            'Each online match you finish restores 1 credit point, except in custom rooms',
          )}
        </p>
      }
    >
      {apiClient.loggedIn ? (
        <List
          items={docket && sides.filter(({ cases }) => cases.length > 0)}
          {...{ error, empty }}
          onRetry={loadDocket}
          keyOf={({ name }) => name[0]}
          className={layout.fill}
        >
          {({ name, cases }) => (
            <>
              <Heading>{say(...name)}</Heading>
              {cases.map((entry) => (
                <CaseEntry
                  key={entry.caseId}
                  entry={entry}
                  appeal={docket?.appeals.find(({ caseId }) => caseId === entry.caseId)}
                />
              ))}
            </>
          )}
        </List>
      ) : (
        <SignedOut title={say('登录后即可查看案件', 'Sign in to see your cases')} />
      )}
    </Window>
  );
}

/**
 * The record and the form do not exclude each other: the record appears whenever an appeal is
 * found, while canAppeal alone decides whether the form or its button is offered.
 */
function CaseEntry({ entry, appeal }: { entry: TribunalCase; appeal: TribunalAppeal | undefined }) {
  const { say } = useI18n();
  const { caseId, caseNo, status, confidence, verdictSummary, canAppeal } = entry;
  // There is only a Chinese summary, so the English line passes it through translate. Without a
  // punishment the line is left out.
  const sanction = entry.punishment?.summaryZh;
  // Opening the form here closes it at any other case, since the id in the store is replaced. The
  // button also empties the text, so that a draft for one case does not end up in the appeal for
  // another.
  const isAppealing = useTribunal(({ appealing }) => appealing === caseId);
  // If copying fails, the toast shows the number itself, so the player can still note it down.
  const copy = async () =>
    showToast((await copyTextToClipboard(caseNo)) ? say('案件号已复制', 'Case number copied') : caseNo);
  // A status missing from VERDICT_STATES appears as its raw word in a plain tone, so a case is
  // never without a chip.
  return (
    <Panel inset className={layout.column}>
      <div className={layout.wrap}>
        <Button
          size="small"
          variant="quiet"
          glyph="copy"
          title={say('点击复制案件号', 'Copy case number')}
          onClick={copy}
        >
          <code>{caseNo}</code>
        </Button>
        <b>{entry.categoryLabel}</b>
        <Chip state={VERDICT_STATES.get(status) ?? [status, status, 'plain']} />
        <span className={layout.note}>{say(`置信度 ${confidence}%`, `${confidence}% conf`)}</span>
        <span className={classNames(layout.note, layout.end)}>{minuteOf(entry.createdAt)}</span>
      </div>
      {verdictSummary && <p>{verdictSummary}</p>}
      {sanction && (
        <p className={layout.toned} data-tone="cinnabar">
          {say(`执行处罚：${sanction}`, `Sanction: ${translate(sanction)}`)}
        </p>
      )}
      {appeal && <AppealRecord {...appeal} />}
      {canAppeal && isAppealing && <AppealForm caseId={caseId} />}
      {canAppeal && !isAppealing && (
        <Button
          size="small"
          className={layout.end}
          onClick={() => useTribunal.setState({ appealing: caseId, appealText: '' })}
        >
          {say('我有异议 · 申请天衡复核', 'Submit Appeal')}
        </Button>
      )}
    </Panel>
  );
}

/** The local time as "2025-03-04 05:06". */
function minuteOf(createdAt: string): string {
  // A text that is no date makes toISOString below throw a RangeError.
  const date = new Date(createdAt);
  // toISOString prints UTC, so the time is shifted first until its UTC digits read like the local
  // clock. The offset is UTC minus local time in minutes: at UTC+8 it is -480, and 21:06 UTC on
  // March 3 becomes 05:06 on March 4. The slice then cuts off the seconds and the Z, which would
  // be wrong for a shifted time.
  const local = new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, 16).replace('T', ' ');
}

function AppealRecord({ status, reason, reviewNote }: TribunalAppeal) {
  const { say } = useI18n();
  // Unlike in CaseEntry, an unknown status gives no chip here, and the heading stands alone.
  const state = APPEAL_STATES.get(status);
  return (
    <Panel inset className={layout.column}>
      <Heading tools={state && <Chip state={state} />}>{say('我的申诉记录', 'My Appeal')}</Heading>
      <p className={layout.prose}>{reason}</p>
      {reviewNote && (
        <p className={layout.prose}>{say(`天衡复核回执：${reviewNote}`, `Review note: ${reviewNote}`)}</p>
      )}
    </Panel>
  );
}

function AppealForm({ caseId }: { caseId: string }) {
  const { say } = useI18n();
  // Kept in the store and not in the component, so the draft outlives the window: closing it
  // resets only the docket and the error.
  const text = useTribunal(({ appealText }) => appealText);
  // Must be the same marker that submitAppeal uses. It does not name the case, so a running appeal
  // holds back the button for every case.
  const isSubmitting = useIsRunning('appeal');
  // The minimum length is measured without surrounding spaces, so blanks alone do not enable the
  // button, but the text is handed over as typed. Cancelling clears only the case id; the text is
  // emptied when a form is opened from its button.
  return (
    <>
      <TextArea
        autoFocus
        hideLabel
        label={say('申诉理由', 'Reason')}
        rows={2}
        maxLength={APPEAL_LENGTH.max}
        placeholder={say(
          '请说明当时的网络波动或客观情况…',
          'Describe why this verdict should be reconsidered…',
        )}
        value={text}
        onChange={(appealText) => useTribunal.setState({ appealText })}
      />
      <div className={layout.bar}>
        <Button
          size="small"
          className={layout.end}
          onClick={() => useTribunal.setState({ appealing: undefined })}
        >
          {say('取消', 'Cancel')}
        </Button>
        <Button
          size="small"
          variant="gold"
          disabled={isSubmitting || text.trim().length < APPEAL_LENGTH.min}
          onClick={() => submitAppeal(caseId, text)}
        >
          {isSubmitting ? say('提交中…', 'Submitting…') : say('提交申诉', 'Confirm Appeal')}
        </Button>
      </div>
    </>
  );
}

/**
 * Without the fourth place, bright is undefined and the badge gets no style of its own.
 */
function Chip({ state: [zh, en, tone, bright] }: { state: StateChip }) {
  return (
    <Badge tone={tone} style={bright && { filter: 'brightness(1.4)' }}>
      {useI18n().say(zh, en)}
    </Badge>
  );
}
