/*
 * Wraps a confirm dialog whose body states the price of quitting: costsOfGivingUp picks the text
 * and mentions spent stamina unless isFreeRun finds that the run cost none.
 */
import type { StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { say } from '#ui/language/i18n';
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
  useI18n();
  return (
    <ConfirmDialog danger {...dialog}>
      {costsOfGivingUp(launch)}
    </ConfirmDialog>
  );
}

export function costsOfGivingUp(launch: StageLaunch): string {
  return isFreeRun(launch)
    ? say('本次挑战不作结算。', "This run won't count.")
    : say('本次挑战不作结算，已消耗的仙露不会返还。', "This run won't count, and its stamina stays spent.");
}

/**
 * A practice replay is free even where the stage has a price, so practiceReplay with a staminaCost
 * of 6 still gives true.
 */
export function isFreeRun({ practiceReplay, stage }: StageLaunch): boolean {
  return practiceReplay || stage.staminaCost === 0;
}
