/*
 * Tells the player where the video rewards can be claimed, using the last known reward status. The
 * status picks the headline, the advice and whether a way into the mini-game is offered.
 * `headlineOf` names the one most important fact, and the panel adds the details below it. Nothing
 * is requested here; the parent passes in all data.
 */
import type { AdRewardStatus } from '#shared/account-api/rewards';
import type { TextPair } from '#shared/text/text-pair';
import { Icon } from '#ui/icons/icons.tsx';
import { formatDate } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { QrCode } from '#ui/pictures/qr-code.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './rewards.module.css';

interface WhereToWatchProps {
  status: AdRewardStatus | undefined;
  busy: boolean;
  accountId: string | undefined;
  matchId: string | undefined;
}

/**
 * Videos are only shown in the mini-game. This explains how to get there, or why that is unnecessary or
 * impossible.
 */
export function WhereToWatch(props: WhereToWatchProps) {
  const { say } = useI18n();
  const { status, accountId, matchId } = props;
  // Without a status these are all undefined except `adFreeUntil`, so the advice falls back to the
  // preview text. The 0 satisfies `formatDate` and is read only while a pass is active.
  const { adFreeActive, adFreeUntil = 0, wechatReady, miniGameUrl } = status ?? {};
  const link = !adFreeActive && miniGameUrl?.startsWith('https://') ? miniGameUrl : undefined;
  const advice = wechatReady
    ? say(
        '在微信搜索《穹沙冲突》，用同一游戏账号进入大厅「视频福利」。选好奖励后自愿观看全屏广告，完整看完才发放。',
        'Open 穹沙冲突 in WeChat with this game account. In Video rewards, choose a reward and finish the optional fullscreen ad.',
      )
    : say(
        '这里只展示奖励规则。请在微信小游戏开放视频福利后，用同一账号领取。',
        'Preview only. Sign in with this account in the WeChat Mini Game once videos are available.',
      );
  // The account ID is shown because the rewards belong to one game account, and the player has to
  // use the same one in the mini-game. With a pass that step is left out.
  return (
    <Panel inset className={styles.where}>
      {link ? (
        <QrCode text={link} size={96} label={say('微信扫码打开小游戏', 'Scan in WeChat')} />
      ) : (
        <Icon folder="ui" name="menu_rewards" size={52} />
      )}
      <div className={text.soft}>
        <strong>{say(...headlineOf(props))}</strong>
        <p>{adFreeActive ? say('有效期至 ', 'Expires ') + formatDate(adFreeUntil) : advice}</p>
        {accountId && wechatReady && !adFreeActive && (
          <p>
            {say(
              `当前游戏账号 ID ${accountId} · 请核对小游戏中的账号，返回后刷新。`,
              `Game account ID ${accountId} · Check this ID in the Mini Game and refresh on return.`,
            )}
          </p>
        )}
        {matchId && (
          <p>
            {say(
              '对局结束后 1 小时内有效，每局一次。跳过不影响原有奖励。',
              'Once per match within 1 hour. Base rewards are unchanged.',
            )}
          </p>
        )}
        {link && (
          <a href={link} target="_blank" rel="noreferrer">
            {say('打开微信小游戏', 'Open in WeChat')}
          </a>
        )}
      </div>
    </Panel>
  );
}

/**
 * The first match wins, so the sequence matters. An active pass comes before the WeChat states
 * because no video is needed then. A missing account comes before them because a sign-in is the
 * first step. In the last line there is no status: either a request is running or none has
 * succeeded.
 */
function headlineOf({ status, busy, accountId }: WhereToWatchProps): TextPair {
  if (status?.adFreeActive) return ['免广告卡生效中', 'Ad-free pass active'];
  if (!accountId) return ['请先登录联网账号', 'Sign in to sync rewards'];
  if (status?.wechatReady) return ['微信小游戏 · 视频福利', 'WeChat Mini Game · Video rewards'];
  if (status) return ['微信视频暂未开放', 'WeChat videos unavailable'];
  return busy ? ['正在核对奖励进度', 'Checking rewards'] : ['进度未同步', 'Sync unavailable'];
}
