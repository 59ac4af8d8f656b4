/*
 * Asks the player to confirm one payment and passes the choice to answer, which settles the
 * promise that the model's agree method waits on before anything is spent.
 */
import { GrantIcon } from '#app/economy/currency-marks.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import text from '#ui/theme/text.module.css';
import styles from './store.module.css';
import type { PurchaseQuestion } from './store-state';

export function PurchaseDialog({ question }: { question: PurchaseQuestion }) {
  const { say } = useI18n();
  // Here left is already the amount after the payment, worked out by the model, so the cost must
  // not be taken off again.
  const { name, cost, left, answer } = question;
  // A cost in currency is worded as a purchase, one in items such as fragments or crystals as an
  // exchange.
  const isPurchase = cost.type === 'currency';
  return (
    <ConfirmDialog
      title={isPurchase ? say('确认购买', 'Confirm purchase') : say('确认兑换', 'Confirm exchange')}
      confirmLabel={isPurchase ? say('购买', 'Buy') : say('兑换', 'Exchange')}
      onConfirm={() => answer(true)}
      onCancel={() => answer(false)}
    >
      <strong>{name}</strong>
      <p className={styles.cost}>
        <GrantIcon grant={cost} size={28} />
        {formatNumber(cost.amount)}
      </p>
      <p className={text.faint}>
        {say(
          `${isPurchase ? '购买' : '兑换'}后剩余 ${formatNumber(left)}`,
          `${formatNumber(left)} left afterwards`,
        )}
      </p>
    </ConfirmDialog>
  );
}
