/*
 * Joins the frames open to everyone with the earned ones, and answers which of them a player can
 * wear and what belongs to a stored frame id.
 */
import type { AccountAssets } from '#shared/account-api/wallet';
import { EARNED_FRAMES } from '#shared/economy/earned-frames';
import { REWARD_ITEM_NAMES } from '#shared/economy/reward-grants';
import type { TextPair } from '#shared/text/text-pair';
import type { AvatarFrame } from '#ui/icons/icon-palettes';

interface ChosenFrame {
  id: AvatarFrame;
  name: TextPair;
}

/** The frames of every player. `HeroAvatar` contains their pictures. */
export const AVATAR_FRAMES: readonly ChosenFrame[] = [
  { id: 'gold', name: ['金纹玄框', 'Golden Crest'] },
  { id: 'legendary', name: ['瑶光典藏框', 'Legendary Halo'] },
  { id: 'epic', name: ['紫霄星环', 'Epic Astral'] },
  { id: 'blue', name: ['沧澜灵纹', 'Azure Ripple'] },
  { id: 'default', name: ['经典青铜', 'Classic'] },
];

/**
 * Keeps the same objects as `AVATAR_FRAMES`, because `wearableFrames` compares by identity.
 */
const ALL_FRAMES: readonly ChosenFrame[] = [
  ...AVATAR_FRAMES,
  ...EARNED_FRAMES.map((id): ChosenFrame => {
    const { zh, en } = REWARD_ITEM_NAMES.get(id)!;
    return { id, name: [zh, en] };
  }),
];

/** The frames that the owner of these items can wear. */
export function wearableFrames(items: AccountAssets['items']): ChosenFrame[] {
  // With no items, exactly the frames of `AVATAR_FRAMES` remain.
  return ALL_FRAMES.filter(
    (frame) => AVATAR_FRAMES.includes(frame) || items.some(({ itemId }) => itemId === frame.id),
  );
}

export function getAvatarFrame(frameId: string): ChosenFrame {
  // An unknown id gets the first entry, so the order of `AVATAR_FRAMES` matters.
  return ALL_FRAMES.find(({ id }) => id === frameId) ?? AVATAR_FRAMES[0]!;
}
