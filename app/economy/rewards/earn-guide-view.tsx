/*
 * Lets the player pick a currency and lists the ways to earn it, one panel for each entry of
 * CURRENCY_SOURCE_GUIDE. It keeps no state: the selected currency comes in as focus, and choosing
 * another calls onFocus. The button of an entry passes the entry's action to onAct, so the parent
 * decides where it leads.
 */
import { CurrencyGlyph, FirstWinBadge } from '#app/economy/currency-marks.tsx';
import { CURRENCY_SOURCE_GUIDE, type EarnAction } from '#app/economy/rewards/earning-guide';
import { CURRENCIES, CURRENCY_IDS, type CurrencyBalances, type CurrencyId } from '#shared/economy/currencies';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './rewards.module.css';

interface EarnGuideViewProps {
  balances: CurrencyBalances;
  focus: CurrencyId;
  onFocus: (currency: CurrencyId) => void;
  onAct: (action: EarnAction) => void;
}

export function EarnGuideView({ balances, focus, onFocus, onAct }: EarnGuideViewProps) {
  const { say } = useI18n();
  // Every currency gets a chip with its balance, not just the focused one, and a balance missing
  // at run time is shown as 0.
  const chips = CURRENCY_IDS.map((value) => {
    const { nameZh, shortZh, nameEn } = CURRENCIES[value];
    const label = `${say(`${nameZh}（${shortZh}）`, nameEn)} ${formatNumber(balances[value] ?? 0)}`;
    return { value, label, icon: <CurrencyGlyph currency={value} /> };
  });
  // These names belong to the focused currency, unlike those inside the map above. The first-win
  // badge below is left out for coupon; the first win in the local match payout likewise adds only
  // gold and jade. An entry without a highlight gets no data-highlight attribute, because React
  // omits undefined ones.
  const { nameZh, obtainHintZh, obtainHintEn } = CURRENCIES[focus];
  return (
    <>
      <Segmented label={say('货币', 'Currency')} options={chips} value={focus} onChange={onFocus} />
      <p className={text.soft}>
        {say(`${nameZh}主要来源：${obtainHintZh}`, obtainHintEn)} {focus !== 'coupon' && <FirstWinBadge />}
      </p>
      <div className={styles.offers}>
        {CURRENCY_SOURCE_GUIDE[focus].map((source) => (
          <Panel key={source.id} inset className={styles.source} data-highlight={source.highlight}>
            <header>
              <CurrencyGlyph currency={source.currency} size={26} />
              <strong>{say(source.titleZh, source.titleEn)}</strong>
              <Badge>{say(source.frequencyZh, source.frequencyEn)}</Badge>
            </header>
            <div>
              <Badge tone="gold">{say(source.payoutZh, source.payoutEn)}</Badge>
            </div>
            <p className={text.faint}>{say(source.descZh, source.descEn)}</p>
            <footer>
              <Button
                size="small"
                variant={source.highlight ? 'jade' : 'ink'}
                onClick={() => onAct(source.action)}
              >
                {say(source.ctaZh, source.ctaEn)}
              </Button>
            </footer>
          </Panel>
        ))}
      </div>
    </>
  );
}
