/*
 * Binds the draft screen to a draft that the server hosts. The lobby model supplies the draft and
 * its chat, the inscription model supplies the pages, and actions go out through lobbyClient.
 * While there is no draft in the lobby, a veil covers the page.
 */
import { useInscriptions } from '#app/collection/inscriptions/inscription-model';
import { lobbyClient } from '#app/online/link/lobby-client';
import { LoadingVeil } from '#app/shell/loading-veil.tsx';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure } from '#app/shell/shell-model';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { actionsAsRequests } from './actions-as-requests';
import { type DraftActions, NO_WAY_OUT } from './draft-reading';
import { OnlineDraftScreen } from './online-draft-screen.tsx';

/**
 * Built once, because nothing in it depends on a render. Failed requests are shown to the player
 * here, so the screen need not handle them.
 */
const ACTIONS: DraftActions = {
  ...actionsAsRequests((request) => lobbyClient.call(request).catch(showFailure)),
  // Leaving needs the server. Without a connection the player is told so, and no request is sent.
  onLeave: () =>
    useLobby.getState().line === 'connected'
      ? lobbyClient.draftLeave().catch(showFailure)
      : showToast(say(...NO_WAY_OUT)),
  onSendChat: lobbyClient.sendDraftChat,
};

export function ConnectedDraft() {
  const { zh } = useI18n();
  // Its fields are spread into the screen as props, so a change to the draft renders the screen
  // again.
  const online = useLobby((lobby) => lobby.onlineDraft);
  const chatLines = useLobby((lobby) => lobby.draftChat);
  // Unsaved changes are not shown, because the server uses the saved pages.
  const { pages, activePageId } = useInscriptions(({ store, lastSaved }) => lastSaved ?? store);
  // The draft is over and its match is about to start.
  if (!online) return <LoadingVeil isZh={zh} fullscreen />;
  return (
    <OnlineDraftScreen
      {...online}
      {...ACTIONS}
      chatLines={chatLines}
      localInscriptionPages={pages}
      activeInscriptionPageId={activePageId}
    />
  );
}
