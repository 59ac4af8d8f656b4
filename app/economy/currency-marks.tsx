/*
 * Small components that show currencies, rewards and the first-win bonus in the same style
 * throughout. The glyph is the common base: rewards and balances both draw their currency through
 * it. Names, amounts and bonus values come from shared helpers and tables, so nothing here
 * calculates a payout.
 */
import {
  CURRENCY_IDS,
  type CurrencyBalances,
  type CurrencyId,
  isCurrencyId,
} from '#shared/economy/currencies';
import { MATCH_BONUS_CONFIG } from '#shared/economy/match-bonus';
import type { RewardGrant } from '#shared/economy/reward-grants';
import { Icon, type IconProps, InventoryItemIcon } from '#ui/icons/icons.tsx';
import { formatAmount } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { currencyDisplayName } from './currency-labels';
import styles from './currency-marks.module.css';

export function CurrencyGlyph({ currency, size = 20, className }: IconProps & { currency: string }) {
  // An unknown currency borrows the picture of the coupon, so the name always refers to one of the
  // known currencies.
  const name = `currency_${isCurrencyId(currency) ? currency : 'coupon'}`;
  return <Icon folder="ui" {...{ name, size, className }} />;
}

export function GrantIcon({ grant, size }: { grant: RewardGrant; size: number }) {
  // Whatever is not an item is treated as a currency, and the type check guarantees that it has
  // one.
  return grant.type === 'item' ? (
    <InventoryItemIcon itemId={grant.id} size={size} />
  ) : (
    <CurrencyGlyph currency={grant.currency} size={size} />
  );
}

/** Shows the three balances. A press on one opens the ways to earn that currency. */
export function Balances({
  balances,
  onEarn,
}: {
  /**
   * The parent owns the balances; a press reports the currency and changes nothing here.
   */
  balances: CurrencyBalances;
  onEarn: (currency: CurrencyId) => void;
}) {
  const { zh } = useI18n();
  return (
    <div className={styles.balances}>
      {CURRENCY_IDS.map((currency) => {
        // A currency missing from the record is shown as 0, so its button remains and can still
        // lead to ways of earning it.
        const amount = balances[currency] ?? 0;
        return (
          <button
            key={currency}
            type="button"
            title={currencyDisplayName(currency, zh)}
            onClick={() => onEarn(currency)}
          >
            <CurrencyGlyph currency={currency} />
            {formatAmount(amount)}
          </button>
        );
      })}
    </div>
  );
}

export function FirstWinBadge() {
  const { say } = useI18n();
  // The amounts come from the shared bonus settings, so the text changes together with them.
  const { firstWinGold, firstWinJade } = MATCH_BONUS_CONFIG;
  return (
    <Badge tone="gold">
      <LineGlyphIcon name="crown" size={12} />
      {say(
        `每日首胜 · +${firstWinGold}灵石 +${firstWinJade}灵玉`,
        `First win of the day · +${firstWinGold} gold +${firstWinJade} diamonds`,
      )}
    </Badge>
  );
}
