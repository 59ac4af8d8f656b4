import type { RegionId } from '#adventure/world/catalog/region-records';

export interface WorldChatMessage {
  id: string;
  channel: 'region' | 'nearby' | 'sect' | 'world';
  region: RegionId;
  sender: string;
  text: string;
  timestampMs: number;
  isSystem?: boolean;
}

const SEED_MESSAGES: readonly (Omit<WorldChatMessage, 'region' | 'timestampMs'> & { ageMs: number })[] = [
  {
    id: 'chat_sys_1',
    channel: 'region',
    sender: '天道传音',
    text: '九州灵气潮汐已启，击杀野外妖兽与世界首领可掉落灵草、妖丹与星陨玄铁！',
    ageMs: 45000,
    isSystem: true,
  },
  {
    id: 'chat_npc_1',
    channel: 'nearby',
    sender: '云溪剑修',
    text: '桃源北境千年树妖即将复苏，诸位道友可御剑前往合击！',
    ageMs: 18000,
  },
  {
    id: 'chat_sect_1',
    channel: 'sect',
    sender: '白芷丹师',
    text: '宗门驻地灵脉已开，捐献灵石升级宗门可享斩妖修为加成。',
    ageMs: 6000,
  },
  {
    id: 'chat_world_1',
    channel: 'world',
    sender: '曜岚演武台',
    text: '【赛事传音】穹沙冲突巅峰观战与三人解说席已全线开启，直播间弹幕支持实时向玄霄·灵汐·墨渊提问！',
    ageMs: 3000,
    isSystem: true,
  },
];

/** Messages shown when the player arrives. */
export function createSeedChatMessages(region: RegionId, nowMs: number): WorldChatMessage[] {
  return SEED_MESSAGES.map(({ ageMs, ...message }) => ({ ...message, region, timestampMs: nowMs - ageMs }));
}

/** Messages of a place are only shown there: elsewhere, nobody would hear the answer. */
export function isHeardIn(region: RegionId, line: WorldChatMessage): boolean {
  return line.region === region || line.channel === 'world' || line.channel === 'sect';
}

/** Whether the message was written by the game, not by a player. */
export function isScripted({ id, isSystem }: WorldChatMessage): boolean {
  return isSystem === true || SEED_MESSAGES.some((seed) => seed.id === id);
}
