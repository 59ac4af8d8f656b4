/*
 * Builds camera captions from a place, a middle dot and a reason. The facts are inserted as given,
 * and a few templates adapt to counts or missing values.
 */
import type { CasterScript } from '#app/caster/script/script';

/** Short reasons for the camera's position, shown beside the match clock. */
export const CAPTIONS: CasterScript['captions'] = {
  event: (c) => `${c.zone} · ${c.what}`,
  watch: (c) => `${c.zone} · Watching ${c.hero}`,
  outnumbered: (c) => `${c.zone} · ${c.matchUp} gank`,
  trade: (c) => `${c.zone} · ${c.hero} vs ${c.victim}`,
  // Two heroes make a duel, three or four a skirmish, five or more a teamfight.
  brawl: (c) => `${c.zone} · ${c.count === 2 ? 'Duel' : c.count >= 5 ? 'Teamfight' : 'Skirmish'}`,
  fight: (c) => `${c.zone} · ${c.sides} ${c.fightWord}`,
  escape: (c) => `${c.zone} · ${c.hero} escapes`,
  camp: (c) => `${c.zone} · ${c.hero} on ${c.camp}`,
  // Without a camp, only the invasion is named.
  invasion: (c) => `${c.zone} · ${c.hero} invades${c.camp ? ` for ${c.camp}` : ''}`,
  pioneer: (c) => `${c.zone} · Pioneer charges`,
  standoff: (c) => `${c.zone} · Standoff`,
  siege: (c) => `${c.tower} · Siege`,
  teleport: (c) => `${c.zone} · ${c.hero} teleports in`,
  smite: (c) => `${c.zone} · Smite fight`,
  skill: (c) => `${c.zone} · ${c.hero}, ${c.skill}`,
  clash: (c) => `${c.zone} · Clash`,
  keyFight: (c) => `${c.zone} · Key fight`,
  // An empty zone falls back to the whole map.
  story: (c) => `${c.zone || 'The rift'} · On camera`,
};
