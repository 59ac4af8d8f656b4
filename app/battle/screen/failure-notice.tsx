import type { BattleFailure } from '#app/battle/battle-model';
import { leaveBattle, retryBattle } from '#app/battle/launch/launch-battle';
import { PICTURE_TROUBLES } from '#client/render/picture-troubles';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Empty } from '#ui/surfaces/list.tsx';

const WORDS: Record<BattleFailure['kind'], { title: TextPair; advice: TextPair }> = {
  ...PICTURE_TROUBLES,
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
      '对局仍在进行。请检查网络后重试。',
      'The match is still on. Check your connection and try again.',
    ],
  },
  connection_ended: {
    title: ['连接已断开', 'Disconnected'],
    advice: ['服务器结束了你与本局的连接。', 'The server has ended your connection to this match.'],
  },
};

export function FailureNotice({ failure: { kind, detail } }: { failure: BattleFailure }) {
  const { say, translate } = useI18n();
  const { title, advice } = WORDS[kind];
  const ways = (
    <>
      <Button onClick={() => leaveBattle()}>{say('返回大厅', 'Back to lobby')}</Button>
      {kind !== 'connection_ended' && (
        <Button variant="gold" glyph="refresh" onClick={retryBattle}>
          {kind === 'context_lost' ? say('重新进入', 'Start over') : say('重试', 'Try again')}
        </Button>
      )}
    </>
  );
  return (
    <Window title={say(...title)} size="small" footer={ways}>
      <Empty glyph="warning" title={say(...advice)} hint={detail && translate(detail)} />
    </Window>
  );
}
