import type { StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

interface GiveUpDialogProps {
  launch: StageLaunch;
  title: string;
  confirmLabel: string;
  onConfirm(): void;
  onCancel(): void;
}

/** Asks before a run is lost, with what it has cost. */
export function GiveUpDialog({ launch, ...dialog }: GiveUpDialogProps) {
  const { say } = useI18n();
  return (
    <ConfirmDialog danger {...dialog}>
      {isFreeRun(launch)
        ? say('本次挑战不作结算。', "This run won't count.")
        : say(
            '本次挑战不作结算，已消耗的仙露不会返还。',
            "This run won't count, and its stamina stays spent.",
          )}
    </ConfirmDialog>
  );
}

export function isFreeRun({ practiceReplay, stage }: StageLaunch): boolean {
  return practiceReplay || stage.staminaCost === 0;
}
