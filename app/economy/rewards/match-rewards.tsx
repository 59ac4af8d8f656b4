/*
 * Chooses between two ways to show the reward of a finished match. With a match id, a `hud.self`
 * and a signed-in account it offers the video bonus, and balances from there go to the account
 * model. In other cases it lists what the device has paid, if anything.
 */
import { setBalances } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import type { BattleResult } from '#app/battle/battle-model';
import { CurrencyGlyph, FirstWinBadge } from '#app/economy/currency-marks.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/surfaces/badge.tsx';
import { MatchSupplyButton } from './match-supply-button.tsx';
import styles from './rewards.module.css';

/** What a finished match has paid on the device, or still offers to an account. */
export function MatchRewards({ result: { matchId, localMatchPayout: payout, hud } }: { result: BattleResult }) {
  const { say } = useI18n();
  if (matchId && hud.self && apiClient.loggedIn) return <MatchSupplyButton matchId={matchId} onBalancesUpdated={setBalances} />;
  // A payout of 0 gold and 0 jade shows nothing, but 0 gold with 2 jade is still listed, as +0 and
  // +2.
  if (!payout || payout.gold + payout.jade === 0) return null;
  return (
    <p className={styles.payout}>
      {say('本局已入账', 'Earned')}
      <CurrencyGlyph currency="spirit_stone" size={28} />+{payout.gold}
      {payout.jade > 0 && (
        <>
          <CurrencyGlyph currency="jade" size={28} />+{payout.jade}
        </>
      )}
      {payout.firstWinTriggered && <FirstWinBadge />}
      {payout.mvpTriggered && <Badge tone="violet">含 MVP/SVP 表现钻石</Badge>}
    </p>
  );
}
