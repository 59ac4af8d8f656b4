/** Names of the built-in heroes by hero id, in the order of the roster. */
export const nativeRosterHeroNames: ReadonlyMap<string, string> = new Map([
  ['pk_jianxian', '玄霄'],
  ['vagner', '瓦格纳'],
  ['lyra', '莱拉'],
  ['libai', '李白'],
  ['aeria_frost_archer', '艾瑞雅'],
  ['valeria_hex_sheriff', '瓦莱丽娅'],
  ['agis', 'A.G.I.S.'],
  ['orik', '奥里克'],
  ['kazar', '卡扎尔'],
  ['vespera', '维斯佩拉'],
  ['kazim', '卡齐姆'],
  ['wukong_jade', '孙悟空'],
  ['lan_zephyr', '岚'],
]);

/** Whether the native apps can show the hero; they have models only for these. */
export function isNativeRosterHero(heroId: string): boolean {
  return nativeRosterHeroNames.has(heroId);
}
