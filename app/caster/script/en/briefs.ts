/*
 * Turns facts into English notes for the language model and lines for the casters. BRIEFS is a
 * table of fixed texts and small templates, which insert what they are given and check little, so
 * callers must pass values that fit the sentence. EVENT_BRIEFS covers the two remaining keys: tell
 * hands an event to wordingOf, which picks a sentence by its kind and, where the event's fields
 * are not enough, reads the Chinese detail with deedIn, epicIn and turretIn. Those helpers depend
 * on the exact Chinese wording, so a change there must be followed here.
 */
import { at, counted, dear, own, sentence, verbOfTeam } from '#app/caster/script/en/grammar';
import { nameInEnglish } from '#app/caster/script/en/names';
import type { CasterScript } from '#app/caster/script/script';
import type { LookaheadEvent } from '#battle/host/lookahead-beat';

/** Texts for the language model. Facts of headlines are also said by the casters if the model fails. */
export const BRIEFS: Omit<CasterScript['briefs'], keyof typeof EVENT_BRIEFS> = {
  // Headlines
  feedHeadline: (c) =>
    [
      `${c.killer ? `${c.killer} ${c.verb}` : `${c.killerTeam} ${verbOfTeam(c.verb)}`} ${c.victim}${c.zone && ` ${at(c.zone)}`}!`,
      c.isFirstBlood ? " That's first blood!" : c.multiKill >= 2 ? ` That's ${c.multiKill} in a row!` : '',
      c.isSteal ? ' A steal!' : '',
      c.health ? ` And ${c.killer}? ${c.health}.` : '',
    ].join(''),
  verbs: { kill: 'takes down', tower: 'breaks', dragon: 'secures', baron: 'secures' },
  // The score appears only after the first death: 2 and 1 add "It's 2 to 1 so far.", while 0 and 0
  // add nothing.
  liveFight: (c) =>
    `${counted(c.count, 'hero', 'heroes')} in the fight!${c.blue + c.red > 0 ? ` It's ${c.blue} to ${c.red} so far.` : ''}`,
  // An unknown zone has to be an empty string, which leaves the place out; undefined would be
  // printed as a word.
  fightOver: (c) => `The fight${c.zone && ` ${at(c.zone)}`} is over, ${c.trade}!`,
  ultimate: (c) => `${c.hero} uses ${c.skill}!`,
  // Expects a percentage such as 40, not a share such as 0.4, and does not round it.
  epicFight: (c) => `${c.epicName} is under attack, ${c.hpPct}% left`,

  // Set pieces and talk
  opening: (c) => `${c.blue} against ${c.red}. Talk about the line-ups and where they start`,
  recap: (standing) => `Sum up the game: ${standing}`,
  angles: [
    'how the players on camera play, with a story about them',
    'compare the farm of the heroes on camera',
    'how to fight for the next objective',
    'tease each other and predict the next play',
  ],
  viewer: 'A viewer writes: ',
  // Ends in a space, so the quoted words can follow directly.
  quote: (caster) => `${caster}: `,
  joined: (notes) => notes.join('; '),

  // The state of the match
  fountain: 'The game has just begun. Both teams are shopping in their fountains.',
  levelOne: 'Both teams have left their fountains and take up positions. The minions are on their way.',
  newItem: (c) => `${own(c.team)} ${c.hero} just finished ${c.item}`,
  seats: ['Top', 'Jungle', 'Mid', 'Bot', 'Support'],
  // Prints the number as it is given, so the caller decides where counting starts.
  seat: (number) => `Seat ${number}`,
  seatRow: (c) => `${c.seat}: blue [${c.blue}] vs red [${c.red}]`,
  seatEmpty: 'nobody',
  seatHero: (c) => `${c.hero} (level ${c.level}, ${c.form}, ${c.hpPct}% health)`,
  seatDead: (c) => `${c.hero} (dead for ${c.seconds}s, ${c.form})`,
  seatForm: (c) => `${c.cs} CS, ${c.record}`,
  flashDown: (c) => `${own(c.team)} ${c.hero} has no Flash for ${c.seconds}s`,
  ultimateReady: (c) => `${own(c.team)} ${c.hero} has the ultimate ready`,
  standing: (c) => `alive: blue ${c.blue}, red ${c.red}`,
  laning: 'laning phase',
  dragonUp: 'the dragon is up',
  dragonDue: (seconds) => `dragon in ${seconds}s`,
  baronDue: (seconds) => `Abyssal Dragon or Pioneer in ${seconds}s`,
  epicUp: (epicName) => `${epicName} is up`,

  // What has just happened
  cast: (c) => `${c.hero} used ${c.skill} ${at(c.zone)}`,
  keySkill: 'a key skill',
  farming: (c) => `${c.hero} is clearing ${c.monster} ${at(c.zone)}`,
  bigItem: (c) => `${own(c.team)} ${c.hero} has finished ${c.item}`,
  levelSix: (c) => `${c.hero} reached level 6`,
  teleport: (c) => `${c.hero} is teleporting ${at(c.zone)}`,
  recall: (c) => `${c.hero} is recalling ${at(c.zone)}`,
  lurking: (c) => `${c.hero} is hiding in a bush ${at(c.zone)}, waiting for ${c.prey}`,
  // An empty killer credits the team. It is in lower case because it can follow the colon that ago
  // puts before a summary.
  took: (c) => `${c.killer || 'the team'} took down ${c.victim}${c.zone && ` ${at(c.zone)}`}`,
  // Up to 2 seconds count as "just now"; 3 gives "3s ago".
  ago: (c) => `${c.seconds <= 2 ? 'just now' : `${c.seconds}s ago`}: ${c.summary}`,

  // The storyline
  player: (c) => `${c.handle} (${c.hero})`,
  // StorylineMemory passes kills, deaths and assists as one text, such as 5/1/3.
  hot: (c) => `${c.player} is ${c.kda}, on fire and taking over`,
  cold: (c) => `${c.player} has died ${c.deaths} times and needs something to go right`,
  // The gold is the largest lead the other team ever had, not the present gap.
  turned: (c) => `${c.team} were ${c.gold} gold behind and now lead`,
  // Takes the team that is still behind; once it leads, turned is used instead.
  clawing: (team) => `${team} are clawing their way back, and it's a game again`,
  justKilled: (c) => `${c.killer} just killed ${c.victim} ${at(c.zone)}`,
  inTheFog: 'the fog',
  // The quarrel of the top laners is fixed text and does not depend on the team names.
  oldRivals: (c) =>
    `${c.blue} and ${c.red} are old rivals, and top laners Qing and Cang can't stand each other`,
  closeGame: 'Gold is close. Any dragon, any ward in the river could tip it',
  // The amount arrives rounded to hundreds, hence "about".
  holdsLead: (c) => `${c.team} lead by about ${c.gold} gold and look for an opening`,
  believes: (c) => `${c.caster} believes in ${c.hero}`,

  // A plan for what lies ahead
  roles: { top: 'Top', jungle: 'Jungler', mid: 'Mid', bot: 'Marksman', support: 'Support' },
  roleRow: (c) => `${c.role}: ${c.blue} vs ${c.red}`,
  roleHero: (c) => `${c.hero} ${c.kda} (${c.items} items)`,
  spiritUp: 'the dragon is up',
  respawn: (c) => `${c.epicName} in ${c.seconds}s`,
  smallDragon: 'dragon',
  // Items are worth a mention from two on; with one or none the line ends after the deaths.
  richest: (c) =>
    `strongest hero: ${own(c.team)} ${c.hero}, ${c.kills} kills, ${c.deaths} deaths${c.items >= 2 ? `, ${c.items} items` : ''}`,
  starved: (c) => `${own(c.team)} ${c.hero} has died ${c.deaths} times and is behind`,
  // The two minutes are fixed text, so the caller has to compare gold over that span.
  swing: (c) => `for two minutes ${c.team} ${c.isRally ? 'have been catching up' : 'have been snowballing'}`,
  // Holds only for a team with exactly three dragons, which is not checked here.
  soulPoint: (team) => `${team} have three dragons and are one short of the soul`,
  // The hero with the higher level comes first. The remark about the ultimate needs level 6 to lie
  // between the two: 7 against 5 gets it, 8 against 7 does not.
  levelGap: (c) =>
    `${c.role}: level ${c.highLevel} ${c.high} against level ${c.lowLevel} ${c.low}${
      c.highLevel >= 6 && c.lowLevel < 6 ? ', who has no ultimate yet' : ''
    }`,
  noFlash: (c) => `${c.hero} has no Flash${c.noUltimate ? ' and no ultimate' : ''}, and can't go deep`,
  holdsTeleport: (hero) => `${hero} has Teleport, and can trade harder`,
  // Needs at least one item, or the sentence has a gap after "has".
  itemSpike: (c) => `${c.hero} has ${c.items.join(' and ')} and is strong right now`,
  noItems: 'neither carry has a core item yet, so both want to farm',
  lanePriority: (c) => `${c.team} have priority ${at(c.lane)} and can move first`,
  junglers: (c) => `junglers: ${c.blue}, ${c.red}`,
  // The half of the map selects the phrase, because mid takes "near" where the others take "side".
  junglerAt: (c) => `${c.hero} ${{ top: 'top side', mid: 'near mid', bot: 'bot side' }[c.half]}`,
  compTiming: {
    early: 'an early-to-mid engage comp',
    late: 'a scaling double-carry comp',
    steady: 'a balanced comp',
  },
  compThesis: (c) => `${c.blue} with ${c.blueComp} against ${c.red} with ${c.redComp}`,
  arcPattern: 'the first line builds up and gives nothing away, the second shouts the result',
  calmPattern: 'one observes, the other explains',
  calmGoals: [
    'lane details and priority',
    'items and power spikes',
    'the next objective',
    'banter at the desk',
  ],
  introduceTeams: 'Introduce both line-ups',
  reviewLanes: 'Go through the lanes',
  heroAt: (c) => `${c.hero} ${at(c.zone)}`,

  calm: {
    // Unlike the notes above, the texts in this group are whole sentences in the tone of the
    // casters.
    opening: (c) =>
      `And we're off! ${c.blue} against ${c.red}, everybody's shopping, and then it's out on the rift!`,
    // The hero is optional, and the sentence closes up without one.
    levelOne: (c) =>
      `Early days! We're ${at(c.zone)}${c.hero ? ` with ${c.hero}` : ''}, looking for those first positions.`,
    // The gold text has to be a clause without a full stop, like evenGold or blueLead, since a
    // comma follows it here and a full stop in farming.
    duel: (c) =>
      `Over to ${c.zone}, where ${c.hero} faces ${c.other}. ${c.gold}, and both want this next wave.`,
    farming: (c) =>
      `${c.gold}. We're ${at(c.zone)}, with both teams farming and setting up for what comes next.`,
    evenGold: 'Gold is close',
    blueLead: (team) => `${team} have the gold lead`,
    redLead: (team) => `${team} are ahead on gold for now`,
  },
};

/**
 * The match host describes events in Chinese and adds the facts they consist of. English texts are made from
 * those facts.
 */
export const EVENT_BRIEFS: Pick<CasterScript['briefs'], 'past' | 'event'> = {
  past: tell,
  event: tell,
};

/**
 * Serves past and event alike, so both give the same text. Some wordings start in lower case, such
 * as "the dragon is down!", and all of them pass through sentence.
 */
function tell(event: LookaheadEvent): string {
  return sentence(wordingOf(event));
}

/**
 * Every listed kind returns its own text and there is no default, so a new kind of event needs a
 * case here. Names are translated first, because several cases share them.
 */
function wordingOf({
  kind,
  detail,
  team,
  actorName,
  targetName,
  isFirstBlood,
  isAce,
  multiKill = 1,
}: LookaheadEvent): string {
  // An event without a team still gets a subject that fits the plural verbs below.
  const side = team ? { blue: 'Blue', red: 'Red' }[team] : 'One side';
  const hero = actorName && nameInEnglish(actorName);
  const streak = multiKill >= 2 ? ` That's ${multiKill} in a row!` : '';
  // First blood replaces the other remarks. Otherwise a streak of 5 that ends a team gives "That's
  // 5 in a row! And that's the whole team!"
  const feat = isFirstBlood ? ' First blood!' : streak + (isAce ? " And that's the whole team!" : '');
  const victim = targetName ? nameInEnglish(targetName) : 'somebody';
  switch (kind) {
    case 'match_over':
      // The detail tells a fallen nexus from a win by other means.
      return detail.includes('水晶枢纽') ? `${side} take the nexus, and the game!` : `${side} win the game!`;
    case 'kill':
      // Without a killer the victim becomes the subject, so the sentence blames nobody.
      return `${hero ? `${hero} takes down ${victim}` : `${victim} is down`}!${feat}`;
    case 'objective_kill': {
      const deed = deedIn(detail);
      // If the monster fell to nobody, no side may be credited, even if the event names one.
      if (!deed) return `${epicIn(detail)} is down!`;
      // deedIn returns the form for a single hero, and verbOfTeam adapts it when a whole side is
      // the subject.
      return `${hero ? `${hero} ${deed}` : `${side} ${verbOfTeam(deed)}`} ${epicIn(detail)}!`;
    }
    case 'tower_destroy':
      return `${side} break ${turretIn(detail)}!`;
    case 'base_siege':
      return `${side} are at the gates!`;
    case 'clutch_escape':
      return `${hero || 'Somebody'} gets away by a thread!`;
    case 'teamfight_peak': {
      // Takes the first four numbers in order: heroes of blue and red, then their kills. 3, 2, 1
      // and 0 give "3v2, 1 to 0 in kills". A detail with fewer numbers would print undefined.
      const [blue, red, blueKills, redKills] = detail.match(/\d+/g) ?? [];
      return `${blue}v${red}, ${blueKills} to ${redKills} in kills, and this fight is at its peak!`;
    }
    case 'teamfight_end':
      return 'The fight is over.';
    case 'epic_engage':
      return `${side} start ${epicIn(detail)}.`;
    case 'level_6':
      return `${hero || 'Somebody'} reaches level 6.`;
    case 'key_cast':
      return `${hero || 'Somebody'} uses the ultimate.`;
    case 'skirmish_start':
      return `A skirmish begins.`;
    case 'combat_turn':
      return 'The fight turns.';
  }
}

/** How an epic monster was won; undefined if it fell to nobody. */
function deedIn(detail: string): string | undefined {
  // Has to come first, as everything that passes this line counts as won by somebody.
  if (detail.endsWith('倒下')) return undefined;
  return detail.includes('抢下') ? 'steals' : 'secures';
}

/** "Blue's mid outer turret". Nexus turrets have no lane. */
function turretIn(detail: string): string {
  // Splits the text after 推倒 into two characters for the side, an optional lane and the turret:
  // 蓝方中路外塔 gives 蓝方, 中路 and 外塔. The defaults also cover a missing lane and a detail that does not
  // match.
  const [, side = '', lane = '', turret = ''] = /推倒(..)(.路)?(.+)$/.exec(detail) ?? [];
  // Removes only the word "lane" and keeps the space before it: "mid lane" becomes "mid ", which
  // separates it from the turret. Without a lane nothing is left, not even a space.
  const place = nameInEnglish(lane).replace(/lane$/, '');
  // This side owns the turret, whereas the side in wordingOf is the one that breaks it.
  return `${own(nameInEnglish(side))} ${place}${dear(nameInEnglish(turret))}`;
}

function epicIn(detail: string): string {
  // The last alternative takes one character before 灵龙 to tell the kinds apart. 元素灵龙 needs its own
  // entry, or only 素灵龙 would be found.
  const known = /九渊大龙|远古巨龙|裂隙先锋|元素灵龙|.灵龙/.exec(detail)?.[0];
  // A detail without a known name still gives a usable subject or object.
  return known ? nameInEnglish(known) : 'the dragon';
}
