import { useAccount } from '#app/account/account-model';
import { VoiceControlButton } from '#app/lobby/voice/voice-control-button.tsx';
import styles from './battle-screen.module.css';

/** Team voice at a desk; a phone has it in the chat drawer. A click takes no focus, which the battle's keys need. */
export function VoiceDock() {
  if (!useAccount((account) => account.online)) return null;
  return (
    <div className={styles.voiceDock} onMouseDownCapture={(event) => event.preventDefault()}>
      <VoiceControlButton scope="match" compact popoverPlacement="top-right" />
    </div>
  );
}
