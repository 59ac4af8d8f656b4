import { StageModeView } from '#adventure/stage/hub/stage-mode-view.tsx';
import { refreshAccountData } from '#app/account/account-refresh';
import { useAdventureInputs } from '#app/adventure/adventure-inputs';
import { quickStartMode } from '#app/battle/launch/local-ready-check';
import { payOnDevice } from '#app/economy/device-wallet';
import { selectHero } from '#app/shell/selections-model';

export function ConnectedStageMode() {
  return (
    <StageModeView
      {...useAdventureInputs()}
      onAssetsUpdated={() => void refreshAccountData()}
      payOnDevice={payOnDevice}
      onRetestInTraining={trainWith}
    />
  );
}

function trainWith(heroId: string): void {
  selectHero(heroId);
  quickStartMode('training');
}
