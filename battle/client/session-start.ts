import type { BattleClient } from '#battle/client/battle-client';
import { recallHeroes } from '#battle/client/hero-recall';
import type { FogViewMode, WelcomeMessage } from '#shared/transport/battle-transport';
import { FOG_VIEW_MODES } from '#shared/transport/battle-transport';
import { resetSnapshotDecodeState } from '#shared/wire/snapshot-state';

/**
 * Starts a session or continues one after a reconnect. Decoding and view always restart; for the same
 * match, the recording, the list of known events and the heroes seen so far are kept.
 */
export function startSession(client: BattleClient, welcome: WelcomeMessage): void {
  const { heroEntityId, team, serverTime, sessionEpoch, matchMeta, knownHeroes = [], recorded } = welcome;
  const { mode } = client.transport;
  const nowMs = client.platform.now();
  const isSpectator = heroEntityId === 0;
  const matchId = matchMeta?.matchId || undefined;
  const isSameMatch = matchId !== undefined && matchId === client.lastMatchId;
  const forgetsEvents = !isSameMatch || (mode === 'online' && isSpectator);
  // The view had not reached the last events when the connection broke, and they are not sent again.
  if (!forgetsEvents) client.delivery.release(client.buffer.newest?.serverTimeMs ?? 0);
  client.sessionEpoch = sessionEpoch;
  client.localHeroId = heroEntityId;
  client.viewerTeam = team;
  client.matchModeId = matchMeta?.modeId;
  client.matchMapId = matchMeta?.mapId;
  client.connection.syncClock(serverTime, nowMs);
  client.roster.replace(matchMeta?.players ?? []);

  if (matchMeta && mode !== 'replay') {
    const newView = isSameMatch ? undefined : 'all';
    client.recording.begin(matchMeta, mode === 'online', isSpectator ? newView : team, isSameMatch);
  }
  if (forgetsEvents) {
    client.lastMatchId = matchId;
    forgetEvents(client);
  }
  if (!isSameMatch) {
    client.recording.dropTimeBase();
    client.falls.clear();
    client.deeds.clear();
  }
  if (recorded) client.recording.resume(recorded);
  client.deeds.learn(knownHeroes);
  for (const { entityId, fellAtSec, shown } of knownHeroes)
    if (fellAtSec !== undefined) client.falls.note(entityId, shown.level ?? 1, fellAtSec, matchMeta?.modeId);

  resetSnapshotDecodeState(client.decodeState);
  client.delivery.clearHeld();
  client.buffer.clear();
  client.sampler.clear(isSameMatch);
  client.clock.reset();
  client.nextCmdSeq = 0;
  client.prediction.reset();
  client.reconciliation.reset();
  if (mode === 'online' && !isSpectator) {
    client.prediction.ground.prepare(matchMeta?.mapId, matchMeta?.modeId, team);
  } else client.prediction.ground.drop();
}

/** Codes not used by the client itself are passed to its listeners. */
export function takeNotice(client: BattleClient, code: string, detail: string | undefined): void {
  switch (code) {
    case 'replay_timeline_reset':
      restartTimeline(client);
      break;
    case 'spectate_lookahead_reset':
      restartTimeline(client);
      client.recording.recorder.reset();
      break;
    case 'spectate_vision':
      noteView(client, detail);
      break;
    case 'spectate_delay':
      noteView(client, readVision(detail));
      break;
    case 'ai_takeover_released':
    case 'reconnected':
      client.connection.aiTakeoverActive = false;
      break;
    case 'net_degraded':
      client.connection.netDegraded = true;
      break;
  }
  for (const listener of client.noticeListeners.all) listener(code, detail);
}

/** The stream continues from another time of the match. */
function restartTimeline(client: BattleClient): void {
  forgetEvents(client);
  resetSnapshotDecodeState(client.decodeState);
  client.delivery.clearHeld();
  client.buffer.clear();
  // A spectator who changes to a team's view has seen the heroes whom that team doesn't see now.
  client.sampler.clear(client.transport.mode !== 'replay');
  client.clock.restart();
  client.recording.dropTimeBase();
  client.projectiles.clear();
  client.objects.clear();
  client.deeds.clear();
  client.globalStats = undefined;
  client.showFog(null);
  recallHeroes(client);
}

function forgetEvents(client: BattleClient): void {
  client.inbox.reset();
  client.lastAckSentMs = 0;
  client.lastAckSentSeq = 0;
}

function noteView(client: BattleClient, view: unknown): void {
  if (client.transport.mode === 'replay' || !FOG_VIEW_MODES.includes(view as FogViewMode)) return;
  client.recording.recorder.setRecordingContext({ recordedView: view as FogViewMode });
}

function readVision(detail: string | undefined): unknown {
  try {
    return (JSON.parse(detail ?? '') as { vision?: unknown } | null)?.vision;
  } catch {
    return undefined;
  }
}

/** The training panel swapped the local hero's summoner spells. */
export function takeTrainingSpells(client: BattleClient, spells: readonly [string, string]): void {
  if (client.matchModeId !== 'training' || client.transport.mode === 'replay') return;
  const meta = client.instantReplay.transport ? undefined : client.roster.get(client.localHeroId);
  if (!meta || (meta.spells?.[0] === spells[0] && meta.spells[1] === spells[1])) return;
  meta.spells = [...spells];
  const shown = client.sampler.get(client.localHeroId);
  if (!shown) return;
  shown.spells = meta.spells;
  if (shown.heroDetail) shown.heroDetail.spells = meta.spells;
}
