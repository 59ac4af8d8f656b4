/*
 * Shows the hero's buffs as small chips with a name, the time left and a shrinking bar, followed
 * by tags for crowd control. The strip itself selects just the number of buffs, and each chip then
 * selects its own entry by index, so a running timer concerns the chip and not the strip. Chips
 * are keyed by position: when a buff ends, the later ones move up into existing chips.
 */
import type { PointerEvent } from 'react';
import { TooltipCard } from '#app/battle/hud/action-bar/slot.tsx';
import { buffTimeText, READY_SEC } from '#app/battle/hud/action-bar/slot-states';
import { hue, StatusTags } from '#app/battle/hud/pieces.tsx';
import { useSelf } from '#app/battle/hud/use-hud';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { pickAutoLevelUpSlot } from '#client/targeting/level-up-choice';
import { clamp } from '#core/kernel/geometry';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import { Icon } from '#ui/icons/icons.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Tooltip } from '#ui/layers/tooltip.tsx';
import styles from './action-bar.module.css';

/**
 * The hero's buffs and debuffs. They lie on the ground to which players flee and can only be read, so a press on them
 * means what is below.
 */
export function BuffStrip({ input }: { input: PcInputController }) {
  // isRaised uses the same pick that marks a skill slot as recommended for ranking up.
  const strip = useSelf((self) => ({
    count: self.buffs?.length ?? 0,
    ccFlags: self.ccFlags,
    isRaised: pickAutoLevelUpSlot(self) !== null,
  }));
  if (!strip) return null;
  const pressBelow = ({ nativeEvent }: PointerEvent): void => {
    // An event that is being dispatched cannot be dispatched again, so a copy with the same
    // position and button goes to the input element. The window prefix reaches the browser's
    // constructor, as the bare name is React's type here.
    input.element.dispatchEvent(new window.PointerEvent('pointerdown', nativeEvent));
  };
  return (
    <div className={styles.buffs} data-raised={strip.isRaised} onPointerDown={pressBelow}>
      {[...Array(strip.count).keys()].map((index) => (
        <BuffChip key={index} index={index} />
      ))}
      <StatusTags ccFlags={strip.ccFlags} />
    </div>
  );
}

function BuffChip({ index }: { index: number }) {
  // chipOf takes its words from the plain say, which is no hook; this call ties the chip to the
  // language.
  useI18n();
  // The entry can be gone before the strip has lowered its count, in which case the chip draws
  // nothing.
  const chip = useSelf(({ buffs }) => buffs?.[index] && chipOf(buffs[index]));
  if (!chip) return null;
  const { title, color, meta, desc } = chip;
  return (
    <Tooltip content={<TooltipCard select={() => ({ title, color, meta, desc })} />}>
      <span className={styles.buff} style={hue(color)} data-kind={chip.kind}>
        <Icon folder="buffs" name={chip.key} size={16} fallback={<i />} />
        {title}
        {meta && <b>{meta}</b>}
        <hr style={{ scale: `${chip.share} 1` }} />
      </span>
    </Tooltip>
  );
}

function chipOf(buff: HudBuffEntry) {
  const { key, color, stacks, remainingSec, maxDurationSec = 10 } = buff;
  // The bar's share of 3 s left out of 12 is "0.25". It does not fall below 0.04 while time is
  // left, and is 0 once READY_SEC or less remains, which also covers buffs without a running time.
  // Two decimals keep the value from changing with each tiny step of the clock. A single stack
  // adds nothing to the title, while three add " ×3".
  return {
    key,
    color,
    kind: buff.isDebuff ? 'debuff' : buff.category,
    title: say(buff.nameZh, buff.nameEn) + (stacks > 1 ? ` ×${stacks}` : ''),
    meta: buffTimeText(buff),
    desc: say(buff.descZh, buff.descEn) ?? '',
    share:
      remainingSec > READY_SEC ? clamp(remainingSec / Math.max(1, maxDurationSec), 0.04, 1).toFixed(2) : 0,
  };
}
