/*
 * Displays a code held by the dialog's model, with an instruction that fits the mode, and keeps
 * the remaining time moving while it is on screen. The component holds no time itself: it calls
 * countDown on the model and renders the secondsLeft it reads back from the store.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import type { DialogMode } from '#app/account/dialog/dialog-modes';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import styles from './account-dialog.module.css';
import type { AccountDialogModel } from './dialog-model';

/** Shows a recovery key or transfer code. */
export function ShownCode({ model }: { model: AccountDialogModel }) {
  const { say } = useI18n();
  const { mode, shown, secondsLeft } = useStore(model.store);
  // Both the timer and the listener must go when the component unmounts, or they would keep
  // calling the model. Browsers slow down timers in hidden tabs, so a change of visibility also
  // counts down at once instead of waiting for the next tick.
  useEffect(() => {
    const countDown = () => model.countDown();
    const timer = setInterval(countDown, 1000);
    document.addEventListener('visibilitychange', countDown);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', countDown);
    };
  }, [model]);
  return (
    <div className={styles.shown}>
      <output className={styles.code}>{shown?.code}</output>
      <p className={text.soft}>{say(...instructionOf(mode, secondsLeft))}</p>
      <Button variant="gold" className={styles.submit} onClick={() => model.goTo('manage')}>
        {say('完成', 'Done')}
      </Button>
    </div>
  );
}

/**
 * A recovery key gets a text without a time limit. Modes other than key and wechat get the wording
 * for a transfer code.
 */
function instructionOf(mode: DialogMode, seconds: number): TextPair {
  if (mode === 'key') {
    return [
      '仅展示一次，请单独保管，切勿发给他人。找回密码时需要账号名和此密钥。',
      'Shown only once. Keep it somewhere safe, and to yourself. To recover your password you need your account name and this key.',
    ];
  }
  const [zh, en] =
    mode === 'wechat'
      ? [
          '在微信小游戏中选择「更多登录 → 用绑定码关联当前微信」。',
          'In the WeChat Mini Game choose "More → Link with a code".',
        ]
      : ['在另一台设备上选择「换机登录」。', 'Choose "Transfer" on the other device.'];
  return [
    `${zh}仅用一次，剩余 ${seconds} 秒。请勿转发。`,
    `${en} It works once, within ${plural(seconds, 'second')}. Don't share it.`,
  ];
}
