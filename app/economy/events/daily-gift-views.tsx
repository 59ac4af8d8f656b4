/*
 * Shows the daily check-in, the online gifts and the gift codes of the loaded events. The views
 * receive the active events as props and change nothing in them: a click calls a claim function,
 * and the new state comes back through the events store as new props. While the check-in view is
 * open, it also loads the events every minute. The code view offers two ways to redeem, the text
 * field and a button for each code of the table, and both end in the same function.
 */
import { type SyntheticEvent, useEffect } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { formatRewardList, withCondition } from '#app/economy/gift-claims';
import type { ActiveEvents } from '#shared/account-api/events';
import type { CheckInDay } from '#shared/economy/events/check-in';
import { GIFT_CODE_TABLE, type GiftCodeEntry } from '#shared/economy/gift-codes';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { GiftTile, RewardsPicture } from './claim-marks.tsx';
import styles from './events.module.css';
import { loadEvents, useClaimBusy } from './events-model';
import { claimDailyCheckIn, claimOnlineGiftTier, redeemEnteredCode } from './progress-claims';

const MINUTE_MS = 60_000;

/**
 * An item has its own picture. A currency borrows that of an item: jade gives honor_crystal,
 * coupon gives honor_points, and anything else, such as spirit_stone, gives spirit_chest.
 */
function checkInDayIconId({ kind, id }: Pick<CheckInDay, 'kind' | 'id'>): string {
  if (kind === 'item') return id;
  return id === 'jade' ? 'honor_crystal' : id === 'coupon' ? 'honor_points' : 'spirit_chest';
}

/**
 * A day counts as reached only if it is today, and checkedInToday disables the whole row of days.
 * If day 3 is today, its tile alone can be claimed, and after the check-in none can.
 */
export function CheckInView({
  dailyCheckIn: { days, streak, checkedInToday },
  onlineRewards: { tiers, elapsedMinutes },
}: ActiveEvents) {
  const { say, translate } = useI18n();
  // Gifts can become available while the window is open.
  useEffect(() => {
    // The elapsed and remaining minutes come from the loaded state and do not move by themselves.
    // They are shown in minutes, so one load a minute keeps up with them.
    const timer = setInterval(loadEvents, MINUTE_MS);
    // Without this, loading would go on after the view is closed, and each opening would add
    // another timer.
    return () => clearInterval(timer);
  }, []);
  return (
    <>
      <Heading
        tools={<span className={text.soft}>{say(`已连续签到 ${streak} 天`, `${streak}-day streak`)}</span>}
      >
        {say('七日签到', 'Seven days')}
      </Heading>
      <div className={styles.gifts}>
        {days.map((day) => (
          <GiftTile
            key={day.day}
            title={say(`第 ${day.day} 天`, `Day ${day.day}`)}
            picture={<InventoryItemIcon itemId={checkInDayIconId(day)} size={48} />}
            contents={withCondition(day.kind, translate(day.name))}
            reached={day.isToday}
            claimed={day.claimed}
            disabled={checkedInToday}
            onClaim={claimDailyCheckIn}
          />
        ))}
      </div>
      <Heading
        tools={
          <span className={text.soft}>
            {say(`今日在线 ${elapsedMinutes} 分钟`, `${elapsedMinutes} min today`)}
          </span>
        }
      >
        {say('在线福利', 'Online gifts')}
      </Heading>
      <div className={styles.gifts}>
        {tiers.map(({ id, nameZh, nameEn, rewards, reached, claimed, remainingMinutes }) => (
          <GiftTile
            key={id}
            title={say(nameZh, nameEn)}
            contents={rewards}
            {...{ reached, claimed }}
            lockedLabel={say(`还需 ${remainingMinutes} 分钟`, `${remainingMinutes} min to go`)}
            onClaim={() => claimOnlineGiftTier(id)}
          />
        ))}
      </div>
    </>
  );
}

export function GiftCodesView({ redeemedCodes }: ActiveEvents) {
  const { say } = useI18n();
  // True during any claim, even one that names its reward. This is stricter than useRewardBusy,
  // which the gift tiles use.
  const isBusy = useClaimBusy();
  const [typed, setTyped] = useChoice('giftCode', '');
  // Shared by the form and the rows, so the callback that empties the field is also passed on when
  // a row's button is used.
  const redeem = (code: string) => redeemEnteredCode(code, () => setTyped(''));
  const submit = (event: SyntheticEvent) => {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // The text is passed on as typed. The trim at the button only keeps blank input from being
    // redeemed.
    void redeem(typed);
  };
  const label = say('输入礼包口令', 'Enter a gift code');
  return (
    <>
      <form className={layout.line} onSubmit={submit}>
        <TextField
          label={label}
          hideLabel
          placeholder={label}
          glyph="gift"
          maxLength={32}
          className={layout.grow}
          value={typed}
          onChange={setTyped}
        />
        <Button type="submit" variant="gold" waiting={isBusy} disabled={!typed.trim()}>
          {say('立即兑换', 'Redeem')}
        </Button>
      </form>
      {GIFT_CODE_TABLE.map((entry) => (
        <GiftCodeRow
          key={entry.code}
          entry={entry}
          isUsed={redeemedCodes.includes(entry.code)}
          onRedeem={redeem}
        />
      ))}
    </>
  );
}

interface GiftCodeRowProps {
  entry: GiftCodeEntry;
  isUsed: boolean;
  /**
   * Receives the code of the table, not the text in the field.
   */
  onRedeem: (code: string) => unknown;
}

function GiftCodeRow({ entry, isUsed, onRedeem }: GiftCodeRowProps) {
  const { say } = useI18n();
  const isBusy = useClaimBusy();
  // Formats each grant as a list of its own, which gives one badge per reward. The labels are also
  // the React keys, so they have to differ within an entry.
  const labels = entry.rewards.map((grant) => formatRewardList([grant]));
  return (
    <Row
      picture={<RewardsPicture rewards={entry.rewards} />}
      title={
        <>
          <Badge tone="gold">{entry.code}</Badge> {say(entry.titleZh, entry.titleEn)}
        </>
      }
      detail={
        <span className={styles.chips}>
          {labels.map((label) => (
            <Badge key={label}>{label}</Badge>
          ))}
        </span>
      }
    >
      <Button
        size="small"
        variant="jade"
        className={styles.claim}
        disabled={isUsed || isBusy}
        onClick={() => onRedeem(entry.code)}
      >
        {isUsed ? say('已领取', 'Used') : say('兑换', 'Claim')}
      </Button>
    </Row>
  );
}
