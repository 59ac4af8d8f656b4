/*
 * Draws the bar with which the player casts skills and spells, and works out the key names shown
 * on it. ActionBar is only the frame: it places the sockets it gets as children above the health
 * and mana. The cast slot number ties the rest together, because castKeyLabels returns its labels
 * in slot order, and SpellSockets uses the same number to find a label and to report a click.
 * Values come in as props, and clicks leave through callbacks.
 */
import type { ComponentProps, ReactNode } from 'react';
import { getKnownHeroDef } from '#adventure/common/known-heroes';
import { type AbilityText, describeHeroAbility } from '#catalog/ability-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { READY_COOLDOWN_SEC } from '#core/model/balance-rules';
import type { SkillKey } from '#core/model/basics';
import { resourceMaximum } from '#core/model/hero-definition';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { itemSlotKeys, type KeyScheme, keysIn } from '#shared/input/key-actions';
import { formatKeyCodeLabel, type KeybindMap, resolveKeybinds } from '#shared/input/keybinds';
import type { TextPair } from '#shared/text/text-pair';
import { SpellIcon } from '#ui/icons/layered-icons.tsx';
import { isChinese } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { KeyCap } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './action-bar.module.css';

interface Vitals {
  heroId: string;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
}

interface BarProps extends Vitals {
  /**
   * Without it, the row of key hints is left out.
   */
  keys?: readonly MotionKey[];
  children: ReactNode;
}

/** Indexed by cast slot. */
const EXPLORE_KEYS = [...'1234CX567890'];

/** Returns the names of the keys for each cast slot. */
export function castKeyLabels(scheme: KeyScheme, keybinds: KeybindMap): readonly string[] {
  // These keys are fixed, so the player's keybinds are not consulted. Slot 3 gives "4", slot 4
  // gives "C" and slot 6 gives "5".
  if (scheme === 'wasd_explore') return EXPLORE_KEYS;
  const keys = resolveKeybinds(keybinds);
  const { skill_q, skill_w, skill_e, skill_r, spell_d, spell_f } = keys;
  // The order is the contract: skills take indexes 0 to 3, spells 4 and 5, and items start at 6,
  // as in EXPLORE_KEYS. Moving an entry would put wrong labels on the sockets.
  return [skill_q, skill_w, skill_e, skill_r, spell_d, spell_f, ...itemSlotKeys(keys)].map(
    formatKeyCodeLabel,
  );
}

interface MotionKey {
  key: string;
  name: TextPair;
}

/** Keys of actions that are not shown in the action bar. */
export function motionKeys(scheme: KeyScheme, keybinds: KeybindMap): MotionKey[] {
  const { attack_move, dodge, flight } = keysIn(scheme, keybinds);
  const isExploring = scheme === 'wasd_explore';
  const keys: MotionKey[] = [
    { key: isExploring ? 'KeyJ' : attack_move, name: ['普攻', 'Attack'] },
    { key: isExploring ? 'Space' : dodge, name: ['闪避', 'Dodge'] },
    { key: flight, name: ['御剑', 'Fly'] },
  ];
  // Empty keys are dropped before formatting, so an action without a key gets no hint.
  return keys
    .filter(({ key }) => key !== '')
    .map(({ key, name }) => ({ key: formatKeyCodeLabel(key), name }));
}

/** The name and description of a skill in the player's language. */
export function skillTexts(heroId: string, { slot, nameZh, descZh }: SkillInChinese): AbilityText {
  // Undefined stands both for "the player reads Chinese" and for "there is no English text", so
  // either case ends with the Chinese texts below.
  const english = isChinese() ? undefined : describeHeroAbility(heroId, slot, 'en');
  return english ?? { name: nameZh, description: descZh };
}

interface SkillInChinese {
  slot: SkillKey;
  nameZh: string;
  descZh: string;
}

/** Shows skills, spells and items at the lower edge of the screen, above the hero's health and mana. */
export function ActionBar({ hp, maxHp, mp, keys, children, ...hero }: BarProps) {
  const { say } = useI18n();
  // The rest props in `hero` carry the maxMp that was passed in, but the bar uses the maximum
  // computed here from it and the hero's definition. If that is 0, the mana bar is not shown.
  const maxMp = resourceMaximum(hero, getKnownHeroDef(hero.heroId));
  return (
    <div className={styles.bar}>
      <div className={styles.sockets}>{children}</div>
      <Progress label={say('生命', 'Health')} tone="jade" value={hp} max={maxHp}>
        {Math.ceil(hp)} / {Math.ceil(maxHp)}
      </Progress>
      {maxMp > 0 && <Progress label={say('法力', 'Mana')} tone="azure" value={mp} max={maxMp} />}
      {keys && (
        <p className={styles.keys}>
          {keys.map(({ key, name }) => (
            <span key={key}>
              <KeyCap>{key}</KeyCap> {say(name[0], name[1])}
            </span>
          ))}
        </p>
      )}
    </div>
  );
}

/** The slot of a skill, which is larger than others, with a button to improve the skill. */
export function SkillPlace({
  slot,
  onRaise,
  children,
}: {
  slot: SkillKey;
  /** Absent if the skill cannot be improved. */
  onRaise?: () => void;
  children: ReactNode;
}) {
  const { say } = useI18n();
  const label = say(`升级 ${slot} 技能`, `Level up ${slot}`);
  // React writes data-ultimate as "true" or "false" on each skill, so styles must compare its
  // value and not just test for the attribute.
  return (
    <div className={styles.skill} data-ultimate={slot === 'R'}>
      {onRaise && (
        <button type="button" className={styles.raise} aria-label={label} title={label} onClick={onRaise}>
          <LineGlyphIcon name="plus" size={14} />
        </button>
      )}
      {children}
    </div>
  );
}

/**
 * A button with a key label and, while it exceeds READY_COOLDOWN_SEC, the remaining cooldown with
 * one decimal, such as "3.3" for 3.27. The cooldown does not disable the button. Other button
 * props are spread last, so a className from the caller replaces the socket style.
 */
export function Socket({
  keyLabel,
  cooldownSec = 0,
  children,
  ...button
}: ComponentProps<'button'> & { keyLabel?: string; cooldownSec?: number }) {
  return (
    <button type="button" className={styles.socket} {...button}>
      {children}
      {cooldownSec > READY_COOLDOWN_SEC && <b>{cooldownSec.toFixed(1)}</b>}
      <kbd>{keyLabel}</kbd>
    </button>
  );
}

interface SpellSocketsProps {
  spells: readonly string[];
  /**
   * Parallel to `spells`: indexed by position in that list, not by cast slot.
   */
  spellCooldowns: readonly number[];
  /** Indexed by cast slot. */
  keyLabels: readonly string[];
  onCast(slot: number): void;
}

export function SpellSockets({ spells, spellCooldowns, keyLabels, onCast }: SpellSocketsProps) {
  const { say } = useI18n();
  return spells.map((spellId, index) => {
    // Labels and casts count in cast slots, cooldowns from 0. The second spell therefore reads
    // spellCooldowns[1], but uses the label and the cast of FIRST_SPELL_SLOT + 1.
    const slot = FIRST_SPELL_SLOT + index;
    // An unknown spell has no entry here. It still gets a working socket, only without a title.
    const spell = SPELL_INFO.get(spellId);
    return (
      <Socket
        key={spellId}
        keyLabel={keyLabels[slot]}
        cooldownSec={spellCooldowns[index]}
        title={
          spell &&
          `${say(spell.nameZh, spell.nameEn)} (${keyLabels[slot]}) · ${say(spell.descZh, spell.descEn)}`
        }
        onClick={() => onCast(slot)}
      >
        <SpellIcon spellId={spellId} />
      </Socket>
    );
  });
}
