/*
 * Connects the stage mode to the app: the shared inputs, the skin of the chosen hero, account
 * refreshes and a way into training.
 */
import { useState } from 'react';
import { StageModeView } from '#adventure/stage-mode/hub/stage-mode-view.tsx';
import { useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { useAdventureInputs } from '#app/adventure/adventure-inputs';
import { tryHero } from '#app/battle/launch/player-launches';
import { canDraw3d } from '#app/shell/picture-quality';
import { useSelections } from '#app/shell/selections-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';

export function ConnectedStageMode() {
  const { skinOf, ...inputs } = useAdventureInputs();
  // Remembers the account at mounting; the state is never set again.
  const [accountId] = useState(apiClient.accountId);
  // True as soon as another account, or none, has taken the place of the remembered one.
  const isLoginOver = useAccount(() => apiClient.accountId !== accountId);
  return (
    <StageModeView
      {...inputs}
      isLoginOver={isLoginOver}
      skinId={skinOf(inputs.heroId)}
      onAssetsUpdated={() => void refreshAccountData()}
      canDraw={canDraw3d}
      onRetestInTraining={trainWith}
    />
  );
}

/**
 * Runs from a callback, outside rendering, so it reads the store directly.
 */
function trainWith(heroId: string): void {
  tryHero(getUiHero(heroId), useSelections.getState().skins.get(heroId));
}
