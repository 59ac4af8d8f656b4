/*
 * Lays out the ranked screen: the rank card, the chosen hero, the milestones and the entry to a
 * queue. The hall loads the player's season and merges it with the rank from the account, and
 * passes the result down to the card and the chests. The entry asks the server for its modes
 * separately, and checks the player against the reply before it opens a party in the chosen mode.
 * At most one of the two dialogs is open, as a single state names it.
 */
import { useCallback, useEffect, useState } from 'react';
import { DEFAULT_LOCAL_GUEST_PROFILE, useAccount, useDisplayRank } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { LaneWishes } from '#app/lobby/party/lane-wishes.tsx';
import { enterPartyMode, wishForLanes } from '#app/lobby/party-actions';
import { HeroStage } from '#app/lobby/pictures/hero-stage.tsx';
import { useServerStats } from '#app/lobby/queue/use-server-stats';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import { useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { showScreen, useShell } from '#app/shell/shell-model';
import { useAnswer } from '#app/shell/use-answer';
import { getUiSkin } from '#catalog/heroes/hero-catalog';
import { Button } from '#ui/controls/button.tsx';
import { isForInputMethod } from '#ui/controls/input-method';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { seasonLabel } from '#ui/rank/rank-label';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import text from '#ui/theme/text.module.css';
import { Milestones } from './milestones.tsx';
import styles from './ranked.module.css';
import { entryRefusal, RANKED_QUEUES, type RankDetail } from './ranked-rules';
import { Rankings } from './rankings.tsx';
import { RankCard, Realms } from './realm-views.tsx';

const leave = () => showScreen('title');

export function RankedHall() {
  const { say } = useI18n();
  const regionId = useAccount((account) => account.regionId);
  const rank = useDisplayRank();
  const { heroId, skins } = useSelections();
  // The hero is paused under a panel of the shell as well as under this screen's own dialogs.
  const isCovered = useShell((shell) => shell.panel !== null);
  const [dialog, setDialog] = useState<'rankings' | 'realms'>();
  // Asked again when the region changes, since a season's record belongs to a region. Signed out
  // it yields false and sends no request.
  const season = useAnswer(useCallback(() => apiClient.loggedIn && apiClient.rankMe(regionId), [regionId]));
  // The fields of the nested rank are lifted to the top and win over fields of the same name.
  // Spreading false or undefined adds nothing, so without a season this is an empty object and its
  // games stay undefined, which the rank card takes as not yet loaded.
  const detail: RankDetail = { ...season, ...season?.rank };
  // Listens after the windows do, so that Escape closes an open window first.
  useEffect(() => {
    // A key held down repeats, and without the check for that, the press that closed a window
    // would go on to leave the screen. Escape also cancels a word in an input method, and that
    // press must not leave either.
    const onKeyDown = (event: KeyboardEvent) =>
      event.key === 'Escape' && !event.repeat && !isForInputMethod(event) && leave();
    addEventListener('keydown', onKeyDown);
    // Needs the very same function that was added, or the listener would outlive the screen and
    // still lead to the title.
    return () => removeEventListener('keydown', onKeyDown);
  }, []);
  const close = () => setDialog(undefined);
  const tools = (
    <>
      <VoiceControlButton scope="party" compact onlyInUse popoverPlacement="bottom-right" />
      <Button size="small" variant="quiet" onClick={() => enterPartyMode('match_5v5')}>
        {say('前往普通匹配升级', 'Normal games')}
      </Button>
      <Button size="small" onClick={() => setDialog('realms')}>
        {say('境界', 'Ranks')}
      </Button>
      <Button size="small" onClick={() => setDialog('rankings')}>
        {say('排行榜', 'Leaderboard')}
      </Button>
    </>
  );
  return (
    <Screen
      title={say('问道排位', 'Ranked')}
      tools={tools}
      onBack={leave}
      backdrop={<Backdrop mood="void" />}
      className={styles.hall}
    >
      <RankCard rank={rank} detail={detail} />
      <HeroStage
        heroId={heroId}
        skinId={getUiSkin(heroId, skins.get(heroId)).id}
        paused={isCovered || dialog !== undefined}
        className={styles.stage}
      />
      <Panel title={seasonLabel(detail.seasonId)} className={styles.entry}>
        <Milestones regionId={regionId} games={detail.games ?? 0} />
        <Entry />
      </Panel>
      {dialog === 'rankings' && <Rankings regionId={regionId} onClose={close} />}
      {dialog === 'realms' && <Realms rank={rank} onClose={close} />}
    </Screen>
  );
}

/**
 * Stands outside the component so that it stays the same function on each render. It therefore
 * reads the account at the time of the call instead of subscribing to it, and yields false while
 * offline.
 */
const askModes = () => useAccount.getState().online && readModes();

/** The reply also contains the player's current level, which may have risen since the account was loaded. */
async function readModes() {
  const answer = await apiClient.modes();
  const { playerLevel } = answer;
  // A missing level or one of 0 leaves the profile alone. The profile is merged from the state at
  // that moment, so changes made while the request was under way are kept.
  if (playerLevel) useAccount.setState(({ profile }) => ({ profile: { ...profile, level: playerLevel } }));
  return answer;
}

/**
 * The button stays enabled even when the player can't enter, so that a tap can explain why.
 */
function Entry() {
  const { say } = useI18n();
  const { profile } = useAccount();
  const serverStats = useServerStats();
  const lanes = useSelections((selections) => selections.laneWishes);
  const isQueuing = useLobby((lobby) => lobby.queue !== null);
  const [modeId, setModeId] = useState('ranked_5v5');
  const server = useAnswer(askModes);
  // Signed in, but the profile is still the local guest's. Its level says nothing about the
  // player, so it is passed on as unknown rather than used to refuse entry.
  const isUnread = apiClient.loggedIn && profile.accountId === DEFAULT_LOCAL_GUEST_PROFILE.accountId;
  const enter = () => {
    // Undefined while there is no reply, or if the reply doesn't list this mode. The rules then
    // fall back on the shared game modes for the level needed.
    const status = server?.modes.find(({ id }) => id === modeId);
    const refusal = entryRefusal(modeId, status, {
      level: server?.playerLevel ?? (isUnread ? undefined : profile.level),
      isReading: server === undefined,
    });
    // Only an undefined refusal lets the player through. The level in the server's reply counts
    // before the one in the profile, which may be older.
    return refusal ? showToast(refusal) : enterPartyMode(modeId);
  };
  const waiting = serverStats?.queuesByMode?.[modeId] ?? 0;
  // Without an estimate the text leaves the wait out, while a missing count of players is shown as
  // 0.
  const seconds = serverStats?.estimatedWaitByMode?.[modeId];
  return (
    <>
      <Segmented label={say('队列', 'Queue')} options={RANKED_QUEUES} value={modeId} onChange={setModeId} />
      <LaneWishes modeId={modeId} lanes={lanes} disabled={isQueuing} onChange={wishForLanes} />
      <Button variant="gold" size="large" onClick={enter}>
        {say('进入排位', 'Play ranked')}
      </Button>
      <p className={text.faint}>
        {say(`${waiting} 人匹配中`, `${waiting} in queue`)}
        {seconds !== undefined && say(` · 预计 ${seconds} 秒`, ` · about ${seconds} s`)}
      </p>
    </>
  );
}
