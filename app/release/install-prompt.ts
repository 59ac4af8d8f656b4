import { create } from 'zustand';

interface InstallOffer extends Event {
  prompt(): Promise<{ outcome: 'accepted' | 'dismissed' }>;
}

interface InstallPromptState {
  offer: InstallOffer | null;
  isInstalled: boolean;
  isIOS: boolean;
}

export const useInstallPrompt = create<InstallPromptState>(() => ({
  offer: null,
  isInstalled: false,
  isIOS: false,
}));

const markInstalled = () => useInstallPrompt.setState({ isInstalled: true, offer: null });

/**
 * Called when the page starts, because browsers offer the installation only once, possibly before the button
 * is visible.
 */
export function trackInstallPrompt(): void {
  useInstallPrompt.setState({
    isInstalled:
      matchMedia('(display-mode: standalone)').matches ||
      ('standalone' in navigator && navigator.standalone === true),
    isIOS: /iphone|ipad|ipod/i.test(navigator.userAgent),
  });
  addEventListener('beforeinstallprompt', (offer) => {
    offer.preventDefault();
    useInstallPrompt.setState({ offer: offer as InstallOffer });
  });
  addEventListener('appinstalled', markInstalled);
}

/** Shows the browser's installation dialog and returns whether the player accepted. */
export async function installApp(): Promise<boolean> {
  const choice = await useInstallPrompt
    .getState()
    .offer?.prompt()
    .catch(() => undefined);
  // Browsers may refuse to show the dialog again after it was dismissed, until they make a new offer.
  if (!choice) useInstallPrompt.setState({ offer: null });
  if (choice?.outcome !== 'accepted') return false;
  markInstalled();
  return true;
}
