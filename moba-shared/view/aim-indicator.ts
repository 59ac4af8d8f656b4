/** The shape that shows the area of a skill before it is cast. */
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
  /** Whether the point moves together with the hero. */
  followsHero?: boolean;
  targetEntityId?: number;
  vectorEndX?: number;
  vectorEndY?: number;
  tone?: 'self' | 'ally' | 'enemy' | 'neutral' | 'disabled';
  snapped?: boolean;
}
