/*
 * Checks which orders, aims and messages come from mouse and keys, by running the real controller
 * against a staged battle with a real camera. Node has no page, so small fakes replace window,
 * document and Element. sitDown builds such a battle and returns a desk whose helpers send events
 * and advance time. Orders are caught before they reach the match, so tests in which the match
 * must react pass them on again. The last group tries skills, spells and active items in three
 * places and asks the match itself whether it accepted the order.
 */
import { setMaxListeners } from 'node:events';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { PcInputOptions } from '#app/battle/input/input-records';
import { PcInputController } from '#app/battle/input/pc-input-controller';
import { type CastMode, DEFAULT_CLIENT_SETTINGS } from '#app/settings/client-settings';
import { StagedBattle, type StagedBattleOptions } from '#client/testing/staged-battle';
import { showEpicMonster } from '#client/testing/staged-epic';
import { ITEM_DEFS_BY_ID } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { applyCc } from '#core/combat/crowd-control-effects';
import { createInventoryItem } from '#core/content/items/item-charges';
import { DEFAULT_HERO_ROSTER, sharedHeroRegistry } from '#core/heroes/hero-roster';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { laneMinion } from '#core/testing/lane-scenario';
import { placeWard } from '#core/world/orders/place-ward';
import { createSpellSlot } from '#core/world/spawning/spawn-heroes';
import { rebindKey } from '#shared/input/keybinds';
import { CastTargetKind, PingType, WireCommandType } from '#shared/wire/wire-enums';

const { Move, AttackUnit, AttackMove, Cast, LevelUp, Ping, Recall, Hold, Stop, Undo, UseItem } =
  WireCommandType;
/**
 * The view starts at 0 and the camera gives positions from 0 to 1, so multiplying by the size
 * gives client pixels: 0.5 lies at 640 and 360.
 */
const VIEW = { left: 0, top: 0, width: 1280, height: 720 };
const HERO = { x: 7400, y: 7400 };
const ENEMY = { x: 7800, y: 7400 };
const GROUND = { x: 7100, y: 7600 };
const FLASH_FIRST = ['s_flash', 's_ignite'];

/** The parts of a page element that the input uses. */
class Element extends EventTarget {
  readonly style = { cursor: '' };
  readonly dataset = {};
  readonly getBoundingClientRect = () => VIEW;
}

// All listeners of a controller share one abort signal.
setMaxListeners(20);

// navigator has no keyboard, so nothing can be locked. Element has to be global because
// isHudElement tests with instanceof; a move is fired at window, which is no Element, and so does
// not count as one over a panel.
beforeEach(() => {
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('Element', Element);
  for (const name of ['HTMLElement', 'HTMLInputElement', 'HTMLTextAreaElement'])
    vi.stubGlobal(name, class {});
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

interface Desk extends Partial<PcInputOptions> {
  castMode?: CastMode;
  battle?: StagedBattleOptions;
}

/**
 * A player with a real view, near an enemy hero. Lyra's Q needs an enemy as its target, her W an ally, and her E a
 * position.
 */
async function sitDown({ castMode = 'quick', battle: staging, ...options }: Desk = {}) {
  // The staging is spread last and replaces whole fields. A test that changes only the hero's kind
  // must therefore repeat his position and level.
  const battle = await new StagedBattle({
    modeId: 'royale',
    hero: { ...HERO, level: 6 },
    enemy: ENEMY,
    ...staging,
  }).connect();
  const engine = battle.client;
  // One point for each skill, sent before the spy exists, so that these do not show up in
  // orders(). The second that is played lets the match carry them out.
  for (const slot of [0, 1, 2, 3]) engine.sendCommand({ type: LevelUp, slot });
  battle.play(1);
  vi.stubGlobal('document', Object.assign(new EventTarget(), { documentElement: new EventTarget() }));
  vi.useFakeTimers();
  const element = new Element();
  const castModes = { ...DEFAULT_CLIENT_SETTINGS.castModes };
  for (const key of ['q', 'w', 'e', 'trinket'] as const) castModes[key] = castMode;
  const settings = { ...DEFAULT_CLIENT_SETTINGS, castModes };
  const input = new PcInputController({
    engine,
    element: element as never,
    settings,
    keybinds: {},
    ...options,
  });
  // Orders stop here and are only recorded. Tests that need their effect install an implementation
  // that passes them on through client.commands.send.
  const sent = vi.spyOn(engine, 'sendCommand').mockReturnValue(0);
  // Returns false if a listener called preventDefault, as dispatchEvent does. The fields are put
  // onto a plain Event because Node has no PointerEvent or KeyboardEvent.
  const fire = (target: EventTarget, type: string, fields: object): boolean =>
    target.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), fields));
  let at = { clientX: 0, clientY: 0 };
  const desk = {
    battle,
    input,
    orders: () =>
      sent.mock.calls.map(([order]) => order).filter(({ type }) => type !== WireCommandType.Activity),
    wait(ms: number): void {
      // Both clocks advance together in steps of 10 ms: the platform's and that of the timers. In
      // one big step, a repeating timer would see the platform clock at its end value each time.
      for (let passed = 0; passed < ms; passed += 10) {
        battle.platform.advanceTime(10);
        vi.advanceTimersByTime(10);
      }
    },
    point({ x, y }: Vec2, fields = {}, heightM = 0): void {
      const seen = engine.camera.projectCoreToNormalized(x, y, heightM)!;
      // The projected place is kept, so later presses happen there. Coordinates given in the
      // fields apply to this one event only.
      at = { clientX: seen.x * VIEW.width, clientY: seen.y * VIEW.height };
      // More than the 28 ms between two hover checks, so that each move can look anew for the unit
      // under the pointer.
      desk.wait(30);
      fire(window, 'pointermove', { ...at, button: -1, buttons: 0, ...fields });
    },
    // buttons is a bit mask: the left button has number 0 but mask 1, while the right one has 2
    // for both. Hence the fallback to 1.
    press: (button: 0 | 2, fields = {}) =>
      fire(element, 'pointerdown', { ...at, button, buttons: button || 1, ...fields }),
    release: (button: 0 | 2, fields = {}) =>
      fire(window, 'pointerup', { ...at, button, buttons: 0, ...fields }),
    /** Presses a combination such as "ctrl+KeyQ". Returns whether the browser may also react to it. */
    key(chord: string, type = 'keydown'): boolean {
      // Example: "alt+shift+KeyE" gives altKey and shiftKey with the code KeyE and the key E.
      // "repeat" becomes the event field of that name, without Key at its end.
      const names = chord.split('+');
      const modifiers = names.slice(0, -1).map((name) => [name === 'repeat' ? name : `${name}Key`, true]);
      const code = names.at(-1)!;
      const key = code.replace(/^Key|^Digit|Left$/, '');
      return fire(window, type, { code, key, ...Object.fromEntries(modifiers) });
    },
  };
  desk.point(GROUND);
  return desk;
}

/**
 * closeTo with -1 digits accepts less than 5 units of difference: 10 to the power of 1, halved.
 * Projecting to pixels and back is not exact.
 */
const near = ({ x, y }: Vec2) => ({ x: expect.closeTo(x, -1), y: expect.closeTo(y, -1) });

describe('mouse', () => {
  test('a right click walks, or attacks a hero even by its head', async () => {
    const { battle, input, point, press, orders } = await sitDown();
    // Shift and Ctrl both queue the way, which flag 1 shows.
    press(2, { shiftKey: true });
    press(2, { ctrlKey: true });
    point(ENEMY, {}, 1.8);
    expect(input.getCursorKind()).toBe('hover_enemy');
    press(2);
    expect(orders()).toMatchObject([
      { type: Move, flags: 1, ...near(GROUND) },
      { type: Move, flags: 1, ...near(GROUND) },
      { type: AttackUnit, targetId: battle.enemy.id },
    ]);
  });

  test('among units that touch, a right click attacks the minion that it hits, or the hero whom it just misses', async () => {
    const { battle, point, press, orders } = await sitDown();
    // The two minions are about 71 apart. The third stands 75 from the hero, and pointing at it
    // attacks the hero: that is why battle.enemy is expected twice.
    const places = [
      { x: 7500, y: 7500 },
      { x: 7550, y: 7550 },
      { x: ENEMY.x + 75, y: ENEMY.y },
    ];
    const [first, second, besideHero] = places.map((at) => laneMinion(battle.host, 'red', 'melee', at));
    battle.play(0.3);
    for (const unit of [first!, second!, battle.enemy, besideHero!]) {
      point(unit);
      press(2);
    }
    const struck = [first!, second!, battle.enemy, battle.enemy];
    expect(orders()).toMatchObject(struck.map(({ id }) => ({ type: AttackUnit, targetId: id })));
  });

  test('whoever points at the body of an enemy in the air means the place below it', async () => {
    const { battle, point, key, press, orders } = await sitDown();
    applyCc(battle.enemy, { type: 'airborne', duration: 1.2, sourceId: 0 }, battle.host.world.timeSec);
    battle.play(0.7);
    // The height is wanted in metres, so z is divided by 100 to get that of his feet, and 1.7 more
    // is on his body. After 0.7 of the 1.2 seconds, he is still in the air.
    point(ENEMY, {}, battle.enemy.z / 100 + 1.7);
    key('KeyE');
    press(2);
    expect(orders()).toMatchObject([
      { type: Cast, slot: 2, target: near(ENEMY) },
      { type: AttackUnit, targetId: battle.enemy.id },
    ]);
  });

  test('a right click on any part of the baron attacks him', async () => {
    const { battle, press, orders } = await sitDown({ battle: { enemy: { x: 900, y: 900 } } });
    const { id, parts } = await showEpicMonster(battle.client, 'boss_baron', ENEMY);
    for (const { x, y } of parts) press(2, { clientX: x * VIEW.width, clientY: y * VIEW.height });
    expect(orders()).toEqual(parts.map(() => ({ type: AttackUnit, targetId: id, flags: 0 })));
  });

  test('a right click on a spirit crystal walks there to collect it', async () => {
    const { battle, input, point, press, orders } = await sitDown();
    battle.host.world.spawnSpiritCrystal(GROUND.x, GROUND.y);
    battle.play(0.3);
    point(GROUND);
    expect(input.getCursorKind()).toBe('default');
    press(2);
    expect(orders()).toMatchObject([{ type: Move, ...near(GROUND) }]);
  });

  test('in a wave, a right click finds the ward or crystal that it hits, also from a minion beside it', async () => {
    const { battle, point, press, orders } = await sitDown();
    const { world } = battle.host;
    const crystal = world.spawnSpiritCrystal(GROUND.x, GROUND.y);
    const ward = placeWard(world, battle.enemy, 'control', 7200, 7000, 60, 5000)!;
    for (const unit of [crystal, ward]) {
      const at = { x: unit.x + 60, y: unit.y };
      const minion = laneMinion(battle.host, 'red', 'melee', { ...at, base: { ms: 0 } });
      battle.play(0.3);
      // The minion is pointed at first and becomes the hovered unit, which could win by being
      // preferred. The second point lies 22 from the crystal or ward and 38 from the minion, and
      // the nearer one has to be found.
      point(minion);
      point({ x: unit.x + 22, y: unit.y });
      press(2);
    }
    expect(orders()).toMatchObject([{ type: Move }, { type: AttackUnit, targetId: ward.id }]);
  });

  test('a right click on a hero attacks him, also from the plant beside him', async () => {
    const { battle, point, press, orders } = await sitDown();
    const plant = battle.host.world.spawnSpiritFruitPlant(ENEMY.x + 75, ENEMY.y);
    battle.play(0.3);
    point(plant);
    point({ x: ENEMY.x + 30, y: ENEMY.y });
    press(2);
    expect(orders()).toMatchObject([{ type: AttackUnit, targetId: battle.enemy.id }]);
  });

  test('a held button follows the pointer, seldom while that rests, and not after the window is left', async () => {
    const { point, press, wait, orders } = await sitDown();
    press(2);
    // The press gives one order and 260 ms of rest one more. After the move below, a third is
    // expected within 20 ms, and blur then ends the repetition through releaseAll.
    wait(260);
    expect(orders()).toHaveLength(2);
    point({ x: 7000, y: 7300 }, { buttons: 2 });
    wait(20);
    expect(orders()).toHaveLength(3);
    window.dispatchEvent(new Event('blur'));
    wait(500);
    expect(orders()).toHaveLength(3);
  });

  test('a queued way stays queued, however long the button is held', async () => {
    const { press, wait, orders } = await sitDown();
    press(2, { shiftKey: true });
    wait(500);
    expect(orders()).toMatchObject([{ type: Move, flags: 1 }]);
  });

  test.each([
    ['recall', 'KeyB', Recall],
    ['halt', 'KeyS', Stop],
  ])('a held button breaks off no %s', async (_, code, type) => {
    const { press, key, wait, orders } = await sitDown({ battle: { modeId: 'classic_5v5' } });
    // The right button is not released here. If its repetition went on, a Move would follow and be
    // the last order.
    press(2);
    key(code);
    wait(500);
    expect(orders().at(-1)).toEqual({ type });
  });

  test('a left click selects whom it hits, and orders nothing', async () => {
    const { battle, point, press, orders } = await sitDown();
    const selected = [ENEMY, GROUND].map((place) => {
      point(place);
      press(0);
      return battle.client.selectedTargetId;
    });
    expect([selected, orders()]).toEqual([[battle.enemy.id, null], []]);
  });

  test('the left button works while the right one is held', async () => {
    const { input, point, press, key, orders } = await sitDown();
    press(2);
    key('Backquote');
    key('KeyA');
    // The left button goes down as a move with button 0 and buttons 3, as browsers report it while
    // the right one (2) is held. takeChord finds the new bit and calls press, which uses up the
    // armed attack move.
    point(GROUND, { button: 0, buttons: 3 });
    expect(orders().at(-1)).toMatchObject({ type: AttackMove, flags: 1 });
    expect(input.attackMoveArmed).toBe(false);
  });

  test('the ping wheel sends the selected ping, and a right click only closes it', async () => {
    const callbacks = { onLocalPing: vi.fn(), onPingWheelChange: vi.fn() };
    const { input, point, press, release, key, orders } = await sitDown({ callbacks });
    press(0, { altKey: true });
    release(0);
    expect(callbacks.onLocalPing, 'the own map shows it, too').toHaveBeenCalledOnce();
    expect(callbacks.onPingWheelChange).toHaveBeenLastCalledWith(undefined);
    key('KeyG');
    press(0);
    // The key repeats and comes up while the wheel is open. Neither may arm the ping mode again,
    // or the next left click would open another wheel.
    key('repeat+KeyG');
    key('KeyG', 'keyup');
    // The pointer moves by 200 to choose OnMyWay, but the ping keeps the place where the wheel was
    // opened, GROUND.
    point({ x: GROUND.x + 200, y: GROUND.y }, { buttons: 1 });
    release(0);
    expect(input.isPingModeArmed()).toBe(false);
    press(0, { altKey: true });
    press(2);
    release(0);
    expect(orders()).toMatchObject([
      { type: Ping, pingType: PingType.Danger },
      { pingType: PingType.OnMyWay, ...near(GROUND) },
    ]);
  });

  test('an open shop blocks the mouse in the world and the keys of skills', async () => {
    const onToggleShop = vi.fn();
    const { input, press, key, orders } = await sitDown({ castMode: 'normal', callbacks: { onToggleShop } });
    key('KeyE');
    input.setUiState({ shopOpen: true });
    press(2);
    key('KeyR');
    key('ctrl+KeyZ');
    key('Escape');
    expect(orders()).toEqual([{ type: Undo }]);
    expect(onToggleShop).toHaveBeenCalledOnce();
  });

  test('a slip onto the Back button of the mouse opens no menu, but may close the shop', async () => {
    const { input, press } = await sitDown();
    // Button 3 is Back. keepFromBack prevents buttons above 2 unless a panel blocks the world, so
    // false means that the browser stays on the page.
    const goesBack = () =>
      window.dispatchEvent(Object.assign(new Event('mouseup', { cancelable: true }), { button: 3 }));
    expect(press(2), 'browsers go on to report the other buttons').toBe(true);
    expect(goesBack()).toBe(false);
    input.setUiState({ shopOpen: true });
    expect(goesBack()).toBe(true);
  });

  test('during the opening flight, only what needs a place on the ground has to wait', async () => {
    const { battle, press, release, key, orders } = await sitDown({
      battle: { openingMeteorIntroEnabled: true },
    });
    const act = () => {
      press(2);
      // Otherwise the held button would repeat its order and add Moves to those expected later.
      release(2);
      key('KeyF');
      key('KeyS');
    };
    act();
    expect(orders()).toMatchObject([{ type: Stop }]);
    battle.play(8);
    act();
    expect(orders().slice(1)).toMatchObject([{ type: Move }, { type: Cast }, { type: Stop }]);
  });

  test('the key of the skill codex works in the menu that names it, and over no other window', async () => {
    const onToggleSkillDetails = vi.fn();
    const { input, key } = await sitDown({ callbacks: { onToggleSkillDetails } });
    // The count is checked in both rounds: the first press, with the menu open, makes one call,
    // and the second, over another window, must add none.
    for (const menuOpen of [true, false]) {
      input.setUiState({ modalOpen: true, menuOpen });
      key('KeyK');
      expect(onToggleSkillDetails).toHaveBeenCalledOnce();
    }
  });

  test('the key that opens the wave command closes it, but no other window', async () => {
    const onToggleMinionDoctrine = vi.fn();
    const { input, key } = await sitDown({ callbacks: { onToggleMinionDoctrine } });
    key('KeyO');
    for (const doctrineOpen of [true, false]) {
      input.setUiState({ modalOpen: true, doctrineOpen });
      key('KeyO');
      expect(onToggleMinionDoctrine).toHaveBeenCalledTimes(2);
    }
  });

  test('positions are right in a view that is rotated for a portrait screen', async () => {
    const onPingWheelChange = vi.fn();
    const { input, press, point } = await sitDown({
      isVirtualLandscapeActive: () => true,
      callbacks: { onPingWheelChange },
    });
    // Rotated by a quarter turn, the view's x runs along clientY and its y against clientX: 180 /
    // 720 gives 0.25, and clientX 1280 gives 0.
    press(0, { clientX: VIEW.width, clientY: VIEW.height / 4 });
    expect([input.pointer.nx, input.pointer.ny]).toEqual([0.25, 0]);
    // By the same rule, (640, 360) becomes x 360 and y 1280 - 640 = 640. Moving to clientY 460
    // below is then 100 along x, the direction of OnMyWay.
    press(0, { clientX: 640, clientY: 360, altKey: true });
    expect(onPingWheelChange).toHaveBeenLastCalledWith(
      expect.objectContaining({ originX: 360, originY: 640 }),
    );
    point(GROUND, { clientX: 640, clientY: 460, buttons: 1 });
    expect(input.mouse.wheel?.selectedPing).toBe(PingType.OnMyWay);
  });
});

describe('keys', () => {
  const ON_GROUND = { type: Cast, slot: 2, target: { kind: CastTargetKind.Point, ...near(GROUND) } };

  test('each gives its order', async () => {
    const { battle, key, orders } = await sitDown();
    // A case without an order must give none, such as Q, which finds no enemy at the pointer.
    // Among the casts, flags 3 comes with Alt, which casts on the hero himself, and flags 1 with a
    // quick cast.
    const cases: [string, object?][] = [
      ['ctrl+KeyQ', { type: LevelUp, slot: 0 }],
      ['alt+shift+KeyE', { type: LevelUp, slot: 2 }],
      ['alt+KeyW', { type: Cast, slot: 1, flags: 3, target: { targetId: battle.hero.id } }],
      ['KeyE', { ...ON_GROUND, flags: 1 }],
      ['repeat+KeyE'],
      ['KeyQ'],
      ['KeyW', { slot: 1, flags: 1, target: { targetId: battle.hero.id } }],
      ['KeyR', { type: Cast, slot: 3, target: { kind: CastTargetKind.Self } }],
      ['KeyF', { type: Cast, slot: 5, target: { kind: CastTargetKind.Direction } }],
      ['ctrl+KeyF'],
      ['Digit2', { type: UseItem, slot: 7 }],
      ['Digit4', { type: Cast, slot: 12 }],
      ['alt+Digit4', { type: Cast, slot: 12, flags: 3, target: { targetId: battle.hero.id } }],
      ['shift+KeyX', { type: AttackMove, flags: 2 }],
      ['KeyS', { type: Stop }],
      ['KeyH', { type: Hold }],
      ['KeyB', { type: Recall }],
    ];
    for (const [chord, order] of cases) {
      const before = orders().length;
      key(chord);
      expect(orders().slice(before), chord).toMatchObject(order ? [order] : []);
    }
    // Each pair holds the results of keydown and keyup, where true leaves the event to the
    // browser. Alt and M are prevented both times, while Ctrl+T stays with the browser.
    const isLeft = ['AltLeft', 'KeyM', 'ctrl+KeyT'].map((chord) => [key(chord), key(chord, 'keyup')]);
    expect(isLeft, 'the browser opens no menu and searches nothing').toEqual([
      [false, false],
      [false, false],
      [true, true],
    ]);
  });

  test('some are for the screen, and none works while the player types', async () => {
    const told: unknown[][] = [];
    const names = [
      'onOpenChat',
      'onScoreboardChange',
      'onToggleStats',
      'onCameraLockChange',
      'onToggleShop',
      'onPauseToggle',
    ];
    // The calls of all callbacks go into one list, so their order is checked as well. The repeated
    // Tab adds no entry.
    const callbacks = Object.fromEntries(
      names.map((name) => [name, (...values: unknown[]) => void told.push([name, ...values])]),
    );
    const { input, key, orders } = await sitDown({ callbacks });
    const chords = ['Enter', 'shift+Enter', 'Tab', 'repeat+Tab', 'KeyC', 'KeyY', 'KeyP', 'Escape'];
    for (const chord of chords) key(chord);
    key('Tab', 'keyup');
    expect(told).toEqual([
      ['onOpenChat', undefined],
      ['onOpenChat', true],
      ['onScoreboardChange', true],
      ['onToggleStats'],
      ['onCameraLockChange', false],
      ['onToggleShop'],
      ['onPauseToggle'],
      ['onScoreboardChange', false],
    ]);
    told.length = 0;
    input.setUiState({ chatFocused: true });
    for (const chord of [...chords.slice(0, -1), 'KeyR', 'KeyB']) key(chord);
    expect([told, orders()]).toEqual([[], []]);
  });

  test('a ward aimed too far away is placed at the limit of its range', async () => {
    const { key, point, orders } = await sitDown();
    point({ x: HERO.x + 800, y: HERO.y });
    key('Digit4');
    expect(orders()).toMatchObject([{ slot: 12, target: near({ x: HERO.x + 600, y: HERO.y }) }]);
  });

  test('a ward ordered during a dash away from its place is placed as near to it as the hero then reaches', async () => {
    const { battle, key, point } = await sitDown({
      battle: { hero: { ...HERO, level: 6, heroId: 'libai' } },
    });
    const { client, host } = battle;
    vi.mocked(client.sendCommand).mockImplementation((order) => client.commands.send(order));
    point(ENEMY);
    key('KeyQ');
    battle.play(0.1);
    // This place is 450 from where the hero started, on the side away from his dash, and so at
    // first within the 600 that a ward reaches. A dash of 400 would leave it 850 away.
    point({ x: HERO.x - 450, y: HERO.y });
    key('Digit4');
    battle.play(1);
    expect(host.world.units.filter(({ kind }) => kind === 'ward')).toHaveLength(1);
  });

  test('a shot at an enemy goes where the player points, but during a flash to the enemy himself', async () => {
    const spells = ['s_snowball', 's_flash'];
    const { battle, key, point, wait, orders } = await sitDown({
      battle: { hero: { ...HERO, level: 6, heroId: 'libai', spells } },
      localSpells: spells,
    });
    const { client, enemy, hero } = battle;
    vi.mocked(client.sendCommand).mockImplementation((order) => client.commands.send(order));
    // The match refuses this dash.
    hero.skills!.Q.cooldownRemaining = 5;
    battle.play(0.1);
    point(ENEMY);
    // W follows each of the other keys. After the refused dash and after the snowball it is aimed
    // in a direction; after the flash it names the enemy; half a second later it is a direction
    // again.
    for (const code of ['KeyQ', 'KeyW', 'KeyD', 'KeyW', 'KeyF', 'KeyW']) key(code);
    wait(500);
    key('KeyW');
    const ahead = { kind: CastTargetKind.Direction };
    const shots = orders().filter((order) => order.type === Cast && order.slot === 1);
    expect(shots).toMatchObject([
      { target: ahead },
      { target: ahead },
      { target: { kind: CastTargetKind.Unit, targetId: enemy.id } },
      { target: ahead },
    ]);
  });

  test.each([
    ['the hand moves', { x: GROUND.x, y: GROUND.y }, 0],
    ['it has had time to', null, 500],
  ])(
    'a mouse that rests on a unit still means it just after a flash, though the view has moved on, until %s',
    async (_, place, restMs) => {
      const desk = await sitDown({ localSpells: FLASH_FIRST });
      const { battle, input, key, point, press, wait, orders } = desk;
      const { client, enemy } = battle;
      vi.mocked(client.sendCommand).mockImplementation((order) => client.commands.send(order));
      // A locked camera moves along with the hero, so after the flash the same pixel shows other
      // ground.
      client.camera.setLocked(true);
      point(ENEMY);
      key('KeyD');
      battle.play(0.25);
      for (const code of ['KeyQ', 'KeyE']) key(code);
      press(2);
      const { id: targetId } = enemy;
      // The flash itself is left out. Q, E and the right click all still mean the enemy, E by the
      // place where the client sees him now.
      expect(orders().slice(1)).toMatchObject([
        { slot: 0, target: { targetId } },
        { slot: 2, target: near(client.latestUnitById.get(targetId)!) },
        { type: AttackUnit, targetId },
      ]);
      // The next leap goes where the mouse is.
      expect(input.pointer.aimPoint(true)).toEqual(input.pointer.groundPoint());
      // One case moves the mouse at once, the other rests for 500 ms. After either, E goes to the
      // ground under the pointer.
      if (place) point(place);
      wait(restMs);
      key('KeyE');
      expect(orders().at(-1)).toMatchObject({ slot: 2, target: near(input.pointer.groundPoint()!) });
    },
  );

  test('whoever flashes past a minion and clicks without moving the mouse goes on', async () => {
    const { battle, key, point, press, orders } = await sitDown({ localSpells: FLASH_FIRST });
    const { client, host } = battle;
    vi.mocked(client.sendCommand).mockImplementation((order) => client.commands.send(order));
    client.camera.setLocked(true);
    const minion = laneMinion(host, 'red', 'melee', { x: HERO.x + 250, y: HERO.y + 250 });
    battle.play(0.2);
    point(minion);
    key('KeyD');
    battle.play(0.25);
    // The pointer has not moved since it was on the minion. Unlike the enemy hero in the test
    // before, the minion is not kept as the target.
    press(2);
    expect(orders().at(-1)).toMatchObject({ type: Move });
  });

  test('over the minimap, only casts go to the place that it shows there', async () => {
    const { input, press, key, orders } = await sitDown();
    const place = { x: 2000, y: 1500 };
    // Set by hand, as if the pointer were over the minimap. Its pixels still belong to GROUND,
    // which the right click uses, while the cast takes the place from the map.
    input.pointer.minimap = { element: { matches: () => true } as never, place };
    key('KeyE');
    press(2);
    expect(orders()).toMatchObject([
      { type: Cast, target: place },
      { type: Move, ...near(GROUND) },
    ]);
  });

  test('a mouse that rests while a panel closes aims where it is', async () => {
    const { input, key, point, orders } = await sitDown();
    input.setUiState({ modalOpen: true });
    // The move happens while the window blocks the world. feedPointer updates the pointer all the
    // same, so no new move is needed once it closes.
    point(GROUND);
    input.setUiState({ modalOpen: false });
    key('KeyE');
    expect(orders()).toMatchObject([ON_GROUND]);
  });

  test('the camera is set free, pans at the edge, and comes back while its key is held', async () => {
    const { battle, point, key } = await sitDown();
    const { camera } = battle.client;
    camera.setLocked(true);
    key('KeyY');
    point(GROUND, { clientX: VIEW.width, clientY: VIEW.height / 2 });
    battle.play(1);
    expect(camera.getFocusCore().x).toBeGreaterThan(HERO.x + 500);
    key('Space');
    battle.play(1);
    expect(camera.getFocusCore()).toMatchObject(near(HERO));
  });

  test('the camera looks at an ally while his key is held, and the wheel brings it nearer', async () => {
    const ally = { playerId: 'ally', heroId: 'libai', team: 'blue' as const, x: 4000, y: 4000 };
    const { battle, input, key } = await sitDown({ battle: { others: [ally] } });
    const { camera } = battle.client;
    const seen = ['keydown', 'keyup'].map((type) => {
      key('F2', type);
      battle.play(1);
      return camera.getFocusCore();
    });
    expect(seen).toMatchObject([near(ally), near(HERO)]);
    const before = camera.getTargetDistanceMeters();
    // This event is not dispatched, so its target is null and no panel is assumed under it. A
    // negative deltaY zooms in.
    const turn = Object.assign(new Event('wheel'), { deltaY: -100, deltaMode: 0 });
    input.mouse.turnWheel(turn as WheelEvent);
    expect(camera.getTargetDistanceMeters()).toBeLessThan(before);
  });

  test('at the edge, a free camera moves over a panel, but not off the minimap or a button', async () => {
    const { battle, input } = await sitDown();
    const { camera } = battle.client;
    const moveOver = (control: object | null) => {
      // A target other than the battle's element whose matches says no counts as a panel. closest
      // then decides whether it is a control: null lets the camera run on, an object stops it.
      const target = Object.assign(new Element(), { matches: () => false, closest: () => control });
      // Called directly, because dispatching would set the target itself.
      input.mouse.move({ clientX: VIEW.width, clientY: VIEW.height / 2, buttons: 0, target } as never);
      const { x } = camera.getFocusCore();
      battle.play(0.5);
      return camera.getFocusCore().x - x;
    };
    camera.setLocked(false);
    expect(moveOver(null)).toBeGreaterThan(500);
    expect(moveOver({})).toBe(0);
  });

  test('a skill that is bound to a fixed letter is cast', async () => {
    const { key, orders } = await sitDown({
      keybinds: rebindKey(rebindKey({}, 'skill_e', 'KeyK'), 'skill_r', 'KeyO'),
    });
    key('KeyK');
    key('KeyO');
    expect(orders()).toMatchObject([ON_GROUND, { slot: 3 }]);
  });

  test('an aim that needs a unit waits for a click on one', async () => {
    const { battle, input, point, press, key, orders } = await sitDown({ castMode: 'normal' });
    const shown = vi.spyOn(battle.client.indicators, 'setActiveIndicator');
    key('KeyQ');
    press(0);
    expect([input.getAimingSlot(), orders()]).toEqual([0, []]);
    point(ENEMY);
    expect(shown.mock.lastCall?.[0]).toMatchObject({ kind: 'target', snapped: true, tone: 'enemy' });
    press(0);
    expect(orders()).toMatchObject([{ slot: 0, flags: 0, target: { targetId: battle.enemy.id } }]);
    expect(shown).toHaveBeenLastCalledWith(null);
  });

  test('a quick cast beside all units tells that it needs one, unless it is not ready anyway', async () => {
    const { battle, point, key, orders } = await sitDown();
    const toast = vi.spyOn(battle.client.hud, 'pushHudToast');
    const told = () => toast.mock.calls.map(([, , english]) => english);
    key('KeyQ');
    expect([orders(), told()]).toEqual([[], ['Point at a target first']]);
    // Set on the host; the client learns of it while 0.3 seconds are played. The second press then
    // adds no message, so the count stays 1.
    battle.hero.mp = 0;
    battle.play(0.3);
    key('KeyQ');
    expect(told()).toHaveLength(1);
    point(ENEMY);
    key('KeyQ');
    expect([orders().length, told().length]).toEqual([1, 1]);
  });

  test('an aim beyond the range lies where the skill will land', async () => {
    const { battle, point, key } = await sitDown({
      castMode: 'normal',
      battle: { hero: { ...HERO, level: 6, heroId: 'libai' } },
    });
    const shown = vi.spyOn(battle.client.indicators, 'setActiveIndicator');
    key('KeyQ');
    point({ x: HERO.x + 900, y: HERO.y });
    expect(shown.mock.lastCall?.[0]).toMatchObject({ targetX: expect.closeTo(HERO.x + 525, -1) });
  });

  test('an aim with indicator is cast when its key comes up, or when the next one goes down', async () => {
    const { key, orders } = await sitDown({ castMode: 'quickIndicator' });
    key('KeyE');
    expect(orders()).toEqual([]);
    // The release casts the first aim. The second is still open when R goes down, which casts it
    // before R itself.
    key('KeyE', 'keyup');
    key('KeyE');
    key('KeyR');
    expect(orders()).toMatchObject([ON_GROUND, ON_GROUND, { slot: 3 }]);
  });

  test('a key that cools down takes no aim back', async () => {
    const { battle, key, orders } = await sitDown({ castMode: 'quickIndicator' });
    const { session } = battle.client;
    // Slots 3 to 5 have 9 seconds left, E in slot 2 has none. The presses of R and F are sent
    // anyway, but must not cast the open aim, so E comes last, with its keyup.
    const detail = { ...session.getSelfHeroHudDetail()!, cooldownsSec: [0, 0, 0, 9, 9, 9] };
    vi.spyOn(session, 'getSelfHeroHudDetail').mockReturnValue(detail);
    for (const code of ['KeyE', 'KeyR', 'alt+KeyR', 'KeyF']) key(code);
    key('KeyE', 'keyup');
    expect(orders()).toMatchObject([{ slot: 3 }, { slot: 3 }, { slot: 5 }, ON_GROUND]);
  });

  test('a shot across the map opens a scope, which targets only heroes and closes by itself', async () => {
    const { battle, input, point, press, key, wait, orders } = await sitDown();
    const lyra = sharedHeroRegistry.get('lyra')!;
    // A range of 2500 instead of the usual one makes Q a shot across the map, so its first press
    // opens the scope even in quick mode.
    const skills = { ...lyra.skills, Q: { ...lyra.skills.Q, castRange: 2500 } };
    vi.spyOn(sharedHeroRegistry, 'get').mockReturnValue({ ...lyra, skills });
    const scope = vi.spyOn(battle.client.overlay3d, 'setTacticalSniperAimState');
    key('KeyQ');
    // On bare ground there is no hero to hit, so this gives no order, and the scope stays open
    // until it runs out.
    press(0);
    expect(battle.client.camera.isTacticalSkillZoomActive()).toBe(true);
    wait(5000);
    expect([input.getAimingSlot(), battle.client.camera.isTacticalSkillZoomActive()]).toEqual([
      undefined,
      false,
    ]);
    expect(scope).toHaveBeenLastCalledWith(null);
    key('KeyQ');
    point(ENEMY);
    key('KeyQ');
    expect(orders()).toMatchObject([{ slot: 0, flags: 0, target: { targetId: battle.enemy.id } }]);
  });

  test('only what can be cast when the order arrives is aimed', async () => {
    const { battle, input, key } = await sitDown({ castMode: 'normal' });
    const { session } = battle.client;
    const detail = session.getSelfHeroHudDetail()!;
    const now = vi.spyOn(session, 'getSelfHeroHudDetail');
    // With mp 0 or 3 seconds of cooldown, E starts no aim; with 0.2 seconds it does, because the
    // skill may be ready once the order arrives.
    const slots = [{ mp: 0 }, { cooldownsSec: [0, 0, 3] }, { cooldownsSec: [0, 0, 0.2] }].map((state) => {
      now.mockReturnValue({ ...detail, ...state });
      key('KeyE');
      return input.getAimingSlot();
    });
    expect(slots).toEqual([undefined, undefined, 2]);
  });

  test.each([
    [100, 'shows the place for a while'],
    [400, 'ends with the press'],
  ])('a press of %i ms on the minimap %s', async (heldMs) => {
    const { battle, input } = await sitDown();
    const { camera, platform } = battle.client;
    const now = vi.spyOn(platform, 'now').mockReturnValue(10_000);
    input.handleMinimapLeftAction(9000, 9000, true);
    // Only the platform's clock tells how long the press lasted. After 100 ms the view stays with
    // a timer of 3, after 400 ms the timer is 0 at once.
    now.mockReturnValue(10_000 + heldMs);
    input.handleMinimapLeftEnd();
    expect(camera.minimapPeekTimer).toBe(heldMs === 100 ? 3 : 0);
  });

  test('another order ends an aim, so that no click casts it later', async () => {
    const { input, key, press } = await sitDown({ castMode: 'normal' });
    for (const order of ['KeyA', 'KeyX', 'KeyS', 'KeyR', 'alt+KeyW', 'right click']) {
      key('KeyE');
      // Each round begins with E, which also has to disarm the attack move that A has armed in the
      // round before.
      expect([input.getAimingSlot(), input.attackMoveArmed]).toEqual([2, false]);
      if (order === 'right click') press(2);
      else key(order);
      expect(input.getAimingSlot(), order).toBeUndefined();
    }
  });

  test('death ends an aim, so that no click casts it after the respawn', async () => {
    const { battle, input, key } = await sitDown({ castMode: 'normal' });
    key('KeyE');
    battle.hero.alive = false;
    battle.play(0.3);
    expect(input.getAimingSlot()).toBeUndefined();
  });

  test('a teleport tells when it unlocks, then goes to the nearest possible target on the minimap', async () => {
    const { battle, input, key, orders } = await sitDown({
      localSpells: ['s_tp', 's_flash'],
      battle: { modeId: 'classic_5v5' },
    });
    const turret = battle.client.latestUnits.find(({ kind, team }) => kind === 'turret' && team === 'blue')!;
    const toast = vi.spyOn(battle.client.hud, 'pushHudToast');
    key('KeyD');
    input.triggerSkillFromHud(4);
    expect(toast.mock.calls.map(([, , english]) => english)).toEqual(
      Array(2).fill('Teleport unlocks at level 6 and 3:00'),
    );
    expect(input.getAimingSlot()).toBeUndefined();

    // 180 seconds at 30 ticks a second make 5400, so both counters of the match agree on 3:00. The
    // hero has been level 6 from the start.
    Object.assign(battle.host.world, { tick: 5400, timeSec: 180 });
    battle.play(0.3);
    key('KeyD');
    // No possible target is near enough to this place, so the aim stays. 200 beside the turret is
    // near enough and casts.
    input.handleMinimapLeftAction(14_000, 14_000, true);
    expect(input.getAimingSlot()).toBe(4);
    input.handleMinimapLeftAction(turret.x + 200, turret.y, true);
    expect(input.getAimingSlot()).toBeUndefined();
    const { session } = battle.client;
    const channeling = { ...session.getSelfHeroHudDetail()!, channelKind: 'teleport' as const };
    vi.spyOn(session, 'getSelfHeroHudDetail').mockReturnValue(channeling);
    key('KeyD');
    expect(orders(), 'the second press ends it').toMatchObject([
      { type: Cast, slot: 4, target: { targetId: turret.id } },
      { type: Cast, slot: 4, target: { kind: CastTargetKind.Self } },
    ]);
  });

  test('a teleport pressed over the minimap goes to the turret shown there, not to one that the map hides', async () => {
    const { battle, input, key, orders } = await sitDown({
      localSpells: ['s_tp', 's_flash'],
      battle: { modeId: 'classic_5v5' },
    });
    const { world } = battle.host;
    const [hidden, meant] = world.allStructures.filter(
      ({ kind, team }) => kind === 'turret' && team === 'blue',
    );
    // One turret is moved to where the pointer is on the ground, under the minimap; the other is
    // 300 from the place that the map shows. Only the second may be chosen.
    Object.assign(hidden!, GROUND);
    Object.assign(world, { tick: 5400, timeSec: 180 });
    battle.play(0.3);
    const place = { x: meant!.x + 300, y: meant!.y };
    input.pointer.minimap = { element: { matches: () => true } as never, place };
    key('KeyD');
    expect(orders()).toMatchObject([{ type: Cast, target: { targetId: meant!.id } }]);
  });

  test('a spectator selects heroes by number, seeks, and cannot give orders', async () => {
    const onSpectateSeekDelta = vi.fn();
    const { battle, press, key, orders } = await sitDown({
      isSpectate: true,
      battle: { cameraMode: 'free' },
      callbacks: { onSpectateSeekDelta },
    });
    // Digit6 follows the enemy, and Digit0 leaves that as it is. Both chords with the arrow go
    // back by 60,000 ms, so a held key goes on seeking.
    const chords = ['Digit6', 'Digit0', 'KeyR', 'ctrl+shift+ArrowLeft', 'repeat+shift+ArrowLeft'];
    for (const chord of chords) key(chord);
    expect(key('ctrl+KeyS'), 'the browser saves no page').toBe(false);
    // With the free camera, the right button turns the view instead of walking, and mayPing is
    // false for spectators, so neither click gives an order.
    press(2);
    press(0, { altKey: true });
    expect(battle.client.camera.getFollowEntityId()).toBe(battle.enemy.id);
    expect(onSpectateSeekDelta.mock.calls).toEqual([[-60_000], [-60_000]]);
    expect(orders()).toEqual([]);
  });
});

describe('whether the pointer is on open ground, an own minion or a building in the fog', () => {
  const BEFORE_FOG = { x: 7913, y: 7799 };
  const MINION = { x: 7663, y: 7799 };
  const PLACES = [{ x: 7700, y: 7300 }, MINION, { x: 8987, y: 8618 }];

  interface Trial {
    name: string;
    key: string;
    /** Gives the hero what the key uses. */
    equip?(hero: Unit): void;
  }

  /** Names what starts neither an action nor an aim in one of these places. */
  async function findIdle(heroId: string, trials: readonly Trial[]): Promise<string[]> {
    // The only enemy hero is put far away, so a skill that strikes one enemy finds none and must
    // stay idle.
    const staged = { ...BEFORE_FOG, heroId, level: 18, spells: ['s_tp', 's_flash'] };
    const { battle, input, point, key } = await sitDown({
      battle: { modeId: 'classic_5v5', hero: staged, enemy: { x: 13_000, y: 2500 } },
    });
    const { client, hero, host } = battle;
    // The real sendCommand is needed again: the match has to judge each order.
    vi.mocked(client.sendCommand).mockRestore();
    laneMinion(host, 'blue', 'melee', MINION);
    // By now, heroes may teleport.
    Object.assign(host.world, { tick: 12_000, timeSec: 400 });
    const orders = vi.spyOn(host.world, 'applyCommand');
    const isAnswered = (code: string): boolean => {
      orders.mockClear();
      key(code);
      // Read before the aim is cleared. The clearing keeps it from reaching into the next trial.
      const isAiming = input.getAimingSlot() !== undefined;
      input.aiming.clear();
      const { calls, results } = orders.mock;
      // An aim is enough of an answer. Otherwise an order other than Activity must have been
      // accepted by the match, not merely sent.
      return isAiming || calls.some(([, { type }], i) => type !== 'Activity' && results[i]!.value.ok);
    };
    const works = ({ key: code, equip }: Trial) =>
      PLACES.every((place) => {
        // Earlier trials may have left the hero casting, dashing or somewhere else, so he is put
        // back and freed before each place.
        const atRest = { castState: null, activeDash: null, channelState: null, ccs: [], ccMask: 0 };
        Object.assign(hero, BEFORE_FOG, atRest);
        for (const skill of Object.values(hero.skills!)) skill.cooldownRemaining = 0;
        equip?.(hero);
        // The controller is told the spells from outside, so this follows equip, which may have
        // changed the first one.
        input.updateSettings(input.settings, {}, [hero.spells![0]!.spellId, 's_flash']);
        // Long enough for no double press.
        battle.play(0.5);
        point(place);
        return isAnswered(code);
      });
    // Keeps the order of the trials, on which the comparisons below depend.
    return trials.filter((trial) => !works(trial)).map(({ name }) => name);
  }

  test.each(DEFAULT_HERO_ROSTER)(
    '$id attacks, and only skills that strike one enemy wait for him',
    async (def) => {
      const trials = [...SKILL_KEYS, 'X'].map((name) => ({ name, key: `Key${name}` }));
      // The expected list comes from the hero's own definition. toEqual works both ways: a skill
      // of this kind that acts fails the test, and so does another that stays idle.
      const strikes = SKILL_KEYS.filter((name) => def.skills[name].targetType === 'enemyUnit');
      expect(await findIdle(def.id, trials)).toEqual(strikes);
    },
  );

  test('spells and items work, and only those that strike one enemy wait for him', async () => {
    const spells = [...SUMMONER_SPELLS.keys()].map((name) => ({
      name,
      key: 'KeyD',
      equip: (hero: Unit) => (hero.spells![0] = createSpellSlot(name)),
    }));
    // Only items with an active effect can answer a key. Each is put in the first place of the
    // bag, which Digit1 uses.
    const items = [...ITEM_DEFS_BY_ID.values()].filter(({ active }) => active);
    const bag = items.map(({ id: name }) => ({
      name,
      key: 'Digit1',
      equip: (hero: Unit) => (hero.inventory[0] = createInventoryItem(name, 0)),
    }));
    const strikes = ['s_ignite', 's_exhaust', 's_smite', 'i_botrk'];
    expect(await findIdle('lyra', [...spells, ...bag])).toEqual(strikes);
  });
});
