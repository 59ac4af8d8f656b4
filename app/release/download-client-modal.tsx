/*
 * Shows where to get the game outside the browser, in a window with two tabs. The native tab asks
 * the server for its release manifest and derives from the listed file sizes what can be
 * downloaded: a size gives a badge and a link, no size gives a notice. The mini-game tab depends
 * on a link built into the page instead and makes no request. Only the selected tab is mounted, so
 * switching tabs drops the other's state. Messages to the player go through the callback that the
 * panel passes in.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { fetchReleaseManifest } from '#app/release/verified-download';
import type { PanelProps } from '#app/shell/shell-model';
import type { ReleaseManifest } from '#shared/release/release-manifest';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { QrCode } from '#ui/pictures/qr-code.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './download-client-modal.module.css';

type DownloadTab = 'app' | 'wechat';

/**
 * Used both as a key into the manifest's `downloads` and as a path below the server's root, so it
 * has to match both. It has no leading slash; the link adds one.
 */
const ANDROID_PATH = 'downloads/android.apk';
const WINDOWS_PATH = 'downloads/windows.zip';
/** Set at build time if there is a mini-game. */
const MINI_GAME_LINK: string | undefined = import.meta.env.VITE_MINI_GAME_LINK;
/**
 * Not translated, because it is the text players search for in WeChat.
 */
const NAME_IN_WECHAT = '穹沙冲突';
const COPIED_MS = 2200;

/** Connects the window to the shell. */
export function DownloadPanel({ subject, onClose }: PanelProps) {
  return (
    <DownloadClientModal
      initialTab={subject === 'wechat' ? subject : 'app'}
      onClose={onClose}
      onToast={showToast}
    />
  );
}

interface DownloadProps {
  initialTab?: DownloadTab;
  onClose(): void;
  onToast(text: string): void;
}

/** Links to the native clients and the mini-game, as far as they are available on this server. */
function DownloadClientModal({ initialTab = 'app', onClose, onToast }: DownloadProps) {
  const { say } = useI18n();
  // The prop only sets the first tab. Changing it while the window is open has no effect.
  const [tab, setTab] = useState(initialTab);
  const tabs = [
    { value: 'app', label: say('下载原生 App / PC 端', 'Native app / PC') },
    { value: 'wechat', label: say('扫码进微信小游戏', 'WeChat Mini Game') },
  ] as const;
  return (
    <Window
      title={say('下载原生客户端 · 扫码进微信小游戏', 'Native clients and Mini Game')}
      lead={<LineGlyphIcon name={tab === 'app' ? 'download' : 'qr'} size={22} className={styles.sign} />}
      note={
        <span className={styles.aside}>
          {say(
            'Windows / Android / 微信小游戏 / H5 四端账号与房间实时互通',
            'Windows, Android, WeChat Mini Game and web share accounts and rooms',
          )}
        </span>
      }
      onClose={onClose}
    >
      <div className={styles.download}>
        <Tabs label={say('平台', 'Platform')} options={tabs} value={tab} onChange={setTab} />
        {tab === 'app' ? <NativeClients /> : <MiniGame onToast={onToast} />}
      </div>
    </Window>
  );
}

function NativeClients() {
  const { say } = useI18n();
  // Empty until the manifest arrives, so both cards first say that nothing is offered.
  const [{ downloads, appVersion }, setRelease] = useState<Partial<ReleaseManifest>>({});
  // `void` keeps the promise from being returned to React, which expects a cleanup function or
  // nothing. A failed request is ignored and leaves the state empty.
  useEffect(() => void fetchReleaseManifest().then(setRelease, () => {}), []);
  // Sizes are in bytes: 52,428,800 / 1,048,576 gives '50.0 MB'. A missing entry or a size of 0
  // becomes undefined, which hides the link and, for Android, the code to scan.
  const [android, windows] = [downloads?.[ANDROID_PATH], downloads?.[WINDOWS_PATH]].map((bytes) =>
    bytes ? `${(bytes / 1_048_576).toFixed(1)} MB` : undefined,
  );
  // The code holds an absolute address, because the phone that scans it does not know this page's
  // origin.
  return (
    <div className={styles.columns}>
      {android && (
        <Code
          text={new URL(ANDROID_PATH, location.origin).href}
          size={108}
          caption={say('手机扫码直下 APK', 'Scan to get the APK')}
        />
      )}
      <ClientCard
        glyph="phone"
        title={say('Android 安卓原生 App', 'Android app')}
        path={ANDROID_PATH}
        badge={android && `${android} · v${appVersion}`}
        action={say('立即下载安卓 APK', 'Download the APK')}
      >
        <p className={styles.aside}>
          {say(
            '2x 视网膜高清横屏沉浸、超低延迟触控轮盘，云端高速直链。',
            'Sharp landscape play and touch controls without delay.',
          )}
        </p>
      </ClientCard>
      <ClientCard
        glyph="desktop"
        title={say('Windows 64 位桌面端', 'Windows 64-bit')}
        path={WINDOWS_PATH}
        badge={windows && `${windows} · ${say('绿色包', 'portable')}`}
        action={say('下载 Windows 客户端 (.zip)', 'Download for Windows (.zip)')}
      />
    </div>
  );
}

interface ClientCardProps {
  glyph: 'phone' | 'desktop';
  title: string;
  path: string;
  /** Undefined if the server does not have the file. */
  badge: string | undefined;
  action: string;
  children?: ReactNode;
}

/**
 * The badge decides more than its own text: without one, the card shows the notice in a plain tone
 * and leaves out the link.
 */
function ClientCard({ glyph, title, path, badge, action, children }: ClientCardProps) {
  const { say } = useI18n();
  return (
    <Panel inset className={styles.card}>
      <LineGlyphIcon name={glyph} size={36} />
      <b>{title}</b>
      <Badge tone={badge ? 'jade' : 'plain'}>
        {badge ?? say('本服务器暂未提供', 'Not offered by this server')}
      </Badge>
      {children}
      {badge && (
        <a href={`/${path}`} download>
          {action}
        </a>
      )}
    </Panel>
  );
}

function MiniGame({ onToast }: Pick<DownloadProps, 'onToast'>) {
  const { say } = useI18n();
  const [isCopied, setCopied] = useState(false);
  // Returns the button to normal 2.2 seconds after the name was copied. Copying again in that time
  // does not restart the timer, because the state does not change. The cleanup stops it if the tab
  // is left.
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);
  const heading = <b>{say('《穹沙冲突》微信小游戏', 'The WeChat Mini Game')}</b>;
  // Comes after the hooks, because React needs the same hooks in the same order at every render.
  if (!MINI_GAME_LINK) {
    return (
      <Panel inset className={styles.card}>
        {heading}
        <Badge>{say('本服务器未接入小游戏', 'This server has no Mini Game')}</Badge>
      </Panel>
    );
  }
  const copy = async () => {
    // If copying fails, the name itself is shown so that it can be typed, and the button is not
    // marked as copied.
    if (!(await copyTextToClipboard(NAME_IN_WECHAT))) return onToast(NAME_IN_WECHAT);
    onToast(
      say(
        '已复制「穹沙冲突」，打开微信搜一搜即可进入小游戏',
        'Name copied. Search for it in WeChat to play.',
      ),
    );
    setCopied(true);
  };
  return (
    <div className={styles.columns}>
      <Code
        text={MINI_GAME_LINK}
        size={110}
        caption={say('微信扫一扫立即畅玩', 'Scan with WeChat to play')}
      />
      <Panel inset className={styles.card}>
        {heading}
        <ol>
          <li>
            {say(
              '使用手机微信扫描左侧二维码，或打开微信「发现 → 小游戏」搜索 ',
              'Scan the code with WeChat, or search "Discover → Mini Games" for ',
            )}
            <b>{NAME_IN_WECHAT}</b>
            {say('；', '.')}
          </li>
          <li>
            {say(
              '轻量化免安装、纯免费无内购，登录同一账号即可同步段位、英雄与战绩；',
              'Free, with nothing to install. The same account brings your rank, heroes and matches.',
            )}
          </li>
          <li>
            {say(
              '支持与 PC Web、Windows、Android 好友跨端同房 5V5 开黑。',
              'Play 5V5 in one room with friends on web, Windows and Android.',
            )}
          </li>
        </ol>
        <Button variant="jade" glyph={isCopied ? 'check' : 'copy'} onClick={copy}>
          {isCopied
            ? say('已复制「穹沙冲突」', 'Copied')
            : say('复制「穹沙冲突」去微信搜索', 'Copy the name for WeChat')}
        </Button>
      </Panel>
    </div>
  );
}

/**
 * The caption is used twice, under the picture and as its label.
 */
function Code({ text, size, caption }: { text: string; size: number; caption: string }) {
  return (
    <figure className={styles.code}>
      <QrCode text={text} size={size} label={caption} />
      <figcaption>{caption}</figcaption>
    </figure>
  );
}
