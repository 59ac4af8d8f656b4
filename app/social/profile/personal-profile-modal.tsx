/*
 * Decides whose profile opens and hosts the window for the player's own. Another player's id leads
 * to the public window; otherwise a `ProfileModel` is created for the window, loaded once and
 * handed to the section picked in the side tabs. The model outlives a change of section, so loaded
 * data and edits carry over from tab to tab, while the sections themselves are mounted one at a
 * time.
 */
import { type ComponentType, useEffect, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { useLobby } from '#app/shell/lobby-model';
import { closePanel, openPanel, type PanelProps, showScreen } from '#app/shell/shell-model';
import layout from '#app/shell/window-layout.module.css';
import type { TextPair } from '#shared/text/text-pair';
import { IconButton } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';
import { CardSection } from './card-section.tsx';
import { HeroesSection } from './heroes-section.tsx';
import { HistorySection } from './history/history-section.tsx';
import { HomeSection } from './home-section.tsx';
import { HonoursSection } from './honours-section.tsx';
import { ProfileModel } from './profile-model';
import { PublicProfileWindow } from './public-profile-window.tsx';
import { StyleSection } from './style-section.tsx';
import type { SectionProps } from './use-own-profile';

/**
 * The order here is the order of the tabs. Each `value` must be unique, because it identifies the
 * section, and 'home' must stay, because the window starts there.
 */
const PROFILE_SECTIONS: readonly {
  value: string;
  name: TextPair;
  glyph: LineGlyphName;
  /**
   * Sections receive nothing but the model, so whatever they share has to go through it.
   */
  View: ComponentType<SectionProps>;
}[] = [
  { value: 'home', name: ['主页', 'Home'], glyph: 'person', View: HomeSection },
  { value: 'game', name: ['游戏', 'Heroes'], glyph: 'shield', View: HeroesSection },
  { value: 'honor', name: ['荣誉', 'Honors'], glyph: 'crown', View: HonoursSection },
  { value: 'history', name: ['战绩', 'History'], glyph: 'scroll', View: HistorySection },
  { value: 'social', name: ['名片', 'Card'], glyph: 'heart', View: CardSection },
  { value: 'customize', name: ['装扮', 'Style'], glyph: 'mirror', View: StyleSection },
];

/**
 * `subject` is the id of the player whose profile is shown. Without it, the player's own profile is shown.
 */
export function ProfilePanel({ subject, onClose }: PanelProps) {
  // Needed to recognise the player's own id as `subject`, which opens the editable profile instead
  // of the public one.
  const myRoleId = useLobby((lobby) => lobby.roleId);
  const regionId = useAccount(({ profile }) => profile.regionId);
  // The key remounts the window when another player is chosen, so no state of the previous one is
  // left.
  if (subject && subject !== myRoleId)
    return <PublicProfileWindow key={subject} roleId={subject} onClose={onClose} />;
  // The model reads the region once when it is constructed. Keying by region forces a new model
  // after a region change; without the key, requests would keep using the old region.
  return <PersonalProfileModal key={regionId} onClose={onClose} />;
}

function PersonalProfileModal({ onClose }: Pick<PanelProps, 'onClose'>) {
  const { say } = useI18n();
  // The initializer function creates the model on the first render and keeps it until the window
  // unmounts. Calling `new` directly would build another model on each render.
  const [model] = useState(() => new ProfileModel());
  const [section, setSection] = useState('home');
  // The model stays the same for the life of the window, so this loads once per mount.
  useEffect(() => void model.load(), [model]);
  // The assertion holds because `section` starts as 'home' and changes through tabs built from
  // this same table.
  const { View } = PROFILE_SECTIONS.find(({ value }) => value === section)!;
  const title = say('个人主页', 'Profile');
  const options = PROFILE_SECTIONS.map(({ value, name, glyph }) => ({
    value,
    label: say(...name),
    icon: <LineGlyphIcon name={glyph} />,
  }));
  const tools = (
    <div className={layout.bar}>
      <IconButton glyph="crown" label={say('排位大厅', 'Ranked hall')} onClick={openRankedHall} />
      <IconButton glyph="people" label={say('道友录', 'Friends')} onClick={() => openPanel('social')} />
      <IconButton glyph="tribunal" label={say('天衡司', 'Tribunal')} onClick={() => openPanel('tribunal')} />
      <IconButton glyph="settings" label={say('设置', 'Settings')} onClick={() => openPanel('settings')} />
    </div>
  );
  const rail = <Tabs rail label={title} options={options} value={section} onChange={setSection} />;
  // Changing the section swaps the component type, so React unmounts the old section and drops its
  // local state. What has to survive belongs in the model.
  return (
    <Window {...{ title, tools, rail, onClose }} size="large" flush className={layout.body}>
      <View model={model} />
    </Window>
  );
}

/**
 * The hall is a screen and not a panel, so the profile is closed first to leave it uncovered.
 */
function openRankedHall(): void {
  closePanel();
  showScreen('ranked_hall');
}
