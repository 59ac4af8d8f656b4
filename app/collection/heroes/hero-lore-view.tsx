/*
 * Shows the chronicle of the selected hero, or of another one that the reader has jumped to,
 * together with a search and voice samples. The jump changes only which record is read: `hero`
 * stays the selected one until `chooseShown` makes the shown hero the selection. Search results
 * and the relationship cards in the chronicle both lead through `jumpTo`. Until a record is
 * available, the texts of the hero guide take its place.
 */
import { useCallback } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { useAnswer } from '#app/shell/use-answer';
import { UI_HERO_BY_ID } from '#catalog/heroes/hero-catalog';
import { getHeroGuideProfile } from '#catalog/heroes/hero-guides';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { appAudio } from '#client/interface-audio/app-audio';
import { showSubtitle } from '#client/sound/speech';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import { Chronicle } from './chronicle.tsx';
import { showHero } from './hero-choice';
import styles from './heroes.module.css';
import { EMPTY_LORE, type HeroLoreRecord, loadHeroLoreDatabase, searchLore } from './lore-database';

/**
 * The first entry is the cue given to the audio player, the others are its labels. Cues for which
 * the hero has no voice in the current language get no button.
 */
const VOICE_PREVIEWS = [
  ['pick', '选将登场', 'Pick'],
  ['ban', '禁用回响', 'Ban'],
  ['spawn', '开局出征', 'Spawn'],
  ['skill_q', '战技出招', 'Skill Q'],
  ['ult', '终极奥义', 'Ultimate'],
  ['kill', '阵斩敌将', 'Kill'],
  ['taunt', '临阵挑衅', 'Taunt'],
  ['cheer', '胜势欢呼', 'Cheer'],
  ['victory', '凯旋宣言', 'Victory'],
] as const;

/**
 * Pads the index to three digits: 7 becomes #007, while 1234 keeps its four.
 */
const numberOf = ({ index }: HeroLoreRecord) => `#${String(index).padStart(3, '0')}`;

export function HeroLoreView({ hero }: { hero: UiHeroRecord }) {
  const { say, locale } = useI18n();
  // `useCallback` keeps the loader's identity until the locale changes, so a mere render does not
  // look like a new question. EMPTY_LORE bridges the time without an answer, which lets the code
  // below read `list` and `byId` unchecked.
  const lore = useAnswer(useCallback(() => loadHeroLoreDatabase(locale), [locale])) ?? EMPTY_LORE;
  const [loreHeroId, jumpTo] = useChoice<string | undefined>('loreHero', undefined);
  const [search, setSearch] = useChoice('loreSearch', '');
  const shownId = loreHeroId ?? hero.id;
  // Undefined while the chronicles are missing or if they do not know this hero. Header and body
  // then both fall back to other texts.
  const record = lore.byId.get(shownId.toLowerCase());
  const guide = getHeroGuideProfile(hero.id);
  const results = searchLore(lore, search);
  const searchLabel = say(
    `检索九州灵域 ${lore.list.length} 英雄列传...`,
    `Search ${plural(lore.list.length, 'chronicle')}...`,
  );
  const openResult = (heroId: string) => {
    jumpTo(heroId);
    setSearch('');
  };
  // Selects the shown hero first and then drops the jump, as the selection alone now leads to the
  // same chronicle. Calling `showHero` without a skin also ends the preview of a skin.
  const chooseShown = () => {
    showHero(shownId);
    jumpTo(undefined);
  };
  // The voice is that of the selected hero, even while another chronicle is open. The cooldown is
  // bypassed so that samples can be played in quick succession. A subtitle appears only if the
  // player reports that there was nothing but text.
  const hear = (cue: string) => {
    const { source, text } = appAudio.playHeroVoice(hero.id, cue, { locale, bypassCooldown: true });
    if (source === 'subtitle_only') showSubtitle(text);
  };
  // The key makes React build the page anew for each shown hero, so element state such as the
  // scroll position does not carry over from the previous chronicle.
  return (
    <div key={shownId} className={layout.page}>
      <div className={styles.loreHead}>
        <LoreHeader {...{ hero, record }} />
        <div className={layout.stack}>
          {shownId !== hero.id && (
            <div className={layout.wrap}>
              <Button size="small" glyph="back" onClick={() => jumpTo(undefined)}>
                {say(`返回 ${hero.nameZh}`, `Back to ${hero.nameEn}`)}
              </Button>
              {UI_HERO_BY_ID.has(shownId) && (
                <Button size="small" variant="jade" onClick={chooseShown}>
                  {say('切换 3D 展示', 'Show in 3D')}
                </Button>
              )}
            </div>
          )}
          <TextField
            label={searchLabel}
            hideLabel
            glyph="search"
            placeholder={searchLabel}
            value={search}
            onChange={setSearch}
          />
        </div>
      </div>
      {results.length > 0 && (
        <div className={layout.wrap}>
          {results.map((result) => (
            <Button
              key={result.heroId}
              size="small"
              onClick={() => openResult(result.heroId)}
            >{`${numberOf(result)} ${result.nameZh} · ${result.race}/${result.role}`}</Button>
          ))}
        </div>
      )}
      {record ? (
        <Chronicle {...{ lore, record }} onJump={jumpTo} />
      ) : (
        say(guide.loreChaptersZh, [guide.loreFullEn]).map((paragraph) => (
          <p key={paragraph} className={styles.prose}>
            {paragraph}
          </p>
        ))
      )}
      <Heading>{say('神将配音鉴赏', 'Voiceovers')}</Heading>
      <div className={styles.voices}>
        {VOICE_PREVIEWS.filter(([cue]) => appAudio.hasHeroVoice(hero.id, cue, locale)).map(
          ([cue, labelZh, labelEn]) => (
            <Button key={cue} size="small" onClick={() => hear(cue)}>
              {say<string>(labelZh, labelEn)}
            </Button>
          ),
        )}
      </div>
    </div>
  );
}

/**
 * Takes title and name from the record if there is one, otherwise from the hero, and the faction
 * from the guide. Number, race, role and birthplace exist only in the record and are left out
 * without it.
 */
function LoreHeader({ hero, record }: { hero: UiHeroRecord; record: HeroLoreRecord | undefined }) {
  const { say } = useI18n();
  const { factionZh, factionEn } = getHeroGuideProfile(hero.id);
  const { titleZh, nameZh } = record ?? hero;
  // In English the heading uses the record's Chinese name, and the hero's English name only when
  // there is no record.
  const name = record?.nameZh ?? hero.nameEn;
  return (
    <header>
      <p className={classNames(layout.wrap, text.faint)}>
        {record
          ? say(
              `${record.faction} · ${record.race}族（${record.speciesZh}）`,
              `${record.faction} · ${record.race} · ${record.speciesZh}`,
            )
          : say(factionZh, factionEn)}
        {record && <Badge tone="gold">{`${numberOf(record)} · ${record.role}`}</Badge>}
      </p>
      <h3 className={classNames(text.lettering, layout.title)}>
        {say(`${titleZh} · ${nameZh}列传`, `Chronicles of ${name}`)}
      </h3>
      {record && (
        <p className={text.faint}>
          {say(
            `籍贯：${record.birthplaceZh} ｜ 纪元：${record.eraZh}`,
            `Born: ${record.birthplaceZh} · ${record.eraZh}`,
          )}
        </p>
      )}
    </header>
  );
}
