/*
 * Lets a player type a gift code, or pick one from the listed codes, and redeems it. A pick just
 * fills the field; the request starts when the form is submitted. New balances go to the parent
 * through one callback and the result text through the other, so the strip itself shows no
 * outcome. Both callbacks are optional.
 */
import { type FormEvent, useState } from 'react';
import { formatRewardList, redeemCode } from '#app/economy/gift-claims';
import { failureText } from '#app/shell/shell-model';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { GIFT_CODE_TABLE } from '#shared/economy/gift-codes';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './rewards.module.css';

interface GiftCodeStripProps {
  onBalancesUpdated?: (balances: CurrencyBalances) => void;
  onToast?: (text: string) => void;
}

export function GiftCodeStrip({ onBalancesUpdated, onToast }: GiftCodeStripProps) {
  const { say } = useI18n();
  const [typed, setTyped] = useState('');
  const [redeeming, setRedeeming] = useState(false);
  // Spaces around the code don't count: ' ABC ' is sent as 'ABC', and a field that holds nothing
  // but spaces can't be submitted. It is also false while a request runs, which blocks a second
  // submit.
  const canRedeem = typed.trim() !== '' && !redeeming;
  const redeemHubGiftCode = async (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page again.
    event.preventDefault();
    if (!canRedeem) return;
    setRedeeming(true);
    try {
      const { balances, rewards, titleZh, titleEn } = await redeemCode(typed.trim());
      onBalancesUpdated?.(balances);
      onToast?.(
        say(`兑换成功【${titleZh}】：`, `Redeemed ${titleEn}: `) + formatRewardList(rewards, say('、', ', ')),
      );
      // Reached after success only, so a code that failed stays in the field and can be corrected.
      setTyped('');
    } catch (error) {
      onToast?.(failureText(error, say('兑换失败', 'Redemption failed')));
    } finally {
      // Runs after success and failure alike; otherwise one failed request would leave the button
      // disabled.
      setRedeeming(false);
    }
  };
  return (
    <Panel inset className={styles.codes}>
      <strong>
        {say('官方福利口令 / 礼包码立领三货币（免费送金币·钻石·点券）', 'Instant Gift Code (CDK) Redemption')}
      </strong>
      <div>
        <span className={text.faint}>{say('点击一键填入开服口令：', 'Click a starter code:')}</span>
        {GIFT_CODE_TABLE.map(({ code }) => (
          <Button key={code} size="small" variant="quiet" onClick={() => setTyped(code)}>
            {code}
          </Button>
        ))}
      </div>
      <form onSubmit={redeemHubGiftCode}>
        <TextField
          hideLabel
          glyph="gift"
          label={say('礼包码', 'Gift code')}
          placeholder={say('输入礼包码，如 VANTOR2026', 'Enter a code, e.g. VANTOR2026')}
          value={typed}
          onChange={(value) => setTyped(value.toUpperCase())}
        />
        <Button type="submit" variant="gold" disabled={!canRedeem}>
          {redeeming ? say('兑换中...', 'Redeeming...') : say('立即兑换', 'Redeem')}
        </Button>
      </form>
    </Panel>
  );
}
