/*
 * Supplies the small English phrases that are put together into caster lines: records, items,
 * gold, turrets, timers and answers to viewers. Entries are fixed strings or pure functions of the
 * facts they receive, so they keep no state and can be called in any order. Results are mostly
 * fragments without an end mark, which lets them stand inside a longer sentence. The helpers below
 * the constant hold wording that several entries share, so a change there reaches all of those
 * entries.
 */
import { a, at, counted, few, own, rounded, varied } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/**
 * Taken from the parameter of `build` in the script type, so `itemsOf` follows that type without a
 * second definition of the facts.
 */
type Build = Parameters<CasterScript['words']['build']>[0];

/** Words and phrases from which lines are built. */
export const WORDS: CasterScript['words'] = {
  // Puts full stops between the clauses but none after the last: two clauses become "A. B", and
  // the caller closes the line.
  joined: (clauses) => clauses.join('. '),
  listed: (names) => names.join(' and '),
  // Strips one final full stop or exclamation mark so that a sentence can continue inside another.
  // A question mark stays, as do marks further inside.
  clause: (sentence) => sentence.replace(/[!.]$/, ''),
  at,
  score: (blue, red) => `${blue} to ${red}`,

  // Heroes
  record: (c) => `${c.kills}-${c.deaths}-${c.assists}`,
  // Expects the record already written out, as in "level 9 and 3-1-4".
  leveledRecord: (c) => `level ${c.level} and ${c.record}`,
  firstBloodRecord: (c) => `${c.record} at level ${c.level}`,
  leveled: (c) => `level ${c.level} ${c.hero}`,
  // `count` includes the hero, hence the subtraction: 2 gives "and a friend", 4 gives "and 3
  // friends", and 1 or less names the hero alone.
  party: (c) =>
    c.count >= 2 ? `${c.hero} and ${c.count === 2 ? 'a friend' : `${c.count - 1} friends`}` : c.hero,
  people: (count) => `${few(count)} of them`,
  ofLosers: (hero) => `${hero} on the losing side`,
  farmed: (cs) => `${cs} CS`,
  clearsFast: 'clearing fast',
  health: {
    dying: 'a breath from death',
    low: 'very low',
    half: 'on half health',
    most: 'still healthy',
    full: 'on full health',
  },
  killerState: {
    dead: (c) => `${c.hero} went down with them`,
    recalling: (c) => `${c.hero} doesn't push it and goes home on ${c.hpPct}%`,
    barely: (c) => `${c.hero} somehow lives on ${c.hpPct}%`,
    alive: ({ hero, hpPct }) =>
      varied(hpPct, `${hero} still has ${hpPct}% health`, `${hero} has ${hpPct}% to play with`),
  },
  // The exclamation mark comes with the cue, so a streak without one stays open at the end.
  streak: (c) => `${c.streak}${c.cue ? `! ${c.cue}` : ''}`,
  feared: (cue) => `what everyone fears is ${cue}`,
  recallToBuy: (gold) => `${rounded(gold)} gold to spend`,
  recallToHeal: (hpPct) => `on ${hpPct}% health`,
  coreHero: 'their carry',

  // Skills
  ultimate: 'the ultimate',
  unnamedUltimate: 'the ultimate',
  named: (skill) => skill,
  usualCombo: 'that combo',
  wholeKit: 'a full bag of tricks',
  ownSkill: (c) => `${own(c.hero)} ${c.skill}`,
  allReady: (skills) => `${skills} among them`,
  levelTwo: "That's a second skill to trade with.",
  // A missing skill falls back to "the ultimate". An empty gist evaluates to the empty string,
  // which drops the colon as well.
  levelSix: (c) => `Level 6 means ${c.skill ?? 'the ultimate'}${c.gist && `: ${c.gist}`}.`,
  castsFlash: 'burns the Flash',
  castsFlashHurt: (hpPct) => `flashes on ${hpPct}% health`,
  escapes: {
    ready: [
      'still has Flash',
      'has an exit ready',
      'can flash out',
      'can still get out',
      'is sitting on Flash',
      'might just stand and fight',
    ],
    down: [
      'has no Flash',
      'has to walk out of this',
      'is waiting on Flash',
      'is out of tricks',
      "can't flash",
      'has a long way home',
    ],
    unknown: ['needs a way out', 'has to think fast', "can't stay there", 'needs friends, quickly'],
  },
  hurtWithFlash: {
    ready: "won't part with that Flash",
    down: 'has no Flash and could go any second',
    unknown: 'has to back off right now',
  },
  keepsSmite: 'Smite kept in case of guests',
  bothSmite: 'both junglers have Smite',
  blueSmite: (hero) => `only ${hero} has Smite`,
  redSmite: (hero) => `${hero} is waiting with Smite`,

  // Gold and items
  clock: (seconds) => {
    // Rounds down before splitting, so 59.9 seconds read 0:59 and never 0:60. Negative times count
    // as zero. 125.7 becomes 125, which is 2 minutes and 5 seconds, and the padding makes it
    // "2:05".
    const whole = Math.max(0, Math.floor(seconds));
    return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
  },
  // Goes to the nearest hundred before formatting: 1249 becomes 1200, 1250 becomes 1300, and
  // anything from 0 to 49 becomes 0.
  gold: (amount) => rounded(Math.round(amount / 100) * 100),
  someGold: 'a little',
  evenGold: 'gold is about even',
  // `gold` arrives as finished text such as "8k". The last wording needs `a()` because the article
  // follows the sound of the number: "an 8k" but "a 12k".
  goldLead: ({ team, gold }) =>
    varied(
      gold,
      `${team} lead by ${gold} gold`,
      `${team} are ${gold} gold ahead`,
      `${team} sit on ${a(gold)} gold lead`,
    ),
  evenScore: "there's nothing in it",
  killLead: (team) => `${team} have the upper hand`,
  stretch: { short: 'ninety seconds', long: 'two minutes' },
  build: (c) => `${c.hero} ${itemsOf(c)}`,
  farmAndBuild: (c) => `${own(c.team)} ${c.hero} ${itemsOf(c)}, ${c.cs} CS`,
  // Keeps the order of the gains and joins them all with "and": `ad` and `speed` give "harder hits
  // and faster attacks". An empty list gives "real power", so the phrase is never blank.
  itemGains: (gains) => {
    const names = {
      ad: 'harder hits',
      ap: 'nastier spells',
      speed: 'faster attacks',
      defence: 'a lot more bulk',
    };
    return gains.length > 0 ? gains.map((gain) => names[gain]).join(' and ') : 'real power';
  },
  someGain: 'a nice little boost',
  healed: (healing) => `${rounded(healing)} healing done`,
  assists: (count) => counted(count, 'assist'),
  dealt: (damage) => `${rounded(damage)} damage dealt`,

  // Teams and fights
  minion: 'a minion',
  someTurret: 'the turret',
  target: 'somebody',
  teamComps: {
    dive: 'a hard-engage dive comp',
    protect: 'a protect-the-carry comp',
    siege: 'a poke-and-siege comp',
    poke: 'a poke comp',
    pick: 'a pick comp full of assassins',
    snowball: 'an early snowball comp',
    engage: 'a teamfight comp with plenty of engage',
    late: 'a late-game double-carry comp',
    balanced: 'a balanced comp',
  },
  clash: (c) => `${c.blueComp} for ${c.blue} against ${c.redComp} for ${c.red}`,
  // The counts stand in Blue's order, so uneven numbers must say whose view it is: 3 against 4
  // reads "3v4 for Blue". Even numbers read the same from both sides and need no addition.
  matchUp: (c) => `${c.blue}v${c.red}${c.blue === c.red ? '' : ' for Blue'}`,
  fightWord: { duel: 'duel', teamfight: 'teamfight' },
  evenTrade: (kills) => (kills === 0 ? 'nobody down' : `${few(kills)} for ${few(kills)}, even`),
  // `team` has to be the side that came out ahead, because its kills are named first and no
  // comparison is made here.
  wonTrade: (c) =>
    c.lost === 0
      ? `${few(c.taken)} for nothing to ${c.team}`
      : `${few(c.taken)} for ${few(c.lost)}, ${c.team} ahead`,
  took: (c) => `${c.team} take ${c.victim}`,
  exchange: (c) => `${c.first}, ${c.second}`,
  tempo: {
    laning: 'the lanes are tilting one way',
    converted: "they're turning it into turrets and vision",
    unconverted: "they haven't turned it into turrets yet",
    late: 'one pick could decide the Abyssal Dragon and the base',
    lateWithoutPits: 'one pick could open the base',
  },

  // The map
  nextTurret: 'the next turret',
  dangers: { no_flash: 'without Flash', bounty: 'with that bounty' },
  nexus: (team) => `${own(team)} nexus`,
  inhibitor: (c) => `${own(c.team)} ${laneWord(c.lane)}inhibitor`,
  // Builds the name from owner, lane and tier, as in "Red's mid outer turret". An empty lane
  // leaves no gap, because `laneWord` brings its own space, and without a tier it is just a
  // "turret".
  turret: (c) => `${own(c.team)} ${laneWord(c.lane)}${c.tier ? TURRETS[c.tier] : 'turret'}`,
  defence: {
    none: 'nobody is home',
    few: (hero) => `${hero} can't hold that alone`,
    enough: (hero) => `${hero} has company on defense`,
  },
  siege: {
    together: (count) => `${few(count)} of them pushing`,
    withWave: 'right behind the wave',
    alone: 'all alone',
    clearing: (hero) => `${hero} is still there, clearing the wave`,
    defended: (hero) => `${hero} is still defending`,
    undefended: "with nobody home it won't stand long",
  },
  standoff: {
    ready: (hero) => `${hero} has an ultimate ready to go`,
    wary: 'both teams are poking at the edge of vision',
  },
  invasionAim: {
    blue_buff: 'after the blue buff',
    red_buff: 'with an eye on the red buff',
    none: 'looking for something to steal',
  },
  jungleRoute: {
    blue_buff: 'is working the blue buff side',
    red_buff: 'is working the red buff side',
    none: 'keeps on clearing',
  },
  camps: {
    blue_buff: { label: 'the blue buff', grants: 'mana and faster spells' },
    red_buff: { label: 'the red buff', grants: 'burn and slow on every hit' },
    crab: { label: 'the crab', grants: 'speed and vision in the river' },
  },

  // Viewers' questions
  respawning: 'waiting to respawn',
  unseen: 'somewhere in the fog',
  seen: (c) => `${at(c.zone)} on ${c.hpPct}% health`,
  form: (c) => `level ${c.level}, ${c.record}, ${c.cs} CS`,
  signature: (combo) => `famous for the ${combo}`,
  openVerdict: 'the next big fight decides it',
  verdict: (team) => `${team} have the edge if they keep their wards up and don't get picked off`,
  point: {
    towers: 'push the wave in and chip at the turret',
    // Before the great dragon, the Pioneer lives there.
    baron: (leftSec) =>
      `the Abyssal pit ${leftSec <= 1 ? 'is awake' : `wakes up in ${Math.ceil(leftSec)} seconds`}, so get vision there first`,
    dragon: (c) =>
      `the dragon ${dueIn(c.leftSec)}, it's ${c.blue} to ${c.red} in dragons, and you want to be early`,
    elder: (leftSec) => `the Elder Dragon ${dueIn(leftSec)}, and you want to be early`,
    river: 'win mid, ward the river, and wait for the next dragon',
    ring: 'get inside the ring early and take the good spots',
  },
};

/**
 * Declared after WORDS, which works because `turret` reads it when called and not while the module
 * loads. Calling `turret` in an initializer above this line would throw.
 */
const TURRETS = {
  T1: 'outer turret',
  T2: 'inner turret',
  T3: 'inhibitor turret',
  nexus: 'nexus turret',
} as const;

/**
 * Drops " lane" and adds a trailing space, so "mid lane" becomes "mid " and fits right before a
 * noun. An empty lane returns an empty string without the space.
 */
function laneWord(lane: string): string {
  return lane && `${lane.replace(' lane', '')} `;
}

/**
 * Yields the predicate only, and callers put the hero in front. An empty list gets its own phrase
 * instead of a bare "has".
 */
function itemsOf({ items }: Build): string {
  return items.length > 0 ? `has ${items.join(' and ')}` : 'is still saving for a first item';
}

/**
 * One second or less, including a time already past, counts as up. Anything above rounds up to at
 * least 2, so the plural "seconds" is always right: 1.2 reads "2 seconds away".
 */
function dueIn(leftSec: number): string {
  return leftSec <= 1 ? 'is up' : `is ${Math.ceil(leftSec)} seconds away`;
}
