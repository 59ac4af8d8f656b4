import { useEffect } from 'react';
import { appAudio } from '#client/interface-audio/app-audio';
import type { DraftActions, DraftReading } from './draft-reading';

/** The same actions, with sounds for bans and picks. The buttons wait for what they return. */
export function withDraftSounds<Actions extends DraftActions>(actions: Actions): Actions {
  const sounding: Pick<DraftActions, 'onBan' | 'onPick'> = {
    onBan(heroId) {
      if (heroId) appAudio.playDraftBan(heroId);
      else appAudio.playSfx('ui_click', 0.6);
      return actions.onBan(heroId);
    },
    onPick(heroId) {
      appAudio.playDraftLock(heroId);
      return actions.onPick(heroId);
    },
  };
  return { ...actions, ...sounding };
}

/** Plays a sound when the player's turn begins and ticks during the last seconds. */
export function useTurnSounds(
  { isMyBanTurn, isMyPickTurn, phase }: DraftReading,
  urgentSecond: number,
): void {
  const turn = isMyBanTurn || isMyPickTurn ? phase : undefined;
  useEffect(() => {
    if (turn) appAudio.playSfx('ui_draft_your_turn', 0.88);
  }, [turn]);
  useEffect(() => {
    if (turn && urgentSecond > 0) appAudio.playSfx('ui_countdown_tick', 0.72);
  }, [turn, urgentSecond]);
}
