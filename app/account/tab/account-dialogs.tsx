/*
 * Draws the account buttons and the dialog that the model's store currently names. Nothing here
 * keeps state: a click calls the model, the model changes `dialog`, and the switch renders the
 * matching window, so these dialogs replace one another. Signing out begins with signOutFromModal,
 * which may first open one of the two questions for guests; confirming there calls signOut.
 */
import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { AccountDialog } from '#app/account/dialog/account-dialog.tsx';
import { FeedbackWindow } from '#app/account/feedback/feedback-window';
import { SignInButton } from '#app/account/signed-out.tsx';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import styles from './account-tab.module.css';
import type { AccountTabModel } from './account-tab-model';
import { RenameWindow } from './rename-window.tsx';

export function AccountButtons({ model }: { model: AccountTabModel }) {
  const { say } = useI18n();
  // loggedIn is read while rendering and not subscribed to here, so a change shows only at the
  // next render.
  return (
    <div className={styles.buttons}>
      {apiClient.loggedIn && (
        <Button size="small" variant="quiet" glyph="shield" onClick={() => model.showDialog('account')}>
          {say('账号与进度', 'Account')}
        </Button>
      )}
      {apiClient.loggedIn ? (
        <Button size="small" variant="quiet" glyph="gate_exit" onClick={() => model.signOutFromModal()}>
          {say('退出登录', 'Sign Out')}
        </Button>
      ) : (
        <SignInButton />
      )}
    </div>
  );
}

/** Each dialog is a window of its own, so that Escape closes only that one. */
export function AccountDialogs({ model }: { model: AccountTabModel }) {
  const { say } = useI18n();
  const dialog = useStore(model.store, (state) => state.dialog);
  const close = () => model.showDialog(undefined);
  // Shared by both questions. It confirms with signOut, because signOutFromModal would only ask
  // the guest again.
  const question = { title: say('退出登录', 'Sign Out'), onConfirm: () => model.signOut() };
  const reread = () => {
    void model.refreshAccount();
    model.host.onAssetsUpdated?.();
  };
  switch (dialog) {
    // Open this through openRenameEditor, which also fills in the current name.
    // showDialog('rename') would leave the text typed last time.
    case 'rename':
      return <RenameEditor model={model} />;
    case 'feedback':
      return <FeedbackWindow initial="support" regionId={model.host.profile.regionId} onClose={close} />;
    case 'account':
      // Uses leave and not signOut, which would send another logout and show its own message.
      return <AccountDialog manage onClose={close} onUpdated={reread} onSignedOut={() => model.leave()} />;
    // Cancelling leads to the account dialog instead of just closing, because the text offers
    // linking the account as the way out.
    case 'guest_without_key':
      return (
        <ConfirmDialog {...question} danger onCancel={() => model.showDialog('account')}>
          {say(
            '本机没有该游客的续玩凭据，退出后可能无法找回进度。点取消先绑定账号，点确定仍要退出。',
            'No guest key for this player is saved here. Signing out could lose access. Cancel to link your account, or confirm to sign out.',
          )}
        </ConfirmDialog>
      );
    case 'guest_with_key':
      return (
        <ConfirmDialog {...question} onCancel={close}>
          {say(
            '退出后，这台设备仍可继续游客进度。若是共用设备，请先绑定账号，再移除本机游客凭据。确认退出？',
            'This device can still reopen this guest. Link your account before removing its saved guest key. Sign out?',
          )}
        </ConfirmDialog>
      );
    default:
      return null;
  }
}

/**
 * Closing goes through closeRenameEditor, which also cancels a waiting name check and drops its
 * verdict. The plain close used for other dialogs would leave both behind.
 */
function RenameEditor({ model }: { model: AccountTabModel }) {
  const { renameText, nameCheck, renaming } = useStore(model.store);
  return (
    <RenameWindow
      typed={renameText}
      verdict={nameCheck}
      renaming={renaming}
      onType={(text) => model.typeName(text)}
      onSubmit={() => model.submitRename()}
      onClose={() => model.closeRenameEditor()}
    />
  );
}
