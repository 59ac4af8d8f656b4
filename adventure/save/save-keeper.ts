import type { CloudSaves } from '#adventure/save/cloud-saves';
import { type DeviceRecords, peekLocalSave, writeLocalSave } from '#adventure/save/local-world-save';
import { createMark, createVisitId, markOf } from '#adventure/save/save-marks';
import { CONFLICT, SaveRevisionWriter } from '#adventure/save/save-revision-writer';
import { beginVisit, dropUnsent, keepUnsent, type UnsentSave } from '#adventure/save/unsent-save';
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
  private readonly visitId = createVisitId();
  private turn = 0;
  private readonly isLatestVisit: () => boolean;

  constructor(private readonly setup: SaveKeeperSetup) {
    const { cloud, device } = setup;
    this.writer = new SaveRevisionWriter(cloud?.revision ?? 0);
    this.deviceMark = this.markOnDevice();
    this.isLatestVisit = cloud ? beginVisit(device, cloud.accountId, this.visitId) : () => true;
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
    // The page may be closed before the save is sent, and without a line that may take hours.
    this.keep(cloud);
    this.queued ??= this.send(cloud);
    this.lastSave = this.queued;
    latest = this;
    return this.queued;
  }

  private async send(cloud: CloudSaves): Promise<boolean> {
    const { device, world } = this.setup;
    const write = async () => {
      this.queued = undefined;
      const unsent = this.keep(cloud);
      if (this.writer.blocked) throw new Error(CONFLICT);
      const reply = await cloud.write(unsent);
      dropUnsent(device, cloud.accountId, unsent.mark);
      if (reply.day) world.setRewardDay(reply.day);
      takeTrades(world, reply.trades);
      return reply;
    };
    try {
      await this.writer.write(write);
      return this.finish(true);
    } catch {
      this.queued = undefined;
      // Nothing has happened in this world yet, so the next visit need not report it as lost.
      if (this.isFirstSave && this.writer.blocked && world.simTimeSec === 0)
        dropUnsent(device, cloud.accountId, createMark(this.visitId, this.turn));
      return this.finish(false);
    }
  }

  /** Keeps the world on the device until the server has it. */
  private keep({ accountId }: CloudSaves): UnsentSave {
    const { writer, visitId } = this;
    const unsent: UnsentSave = {
      mark: createMark(visitId, ++this.turn),
      revision: writer.revision,
      claim: writer.unconfirmed?.claim,
      save: this.setup.world.serialize(),
    };
    if (this.isLatestVisit()) keepUnsent(this.setup.device, accountId, unsent);
    else writer.giveWay();
    return unsent;
  }
}
