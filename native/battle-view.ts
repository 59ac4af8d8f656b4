/*
 * Builds the frame that a native app displays from the battle client's data. BattleRun calls
 * buildHostFrame once it has updated the client, and passes in its own state. That method first
 * brings the feed and the standings up to date, then reads them together with the client, the
 * platform and the hero block into one record. Units and shots become rows whose fields are known
 * by position. Numbers are rounded on the way, which keeps the JSON short.
 */
import type { BattleClient } from '#battle/client/battle-client';
import { getFountainBarrierArc } from '#core/map/fountain';
import { buildMapLayout } from '#core/map/map-layouts';
import { gatesOpenSec, getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { FountainBarrierArc } from '#core/model/map-layout';
import { HeroBlock } from '#native/hero-block';
import {
  type HostFrame,
  type HostShotRow,
  type HostStatus,
  type HostUnitRow,
  threeDecimals,
  twoDecimals,
} from '#native/host-frame';
import { MatchFeed } from '#native/match-feed';
import type { HostPlatformShim } from '#native/platform-shim';
import { Standings } from '#native/standings';
import type { BattleStartConfig } from '#native/start-config';
import { UnitVisuals } from '#native/unit-visuals';
import type { ClientProjectile } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The state of the battle that is not included in frames. */
export interface BattleCourse {
  /**
   * BattleRun passes itself as this interface, so its public fields must keep these names.
   */
  readonly status: HostStatus;
  readonly needTokenRefresh: boolean;
  /**
   * Once this is set, BattleRun takes no more actions, but it goes on building frames.
   */
  readonly hasEnded: boolean;
  readonly isInvalid: boolean;
}

/** Converts the battle client's data into what the native apps display. */
export class BattleView {
  /**
   * Public because BattleRun adds the markers of its own pings here and drops those that are
   * refused.
   */
  readonly feed: MatchFeed;
  /**
   * Shared with the feed, so that both work with the same record of how units look.
   */
  private readonly visuals = new UnitVisuals();
  private readonly standings: Standings;
  private readonly heroBlock: HeroBlock;
  private readonly gates: Readonly<Record<PlayTeam, FountainBarrierArc>>;
  private readonly gatesOpenSec: number;

  constructor(
    private readonly client: BattleClient,
    private readonly platform: HostPlatformShim,
    private readonly config: Pick<BattleStartConfig, 'modeId' | 'spectate'>,
  ) {
    const mode = getModeRules(config.modeId);
    const map = buildMapLayout(mode.mapVariant);
    // Computed once, because the map stays the same for the whole battle. A frame then just picks
    // the arc of the hero's team.
    this.gates = { blue: getFountainBarrierArc(map, 'blue'), red: getFountainBarrierArc(map, 'red') };
    this.gatesOpenSec = gatesOpenSec(mode);
    this.feed = new MatchFeed(client, this.visuals);
    // Reads from the feed, so the feed must be created first.
    this.standings = new Standings(client, this.feed, config.spectate);
    this.heroBlock = new HeroBlock(client);
    client.onEvent(this.feed.recordHostFeedEvent);
  }

  /** The order of the fields must match the record. */
  buildHostFrame({ status, needTokenRefresh, hasEnded, isInvalid }: BattleCourse): HostFrame {
    const { client, platform, standings, feed } = this;
    const { modeId, spectate } = this.config;
    // Sampled once for both the standings and the unit rows, so that they describe the same
    // moment.
    const units = client.sampleInterpolatedUnits();
    const detail = client.getSelfHeroHudDetail();
    // While the client has no such data, the empty object lets the defaults of 0 apply.
    const { dragonSec = 0, baronSec = 0 } = client.getObjectiveRespawnSec() ?? {};
    const { blueDragons = 0, redDragons = 0 } = client.getGlobalStats() ?? {};
    const timeSec = client.getMatchTimeSec();
    // Counts down and then stays at 0. If the gates opened at 90 seconds, a match time of 87.25
    // would give 2.75. The gate is included in the frame while this is above 0 and there is a
    // hero.
    const barrier = twoDecimals(Math.max(0, this.gatesOpenSec - timeSec));
    const connection = client.getNetworkQuality();
    // This and the refresh must come before the record, which reads kills, towers, pings and
    // effects from them.
    feed.prune();
    standings.refresh(units, hasEnded);
    return {
      id: spectate ? standings.followedHeroId : client.getLocalHeroId(),
      modeId,
      spectate,
      blueKills: standings.kills.blue,
      redKills: standings.kills.red,
      blueTowers: standings.towers.blue,
      redTowers: standings.towers.red,
      // Events do not include what happened before a player rejoined.
      blueDragons: Math.max(feed.dragons.blue, blueDragons),
      redDragons: Math.max(feed.dragons.red, redDragons),
      dragonCd: Math.round(dragonSec),
      baronCd: Math.round(baronSec),
      time: twoDecimals(timeSec),
      winner: client.getWinner(),
      team: client.getViewerTeam(),
      status,
      roster: client.getMatchRosterHeroes().length,
      socketEpoch: platform.socketEpoch,
      closeSocketEpoch: platform.closeSocketEpoch,
      needTokenRefresh,
      connection: connection.state,
      rtt: Math.round(connection.rttMs),
      units: this.unitRows(units, detail?.recalling ? detail.entityId : 0),
      allies: standings.allies,
      killFeed: feed.killFeed,
      pings: feed.pings,
      hero: detail ? this.heroBlock.buildHostHeroDetail(detail) : null,
      scoreboard: standings.scoreboard,
      effects: feed.effects,
      ended: hasEnded,
      invalid: isInvalid,
      barrier,
      gate: barrier > 0 && detail ? this.gates[detail.team] : null,
      shots: client.getProjectiles().map(shotRowOf),
      outgoing: platform.takeOutgoing(),
    };
  }

  /** Destroyed turrets remain as ruins; other units are included while alive or visible. */
  private unitRows(units: readonly InterpolatedUnit[], recallingSelfId: number): HostUnitRow[] {
    const { client, visuals } = this;
    // One time for all units, so that the phases of their animations fit together.
    const nowSec = client.getMatchTimeSec();
    // Whether a unit still exists is asked of the client by its id, not looked up in the sampled
    // list.
    visuals.prune(units.length, (unitId) => client.getLastInterpolatedUnit(unitId) !== undefined);
    const rows: HostUnitRow[] = [];
    for (const unit of units) {
      // Leaves out a unit that is both dead and out of sight, unless it is a turret. A living unit
      // out of sight stays in, and the last field of its row tells that it is not visible.
      if (!unit.visible && !unit.alive && unit.kind !== 'turret') continue;
      // The recalling id is 0 unless the player's own hero is recalling, and then it is that
      // hero's entity id.
      const [assetId, scale, clip, phase] = visuals.resolveHostUnitVisual(unit, nowSec, recallingSelfId);
      // The position of a field is its meaning: readers take x from index 3 and health from index
      // 5. A field inserted in the middle would shift all that follow.
      rows.push([
        unit.id,
        unit.kind,
        unit.team,
        Math.round(unit.x),
        Math.round(unit.y),
        Math.round(unit.hp),
        Math.round(unit.maxHp),
        unit.heroId ?? '',
        threeDecimals(unit.facing),
        unit.animState,
        unit.level,
        unit.alive,
        Math.round(unit.z),
        unit.subType,
        unit.templateIdx,
        assetId,
        scale,
        clip,
        threeDecimals(phase),
        unit.visible,
      ]);
    }
    return rows;
  }
}

/**
 * Also read by position. The angle alone keeps decimals.
 */
function shotRowOf({ x, y, angle, radius, team }: ClientProjectile): HostShotRow {
  return [Math.round(x), Math.round(y), threeDecimals(angle), Math.round(radius), team];
}
