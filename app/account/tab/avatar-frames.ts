import type { AvatarFrame } from '#ui/icons/icon-palettes';

interface ChosenFrame {
  id: AvatarFrame;
  name: readonly [zh: string, en: string];
}

/** All frames that players can choose. `HeroAvatar` contains their pictures. */
export const AVATAR_FRAMES: readonly ChosenFrame[] = [
  { id: 'gold', name: ['金纹玄框', 'Golden Crest'] },
  { id: 'legendary', name: ['瑶光典藏框', 'Legendary Halo'] },
  { id: 'epic', name: ['紫霄星环', 'Epic Astral'] },
  { id: 'blue', name: ['沧澜灵纹', 'Azure Ripple'] },
  { id: 'default', name: ['经典青铜', 'Classic'] },
];

export function getAvatarFrame(frameId: string): ChosenFrame {
  return AVATAR_FRAMES.find(({ id }) => id === frameId) ?? AVATAR_FRAMES[0]!;
}
