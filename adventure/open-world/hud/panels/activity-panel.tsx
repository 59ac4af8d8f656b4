/*
 * Draws the large window of things to do in the world, and hands each press to an action that
 * takes `open`. The panel keeps no state: progress, scores, readiness and claims are read from
 * `snapshot` on every render, so the result of a press shows once a newer snapshot is passed in.
 * The catalogs set which rows appear and in what order, and the snapshot is looked up by catalog
 * id or, for chests, by points. `ActivityCard` knows nothing of the world and gets its score,
 * running flag and launch callback from the panel.
 */
import type { CSSProperties } from 'react';
import { startWorldActivity } from '#adventure/open-world/actions/activities';
import { claimWorldReward } from '#adventure/open-world/actions/claims';
import { summonSparringMaster } from '#adventure/open-world/actions/duels';
import { type SparringDifficulty, sparringMasters } from '#adventure/open-world/duels/active-duel';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { TitleList } from '#adventure/open-world/hud/panels/title-list.tsx';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { activitiesById, type WorldActivity, worldActivities } from '#adventure/world/catalog/activities';
import { activityChests, worldBounties } from '#adventure/world/catalog/bounties';
import { isBountyReady, isChestReady } from '#adventure/world/state/progress/daily-bounties';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './activity-panel.module.css';

/** Activities, sparring masters, daily bounties and titles. */
export function WorldActivityPanel({ open, snapshot }: WorldPanelProps) {
  // `say` takes the Chinese text first and the English second, an order that holds for every pair
  // in this panel.
  const { say } = useI18n();
  const { bounties, player, nextRotationSec: leftSec } = snapshot;
  // The assertion holds only while every kind the rotation can name has an entry in
  // `activitiesById`. The names are read just when `activityAtStake` gives null or undefined,
  // because its text takes the place of the featured line in the subtitle.
  const featured = activitiesById.get(snapshot.nextRotationKind)!;
  return (
    <Window
      title={say('奇遇与悬赏', 'Activities')}
      subtitle={
        activityAtStake(snapshot) ??
        say(
          `本轮奇遇：${featured.nameZh} · ${leftSec} 秒后轮换`,
          `Featured: ${featured.nameEn} · next in ${leftSec}s`,
        )
      }
      size="large"
      onClose={() => open.closePanel()}
    >
      <div className={styles.activities}>
        {worldActivities.map((activity) => (
          <ActivityCard
            key={activity.id}
            activity={activity}
            best={snapshot.activityHighScores[activity.id] ?? 0}
            isRunning={snapshot.activity?.kind === activity.id}
            onLaunch={() => startWorldActivity(open, activity.id)}
          />
        ))}
      </div>
      <Heading>{say('无双陪练', 'Sparring masters')}</Heading>
      <div className={styles.masters}>
        {(Object.keys(sparringMasters) as SparringDifficulty[]).map((difficulty) => {
          // The name is split at its round brackets, ASCII or full width, so that the rank can
          // move to the detail line. "Mo (Hard)" gives "Mo", "Hard" and an empty last piece that
          // is dropped; the optional space in the pattern keeps the title free of a trailing
          // blank. Both language versions of a name need the bracketed part, since `rank` would be
          // undefined without it.
          const { name, nameEn, heroId, hp } = sparringMasters[difficulty];
          // The difficulty at the end of a long name must remain visible.
          const [title, rank] = say(name, nameEn).split(/ ?[（(]|[）)]/);
          return (
            <Row
              key={difficulty}
              picture={<HeroAvatar heroId={heroId} size={40} />}
              title={title}
              detail={`${rank} · ${say('气血', 'Health')} ${hp}`}
            >
              <Button size="small" onClick={() => summonSparringMaster(open, difficulty)}>
                {say('切磋', 'Duel')}
              </Button>
            </Row>
          );
        })}
      </div>
      <Heading>{say('每日悬赏', 'Daily bounties')}</Heading>
      {worldBounties.map(({ id, titleZh, titleEn, target, activePoints, rewardStones }) => {
        // A bounty without a record in the snapshot counts as untouched, so a target of 5 reads
        // 0/5 and the button isn't shown as claimed.
        const { progress = 0, claimed = false } = bounties.find((bounty) => bounty.id === id) ?? {};
        // Readiness alone decides whether the button can be pressed. For its look and label
        // `claimed` is tested first, so a claimed bounty is quiet and says so whatever `isReady`
        // holds.
        const isReady = isBountyReady(snapshot, id);
        return (
          <Row
            key={id}
            title={say(titleZh, titleEn)}
            detail={`${say('进度', 'Progress')}: ${progress}/${target} · ${say(`+${activePoints} 活跃 · +${rewardStones} 灵石`, `+${plural(activePoints, 'point')} · +${rewardStones} stones`)}`}
          >
            <Button
              size="small"
              variant={claimed ? 'quiet' : isReady ? 'gold' : 'ink'}
              disabled={!isReady}
              onClick={() => claimWorldReward(open, 'bounty', id)}
            >
              {claimed ? say('已领', 'Claimed') : isReady ? say('领奖', 'Claim') : say('进行中', 'Active')}
            </Button>
          </Row>
        );
      })}
      <div className={styles.masters}>
        {activityChests.map(({ points, titleZh, titleEn, stones }) => {
          // A chest has no id here: its points serve as the React key, as the mark in
          // `claimedBountyChests` and, turned into a string, as the id of the claim. Two chests
          // must therefore not share a threshold.
          const isClaimed = player.claimedBountyChests.includes(points);
          // A chest that isn't ready keeps the claim label and is merely disabled. The player's
          // points beside the threshold, such as 40/60, show what is still lacking.
          const isReady = isChestReady(snapshot, points);
          return (
            <Row
              key={points}
              title={say(titleZh, titleEn)}
              detail={`${player.bountyActivePoints}/${points} · +${stones} ${say('灵石', 'stones')}`}
            >
              <Button
                size="small"
                variant={isReady ? 'gold' : 'ink'}
                disabled={!isReady}
                onClick={() => claimWorldReward(open, 'chest', String(points))}
              >
                {isClaimed ? say('已领', 'Claimed') : say('领奖', 'Claim')}
              </Button>
            </Row>
          );
        })}
      </div>
      <Heading>{say('称号', 'Titles')}</Heading>
      <div className={styles.titles}>
        <TitleList {...{ open, snapshot }} />
      </div>
    </Window>
  );
}

interface ActivityCardProps {
  activity: WorldActivity;
  /**
   * Zero stands for no score yet and hides the line with the best result.
   */
  best: number;
  /**
   * Changes the label of the button and the `data-running` mark for the stylesheet. The button
   * stays enabled and calls the same `onLaunch`, so starting and restarting take one path.
   */
  isRunning: boolean;
  onLaunch(): void;
}

function ActivityCard({ activity, best, isRunning, onLaunch }: ActivityCardProps) {
  const { say } = useI18n();
  const { nameZh, nameEn, tagZh, tagEn, descZh, descEn, durationSec, accentColor } = activity;
  // The cast lets the style carry `--accent`, as `CSSProperties` has no custom properties. The
  // score is compared with zero before it is joined to its markup, because React would print a
  // bare 0 but prints nothing for false.
  return (
    <article
      className={styles.card}
      data-running={isRunning}
      style={{ '--accent': accentColor } as CSSProperties}
    >
      <header>
        <h4>{say(nameZh, nameEn)}</h4>
        <Badge>{durationSec}s</Badge>
      </header>
      <span className={styles.tag}>{say(tagZh, tagEn)}</span>
      <p>{say(descZh, descEn)}</p>
      <footer>
        <small>
          +{activity.rewardStonesBase} {say('灵石', 'stones')} · +{activity.rewardExpBase} {say('修为', 'XP')}
          {best > 0 && <b>{say(`★ 最高: ${best}`, `★ Best: ${best}`)}</b>}
        </small>
        <Button size="small" variant="jade" onClick={onLaunch}>
          {isRunning ? say('重开', 'Restart') : say('立即开启', 'Launch')}
        </Button>
      </footer>
    </article>
  );
}
