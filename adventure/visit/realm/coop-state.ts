import {
  isFiniteNumber,
  mapValues,
  readCount,
  readNumber,
  readSeconds,
  readText,
} from '#adventure/common/stored-values';
import { COOP_REALM_TYPES } from '#adventure/visit/realm/coop-texts';
import type {
  CoopRealmInstance,
  CoopRealmMember,
  CoopRealmReceipt,
  CoopRealmState,
  RealmType,
} from '#shared/account-api/world-coop';
import { fieldsOf, isRecord, listOf } from '#shared/text/outside-values';

/** Converts the server's reply into a state that can always be displayed. Throws if it is invalid. */
export function readRealmState(reply: unknown): CoopRealmState {
  const { playerId, rooms, instance, claimed } = fieldsOf(reply);
  if (typeof playerId !== 'string') throw new TypeError('the realms are not described');
  return {
    playerId,
    rooms: listOf(rooms)
      .map(fieldsOf)
      .map(({ instanceId, realmType, leaderName, count }) => ({
        instanceId: readText(instanceId, ''),
        realmType: readRealmType(realmType),
        leaderName: readText(leaderName, ''),
        count: readCount(count),
      })),
    instance: isRecord(instance) ? readInstance(instance) : undefined,
    claimed: claimed === true,
  };
}

type Fields = Readonly<Record<string, unknown>>;

function readRealmType(value: unknown): RealmType {
  return (COOP_REALM_TYPES.find(({ realmType }) => realmType === value) ?? COOP_REALM_TYPES[0]!).realmType;
}

function readInstance(instance: Fields): CoopRealmInstance {
  const { receipt, status, mediumCarrierId, shackledPlayerId } = instance;
  return {
    instanceId: readText(instance.instanceId, ''),
    status: status === 'lobby' || status === 'active' ? status : 'over',
    realmType: readRealmType(instance.realmType),
    leaderId: readText(instance.leaderId, ''),
    members: listOf(instance.members).map(fieldsOf).map(readMember),
    receipt: isRecord(receipt) ? readReceipt(receipt) : undefined,
    elapsedSec: readSeconds(instance.elapsedSec),
    assistedRun: instance.assistedRun === true,
    northGateThreat: readNumber(instance.northGateThreat, 0),
    southGateThreat: readNumber(instance.southGateThreat, 0),
    cauldronHp: readNumber(instance.cauldronHp, 0),
    cauldronMaxHp: readNumber(instance.cauldronMaxHp, 0),
    mediumCarrierId: typeof mediumCarrierId === 'string' ? mediumCarrierId : null,
    arraySealHp: readNumber(instance.arraySealHp, 0),
    shackledPlayerId: typeof shackledPlayerId === 'string' ? shackledPlayerId : null,
    shackleRemainSec: readSeconds(instance.shackleRemainSec),
    shackleHp: readNumber(instance.shackleHp, 0),
    bossHp: readNumber(instance.bossHp, 0),
    bossChanneling: instance.bossChanneling === true,
  };
}

/** Older servers do not send ranks; they are left out, so that the panel can point it out. */
function readMember(member: Fields): CoopRealmMember {
  const ranks = isRecord(member.skillRanks) ? mapValues(member.skillRanks, readCount) : undefined;
  return {
    playerId: readText(member.playerId, ''),
    name: readText(member.name, ''),
    heroId: readText(member.heroId, ''),
    level: readCount(member.level, 1),
    items: listOf(member.items).map((id) => readText(id, '') || null),
    hp: readNumber(member.hp, 0),
    maxHp: readNumber(member.maxHp, 0),
    mp: readNumber(member.mp, 0),
    maxMp: readNumber(member.maxMp, 0),
    x: readNumber(member.x, 0),
    z: readNumber(member.z, 0),
    alive: member.alive !== false,
    connected: member.connected !== false,
    aiTakeover: member.aiTakeover === true,
    skillRanks: ranks as CoopRealmMember['skillRanks'],
    skillPoints: readCount(member.skillPoints),
    spells: listOf(member.spells).map((id) => readText(id, '')),
    cooldowns: listOf(member.cooldowns).map(readSeconds),
    lastAckSeq: readCount(member.lastAckSeq),
  };
}

function readReceipt(receipt: Fields): CoopRealmReceipt {
  const { receiptId } = receipt;
  return {
    receiptId: isFiniteNumber(receiptId) ? String(receiptId) : readText(receiptId, ''),
    victory: receipt.victory === true,
    stars: readCount(receipt.stars),
    elapsedSec: readSeconds(receipt.elapsedSec),
    assistedRun: receipt.assistedRun === true,
    members: listOf(receipt.members)
      .map(fieldsOf)
      .map(({ playerId, contributionScore, rewardSpiritStones, rewardEligible }) => ({
        playerId: readText(playerId, ''),
        contributionScore: readNumber(contributionScore, 0),
        rewardSpiritStones: readCount(rewardSpiritStones),
        rewardEligible: rewardEligible === true,
      })),
  };
}
