/*
 * Draws the items, the trinket, a few tool buttons and the purse that opens the shop. Two
 * numberings meet here: the bag index addresses items, badges, enchantments and drag targets,
 * while the command slot addresses cooldowns and casts. BagSlot converts from the first to the
 * second by adding FIRST_ITEM_SLOT; the trinket has a separate constant for each. Casting,
 * hovering and the key caption are left to Slot, and the running cooldown to Sweep. The tool
 * buttons and the purse bypass Slot and change panels, camera or control mode directly.
 */
import { useBattle } from '#app/battle/battle-model';
import { offersWaveCommand, toggleBattlePanel } from '#app/battle/battle-panels';
import {
  heldIn,
  SlotMarks,
  useBagKeyLabels,
  useSwapByDragging,
} from '#app/battle/hud/action-bar/bag-slots.tsx';
import {
  emptyTrinketTooltip,
  itemSlotTooltip,
  pioneerEyeTooltip,
} from '#app/battle/hud/action-bar/hud-tooltip';
import { Slot, Sweep, useKeyLabel, useOpensPanel } from '#app/battle/hud/action-bar/slot.tsx';
import { READY_SEC } from '#app/battle/hud/action-bar/slot-states';
import { Coins } from '#app/battle/hud/pieces.tsx';
import { useHud, useSelf } from '#app/battle/hud/use-hud';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import type { BattleSession } from '#app/battle/session/battle-session';
import { toggleControlMode } from '#app/shell/viewport-model';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { BAG_SLOTS, TRINKET_INDEX } from '#core/model/items';
import { FIRST_ITEM_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { isPioneerEyeHeld } from '#shared/view/self-hero-hud-detail';
import { IconButton } from '#ui/controls/button.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import styles from './bag.module.css';

/**
 * Stands in when an item states neither an active nor a passive cooldown. It affects just the
 * angle of the dark part, as the printed seconds come from the hero state.
 */
const USUAL_COOLDOWN_SEC = 60;

/** The six items, the trinket, and the gold, which opens the shop. */
export function Bag({ session }: { session: BattleSession }) {
  const { client, input } = session;
  // Called once for all bag slots, because a drag starts on one slot and is dropped on another,
  // and both handlers must see the same remembered source.
  const dragging = useSwapByDragging(client);
  return (
    <div className={styles.bag}>
      <div className={styles.items}>
        {BAG_SLOTS.map((slot) => (
          <BagSlot key={slot} input={input} slot={slot} dragging={dragging} />
        ))}
      </div>
      <TrinketSlot input={input} />
      <SideTools session={session} />
      <Purse />
    </div>
  );
}

function BagSlot({
  input,
  slot,
  dragging,
}: {
  input: PcInputController;
  slot: number;
  dragging: ReturnType<typeof useSwapByDragging>;
}) {
  const { say } = useI18n();
  const key = useBagKeyLabels()[slot]!;
  // The cooldown is reduced to a yes or no here, and the running seconds are left to Sweep, so
  // this value changes just when the item becomes ready or stops being so. A missing cooldown
  // counts as ready.
  const held = useSelf((self) => ({
    ...heldIn(self, slot),
    isReady: (self.cooldownsSec[FIRST_ITEM_SLOT + slot] ?? 0) <= READY_SEC,
  }));
  if (!held) return null;
  // An empty slot holds the number 0. A slot for which the catalog yields no item is drawn as
  // empty: it has no cast, tooltip or sweep and cannot be dragged, but it still accepts a drop.
  const item = getItemByNumericId(held.numericId);
  // An item without an active effect stays "held" even with no cooldown. For the sweep, a full
  // cooldown of 90 s with 45 s left darkens 180 degrees; with 2 s left the share of 0.022 is
  // raised to 0.04, about 14 degrees, so that a sliver remains visible. The lower limit of 1 s
  // keeps a stated cooldown of 0 from becoming the divisor.
  return (
    <Slot
      keyLabel={key}
      aria-label={item ? itemName(item) : say(`装备槽 ${key}`, `Slot ${key}`)}
      data-testid={`hud-bag-slot-${slot}`}
      data-state={item ? (item.active && held.isReady ? 'ready' : 'held') : 'empty'}
      casts={item?.active && { input, slot: FIRST_ITEM_SLOT + slot }}
      tooltip={item && (() => itemSlotTooltip(item, key, held))}
      {...dragging(slot, Boolean(item))}
    >
      {item && <ItemIcon itemId={item.id} category={item.category} />}
      {item && (
        <Sweep
          slot={FIRST_ITEM_SLOT + slot}
          fullSec={Math.max(1, item.active?.cooldown ?? item.passiveCooldown ?? USUAL_COOLDOWN_SEC)}
          least={0.04}
        />
      )}
      <SlotMarks slot={slot} held={held} />
    </Slot>
  );
}

function TrinketSlot({ input }: { input: PcInputController }) {
  const { say } = useI18n();
  const key = useKeyLabel('ward');
  const held = useSelf((self) => heldIn(self, TRINKET_INDEX));
  // Read before the first return, because hooks must run in the same order on each render.
  const holdsEye = useSelf(isPioneerEyeHeld);
  if (!held) return null;
  // While the hero holds the eye, it takes over the trinket's place, key and command slot, so the
  // trinket itself is neither shown nor reachable from here.
  if (holdsEye) {
    return (
      <Slot
        className={styles.trinket}
        casts={{ input, slot: TRINKET_SLOT }}
        keyLabel={key}
        aria-label={say('先锋之眼', 'Pioneer Eye')}
        tooltip={() => pioneerEyeTooltip(key)}
      >
        <Icon folder="buffs" name="pioneer_eye" size={34} />
      </Slot>
    );
  }
  const item = getItemByNumericId(held.numericId);
  // With fullSec and least both 1, the share is clamped to exactly 1: the slot is fully dark for
  // as long as the cooldown runs, and just the number tells the time left. Without an item, the
  // slot shows the 't_yellow' icon and the tooltip for an empty trinket, and a click still sends
  // the cast to the input controller.
  return (
    <Slot
      className={styles.trinket}
      casts={{ input, slot: TRINKET_SLOT }}
      keyLabel={key}
      aria-label={say('饰品', 'Trinket')}
      tooltip={() => (item ? itemSlotTooltip(item, key, held) : emptyTrinketTooltip(key))}
    >
      <ItemIcon itemId={item?.id ?? 't_yellow'} category="trinket" />
      <Sweep slot={TRINKET_SLOT} fullSec={1} least={1} />
      <SlotMarks slot={TRINKET_INDEX} held={held} />
    </Slot>
  );
}

function Purse() {
  const { say } = useI18n();
  const key = useKeyLabel('shop');
  // Gold is rounded down, so 349.8 shows as 349 and fractions of income do not change the display.
  // Unlike the slots, the button stays without a hero, with no amount.
  const purse = useSelf(({ gold, inShopZone }) => ({ gold: Math.floor(gold), inShopZone }));
  return (
    <button
      type="button"
      className={styles.purse}
      data-open={purse?.inShopZone}
      onClick={() => toggleBattlePanel('shop')}
    >
      <Coins>{purse?.gold}</Coins>
      {say('商店', 'Shop')} <kbd>{key}</kbd>
    </button>
  );
}

function SideTools({ session: { client } }: { session: BattleSession }) {
  const { say } = useI18n();
  const lockKey = useKeyLabel('camera_lock');
  const doctrine = say('基地司阵台', 'Wave command');
  const doctrineHasKey = useOpensPanel('O');
  const isLocked = useBattle((battle) => battle.cameraLocked);
  // The button needs both a doctrine in the HUD state and a mode that offers the wave command.
  const hasDoctrine = useHud(
    ({ minionDoctrine, modeId }) => Boolean(minionDoctrine) && offersWaveCommand(modeId),
  );
  // For the camera button, toggleLock changes the camera first, and its result is copied into the
  // battle model. The camera thus decides, and aria-pressed follows it.
  return (
    <div className={styles.tools}>
      <IconButton
        glyph="camera"
        label={`${say('锁定视角', 'Lock camera')} [${lockKey}]`}
        aria-pressed={isLocked}
        onClick={() => useBattle.setState({ cameraLocked: client.camera.toggleLock() })}
      />
      {hasDoctrine && (
        <IconButton
          glyph="flag"
          label={doctrineHasKey ? `${doctrine} [O]` : doctrine}
          onClick={() => toggleBattlePanel('doctrine')}
        />
      )}
      <IconButton
        glyph="smile"
        label={say('表情轮盘', 'Emotes')}
        onClick={() => toggleBattlePanel('emote_wheel')}
      />
      <IconButton
        glyph="phone"
        label={say('切换为触屏操作', 'Switch to touch controls')}
        onClick={toggleControlMode}
      />
    </div>
  );
}
