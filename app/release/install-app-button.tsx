/*
 * Offers the installation where there is a way to do it. With an offer from the browser, a click
 * opens the browser's own dialog; on iOS without one, it opens a window with the steps to do by
 * hand.
 */
import { useState } from 'react';
import { installApp, useInstallPrompt } from '#app/release/install-prompt';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';

export function InstallAppButton() {
  const { say } = useI18n();
  const { offer, isInstalled, isIOS } = useInstallPrompt();
  const [explains, setExplains] = useState(false);
  // Hidden once installed. Elsewhere than on iOS, it also disappears when `installApp` drops an
  // offer that the browser refuses to show again.
  if (isInstalled || !(offer || isIOS)) return null;
  const close = () => setExplains(false);
  return (
    <>
      <Button
        variant="quiet"
        size="small"
        glyph="phone"
        onClick={offer ? installApp : () => setExplains(true)}
      >
        {offer ? say('安装应用', 'Install App') : say('添加到主屏', 'Install iOS')}
      </Button>
      {explains && (
        <Window
          size="small"
          title={say('添加到主屏幕 (iOS Safari)', 'Install on iPhone / iPad')}
          onClose={close}
          footer={
            <Button variant="gold" onClick={close}>
              {say('知道了', 'Got It')}
            </Button>
          }
        >
          {say(
            '1. 点击 Safari 底部“分享”图标；2. 向下滑动并点击“添加到主屏幕”即可全屏畅玩。',
            '1. Tap the Share icon in Safari toolbar. 2. Scroll down and tap Add to Home Screen.',
          )}
        </Window>
      )}
    </>
  );
}
