/*
 * Draws the row of the passive, the four skills and the two spells. The position in the action
 * lists is also the index into the hero's skill arrays or the chosen spells, and from it come the
 * key label, the state and the command slot. What a skill looks like is decided in skillSlotState;
 * the components here pass it on as data attributes for the styles. Clicks and hovering reach the
 * input controller through the casts prop of Slot, while ranking up has a button of its own.
 */
import { useBattle } from '#app/battle/battle-model';
import { toggleBattlePanel } from '#app/battle/battle-panels';
import { passiveTooltip, skillTooltip, spellTooltip } from '#app/battle/hud/action-bar/hud-tooltip';
import { Slot, Sweep, useKeyLabel } from '#app/battle/hud/action-bar/slot.tsx';
import { passiveOf, secondCastText, skillSlotState } from '#app/battle/hud/action-bar/slot-states';
import { spellCooldownSec, spellWords } from '#app/battle/hud/hud-texts';
import { hue } from '#app/battle/hud/pieces.tsx';
import { useSelf } from '#app/battle/hud/use-hud';
import { learnChord } from '#app/battle/input/key-words';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { useSettings } from '#app/settings/settings-model';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { SkillIcon, SpellIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './action-bar.module.css';

/**
 * The order is binding: an action's index is the skill slot in the hero state and in the commands.
 */
const SKILL_ACTIONS = ['skill_q', 'skill_w', 'skill_e', 'skill_r'] as const;
/**
 * The index picks the spell from the launch data and, added to FIRST_SPELL_SLOT, gives the command
 * slot.
 */
const SPELL_ACTIONS = ['spell_d', 'spell_f'] as const;

export function SkillSlots({ input }: { input: PcInputController }) {
  return (
    <div className={styles.slots}>
      <PassiveSlot />
      {SKILL_ACTIONS.map((action, slot) => (
        <SkillSlot key={action} input={input} slot={slot} />
      ))}
      {SPELL_ACTIONS.map((action, index) => (
        <SpellSlot key={action} input={input} index={index} />
      ))}
    </div>
  );
}

function PassiveSlot() {
  const { say } = useI18n();
  // Without an active passive the spread adds nothing, so color is missing and the slot is drawn
  // as inactive, still with the hero's icon.
  const passive = useSelf((self) => ({ heroId: self.heroId, ...passiveOf(self) }));
  // No casts are given, so hovering shows no range, and the onClick replaces the handler that Slot
  // would use for casting. The caption is fixed rather than taken from the keybinds.
  return (
    <Slot
      className={styles.passive}
      style={hue(passive?.color)}
      data-active={Boolean(passive?.color)}
      keyLabel="P"
      aria-label={say('被动', 'Passive')}
      tooltip={passiveTooltip}
      onClick={() => toggleBattlePanel('skill_details')}
    >
      <SkillIcon heroId={passive?.heroId} slot="P" className={styles.icon} />
      {passive?.left && <b className={styles.over}>{passive.left}</b>}
    </Slot>
  );
}

function SkillSlot({ input, slot }: { input: PcInputController; slot: number }) {
  const { say } = useI18n();
  const key = useKeyLabel(SKILL_ACTIONS[slot]!);
  const showsTags = useSettings(({ settings }) => settings.showSkillTags);
  // Computes the whole look of the slot in the selector. The cooldown enters just as a yes or no,
  // and the seconds are read by Sweep.
  const skill = useSelf((self) => skillSlotState(self, slot));
  if (!skill) return null;
  const { letter, isRecommended, recast } = skill;
  // The rank-up button stands beside the slot and not within it, because buttons cannot be nested
  // and its click must not cast the skill. While a second cast is open, its time takes the place
  // of the sweep, so the two numbers never overlap. The empty tags come after the spread in order
  // to override those of skillTooltip when the setting hides them. With rank 2 of 5, the pips 0
  // and 1 are lit.
  return (
    <div className={styles.skill}>
      {skill.mayRankUp && (
        <button
          type="button"
          className={styles.rankUp}
          data-tone={isRecommended ? 'gold' : 'jade'}
          aria-label={say(`升级 ${letter}`, `Rank up ${letter}`)}
          title={isRecommended ? `${say('推荐加点', 'Recommended')} (${learnChord(key)})` : learnChord(key)}
          onClick={() => input.triggerLevelUpFromHud(slot)}
        >
          <LineGlyphIcon name="plus" size={16} />
        </button>
      )}
      <Slot
        casts={{ input, slot }}
        keyLabel={key}
        aria-label={say(`技能 ${letter}`, `Skill ${letter}`)}
        data-look={skill.look}
        data-available={skill.isAvailable}
        data-glows={skill.glows}
        data-recasts={Boolean(recast)}
        tooltip={(self) => ({ ...skillTooltip(self, slot, key), ...(!showsTags && { tags: [] }) })}
      >
        <SkillIcon heroId={skill.heroId} slot={letter} className={styles.icon} />
        {skill.cost > 0 && <b className={styles.cost}>{skill.cost}</b>}
        {recast ? (
          <b className={styles.over}>{recast}</b>
        ) : (
          <Sweep slot={slot} fullSec={skill.fullCooldownSec} />
        )}
      </Slot>
      <span className={styles.pips}>
        {[...Array(skill.maxRank).keys()].map((pip) => (
          <i key={pip} data-lit={pip < skill.rank} />
        ))}
      </span>
    </div>
  );
}

function SpellSlot({ input, index }: { input: PcInputController; index: number }) {
  // spellWords is called without a language, so this hook ties the slot to the current one.
  useI18n();
  const key = useKeyLabel(SPELL_ACTIONS[index]!);
  // Falls back to 's_flash' while there is no launch data or no spell at this index.
  const spellId = useBattle((battle) => battle.launch?.spells?.[index] ?? 's_flash');
  // The full length depends on the spell and the game mode, and serves as the whole circle of the
  // sweep.
  const fullSec = spellCooldownSec(spellId, input.engine.modeId);
  // As with skills, an open second cast replaces the cooldown, and undefined means there is none.
  const recast = useSelf(({ spellRecastRemainSec }) => secondCastText(spellRecastRemainSec?.[index]));
  const slot = FIRST_SPELL_SLOT + index;
  return (
    <Slot
      className={styles.spell}
      casts={{ input, slot }}
      keyLabel={key}
      aria-label={spellWords(spellId).name}
      data-recasts={Boolean(recast)}
      tooltip={() => spellTooltip(spellId, key)}
    >
      <SpellIcon spellId={spellId} />
      {recast ? <b className={styles.over}>{recast}</b> : <Sweep slot={slot} fullSec={fullSec} />}
    </Slot>
  );
}
