import type { PveTelegraph } from '#adventure/common/pve-records';
import type {
  AreaKey,
  WorldBossHit,
  WorldBossResolve,
  WorldBossTelegraph,
} from '#adventure/visit/world-messages';
import { isRegionId } from '#adventure/world/catalog/region-records';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';

export interface BossImpact {
  warning: PveTelegraph;
  /** Set if the attack hit this player. */
  ownHit?: WorldBossHit;
  /** Whether this player dodged at the last moment. */
  isPerfectDodge: boolean;
}

const CONE_ANGLE = 0.6 * Math.PI;

/** The ground warnings of the server's bosses, from a welcome to the loss of the connection. */
export class BossWarnings {
  readonly live = new Map<string, PveTelegraph>();

  /** Adds a warning of the player's area. It replaces one of the same cast. */
  take(cast: WorldBossTelegraph, area: AreaKey): void {
    if (isOfArea(cast, area)) this.live.set(cast.castId, warningOf(cast));
  }

  /** Ends a warning. Returns nothing if it was cancelled or is unknown. */
  resolve(cast: WorldBossResolve, area: AreaKey, selfId: string | null): BossImpact | undefined {
    const warning = this.live.get(cast.castId);
    if (warning?.sourceId !== cast.sourceId || !isOfArea(cast, area)) return undefined;
    this.live.delete(cast.castId);
    if (cast.cancelled || !cast.hits) return undefined;
    const ownHit = cast.hits.find(({ targetId }) => targetId === selfId);
    return { warning, ownHit, isPerfectDodge: !ownHit && cast.perfectDodge };
  }

  step(dt: number): void {
    for (const warning of this.live.values())
      warning.elapsed = Math.min(warning.duration, warning.elapsed + dt);
  }
}

export function isOfArea(a: AreaKey, b: AreaKey): boolean {
  return a.regionId === b.regionId && a.channelId === b.channelId;
}

/** For display only: hits and damage are calculated by the server. */
function warningOf(cast: WorldBossTelegraph): PveTelegraph {
  const { castId, sourceId, regionId, shape, x, z, dirX, dirZ, radius, duration, color } = cast;
  return {
    sourceId,
    shape,
    x,
    z,
    dirX,
    dirZ,
    radius,
    duration,
    color,
    id: castId,
    fromPlayer: false,
    y: isRegionId(regionId) ? sampleRegionHeight(regionId, x, z) : 0,
    length: 2 * radius,
    angleRad: CONE_ANGLE,
    elapsed: 0,
    damage: 0,
    cc: 'none',
    ccDuration: 0,
  };
}
