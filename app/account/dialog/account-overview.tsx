/*
 * Shows who is signed in and what can be done with the account, both worked out from the account
 * record in the model's store. As long as there is no record, a button that asks the server takes
 * their place. Choosing an action only changes the model's mode, which makes the dialog show the
 * form for it. When such a form succeeds, the model amends the record, and the actions offered
 * here change with it.
 */
import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { type DialogMode, MODE_TITLES } from '#app/account/dialog/dialog-modes';
import type { AccountRecord } from '#shared/account-api/accounts';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './account-dialog.module.css';
import type { AccountDialogModel } from './dialog-model';

/** Shows the signed-in account and the actions for it. */
export function AccountOverview({ model }: { model: AccountDialogModel }) {
  const { say } = useI18n();
  const { account, loading } = useStore(model.store);
  // Also the state after a failed first read. The dialog shows the reason above, and this button
  // tries again.
  if (!account) {
    return (
      <Button glyph="refresh" onClick={() => void model.readAccount()}>
        {loading ? say('正在查询…', 'Searching…') : say('重新查询账号', 'Check the account again')}
      </Button>
    );
  }
  // The heading falls back to the kind of account if there is no username, so a plain guest at
  // level 12 reads "Guest · Level 12".
  return (
    <>
      <Panel inset className={styles.identity}>
        <span className={styles.seal}>
          <LineGlyphIcon name="person" size={28} />
        </span>
        <div>
          <h3>{`${account.username ?? say(...kindOf(account))}${say(' · 等级 ', ' · Level ')}${account.level}`}</h3>
          <p className={text.soft}>
            ID {account.accountId}
            {account.wechatLinked && say(' · 已绑微信', ' · WeChat linked')}
          </p>
          {account.isGuest && <p className={styles.warning}>{say(...guestWarning())}</p>}
        </div>
      </Panel>
      <div className={styles.fields}>
        {actionsOf(account).map(({ mode, glyph, label }) => (
          <Card
            key={mode}
            tone={mode === 'upgrade' ? 'gold' : undefined}
            className={styles.chore}
            onClick={() => model.goTo(mode)}
          >
            <LineGlyphIcon name={glyph} size={22} className={styles.sign} />
            <span>{say(...label)}</span>
            <LineGlyphIcon name="forward" />
          </Card>
        ))}
      </div>
    </>
  );
}

/**
 * Only asked for accounts without a username. WeChat is checked first, so a guest who is linked to
 * it counts as a WeChat player.
 */
function kindOf({ wechatLinked, isGuest }: AccountRecord): TextPair {
  if (wechatLinked) return ['微信玩家', 'WeChat player'];
  return isGuest ? ['游客', 'Guest'] : ['已验证账号', 'Verified account'];
}

/**
 * The first text depends on the same flag as the model's question before leaving an account, so
 * whoever reads it here would also be asked there.
 */
function guestWarning(): TextPair {
  return apiClient.guestNeedsBinding
    ? [
        '本机没有当前游客的续玩凭据，请在退出或切换账号前先绑定。',
        'This device holds no key for this guest. Set a password before you sign out or switch.',
      ]
    : [
        '清数据、卸载或换设备前请先绑定。仅凭玩家 ID 无法找回。',
        "Set a password before you clear data, uninstall or change devices. A player ID alone can't bring your progress back.",
      ];
}

function actionsOf({ username, isGuest, wechatLinked, hasRecoveryKey }: AccountRecord) {
  // A missing and an empty name both count as unnamed.
  const named = Boolean(username);
  const keyLabel: TextPair = hasRecoveryKey
    ? ['重新生成找回密钥', 'Make a new recovery key']
    : ['生成找回密钥', 'Make a recovery key'];
  // The order here is the order on screen, and each mode may occur only once because it serves as
  // the React key. An unlinked guest without a name gets 'upgrade', 'send' and 'wechat'. Once he
  // has set a name and password, 'upgrade' gives way to 'key' and 'password'. An account that is
  // neither named nor a guest is not offered 'wechat'.
  const chores: { mode: DialogMode; glyph: LineGlyphName; label: TextPair; offered: boolean }[] = [
    {
      mode: 'upgrade',
      glyph: 'shield',
      label: ['设置账号密码 · 保留当前进度', 'Set a password'],
      offered: !named,
    },
    {
      mode: 'send',
      glyph: 'phone',
      label: ['换设备玩 · 生成换机码', 'Move to another device'],
      offered: true,
    },
    {
      mode: 'wechat',
      glyph: 'people',
      label: ['绑定微信小游戏', 'Link the WeChat Mini Game'],
      offered: !wechatLinked && (named || isGuest),
    },
    { mode: 'key', glyph: 'key', label: keyLabel, offered: named },
    { mode: 'password', glyph: 'lock', label: MODE_TITLES.password, offered: named },
  ];
  return chores.filter((chore) => chore.offered);
}
