/*
 * Asks for confirmation before leaving the game: confirming calls `leaveGame`, while cancelling
 * only sets `isAsked` to false in the shared store and leaves everything else as it was.
 */
import { leaveGame, useLeaveQuestion } from '#app/boot/back-button';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

export function LeaveQuestion() {
  const { say } = useI18n();
  return (
    <ConfirmDialog
      title={say('退出游戏', 'Leave the game')}
      confirmLabel={say('退出', 'Leave')}
      cancelLabel={say('留下', 'Stay')}
      onConfirm={leaveGame}
      onCancel={() => useLeaveQuestion.setState({ isAsked: false })}
    >
      {say('要离开穹沙冲突吗？', 'Do you want to leave Vantor Rift?')}
    </ConfirmDialog>
  );
}
