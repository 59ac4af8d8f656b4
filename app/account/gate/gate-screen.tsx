/*
 * Draws the start screen from the shared gate state: a row of tools, the title, the ways to enter
 * and at most one window on top. Buttons here and in WaysIn write a window's name to that state,
 * and OpenWindow turns the name into a dialog. Mounting the screen runs startGate, which resets
 * the state and follows the session and the regions until the screen is removed.
 */
import { useEffect } from 'react';
import { AccountDialog } from '#app/account/dialog/account-dialog.tsx';
import { NoticeList } from '#app/account/notices/notice-list.tsx';
import { ServerPanel } from '#app/account/regions/server-panel.tsx';
import { InstallAppButton } from '#app/release/install-app-button.tsx';
import { openPanel } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { LANGUAGES, setLocale } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './gate.module.css';
import { enterSignedIn, pickRegion, showGateWindow, startGate, useGate } from './gate-model';
import { GateTitle } from './gate-title.tsx';
import { RisingMotes } from './rising-motes.tsx';
import { WaysIn } from './ways-in.tsx';

/** The start screen. */
export function GateScreen() {
  const { say, locale } = useI18n();
  // Selecting a boolean instead of the whole state spares this component a render when, say, only
  // the error changes.
  const signedIn = useGate((gate) => gate.accountId !== undefined);
  const isPc = useViewport((viewport) => viewport.controlMode === 'pc');
  // React calls the function that startGate returns when the screen is removed. The list must stay
  // empty: each run of startGate resets the picked region, the open window and the error.
  useEffect(startGate, []);
  return (
    <Screen
      backdrop={
        <div className={styles.scene}>
          <Backdrop
            src={isPc ? '/assets/ui/pc-xianxia/bg_pc_login_portal.webp' : '/assets/ui/login_gate_xianxia.jpg'}
          />
          <RisingMotes />
        </div>
      }
      className={styles.gate}
    >
      <nav className={styles.tools}>
        <Segmented label="语言 / Language" options={LANGUAGES} value={locale} onChange={setLocale} />
        <Button variant="quiet" size="small" glyph="scroll" onClick={() => showGateWindow('notices')}>
          {say('公告', 'Notices')}
        </Button>
        <Button variant="quiet" size="small" glyph="download" onClick={() => openPanel('download')}>
          {say('客户端', 'Apps')}
        </Button>
        <InstallAppButton />
        {signedIn && (
          <Button variant="quiet" size="small" glyph="person" onClick={() => showGateWindow('account')}>
            {say('账号与进度', 'Account')}
          </Button>
        )}
      </nav>
      <GateTitle
        name={say('穹沙冲突', 'Vantor Rift')}
        line={say('VANTOR RIFT', 'Battles above the clouds')}
      />
      <WaysIn />
      <OpenWindow />
    </Screen>
  );
}

function OpenWindow() {
  const { say } = useI18n();
  // Inside this component `window` is the gate's window name and hides the browser's global
  // object.
  const { window, regionId } = useGate();
  // Calling this without a name sets the window to undefined, which matches no case below, so
  // nothing is drawn.
  const close = () => showGateWindow();
  switch (window) {
    case 'sign-in':
      // The key differs from that of the 'account' case, so React builds a new dialog when signing
      // out leads from there to here, instead of carrying over the state of the old one.
      return <AccountDialog key={window} onClose={close} onEnter={enterSignedIn} />;
    case 'account':
      return (
        <AccountDialog key={window} manage onClose={close} onSignedOut={() => showGateWindow('sign-in')} />
      );
    case 'regions':
      // No close is needed after a choice, because pickRegion also clears the window.
      return <ServerPanel regionId={regionId} onChoose={pickRegion} onClose={close} />;
    case 'notices':
      return (
        <Window title={say('公告', 'Notices')} onClose={close}>
          <NoticeList regionId={regionId} />
        </Window>
      );
  }
}
