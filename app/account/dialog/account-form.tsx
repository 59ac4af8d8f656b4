/*
 * Renders the dialog pages that are forms. The mode and the account decide which fields appear,
 * and their text lives in the model's store, where the model's submit reads it again. On the
 * sign-in and registration pages, further buttons lead to the current session, to keeping its
 * progress or to a guest. They read apiClient while rendering, so it is a store change that brings
 * them up to date, not a change in the client itself.
 */
import { type FormEvent, useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import styles from './account-dialog.module.css';
import type { AccountDialogModel } from './dialog-model';
import { fieldsOfMode, MODE_TITLES, noteOf, SUBMIT_LABELS } from './dialog-modes';

export function AccountForm({ model }: { model: AccountDialogModel }) {
  const { say } = useI18n();
  const { mode, fields, account, loading, busy } = useStore(model.store);
  const note = noteOf(mode, apiClient.accountId ?? apiClient.guestOwner);
  // A ref, because remembering the element needs no redraw and must outlast the renders during the
  // request.
  const inUse = useRef<Element | null>(null);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Has to come before the model's submit, which sets busy at once and so gets this element
    // disabled.
    inUse.current = document.activeElement;
    void model.submit();
  };
  // While the answer is awaited, nothing can have the focus.
  useEffect(() => {
    // Before the first submit nothing is remembered, so opening a page moves no focus. After a
    // failure the player is back where he was, for example in the password field.
    if (!busy && inUse.current instanceof HTMLElement) inUse.current.focus();
  }, [busy]);
  // Registering and setting a password wait until the account is loaded: before that,
  // CurrentProgress can't tell whether the account has a name, and the model has no account id to
  // compare.
  return (
    <form className={styles.form} onSubmit={submit}>
      {(mode === 'login' || mode === 'register') && <CurrentProgress model={model} />}
      {note && <p className={text.soft}>{say(...note)}</p>}
      <div className={styles.fields}>
        {fieldsOfMode(mode, account).map(({ name, label, placeholder, input }) => (
          <TextField
            key={name}
            {...input}
            name={name}
            label={say(...label)}
            placeholder={say(...placeholder)}
            autoCapitalize="none"
            spellCheck={false}
            value={fields[name] ?? ''}
            onChange={(value) => model.type(name, value)}
          />
        ))}
      </div>
      <div className={styles.actions}>
        <Button
          type="submit"
          variant={mode === 'forget' ? 'cinnabar' : 'gold'}
          className={styles.submit}
          disabled={loading && (mode === 'register' || mode === 'upgrade')}
        >
          {busy ? say('请稍候…', 'One moment…') : say(...SUBMIT_LABELS[mode])}
        </Button>
        {mode === 'login' && <GuestWays model={model} />}
      </div>
    </form>
  );
}

/** Offers to continue with the current progress before an action that would leave it behind. */
function CurrentProgress({ model }: { model: AccountDialogModel }) {
  const { say } = useI18n();
  const { mode, account } = useStore(model.store);
  const continues = mode === 'login' && apiClient.loggedIn;
  // A loaded account counts if it has no username. Without one, only a signed-out player with a
  // guest on this device gets the offer, and the model signs that guest in before it sets the
  // password.
  const binds = account ? !account.username : !apiClient.loggedIn && apiClient.hasGuest;
  if (!continues && !binds) return null;
  return (
    <div className={styles.pair}>
      {continues && (
        <Button variant="jade" size="small" onClick={() => model.continueAccount()}>
          {say('继续当前账号 · ', 'Continue as ') + apiClient.accountId}
        </Button>
      )}
      {binds && (
        <Button size="small" glyph="key" onClick={() => model.goTo('upgrade')}>
          {say('绑定当前进度 · 原角色和资产不变', 'Keep this progress')}
        </Button>
      )}
    </div>
  );
}

function GuestWays({ model }: { model: AccountDialogModel }) {
  const { say } = useI18n();
  const enter = (label: string) => (
    <Button variant="quiet" size="small" glyph="person" onClick={() => model.enterAsGuest()}>
      {label}
    </Button>
  );
  // With no guest on this device, only a signed-out player is offered a new one.
  if (!apiClient.hasGuest) {
    return (
      !apiClient.loggedIn && enter(say('免注册 · 新建游客，单独保存进度', 'No sign-up · play as a new guest'))
    );
  }
  // The trash button removes nothing yet. It opens the 'forget' page, and submitting that does.
  return (
    <div>
      {!apiClient.isLocalGuest && enter(say('继续本机游客', "Continue this device's guest"))}
      <Button variant="quiet" size="small" glyph="trash" onClick={() => model.goTo('forget')}>
        {say(...MODE_TITLES.forget)}
      </Button>
    </div>
  );
}
