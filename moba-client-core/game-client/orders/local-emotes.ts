import type { GameClient } from '#client/game-client/game-client';
import { WireCommandType } from '#shared/wire/wire-enums';

/** Emotes with higher numbers are stickers. */
export const LAST_ANIMATED_EMOTE = 4;
const VOICE_LINES = new Map([
  [2, 'dance'],
  [3, 'cheer'],
  [4, 'salute'],
]);

/** Returns whether the emote was sent. It is not sent if the hero cannot play it at the moment. */
export function playLocalEmote(
  { audio, session, units, latestUnitById }: GameClient,
  emoteId: number,
): boolean {
  audio.unlock();
  const id = session.getLocalHeroId();
  if (id <= 0) return false;
  if (emoteId > LAST_ANIMATED_EMOTE) audio.playSfx('ping');
  else if (units.triggerEmoteAnimation(id, emoteId)) {
    const heroId = latestUnitById.get(id)?.heroId;
    if (!heroId || !audio.playHeroVo(heroId, VOICE_LINES.get(emoteId) ?? 'taunt', true))
      audio.playSfx('taunt');
  } else return false;
  session.sendCommand({ type: WireCommandType.Emote, emoteId });
  return true;
}
