import { useEffect, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { useHud } from '#app/battle/hud/use-hud';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { Badge } from '#ui/marks/badge.tsx';

const TONES = { info: 'plain', warn: 'gold', error: 'cinnabar', success: 'jade' } as const;

/**
 * Shows messages about orders and purchases. They are small, because a skill that cools down is pressed again and
 * again. Above an open panel, such as the shop, they are the app's toasts.
 */
export function HudToasts() {
  const toast = useHud(({ hudToast }) => hudToast && { ...hudToast });
  const [badge, setBadge] = useState<typeof toast>();
  useEffect(() => {
    const isCovered = useBattle.getState().panels.size > 0;
    setBadge(isCovered ? null : toast);
    if (toast && isCovered)
      showToast(say(toast.messageZh, toast.messageEn), { tone: TONES[toast.tone], ms: toast.durationMs });
  }, [toast]);
  return badge && <Badge tone={TONES[badge.tone]}>{say(badge.messageZh, badge.messageEn)}</Badge>;
}
