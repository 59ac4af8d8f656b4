/*
 * Checks the numbers shown for a hero and how the client keeps track of the heroes of a match. The
 * first tests fill a detail directly from a made-up entity and source, so they need no client. The
 * later ones feed frames and events to a staged client and read what it answers, since those
 * results depend on what it has seen before. Each of them builds its own client, and the order of
 * its frames, displays and events is part of what is tested.
 */
import { describe, expect, it } from 'vitest';
import { blankHeroDetail, fillHeroDetail, type HeroDetailSource } from '#battle/client/hero-hud-detail';
import { StagedClient, type StagedFrame } from '#battle/client/testing/staged-client';
import { respawnDelaySec } from '#core/combat/respawn-times';
import { createPlaceholderHeroDef } from '#core/heroes/hero-registry';
import type { HeroDefinition, SkillDefinition } from '#core/model/hero-definition';
import type { HeroDetail } from '#shared/view/interpolated-unit';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import type { WireEvent } from '#shared/wire/event-record';
import { BUFF_ICON_XP } from '#shared/wire/id-tables';
import type { SelfDetail } from '#shared/wire/self-detail';
import { WireCommandType, WireEventType, WireTeam } from '#shared/wire/wire-enums';

/**
 * Shared by the tests, which spread it into new objects instead of changing it.
 */
const plain = createPlaceholderHeroDef('plain');
/**
 * Replaces single properties of the slot's placeholder skill; the others, such as its cost, stay
 * as they are.
 */
const skill = (slot: 'Q' | 'W' | 'E', more: Partial<SkillDefinition>): SkillDefinition => {
  return { ...plain.skills[slot], ...more };
};

/**
 * Fills a detail for a hero of level 3. Properties in `entity` override that level and the blank
 * entity, and those in `source` override the facts below.
 */
function detail(
  entity: Partial<WireEntity>,
  {
    def = plain,
    self,
    ...source
  }: Partial<Omit<HeroDetailSource, 'def'>> & { def?: HeroDefinition; self?: Partial<SelfDetail> } = {},
): HeroDetail {
  const into = blankHeroDetail();
  // Without `self`, the entity has no self detail at all, which is how a hero with unknown details
  // is staged. Even an empty object provides ranks of 1.
  const selfDetail = self && ({ skillLevels: [1, 1, 1, 1], cooldownsDeci: [], ...self } as SelfDetail);
  const facts = {
    heroId: 'plain',
    spells: undefined,
    def,
    buffs: undefined,
    modeId: undefined,
    mapId: undefined,
  };
  fillHeroDetail(into, Object.assign(blankEntity(), { level: 3, selfDetail }, entity), {
    ...facts,
    ...source,
  });
  return into;
}

it('a hero without a resource shows none, even with an item that gives mana', () => {
  // Both entities report a maximum of 250 and differ only in the resource type, so the 0 must come
  // from the definition.
  const maxMpOf = (resourceType: HeroDefinition['resourceType']) =>
    detail({ maxMp: 250 }, { def: { ...plain, resourceType } }).maxMp;
  expect([maxMpOf('mana'), maxMpOf('none')]).toEqual([250, 0]);
});

describe('skill numbers', () => {
  // 10 s at 40 % give 6 s. At 90 % they give 1.5 s instead of 1 s, as if the reduction had stopped
  // at 85 %. A cooldown of 0.4 s is raised to 0.5 s, unless the skill ignores reductions: then it
  // stays at 0.4 s even at 50 %.
  it.each([
    [10, 40, {}, 6],
    [10, 90, {}, 1.5],
    [0.4, 0, {}, 0.5],
    [0.4, 50, { ignoreCdr: true }, 0.4],
  ])('show a cooldown of %f s at %i %% reduction, %o, as %f s', (cooldown, cdrPct, flags, shown) => {
    const def = { ...plain, skills: { ...plain.skills, Q: skill('Q', { cooldown: [cooldown], ...flags }) } };
    expect(detail({}, { def, self: { cdrPct } }).skillMaxCooldownsSec[0]).toBeCloseTo(shown);
  });

  it('are those of the rank, and of the form that the hero is in', () => {
    // Only the Q differs from the placeholder, so the first cost tells which form's skills were
    // used.
    const skills = { Q: skill('Q', { cost: [10, 20] }), W: skill('W', {}), E: skill('E', {}) };
    const form = {
      id: 'gun',
      rangeType: 'ranged',
      attackRange: 500,
      projectileSpeed: 1,
      attackWindupPct: 0.2,
    } as const;
    // Only the gun has skills of its own; in the hammer form, those of the hero itself apply.
    const def: HeroDefinition = {
      ...plain,
      defaultForm: 'hammer',
      forms: { hammer: { ...form, id: 'hammer' }, gun: form },
      formSkills: { gun: skills },
    };
    // Q has rank 2, so its second cost counts: 20 with the gun. W and E are not learned, but still
    // show a cost of 40.
    const self = { skillLevels: [2, 0, 0, 1] };
    expect(detail({ subType: 1 }, { def, self })).toMatchObject({
      formId: 'gun',
      skillCosts: [20, 40, 40, 100],
    });
    // Without a subtype the hero is in its default form, and the Q costs the 45 of the
    // placeholder's second rank.
    expect(detail({}, { def, self })).toMatchObject({ formId: 'hammer', skillCosts: [45, 40, 40, 100] });
    // Where skills cost nothing, no button may ask for mana.
    expect(detail({}, { def, self, modeId: 'urf' }).skillCosts).toEqual([0, 0, 0, 0]);
  });

  it('have defaults while the details of the hero are unknown', () => {
    // No `self` is given here, so the values come from defaults and the definition.
    expect(detail({})).toMatchObject({
      skillLevels: [1, 0, 0, 0],
      ad: 65,
      attackSpeed: 0.7,
      rangeType: 'melee',
    });
  });
});

describe('the shop and healing areas of the base', () => {
  // Each row has a title, the entity, the source, and whether the hero is in the shop and in the
  // base. The base reaches further than the shop: 1800, 1800 is inside the former only. A dead
  // hero counts as inside both wherever it lies, and a locked shop leaves the base area
  // unaffected. The shop of the small map is smaller, so 1200, 1200 is already outside it.
  it.each([
    ['at the fountain', { x: 1200, y: 1200 }, {}, [true, true]],
    [
      'who may not trade before it dies',
      { x: 1200, y: 1200 },
      { buffs: { isDapengCannon: false, hudBuffs: [], marks: [], isShopLocked: true } },
      [false, true],
    ],
    ['before the base', { x: 1800, y: 1800 }, {}, [false, true]],
    ['on the lane', { x: 5000, y: 5000 }, {}, [false, false]],
    ['dead on the lane', { x: 5000, y: 5000, alive: false }, {}, [true, true]],
    ['anywhere in the training', { x: 5000, y: 5000 }, { modeId: 'training' }, [true, true]],
    ['at the red fountain', { x: 14000, y: 14000, team: WireTeam.Red }, {}, [true, true]],
    [
      'at the red fountain of the small map',
      { x: 9900, y: 9900, team: WireTeam.Red },
      { mapId: 'classic_3v3' },
      [true, true],
    ],
    ['just outside the small map’s shop', { x: 1200, y: 1200 }, { mapId: 'classic_3v3' }, [false, true]],
  ])('hold a hero %s', (_, entity, source, [shop, base]) => {
    expect(detail(entity, source)).toMatchObject({ inShopZone: shop, inBaseDoctrineZone: base });
  });
});

it('estimates the progress to the next level if it is not reported', () => {
  // At the helper's level 3, ten minions and one kill come to 20 of 280 points. At level 18 the
  // bar is full.
  expect(detail({ cs: 10, kills: 1 }).xpRatio).toBeCloseTo(20 / 280);
  expect(detail({ level: 18 }).xpRatio).toBe(1);
});

// Being named as the commander is not enough: it must be the player's own hero 1, and the mode
// must be the large classic one.
it.each([
  ['classic_5v5', 1, true],
  ['classic_5v5', 2, false],
  ['classic_3v3', 1, false],
  ['aram', 1, false],
])('in %s, if hero %i commands the waves, hero 1 is a support: %s', (modeId, supportHeroId, isSupport) => {
  const staged = new StagedClient();
  staged.frame({ tick: 1 });
  // Set directly on the client, with the same id for mode and map, since the frame does not
  // provide them here.
  Object.assign(staged.client, {
    matchModeId: modeId,
    matchMapId: modeId,
    latestMinionDoctrine: { supportHeroId },
  });
  expect(staged.client.getSelfHeroHudDetail()?.isSupport).toBe(isSupport);
});

it("keeps the progress of the player's hero while it is dead", () => {
  const staged = new StagedClient();
  const progress = () => staged.client.getSelfHeroHudDetail()?.xpRatio;
  // The progress arrives as the stacks of a special buff: 40 stacks are shown as 0.4.
  staged.frame({ tick: 1, units: [{ id: 1, buffs: [{ iconId: BUFF_ICON_XP, remDeci: 0, stacks: 40 }] }] });
  expect(progress()).toBe(0.4);
  // The dead hero has lost the buff. Its new kill would raise an estimate, so an unchanged 0.4
  // shows that the reported value was kept.
  staged.frame({ tick: 2, units: [{ id: 1, alive: false, kills: 1, buffs: [] }] });
  expect(progress()).toBe(0.4);
});

it('shows a skill as learned before the match has answered, but not for longer than a refusal may take', () => {
  const staged = new StagedClient();
  const { client } = staged;
  const ranks = () => client.getSelfHeroHudDetail()?.skillLevels.join('');
  const selfDetail = {
    skillLevels: [0, 0, 0, 0],
    cooldownsDeci: [],
    skillPoints: 1,
  } as unknown as SelfDetail;
  staged.frame({ tick: 1, units: [{ id: 1, selfDetail }] });
  // There is a single skill point. Slot 3 is asked for first but is not shown as learned, slot 1
  // takes the point, and nothing is left for slot 2.
  for (const slot of [3, 1, 2]) client.sendCommand({ type: WireCommandType.LevelUp, slot });
  expect(ranks()).toBe('0100');
  // Two seconds later the frame still reports no ranks, so the expected rank must be gone again.
  staged.nowMs += 2000;
  staged.frame({ tick: 60, units: [{ id: 1, selfDetail }] });
  expect(ranks()).toBe('0000');
});

describe('the heroes of the match', () => {
  it('are all listed: shown, remembered or waiting at their fountain', () => {
    const staged = new StagedClient();
    const { client } = staged;
    const list = () => client.getAllMatchHeroes(staged.show());
    staged.frame({ tick: 1 });
    // Hero 2 has never been seen, so it is listed at its fountain with full health.
    expect(list()).toMatchObject([
      { id: 1, visible: true, name: 'player 1', skinId: 'agis_gold' },
      { id: 2, visible: false, x: 14450, y: 14470, hp: 600, heroId: 'kazar', team: 'red' },
    ]);
    // Hero 8 was not listed before and appears only while it is visible. Array matching also
    // compares lengths, so the last list proves that it is gone again, while hero 2 stays where it
    // was last seen.
    staged.frame({ tick: 1, units: [{ id: 1 }, { id: 2, x: 700, hp: 50 }, { id: 8 }] });
    expect(list()).toMatchObject([{ id: 1 }, { id: 2, visible: true, x: 700 }, { id: 8 }]);
    staged.frame({ tick: 1 });
    expect(list()).toMatchObject([{ id: 1 }, { id: 2, visible: false, x: 700, hp: 50 }]);
  });

  it('die and respawn for the player, although nobody sees them', () => {
    const staged = new StagedClient();
    // Each call also requests a new view, so the calls below that ignore the result still stand
    // for a display between two frames.
    const foe = () => staged.client.getAllMatchHeroes(staged.show())[1];
    const fall: WireEvent = {
      type: WireEventType.Kill,
      victimId: 2,
      killerId: 1,
      multiKill: 1,
      streak: 1,
      flags: 0,
      x: 0,
      y: 0,
    };
    // Frames are staged at 30 ticks per second: second 10 is tick 300.
    const at = (sec: number, more: Partial<StagedFrame> = {}) => staged.frame({ tick: 30 * sec, ...more });
    at(1, { units: [{ id: 1 }, { id: 2, x: 700, level: 3 }] });
    foe();
    at(10, {
      units: [{ id: 1 }, { id: 2, x: 700, level: 3, alive: false, hp: 0, respawnDeci: 100 }],
      events: [fall],
    });
    foe();
    at(12);
    // The hero fell at 10 s and it is now 12 s, so 2 s of the delay for level 3 have passed.
    expect(foe()).toMatchObject({ alive: false, respawnSec: expect.closeTo(respawnDelaySec(3, 10) - 2) });
    at(50);
    // The last sight was a dead hero at 700; after the respawn it has full health and is back at
    // the fountain.
    expect(foe()).toMatchObject({ alive: true, visible: false, hp: 600, respawnSec: 0, x: 14450 });
    // This time the kill is reported while the hero is not visible.
    at(60, { events: [fall] });
    foe();
    at(61);
    foe();
    expect(foe()).toMatchObject({ alive: false });
    at(100);
    expect(foe()).toMatchObject({ alive: true });

    // Behind a hidden page, he still seems to live.
    const seen = { units: [{ id: 1 }, { id: 2, x: 700 }] };
    at(200, seen);
    at(201, seen);
    // An older view in which the hero is alive. It is listed again after the kill has been
    // reported, and must not cancel that newer fall.
    const before = staged.show();
    at(210);
    staged.client.handleDecodedEvent({ eventSeq: 0, tick: 0, event: fall });
    at(215);
    staged.client.getAllMatchHeroes(before);
    expect(foe()).toMatchObject({ alive: false });
  });

  it('score although nobody sees them', () => {
    const staged = new StagedClient();
    const foeAt = (sec: number, more: Partial<StagedFrame> = {}) => {
      staged.frame({ tick: 30 * sec, ...more });
      return staged.client.getAllMatchHeroes(staged.show())[1];
    };
    // A frame in which hero 2 is visible with this score.
    const seen = (kills: number) => ({ units: [{ id: 1 }, { id: 2, kills }] });
    const kill = { type: WireEventType.Kill, multiKill: 1, streak: 1, flags: 0, x: 0, y: 0 } as const;
    const events: WireEvent[] = [
      { ...kill, victimId: 1, killerId: 2 },
      { type: WireEventType.Assist, victimId: 1, killerId: 3, assistIds: [2] },
    ];
    foeAt(1, seen(1));
    foeAt(2, { events });
    // The last sight showed one kill; the reported kill and assist are added to it. The death
    // belongs to hero 1.
    expect(foeAt(3)).toMatchObject({ visible: false, kills: 2, deaths: 0, assists: 1 });
    foeAt(4, seen(2));
    foeAt(5);
    // The frame at 4 s already contains the second kill. Deeds from before that sight are not
    // added again, so the kills stay at 2 and the assists are the 0 of that frame.
    expect(foeAt(6)).toMatchObject({ visible: false, kills: 2, assists: 0 });
  });

  it('do not include one to play for a spectator', () => {
    // Hero id 0 stands for a spectator. He has no detail of his own, but still gets the skins of
    // the match; hero 2 is absent from that map.
    const staged = new StagedClient({ heroId: 0 });
    staged.frame({ tick: 1 });
    expect(staged.client.getSelfHeroHudDetail()).toBeUndefined();
    expect(staged.client.getMatchHeroSkins()).toEqual(new Map([[1, 'agis_gold']]));
  });
});
