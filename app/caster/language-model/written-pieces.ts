/*
 * Decides when the model is asked for an opening, a recap, banter, an ultimate or an epic fight.
 * Each function tests its own conditions, then hands its event to the desk's writer, which may
 * still refuse it; the boolean tells the caller whether it was accepted. All priorities here are
 * below 4, so the writer applies its shorter age limit of 5.5 seconds.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { castName, hpPercent } from '#app/caster/facts/hero-facts';
import { describeStanding } from '#app/caster/facts/wording';
import type { CasterDispatchOptions } from '#app/caster/language-model/dispatch-options';
import type { Moment } from '#app/caster/moment';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

/* Requests to the language model besides the headlines. In the meantime, the rule-based comments continue. */

const OPENING = { fromSec: 12, untilSec: 80 };
const RECAP_FROM_SEC = 240;
const CAMERA_REACH = 1450;

export function tryWriteOpening(desk: CasterDirector, moment: Moment): boolean {
  const { nowSec, teamNames } = moment;
  if (nowSec < OPENING.fromSec || nowSec > OPENING.untilSec) return false;
  return ask(desk, moment, {
    event: 'draft_open',
    detail: desk.script.briefs.opening(teamNames),
  });
}

export function tryWriteRecap(desk: CasterDirector, moment: Moment): boolean {
  if (moment.nowSec < RECAP_FROM_SEC) return false;
  return ask(desk, moment, {
    event: 'match_recap',
    detail: desk.script.briefs.recap(describeStanding(moment)),
  });
}

/**
 * The camera position serves as the anchor. With priority 1, the writer ties the line to that
 * spot, so it is held to the camera still being near it.
 */
export function tryWriteBanter(desk: CasterDirector, moment: Moment): boolean {
  const detail = desk.state.discourse.pick('llm_angle', desk.script.briefs.angles, moment.nowSec);
  return ask(desk, moment, { event: 'downtime_banter', detail, priority: 1, focusAnchor: moment.camera });
}

export function tryWriteUltimate(desk: CasterDirector, moment: Moment): boolean {
  // Only the newest ultimate is considered, and only within a second of its cast; an older one is
  // never made up for later.
  const cast = moment.hud.recentSkillCasts?.findLast(({ slot }) => slot === ULTIMATE_SLOT);
  const hero = moment.hero(cast?.heroEntityId);
  if (!cast || !hero?.alive || moment.nowSec - cast.timeSec > 1 || !moment.isOnCamera(hero, CAMERA_REACH))
    return false;
  if (desk.state.seenSkillCastIds.has(cast.id)) return false;
  // Marked before asking, so a cast that the writer refuses is not offered again on the next call.
  desk.state.seenSkillCastIds.add(cast.id);
  const { briefs, words } = desk.script;
  // The headline key lets this event wait behind others in the writer, and has the detail sentence
  // said if the model gives nothing usable. The other pieces have no key and are then silent.
  return ask(desk, moment, {
    event: 'skill_clutch',
    detail: briefs.ultimate({ hero: moment.nameOf(hero), skill: castName(cast) ?? words.ultimate }),
    headlineKey: `cast_${cast.id}`,
    priority: 3,
    priorityHeroIds: [hero.id],
    focusAnchor: { x: hero.x, y: hero.y },
  });
}

export function tryWriteEpicFight(desk: CasterDirector, moment: Moment): boolean {
  const epic = moment.hud.units.find(
    ({ isEpic, alive, monsterEngaged }) => isEpic && alive && monsterEngaged,
  );
  if (!epic || hpPercent(epic) > 90 || !moment.isOnCamera(epic, CAMERA_REACH)) return false;
  const { id, x, y } = epic;
  return ask(desk, moment, {
    event: 'epic_fight',
    detail: desk.script.briefs.epicFight({ epicName: epic.name, hpPct: hpPercent(epic) }),
    priority: 3,
    focusAnchor: { x, y },
    // The writer checks this before asking and again when the answer arrives, so words about the
    // fight are discarded if the monster has died meanwhile.
    stillValid: (now) => now.isAlive(id),
  });
}

/**
 * The piece is spread last, so its own zone or priority replaces the defaults. The zone is
 * described at the anchor, or at the camera if there is none.
 */
function ask(
  desk: CasterDirector,
  moment: Moment,
  piece: Pick<CasterDispatchOptions, 'event' | 'detail'> & Partial<CasterDispatchOptions>,
): boolean {
  const zone = moment.describeLiveZoneZh(piece.focusAnchor ?? moment.camera);
  return desk.writer.queueOrDispatchLocal4b(moment, { zone, priority: 2, ...piece });
}
