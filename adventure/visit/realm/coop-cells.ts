/*
 * Turns the state of the co-op realm panel into cells for drawing and tapping. Without a party it
 * offers realms to create and rooms to join; with one it shows the members and, below them, the
 * lobby, the fight or the result. The cells are built from scratch on each call and keep nothing
 * themselves. Taps either change the selection, page or question stored in the panel, or pass an
 * operation to the port through the panel's send and act.
 */
import { buildPanelHeader, type CellBounds, cellAt, type PanelCell } from '#adventure/visit/panel-cell';
import { type RealmObjective, realmObjectives } from '#adventure/visit/realm/coop-objectives';
import type { CoopRealmPanel, CoopRealmPort } from '#adventure/visit/realm/coop-realm';
import { COOP_REALM_TYPES, realmTextsOf } from '#adventure/visit/realm/coop-texts';
import { getWorldHeroProfile } from '#adventure/world/heroes/world-hero-profile';
import { getItemDef } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { SKILL_KEYS } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type {
  CoopRealmInstance,
  CoopRealmMember,
  CoopRealmReceipt,
  RealmAim,
} from '#shared/account-api/world-coop';

interface View {
  panel: CoopRealmPanel;
  port: CoopRealmPort;
}

/** The state of a realm in which the player takes part. */
interface RealmView extends View {
  instance: CoopRealmInstance;
  /**
   * Has to be the very object from instance.members, because memberCell recognises the player by
   * identity.
   */
  self: CoopRealmMember;
}

const ROOMS_SHOWN = 6;
export const PARTY_SIZE = 4;
/**
 * Counted in UTF-16 units, as slice does.
 */
const NAME_SHOWN = 8;
const DOUBLE_TAP_MS = 500;
/**
 * The index of a key here is also the slot number that is sent with a cast and that finds its
 * cooldown, so the order matters.
 */
const CAST_KEYS = [...SKILL_KEYS, 'D', 'F'] as const;
/**
 * Casts of these spells carry the selected target; other spells are sent without one.
 */
const AIMED_SPELLS = ['s_ignite', 's_exhaust', 's_smite', 's_tp', 's_flash'];

/** Builds the panel from the server's last reply. */
export function buildCoopCells(panel: CoopRealmPanel, port: CoopRealmPort, close: () => void): PanelCell[] {
  const { state } = panel;
  const instance = state?.instance;
  const self = instance && panel.selfIn(instance);
  const header = buildPanelHeader(instance ? titleOf(instance) : '组队秘境 · 2 至 4 人', close);
  if (!state) return [...header, statusCell(panel, '正在连接秘境…')];
  // An instance in which the player is not found is treated like none, so the room list appears.
  if (!instance || !self) return [...header, ...roomCells({ panel, port })];
  // Narrowed from 560, so that the title ends at 464, before the leave button at 469.
  header[0]!.w = 452;
  const view = { panel, port, instance, self };
  return [...header, leaveCell(view), ...instance.members.map(memberCell(view)), ...realmCells(view)];
}

function titleOf({
  realmType,
  receipt,
  status,
  members,
  elapsedSec,
  assistedRun,
}: CoopRealmInstance): string {
  // A receipt takes precedence over the status, because its presence means that the result is
  // known.
  const stage = receipt
    ? receipt.victory
      ? `通关 · ${receipt.stars} 星`
      : '挑战失败'
    : status === 'lobby'
      ? `等待队友 · ${members.length}/${PARTY_SIZE}`
      : `${Math.floor(elapsedSec)} 秒`;
  return `${realmTextsOf(realmType).nameZh} · ${stage}${assistedRun ? ' · 有托管' : ''}`;
}

function statusCell({ message, submitting }: CoopRealmPanel, text: string): PanelCell {
  // A message hides everything else, and a running operation hides the given text.
  return cellAt('status', [10, 278, 660, 32], { title: message || (submitting ? '正在确认…' : text) });
}

/** Buttons cannot be tapped while an operation is running. */
function button(
  { submitting }: CoopRealmPanel,
  id: string,
  bounds: CellBounds,
  content: Omit<PanelCell, 'id' | 'x' | 'y' | 'w' | 'h'>,
): PanelCell {
  // A cell without a tap is a label and never counts as disabled, even if its content says so.
  const isDisabled = content.tap !== undefined && (submitting || content.disabled === true);
  return cellAt(id, bounds, { ...content, disabled: isDisabled });
}

// ---------------------------------------------------------------- outside a realm

function roomCells({ panel, port }: View): PanelCell[] {
  const { rooms } = panel.state!;
  // An empty list still has one page, which keeps the index below from becoming negative.
  const pages = Math.max(1, Math.ceil(rooms.length / ROOMS_SHOWN));
  // The list can shrink between replies. Whoever is on the third page of 13 rooms sees the first
  // once only 6 are left.
  const page = Math.min(panel.page, pages - 1);
  const shown = rooms.slice(ROOMS_SHOWN * page, ROOMS_SHOWN * (page + 1));
  return [
    ...COOP_REALM_TYPES.map(({ realmType, nameZh, goalZh }, index) =>
      button(panel, realmType, [10 + 222 * index, 46, 216, 60], {
        title: `创建 · ${nameZh}`,
        detail: goalZh,
        active: true,
        tap: () => void panel.send(port, 'create', { realmType }),
      }),
    ),
    cellAt('rooms', [8, 110, 460, 38], {
      title: rooms.length > 0 ? `招募中 · ${rooms.length} 队` : '暂无队伍，可创建秘境等待队友加入',
    }),
    ...(pages > 1
      ? [
          button(panel, 'page', [500, 110, 170, 37], {
            title: `换一页 ${page + 1}/${pages}`,
            tap: () => {
              // Continues from the page actually shown, not the stored one, and returns to the
              // first after the last.
              panel.page = (page + 1) % pages;
            },
          }),
        ]
      : []),
    ...shown.map(({ instanceId, realmType, leaderName, count }, index) =>
      button(panel, `join_${index}`, [10 + 222 * (index % 3), 152 + 61 * Math.floor(index / 3), 215, 56], {
        title: `加入 · ${realmTextsOf(realmType).nameZh}`,
        detail: `${leaderName} · ${count}/${PARTY_SIZE}`,
        tap: () => void panel.send(port, 'join', { instanceId }),
      }),
    ),
    statusCell(panel, '使用当前英雄的装备与仙术技能 · 进入战斗后关闭面板不会暂停'),
  ];
}

// ---------------------------------------------------------------- with a party

function leaveCell({ panel, port, instance }: RealmView): PanelCell {
  // Worked out when the cell is built, so the tap judges by the state that the player was seeing.
  const isRewardLeft = isClaimable(panel, instance);
  return button(panel, 'leave', [469, 6, 115, 34], {
    title: panel.confirm ? '确认离队' : '离开队伍',
    tap: () => {
      // The second half of a double tap comes before anybody has read the question.
      if (panel.confirm && Math.abs(Date.now() - panel.askedAt) < DOUBLE_TAP_MS) return;
      // Leaves at once if nothing is at stake: in the lobby, or after a result without an open
      // reward. Otherwise the first tap only asks, and a later one leaves.
      if (panel.confirm || !(isRewardLeft || instance.status === 'active')) {
        void panel.send(port, 'leave');
        return;
      }
      panel.confirm = true;
      // The start of the interval in which a further tap is ignored.
      panel.askedAt = Date.now();
      panel.message = isRewardLeft ? '未领奖，离队将放弃本局奖励' : '离队将退出本局挑战';
    },
  });
}

/** Whether the player has won and not claimed the reward yet. */
export function isClaimable({ state }: CoopRealmPanel, { receipt }: CoopRealmInstance): boolean {
  // Without a state the id is undefined and matches no member, so nothing is claimable.
  const own = receipt?.members.find(({ playerId }) => playerId === state?.playerId);
  return receipt?.victory === true && own?.rewardEligible === true && !state?.claimed;
}

function memberCell({ panel, instance, self }: RealmView) {
  const { receipt, status, leaderId } = instance;
  // Returned as a function so that map can supply member and index, while the lookups above are
  // done once for the party.
  return (member: CoopRealmMember, index: number): PanelCell => {
    const { playerId, name, level, items, hp, maxHp, x, z, aiTakeover, connected } = member;
    const share = receipt?.members.find((one) => one.playerId === playerId);
    // Only the first that applies is shown: a leader who has lost the connection appears as
    // offline, not as leader.
    const rank = aiTakeover ? '托管 ' : !connected ? '离线 ' : playerId === leaderId ? '队长 ' : '';
    return button(panel, `member_${index}`, [10 + 166 * index, 46, 161, 51], {
      title: `${rank}${name.slice(0, NAME_SHOWN)}${member === self ? '（我）' : ''}`,
      isTyped: rank === '' && member !== self,
      detail: share
        ? `贡献 ${Math.round(share.contributionScore)} · 灵石 ${share.rewardSpiritStones}`
        : status === 'lobby'
          ? `${level} 级 · 装备 ${items.filter(Boolean).length}/${INVENTORY_SLOT_COUNT}`
          : `${Math.ceil(hp)}/${Math.ceil(maxHp)} · ${Math.round(x)},${Math.round(z)}`,
      active: playerId === (panel.ally ?? self.playerId),
      tap:
        status === 'active'
          ? () => {
              // Ally and aim exclude each other: choosing one clears the other, here and in
              // target. Outside an active fight the cell has no tap and is a plain label.
              panel.ally = playerId;
              panel.aim = null;
            }
          : undefined,
    });
  };
}

function realmCells(view: RealmView): PanelCell[] {
  const { panel, instance, self } = view;
  // Checked before the data test below, so a finished run can show its result even if skill data
  // is missing.
  if (instance.receipt) return receiptCells(view, instance.receipt);
  // Older servers do not send this data.
  const isOutdated = !self.skillRanks || !(self.cooldowns?.length >= FIRST_ITEM_SLOT + INVENTORY_SLOT_COUNT);
  // The fight cells index ranks and cooldowns without further checks, so they must not be built
  // without them. A missing cooldown list also ends up here, since comparing undefined with a
  // number gives false.
  if (isOutdated) return [statusCell(panel, '当前服务尚未同步最新战斗规则，请更新服务后重连')];
  return instance.status === 'lobby' ? lobbyCells(view) : fightCells(view);
}

function receiptCells({ panel, port, instance, self }: RealmView, receipt: CoopRealmReceipt): PanelCell[] {
  const { assistedRun, elapsedSec, receiptId } = receipt;
  const canClaim = isClaimable(panel, instance);
  // The reward can be claimed only while the hero who fought is the current one; otherwise the
  // button is disabled and the status asks for a switch.
  const isOwnHero = port.heroId === self.heroId;
  return [
    cellAt('result', [10, 109, 660, 60], {
      title: assistedRun ? '托管参与 · 不计标准成绩' : `本局用时 ${Math.ceil(elapsedSec)} 秒`,
      detail: '按有效输出、治疗、护盾、破锁与救援计算贡献',
    }),
    button(panel, 'claim', [190, 190, 300, 62], {
      title: panel.state?.claimed ? '已领取' : canClaim ? '领取通关奖励' : '本局无可领取奖励',
      active: canClaim,
      disabled: !canClaim || !isOwnHero,
      tap: () => void panel.send(port, 'reward', { id: receiptId }),
    }),
    statusCell(
      panel,
      !canClaim ? '离队后可再次组队' : isOwnHero ? '确认到账后再离队' : '请切回本局出战英雄领奖',
    ),
  ];
}

function lobbyCells({ panel, port, instance, self }: RealmView): PanelCell[] {
  const { instanceId, realmType, leaderId, members } = instance;
  const leads = self.playerId === leaderId;
  // At least two members, and nobody offline. The leader's start button stays disabled until then.
  const isComplete = members.length >= 2 && members.every(({ connected }) => connected);
  return [
    cellAt('goal', [10, 110, 660, 59], {
      title: realmTextsOf(realmType).goalZh,
      detail:
        self.skillPoints > 0
          ? `还有 ${self.skillPoints} 个技能点未分配，离队加点后可重新加入`
          : '使用入队时的等级、加点、装备、仙术和符文',
    }),
    button(panel, 'start', [190, 180, 300, 66], {
      title: leads ? '开启秘境' : '等待队长开启',
      active: leads,
      disabled: !leads || !isComplete,
      tap: () => void panel.send(port, 'start', { instanceId }),
    }),
    statusCell(panel, '让队友在组队列表中选择你的名字加入'),
  ];
}

// ---------------------------------------------------------------- in the fight

function fightCells(view: RealmView): PanelCell[] {
  const { panel, instance, self } = view;
  const { objectives, hint } = realmObjectives({ instance, self, aim: panel.aim });
  // Keeps the inventory slot next to each item, because leaving out passive items shifts the
  // positions, while cooldowns and casts go by the slot.
  const actives = self.items.flatMap((itemId, slot) => {
    const item = getItemDef(itemId ?? '');
    return item?.active ? [{ item, slot }] : [];
  });
  const hasActives = actives.length > 0;
  // Up to four items get 166 each; five share the row at 133.2 each, of which 6 is the gap. With
  // none the division gives Infinity, and min still returns 166.
  const width = Math.min(166, 666 / actives.length);
  return [
    ...objectives.map(objectiveCell(view)),
    ...(hasActives ? [] : [cellAt('hint', [10, 166, 660, 34], { title: hint })]),
    ...CAST_KEYS.map((_, slot) => {
      // With items, the skills end at 218 and leave room for the item row at 223. Without them the
      // hint takes the space above, and the taller buttons end at 268, before the status line.
      const bounds = hasActives ? ([169, 49] as const) : ([204, 64] as const);
      return skillCell(view, slot, [10 + 111 * slot, bounds[0], 105, bounds[1]]);
    }),
    ...actives.map(({ item, slot }, index) => {
      // Skills, spells and items share one list of cooldowns, in which the items begin at
      // FIRST_ITEM_SLOT.
      const cooldown = self.cooldowns[FIRST_ITEM_SLOT + slot]!;
      const isAimed = item.active?.targetKind !== 'none';
      return button(panel, `item_${slot}`, [10 + index * width, 223, width - 6, 49], {
        title: item.name,
        icon: item.id,
        detail: cooldown > 0 ? `${cooldown.toFixed(1)} 秒` : `装备 ${slot + 1}`,
        disabled: cooldown > 0 || !self.alive,
        tap: () => cast(view, FIRST_ITEM_SLOT + slot, isAimed),
      });
    }),
    statusCell(panel, fightStatus(self, hasActives ? hint : '点击队友可选中支援目标 · 点击普攻锁定敌人')),
  ];
}

function objectiveCell(view: RealmView) {
  const { panel, port, instance, self } = view;
  return ({ aim, action, disabled, ...texts }: RealmObjective, index: number): PanelCell =>
    button(panel, `op_${index}`, [10 + 166 * index, 105, 161, 59], {
      ...texts,
      disabled: disabled || !self.alive,
      tap: () => {
        // The aim is stored before the action is sent, so it stays selected for the casts that
        // follow. An objective without an aim leaves the selection alone.
        if (aim) target(panel, aim);
        panel.act(port, instance, action);
      },
    });
}

function target(panel: CoopRealmPanel, aim: RealmAim): void {
  panel.aim = aim;
  panel.ally = null;
}

function skillCell(view: RealmView, slot: number, bounds: CellBounds): PanelCell {
  const { panel, self } = view;
  // Undefined for D and F, which is how the lines below tell spells from skills.
  const key = SKILL_KEYS[slot];
  const spellId = self.spells[slot - FIRST_SPELL_SLOT] ?? '';
  // Spells have no ranks; the 1 keeps them from being shown as not learned.
  const rank = key ? self.skillRanks[key] : 1;
  const cooldown = self.cooldowns[slot]!;
  const isReady = rank > 0 && !(cooldown > 0) && self.alive;
  const name = key
    ? getWorldHeroProfile(self.heroId).skills[key].nameZh
    : SUMMONER_SPELL_RUNTIME.get(spellId)?.name;
  return button(panel, `skill_${CAST_KEYS[slot]}`, bounds, {
    title: `${CAST_KEYS[slot]} ${name ?? ''}`,
    detail:
      rank === 0 ? '尚未学习' : cooldown > 0 ? `${cooldown.toFixed(1)} 秒` : key ? `${rank} 级` : '仙术',
    active: isReady,
    disabled: !isReady,
    tap: () => cast(view, slot, key !== undefined || AIMED_SPELLS.includes(spellId)),
  });
}

function cast({ panel, port, instance }: RealmView, slot: number, isAimed: boolean): void {
  // An unaimed cast leaves out both fields. An aimed one sends them even when nothing is selected,
  // as null.
  const aim = isAimed ? { target: panel.aim, targetPlayerId: panel.ally } : {};
  panel.act(port, instance, { type: 'cast', slot, ...aim });
}

function fightStatus({ alive, heroId, mp, maxMp }: CoopRealmMember, text: string): string {
  const isEnergy = getWorldHeroProfile(heroId).resourceType === 'energy';
  const resource = `${isEnergy ? '能量' : '法力'} ${Math.ceil(mp)}/${Math.ceil(maxMp)}`;
  // Being down replaces the hint but not the resource, which is left out only for heroes with a
  // maximum of 0.
  return `${alive ? text : '已倒下，等待本局结束'}${maxMp > 0 ? ` · ${resource}` : ''}`;
}
