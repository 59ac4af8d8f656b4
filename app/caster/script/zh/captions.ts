/** Short reasons for the camera's position, shown beside the match clock. */
export const CAPTIONS = {
  event: (c: { zone: string; what: string }) => `${c.zone} · ${c.what}`,
  watch: (c: { zone: string; hero: string }) => `${c.zone} · 关注 ${c.hero}`,
  outnumbered: (c: { zone: string; matchUp: string }) => `${c.zone} · ${c.matchUp} 抓单`,
  trade: (c: { zone: string; hero: string; victim: string }) => `${c.zone} · ${c.hero} 对拼 ${c.victim}`,
  // The count picks the wording: 2 gives 双人交锋, 3 or 4 gives "3人小规模混战", and 5 or more gives
  // "5人大型团战". A count of 1 would also fall into the small brawl wording, so callers should pass at
  // least 2.
  brawl: (c: { zone: string; count: number }) =>
    `${c.zone} · ${c.count === 2 ? '双人交锋' : `${c.count}${c.count >= 5 ? '人大型团战' : '人小规模混战'}`}`,
  fight: (c: { zone: string; sides: string; fightWord: string }) => `${c.zone} · ${c.sides} ${c.fightWord}`,
  escape: (c: { zone: string; hero: string }) => `${c.zone} · ${c.hero} 丝血逃生`,
  camp: (c: { zone: string; hero: string; camp: string }) => `${c.zone} · ${c.hero} 打${c.camp}`,
  // Without a camp, or with an empty one, the caption ends at 反野 and the 抢 part is dropped.
  invasion: (c: { zone: string; hero: string; camp?: string }) =>
    `${c.zone} · ${c.hero} 反野${c.camp ? `抢${c.camp}` : ''}`,
  pioneer: (c: { zone: string }) => `${c.zone} · 裂隙先锋撞塔`,
  standoff: (c: { zone: string }) => `${c.zone} · 战前对峙`,
  // The tower label takes the place of the zone here, so it has to say by itself where the siege
  // is.
  siege: (c: { tower: string }) => `${c.tower} 攻防`,
  teleport: (c: { zone: string; hero: string }) => `${c.zone} · ${c.hero} 传送支援`,
  smite: (c: { zone: string }) => `${c.zone} · 惩戒拼抢`,
  skill: (c: { zone: string; hero: string; skill: string }) => `${c.zone} · ${c.hero} ${c.skill}`,
  clash: (c: { zone: string }) => `${c.zone} · 高能交锋`,
  keyFight: (c: { zone: string }) => `${c.zone} · 关键团战`,
  // An empty zone becomes 战场, whereas the other captions with a zone would start with a bare
  // separator.
  story: (c: { zone: string }) => `${c.zone || '战场'} · 导播追踪`,
};
