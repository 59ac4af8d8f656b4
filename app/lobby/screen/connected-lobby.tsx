/*
 * Connects the lobby screen to the app: values from the account, selection, shell, lobby and
 * viewport stores go in as props, and the screen's callbacks become actions on them. The only
 * state kept here is whether the player is being asked about leaving. That question comes up only
 * if leaving would cost him something; otherwise the way back to the gate is immediate.
 */
import { useState } from 'react';
import { useAccount, useDisplayRank } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { quickStartMode } from '#app/battle/launch/local-ready-check';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import { inviteOrBook, openParty } from '#app/lobby/party-actions';
import { useServerStats } from '#app/lobby/queue/use-server-stats';
import { chatInLobby, hasMates, openNewestChat, useLobby } from '#app/shell/lobby-model';
import { selectHero, selectSkin, useSelections } from '#app/shell/selections-model';
import { openPanel, showScreen, useShell } from '#app/shell/shell-model';
import { useEachDay } from '#app/shell/use-each-day';
import { toggleControlMode, useViewport } from '#app/shell/viewport-model';
import { PLACE_KEPT_MS } from '#shared/lobby/lobby-messages';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { LobbyScreen } from './lobby-screen.tsx';

/**
 * Several hooks are called right inside the props. That is allowed because the lobby screen is
 * rendered unconditionally, so they run in the same order each time; none of them may move into
 * the dialog's branch. The unread count adds up all channels: 2 and 3 give 5, and no channels give
 * 0, thanks to the starting value.
 */
export function ConnectedLobby() {
  const { say } = useI18n();
  // Set only by the back button, and only when something is at stake. The dialog takes its seconds
  // from PLACE_KEPT_MS, so 90000 would read as 90.
  const [isLeaving, setIsLeaving] = useState(false);
  // Mates or a running search are what the player could lose by staying away too long.
  const hasStakes = useLobby((lobby) => hasMates(lobby) || lobby.queue !== null);
  const { profile, online, regionId, friends, badges, pingMs, accountXpPct } = useAccount();
  // The skin is looked up under the selected hero, so each hero keeps his own, and one without an
  // entry passes undefined.
  const { heroId, skins } = useSelections();
  const hasPanel = useShell((shell) => shell.panel !== null);
  // The chat drawer and both kinds of ready check count as modals too, just like an open panel.
  // The local check is looked at only when there is no other.
  const isAsked = useLobby(
    (lobby) => lobby.chatDrawer.open || Boolean(lobby.readyCheck ?? lobby.localReadyCheck),
  );
  // Runs straight from the back button when nothing is at stake, and otherwise from the dialog's
  // confirmation.
  const backToGate = () => showScreen('gate');
  useEachDay(refreshSignedIn);
  return (
    <>
      <LobbyScreen
        {...{ profile, regionId, friends, pingMs, accountXpPct }}
        serverStats={useServerStats()}
        rank={useDisplayRank()}
        serverOnline={online}
        selectedHeroId={heroId}
        selectedSkinId={skins.get(heroId)}
        effectiveControlMode={useViewport((viewport) => viewport.controlMode)}
        unreadMailCount={badges.unreadMail}
        onlineFriendCount={friends.filter(({ status }) => presenceStatusInfo(status).isOnline).length}
        socialBadgeCount={badges.friendRequests}
        unreadChatCount={useLobby((lobby) =>
          Object.values(lobby.unreadChat).reduce((sum, count) => sum + count, 0),
        )}
        eventBadgeCount={badges.events}
        latestChatTickers={useLobby(chatInLobby)}
        isModalOpen={hasPanel || isAsked}
        onSelectHero={selectHero}
        onSelectSkin={selectSkin}
        onEnterPartyMode={openParty}
        onOpenRankedHall={() => showScreen('ranked_hall')}
        onQuickStartMode={quickStartMode}
        onOpenModal={openPanel}
        onOpenCurrencyEarn={() => openPanel('store', 'spirit_stone')}
        onOpenChatDrawer={openNewestChat}
        onInspectPlayer={(roleId) => openPanel('profile', roleId)}
        onOpenOpenWorld={() => showScreen('open_world')}
        onOpenStageMode={() => showScreen('stage_mode')}
        onToggleControlMode={toggleControlMode}
        onBackToGate={hasStakes ? () => setIsLeaving(true) : backToGate}
        onInviteFriend={inviteOrBook}
      />
      {isLeaving && (
        <ConfirmDialog
          title={say('返回山门', 'Back to the gate')}
          onConfirm={backToGate}
          onCancel={() => setIsLeaving(false)}
        >
          {say(
            `离开大厅超过 ${PLACE_KEPT_MS / 1000} 秒，就会退出队伍或房间，匹配也随之结束。`,
            `Unless you are back within ${PLACE_KEPT_MS / 1000} seconds, you leave your party or room, and any search ends.`,
          )}
        </ConfirmDialog>
      )}
    </>
  );
}

/**
 * Kept outside the component so that useEachDay gets the same function on every render. Without a
 * signed-in account it asks for nothing.
 */
const refreshSignedIn = () => apiClient.loggedIn && refreshAccountData();
