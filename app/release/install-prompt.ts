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

/** From the page's start on: a browser makes its offer once, before any screen with the button shows. */
export function trackInstallPrompt(): void {
  useInstallPrompt.setState({
    isInstalled:
      matchMedia('(display-mode: standalone)').matches ||
      ('standalone' in navigator && navigator.standalone === true),
    isIOS: isAppleTouchDevice(navigator),
  });
  addEventListener('beforeinstallprompt', (offer) => {
    offer.preventDefault();
    useInstallPrompt.setState({ offer: offer as InstallOffer });
  });
  addEventListener('appinstalled', markInstalled);
}

/** An iPad calls itself a Mac, but no Mac can be touched. */
function isAppleTouchDevice({ userAgent, maxTouchPoints }: Pick<Navigator, 'userAgent' | 'maxTouchPoints'>) {
  return /iphone|ipad|ipod/i.test(userAgent) || (/macintosh/i.test(userAgent) && maxTouchPoints > 1);
}

/** Returns whether the player has accepted. */
export async function installApp(): Promise<boolean> {
  // A browser may refuse to show a dismissed offer again.
  const choice = await useInstallPrompt
    .getState()
    .offer?.prompt()
    .catch(() => undefined);
  if (choice?.outcome !== 'accepted') return false;
  markInstalled();
  return true;
}
