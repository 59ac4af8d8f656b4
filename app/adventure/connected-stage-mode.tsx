import { StageModeView } from '#adventure/stage/hub/stage-mode-view.tsx';
import { useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { quickStartMode } from '#app/lobby/local-ready-check';
import { useSettings } from '#app/settings/settings-model';
import { readStored, writeStored } from '#app/settings/stored-record';
import { selectHero, useSelections } from '#app/shell/selections-model';
import { showScreen } from '#app/shell/shell-model';
import { createViewAudio } from '#app/shell/shell-sound';
import { useViewport } from '#app/shell/viewport-model';
import { showToast } from '#ui/layers/toast-store';

const DEVICE = { read: readStored, write: writeStored };

export function ConnectedStageMode() {
  const { heroId, skins } = useSelections();
  return (
    <StageModeView
      {...useSettings()}
      account={apiClient}
      device={DEVICE}
      heroId={heroId}
      skinId={skins.get(heroId)}
      playerName={useAccount(({ profile }) => profile.summonerName)}
      effectiveControlMode={useViewport((viewport) => viewport.controlMode)}
      createAudio={createViewAudio}
      onToast={showToast}
      onAssetsUpdated={() => void refreshAccountData()}
      onRetestInTraining={trainWith}
      onExit={() => showScreen('title')}
    />
  );
}

function trainWith(heroId: string): void {
  selectHero(heroId);
  quickStartMode('training');
}
