/*
 * Shows the reward offers of the day, or just the bonus for one match when a match id is given,
 * and lets the player claim them. One VideoRewardsModel per mounted panel holds the state, and the
 * panel and its rows subscribe to the model's store and call the model to claim. Effects hand the
 * model the current callback, open it, and refresh it when the player returns to the page. The
 * chests for the day's total appear once a status is loaded.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { formatRewards } from '#app/economy/currency-labels';
import { GrantIcon } from '#app/economy/currency-marks.tsx';
import type { AdRewardStatus } from '#shared/account-api/rewards';
import { AD_REWARD_OFFERS, type AdRewardOffer, MATCH_BONUS_OFFER_ID } from '#shared/economy/ad-offers';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading, Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './rewards.module.css';
import { offerStateLabel, VideoRewardsModel } from './video-rewards-model';
import { WhereToWatch } from './where-to-watch.tsx';

export interface AdRewardPanelProps {
  onBalancesUpdated?: (balances: CurrencyBalances) => void;
  /** If set, only the bonus for this match is offered. */
  matchId?: string;
}

export function AdRewardPanel({ onBalancesUpdated, matchId }: AdRewardPanelProps) {
  const { say } = useI18n();
  // The initialiser function keeps the same model across renders; creating it directly in the body
  // would lose the state each time.
  const [model] = useState(() => new VideoRewardsModel());
  const { status, line, busy } = useStore(model.store);
  // Has no dependency list on purpose: it runs after every render, so the model calls the latest
  // callback without being reopened. It stands before the opening effect because effects run in
  // order, and the callback must be set by then.
  useEffect(() => {
    model.onBalancesUpdated = onBalancesUpdated;
  });
  // What open returns is given to React as the cleanup for unmounting.
  useEffect(() => model.open(), [model]);
  useEffect(() => {
    // The controller itself serves as the options object, since addEventListener reads its signal
    // property. One abort therefore removes both listeners.
    const listening = new AbortController();
    addEventListener('focus', model.refreshIfSeen, listening);
    document.addEventListener('visibilitychange', model.refreshIfSeen, listening);
    return () => listening.abort();
  }, [model]);

  const tools = (
    <>
      <span className={text.faint}>
        {say('每日 05:00 重置 · 同一账号各端共享', 'Resets at 05:00 UTC+8 · Shared across devices')}
      </span>
      {model.accountId && (
        <Button
          size="small"
          variant="quiet"
          glyph="refresh"
          disabled={busy}
          onClick={() => void model.refresh()}
        >
          {busy ? say('同步中', 'Syncing') : say('刷新进度', 'Refresh')}
        </Button>
      )}
    </>
  );
  // The chests count the whole day's claims, so they are left out when the panel offers the bonus
  // of a single match, and also while there is no status to read them from.
  return (
    <section className={styles.stack}>
      <Heading tools={tools}>
        {matchId ? say('战后补给', 'Post-match bonus') : say('每日补给', 'Daily supplies')}
      </Heading>
      <WhereToWatch {...{ status, busy, matchId }} accountId={model.accountId} />
      <p role="status" className={styles.line} data-tone={status ? 'jade' : 'cinnabar'}>
        {line}
      </p>
      <div className={styles.stack}>
        {AD_REWARD_OFFERS.filter(({ id }) => !matchId || id === MATCH_BONUS_OFFER_ID).map((offer) => (
          <OfferRow key={offer.id} {...{ model, offer, matchId }} />
        ))}
      </div>
      {status && !matchId && <Chests {...{ model, status, busy }} />}
    </section>
  );
}

function OfferRow({
  model,
  offer,
  matchId,
}: {
  model: VideoRewardsModel;
  offer: AdRewardOffer;
  matchId?: string;
}) {
  const { say, zh } = useI18n();
  const state = useStore(model.store);
  // Stays undefined until the status is loaded, or if the status does not list this offer. The
  // shared offer table then supplies the rewards and the limit.
  const placement = state.status?.placements.find(({ id }) => id === offer.id);
  const { rewards, dailyLimit } = placement ?? offer;
  // A label explains why the offer cannot be claimed now and takes the place of the button. No
  // label means that it can be claimed, which also highlights the row.
  const label = offerStateLabel(offer.id, state, matchId);
  const title =
    offer.id === 'hero_trial_unlock'
      ? say('玄霄、瓦格纳各 3 天体验卡', 'Xuanxiao & Vagner · 3 days')
      : formatRewards(rewards, zh, ' + ');
  const occasion = offer.id === MATCH_BONUS_OFFER_ID ? say('战后补给 · ', 'Match bonus · ') : '';
  // With 2 of 5 left this reads "Remaining 2/5" once the limit is appended below; without a
  // placement it reads "Daily limit 5".
  const count = placement
    ? `${say('今日剩余 ', 'Remaining ')}${placement.remainingToday}/`
    : say('每日上限 ', 'Daily limit ');
  return (
    <Row
      picture={<GrantIcon grant={offer.rewards[0]!} size={44} />}
      title={title}
      detail={occasion + count + dailyLimit}
      highlighted={!label}
    >
      {label ? (
        <span className={text.soft}>{say(...label)}</span>
      ) : (
        <Button size="small" variant="jade" disabled={state.busy} onClick={() => model.claimOffer(offer.id)}>
          {say('直接领取', 'Claim')}
        </Button>
      )}
    </Row>
  );
}

function Chests({
  model,
  status,
  busy,
}: {
  model: VideoRewardsModel;
  status: AdRewardStatus;
  busy: boolean;
}) {
  const { say, zh } = useI18n();
  // The progress of each chest stops at its target: a total of 7 shows "5 / 5" for target 5 and "7
  // / 10" for target 10. A claimed chest is labelled so even though it is also reached, and only a
  // chest that is reached and unclaimed can be clicked.
  const { totalToday, milestones } = status;
  return (
    <section>
      <Heading>{say(`今日累计 · ${totalToday} 次`, `Daily progress · ${totalToday}`)}</Heading>
      <div className={styles.chests}>
        {milestones.map(({ target, rewards, claimed, reached }) => (
          <Panel key={target} inset className={styles.chest}>
            {rewards[0] && <GrantIcon grant={rewards[0]} size={36} />}
            <p>
              <strong>{`${Math.min(totalToday, target)} / ${target}`}</strong>
              <span className={text.soft}>{formatRewards(rewards, zh, ' + ')}</span>
            </p>
            <Button
              size="small"
              variant={reached && !claimed ? 'jade' : 'ink'}
              glyph={claimed ? 'check' : undefined}
              disabled={busy || claimed || !reached}
              onClick={() => model.claimChest(target)}
            >
              {claimed
                ? say('已领取', 'Claimed')
                : reached
                  ? say('领取宝箱', 'Claim chest')
                  : say('未达成', 'Locked')}
            </Button>
          </Panel>
        ))}
      </div>
    </section>
  );
}
