import { API_ERROR_CODES } from '#shared/account/error-codes';
import {
  ACCOUNT_OPERATIONS,
  type AccountRecord,
  type LoginReply,
  SESSION_OPERATIONS,
} from '#shared/account-api/accounts';
import { address } from '#shared/account-api/address';
import type { AnyOperation, ReplyOf, RequestOf } from '#shared/account-api/operation';
import { SERVICE_OPERATIONS } from '#shared/account-api/service';
import { i18n } from '#ui/language/i18n';
import { ApiError, isApiError } from '../api-error';
import { withWebLock } from './device';
import { MS_PER_KILOBYTE, readEnvelope, send } from './exchange';
import {
  bindGuestCredential,
  fail,
  forgetAllGuests,
  forgetGuestCredential,
  GUEST_KEY,
  type GuestCredential,
  peekGuestCredential,
  probeGuestStorage,
  readFormerGuests,
  UnknownGuestError,
  usableGuestCredential,
} from './guest-credential';
import { drawRequestId, isLost, LostReplies, repeatIfLost } from './lost-replies';
import { LOCKED_CALL_TIMEOUT_MS, SessionKeeper } from './session-keeper';
import { type ApiSession, holdsTokens, readStoredSession } from './stored-session';

const BRIEF_CALL_TIMEOUT_MS = 5_000;
/** An answer that a dead line has swallowed never comes, and browsers would wait for it for many minutes. */
const CALL_TIMEOUT_MS = 15_000;

/** Signs in and out, and calls the operations of the account server. */
export class AccountClient extends SessionKeeper {
  /** Called when the reply to a payment or a claim is lost, so that nobody here knows whether it was made. */
  onLostPayment: () => void = () => {};
  private readonly lostReplies = new LostReplies(() => this.onLostPayment());
  /**
   * What the server last reported about the account. Guests moved here with a transfer code are signed in
   * like accounts.
   */
  private known: { accountId?: string; isGuest: boolean } | undefined;
  /** The reply to a change of the password was lost. Only the new password can then show whether it is in force. */
  private newPasswordMayHold = false;

  get hasGuest(): boolean {
    return peekGuestCredential(this.device).token !== undefined;
  }

  get guestOwner(): string | undefined {
    return peekGuestCredential(this.device).owner;
  }

  get isLocalGuest(): boolean {
    return this.loggedIn && this.hasGuest && this.guestOwner === this.accountId;
  }

  /**
   * Whether signing out may lose the progress, because this device could not sign in to the guest account
   * again.
   */
  get guestNeedsBinding(): boolean {
    const isGuest =
      this.known && this.known.accountId === this.accountId
        ? this.known.isGuest
        : this.session?.method === 'guest';
    return isGuest && !this.isLocalGuest;
  }

  async call<O extends AnyOperation>(
    operation: O,
    request: RequestOf<O>,
    timeoutMs = CALL_TIMEOUT_MS + MS_PER_KILOBYTE * operation.maxKilobytes,
  ): Promise<ReplyOf<O>> {
    const { method, path, body } = address(operation, request);
    const { isRepeatable, isSettledOnce } = operation;
    const auth = operation.access === 'session' || (operation.access === 'optional' && this.loggedIn);
    const send = (body?: object) =>
      this.request<ReplyOf<O>>(method, path, body, { auth, timeoutMs, isRepeatable });
    // Whoever chooses a setting again has made a new choice, also if the reply to the first one was lost.
    const reply = await (isSettledOnce && !isRepeatable
      ? this.lostReplies.settle(path, body, send)
      : send(isSettledOnce ? { ...body, requestId: drawRequestId() } : body));
    this.lostReplies.noteAnswer();
    return reply;
  }

  async me() {
    const reply = await this.call(ACCOUNT_OPERATIONS.me, {});
    this.known = reply.account;
    if (this.isLocalGuest) this.keepMethod(reply.account.isGuest ? 'guest' : 'account');
    return reply;
  }

  async upgrade(username: string, password: string): Promise<void> {
    try {
      await repeatIfLost(() => this.call(ACCOUNT_OPERATIONS.upgrade, { username, password }));
    } catch (error) {
      // An attempt whose reply was lost may have given the account this very name and password.
      const isOwn =
        isApiError(error, 'ALREADY_REGISTERED') &&
        (await this.tryLogin(username, password, ({ accountId }) => accountId)) === this.accountId;
      if (!isOwn) throw error;
    }
    this.known = { accountId: this.accountId, isGuest: false };
    this.keepMethod('account');
  }

  /** The server ends all other sessions of the account, and this page signs out. */
  async changePassword(oldPassword: string, newPassword: string): Promise<void> {
    const changeFrom = (password: string) =>
      this.call(ACCOUNT_OPERATIONS.changePassword, { oldPassword: password, newPassword });
    try {
      await changeFrom(oldPassword);
    } catch (error) {
      this.newPasswordMayHold ||= isLost(error);
      if (!this.newPasswordMayHold) throw error;
      await changeFrom(newPassword).catch(() => Promise.reject(error));
    }
    this.newPasswordMayHold = false;
    void this.logout('password_changed');
  }

  async recover(username: string, recoveryKey: string, newPassword: string): Promise<void> {
    try {
      await this.call(ACCOUNT_OPERATIONS.recover, { username, recoveryKey, newPassword });
    } catch (error) {
      // Without a reply, or if the browser has sent this twice, the key may be used up because the new password holds.
      const mayHold = isLost(error) || isApiError(error, 'RECOVERY_INVALID');
      const account = mayHold
        ? await this.tryLogin(username, newPassword, (login) => this.readAccount(login))
        : undefined;
      // Whoever mistypes the key, and his old password as the new one, still has both.
      if (!account || account.hasRecoveryKey) throw error;
    }
  }

  async startSession(
    login: Promise<LoginReply> | LoginReply,
    method: ApiSession['method'] = 'account',
  ): Promise<ApiSession> {
    const reply = await login;
    if (!holdsTokens(reply)) fail('服务器未返回有效登录凭据', 'The server sent no valid credentials.');
    const session = this.receive(reply, method);
    this.setSession(session);
    return session;
  }

  /** Signs in as the guest of this device, or as an earlier one. If the server knows none, a new guest is created. */
  guestLogin(): Promise<ApiSession> {
    return withWebLock(GUEST_KEY, async () => {
      const credential = usableGuestCredential(this.device);
      const former = credential.token ? [] : readFormerGuests(this.device);
      for (const token of former) {
        try {
          return await this.enterAsGuest({ token });
        } catch (error) {
          if (!(error instanceof UnknownGuestError)) throw error;
        }
      }
      return this.enterAsGuest(credential);
    });
  }

  /** Continues the stored session. Guests created before guest tokens existed are given one. */
  async resumeSession(): Promise<void> {
    const { account } = await this.me();
    if (!account.isGuest || !account.legacyGuest || this.isLocalGuest) return;
    try {
      await withWebLock(GUEST_KEY, () => this.retainGuest(account.accountId));
    } catch (error) {
      if (this.accountId !== account.accountId) throw error;
    }
  }

  forgetGuest(): void {
    forgetGuestCredential(this.device);
  }

  forgetAllGuests(): void {
    forgetAllGuests(this.device);
  }

  /** Signs out immediately, then informs the server if it can be reached. */
  async logout(detail?: string): Promise<void> {
    this.adoptStoredSession();
    const refreshToken = this.session?.refreshToken;
    this.setSession(undefined, 'manual', detail);
    if (refreshToken)
      await this.call(SESSION_OPERATIONS.endSession, { refreshToken }, BRIEF_CALL_TIMEOUT_MS).catch(() => {});
  }

  /** Returns the round trip in milliseconds, or undefined if the server cannot be reached. */
  async pingHealth(): Promise<number | undefined> {
    const start = performance.now();
    return this.call(SERVICE_OPERATIONS.health, {}, BRIEF_CALL_TIMEOUT_MS).then(
      () => Math.max(1, Math.round(performance.now() - start)),
      () => undefined,
    );
  }

  async replayBytes(replayId: string): Promise<Uint8Array> {
    const path = `/replays/${encodeURIComponent(replayId)}`;
    const download = () => send(this.device, { method: 'GET', path, accessToken: this.accessToken });
    await this.ensureFreshAccessToken();
    let response = await download();
    if (response.status === 401 && (await this.refresh())) response = await download();
    if (response.ok) return new Uint8Array(await response.arrayBuffer());
    const {
      code = API_ERROR_CODES.NOT_FOUND,
      error = 'NOT_FOUND',
      params,
    } = (await readEnvelope(response)) ?? {};
    throw new ApiError(code, error, params, response.status);
  }

  /** What `read` finds out with a session of its own, if the name and the password open one. */
  private async tryLogin<Result>(
    username: string,
    password: string,
    read: (login: LoginReply) => Result | Promise<Result>,
  ): Promise<Result | undefined> {
    const login = await this.call(ACCOUNT_OPERATIONS.login, { username, password }).catch(() => undefined);
    if (!login) return undefined;
    try {
      return await read(login);
    } catch {
      return undefined;
    } finally {
      const { refreshToken } = login;
      void this.call(SESSION_OPERATIONS.endSession, { refreshToken }).catch(() => {});
    }
  }

  private async readAccount({ accessToken }: LoginReply): Promise<AccountRecord> {
    const reading = { ...address(ACCOUNT_OPERATIONS.me, {}), accessToken, timeoutMs: CALL_TIMEOUT_MS };
    const reply = await readEnvelope(await send(this.device, reading));
    return (reply as ReplyOf<typeof ACCOUNT_OPERATIONS.me>).account;
  }

  /**
   * Notes how the player signs in to this account from now on. Once it has a password, the server no longer
   * accepts its guest token.
   */
  private keepMethod(method: ApiSession['method']): void {
    if (method === 'account' && this.isLocalGuest) this.forgetGuest();
    this.adoptStoredSession();
    if (this.session && this.session.method !== method) this.setSession({ ...this.session, method });
  }

  /**
   * Another page may have refreshed this account's session, so the latest one must be used. The same one is not
   * replaced by its copy: a refresh under way would take it for another session, and drop the new tokens.
   */
  private adoptStoredSession(): void {
    const stored = readStoredSession(this.device);
    if (stored?.accountId === this.accountId && stored?.refreshToken !== this.session?.refreshToken)
      this.session = stored;
  }

  private async enterAsGuest({ token, owner }: GuestCredential): Promise<ApiSession> {
    const request = { locale: i18n.getLocale(), ...this.deviceFields(), guestToken: token };
    const reply = await this.call(SESSION_OPERATIONS.enterAsGuest, request, LOCKED_CALL_TIMEOUT_MS).catch(
      (error) => {
        throw token && isApiError(error, 'LOGIN_FAILED') ? new UnknownGuestError() : error;
      },
    );
    if (token && owner && reply.accountId !== owner)
      fail('游客身份不匹配，请重新登录', "This isn't the same guest. Sign in again.");
    bindGuestCredential(this.device, reply.accountId, token ?? reply.guestToken);
    return this.startSession(reply, 'guest');
  }

  private async retainGuest(accountId: string): Promise<void> {
    if (this.hasGuest || this.accountId !== accountId) return;
    probeGuestStorage(this.device);
    const reply = await this.call(SESSION_OPERATIONS.retainGuest, {}, LOCKED_CALL_TIMEOUT_MS);
    if (reply.accountId !== accountId || this.session?.accountId !== accountId) return;
    bindGuestCredential(this.device, accountId, reply.guestToken);
    if (readStoredSession(this.device)?.refreshToken === this.session.refreshToken) {
      this.setSession({ ...this.session, method: 'guest' });
    }
  }
}
