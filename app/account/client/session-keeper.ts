import { API_ERROR_CODES } from '#shared/account/error-codes';
import { type DeviceFields, type LoginReply, SESSION_OPERATIONS } from '#shared/account-api/accounts';
import { address } from '#shared/account-api/address';
import { ApiError } from '../api-error';
import { type Device, detectDeviceClass, getDeviceId, withWebLock } from './device';
import { type Envelope, type Outgoing, readEnvelope, resultOf, send } from './exchange';
import {
  type ApiSession,
  holdsTokens,
  readLastMethod,
  readStoredSession,
  readTokenTimes,
  SESSION_KEY,
  sessionFrom,
  storeSession,
} from './stored-session';

type ClearReason = 'manual' | 'expired' | 'kicked_by_other_login';

/** Timeout for calls made while holding a lock, because a hanging one would block all pages of the site. */
export const LOCKED_CALL_TIMEOUT_MS = 15_000;

/** Tokens are renewed this long before they expire. */
const RENEWAL_MARGIN_MS = 10_000;

const { TOKEN_EXPIRED, TOKEN_INVALID, KICKED_BY_OTHER_LOGIN } = API_ERROR_CODES;

/** Manages the session shared by all pages of the site: refreshes it and uses it for requests. */
export class SessionKeeper {
  readonly deviceClass = detectDeviceClass();
  lastClearReason: ClearReason | undefined;
  /** The server's own word for it, if it gave one, or "other_account" for a sign-in in another tab. */
  lastClearDetail: string | undefined;
  protected session: ApiSession | undefined;
  private refreshing: Promise<boolean> | undefined;
  /** How far this device's clock was ahead of the server's when the latest tokens arrived. */
  private clockAheadMs = 0;
  private readonly listeners = new Set<(session: ApiSession | undefined) => void>();

  constructor(readonly device: Device) {
    this.session = readStoredSession(device);
  }

  get loggedIn(): boolean {
    return this.session !== undefined;
  }

  get accountId(): string | undefined {
    return this.session?.accountId;
  }

  get accessToken(): string | undefined {
    return this.session?.accessToken;
  }

  /**
   * Whether the last player here had an account, and now has to sign in again to find their progress.
   */
  get awaitsAccount(): boolean {
    return !this.session && readLastMethod(this.device) === 'account';
  }

  /** The listener is called after every sign-in, refresh and sign-out. Returns a function that removes it. */
  onSessionChange(listener: (session: ApiSession | undefined) => void): () => void {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }

  setSession(session: ApiSession | null | undefined, reason: ClearReason = 'manual', detail?: string): void {
    const replaced = this.session;
    if (session?.accountId !== replaced?.accountId || session?.method !== replaced?.method)
      this.refreshing = undefined;
    this.lastClearReason = session ? undefined : reason;
    this.lastClearDetail = session ? undefined : detail;
    this.session = session ?? undefined;
    storeSession(this.device, this.session, replaced);
    this.tellListeners();
  }

  /**
   * Signs out only this page, for playing offline. The stored session is kept for `takeUpStoredSession` and
   * other pages.
   */
  setSessionAside(): void {
    this.session = this.refreshing = undefined;
    this.lastClearReason = 'manual';
    this.tellListeners();
  }

  takeUpStoredSession(): void {
    const stored = readStoredSession(this.device);
    if (stored && !this.session) this.setSession(stored);
  }

  /** Returns whether the session has fresh tokens now. Simultaneous calls share one request. */
  refresh(): Promise<boolean> {
    const session = this.session;
    if (!session) return Promise.resolve(false);
    if (this.refreshing) return this.refreshing;
    const refreshing = withWebLock(SESSION_KEY, () => this.renew(session))
      .catch(() => false)
      .finally(() => {
        if (this.refreshing === refreshing) this.refreshing = undefined;
      });
    this.refreshing = refreshing;
    return refreshing;
  }

  /**
   * Used before opening sockets and starting online matches. Undefined when signed out or if the token
   * cannot be renewed.
   */
  async ensureFreshAccessToken(): Promise<string | undefined> {
    if (this.session && this.isExpiring(this.session) && !(await this.refresh())) return undefined;
    return this.accessToken;
  }

  /** Sends a JSON request. If the account has changed in the meantime, the reply is discarded. */
  async request<Reply = Envelope>(
    method: string,
    path: string,
    body?: object,
    { auth = true, ...terms }: { auth?: boolean } & Pick<Outgoing, 'timeoutMs' | 'isRepeatable'> = {},
  ): Promise<Reply> {
    const { accountId } = this;
    const guard = () => {
      if (auth && (!accountId || this.accountId !== accountId)) throw ApiError.named('AUTH_REQUIRED', 401);
    };
    const exchange = async () => {
      guard();
      const used = auth ? this.session : undefined;
      const response = await send(this.device, {
        method,
        path,
        body,
        ...terms,
        accessToken: used?.accessToken,
      });
      const reply = await readEnvelope(response);
      guard();
      return { used, response, reply, code: used && reply?.ok === false ? reply.code : undefined };
    };

    guard();
    if (auth && !(await this.ensureFreshAccessToken())) {
      throw this.loggedIn ? ApiError.named('SERVICE_UNAVAILABLE', 0) : ApiError.named('TOKEN_EXPIRED', 401);
    }
    let last = await exchange();
    if (last.code === TOKEN_EXPIRED) {
      if (this.accessToken !== last.used?.accessToken || (await this.refresh())) last = await exchange();
      else if (this.loggedIn) throw ApiError.named('SERVICE_UNAVAILABLE', 0);
    }
    const endsSession =
      last.code === TOKEN_EXPIRED || last.code === TOKEN_INVALID || last.code === KICKED_BY_OTHER_LOGIN;
    if (endsSession && this.session === last.used) this.endFor(last.code);
    return resultOf(last.response, last.reply) as Reply;
  }

  /** Must be called with every login from the server. */
  protected receive(reply: LoginReply, method: ApiSession['method']): ApiSession {
    const now = Date.now();
    this.clockAheadMs = now - (readTokenTimes(reply.accessToken).issuedAt ?? now);
    return sessionFrom(reply, method);
  }

  /**
   * Unreadable tokens are not renewed in advance; the server reports when they have expired. One from the future
   * says that the device's clock has been corrected since.
   */
  private isExpiring({ accessToken }: ApiSession): boolean {
    const { expiresAt = Infinity, issuedAt = 0 } = readTokenTimes(accessToken);
    const latest = Date.now() - this.clockAheadMs + RENEWAL_MARGIN_MS;
    return expiresAt <= latest || issuedAt > latest;
  }

  protected deviceFields(): DeviceFields {
    return { deviceClass: this.deviceClass, deviceId: getDeviceId(this.device) };
  }

  private async renew(asked: ApiSession): Promise<boolean> {
    if (this.session !== asked) return false;
    const stored = readStoredSession(this.device);
    if (stored && stored.accountId !== asked.accountId) {
      this.setSession(undefined, 'kicked_by_other_login', 'other_account');
      return false;
    }
    if (stored && stored.refreshToken !== asked.refreshToken) {
      // Another page has already refreshed the session, but possibly a long time ago.
      this.session = stored;
      // It was issued before now, which limits how far this device's clock can be ahead of the server's.
      const { issuedAt = 0 } = readTokenTimes(stored.accessToken);
      this.clockAheadMs = Math.min(this.clockAheadMs, Date.now() - issuedAt);
      if (!this.isExpiring(stored)) return true;
    }
    const session = this.session;
    const request = { refreshToken: session.refreshToken, ...this.deviceFields() };
    const response = await send(this.device, {
      ...address(SESSION_OPERATIONS.refreshTokens, request),
      timeoutMs: LOCKED_CALL_TIMEOUT_MS,
      // The server accepts the old token until a new one is used.
      isRepeatable: true,
    });
    const reply: (Envelope & Partial<LoginReply>) | undefined = await readEnvelope(response);
    if (this.session !== session || readStoredSession(this.device)?.refreshToken !== stored?.refreshToken)
      return false;
    if (response.status === 401) this.endFor(reply?.code);
    if (!response.ok || !reply?.ok || !holdsTokens(reply) || reply.accountId !== session.accountId)
      return false;
    this.setSession(this.receive(reply, (stored ?? session).method));
    return true;
  }

  private tellListeners(): void {
    for (const listener of [...this.listeners]) listener(this.session);
  }

  private endFor(code: number | undefined): void {
    this.setSession(undefined, code === KICKED_BY_OTHER_LOGIN ? 'kicked_by_other_login' : 'expired');
  }
}
