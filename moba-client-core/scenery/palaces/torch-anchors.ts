import type { PlayTeam, Vec2 } from '#core/model/basics';

/** Positions of the torches on the classic map. The terrain builds a post or a pier below each of them. */
export interface TorchAnchor {
  name: string;
  /** In metres on the classic map. */
  at: Vec2;
  /** Height of the top of the post, in scene metres. */
  topM: number;
  team: PlayTeam;
  isOpenBrazier: boolean;
  scale: number;
  /** Shifts the fire's animation, so that the fires differ. */
  phase: number;
}

const gate = (team: PlayTeam, name: string, [x, y, topM]: Place, phase: number): TorchAnchor => {
  return { name, at: { x, y }, topM, team, isOpenBrazier: false, scale: 1.08, phase };
};

const bridge = (
  team: PlayTeam,
  name: string,
  [x, y, topM]: Place,
  phase: number,
  scale = 1.06,
): TorchAnchor => {
  return { name, at: { x, y }, topM, team, isOpenBrazier: true, scale, phase };
};

type Place = readonly [x: number, y: number, topM: number];

export const TORCH_ANCHORS: readonly TorchAnchor[] = [
  gate('blue', 'BlueGateFinial_TopOuter', [2.95, 42.1, 3.451], 0),
  gate('blue', 'BlueGateFinial_TopInner', [16.75, 42.2, 3.336], 0.9),
  gate('blue', 'BlueGateFinial_MidNW', [27.3, 36.55, 3.683], 1.8),
  gate('blue', 'BlueGateFinial_MidSE', [37.15, 27, 3.68], 2.7),
  gate('blue', 'BlueGateFinial_BotInner', [42.5, 16.45, 3.333], 3.6),
  gate('blue', 'BlueGateFinial_BotOuter', [42.25, 2.65, 3.45], 4.5),
  gate('red', 'RedGateFinial_TopOuter', [104.8, 145.75, 2.575], 2.4),
  gate('red', 'RedGateFinial_TopInner', [105.75, 132.4, 3.184], 3.3),
  gate('red', 'RedGateFinial_MidNW', [111.55, 121.25, 3.784], 4.2),
  gate('red', 'RedGateFinial_MidSE', [121.1, 111.7, 3.775], 5.1),
  gate('red', 'RedGateFinial_BotInner', [132.25, 105.9, 3.179], 6),
  gate('red', 'RedGateFinial_BotOuter', [145.45, 100.9, 2.792], 6.9),
  bridge('blue', 'MidBridgeLantern_NW', [64.1, 74.3, 2.4], 0.4),
  bridge('blue', 'MidBridgeLantern_SW', [74.45, 63.95, 2.42], 1.8),
  bridge('red', 'MidBridgeLantern_NE', [73.95, 84.45, 2.38], 3.2),
  bridge('red', 'MidBridgeLantern_SE', [84.45, 74.4, 2.38], 4.6),
  bridge('blue', 'MidFlankLantern_Blue', [55.07, 67.63, 2.43], 1.1, 1.02),
  bridge('red', 'MidFlankLantern_Red', [93.25, 81.04, 2.41], 3.9, 1.02),
];
