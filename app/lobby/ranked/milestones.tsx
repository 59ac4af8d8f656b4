import { useCallback, useState } from 'react';
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { showFailure } from '#app/shell/shell-model';
import { useAnswer } from '#app/shell/use-answer';
import type { RankMilestone } from '#shared/matchmaking/rank-milestones';
import { Card } from '#ui/controls/card.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { CountBadge } from '#ui/surfaces/badge.tsx';
import styles from './ranked.module.css';
import { GUEST_MILESTONES, isClaimable } from './ranked-rules';

/** The reward chests of the season. A tap claims a chest or explains why this is not possible yet. */
export function Milestones({ regionId, games }: { regionId: string; games: number }) {
  const loaded = useAnswer(
    useCallback(() => apiClient.loggedIn && apiClient.rankMilestones(regionId), [regionId]),
  );
  const milestones = loaded?.milestones.length ? loaded.milestones : GUEST_MILESTONES;
  return (
    <div className={styles.milestones}>
      {milestones.map((milestone) => (
        <Chest key={milestone.id} told={milestone} regionId={regionId} games={games} />
      ))}
    </div>
  );
}

function Chest({ told, regionId, games }: { told: RankMilestone; regionId: string; games: number }) {
  const [step, setStep] = useState<'claiming' | 'claimed'>();
  const milestone = { ...told, claimed: told.claimed || step === 'claimed' };
  const { id, gamesRequired, labelZh, rewardSpiritStones: stones, rewardJade, claimed } = milestone;
  const rewards = say(
    `${formatNumber(stones)} 金币 + ${formatNumber(rewardJade)} 钻石`,
    `${formatNumber(stones)} gold and ${formatNumber(rewardJade)} diamonds`,
  );
  const claimable = isClaimable(milestone, games);
  const claim = async () => {
    if (!apiClient.loggedIn)
      return showToast(say('请先登录后领取赛季里程碑奖励', 'Sign in to claim milestones'));
    if (claimed) return showToast(say(`【${labelZh}】已领取`, 'Already claimed'));
    if (!claimable)
      return showToast(
        say(
          `本赛季累计完成 ${gamesRequired} 场排位即可领取 ${labelZh} + ${rewards}`,
          `Play ${gamesRequired} ranked games for ${rewards}`,
        ),
      );
    setStep('claiming');
    try {
      setBalances((await apiClient.claimRankMilestone(regionId, id)).balances);
      setStep('claimed');
      showToast(say(`成功领取赛季里程碑【${labelZh}】+ ${rewards}！`, `Claimed ${rewards}!`));
    } catch (error) {
      setStep(undefined);
      showFailure(error, say('领取赛季里程碑失败', "The milestone couldn't be claimed"));
    }
  };
  return (
    <Card
      tone={claimable ? 'gold' : 'violet'}
      title={say(
        `${gamesRequired}场排位奖励：${labelZh} + ${rewards}`,
        `${gamesRequired} ranked games: ${rewards}`,
      )}
      disabled={step === 'claiming'}
      onClick={claim}
    >
      <Icon folder="ui" name={claimed ? 'chest_open' : 'chest_closed'} size={52} className={styles.chest} />
      <b>{claimed ? '✓' : say(`${gamesRequired}场`, `${gamesRequired} games`)}</b>
      {claimed
        ? say('已领取', 'Claimed')
        : claimable
          ? say('点击领奖', 'Claim')
          : say(labelZh, `+${formatNumber(stones)}`)}
      <CountBadge count={claimable} />
    </Card>
  );
}
