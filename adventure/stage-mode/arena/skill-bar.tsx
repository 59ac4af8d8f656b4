/*
 * Shows the skills, spells and items of the player as sockets and turns clicks on them into
 * orders. What is displayed comes from the published snapshot, while orders go to the controls,
 * which pass them to the run with the next input. The bar therefore shows the effect of a click
 * only after a later snapshot.
 */
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ArenaControls } from '#adventure/stage-mode/arena/arena-controls';
import {
  ActionBar,
  castKeyLabels,
  SkillPlace,
  Socket,
  SpellSockets,
  skillTexts,
} from '#adventure/world-scene/action-bar.tsx';
import { getItemDef } from '#core/catalogs/item-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { SKILL_KEYS } from '#core/model/basics';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import type { KeyScheme } from '#shared/input/key-actions';
import type { KeybindMap } from '#shared/input/keybinds';
import { ItemIcon, SkillIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';

interface SkillBarProps {
  /**
   * Asked for the mana cost of a skill at each render; the mana it is compared with comes from the
   * snapshot.
   */
  run: StageRun;
  controls: ArenaControls;
  snapshot: StageSnapshot;
  scheme: KeyScheme;
  keybinds: KeybindMap;
}

export function SkillBar({
  run,
  controls,
  snapshot: { player, skills, itemStacks },
  scheme,
  keybinds,
}: SkillBarProps) {
  const { say } = useI18n();
  const labels = castKeyLabels(scheme, keybinds);
  // Skills, spells and items share one numbering, which also indexes the key labels. Items begin
  // at FIRST_ITEM_SLOT, so the item at index 2 casts FIRST_ITEM_SLOT + 2. Empty places are left
  // out but keep their index, so the others don't move up.
  const cast = (slot: number) => controls.castUnaimed(slot);
  return (
    <ActionBar {...player}>
      {SKILL_KEYS.map((key, slot) => {
        // Rank 0 means not learned yet: a click then asks for a rank instead of casting, as Ctrl
        // and a click do at any rank. The locked look also covers a lack of mana, but it doesn't
        // block the click.
        const rank = player.skillRanks[key];
        const { name, description } = skillTexts(player.heroId, skills[key]);
        const levelUp = () => controls.order({ levelUpSkill: key });
        // Needs both a free skill point and a rank that the player's level permits. Otherwise the
        // place gets no onRaise handler.
        const canRaise = player.skillPoints > 0 && canRankUpSkill(player.level, slot, rank);
        return (
          <SkillPlace key={key} slot={key} onRaise={canRaise ? levelUp : undefined}>
            <Socket
              keyLabel={labels[slot]}
              cooldownSec={player.cooldowns[key]}
              data-locked={rank === 0 || player.mp < run.skillManaCost(key)}
              title={`${name} (${labels[slot]}) · ${description}`}
              onClick={({ ctrlKey }) => (ctrlKey || rank === 0 ? levelUp() : cast(slot))}
              onPointerEnter={() => {
                // Hovering sets the same field that aiming uses, so the arena shows the skill's
                // aim on the ground while the pointer rests here.
                controls.aimingSlot = key;
              }}
              onPointerLeave={() => {
                // Another socket may have taken over the aim by now, so a socket clears just its
                // own.
                if (controls.aimingSlot === key) controls.aimingSlot = null;
              }}
            >
              <SkillIcon heroId={player.heroId} slot={key} />
              <small>{rank > 0 ? `Lv.${rank}` : say('待学', 'Lock')}</small>
            </Socket>
          </SkillPlace>
        );
      })}
      <SpellSockets {...player} keyLabels={labels} onCast={cast} />
      {[...player.items.entries()].map(
        ([index, itemId]) =>
          itemId && (
            <Socket
              key={index}
              keyLabel={labels[FIRST_ITEM_SLOT + index]}
              cooldownSec={player.itemCooldowns[index]}
              title={itemName(getItemDef(itemId)!)}
              onClick={() => cast(FIRST_ITEM_SLOT + index)}
            >
              <ItemIcon itemId={itemId} />
              <small>{itemStacks[index]! > 1 && itemStacks[index]}</small>
            </Socket>
          ),
      )}
    </ActionBar>
  );
}
