/** What the aim of a skill looks like on the ground. */
export interface IndicatorSpec {
  kind: 'rangeRing' | 'target' | 'circle' | 'cone' | 'vector' | 'line' | 'rect' | 'global';
  originX: number;
  originY: number;
  /** Radians. */
  angle?: number;
  range?: number;
  radius?: number;
  width?: number;
  coneAngleRad?: number;
  targetX?: number;
  targetY?: number;
  /** The point keeps its place beside the hero as that walks. */
  followsHero?: boolean;
  targetEntityId?: number;
  vectorEndX?: number;
  vectorEndY?: number;
  tone?: 'self' | 'ally' | 'enemy' | 'neutral' | 'disabled';
  snapped?: boolean;
}
