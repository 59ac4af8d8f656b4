/*
 * Supplies the button on which the action bar's slots are built, with its key caption, tooltip,
 * casting and hover range, and the sweep that darkens it during a cooldown. Slot gets its content
 * and further button props from outside; with casts set, it reports clicks and hovering to the
 * input controller under that slot number. Sweep and TooltipCard read the hero state themselves,
 * so a running timer does not need the slot to be redrawn. The key hooks read the keybind
 * settings, so captions follow a changed binding.
 */
import { type ComponentProps, type CSSProperties, useEffect } from 'react';
import type { HudTooltip } from '#app/battle/hud/action-bar/hud-tooltip';
import { READY_SEC } from '#app/battle/hud/action-bar/slot-states';
import { formatCooldownText } from '#app/battle/hud/hud-texts';
import { useSelf } from '#app/battle/hud/use-hud';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { useSettings } from '#app/settings/settings-model';
import { useSkillGuide } from '#app/shell/use-skill-guide';
import { itemInSlot } from '#client/targeting/bag-lookups';
import { clamp } from '#core/kernel/geometry';
import { boundCastSlot } from '#shared/input/key-actions';
import { formatKeyCodeLabel, type KeybindAction, resolveKeybinds } from '#shared/input/keybinds';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { Tooltip } from '#ui/layers/tooltip.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './slot.module.css';

/** Short enough for a slot. */
const KEY_SIGNS: ReadonlyMap<string, string> = new Map([
  ['ArrowDown', '↓'],
  ['ArrowLeft', '←'],
  ['ArrowRight', '→'],
  ['ArrowUp', '↑'],
  ['Backquote', '`'],
  ['Backslash', '\\'],
  ['BracketLeft', '['],
  ['BracketRight', ']'],
  ['Comma', ','],
  ['Equal', '='],
  ['Minus', '-'],
  ['Period', '.'],
  ['Quote', "'"],
  ['Semicolon', ';'],
  ['Slash', '/'],
]);

interface SlotProps extends ComponentProps<'button'> {
  /** Set if a click casts this slot, as its key does. Hovering then shows the range. */
  casts?: { input: PcInputController; slot: number };
  /**
   * Also the lookup key for KEY_SIGNS, so a name listed there is replaced by its sign and others
   * are printed as they are.
   */
  keyLabel: string;
  /**
   * Called with the current hero state while the card is shown, so its numbers keep up with the
   * match.
   */
  tooltip?: (self: SelfHeroHudDetail) => HudTooltip;
}

/** A button of the action bar. */
export function Slot({ casts, keyLabel, tooltip, className, children, ...button }: SlotProps) {
  const { input, slot } = casts ?? {};
  // Just slots that cast can be idle. The mark is for the styles: the button is not disabled, and
  // a click still reaches the input controller.
  const isIdle = useSelf((self) => slot !== undefined && self.hp <= 0 && !worksWhileDead(self, slot));
  // An item may be used up while the pointer is still on it, which would then never leave it.
  useEffect(
    () => () => {
      // The comparison keeps a slot that goes away from clearing the hover of another slot that
      // the pointer has entered since. The cleanup also runs when the slot number or the
      // controller changes.
      if (input?.aiming.hoveredSkillSlot === slot) input?.setHoveredSkillSlot(undefined);
    },
    [input, slot],
  );
  // The passed props come last in the button, so a caller's onClick or pointer handler replaces
  // the one here and does not run in addition to it.
  return (
    <Tooltip content={tooltip && <TooltipCard select={tooltip} />}>
      <button
        type="button"
        className={classNames(styles.slot, className)}
        data-idle={isIdle}
        onClick={({ altKey }) => {
          // With Alt, a click is meant as a ping.
          if (!altKey) casts?.input.triggerSkillFromHud(casts.slot);
        }}
        onPointerEnter={() => input?.setHoveredSkillSlot(slot)}
        onPointerLeave={() => input?.setHoveredSkillSlot(undefined)}
        {...button}
      >
        {children}
        <kbd className={styles.key}>{KEY_SIGNS.get(keyLabel) ?? keyLabel}</kbd>
      </button>
    </Tooltip>
  );
}

function worksWhileDead(self: SelfHeroHudDetail, slot: number): boolean {
  // Comparing with true turns a missing item or a missing active effect into false, so slots
  // without such an item stop working on death.
  return itemInSlot(self, slot)?.active?.usableWhileDead === true;
}

/** The dark part of a cooldown. It is the only part redrawn while the cooldown runs. */
export function Sweep({ slot, fullSec, least = 0 }: { slot: number; fullSec: number; least?: number }) {
  const decimals = useSettings(({ settings }) => settings.skillCdDecimal);
  // With 6 s left of 8 the angle is 270 degrees. Rounding to whole degrees and formatting the text
  // here keeps the result equal between small steps of the clock. A fullSec of 0 would divide by
  // zero, so it gives no dark part but still the text.
  const sweep = useSelf(({ cooldownsSec }) => {
    const left = cooldownsSec[slot] ?? 0;
    if (left <= READY_SEC) return undefined;
    const degrees = fullSec > 0 ? Math.round(clamp(left / fullSec, least, 1) * 360) : 0;
    return { degrees, text: formatCooldownText(left, decimals) };
  });
  if (!sweep) return null;
  // The angle goes to the stylesheet as a custom property, which the CSSProperties type does not
  // know, hence the cast.
  return (
    <b className={styles.sweep} style={{ '--dark': `${sweep.degrees}deg` } as CSSProperties}>
      {sweep.text}
    </b>
  );
}

export function useKeyLabel(action: KeybindAction): string {
  return formatKeyCodeLabel(resolveKeybinds(useSettings((state) => state.keybinds))[action]);
}

/** The letter keys of panels cannot be changed, but casts that the player assigns to them come first. */
export function useOpensPanel(letter: 'C' | 'K' | 'O'): boolean {
  // True if no cast uses the key. For 'C' the code looked up is "KeyC", so the position on the
  // keyboard counts and not the printed letter.
  return useSettings(
    ({ keybinds }) => boundCastSlot(`Key${letter}`, resolveKeybinds(keybinds)) === undefined,
  );
}

export function TooltipCard({ select }: { select: (self: SelfHeroHudDetail) => HudTooltip | undefined }) {
  const tell = useSkillGuide();
  // A selector that returns undefined leaves the tooltip without a card.
  const tip = useSelf(select);
  if (!tip) return null;
  // Missing tags and stats become empty lists, so a tooltip that omits them is drawn like one that
  // has none.
  const { title, color, meta, desc, tags = [], stats = [] } = tip;
  return (
    <div className={styles.card}>
      <header>
        <b style={{ color }}>{title}</b>
        <span>{meta}</span>
      </header>
      {tags.length > 0 && (
        <p className={styles.tags}>
          {tags.map((tag) => (
            <Badge key={tag} tone="gold">
              {tag}
            </Badge>
          ))}
        </p>
      )}
      {desc && <p>{tell(desc)}</p>}
      {stats.length > 0 && <p className={styles.stats}>{stats.join('   ')}</p>}
    </div>
  );
}
