import { MatchVoice } from '#app/battle/screen/match-voice.tsx';
import styles from './battle-screen.module.css';

/**
 * Voice chat on desktops; phones have it in the chat drawer. Clicks do not take the keyboard focus, which the
 * battle needs.
 */
export function VoiceDock() {
  return (
    <div className={styles.voiceDock} onMouseDownCapture={(event) => event.preventDefault()}>
      <MatchVoice popoverPlacement="top-right" />
    </div>
  );
}
