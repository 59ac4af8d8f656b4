import type { KnownHero } from '#shared/transport/battle-transport';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireEventRecord } from '#shared/wire/event-record';
import { WireEventType } from '#shared/wire/wire-enums';

interface Deed {
  tick: number;
  heroId: number;
  of: 'kills' | 'deaths' | 'assists';
}

/**
 * Kills and assists are reported even of heroes who are not visible. They keep the scoreboard correct until the
 * next frame with such a hero.
 */
export class HeroDeeds {
  private deeds: Deed[] = [];
  private known: readonly KnownHero[] = [];

  /** What has happened before the player joined, or while the connection was lost. */
  learn(heroes: readonly KnownHero[]): void {
    this.known = heroes;
  }

  note({ tick, event }: WireEventRecord): void {
    if (event.type === WireEventType.Kill) this.noteKill(tick, event.killerId, event.victimId);
    else if (event.type === WireEventType.Assist) {
      for (const heroId of event.assistIds) this.deeds.push({ tick, heroId, of: 'assists' });
    }
  }

  noteKill(tick: number, killerId: number, victimId: number): void {
    this.deeds.push({ tick, heroId: victimId, of: 'deaths' }, { tick, heroId: killerId, of: 'kills' });
  }

  /** Adds to the score of a hero what it has done since the tick of the last frame that showed it. */
  addTo(hero: InterpolatedUnit, seenTick: number): void {
    const known = this.known.find(({ entityId, tick }) => entityId === hero.id && tick > seenTick);
    if (known) Object.assign(hero, known.shown);
    const sinceTick = known?.tick ?? seenTick;
    for (const { tick, heroId, of } of this.deeds) if (heroId === hero.id && tick > sinceTick) hero[of]++;
  }

  clear(): void {
    this.deeds = [];
    this.known = [];
  }
}
