/*
 * Runs the update check and shows how far it has got. `attemptBootCheck` reports each step through
 * a callback into `check`, from which the badges, the message, the bar and the buttons are all
 * derived. The screen never removes itself: it hands `onReady` to the check and also calls it when
 * the player enters offline or skips, and the parent reacts.
 */
import { useEffect, useState } from 'react';
import { GateTitle } from '#app/account/gate/gate-title.tsx';
import { attemptBootCheck, type BootCheck, CHECKING } from '#app/release/boot-check';
import { formatBytes } from '#app/release/updater';
import { useViewport } from '#app/shell/viewport-model';
import { Button } from '#ui/controls/button.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './boot-update-screen.module.css';

/**
 * Shown before the start screen while the game checks for updates. The parent must remove it when `onReady`
 * is called.
 */
export function BootUpdateScreen({ isZh, onReady }: { isZh: boolean; onReady: () => void }) {
  const say = (zh: string, en: string) => (isZh ? zh : en);
  // Only picks the backdrop: PC controls get their own picture, undimmed, and other control modes
  // get the dimmed one.
  const isPc = useViewport((viewport) => viewport.controlMode === 'pc');
  // A report replaces everything here except `versions`, which stays unless the report brings its
  // own. A `progress` or `offersSkip` that the next report leaves out is therefore gone and cannot
  // linger from an earlier step.
  const [check, setCheck] = useState(CHECKING);
  // The number itself is never shown. Retry raises it, say from 0 to 1, and that change alone
  // makes the effect run again.
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new attempt starts the check again
  useEffect(() => {
    // The versions on this device are still known during another attempt.
    const show = (next: BootCheck) => setCheck(({ versions }) => ({ versions, ...next }));
    // React keeps the returned value as the effect's clean-up and runs it before the next attempt
    // and when the screen is removed, which is also how a check still running at a skip gets its
    // end. `onReady` has to keep its identity between renders, since a new function would start
    // the check over.
    return attemptBootCheck(show, onReady);
  }, [attempt, onReady]);
  const { phase, percent, versions, offersSkip } = check;
  // The message doubles as the label of the progress bar. The detail is left out of the page when
  // there is none.
  const [message, detail] = wordsOf(check, say);
  return (
    <Screen
      backdrop={
        <Backdrop
          dim={!isPc}
          src={isPc ? '/assets/ui/pc-xianxia/bg_pc_login_portal.webp' : '/assets/ui/login_gate_xianxia.jpg'}
        />
      }
      className={styles.boot}
    >
      <header className={styles.top}>
        <b>{say('穹沙冲突 · 东方仙侠竞技', 'QIONGSHA CLASH · XIANXIA 5V5')}</b>
        <Badge tone="jade">{say('Web 差量缓存', 'Web Delta Cache')}</Badge>
        <Badge>{`App ${versions?.appVersion ?? '—'}`}</Badge>
        <Badge>{`${say('脚本', 'Scr')} ${versions?.scriptVersion ?? '—'}`}</Badge>
        <Badge>{`${say('资源', 'Res')} ${versions?.resourceVersion ?? '—'}`}</Badge>
      </header>
      <GateTitle
        name={say('穹沙冲突', 'QIONGSHA CLASH')}
        line={say('东方仙侠 5V5 公平竞技', 'XIANXIA 5V5 COMPETITIVE MOBA')}
      >
        <p className={styles.aside}>
          {say(
            '云端版本校验 · SHA-256 差量热更新 · 云端高速缓存',
            'Cloud Version Control · SHA-256 Delta OTA · High-Speed CDN Cache',
          )}
        </p>
      </GateTitle>
      <Panel className={styles.state}>
        <div className={styles.words}>
          <p role="status">
            <b>{message}</b>
            {detail && <small>{detail}</small>}
          </p>
          {phase === 'offline' && (
            <Button size="small" onClick={() => setAttempt(attempt + 1)}>
              {say('重试', 'Retry')}
            </Button>
          )}
          {(phase === 'offline' || offersSkip) && (
            <Button size="small" variant="gold" onClick={onReady}>
              {phase === 'offline' ? say('立即进入', 'Enter Now') : say('跳过本次更新', 'Skip Update')}
            </Button>
          )}
          <b>{percent}%</b>
        </div>
        <Progress label={message} value={percent} max={100} />
        <p className={styles.foot}>
          {say(
            '支持 Windows / Android 原生 App 与微信小游戏互通',
            'Cross-play across Windows, Android & WeChat Mini Game',
          )}
        </p>
      </Panel>
    </Screen>
  );
}

/**
 * Turns a check into a headline and an optional detail. The phases `done` and `offline` are
 * settled first, so progress left in such a report is ignored, and every other phase is worded by
 * its progress alone.
 */
function wordsOf(
  { phase, progress, versions }: BootCheck,
  say: (zh: string, en: string) => string,
): [string, string?] {
  if (phase === 'done') return [say('校验完成，正在进入穹沙冲突...', 'Ready. Entering Qiongsha Clash...')];
  if (phase === 'offline') {
    // Known versions mean that something is installed to fall back on. Without them the advice is
    // to reconnect.
    const advice = versions
      ? say(
          '保留本地版本，部分内容可能需要联网',
          'Keeping installed version. Some content may need a connection.',
        )
      : say('尚无已校验的本地版本，请联网重试', 'No verified local version. Reconnect to retry.');
    return [say('本次更新未完成', 'Update incomplete'), advice];
  }
  // Before the first progress there are no totals to show, so the headline stands alone. Later, 3
  // of 12 files reads "Checking startup files (3/12)", with the bytes as the detail.
  if (!progress) return [say('正在检查游戏版本...', 'Checking for updates...')];
  const { done, total, bytesDone, bytesTotal } = progress;
  return [
    say(`正在校验启动文件 (${done}/${total})`, `Checking startup files (${done}/${total})`),
    `${formatBytes(bytesDone)} / ${formatBytes(bytesTotal)}`,
  ];
}
