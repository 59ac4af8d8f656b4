/*
 * Asks a player who has company whether to start a bot match alone or turn to the others instead.
 * The first button only calls back to the parent, while the second acts here: it closes the panel,
 * then opens the custom rooms, switches the party's mode or goes back to the company. The party
 * and the custom room in the lobby store decide which of these happens and what the button says.
 */
import { returnToCompany } from '#app/battle/launch/launch-battle';
import { enterPartyMode } from '#app/lobby/party-actions';
import { useLobby } from '#app/shell/lobby-model';
import { closePanel, openPanel } from '#app/shell/shell-model';
import { deviceModeOf, modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import type { PlayModeLaunchRequest } from './mode-cards';

/**
 * Takes a whole launch request spread into it, but only `modeId` is required. `queueKind` is
 * accepted and not read.
 */
interface MatesQuestionProps extends Partial<PlayModeLaunchRequest> {
  modeId: string;
  onAlone: () => void;
  onClose: () => void;
}

/** A match against bots on the device is played alone. Whoever has others around him may have meant one with them. */
export function MatesQuestion({ modeId, aiTier, onAlone, onClose }: MatesQuestionProps) {
  const { say } = useI18n();
  // Needs a mode that `deviceModeOf` knows, because `mode` is read without a check from here on.
  const mode = deviceModeOf(modeId)!;
  // A party can't queue for a duel, nor fight among itself.
  const isForRoom = useLobby((lobby) => lobby.party !== null) && mode.partyMax === 1;
  // A room set to 'classic_5v5' is another one when the question is about 'aram', so the button
  // offers the way back instead of playing together.
  const isRoomForOther = useLobby(
    ({ customRoom: room }) => room !== null && modeIdFromMatchInfo(room.mapMode, room.ruleset) !== modeId,
  );
  const together = isRoomForOther ? say('返回房间', 'Back to the room') : say('一起对战', 'Play together');
  const playTogether = () => {
    // Read at the press, not at the last render, so that the leader check sees the present party.
    const { party, roleId } = useLobby.getState();
    // Has to come first, or it would close the rooms panel opened below.
    closePanel();
    if (isForRoom) {
      returnToCompany();
      return openPanel('rooms', mode.mapMode);
    }
    // Only the leader passes the mode and tier on. Other members just go back to their company.
    if (party?.leaderRoleId === roleId) return enterPartyMode(mode.id, aiTier);
    returnToCompany();
  };
  const buttons = (
    <>
      <Button onClick={onAlone}>{say('独自开始', 'Play alone')}</Button>
      <Button variant="gold" onClick={playTogether}>
        {isForRoom ? say('自定义房间', 'Custom rooms') : together}
      </Button>
    </>
  );
  return (
    <Window title={say('有人在等你', 'Others are waiting')} size="small" footer={buttons} onClose={onClose}>
      {say(
        '独自开始，其他人就要等你打完这一局。',
        'If you play alone, the others wait until your match is over.',
      )}
      {isForRoom && say('想与道友对决，请开自定义房间。', ' To fight your friends, open a custom room.')}
    </Window>
  );
}
