import { type BattleResult, type RecordedReplayInfo, useBattle } from '#app/battle/battle-model';
import { forgetOrders } from '#app/battle/launch/unfinished-match';
import { confirmMatch } from '#app/battle/results/match-confirmation';
import { buildMatchResultRows } from '#app/battle/results/match-rows';
import type { BattleSession } from '#app/battle/session/battle-session';
import { changeDeviceWallet } from '#app/economy/device-wallet';
import { applyLocalMatchPayout } from '#app/economy/local-match-payout';
import { keepReplay } from '#app/replays/vault/replay-actions';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { GameClient } from '#client/game-client/game-client';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { warnBeforeLeaving } from '#ui/files/warn-before-leaving';

/** The results are shown after the nexus, or what else decided the match, has fallen, else after the last frames. */
const NEXUS_FALL_MS = 2400;
const LAST_FALL_MS = 1800;
const LAST_FRAMES_MS = 400;
const DECIDING_FALLS = ['duel_first_blood', 'duel_first_tower', 'royale_last_team'];
/** Matches watched for a shorter time are not stored. */
const SHORTEST_KEPT_WATCH_MS = 12_000;

/** Pays the rewards, shows the results, and stores the result and the recording. */
export function endMatch(session: BattleSession, over: MatchOverInfo): void {
  const { client, launch } = session;
  const { winner, reason } = over;
  const fallsNexus =
    winner !== null && reason === 'nexus_destroyed' && !getModeRules(launch.modeId).isRoyaleMode;
  useBattle.setState({ panels: new Set(), scoreboardPinned: false });
  forgetOrders(launch);
  // Paid immediately, because the player may leave before the results are shown.
  const earnings = payFor(session, over);
  if (fallsNexus) lookAtLosers(client, winner);
  const letPageGo = warnBeforeLeaving();
  const showResult = (): void => {
    letPageGo();
    keepResult(session, over, earnings);
  };
  const lastSceneMs = DECIDING_FALLS.includes(reason) ? LAST_FALL_MS : LAST_FRAMES_MS;
  setTimeout(showResult, fallsNexus ? NEXUS_FALL_MS : lastSceneMs);
}

/**
 * Called when the battle starts displaying. Also stores the recording of a match that is left before its
 * result is shown, if it had ended or was being watched.
 */
export function keepReplayOnLeaving(session: BattleSession): void {
  const { client, launch } = session;
  const startedMs = performance.now();
  session.untilDisposed(() => {
    if (!client.getHudSnapshot() || useBattle.getState().result) return;
    // Before a broadcast begins, there is only a still picture. Later, the recording starts anew whenever the
    // viewer changes the view or the time.
    const { recorder } = client.session.recording;
    const recordedMs = recorder.getDurationMs() - recorder.getStartMs();
    const watchedMs = Math.min(performance.now() - startedMs, recordedMs);
    const wasWatched = launch.spectate && watchedMs > SHORTEST_KEPT_WATCH_MS;
    if (!wasWatched && !client.session.getWinner()) return;
    const hud = lastSnapshot(client);
    putIntoVault(launch, recordingOf(session, { winner: hud.winner, durationSec: hud.matchTimeSec }), hud);
  });
}

function lookAtLosers({ camera, mapScene }: GameClient, winner: PlayTeam): void {
  const { x, y } = mapScene.riftMap.nexus[enemyTeam(winner)];
  camera.setLocked(false);
  camera.setEdgePanEnabled(false);
  camera.jumpToCore(x, y);
}

function keepResult(session: BattleSession, over: MatchOverInfo, earnings: Earnings): void {
  if (session.disposed || useBattle.getState().result) return;
  const { client, launch } = session;
  // The last frame rounds the time, but the server's record of the match doesn't.
  const hud = { ...lastSnapshot(client), matchTimeSec: over.durationSec };
  client.stop();
  const { winner, reason } = over;
  const recordedReplay = recordingOf(session, over);
  putIntoVault(launch, recordedReplay, hud);
  const scores = scoresOf(session, over);
  useBattle.setState({
    result: { winner, reason, matchId: onlineIdOf(session), hud, scores, ...earnings },
    recordedReplay,
    panels: new Set(),
  });
}

/** The server tells the figures of an online match, also to those who watch its replay. */
function onlineIdOf({ client, launch }: BattleSession): string | undefined {
  if (launch.kind === 'online') return launch.matchId;
  const matchId = client.session.getMatchId();
  return matchId?.startsWith('local_') ? undefined : matchId;
}

/** A replay ends with the figures of its match. */
function scoresOf({ launch }: BattleSession, { scores }: Pick<MatchOverInfo, 'scores'>) {
  return scores ?? launch.replayScores;
}

/** A hidden page draws no frames and therefore has no final snapshot. An instant replay shows an earlier one. */
function lastSnapshot(client: GameClient): HudSnapshot {
  client.stopInstantHighlightReplay();
  client.session.showNewestFrame();
  client.sampleUnits();
  client.hud.publishWhenDue(0, 0, true);
  return structuredClone(client.getHudSnapshot()!);
}

type Earnings = Pick<BattleResult, 'localMatchPayout' | 'deviceSeed'>;

/** Accounts are only paid by the server. Without an account, the device pays. */
function payFor(
  { launch, client, accountId }: BattleSession,
  { winner, scores, played }: MatchOverInfo,
): Earnings {
  if (accountId) {
    if (played) confirmMatch(played, accountId);
    return { deviceSeed: played?.setup.seed };
  }
  const hud = lastSnapshot(client);
  const self = buildMatchResultRows({ winner, hud, scores }).find(({ isMe }) => isMe);
  const outcome = {
    isTraining: getModeRules(launch.modeId).isTrainingMode,
    isSpectate: launch.spectate,
    win: winner === hud.viewerTeam,
    isMvp: self?.isMvp ?? false,
    isSvp: self?.isSvp ?? false,
  };
  const { payout } = changeDeviceWallet((balances) => applyLocalMatchPayout(outcome, balances));
  return { localMatchPayout: payout };
}

function recordingOf(
  session: BattleSession,
  over: Pick<MatchOverInfo, 'winner' | 'durationSec' | 'scores'>,
): RecordedReplayInfo | null {
  const { client, launch } = session;
  const bytes = launch.replayBytes ?? client.exportRecordedReplay();
  if (!bytes) return null;
  return {
    bytes,
    matchId: client.session.getMatchId(),
    modeId: launch.modeId,
    blueTeamName: launch.blueTeamName ?? '',
    redTeamName: launch.redTeamName ?? '',
    winner: over.winner,
    durationSec: over.durationSec,
    highlights: client.chronicle.highlights.filter((highlight) => client.hasRecorded(highlight)),
    scores: scoresOf(session, over),
  };
}

function putIntoVault(
  launch: BattleLaunchConfig,
  recording: RecordedReplayInfo | null,
  hud: HudSnapshot,
): void {
  if (!recording || launch.kind === 'replay') return;
  const { bytes, ...described } = recording;
  const self = buildMatchResultRows({ hud, ...described }).find(({ isMe }) => isMe);
  void keepReplay({
    ...described,
    source: launch.spectate ? 'spectate' : 'self',
    blueKills: hud.blueKills,
    redKills: hud.redKills,
    ...(self &&
      !launch.spectate && {
        localTeam: self.team,
        localHeroId: self.heroId,
        localHeroName: getUiHero(self.heroId).nameZh,
        localKda: `${self.kills}/${self.deaths}/${self.assists}`,
      }),
    replayBytes: bytes,
  });
}
