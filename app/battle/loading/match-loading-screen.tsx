/*
 * Draws the loading screen: the blue team, a band with tip and team badges, the red team and the
 * progress bar. The roster is split by side, and each entry becomes a card that fills gaps in its
 * data with defaults. Mode and kind of the match come from the battle store, while players and
 * progress are passed in. Window size and control mode decide separately about the layout and
 * about whether keys are named.
 */
import { type CSSProperties, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { heroName, SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { comboNotationToZh } from '#app/battle/loading/combo-words';
import { pickLoadingTip, SKIN_TIER_BADGES } from '#app/battle/loading/loading-tables';
import { formatSkillSlotLabel } from '#app/battle/panels/skill-details/key-words';
import { useSettings } from '#app/settings/settings-model';
import { useViewport } from '#app/shell/viewport-model';
import { aiTierNames } from '#catalog/ai-tier-cards';
import { nameOwnSkillKeys } from '#catalog/combo-notation';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { SPELL_INFO } from '#catalog/spell-texts';
import { isDesktopViewport } from '#client/viewport/device-kind';
import { clamp } from '#core/kernel/geometry';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import { skillKeyLabels } from '#shared/input/keybinds';
import { hasLaneRoles } from '#shared/lanes/lane-defaults';
import { KNOWN_LANE_IDS, LANE_INFO, LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import type { MatchRosterEntry, MatchStartInfo } from '#shared/lobby/lobby-records';
import { botTierIn } from '#shared/lobby/match-modes';
import { formatRankLabel, rankBorderGradient, summarizeTeamRank } from '#shared/ranks/rank-labels';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { SpellBadge } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import text from '#ui/theme/text.module.css';
import styles from './loading.module.css';

export type LoadingMatch = Pick<MatchStartInfo, 'playerId' | 'roster' | 'aiTier'>;

/**
 * Red positions start at 5, so that a position is unique across both teams and its remainder by 5
 * is the place within the team. The third red card has 5 + 2 = 7, and 7 % 5 = 2.
 */
const SIDES = {
  blue: { zh: '天庭', en: 'Celestial', defaultStars: 2, firstPosition: 0 },
  red: { zh: '妖盟', en: 'Demon', defaultStars: 1, firstPosition: 5 },
};

/** Shows the players of both teams while the battle is loading. */
export function MatchLoadingScreen(props: {
  match: LoadingMatch;
  localProgress: number;
  statusText?: string;
}) {
  const { t, say, locale } = useI18n();
  const { match, localProgress } = props;
  const { statusText = say('正在同步三界战阵与 3D 场景...', 'Preparing the battle...') } = props;
  const isDesktop = useViewport(
    ({ controlMode, width, height }) => controlMode === 'pc' && isDesktopViewport(width, height),
  );
  // At a height of 540, key letters are avoided in every control mode. At 541, only the mobile
  // mode avoids them.
  const hasNoKeys = useViewport(({ controlMode, height }) => controlMode === 'mobile' || height <= 540);
  // Kept from the first render, so mode and kind stay the same if the store's launch changes while
  // this screen is still shown.
  const [launch] = useState(() => useBattle.getState().launch);
  const modeId = launch?.modeId ?? '';
  const isFilm = launch?.kind === 'replay';
  // Drawn once. Otherwise every progress update could bring another tip.
  const [drawnTip] = useState(() => pickLoadingTip(modeId));
  // Counted in this component alone. The number goes no further than the button's text.
  const [cheers, setCheers] = useState(0);
  // A value of 2.4 is shown as 6 and one of 99.6 as 100.
  const progress = clamp(Math.round(localProgress), 6, 100);
  // If no entry has the match's player id, there is no local hero either, and the drawn tip takes
  // the place of his combo.
  const local = match.roster.find(({ playerId }) => playerId === match.playerId);
  const hero = local && getUiHero(local.heroId);
  const keybinds = useSettings((settings) => settings.keybinds);
  // Tip and controls hint both pass through here, so that they name the keys from the player's
  // settings.
  const withOwnKeys = (words: string) => nameOwnSkillKeys(words, skillKeyLabels(keybinds));
  const tip = hero ? say(hero.comboZh, hero.comboEn) : say(drawnTip.zh, drawnTip.en);
  // On touch screens, key letters are replaced by skill numbers.
  const tipForThumbs = say(comboNotationToZh(tip), formatSkillSlotLabel(tip, true, false));
  const entriesOf = (side: PlayTeam) => match.roster.filter(({ team }) => team === side);
  const cards = (side: PlayTeam) => (
    <ul className={styles.team} style={{ '--columns': columnsFor(entriesOf(side).length) } as CSSProperties}>
      {entriesOf(side).map((entry, place) => (
        <MatchLoadingCard
          key={entry.playerId}
          {...{ entry, isDesktop, progress }}
          position={SIDES[side].firstPosition + place}
          isLocal={entry === local}
          showsLane={hasLaneRoles(modeId)}
        />
      ))}
    </ul>
  );
  // The order matters: dummies come first, then the difficulty of a team of bots, then the bare
  // name of the side, and a rank only if nothing else applied.
  const rankBadge = (side: PlayTeam) => {
    const { defaultStars, zh: sideZh, en: sideEn } = SIDES[side];
    const entries = entriesOf(side);
    if (side === 'red' && getModeRules(modeId).isTrainingMode)
      return <Badge tone={SIDE_TONES[side]}>{say('训练人偶', 'Dummy')}</Badge>;
    // A film does not tell how good its bots were.
    const level =
      !isFilm &&
      match.aiTier &&
      entries.length > 0 &&
      entries.every((entry) => entry.isBot && entry !== local) &&
      aiTierNames(botTierIn(modeId, match.aiTier));
    // The level has names only for a team of bots without the local player. The length is checked
    // as well, because `every` is true for an empty team.
    if (level) return <Badge tone={SIDE_TONES[side]}>{say(...level)}</Badge>;
    // Whoever watches a match or returns to it is not told the ranks of its players, and at first not even who plays.
    if (entries.length === 0 || entries.some(({ rank }) => rank === undefined))
      return <Badge tone={SIDE_TONES[side]}>{say(sideZh, sideEn)}</Badge>;
    // By now the team has at least one entry, and each rank is a record or null, not undefined.
    const { label, stars } = summarizeTeamRank(entries, { defaultStars, locale });
    return (
      <Badge tone={SIDE_TONES[side]}>
        {isDesktop ? `${say(sideZh, sideEn)} · ${label}` : label}
        <LineGlyphIcon name="star" size={12} />
        {stars}
      </Badge>
    );
  };
  const art = isDesktop ? '/assets/ui/pc-xianxia/bg_pc_draft_hall.webp' : '/assets/ui/loading_rift_vs.jpg';
  // The status text stands beside the bar on desktops only. Elsewhere it labels the bar, and it
  // appears below the tip if there is no hero.
  return (
    <Screen backdrop={<Backdrop src={art} dim still />} className={styles.loading}>
      {cards('blue')}
      <div className={styles.band}>
        <div className={styles.tip}>
          <p>{hasNoKeys ? tipForThumbs : withOwnKeys(tip)}</p>
          <p className={text.faint}>
            {hero ? say(`—— 来自${hero.nameZh}实战攻略`, `How to play ${hero.nameEn}`) : statusText}
          </p>
          {hero && !hasNoKeys && !isFilm && <p>{withOwnKeys(t('lobby.title.controls_hint'))}</p>}
        </div>
        {rankBadge('blue')}
        {isDesktop ? (
          <Picture
            className={styles.versus}
            src="/assets/ui/pc-xianxia/crest_pc_v4_vs_emblem.webp"
            alt="VS"
          />
        ) : (
          <h1 className={text.lettering}>VS</h1>
        )}
        {rankBadge('red')}
        <Button
          size="small"
          title={say(isDesktop ? '为仙友助威打气' : '为队友加油打气', 'Cheer for your team')}
          onClick={() => setCheers(cheers + 1)}
        >
          {say(isDesktop ? '道友助威' : '大家冲鸭~', 'Cheer') + (cheers > 0 ? ` ×${cheers}` : '')}
        </Button>
      </div>
      {cards('red')}
      <div className={styles.progress}>
        {isDesktop && statusText}
        <Progress label={statusText} value={progress} max={100} />
        {progress}%
      </div>
    </Screen>
  );
}

/**
 * Two cards get three columns and four get five, so a card's width doesn't depend on every missing
 * player. More than five cards stay at five columns.
 */
function columnsFor(cards: number): number {
  if (cards <= 1) return 1;
  return cards <= 3 ? 3 : 5;
}

interface CardProps {
  entry: MatchRosterEntry;
  /**
   * Counted from 0 for blue and from 5 for red. It stands in for a missing lane and influences the
   * frame on small screens.
   */
  position: number;
  isLocal: boolean;
  isDesktop: boolean;
  showsLane: boolean;
  /**
   * The progress of this device. It is shown on the local card only, while bots show 100.
   */
  progress: number;
}

function MatchLoadingCard(props: CardProps) {
  const { say, locale } = useI18n();
  const { entry, position, isLocal, isDesktop, showsLane, progress } = props;
  // An entry without a lane gets one by its place: position 7 leads to index 2 of the lane roles.
  const { team, rank, isBot, lane: seat = LANE_ROLE_IDS[position % 5]! } = entry;
  // LANE_INFO is read with this lane below, so an unknown seat has to become a known one first.
  const lane = KNOWN_LANE_IDS.has(seat) ? seat : 'mid';
  // From here on, the id of the hero found is used instead of the entry's, so that picture, skin
  // and name belong together.
  const hero = getUiHero(entry.heroId);
  const skin = hero.skins.find(({ id }) => id === entry.skinId) ?? hero.skins[0];
  const isClassic = skin.tier === 'classic';
  const badge = SKIN_TIER_BADGES[skin.tier];
  // Without a rank, the tier is 0 and no mastery mark appears. Tier 4 has none either, 5 and 6 get
  // the lower mark, and 7 or more the higher one.
  const tierIndex = rank?.tierIndex ?? 0;
  // Each slot is checked on its own. If only the first spell is known, it stays and the second
  // becomes s_ignite. Small screens show just the first slot.
  const spells = ['s_flash', 's_ignite'].map((usual, slot) =>
    SPELL_INFO.has(entry.spells?.[slot] ?? '') ? entry.spells![slot]! : usual,
  );
  // The fallback for the card image. It takes the skin into account, whereas the address of the
  // card image depends on the hero alone.
  const avatar = (
    <HeroAvatar
      heroId={hero.id}
      skinId={skin.id}
      size={68}
      frame={isLocal ? 'gold' : team}
      active={isLocal}
    />
  );
  return (
    <li className={styles.card} data-local={isLocal} style={{ background: frameOf(props) }}>
      <div className={styles.portrait}>
        <Picture src={heroCardImageUrl(hero.id)} fallback={avatar} />
      </div>
      <p className={styles.corners}>
        {(isDesktop || team === 'blue') && <i title={formatRankLabel(rank, { compact: true, locale })} />}
        {/* How far other people are is not known. */}
        {isDesktop && (isLocal || isBot) && (
          <Badge tone={isLocal && progress < 100 ? 'gold' : 'jade'}>{isLocal ? progress : 100}%</Badge>
        )}
      </p>
      {!isClassic && <Badge tone={badge.tone}>{say(badge.zh, badge.en)}</Badge>}
      <span className={text.oneLine}>
        {isClassic ? heroName(hero.id) : `${say(skin.nameZh, skin.nameEn)} ${heroName(hero.id)}`}
      </span>
      <b className={text.oneLine}>{unitName(entry.name)}</b>
      <p className={styles.marks}>
        {tierIndex >= 5 && (
          <span title={say('英雄熟练度', 'Hero mastery')}>
            {tierIndex >= 7 ? say('尊', 'S') : say('宗', 'A')}
          </span>
        )}
        {showsLane && (
          <span title={say(LANE_INFO[lane].zh, LANE_INFO[lane].en)}>
            <LaneIcon lane={lane} size={18} />
          </span>
        )}
        {spells.slice(0, isDesktop ? 2 : 1).map((spellId) => (
          <SpellBadge key={spellId} spellId={spellId} shape="circle" size={18} />
        ))}
      </p>
    </li>
  );
}

/**
 * On small screens, only allies at positions 0 to 2 can get the colours of their rank, and gilt if
 * they have none. Positions 3 and 4 are azure even with a rank, and the local player is always
 * gilt.
 */
function frameOf({ entry: { team, rank }, position, isLocal, isDesktop }: CardProps): string {
  if (isDesktop) return isLocal ? 'var(--gilt)' : `var(--${SIDE_TONES[team]})`;
  if (team === 'red') return 'var(--line)';
  if (!isLocal && position >= 3) return 'var(--azure-light)';
  return rank && !isLocal ? rankBorderGradient(rank) : 'var(--gilt)';
}
