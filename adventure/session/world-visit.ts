import { CloudSaves, type SaveAccount } from '#adventure/save/cloud-saves';
import { hasExpired, RewardClaimer, type RewardKind } from '#adventure/save/reward-claimer';
import { SaveKeeper } from '#adventure/save/save-keeper';
import type { AdventureSession } from '#adventure/session/adventure-session';
import { ActivityWatch } from '#adventure/visit/activity-watch';
import { GameDay } from '#adventure/visit/game-day';
import type { CoopRealmPort } from '#adventure/visit/realm/coop-realm';
import { returnSafely } from '#adventure/visit/safe-return';
import { activityRecordOf } from '#adventure/visit/world-requests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ActivitySummary } from '#adventure/world/state/world-records';
import type { StoredSave } from '#adventure/world/state/world-save';
import { isRecord } from '#shared/text/outside-values';
import { translate } from '#shared/text/translate';

/** Shown during the last save, while the world is paused. */
export const LEAVING = '保存九州进度';

/** The native app authorises all requests itself, so no real account data is needed here. */
const SHELL_ACCOUNT = { accountId: 'shell', accessToken: 'shell' };

/** The open world of a session, with its save. */
export class WorldVisit {
  readonly keeper: SaveKeeper;
  readonly claimer = new RewardClaimer();
  readonly coopPort: CoopRealmPort;
  /** Whether the last save has failed. The player can then leave without saving. */
  isUnsaved = false;
  private readonly day: GameDay;
  private readonly activities = new ActivityWatch();
  /** Whether the player knows that another device has taken over. */
  private isWarned = false;

  private constructor(
    private readonly session: AdventureSession,
    readonly world: WorldPlayerState,
    cloud: CloudSaves | null,
  ) {
    const device = {
      read: () => null,
      // The native app stores a single text, and only for players without a server.
      write: (_key: string, save: unknown) => {
        if (!cloud) session.pendingSave = JSON.stringify(save);
      },
    };
    const onFailure = (isBlocked: boolean) =>
      session.say(isBlocked ? '其他设备已更新进度，请重新进入' : '存档未确认，请稍后重试');
    this.day = new GameDay(world, cloud !== null);
    this.keeper = new SaveKeeper({
      world,
      device,
      cloud,
      isClaiming: () => this.claimer.pending,
      onFailure,
      // The player may be leaving already.
      loadAgain: () => (session.busy ? onFailure(true) : session.loadWorldAgain()),
    });
    const { name, account } = session;
    this.coopPort = {
      name,
      get heroId() {
        return world.player.heroId;
      },
      read: () => account.worldCoopState(),
      post: (op, body) => account.worldCoop(op, body),
      prepare: () => this.keeper.save(true),
      claim: (receiptId) => this.claim('coop', receiptId),
    };
  }

  /** Rejects if the progress cannot be read, so that it is not overwritten by a new save. */
  static async begin(session: AdventureSession, shellSave: string): Promise<WorldVisit> {
    const { hero: heroId, name: playerName, account, online } = session;
    const cloud = online ? new CloudSaves<SaveAccount>({ ...account, ...SHELL_ACCOUNT }, 'shell') : null;
    const save = cloud
      ? await cloud.load({ read: () => null, write() {} }, { heroId, playerName })
      : parseSave(shellSave);
    const world = new WorldPlayerState({ heroId, playerName, save, now: Date.now });
    if (world.player.heroId !== heroId && !world.switchHero(heroId)) throw new Error('无法切换角色');
    returnSafely(world);
    return new WorldVisit(session, world, cloud);
  }

  get isBlocked(): boolean {
    return this.keeper.writer.blocked;
  }

  /** Called in every frame. */
  step(dtSec: number): void {
    if (this.session.exit) return;
    this.day.step(dtSec);
    if (!this.session.busy) this.keeper.step(dtSec);
    this.followRealm();
    if (this.isBlocked && !this.isWarned) {
      // Nothing is saved any more, which a mere notice would not make clear.
      this.isWarned = true;
      this.session.open('leave');
    }
    const { session } = this;
    const ended = this.activities.step(this.world, session.elapsed >= session.noticeUntil);
    if (ended === 'stopped') session.say('上一场奇遇已中止，没有奖励');
    else if (ended) this.reportActivity(ended);
  }

  private followRealm(): void {
    const { session, coopPort } = this;
    const { online, panel, realm } = session;
    if (!online) return;
    const news = realm.follow(coopPort, panel === 'team');
    if (news) session.say(news);
  }

  async claim(kind: RewardKind, id: string): Promise<boolean> {
    const { session, world, keeper, claimer } = this;
    if (claimer.pending || session.busy) return false;
    if (this.isBlocked) {
      session.open('leave');
      return false;
    }
    if (world.activeQuestDrill) {
      session.say('结束复练后方可领奖');
      return false;
    }
    const day = world.dailyKey;
    try {
      const isGranted = await claimer.claim(
        world,
        { kind, id },
        {
          writer: keeper.writer,
          save: () => keeper.save(true, true),
          post: session.online ? (claim) => session.account.worldReward(claim) : undefined,
        },
      );
      session.say(isGranted ? '奖励已到账' : '尚未满足领取条件');
      return isGranted;
    } catch {
      if (this.isBlocked) session.say('云端进度已更新，请重新进入');
      else if (hasExpired(kind, day, world.dailyKey)) session.say('新的一天已开始，昨日悬赏已过期');
      else session.say('奖励未确认，请重试');
      return false;
    }
  }

  /** Ends the adventure once the world is stored. */
  async leave(): Promise<void> {
    const { session, keeper, claimer } = this;
    if (session.busy || claimer.pending) {
      session.say('正在确认进度，请稍候');
      return;
    }
    session.busy = LEAVING;
    this.isUnsaved = !(await keeper.save());
    session.busy = '';
    if (this.isUnsaved) session.open('leave');
    else session.exit = true;
  }

  /** Leaves without saving. The progress since the last save is lost. */
  abandon(): void {
    this.session.exit = true;
  }

  private reportActivity(summary: ActivitySummary): void {
    const { session, keeper, world } = this;
    const { nameZh, rank, score } = summary;
    // The name contains the same separator.
    session.say(`${translate(nameZh)} · ${rank} · ${score} 分`);
    void keeper.save();
    if (!session.online) return;
    const record = activityRecordOf(summary, world.player);
    session.account.worldRecordActivity(record).catch(() => session.say('奇遇成绩同步失败'));
  }
}

function parseSave(text: string): StoredSave | null {
  if (!text) return null;
  const save: unknown = JSON.parse(text);
  if (!isRecord(save)) throw new TypeError('无法读取存档');
  return save;
}
