import { StageModeView } from '#adventure/stage-mode/hub/stage-mode-view.tsx';
import { refreshAccountData } from '#app/account/account-refresh';
import { useAdventureInputs } from '#app/adventure/adventure-inputs';
import { tryHero } from '#app/battle/launch/player-launches';
import { canDraw3d } from '#app/shell/picture-quality';
import { useSelections } from '#app/shell/selections-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';

export function ConnectedStageMode() {
  const { skinOf, ...inputs } = useAdventureInputs();
  return (
    <StageModeView
      {...inputs}
      skinId={skinOf(inputs.heroId)}
      onAssetsUpdated={() => void refreshAccountData()}
      canDraw={canDraw3d}
      onRetestInTraining={trainWith}
    />
  );
}

function trainWith(heroId: string): void {
  tryHero(getUiHero(heroId), useSelections.getState().skins.get(heroId));
}
