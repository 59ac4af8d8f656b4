/*
 * Shows the decorative parts on one sheet: plaques, corners, medallions, ribbons, avatar frames,
 * rank emblems and line glyphs. Some panels are written out by hand to set particular sizes and
 * tones side by side. The frames, ranks and glyphs are instead read from their own tables, so a
 * new entry there appears here without a change. The component has no state; it takes just the
 * texts from say.
 */
import { RANK_REALM_STYLES } from '#shared/ranks/rank-realms';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { AVATAR_FRAME_PALETTES, type AvatarFrame } from '#ui/icons/icon-palettes';
import { useI18n } from '#ui/language/use-i18n';
import { CornerFrame, CornerOrnament } from '#ui/ornaments/corners.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { LINE_GLYPHS } from '#ui/ornaments/line-glyphs';
import { OrnamentDivider, RibbonLabel, TitlePlaque } from '#ui/ornaments/plaques.tsx';
import { PortraitXpButton } from '#ui/ornaments/portrait-xp-button.tsx';
import { RatingMedallion } from '#ui/ornaments/rating-medallion.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './kit.module.css';

/**
 * Object.keys is typed as returning plain strings, so the frame names need the cast before
 * HeroAvatar accepts them. The two avatars after the frames pass none, and show another shape and
 * a smaller size.
 */
export function Ornaments() {
  const { say } = useI18n();
  // The rank emblems vary by index, so that one row covers many combinations: the division runs
  // from 0 to 5 and starts again, the star change cycles through -1, 0 and 1, and the stars are
  // shown at even indexes. Index 4 gives division 4, 3 stars, change 0, stars shown; index 5 gives
  // division 5, 4 stars, change +1, stars hidden. The emblem after them takes the placement form
  // of a rank, which has no division or stars.
  return (
    <>
      <Panel className={styles.stack}>
        <TitlePlaque size="lg" title={say('大获全胜', 'Victory')} subtitle="24:16" />
        <OrnamentDivider />
        <div className={styles.framed}>
          <CornerFrame tone="jade" />
          <TitlePlaque tone="jade" title={say('我方阵容', 'Allies')} />
        </div>
        <div className={styles.framed}>
          <CornerOrnament tone="cinnabar" omitBottomRight />
          <TitlePlaque tone="cinnabar" size="sm" title={say('敌方阵容', 'Enemies')} />
        </div>
      </Panel>
      <Panel className={styles.flow}>
        <RatingMedallion rating={11.26} victory label={say('评分', 'Rating')} />
        <RatingMedallion rating={7} victory={false} label={say('评分', 'Rating')} />
        <PortraitXpButton
          xpRatio={0.65}
          level={12}
          portraitUrl="/assets/portraits/lyra.png"
          fallbackChar="莱"
          fallbackBg="var(--azure-deep)"
          heroName="莱拉"
        />
        <RibbonLabel label="MVP" variant="gold" size="md" />
        <RibbonLabel label="SVP" variant="purple" />
        <RibbonLabel label="LIVE" />
        <RibbonLabel label="NEW" variant="jade" size="xs" />
      </Panel>
      <Panel className={styles.flow}>
        {(Object.keys(AVATAR_FRAME_PALETTES) as AvatarFrame[]).map((frame) => (
          <HeroAvatar key={frame} heroId="libai" frame={frame} size={64} />
        ))}
        <HeroAvatar heroId="orik" shape="square" size={64} />
        <HeroAvatar heroId="orik" size={28} />
      </Panel>
      <Panel className={classNames(styles.wide, styles.flow, styles.ranks)}>
        {RANK_REALM_STYLES.map(({ id }, index) => (
          <RankEmblem
            key={id}
            rank={{ tierId: id, division: index % 6, stars: index - 1 }}
            starDelta={(index % 3) - 1}
            showDivision
            showStars={index % 2 === 0}
          />
        ))}
        <RankEmblem rank={{ placement: true, tierIndex: 9 }} animated />
      </Panel>
      <Panel className={classNames(styles.wide, styles.flow)}>
        {Object.keys(LINE_GLYPHS).map((name) => (
          <span key={name} title={name}>
            <LineGlyphIcon name={name} size={24} />
          </span>
        ))}
      </Panel>
    </>
  );
}
