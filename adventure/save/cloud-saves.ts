import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import { readCount, readText } from '#adventure/common/stored-values';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { settleClaim } from '#adventure/save/reward-claimer';
import { CONFLICT, isVersionConflict, type SentWrite } from '#adventure/save/save-revision-writer';
import { holdsOtherSave, keepUnsent, markOf, peekUnsent } from '#adventure/save/unsent-save';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { joinRosters, type StoredSave, type WorldSave } from '#adventure/world/state/world-save';
import type { MethodsOf } from '#shared/account-api/operation';
import type { ROSTER_OPERATIONS } from '#shared/account-api/stages';
import type { OpenTrades, WORLD_OPERATIONS } from '#shared/account-api/world';
import { fieldsOf } from '#shared/text/outside-values';

/** The parts of the account client used to store a world. */
export type SaveAccount = MethodsOf<
  Pick<typeof WORLD_OPERATIONS, 'worldCharacter' | 'worldSave' | 'worldReward'> & typeof ROSTER_OPERATIONS
> & {
  /** Only set while the player is signed in. */
  readonly accessToken: string | null | undefined;
  readonly accountId: string | null | undefined;
};

interface Newcomer {
  heroId: string;
  playerName: string;
}

/** One account's stored world. Refuses all requests after another account has signed in. */
export class CloudSaves<Account extends SaveAccount = SaveAccount> {
  /** Revision of the record that was read. */
  revision = 0;
  /** An earlier visit's save that may still arrive. */
  lateSave: SentWrite | undefined;
  /** The mark of the unsent save from which the player goes on. Although it was given up, it may still arrive. */
  unsentMark: string | undefined;
  /** Whether another device has saved more recent progress, so that unsent changes of this one were lost. */
  isOvertaken = false;
  /** Whether the account has no world yet. It may have heroes already, who have won trials. */
  isFirstVisit = false;

  constructor(
    private readonly account: Account,
    readonly accountId: string,
  ) {}

  /** Returns the save to continue from, or null for a new player. Rejects if that cannot be determined. */
  async load(device: DeviceRecords, { heroId, playerName }: Newcomer): Promise<StoredSave | null> {
    const { stored, unsent } = await this.readBoth(device);
    const { character, roster, revision } = stored;
    this.revision = revision;
    if (unsent) {
      const { afterMark, save } = peekUnsent(device, this.accountId);
      this.unsentMark = save && markOf(save);
      const hasArrived = character !== null && afterMark === markOf(character);
      this.lateSave = afterMark && !hasArrived ? this.sentSave(afterMark) : undefined;
      return { ...unsent, revision };
    }
    this.isOvertaken = holdsOtherSave(device, this.accountId, character);
    keepUnsent(device, this.accountId, null);
    if (character) return { ...character, roster: joinRosters(roster, character.roster) };
    this.isFirstVisit = true;
    if (Object.keys(roster).length === 0) return null;
    const world = new WorldPlayerState({ heroId: resolveKnownHeroId(heroId), playerName, now: Date.now });
    const fresh = world.serialize();
    return { ...fresh, roster: { ...fresh.roster, ...roster } };
  }

  /** Sends changes that an earlier visit could not save. Rejects if they may still be missing. */
  async sendUnsent(device: DeviceRecords): Promise<void> {
    const { stored, unsent } = await this.readBoth(device);
    if (unsent) await this.write(unsent, stored.revision);
    // An unsent save overtaken by another device is kept, so that the next visit can inform the player.
    else if (holdsOtherSave(device, this.accountId, stored.character)) return;
    keepUnsent(device, this.accountId, null);
  }

  async write(
    data: WorldSave,
    expectedRevision: number,
  ): Promise<OpenTrades & { revision: number; day?: string }> {
    const { revision, character, trades = [] } = await this.use().worldSave(data, expectedRevision);
    return { revision, trades, day: readText(character?.dailyKey, '') || undefined };
  }

  async findRevision(): Promise<number> {
    return (await this.use().worldRoster()).revision ?? 0;
  }

  /** The mark may be set when the save is sent. */
  sentSave(mark?: string): SentWrite {
    const sent: SentWrite = {
      mark,
      readBack: async () => {
        const { character } = await this.use().worldCharacter();
        return character && markOf(character) === sent.mark ? readCount(character.revision) : undefined;
      },
    };
    return sent;
  }

  /** Returns the account client, or throws if another account has signed in. */
  use(): Account {
    const { accountId, accessToken } = this.account;
    if (accountId !== this.accountId || !accessToken) throw new Error(CONFLICT);
    return this.account;
  }

  /**
   * If a claim had no reply yet when the page was closed, the server may be one revision ahead of the unsent save,
   * which lacks the reward.
   */
  private async settleUnsent(device: DeviceRecords): Promise<void> {
    const { claim, save } = peekUnsent(device, this.accountId);
    if (!claim || !save) return;
    const account = this.use();
    const world = new WorldPlayerState({ save, now: Date.now });
    const granted = await settleClaim(world, claim, (again) => account.worldReward(again)).catch((error) => {
      // Another device has saved since, so the unsent save is outdated.
      if (!isVersionConflict(error)) throw error;
    });
    const revision = granted ?? claim.expectedRevision;
    keepUnsent(device, this.accountId, { revision, save: world.serialize() });
  }

  /** Returns the stored world and the unsent save that continues it. */
  private async readBoth(device: DeviceRecords) {
    await this.settleUnsent(device);
    const stored = await this.readStored();
    const unsent = readUnsent(device, this.accountId, stored);
    // With more than its own last save stored since, heroes who were played here may have won trials elsewhere.
    const lastRevision = unsent ? stored.revision - 1 : stored.revision;
    if (!(await this.sendLate(device, lastRevision))) return { stored, unsent };
    keepUnsent(device, this.accountId, null);
    return { stored: await this.readStored(), unsent: null };
  }

  /** If the stored heroes have only won trials since, the server adds the rewards to the unsent save. */
  private async sendLate(device: DeviceRecords, storedRevision: number): Promise<boolean> {
    const { revision = 0, afterMark, save } = peekUnsent(device, this.accountId);
    if (save?.version !== 3 || revision >= storedRevision) return false;
    const account = this.use();
    try {
      await account.worldSave(save, revision, { afterMark });
      return true;
    } catch (error) {
      if (isVersionConflict(error) || Object(error).errorName === 'VALIDATION_FAILED') return false;
      throw error;
    }
  }

  private async readStored() {
    const [{ character }, { roster, revision = 0 }] = await Promise.all([
      this.use().worldCharacter(),
      this.use().worldRoster(),
    ]);
    // Another device wrote between the two reads.
    if (character && readCount(character.revision) !== revision) throw new Error(CONFLICT);
    return { character, roster, revision };
  }
}

/** Returns the unsent save with all stored heroes, or null if the server has stored another one since. */
function readUnsent(
  device: DeviceRecords,
  accountId: string,
  stored: { character: StoredSave | null; roster: Record<string, unknown>; revision: number },
): WorldSave | null {
  const { character, roster, revision } = stored;
  const unsent = peekUnsent(device, accountId);
  const save = fieldsOf(unsent.save);
  const isNext = unsent.revision === revision;
  const isAfterMark =
    character !== null && unsent.afterMark !== undefined && unsent.afterMark === markOf(character);
  if (save.version !== 3 || !(isNext || isAfterMark)) return null;
  // Clocks differ, so times only count if another device has changed heroes since.
  const isAlone = isNext || unsent.revision === revision - 1;
  const heroes = isAlone ? { ...roster, ...fieldsOf(save.roster) } : joinRosters(roster, save.roster);
  return { ...(save as unknown as WorldSave), roster: heroes as WorldSave['roster'] };
}
