import type { GameClient } from '#client/game-client/game-client';
import { EMOTE_REFUSED } from '#client/game-client/orders/refusal-texts';
import { tellPlayer } from '#client/game-client/player-messages';
import type { WireEventOf } from '#shared/wire/event-record';
import { WireCommandType, type WireEventType } from '#shared/wire/wire-enums';

/** Emotes with higher numbers are stickers. */
const LAST_ANIMATED_EMOTE = 4;
const ECHO_MS = 1500;
const VOICE_LINES = new Map([
  [2, 'dance'],
  [3, 'cheer'],
  [4, 'salute'],
]);

/** The emotes of the heroes: animations, or stickers above their heads. */
export class Emotes {
  /** When the player started each emote. They are shown before the match reports them. */
  private readonly startedMs = new Map<number, number>();

  constructor(private readonly client: GameClient) {}

  /** Returns whether the emote was sent. It is not sent if the hero cannot play it at the moment. */
  play(emoteId: number): boolean {
    const { audio, latestUnitById, platform, session } = this.client;
    audio.unlock();
    const id = session.getLocalHeroId();
    if (id <= 0) return false;
    const hero = latestUnitById.get(id);
    // Nobody would see a dead hero's sticker.
    if (hero?.alive === false || !this.show(id, emoteId)) {
      tellPlayer(this.client, EMOTE_REFUSED, EMOTE_REFUSED);
      return false;
    }
    if (emoteId > LAST_ANIMATED_EMOTE) audio.playSfx('ping');
    else if (!hero?.heroId || !audio.playHeroVo(hero.heroId, VOICE_LINES.get(emoteId) ?? 'taunt', true))
      audio.playSfx('taunt');
    this.startedMs.set(emoteId, platform.now());
    session.sendCommand({ type: WireCommandType.Emote, emoteId });
    return true;
  }

  /** Called when the match reports an emote. */
  receive({ senderId, emoteId }: WireEventOf<typeof WireEventType.Emote>): void {
    const { mutedUnitIds, platform, session } = this.client;
    const startedMs = this.startedMs.get(emoteId) ?? -Infinity;
    const isEcho = senderId === session.getLocalHeroId() && platform.now() - startedMs < ECHO_MS;
    if (!isEcho && !mutedUnitIds.has(senderId)) this.show(senderId, emoteId);
  }

  private show(unitId: number, emoteId: number): boolean {
    const { overlay3d, units } = this.client;
    if (emoteId <= LAST_ANIMATED_EMOTE) return units.triggerEmoteAnimation(unitId, emoteId);
    overlay3d.stickers.show(unitId, emoteId);
    return true;
  }
}
