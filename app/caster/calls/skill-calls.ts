/*
 * Turns recent skill casts from the HUD into lines for the casters. The two exported try functions
 * share one loop: it takes each fresh cast of a living hero, builds a scene around it and offers
 * that scene to a list of small calls, in order, until one returns a draft. The draft goes to the
 * desk's queue, and the cast's id goes into a set in the desk's state, so a cast gets at most one
 * line whichever function finds it. A cast that every call declines stays unmarked and is offered
 * again until it is too old. A separate lookup names a hero's latest harmful cast from the same
 * list.
 */
import { cueAt, whileShown } from '#app/caster/calls/cues';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import type { CasterStyle } from '#app/caster/desk/caster-styles';
import { castName, hpPercent } from '#app/caster/facts/hero-facts';
import { SIDE_NAMES } from '#app/caster/facts/zones';
import type { Hero, Moment } from '#app/caster/moment';
import { getHeroCommentaryKit, getSkillCommentary } from '#catalog/heroes/hero-commentary';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { isWithin } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { RecentSkillCast } from '#shared/view/spectate-records';

/** A cast with the heroes and the place it concerns. */
interface CastScene {
  desk: CasterDirector;
  moment: Moment;
  cast: RecentSkillCast;
  caster: Hero;
  /**
   * The cast's core position, or the caster's own where the cast has none.
   */
  place: Vec2;
  isShown: boolean;
  /**
   * The first enemy of the caster found within 1350 of the place. Several calls decline without
   * one.
   */
  enemy: Hero | undefined;
  /**
   * The victim is an empty string when there is no enemy, so wording that needs a victim must
   * check the enemy first.
   */
  words: { hero: string; zone: string; victim: string };
}

/**
 * A call returns undefined to decline, which passes the scene on to the next call in the list.
 */
type CastCall = (scene: CastScene) => CasterLineDraft | undefined;

const CAST = { freshSec: 2, cameraReach: 1350, enemyReach: 1350 };
/**
 * The longest gap in match seconds between the two casts of a combo.
 */
const COMBO_SEC = 2.4;
const SMITE = { reach: 1050, hpPct: 35 };
const BASIC_SKILL = { enemyReach: 1250, everySec: 70 };
const GENTLE_ROLES: ReadonlySet<string> = new Set(['cc', 'poke', 'shield', 'heal', 'stealth']);
/**
 * Defaults for key casts. Spread it first in a draft, because properties written after it replace
 * these values.
 */
const SHOUT = { casterId: 'xuanxiao', emotion: 'hype', priority: 3, maxAgeMs: 9000 } as const;

/** Comments on summoner spells, combos and ultimates. */
export function tryCallKeyCast(desk: CasterDirector, moment: Moment): boolean {
  // The order decides which call wins a cast. The combo stands before the ultimate, so an ultimate
  // that completes a combo gets the combo's line.
  return tryCallRealSkillCast(desk, moment, [teleport, smite, combo, ultimate, flash, ignite]);
}

export function tryCallBasicSkill(desk: CasterDirector, moment: Moment): boolean {
  return tryCallRealSkillCast(desk, moment, [basicSkill]);
}

/** The name of the hero's latest cast that can have hurt another hero. */
export function findRecentSkillByHero(
  { hud, nowSec }: Moment,
  heroId: number,
  withinSec: number,
): string | undefined {
  // Only the latest harmful cast is tested for age. With 5 s allowed at 100 s, a cast at 96 s
  // yields its name and one at 94 s yields undefined.
  const cast = hud.recentSkillCasts?.findLast((other) => other.heroEntityId === heroId && canHurt(other));
  return cast && nowSec - cast.timeSec <= withinSec ? castName(cast) : undefined;
}

function canHurt({ spellId, heroId = '', slot }: RecentSkillCast): boolean {
  // Of the summoner spells, ignite alone counts as harm.
  if (spellId) return spellId === 's_ignite';
  // An unknown hero or slot gives no skill, and the cast then counts as harmful.
  const skill = HERO_DATA_TABLE.get(heroId)?.skills[SKILL_KEYS[slot]!];
  // Some skills shield their caster and hurt an enemy. A sanctuary only protects, whatever its damage.
  return !skill || (skill.damage > 0 && skill.behavior !== 'sanctuary');
}

function tryCallRealSkillCast(desk: CasterDirector, moment: Moment, calls: readonly CastCall[]): boolean {
  const { seenSkillCastIds } = desk.state;
  for (const cast of moment.hud.recentSkillCasts ?? []) {
    const caster = moment.hero(cast.heroEntityId);
    // At 100 s a cast from 98 s still passes, one from 97 s does not.
    if (!caster?.alive || seenSkillCastIds.has(cast.id) || moment.nowSec - cast.timeSec > CAST.freshSec)
      continue;
    const place = { x: cast.coreX ?? caster.x, y: cast.coreY ?? caster.y };
    const [enemy] = moment.enemiesNear(caster.team, place, CAST.enemyReach);
    const words = {
      hero: moment.nameOf(caster),
      zone: moment.zoneNameAt(place),
      victim: enemy ? moment.nameOf(enemy) : '',
    };
    const scene = {
      desk,
      moment,
      cast,
      caster,
      place,
      enemy,
      words,
      isShown: moment.isOnCamera(place, CAST.cameraReach),
    };
    for (const call of calls) {
      const line = call(scene);
      if (!line) continue;
      // Marked only once a line exists, so a declined cast gets another chance, for example when
      // an enemy comes near within the 2 s.
      seenSkillCastIds.add(cast.id);
      desk.queue.enqueueSequence([line]);
      return true;
    }
  }
  return false;
}

const teleport: CastCall = ({ desk, moment, cast, caster, words: { hero } }) => {
  // Compared with undefined because 0 is a valid coordinate.
  if (cast.spellId !== 's_tp' || cast.destX === undefined || cast.destY === undefined) return undefined;
  const goal = { x: cast.destX, y: cast.destY };
  const zone = moment.zoneNameAt(goal);
  const isRescue = /高地|水晶/.test(zone) && zone.includes(SIDE_NAMES[caster.team]);
  const isUrgent = isRescue || moment.enemiesNear(caster.team, goal, 1700).length > 0;
  // A rescue beats a flank, and a flank needs an enemy within 1700 of the goal. Unlike the other
  // spells, a teleport is called even when the cast is off camera.
  const bank = isRescue ? 'teleportRescue' : isUrgent ? 'teleportFlank' : 'skillTpLead';
  return {
    ...SHOUT,
    key: `tp_${cast.id}`,
    emotion: isUrgent ? 'hype' : 'tension',
    text: desk.state.discourse.pickLine(bank, desk.script.heroLines[bank], { hero, zone }, cast.id),
    // The cue does not name the hero: it is still far away, and the camera refuses cues for heroes who are
    // elsewhere.
    cameraCue: cueAt(goal, undefined, {
      moveCamera: isUrgent && !moment.isOnCamera(goal, 1550),
      caption: desk.script.captions.teleport({ zone, hero }),
    }),
  };
};

const smite: CastCall = ({ desk, moment, cast, caster, place, isShown, words }) => {
  if (cast.spellId !== 's_smite' || !isShown) return undefined;
  // The monster must still be alive at 35% health or less when the scene is examined, and within
  // reach of the place.
  const epic = moment.hud.units.find(
    (unit) =>
      unit.isEpic && unit.alive && isWithin(unit, place, SMITE.reach) && hpPercent(unit) <= SMITE.hpPct,
  );
  if (!epic) return undefined;
  return {
    ...SHOUT,
    key: `sm_${cast.id}`,
    emotion: 'climax',
    text: desk.state.discourse.pickLine(
      'sk_smite',
      desk.script.heroLines.smite,
      { ...words, epicName: epic.name },
      cast.id,
    ),
    maxAgeMs: 7500,
    cameraCue: cueAt(epic, caster.id, { caption: desk.script.captions.smite(words) }),
  };
};

const combo: CastCall = ({ desk, moment, cast, caster, place, isShown, enemy, words }) => {
  const trigger = getHeroCommentaryKit(caster.heroId)?.comboTrigger;
  if (!trigger || !isShown || !enemy || cast.slot !== trigger.secondSlot) return undefined;
  // Looks for the hero's cast directly before this one by comparing ids. Any other cast in between
  // takes its place and breaks the combo.
  const before = moment.hud.recentSkillCasts?.findLast(
    ({ id, heroEntityId }) => id < cast.id && heroEntityId === caster.id,
  );
  // Casts at 100 s and 102 s can form a combo, casts at 100 s and 103 s cannot.
  if (before?.slot !== trigger.firstSlot || cast.timeSec - before.timeSec > COMBO_SEC) return undefined;
  // The hero's combo text says that the combo hit, so it needs a target that lost health.
  if (desk.state.telemetry.getHeroDelta(enemy, moment.nowSec).hpDropPct < 10) return undefined;
  const { captions, heroTalk } = desk.script;
  // Every hero with a combo trigger must have an entry in the script's hero talk, since the result
  // is used without a check.
  const { combo: skill, comboCall } = heroTalk(caster.heroId)!;
  return {
    ...SHOUT,
    ...whileShown(caster, 1650),
    text: comboCall(words),
    key: `combo_${cast.id}`,
    cameraCue: cueAt(place, caster.id, { caption: captions.skill({ ...words, skill }) }),
  };
};

const ultimate: CastCall = ({ desk, cast, caster, place, isShown, enemy, words }) => {
  if (cast.slot !== ULTIMATE_SLOT) return undefined;
  const { remarks, captions, heroTalk, words: phrases } = desk.script;
  const { name: skill = phrases.unnamedUltimate, role } = getSkillCommentary(caster.heroId, cast.slot) ?? {};
  // A global ultimate is called even off camera. A transformation must be shown but needs no
  // enemy, and other roles need both.
  if (role !== 'global' && !(isShown && (enemy || role === 'transform'))) return undefined;
  const { hero, zone } = words;
  const known = heroTalk(caster.heroId);
  // Without a gist the tactical wording is an empty string, so the text below falls back to a line
  // from the bank, as it does for styles with no wording here.
  const gist = known?.skillGists[cast.slot] ?? '';
  const wordings: Partial<Record<CasterStyle, string>> = {
    storyteller: remarks.ultimateStory({ zone, hero, skill, epithet: known?.epithet ?? '' }),
    tactical: gist && remarks.ultimateTactical({ zone, hero, skill, gist }),
  };
  return {
    ...SHOUT,
    key: `ult_${cast.id}`,
    text:
      wordings[desk.style] ||
      desk.state.discourse.pickLine(
        'ult_cast',
        desk.script.heroLines.ultimate,
        { hero, zone, skill },
        cast.id,
      ),
    cameraCue: isShown
      ? cueAt(place, caster.id, { caption: captions.skill({ zone, hero, skill }) })
      : undefined,
  };
};

const flash: CastCall = ({ desk, cast, caster, isShown, enemy, words }) => {
  if (cast.spellId !== 's_flash' || !isShown || !enemy) return undefined;
  const percent = hpPercent(caster);
  const { castsFlash, castsFlashHurt } = desk.script.words;
  // At 47% health the detail mentions the percentage, at 48% it is the plain one.
  const context = { ...words, detail: percent < 48 ? castsFlashHurt(percent) : castsFlash };
  const bank = desk.isBrief ? 'flashBrief' : 'skillFlashFemale';
  return {
    ...spellLine(caster),
    casterId: 'lingxi',
    emotion: 'tension',
    key: `fl_${cast.id}`,
    text: desk.state.discourse.pickLine<typeof context>(bank, desk.script.heroLines[bank], context, cast.id),
  };
};

const ignite: CastCall = ({ desk, cast, caster, isShown, enemy, words }) => {
  if (cast.spellId !== 's_ignite' || !isShown || !enemy) return undefined;
  const text = desk.state.discourse.pickLine(
    'sk_ignite',
    desk.script.heroLines.skillIgniteLead,
    words,
    cast.id,
  );
  return { ...spellLine(caster), key: `ig_${cast.id}`, text };
};

function spellLine(caster: Hero) {
  return { ...SHOUT, ...whileShown(caster, 1500), maxAgeMs: 8500, cameraCue: cueAt(caster, caster.id) };
}

const basicSkill: CastCall = ({ desk, moment, cast, caster, place, isShown, enemy, words }) => {
  const { discourse } = desk.state;
  const skill = cast.slot < ULTIMATE_SLOT ? getSkillCommentary(caster.heroId, cast.slot) : undefined;
  // This reach is tighter than the scene's: an enemy at 1300 is in the scene but is refused here.
  if (!skill?.highlightOnCast || !isShown || !enemy || !isWithin(enemy, place, BASIC_SKILL.enemyReach))
    return undefined;
  // Asked after the other conditions, so a cast they refuse does not touch the topic. The key
  // holds hero and slot, which gives each skill its own 70 s.
  if (!discourse.takeTopic(`cast:${caster.id}:${cast.slot}`, moment.nowSec, BASIC_SKILL.everySec))
    return undefined;
  const bank = canHurt(cast) ? 'basicSkill' : 'helpfulSkill';
  return {
    ...whileShown(caster, 1550),
    key: `sk_${cast.id}`,
    casterId: GENTLE_ROLES.has(skill.role) ? 'lingxi' : 'xuanxiao',
    emotion: 'tension',
    text: discourse.pickLine(bank, desk.script.heroLines[bank], { ...words, skill: skill.name }, cast.id),
    priority: 2,
    maxAgeMs: 8000,
    cameraCue: cueAt(caster, caster.id, {
      priority: 1,
      caption: desk.script.captions.skill({ ...words, skill: skill.name }),
    }),
  };
};
