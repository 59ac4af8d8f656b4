/*
 * Holds what the account dialog shows and carries out what the player does in it, independent of
 * React. Submitting, continuing and entering as a guest go through `act`, which lets one action
 * run at a time and turns a failure into a message. Submitting then picks the request by the mode
 * in the store, and sign-ins end in `enterAfter`, which enters the game. A registration or new
 * password may hold although its answer was lost, so such failures are followed up or pointed out
 * to the player.
 */
import { createStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { fail } from '#app/account/client/guest-credential';
import { isLost } from '#app/account/client/lost-replies';
import { PASSWORD_CHANGED } from '#app/account/login-takeover';
import type { AccountRecord } from '#shared/account-api/accounts';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import type { DialogMode, FieldName } from './dialog-modes';

export interface AccountDialogProps {
  /** Opens the page for managing the signed-in account instead of the sign-in form. */
  manage?: boolean;
  onClose(): void;
  /** Enters the game after signing in. May reject. */
  onEnter?(roleName?: string): Promise<void> | void;
  /** Called after a guest has set a name and password. */
  onUpdated?(): void;
  /** Called after the password was changed, which signs the player out. */
  onSignedOut?(): void;
}

type Fields = Partial<Record<FieldName, string>>;

export interface DialogState {
  mode: DialogMode;
  fields: Fields;
  /**
   * Undefined until the first read succeeds, and again after the guest was removed or entering the
   * game failed.
   */
  account: AccountRecord | undefined;
  /**
   * Apart from `busy`, because reading the account doesn't lock the dialog.
   */
  loading: boolean;
  busy: boolean;
  error: string;
  status: string;
  /** A recovery key, or a transfer code with the time at which it expires. */
  shown: { code: string; expiresAt?: number } | undefined;
  secondsLeft: number;
  /**
   * Answers the question whether to leave a guest account that cannot be opened again. Only set while the
   * question is shown.
   */
  answerSwitch: ((leaves: boolean) => void) | undefined;
}

/**
 * What a change of page resets. `busy` and `account` are left out, because pages also change in
 * the middle of an action.
 */
const BLANK = { fields: {}, error: '', status: '', shown: undefined, secondsLeft: 0 };

/** State and actions of the account dialog while it is open. */
export class AccountDialogModel {
  readonly store;

  constructor(public props: AccountDialogProps) {
    // `loading` starts as true for a signed-in player, so the first render doesn't offer to check
    // the account again.
    this.store = createStore<DialogState>(() => ({
      ...BLANK,
      mode: props.manage ? 'manage' : 'login',
      account: undefined,
      loading: apiClient.loggedIn,
      busy: false,
      answerSwitch: undefined,
    }));
  }

  private get state(): DialogState {
    return this.store.getState();
  }

  /**
   * Doesn't go through `act`, so it also works during an action, as after a failed entry. If
   * reading fails, an account read earlier stays.
   */
  async readAccount(): Promise<void> {
    if (!apiClient.loggedIn) return;
    this.set({ loading: true });
    try {
      this.set({ account: (await apiClient.me()).account });
    } catch (error) {
      this.showFailure(error);
    }
    this.set({ loading: false });
  }

  /**
   * Typed passwords are dropped with the page. The status is set after the blanks, so a message
   * can be carried to the new page.
   */
  goTo(mode: DialogMode, status = ''): void {
    this.set({ ...BLANK, mode, status });
  }

  type(name: FieldName, value: string): void {
    this.set({ fields: { ...this.state.fields, [name]: value } });
  }

  countDown(): void {
    const expiresAt = this.state.shown?.expiresAt;
    // A recovery key has no end, so there is nothing to count.
    if (expiresAt === undefined) return;
    // Rounded up, so 2,300 ms show as 3 and 0 is reached only when the time is over. A late call
    // gives 0 instead of a negative number.
    const secondsLeft = Math.max(0, Math.ceil((expiresAt - Date.now()) / 1000));
    this.set({ secondsLeft });
    if (secondsLeft === 0) {
      this.set({
        shown: undefined,
        error: say('换机码已过期，请重新生成', 'The code has expired. Make a new one.'),
      });
    }
  }

  continueAccount(): Promise<void> {
    return this.act(async () => {
      await apiClient.resumeSession();
      await this.props.onEnter?.(this.state.fields.nickname);
    });
  }

  enterAsGuest(): Promise<void> {
    return this.act(async () => {
      // Declining is no failure: the action ends without a message.
      if (!(await this.mayLeaveAccount())) return;
      await apiClient.guestLogin();
      await this.props.onEnter?.();
    });
  }

  submit(): Promise<void> {
    return this.act(async () => {
      const { mode, fields } = this.state;
      // Skipped if the second password was never typed, as on pages that don't ask for it.
      if (fields.repeat !== undefined && fields.repeat !== fields.password) {
        fail('两次输入的密码不一致', 'The two passwords differ.');
      }
      // These modes put another account in place of the current one, so the question comes before
      // any request is sent.
      const leavesAccount = mode === 'login' || mode === 'register' || mode === 'transfer';
      if (!leavesAccount || (await this.mayLeaveAccount())) await this.carryOut(mode, fields);
    });
  }

  private async carryOut(mode: DialogMode, fields: Fields): Promise<void> {
    const { password = '', oldPassword = '' } = fields;
    // Names, keys and codes lose the spaces around them. Passwords are sent as typed, since a
    // space may belong to them.
    const trimmed = (name: FieldName) => fields[name]?.trim() ?? '';
    const username = trimmed('username');
    switch (mode) {
      case 'login':
        return this.enterAfter(apiClient.login(username, password));
      case 'register':
        // The check would report the player's own new account as taken, so the name with the
        // unanswered registration skips it.
        if (username !== unansweredName) await requireValidName('username', username);
        if (trimmed('nickname')) await requireValidName('role', trimmed('nickname'));
        return this.enterAfter(register(username, password), trimmed('nickname') || undefined);
      case 'transfer':
        return this.enterAfter(apiClient.loginTransfer(trimmed('transferCode')));
      case 'recover':
        await this.warnIfLost(apiClient.recover(username, trimmed('recoveryKey'), password));
        return this.goTo(
          'login',
          say(
            '密码已重置，旧密钥已失效。请用新密码登录。',
            'Your password is reset, and the old key no longer works. Sign in with the new password.',
          ),
        );
      case 'upgrade':
        return this.upgrade(username, password);
      case 'key':
        return this.showRecoveryKey(password);
      case 'password':
        await this.warnIfLost(apiClient.changePassword(oldPassword, password));
        this.props.onSignedOut?.();
        // Shown last, because a closing window removes its messages.
        return showToast(PASSWORD_CHANGED());
      case 'send':
      case 'wechat':
        return this.showTransferCode(mode === 'wechat', password || undefined);
      case 'forget':
        return this.forgetGuest();
    }
  }

  private async upgrade(username: string, password: string): Promise<void> {
    // A signed-out player may still have a guest on this device. It is signed in first, so that
    // the password is set for it.
    if (!apiClient.loggedIn && apiClient.hasGuest) await apiClient.guestLogin();
    const { account } = this.state;
    // The client may have moved to another account than the one shown, which would then get the
    // name and password.
    if (account && account.accountId !== apiClient.accountId) {
      fail('账号已切换，请重新打开', 'The account has changed. Open this again.');
    }
    const upgrading = this.warnIfLost(apiClient.upgrade(username, password));
    // Opened for signing in, the dialog goes on into the game. Opened for managing, it returns to
    // the account.
    if (!this.props.manage) return this.enterAfter(upgrading);
    await upgrading;
    this.goTo(
      'manage',
      say(
        '绑定成功，已保留原进度。建议生成找回密钥。',
        'All set: your progress is safe. Now make a recovery key.',
      ),
    );
    this.amendAccount({ username, isGuest: false });
    this.props.onUpdated?.();
  }

  /** Without an answer, the new password may hold, and the old one or the guest's key no longer. */
  private warnIfLost(settingPassword: Promise<unknown>): Promise<unknown> {
    // The error is thrown on, so the player sees it together with this status.
    return settingPassword.catch((error) => {
      const status = say(
        '新密码可能已生效，请再试一次确认。',
        'Your new password may already work. Try again to make sure.',
      );
      if (isLost(error)) this.set({ status });
      throw error;
    });
  }

  private async showRecoveryKey(password: string): Promise<void> {
    const { recoveryKey } = await apiClient.recovery(password);
    // Clears the password from the store and keeps only the code.
    this.set({ fields: {}, shown: { code: recoveryKey } });
    this.amendAccount({ hasRecoveryKey: true });
  }

  private async showTransferCode(forMiniGame: boolean, password: string | undefined): Promise<void> {
    const { transferCode, expiresIn } = await apiClient.createTransfer(forMiniGame, password);
    // Puts a dash after every four characters that are followed by another: ABCD1234EFGH becomes
    // ABCD-1234-EFGH, without a dash at the end.
    const code = transferCode.replace(/.{4}(?=.)/g, '$&-');
    // The end is reckoned from this device's clock, by which `countDown` measures too, so a clock
    // that is wrong by a constant amount does no harm. With 300 seconds it lies 300,000 ms ahead.
    this.set({
      fields: {},
      shown: { code, expiresAt: Date.now() + expiresIn * 1000 },
      secondsLeft: expiresIn,
    });
  }

  private forgetGuest(): void {
    // Another session than that of the local guest goes on, and then its account stays in the
    // store as well.
    if (apiClient.isLocalGuest) void apiClient.logout();
    apiClient.forgetAllGuests();
    if (!apiClient.loggedIn) this.set({ account: undefined });
    this.goTo('login', say('已移除本机游客凭据', "This device's guest key was removed."));
  }

  /** If entering the game fails, the player is signed in nevertheless and can try again, under the same name. */
  private async enterAfter(signIn: Promise<unknown>, roleName?: string): Promise<void> {
    // If signing in fails, nothing below runs and the fields keep their text for another try.
    await signIn;
    this.set({ fields: {} });
    try {
      await this.props.onEnter?.(roleName);
    } catch (error) {
      const status = say(
        '登录成功，角色同步未完成，请点击继续当前账号。',
        "You're signed in, but your character didn't load. Continue with this account.",
      );
      this.goTo('login', apiClient.loggedIn ? status : '');
      // Has to follow `goTo`, which blanks the fields. `continueAccount` takes the nickname from
      // here.
      this.set({ account: undefined, fields: { nickname: roleName } });
      void this.readAccount();
      throw error;
    }
  }

  private async mayLeaveAccount(): Promise<boolean> {
    if (!apiClient.guestNeedsBinding) return true;
    // Stays pending until the player answers, and the dialog stays busy meanwhile.
    const leaves = await new Promise<boolean>((answerSwitch) => this.set({ answerSwitch }));
    this.set({ answerSwitch: undefined });
    return leaves;
  }

  private async act(action: () => Promise<void>): Promise<void> {
    // Nothing waits between this check and setting `busy`, so a second click can't start another
    // action.
    if (this.state.busy) return;
    this.set({ busy: true, error: '', status: '' });
    // Failures end here, so the returned promise doesn't reject and views may ignore it. The
    // message is set last and so survives a change of page within the action.
    await action().catch((error) => this.showFailure(error));
    this.set({ busy: false });
  }

  private showFailure(error: unknown): void {
    // A thrown value that is no Error, or an Error without text, gets the general message.
    const message = error instanceof Error && error.message;
    this.set({ error: message || say('操作未完成，请重试', "That didn't work. Try again.") });
  }

  private amendAccount(change: Partial<AccountRecord>): void {
    const { account } = this.state;
    // Without a loaded account it stays undefined, instead of becoming a record with only the
    // changed parts.
    this.set({ account: account && { ...account, ...change } });
  }

  private set(change: Partial<DialogState>): void {
    this.store.setState(change);
  }
}

/**
 * The reply to its registration was lost. The account may exist, and its name would seem taken the next time: also at
 * once, because browsers send a request again by themselves if an open connection breaks.
 */
let unansweredName: string | undefined;

async function register(username: string, password: string): Promise<unknown> {
  try {
    return await apiClient.register(username, password);
  } catch (error) {
    // Holds one name, the latest, and outlives the dialog, so a later attempt still benefits.
    if (isLost(error) || isApiError(error, 'USERNAME_TAKEN')) unansweredName = username;
    if (username !== unansweredName) throw error;
    // The same password shows whether the account is the player's own. If it doesn't sign in, he
    // sees the error of the registration, not that of this attempt.
    return apiClient.login(username, password).catch(() => Promise.reject(error));
  }
}

/**
 * Throws the server's reason in both languages, which keeps the caller from sending the
 * registration.
 */
async function requireValidName(kind: 'username' | 'role', name: string): Promise<void> {
  const { valid, messageZh, messageEn } = await apiClient.checkName(kind, name);
  if (!valid) fail(messageZh, messageEn);
}
