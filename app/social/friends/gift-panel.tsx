/*
 * Shows the gifts that can be sent to a friend, as tiles in a panel that is open while giftsFor
 * holds the friend's id. A click on a tile either sends the gift at once or first asks for consent
 * to the price, depending on the cost and the player's balance. Sending goes through sendGift,
 * which updates the balances and closes the panel on success. Whether a gift is on its way is read
 * back through the marker which that action uses.
 */
import { useState } from 'react';
import { balancesOf, useAccount } from '#app/account/account-model';
import { PurchaseDialog } from '#app/economy/store/purchase-dialog.tsx';
import { useIsRunning } from '#app/shell/server-actions';
import layout from '#app/shell/window-layout.module.css';
import type { Friend } from '#shared/account-api/friends';
import { FRIEND_GIFTS, type FriendGift } from '#shared/social/friend-gifts';
import { translate } from '#shared/text/translate';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { useI18n } from '#ui/language/use-i18n';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import { Spinner } from '#ui/marks/progress.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import type { Tone } from '#ui/theme/tone';
import { sendGift } from './friend-actions';
import styles from './friends.module.css';
import { useFriends } from './friends-model';

/**
 * The Record type makes the compiler demand a tone for each rarity, so a new rarity can't be added
 * without one.
 */
const RARITY_TONES: Record<FriendGift['rarity'], Tone> = {
  common: 'jade',
  rare: 'azure',
  epic: 'violet',
  legendary: 'gold',
};

export function GiftPanel({ friend }: { friend: Friend }) {
  const { say } = useI18n();
  const close = () => useFriends.setState({ giftsFor: undefined });
  return (
    <section ref={useWindowKeys(close)} className={styles.giftPanel}>
      <header>
        <span>{say(`赠予 ${friend.name} 仙礼（双方同步获仙缘值）`, `Send Gift to ${friend.name}`)}</span>
        <Button size="small" variant="quiet" onClick={close}>
          {say('收起', 'Close')}
        </Button>
      </header>
      <div ref={bringIntoView} className={styles.gifts}>
        {FRIEND_GIFTS.map((gift) => (
          <GiftTile key={gift.id} {...{ friend, gift }} />
        ))}
      </div>
    </section>
  );
}

/** On a phone, the gifts would open below the edge of the list. */
function bringIntoView(gifts: HTMLElement | null): void {
  // With 'nearest' the list scrolls only as far as needed, and not at all if the gifts are already
  // in view. React passes null on unmounting, hence the optional call. The function stands outside
  // the component so that the ref stays the same; an inline one would run, and scroll, on each
  // render of the panel.
  gifts?.scrollIntoView({ block: 'nearest' });
}

/**
 * Keeps its own isAsking, so the dialog belongs to the tile that was clicked.
 */
function GiftTile({ friend, gift }: { friend: Friend; gift: FriendGift }) {
  const { say } = useI18n();
  const { id, costCurrency, costAmount } = gift;
  // Must match the marker in sendGift. It disables the tile and puts a spinner in place of the
  // picture.
  const isSending = useIsRunning(`gift:${friend.roleId}:${id}`);
  const [isAsking, setAsking] = useState(false);
  const balances = balancesOf(useAccount((account) => account.profile));
  // False for a free gift, which therefore never opens the dialog.
  const price =
    costCurrency !== 'free' && ({ type: 'currency', currency: costCurrency, amount: costAmount } as const);
  // What would remain after paying; a currency without a balance counts as 0. With 100 and a price
  // of 30, left is 70 and the dialog opens. With 20 it is -10 and the gift is sent without asking.
  // Exactly 0 still counts as enough.
  const left = price ? (balances[price.currency] ?? 0) - price.amount : 0;
  const send = () => sendGift(friend, id);
  // Closes the dialog whatever the answer is, before sending, so that it is gone while the gift is
  // on its way.
  const answer = (isAgreed: boolean) => {
    setAsking(false);
    if (isAgreed) void send();
  };
  // Looked up by costCurrency, so the keys must cover the currencies a gift can have. For the free
  // gift the label also tells whether today's has been sent.
  const costs = {
    free: friend.dailyDewSent ? say('已赠', 'Sent') : say('免费', 'Free'),
    spirit_stone: say(`${costAmount}灵石`, `${costAmount} Gold`),
    jade: say(`${costAmount}仙玉`, `${costAmount} Diamonds`),
  };
  return (
    <>
      <Card
        tone={RARITY_TONES[gift.rarity]}
        title={translate(gift.descZh)}
        disabled={isSending || (costCurrency === 'free' && friend.dailyDewSent)}
        // Without enough money, the server's refusal is shown at once.
        onClick={onFirstClick(() => (price && left >= 0 ? setAsking(true) : send()))}
      >
        {isSending ? <Spinner /> : <Picture src={gift.iconUrl} />}
        {say(gift.nameZh, gift.nameEn)}
        <b className={layout.toned}>{say(`+${gift.intimacyGain}缘`, `+${gift.intimacyGain} ♥`)}</b>
        <span className={layout.note}>{costs[costCurrency]}</span>
      </Card>
      {isAsking && price && (
        <PurchaseDialog
          question={{
            name: say(`赠予 ${friend.name}：${gift.nameZh}`, `${gift.nameEn} for ${friend.name}`),
            cost: price,
            left,
            answer,
          }}
        />
      )}
    </>
  );
}
