import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import { readCount, readText } from '#adventure/common/stored-values';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { settleClaim } from '#adventure/save/reward-claimer';
import { savedAt } from '#adventure/save/save-marks';
import { CONFLICT, isVersionConflict } from '#adventure/save/save-revision-writer';
import { dropUnsent, keepUnsent, peekUnsent, type UnsentSave } from '#adventure/save/unsent-save';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { joinRosters, type StoredSave, type WorldSave } from '#adventure/world/state/world-save';
import type { MethodsOf } from '#shared/account-api/operation';
import type { ROSTER_OPERATIONS } from '#shared/account-api/stages';
import type { OpenTrades, WORLD_OPERATIONS } from '#shared/account-api/world';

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
    await this.sendUnsent(device);
    const [{ character }, { roster, revision = 0 }] = await Promise.all([
      this.use().worldCharacter(),
      this.use().worldRoster(),
    ]);
    // Another device wrote between the two reads.
    if (character && readCount(character.revision) !== revision) throw new Error(CONFLICT);
    this.revision = revision;
    if (character) return { ...character, roster: joinRosters(roster, character.roster) };
    this.isFirstVisit = true;
    if (Object.keys(roster).length === 0) return null;
    const world = new WorldPlayerState({ heroId: resolveKnownHeroId(heroId), playerName, now: Date.now });
    const fresh = world.serialize();
    return { ...fresh, roster: { ...fresh.roster, ...roster } };
  }

  /**
   * Sends changes that an earlier visit could not save. After that, the server refuses what that visit sent before.
   * Rejects if the changes may still be missing.
   */
  async sendUnsent(device: DeviceRecords): Promise<void> {
    const account = this.use();
    await this.settleUnsent(device);
    const { revision = 0, mark, afterMark, save } = peekUnsent(device, this.accountId);
    if (save?.version !== 3) return;
    const send = (data: WorldSave) => account.worldSave(data, revision, { mark, late: { afterMark } });
    try {
      await send(save).catch((error) => {
        if (!isInvalid(error)) throw error;
        // It is damaged, or of an older version. Its time stays, so that the server knows it again.
        return send(new WorldPlayerState({ save, now: () => savedAt(save) }).serialize());
      });
      dropUnsent(device, this.accountId, mark);
    } catch (error) {
      if (!isVersionConflict(error) && !isInvalid(error)) throw error;
      // The device keeps it until a visit begins, so that the player is told even if this one doesn't.
      this.isOvertaken = true;
    }
  }

  async write({
    save,
    revision: expected,
    mark,
  }: UnsentSave): Promise<OpenTrades & { revision: number; day?: string }> {
    const { revision, character, trades = [] } = await this.use().worldSave(save, expected, { mark });
    return { revision, trades, day: readText(character?.dailyKey, '') || undefined };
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
    const { mark, claim, save } = peekUnsent(device, this.accountId);
    if (!claim || !save) return;
    const account = this.use();
    const world = new WorldPlayerState({ save, now: Date.now });
    const granted = await settleClaim(world, claim, (again) => account.worldReward(again)).catch((error) => {
      // Another device has saved since, so the unsent save is outdated.
      if (!isVersionConflict(error)) throw error;
    });
    // Another visit may have begun meanwhile.
    if (peekUnsent(device, this.accountId).mark !== mark) return;
    const revision = granted ?? claim.expectedRevision;
    // Without the mark: its visit may still be running, but lacks the reward.
    keepUnsent(device, this.accountId, { revision, save: world.serialize() });
  }
}

function isInvalid(error: unknown): boolean {
  return Object(error).errorName === 'VALIDATION_FAILED';
}
