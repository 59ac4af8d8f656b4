import { type ComponentProps, useSyncExternalStore } from 'react';
import { hasHumanTeammate } from '#app/battle/hud/hud-texts';
import { useHud } from '#app/battle/hud/use-hud';
import { teamVoice } from '#app/online/voice/team-voice';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import { useLobby } from '#app/shell/lobby-model';

/** The voice chat of a match. Whoever has only bots around has nobody to talk to, and does not see it. */
export function MatchVoice({
  popoverPlacement,
}: Pick<ComponentProps<typeof VoiceControlButton>, 'popoverPlacement'>) {
  const { connected } = useSyncExternalStore(teamVoice.subscribe, teamVoice.getSnapshot);
  const hasParty = useLobby(({ party }) => (party?.members.length ?? 0) > 1);
  const hasTeammate = useHud(hasHumanTeammate);
  if (!connected && !hasParty && !hasTeammate) return null;
  return <VoiceControlButton scope="match" compact popoverPlacement={popoverPlacement} />;
}
