import type {
  CoopRealmAction,
  CoopRealmInstance,
  CoopRealmMember,
  RealmAim,
  RealmGate,
} from '#shared/account-api/world-coop';

/** An objective in a realm that is not a cast. */
export interface RealmObjective {
  title: string;
  detail: string;
  /** Whether the detail is a player's name. */
  isDetailTyped?: boolean;
  action: CoopRealmAction;
  /** The target that the hero attacks afterwards. */
  aim?: RealmAim;
  active?: boolean;
  disabled?: boolean;
}

export interface RealmView {
  instance: CoopRealmInstance;
  self: CoopRealmMember;
  aim: RealmAim | null;
}

/** Returns up to four objectives of a realm and a text that explains how to win. */
export function realmObjectives(view: RealmView): { objectives: RealmObjective[]; hint: string } {
  switch (view.instance.realmType) {
    case 'dual_gate_cauldron':
      return guardCauldron(view);
    case 'relay_array_break':
      return breakArray(view);
    case 'boss_rescue':
      return rescue(view);
  }
}

function guardCauldron(view: RealmView) {
  const { cauldronHp, cauldronMaxHp } = view.instance;
  return {
    objectives: [
      attackGate(view, 'north', ['普攻 · 北门', '威胁']),
      attackGate(view, 'south', ['普攻 · 南门', '威胁']),
      walkTo('移至北门', '左侧防线', { x: -3, z: 7 }),
      walkTo('移至南门', '右侧防线', { x: 3, z: 7 }),
    ],
    hint: `丹炉 ${Math.round(cauldronHp)}/${cauldronMaxHp} · 分守两路，普攻自动追击`,
  };
}

function breakArray(view: RealmView) {
  const { instance, self } = view;
  const { mediumCarrierId, arraySealHp, members } = instance;
  const carrier = members.find(({ playerId }) => playerId === mediumCarrierId);
  const isCarrying = carrier === self;
  const pickUp = (title: string, detail: string) => ({
    title,
    detail,
    disabled: isCarrying,
    action: { type: 'pickup_medium' } as const,
  });
  return {
    objectives: [
      carrier
        ? { ...walkTo('接应队友', carrier.name, carrier), isDetailTyped: true }
        : walkTo('靠近阵眼', '自动寻路', { x: 0, z: 10 }),
      carrier
        ? pickUp(isCarrying ? '已持有' : '接过阵眼', '受击后 4 米内接力')
        : { ...pickUp('拾取阵眼', '靠近后拾取'), active: true },
      ...(isCarrying
        ? [
            {
              title: '普攻 · 破阵',
              detail: `封印 ${Math.ceil(arraySealHp)}`,
              active: true,
              ...({ aim: 'seal', action: { type: 'break_medium' } } as const),
            },
            walkTo('靠近封印', '自动寻路', { x: 0, z: 7 }),
          ]
        : [attackGate(view, 'north', ['拦截北卫', '气血']), attackGate(view, 'south', ['拦截南卫', '气血'])]),
    ],
    hint: '携带阵眼攻击封印 · 其余队友拦截守卫，靠近接应',
  };
}

function rescue({ instance, self, aim }: RealmView) {
  const { shackledPlayerId, shackleRemainSec, bossHp, bossChanneling, members } = instance;
  const captive = members.find(({ playerId }) => playerId === shackledPlayerId);
  const isLearned = self.skillRanks.R > 0;
  const isReady = isLearned && !(self.cooldowns[3]! > 0);
  const canInterrupt = isReady && bossChanneling;
  const moment = bossChanneling ? '正在读条' : '等待时机';
  return {
    objectives: [
      {
        title: '普攻 · 首领',
        detail: `气血 ${Math.ceil(bossHp)}`,
        active: aim === 'boss',
        ...({ aim: 'boss', action: { type: 'attack_boss' } } as const),
      },
      {
        title: '破锁救人',
        detail: captive ? `${captive.name} · ${shackleRemainSec.toFixed(1)} 秒` : '无人被困',
        active: captive !== undefined,
        disabled: !captive || captive === self,
        ...({ aim: 'shackle', action: { type: 'break_shackle' } } as const),
      },
      {
        title: '打断 · R',
        detail: !isLearned ? '尚未学习' : isReady ? moment : '冷却中',
        active: canInterrupt,
        disabled: !canInterrupt,
        action: { type: 'interrupt_boss' } as const,
      },
      walkTo('靠近首领', '自动寻路', { x: 0, z: 5 }),
    ],
    hint: captive === self ? '已被束缚，等待队友破锁' : '优先解救被束缚的队友，保留控制技能打断',
  };
}

function attackGate(
  { instance, aim }: RealmView,
  gate: RealmGate,
  [title, label]: readonly [string, string],
): RealmObjective {
  const threat = gate === 'north' ? instance.northGateThreat : instance.southGateThreat;
  return {
    title,
    detail: `${label} ${Math.ceil(threat)}`,
    aim: gate,
    active: aim === gate,
    disabled: !(threat > 0),
    action: { type: 'attack_lane', gate },
  };
}

function walkTo(title: string, detail: string, { x, z }: { x: number; z: number }): RealmObjective {
  return { title, detail, action: { type: 'move', x, z } };
}
