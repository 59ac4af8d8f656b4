/*
 * Shows the player a warning that names the kind of unit the pointer has to be on. The text is
 * chosen from the slot's unitFilter and, for allies and enemies, also from heroesOnly. It exists
 * in Chinese and English and stays for 1.55 seconds.
 */
import type { SlotSpec } from '#app/battle/input/cast-slots';
import type { GameClient } from '#client/game-client/game-client';
import { type MessagePair, tellPlayer } from '#client/game-client/player-messages';

const STYLE = { tone: 'warn', durationMs: 1550 } as const;

/** Tells what the pointer must be on. */
export function explainMissingTarget(engine: GameClient, spec: SlotSpec): void {
  tellPlayer(engine, wantedTarget(spec), STYLE);
}

function wantedTarget({ unitFilter, heroesOnly }: SlotSpec): MessagePair {
  switch (unitFilter) {
    case 'monster':
      return { zh: '请指向野怪', en: 'Point at a monster' };
    case 'ally':
      return heroesOnly
        ? { zh: '请指向友方英雄', en: 'Point at an ally' }
        : {
            zh: '请指向友方防御塔、小兵或守卫，小地图上亦可',
            en: 'Point at an allied turret, minion or ward, here or on the minimap',
          };
    case 'enemy':
      return heroesOnly
        ? { zh: '请指向敌方英雄', en: 'Point at an enemy hero' }
        : { zh: '请指向敌方目标', en: 'Point at an enemy' };
    // Any other filter ends here and gets a text that names no side.
    default:
      return { zh: '请指向目标', en: 'Point at a target' };
  }
}
