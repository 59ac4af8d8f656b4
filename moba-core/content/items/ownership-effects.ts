import { applyCc, removeCcByKey } from '#core/combat/crowd-control-effects';
import { holdsItem } from '#core/combat/unit-loadout';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';

/** Removes effects that end with the last copy of an item. */
export function endOwnership(unit: Unit, itemId: string, timeSec: number): void {
  switch (itemId) {
    case 'i_banshee':
    case 'i_bt':
      syncOwnershipEffects(unit, timeSec);
      break;
    case 'i_dark_seal':
    case 'i_mejai':
      if (!holdsItem(unit, 'i_dark_seal') && !holdsItem(unit, 'i_mejai')) unit.gloryStacks = 0;
      break;
    case 'i_tear':
    case 'i_seraph':
      if (!holdsItem(unit, 'i_tear') && !holdsItem(unit, 'i_seraph')) unit.tearManaStacks = 0;
      break;
  }
}

/** Gives the unit its item's spell shield when that is ready, and removes shields whose item is gone. */
export function syncOwnershipEffects(unit: Unit, timeSec: number): void {
  if (holdsItem(unit, 'i_banshee')) armSpellShield(unit, timeSec);
  else removeCcByKey(unit, 'i_banshee_shield');
  if (holdsItem(unit, 'i_bt')) return;
  const kept = unit.shields.filter((shield) => shield.key !== 'i_bt_overheal');
  if (kept.length < unit.shields.length) unit.shields = kept;
}

/** The shield lasts until it blocks something. A unit never has two of them. */
export function armSpellShield(unit: Unit, timeSec: number): void {
  if (unit.spellShieldCooldown > 0 || hasCc(unit, 'spell_shield')) return;
  applyCc(
    unit,
    {
      type: 'spell_shield',
      duration: Number.POSITIVE_INFINITY,
      sourceId: unit.id,
      key: 'i_banshee_shield',
    },
    timeSec,
  );
}
