/** Motion of cloth and plumes, laid over the pose that the clips have just written. */
export interface CapePhysicsRig {
  /** Vertices that follow the rig's own bones. */
  capeVertexCount: number;
  capeBoneCount: number;
  /** A step of 0 lets the cloth settle. Allocates nothing. */
  update(dtSec: number, timeSec: number, clipName?: string): void;
  dispose(): void;
}

/** The name as the rigs' tables know it. */
export function clothClipOf(clipName: string | undefined): string {
  return clipName ? clipName.toLowerCase() : 'idle';
}

/** In battle the skills have clips of their own, which stir cloth as the common casts do. */
export const STRIKING_CLIPS = [
  'attack1',
  'attack2',
  'attack3',
  'attack_crit',
  'cast1',
  'cast2',
  'cast_q',
  'cast_w',
  'cast_e',
  'cast_r',
] as const;
