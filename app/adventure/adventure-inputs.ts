/*
 * Gathers what the adventure views need from the app's stores: settings, selections, account,
 * sound and ways to other screens. Loading the module also registers the adventure names for
 * translation, before a view can render.
 */
import { useMemo } from 'react';
import { adventureNames } from '#adventure/adventure-names';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { useSettings } from '#app/settings/settings-model';
import { deviceRecords } from '#app/settings/stored-record';
import { affordableQuality } from '#app/shell/picture-quality';
import { useSelections } from '#app/shell/selections-model';
import { openPanel, showScreen } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import { appAudio } from '#client/interface-audio/app-audio';
import { addNames } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

addNames(adventureNames());

/** Data and callbacks of the app for both adventures. */
export function useAdventureInputs() {
  const { heroId, skins } = useSelections();
  // The raw settings are split off so that the views get a copy with a picture quality the device
  // can afford. The memo keeps that copy the same object until the settings change.
  const { settings, ...controls } = useSettings();
  return {
    ...controls,
    settings: useMemo(() => ({ ...settings, quality: affordableQuality(settings.quality) }), [settings]),
    account: apiClient,
    device: deviceRecords,
    heroId,
    // Undefined for a hero without a chosen skin.
    skinOf: (id: string) => skins.get(id),
    playerName: useAccount(({ profile }) => profile.summonerName),
    effectiveControlMode: useViewport((viewport) => viewport.controlMode),
    audio: appAudio,
    onToast: showToast,
    onExit: () => showScreen('title'),
    onOpenSettings: () => openPanel('settings'),
  };
}
