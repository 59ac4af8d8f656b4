import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The last moment of a retreat: a spell that protects, else a flash away. */
export function tryEmergencySpells(
  _world: World,
  _hero: Unit,
  _tier: BotDifficultyProfile,
  _threat: Unit | undefined,
  _visibleEnemies: readonly Unit[] = [],
  _nearEnemyCount = 1,
): void {}
