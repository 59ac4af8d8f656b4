import type { CloudSaves } from '#adventure/save/cloud-saves';
import { type DeviceRecords, peekLocalSave, writeLocalSave } from '#adventure/save/local-world-save';
import { SaveRevisionWriter } from '#adventure/save/save-revision-writer';
import { keepUnsent, markOf, peekUnsent } from '#adventure/save/unsent-save';
import { takeTrades } from '#adventure/world/state/progress/auction-trades';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { joinRosters } from '#adventure/world/state/world-save';

export interface SaveKeeperSetup {
  world: WorldPlayerState;
  device: DeviceRecords;
  /** Absent for players without an account. */
  cloud?: CloudSaves | null;
  /** While a reward is being claimed, only forced saves are made. */
  isClaiming(): boolean;
  onFailure(isBlocked: boolean): void;
  /**
   * Called instead if the very first save is refused, because another device has saved since the world was
   * loaded.
   */
  loadAgain(): void;
}

const AUTOSAVE_SEC = 20;

let latest: SaveKeeper | undefined;

/** The one that has last saved to the server. Its visit may have ended before the save did. */
export function latestKeeper(): SaveKeeper | undefined {
  return latest;
}

/** All saving of the running world, on the device or on the server, goes through this class. */
export class SaveKeeper {
  readonly writer: SaveRevisionWriter;
  /** Settled when nothing is being sent any more. */
  lastSave: Promise<unknown> = Promise.resolve();
  /** The first save is due at once: only its reply tells whether the stored bounties are of an earlier day. */
  private waitedSec = AUTOSAVE_SEC;
  /**
   * A save waiting for its turn. It stores the world as it is then, so further requests need no save of
   * their own.
   */
  private queued: Promise<boolean> | undefined;
  /** The mark of the save on the device that this visit has read or written. */
  private deviceMark: string | undefined;
  private isFirstSave = true;

  constructor(private readonly setup: SaveKeeperSetup) {
    this.writer = new SaveRevisionWriter(setup.cloud?.revision ?? 0);
    this.deviceMark = this.markOnDevice();
  }

  /** Called in every frame. */
  step(dtSec: number): void {
    this.waitedSec += dtSec;
    if (this.waitedSec >= AUTOSAVE_SEC) void this.save();
  }

  /**
   * Returns whether the world has been saved. `force` also saves during a claim; `strict` rejects instead
   * of returning false.
   */
  async save(force = false, strict = false): Promise<boolean> {
    const { setup, writer } = this;
    const isWanted = !writer.blocked && (force || !setup.isClaiming());
    const isStored = isWanted && (setup.cloud ? await this.queue(setup.cloud) : this.saveOnDevice());
    if (strict && !isStored) throw new Error('存档未确认，请稍后重试');
    return isStored;
  }

  /**
   * Used when the page may be closed: data that cannot reach the server in time is stored on the device.
   */
  saveAtOnce(): void {
    const { cloud } = this.setup;
    if (cloud && !this.writer.blocked) this.keepOnDevice(cloud);
    void this.save(true);
  }

  private keepOnDevice({ accountId }: CloudSaves): void {
    const { device, world } = this.setup;
    const { revision, unconfirmed } = this.writer;
    keepUnsent(device, accountId, {
      revision,
      afterMark: unconfirmed?.mark,
      claim: unconfirmed?.claim,
      save: world.serialize(),
    });
  }

  /**
   * Must be awaited before a lost connection to the world server is renewed without the player's doing. If the
   * player has gone on with another device, this one must not displace it.
   */
  async mayReturn(): Promise<boolean> {
    const { cloud, onFailure } = this.setup;
    if (!cloud || this.writer.blocked) return false;
    try {
      await this.writer.check(() => this.findRevision(cloud));
      return true;
    } catch {
      if (this.writer.blocked) onFailure(true);
      return false;
    }
  }

  /**
   * Returns the stored revision. If the other device has only won trials, the next visit goes on from here, or from
   * what a newer tab or visit has left.
   */
  private async findRevision(cloud: CloudSaves): Promise<number> {
    const stored = await cloud.findRevision();
    const { blocked, revision, unconfirmed } = this.writer;
    const isNewest = !blocked && (unconfirmed || !peekUnsent(this.setup.device, cloud.accountId).save);
    if (stored > revision && isNewest) this.keepOnDevice(cloud);
    return stored;
  }

  private saveOnDevice(): boolean {
    const { device, world } = this.setup;
    this.waitedSec = 0;
    const stored = peekLocalSave(device);
    const isOvertaken = stored !== undefined && markOf(stored) !== this.deviceMark;
    if (isOvertaken) this.writer.giveWay();
    else {
      const save = world.serialize();
      const { heroId, roster } = save;
      // In another tab, other heroes may have won stages since. Clocks don't count for the one who is played here.
      const heroes = { ...joinRosters(stored?.roster, roster), [heroId]: roster[heroId] };
      writeLocalSave(device, { ...save, roster: heroes });
      // Read again, because a full device has kept the former save.
      this.deviceMark = this.markOnDevice();
    }
    return this.finish(!isOvertaken);
  }

  private markOnDevice(): string | undefined {
    const save = peekLocalSave(this.setup.device);
    return save && markOf(save);
  }

  private finish(isSaved: boolean): boolean {
    const { isFirstSave, writer, setup } = this;
    this.isFirstSave = false;
    if (isSaved) return true;
    if (isFirstSave && writer.blocked) setup.loadAgain();
    else setup.onFailure(writer.blocked);
    return false;
  }

  private queue(cloud: CloudSaves): Promise<boolean> {
    this.waitedSec = 0;
    // Without a line, it may take hours until the last write is settled and this save is sent.
    if (this.writer.unconfirmed) this.keepOnDevice(cloud);
    this.queued ??= this.send(cloud);
    this.lastSave = this.queued;
    latest = this;
    return this.queued;
  }

  private async send(cloud: CloudSaves): Promise<boolean> {
    const { device, world } = this.setup;
    const sent = cloud.sentSave();
    // An earlier save without a reply may still arrive.
    const afterMark = this.writer.unconfirmed?.mark;
    const write = async (revision: number) => {
      this.queued = undefined;
      const save = world.serialize();
      sent.mark = markOf(save);
      keepUnsent(device, cloud.accountId, { revision, afterMark, save });
      const reply = await cloud.write(save, revision);
      // After giving way, the record is that of the next visit.
      if (!this.writer.blocked) keepUnsent(device, cloud.accountId, null);
      if (reply.day) world.setRewardDay(reply.day);
      takeTrades(world, reply.trades);
      return reply;
    };
    try {
      await this.writer.write(write, sent);
      return this.finish(true);
    } catch {
      this.queued = undefined;
      return this.finish(false);
    }
  }
}
