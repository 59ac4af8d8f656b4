import type { Phrases } from '#shared/text/phrase-book';

/** The open world: its places, quests, activities, chats, co-op realms and panels. */
export const OPEN_WORLD_PHRASES: Phrases = {
  九州舆图: 'World map',
  任务悬赏: 'Quests & bounties',
  组队秘境: 'Co-op realms',
  '距离过远，请先靠近': 'Too far away. Move closer.',
  该队已满: 'That party is full.',
  '已接取：{quest}': 'Accepted: {quest}',
};
