/*
 * Draws the three categories that live on the extra event data: the skin vote, the weekly free
 * heroes and the weekend buffs. Each view combines that data with a catalog or table and passes
 * single entries to a card. Votes and buffs are sent off by claim functions, while a common busy
 * flag disables their buttons. Preview and preparation send no claim: they pick a hero and then
 * switch the preparation page to its heroes tab.
 */
import { apiClient } from '#app/account/api-client';
import { prepareHero, showHero } from '#app/collection/heroes/hero-choice';
import { type HeroRoleFilter, roleFilterOptions } from '#app/collection/heroes/hero-filter';
import layout from '#app/collection/prep/prep.module.css';
import { showPrepTab } from '#app/collection/prep/prep-model';
import { useChoice } from '#app/collection/prep/use-visit';
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import type { SkinCandidate } from '#shared/account-api/events';
import { SKIN_VOTE_GOLD, WEEKEND_BUFFS, type WeekendBuff } from '#shared/economy/events/event-tables';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './events.module.css';
import { type Extras, useClaimBusy } from './events-model';
import { activateWeekendBuff, voteForSkin } from './votes-and-buffs';

/**
 * Places count from zero, so places 0 and 1, labelled TOP #1 and TOP #2, are drawn in gold and the
 * rest in azure.
 */
const LEADING_LOOKS = 2;

/**
 * Nothing is sorted here. A candidate's rank is its position in the list, so the list has to
 * arrive in ranking order.
 */
export function SkinVoteView(extras: Extras) {
  const { say } = useI18n();
  const { candidates, votesADay, votedSkinIds } = extras;
  // With 3 votes a day and 1 used this reads "2 / 3". The lower bound keeps it at "0 / 3" if more
  // ids are listed than the limit allows.
  const left = `${Math.max(0, votesADay - votedSkinIds.length)} / ${votesADay}`;
  return (
    <>
      <Heading>{say('三界皮肤人气票选', 'Celestial Skin Vote')}</Heading>
      <div className={styles.bar}>
        <p className={text.faint}>
          {apiClient.loggedIn
            ? say(
                `每日投票立得灵石 +${SKIN_VOTE_GOLD}（全服实时累计票数，每日限 ${votesADay} 票）。`,
                `+${SKIN_VOTE_GOLD} Spirit Stones per vote (${votesADay} daily).`,
              )
            : say(
                `登录后每日投票可得灵石 +${SKIN_VOTE_GOLD}。`,
                `Signed in, each vote pays ${SKIN_VOTE_GOLD} Spirit Stones.`,
              )}
        </p>
        <Badge tone="gold">{say(`今日剩余票数：${left}`, `Votes Left: ${left}`)}</Badge>
      </div>
      <div className={styles.gifts}>
        {candidates.map((candidate, place) => (
          <VoteCard key={candidate.id} {...{ candidate, place, extras }} />
        ))}
      </div>
    </>
  );
}

/**
 * Takes the whole extras and not just its own candidate, because the share needs the votes of all
 * candidates and the button needs the list of skins already voted for.
 */
function VoteCard({ candidate, place, extras }: { candidate: SkinCandidate; place: number; extras: Extras }) {
  const { say, translate } = useI18n();
  const isBusy = useClaimBusy();
  const hero = getUiHero(candidate.heroId);
  // If the catalog does not know the candidate's skin, the hero's last skin lends its name, so a
  // hero needs at least one skin. Voting and preview still use the candidate's own id.
  const skin = hero.skins.find(({ id }) => id === candidate.id) ?? hero.skins.at(-1)!;
  // This is already in the current language. The vote button can therefore pass it as the English
  // text of another `say`, where it is used only when the language is English.
  const name = say(`${hero.nameZh} · ${skin.nameZh}`, `${hero.nameEn} · ${skin.nameEn}`);
  // The candidate's part of all votes in whole percent: 30 of 120 votes give 25. The divisor is at
  // least 1, so before the first vote the result is 0 and not NaN. Because each share is rounded
  // by itself, they need not add up to 100: three equal candidates show 33% each.
  const share = Math.round(
    (100 * candidate.votes) /
      Math.max(
        1,
        extras.candidates.reduce((sum, { votes }) => sum + votes, 0),
      ),
  );
  const votes = formatNumber(candidate.votes);
  const tally = say(`${votes} 票 (${share}%)`, `${votes} votes (${share}%)`);
  const tone = place < LEADING_LOOKS ? 'gold' : 'azure';
  // Picks the hero together with the candidate's look first, so that the choice is made by the
  // time the heroes tab opens.
  const preview = () => {
    showHero(hero.id, candidate.id);
    showPrepTab('heroes');
  };
  return (
    <div className={classNames(styles.poster, styles.candidate)} data-tone={tone}>
      <Picture src={hero.portraitUrl} />
      <Badge tone={tone}>{`TOP #${place + 1} · ${translate(candidate.tag)}`}</Badge>
      <b>{name}</b>
      <span className={text.soft}>{tally}</span>
      <Progress label={tally} value={share} max={100} tone={tone} />
      <div className={styles.actions}>
        <Button
          size="small"
          variant="jade"
          disabled={isBusy || (apiClient.loggedIn && extras.votedSkinIds.length > 0)}
          onClick={() => voteForSkin(candidate.id, say(`${hero.nameZh}·${skin.nameZh}`, name))}
        >
          {extras.votedSkinIds.includes(candidate.id)
            ? say('✓ 已投票', '✓ Voted')
            : apiClient.loggedIn
              ? say(`投票 (+${SKIN_VOTE_GOLD} 灵石)`, `Vote (+${SKIN_VOTE_GOLD})`)
              : say('投票', 'Vote')}
        </Button>
        <Button size="small" onClick={preview}>
          {say('预览', 'View')}
        </Button>
      </div>
    </div>
  );
}

/** Starts a training match with a hero. */
export type TryHero = (hero: UiHeroRecord) => void;

/**
 * Keeps two lists, the free heroes and those of the chosen role. The heading counts the first, so
 * its number stays the same while the player filters.
 */
export function WeeklyFreeHeroesView({ weeklyFree, onTry }: Extras & { onTry: TryHero }) {
  const { say } = useI18n();
  const [role, setRole] = useChoice<HeroRoleFilter>('freeHeroRole', 'ALL');
  // Filtering the catalog, instead of looking up each id, gives the heroes in catalog order. Ids
  // that the catalog lacks drop out and repeated ids count once: 10 ids with one unknown make a
  // heading of 9.
  const free = UI_HEROES.filter(({ id }) => weeklyFree.includes(id));
  // 'ALL' lets every free hero through. With another role the result may be empty, and then the
  // grid shows a notice instead of cards.
  const heroes = free.filter((hero) => role === 'ALL' || role === hero.role);
  return (
    <>
      <Heading>{say(`本周限免 ${free.length} 位神将免费畅玩`, `${free.length} Weekly Free Heroes`)}</Heading>
      <p className={text.faint}>
        {say(
          '匹配、大乱斗、训练营全模式畅享，点击任意神将立即进入试玩或备战！',
          'Click any hero to jump directly into practice or prep.',
        )}
      </p>
      <Segmented label={say('定位', 'Role')} options={roleFilterOptions()} value={role} onChange={setRole} />
      <div className={styles.heroes}>
        {heroes.length === 0 && (
          <Empty
            glyph="search"
            title={say('本周没有该定位的限免神将', 'None of this role is free this week')}
          />
        )}
        {heroes.map((hero) => (
          <FreeHeroCard key={hero.id} hero={hero} onTry={onTry} />
        ))}
      </div>
    </>
  );
}

/**
 * Offers two ways on: the trial is left to the caller, who gets the whole hero record, while
 * preparation is done here and needs only the id.
 */
function FreeHeroCard({ hero, onTry }: { hero: UiHeroRecord; onTry: TryHero }) {
  const { say } = useI18n();
  // As with the preview of a voted skin, the hero is set before the tab is switched.
  const prepare = () => {
    prepareHero(hero.id);
    showPrepTab('heroes');
  };
  // Lazy loading lets the browser put off fetching portraits that are far outside the visible
  // area.
  return (
    <div className={styles.poster} data-tone="jade">
      <Picture src={hero.portraitUrl} loading="lazy" />
      <Badge tone="jade">{say('限免', 'FREE')}</Badge>
      <b>
        {say(hero.nameZh, hero.nameEn)}{' '}
        <small className={classNames(text.faint, layout.roomy)}>{say(hero.titleZh, hero.titleEn)}</small>
      </b>
      <div className={styles.actions}>
        <Button size="small" variant="jade" onClick={() => onTry(hero)}>
          {say('立即试玩', 'Try Now')}
        </Button>
        <Button size="small" onClick={prepare}>
          {say('备战', 'Prep')}
        </Button>
      </div>
    </div>
  );
}

/**
 * The cards come from the built-in table, and the loaded data says only which of them are active.
 * An active id that the table lacks is therefore not shown.
 */
export function WeekendBuffsView({ activeBuffIds }: Extras) {
  const { say } = useI18n();
  return (
    <>
      <Heading>{say('周末狂欢增益', 'Weekend buffs')}</Heading>
      <div className={styles.gifts}>
        {WEEKEND_BUFFS.map((buff) => (
          <WeekendBuffCard key={buff.id} buff={buff} isActive={activeBuffIds.includes(buff.id)} />
        ))}
      </div>
    </>
  );
}

/**
 * Being active goes before being signed in: it decides the tone, the badge and the button text
 * first, and the sign-in text appears only for a buff that is not active.
 */
function WeekendBuffCard({ buff, isActive }: { buff: WeekendBuff; isActive: boolean }) {
  const { say, translate } = useI18n();
  const isBusy = useClaimBusy();
  const title = say<string>(buff.titleZh, buff.titleEn);
  // The button works only for a signed-in player whose buff is not active yet and while no claim
  // is running, so `activateWeekendBuff` is not called from here for guests.
  return (
    <div className={classNames(styles.plate, styles.buff)} data-tone={isActive ? 'gold' : 'plain'}>
      <span className={styles.art}>
        <InventoryItemIcon itemId={buff.iconId} size={48} />
      </span>
      <Badge tone={isActive ? 'gold' : 'azure'}>
        {isActive ? say('生效中', 'ACTIVE') : say<string>(buff.badgeZh, buff.badgeEn)}
      </Badge>
      <h4>{title}</h4>
      <p className={text.soft}>{say<string>(buff.descZh, buff.descEn)}</p>
      <p className={text.faint}>{translate(buff.durationZh)}</p>
      <Button
        size="small"
        variant="jade"
        disabled={isBusy || isActive || !apiClient.loggedIn}
        onClick={() => activateWeekendBuff(buff.id, title)}
      >
        {isActive
          ? say('✓ 服务端已生效 (24h)', '✓ Active (24h)')
          : apiClient.loggedIn
            ? say('免费领取并启用', 'Claim & Activate')
            : say('登录后可领取', 'Sign in to claim')}
      </Button>
    </div>
  );
}
