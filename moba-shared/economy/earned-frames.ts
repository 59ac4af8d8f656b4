/** Avatar frames that have to be earned. Each is an item of the bag, and can be worn while it is there. */
export const EARNED_FRAMES = [
  'frame_season_gold',
  'frame_season_star',
  'frame_season_dujie',
  'frame_bond',
] as const;

export type EarnedFrame = (typeof EARNED_FRAMES)[number];

export function isEarnedFrame(id: string): id is EarnedFrame {
  return (EARNED_FRAMES as readonly string[]).includes(id);
}
