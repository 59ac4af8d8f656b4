import type { GameClient } from '#client/game-client/game-client';
import { isWithin } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

/** A hero that appears before this time has only arrived, not respawned. */
const ARRIVAL_SEC = 5;
const HOME_RADIUS = 1350;
const RUSTLE = { pauseMs: 900, gain: 0.52 };

/**
 * Sounds for players about their own hero: when it respawns, returns to the fountain, enters a bush, or lands
 * the last hit on a minion or monster.
 */
export class OwnHeroSounds {
  private wasDead = false;
  private wasRecalling = false;
  private wasInBush = false;
  private lastHits = Infinity;
  private lastBushRustleMs = -Infinity;

  constructor(private readonly client: GameClient) {}

  sync(nowMs: number): void {
    const { audio, session } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    if (!hero) return;
    const isDead = this.client.isLocalHeroDead();
    const isRecalling = hero.animState === AnimState.Recall;
    const isInBush = hero.alive && hero.inBush;
    if (this.wasDead && !isDead && session.getMatchTimeSec() > ARRIVAL_SEC) {
      audio.playSfx('respawn');
      audio.playHeroVo(hero.heroId ?? '', 'spawn', true);
    }
    if (this.wasRecalling && !isRecalling && hero.alive && this.isHome(hero))
      audio.playSfx('recall_complete');
    if (isInBush && !this.wasInBush && nowMs - this.lastBushRustleMs >= RUSTLE.pauseMs) {
      this.lastBushRustleMs = nowMs;
      audio.playSfx('bush_enter', hero, RUSTLE.gain);
    }
    if (hero.cs > this.lastHits) audio.playSfx('gold_lasthit');
    this.wasDead = isDead;
    this.wasRecalling = isRecalling;
    this.wasInBush = isInBush;
    this.lastHits = hero.cs;
  }

  reset(): void {
    this.wasDead = this.wasRecalling = false;
    this.lastHits = Infinity;
  }

  private isHome(hero: InterpolatedUnit): boolean {
    return (
      hero.team !== 'neutral' && isWithin(hero, this.client.mapScene.riftMap.fountain[hero.team], HOME_RADIUS)
    );
  }
}
