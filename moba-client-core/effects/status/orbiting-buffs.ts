/*
 * Turns a unit's buff flags into visible parts under one group. A shared table pairs a test on the
 * flags with a builder, and each rig wraps the entries in slots of its own, so a part is built
 * when its test first passes and is merely hidden when the test fails later. The haste trail has a
 * separate slot because it follows the unit's position and yaw as well as the time.
 */
import { Group } from 'three';
import {
  BLUE_BUFF,
  createBaronBuff,
  createElderBuff,
  createJungleBuff,
  createReviveMotes,
  createUnstoppableBadge,
  RED_BUFF,
} from '#client/effects/status/blessings';
import { DRAGON_SOUL_RIGS } from '#client/effects/status/dragon-souls';
import { HasteTrail } from '#client/effects/status/haste-trail';
import { type Part, type PartRig, PartSlot } from '#client/effects/status/part-rig';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { DragonElement } from '#core/model/systems';

export interface OrbitingBuffFlags {
  red: boolean;
  blue: boolean;
  baron: boolean;
  elder: boolean;
  soul: DragonElement | 'none';
  souls?: readonly DragonElement[] | undefined;
  unstoppable: boolean;
  revive: boolean;
  hasteMoving: boolean;
}

export interface OrbitingBuffsRig extends Part {
  /** The unit's position and yaw are needed for the haste trail. */
  sync(
    flags: Readonly<OrbitingBuffFlags>,
    timeSec: number,
    worldPos?: Readonly<ScenePoint>,
    yaw?: number,
  ): void;
}

interface Display {
  isOn(flags: Readonly<OrbitingBuffFlags>): boolean;
  build(badgeY?: number): PartRig;
}

const DISPLAYS: readonly Display[] = [
  { isOn: ({ red }) => red, build: () => createJungleBuff(RED_BUFF) },
  { isOn: ({ blue }) => blue, build: () => createJungleBuff(BLUE_BUFF) },
  { isOn: ({ baron }) => baron, build: createBaronBuff },
  { isOn: ({ elder }) => elder, build: createElderBuff },
  ...Object.entries(DRAGON_SOUL_RIGS).map(
    ([element, build]): Display => ({
      // A soul shows if it is the single `soul` or is listed in `souls`, so several can show
      // together. Without a list the optional call gives undefined, which the comparison turns
      // into false.
      isOn: ({ soul, souls }) => soul === element || souls?.includes(element as DragonElement) === true,
      build,
    }),
  ),
  { isOn: ({ unstoppable }) => unstoppable, build: createUnstoppableBadge },
  { isOn: ({ revive }) => revive, build: createReviveMotes },
];

const ORIGIN: ScenePoint = { x: 0, y: 0, z: 0 };

/**
 * Reads the same table as the rig, so a new entry there counts here too. Nothing is built by
 * asking.
 */
export function showsAnyBuff(flags: Readonly<OrbitingBuffFlags>): boolean {
  for (const { isOn } of DISPLAYS) if (isOn(flags)) return true;
  return flags.hasteMoving;
}

/** The effects of a unit's lasting buffs, any number at once. Each is created when it is first needed. */
export function createOrbitingBuffsRig(badgeY?: number): OrbitingBuffsRig {
  const group = new Group();
  group.name = 'vuz_orbiting_buff_group';
  const displays = DISPLAYS.map(({ isOn, build }) => ({
    isOn,
    slot: new PartSlot(group, () => build(badgeY)),
  }));
  const haste = new PartSlot(group, () => new HasteTrail());
  return {
    group,
    sync(flags, timeSec, worldPos = ORIGIN, yaw = 0) {
      // `show` must also run for flags that are off, since that call is what hides a part whose
      // buff has ended. It then returns null, which skips the update.
      for (const { isOn, slot } of displays) slot.show(isOn(flags))?.update(timeSec);
      haste.show(flags.hasteMoving)?.follow(worldPos, yaw, timeSec);
    },
    // Only the trail is hidden; the other parts stay as they are. The next `sync` with
    // `hasteMoving` set shows it again.
    restart: () => haste.hide(),
    dispose() {
      for (const { slot } of displays) slot.dispose();
      haste.dispose();
    },
  };
}
