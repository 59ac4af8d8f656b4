import { useAccount } from '#app/account/account-model';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import styles from './battle-screen.module.css';

/**
 * Voice chat on desktops; phones have it in the chat drawer. Clicks do not take the keyboard focus, which the
 * battle needs.
 */
export function VoiceDock() {
  if (!useAccount((account) => account.online)) return null;
  return (
    <div className={styles.voiceDock} onMouseDownCapture={(event) => event.preventDefault()}>
      <VoiceControlButton scope="match" compact popoverPlacement="top-right" />
    </div>
  );
}
