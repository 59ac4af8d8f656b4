import { beforeAll, expect, test } from 'vitest';
import { tryNarrateDeskBanter } from '#app/caster/analysis/desk-banter';
import { damageCarry, frontLiner, goldMomentum, helpingHand } from '#app/caster/analysis/lenses/stats-lenses';
import { tryNarrateMacroStoryline } from '#app/caster/analysis/macro-story';
import {
  evaluateTacticalLenses,
  tryNarrateIntelligentTacticalLens,
} from '#app/caster/analysis/tactical-lenses';
import { findRecentSkillByHero } from '#app/caster/calls/skill-calls';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { freshMatchState } from '#app/caster/match-state';
import { type Hero, Moment } from '#app/caster/moment';
import { drawFrom } from '#app/caster/script/bank';
import { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';
import { StagedBattle } from '#client/testing/staged-battle';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/**
 * Connected once and shared by the whole file. Tests change copies of its snapshot, so they do not
 * depend on their order.
 */
let battle: StagedBattle;

beforeAll(async () => {
  battle = await new StagedBattle({ cameraMode: 'free' }).connect();
});

/**
 * Two heroes in the middle of the map, too early in the match for the lenses that always have something to
 * say.
 */
function momentOf(blue: Partial<Hero>, changes: Partial<HudSnapshot> = {}): Moment {
  const hud = battle.client.getHudSnapshot()!;
  // The template for both heroes is also the camera, so blue stands exactly on it and red 800 to
  // the side, unless a test moves them.
  const hero = { ...hud.units.find(({ kind }) => kind === 'hero')!, x: 7400, y: 7400, gold: 0 };
  const rosterHeroes: Hero[] = [
    { ...hero, id: 1, team: 'blue', heroId: 'lyra', ...blue },
    { ...hero, id: 2, team: 'red', heroId: 'vagner', x: 8200 },
  ];
  // `changes` come last and can replace anything set here, even `rosterHeroes` or the time of 220
  // s.
  return new Moment(
    { ...hud, rosterHeroes, units: [], matchTimeSec: 220, fogViewMode: 'all', ...changes },
    {
      script: CASTER_SCRIPT,
      map: battle.client.mapScene.riftMap,
      teamNames: { blue: '天庭', red: '妖盟' },
      camera: hero,
      followsOn: true,
    },
  );
}

test.each<[Partial<Hero>, Partial<HudSnapshot>, string | undefined]>([
  [{ inBush: true }, {}, 'bush_ambush'],
  [{ inBush: true }, { fogViewMode: 'red' }, undefined],
  [{ gold: 1700 }, {}, 'unspent_gold_risk'],
  [{ gold: 1700, channelKind: 'recall' }, {}, undefined],
  [{ gold: 1700, visible: false }, {}, undefined],
  [{ gold: 1700 }, { modeId: 'aram' }, undefined],
  [{ kills: 4, deaths: 1 }, {}, 'bounty_shutdown_stakes'],
  [{}, { redDragons: 3 }, 'era_playbook_debate'],
])('a hero with %o in a match with %o is found by the analysis %s, once', (hero, changes, lensId) => {
  const desk = { state: freshMatchState(CASTER_SCRIPT), style: 'tactical' } as const;
  const moment = momentOf(hero, changes);
  expect(evaluateTacticalLenses(desk, moment)?.lensId).toBe(lensId);
  // Five records of another lens come in between, so the second silence must hold even when the
  // first lens is no longer the latest one.
  for (let other = 0; other < 5; other++) desk.state.narrative.recordLens('on_camera_solo');
  expect(evaluateTacticalLenses(desk, moment)).toBeUndefined();
});

/** A desk whose lines are only collected. */
function deskThatFills(lines: CasterLineDraft[]): CasterDirector {
  // Only these members exist, and the cast hides that from the compiler. A narrator that starts to
  // use another part of the desk fails here at run time.
  const queue = {
    repeatedComment: () => undefined,
    enqueueSequence: (drafts: CasterLineDraft[]) => lines.push(...drafts),
  };
  return { state: freshMatchState(CASTER_SCRIPT), queue, isBrief: false } as unknown as CasterDirector;
}

test('casters only refer to a warning that viewers have heard', () => {
  const lines: CasterLineDraft[] = [];
  const desk = deskThatFills(lines);
  const { narrative, discourse } = desk.state;
  tryNarrateIntelligentTacticalLens(desk, momentOf({ gold: 1700 }));
  const names = { killerName: '瓦格纳', victimName: '莱拉', zone: '中路' };
  const kill = { ...names, matchSec: 225, killerId: 2, victimId: 1, killerTeam: 'red' } as const;
  // The warned hero, id 1, dies at 225 s, five seconds after the warning was queued, but nobody
  // has heard it yet, so there is no reply.
  expect(narrative.recordKill(kill, discourse).calloutReply).toBeNull();
  // Plays the part of the voice that has just spoken the line. If no line was collected, nothing
  // is called and the next expectation fails.
  lines[0]?.whenSaid?.();
  expect(narrative.recordKill(kill, discourse).calloutReply?.text).toContain('莱拉');
});

/** Figures of a viewer whose gold points are so many seconds apart, and who may have missed hits. */
function figures(everySec: number, hasFullTotals: boolean): Partial<HudSnapshot> {
  // Seven points: 15 s apart they cover 90 s, 100 s apart they cover 600 s, while the lead grows
  // by 400 per point in both cases.
  const goldTimeline = Array.from({ length: 7 }, (_, at) => ({ timeSec: at * everySec, diff: 400 * at }));
  const totals = { blueTotalGold: 9000, redTotalGold: 6000, hasFullTotals };
  return { matchTimeSec: 600, spectateAnalytics: { ...totals, goldTimeline } } as unknown as HudSnapshot;
}

// For gold, only the gaps between the points differ. The other rows keep the points and differ in
// `hasFullTotals`.
test.each([
  ['gold', goldMomentum, figures(15, true), figures(100, true)],
  ['damage', damageCarry, figures(15, true), figures(15, false)],
  ['wounds', frontLiner, figures(15, true), figures(15, false)],
  ['healing', helpingHand, figures(15, true), figures(15, false)],
])('after a jump in time, the casters do not count %s that they have not seen', (_, lens, seen, jumped) => {
  const sums = { damageToHeroes: 9000, damageTaken: 9000, healingDone: 9000 };
  const [told, untold] = [seen, jumped].map((changes) => {
    // Each call gets its own memory, so the second silence comes from the figures and not from
    // having just spoken.
    const { discourse, narrative } = freshMatchState(CASTER_SCRIPT);
    const moment = momentOf(sums, changes);
    const draw = drawFrom(CASTER_SCRIPT.lensLines, discourse, 600);
    const newKey = (name: string) => name;
    const view = { moment, inPlay: moment.inSight, style: 'tactical', discourse, narrative, draw } as const;
    return lens({ ...view, newKey, keyNow: newKey });
  });
  expect([told?.turns.length, untold]).toEqual([2, undefined]);
});

test.each([
  [1, '莱拉'],
  [2, undefined],
])('a hero who was warned after one death is praised for surviving if there are still %i', (deaths, name) => {
  const { narrative, discourse } = freshMatchState(CASTER_SCRIPT);
  // The warning remembers the count of deaths at that time. Still 1 means that the hero survived;
  // 2 means that he died after it.
  const warned = { heroId: 1, heroName: '莱拉', deaths: 1, madeAtSec: 160 };
  narrative.setCallout({ ...warned, topic: 'no_flash', casterId: 'lingxi' });
  const praise = narrative.resolveExpiredCallouts(momentOf({ deaths }), discourse);
  // Gives the name if the praise contains it and undefined if there is no praise, so one
  // expectation serves both rows.
  expect(praise?.text.match('莱拉')?.[0]).toBe(name);
});

test.each([
  [{ spellId: 's_smite' }, undefined],
  [{ spellId: 's_ignite' }, '点燃'],
  // Shields its caster and hurts an enemy.
  [{ heroId: 'kazar', slot: 2 }, '符印护界'],
  [{ heroId: 'agis', slot: 3 }, undefined],
])('%j, cast last, is named as the cause of a wound: %s', (last, name) => {
  // Cast one second before the moment's 220 s. The row is spread last, so it can replace the hero
  // and the slot.
  const cast = { id: 1, heroEntityId: 1, heroId: 'lyra', slot: 4, timeSec: 219, ...last };
  const moment = momentOf({}, { recentSkillCasts: [cast] } as Partial<HudSnapshot>);
  expect(findRecentSkillByHero(moment, 1, 3)).toBe(name);
});

test.each([
  ['classic_5v5', 700, 0, false],
  ['classic_5v5', 1190, 10, true],
  ['classic_10v10', 890, 10, true],
])('in %s at %i s, with %i s left, the baron is due: %s', (modeId, matchTimeSec, baronRespawnSec, isDue) => {
  // No time left is not enough by itself: at 700 s the answer is no despite a timer of 0. In the
  // other rows, 10 s left lie within the 25 asked for.
  expect(momentOf({}, { modeId, matchTimeSec, baronRespawnSec }).isBaronDue(25)).toBe(isDue);
});

test.each([
  [0, '元素灵龙'],
  [200, '下一座塔'],
])('with the dragon %i s away, a team whose opponents are dead is sent to %s', (dragonRespawnSec, goal) => {
  const lines: CasterLineDraft[] = [];
  const [hero, enemy] = momentOf({}).roster as [Hero, Hero];
  const dead = { ...enemy, alive: false, respawnSec: 30 };
  // One living hero faces two dead opponents; the second is a copy that needs its own id.
  const rosterHeroes = [hero, dead, { ...dead, id: 3 }];
  // The baron is 300 s away in both rows, so the dragon's timer alone decides the goal.
  const timers = { matchTimeSec: 800, baronRespawnSec: 300, dragonRespawnSec };
  tryNarrateMacroStoryline(deskThatFills(lines), momentOf({}, { rosterHeroes, ...timers }));
  expect(lines[0]?.text).toContain(goal);
});

test('in the shrinking ring, the casters chat about everything but turrets', () => {
  const lines: CasterLineDraft[] = [];
  const desk = deskThatFills(lines);
  const ring = { royaleZone: {}, spectateAnalytics: { blueTotalGold: 9000, redTotalGold: 6000 } };
  // Seventeen rounds, from 100 s to 740 s, with one desk throughout, so that its memory makes the
  // chat move on to other topics.
  for (let matchTimeSec = 100; matchTimeSec < 780; matchTimeSec += 40) {
    const moment = momentOf({}, { ...ring, matchTimeSec } as Partial<HudSnapshot>);
    desk.state.discourse.missing = moment.missing;
    tryNarrateDeskBanter(desk, moment);
  }
  const heard = lines.map(({ text }) => text).join();
  // Proves that the casters did talk; with no lines at all, the check for turrets would pass too.
  expect(heard).toContain('领先');
  expect(heard).not.toContain('塔');
});
