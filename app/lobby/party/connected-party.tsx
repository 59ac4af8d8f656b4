/*
 * Joins the party's panel to the rest of the program. State is read from the lobby and account
 * stores, and the panel's events go out as requests to the lobby client or as shared party
 * actions. Until the lobby holds a party, a loading screen with a way back to the title takes the
 * panel's place. The requests written out here catch their own failures and show them, so the
 * panel needs no error handling for them.
 */
import { useEffect } from 'react';
import { useAccount } from '#app/account/account-model';
import { tellRefusal } from '#app/lobby/lobby-routing';
import { chooseDifficulty } from '#app/lobby/modes/bot-difficulty.tsx';
import {
  inviteFriend,
  joinPartyByCode,
  leaveParty,
  reserveFriend,
  warnIfBlind,
  wishForLanes,
} from '#app/lobby/party-actions';
import { useServerStats } from '#app/lobby/queue/use-server-stats';
import { lobbyClient } from '#app/online/link/lobby-client';
import { noteChannelSeen, openChatDrawer, useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { openPanel, showFailure, showScreen } from '#app/shell/shell-model';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Loading } from '#ui/surfaces/list.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import { PartyRoomPanel } from './party-room-panel.tsx';

export function ConnectedParty() {
  const { say } = useI18n();
  const { party, roleId, partyChat, unreadChat, queue, readyCheck, line } = useLobby();
  const { friends, regionId } = useAccount();
  const serverStats = useServerStats();
  // A ready check counts as queuing even when `queue` is null, so the settings stay locked while
  // one is open.
  const isQueuing = Boolean(queue ?? readyCheck);
  // Party lines that arrive while this screen is open are marked as seen, since the effect runs
  // again with each new `unreadChat`. It stands above the early return because hooks must run in
  // the same order at each render.
  useEffect(() => {
    if (unreadChat.party) noteChannelSeen('party');
  }, [unreadChat]);
  if (!party)
    return (
      <Screen title={say('组队开黑', 'Party')} onBack={() => showScreen('title')}>
        <Loading />
      </Screen>
    );
  return (
    <PartyRoomPanel
      {...{ party, friends, serverStats, regionId, isQueuing }}
      myRoleId={roleId}
      chatLines={partyChat}
      onChangeMode={(modeId, aiTier = useSelections.getState().aiTier) => {
        // With no tier given, as when just the mode changes, the tier selected at the moment of
        // the call is used, not the one at render. `chooseDifficulty` gets the same value as the
        // server.
        chooseDifficulty(aiTier);
        return lobbyClient.setPartyMode(modeId, aiTier).catch(showFailure);
      }}
      onChangeLanes={wishForLanes}
      onInviteFriend={inviteFriend}
      onReserveFriend={reserveFriend}
      onJoinByCode={joinPartyByCode}
      onKickMember={(id) => lobbyClient.kickPartyMember(id).catch(showFailure)}
      onTransferLeader={(id) => lobbyClient.transferPartyLeader(id).catch(showFailure)}
      onUpdateSettings={(settings) => lobbyClient.setPartySettings(settings).catch(showFailure)}
      onRecruitParty={(title) => lobbyClient.recruitParty(title).then(() => true, showFailure)}
      onRemindReady={() => lobbyClient.remindPartyReady().catch(showFailure)}
      onToggleReady={(ready) =>
        (ready && warnIfBlind()) || lobbyClient.setPartyReady(ready).catch(showFailure)
      }
      onStartQueue={() =>
        warnIfBlind() || lobbyClient.startQueue().catch((error: Error) => tellRefusal(error.message))
      }
      onLeaveParty={leaveParty}
      // Nobody could ever join a duel's party, so it only lasts as long as its search, which goes on without a line.
      onBack={
        party.maxSize === 1 && line === 'connected' && !queue && !readyCheck
          ? leaveParty
          : () => showScreen('title')
      }
      onSendChat={lobbyClient.sendPartyChat}
      onInspectPlayer={(id) => openPanel('profile', id)}
      unreadWhispers={unreadChat.private}
      onOpenGlobalChat={() => openChatDrawer('world')}
      onToast={showToast}
    />
  );
}
