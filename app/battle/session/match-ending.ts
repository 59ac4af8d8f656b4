import { type RecordedReplayInfo, useBattle } from '#app/battle/battle-model';
import { teamNamesOf } from '#app/battle/launch/team-names';
import type { BattleSession } from '#app/battle/session/battle-session';
import type { GameClient } from '#client/game-client/game-client';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { MatchOverInfo } from '#shared/transport/battle-transport';

/** The result waits for the nexus to fall; without that, only for the last frames to be shown. */
const NEXUS_FALL_MS = 2400;
const LAST_FRAMES_MS = 400;

/** Shows the end of a match, then keeps its result and its recording. */
export function endMatch(session: BattleSession, over: MatchOverInfo): void {
  const { client, launch } = session;
  const { winner, reason } = over;
  const fallsNexus =
    winner !== null && reason === 'nexus_destroyed' && !getModeRules(launch.modeId).isRoyaleMode;
  useBattle.setState({ panels: new Set(), scoreboardPinned: false });
  if (fallsNexus) lookAtLosers(client, winner);
  setTimeout(() => keepResult(session, over), fallsNexus ? NEXUS_FALL_MS : LAST_FRAMES_MS);
}

function lookAtLosers({ camera, mapScene }: GameClient, winner: PlayTeam): void {
  const { x, y } = mapScene.riftMap.nexus[enemyTeam(winner)];
  camera.setLocked(false);
  camera.setEdgePanEnabled(false);
  camera.jumpToCore(x, y);
}

function keepResult(session: BattleSession, over: MatchOverInfo): void {
  if (session.disposed || useBattle.getState().result) return;
  const { client, launch } = session;
  // A hidden page has drawn no frame since, and so has no snapshot of the end.
  client.sampleUnits();
  client.hud.publishWhenDue(0, 0, true);
  const hud = structuredClone(client.getHudSnapshot()!);
  client.stop();
  const matchId = launch.kind === 'online' ? launch.matchId : undefined;
  useBattle.setState({
    result: { winner: over.winner, reason: over.reason, matchId, hud },
    recordedReplay: recordingOf(session, over),
    panels: new Set(),
  });
}

function recordingOf(
  { client, launch }: BattleSession,
  { winner, durationSec }: MatchOverInfo,
): RecordedReplayInfo | null {
  const bytes = launch.replayBytes ?? client.exportRecordedReplay();
  if (!bytes) return null;
  return {
    bytes,
    matchId: client.session.getMatchId(),
    modeId: launch.modeId,
    ...teamNamesOf(launch),
    winner,
    durationSec,
    highlights: [...client.chronicle.highlights],
  };
}
