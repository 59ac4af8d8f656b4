/*
 * Lets a team vote on surrender: a banner shows the running counts, along with two buttons for a
 * player who has not voted yet. A press goes through castSurrenderVote, which sets
 * hasVotedOnSurrender in the battle store and then sends the vote, so the buttons go without
 * waiting for the server. The flag is taken back by a timer, by the banner when it goes away, and
 * by the notice of a reconnection.
 */
import { useEffect } from 'react';
import { isCutOff, useBattle } from '#app/battle/battle-model';
import { Banner, useIsVoting } from '#app/battle/screen/idle-banners.tsx';
import type { BattleSession } from '#app/battle/session/battle-session';
import { SURRENDER_VOTE_HOLDS_SEC, SurrenderVote } from '#shared/wire/command-record';
import { Button } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { showToast } from '#ui/layers/toast-store';
import text from '#ui/theme/text.module.css';
import styles from './idle-banners.module.css';

/**
 * Shared by all calls, so at most one timer is pending: a new vote cancels the one before it.
 */
let forgetting: ReturnType<typeof setTimeout> | undefined;

export function castSurrenderVote({ transport }: BattleSession, vote: number): void {
  // Checked before the flag is set, so after a failed try the buttons are still there for another.
  if (isCutOff(useBattle.getState())) {
    showToast(say('连接中断，表决未能发出', "The connection is lost, so your vote wasn't sent"));
    return;
  }
  useBattle.setState({ hasVotedOnSurrender: true });
  // The server forgets the vote then, and the others may still need it.
  clearTimeout(forgetting);
  const forget = () => useBattle.setState({ hasVotedOnSurrender: false });
  forgetting = setTimeout(forget, SURRENDER_VOTE_HOLDS_SEC * 1000);
  transport.sendVote(vote);
}

/** Shown while the team votes, with the choice for those who have not voted yet. */
export function TeamVote({ session }: { session: BattleSession }) {
  // RunningVote is mounted anew for each vote, so its sleeping time and its cleanup start afresh.
  return useIsVoting() && <RunningVote session={session} />;
}

function RunningVote({ session }: { session: BattleSession }) {
  const { t, say } = useI18n();
  // Without a HUD or a vote in it, the count is 0.
  const yes = useBattle(({ hud }) => hud?.surrenderVote?.yes ?? 0);
  const no = useBattle(({ hud }) => hud?.surrenderVote?.no ?? 0);
  const hasVoted = useBattle((battle) => battle.hasVotedOnSurrender);
  // At first, a press is still meant for whoever stands below the buttons.
  const isAsleep = useRecentChange(!hasVoted, ASLEEP_MS);
  // Runs when the banner goes away, so the next vote begins with its buttons. A timer still
  // pending then writes false once more, unless a new vote cancels it first.
  useEffect(() => () => useBattle.setState({ hasVotedOnSurrender: false }), []);
  return (
    <Layer>
      <Banner isVote tone="cinnabar" role="status">
        <b className={styles.seal}>{yes}</b>
        <p>
          <strong className={text.lettering}>{t('hud.surrender.title')}</strong>
          <span className={text.soft}>{say(`同意 ${yes} · 拒绝 ${no}`, `${yes} for, ${no} against`)}</span>
        </p>
        {!hasVoted && (
          <>
            <Button
              size="small"
              inert={isAsleep}
              onClick={() => castSurrenderVote(session, SurrenderVote.Against)}
            >
              {t('hud.surrender.decline')}
            </Button>
            <Button
              size="small"
              variant="cinnabar"
              inert={isAsleep}
              onClick={() => castSurrenderVote(session, SurrenderVote.For)}
            >
              {t('hud.surrender.agree')}
            </Button>
          </>
        )}
      </Banner>
    </Layer>
  );
}
