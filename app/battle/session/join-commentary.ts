/*
 * Loads the scripts, creates the casters and, unless the match is online, simulated viewers, and
 * registers both with the session. Changes of the battle state then steer the casters, while their
 * lines go to the crowd and back into the battle state. Subscriptions end with the session, and
 * the page listeners depend on its signal.
 */
import { type BattleState, useBattle } from '#app/battle/battle-model';
import type { BattleSession } from '#app/battle/session/battle-session';
import { CasterDirector } from '#app/caster/caster-director';
import { ViewerBarrage } from '#app/caster/chat/viewer-barrage';
import type { CasterMatchContext } from '#app/caster/log/log-entries';
import { loadCasterScript, loadChatScript } from '#app/caster/script/script';
import { i18n } from '#ui/language/i18n';

/** Adds the casters to a spectated battle and applies the viewer's commentary settings to them. */
export async function joinCommentary(session: BattleSession): Promise<void> {
  const scripts = await loadScripts();
  // The battle may have ended during the loading. Nothing exists yet that would need disposal.
  if (session.disposed) return;
  const { client, signal } = session;
  // An online broadcast has real viewers, so its chat needs no simulated ones.
  const crowd =
    session.launch.kind === 'online' ? undefined : new ViewerBarrage(client.placeNameMap, scripts.chat);
  const desk = new CasterDirector(
    client,
    (liveCasterLine) => {
      // A repeated line is dropped, so the crowd doesn't take it in twice.
      if (session.disposed || useBattle.getState().liveCasterLine === liveCasterLine) return;
      crowd?.ingestCasterLine(liveCasterLine, client.session.getMatchTimeSec());
      useBattle.setState({ liveCasterLine, ...(crowd && { viewerMessages: crowd.getMessages() }) });
    },
    scripts.caster,
  );
  let isSpeaking = false;
  const follow = ({ observer, playback, panels }: BattleState): void => {
    // This runs on every change of the battle state, so the audio is told only when the value
    // flips. Voice on with commentary off counts as silent, and the announcer is no longer
    // suppressed.
    if (isSpeaking !== (observer.liveCommentary && observer.commentaryVoice)) {
      isSpeaking = !isSpeaking;
      client.audio.setCasterAudioAvailable(false);
      client.audio.setSuppressAnnouncer(isSpeaking);
    }
    desk.setEnabled(observer.liveCommentary);
    desk.setVoiceEnabled(observer.commentaryVoice);
    desk.setStyle(observer.commentaryStyle);
    desk.setPaused(playback.paused);
    desk.setPlaybackRate(playback.rate);
    desk.setMutedForRecording(panels.has('exporter'));
  };
  // The subscription reports only later changes, so the current settings are applied once by hand.
  follow(useBattle.getState());
  desk.setMatchLogContext(logContextOf(session));
  session.companions.commentary = desk;
  session.companions.viewerChat = crowd;
  session.untilDisposed(useBattle.subscribe(follow));
  session.untilDisposed(() => desk.dispose());

  const followLanguage = async (): Promise<void> => {
    const { locale, caster, chat } = await loadScripts();
    // After two quick changes of language, the loads may finish in either order. Only scripts of
    // the current language are applied.
    if (session.disposed || locale !== i18n.getLocale()) return;
    desk.setScript(caster);
    crowd?.setScript(chat);
  };
  session.untilDisposed(i18n.onChange(() => void followLanguage()));
  // The language may have changed during the first load, before anything listened for it.
  if (scripts.locale !== i18n.getLocale()) void followLanguage();

  const onFirstPress = (): void => {
    if (client.audio.getCasterPlaybackReadiness() === 'locked') desk.replayActiveLineOnUnlock();
  };
  addEventListener('pointerdown', onFirstPress, { signal, capture: true, once: true });
  document.addEventListener('visibilitychange', () => document.hidden && desk.interruptAll(), { signal });
}

/**
 * The locale is read before the loading, so it names the language of these scripts even if the
 * player switches meanwhile.
 */
async function loadScripts() {
  const locale = i18n.getLocale();
  const [caster, chat] = await Promise.all([loadCasterScript(locale), loadChatScript(locale)]);
  return { locale, caster, chat };
}

function logContextOf({ launch, teamNames: [blueTeamName, redTeamName] }: BattleSession): CasterMatchContext {
  return {
    matchId: launch.matchId ?? `${launch.kind}_${launch.id}`,
    mode: launch.modeId,
    tierKey: launch.showcaseTierKey,
    tierTitle: launch.showcaseTitle,
    tierBadge: launch.showcaseBadge,
    avgMmr: launch.showcaseAvgMmr,
    aiTier: launch.aiTier,
    blueTeamName,
    redTeamName,
    roster: launch.showcaseRoster,
  };
}
