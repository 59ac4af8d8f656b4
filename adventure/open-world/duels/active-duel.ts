import type { WorldPlayer } from '#adventure/world/state/world-records';

/** The duel that is displayed. Distances are metres; health has a scale of its own during a duel. */
export interface ActiveWorldDuel {
  duelId: string;
  peerId: string;
  peerName: string;
  peerHeroId: string;
  centerX: number;
  centerZ: number;
  radius: number;
  myHp: number;
  peerHp: number;
  maxHp: number;
  /** Whether the server runs it. */
  isOnline: boolean;
  peerX: number;
  peerZ: number;
  peerFacing: number;
  /** For how long another player is still stunned. */
  peerStunSec?: number;
  /** Seconds until the next attack of a computer-controlled opponent. */
  aiAttackCd: number;
  /** Set for duels with a sparring master. */
  aiDifficulty?: SparringDifficulty;
  aiTelegraphCd?: number;
}

/** For the player's own bars. A duel on the server doesn't wound him, but beasts still can. */
export function shownHp(
  { hp, maxHp }: Pick<WorldPlayer, 'hp' | 'maxHp'>,
  duel: ActiveWorldDuel | null | undefined,
): number {
  return duel?.isOnline ? Math.min(hp, (maxHp * duel.myHp) / duel.maxHp) : hp;
}

export type SparringDifficulty = 'normal' | 'master' | 'grandmaster';

export const DUEL_RADIUS = 22;
/** Seconds between two attacks of a computer-controlled opponent. */
export const DUEL_ATTACK_SEC = { peer: 1.5, sparring: 1.4 };
export const SPARRING_MASTER_ID = 'ai_sparring_master';

export interface SparringMaster {
  name: string;
  nameEn: string;
  heroId: string;
  hp: number;
}

export const sparringMasters: Readonly<Record<SparringDifficulty, SparringMaster>> = {
  normal: { name: '断江剑宗·玄霄（普通）', nameEn: 'Xuanxiao (Normal)', heroId: 'pk_jianxian', hp: 1000 },
  master: { name: '奥术重铸者·瓦格纳（高手）', nameEn: 'Vagner (Master)', heroId: 'vagner', hp: 1350 },
  grandmaster: { name: '织星者·莱拉（宗师）', nameEn: 'Lyra (Grandmaster)', heroId: 'lyra', hp: 1750 },
};
