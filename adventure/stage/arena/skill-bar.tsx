/*
 * Draws the sockets for skills, spells and items together with health and mana, and passes clicks
 * on to the arena's controls. Everything shown comes from the snapshot; a click only sends a cast
 * or an order, and its effect appears with a later snapshot. One numbering runs through the whole
 * bar: skills start at slot 0, spells at 4 and items at 6. The key labels follow the same order,
 * so a slot number also finds its label.
 */
import type { ComponentProps } from 'react';
import type { ArenaControls } from '#adventure/stage/arena/arena-controls';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { SKILL_KEYS } from '#core/model/basics';
import { itemSlotKeys, type KeyScheme } from '#shared/input/key-actions';
import { formatKeyCodeLabel, type KeybindMap, resolveKeybinds } from '#shared/input/keybinds';
import { ItemIcon, SkillIcon, SpellIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Progress } from '#ui/surfaces/progress.tsx';
import styles from './skill-bar.module.css';

interface SkillBarProps {
  controls: ArenaControls;
  snapshot: StageSnapshot;
  scheme: KeyScheme;
  keybinds: KeybindMap;
}

/**
 * A remaining cooldown up to this limit is hidden, since it would soon read as 0.0: 0.04 shows
 * nothing, 0.06 shows 0.1.
 */
const READY_SEC = 0.05;
/** By cast slot. */
const EXPLORE_KEYS = [...'1234CX567890'];

/**
 * Health is rounded up, so a hero with 0.3 left shows 1 and not 0. Heroes whose maximum mana is 0
 * get no mana bar.
 */
export function SkillBar({ controls, snapshot: { player, skills }, scheme, keybinds }: SkillBarProps) {
  const { say } = useI18n();
  const keys = resolveKeybinds(keybinds);
  // The order has to match the cast slots: four skills, two spells, then the items. Inserting a
  // key in the middle would shift every label after it.
  const bound = [
    keys.skill_q,
    keys.skill_w,
    keys.skill_e,
    keys.skill_r,
    keys.spell_d,
    keys.spell_f,
    ...itemSlotKeys(keys),
  ];
  // The 'wasd_explore' scheme shows fixed keys and ignores the player's keybinds. There slot 3 is
  // labelled 4, slot 4 is C and slot 6 is 5.
  const labels = scheme === 'wasd_explore' ? EXPLORE_KEYS : bound.map(formatKeyCodeLabel);
  // The aim point is read at the moment of the click. Empty item slots are skipped when drawing
  // but keep their index, so an item in the third place casts slot 8 even if the second is empty.
  const cast = (slot: number) => controls.cast(slot, controls.aimPoint);
  return (
    <div className={styles.bar}>
      <div className={styles.sockets}>
        {SKILL_KEYS.map((key, slot) => {
          // Rank 0 means that the skill is not learned yet. A click on its socket then orders a
          // level-up instead of a cast, as a click with Ctrl does at any rank.
          const rank = player.skillRanks[key];
          const levelUp = () => controls.order({ levelUpSkill: key });
          return (
            <div key={key} className={styles.skill} data-ultimate={key === 'R'}>
              {player.skillPoints > 0 && canRankUpSkill(player.level, slot, rank) && (
                <button
                  type="button"
                  className={styles.raise}
                  aria-label={`${say('升级', 'Level up')} ${key}`}
                  onClick={levelUp}
                >
                  <LineGlyphIcon name="plus" size={14} />
                </button>
              )}
              <Socket
                keyLabel={labels[slot]}
                cooldownSec={player.cooldowns[key]}
                data-locked={rank === 0}
                title={`${skills[key].nameZh} (${labels[slot]}) · ${skills[key].descZh}`}
                onClick={({ ctrlKey }) => (ctrlKey || rank === 0 ? levelUp() : cast(slot))}
                onPointerEnter={() => {
                  // Pointing at a socket counts as aiming its skill. The keyboard handler reads
                  // this field as hasActiveAim when it maps a key.
                  controls.aimingSlot = key;
                }}
                onPointerLeave={() => {
                  // Clears only this socket's own key, so a slot that has been set in the meantime
                  // stays.
                  if (controls.aimingSlot === key) controls.aimingSlot = null;
                }}
              >
                <SkillIcon heroId={player.heroId} slot={key} />
                <small>{rank > 0 ? `Lv.${rank}` : say('待学', 'Lock')}</small>
              </Socket>
            </div>
          );
        })}
        {player.spells.map((spellId, index) => (
          <Socket
            key={spellId}
            keyLabel={labels[4 + index]}
            cooldownSec={player.spellCooldowns[index]}
            onClick={() => cast(4 + index)}
          >
            <SpellIcon spellId={spellId} />
          </Socket>
        ))}
        {[...player.items.entries()].map(
          ([index, itemId]) =>
            itemId && (
              <Socket
                key={index}
                keyLabel={labels[6 + index]}
                cooldownSec={player.itemCooldowns[index]}
                onClick={() => cast(6 + index)}
              >
                <ItemIcon itemId={itemId} />
              </Socket>
            ),
        )}
      </div>
      <Progress label={say('生命', 'Health')} tone="jade" value={player.hp} max={player.maxHp}>
        {Math.ceil(player.hp)} / {Math.ceil(player.maxHp)}
      </Progress>
      {player.maxMp > 0 && (
        <Progress label={say('法力', 'Mana')} tone="azure" value={player.mp} max={player.maxMp} />
      )}
    </div>
  );
}

/**
 * The remaining props go to the button itself, which is how data-locked, title and the pointer
 * handlers reach it. The default of 0 covers a spell or item without an entry among the cooldowns.
 */
function Socket({
  keyLabel,
  cooldownSec = 0,
  children,
  ...button
}: ComponentProps<'button'> & { keyLabel?: string; cooldownSec?: number }) {
  return (
    <button type="button" className={styles.socket} {...button}>
      {children}
      {cooldownSec > READY_SEC && <b>{cooldownSec.toFixed(1)}</b>}
      <kbd>{keyLabel}</kbd>
    </button>
  );
}
