import type { RealmType } from '#shared/account-api/world-coop';

/** In the order of the buttons that open them. */
export const COOP_REALM_TYPES: readonly { realmType: RealmType; nameZh: string; goalZh: string }[] = [
  { realmType: 'dual_gate_cauldron', nameZh: '双门守炉', goalZh: '分守南北门，保住丹炉' },
  { realmType: 'relay_array_break', nameZh: '接力破阵', goalZh: '取阵眼，接力击破封印' },
  { realmType: 'boss_rescue', nameZh: '斩锁救援', goalZh: '破锁救人，打断首领读条' },
];

export function realmTextsOf(realmType: RealmType) {
  return COOP_REALM_TYPES.find((realm) => realm.realmType === realmType) ?? COOP_REALM_TYPES[0]!;
}

/** The server's reasons for a refusal, by code. */
export const COOP_REASON_TEXTS: ReadonlyMap<string | undefined, string> = new Map([
  ['COOP_INVALID_BUILD', '当前出装不符合对战规则，请检查装备和仙术'],
  ['COOP_INVALID_HERO', '该英雄暂不可出战'],
  ['E_OUT_OF_RANGE', '距离过远，请先靠近'],
  ['TARGET_UNAVAILABLE', '当前目标不可选'],
  ['COOP_RATE_LIMIT', '操作过快'],
  ['COOP_MEMBER_OFFLINE', '有队友离线'],
  ['COOP_REQUIRES_2_TO_4_PLAYERS', '至少需要两人'],
  ['COOP_INSTANCE_FULL', '该队已满'],
  ['MEDIUM_ALREADY_CARRIED', '已有队友携带阵眼'],
  ['NO_BOSS_CHANNEL', '首领未读条'],
  ['COOP_INSTANCE_NOT_FOUND', '队伍已解散'],
  ['COOP_ALREADY_STARTED', '队伍已开战'],
  ['COOP_LEADER_ONLY', '由队长开启'],
  ['SPELL_NOT_EQUIPPED', '未携带该法术'],
]);
