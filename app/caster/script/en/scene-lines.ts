import { a, and, at, counted, few, own } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

type Clauses = 'cmp_hp' | 'cmp_lvl' | 'cmp_cs' | 'cmp_wave' | 'cmp_footsie';

/** Comparisons of two heroes, used inside the first lines below. */
export const SCENE_CLAUSES: Pick<CasterScript['sceneLines'], Clauses> = {
  cmp_hp: [
    (c) => `${c.hero} is healthier, ${c.other} has ${c.hpPct}% left`,
    (c) => `${c.other} is down to ${c.hpPct}%, so ${c.hero} has the upper hand`,
    (c) => `the health bars favor ${c.hero}, with ${c.other} on ${c.hpPct}%`,
    (c) => `at ${c.hpPct}% ${c.other} has to give ${c.hero} some room`,
  ],
  cmp_lvl: [
    (c) => `${c.hero} reached level ${c.level} first`,
    (c) => `${c.hero} has the level lead at ${c.level}`,
    (c) => `levels go to ${c.hero}, already ${c.level}`,
  ],
  cmp_cs: [
    (c) => `${c.hero} is ${few(c.lead)} up in CS with ${c.cs}`,
    (c) => `it's ${c.cs} CS for ${c.hero}, ${few(c.lead)} clear`,
    (c) => `the farm goes to ${c.hero}, ${few(c.lead)} ahead`,
  ],
  cmp_wave: [
    (c) => `${own(c.team)} wave is crashing in, ${counted(c.count, 'minion')} strong`,
    (c) => `${c.team} have the push with ${counted(c.count, 'minion')}`,
    (c) => `it's ${counted(c.count, 'minion')} on the march for ${c.team}`,
  ],
  cmp_footsie: [
    (c) => `they're both level ${c.level}, both testing the distance`,
    (c) => `it's level ${c.level} on level ${c.level}, and nobody takes the extra step`,
    (c) => `neither has the edge at level ${c.level}, so it's all footwork`,
  ],
};

/** Lines about what the camera shows: two heroes, or what a single hero is doing. */
export const SCENE_LINES: Omit<CasterScript['sceneLines'], Clauses> = {
  cmp_lane_st: [
    (c) => `Our tale turns to ${c.zone}, where ${c.hero}, ${c.epithet}, meets ${c.other}. ${c.gist}.`,
    (c) => `Two roads, one story. ${at(c.zone)} it is ${c.hero} against ${c.other}, and ${c.gist}.`,
    (c) => `On a narrow path ${c.hero} and ${c.other} cross once more, and ${c.gist}.`,
  ],
  cmp_lane_tc: [
    (c) => `Matchup ${at(c.zone)}, ${c.hero} into ${c.other}: ${c.gist}.`,
    (c) => `Breaking down ${c.hero} and ${c.other} ${at(c.zone)}, ${c.gist}.`,
    (c) => `Details matter here. ${c.hero} against ${c.other}, ${c.gist}.`,
  ],
  cmp_lane_tr: [
    (c) => `We've got ${c.hero} and ${c.other} ${at(c.zone)}, and ${c.gist}.`,
    (c) => `Let's look at ${c.zone}. ${c.hero} runs into ${c.other}, ${c.gist}.`,
    (c) => `${c.hero} and ${c.other} are having their own little war, ${c.gist}.`,
    (c) => `On screen now, ${c.hero} up against ${c.other}. ${c.gist}.`,
    (c) => `${c.other} has ${c.hero} to worry about ${at(c.zone)}, and ${c.gist}.`,
  ],
  cmp_f_jg: [
    (c) => `${c.hero} isn't far away, so don't push too far up.`,
    (c) => `Heads up, the jungler's close. That's ${c.hero} near ${c.zone}.`,
  ],
  cmp_f_mac: [
    (c) => `${c.goldPhrase}, and whoever wins ${c.zone} gets to move first.`,
    (c) => `As it stands ${c.goldPhrase}, but a win ${at(c.zone)} opens up the map.`,
  ],
  duelBrief: [
    (c) => `${c.hero} lines up against ${c.other} ${at(c.zone)}.`,
    (c) => `${c.hero} and ${c.other}, both ${at(c.zone)}. Who goes first?`,
    (c) => `We'll stay ${at(c.zone)} with ${c.hero} and ${c.other}.`,
    (c) => `If ${c.other} wants through ${at(c.zone)}, there's ${c.hero} to ask.`,
    (c) => `${c.hero} and ${c.other}, a few steps apart, waiting for a mistake.`,
    (c) => `I like this pairing, ${c.hero} into ${c.other}.`,
    (c) => `Nobody on the map is closer right now than ${c.hero} and ${c.other}.`,
    (c) => `${c.hero} stares at ${c.other}. ${c.other} stares back.`,
    (c) => `Over to ${c.zone} first, where ${c.hero} faces ${c.other}.`,
  ],
  duelHurtBrief: [
    (c) => `${c.hero} meets ${c.other} with ${c.hpPct}% health.`,
    (c) => `On ${c.hpPct}%, ${c.hero} is looking straight at ${c.other}.`,
    (c) => `Quick health check: ${c.hero} ${c.hpPct}%, with ${c.other} next door.`,
  ],
  soloLevelBrief: [
    (c) => `${c.hero} is level ${c.level}, currently ${at(c.zone)}.`,
    (c) => `Here's ${c.hero} ${at(c.zone)}, level ${c.level}.`,
    (c) => `Level ${c.level} for ${c.hero}, who's passing time ${at(c.zone)}.`,
  ],
  soloFarmBrief: [
    (c) => `${c.hero} shows up ${at(c.zone)} with ${c.cs} CS.`,
    (c) => `${c.cs} CS by now for ${c.hero} ${at(c.zone)}.`,
    (c) => `Farm report: ${c.hero}, ${c.cs}.`,
  ],
  soloHurtBrief: [
    (c) => `Look at ${own(c.hero)} health, ${c.hpPct}%.`,
    (c) => `${c.hero} has been better, ${c.hpPct}% health.`,
  ],
  soloHeadingBrief: [
    (c) => `${c.hero} leaves ${c.zone} and heads for ${c.heading}.`,
    (c) => `On the move, ${c.hero}, toward ${c.heading}.`,
    (c) => `Next stop for ${c.hero}: ${c.heading}.`,
  ],
  soloBushBrief: [
    (c) => `${c.hero} slips into a bush ${at(c.zone)}. Got a ward?`,
    (c) => `That bush just gained ${a(c.hero)}.`,
  ],
  solo_low: [
    (c) => `${c.hero} has ${c.hpPct}% left, time to play it safe.`,
    (c) => `On ${c.hpPct}% every step counts for ${c.hero}.`,
    (c) => `Not looking great for ${c.hero}, ${c.hpPct}%. No heroics, please.`,
  ],
  solo_hot: [
    (c) =>
      `${own(c.team)} ${c.hero} is ${c.kills} and ${c.deaths}${and(c.item && `with ${c.item}`)}!${more(c.cue)}`,
    (c) =>
      `At ${c.kills} and ${c.deaths}${and(c.item && `${c.item} in hand`)}, ${c.hero} is the ace in this team!${more(c.cue)}`,
  ],
  solo_clr: [
    (c) => `${c.hero} deals with ${few(c.count)} minions ${at(c.zone)}, up to ${c.cs} CS.`,
    (c) => `${few(c.count)} minions line up for ${c.hero}, level ${c.level}, ${c.cs} CS.`,
    (c) => `Level ${c.level} ${c.hero} tidies up ${at(c.zone)}${and(c.kit && `so beware of ${c.kit}`)}.`,
    (c) => `Nobody's bothering ${c.hero}, so it's free farm. ${c.cs} CS.`,
  ],
  solo_psh: [
    (c) => `${c.hero} brings ${few(c.count)} minions along ${at(c.zone)}, level ${c.level}, ${c.cs} CS.`,
    (c) => `With ${few(c.count)} minions for company, level ${c.level} ${c.hero} keeps pushing.`,
    (c) => `That wave belongs to ${c.hero}, ${few(c.count)} strong, ${c.cs} CS on the counter.`,
  ],
  solo_jg_inv: [
    (c) =>
      `${c.cs ? `${c.cs} CS isn't` : "The lane isn't"} enough for ${c.hero}, who goes shopping in the enemy jungle at level ${c.level}.`,
    (c) => `${c.hero} pops over to the neighbors' jungle. Level ${c.level}, ${farm(c.cs)}, no shame.`,
  ],
  solo_jg: [
    (c) => `${c.hero} ${c.route}, level ${c.level}, ${farm(c.cs)}.`,
    (c) => `Follow the path: level ${c.level} ${c.hero} ${c.route}, ${farm(c.cs)}.`,
    (c) => `Level ${c.level} now, ${farm(c.cs)}, and ${c.hero} ${c.route}.`,
  ],
  solo_riv: [
    (c) => `${c.hero} wanders the river, and brings ${c.kit}.`,
    (c) => `Looking for something in the river, ${c.hero}. Beware of ${c.kit}.`,
    (c) => `${c.hero} drifts into the river with ${c.kit} at the ready.`,
  ],
};

function more(sentence: string | number | undefined): string {
  return sentence ? ` ${sentence}` : '';
}

function farm(cs: string | number): string {
  return cs ? `${cs} CS` : 'nothing farmed yet';
}
