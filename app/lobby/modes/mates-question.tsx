import { returnToCompany } from '#app/battle/launch/launch-battle';
import { enterPartyMode } from '#app/lobby/party-actions';
import { useLobby } from '#app/shell/lobby-model';
import { closePanel } from '#app/shell/shell-model';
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

/** A match against bots on the device is played alone. Whoever has others around him may have meant one with them. */
export function MatesQuestion({ modeId, aiTier, onAlone, onClose }: MatesQuestionProps) {
  const { say } = useI18n();
  const playTogether = () => {
    const { party, roleId } = useLobby.getState();
    closePanel();
    if (party?.leaderRoleId === roleId) return enterPartyMode(deviceModeOf(modeId)!.id, aiTier);
    returnToCompany();
  };
  const buttons = (
    <>
      <Button onClick={onAlone}>{say('独自开始', 'Play alone')}</Button>
      <Button variant="gold" onClick={playTogether}>
        {say('一起对战', 'Play together')}
      </Button>
    </>
  );
  return (
    <Window
      title={say('有人在等你', 'Others are waiting for you')}
      size="small"
      footer={buttons}
      onClose={onClose}
    >
      {say(
        '独自开始，其他人就要等你打完这一局。',
        'If you play alone, the others wait until your match is over.',
      )}
    </Window>
  );
}
