/*
 * Plays simulated matches against a real `BattleClient` over a delayed link and compares the hero
 * on the player's screen with the one in the match. `DistantPlayer` holds both sides and a clock
 * that only `run` moves: each display frame delivers the parcels that are due, ticks the match on
 * every second frame and then draws. Orders go through the client, while stuns, blows and
 * teleports are applied to the match directly, so the client learns of them only from frames. The
 * last test covers a local match, where nothing is predicted.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { BattleClient } from '#battle/client/battle-client';
import { FeedTransport } from '#battle/client/testing/feed-transport';
import { MatchFeed } from '#battle/client/testing/match-feed';
import { applyCc } from '#core/combat/crowd-control-effects';
import { dist } from '#core/kernel/geometry';
import type { CcType } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';
import { MoveFlags, type WireOrder } from '#shared/wire/command-record';
import { AnimState, CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/**
 * An order and the frame that answers it need at least 120 ms together, so whatever is seen sooner
 * must be predicted.
 */
const ONE_WAY_MS = 60;
const SCREEN_SEC = 1 / 60;
/** In the jungle west of the middle lane, surrounded by walls. */
const START = { x: 4600, y: 6200 };

/** A player of a real match with a slow connection: orders and frames arrive late. */
class DistantPlayer {
  readonly match: Scenario;
  /**
   * The match's own unit, always current. `shown` is the same hero as the client draws it.
   */
  readonly hero: Unit;
  readonly client: BattleClient;
  nowMs = 0;
  /** Whether everybody has loaded. */
  hasBegun = true;
  /** A hidden page draws nothing, but still receives frames. */
  isHidden = false;
  /**
   * While true, parcels pile up in both directions; afterwards all that are due arrive within one
   * display frame, in their old order.
   */
  isCutOff = false;
  /**
   * `run` uses this unless it is given a callback, so one assignment observes all later runs.
   */
  onScreen: (hero: Shown) => void = () => {};
  private readonly transport: FeedTransport;
  /**
   * Sorted by time without further effort, because the delay is constant and the clock never goes
   * back. Looking at the first parcel is therefore enough.
   */
  private readonly parcels: { atMs: number; deliver: () => void }[] = [];
  private ticks = 0;

  constructor(heroId = 'agis') {
    this.match = scenario({ map: 'real', structures: true, fog: true });
    this.hero = this.match.hero('blue', { heroId, ...START, level: 9 });
    // The tests cast from all four slots, and an unlearned skill would not be predicted.
    for (const key of ['Q', 'W', 'E', 'R'] as const) this.hero.skills![key].rank = 1;
    // Serves both directions. A parcel sent at 0 ms is due at 60 and arrives with the fourth
    // display frame, at about 67 ms.
    const link = (deliver: () => void) => {
      this.parcels.push({ atMs: this.nowMs + ONE_WAY_MS, deliver });
    };
    const feed = new MatchFeed(this.match.world, this.hero);
    this.transport = new FeedTransport(feed, 'online', { up: link, down: link, now: () => this.nowMs });
    this.client = new BattleClient(this.transport, { now: () => this.nowMs });
  }

  /** Advances the time; `onScreen` is called for each display frame. */
  run(seconds: number, onScreen = this.onScreen): this {
    const endMs = this.nowMs + seconds * 1000;
    // The millisecond of tolerance absorbs rounding in the summed frame times. Half a second has
    // to give 30 display frames, not 31.
    while (this.nowMs < endMs - 1) {
      this.nowMs += SCREEN_SEC * 1000;
      while (!this.isCutOff && this.parcels[0] && this.parcels[0].atMs <= this.nowMs)
        this.parcels.shift()!.deliver();
      // Every second display frame, so 30 ticks per second. The count stands still until the match
      // has begun.
      if (this.hasBegun && ++this.ticks % 2 === 0) this.transport.tick();
      // Parcels and ticks above go on for a hidden page; only the client's updates and drawing are
      // skipped.
      if (this.isHidden) continue;
      this.client.update(SCREEN_SEC);
      this.client.sampleInterpolatedUnits();
      const hero = this.client.getLastInterpolatedUnit(this.hero.id);
      if (hero) onScreen(hero);
    }
    return this;
  }

  order(order: WireOrder): this {
    this.client.sendCommand(order);
    return this;
  }

  /**
   * The offset counts from the predicted position, which can be ahead of the match's hero.
   */
  walk(dx: number, dy: number, flags = 0): this {
    const { x, y } = this.client.getPredictedLocalHeroPosition();
    return this.order({ type: WireCommandType.Move, x: x + dx, y: y + dy, flags });
  }

  cast(slot: number, dx: number, dy: number): this {
    const { x, y } = this.client.getPredictedLocalHeroPosition();
    const target = { kind: CastTargetKind.Point, x: x + dx, y: y + dy } as const;
    return this.order({ type: WireCommandType.Cast, slot, flags: 0, target });
  }

  /**
   * Changes only the match's hero, so the client hears of it no sooner than the link allows.
   */
  suffer(type: CcType, duration: number): this {
    applyCc(this.hero, { type, duration, magnitude: 0.5, sourceId: 0 }, this.match.world.timeSec);
    return this;
  }

  /**
   * Needs an earlier `run` that has drawn the hero; before that there is no unit to return.
   */
  get shown(): Shown {
    return this.client.getLastInterpolatedUnit(this.hero.id)!;
  }
}

type Shown = NonNullable<ReturnType<BattleClient['getLastInterpolatedUnit']>>;

/** What can happen to a hero whose player has a slow connection. */
const ADVENTURES: Record<string, (player: DistantPlayer) => void> = {
  'is steered with a stick': (player) => {
    // Almost a full circle, with a new direction every 0.07 s. The prediction reduces stick orders
    // to a direction, so the length of 200 has no effect on it.
    for (let angle = 0; angle < 6; angle += 0.4)
      player.walk(200 * Math.cos(angle), 200 * Math.sin(angle), MoveFlags.ANALOG).run(0.07);
  },
  'is slowed': (player) => player.walk(1900, 0).run(0.5).suffer('slow', 2).run(1.4),
  'is stunned on its way': (player) => player.walk(1500, 0).run(0.5).suffer('stun', 0.3).run(0.8),
  'is knocked back': (player) => {
    const { world } = player.match;
    // 300 units in 0.4 s average 12.5 per display frame, well below the widest step allowed.
    const blow = { mode: 'knockback', distance: 300, durationSec: 0.4, dirX: -1, dirY: 0 } as const;
    player.walk(1200, 0).run(0.5);
    world.primitives.applyDisplace(world.getPrimCtx(), player.hero, blow);
    player.run(0.6);
  },
  'is led by a bot': (player) => {
    player.walk(300, 0).run(1.5);
    // Given to the match and not through the client, so no pending order explains this movement.
    player.match.order(player.hero, { type: 'Move', x: START.x + 900, y: START.y + 100 });
    player.run(1);
  },
  'is sent on during a cast': (player) =>
    player.walk(900, 0).run(0.5).cast(3, 300, 0).run(0.1).walk(500, 300).run(0.5),
  'dashes to and fro': (player) => {
    player.walk(900, 0).run(0.5).cast(1, 350, 100).run(0.7);
    player.walk(300, 300).run(1).cast(2, -350, 0).run(0.7);
  },
};

describe('the local hero of an online match', () => {
  let player: DistantPlayer;
  // The half second lets the first frames arrive, so that the prediction is running and `shown`
  // exists when a test begins.
  beforeEach(async () => {
    player = new DistantPlayer();
    await player.client.connect();
    player.run(0.5);
  });

  it('starts at once and ends where the match has it', () => {
    player.walk(400, -100);
    player.run(0.1);
    // Only 100 ms have passed, too few for an answer from the match, so this distance is pure
    // prediction.
    expect(player.shown.x - START.x).toBeGreaterThan(25);
    expect(player.shown.animState).toBe(AnimState.Run);
    // The order reached the match 60 ms late, so its hero is still behind.
    expect(player.hero.x - START.x).toBeLessThan(player.shown.x - START.x);
    player.run(2);
    expect(dist(player.shown.x, player.shown.y, player.hero.x, player.hero.y)).toBeLessThan(1);
    expect(player.shown).toMatchObject({ animState: AnimState.Idle, vx: 0 });
  });

  it('waits for the match to begin, and then obeys', async () => {
    player = new DistantPlayer();
    // Has to be set before any `run`, or the match would start ticking.
    player.hasBegun = false;
    await player.client.connect();
    player.run(0.5).walk(400, -100);
    // Checked on each display frame: until the match begins, the order must not move the hero at
    // all.
    player.run(0.5, (hero) => expect(hero).toMatchObject(START));
    player.hasBegun = true;
    player.run(3);
    expect(dist(player.shown.x, player.shown.y, START.x + 400, START.y - 100)).toBeLessThan(20);
  });

  it('is where the match has it as soon as a hidden page is shown again', () => {
    player.walk(2000, -1500);
    player.run(0.3);
    player.isHidden = true;
    player.run(8);
    player.isHidden = false;
    // Exactly one display frame, so there is no time to glide to the right place.
    const left = player.run(SCREEN_SEC).shown;
    // Makes sure the hero really went far while hidden; otherwise the next check would prove
    // little.
    expect(dist(player.hero.x, player.hero.y, START.x, START.y)).toBeGreaterThan(1500);
    expect(dist(left.x, left.y, player.hero.x, player.hero.y)).toBeLessThan(100);
  });

  it('is where the match has it soon after a stall', () => {
    player.walk(2000, -1500);
    player.run(0.5);
    player.isCutOff = true;
    // Two seconds of orders that the match can't receive yet, while its own hero keeps following
    // the first one.
    for (const dx of [-400, 400, -400, 400]) {
      player.walk(dx, 0);
      player.run(0.5);
    }
    player.isCutOff = false;
    // The backlog is delivered at the start of this run, which leaves the client a tenth of a
    // second to catch up.
    const { shown, hero } = player.run(0.1);
    expect(dist(shown.x, shown.y, hero.x, hero.y)).toBeLessThan(100);
  });

  it('never jumps or slides while it turns about among walls', () => {
    const moves = [
      [900, 200],
      [-700, 500],
      [300, -900],
      [-900, -900],
      [0, 1200],
      [1500, 0],
    ];
    for (const [dx, dy] of moves) {
      // A copy, so the comparison holds even if the client updates its record in place.
      let last = { ...player.shown };
      player.walk(dx!, dy!);
      player.run(0.7, (hero) => {
        // The part of a step that the shown velocity doesn't explain. At 360 units per second a
        // step of 6 gives 0; a hidden correction would show up as a remainder.
        const slide = dist(hero.x - last.x, hero.y - last.y, hero.vx * SCREEN_SEC, hero.vy * SCREEN_SEC);
        expect(slide).toBeLessThan(1.5);
        last = { ...hero };
      });
    }
    expect(player.client.getLastReconciliation().action).toBe('ignore');
  });

  it.each(Object.entries(ADVENTURES))(
    'is shown without a jump, and beside the one of the match, when it %s',
    async (_name, act) => {
      // Replaces the player from `beforeEach` with one whose hero is needed for the casts.
      player = new DistantPlayer('wukong_jade');
      await player.client.connect();
      let widestStep = 0;
      let last: Shown | undefined;
      // Set before the first `run`, so that the runs inside each adventure are measured too.
      player.onScreen = (hero) => {
        if (last) widestStep = Math.max(widestStep, dist(hero.x, hero.y, last.x, last.y));
        last = { ...hero };
      };
      act(player.run(0.5));
      const { shown, hero } = player;
      // 35 units per display frame are 2100 per second, which leaves room for dashes but not for a
      // jump to a corrected place.
      expect(widestStep).toBeLessThan(35);
      expect(dist(shown.x, shown.y, hero.x, hero.y)).toBeLessThan(60);
    },
  );

  it('stops for its casts and then continues, as in the match', () => {
    player.walk(1200, 0);
    player.run(0.4);
    const target = { kind: CastTargetKind.Direction, angle: 1 } as const;
    player.order({ type: WireCommandType.Cast, slot: 0, flags: 0, target });
    const { x } = player.shown;
    player.run(0.4);
    // The cast is predicted to hold the hero, so it hardly moves on.
    expect(player.shown.x - x).toBeLessThan(12);
    player.run(0.5);
    // No second walking order was sent; the old course survives the cast and resumes.
    expect(player.shown.x - x).toBeGreaterThan(60);
    player.run(0.5);
    expect(player.client.getLastReconciliation().action).toBe('ignore');
  });

  it('stands still during a stun, and afterwards follows the order given in the meantime', () => {
    player.suffer('stun', 1).run(0.3);
    player.walk(600, 0);
    player.run(0.4);
    // 0.7 s into a stun of one second, the order given at 0.3 s must not have moved the hero.
    expect(player.shown.x).toBeCloseTo(START.x, 0);
    player.run(0.5);
    expect(player.shown.x - START.x).toBeGreaterThan(30);
    expect(player.client.getLastReconciliation().action).not.toBe('snap');
  });

  it('returns to its previous action if the match refuses an order', () => {
    // The client's prediction of a cast checks rank and cooldown but not mana, so it stops the
    // hero until the refusal arrives.
    player.hero.mp = 0;
    player.walk(1200, 0);
    player.run(0.4);
    const { x } = player.shown;
    const target = { kind: CastTargetKind.Direction, angle: 1 } as const;
    player.order({ type: WireCommandType.Cast, slot: 0, flags: 0, target });
    player.run(0.5);
    // Covers the short halt as well: once the refused order is forgotten, the hero has to walk on
    // along its earlier course.
    expect(player.shown.x - x).toBeGreaterThan(100);
  });

  it('walks until its target is in range, and turns to it', () => {
    const foe = player.match.hero('red', { x: START.x + 500, y: START.y });
    player.run(0.3);
    player.order({ type: WireCommandType.AttackUnit, targetId: foe.id, flags: 1 });
    player.run(0.2);
    expect(player.shown.x).toBeGreaterThan(START.x + 40);
    player.run(2);
    const gap = dist(player.shown.x, player.shown.y, foe.x, foe.y);
    // Range is measured between the edges, so both radii are taken off the distance of the
    // centres. The extra unit is tolerance.
    expect(gap - player.hero.radius - foe.radius).toBeLessThanOrEqual(player.hero.stats.range + 1);
    expect(dist(player.shown.x, player.shown.y, player.hero.x, player.hero.y)).toBeLessThan(2);

    // The target is in range, so the hero only has to turn.
    const { x, y } = player.shown;
    // Directly along positive y from the hero, which makes the expected facing a quarter turn,
    // `Math.PI / 2`.
    Object.assign(foe, { x, y: y + 150 });
    player.run(0.3);
    player.order({ type: WireCommandType.AttackUnit, targetId: foe.id, flags: 1 });
    // 50 ms are less than one trip over the link, so the turn can only come from the prediction.
    player.run(0.05);
    expect(player.shown.x).toBeCloseTo(x, 0);
    expect(player.shown.facing).toBeCloseTo(Math.PI / 2, 1);
  });

  it.each([
    ['to where it last saw its target', 12_000, 450],
    ['after a target that it sees again', START.x + 900, 550],
  ])('goes on steadily %s', (_name, foeX, far) => {
    const { match, hero } = player;
    const foe = match.hero('red', { x: START.x + 500, y: START.y });
    player.run(0.3);
    player.order({ type: WireCommandType.AttackUnit, targetId: foe.id, flags: 0 });
    player.run(0.3);
    let lag = 0;
    const noteLag = (shown: Shown) => {
      lag = Math.max(lag, dist(shown.x, shown.y, hero.x, hero.y));
    };
    // Far away and out of sight, so the client has just the last seen place to go by.
    Object.assign(foe, { x: 12_000, y: 12_000 });
    player.run(0.4, noteLag);
    Object.assign(foe, { x: foeX, y: START.y });
    player.run(1.6, noteLag);
    expect(lag).toBeLessThan(50);
    // The target vanished at 500. Getting past 450 shows that the hero went on to that place;
    // getting past 550 shows that it took up the chase again.
    expect(player.shown.x).toBeGreaterThan(START.x + far);
  });

  it('turns at once when a queued way replaces a chase', () => {
    const foe = player.match.hero('red', { x: START.x + 900, y: START.y });
    player.run(0.3);
    player.order({ type: WireCommandType.AttackUnit, targetId: foe.id, flags: 0 });
    player.run(0.4);
    // A queued order normally waits for the current way to end, but a chase of a single target is
    // replaced at once.
    player.order({ type: WireCommandType.Move, x: START.x, y: START.y, flags: MoveFlags.QUEUE });
    player.run(0.1);
    expect(player.shown.vx).toBeLessThan(0);
  });

  it('does not stop for a spirit crystal on its way', () => {
    player.match.world.spawnSpiritCrystal(START.x + 250, START.y);
    player.run(0.3);
    player.order({ type: WireCommandType.AttackMove, x: START.x + 600, y: START.y, flags: 0 });
    player.run(0.1);
    // A hero that halted to attack the crystal would still be near its start.
    expect(player.shown.x - START.x).toBeGreaterThan(25);
  });

  it('appears immediately at the destination of a blink or a recall', () => {
    player.match.world.setUnitPosition(player.hero.id, START.x + 900, START.y + 900);
    let widestStep = 0;
    let last = player.shown.x;
    player.run(0.3, ({ x }) => {
      // Nearly the whole 900 has to fall into a single display frame; a blended correction would
      // spread it over several.
      widestStep = Math.max(widestStep, x - last);
      last = x;
    });
    expect(widestStep).toBeCloseTo(900, 0);
    expect(player.client.getLastReconciliation().errorDist).toBe(0);
  });
});

it('follows only the frames in a match on this machine', async () => {
  const match = scenario();
  const hero = match.hero('blue');
  const transport = new FeedTransport(new MatchFeed(match.world, hero), 'offline_core');
  // The clock stands still, so nothing here can depend on elapsed time.
  const client = new BattleClient(transport, { now: () => 0 });
  await client.connect();
  client.sendCommand({ type: WireCommandType.Move, x: 4000, y: 3000, flags: 0 });
  client.update(0.1);
  // Still at the starting point after an order and an update, because no frame has come yet.
  expect(client.getPredictedLocalHeroPosition()).toMatchObject({ x: 3000, y: 3000 });
  for (let tick = 0; tick < 30; tick++) transport.tick();
  expect(client.getPredictedLocalHeroPosition().x).toBeCloseTo(hero.x, 0);
});
