import type { DeathRecapEntry } from '#shared/view/hud-snapshot';
import { WireDamageType } from '#shared/wire/wire-enums';

const WINDOW_SEC = 15;
const SHOWN_SOURCES = 4;

interface TakenHit extends Pick<DeathRecapEntry, 'sourceId' | 'sourceName' | 'heroId'> {
  timeSec: number;
  damageType: number;
  amount: number;
}

/**
 * The damage that the player's hero took in the seconds before the last hit. After death nothing is added, so
 * the log shows what led to it.
 */
export class DeathLog {
  /** Who got the kill, or else what struck last, such as the ring. */
  slayerName = '';
  private readonly hits: TakenHit[] = [];

  add(hit: TakenHit): void {
    this.slayerName = hit.sourceName;
    this.hits.push(hit);
    while (hit.timeSec - this.hits[0]!.timeSec > WINDOW_SEC) this.hits.shift();
  }

  clear(): void {
    this.hits.length = 0;
  }

  buildDeathRecap(): DeathRecapEntry[] {
    const entries = new Map<number, DeathRecapEntry>();
    for (const { sourceId, sourceName, heroId, damageType, amount } of this.hits) {
      const entry = entries.get(sourceId) ?? {
        sourceId,
        sourceName,
        heroId,
        physical: 0,
        magical: 0,
        trueDmg: 0,
        total: 0,
      };
      entries.set(sourceId, entry);
      if (damageType === WireDamageType.Magic) entry.magical += amount;
      else if (damageType === WireDamageType.True) entry.trueDmg += amount;
      else entry.physical += amount;
      entry.total += amount;
    }
    return [...entries.values()].sort((a, b) => b.total - a.total).slice(0, SHOWN_SOURCES);
  }
}
