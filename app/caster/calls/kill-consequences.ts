/*
 * Words what a kill has led to, using the numbers of the moment passed in and not those of the
 * kill itself. The victim is looked up again in that moment, and without one the result is empty.
 * The tally wordings are then added unconditionally, while the others join the same list once
 * their own condition holds.
 */
import type { FeedFacts } from '#app/caster/calls/feed-facts';
import { firstBigItemName } from '#app/caster/facts/hero-facts';
import type { Hero, Moment } from '#app/caster/moment';

const LEAST_RESPAWN_SEC = 8;
const LEAST_DEATHS = 3;
/** The kill itself may have raised the killer by one level. */
const LEAST_LEVEL_GAP = 2;

/** Every wording for whatever a kill has led to, as far as it is true at this moment. */
export function consequencesOf(now: Moment, killer: Hero, news: FeedFacts): string[] {
  const { killLines, words } = now.script;
  const victim = now.hero(news.victim?.id);
  if (!victim) return [];
  const names = { hero: now.nameOf(killer), victim: now.nameOf(victim) };
  const { blueKills, redKills } = now.hud;
  const scoreFrag = words.score(blueKills, redKills);
  const lines = killLines.killTally.map((template) => template({ scoreFrag }));

  // Rounding comes before the test, so 7.5 seconds left counts as 8 and is told, while 7.4 becomes
  // 7 and is not.
  const seconds = Math.round(victim.respawnSec);
  if (!victim.alive && seconds >= LEAST_RESPAWN_SEC)
    lines.push(...killLines.victimOut.map((template) => template({ ...names, seconds })));
  const standing = (side: Hero['team']) =>
    now.roster.filter(({ team, alive }) => alive && team === side).length;
  const [own, others] = [standing(killer.team), standing(victim.team)];
  // Needs a lead of two with at least one opponent still up: 4 against 2 passes, while 3 against 2
  // and 5 against 0 do not.
  if (others > 0 && own - others >= 2) {
    const facts = { ...now.sidesOf(killer.team), own, others };
    lines.push(...killLines.moreStanding.map((template) => template(facts)));
  }
  const { deaths: count, level: lower } = victim;
  if (count >= LEAST_DEATHS)
    lines.push(...killLines.manyDeaths.map((template) => template({ ...names, count })));
  const { level } = killer;
  if (level - lower >= LEAST_LEVEL_GAP)
    lines.push(...killLines.levelGap.map((template) => template({ ...names, level, lower })));
  const item = firstBigItemName(killer);
  if (item) lines.push(...killLines.itemDone.map((template) => template({ ...names, item })));
  return lines;
}
