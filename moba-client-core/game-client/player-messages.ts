import type { GameClient } from '#client/game-client/game-client';
import { tell } from '#shared/text/translate';
import type { BattleHudToast } from '#shared/view/hud-snapshot';

/** A message in both languages. */
export interface MessagePair {
  zh: string;
  en: string;
}

interface MessageStyle {
  tone: BattleHudToast['tone'];
  durationMs: number;
  /** Where the touch controls show it for a different time. */
  touchMs?: number;
}

/** The page shows the message if there is a mouse, the touch controls draw it themselves. */
export function tellPlayer(
  { hud, mobileHud }: GameClient,
  { zh, en }: MessagePair,
  { tone, durationMs, touchMs = durationMs }: MessageStyle,
): void {
  hud.pushHudToast(tone, zh, en, durationMs);
  mobileHud.showToast(tell(zh, en), tone, touchMs);
}
