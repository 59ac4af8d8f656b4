/*
 * Looks for live action around epic monsters and structures and queues at most one call per run.
 * Each of the three exported functions walks the units of the moment, skips those that fail its
 * tests, speaks about the first that passes and returns true; false means that nothing was queued.
 * Fights and standoffs share the helpers that gather the heroes around an epic monster, and their
 * health limits keep them apart. Sieges use milestones instead, so that a structure is called once
 * for each stage of damage.
 */
import { cueAt, whileAlive } from '#app/caster/calls/cues';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { hpPercent, isSpellReady, isUltimateReady } from '#app/caster/facts/hero-facts';
import { describeStanding, describeStructureZh } from '#app/caster/facts/wording';
import type { Hero, Moment } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const EPIC_FIGHT = {
  fallingPct: 86,
  dropPct: 3.5,
  windowSec: 1.5,
  lowPct: 60,
  reach: 1850,
  cameraReach: 1450,
};
/**
 * Lies above the 86 percent at which a fight can be called, so one health value cannot satisfy
 * both: at 90 only a standoff is possible, at 80 only a fight, and at 87 neither.
 */
const STANDOFF = { leastPct: 88, reach: 2200, leastHeroes: 2, cameraReach: 1650 };
const SIEGE = {
  mostPct: 65,
  lowPct: 28,
  dropPct: 2.5,
  windowSec: 1.8,
  attackReach: 1150,
  defenceReach: 1350,
};
const UNSEEN_TURRET = { cameraReach: 1350, mostPct: 35 };
const STRUCTURES: ReadonlySet<string> = new Set(['turret', 'inhibitor', 'nexus']);

export function tryCallActiveEpicFight(desk: CasterDirector, moment: Moment): boolean {
  const { telemetry, discourse } = desk.state;
  const { objectiveLines, words, captions } = desk.script;
  const { nowSec } = moment;
  for (const epic of epicsOf(moment)) {
    const percent = hpPercent(epic);
    // A monster losing at least 3.5 percent within 1.5 seconds is being fought and may be called
    // from 86 percent down. Without such a drop it has to be at 60 or lower, so a monster resting
    // at 80 is passed over.
    const isFalling = telemetry.getUnitHpDropPct(epic, nowSec, EPIC_FIGHT.windowSec) >= EPIC_FIGHT.dropPct;
    if (percent > (isFalling ? EPIC_FIGHT.fallingPct : EPIC_FIGHT.lowPct) || epic.monsterResetting) continue;
    const { blue, red, first, zone, epicName } = gatheringAt(moment, epic, EPIC_FIGHT.reach);
    if (!first) continue;

    const isContested = blue.length > 0 && red.length > 0;
    // Raises the spoken figure to at least 5, so 2 percent is read as 5. The tests below go on
    // using the real value.
    const hpPct = Math.max(5, percent);
    const both = {
      ...whileAlive(epic),
      maxAgeMs: 10_000,
      cameraCue: cueAt(epic, first.id, {
        moveCamera: !moment.isOnCamera(epic, EPIC_FIGHT.cameraReach),
        priority: isContested || percent <= 45 ? 3 : 2,
        caption: captions.event({ zone, what: epicName }),
      }),
    };
    if (isContested) {
      const detail = smiteClause(moment, blue, red);
      const context = { zone, epicName, hpPct, detail, countStr: countBoth(blue, red) };
      const bank = desk.isBrief ? 'contestBrief' : 'epicContestLead';
      const text = discourse.pickLine<typeof context>(bank, objectiveLines[bank], context, nowSec);
      // The key changes every 10 seconds of match time: 123 and 128 both give 12, and 130 gives
      // 13. The uncontested call below does the same in steps of 12 seconds.
      const key = `epic_c_${epic.id}_${Math.floor(nowSec / 10)}`;
      const emotion = percent <= 40 ? 'climax' : 'tension';
      desk.queue.enqueueSequence([{ ...both, key, text, emotion, casterId: 'xuanxiao', priority: 4 }]);
      return true;
    }
    const countStr = words.people(blue.length + red.length);
    const context = { zone, epicName, hpPct, team: moment.teamName(first.team), countStr };
    const bank = desk.isBrief ? 'sneakBrief' : 'epicSneakFemale';
    const text = discourse.pickLine<typeof context>(bank, objectiveLines[bank], context, nowSec);
    const key = `epic_r_${epic.id}_${Math.floor(nowSec / 12)}`;
    desk.queue.enqueueSequence([{ ...both, key, text, emotion: 'tension', casterId: 'lingxi', priority: 3 }]);
    return true;
  }
  return false;
}

export function tryCallObjectiveStandoff(desk: CasterDirector, moment: Moment): boolean {
  const { discourse } = desk.state;
  const { objectiveLines, captions } = desk.script;
  const { standoff } = desk.script.words;
  const { nowSec, hud } = moment;
  // A running teamfight rules out a standoff, whatever the monster's health.
  if (hud.spectateAnalytics?.teamfight?.active) return false;
  for (const epic of epicsOf(moment)) {
    if (hpPercent(epic) < STANDOFF.leastPct || !moment.isOnCamera(epic, STANDOFF.cameraReach)) continue;
    // What remains after taking out the heroes is the zone and the epic's name, which serve both
    // the caption and the templates.
    const { blue, red, first, ...words } = gatheringAt(moment, epic, STANDOFF.reach);
    if (Math.min(blue.length, red.length) < STANDOFF.leastHeroes) continue;

    // Blue heroes are searched first, so with an ultimate ready on both sides the blue holder is
    // named.
    const holder = [...blue, ...red].find(isUltimateReady);
    const detail = holder ? standoff.ready(moment.nameOf(holder)) : standoff.wary;
    const context = {
      ...words,
      countStr: countBoth(blue, red),
      detail,
      goldPhrase: describeStanding(moment),
    };
    const suffix = `${epic.id}_${Math.floor(nowSec / 18)}`;
    const both = { priority: 3, cameraCue: cueAt(epic, first?.id, { caption: captions.standoff(words) }) };
    const bank = desk.isBrief ? 'standoffBrief' : 'epicStandoffLead';
    const lead = discourse.pickLine<typeof context>(bank, objectiveLines[bank], context, nowSec);
    const follow: CasterLineDraft = {
      ...both,
      casterId: 'moyuan',
      emotion: 'calm',
      maxAgeMs: 12_000,
      key: `standoff_2_${suffix}`,
      text: discourse.pickLine('ep_stand_2', objectiveLines.epicStandoffAnalyst, context, nowSec),
      // Without a holder the text makes no claim about an ultimate, so there is nothing that could
      // expire.
      stillValid: () => !holder || isUltimateReady(holder),
    };
    desk.queue.enqueueSequence([
      {
        ...both,
        key: `standoff_1_${suffix}`,
        casterId: 'xuanxiao',
        emotion: 'tension',
        text: lead,
        maxAgeMs: 9000,
      },
      follow,
    ]);
    return true;
  }
  return false;
}

export function tryCallLiveTurretSiege(desk: CasterDirector, moment: Moment): boolean {
  const { telemetry, discourse, narrative } = desk.state;
  const { objectiveLines, captions } = desk.script;
  const { siege } = desk.script.words;
  for (const structure of moment.hud.units) {
    const { id, kind, team } = structure;
    const percent = hpPercent(structure);
    if (!STRUCTURES.has(kind) || !structure.alive || percent > SIEGE.mostPct) continue;
    const isLow = percent <= SIEGE.lowPct;
    // At 28 percent or less the structure is worth a call even when nothing is hitting it at the
    // moment. Between that and 65 it must have lost at least 2.5 percent within 1.8 seconds.
    if (!isLow && telemetry.getUnitHpDropPct(structure, moment.nowSec, SIEGE.windowSec) < SIEGE.dropPct)
      continue;
    const isShown = moment.isOnCamera(structure, UNSEEN_TURRET.cameraReach);
    // Off camera a turret has to be at 35 percent or lower, while inhibitors and the nexus are
    // exempt. A turret at 60 is skipped here before its milestone is touched, so it can still be
    // called once it comes into view.
    if (kind === 'turret' && !isShown && percent > UNSEEN_TURRET.mostPct) continue;
    const attackers = moment.enemiesNear(team, structure, SIEGE.attackReach);
    const [first] = attackers;
    const key = `siege_${id}:${isLow ? 'low' : 'half'}`;
    // The milestone has to be the last test, and attackers are checked before it. Consuming it
    // earlier would use up the stage without a line. A structure that falls from 70 straight to 20
    // percent gets only the low call.
    if (!first || !narrative.consumeMilestone(key)) continue;

    const [defender] = moment.heroesNear(structure, SIEGE.defenceReach, team);
    const hasWave = moment.hud.units.some(
      (unit) =>
        unit.kind === 'minion' &&
        unit.alive &&
        unit.team === first.team &&
        isWithin(unit, structure, SIEGE.attackReach),
    );
    const isNexus = kind === 'nexus';
    const bank = desk.isBrief ? 'siege' : 'turretSiegeFemale';
    const count = attackers.length;
    // With two or more attackers the detail is about their number and the wave is not mentioned
    // there. The wave still decides whether a defender is said to be clearing or just defending.
    const context = {
      count,
      towerLabel: describeStructureZh(structure, moment),
      hpPct: Math.max(4, percent),
      hero: moment.nameOf(first),
      detail: count >= 2 ? siege.together(count) : siege[hasWave ? 'withWave' : 'alone'],
      extra: defender ? siege[hasWave ? 'clearing' : 'defended'](moment.nameOf(defender)) : siege.undefended,
    };
    // Only the nexus may pull the camera over, and only when it is not in the picture yet.
    const cue = {
      moveCamera: isNexus && !isShown,
      priority: isNexus ? 3 : 2,
      caption: captions.siege({ tower: context.towerLabel }),
    };
    desk.queue.enqueueSequence([
      {
        ...whileAlive(structure),
        key,
        casterId: 'lingxi',
        maxAgeMs: 10_000,
        emotion: isNexus || isLow ? 'hype' : 'tension',
        text: discourse.pickLine<typeof context>(bank, objectiveLines[bank], context, id),
        priority: isNexus ? 4 : 3,
        // If the camera is elsewhere, it would refuse this shot, and the line would be lost.
        cameraCue: isShown || isNexus ? cueAt(structure, first.id, cue) : undefined,
      },
    ]);
    return true;
  }
  return false;
}

function epicsOf({ hud }: Moment): InterpolatedUnit[] {
  // Hidden monsters are left out, so the casters do not talk about an epic the view does not show.
  return hud.units.filter(({ isEpic, alive, visible }) => isEpic && alive && visible);
}

function gatheringAt(moment: Moment, epic: InterpolatedUnit, reach: number) {
  const blue = moment.heroesNear(epic, reach, 'blue');
  const red = moment.heroesNear(epic, reach, 'red');
  const zone = moment.zoneNameAt(epic);
  // An epic without a name, including an empty one, is named after the zone it stands in.
  const epicName = epic.name || (zone.includes('大龙') ? '九渊大龙' : '元素灵龙');
  return { blue, red, first: blue[0] ?? red[0], zone, epicName };
}

function countBoth(blue: readonly Hero[], red: readonly Hero[]): string {
  return `${blue.length}v${red.length}`;
}

function smiteClause(moment: Moment, blue: Hero[], red: Hero[]): string {
  // The check covers just the heroes gathered here, and a single one without details is enough to
  // drop the clause. Naming one holder would otherwise suggest that the other side has none.
  const { words } = moment.script;
  // A player's replay contains no other hero's cooldowns, so nobody can tell who else has the spell.
  if ([...blue, ...red].some(({ heroDetail }) => !heroDetail)) return '';
  const [blueHolder, redHolder] = [blue, red].map((side) =>
    side.find((hero) => isSpellReady(hero, 's_smite')),
  );
  if (blueHolder && redHolder) return words.bothSmite;
  if (blueHolder) return words.blueSmite(moment.nameOf(blueHolder));
  return redHolder ? words.redSmite(moment.nameOf(redHolder)) : '';
}
