import type { BattleClient } from '#battle/client/battle-client';
import { isBasicAttackShot } from '#battle/client/client-projectiles';
import type { WireEvent } from '#shared/wire/event-record';
import { DamageFlags, WireEventType } from '#shared/wire/wire-enums';

/** Whether the event ends the windup of the local hero's attack: a hit, or a shot that leaves. */
export function endsOwnWindup(event: WireEvent, client: BattleClient): boolean {
  if (event.type === WireEventType.MissileSpawn)
    return event.ownerId === client.getLocalHeroId() && isBasicAttackShot(event);
  const isBlow =
    event.type === WireEventType.Crit ||
    (event.type === WireEventType.Damage && (event.flags & DamageFlags.AUTO_ATTACK) !== 0);
  return (
    isBlow &&
    event.sourceId === client.getLocalHeroId() &&
    client.getSelfHeroHudDetail()?.rangeType !== 'ranged'
  );
}
