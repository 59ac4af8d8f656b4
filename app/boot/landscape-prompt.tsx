/*
 * Asks the player to turn the device and offers two ways to do it from the page. `LandscapePrompt`
 * supplies the language and the two actions of the viewport model, while the dialog receives them
 * as props and keeps only its own busy state. It does not close itself after either action;
 * whoever renders it decides when it goes.
 */
import { useState } from 'react';
import { enterLandscape, forceVirtualLandscape } from '#app/shell/viewport-model';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './landscape-prompt.module.css';

export function LandscapePrompt() {
  const { zh } = useI18n();
  return (
    <LandscapePromptDialog
      isZh={zh}
      onEnterLandscape={enterLandscape}
      onForceVirtualLandscape={forceVirtualLandscape}
    />
  );
}

interface LandscapePromptDialogProps {
  isZh: boolean;
  /**
   * Must return a promise, because its settling is what ends the busy state.
   */
  onEnterLandscape: () => Promise<void>;
  /**
   * Gives no result to wait for, so its button has no busy state and stays usable while the other
   * one is switching.
   */
  onForceVirtualLandscape: () => void;
}

function LandscapePromptDialog({
  isZh,
  onEnterLandscape,
  onForceVirtualLandscape,
}: LandscapePromptDialogProps) {
  // Disables the main button and changes its words, so a second tap cannot start another switch
  // while one is pending.
  const [isBusy, setBusy] = useState(false);
  const say = (zh: string, en: string) => (isZh ? zh : en);
  const enter = () => {
    setBusy(true);
    // `finally` runs on success and on failure alike. If the switch is refused while the prompt is
    // still up, the button becomes usable again for another try.
    void onEnterLandscape().finally(() => setBusy(false));
  };
  return (
    <Layer>
      <div
        className={styles.prompt}
        role="dialog"
        aria-modal
        aria-label={say('请横屏游玩', 'Rotate to Landscape')}
      >
        <Backdrop dim />
        <Panel className={styles.plaque}>
          <LineGlyphIcon name="phone" size={88} className={styles.phone} />
          <Badge tone="jade">{say('检测到竖屏显示', 'PORTRAIT DETECTED')}</Badge>
          <h2 className={text.lettering}>{say('请横屏游玩 · 穹沙冲突', 'Rotate Phone to Landscape')}</h2>
          <p className={text.soft}>
            {say(
              '3D 仙侠 MOBA 竞技需横屏获得完整战场视野与双指摇杆/技能轮盘操控。请将手机横置，或点击下方按钮立即进入横屏。',
              '3D MOBA combat requires landscape orientation for full battlefield vision and dual-thumb controls. Rotate your phone or tap below.',
            )}
          </p>
          <Button variant="gold" disabled={isBusy} onClick={enter}>
            {isBusy
              ? say('正在切换横屏...', 'Switching...')
              : say('一键进入横屏模式', 'Enter Landscape Mode')}
          </Button>
          <Button variant="quiet" onClick={onForceVirtualLandscape}>
            {say('已锁竖屏？强制横置画面', 'Orientation Locked? Force Rotate View')}
          </Button>
        </Panel>
      </div>
    </Layer>
  );
}
