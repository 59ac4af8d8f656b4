import { type BattleState, useBattle } from '#app/battle/battle-model';
import { getModeRules } from '#core/map/mode-rules';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

/** Whether leaving would throw a match away. Watchers, practice and matches that are over have nothing to lose. */
export function hasStakes({ launch, hud }: BattleState): boolean {
  if (!launch || launch.spectate || hud?.winner !== null) return false;
  return !getModeRules(launch.modeId).isTrainingMode;
}

interface LeaveQuestionProps {
  /** Whether the player wants to begin anew, instead of leaving for the lobby. */
  restarts: boolean;
  onConfirm: () => void;
  onCancel: () => void;
}

export function LeaveQuestion({ restarts, onConfirm, onCancel }: LeaveQuestionProps) {
  const { say } = useI18n();
  const isOnline = useBattle(({ launch }) => launch?.kind === 'online');
  const isRanked = useBattle(({ launch }) => launch?.isRanked);
  // An online match can't be repeated.
  const isRepeated = restarts && !isOnline;
  return (
    <ConfirmDialog
      title={isRepeated ? say('重新开局', 'Restart') : say('离开对局', 'Leave the match')}
      confirmLabel={isRepeated ? undefined : say('离开', 'Leave')}
      cancelLabel={isRepeated ? undefined : say('留下', 'Stay')}
      danger
      onConfirm={onConfirm}
      onCancel={onCancel}
    >
      {isOnline
        ? say(
            '英雄将由 AI 托管，胜负照常计入战绩。离场过久则没有奖励；若无玩家在场，本局数分钟后即告负。结束前可随时重返，但不能参加其他联机对局。',
            'Autopilot plays your hero, and the result counts for you. Stay away too long and you earn nothing. If no player stays, the match is lost within minutes. Until it ends you can come back, but not play another online one.',
          )
        : say('本局将不作结算，也没有奖励。', 'This match ends without a result, and you earn nothing.')}
      {isRanked &&
        say(
          '排位对局落败扣除胜点，缺席赢下则不加胜点。',
          ' In ranked, a defeat costs LP, and a win in your absence gives none.',
        )}
    </ConfirmDialog>
  );
}
