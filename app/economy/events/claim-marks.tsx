/*
 * Draws goals and gifts together with the control that claims them. The caller passes the state of
 * a reward and a callback; from these the components derive whether it can be claimed, and from
 * that the highlight, the label and whether a click counts. Rows and tiles both ask useRewardBusy,
 * so that a claim of several rewards blocks them. The tile also tracks its own claim, to show a
 * spinner.
 */
import { type ReactNode, useState } from 'react';
import { GrantIcon } from '#app/economy/currency-marks.tsx';
import { formatRewardList } from '#app/economy/gift-claims';
import type { RewardGrant } from '#shared/economy/reward-grants';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Icon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Spinner } from '#ui/marks/progress.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './events.module.css';
import { useRewardBusy } from './events-model';

interface GoalRowProps {
  picture?: ReactNode;
  title: ReactNode;
  detail: string;
  /**
   * progress may exceed target. The row caps only the shown number, so 7 of 5 reads 5 / 5.
   */
  goal: { progress: number; target: number; claimed: boolean };
  /** Whether it can be claimed even while all rewards are being claimed. */
  alongside?: boolean;
  onClaim: () => unknown;
}

/** Shows a goal with its progress and the button for claiming its reward. */
export function GoalRow({ title, goal, alongside, onClaim, ...row }: GoalRowProps) {
  const { say } = useI18n();
  // Only a claim of several rewards blocks the row, and alongside lifts even that. A claim that
  // names its reward leaves the other rows usable.
  const isBusy = useRewardBusy() && !alongside;
  const { progress, target, claimed } = goal;
  const isClaimable = progress >= target && !claimed;
  return (
    <Row {...row} title={<span className={styles.goal}>{title}</span>} highlighted={isClaimable}>
      <span className={styles.progress}>
        {`${formatNumber(Math.min(progress, target))} / ${formatNumber(target)}`}
      </span>
      <Button
        size="small"
        variant={claimed ? 'jade' : isClaimable ? 'gold' : 'ink'}
        className={classNames(styles.claim, claimed && styles.claimed)}
        disabled={!isClaimable || isBusy}
        onClick={onFirstClick(onClaim)}
      >
        {claimed ? say('已领', 'Done') : isClaimable ? say('领取', 'Claim') : say('进行中', 'Go')}
      </Button>
    </Row>
  );
}

/**
 * Draws the first reward only. For an empty list first is undefined, and nothing is drawn.
 */
export function RewardsPicture({ rewards: [first] }: { rewards: readonly RewardGrant[] }) {
  return first && <GrantIcon grant={first} size={34} />;
}

interface GiftTileProps {
  title: string;
  /** If absent, a chest is shown. */
  picture?: ReactNode;
  contents: string | readonly RewardGrant[];
  reached: boolean;
  claimed: boolean;
  disabled?: boolean;
  /** Shown until the gift can be claimed. */
  lockedLabel?: string;
  onClaim: () => unknown;
}

/** Shows a gift. The whole tile is the button for claiming it. */
export function GiftTile({
  title,
  picture,
  contents,
  reached,
  claimed,
  disabled,
  lockedLabel,
  onClaim,
}: GiftTileProps) {
  const { say } = useI18n();
  const [isClaiming, setIsClaiming] = useState(false);
  // useRewardBusy does not notice a claim that names its reward, so the tile's own flag has to
  // block further clicks during it.
  const isBusy = useRewardBusy() || isClaiming;
  // A reached gift that is disabled keeps the gold tone and the claim label; it only loses the
  // selection and the click.
  const isClaimable = reached && !claimed && !disabled;
  // The await also accepts a plain result, so onClaim need not return a promise. If it does, the
  // spinner stays until that promise resolves.
  const claim = async () => {
    setIsClaiming(true);
    await onClaim();
    setIsClaiming(false);
  };
  return (
    <Card
      tone={claimed ? 'jade' : reached ? 'gold' : 'plain'}
      selected={isClaimable}
      disabled={!isClaimable || isBusy}
      className={styles.gift}
      onClick={claim}
    >
      <b>{title}</b>
      <span className={styles.art}>
        {picture ?? (
          <Icon
            folder="ui"
            name={claimed ? 'chest_open' : 'chest_closed'}
            size={56}
            className={styles.chest}
          />
        )}
      </span>
      <span className={styles.contents}>
        {typeof contents === 'string' ? contents : formatRewardList(contents)}
      </span>
      <span className={styles.strip}>
        {isClaiming ? (
          <Spinner />
        ) : claimed ? (
          say('✓ 已领取', '✓ Claimed')
        ) : reached ? (
          say('点击领取', 'Claim')
        ) : (
          (lockedLabel ?? say('待解锁', 'Locked'))
        )}
      </span>
    </Card>
  );
}
