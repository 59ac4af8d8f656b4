import { raiseBadges } from '#app/account/account-model';
import { hasChangedElsewhere, refreshAccountData, refreshServerStats } from '#app/account/account-refresh';
import { loadCloudSettings } from '#app/account/cloud-settings';
import { lookForLeftMatch } from '#app/battle/launch/left-match';

/** Loads the number of players, and what has been bought, chosen or won on the player's other devices since. */
export async function keepCurrent(regionId: string): Promise<void> {
  await refreshServerStats(regionId);
  if (hasChangedElsewhere()) loadMissedChanges();
}

/** Loads what may have changed while nobody reported it to this page. Open windows load their content again, too. */
export function loadMissedChanges(): void {
  void refreshAccountData();
  void loadCloudSettings(true);
  raiseBadges('social', 'sectChanges', 'tribunalVerdicts');
  void lookForLeftMatch();
}
