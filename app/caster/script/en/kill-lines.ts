/*
 * Turns the facts of a kill, a fallen tower or an epic monster into spoken English. Each key holds
 * interchangeable templates, functions that take one context object and return text, so every
 * template under a key must work with the same facts. Some facts can be empty, such as the place,
 * the skill, the killer or the extra sentence; the helpers at the end and `and` then keep stray
 * spaces and separators out. The streak entries carry no closing punctuation, unlike the other
 * lists, so a new one should leave it off as well. The helpers are function declarations and
 * therefore hoisted, which is why the table can stand above them.
 */
import { and, few, own, tally } from '#app/caster/script/en/grammar';
import type { CasterScript } from '#app/caster/script/script';

/**
 * Comments that follow a kill, a destroyed tower or a slain epic monster. `at` is "in" or "at" with a zone,
 * or empty for a kill in the fog.
 */
export const KILL_LINES: CasterScript['killLines'] = {
  killLead: [
    (c) => `Got 'em! ${c.hero} takes down ${c.victim}${place(c.at)}!`,
    (c) => `${c.victim} is down! That's ${own(c.hero)} kill!`,
    (c) => `${c.hero} finds ${c.victim}${c.skill ? ` with ${c.skill}` : place(c.at)}!`,
    (c) => `No way out! ${c.hero} finishes ${c.victim}!`,
    (c) => `${c.victim} drops${place(c.at)}, and ${c.hero} collects!`,
    (c) => `Beautiful! ${c.hero} ends ${c.victim}${c.skill ? ` with ${c.skill}` : place(c.at)}!`,
    (c) => `${c.hero} gets it done! ${c.victim} falls${place(c.at)}!`,
    (c) => `Couldn't hold on! ${c.victim} falls to ${c.hero}!`,
    (c) => `Clinical! ${c.hero} puts ${c.victim} away${place(c.at)}!`,
    (c) => `Back to the fountain you go, ${c.victim}! ${c.hero} with the kill!`,
    (c) => `There it is! ${c.hero} picks up ${c.victim}!`,
    (c) => `${c.hero} scores! ${c.victim} isn't going home!`,
    (c) => `Nobody's saving ${c.victim}! ${c.hero} has the kill${place(c.at)}!`,
    (c) => `Health bar's empty! ${c.victim} loses out to ${c.hero}!`,
    (c) => `Just like that! ${c.hero} deletes ${c.victim}${place(c.at)}!`,
    (c) => `One less on the map! ${c.hero} cuts down ${c.victim}!`,
    (c) => `That round goes to ${c.hero}! ${c.victim} is out!`,
    (c) => `So close to getting away, but ${c.hero} catches ${c.victim}!`,
    (c) => `Timber! ${c.victim} goes over${place(c.at)}, and it's ${c.hero} who did it!`,
    (c) => `${c.hero} makes sure ${c.victim} stays down!`,
    (c) => `Never in doubt! ${c.hero} beats ${c.victim}!`,
    (c) => `What a hit! ${c.victim} crumbles${place(c.at)}, courtesy of ${c.hero}!`,
    (c) => `Outplayed! ${c.victim} had no answer for ${c.hero}!`,
    (c) => `See you at respawn! ${c.hero} drops ${c.victim}!`,
    (c) => `Lights out, ${c.victim}! ${c.hero} flicks the switch!`,
    (c) => `Bye-bye, ${c.victim}! ${c.hero} sends them off${place(c.at)}!`,
    (c) => `Gray screen for ${c.victim}! ${c.hero} was too much${place(c.at)}!`,
    (c) => `${c.hero} reaches out and takes ${c.victim}!`,
  ],
  firstBloodLead: [
    (c) => `First blood! ${c.hero} takes down ${c.victim}${place(c.at)}!`,
    (c) => `We have first blood! It's ${c.hero} over ${c.victim}${place(c.at)}!`,
  ],
  multiKillLead: [
    (c) => `${c.multiLabel}! ${c.hero} adds ${c.victim}!`,
    (c) => `${c.victim} too! That's a ${c.multiLabel} for ${c.hero}!`,
    (c) => `Clean-up time! ${c.hero} finds ${c.victim} for the ${c.multiLabel}!`,
    (c) => `Can't be stopped! ${c.victim} makes it a ${c.multiLabel} for ${c.hero}!`,
    (c) => `And another one! ${c.hero} takes ${c.victim}, ${c.multiLabel}!`,
    (c) => `${c.hero} isn't done! There goes ${c.victim}, and that's a ${c.multiLabel}!`,
    (c) => `Greedy, and it pays! ${c.victim} is the next to fall, ${c.multiLabel} for ${c.hero}!`,
    (c) => `Who's next? It was ${c.victim}! ${c.hero} has the ${c.multiLabel}!`,
  ],
  shutdownLead: [
    (c) => `Shut down! ${c.hero} cashes in on ${c.victim}${place(c.at)}!`,
    (c) => `There was money on ${own(c.victim)} head, and ${c.hero} claims it!`,
    (c) => `Big fish! ${c.hero} reels in ${own(c.victim)} bounty!`,
    (c) => `The streak is over! ${c.hero} stops ${c.victim}${place(c.at)}!`,
    (c) => `That kill is worth a fortune! ${c.hero} gets ${c.victim}${place(c.at)}!`,
    (c) => `Payday! ${c.hero} finally shuts the door on ${c.victim}!`,
    (c) => `They bleed after all! ${c.victim} falls to ${c.hero}, bounty and all!`,
    (c) => `The giant falls! ${c.hero} brings down ${c.victim}${place(c.at)}!`,
  ],
  fallLead: [
    (c) => `${c.victim} goes down${place(c.at)}${c.killer ? ` to ${c.killer}` : ''}!`,
    (c) => `Oh no, ${c.victim} is gone${c.killer ? `, and it was ${c.killer}` : ''}!`,
    (c) => `Nobody even gets the gold! ${c.victim} is down${and(c.killer && `last hit by ${c.killer}`)}!`,
    (c) =>
      `What a shame! ${c.victim} ${c.killer ? `gives it up to ${c.killer}` : "doesn't make it back"}${place(c.at)}!`,
  ],
  towerLead: [
    (c) => `${c.team} break ${c.towerLabel}!`,
    (c) => `Down goes ${c.towerLabel}!`,
    (c) => `They can't hold it! ${c.towerLabel} falls!`,
    (c) => `Crash! ${c.towerLabel} comes tumbling down!`,
    (c) => `Rubble! ${c.team} tear through ${c.towerLabel}!`,
    (c) => `${c.team} chew through ${c.towerLabel}!`,
    (c) => `Last hit's in! ${c.towerLabel} belongs to ${c.team}!`,
  ],
  epicLead: [
    (c) => `${c.team} secure ${c.epicName}!`,
    (c) => `${c.epicName} goes down, and it goes to ${c.team}!`,
    (c) => `That's theirs! ${c.team} have ${c.epicName}!`,
    (c) => `Job done! ${c.team} pocket ${c.epicName}!`,
    (c) => `No more health on that bar! ${c.epicName} falls to ${c.team}!`,
  ],
  stealLead: [
    (c) => `Stolen! ${c.who} with the steal on ${c.epicName}!`,
    (c) => `Oh, the robbery! ${c.epicName} goes to ${c.who}!`,
  ],
  towerAnalysis: [
    (c) => `Turrets are ${c.towers} now. The map is slowly changing shape.`,
    (c) => `${c.enemyTeam} lose a lot of vision with that turret. Watch their jungle.`,
    (c) => `Keep an eye on the next wave. Can ${c.team} push on?`,
    (c) => `One more layer gone for ${c.enemyTeam}, and now flanks are a worry.`,
    (c) => `Turrets are roads, and ${own(c.team)} road just got wider.`,
  ],

  resourceTradeAnalyst: [
    (c) => `That's a straight swap: ${c.tradeDetail}. With it, ${c.goldPhrase}.`,
    (c) => `Each side gets something: ${c.tradeDetail}. As it stands, ${c.goldPhrase}.`,
    (c) => `Let's do the math. ${c.tradeDetail}, and after all that ${c.goldPhrase}.`,
  ],
  epicSoulPointFemale: [
    (c) =>
      `Soul point! That's ${few(c.dragonCount)} dragons for ${c.team}, and ${c.enemyTeam} can't give up another. ${c.goldPhrase}.`,
    (c) =>
      `Number ${few(c.dragonCount)}! ${c.team} are one dragon off the soul. ${c.goldPhrase}, and ${c.enemyTeam} have to fight now.`,
  ],
  epicAnalystFollow: [
    (c) =>
      `${c.epicName} in the bag, and that's real leverage for ${c.team}. ${c.goldPhrase}, with ${tally(c.scoreFrag, 'kills')}.`,
    (c) =>
      `So ${c.goldPhrase}, with ${tally(c.scoreFrag, 'kills')}. Now, what do ${c.team} do with ${c.epicName}?`,
    (c) =>
      `Chalk up ${c.epicName} for ${c.team}. As it stands, ${c.goldPhrase}, with ${tally(c.scoreFrag, 'kills')}.`,
    (c) =>
      `With ${c.epicName} the next step is easier for ${c.team}. ${c.goldPhrase}, and it's ${tally(c.scoreFrag, 'kills')}.`,
  ],
  multiKillPoeticAnalyst: [
    (c) =>
      `"${c.extra}." A ${c.multiLabel} for ${c.hero}, now ${c.kdaFrag} for ${c.team}. ${tally(c.scoreFrag, 'kills')}, ${c.goldPhrase}.`,
    (c) =>
      `"${c.extra}." And ${own(c.team)} ${c.hero} walks out of that ${c.multiLabel} on ${c.kdaFrag}, ${c.scoreFrag} overall, ${c.goldPhrase}.`,
  ],
  firstBloodFemale: [
    (c) =>
      `${c.team} are on the board! ${c.hero}, ${c.kdaFrag}${and(c.hpPct && `on ${health(c.hpPct)}`)}. Rough start for ${c.victim}.`,
    (c) =>
      `Expensive lesson for ${c.victim}. ${own(c.team)} ${c.hero} is ${c.kdaFrag}${and(c.hpPct && `still on ${health(c.hpPct)}`)}.`,
  ],
  killFollowFemale: [
    (c) => `${c.detail}, ${c.kdaFrag} now. ${c.goldPhrase}${more(c.extra)}.`,
    (c) => `After that one ${c.detail}, ${c.kdaFrag} now, and ${c.goldPhrase}${more(c.extra)}.`,
    (c) => `Right now ${c.goldPhrase}. ${c.detail}, up to ${c.kdaFrag}${more(c.extra)}.`,
    (c) => `Check the health bar: ${c.detail}. That's ${c.kdaFrag}, and ${c.goldPhrase}${more(c.extra)}.`,
    (c) => `Counting that one it's ${c.kdaFrag}. ${c.detail}, and ${c.goldPhrase}${more(c.extra)}.`,
    (c) => `Nicely done! That's ${c.kdaFrag}. ${c.detail}, and ${c.goldPhrase}${more(c.extra)}.`,
    (c) => `Across the board ${c.goldPhrase}. ${c.detail}, ${c.kdaFrag} now${more(c.extra)}.`,
    (c) => `Give them a hand! ${c.detail}, now ${c.kdaFrag}, and ${c.goldPhrase}${more(c.extra)}.`,
    (c) => `One more look: ${c.detail}, ${c.kdaFrag}. Meanwhile ${c.goldPhrase}${more(c.extra)}.`,
  ],
  killStreak: [
    (c) => `${few(c.count)} in a row for ${c.hero}, who can't miss`,
    (c) => `${c.hero} has ${few(c.count)} straight kills`,
    (c) => `Will anyone do something about ${c.hero}? That's ${few(c.count)} in a row`,
    (c) => `${few(c.count)} and counting, ${c.hero} won't stop`,
    (c) => `What a tear ${c.hero} is on, ${few(c.count)} in a row`,
  ],
  deathStreak: [
    (c) => `That's ${few(c.count)} deaths running for ${c.victim}. Time to play it safe`,
    (c) => `${c.victim} has died ${few(c.count)} times in a row. Just farm for a bit`,
    (c) => `Something has to change for ${c.victim}, that's ${few(c.count)} in a row`,
  ],
};

/**
 * Appends an optional further sentence to one that is still open. The result brings the full stop
 * that ends the text before it but none of its own, because every template in `killFollowFemale`
 * writes a final one after the call. With "Lyra has three straight kills", a template ending in
 * the gold phrase reads "...gold phrase. Lyra has three straight kills."; with undefined or an
 * empty string it is just "...gold phrase." A sentence passed in with its own full stop would
 * therefore end in two. The text is inserted unchanged, so it must already start with a capital.
 * The number 0 counts as nothing to add.
 */
function more(sentence: string | number | undefined): string {
  return sentence ? `. ${sentence}` : '';
}

/**
 * The leading space is part of the result, so templates put the call directly against the
 * preceding word and an empty place leaves no gap before the exclamation mark. With "in the
 * river", "takes down Vagner" becomes "takes down Vagner in the river!"; with an empty value it is
 * "takes down Vagner!" No preposition is added here, so the value must bring its own, and a bare
 * zone name would read wrongly. Some kill templates use this only as the fallback when there is no
 * skill to name, which keeps a line from carrying both.
 */
function place(where: string | number): string {
  return where ? ` ${where}` : '';
}

/**
 * The value may arrive as text, hence the conversion before comparing: "100" and 100 both give
 * "full health", as does anything above. Below that the original value is printed without
 * rounding, so 37 gives "37% health" and 99.6 gives "99.6% health". Text that is not a number
 * converts to NaN, fails the comparison and is printed with the percent sign as it stands. The
 * result has no preposition; both first blood templates write "on" before it. They also test
 * `hpPct` first, so an empty value or the number 0 drops the whole phrase and never gets here,
 * whereas the text "0" would.
 */
function health(percent: string | number): string {
  return Number(percent) >= 100 ? 'full health' : `${percent}% health`;
}
