/*
 * Shows the skills and combos of the player's hero in a window. The connected part collects the
 * battle state, settings and launch data into one codex, and the modal lays it out. Level-ups
 * travel the other way, from a card through the codex to the client as a command. The modal itself
 * keeps just the chosen form and tab, and a low screen turns its two columns into tabs.
 */
import { useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { useOpensPanel } from '#app/battle/hud/action-bar/slot.tsx';
import type { Codex } from '#app/battle/panels/skill-details/codex';
import { PassiveCard, SkillCard } from '#app/battle/panels/skill-details/skill-cards.tsx';
import { buildSkillDetailRows } from '#app/battle/panels/skill-details/skill-rows';
import { SkillTacticsColumn } from '#app/battle/panels/skill-details/skill-tactics-column.tsx';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { HERO_GUIDE_PROFILES } from '#catalog/heroes/hero-guides';
import { FALLBACK_HERO_ID, ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { TextPair } from '#shared/text/text-pair';
import { WireCommandType } from '#shared/wire/wire-enums';
import { Segmented } from '#ui/controls/segmented.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import styles from './skill-details.module.css';

/**
 * Names for the form switch. A form without an entry is shown by its id.
 */
const FORM_NAMES: ReadonlyMap<string, TextPair> = new Map([
  ['hammer', ['雷锤形态', 'Hammer']],
  ['cannon', ['灵炮形态', 'Cannon']],
  ['agile', ['游龙形态', 'Agile']],
  ['dragon', ['真龙形态', 'Dragon']],
]);

/**
 * Reads the stores so that the modal and its cards can work from plain values.
 */
export function ConnectedSkillDetails({ session: { client, launch }, onClose }: BattlePartProps) {
  const self = useBattle((battle) => battle.hud)?.self ?? null;
  const codex: Codex = {
    self,
    heroId: self?.heroId ?? FALLBACK_HERO_ID,
    modeId: launch.modeId,
    localSpells: client.session.roster.get(client.session.localHeroId)?.spells ?? launch.spells ?? [],
    keybinds: useSettings((settings) => settings.keybinds),
    isMobile: useViewport((viewport) => viewport.controlMode === 'mobile'),
    // Only sends the command. No rank is changed here, so the cards show the new one when the HUD
    // brings it.
    onLevelUpSkill: (slot) => client.sendCommand({ type: WireCommandType.LevelUp, slot }),
  };
  return <SkillDetailsModal codex={codex} onClose={onClose} />;
}

function SkillDetailsModal({ codex, onClose }: { codex: Codex; onClose: () => void }) {
  const { heroId, self, isMobile } = codex;
  const { say, zh } = useI18n();
  // Decides by height, because a low screen can be wide. It is separate from isMobile, which
  // depends on the control mode.
  const isCompact = useViewport(({ height }) => height <= 540);
  const hasKey = useOpensPanel('K');
  // A hero who is not in the registry, or who has no forms, gets an empty object here, so the list
  // below can be built without checks.
  const { defaultForm, formSkills = {} } = sharedHeroRegistry.get(heroId) ?? {};
  // The default form comes first and is listed once, even if it also has skills of its own: a
  // default of hammer with skills for hammer and cannon gives hammer, cannon. A missing default
  // becomes an empty array, which flat() removes.
  const forms = [...new Set([defaultForm ?? [], Object.keys(formSkills)].flat())];
  // Starts with the form the hero has when the window opens. The initial value is read once, so a
  // change of form in battle does not switch what the player is looking at.
  const [form, setForm] = useState(self?.formId ?? defaultForm ?? '');
  // Takes effect only on a low screen, since both columns are visible otherwise.
  const [tab, setTab] = useState('skills');
  const hero = getUiHero(heroId);
  // The note below reads the guide without a check, so each hero that getUiHero can return needs a
  // profile.
  const guide = HERO_GUIDE_PROFILES.get(hero.id)!;
  const subtitle = (
    <span className={styles.line}>
      <Badge tone="jade">{say(ROLE_NAMES_ZH[hero.role], hero.role)}</Badge>
      {self && <Badge>Lv.{self.level}</Badge>}
      {self && self.skillPoints > 0 && (
        <Badge tone="gold" className={styles.pulse}>
          {say(`可分配技能点 ×${self.skillPoints}`, `${self.skillPoints} Skill Pt`)}
        </Badge>
      )}
    </span>
  );
  // The weapon is named in Chinese only. A low screen leaves the whole note out to save height.
  const note = say(
    `${hero.titleZh} · ${guide.factionZh} · 兵器：${guide.weaponNameZh}`,
    `${hero.titleEn} · ${guide.factionEn}`,
  );
  const tabs = [
    { value: 'skills', label: say('技能详情', 'Skills') },
    { value: 'tactics', label: say('连招仙术', 'Combos') },
  ];
  // The form switch needs at least two forms to be of use. The key hint is for players with a
  // keyboard and enough height, and appears only if K is in use for opening panels.
  const tools = (
    <>
      {forms.length > 1 && (
        <Segmented
          label={say('形态', 'Form')}
          options={forms.map((value) => ({
            value,
            label: say(...(FORM_NAMES.get(value) ?? [value, value])),
          }))}
          value={form}
          onChange={setForm}
        />
      )}
      {isCompact && (
        <Segmented
          label={say('功法玉简 · 技能详情', 'Skill Codex & Details')}
          options={tabs}
          value={tab}
          onChange={setTab}
        />
      )}
      {!isCompact && !isMobile && hasKey && <small>{say('按 K 或 Esc 关闭', 'K / Esc to close')}</small>}
    </>
  );
  // The selected form goes into the rows, so switching it shows that form's skills without
  // touching the hero. Rows are keyed by slot, which lets each card stay in place when its
  // contents change to the other form.
  return (
    <Window
      {...{ subtitle, tools, onClose }}
      title={say(`${hero.nameZh} · 功法玉简`, `${hero.nameEn} · Skill Codex`)}
      lead={<HeroAvatar heroId={heroId} size={isMobile ? 36 : 44} frame="gold" shape="square" />}
      closeLabel={say('关闭技能详情', 'Close Skill Details')}
      note={isCompact ? undefined : note}
      size="full"
      frame={styles.frame}
      flush
    >
      <div className={styles.columns}>
        {(!isCompact || tab === 'skills') && (
          <div className={styles.column}>
            <PassiveCard {...codex} />
            {buildSkillDetailRows(heroId, self, form, zh).map((row) => (
              <SkillCard key={row.slot} row={row} codex={codex} />
            ))}
          </div>
        )}
        {(!isCompact || tab === 'tactics') && <SkillTacticsColumn {...codex} />}
      </div>
    </Window>
  );
}
