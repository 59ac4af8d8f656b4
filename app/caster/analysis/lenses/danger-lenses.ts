/*
 * Spots heroes who are exposed or have lost a means of escape, and turns each case into a short
 * exchange. A lens filters the snapshot down to one hero, gathers the facts for the wording, and
 * returns the turns, often with a callout that the casters can refer back to. Lenses that limit
 * repeats ask for their key or milestone only after the situation has been confirmed, because
 * asking uses it up. The two lenses about ultimates and flash share one sentence for the finals
 * style.
 */
import { answerOf, debate, type LensExchange, type LensView } from '#app/caster/analysis/lenses/lens';
import {
  heroSkillName,
  isAboutReady,
  spellCooldownLeft,
  ultCooldownLeft,
} from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { laneOfPoint } from '#app/caster/facts/zones';
import type { Hero, Moment } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import { PLAY_TEAMS } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

/* Lenses that look for heroes about to be caught, and for what they have left to escape with. */

export function turretDive({ moment, draw, keyNow }: LensView): LensExchange | undefined {
  for (const turret of moment.hud.units) {
    if (turret.kind !== 'turret' || !turret.alive || !turret.turretTargetId) continue;
    const attackers = moment.enemiesNear(turret.team, turret, 1350);
    // The turret's target must be one of the enemy heroes close by. A turret that is shooting at a
    // minion finds no match here and is passed over.
    const diver = attackers.find(({ id }) => id === turret.turretTargetId);
    const [defender] = moment.heroesNear(turret, 1300, turret.team);
    const shots = Math.max(1, turret.turretHeat ?? 1);
    // Someone must be there to be dived on. A lone diver counts only from the second shot, while
    // two attackers count from the first.
    if (!diver || !defender || (attackers.length < 2 && shots < 2)) continue;
    const [zone, victim] = [moment.zoneNameAt(turret), moment.nameOf(defender)];
    // The sides are seen from the diver, so enemyTeam is the team that owns the turret, and the
    // second line is about its defender.
    const { team, enemyTeam } = moment.sidesOf(diver.team);
    const facts = { zone, shots, team, victim, hero: moment.nameOf(diver), count: attackers.length };
    return {
      key: keyNow(`dive_${turret.id}`),
      turns: [
        ['xuanxiao', 'hype', draw('lens_dive_1', facts, diver.id)],
        ['lingxi', 'tension', draw('lens_dive_2', { team: enemyTeam, hero: victim }, 7)],
      ],
      callout: { topic: 'dive_alert', hero: defender, zone, casterId: 'xuanxiao' },
    };
  }
  return undefined;
}

export function teleportGap(view: LensView): LensExchange | undefined {
  const { moment, inPlay, style } = view;
  // May be undefined, which the comparisons below turn into 0, so a hero without a known cooldown
  // is never named as the one who has to wait.
  const leftSec = (hero: Hero) => spellCooldownLeft(hero, 's_tp');
  const ready = inPlay.find(
    (hero) => isAboutReady(leftSec(hero)) && /top|bot/.test(laneOfPoint(moment.map, hero)),
  );
  // The opponent must still wait 35 seconds or more, so that the gap outlasts the talk about it.
  const waiting =
    ready && moment.inSight.find((hero) => hero.team !== ready.team && (leftSec(hero) ?? 0) >= 35);
  if (!ready || !waiting) return undefined;
  const [hero, other, zone] = [moment.nameOf(ready), moment.nameOf(waiting), moment.zoneNameAt(ready)];
  const seconds = Math.round(leftSec(waiting) ?? 0);
  const { remarks } = moment.script;
  const [leadTeam, trailTeam] = [moment.teamName(ready.team), moment.teamName(waiting.team)];
  return {
    key: view.keyNow(`tp_cd_${ready.id}`),
    turns: [
      style === 'tactical'
        ? ['moyuan', 'tension', remarks.teleportGapTactical({ hero, zone, other, seconds })]
        : ['lingxi', 'tension', remarks.teleportGap({ hero, zone, other, seconds })],
      answerOf(debate(view, 'tp_flank_split', { leadTeam, trailTeam, zone, hero })),
    ],
    callout: { topic: 'no_tp', hero: waiting, casterId: 'lingxi' },
  };
}

export function bushAmbush({ moment, inPlay, style, draw, newKey }: LensView): LensExchange | undefined {
  const view = moment.hud.fogViewMode;
  const { remarks, words } = moment.script;
  // When the view is that of one team, only its own heroes in a bush count. Otherwise the casters
  // would give away an ambush that the picture hides.
  const hidden = inPlay.filter(({ inBush, team }) => inBush && (view === 'all' || view === team));
  for (const lurker of hidden) {
    // Prey has to be inside a ring around the lurker: an enemy at 900 qualifies, one at 300 is
    // already too close, and one at 2000 is out of reach.
    const prey = moment.enemiesNear(lurker.team, lurker, 1700).find((enemy) => !isWithin(enemy, lurker, 380));
    // A key exists only if there is prey, so the check below covers both. If this lurker was
    // mentioned in the last period, the next one gets a chance.
    const key = prey && newKey(`bush_${lurker.id}`, 25);
    if (!key) continue;
    // The lurker is in the list too and at distance zero from itself, so the count is at least 1.
    const count = hidden.filter((hero) => hero.team === lurker.team && isWithin(hero, lurker, 550)).length;
    const party = words.party({ hero: moment.nameOf(lurker), count });
    const [zone, victim] = [moment.zoneNameAt(lurker), moment.nameOf(prey)];
    // An unknown cooldown becomes 0 and leads to the general second line. With 20.4 seconds left,
    // the specific line is used and says 21.
    const flashSec = spellCooldownLeft(prey, 's_flash') ?? 0;
    const lead =
      style === 'storyteller'
        ? remarks.bushStory({ zone, party, victim })
        : draw('lens_bush_1', { zone, party, victim }, lurker.id);
    const follow =
      flashSec >= 20
        ? remarks.bushNoFlash({ victim, seconds: Math.ceil(flashSec) })
        : draw('lens_bush_2', { victim }, prey.id);
    return {
      key,
      turns: [
        ['xuanxiao', 'tension', lead],
        ['lingxi', 'tension', follow],
      ],
      callout: { topic: 'bush', hero: prey, zone, casterId: 'xuanxiao' },
    };
  }
  return undefined;
}

export function ultimateGap({ moment, style, draw, newKey }: LensView): LensExchange | undefined {
  // Heroes in the fog would be counted as having none.
  if (moment.hud.fogViewMode !== 'all') return undefined;
  // Sorted by the number of ready ultimates, so the first list belongs to the team with the
  // advantage.
  const [strong = [], weak = []] = PLAY_TEAMS.map((side) =>
    moment.inSight.filter((hero) => hero.team === side && isAboutReady(ultCooldownLeft(hero))),
  ).sort((a, b) => b.length - a.length);
  // Four against two is enough. Three against two is too close, and two against none is too few to
  // decide a fight.
  const isWide = strong.length >= 3 && strong.length - weak.length >= 2;
  const key = isWide && newKey('ultwin', 45);
  if (!key) return undefined;
  const { remarks, words } = moment.script;
  // Names two heroes at most. An empty array makes flatMap drop a hero whose ultimate has no known
  // name, so the list may end up empty.
  const names = strong.slice(0, 2).flatMap((hero) => {
    const skill = heroSkillName(hero.heroId, ULTIMATE_SLOT);
    return skill ? words.ownSkill({ hero: moment.nameOf(hero), skill }) : [];
  });
  const facts = {
    ...moment.sidesOf(strong[0]!.team),
    count: strong.length,
    enemyCount: weak.length,
    named: names.length > 0 ? words.allReady(words.listed(names)) : undefined,
  };
  const lead = style === 'tactical' ? remarks.ultimatesTactical(facts) : draw('lens_ult_1', facts);
  // Searches the finished line for names, so that the fact is about a hero the audience has just
  // heard of. If none of those named is waiting for flash, there is no fact.
  const flashless = moment.roster.find(
    (hero) => lead.includes(moment.nameOf(hero)) && (spellCooldownLeft(hero, 's_flash') ?? 0) > 0,
  );
  return {
    key,
    turns: [
      ['lingxi', 'tension', lead],
      ['moyuan', 'calm', draw('lens_ult_2', facts, 3)],
    ],
    fact: flashless && (() => flashFact(moment, flashless, draw)),
  };
}

export function missingFlash({ moment, draw, newKey, keyNow }: LensView): LensExchange | undefined {
  const leftSec = (hero: Hero) => spellCooldownLeft(hero, 's_flash') ?? 0;
  // Prefers the hero whose death would cost most: 3 kills and 150 cs score 6 + 5 = 11, ahead of 4
  // kills and 60 cs with 8 + 2 = 10.
  const target = bestOf(
    moment.inSight.filter((hero) => leftSec(hero) >= 35),
    ({ kills, cs }) => 2 * kills + cs / 30,
  );
  // Used only as a gate of 70 seconds per hero. The lines themselves get a key with the time.
  if (!target || !newKey(`noflash_${target.id}`, 70)) return undefined;
  const facts = {
    ...moment.sidesOf(target.team),
    hero: moment.nameOf(target),
    seconds: Math.ceil(leftSec(target)),
  };
  return {
    key: keyNow(`nf_${target.id}`),
    turns: [
      ['lingxi', 'calm', draw('lens_nf_1', facts, target.id)],
      ['moyuan', 'calm', draw('lens_nf_2', facts, target.id + 5)],
    ],
    fact: () => flashFact(moment, target, draw),
    callout: { topic: 'no_flash', hero: target, casterId: 'lingxi' },
  };
}

/**
 * Reads the cooldown from the snapshot that the lens looked at, so the seconds agree with the
 * lines even if the sentence is built later.
 */
function flashFact(moment: Moment, hero: Hero, draw: LensView['draw']): string {
  const seconds = Math.ceil(spellCooldownLeft(hero, 's_flash') ?? 0);
  return draw('lens_nf_fact', { ...moment.sidesOf(hero.team), hero: moment.nameOf(hero), seconds }, hero.id);
}

export function bountyStakes({ moment, draw, narrative, keyNow }: LensView): LensExchange | undefined {
  const rich = bestOf(
    moment.inSight.filter(({ kills, deaths }) => kills >= 4 && deaths <= 1),
    ({ kills }) => kills,
  );
  // Halving the kills gives a new milestone at every second kill: 4 and 5 share the number 2, and
  // 6 moves on to 3.
  if (!rich || !narrative.consumeMilestone(`bounty_${rich.id}_${Math.floor(rich.kills / 2)}`))
    return undefined;
  const facts = {
    ...moment.sidesOf(rich.team),
    hero: moment.nameOf(rich),
    kills: rich.kills,
    deaths: rich.deaths,
  };
  return {
    key: keyNow(`bty_${rich.id}`),
    turns: [
      ['xuanxiao', 'hype', draw('lens_bty_1', facts, rich.id)],
      ['moyuan', 'calm', draw('lens_bty_2', facts, 5)],
    ],
    callout: { topic: 'bounty', hero: rich, casterId: 'xuanxiao' },
  };
}
