/**
 * Lists the HUD controls that can be placed one by one, for touch devices and for PC. A single
 * table of short rows is the source: its keys form the type of the ids, and its rows are expanded
 * once, at load, into full definitions. The list of action pad controls is then filtered from
 * those definitions, so the order of the declarations matters. Code that reads ids from outside
 * passes them through `isHudControlId` before using them as keys.
 */
export type HudDevice = 'pc' | 'mobile';
/**
 * Follows the table's keys, so a new row extends this type without further changes.
 */
export type HudControlId = keyof typeof CONTROLS;

/** A single control that the player may place on its own. */
export interface HudControlDef {
  /**
   * Repeats the key, so that code going through the values alone still knows which control it has.
   */
  id: HudControlId;
  /**
   * Placements stored for the other device are dropped when a layout is cleaned.
   */
  device: HudDevice;
  labelZh: string;
  labelEn: string;
  /** Label on the control in the editor. */
  shortZh: string;
  shortEn: string;
  shape: 'circle' | 'rect';
  /**
   * Also decides what belongs to the action pad: "combat" and "utility" do, "signal" and "hud"
   * don't. Changing a control's category can thus change what it moves with.
   */
  category: 'combat' | 'utility' | 'signal' | 'hud';
  allowHide: boolean;
}

/**
 * Rows are unpacked by position. The four labels are all strings, so the compiler won't notice if
 * two of them are swapped.
 */
type ControlRow = [
  device: HudDevice,
  labelZh: string,
  labelEn: string,
  shortZh: string,
  shortEn: string,
  shape: HudControlDef['shape'],
  category: HudControlDef['category'],
];

/**
 * Row order carries over to the definitions and to the action pad's list. The keys are also the
 * ids in stored layouts: after a renaming, placements under the old id would be dropped as
 * unknown. `satisfies` checks the rows without widening the keys to `string`, which `HudControlId`
 * depends on.
 */
const CONTROLS = {
  attack: ['mobile', '普攻键', 'Basic Attack', '普攻', 'ATK', 'circle', 'combat'],
  lasthit: ['mobile', '补兵键', 'Last Hit', '补兵', 'CS', 'circle', 'combat'],
  tower: ['mobile', '推塔键', 'Push Tower', '推塔', 'TWR', 'circle', 'combat'],
  skill_0: ['mobile', '1技能 (Q)', 'Skill 1 (Q)', '1技', 'Q', 'circle', 'combat'],
  skill_1: ['mobile', '2技能 (W)', 'Skill 2 (W)', '2技', 'W', 'circle', 'combat'],
  skill_2: ['mobile', '3技能 (E)', 'Skill 3 (E)', '3技', 'E', 'circle', 'combat'],
  skill_3: ['mobile', '大招 (R)', 'Ultimate (R)', '大招', 'R', 'circle', 'combat'],
  spell_5: ['mobile', '仙术技能 2', 'Spell 2 (F)', '闪现', 'F', 'circle', 'utility'],
  spell_4: ['mobile', '仙术技能 1', 'Spell 1 (D)', '点燃', 'D', 'circle', 'utility'],
  ward: ['mobile', '插眼 / 饰品', 'Trinket Ward', '插眼', 'Ward', 'circle', 'utility'],
  recall: ['mobile', '回城键', 'Recall', '回城', 'B', 'circle', 'utility'],
  potion: ['mobile', '药水键', 'Potion', '药水', 'Pot', 'circle', 'utility'],
  bag_ward: ['mobile', '真眼 / 背包眼', 'Control Ward', '真眼', 'Pink', 'circle', 'utility'],
  item_6: ['mobile', '主动装备 1', 'Active Item 1', '宝1', 'I1', 'circle', 'utility'],
  item_7: ['mobile', '主动装备 2', 'Active Item 2', '宝2', 'I2', 'circle', 'utility'],
  cancel_zone: ['mobile', '取消施法区', 'Cancel Cast', '取消', 'X', 'circle', 'combat'],
  ping_attack: ['mobile', '进攻信号', 'Attack Ping', '进攻', 'Atk', 'circle', 'signal'],
  ping_retreat: ['mobile', '撤退信号', 'Retreat Ping', '撤退', 'Ret', 'circle', 'signal'],
  ping_rally: ['mobile', '集合信号', 'Rally Ping', '集合', 'Rly', 'circle', 'signal'],
  quick_chat: ['mobile', '快捷聊天', 'Quick Chat', '聊天', 'Chat', 'circle', 'signal'],
  team_frames: ['mobile', '队友头像', 'Team Frames', '队友', 'Team', 'rect', 'hud'],
  voice_rail: ['mobile', '语音与地图展开', 'Voice & Map+', '语音', 'Mic', 'rect', 'hud'],
  top_tools: ['mobile', '司阵与功法', 'Wave & Skills', '司阵·功法', 'Tools', 'rect', 'hud'],
  settings_btn: ['mobile', '设置按钮', 'Settings', '设置', 'Set', 'circle', 'hud'],
  target_banner: ['mobile', '目标信息条', 'Target Info', '目标信息', 'Target', 'rect', 'hud'],
  pc_target: ['pc', '选中目标面板', 'Target Panel', '目标面板', 'Target', 'rect', 'hud'],
  pc_kda: ['pc', '战绩与快捷栏', 'KDA & Tools', '战绩·设置', 'KDA', 'rect', 'hud'],
  pc_killfeed: ['pc', '击杀播报栏', 'Kill Feed', '击杀播报', 'Feed', 'rect', 'hud'],
  pc_chat: ['pc', '聊天与语音栏', 'Chat & Voice', '聊天框', 'Chat', 'rect', 'hud'],
} satisfies Record<string, ControlRow>;

/** Cannot be hidden: players need them to cancel a cast and to reopen the editor. */
const ALWAYS_SHOWN: readonly string[] = ['cancel_zone', 'settings_btn'];

/** In the order shown in the editor. */
export const HUD_CONTROL_DEFS = Object.fromEntries(
  Object.entries(CONTROLS).map(([id, [device, labelZh, labelEn, shortZh, shortEn, shape, category]]) => [
    id,
    {
      id,
      device,
      labelZh,
      labelEn,
      shortZh,
      shortEn,
      shape,
      category,
      allowHide: !ALWAYS_SHOWN.includes(id),
    },
  ]),
) as Readonly<Record<HudControlId, HudControlDef>>;

/**
 * Written out by hand to keep the literal types, so it has to be updated together with the "pc"
 * rows of the table.
 */
export const PC_HUD_CONTROL_IDS = ['pc_target', 'pc_kda', 'pc_killfeed', 'pc_chat'] as const;

/** Buttons around the attack button that move together with it. */
export const ACTION_PAD_CONTROL_IDS: readonly HudControlId[] = Object.values(HUD_CONTROL_DEFS)
  .filter(({ category }) => category === 'combat' || category === 'utility')
  .map(({ id }) => id);

export function isHudControlId(id: unknown): id is HudControlId {
  // `hasOwn` ignores inherited names, so a stored key such as "constructor" is not taken for a
  // control.
  return typeof id === 'string' && Object.hasOwn(HUD_CONTROL_DEFS, id);
}
