import { respawnDelaySec } from '#core/combat/respawn-times';
import { getModeRules } from '#core/map/mode-rules';
import { LAST_STAND_FROM_SEC } from '#core/map/royale-ring';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

interface Fall {
  atSec: number;
  /** Time of the respawn; infinite if the hero is out of the match. */
  riseSec: number;
}

/** When a death is reported, the view may still show the hero alive for this long. */
const VIEW_LAG_SEC = 1;

/**
 * Tracks which heroes are alive while they are not visible. All kills are reported to both teams, and the
 * respawn time depends on the hero's level.
 */
export class HeroFalls {
  private falls = new Map<number, Fall>();

  note(heroId: number, level: number, atSec: number, modeId = 'classic_5v5'): void {
    const { isRoyaleMode, maxRespawnSec, maxRespawnMult } = getModeRules(modeId);
    const isOut = isRoyaleMode && atSec >= LAST_STAND_FROM_SEC;
    const delaySec = isOut ? Infinity : respawnDelaySec(level, atSec, maxRespawnSec, maxRespawnMult);
    this.falls.set(heroId, { atSec, riseSec: atSec + delaySec });
  }

  noteAlive(heroId: number, nowSec: number): void {
    const fall = this.falls.get(heroId);
    if (fall && nowSec > fall.atSec + VIEW_LAG_SEC) this.falls.delete(heroId);
  }

  /** A fall is known before the view shows it. */
  isDown(heroId: number, nowSec: number): boolean {
    const fall = this.falls.get(heroId);
    return fall !== undefined && nowSec >= fall.atSec && nowSec < fall.riseSec;
  }

  /**
   * The last known state of a hero, updated by what has happened since. Heroes who have respawned have full
   * health and are at their fountain.
   */
  broughtUpToDate(hero: InterpolatedUnit, home: Readonly<Vec2>, nowSec: number): InterpolatedUnit {
    const fall = this.falls.get(hero.id);
    if (!fall || nowSec < fall.atSec) return hero;
    const restSec = fall.riseSec - nowSec;
    if (restSec > 0) return { ...hero, alive: false, respawnSec: Number.isFinite(restSec) ? restSec : 0 };
    return { ...hero, ...home, hp: hero.maxHp, mp: hero.maxMp, alive: true, respawnSec: 0 };
  }

  copy(): ReadonlyMap<number, Fall> {
    return new Map(this.falls);
  }

  restore(falls: ReadonlyMap<number, Fall>): void {
    this.falls = new Map(falls);
  }

  clear(): void {
    this.falls.clear();
  }
}
