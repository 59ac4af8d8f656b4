/** Moves cloth and plumes on top of the pose that the clips have written. */
export interface CapePhysicsRig {
  /** Number of vertices that follow the rig's own bones. */
  capeVertexCount: number;
  capeBoneCount: number;
  /** A time step of 0 lets the cloth settle. Allocates nothing. */
  update(dtSec: number, timeSec: number, clipName?: string): void;
  dispose(): void;
}

/** Converts a clip name to the one that the tables of the rigs use. */
export function clothClipOf(clipName: string | undefined): string {
  return clipName ? clipName.toLowerCase() : 'idle';
}

/** Clips in which cloth swings with the blow. */
export const STRIKING_CLIPS = ['attack1', 'attack2', 'cast1', 'cast2'] as const;
