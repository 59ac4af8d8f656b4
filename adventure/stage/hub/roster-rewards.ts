import { type DeviceRecords, readLocalSave, writeLocalSave } from '#adventure/save/local-world-save';
import { SaveRevisionWriter } from '#adventure/save/save-revision-writer';
import type { StageServices } from '#adventure/stage/hub/hub-services';
import { migrateStoredCharacter } from '#adventure/world/characters/character-repair';
import {
  levelExpSpan,
  levelStartExp,
  type WorldCharacter,
} from '#adventure/world/characters/world-character';
import { readRecord } from '#adventure/world/stored-values';

export interface StageWin {
  heroId: string;
  floor: number;
  stars: number;
  stones: number;
}

/** Heroes by id. Only the winner's entry is ever read: all others go back as they came. */
type Roster = Record<string, unknown>;

/** A won stage makes its hero richer and stronger in the open world. */
export class RosterRewards {
  private roster: Roster = {};
  private writer: SaveRevisionWriter | undefined;
  private readonly accountIdAtOpening;

  constructor(private readonly services: StageServices) {
    this.accountIdAtOpening = services.account.accountId;
  }

  async readFromServer(): Promise<void> {
    const { roster, revision = 0 } = await this.services.account.worldRoster();
    if (!this.isSameAccount) return;
    this.writer = new SaveRevisionWriter(revision);
    this.roster = roster;
  }

  payOnDevice(win: StageWin): void {
    const { device } = this.services;
    const roster = loadLocalRoster(device);
    const winner = rewarded(roster, win);
    saveLocalRoster(device, { ...roster, [win.heroId]: winner }, winner);
  }

  /** Rejects when the roster could not be written. */
  async payOnServer(win: StageWin): Promise<void> {
    if (!this.writer) throw new Error('名册未加载');
    const { account } = this.services;
    let sent = this.roster;
    const send = async (expectedRevision: number) => {
      if (!this.isSameAccount) throw new Error('账号已切换');
      sent = { ...this.roster, [win.heroId]: rewarded(this.roster, win) };
      const reply = await account.worldSaveRoster(sent, win.heroId, expectedRevision);
      this.roster = sent;
      return reply;
    };
    await this.writer.write(send, async () => {
      const { roster, revision } = await account.worldRoster();
      if (JSON.stringify(roster) !== JSON.stringify(sent)) return undefined;
      this.roster = roster;
      return revision;
    });
  }

  private get isSameAccount(): boolean {
    return this.services.account.accountId === this.accountIdAtOpening;
  }
}

function rewarded(roster: Roster, { heroId, floor, stars, stones }: StageWin): WorldCharacter {
  const { character } = migrateStoredCharacter(roster[heroId], heroId);
  character.gold += Math.max(240, Math.round(stones));
  character.stageStars += stars;
  character.exp += Math.max(220, Math.round(180 + 55 * floor + 80 * stars));
  while (levelExpSpan(character.level) > 0 && character.exp >= levelStartExp(character.level + 1))
    character.level += 1;
  // Of two copies of a hero the open world takes the later.
  character.updatedAt = Date.now();
  return character;
}

function loadLocalRoster(device: DeviceRecords): Roster {
  return { ...readRecord(readLocalSave(device)?.roster) };
}

/** A save keeps its active hero: the quests beside the roster are that hero's. */
function saveLocalRoster(device: DeviceRecords, roster: Roster, { heroId, level }: WorldCharacter): void {
  writeLocalSave(device, {
    heroId,
    cultivationLevel: level,
    spiritStones: 0,
    ...readLocalSave(device),
    version: 3,
    roster,
  });
}
