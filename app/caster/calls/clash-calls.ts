/*
 * Calls out two kinds of danger near the camera: a hero who is outnumbered, and a hero who has
 * just lost a lot of health to an enemy. Both functions look for one victim, build the drafts,
 * queue them and return true, or return false without queueing. Texts are made at once but may
 * wait in the queue, so the drafts carry conditions that drop them when the picture has changed.
 * The discourse memory keeps the same trap, head count or rivalry from being told again too soon.
 */
import { cueAt, whileAlive, whileShown } from '#app/caster/calls/cues';
import { findRecentSkillByHero } from '#app/caster/calls/skill-calls';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { hpPercent, isJungler, isSpellReady } from '#app/caster/facts/hero-facts';
import type { Hero, Moment } from '#app/caster/moment';

/**
 * Enemies are counted slightly farther out than allies: at a distance of 1600 an enemy counts and
 * an ally does not.
 */
const GANK = {
  enemyReach: 1650,
  allyReach: 1550,
  nearestReach: 1250,
  cameraReach: 1650,
  caughtHpPct: 45,
  /** On a lane of two against two, somebody is always alone for a moment. */
  samePlaceSec: 90,
};
/** A fight and the trap before it are told by the same numbers. They are said once. */
export const HEAD_COUNT = { topic: 'head_count', everySec: 12 };
/**
 * Distances around the camera and the victim, and the losses of health, in percentage points, that
 * make a burst.
 */
const BURST = { cameraReach: 1450, attackerReach: 1250, drop: 20, lowDrop: 10, lowHpPct: 38 };

export function tryCallLiveGankAmbush(desk: CasterDirector, moment: Moment): boolean {
  const { discourse } = desk.state;
  const { heroLines, words, captions } = moment.script;
  // Asked before the search, because every line made here contains a head count.
  if (!discourse.canEmitTopic(HEAD_COUNT.topic, moment.nowSec, HEAD_COUNT.everySec)) return false;
  for (const prey of moment.heroesNear(moment.camera, GANK.cameraReach)) {
    const enemies = moment.enemiesNear(prey.team, prey, GANK.enemyReach);
    const ownSide = moment.heroesNear(prey, GANK.allyReach, prey.team);
    // Superior numbers alone are not enough; one enemy must be within 1250, or the trap is still
    // too far away to announce.
    const [nearest] = moment.enemiesNear(prey.team, prey, GANK.nearestReach);
    if (!nearest || enemies.length <= ownSide.length) continue;
    const zone = moment.zoneNameAt(prey);
    const topic = `gank:${zone}`;
    // Moves on to the next hero instead of giving up, so a zone called within the last 90 seconds
    // does not hide a trap elsewhere in the picture.
    if (zone.includes('高地') || !discourse.canEmitTopic(topic, moment.nowSec, GANK.samePlaceSec)) continue;

    const victim = moment.nameOf(prey);
    const hasFlash = isSpellReady(prey, 's_flash');
    const matchUp = `${enemies.length}v${ownSide.length}`;
    // The jungler is named as the one who springs the trap, even if another enemy stands closer.
    const hero = moment.nameOf(enemies.find(isJungler) ?? nearest);
    const context = {
      zone,
      matchUp,
      hero,
      victim,
      escape: discourse.pick(`gank_flash_${hasFlash}`, words.escapes[flashStateOf(prey)], moment.nowSec),
    };
    // Below 45 percent the hero counts as caught; at exactly 45 the ordinary lead is used.
    const bank = hpPercent(prey) < GANK.caughtHpPct ? 'gankCaught' : 'gankLead';
    const seed = moment.nowSec + prey.id;
    // Marked only for the trap that is really queued, so heroes who were passed over leave their
    // zones open.
    discourse.markTopic(HEAD_COUNT.topic, moment.nowSec);
    discourse.markTopic(topic, moment.nowSec);
    desk.queue.enqueueSequence([
      {
        ...whileAlive(prey),
        ...whileShown(prey, 1750),
        casterId: 'xuanxiao',
        emotion: 'tension',
        key: `gank_${prey.id}_${Math.floor(moment.nowSec / 12)}`,
        text: discourse.pickLine<typeof context>(bank, heroLines[bank], context, seed),
        priority: 3,
        maxAgeMs: 9000,
        cameraCue: cueAt(prey, prey.id, { caption: captions.outnumbered({ zone, matchUp }) }),
      },
    ]);
    return true;
  }
  return false;
}

export function tryCallLiveBurstTrade(desk: CasterDirector, moment: Moment): boolean {
  const { telemetry } = desk.state;
  const changeOf = (hero: Hero) => telemetry.getHeroDelta(hero, moment.nowSec);
  // A weak hero needs a smaller loss. A drop of 12 that leaves 30 percent is a burst, the same
  // drop leaving 60 percent is not.
  const isBurst = (hero: Hero) =>
    changeOf(hero).hpDropPct >= (hpPercent(hero) <= BURST.lowHpPct ? BURST.lowDrop : BURST.drop);
  // The bonus of 14 favours a hero close to death: a drop of 12 at 30 percent scores 26 and beats
  // a drop of 24 at 60 percent.
  const scoreOf = (hero: Hero) => changeOf(hero).hpDropPct + (hpPercent(hero) <= 35 ? 14 : 0);
  const [victim] = moment
    .heroesNear(moment.camera, BURST.cameraReach)
    .filter(isBurst)
    .sort((a, b) => scoreOf(b) - scoreOf(a));
  if (!victim) return false;
  // Chosen by damage recently dealt, not by distance to the victim.
  const [attacker] = moment
    .enemiesNear(victim.team, victim, BURST.attackerReach)
    .sort((a, b) => changeOf(b).dmgDelta - changeOf(a).dmgDelta);
  // A bystander gets no credit for what a turret or a monster did.
  if (!attacker || changeOf(attacker).dmgDelta <= 0) return false;
  desk.queue.enqueueSequence(tradeLines(desk, moment, [attacker, victim]));
  return true;
}

/**
 * Builds the lead line and, if it is worth it, an answer. It may use up the rivalry line of the
 * pair, so call it only for a trade that will be queued.
 */
function tradeLines(
  desk: CasterDirector,
  moment: Moment,
  [attacker, target]: [Hero, Hero],
): CasterLineDraft[] {
  const { discourse } = desk.state;
  const { heroLines, words, remarks, captions } = moment.script;
  const [hero, victim] = [moment.nameOf(attacker), moment.nameOf(target)];
  // The spoken figures do not go below 5, so a hero at 1 percent is told as having 5.
  const [atkHpPct, hpPct] = [Math.max(5, hpPercent(attacker)), Math.max(5, hpPercent(target))];
  const zone = moment.zoneNameAt(target);
  const flashState = flashStateOf(target);
  const detail = words.hurtWithFlash[flashState];
  const context = {
    zone,
    hero,
    victim,
    hpPct,
    atkHpPct,
    detail,
    skill: findRecentSkillByHero(moment, attacker.id, 3.5),
  };
  const seed = moment.nowSec + target.id;
  const bank = desk.isBrief ? 'trade' : 'burstTradeLead';
  // Names the victim and a stretch of 8 seconds. Calls at 801 and 805 s both give 100, so a second
  // call about the same trade repeats the key.
  const suffix = `${target.id}_${Math.floor(moment.nowSec / 8)}`;
  const between = { x: (attacker.x + target.x) / 2, y: (attacker.y + target.y) / 2 };
  const both = {
    ...whileAlive(target),
    priority: 3,
    cameraCue: cueAt(between, target.id, { caption: captions.trade({ zone, hero, victim }) }),
  };
  const lead: CasterLineDraft = {
    ...both,
    key: `chunk_${suffix}`,
    casterId: 'xuanxiao',
    emotion: hpPct <= 32 ? 'hype' : 'tension',
    text: discourse.pickLine<typeof context>(bank, heroLines[bank], context, seed),
    maxAgeMs: 8500,
  };
  if (desk.isBrief) return [lead];
  // Asked after the brief style has left, so that a single-line call does not spend a remark it
  // cannot use.
  const pairLine = discourse.consumePairFlavor(attacker.heroId, target.heroId);
  // Without a rivalry, the answer needs a victim at 46 percent or less.
  if (!pairLine && hpPct > 46) return [lead];
  const text = pairLine
    ? remarks.rivalTrade({ ...context, pairLine })
    : discourse.pickLine('burst_female', heroLines.burstTradeFemale, context, seed);
  // The context of the answer mentions the victim's flash, so it is dropped once that state
  // differs from the one at the time of writing. A hero who can no longer be found fails as well.
  const stillValid = (now: Moment) => {
    const unit = now.hero(target.id);
    return unit?.alive === true && flashStateOf(unit) === flashState;
  };
  return [
    lead,
    {
      ...both,
      key: `chunk_f_${suffix}`,
      casterId: 'lingxi',
      emotion: 'hype',
      text,
      maxAgeMs: 10_500,
      stillValid,
    },
  ];
}

function flashStateOf(hero: Hero): 'ready' | 'down' | 'unknown' {
  const isReady = isSpellReady(hero, 's_flash');
  // Null must be caught first; the test below would take it for a spent flash.
  if (isReady === null) return 'unknown';
  return isReady ? 'ready' : 'down';
}
