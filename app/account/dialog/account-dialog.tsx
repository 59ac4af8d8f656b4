/*
 * Draws the account window around one model that lives as long as the dialog is mounted. The
 * window reads the model's store, picks the page by the mode and by whether a code is shown, and
 * hands the model to that page, whose clicks change the store and so redraw the window. While an
 * action is busy, a disabled fieldset blocks the page. The question about leaving a guest lies
 * outside it, because it has to be answered during such an action.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { IconButton } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './account-dialog.module.css';
import { AccountForm } from './account-form.tsx';
import { AccountOverview } from './account-overview.tsx';
import { AccountDialogModel, type AccountDialogProps } from './dialog-model';
import { ENTRY_MODES, MODE_TITLES } from './dialog-modes';
import { ShownCode } from './shown-code.tsx';

/**
 * Lets players sign in, register, move to another device or recover a password. With `manage`, it shows the
 * signed-in account.
 */
export function AccountDialog(props: AccountDialogProps) {
  const { say } = useI18n();
  // The initializer keeps one model per mount, so redraws lose neither typed text nor a running
  // action.
  const [model] = useState(() => new AccountDialogModel(props));
  const { mode, busy, error, status, shown, answerSwitch } = useStore(model.store);
  // Without a dependency list this runs after each render, so an action that ends late still calls
  // the newest callbacks.
  useEffect(() => {
    model.props = props;
  });
  // `void` keeps the promise from React, which expects an effect to return a cleanup function or
  // nothing.
  useEffect(() => void model.readAccount(), [model]);

  const home = props.manage ? 'manage' : 'login';
  const showsTabs = !props.manage && ENTRY_MODES.includes(mode);
  // Going back blanks the fields, the messages and a shown code. From 'upgrade', for example, it
  // leads to 'manage' or 'login', depending on how the dialog was opened.
  const lead =
    showsTabs || mode === home ? (
      <LineGlyphIcon name="shield" size={22} className={styles.sign} />
    ) : (
      <IconButton glyph="back" label={say('返回', 'Back')} disabled={busy} onClick={() => model.goTo(home)} />
    );
  return (
    <Window
      title={say(...MODE_TITLES[mode])}
      lead={lead}
      locked={busy}
      onClose={props.onClose}
      className={styles.scroller}
    >
      <fieldset className={classNames(styles.body, showsTabs && styles.tabbed)} disabled={busy}>
        {showsTabs && (
          <Tabs
            label={say('登录方式', 'How to sign in')}
            options={ENTRY_MODES.map((value) => ({ value, label: say(...MODE_TITLES[value]) }))}
            value={mode}
            onChange={(next) => model.goTo(next)}
          />
        )}
        {error && (
          <p role="alert" className={styles.message} data-tone="cinnabar">
            {error}
          </p>
        )}
        {status && (
          <p role="status" className={styles.message} data-tone="jade">
            {status}
          </p>
        )}
        {mode === 'manage' ? (
          <AccountOverview model={model} />
        ) : shown ? (
          <ShownCode model={model} />
        ) : (
          <AccountForm key={mode} model={model} />
        )}
      </fieldset>
      {answerSwitch && (
        <ConfirmDialog
          danger
          title={say('切换账号', 'Switch account')}
          onConfirm={() => answerSwitch(true)}
          onCancel={() => answerSwitch(false)}
        >
          {say(
            '本机没有当前游客的续玩凭据，切换后可能无法找回进度。建议先绑定当前进度。确定仍要切换吗？',
            'This device holds no key for the current guest, so its progress may be lost if you switch. Better set a password first. Switch anyway?',
          )}
        </ConfirmDialog>
      )}
    </Window>
  );
}
