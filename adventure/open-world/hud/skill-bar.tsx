/*
 * Draws the action bar of the hero: skills, spells and items, each with its key, cooldown and
 * click. State comes from the snapshot, while mana costs, item stacks and the nearby action are
 * asked of the world during render. Skills, spells and items share one numbering of cast slots,
 * and the key labels follow it. Clicks on skills and spells go to castUnaimed, those on items
 * become an order for the controls or open the shop.
 */
import { castUnaimed } from '#adventure/open-world/actions/combat';
import { levelUpSkill } from '#adventure/open-world/actions/heroes';
import { nearbyAction } from '#adventure/open-world/actions/interaction';
import { shownHp } from '#adventure/open-world/duels/active-duel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { canLevelCharacterSkill } from '#adventure/world/characters/skill-points';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import {
  ActionBar,
  castKeyLabels,
  motionKeys,
  SkillPlace,
  Socket,
  SpellSockets,
  skillTexts,
} from '#adventure/world-scene/action-bar.tsx';
import { getItemDef } from '#core/catalogs/item-catalog';
import { READY_COOLDOWN_SEC } from '#core/model/balance-rules';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import { type KeyScheme, keysIn } from '#shared/input/key-actions';
import { formatKeyCodeLabel } from '#shared/input/keybinds';
import { ItemIcon, SkillIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import styles from './skill-bar.module.css';

interface BarProps {
  open: OpenWorld;
  snapshot: WorldSnapshot;
  scheme: KeyScheme;
}

/**
 * Below this rest no number is drawn. Since the number is rounded up, 0.05 seconds would otherwise
 * still read as 1.
 */
const ITEM_READY_SEC = 0.1;

export function WorldSkillBar({ open, snapshot, scheme }: BarProps) {
  const { player } = snapshot;
  const { keybinds } = open.setup;
  // One list for skills and items alike: skills use their position in SKILL_KEYS, items start at
  // FIRST_ITEM_SLOT. Changing the order of either would put wrong keys on the buttons.
  const labels = castKeyLabels(scheme, keybinds);
  const keys = motionKeys(scheme, keybinds);
  const nearby = nearbyAction(open);
  const { interact } = keysIn(scheme, keybinds);
  // The hint for interacting appears only while something is in reach and the scheme has a key for
  // it.
  if (nearby && interact) keys.push({ key: formatKeyCodeLabel(interact), name: nearby });
  return (
    <ActionBar {...player} hp={shownHp(player, open.ring.duel)} keys={keys}>
      {SKILL_KEYS.map((slot, index) => (
        <SkillButton key={slot} {...{ open, snapshot, slot }} keyLabel={labels[index]!} />
      ))}
      <SpellSockets {...player} keyLabels={labels} onCast={(slot) => castUnaimed(open, slot)} />
      {[...player.items.entries()].map(([index, itemId]) => (
        <ItemButton
          key={index}
          {...{ open, snapshot, itemId, index }}
          keyLabel={labels[FIRST_ITEM_SLOT + index]!}
        />
      ))}
    </ActionBar>
  );
}

/**
 * Draws one skill. An open recast window overrides the usual state: the button then shows no
 * cooldown, is not dimmed, and carries the name, stage and remaining time of the recast.
 */
function SkillButton({
  open,
  snapshot: { player, heroProfile, heroRoster },
  slot,
  keyLabel,
}: Omit<BarProps, 'scheme'> & { slot: SkillKey; keyLabel: string }) {
  const { say, translate } = useI18n();
  const { controls } = open;
  const { name, description } = skillTexts(player.heroId, heroProfile.skills[slot]);
  // castUnaimed expects the number of the slot, not its letter.
  const index = SKILL_KEYS.indexOf(slot);
  const rank = player.skillRanks[slot];
  const recast = player.recasts[slot];
  const cost = open.world.skillManaCost(slot);
  // Rests up to READY_COOLDOWN_SEC count as ready, so the button does not flicker through a last
  // sliver of cooldown.
  const isCooling = !recast && player.cooldowns[slot] > READY_COOLDOWN_SEC;
  // Dimmed if not learned, cooling or too costly: with 40 mana and a cost of 50 it is dim, with
  // exactly 50 it is not.
  const isDim = !recast && (rank === 0 || isCooling || player.mp < cost);
  const canRaise = canLevelCharacterSkill(heroRoster[player.heroId]!, slot);
  // The stage is appended to the key, so the second stage on Q reads Q2.
  const key = recast ? `${keyLabel}${recast.stage}` : keyLabel;
  const lockedLabel = slot === 'R' ? 'Lv.6' : say('待学', 'Lock');
  // The small text under the icon, by priority: time left to recast, then the hint that the skill
  // is not learned, then the mana cost. A free skill gives false, and nothing is drawn.
  const note = recast
    ? `${recast.remainingSec.toFixed(1)}s`
    : rank === 0
      ? lockedLabel
      : cost > 0 && Math.round(cost);
  // Without a handler for raising, the place has nothing to call, so the handler is passed only
  // while a point can be spent on this slot.
  return (
    <SkillPlace slot={slot} onRaise={canRaise ? () => levelUpSkill(open, slot) : undefined}>
      <Socket
        keyLabel={key}
        cooldownSec={isCooling ? player.cooldowns[slot] : 0}
        data-locked={isDim}
        data-recast={recast !== undefined}
        title={`${recast ? translate(recast.nameZh) : name} Lv.${rank} (${key}) · ${description}`}
        onClick={() => castUnaimed(open, index)}
        onPointerEnter={() => {
          // Written straight to the controls and not to React state, so hovering does not redraw
          // the bar from here.
          controls.aimSlot = slot;
        }}
        onPointerLeave={() => {
          // Clears the aim only if it is still this slot's, so that a slot set elsewhere in the
          // meantime survives.
          if (controls.aimSlot === slot) controls.aimSlot = null;
        }}
      >
        <SkillIcon heroId={player.heroId} slot={slot} />
        {note && <small>{note}</small>}
      </Socket>
      <div className={styles.pips}>
        {(slot === 'R' ? [1, 2, 3] : [1, 2, 3, 4, 5]).map((pip) => (
          <i key={pip} data-lit={pip <= rank} />
        ))}
      </div>
    </SkillPlace>
  );
}

/**
 * Draws one item slot. A click uses an item that has an active; an empty slot or an item without
 * an active opens the shop instead.
 */
function ItemButton({
  open,
  snapshot: { player },
  itemId,
  index,
  keyLabel,
}: Omit<BarProps, 'scheme'> & { itemId: string | null; index: number; keyLabel: string }) {
  const { say } = useI18n();
  const item = getItemDef(itemId ?? '');
  // Cooldowns are stored by the id of the active and not by slot, so two items with the same
  // active show the same time. No item, no active or no entry gives 0.
  const cooldownSec = (item?.active && player.itemCooldowns[item.active.id]) ?? 0;
  const name = item && itemName(item);
  // A slot without a stack entry counts as 0; the number is drawn from 2 upwards.
  const count = open.world.itemStacks[index] ?? 0;
  const shopKey = formatKeyCodeLabel(keysIn(open.controls.scheme, open.setup.keybinds).shop);
  return (
    <Socket
      keyLabel={keyLabel}
      title={
        item
          ? `[${index + 1}] ${name}${item.active ? say(' (点击/按键释放主动技)', ' · Click to use') : ''}`
          : say(
              `空槽位 ${index + 1} · 点击打开商店 (${shopKey})`,
              `Empty slot ${index + 1} · Open the shop (${shopKey})`,
            )
      }
      onClick={() => (item?.active ? open.controls.order({ useItemSlot: index }) : open.showPanel('shop'))}
    >
      {itemId ? <ItemIcon itemId={itemId} /> : <span>{index + 1}</span>}
      <small>{count > 1 && count}</small>
      {cooldownSec > ITEM_READY_SEC && <b>{Math.ceil(cooldownSec)}</b>}
    </Socket>
  );
}
