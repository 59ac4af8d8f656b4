import { JUNGLE_CONFIG } from '#core/jungle/jungle-config';
import type { JungleManager } from '#core/jungle/jungle-manager';
import { atan2 } from '#core/kernel/deterministic-math';
import type { CampType, MapLayout, MapPit, ModeRules } from '#core/model/map-layout';
import type { MonsterData } from '#core/model/monsters';
import type { CampAliveInfo } from '#core/model/vision-records';
import type { JungleCallbacks } from '#core/model/world-contexts';

// When camps spawn and respawn. A camp is alive while one of its monsters lives.

export type JungleCampType = CampType | 'crab' | 'dragon' | 'baron_pit';

export interface JungleCamp {
  readonly campId: string;
  readonly campType: JungleCampType;
  readonly x: number;
  readonly y: number;
  /** The direction that places its monsters and in which they look. */
  readonly facing: number;
  readonly aliveIds: Set<number>;
  respawnAt: number;
  spawnedOnce: boolean;
  clearedAt?: number;
}

export const DRAGON_PIT = 'pit_dragon';
export const BARON_PIT = 'pit_baron';

const CRAB_FACING = -Math.PI / 4;
/** Pioneers that a match can have, one after the other. */
export const MOST_PIONEERS = 2;

/** Camps spawn in this order, which affects the match's random numbers; do not change it. */
export function createCamps(map: MapLayout, mode: ModeRules): Map<string, JungleCamp> {
  const { red_buff, crab } = JUNGLE_CONFIG.camps;
  const camps = new Map<string, JungleCamp>();
  const add = (camp: Pick<JungleCamp, 'campId' | 'campType' | 'x' | 'y' | 'facing' | 'respawnAt'>) =>
    camps.set(camp.campId, { ...camp, aliveIds: new Set(), spawnedOnce: false });

  for (const { id, campType, pos, facing } of map.camps) {
    add({ campId: id, campType, x: pos.x, y: pos.y, facing, respawnAt: red_buff.firstSpawnSec });
  }
  for (const { id, pos } of map.crabs) {
    const { x, y } = pos;
    add({ campId: id, campType: 'crab', x, y, facing: CRAB_FACING, respawnAt: crab.firstSpawnSec });
  }
  const addPit = (id: MapPit['id'], campType: JungleCampType, respawnAt: number) => {
    const pit = map.pits.find((candidate) => candidate.id === id);
    if (!pit) return;
    const { center, mouthTarget } = pit;
    const facing = atan2(mouthTarget.y - center.y, mouthTarget.x - center.x);
    add({ campId: id, campType, x: center.x, y: center.y, facing, respawnAt });
  };
  addPit(DRAGON_PIT, 'dragon', mode.dragonFirstSpawnSec);
  addPit(BARON_PIT, 'baron_pit', mode.pioneerFirstSpawnSec);
  return camps;
}

/**
 * Removes a dead monster from its camp and, if it was the last, schedules the next spawn. Does nothing for
 * monsters without a camp, such as those of stage fights.
 */
export function noteMonsterGone(
  jungle: JungleManager,
  monsterId: number,
  { campId, monsterType }: MonsterData,
  timeSec: number,
): void {
  const camp = jungle.camps.get(campId);
  if (!camp?.aliveIds.delete(monsterId) || camp.aliveIds.size > 0) return;
  camp.clearedAt = timeSec;
  camp.respawnAt =
    monsterType === 'pioneer' ? afterPioneer(jungle, timeSec) : timeSec + delayOf(jungle, camp);
}

function delayOf({ elderModeActive }: JungleManager, { campType }: JungleCamp): number {
  const { camps } = JUNGLE_CONFIG;
  switch (campType) {
    case 'blue':
      return camps.blue_buff.respawnSec;
    case 'red':
      return camps.red_buff.respawnSec;
    case 'crab':
      return camps.crab.respawnSec;
    case 'dragon':
      return elderModeActive ? camps.elder.respawnSec : camps.dragon.respawnSec;
    case 'baron_pit':
      return camps.baron.respawnSec;
    default:
      return camps.wolf.respawnSec;
  }
}

/** A second pioneer spawns only if there is enough time before the baron. */
function afterPioneer(jungle: JungleManager, timeSec: number): number {
  const { pioneerDespawnSec, baronFirstSpawnSec } = jungle.mode;
  jungle.pioneerUnitId = null;
  const next = timeSec + JUNGLE_CONFIG.camps.herald.respawnSec;
  const hasTime = next < Math.min(pioneerDespawnSec, baronFirstSpawnSec);
  return jungle.pioneerSpawnsDone < MOST_PIONEERS && hasTime ? next : baronFirstSpawnSec;
}

/** A pioneer that is still alive when the baron is due is removed. */
export function dismissPioneer(jungle: JungleManager, timeSec: number, callbacks: JungleCallbacks): void {
  const { mode, pioneerUnitId } = jungle;
  if (pioneerUnitId === null || timeSec < mode.pioneerDespawnSec) return;
  const pioneer = callbacks.getUnit(pioneerUnitId);
  if (pioneer?.alive && pioneer.monsterData?.monsterType === 'pioneer') {
    pioneer.alive = false;
    pioneer.hp = 0;
  }
  jungle.pioneerUnitId = null;
  const pit = jungle.camps.get(BARON_PIT);
  if (!pit) return;
  pit.aliveIds.clear();
  pit.respawnAt = mode.baronFirstSpawnSec;
}

/** When a world restarts, its monsters disappear without dying; the camp must not wait for their deaths. */
export function forgetLostMonsters({ aliveIds, campId }: JungleCamp, callbacks: JungleCallbacks): void {
  if (aliveIds.size === 0) return;
  for (const id of aliveIds) {
    // Ids may have been reused, so the unit must also belong to this camp.
    if (callbacks.getUnit(id)?.monsterData?.campId !== campId) aliveIds.delete(id);
  }
}

/** Updates the entries in place; allocates only when a camp is seen for the first time. */
export function refreshCampAliveMap(
  camps: ReadonlyMap<string, JungleCamp>,
  aliveMap: Map<string, CampAliveInfo>,
): void {
  for (const { campId, campType, aliveIds, respawnAt, clearedAt, x, y } of camps.values()) {
    let info = aliveMap.get(campId);
    if (!info) {
      info = { alive: false, isEpic: campType === 'dragon' || campType === 'baron_pit', x, y };
      aliveMap.set(campId, info);
    }
    info.alive = aliveIds.size > 0;
    info.respawnAt = info.alive ? undefined : respawnAt;
    info.clearedAt = info.alive ? undefined : clearedAt;
    info.x = x;
    info.y = y;
  }
}
