/*
 * Describes the rows of the settings tabs as plain data: what each row is called, which control it
 * needs and which settings it writes. Small builders make the common rows, and the groups collect
 * them into panels. The settings tabs pass the groups to the controls, which read a row's state
 * from the settings and send its patch to the editor. Adding a row here is enough to show it in
 * the tabs that use its group.
 */
import type { ClientSettings } from '#app/settings/client-settings';
import type { UiPrefsPatch } from '#app/settings/ui-prefs';
import type { TextPair } from '#shared/text/text-pair';

/**
 * Yields the names of the settings whose type fits Value, so a flag cannot be tied to a number.
 * Optional settings are left out under strict null checks, because undefined does not fit.
 */
type KeysOf<Value> = {
  [Key in keyof ClientSettings]-?: ClientSettings[Key] extends Value ? Key : never;
}[keyof ClientSettings];

export interface FieldOption {
  label: TextPair;
  /** The option counts as selected while the settings have all these values. */
  patch: Partial<ClientSettings>;
}

/** One row of the settings. */
export type SettingField = { label: TextPair; prefs?: UiPrefsPatch } & (
  | { kind: 'flag'; key: KeysOf<boolean> }
  | { kind: 'range'; key: KeysOf<number>; min: number; max: number }
  | { kind: 'choice'; options: readonly FieldOption[] }
);

export interface FieldGroup {
  title: TextPair;
  fields: readonly SettingField[];
}

/**
 * The two texts are separate arguments here, Chinese first, and are gathered into one pair.
 */
const flag = (key: KeysOf<boolean>, ...label: TextPair): SettingField => ({ kind: 'flag', key, label });
/**
 * The bounds only limit the slider. Nothing here corrects a stored value that lies outside them.
 */
const range = (key: KeysOf<number>, [min, max]: [number, number], label: TextPair): SettingField => ({
  kind: 'range',
  key,
  min,
  max,
  label,
});

/**
 * Key links the options to one setting, so a value which that setting does not allow fails to
 * compile. Rows that write several settings at once have to be spelled out instead.
 */
function choice<Key extends keyof ClientSettings>(
  key: Key,
  label: TextPair,
  options: [ClientSettings[Key], ...TextPair][],
): SettingField {
  // For the key fpsCap, [30, '30', '30'] becomes the label ['30', '30'] with the patch { fpsCap:
  // 30 }.
  return {
    kind: 'choice',
    label,
    options: options.map(([value, ...label]) => ({ label, patch: { [key]: value } })),
  };
}

/**
 * Stands outside the groups, so a tab can show it as a single row.
 */
export const CONTROL_MODE = choice(
  'controlMode',
  ['操作方式', 'Controls'],
  [
    ['auto', '自动', 'Auto'],
    ['pc', '键鼠', 'Mouse'],
    ['mobile', '触屏', 'Touch'],
  ],
);

const QUALITY = choice(
  'quality',
  ['画面质量', 'Quality'],
  [
    ['low', '低', 'Low'],
    ['medium', '中', 'Medium'],
    ['high', '高', 'High'],
    ['ultra', '极高', 'Ultra'],
  ],
);
/**
 * 0 means no limit, so code that compares caps must not treat it as the lowest one. No preset uses
 * 90 or 0, and choosing either always amounts to a custom mix.
 */
const FRAME_CAP = choice(
  'fpsCap',
  ['帧率上限', 'Frame cap'],
  [
    [30, '30', '30'],
    [60, '60', '60'],
    [90, '90', '90'],
    [120, '120', '120'],
    [0, '不限', 'None'],
  ],
);

/**
 * Both rows that a preset also sets get prefs that record "custom". Without them, picking low
 * quality at 60 frames by hand would match "smooth" and the selection would jump to that preset.
 * The spread makes copies, and the two flags need no prefs because no preset changes them.
 */
export const PICTURE: FieldGroup = {
  title: ['画面细节', 'Picture'],
  fields: [
    ...[QUALITY, FRAME_CAP].map((field) => ({ ...field, prefs: { graphicsPreset: 'custom' } })),
    flag('screenShake', '镜头震动', 'Screen shake'),
    flag('colorblind', '色弱模式', 'Color-blind mode'),
  ],
};

/**
 * Shown with both mouse and touch controls, so rows that suit only one of them belong in another
 * group.
 */
export const BATTLE_INFORMATION: FieldGroup = {
  title: ['战场信息', 'Battle information'],
  fields: [
    choice(
      'damageNumbers',
      ['伤害数字', 'Damage numbers'],
      [
        ['always', '全部', 'All'],
        ['mine', '仅自己', 'Mine'],
        ['off', '关闭', 'Off'],
      ],
    ),
    choice(
      'hpBarMode',
      ['血条样式', 'Health bars'],
      [
        ['segmented', '分格', 'Segmented'],
        ['plain', '简洁', 'Plain'],
      ],
    ),
    choice(
      'turretRangeDisplay',
      ['防御塔范围', 'Turret range'],
      [
        ['always', '始终', 'Always'],
        ['near', '靠近时', 'When near'],
        ['off', '关闭', 'Off'],
      ],
    ),
    flag('skillCdDecimal', '冷却显示小数', 'Cooldowns in tenths'),
    flag('showSkillTags', '技能效果标签', 'Skill tags'),
    flag('showNetInfo', '帧率与延迟', 'Frame rate and ping'),
    flag('inMatchTextChat', '局内文字聊天', 'Text chat in matches'),
  ],
};

/**
 * Like the battle information, this group does not depend on the controls in use.
 */
export const CAMERA: FieldGroup = {
  title: ['镜头', 'Camera'],
  fields: [
    choice(
      'cameraHeight',
      ['镜头高度', 'Height'],
      [
        ['near', '近', 'Near'],
        ['standard', '标准', 'Standard'],
        ['high', '高', 'High'],
      ],
    ),
    range('cameraSensitivity', [1, 10], ['镜头移动速度', 'Pan speed']),
    flag('flipRedSide', '红方翻转视角', 'Flip the view on the red side'),
  ],
};

/**
 * Takes the place of the touch group whenever the controls are not mobile.
 */
export const MOUSE: FieldGroup = {
  title: ['键鼠操作', 'Mouse and keys'],
  fields: [
    flag('cameraLocked', '镜头锁定英雄', 'Camera follows the hero'),
    flag('edgePanEnabled', '屏幕边缘移动镜头', 'Pan at the edge of the screen'),
    flag('leftClickMove', '左键移动', 'Left click moves'),
    flag('attackMoveOnCursor', '攻击移动优先光标附近目标', 'Attack-move picks near the cursor'),
    flag(
      'shiftRightClickAttackMove',
      'Shift / Ctrl + 右键攻击移动',
      'Shift / Ctrl + right click attack-moves',
    ),
    flag('targetChampionsOnlyToggle', '「仅选英雄」按一次切换', '"Heroes only" key toggles'),
    flag('showAttackRangeOnA', '攻击移动时显示射程', 'Show range on attack-move'),
  ],
};

/**
 * The joystick row spreads three options over two settings. "Floating" has to name
 * mobileJoystickFollow: false, or it would also hold while following is on and, being first, hide
 * "Follow". "Fixed" leaves that setting alone: coming from "Follow" the settings are fixed and
 * true, and still only "Fixed" holds, since the other two need a floating joystick.
 */
export const TOUCH: FieldGroup = {
  title: ['触屏操作', 'Touch'],
  fields: [
    {
      kind: 'choice',
      label: ['移动摇杆', 'Joystick'],
      options: [
        {
          label: ['默认', 'Floating'],
          patch: { mobileJoystickMode: 'floating', mobileJoystickFollow: false },
        },
        { label: ['跟随', 'Follow'], patch: { mobileJoystickMode: 'floating', mobileJoystickFollow: true } },
        { label: ['固定', 'Fixed'], patch: { mobileJoystickMode: 'fixed' } },
      ],
    },
    choice(
      'targetPriority',
      ['目标优先', 'Targeting'],
      [
        ['smart', '智能', 'Smart'],
        ['lowest_hp', '血量最少', 'Least HP'],
        ['lowest_hp_pct', '比例最低', 'Least %'],
        ['nearest', '最近', 'Nearest'],
      ],
    ),
    range('aimSensitivity', [1, 10], ['瞄准灵敏度', 'Aim sensitivity']),
    flag('lastHitTowerButtons', '补兵与推塔按键', 'Minion and turret buttons'),
    flag('showAvatarLock', '头像锁定目标', 'Lock targets by portrait'),
    flag('cameraFollowSkill', '镜头跟随技能', 'Camera follows the aim'),
    flag('mobileVibration', '震动反馈', 'Vibration'),
  ],
};

export const DESKTOP_LAYOUT: FieldGroup = {
  title: ['键鼠界面', 'Desktop HUD'],
  fields: [
    choice(
      'minimapSize',
      ['小地图大小', 'Minimap'],
      [
        ['small', '小', 'Small'],
        ['medium', '中', 'Medium'],
        ['large', '大', 'Large'],
      ],
    ),
    flag('showKda', '显示战绩', 'Show K/D/A'),
  ],
};

/**
 * Both margins can be 0, so code that reads them must not take 0 for a missing value.
 */
export const TOUCH_LAYOUT: FieldGroup = {
  title: ['触屏界面', 'Touch HUD'],
  fields: [
    range('wheelEdgeMargin', [0, 40], ['摇杆边距', 'Joystick margin']),
    range('skillEdgeMargin', [0, 40], ['技能边距', 'Skill margin']),
    flag('showRecommendDesc', '推荐装备说明', 'Describe recommended items'),
  ],
};
