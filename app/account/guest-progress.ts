import { apiClient } from '#app/account/api-client';
import { readStored, writeStored } from '#app/settings/stored-record';
import { useShell } from '#app/shell/shell-model';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const TOLD_KEY = 'vantor_rift_guest_progress_told_v1';
const READING_MS = 14_000;

/**
 * For a guest who has earned something. Only this browser holds the key to it, and some clear a site that nobody visits
 * for a week: it is asked to keep this one, and the player is told once, in the lobby, what is safer.
 */
export function guardGuestProgress(): void {
  if (!apiClient.isLocalGuest || readStored(TOLD_KEY)) return;
  // A refusal changes nothing: the player is told either way.
  void globalThis.navigator?.storage?.persist?.().catch(() => {});
  if (useShell.getState().screen === 'title') tellGuest();
  else {
    const stop = useShell.subscribe(({ screen }) => {
      if (screen !== 'title') return;
      stop();
      tellGuest();
    });
  }
}

function tellGuest(): void {
  if (readStored(TOLD_KEY)) return;
  writeStored(TOLD_KEY, true);
  const text = say(
    '游客进度只存于此浏览器，一周不来可能被清除。请到「账号 → 账号与进度」设置账号密码，或用换机码带到别的设备。',
    'Guest progress lives only in this browser, which may clear it after a week away. Under Profile → Account, set a password, or take it to another device with a transfer code.',
  );
  showToast(text, { ms: READING_MS });
}
