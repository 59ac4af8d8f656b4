/*
 * Turns the fall of a turret or inhibitor into an announcement and an entry in the news, then
 * follows a fallen inhibitor until it stands again. A fall stores the inhibitor with the match
 * time of its warning. The watch that runs in each frame compares this record with the latest
 * units, and announces first that the respawn is near, then that it has happened. The records and
 * the flag for the first turret last until the reset.
 */
import {
  selectInhibitorRespawnAnnouncement,
  selectStructureAnnouncement,
} from '#client/battle-audio/announcer-choice';
import { opponentOf } from '#client/game-client/events/fight-events';
import type { GameClient } from '#client/game-client/game-client';
import { LANE_CONFIG } from '#core/lanes/lane-config';
import type { Team } from '#core/model/basics';
import { INHIBITOR_TIER, type WireTowerDestroyEvent } from '#shared/wire/event-record';
import { teamFromCode } from '#shared/wire/wire-teams';

const RESPAWN_WARNING_SEC = 15;

interface FallenInhibitor {
  structureTeam: Team;
  warnAtSec: number;
  isWarned: boolean;
}

/**
 * Handles turrets and inhibitors that are destroyed, and inhibitors that are restored, which no event
 * reports.
 */
export class StructureEvents {
  private readonly fallenInhibitors = new Map<number, FallenInhibitor>();
  /**
   * Needed beside the session's counters, which may be absent or not yet include a turret that has
   * just fallen.
   */
  private hasTowerFallen = false;

  constructor(private readonly client: GameClient) {}

  handleFall({ towerId, team, killerId, tier, x, y }: WireTowerDestroyEvent): void {
    const { client } = this;
    const { audio, session } = client;
    const structureTeam = teamFromCode(team);
    const isInhibitor = tier === INHIBITOR_TIER;
    client.units.markUnitDead(towerId);
    // In an instant replay the unit is still marked dead, but a fall that is shown again must not
    // be announced, listed or watched a second time.
    if (session.isInInstantReplay()) return;

    // Asked before the flag is set below; afterwards no turret could count as the first.
    const isFirstTower = !isInhibitor && this.isFirstTower();
    const line = selectStructureAnnouncement({
      ...client.getAudience(),
      structureTeam,
      isInhibitor,
      isFirstTower,
    });
    audio.enqueueAnnouncement(line.id, line.priority);
    if (isInhibitor) {
      // If the respawn took 300 s, an inhibitor that falls at 600 s would get its warning from 600
      // + 300 - 15 = 885 s on.
      const warnAtSec = session.getMatchTimeSec() + LANE_CONFIG.inhibitor.respawnSec - RESPAWN_WARNING_SEC;
      this.fallenInhibitors.set(towerId, { structureTeam, warnAtSec, isWarned: false });
    } else this.hasTowerFallen = true;

    const killer = client.findUnit(killerId);
    const victimName = isInhibitor ? '高地水晶' : '防御塔';
    client.news.addKill({
      kind: 'tower',
      killerEntityId: killerId || undefined,
      victimEntityId: towerId,
      killerName: killer?.name ?? '',
      victimName,
      killerHeroId: killer?.heroId,
      killerTeam: opponentOf(structureTeam),
      victimTeam: structureTeam,
      multiKill: 0,
      label: `摧毁${victimName}`,
      positionKnown: true,
      coreX: x,
      coreY: y,
    });
  }

  /**
   * Called every frame. Just after its fall, an inhibitor may be shown standing again, because the picture lags
   * behind the events and goes back a little when frames arrive late.
   */
  watchInhibitors(): void {
    const { client, fallenInhibitors } = this;
    if (fallenInhibitors.size === 0 || client.session.isInInstantReplay()) return;
    for (const [id, fallen] of fallenInhibitors) {
      if (client.session.getMatchTimeSec() < fallen.warnAtSec) continue;
      // A unit that is absent from the latest units counts as still fallen. If the inhibitor
      // already stands at the first look after the warning time, the warning is skipped and only
      // the respawn is announced.
      if (client.latestUnitById.get(id)?.alive) {
        fallenInhibitors.delete(id);
        this.announceRespawn(fallen, 'respawned');
      } else if (!fallen.isWarned) {
        // The entry stays in the map after the warning, because the respawn still has to be
        // announced.
        fallen.isWarned = true;
        this.announceRespawn(fallen, 'soon');
      }
    }
  }

  reset(): void {
    this.fallenInhibitors.clear();
    this.hasTowerFallen = false;
  }

  /** The counters include turrets destroyed before the viewer joined, and may already include this one. */
  private isFirstTower(): boolean {
    const { blueTowers = 0, redTowers = 0 } = this.client.session.getGlobalStats() ?? {};
    // A sum of 1 may be this very turret, so it still passes; a sum of 2 proves that another one
    // fell earlier. Without statistics the sum is 0 and the flag alone decides.
    return !this.hasTowerFallen && blueTowers + redTowers <= 1;
  }

  private announceRespawn({ structureTeam }: FallenInhibitor, stage: 'soon' | 'respawned'): void {
    const line = selectInhibitorRespawnAnnouncement({ ...this.client.getAudience(), structureTeam, stage });
    this.client.audio.enqueueAnnouncement(line.id, line.priority);
  }
}
