/*
 * Goes through the ways to sign in, and the ways in which that fails, against one server. A guest
 * is created, secured with a password, then given a stale session, and later replaced by a guest
 * unknown to the server. The order matters, because each part starts from the account and storage
 * that the one before it left behind. Failures that a step provokes are announced with
 * expectFailure before the step is taken.
 */
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';

const PASSWORD = 'cloud-gate-1';

export const route: Route = {
  async walk(visitor) {
    await visitor.open();
    await visitor.see(/\d+ ms/);
    await visitor.stop('first-sight');
    await lookAround(visitor);

    await visitor.press('游客进入', 'Play as guest');
    await visitor.press('大厅公告', 'Lobby notices');
    await visitor.stop('lobby-notices');
    // Opening the page anew shows that the guest is still signed in.
    await visitor.open();
    await visitor.see('当前账号 ID', 'Signed in');
    await visitor.stop('signed-in');
    await secureAccount(visitor);

    await returnTooLate(visitor);
    await enterAsUnknownGuest(visitor);

    // This part comes last because the handler stays on the page and aborts every later request to
    // the API.
    visitor.expectFailure(/\/api\/v1\//);
    await visitor.page.route('**/api/v1/**', (request) => request.abort());
    await visitor.open();
    await visitor.see('无法连接服务器', "can't be reached");
    await visitor.stop('no-server');
  },
};

async function lookAround(visitor: Visitor): Promise<void> {
  await visitor.press('公告', 'Notices');
  await visitor.see('关于本机服务器', 'About the local server');
  await visitor.stop('notices');
  await visitor.press('关闭', 'Close');

  await visitor.press('换区', 'Change region');
  await visitor.stop('regions');
  await visitor.press('青丘灵域', 'Qingqiu Wilds');

  await visitor.press('账号登录', 'Sign in');
  // No account of this name has been made, so the server answers with 400 and the form shows an
  // alert.
  await fill(visitor, { username: 'nobody', password: PASSWORD });
  visitor.expectFailure(/400 for .*\/auth\/login/);
  await visitor.page.keyboard.press('Enter');
  await visitor.page.getByRole('alert').waitFor();
  await visitor.stop('sign-in-refused');
  for (const [stop, zh, en] of [
    ['register', '新账号', 'New account'],
    ['transfer', '换机登录', 'Transfer'],
    ['recover', '找回密码', 'Recover'],
  ] as const) {
    await visitor.press(zh, en);
    await visitor.stop(stop);
  }
  await visitor.press('关闭', 'Close');
}

/**
 * Expects a signed-in guest. The password has to be set first, since making the recovery key asks
 * for it again.
 */
async function secureAccount(visitor: Visitor): Promise<void> {
  await visitor.press('切换账号', 'Switch account');
  await visitor.see('绑定当前进度', 'Keep this progress');
  await visitor.stop('switch-account');
  await visitor.press('关闭', 'Close');

  await visitor.press('账号与进度', /^Account$/);
  await visitor.see('仅凭玩家 ID', 'player ID alone');
  await visitor.stop('guest-account');
  await visitor.press('设置账号密码', 'Set a password');
  await fill(visitor, { username: 'wanderer', password: PASSWORD, repeat: PASSWORD });
  await visitor.stop('bind');
  await visitor.page.keyboard.press('Enter');
  await visitor.see('绑定成功', 'All set');
  await visitor.stop('bound-account');

  await visitor.press('生成找回密钥', 'Make a recovery key');
  await fill(visitor, { password: PASSWORD });
  await visitor.page.keyboard.press('Enter');
  await visitor.see('仅展示一次', 'Shown only once');
  await visitor.stop('recovery-key');
  await visitor.press('完成', 'Done');

  await visitor.press('换设备玩', 'Move to another device');
  await visitor.press('生成换机码', 'Make a transfer code');
  await visitor.see('仅用一次', 'It works once');
  await visitor.stop('transfer-code');
}

/** The server has ended the session of a player with an account. */
async function returnTooLate(visitor: Visitor): Promise<void> {
  visitor.expectFailure(/401 for/);
  // Only the access token is replaced and the rest of the session stays, so the page still tries
  // to use it and gets a 401. A session must be stored already, or parsing it would throw.
  await visitor.page.evaluate(() => {
    const session = JSON.parse(localStorage.vantor_rift_session_v2);
    localStorage.vantor_rift_session_v2 = JSON.stringify({ ...session, accessToken: 'old' });
  });
  await visitor.open();
  await visitor.see('登录已过期', 'session has expired');
  await visitor.stop('session-expired');
}

/** The device has the account of a guest that this server does not know. */
async function enterAsUnknownGuest(visitor: Visitor): Promise<void> {
  visitor.expectFailure(/400 for .*\/auth\/guest/);
  await visitor.page.evaluate(() => {
    // Clearing the storage removes the old session as well, so that the made-up guest is all the
    // page finds.
    localStorage.clear();
    localStorage.qiongsha_guest_v1 = 'a'.repeat(64);
    localStorage.qiongsha_guest_owner_v1 = '42';
  });
  await visitor.open();
  await visitor.see(/\d+ ms/);
  await visitor.press('继续游客', 'Continue as guest');
  await visitor.see('不认识这台设备的游客', "doesn't know this device's guest");
  await visitor.stop('unknown-guest');
  // The refusal is not a dead end: starting over leads to the lobby, where the Play button proves
  // that the new guest was let in.
  await visitor.press('以新游客重新开始', 'Start over as a new guest');
  await visitor.see('开始对战', /^Play$/);
}

/**
 * The keys must equal the name attributes of the inputs. Fields are filled one after another, and
 * a name without an input makes the step time out.
 */
async function fill({ page }: Visitor, fields: Record<string, string>): Promise<void> {
  for (const [name, value] of Object.entries(fields)) await page.locator(`input[name=${name}]`).fill(value);
}
