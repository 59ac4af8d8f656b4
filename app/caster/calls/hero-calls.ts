import { cueAt, whileAlive, whileShown } from '#app/caster/calls/cues';
import { lookaheadEventKey } from '#app/caster/calls/headline-keys';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { talk } from '#app/caster/desk/exchange';
import { heroSkillName, hpPercent } from '#app/caster/facts/hero-facts';
import { describeItemSpikeZh } from '#app/caster/facts/wording';
import type { Hero, Moment } from '#app/caster/moment';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

const ESCAPE = { fromSec: 4.5, untilSec: 11.5, clearOfEnemies: 1450, recoveredPct: 12, cameraReach: 1650 };
const LEVEL_LEAD = { levels: [2, 6], cameraReach: 1250, rivalReach: 2000 };
const ITEM_NEWS_SEC = 25;
const MICRO = { freshSec: 2, cameraReach: 1450 };

export function tryCallNarrowEscape(desk: CasterDirector, moment: Moment): boolean {
  const { telemetry, discourse } = desk.state;
  const { heroLines, captions } = desk.script;
  const { nowSec } = moment;
  for (const [id, { enteredAtSec, minHpPct: hpPct, attackerName: victim, zone }] of telemetry.lowHpDanger) {
    const unit = moment.inSight.find((hero) => hero.id === id);
    if (!unit || nowSec - enteredAtSec < ESCAPE.fromSec || nowSec - enteredAtSec > ESCAPE.untilSec) continue;
    const isClear = moment.enemiesNear(unit.team, unit, ESCAPE.clearOfEnemies).length === 0;
    if (!isClear && unit.channelKind !== 'recall' && hpPercent(unit) < hpPct + ESCAPE.recoveredPct) continue;
    telemetry.lowHpDanger.delete(id);
    if (!moment.isOnCamera(unit, ESCAPE.cameraReach) || isEscapeTold(desk, id)) continue;

    const hero = moment.nameOf(unit);
    const context = { hero, zone, hpPct, victim };
    const both = {
      ...whileAlive(unit),
      emotion: 'hype',
      priority: 3,
      cameraCue: cueAt(unit, id, { caption: captions.escape({ zone, hero }) }),
    } as const;
    const suffix = `${id}_${Math.round(nowSec)}`;
    const bank = desk.isBrief ? 'escapeBrief' : 'narrowEscapeLead';
    const lead = discourse.pickLine<typeof context>(bank, heroLines[bank], context, nowSec);
    const follow = discourse.pickLine('esc_female', heroLines.narrowEscapeFemale, context, nowSec);
    desk.queue.enqueueSequence([
      { ...both, key: `esc_1_${suffix}`, casterId: 'xuanxiao', text: lead, maxAgeMs: 9000 },
      { ...both, key: `esc_2_${suffix}`, casterId: 'lingxi', text: follow, maxAgeMs: 12_000 },
    ]);
    return true;
  }
  return false;
}

/** A planned line may have told it already. */
function isEscapeTold({ state: { foresight, headlines } }: CasterDirector, heroId: number): boolean {
  return foresight.events.some(
    (event) =>
      event.kind === 'clutch_escape' && event.actorId === heroId && headlines.has(lookaheadEventKey(event)),
  );
}

export function tryCallLaneLevelSpike(desk: CasterDirector, moment: Moment): boolean {
  const { heroLastLevel } = desk.state.telemetry;
  for (const hero of moment.inSight) {
    const { id, level } = hero;
    const hasRisen = level > (heroLastLevel.get(id) ?? level);
    heroLastLevel.set(id, level);
    if (!hasRisen || !LEVEL_LEAD.levels.includes(level) || !moment.isOnCamera(hero, LEVEL_LEAD.cameraReach))
      continue;
    const [rival] = moment.enemiesNear(hero.team, hero, LEVEL_LEAD.rivalReach);
    if (!rival || rival.level >= level) continue;
    desk.queue.enqueueSequence([levelLeadLine(desk, moment, [hero, rival])]);
    return true;
  }
  return false;
}

/** An expensive item makes a hero much stronger, so it is announced wherever the hero is. */
export function tryCallItemSpike(desk: CasterDirector, moment: Moment): boolean {
  const { liveStory, narrative, discourse } = desk.state;
  const spike = liveStory.recentItemSpikes.findLast(
    ({ matchSec, heroId, numericId }) =>
      moment.nowSec - matchSec <= ITEM_NEWS_SEC && narrative.consumeMilestone(`item_${heroId}_${numericId}`),
  );
  if (!spike) return false;
  const { heroId, heroName: hero, itemName, numericId } = spike;
  const context = { hero, itemName, gain: describeItemSpikeZh(desk.script, numericId) };
  const text = discourse.pickLine(
    'item_spike',
    desk.script.heroLines.itemSpike,
    context,
    moment.nowSec + heroId,
  );
  return talk(desk, [['moyuan', 'calm', text]], {
    keyOf: () => `item_${heroId}_${numericId}`,
    priority: 1,
    maxAgeMs: 9000,
  });
}

/**
 * Comments on skilful play in the picture, such as a dive with swapped turret aggro, a long chain of crowd
 * control or a parry.
 */
export function tryCallMicroEvent(desk: CasterDirector, moment: Moment): boolean {
  const { seenMicroEventIds, discourse } = desk.state;
  for (const { id, kind, timeSec, heroEntityId, otherHeroEntityId, detailNum } of moment.hud
    .recentMicroEvents ?? []) {
    if (seenMicroEventIds.has(id) || moment.nowSec - timeSec > MICRO.freshSec) continue;
    seenMicroEventIds.add(id);
    const hero = moment.hero(heroEntityId);
    if (!hero?.alive || !moment.isOnCamera(hero, MICRO.cameraReach)) continue;
    const other = moment.hero(otherHeroEntityId);
    const context = {
      hero: moment.nameOf(hero),
      other: other && moment.nameOf(other),
      seconds: detailNum && Math.floor(detailNum),
    };
    const text = discourse.pickLine(kind, desk.script.heroLines[kind], context, id);
    desk.queue.enqueueSequence([
      {
        ...whileAlive(hero),
        key: `micro_${id}`,
        casterId: 'lingxi',
        emotion: 'hype',
        text,
        priority: 2,
        maxAgeMs: 5000,
      },
    ]);
    return true;
  }
  return false;
}

function levelLeadLine(desk: CasterDirector, moment: Moment, [unit, rival]: [Hero, Hero]): CasterLineDraft {
  const { id, level, heroId } = unit;
  const [hero, victim] = [moment.nameOf(unit), moment.nameOf(rival)];
  const { words, heroTalk, heroLines } = desk.script;
  const [skill, gist] = [heroSkillName(heroId, ULTIMATE_SLOT), heroTalk(heroId)?.levelSix ?? ''];
  const detail = level === 2 ? words.levelTwo : words.levelSix({ skill, gist });
  const context = { zone: moment.zoneNameAt(unit), hero, victim, detail, level };
  const bank = desk.isBrief ? 'levelBrief' : 'levelSpikeFemale';
  return {
    ...whileShown(unit, 1500),
    key: `lvl_${id}:${level}`,
    casterId: 'lingxi',
    emotion: level === 6 ? 'tension' : 'calm',
    text: desk.state.discourse.pickLine<typeof context>(bank, heroLines[bank], context, moment.nowSec + id),
    priority: 2,
    maxAgeMs: 10_000,
    cameraCue: cueAt(unit, id, { priority: 1 }),
  };
}
