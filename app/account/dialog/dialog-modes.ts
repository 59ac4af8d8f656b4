/*
 * Describes the account dialog as plain data: for a mode it yields a title, a submit label, an
 * optional note and the fields to fill in. The tables are keyed by DialogMode, and those typed as
 * a full Record make the type checker demand an entry for a newly added mode. Fields are built
 * once as shared constants and combined into lists per mode, and fieldsOfMode picks the list, with
 * the account deciding in one case. Nothing here keeps state or sends anything.
 */
import type { AccountRecord } from '#shared/account-api/accounts';
import type { TextPair } from '#shared/text/text-pair';

export type DialogMode =
  | 'login'
  | 'register'
  | 'transfer'
  | 'recover'
  | 'manage'
  | 'upgrade'
  | 'key'
  | 'password'
  | 'wechat'
  | 'send'
  | 'forget';

export const MODE_TITLES: Record<DialogMode, TextPair> = {
  login: ['账号登录', 'Sign in'],
  register: ['新账号', 'New account'],
  transfer: ['换机登录', 'Transfer'],
  recover: ['找回密码', 'Recover'],
  manage: ['账号与进度', 'Account & progress'],
  upgrade: ['绑定账号', 'Set a password'],
  key: ['找回密钥', 'Recovery key'],
  password: ['修改密码', 'Change password'],
  wechat: ['绑定微信', 'Link WeChat'],
  send: ['生成换机码', 'Make a transfer code'],
  forget: ['移除本机游客凭据', "Remove this device's guest"],
};

export const ENTRY_MODES: readonly DialogMode[] = ['login', 'register', 'transfer', 'recover'];

/**
 * The titles are spread first so that the entries below can replace them. Login keeps 'Sign in'
 * for both title and button, while register has the title 'New account' and the button 'Create a
 * separate account'. With the spread last, the titles would win.
 */
export const SUBMIT_LABELS: Record<DialogMode, TextPair> = {
  ...MODE_TITLES,
  register: ['另建新账号', 'Create a separate account'],
  wechat: ['生成微信绑定码', 'Make a WeChat link code'],
  key: ['生成找回密钥', 'Make a recovery key'],
};

/**
 * The table is built on each call because the upgrade note contains playerId; the other notes
 * ignore that argument. Modes without an entry, such as transfer and manage, give undefined, so a
 * caller has to cope with no note at all.
 */
export function noteOf(mode: DialogMode, playerId = ''): TextPair | undefined {
  const notes: Partial<Record<DialogMode, TextPair>> = {
    login: ['登录已有账号，不会合并其他账号的进度。', "Signing in doesn't merge progress between accounts."],
    register: [
      '新账号从头开始，不继承游客进度。',
      "A new account starts from scratch, without your guest's progress.",
    ],
    upgrade: [
      `为当前玩家 ${playerId} 设置登录方式。角色与资产保留，旧游客凭据失效。`,
      `Give player ${playerId} an account name and a password. Your characters and items stay. The old guest key stops working.`,
    ],
    wechat: [
      '在微信小游戏登录页选择「更多登录 → 用绑定码关联当前微信」，输入下方生成的专用码。绑定后该微信可直接进入当前账号。已有微信进度不会被覆盖。',
      'On the sign-in page of the WeChat Mini Game choose "More → Link with a code" and enter the code made here. From then on that WeChat opens this account. Progress it already has stays as it is.',
    ],
    key: [
      '新密钥将替换原密钥。改密后需重新生成。',
      'A new key replaces the old one. Make another after you change your password.',
    ],
    send: [
      '生成后在新设备的「换机登录」输入。新码替换旧码，5 分钟内有效，退出登录会失效。持码人可进入当前账号，请勿转发。',
      "Enter the code under Transfer on the new device. It replaces any older code, and works for 5 minutes or until you sign out. Don't share it: whoever has it can enter this account.",
    ],
    forget: [
      '移除后，本机将无法再凭游客身份进入该账号。未绑定且没有其他设备登录时，原进度将无法找回。',
      "This device can't enter that account as a guest any more. If it has no password, and no other device is signed in, its progress is gone for good.",
    ],
  };
  return notes[mode];
}

export type FieldName =
  'username' | 'recoveryKey' | 'oldPassword' | 'password' | 'repeat' | 'nickname' | 'transferCode';

export interface FieldSpec {
  name: FieldName;
  label: TextPair;
  placeholder: TextPair;
  /** Rules checked by the browser, and the hint for password managers. */
  input: {
    type?: 'password';
    required?: boolean;
    minLength?: number;
    maxLength?: number;
    autoComplete: string;
  };
}

/**
 * Shared by the fields that ask for an existing password. It sets no minimum length, unlike
 * NEW_SECRET. The const assertion keeps type as the literal 'password', which FieldSpec requires;
 * without it the type would widen to string and the spreads below would not compile.
 */
const OLD_SECRET = {
  placeholder: ['请输入密码', 'Enter your password'],
  input: { type: 'password', required: true, maxLength: 64, autoComplete: 'current-password' },
} as const;
const NEW_SECRET = {
  placeholder: ['8–64 位，包含字母和数字', '8–64, with letters and digits'],
  input: { type: 'password', required: true, minLength: 8, maxLength: 64, autoComplete: 'new-password' },
} as const;

const USERNAME: FieldSpec = {
  name: 'username',
  label: ['账号名', 'Account name'],
  placeholder: ['4–20 位字母、数字或下划线', '4–20 letters, digits or _'],
  input: { required: true, maxLength: 20, autoComplete: 'username' },
};
const RECOVERY_KEY: FieldSpec = {
  name: 'recoveryKey',
  label: ['找回密钥', 'Recovery key'],
  placeholder: ['此前在账号中心保存的密钥', 'The key you saved earlier'],
  input: { type: 'password', required: true, autoComplete: 'off' },
};
const OLD_PASSWORD: FieldSpec = { name: 'oldPassword', label: ['原密码', 'Old password'], ...OLD_SECRET };
const PASSWORD: FieldSpec = { name: 'password', label: ['当前密码', 'Password'], ...OLD_SECRET };
/**
 * The first of the two has the same name as PASSWORD, so a mode may use one or the other but not
 * both. That is why changing a password asks for the old one under oldPassword.
 */
const NEW_PASSWORD: FieldSpec[] = [
  { name: 'password', label: ['设置新密码', 'New password'], ...NEW_SECRET },
  { name: 'repeat', label: ['确认新密码', 'Repeat the new password'], ...NEW_SECRET },
];
const NICKNAME: FieldSpec = {
  name: 'nickname',
  label: ['角色道号（选填）', 'Character name (optional)'],
  placeholder: ['留空自动起名', "Leave it empty, and we'll pick one"],
  input: { maxLength: 12, autoComplete: 'off' },
};
/**
 * The pattern in the placeholder is 14 characters long with its dashes and 12 without them, so a
 * code typed either way meets the minimum of 12.
 */
const TRANSFER_CODE: FieldSpec = {
  name: 'transferCode',
  label: ['在原设备的「账号与进度」生成换机码', 'The code made under "Account & progress" on the old device'],
  placeholder: ['XXXX-XXXX-XXXX', 'XXXX-XXXX-XXXX'],
  input: { required: true, minLength: 12, maxLength: 32, autoComplete: 'one-time-code' },
};

/**
 * Modes that are missing here have no fields of their own, and fieldsOfMode turns them into an
 * empty list.
 */
const MODE_FIELDS: Partial<Record<DialogMode, FieldSpec[]>> = {
  login: [USERNAME, PASSWORD],
  register: [USERNAME, ...NEW_PASSWORD, NICKNAME],
  transfer: [TRANSFER_CODE],
  recover: [USERNAME, RECOVERY_KEY, ...NEW_PASSWORD],
  upgrade: [USERNAME, ...NEW_PASSWORD],
  key: [PASSWORD],
  password: [OLD_PASSWORD, ...NEW_PASSWORD],
};

/**
 * Linking WeChat asks for the password only if the account has a username; with no account, or an
 * empty username, the list is empty. The arrays returned are the shared ones from MODE_FIELDS, so
 * callers must not change them.
 */
export function fieldsOfMode(mode: DialogMode, account: AccountRecord | undefined): FieldSpec[] {
  return mode === 'wechat' && account?.username ? [PASSWORD] : (MODE_FIELDS[mode] ?? []);
}
