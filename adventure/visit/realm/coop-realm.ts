import type { PanelCell } from '#adventure/visit/panel-cell';
import { buildCoopCells, isClaimable } from '#adventure/visit/realm/coop-cells';
import { readRealmState } from '#adventure/visit/realm/coop-state';
import { COOP_REASON_TEXTS } from '#adventure/visit/realm/coop-texts';
import { LONGEST_NAME } from '#adventure/visit/world-requests';
import type {
  CoopRealmAction,
  CoopRealmInstance,
  CoopRealmMember,
  CoopRealmState,
  CoopReply,
  CoopRequests,
  RealmAim,
} from '#shared/account-api/world-coop';

/** The connection to the server, provided by the owner of the panel. */
export interface CoopRealmPort {
  heroId: string;
  name: string;
  read(): Promise<unknown>;
  post(op: string, body: object): Promise<CoopReply>;
  /** Saves the character, because the server uses the stored one. Returns whether that succeeded. */
  prepare(): Promise<boolean>;
  claim(receiptId: string): Promise<boolean>;
}

const POLL_MS = { active: 300, idle: 950 };
const CUT_OFF = '连接中断，正在重试';

/** Cooperative realms run on the server. This panel shows their state and sends orders. */
export class CoopRealmPanel {
  state: CoopRealmState | undefined;
  message = '';
  /** Whether an operation is running. */
  submitting = false;
  /** Page in the list of open rooms. */
  page = 0;
  aim: RealmAim | null = null;
  /** Id of the selected player. */
  ally: string | null = null;
  /** Whether the player has tapped "leave" once. The second tap confirms it. */
  confirm = false;
  /** When the player was asked to confirm. */
  askedAt = 0;
  private polledAt = 0;
  private seq = 0;
  private polling: Promise<void> | undefined;
  private news = '';
  /** The party that the player has just left on purpose. On a bad line, the state only shows it later. */
  private leftId: string | undefined;

  /**
   * Called in every frame. The server removes players who stop asking, so this continues while the panel is
   * closed, for players who are waiting, fighting or may return. Returns what they must be told then, usually
   * nothing.
   */
  follow(port: CoopRealmPort, isShown: boolean): string {
    const { state, news } = this;
    const isUnderWay = state?.instance && !state.instance.receipt;
    if (isShown || isUnderWay || !state) this.tick(port);
    this.news = '';
    return isShown ? '' : news;
  }

  /** Requests the server's state if the last request was long enough ago. */
  tick(port: CoopRealmPort, now = Date.now()): void {
    const waitMs = this.isFighting ? POLL_MS.active : POLL_MS.idle;
    if (this.submitting || this.polling || Math.abs(now - this.polledAt) < waitMs) return;
    this.polling = this.refresh(port).finally(() => {
      this.polling = undefined;
    });
  }

  async refresh(port: CoopRealmPort): Promise<void> {
    try {
      const state = readRealmState(await port.read());
      const before = this.state;
      const isOther = state.instance?.instanceId !== before?.instance?.instanceId;
      if (isOther) {
        this.seq = 0;
        this.aim = this.ally = null;
      }
      // Leaving costs something else now, so the player is asked again.
      if (this.confirm && (isOther || state.instance?.status !== before?.instance?.status)) {
        this.confirm = false;
        this.message = '';
      }
      this.state = state;
      this.news ||= this.newsSince(before);
      this.dropLostTargets();
      if (this.message === CUT_OFF) this.message = '';
    } catch {
      this.message = CUT_OFF;
    }
    this.polledAt = Date.now();
  }

  async send(port: CoopRealmPort, op: keyof CoopRequests | 'reward', body: object = {}): Promise<void> {
    if (this.submitting) return;
    this.submitting = true;
    this.confirm = false;
    this.message = '';
    this.leftId = op === 'leave' ? this.state?.instance?.instanceId : undefined;
    try {
      await this.polling;
      this.message = await this.submit(port, op, body);
    } catch {
      this.message = '未能完成操作，正在更新队伍状态';
    }
    await this.refresh(port);
    this.submitting = false;
  }

  act(port: CoopRealmPort, instance: CoopRealmInstance, action: CoopRealmAction): void {
    this.seq = Math.max(this.seq, this.selfIn(instance)?.lastAckSeq ?? 0) + 1;
    const { instanceId } = instance;
    void this.send(port, 'action', { instanceId, clientSeq: this.seq, ...action });
  }

  cells(port: CoopRealmPort, close: () => void): PanelCell[] {
    return buildCoopCells(this, port, close);
  }

  /**
   * While the player watches the fight here, the world must wait, because nobody defends the hero there. Only a fallen
   * one goes on returning.
   */
  get isFighting(): boolean {
    return this.state?.instance?.status === 'active';
  }

  /** What players should know before they leave the world. Empty if they are not fighting in a realm. */
  get leavingCosts(): string {
    return this.isFighting ? '组队秘境仍在进行：离开后由 AI 托管，离开超过半场便没有奖励' : '';
  }

  selfIn({ members }: CoopRealmInstance): CoopRealmMember | undefined {
    return members.find(({ playerId }) => playerId === this.state?.playerId);
  }

  /** Returns a message for the player. */
  private async submit(port: CoopRealmPort, op: string, body: object): Promise<string> {
    if (op === 'reward') {
      const isPaid = await port.claim(String((body as { id?: unknown }).id));
      return isPaid ? '奖励已到账' : '未确认到账，请重试';
    }
    let request = body;
    if (op === 'create' || op === 'join') {
      if (!(await port.prepare())) return '请确认当前角色进度已保存';
      request = { ...body, heroId: port.heroId, name: port.name.slice(0, LONGEST_NAME) };
    }
    const { ok, reason } = await port.post(op, request);
    if (ok !== false) return '';
    return COOP_REASON_TEXTS.get(reason) ?? '操作未生效，请检查距离与技能冷却';
  }

  private newsSince(before: CoopRealmState | undefined): string {
    const instance = this.state?.instance;
    const former = before?.instance;
    if (!instance) {
      if (!former || former.receipt || former.instanceId === this.leftId) return '';
      return former.status === 'active' ? '组队秘境已结束' : '你已失去秘境队伍中的位置';
    }
    const leads = instance.leaderId === this.state?.playerId;
    if (instance.status === 'lobby')
      return leads && former && former.leaderId !== instance.leaderId ? '原队长已离开，现在由你开启秘境' : '';
    if (instance.status === former?.status) return '';
    if (isClaimable(this, instance)) return '组队秘境已通关，请从菜单领奖';
    if (instance.status === 'active') return '组队秘境已开启，请从菜单返回';
    return former?.status === 'active' ? '组队秘境已结束' : '';
  }

  private dropLostTargets(): void {
    const { state, aim, ally } = this;
    const instance = state?.instance;
    if (!instance) return;
    const health: Record<RealmAim, number> = {
      north: instance.northGateThreat,
      south: instance.southGateThreat,
      seal: instance.mediumCarrierId === state.playerId ? instance.arraySealHp : 0,
      boss: instance.bossHp,
      shackle: instance.shackleHp,
    };
    if (aim && !(health[aim] > 0)) this.aim = null;
    if (!instance.members.some(({ playerId, alive }) => alive && playerId === ally)) this.ally = null;
  }
}
