import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { GameClient } from '#client/game-client/game-client';
import { CampWatch } from '#client/game-client/watch/camp-watch';
import { CreatureFalls } from '#client/game-client/watch/creature-falls';
import { HealNumbers } from '#client/game-client/watch/heal-numbers';
import { OwnHeroSounds } from '#client/game-client/watch/own-hero-sounds';
import { ScannerSweeps } from '#client/game-client/watch/scanner-sweeps';
import { ShopWatch } from '#client/game-client/watch/shop-watch';
import { StatusTransitions } from '#client/game-client/watch/status-transitions';
import { StructureWatch } from '#client/game-client/watch/structure-watch';
import { ThreatRings } from '#client/game-client/watch/threat-rings';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

const DASH_TRAIL_SEC = 0.04;

/**
 * Detects everything not reported by events by comparing two frames, and displays it: sweeps, regeneration,
 * falling minions and monsters, starting and ending effects, threatening turrets, camps' areas, and purchases.
 */
export class WorldWatch {
  readonly scanners: ScannerSweeps;
  readonly heals: HealNumbers;
  readonly falls: CreatureFalls;
  private readonly statuses: StatusTransitions;
  private readonly ownHero: OwnHeroSounds;
  private readonly structures: StructureWatch;
  private readonly threats: ThreatRings;
  private readonly camps: CampWatch;
  private readonly shop: ShopWatch;
  private dashTrailAccSec = 0;
  /** The newest frame that has been compared with the one before it. */
  private comparedTick = 0;

  constructor(private readonly client: GameClient) {
    this.scanners = new ScannerSweeps(client);
    this.heals = new HealNumbers(client);
    this.falls = new CreatureFalls(client);
    this.statuses = new StatusTransitions(client);
    this.ownHero = new OwnHeroSounds(client);
    this.structures = new StructureWatch(client);
    this.threats = new ThreatRings(client);
    this.camps = new CampWatch(client);
    this.shop = new ShopWatch(client);
  }

  /** Called every frame, before the effects process the areas. */
  sync(units: readonly InterpolatedUnit[], dtSec: number): void {
    const { platform, session } = this.client;
    const nowMs = platform.now();
    this.scanners.syncActiveScanners(session.getZones(), units, nowMs);
    // When frames arrive late, the picture goes back a little. What it shows again is not new.
    if (dtSec > 0 && session.shownTick >= this.comparedTick) {
      this.comparedTick = session.shownTick;
      this.heals.syncUnitHealVisuals(units, dtSec);
      this.statuses.sync(units, nowMs);
      this.ownHero.sync(nowMs);
    }
    // Effects do not fade during a pause, so new ones would pile up.
    const effectSec = dtSec * Math.min(1, session.pace);
    this.falls.sync(dtSec * session.pace);
    this.structures.sync(units, effectSec);
    this.threats.sync(units);
    this.trailDashes(units, effectSec);
    this.camps.syncCampLeashIndicators(units, dtSec);
    if (!session.isInInstantReplay()) this.shop.syncLocalShopFeedback(session.getSelfHeroHudDetail(), nowMs);
  }

  /** Called when the next frame does not continue from the last one, for example after a jump in a replay. */
  reset(): void {
    this.comparedTick = 0;
    this.shop.reset();
    this.skipAhead();
  }

  /** Called when the player has missed a part of the match. What a bot has bought meanwhile is still told. */
  skipAhead(): void {
    const { scanners, heals, falls, statuses, ownHero, camps } = this;
    for (const watch of [scanners, heals, falls, statuses, ownHero, camps]) watch.reset();
  }

  private trailDashes(units: readonly InterpolatedUnit[], dtSec: number): void {
    this.dashTrailAccSec += dtSec;
    if (this.dashTrailAccSec < DASH_TRAIL_SEC) return;
    this.dashTrailAccSec = 0;
    for (const { kind, alive, visible, animState, x, y, facing, heroId } of units) {
      if (animState === AnimState.Dash && kind === 'hero' && alive && visible)
        this.client.vfx.spawnDashTrail(x, y, getHeroVfxProfile(heroId).color, facing);
    }
  }
}
