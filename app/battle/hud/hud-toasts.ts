import { useEffect } from 'react';
import { useHud } from '#app/battle/hud/use-hud';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const TONES = { info: 'plain', warn: 'gold', error: 'cinnabar', success: 'jade' } as const;

/** Shows messages about orders and purchases with the app's toasts, which are also visible above the shop. */
export function HudToasts(): null {
  const toast = useHud(({ hudToast }) => hudToast && { ...hudToast });
  useEffect(() => {
    if (toast)
      showToast(say(toast.messageZh, toast.messageEn), { tone: TONES[toast.tone], ms: toast.durationMs });
  }, [toast]);
  return null;
}
