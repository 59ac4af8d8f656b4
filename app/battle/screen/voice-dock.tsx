import { KEEPS_FOCUS } from '#app/battle/hud/pieces.tsx';
import { MatchVoice } from '#app/battle/screen/match-voice.tsx';
import styles from './battle-screen.module.css';

/** Voice chat on desktops; phones have it in the chat drawer. */
export function VoiceDock() {
  return (
    <div className={styles.voiceDock} {...KEEPS_FOCUS}>
      <MatchVoice popoverPlacement="top-right" />
    </div>
  );
}
