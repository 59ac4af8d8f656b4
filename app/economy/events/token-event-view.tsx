/*
 * Draws a token event from top to bottom: a banner with balance and remaining days, the missions
 * that earn tokens and the shop that takes them. Everything comes from the event passed in, except
 * that a shop entry also asks the account which heroes are owned, to warn about a conversion
 * before the exchange. Clicks hand an id to the claim functions, and a common busy flag disables
 * the sharing, claim-all and exchange buttons while a claim runs.
 */
import { useAccount } from '#app/account/account-model';
import layout from '#app/collection/prep/prep.module.css';
import { CurrencyGlyph } from '#app/economy/currency-marks.tsx';
import { accountOnly, choicePackWarning, withCondition } from '#app/economy/gift-claims';
import { heroSplashUrl } from '#catalog/heroes/hero-art';
import { DAY_MS } from '#shared/economy/economy-day';
import { OWNED_HERO_SKIN_FRAGMENTS } from '#shared/economy/events/event-tables';
import type { TokenEvent, TokenExchangeOffer } from '#shared/economy/events/token-event';
import { Button } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon, InventoryItemIcon } from '#ui/icons/icons.tsx';
import { formatNumber, plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import { GoalRow } from './claim-marks.tsx';
import styles from './events.module.css';
import { useClaimBusy } from './events-model';
import {
  claimAllTokenMissions,
  claimTokenMission,
  exchangeTokenReward,
  shareEventLink,
} from './token-claims';

/**
 * The same picture serves for every event, whatever its `tokenName` says.
 */
const TokenIcon = ({ size }: { size: number }) => <Icon folder="ui" name="currency_dust" size={size} />;

export function TokenEventView({
  title,
  subtitle,
  endsAt,
  tokenName,
  tokenBalance,
  tokenCap,
  missions,
  exchangeShop,
}: TokenEvent) {
  const { say, translate } = useI18n();
  const isBusy = useClaimBusy();
  // The tokens that claiming everything now would bring. With 10 and 20 ready and 50 on an
  // unfinished mission, this is 30.
  const ready = missions.reduce((sum, { claimable, tokens }) => sum + (claimable ? tokens : 0), 0);
  // Part of a day counts as a whole one: 30 hours left give 1.25 days and show as 2. The lower
  // bound keeps it at 1 in the last hours, and also after the end has passed.
  const daysLeft = Math.max(1, Math.ceil((Date.parse(endsAt) - Date.now()) / DAY_MS));
  // Claiming everything stays possible with nothing ready, and the claim then answers with a
  // message.
  const tools = (
    <>
      <Button size="small" glyph="share" disabled={isBusy} onClick={shareEventLink}>
        {say('分享', 'Share')}
      </Button>
      <Button size="small" variant="jade" disabled={isBusy} onClick={claimAllTokenMissions}>
        {say('一键领取', 'Claim all')}
      </Button>
    </>
  );
  // The warning takes the place of the subtitle when claiming would pass the cap. With 480 tokens,
  // 30 ready and a cap of 500, 10 would be lost; with 20 ready the sum is exactly 500 and the
  // subtitle stays. In the missions, a bonus likewise takes the place of the description.
  return (
    <>
      <header className={styles.banner}>
        <Picture src={heroSplashUrl('pk_jianxian')} />
        <h3 className={text.lettering}>{translate(title)}</h3>
        {tokenBalance + ready > tokenCap ? (
          <p className={layout.toned} data-tone="cinnabar">
            {say(
              '领取后超出上限的部分会作废，请先兑换！',
              'Coins above the limit are lost. Spend some before you claim!',
            )}
          </p>
        ) : (
          <p className={text.soft}>{translate(subtitle)}</p>
        )}
        <p className={layout.line}>
          <TokenIcon size={22} />
          <b>{`${translate(tokenName)} ${formatNumber(tokenBalance)} / ${formatNumber(tokenCap)}`}</b>
          <Badge>{say(`本期剩余 ${daysLeft} 天`, `${plural(daysLeft, 'day')} left`)}</Badge>
        </p>
      </header>
      <Heading tools={tools}>{say('活动任务', 'Missions')}</Heading>
      <div className={classNames(layout.columns, styles.missions)}>
        {missions.map((mission) => (
          <GoalRow
            key={mission.id}
            goal={mission}
            picture={<TokenIcon size={34} />}
            title={mission.completed ? translate(mission.title) : accountOnly(translate(mission.title))}
            detail={[
              `${translate(tokenName)} +${mission.tokens}`,
              mission.bonus
                ? withCondition(mission.bonus.kind, translate(mission.bonus.name))
                : translate(mission.desc),
            ].join(' · ')}
            onClaim={() => claimTokenMission(mission.id)}
          />
        ))}
      </div>
      <Heading>{say('兑换商店', 'Exchange')}</Heading>
      <div className={styles.gifts}>
        {exchangeShop.map((offer) => (
          <Offer key={offer.id} offer={offer} />
        ))}
      </div>
    </>
  );
}

/**
 * Draws one shop entry. Whether it can be exchanged comes with the offer and is not worked out
 * here from balance and cost.
 */
function Offer({ offer }: { offer: TokenExchangeOffer }) {
  const { say, translate } = useI18n();
  const isBusy = useClaimBusy();
  // `targetId` names a hero, an item or a currency depending on `kind`, so the icon must be chosen
  // by `kind` before the id is used.
  const { id, kind, targetId, cost, remaining, limit, featured, canExchange } = offer;
  const name = translate(offer.name);
  // The selector returns the stored list and the set is built outside it. A selector that built
  // the set would return a different object at each call, even with nothing changed.
  const ownedHeroes = new Set(useAccount(({ profile }) => profile.ownedHeroes));
  // An owned hero gets the fragment notice. Every other offer, including a hero not yet owned, is
  // left to `choicePackWarning`, which checks its target against the owned heroes.
  const warning =
    kind === 'hero' && ownedHeroes.has(targetId)
      ? say(
          `已拥有，将折算为皮肤碎片×${OWNED_HERO_SKIN_FRAGMENTS}`,
          `Owned: turns into ${OWNED_HERO_SKIN_FRAGMENTS} skin fragments`,
        )
      : choicePackWarning([targetId], ownedHeroes);
  // A warning replaces the stock line only while some are left, so a sold-out offer shows "0/3
  // left" and no advice that has lost its use. The button shows just an icon and a number, so its
  // label names the goods and the price for screen readers.
  return (
    <div className={styles.plate} data-tone={featured ? 'gold' : 'plain'}>
      <span className={styles.art}>
        {kind === 'hero' && <HeroAvatar heroId={targetId} size={48} frame="gold" />}
        {kind === 'item' && <InventoryItemIcon itemId={targetId} size={48} />}
        {kind === 'currency' && <CurrencyGlyph currency={targetId} size={48} />}
      </span>
      <span className={styles.goods}>{withCondition(kind, name)}</span>
      <span className={text.faint}>
        {(remaining > 0 && warning) || say(`剩余 ${remaining}/${limit}`, `${remaining}/${limit} left`)}
      </span>
      <Button
        size="small"
        aria-label={say(`兑换 ${name}：${cost}`, `Exchange ${name}: ${cost}`)}
        disabled={!canExchange || isBusy}
        onClick={onFirstClick(() => exchangeTokenReward(id))}
      >
        <TokenIcon size={16} />
        {cost}
      </Button>
    </div>
  );
}
