import { Group, type Object3D } from 'three';
import { RollCall } from '#adventure/world-scene/roll-call';
import { StatusVfxRig } from '#client/effects/status/status-rig';
import { createDefaultStatusVfxState } from '#client/effects/status/status-state';
import { buffKeyToIconId, getBuffIcon } from '#core/catalogs/status-icons';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

export interface ActorStatusSample {
  id: string;
  x: number;
  y: number;
  z: number;
  radiusM?: number;
  facingYaw?: number;
  stunned?: boolean;
  slowed?: boolean;
  rooted?: boolean;
  burning?: boolean;
  /** Its golden body replaces the sign of a stun, although the actor cannot act in it either. */
  inStasis?: boolean;
  shield?: number;
  /** The unit that fights for the actor. */
  unit?: Pick<Unit, 'heroId' | 'ccMask' | 'buffs'>;
}

/**
 * Copies the states that are shown as in a match from the unit that fights for the actor, if there is one.
 * Stuns are left out, because adventures count them themselves.
 */
export function withUnitStates(actor: ActorStatusSample, unit: ActorStatusSample['unit']): ActorStatusSample {
  actor.unit = unit;
  actor.slowed = unit !== undefined && hasCc(unit, 'slow');
  actor.rooted = unit !== undefined && hasCc(unit, 'root');
  actor.inStasis = unit !== undefined && hasCc(unit, 'stasis');
  actor.burning = unit?.buffs.some(isBurn) ?? false;
  return actor;
}

function isBurn({ key }: { key: string }): boolean {
  return getBuffIcon(buffKeyToIconId(key) ?? 0)?.category === 'burn';
}

/** The effects of an actor are created with its first status and kept as long as the actor is listed. */
type Wearer = { rig?: StatusVfxRig };

/** Around a hero's head and not above it, where the health bar is. */
const ICONS_Y = 1.6;

const STATE = createDefaultStatusVfxState();

export function createActorStatuses(
  root: Object3D,
  frame: Readonly<{ dtSec: number; value: number }>,
): RollCall<ActorStatusSample, Wearer> {
  return new RollCall<ActorStatusSample, Wearer>({
    create: () => ({}),
    update(wearer, actor) {
      const {
        stunned = false,
        slowed = false,
        rooted = false,
        burning = false,
        inStasis = false,
        shield = 0,
        facingYaw = 0,
      } = actor;
      if (!(stunned || slowed || rooted || burning || inStasis || shield > 0)) return wearer.rig?.hideAll();
      wearer.rig ??= createRig(root, actor);
      wearer.rig.parent.position.set(actor.x, actor.y, actor.z);
      wearer.rig.parent.rotation.y = facingYaw;
      STATE.overheadCcKind = stunned ? 'stun' : 'none';
      STATE.isSlowed = slowed;
      STATE.isRooted = rooted;
      STATE.isBurning = burning;
      STATE.isStasis = inStasis;
      STATE.shieldType = shield > 0 ? 'universal' : 'none';
      wearer.rig.sync(STATE, frame.value, frame.dtSec, actor, facingYaw);
    },
    remove({ rig }) {
      rig?.dispose();
      rig?.parent.removeFromParent();
    },
  });
}

function createRig(root: Object3D, { id, radiusM = 0.76 }: ActorStatusSample): StatusVfxRig {
  const anchor = new Group();
  anchor.name = `mmo_status_${id}`;
  root.add(anchor);
  return new StatusVfxRig(anchor, {
    radiusM: Math.max(0.62, radiusM),
    enableShieldOrbitRibbons: false,
    overheadCcY: ICONS_Y,
  });
}
