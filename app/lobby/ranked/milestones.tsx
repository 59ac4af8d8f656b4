/*
 * Shows one chest for each milestone and lets the player claim those that are due. The list comes
 * from the server when signed in and from the fixed guest milestones otherwise. Each chest keeps
 * its own progress of claiming on top of what the list told it, so a successful claim shows at
 * once without loading the list again. The new balances go to the account, where other screens
 * read them.
 */
import { useCallback, useState } from 'react';
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { showFailure } from '#app/shell/shell-model';
import { useAnswer } from '#app/shell/use-answer';
import type { RankMilestone } from '#shared/matchmaking/rank-milestones';
import { Card } from '#ui/controls/card.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { Window } from '#ui/layers/window.tsx';
import { CountBadge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import styles from './ranked.module.css';
import { GUEST_MILESTONES, isClaimable } from './ranked-rules';

/** The reward chests of the season. A tap claims a chest, or shows what it holds and when it opens. */
export function Milestones({ regionId, games }: { regionId: string; games: number }) {
  // The callback changes only with the region, so a plain render doesn't pass a new question.
  // Signed out it yields false and sends no request.
  const loaded = useAnswer(
    useCallback(() => apiClient.loggedIn && apiClient.rankMilestones(regionId), [regionId]),
  );
  // Without an answer the list is empty and no chest is drawn, rather than chests in a state that
  // may be wrong.
  const milestones = apiClient.loggedIn ? (loaded?.milestones ?? []) : GUEST_MILESTONES;
  return (
    <div className={styles.milestones}>
      {milestones.map((milestone) => (
        <Chest key={milestone.id} told={milestone} regionId={regionId} games={games} />
      ))}
    </div>
  );
}

function Chest({ told, regionId, games }: { told: RankMilestone; regionId: string; games: number }) {
  // Undefined means that nothing is under way. While it is "claiming" the card is disabled, which
  // keeps a second tap from sending a second claim.
  const [step, setStep] = useState<'claiming' | 'claimed'>();
  const [showsDetail, setShowsDetail] = useState(false);
  // The list isn't asked for again after a claim, so the chest's own step has to override what it
  // was told. Everything below must read this copy and not the told one.
  const milestone = { ...told, claimed: told.claimed || step === 'claimed' };
  const { id, gamesRequired, labelZh, rewardSpiritStones: stones, rewardJade: jade, claimed } = milestone;
  const reward = say(`${stones} 灵石`, `${formatNumber(stones)} Gold`);
  // Decides what a tap does: a claimable chest is claimed, any other opens the window with its
  // terms.
  const claimable = isClaimable(milestone, games);
  const terms = say(
    `${gamesRequired}场排位奖励：${labelZh} + ${reward}`,
    `${gamesRequired} ranked games: ${reward}`,
  );
  const claim = async () => {
    setStep('claiming');
    try {
      // The balances are stored only once the server has replied. If the claim fails, neither they
      // nor the step after them change.
      setBalances((await apiClient.claimRankMilestone(regionId, id)).balances);
      setStep('claimed');
      showToast(say(`成功领取赛季里程碑【${labelZh}】+ ${reward}！`, `Claimed ${reward}!`));
    } catch (error) {
      // This error means that the chest was claimed before, perhaps on another device, so it is
      // shown as open. After any other error the step is cleared and the chest can be tapped
      // again. The failure is shown in both cases.
      setStep(isApiError(error, 'TASK_CLAIMED') ? 'claimed' : undefined);
      showFailure(error, say('领取赛季里程碑失败', "The milestone couldn't be claimed"));
    }
  };
  return (
    <>
      <Card
        tone={claimable ? 'gold' : 'violet'}
        className={claimable ? styles.claimable : undefined}
        title={terms}
        disabled={step === 'claiming'}
        onClick={claimable ? claim : () => setShowsDetail(true)}
      >
        <span className={styles.roomy}>
          <Icon folder="ui" name={claimed ? 'chest_open' : 'chest_closed'} size={52} />
          <b>{claimed ? '✓' : say(`${gamesRequired}场`, `${gamesRequired} games`)}</b>
          {claimed
            ? say('已领取', 'Claimed')
            : claimable
              ? say('点击领奖', 'Claim')
              : say(labelZh, `+${formatNumber(stones)}`)}
        </span>
        <span className={styles.tight}>
          {claimed
            ? say(`${gamesRequired}场·已领`, `${gamesRequired} · Claimed`)
            : claimable
              ? say(`${gamesRequired}场·领奖`, `${gamesRequired} · Claim`)
              : say(`${gamesRequired}场·查看`, `${gamesRequired} games`)}
        </span>
        <CountBadge count={claimable} />
      </Card>
      {showsDetail && (
        <Window title={say(labelZh, 'Season milestone')} size="small" onClose={() => setShowsDetail(false)}>
          <p>{terms + (jade ? say(` + ${jade} 灵玉`, ` + ${jade} Diamonds`) : '')}</p>
          <p className={text.soft}>{stateOf(milestone, reward)}</p>
        </Window>
      )}
    </>
  );
}

/** Why the chest can't be opened now. */
function stateOf({ claimed, labelZh, gamesRequired }: RankMilestone, reward: string): string {
  // Comes first because guest milestones are never marked as claimed, and would otherwise ask for
  // more games where signing in is what is needed.
  if (!apiClient.loggedIn) return say('请先登录后领取赛季里程碑奖励', 'Sign in to claim milestones');
  if (claimed) return say(`【${labelZh}】已领取`, 'Already claimed');
  return say(
    `本赛季累计完成 ${gamesRequired} 场排位即可领取 ${labelZh} + ${reward}`,
    `Opens after ${gamesRequired} ranked games this season`,
  );
}
