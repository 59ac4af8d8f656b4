/*
 * Asks for consent before the player moves to the party whose code waits in `wantedPartyCode`.
 * Confirming, cancelling and unmounting all end by clearing that code.
 */
import { useEffect } from 'react';
import { moveToParty } from '#app/lobby/party-actions';
import { useLobby } from '#app/shell/lobby-model';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

const close = () => useLobby.setState({ wantedPartyCode: null });

export function JoinQuestion() {
  const { say } = useI18n();
  const code = useLobby((lobby) => lobby.wantedPartyCode);
  // When a match begins, the question is void.
  useEffect(() => close, []);
  // `finally` clears the code even if the move fails. Without a code, confirming does nothing.
  return (
    <ConfirmDialog
      title={say('加入别的队伍', 'Join another party')}
      confirmLabel={say('加入', 'Join')}
      onConfirm={() => code && moveToParty(code).finally(close)}
      onCancel={close}
    >
      {say('你会离开当前队伍或房间，道友将留在原处。', 'You leave your own party or room. The others stay.')}
    </ConfirmDialog>
  );
}
