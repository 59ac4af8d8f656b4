/*
 * Explains why a battle can't go on and offers a way back to the lobby and mostly a new attempt.
 * The kind of failure picks the words from one of three tables, which differ by whether the match
 * is against bots, online or neither. The online and bot tables start from the general one and
 * replace just the kinds whose outlook differs there. Leaving asks first where that would give up
 * a battle that could be resumed.
 */
import { useState } from 'react';
import { type BattleFailure, useBattle } from '#app/battle/battle-model';
import { leaveBattle, retryBattle } from '#app/battle/launch/launch-battle';
import { hasStakes, LeaveQuestion } from '#app/battle/screen/leave-question.tsx';
import { fightsBots } from '#battle/launch-config';
import { PICTURE_TROUBLES } from '#client/render/picture-troubles';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Empty } from '#ui/surfaces/list.tsx';

/** `again` names what a new attempt does, if it does more than repeat the failed one. */
type Words = Record<BattleFailure['kind'], { title: TextPair; advice: TextPair; again?: TextPair }>;

/**
 * The order matters, as later entries replace those spread in before them. `context_lost` keeps
 * its shared title and advice and only gains a name for the new attempt.
 */
const WORDS: Words = {
  ...PICTURE_TROUBLES,
  context_lost: { ...PICTURE_TROUBLES.context_lost, again: ['从头开始', 'Start over'] },
  load_failed: {
    title: ['未能进入战场', "Couldn't enter the battle"],
    advice: [
      '载入时出了差错，请检查网络后重试。',
      'Something went wrong while loading. Check your connection and try again.',
    ],
  },
  match_stopped: {
    title: ['对局意外中止', 'The battle has stopped'],
    advice: ['对局出了差错，无法继续。', "Something went wrong, and the battle can't go on."],
  },
  connection_lost: {
    title: ['未能重连战场', "Couldn't reconnect"],
    advice: [
      '对局可能仍在进行。请检查网络后重试。',
      'The match may still be on. Check your connection and try again.',
    ],
  },
  connection_ended: {
    title: ['连接已断开', 'Disconnected'],
    advice: ['服务器结束了你与本局的连接。', 'The server has ended your connection to this match.'],
  },
};

/**
 * `as const` makes this a pair of fixed length, which can be spread into the two parameters of
 * `say`.
 */
const RETRY = ['重试', 'Try again'] as const;
const REJOIN = ['重返战场', 'Rejoin'] as const;

/** A match on a server doesn't wait for a player whose device has failed. */
const WORDS_ONLINE: Words = {
  ...WORDS,
  context_lost: {
    title: PICTURE_TROUBLES.context_lost.title,
    advice: [
      '显卡暂时中断了绘图，但对局仍在进行。画面恢复后即可继续。',
      'The graphics card has stopped drawing, but the match is still on. You can go on as soon as the picture is back.',
    ],
    again: REJOIN,
  },
  match_stopped: {
    title: PICTURE_TROUBLES.context_lost.title,
    advice: [
      '画面出了差错，但对局仍在进行。请重返战场。',
      'Something went wrong here, but the match is still on. Please rejoin it.',
    ],
    again: REJOIN,
  },
};

/** A match against bots can go on where it was. */
const WORDS_AGAINST_BOTS: Words = {
  ...WORDS,
  context_lost: { ...WORDS.context_lost, again: REJOIN },
  match_stopped: {
    title: WORDS.match_stopped.title,
    advice: [
      '对局出了差错，但可以从中断处继续。',
      'Something went wrong, but the match can go on from there.',
    ],
    again: REJOIN,
  },
};

/**
 * `useBattle(hasStakes)` has to stay first in its condition. Behind one of the other checks, the
 * hook would be skipped on some renders, which React doesn't allow.
 */
export function FailureNotice({ failure: { kind, detail } }: { failure: BattleFailure }) {
  const { say, translate } = useI18n();
  const isOnline = useBattle(({ launch }) => launch?.kind === 'online');
  const isAgainstBots = useBattle(({ launch }) => launch !== null && fightsBots(launch));
  // Bots are checked first, so a match that is both online and against bots gets the bots' words.
  // For `match_stopped` that means going on from the break, not rejoining a match that went on
  // meanwhile.
  const words = isAgainstBots ? WORDS_AGAINST_BOTS : isOnline ? WORDS_ONLINE : WORDS;
  // Kinds without a name of their own for the new attempt fall back to "Try again", as
  // `load_failed` does in each table.
  const { title, advice, again = RETRY } = words[kind];
  // A match against bots goes on where it stopped, unless the player gives it up.
  const mustAsk = useBattle(hasStakes) && kind === 'context_lost' && !isOnline;
  const [isAsked, setIsAsked] = useState(false);
  // Wrapped so that the click event isn't passed to `leaveBattle` as an argument. The lobby button
  // and the confirmed question share it.
  const leave = () => leaveBattle();
  // After `connection_ended`, the lobby is the one way left, since the server itself has closed
  // the connection.
  const ways = (
    <>
      <Button onClick={mustAsk ? () => setIsAsked(true) : leave}>{say('返回大厅', 'Back to lobby')}</Button>
      {kind !== 'connection_ended' && (
        <Button variant="gold" glyph="refresh" onClick={retryBattle}>
          {say(...again)}
        </Button>
      )}
    </>
  );
  // The hint is translated only if the failure has a detail. The question opens within this
  // window, and cancelling it returns to the notice with both ways still open.
  return (
    <Window title={say(...title)} size="small" footer={ways}>
      <Empty glyph="warning" title={say(...advice)} hint={detail && translate(detail)} />
      {isAsked && <LeaveQuestion restarts={false} onConfirm={leave} onCancel={() => setIsAsked(false)} />}
    </Window>
  );
}
