import { whenSaved } from '#adventure/open-world/saving/save-keeper';
import { markOf, newerOfStored } from '#adventure/open-world/saving/unsent-save';
import type { WorldAccount } from '#adventure/open-world/world-services';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { resolveKnownHeroId } from '#adventure/stage/catalog/known-heroes';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { joinRosters, type StoredSave, type WorldSave } from '#adventure/world/state/world-save';
import { readCount, readText } from '#adventure/world/stored-values';

interface Newcomer {
  heroId: string;
  playerName: string;
}

/** One account's stored world. It answers nobody once another account has signed in. */
export class CloudSaves {
  /** Of the record that was read. */
  revision = 0;

  constructor(
    private readonly account: WorldAccount,
    readonly accountId: string,
  ) {}

  /** The save to begin from, or null for a player new to the world. Rejects rather than guess. */
  async load(device: DeviceRecords, { heroId, playerName }: Newcomer): Promise<StoredSave | null> {
    await whenSaved();
    const [{ character }, { roster, revision = 0 }] = await Promise.all([
      this.account.worldCharacter(),
      this.account.worldRoster(),
    ]);
    // Another device wrote between the two reads.
    if (character && readCount(character.revision) !== revision) throw new Error(CONFLICT);
    this.revision = revision;
    if (character) {
      const save = newerOfStored(device, this.accountId, character, revision);
      return { ...save, roster: joinRosters(roster, save.roster) };
    }
    if (Object.keys(roster).length === 0) return null;
    const fresh = new WorldPlayerState({ heroId: resolveKnownHeroId(heroId), playerName, now: Date.now });
    return { ...fresh.serialize(), roster };
  }

  async write(data: WorldSave, expectedRevision: number): Promise<{ revision: number; day?: string }> {
    const { revision, character } = await this.use().worldSave(data, expectedRevision);
    return { revision, day: readText(character?.dailyKey, '') || undefined };
  }

  /** The stored record's revision, if it is the save with this mark. */
  async findRevisionOf(mark: string): Promise<number | undefined> {
    const { character } = await this.use().worldCharacter();
    return character && markOf(character) === mark ? readCount(character.revision) : undefined;
  }

  /** The account's operations, for as long as it is the one that was loaded. */
  use(): WorldAccount {
    const { accountId, accessToken } = this.account;
    if (accountId !== this.accountId || !accessToken) throw new Error(CONFLICT);
    return this.account;
  }
}

const CONFLICT = 'VERSION_CONFLICT';
