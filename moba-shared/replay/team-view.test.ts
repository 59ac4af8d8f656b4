/*
 * Feeds single events to `filterEventForTeamView` on behalf of a blue viewer and compares what
 * comes back. All rows share one `sight`; the base events below are spread into variants that
 * change one or two fields, so a row shows which field decides the outcome. An expected null means
 * the event is withheld, otherwise the expected object shows which details were blanked.
 */
import { expect, it } from 'vitest';
import { filterEventForTeamView } from '#shared/replay/team-view';
import { blankEntity } from '#shared/wire/entity-record';
import type { WireEvent } from '#shared/wire/event-record';
import { EntityKind, WireTeam } from '#shared/wire/wire-enums';

// The blue team sees its own hero 1, the red hero 2 and the ward 5, but neither the red hero 3 nor the red
// minion 4.
const entities = new Map(
  (
    [
      [1, EntityKind.Hero, WireTeam.Blue],
      [2, EntityKind.Hero, WireTeam.Red],
      [3, EntityKind.Hero, WireTeam.Red],
      [4, EntityKind.Minion, WireTeam.Red],
      [5, EntityKind.Ward, WireTeam.Red],
    ] as const
  ).map(([id, kind, team]) => [id, { ...blankEntity(), id, kind, team }]),
);
/**
 * The visible ids are listed by hand and not derived from `isPointVisible`, so rows can separate a
 * visible unit from a visible place.
 */
const sight = {
  viewerTeam: WireTeam.Blue,
  visible: new Set([1, 2, 5]),
  entities,
  // Only x counts: 50 is in sight, 500 is not.
  isPointVisible: (x: number) => x < 100,
};

const seen = { x: 50, y: 50 };
const unseen = { x: 500, y: 50 };
const nowhere = { x: 0, y: 0 };
const damage = { type: 0, targetId: 1, sourceId: 2, amount: 9, damageType: 0, flags: 0 } as const;
/**
 * The victim is visible, so the position stays although the point itself is unseen. With flags 65
 * the filter clears 64 and leaves 1. For hidden victim 3 it adds 8, giving 9; an execution (4)
 * also gets 16 for the withheld killer, giving 28.
 */
const kill = { type: 2, victimId: 2, killerId: 1, multiKill: 1, streak: 2, flags: 1, ...unseen } as const;
/**
 * Victim 3 is a hidden hero, so the helpers are filtered: 1 and 2 stay, the unseen minion 4 is
 * dropped. If no helper remains, the whole event is withheld.
 */
const assist = { type: 3, victimId: 3, killerId: 2, assistIds: [1, 2, 4] } as const;
const cast = { type: 4, casterId: 2, skillId: 1, slot: 0, ...seen, angle: 0 } as const;
const missile = {
  type: 5,
  missileId: 9,
  ownerId: 2,
  vfxId: 3,
  ...unseen,
  angle: 0,
  speed: 1,
  maxRange: 1,
} as const;
/**
 * A target id decides alone; only with target 0 does the unseen point count.
 */
const hit = { type: 6, missileId: 9, targetId: 2, reason: 0, ...unseen } as const;
const wardPlace = { type: 7, wardId: 8, ownerId: 3, wardKind: 0, team: 1, ...unseen } as const;
const wardFall = { type: 8, wardId: 8, killerId: 0, reason: 0, gold: 0, ...unseen } as const;
/**
 * The filter keeps the low four bits of `subKind`, so 48 becomes 0 even when the killer is
 * visible.
 */
const objective = { type: 9, objectiveKind: 3, team: 1, killerId: 3, subKind: 48, ...unseen } as const;
const tower = { type: 10, towerId: 7, team: 1, killerId: 3, lane: 0, tier: 1, ...unseen } as const;
const ping = { type: 13, senderId: 1, pingType: 1, flags: 0, ...unseen, targetId: 0 } as const;

it.each<[WireEvent, object | null]>([
  [damage, damage],
  [
    { ...damage, sourceId: 4 },
    { ...damage, sourceId: 0 },
  ],
  [{ ...damage, targetId: 4 }, null],
  [{ ...kill, flags: 65 }, kill],
  [
    { ...kill, victimId: 3 },
    { ...kill, victimId: 3, ...nowhere, flags: 9 },
  ],
  [
    { ...kill, victimId: 3, killerId: 0, flags: 4 },
    { ...kill, victimId: 3, killerId: 0, ...nowhere, flags: 28 },
  ],
  [{ ...kill, victimId: 4 }, null],
  [assist as never, { ...assist, assistIds: [1, 2] }],
  [{ ...assist, assistIds: [4], killerId: 3 }, null],
  [
    { ...assist, assistIds: [1], killerId: 4 },
    { ...assist, assistIds: [1], killerId: 0 },
  ],
  [cast, cast],
  [{ ...cast, casterId: 3 }, null],
  [
    { ...missile, targetId: 4 },
    { ...missile, targetId: 0 },
  ],
  [{ ...missile, ownerId: 3 }, null],
  [
    { ...missile, ownerId: 3, ...seen },
    { ...missile, ownerId: 3, ...seen },
  ],
  [hit, hit],
  [{ ...hit, targetId: 0 }, null],
  [wardPlace, null],
  [
    { ...wardPlace, team: 0 },
    { ...wardPlace, team: 0 },
  ],
  [wardFall, null],
  [
    { ...wardFall, wardId: 5 },
    { ...wardFall, wardId: 5 },
  ],
  [objective, { ...objective, killerId: 0, subKind: 0, ...nowhere }],
  [
    { ...objective, killerId: 2 },
    { ...objective, killerId: 2, subKind: 0 },
  ],
  [{ ...objective, objectiveKind: 4 }, null],
  [tower, tower],
  [{ type: 11, entityId: 3, level: 2 }, null],
  [{ type: 14, entityId: 3, phase: 2, ...unseen }, null],
  [ping, ping],
  [{ ...ping, senderId: 2 }, null],
  [{ type: 99 } as never, null],
])('a team that sees little learns of %o', (event, known) => {
  // `toEqual` compares by value, so a row cannot tell the original event from an equal copy.
  expect(filterEventForTeamView(event, sight)).toEqual(known);
});
