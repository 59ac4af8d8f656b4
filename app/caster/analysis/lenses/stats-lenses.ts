/*
 * Turns figures into talk: gold that is not spent, swings in the lead, shares of damage, healing
 * and finished items. Most lenses pick the hero with the highest score above a minimum, then use a
 * milestone that grows in steps with the figure, so a hero comes up again only after real
 * progress. Figures are rounded for speech after the choice is made. Several share a fact about
 * damage taken, which is left out when it is too small.
 */
import type { LensExchange, LensView } from '#app/caster/analysis/lenses/lens';
import { summarizeCoreBuild } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { signatureOf } from '#app/caster/facts/wording';
import type { Hero, Moment } from '#app/caster/moment';
import { PLAY_TEAMS } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';

/* Lenses that compare figures: gold, damage and items. */

const SWING_GOLD = 1200;
/** Texts speak of two minutes at most. After a jump in time, the point before it may be much older. */
const LONGEST_SWING_SEC = 120;
/** With boots, this fills the bag, and there is nothing left to spend gold on. */
const MOST_ITEMS = INVENTORY_SLOT_COUNT - 1;

export function unspentGold({ moment, inPlay, style, draw, narrative }: LensView): LensExchange | undefined {
  // Heroes who are already on their way home or have a full bag are left out, since for them the
  // gold is no missed chance.
  const saver = bestOf(
    inPlay.filter(
      (hero) =>
        hero.gold >= 1650 && hero.channelKind !== 'recall' && summarizeCoreBuild(hero).count < MOST_ITEMS,
    ),
    ({ gold }) => gold,
  );
  // In modes without recall, heroes cannot go home to shop, so unspent gold is no mistake.
  if (moment.missing.includes('recall') || !saver) return undefined;
  // A new milestone comes with each further 900 gold: 1650 gives 1, 1800 gives 2 and 2700 gives 3.
  const key = `pocket_${saver.id}_${Math.floor(saver.gold / 900)}`;
  if (!narrative.consumeMilestone(key)) return undefined;
  // Rounded to the nearest 50, so 1730 is spoken as 1750.
  const facts = { hero: moment.nameOf(saver), gold: Math.round(saver.gold / 50) * 50 };
  const lead =
    style === 'tactical'
      ? moment.script.remarks.unspentTactical(facts)
      : draw('lens_gold_1', facts, saver.id);
  return {
    key,
    turns: [
      ['lingxi', 'calm', lead],
      ['xuanxiao', 'calm', draw('lens_gold_2', facts, saver.id + 7)],
    ],
    callout: { topic: 'unspent_gold', hero: saver, casterId: 'lingxi' },
  };
}

export function goldMomentum({
  moment,
  discourse,
  draw,
  newKey,
  keyNow,
}: LensView): LensExchange | undefined {
  const timeline = moment.hud.spectateAnalytics?.goldTimeline ?? [];
  if (timeline.length < 6 || moment.goldGap === undefined) return undefined;
  const last = timeline.at(-1)!;
  // Takes the latest point at least 90 seconds before the last. With points every 20 seconds up to
  // 300, that is the one at 200. A shorter timeline falls back to its first point.
  const base = timeline.findLast(({ timeSec }) => last.timeSec - timeSec >= 90) ?? timeline[0]!;
  const swing = last.diff - base.diff;
  if (last.timeSec - base.timeSec > LONGEST_SWING_SEC) return undefined;
  if (Math.abs(swing) < SWING_GOLD || !newKey('mom', 75)) return undefined;
  const key = keyNow('mom');
  const { words, tempoAdvice } = moment.script;
  // A positive difference means blue is ahead, so a rising one is a swing for blue and a falling
  // one a swing for red.
  const facts = {
    ...moment.sidesOf(swing > 0 ? 'blue' : 'red'),
    span: words.stretch[last.timeSec - base.timeSec >= 105 ? 'long' : 'short'],
    gold: words.gold(Math.abs(swing)),
  };
  // Multiplying by the sign shows the old lead from the side that gained: with -2000 before and a
  // swing of +1500, blue was 2000 behind, so it is a comeback. The same holds for red with both
  // signs reversed.
  if (base.diff * Math.sign(swing) <= -SWING_GOLD) {
    return {
      key,
      turns: [
        ['moyuan', 'hype', draw('lens_rally_1', facts)],
        ['xuanxiao', 'hype', draw('lens_rally_2', facts, 5)],
      ],
    };
  }
  // Picked only after the comeback has been ruled out, since that wording has no use for it.
  const tempo = discourse.pick('lex_tempo', tempoAdvice, moment.nowSec);
  return {
    key,
    turns: [
      ['moyuan', 'calm', draw('lens_surge_1', facts)],
      ['xuanxiao', 'tension', draw('lens_surge_2', { ...facts, tempo }, 5)],
    ],
  };
}

export function damageCarry(view: LensView): LensExchange | undefined {
  const { moment, draw, narrative } = view;
  if (!moment.knowsTotals) return undefined;
  const dealt = ({ damageToHeroes = 0 }: Hero) => damageToHeroes;
  const totalOf = ({ team }: Hero) =>
    moment.roster.reduce((sum, hero) => sum + (hero.team === team ? dealt(hero) : 0), 0);
  // All three limits must be met: 5000 of the team's 12,000 is 42 percent and passes, 5000 of
  // 15,000 is 33 percent and fails.
  const carry = bestOf(
    moment.roster.filter(
      (hero) => dealt(hero) >= 4500 && totalOf(hero) >= 9000 && dealt(hero) / totalOf(hero) >= 0.35,
    ),
    dealt,
  );
  if (!carry || !narrative.consumeMilestone(`stat_dmg_${carry.id}_${Math.floor(dealt(carry) / 8000)}`))
    return undefined;
  // The share is capped, so a hero with 9000 of 10,000 is said to have 80 percent.
  const facts = {
    hero: moment.nameOf(carry),
    damage: toHundreds(dealt(carry)),
    share: Math.min(80, Math.round((100 * dealt(carry)) / totalOf(carry))),
    cue: signatureOf(carry, moment),
  };
  return {
    key: view.keyNow(`sdmg_${carry.id}`),
    turns: [
      ['lingxi', 'hype', draw('lens_dmg_1', facts, carry.id)],
      ['moyuan', 'calm', draw('lens_dmg_2', facts, 8)],
    ],
    fact: damageTakenFact(view, carry),
  };
}

export function frontLiner(view: LensView): LensExchange | undefined {
  const { moment, draw, narrative } = view;
  const tank = bestOf(moment.roster, ({ damageTaken = 0 }) => damageTaken);
  const taken = tank?.damageTaken ?? 0;
  if (!moment.knowsTotals || !tank || taken < 6500) return undefined;
  // The first mention comes at 6500, and the next becomes possible at 10,000, where the number
  // goes from 0 to 1.
  if (!narrative.consumeMilestone(`stat_tank_${tank.id}_${Math.floor(taken / 10_000)}`)) return undefined;
  const share = percentOf(participation(moment, tank));
  // A share below 55 percent is left undefined, so the wording has to do without it.
  const facts = {
    hero: moment.nameOf(tank),
    taken: toHundreds(taken),
    share: share >= 55 ? share : undefined,
  };
  return {
    key: view.keyNow(`stank_${tank.id}`),
    turns: [
      ['moyuan', 'calm', draw('lens_tank_1', facts, tank.id)],
      ['xuanxiao', 'hype', draw('lens_tank_2', facts, 11)],
    ],
    fact: damageTakenFact(view, tank),
  };
}

export function helpingHand(view: LensView): LensExchange | undefined {
  const { moment, draw, narrative } = view;
  // Without known totals healing counts as 0, and a hero can qualify by assists alone.
  const healed = ({ healingDone = 0 }: Hero) => (moment.knowsTotals ? healingDone : 0);
  // Weighs healing against assists: 5000 healed and 3 assists score 10 + 6 = 16, ahead of 7
  // assists alone with 14.
  const helper = bestOf(
    moment.roster.filter(
      (hero) => healed(hero) >= 2800 || (hero.assists >= 4 && participation(moment, hero) >= 0.65),
    ),
    (hero) => healed(hero) / 500 + 2 * hero.assists,
  );
  // Steps depend on assists only, so more healing by itself does not bring the hero up again.
  if (!helper || !narrative.consumeMilestone(`stat_sup_${helper.id}_${Math.floor(helper.assists / 4)}`))
    return undefined;
  // Rounded before the comparison below: a hero who got in by assists with 2760 healed reaches
  // 2800 and is praised for healing.
  const healing = toHundreds(healed(helper));
  const { words } = moment.script;
  const facts = {
    hero: moment.nameOf(helper),
    share: percentOf(participation(moment, helper)),
    detail: healing >= 2800 ? words.healed(healing) : words.assists(helper.assists),
  };
  return {
    key: view.keyNow(`ssup_${helper.id}`),
    turns: [
      ['lingxi', 'calm', draw('lens_sup_1', facts, helper.id)],
      ['moyuan', 'calm', draw('lens_sup_2', facts, 6)],
    ],
    fact: damageTakenFact(view, helper),
  };
}

export function buildRace({ moment, style, draw, newKey }: LensView): LensExchange | undefined {
  // Finds the hero with the most finished items on each side. An item weighs as much as 10,000 cs,
  // so cs only breaks ties.
  const [blue, red] = PLAY_TEAMS.map((side) =>
    bestOf(
      moment.roster
        .filter(({ team }) => team === side)
        .map((hero) => ({ hero, ...summarizeCoreBuild(hero) })),
      ({ hero, count }) => 10_000 * count + hero.cs,
    ),
  );
  const most = Math.max(blue?.count ?? 0, red?.count ?? 0);
  if (!blue || !red || most < 1) return undefined;
  // Named after the higher item count, so the next item starts a fresh period and can be mentioned
  // at once.
  const key = newKey(`build_${most}`, 95);
  if (!key) return undefined;
  const { words, remarks } = moment.script;
  const describe = ({ hero, names }: typeof blue, isSecond: boolean) => {
    const [team, who] = [moment.teamName(hero.team), moment.nameOf(hero)];
    const build = { team, hero: who, cs: hero.cs, items: names.slice(0, 2), isSecond };
    return style === 'tactical' ? words.farmAndBuild(build) : words.build(build);
  };
  const facts = { blue: describe(blue, false), red: describe(red, true) };
  return {
    key,
    turns: [
      ['moyuan', 'calm', style === 'tactical' ? remarks.buildsTactical(facts) : draw('lens_build_1', facts)],
      ['lingxi', 'calm', describeDefences(moment)],
    ],
  };
}

function describeDefences(moment: Moment): string {
  const { remarks } = moment.script;
  // Stops at the first hero in roster order who passes either limit, not at the one with the
  // highest value. For the same hero, armor is tested before mr.
  for (const hero of moment.roster) {
    const { armor = 0, mr = 0 } = hero.heroDetail ?? {};
    if (armor >= 115) return remarks.armored({ hero: moment.nameOf(hero), armor: Math.round(armor) });
    if (mr >= 85) return remarks.warded({ hero: moment.nameOf(hero), mr: Math.round(mr) });
  }
  return remarks.noDefences(!moment.missing.includes('dragons'));
}

function damageTakenFact({ moment, draw }: LensView, hero: Hero): LensExchange['fact'] {
  const { id, damageTaken: taken = 0 } = hero;
  if (!moment.knowsTotals || taken < 6500) return undefined;
  // Rounded down, so the sentence does not claim more damage than the hero took. The text is drawn
  // only when the fact is asked for.
  return () => draw('lens_taken_fact', { hero: moment.nameOf(hero), taken: Math.floor(taken) }, id);
}

/** The share of the team's kills in which the hero took part. */
function participation({ hud }: Moment, { team, kills, assists }: Hero): number {
  // Dividing by at least 1 keeps the result finite before the team's first kill.
  return (kills + assists) / Math.max(1, team === 'blue' ? hud.blueKills : hud.redKills);
}

function percentOf(share: number): number {
  // Capped for speech: 3 kills and 4 assists with 6 team kills would give 117 percent.
  return Math.min(100, Math.round(100 * share));
}

function toHundreds(amount: number): number {
  // Gives the nearest hundred: 4549 becomes 4500, and 4550 becomes 4600.
  return Math.round(amount / 100) * 100;
}
