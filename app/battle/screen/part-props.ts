/*
 * Hands a battle part its running session and a callback for closing.
 */
import type { BattleSession } from '#app/battle/session/battle-session';

export interface BattlePartProps {
  session: BattleSession;
  onClose: () => void;
}
