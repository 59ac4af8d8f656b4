/*
 * Builds staged situations by name, so that chosen moments of movement, fighting, death and status
 * can be viewed repeatably. `openPlay` picks a factory from `PLAYS`, which lays out units around a
 * place through `hero`, `minion`, `wave` and `actor`. Each unit may carry an `act` function that
 * overwrites its fields for a given second of the play. Ids come from a counter shared by the
 * module, which `openPlay` resets before the factory runs.
 */
import { blankUnit } from '#battle/client/entity-view';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { Team } from '#core/model/basics';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

/** A staged situation: the positions of all units, and what each does at a given second. */
export interface Play {
  /**
   * Map position around which the factory arranges its units.
   */
  place: readonly [x: number, y: number];
  actors: Actor[];
}

export interface Actor {
  unit: InterpolatedUnit;
  /**
   * Changes the unit in place. `sec` is the time since the start of the play, not a step since the
   * last call. Without an `act`, the unit stays as it was built.
   */
  act?: (unit: InterpolatedUnit, sec: number) => void;
}

const HERO_IDS = [...HERO_DATA_TABLE.keys()];

const FORD = [7435, 7435] as const;
const LANE = [5950, 6150] as const;
const PAVED = [1900, 1900] as const;
/**
 * Unique within one play; two plays opened in turn use the same ids, so their units must not be
 * mixed.
 */
let nextId = 1;

/**
 * `changes` come last and override the defaults, so a caller that sets `hp` should set a fitting
 * `maxHp` too.
 */
function actor(changes: Partial<InterpolatedUnit>, act?: Actor['act']): Actor {
  const unit = { ...blankUnit(nextId++), radius: 60, maxHp: 1000, hp: 1000, ...changes };
  return { unit, act };
}

/**
 * The index wraps around the hero table, so any whole number from 0 up is valid. Health and level
 * vary with it to make the bars differ: index 0 has 2200 of 2400 at level 9, index 1 has 2070 at
 * level 10.
 */
function hero(index: number, team: Team, x: number, y: number, act?: Actor['act']): Actor {
  const heroId = HERO_IDS[index % HERO_IDS.length]!;
  const name = HERO_DATA_TABLE.get(heroId)!.name;
  // Radians, about half a turn apart, so that the two teams face each other along the map's
  // diagonal.
  const facing = team === 'blue' ? 0.8 : 3.9;
  const hp = 2200 - 130 * (index % HERO_IDS.length);
  return actor(
    {
      kind: 'hero',
      heroId,
      name,
      team,
      x,
      y,
      facing,
      hp,
      maxHp: 2400,
      mp: 500,
      maxMp: 800,
      level: 9 + (index % 5),
    },
    act,
  );
}

function minion(subType: number, team: Team, x: number, y: number, act?: Actor['act']): Actor {
  const facing = team === 'blue' ? 0.8 : 3.9;
  // Derived from the position rather than from chance, so the same layout gives the same health
  // bars each time.
  const hp = 280 + 40 * ((x + y) % 5);
  return actor({ kind: 'minion', subType, team, x, y, facing, hp, maxHp: 477, radius: 48 }, act);
}

/** Attacks every `period` seconds, alternating between two movements. */
function fights(period: number, offset = 0): NonNullable<Actor['act']> {
  // The whole part of `round` picks the movement and the fraction tells swing from pause. With a
  // period of 1.5 and no offset, Attack1 runs until 0.825 s, Idle until 1.5 s, then Attack2 until
  // 2.325 s.
  return (unit, sec) => {
    const round = (sec + offset) / period;
    const isSwinging = round % 1 < 0.55;
    const way = Math.floor(round) % 2 === 0 ? AnimState.Attack1 : AnimState.Attack2;
    unit.animState = isSwinging ? way : AnimState.Idle;
    unit.animRate = 1 / period / 0.65;
  };
}

/**
 * `slot` counts from 0, while `castSkillId` is one higher because 0 stands for no cast. Slot 3 has
 * a movement of its own. The cast includes second `at` but not the second at which it ends.
 */
function casts(slot: number, at: number, castSec: number): NonNullable<Actor['act']> {
  return (unit, sec) => {
    const isCasting = sec >= at && sec < at + castSec;
    unit.animState = isCasting ? (slot === 3 ? AnimState.Cast2 : AnimState.Cast1) : AnimState.Idle;
    unit.castSkillId = isCasting ? slot + 1 : 0;
    unit.castRemainSec = Math.max(0, at + castSec - sec);
    unit.castMaxSec = castSec;
  };
}

function runs(speed: number, angle: number): NonNullable<Actor['act']> {
  // Kept from the first call, because the unit's own position is overwritten below. Each actor
  // therefore needs its own `runs(...)`; a shared one would pull all units to the same start.
  let from: { x: number; y: number } | undefined;
  return (unit, sec) => {
    from ??= { x: unit.x, y: unit.y };
    unit.vx = speed * Math.cos(angle);
    unit.vy = speed * Math.sin(angle);
    // Computed from the start rather than added up, so the result doesn't depend on how many
    // frames were drawn before.
    unit.x = from.x + unit.vx * sec;
    unit.y = from.y + unit.vy * sec;
    unit.facing = angle;
    unit.animState = AnimState.Run;
    // The movement plays at normal rate at a speed of 345; a speed of 60 slows it to about 0.17.
    unit.animRate = speed / 345;
  };
}

/**
 * Sets a velocity but leaves the position alone, so the unit runs without leaving its spot. A
 * larger offset starts later.
 */
function runsOnTheSpot(offset: number): NonNullable<Actor['act']> {
  return (unit, sec) => {
    unit.animState = sec > offset ? AnimState.Run : AnimState.Idle;
    unit.vx = sec > offset ? 345 : 0;
    unit.animRate = 1;
  };
}

/**
 * Nothing is restored before `at`, so a unit that has died stays dead even if an earlier second is
 * asked for afterwards.
 */
function dies(at: number, isForgotten = false): NonNullable<Actor['act']> {
  return (unit, sec) => {
    if (sec < at) return;
    unit.alive = false;
    unit.hp = 0;
    unit.animState = AnimState.Death;
    unit.visible = !isForgotten;
  };
}

function wave(team: Team, x: number, y: number, act: (index: number) => Actor['act']): Actor[] {
  const ranks = [0, 0, 0, 1, 1, 1, 2];
  const back = team === 'blue' ? -1 : 1;
  return ranks.map((subType, index) => {
    // Rows of three stand 110, 240 and 370 from the centre, blue on the negative side and red on
    // the positive. Two waves with the same centre thus meet with their front rows 220 apart.
    const out = back * (110 + 130 * Math.floor(index / 3));
    const across = ((index % 3) - 1) * 115;
    return minion(
      subType,
      team,
      x + (out - across) * Math.SQRT1_2,
      y + (out + across) * Math.SQRT1_2,
      act(index),
    );
  });
}

/**
 * Factories rather than finished plays, so each opening gets fresh units and fresh `act` closures.
 * It also lets `status` use `STATUSES`, which is initialised further down.
 */
const PLAYS: Readonly<Record<string, (options: URLSearchParams) => Play>> = {
  /** A hero at eight moments a tenth of a second apart, to see the frames of a movement side by side. */
  strip: (options) => ({
    place: PAVED,
    actors: Array.from({ length: 8 }, (_, index) => {
      const movement = options.get('act') ?? 'attack';
      const offset = 0.1 * index;
      // A `way` of 1 shifts the attack by one full period and so shows Attack2 first. Deaths and
      // casts start earlier for higher indices: at 1.2 s, hero 0 is just beginning and hero 7 is
      // 0.7 s in. Any unknown word for `act` casts slot 3.
      const act =
        movement === 'attack'
          ? fights(1.5, offset + 1.5 * Number(options.get('way') ?? 0))
          : movement === 'run'
            ? runsOnTheSpot(offset)
            : movement === 'die'
              ? dies(1.2 - offset)
              : casts(movement === 'cast' ? 0 : 3, 1.2 - offset, 0.3);
      const x = PAVED[0] + (index - 3.5) * 230;
      const one = hero(Number(options.get('hero') ?? 0), 'blue', x, PAVED[1], act);
      if (options.has('minion')) {
        const rank = Number(options.get('minion'));
        // Turns the finished hero into a minion, keeping its name, health and `act`. `heroId` must
        // be cleared since the unit was built with one.
        Object.assign(one.unit, { kind: 'minion', subType: rank, heroId: undefined, radius: 48 });
      }
      // Comes after the minion option, so the monster's kind wins if both are given.
      if (options.has('monster')) {
        const templateIdx = Number(options.get('monster'));
        Object.assign(one.unit, {
          kind: 'monster',
          templateIdx,
          team: 'neutral',
          heroId: undefined,
          isLarge: true,
        });
      }
      one.unit.facing = Number(options.get('facing') ?? -0.9);
      return one;
    }),
  }),
  /** All heroes in a row, each slightly later in the same movement. */
  swing: () => ({
    place: FORD,
    actors: HERO_IDS.map((_, index) => {
      const x = FORD[0] + (index - 6) * 165;
      return hero(index, index % 2 ? 'red' : 'blue', x, FORD[1] + 120 * (index % 2), fights(1.5));
    }),
  }),
  // Slots 0 to 3 repeat along the row, so every fourth hero shows the other cast movement. All
  // cast from 0.3 s to 0.65 s.
  cast: () => ({
    place: FORD,
    actors: HERO_IDS.map((_, index) =>
      hero(
        index,
        'blue',
        FORD[0] + (index - 6) * 165,
        FORD[1] + 120 * (index % 2),
        casts(index % 4, 0.3, 0.35),
      ),
    ),
  }),
  run: () => ({
    place: FORD,
    actors: HERO_IDS.map((_, index) =>
      hero(index, 'blue', FORD[0] + (index - 6) * 165, FORD[1] + 120 * (index % 2), runs(345, 5.2)),
    ),
  }),
  status: () => ({
    place: PAVED,
    actors: STATUSES.map((status, index) => {
      // Seven to a row, with rows at 400, 0 and -400 from the centre. That holds 21 entries; a
      // 22nd would open a fourth row at -800.
      const x = PAVED[0] + ((index % 7) - 3) * 270;
      const one = hero(index, index % 2 ? 'red' : 'blue', x, PAVED[1] + 400 * (1 - Math.floor(index / 7)));
      // `status` is spread last, so an entry can replace the shared durations.
      Object.assign(one.unit, { ccDurationSec: 1.4, ccMaxDurationSec: 2, ...status });
      return one;
    }),
  }),
  teamfight: () => ({
    place: FORD,
    actors: [
      ...Array.from({ length: 10 }, (_, index) => {
        const team = index % 2 ? 'red' : 'blue';
        const back = team === 'blue' ? -1 : 1;
        // Even indices are blue and odd ones red, in five pairs 230 apart. Index 3 is red with
        // `out` 160 and `across` -230, which puts it about 276 higher in x and 49 lower in y.
        const out = back * (160 + 130 * (index % 3));
        const across = (Math.floor(index / 2) - 2) * 230;
        const at = [
          FORD[0] + (out - across) * Math.SQRT1_2,
          FORD[1] + (out + across) * Math.SQRT1_2,
        ] as const;
        const part = index === 4 ? dies(1.2) : index % 4 === 3 ? casts(3, 1, 0.5) : fights(1.3, 0.3 * index);
        const one = hero(index, team, ...at, part);
        // Survives the whole play, because none of the `act` functions used here touch `ccFlags`.
        if (index === 7) one.unit.ccFlags = WireCcFlags.STUN;
        if (index === 2) Object.assign(one.unit, { shield: 500, shieldType: 'magic' });
        return one;
      }),
      ...wave('blue', FORD[0] - 250, FORD[1] + 250, (index) => fights(1.4, 0.2 * index)),
      ...wave('red', FORD[0] - 250, FORD[1] + 250, (index) => fights(1.4, 0.25 * index)),
    ],
  }),
  lane: () => ({
    place: LANE,
    actors: [
      hero(0, 'blue', LANE[0] - 420, LANE[1] - 260, fights(1.4)),
      hero(4, 'red', LANE[0] + 420, LANE[1] + 330, runs(330, 3.4)),
      ...wave('blue', LANE[0], LANE[1], (index) => fights(1.5, 0.21 * index)),
      ...wave('red', LANE[0], LANE[1], (index) => (index === 1 ? dies(1.1) : fights(1.5, 0.27 * index))),
      actor({
        kind: 'turret',
        team: 'blue',
        x: 5046,
        y: 5400,
        hp: 3100,
        maxHp: 5000,
        radius: 88,
        name: '防御塔',
      }),
    ],
  }),
  // Deaths are staggered from 1.9 s down to 0.1 s in both rows, so one picture shows many stages.
  // At 1 s, heroes 3 to 5 have fallen and 0 to 2 still stand.
  death: () => ({
    place: LANE,
    actors: [
      ...Array.from({ length: 6 }, (_, index) =>
        hero(index, 'red', LANE[0] + (index - 2.5) * 260, LANE[1] + 150, dies(1.9 - 0.36 * index)),
      ),
      ...Array.from({ length: 7 }, (_, index) =>
        minion(index, 'blue', LANE[0] + (index - 3) * 200, LANE[1] - 180, dies(1.9 - 0.3 * index)),
      ),
    ],
  }),
  recall: () => ({
    place: [3300, 3500],
    actors: [
      hero(3, 'blue', 3300, 3500, (unit, sec) => {
        unit.animState = AnimState.Recall;
        unit.ccFlags = WireCcFlags.RECALLING;
        unit.channelKind = 'recall';
        unit.castMaxSec = 4;
        unit.castRemainSec = Math.max(0, 4 - sec);
      }),
      hero(9, 'blue', 2900, 3350, (unit, sec) => {
        // Dead at first and alive after 1.9 s. Both fields are derived anew on each call, so
        // unlike `dies` this also works backwards in time.
        unit.alive = sec > 1.9;
        unit.animState = unit.alive ? AnimState.Idle : AnimState.Death;
      }),
      hero(2, 'blue', 3750, 3700, (unit) => {
        unit.ccFlags = WireCcFlags.STEALTH;
      }),
    ],
  }),
  base: () => ({
    place: [1900, 1900],
    actors: [
      actor({
        kind: 'nexus',
        team: 'blue',
        x: 1900,
        y: 1900,
        hp: 5500,
        maxHp: 5500,
        radius: 200,
        name: '水晶枢纽',
      }),
      actor({ kind: 'inhibitor', team: 'red', x: 2500, y: 1900, hp: 3000, maxHp: 4000, radius: 130 }),
      actor({ kind: 'turret', team: 'red', x: 1500, y: 2350, hp: 900, maxHp: 5000, radius: 88 }, dies(1)),
      actor(
        { kind: 'turret', team: 'blue', x: 2300, y: 2400, hp: 3900, maxHp: 5000, radius: 88 },
        fights(1.2),
      ),
      hero(5, 'blue', 1900, 1500),
    ],
  }),
  /** Two hundred units that march and fight, for measurements. */
  crowd: () => ({
    place: FORD,
    actors: Array.from({ length: 200 }, (_, index) => {
      // Twenty columns by ten rows. As the column count is even, each column belongs to a single
      // team.
      const x = FORD[0] + ((index % 20) - 10) * 110;
      const y = FORD[1] + (Math.floor(index / 20) - 5) * 130;
      const team = index % 2 ? 'red' : 'blue';
      // The index serves as an angle in radians, which scatters the marching directions.
      const part = index % 3 === 0 ? runs(60, index) : fights(1.4, 0.13 * index);
      return index < 10 ? hero(index, team, x, y, part) : minion(index % 8, team, x, y, part);
    }),
  }),
};

const CC = WireCcFlags;
/**
 * The order decides where each hero stands in `status`.
 */
const STATUSES: readonly Partial<InterpolatedUnit>[] = [
  { ccFlags: CC.STUN, animState: AnimState.Stun },
  { ccFlags: CC.FREEZE },
  { ccFlags: CC.ROOT },
  { ccFlags: CC.SLOW },
  { ccFlags: CC.SILENCE },
  { ccFlags: CC.SLEEP, animState: AnimState.Stun },
  { ccFlags: CC.CHARM },
  { ccFlags: CC.FEAR },
  { ccFlags: CC.AIRBORNE, animState: AnimState.Stun },
  { ccFlags: CC.POLYMORPH },
  { ccFlags: CC.STASIS },
  { ccFlags: CC.INVULNERABLE },
  { ccFlags: CC.SPELLSHIELD },
  { shield: 600, shieldType: 'universal' },
  { buffs: [buff('buff_red'), buff('buff_blue')] },
  { buffs: [buff('buff_baron'), buff('buff_elder')] },
  { buffs: [buff('s_ignite_dot')], marks: [buff('s_ignite_dot'), buff('frost_stacks')] },
  { buffs: [buff('royale_poison')], marks: [buff('royale_poison')], ccFlags: CC.TAUNT | CC.GRIEVOUS },
  { items: [getItemNumericId('i_sun')] },
  { items: [getItemNumericId('i_ga')] },
];

/**
 * Must stay a function declaration: `STATUSES` above calls it while the module loads. A key that
 * the catalogue lacks raises no error and yields an entry with just the time and stacks.
 */
function buff(key: string): HudBuffEntry {
  return { ...BUFF_ICON_CATALOG.find((entry) => entry.key === key)!, remainingSec: 2.5, stacks: 1 };
}

/**
 * Resetting the counter gives a play the same ids however often it is opened. An unknown name
 * throws an error that lists the valid ones.
 */
export function openPlay(name: string, options: URLSearchParams): Play {
  nextId = 1;
  const play = PLAYS[name];
  if (!play) throw new Error(`No play "${name}": ${Object.keys(PLAYS).join(', ')}`);
  return play(options);
}
