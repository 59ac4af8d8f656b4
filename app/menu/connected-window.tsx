/*
 * Connects the window of store, account and settings to the app's state and navigation. The two
 * panels turn the subject they were opened with into a starting view and choose which ways out of
 * the window exist. The shared wrapper adds settings, key bindings, profile and the callbacks that
 * store changes. What the window reports as earned or bought flows back into the account here.
 */
import { setBalances, useAccount } from '#app/account/account-model';
import type { AssetsPatch } from '#app/account/account-profile';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import type { EarnAction } from '#app/economy/rewards/earning-guide';
import { STORE_TABS } from '#app/economy/store/store-state';
import { changeSettings, setKeybinds, useSettings } from '#app/settings/settings-model';
import { selectSkin } from '#app/shell/selections-model';
import { closePanel, openPanel, type PanelProps, showScreen, useIsInAdventure } from '#app/shell/shell-model';
import { isCurrencyId } from '#shared/economy/currencies';
import { showToast } from '#ui/layers/toast-store';
import { AccountAndSettingsModal, type AccountAndSettingsProps } from './account-and-settings-modal.tsx';

/** `subject` is a tab of the store, "item" for the items, or a currency to show the ways to earn it. */
export function StorePanel({ subject, onClose }: PanelProps) {
  const focus = isCurrencyId(subject) ? subject : undefined;
  const goods = subject === 'item' ? subject : undefined;
  // A currency wins over the rest and leads to "welfare", where the ways to earn it are shown;
  // "item" leads to "goods". An unknown subject gives undefined, which leaves the choice to
  // openingStoreState.
  const tab = focus ? 'welfare' : goods ? 'goods' : STORE_TABS.find((tab) => tab === subject);
  return (
    <ConnectedWindow
      {...IN_THE_LOBBY}
      initialTab="store"
      initialStoreTab={tab}
      initialGoods={goods}
      initialCurrencyFocus={focus}
      onClose={onClose}
    />
  );
}

/** `subject` is "account" for opening the account tab. */
export function SettingsPanel({ subject, onClose }: PanelProps) {
  const isAdventure = useIsInAdventure();
  // An adventure passes neither earning places, rune workshop nor replays. The recording tab, for
  // one, then leaves out its button.
  return (
    <ConnectedWindow
      {...(isAdventure ? IN_AN_ADVENTURE : IN_THE_LOBBY)}
      initialTab={subject === 'account' ? subject : 'settings'}
      onClose={onClose}
    />
  );
}

/**
 * Names the props that each caller must supply. The others are optional because the wrapper fills
 * them in or the window can do without them.
 */
type WindowOptions = Partial<AccountAndSettingsProps> &
  Pick<AccountAndSettingsProps, 'initialTab' | 'onOpenHudLayoutEditor' | 'onClose'>;

export function ConnectedWindow(options: WindowOptions) {
  const { settings, keybinds } = useSettings();
  // The options come last, so a caller can replace any default, even with an explicit undefined.
  // Note that selectSkin takes the skin before the hero, the reverse of the callback.
  return (
    <AccountAndSettingsModal
      {...{ settings, keybinds }}
      profile={useAccount(({ profile }) => profile)}
      onUpdateSettings={changeSettings}
      onUpdateKeybinds={setKeybinds}
      onSelectHeroSkin={(heroId, skinId) => selectSkin(skinId, heroId)}
      onAssetsUpdated={adoptAssets}
      onProfileUpdated={() => void refreshAccountData()}
      onToast={showToast}
      {...options}
    />
  );
}

/** Only for accounts. The wallet of the device updates the profile by itself. */
function adoptAssets(patch?: AssetsPatch): void {
  // Without a login there is no account to update, so the patch is dropped.
  if (!apiClient.loggedIn) return;
  if (patch?.balances) setBalances(patch.balances);
  // New balances are complete in the patch and need no reload. A new hero or skin, or no patch at
  // all, leaves the rest of the profile outdated, so it is loaded again.
  if (!patch || patch.ownedHeroId || patch.ownedSkinId) void refreshAccountData();
}

/**
 * Being a Record over EarnAction, this fails to compile when an action is added without a place to
 * go.
 */
const EARNING_PLACES: Record<EarnAction, () => void> = {
  battle: () => openPanel('play_modes'),
  // This place is a screen and not a panel, so the open panel has to be closed first or it would
  // stay in front.
  ranked() {
    closePanel();
    showScreen('ranked_hall');
  },
  tasks_activity: () => openPanel('tasks', 'activity'),
  tasks_online: () => openPanel('tasks', 'checkin'),
  tasks_event: () => openPanel('tasks', 'token'),
  cdk: () => openPanel('tasks', 'codes'),
  welfare_ads: () => openPanel('store', 'welfare'),
};

/**
 * Also the source of the layout editor callback for adventures, so it must be defined before that
 * constant.
 */
const IN_THE_LOBBY = {
  onEarnAction: (action: EarnAction) => EARNING_PLACES[action](),
  onOpenRuneWorkshop: () => openPanel('runes'),
  onOpenHudLayoutEditor: () => openPanel('hud_editor'),
  onOpenReplays: () => openPanel('watch_center', 'replays'),
};

/** Whoever signed out or went elsewhere from there would lose the way back. */
const IN_AN_ADVENTURE = { inBattle: true, onOpenHudLayoutEditor: IN_THE_LOBBY.onOpenHudLayoutEditor };
