import { noteMatchEnd } from '#app/battle/launch/left-match';
import { UNFINISHED_MATCH_ID } from '#app/battle/launch/unfinished-match';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

/** Asked before the match against bots that waits on this device is thrown away, or replaced by another. */
export function GiveUpQuestion({ onGivenUp, onClose }: { onGivenUp?: () => void; onClose: () => void }) {
  const { say } = useI18n();
  const giveUp = () => {
    noteMatchEnd(UNFINISHED_MATCH_ID);
    onClose();
    onGivenUp?.();
  };
  return (
    <ConfirmDialog
      danger
      title={say('放弃对局', 'Give up the match')}
      confirmLabel={say('放弃', 'Give up')}
      onConfirm={giveUp}
      onCancel={onClose}
    >
      {say('放弃后，暂停中的人机对局无法再继续。', 'Your paused match against bots will be lost for good.')}
    </ConfirmDialog>
  );
}
