/*
 * Puts into words what the camera shows: a comparison when there is an opponent, otherwise a line
 * about the subject alone. In a duel the lead speaks first and the partner may add one remark.
 * Missing text travels upwards as undefined and ends as an empty list of turns, which means
 * silence. Building the turns already changes the shared memories, because the lens is recorded
 * and a rivalry remark may be used up, so the scene should be described only when its turns are
 * going to be offered.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import type { Turn } from '#app/caster/desk/exchange';
import type { CasterId } from '#app/caster/desk/personas';
import {
  heroSkillName,
  hpPercent,
  isAboutReady,
  isJungler,
  isOnFire,
  spellCooldownLeft,
  summarizeCoreBuild,
  ultCooldownLeft,
} from '#app/caster/facts/hero-facts';
import { countWaveState } from '#app/caster/facts/wave-state';
import { describeGoldLead, signatureOf } from '#app/caster/facts/wording';
import { jungleSideAt } from '#app/caster/facts/zones';
import { praiseOf } from '#app/caster/match-state';
import type { Hero, Moment } from '#app/caster/moment';
import type { Draw } from '#app/caster/script/bank';
import type { CasterScript } from '#app/caster/script/script';
import { isWithin } from '#core/kernel/geometry';
import { getPlaceInfo } from '#core/map/map-areas';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

export interface Scene {
  desk: CasterDirector;
  moment: Moment;
  subject: Hero;
  zone: string;
  /**
   * Opens the filler material: the phrase for a duel with no other difference, and the tip about a
   * passive.
   */
  cameraJustArrived: boolean;
  lead: CasterId;
  partner: CasterId;
  draw: Draw<CasterScript['sceneLines']>;
}

/**
 * Styles without an entry here share the frame cmp_lane_tr.
 */
const DUEL_FRAMES = { storyteller: 'cmp_lane_st', tactical: 'cmp_lane_tc' } as const;

/** Returns no turns if there is nothing to say about the heroes in the picture. */
export function describeOnCameraScene(scene: Scene, opponent: Hero | undefined): Turn[] {
  const { desk, subject, lead } = scene;
  const text = opponent ? duelLead(scene, opponent) : soloLine(scene);
  // Leaves before recordLens, so a scene with nothing to say does not count as a lens that was
  // used.
  if (!text) return [];
  desk.state.narrative.recordLens(opponent ? 'on_camera_lane' : 'on_camera_solo');
  // Only what is said about a single hero is praise, so only that can be held against the caster.
  const praise = () => {
    desk.state.activePrediction = praiseOf(scene.moment, subject, lead);
  };
  if (!opponent) return [isOnFire(subject) ? [lead, 'hype', text, praise] : [lead, 'calm', text]];
  // The finals style has no second speaker, so it must not use up a shared remark or a warning.
  return [[lead, 'calm', text], ...(desk.isBrief ? [] : duelFollow(scene, opponent))];
}

function duelLead(scene: Scene, opponent: Hero): string | undefined {
  const { desk, moment, subject, zone, draw } = scene;
  // Two phrases at most, in the order compare found them. If health, farm and wave all have
  // something to offer, the wave is dropped.
  const gist = moment.script.words.joined(compare(scene, opponent).slice(0, 2));
  if (!gist) return undefined;
  const { style } = desk;
  const frame = style === 'storyteller' || style === 'tactical' ? DUEL_FRAMES[style] : 'cmp_lane_tr';
  const epithet = moment.script.heroTalk(subject.heroId)?.epithet ?? '';
  return draw(
    frame,
    { zone, gist, epithet, hero: moment.nameOf(subject), other: moment.nameOf(opponent) },
    subject.id,
  );
}

function compare({ moment, subject, cameraJustArrived, draw }: Scene, opponent: Hero): string[] {
  // Puts the hero with the higher value ahead; a tie goes to the subject with a lead of 0. Level
  // and cs belong to the one ahead, hpPct to the one behind. With 40 cs for the subject and 52 for
  // the opponent, hero is the opponent, cs is 52 and lead is 12.
  const rank = (measure: (hero: Hero) => number) => {
    const [ahead, behind] = measure(subject) >= measure(opponent) ? [subject, opponent] : [opponent, subject];
    const { id, level, cs } = ahead;
    const names = { hero: moment.nameOf(ahead), other: moment.nameOf(behind) };
    return { ...names, id, level, cs, lead: measure(ahead) - measure(behind), hpPct: hpPercent(behind) };
  };
  // Ranked separately, since the subject can lead in health while the opponent leads in farm. The
  // names in a phrase must come from its own ranking.
  const [health, level, farm] = [rank(hpPercent), rank((hero) => hero.level), rank((hero) => hero.cs)];
  const phrases: string[] = [];
  // A level lead is mentioned only when the health gap is below 14 points.
  if (health.lead >= 14) phrases.push(draw('cmp_hp', health, health.id));
  else if (level.lead > 0) phrases.push(draw('cmp_lvl', level, level.id));
  // The one ahead needs at least 4 cs, so 4 against 1 is worth a phrase and 3 against 0 is not.
  if (farm.lead >= 3 && farm.cs >= 4) phrases.push(draw('cmp_cs', farm, farm.id + 3));

  const between = { x: (subject.x + opponent.x) / 2, y: (subject.y + opponent.y) / 2 };
  const wave = countWaveState(moment, between, 1300);
  const pusher = wave.nearEnemyTurretTeam;
  // There may be no pushing team, and a pushing team needs minions of its own near the midpoint
  // for the count to make sense.
  if (pusher && wave[pusher] > 0) {
    phrases.push(draw('cmp_wave', { team: moment.teamName(pusher), count: wave[pusher] }, wave[pusher]));
  } else if (phrases.length === 0 && cameraJustArrived && wave.blue + wave.red >= 2) {
    // Last resort for a fresh picture. With no phrase so far the levels must be equal, so the
    // level ranking has the subject as hero and the opponent as other.
    phrases.push(draw('cmp_footsie', level, subject.id));
  }
  return phrases;
}

function duelFollow(scene: Scene, opponent: Hero): Turn[] {
  const { moment, subject, partner } = scene;
  // Looks for a jungler of either team who is close but not yet there: within 2500 of the subject
  // and outside 950. The inner limit also rules out the subject.
  const jungler = moment
    .heroesNear(subject, 2500)
    .find((hero) => hero !== opponent && isJungler(hero) && !isWithin(hero, subject, 950));
  const follow = followText(scene, opponent, jungler);
  // The remark fills the text and, if present, the callback of the turn.
  return follow ? [[partner, jungler ? 'tension' : 'calm', ...follow]] : [];
}

/** A text and what is recorded once it has been said. */
type Remark = [text: string, whenSaid?: () => void];

/**
 * Gives the first remark that fits, from the rarest to the most general: rivalry, approaching
 * jungler, ultimate, flash, score, passive. The order also protects the rivalry line, which is
 * consumed by asking and therefore returned at once.
 */
function followText(scene: Scene, opponent: Hero, jungler: Hero | undefined): Remark | undefined {
  const { desk, moment, subject, zone, partner, draw } = scene;
  const { discourse, narrative } = desk.state;
  const { remarks, words, heroTalk } = moment.script;
  const [hero, other] = [moment.nameOf(subject), moment.nameOf(opponent)];
  const pairLine = discourse.consumePairFlavor(subject.heroId, opponent.heroId);
  if (pairLine) return [remarks.grudge(pairLine)];
  if (jungler) return [draw('cmp_f_jg', { hero: moment.nameOf(jungler), zone }, jungler.id)];

  // An unknown cooldown becomes 0 and fails the minimum of 18 seconds, so no window is announced
  // on a guess. Seconds are rounded up when spoken: 18.2 is told as 19.
  const ultSec = ultCooldownLeft(opponent) ?? 0;
  if (isAboutReady(ultCooldownLeft(subject)) && ultSec >= 18) {
    const [own, theirs] = [subject, opponent].map(
      ({ heroId }) => heroSkillName(heroId, ULTIMATE_SLOT) ?? words.ultimate,
    ) as [string, string];
    return [remarks.ultimateWindow({ hero, own, other, theirs, seconds: Math.ceil(ultSec) })];
  }
  const flashSec = spellCooldownLeft(opponent, 's_flash') ?? 0;
  if (flashSec >= 25 && isAboutReady(spellCooldownLeft(subject, 's_flash') ?? 0)) {
    const { id: heroId, deaths } = opponent;
    // Deaths and time are fixed when the remark is built, while the callout itself is set later,
    // once the line has been said.
    const warned = { heroId, heroName: other, deaths, madeAtSec: moment.nowSec };
    return [
      remarks.flashDown({ other, seconds: Math.ceil(flashSec) }),
      () => narrative.setCallout({ ...warned, topic: 'no_flash', casterId: partner }),
    ];
  }
  const { blueKills, redKills } = moment.hud;
  if ((moment.goldGap ?? 0) >= 900 && blueKills + redKills >= 2) {
    const score = words.score(blueKills, redKills);
    return [draw('cmp_f_mac', { zone, score, goldPhrase: describeGoldLead(moment).phrase })];
  }
  // Holds false, undefined or the hero's entry, so the single test below covers both an old
  // picture and a hero without notes.
  const known = scene.cameraJustArrived && heroTalk(subject.heroId);
  if (!known) return undefined;
  return [remarks.passiveTip({ other, hero, passive: known.passive, counterplay: known.counterplay })];
}

/**
 * A chain of cases in which the first match speaks: low health, a hot streak, minions nearby, then
 * the place. A lane hero with nothing around him ends in undefined.
 */
function soloLine({ desk, moment, subject, zone, draw }: Scene): string | undefined {
  const { id, team, level, cs, kills, deaths } = subject;
  const { words, remarks, heroTalk } = moment.script;
  const known = heroTalk(subject.heroId);
  const facts = {
    zone,
    level,
    cs,
    hero: moment.nameOf(subject),
    hpPct: hpPercent(subject),
    kit: known?.kitFlavor,
  };
  if (facts.hpPct <= 45) return draw('solo_low', facts, id);
  if (isOnFire(subject)) {
    const cue = signatureOf(subject, moment, desk.state.recentTranscript);
    const [item] = summarizeCoreBuild(subject).names;
    return draw('solo_hot', { ...facts, kills, deaths, cue, item, team: moment.teamName(team) }, id);
  }
  const { blue, red } = countWaveState(moment, subject, 1250);
  // Turns the colours into sides as the subject sees them. For a red hero, 4 blue and 1 red
  // minions mean 1 own and 4 hostile.
  const [own, hostile] = team === 'blue' ? [blue, red] : [red, blue];
  // Asked before the own wave, so 2 hostile minions next to 3 friendly ones are told as clearing,
  // not pushing.
  if (hostile >= 2) {
    return desk.style === 'storyteller'
      ? remarks.waveStory({ ...facts, epithet: known?.epithet ?? '', count: hostile })
      : draw('solo_clr', { ...facts, count: hostile }, id);
  }
  if (own >= 3) return draw('solo_psh', { ...facts, count: own }, id);
  const jungle = jungleSideAt(moment.map, subject);
  // Neutral ground gets a line only in the river, which is recognised by the zone's name;
  // elsewhere the scene stays silent.
  if (jungle === 'neutral') {
    return zone.includes('河道')
      ? draw('solo_riv', { ...facts, kit: facts.kit ?? words.wholeKit }, id)
      : undefined;
  }
  if (jungle !== team) return draw('solo_jg_inv', facts, id);
  const { buffZone } = getPlaceInfo(moment.map, subject);
  // From here on the subject stands in his own team's jungle. A hero who is not a jungler is worth
  // a line there only at a buff.
  if (!buffZone && !isJungler(subject)) return undefined;
  return draw('solo_jg', { ...facts, route: words.jungleRoute[buffZone ?? 'none'] }, id);
}
