import { useEffect, useLayoutEffect, useState } from 'react';
import { refreshAccountData } from '#app/account/account-refresh';
import { apiClient } from '#app/account/api-client';
import { AccountDialog } from '#app/account/dialog/account-dialog.tsx';
import { endGuestNotice, useGuestProgress } from '#app/account/guest-progress';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

/** Explains to guests how to keep their progress, with a button that leads there. */
export function GuestNotice() {
  const { say } = useI18n();
  const [isCaring, setCaring] = useState(false);
  // Since the progress was noted, the guest may have got a password, or somebody else has signed in.
  useLayoutEffect(() => {
    if (!apiClient.isLocalGuest) useGuestProgress.setState({ isUntold: false });
  }, []);
  // The message is shown even if the browser refuses to protect the data.
  useEffect(() => void navigator.storage?.persist?.().catch(() => {}), []);
  if (isCaring) {
    return (
      <AccountDialog
        manage
        onClose={endGuestNotice}
        onUpdated={refreshAccountData}
        onSignedOut={endGuestNotice}
      />
    );
  }
  return (
    <ConfirmDialog
      title={say('留住你的进度', 'Keep your progress')}
      confirmLabel={say('保护进度', 'Keep it safe')}
      cancelLabel={say('以后再说', 'Later')}
      onConfirm={() => setCaring(true)}
      onCancel={endGuestNotice}
    >
      {say(
        '游客进度只存在这个浏览器里，一周不来就可能被清除。设个账号密码就能留住；换机码能把它带到别的设备。',
        "A guest's progress lives only in this browser, and may be cleared after a week away. Set a password to keep it, or take it to another device with a transfer code.",
      )}
    </ConfirmDialog>
  );
}
