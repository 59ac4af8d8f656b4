import { enterPartyMode, openParty } from '#app/lobby/party-actions';
import { useLobby } from '#app/shell/lobby-model';
import { closePanel, openPanel, showScreen } from '#app/shell/shell-model';
import { deviceModeOf } from '#shared/lobby/match-modes';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import type { PlayModeLaunchRequest } from './mode-cards';

interface MatesQuestionProps extends Partial<PlayModeLaunchRequest> {
  modeId: string;
  onAlone: () => void;
  onClose: () => void;
}

/** A match against bots on the device leaves the player's party or room behind, so he may mean one with them. */
export function MatesQuestion({ modeId, aiTier, onAlone, onClose }: MatesQuestionProps) {
  const { say } = useI18n();
  const isInRoom = useLobby(({ customRoom }) => customRoom !== null);
  const isLeader = useLobby(
    ({ party, customRoom, roleId }) => (customRoom?.hostId ?? party?.leaderRoleId) === roleId,
  );
  const playTogether = () => {
    if (isInRoom) {
      // The question is also asked on the results of a match.
      showScreen('title');
      return openPanel('rooms');
    }
    closePanel();
    return isLeader ? enterPartyMode(deviceModeOf(modeId)!.id, aiTier) : openParty();
  };
  const buttons = (
    <>
      <Button onClick={onAlone}>{say('独自开始', 'Play alone')}</Button>
      <Button variant="gold" onClick={playTogether}>
        {say('一起对战', 'Play together')}
      </Button>
    </>
  );
  const together = isInRoom
    ? say('一起对战时，由房主开始对局。', 'Together, the host starts the match.')
    : say('一起对战时，由队长选择模式并开始匹配。', 'Together, your leader chooses the mode and starts.');
  return (
    <Window
      title={
        isInRoom
          ? say('房间里有人在等你', 'Your room is waiting')
          : say('队友在等你', 'Your party is waiting')
      }
      size="small"
      footer={buttons}
      onClose={onClose}
    >
      {isLeader
        ? say(
            '独自开始，其他人就要等你打完这一局。',
            'If you play alone, the others wait until your match is over.',
          )
        : together}
    </Window>
  );
}
