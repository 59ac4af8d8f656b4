/*
 * Drives a whole TouchHud with simulated fingers and compares the commands that reach its
 * callbacks, in order and with their values. A test builds a scene, presses controls by name or by
 * position and reads the recorded calls. Reading empties the record, so a later expectation sees
 * just what came after. The HUD's clock stands at 0 unless a test brings its own. To play a
 * further frame, tests hand the last state back with changes.
 */
import { describe, expect, it, vi } from 'vitest';
import { stagedUnit } from '#client/testing/staged-units';
import { onRectDown } from '#client/touch-hud/input/panel-presses';
import { centerOf, type HudControlRect } from '#client/touch-hud/layout/layout-records';
import { placeSelfBar } from '#client/touch-hud/layout/self-bar-place';
import { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudOptions } from '#client/touch-hud/touch-hud-options';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { buffKeyToIconId, getBuffIcon } from '#core/catalogs/status-icons';
import { createHudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { WireCcFlags } from '#shared/wire/wire-enums';

const EYE_ICON = getBuffIcon(buffKeyToIconId('pioneer_eye')!)!;
/**
 * This buff alone changes how the ward button works; no item is needed for it.
 */
const EYE = { buffs: [{ ...EYE_ICON, remainingSec: 90, stacks: 1 }] };
const MOVED_UP = { xPct: 76, yPct: 40, scale: 1, opacity: 1, visible: true };
const BLADE = { items: [getItemNumericId('i_youmuu')] };
/**
 * The cast slot of an item is its index in the bag plus 6. The entry at index 6 therefore belongs
 * to slot 12, the one that the ward button reports.
 */
const SWEEPER = { items: [0, 0, 0, 0, 0, 0, getItemNumericId('t_red')] };

interface Scene extends TouchHudOptions {
  self?: Partial<SelfHeroHudDetail>;
  hero?: Partial<InterpolatedUnit>;
  /**
   * Adds a second unit with id 2. It is on the red team unless the scene says otherwise; some
   * tests turn it into an ally or a turret of the blue team.
   */
  enemy?: Partial<InterpolatedUnit>;
}

/**
 * A HUD for a hero at (3000, 3000) whose skills are lines with a range of 800. Everything that it reports is
 * recorded.
 */
class Thumbs {
  readonly hud: TouchHud;
  private calls: unknown[][] = [];

  constructor({ self, hero, enemy, ...options }: Scene = {}) {
    // Answers any callback name with a function that records the call, so unexpected commands show
    // up too and optional handlers count as present. The recorded functions return undefined, so
    // isOnFigure never says yes here. The target is empty: a spread copy of this object would hold
    // no handlers.
    const callbacks = new Proxy(
      {},
      {
        get:
          (_, name) =>
          (...values: unknown[]) =>
            void this.calls.push([name, ...values]),
      },
    );
    // The order matters. A scene can replace the clock, but not the recorder.
    this.hud = new TouchHud({ now: () => 0, ...options, callbacks });
    // A hero that can cast its first three skills at once. Level 5 is one short of what skill_3
    // needs, and 50 mana is little enough for a refusal, so most scenes change a single field.
    const detail = {
      level: 5,
      mp: 50,
      ccFlags: 0,
      skillPoints: 0,
      skillLevels: [1, 1, 1, 0],
      skillCosts: [],
      skillRanges: [],
      cooldownsSec: [],
      items: [],
      ...self,
    };
    // The id must equal localHeroId below, or the HUD would find no hero of its own.
    const units = [
      stagedUnit({ id: 1, heroId: 'nobody', ...hero }),
      ...(enemy ? [stagedUnit({ id: 2, team: 'red', ...enemy })] : []),
    ];
    this.hud.takeFrame({
      self: detail as SelfHeroHudDetail,
      units,
      localHeroId: 1,
      viewerTeam: 'blue',
      killFeed: [],
      recommendedItems: [],
    });
  }

  /** Presses a control or a position and drags by each offset in turn, without lifting the finger. */
  hold(pointerId: number, start: string | [number, number], ...offsets: [number, number][]): () => void {
    const { x, y } =
      typeof start === 'string' ? this.hud.getControlCenter(start)! : { x: start[0], y: start[1] };
    this.hud.handlePointerDown(pointerId, x, y);
    // Offsets count from the starting point and not from the previous offset: [30, 0] followed by
    // [3, 0] brings the finger back to 3 pixels from its start.
    for (const [dx, dy] of offsets) this.hud.handlePointerMove(pointerId, x + dx, y + dy);
    const [dx, dy] = offsets.at(-1) ?? [0, 0];
    // The finger stays down until the returned function is called. A second pair of parentheses
    // after hold therefore makes a complete tap or drag, and leaving it out keeps the finger on
    // the screen. It lifts where the last offset has put it.
    return () => this.hud.handlePointerUp(pointerId, x + dx, y + dy);
  }

  /** Everything reported since the last call, with numbers rounded to two decimals. */
  told(): unknown[][] {
    // Adding 0 turns -0 into 0, which toEqual would otherwise tell apart. A direction of -0.001
    // rounds to -0.
    const round = (value: unknown) => (typeof value === 'number' ? Math.round(value * 100) / 100 + 0 : value);
    return this.calls.splice(0).map((call) => call.map(round));
  }
}

describe('the joystick', () => {
  // A drag of 5 pixels stays in the dead zone and ends as a tap. The second finger leaves the zone
  // at 30 and returns to 3, which stops the hero once, and lifting it stops the hero again. With
  // the camera turned by half a circle, a push up the screen leads to -1 on the map's y axis
  // instead of 1.
  it('steers outside its dead zone, relative to the camera', () => {
    const thumbs = new Thumbs();
    thumbs.hold(1, [200, 300], [5, 0])();
    thumbs.hold(1, [200, 300], [30, 0], [3, 0])();
    thumbs.hud.setCameraYaw(Math.PI);
    thumbs.hold(1, [200, 300], [0, -200]);
    expect(thumbs.told()).toEqual([
      ['onTapStick'],
      ['onMoveAnalog', 1, 0],
      ['onMoveStop'],
      ['onMoveStop'],
      ['onMoveAnalog', 0, -1],
    ]);
    // The thumb is 200 pixels above the origin, but the knob stops after 60.
    expect(thumbs.hud.getJoystickState()).toMatchObject({ originY: 300, knobY: 240, magnitude: 1 });
  });

  it('passes on a tap, but not the end of a rest', () => {
    const thumbs = new Thumbs();
    // A finger that rests in place for 300 ms is still a tap; one of 400 ms is not.
    for (const upMs of [300, 400]) {
      thumbs.hud.handlePointerDown(1, 200, 300, 0);
      thumbs.hud.handlePointerUp(1, 200, 300, upMs);
    }
    expect(thumbs.told()).toEqual([['onTapStick']]);
  });

  it('steers at once if it is fixed, and follows the thumb within its side of the screen if it floats', () => {
    const thumbs = new Thumbs({ joystickMode: 'fixed', joystickFollow: true });
    // The thumb does not move at all. A fixed joystick measures from its own center, which lies to
    // the left at the same height, so the press already points right.
    thumbs.hold(1, [150, 306])();
    expect(thumbs.told()[0]).toEqual(['onMoveAnalog', 1, 0]);
    thumbs.hud.setJoystickConfig('floating', true);
    // The thumb ends at x 600, but the base that follows it stops at the limit of its side.
    thumbs.hold(1, [200, 300], [400, 0]);
    expect(thumbs.hud.getJoystickState().originX).toBeCloseTo(359.36);
  });

  it('of a tablet takes a thumb anywhere on it, also while the bag holds a potion and a ward', () => {
    // Potion and ward add buttons to the screen, which must not take a thumb that is put down 50
    // pixels beside the joystick's center.
    const items = ['c_hp', 'c_vward'].map(getItemNumericId);
    const margins = { wheelEdgeMargin: 12, skillEdgeMargin: 12 };
    const thumbs = new Thumbs({ self: { items }, width: 1024, height: 768, displayConfig: margins });
    const { x, y } = thumbs.hud.layout.joystickDefaultCenter;
    thumbs.hold(1, [x + 50, y + 20], [50, 0]);
    expect(thumbs.told()).toEqual([['onMoveAnalog', 1, 0]]);
  });

  it('leaves its corner to the camera until a dead hero has risen, whom a pushed thumb steers at once', () => {
    const thumbs = new Thumbs({ hero: { alive: false } });
    thumbs.hold(1, [200, 300], [30, 0]);
    thumbs.hold(2, [600, 200], [50, 0])();
    // Finger 1 is still down at its offset of 30. The frame with the living hero ends its pan and
    // starts steering without a further movement. The earlier onCameraPanEnd comes from finger 2,
    // which was lifted before.
    thumbs.hud.takeFrame({ ...thumbs.hud.lastHudState!, units: [stagedUnit({ id: 1 })] });
    expect(thumbs.told()).toEqual([
      ['onCameraPan', 30, 0],
      ['onCameraPan', 50, 0],
      ['onCameraPanEnd'],
      ['onCameraPanEnd'],
      ['onMoveAnalog', 1, 0],
    ]);
  });

  it('that the player has moved steers a risen hero, too, from where the thumb was put down', () => {
    const layoutProfile = createHudLayoutProfile('mobile');
    // These numbers match neither default position, so the joystick counts as moved and is placed
    // by its percentages.
    Object.assign(layoutProfile.widgets.joystick, { xPct: 34, yPct: 22 });
    const thumbs = new Thumbs({ hero: { alive: false }, layoutProfile });
    const { x, y } = thumbs.hud.layout.joystickDefaultCenter;
    thumbs.hold(1, [x, y], [30, 0]);
    thumbs.hud.takeFrame({ ...thumbs.hud.lastHudState!, units: [stagedUnit({ id: 1 })] });
    expect(thumbs.told().at(-1)).toEqual(['onMoveAnalog', 1, 0]);
  });
});

describe('a skill button', () => {
  // Each row gives a title, the scene, the control, the drag and the last command expected. Screen
  // and map differ in the sign of y: dragging up by 41.5 casts toward y 1, at half the range. The
  // bend toward an enemy at (3030, 3600) comes from its offset of 30 to 600, which is a direction
  // of 0.05; at an offset of 70 the cast stays straight.
  it.each<[string, Scene, string, [number, number][], unknown[]]>([
    [
      'tapped aims itself',
      {},
      'skill_0',
      [
        [30, 0],
        [5, 0],
      ],
      ['onSkillTap', 0],
    ],
    ['dragged casts that way', {}, 'skill_1', [[0, -41.5]], ['onSkillAimCast', 1, 0, 1, 0.5, null]],
    [
      'needs less drag when sensitive',
      { displayConfig: { aimSensitivity: 10 } },
      'skill_1',
      [[-40, 0]],
      ['onSkillAimCast', 1, -1, 0, 1, null],
    ],
    [
      'reaches its range before the screen ends',
      {},
      'skill_0',
      [[0, 71.7]],
      ['onSkillAimCast', 0, 0, -1, 1, null],
    ],
    ['cancels on the cancel disc', {}, 'skill_2', [[-98, -117]], ['onSkillAimCancel', 2]],
    ['dragged too far up still casts', {}, 'skill_2', [[0, -90]], ['onSkillAimCast', 2, 0, 1, 1, null]],
    [
      'is cast also if the player has moved it toward the cancel disc',
      { layoutProfile: { ...createHudLayoutProfile('mobile'), controls: { skill_2: MOVED_UP } } },
      'skill_2',
      [[-55, -68]],
      ['onSkillAimCast', 2, -0.63, 0.78, 1, null],
    ],
    ['cancels far from the button', {}, 'skill_0', [[-180, 0]], ['onSkillAimCancel', 0]],
    [
      'bends onto a hero it would just miss',
      { enemy: { x: 3030, y: 3600 } },
      'skill_0',
      [[0, -90]],
      ['onSkillAimCast', 0, 0.05, 1, 1, null],
    ],
    [
      'but no farther',
      { enemy: { x: 3070, y: 3600 } },
      'skill_0',
      [[0, -90]],
      ['onSkillAimCast', 0, 0, 1, 1, null],
    ],
    [
      'aims at the enemy under whose orb it is',
      { enemy: { x: 3400 } },
      'skill_0',
      [[-67, -82]],
      ['onSkillAimCast', 0, 1, 0, 0.5, null],
    ],
    [
      'ignores an orb near the button',
      { enemy: { x: 3400 } },
      'skill_1',
      [[-72, 0]],
      ['onSkillAimCast', 1, -1, 0, 1, null],
    ],
    [
      'of a dash flees, even onto an orb',
      { hero: { heroId: 'kazim' }, enemy: { x: 3400 } },
      'skill_2',
      [[-120, 39]],
      ['onSkillAimCast', 2, -0.95, -0.31, 1, null],
    ],
    [
      'of a dash aims at an orb, if its enemy is not behind',
      { hero: { heroId: 'kazim' }, enemy: { x: 3000, y: 3400 } },
      'skill_2',
      [[-120, 39]],
      ['onSkillAimCast', 2, 0, 1, 0.73, null],
    ],
    [
      'of a shield for allies means none of the orbs',
      { hero: { heroId: 'lyra' }, enemy: { x: 3400 } },
      'skill_1',
      [[-94, -18]],
      ['onSkillAimCast', 1, -0.98, 0.19, 1, 1],
    ],
    [
      'of a spell snaps to its target',
      { enemy: { y: 2600 } },
      'spell_4',
      [[10, 40]],
      ['onSkillAimCast', 4, 0.24, -0.97, 0.62, 2],
    ],
    ['of a ward plants it', {}, 'ward', [[-90, 0]], ['onPlaceWard', 2400, 3000, 12]],
    ['of the sweeper needs no aim', { self: SWEEPER }, 'ward', [[-90, 0]], ['onPlaceWard', 3000, 3000, 12]],
    ['of the eye needs none either', { self: EYE }, 'ward', [[-90, 0]], ['onPlaceWard', 3000, 3000, 12]],
    [
      'recasts during its cooldown',
      { self: { cooldownsSec: [9], recastRemainSec: [2] } },
      'skill_0',
      [],
      ['onSkillTap', 0],
    ],
    [
      'counts as ready if it will be when the order arrives',
      { self: { cooldownsSec: [0.2] } },
      'skill_0',
      [],
      ['onSkillTap', 0],
    ],
  ])('%s', (_, scene, control, drag, last) => {
    // Released on an orb, a skill takes direction and distance from the enemy it stands for: an
    // enemy 400 units to the right gives (1, 0) and 400 / 800 = 0.5. The spell instead keeps the
    // finger's direction, (10, 40) becoming (0.24, -0.97), and names its target in the last value.
    // The shield names unit 1, the hero itself.
    const thumbs = new Thumbs(scene);
    thumbs.hold(1, control, ...drag)();
    // The calls before the last one are left out because aiming also sends onSkillAimUpdate.
    expect(thumbs.told().at(-1)).toEqual(last);
    // Whether cast or cancelled, the wheel must be gone once the finger is up.
    expect(thumbs.hud.activeWheel).toBeNull();
  });

  // Cooldowns are read by cast slot, hence the long arrays for slots 4, 6 and 12. A skill's 9.96
  // seconds appear as 10.0, while a spell's 10.2 appear as 11. For skill_3 the reason depends on
  // what is missing: the level, the tap that learns it, or a skill point.
  it.each<[string, Scene, string, string]>([
    ['ward', { hero: { alive: false } }, '已阵亡，无法放置守卫', 'warn'],
    ['skill_3', {}, '终极技能需 6 级解锁', 'warn'],
    ['skill_3', { self: { level: 6, skillPoints: 1 } }, '请先点击上方「+」学习该技能', 'warn'],
    ['skill_3', { self: { level: 6 } }, '升级后才能学习该技能', 'warn'],
    ['skill_0', { self: { cooldownsSec: [9.96] } }, '技能冷却中 (10.0s)', 'cd'],
    ['spell_4', { self: { cooldownsSec: [0, 0, 0, 0, 10.2] } }, '点燃冷却中 (11s)', 'cd'],
    ['ward', { self: { ...SWEEPER, cooldownsSec: Array(13).fill(30) } }, '扫描冷却中 (30s)', 'cd'],
    ['skill_0', { self: { skillCosts: [60] } }, '法力不足 (需 60，当前 50)', 'mana'],
    ['item_6', { hero: { alive: false }, self: BLADE }, '已阵亡，无法使用该法宝', 'warn'],
    ['item_6', { self: { ...BLADE, cooldownsSec: Array(7).fill(30) } }, '鬼影刃冷却中 (30.0s)', 'cd'],
  ])('%s is refused with its reason', (control, scene, message, flash) => {
    const thumbs = new Thumbs(scene);
    thumbs.hold(1, control)();
    // The empty list matters as much as the message: a refused press must not send a command.
    expect([thumbs.hud.getActiveToast()?.message, thumbs.hud.flashSlot?.tone, thumbs.told()]).toEqual([
      message,
      flash,
      [],
    ]);
  });

  it.each([
    ['s_cleanse', WireCcFlags.STUN],
    ['s_smite', WireCcFlags.STUN],
    ['s_flash', WireCcFlags.SILENCE],
    ['s_heal', WireCcFlags.SILENCE],
  ])('%s works under crowd control that allows it', (spellId, ccFlags) => {
    const thumbs = new Thumbs({ self: { ccFlags } });
    // The first spell of the list gets slot 4, so the control has the same name for each of these
    // spells.
    thumbs.hud.setLocalSpells([spellId]);
    thumbs.hold(1, 'spell_4')();
    expect(thumbs.told().at(-1)).toEqual(['onSkillTap', 4]);
  });
});

describe('several fingers', () => {
  it('on attack buttons: the newest counts', () => {
    const thumbs = new Thumbs();
    const lifts = [thumbs.hold(1, 'attack'), thumbs.hold(2, 'lasthit')];
    // Reversed, so the newer finger lifts first. The older one is still down, and its mode is
    // reported again before the release.
    for (const lift of lifts.reverse()) lift();
    expect(thumbs.told()).toEqual([
      ['onAttackPress', 'normal'],
      ['onAttackPress', 'lasthit'],
      ['onAttackPress', 'normal'],
      ['onAttackRelease'],
    ]);
  });

  it('on skills: the second gets the wheel, and the first does not cast', () => {
    const thumbs = new Thumbs();
    const liftFirst = thumbs.hold(1, 'skill_0', [0, -50]);
    thumbs.hold(2, 'skill_1');
    liftFirst();
    // Exactly one cancel is expected for slot 0, and lifting the first finger must not add a cast.
    // The updates are dropped because their number is of no interest here.
    expect(thumbs.told().filter(([name]) => name !== 'onSkillAimUpdate')).toEqual([['onSkillAimCancel', 0]]);
    expect(thumbs.hud.activeWheel?.slot).toBe(1);
  });

  it('are five at most, and a reset ends all their actions without an effect', () => {
    const thumbs = new Thumbs();
    thumbs.hold(1, [200, 300], [30, 0]);
    thumbs.hold(2, 'skill_0', [0, -50]);
    thumbs.hold(3, 'ping_rally');
    thumbs.hold(4, 'minimap');
    thumbs.hold(5, [400, 100]);
    // Five fingers are down already, so the sixth is turned away with false, wherever it lands.
    expect(thumbs.hud.handlePointerDown(6, 748, 278)).toBe(false);
    thumbs.told();
    // Five fingers end with four commands. The ping button has nothing to take back, since its
    // signal would have been sent on lifting.
    thumbs.hud.resetAllPointers();
    expect(thumbs.told()).toEqual([
      ['onMoveStop'],
      ['onSkillAimCancel', 0],
      ['onMinimapEnd'],
      ['onCameraPanEnd'],
    ]);
  });
});

it('a signal dropped on the minimap marks that place, on either side of the map', () => {
  const thumbs = new Thumbs();
  thumbs.hold(1, 'ping_attack')();
  // The offset leads from the button to a corner of the minimap, (0, 14870) on the map. With the
  // camera turned by half a circle, the same drag marks the opposite corner, (14870, 0).
  thumbs.hold(1, 'ping_attack', [-812, -48.55])();
  thumbs.hud.setCameraYaw(Math.PI);
  thumbs.hold(1, 'ping_attack', [-812, -48.55])();
  expect(thumbs.told()).toEqual([
    ['onQuickPing', 7],
    ['onQuickPing', 7, 0, 14870],
    ['onQuickPing', 7, 14870, 0],
  ]);

  const layoutProfile = createHudLayoutProfile('mobile', 'left_handed');
  // With the minimap hidden, a drop on its side of the screen is an ordinary signal without a
  // position.
  layoutProfile.widgets.minimap.visible = false;
  const withoutMap = new Thumbs({ layoutProfile });
  withoutMap.hold(1, 'ping_attack', [720, 10])();
  expect(withoutMap.told()).toEqual([['onQuickPing', 7]]);
});

it('a teleport dropped on the minimap goes to what stands nearest there', () => {
  const thumbs = new Thumbs({ enemy: { team: 'blue', kind: 'turret', x: 700, y: 10_000 } });
  thumbs.hud.setLocalSpells(['s_tp', 's_flash']);
  const { x, y } = thumbs.hud.getControlCenter('spell_4')!;
  const map = thumbs.hud.layout.minimapRect;
  // The drop lies near the lower right corner of the minimap. The player's own hero stands closer
  // to it than the turret does, but it does not count as a destination.
  thumbs.hold(1, 'spell_4', [map.x + 0.9 * map.w - x, map.y + 0.9 * map.h - y])();
  const [name, ...values] = thumbs.told().at(-1)!;
  // The last value is the id of the unit snapped to, here the turret.
  expect([name, values.at(-1)]).toEqual(['onSkillAimCast', 2]);
});

it('a second finger on the view zooms instead of turning the camera', () => {
  const thumbs = new Thumbs();
  thumbs.hold(1, [500, 200]);
  // The fingers are 100 pixels apart and then 150, which reports 50. When the first moves out to
  // 480 they are 170 apart, which reports the further 20 and not the total.
  thumbs.hold(2, [600, 200], [50, 0]);
  thumbs.hud.handlePointerMove(1, 480, 200);
  expect(thumbs.told()).toEqual([
    ['onCameraPinch', 50],
    ['onCameraPinch', 20],
  ]);
});

it('a hidden button lets taps through to the world', () => {
  const thumbs = new Thumbs();
  // The hero has no skill point to spend, so the button is hidden, yet its center can still be
  // looked up. The tap reaches the world as shares of the screen.
  thumbs.hold(1, 'levelup_2')();
  expect(thumbs.told()).toEqual([['onCameraPanEnd'], ['onTapWorld', 0.76, 0.4]]);
});

// Each row names the command for a tap and the one for a drag from the same place. In the last row
// a skill is farther off than the spell, so it must not catch the finger in the spell's stead.
it.each<[string, Scene, [number, number], string, string]>([
  ['a skill', {}, [625, 346], 'onSkillTap', 'onSkillAimCast'],
  ["a dead hero's skill", { hero: { alive: false } }, [625, 346], 'onTapWorld', 'onCameraPanEnd'],
  ['a spell, with a skill farther off', {}, [586, 316], 'onTapWorld', 'onCameraPanEnd'],
])('a tap and a drag that just miss %s', (_, scene, place, tapped, dragged) => {
  const thumbs = new Thumbs(scene);
  thumbs.hold(1, place)();
  thumbs.hold(2, place, [0, -60])();
  const told = thumbs.told().map(([name]) => name);
  // The drag follows in the same record, so the tap's command can stand anywhere in it, whereas
  // the drag's must be the last.
  expect(told).toContain(tapped);
  expect(told.at(-1)).toBe(dragged);
});

it('a tap on a figure right beside a skill is meant for the figure', () => {
  const { hud } = new Thumbs();
  const onTapWorld = vi.fn();
  // The answer true is what makes the difference: a finger at nearly this place casts a skill in
  // the test above.
  hud.setCallbacks({ isOnFigure: () => true, onTapWorld });
  hud.handlePointerDown(1, 621, 346);
  hud.handlePointerUp(1, 621, 346);
  expect(onTapWorld).toHaveBeenCalledOnce();
});

it('neither a hand at the rim nor the second finger of a pinch presses a skill beside it', () => {
  const atRim = { ...MOVED_UP, xPct: 98, yPct: 75 };
  const layoutProfile = { ...createHudLayoutProfile('mobile'), controls: { skill_2: atRim } };
  const thumbs = new Thumbs({ layoutProfile });
  // This finger lands close to the right edge, beside the moved skill, and must cause nothing at
  // all, not even a tap on the world.
  thumbs.hold(1, [835, 325])();
  expect(thumbs.told()).toEqual([]);
  thumbs.hold(1, [450, 100]);
  // Alone, a finger at this place would press the skill. With another already on the view it
  // belongs to the pinch.
  thumbs.hold(2, [625, 346], [30, 0])();
  expect(thumbs.told().map(([name]) => name)).toEqual(['onCameraPinch']);
});

it('portraits of enemies keep their places until all have left, and a newcomer takes a free one', () => {
  const thumbs = new Thumbs();
  const { hud } = thumbs;
  // Shows a frame with just these enemies and returns the centers of their portraits in the HUD's
  // order.
  const see = (...ids: number[]) => {
    const enemies = ids.map((id) => stagedUnit({ id, team: 'red' }));
    hud.takeFrame({ ...hud.lastHudState!, units: [stagedUnit({ id: 1 }), ...enemies] });
    return hud.getAvatarLockOrbs().map(({ cx, cy }): [number, number] => [cx, cy]);
  };
  const [first, second] = see(2, 3);
  // Enemy 2 is gone, but 3 must not move up. The tap on the second place proves it by locking 3.
  see(3);
  thumbs.hold(1, second!)();
  expect(thumbs.told()).toEqual([['onLockTarget', 3, { triggerAttackIfInRange: true }]]);
  // An empty frame frees the places, so 3 now gets the first one.
  see();
  expect(see(3)).toEqual([first]);
  // Enemy 3 holds the first place and 2 takes the second. When 2 makes way for 7 in the next
  // frame, the newcomer inherits the second place and the others stay.
  see(2, 3, 4, 5, 6);
  expect(see(3, 4, 5, 6, 7).at(-1)).toEqual(second);
});

// The values passed are the new states: the speaker starts on and gets muted, the microphone
// starts muted and is opened. A tap on enemy_2 locks without the option to attack, which the round
// portraits above do pass.
it.each<[string, Scene, unknown[]]>([
  ['scoreboardBtn', {}, ['onToggleScoreboard']],
  ['shopBtn', {}, ['onOpenShop']],
  ['quick_chat', {}, ['onToggleQuickChat']],
  ['voiceSpeaker', {}, ['onToggleVoiceSpeaker', true]],
  ['voiceMic', {}, ['onToggleVoiceMic', false]],
  ['ally_2', { enemy: { team: 'blue' } }, ['onPeekAlly', 2]],
  ['enemy_2', { enemy: {}, displayConfig: { showAvatarLock: false } }, ['onLockTarget', 2]],
])('a tap on %s reports it', (id, scene, told) => {
  const thumbs = new Thumbs(scene);
  // Portraits belong to units and are built anew from the state, so they are searched for first.
  // The other ids are found in the fixed layout.
  const portrait = thumbs.hud.buildDynamicRects().find((rect) => rect.id === id);
  const { x, y } = portrait ? centerOf(portrait) : thumbs.hud.getControlCenter(id)!;
  thumbs.hold(1, [x, y])();
  expect(thumbs.told()).toEqual([told]);
});

it('a tap on a buff asks what it does', () => {
  const thumbs = new Thumbs({ self: EYE });
  // The row holds a single buff, so its center hits that buff.
  const { x, y } = centerOf(placeSelfBar(thumbs.hud, 1).row);
  thumbs.hold(1, [x, y])();
  expect(thumbs.told()).toEqual([['onCameraPanEnd'], ['onExplainBuff', EYE.buffs[0]]]);
});

it('the second half of a double tap uses only the item that was there, and none that takes its place', () => {
  // With 1 of 9 health there is room for a potion to heal.
  const bagOf = (...ids: string[]) => ({ items: ids.map(getItemNumericId), hp: 1, maxHp: 9 });
  const thumbs = new Thumbs({ self: bagOf('i_youmuu', 'i_redemption', 'i_botrk') });
  thumbs.hold(1, 'item_6')();
  // Plays the server's answer to the first tap: the item is now on cooldown. A repeated tap on it
  // is dropped, while its neighbor in slot 7 still works.
  thumbs.hud.lastHudState!.self!.cooldownsSec[6] = 45;
  for (const control of ['item_6', 'item_7']) thumbs.hold(1, control)();
  expect(thumbs.told()).toEqual([
    ['onUseItem', 6],
    ['onUseItem', 7],
  ]);

  for (const next of ['c_vward', 'c_el_iron']) {
    const lastPotion = new Thumbs({ self: bagOf('c_hp', next) });
    // The place is read before the potion is gone, because the second tap must hit the same spot
    // even if another item has moved there.
    const { x, y } = lastPotion.hud.getControlCenter('potion')!;
    lastPotion.hold(1, [x, y])();
    lastPotion.hud.lastHudState!.self!.items[0] = 0;
    lastPotion.hud.takeFrame(lastPotion.hud.lastHudState!);
    lastPotion.hold(1, [x, y])();
    expect(lastPotion.told(), next).toEqual([['onUseItem', 6]]);
  }

  let nowMs = 0;
  const hasty = new Thumbs({ self: bagOf('c_hp', 'c_el_iron', 'c_vward'), now: () => nowMs });
  const potion = hasty.hud.getControlCenter('potion')!;
  // Taps five times, at 0, 300, 600, 900 and 1200 ms, on one spot while the items there run out.
  // The first is used from slot 6, the second once from slot 7 before it disappears after the tap
  // at 600. The taps that follow must not reach the third item.
  for (; nowMs < 1500; nowMs += 300) {
    hasty.hud.takeFrame(hasty.hud.lastHudState!);
    hasty.hold(1, [potion.x, potion.y])();
    hasty.hud.lastHudState!.self!.items[nowMs < 600 ? 0 : 1] = 0;
  }
  expect(hasty.told()).toEqual([
    ['onUseItem', 6],
    ['onUseItem', 7],
  ]);
});

it('quick taps on quick-buy buy what was offered there, once', () => {
  const thumbs = new Thumbs();
  // Shows the offers in a frame, presses the given place and returns the id of what was bought, or
  // undefined. The press goes straight to the handler with a made-up rectangle, so no coordinates
  // are needed.
  const tap = (nowMs: number, place: number, ...offers: string[]) => {
    const recommendedItems = offers.map((itemId) => ({ itemId }) as RecommendedPurchase);
    thumbs.hud.takeFrame({ ...thumbs.hud.lastHudState!, recommendedItems });
    const offer = { kind: 'recItem', item: recommendedItems[place] } as HudControlRect;
    onRectDown(thumbs.hud, offer, { pointerId: 1, x: 0, y: 0, nowMs });
    return thumbs.told().map(([, item]) => (item as RecommendedPurchase).itemId)[0];
  };
  // After the purchase at 0, the tap at 100 hits the same offer and the one at 150 hits its
  // successor, so neither buys. At 200 the second place already shows i_dag, but the tap buys
  // i_long, which stood there until 50 ms before. At 350 that place has just been used, and at
  // 1000 it is free again and sells what it shows.
  const bought = [
    tap(0, 0, 'i_boots', 'i_long', 'i_dag', 'i_amp'),
    tap(100, 0, 'i_boots', 'i_long', 'i_dag', 'i_amp'),
    tap(150, 0, 'i_long', 'i_dag', 'i_amp'),
    tap(200, 1, 'i_long', 'i_dag', 'i_amp'),
    tap(350, 1, 'i_dag', 'i_amp'),
    tap(1000, 1, 'i_dag', 'i_amp'),
  ];
  expect(bought).toEqual(['i_boots', undefined, undefined, 'i_long', undefined, 'i_amp']);
});
