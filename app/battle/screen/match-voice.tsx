/*
 * Offers the compact voice button of the match while the current snapshot says there is somebody
 * to talk to. Otherwise the result is false, which React renders as nothing.
 */
import type { ComponentProps } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { canTalkToSomebody } from '#app/battle/session/voice-buttons';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';

/** The voice chat of a match. */
export function MatchVoice({
  popoverPlacement,
}: Pick<ComponentProps<typeof VoiceControlButton>, 'popoverPlacement'>) {
  const isUseful = useBattle(({ hud }) => canTalkToSomebody(hud));
  return isUseful && <VoiceControlButton scope="match" compact popoverPlacement={popoverPlacement} />;
}
