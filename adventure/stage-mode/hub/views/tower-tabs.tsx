/*
 * Holds the tower and daily tabs, which share `FloorPage` for the stage, its reward and the
 * leaderboard, and the choice of blessings between tower floors. Previews are derived from the
 * store and `hub.todayKey`. A climb with an open offer lives in the store as `climb`; its
 * blessings can be taken in the result window or in `BlessingWindow`, both through
 * `BlessingChoices`. Starting from a floor where they would be lost first asks for confirmation.
 */
import { type ReactNode, useState } from 'react';
import { useStore } from 'zustand';
import { hasDailyLimit } from '#adventure/save/stage-profile';
import { losesBlessings } from '#adventure/save/tower-climb';
import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import type { TowerFloor } from '#adventure/stage/catalog/tower-floors';
import { towerIntermissionChoices } from '#adventure/stage/catalog/tower-layers';
import {
  chapterPicture,
  DAILY_PICTURE,
  dailyPreview,
  towerPreview,
} from '#adventure/stage-mode/hub/hub-choices';
import { climbTower, closeOffer, showOffer, startStageRun } from '#adventure/stage-mode/hub/run-start';
import type { StageHub } from '#adventure/stage-mode/hub/stage-hub';
import { FreeStones, Power, StarRow } from '#adventure/stage-mode/hub/views/marks.tsx';
import { TowerPowers } from '#adventure/stage-mode/tower-powers.tsx';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './hub.module.css';

const FLOORS_PER_BOSS = 5;
/**
 * Only its Chinese name is used, as the label of the boss hint. The `!` relies on the catalog
 * having this id; without it, rendering the hint would throw.
 */
const BOSS_INTEL = towerIntermissionChoices.find(({ id }) => id === 'boss_intel')!;
/**
 * `as const` keeps the literal tone names that `Card` expects. A new rarity needs an entry here.
 */
const RARITY_TONES = { common: 'jade', rare: 'azure', legendary: 'gold' } as const;

export function TowerTab({ hub }: { hub: StageHub }) {
  const { say } = useI18n();
  const state = useStore(hub.store);
  const [isAsking, setAsking] = useState(false);
  // Called without a floor, it previews the one chosen in the store.
  const preview = towerPreview(state, hub.todayKey);
  const { floor, stage } = preview;
  // In standard mode a waiting climb is treated as absent, so neither the button for blessings nor
  // the warning about losing them appears. The store still keeps it.
  const climb = state.towerMode === 'enhanced' ? state.climb : null;
  // Rounds up to the next multiple of five: floor 7 gives 5 × 2 = 10, and floor 10 stays 10. The
  // note is left out when the shown stage is itself a boss stage.
  const boss = towerPreview(state, hub.todayKey, FLOORS_PER_BOSS * Math.ceil(floor / FLOORS_PER_BOSS));
  // Confirming keeps the dialog open until `climbTower` settles, so the player may cancel while a
  // start is under way. That start has to be dropped as well, or the run could begin after the
  // player decided to stay.
  const stay = () => {
    hub.dropStart();
    setAsking(false);
  };
  // The literal types let `onChange` pass the value straight to `hub.browse` as a tower mode.
  const modes = [
    { value: 'standard', label: say('标准', 'Standard') },
    { value: 'enhanced', label: say('强化', 'Enhanced') },
  ] as const;
  return (
    <FloorPage
      kind="tower"
      {...{ hub, preview }}
      picture={chapterPicture(6)}
      note={
        stage.isBossStage
          ? undefined
          : say(
              `${BOSS_INTEL.nameZh}：${boss.stage.titleZh}`,
              `Next boss: ${boss.stage.waves.at(-1)?.enemies[0]?.nameEn}`,
            )
      }
    >
      <IconButton
        glyph="minus"
        label={say('下一层', 'Floor below')}
        disabled={floor <= 1}
        onClick={() => hub.set({ towerFloor: floor - 1 })}
      />
      <b>
        {floor} / {state.progress.bestTowerFloor}
      </b>
      <IconButton
        glyph="plus"
        label={say('上一层', 'Floor above')}
        disabled={floor >= state.progress.bestTowerFloor}
        onClick={() => hub.set({ towerFloor: floor + 1 })}
      />
      <Segmented
        label={say('塔规', 'Rules')}
        options={modes}
        value={state.towerMode}
        onChange={(towerMode) => void hub.browse({ towerMode })}
      />
      {Boolean(climb?.offer.length) && (
        <Button variant="jade" onClick={() => showOffer(hub)}>
          {say('祝福', 'Blessings')}
        </Button>
      )}
      <Button
        variant="gold"
        onClick={onFirstClick(() => (losesBlessings(climb, floor) ? setAsking(true) : climbTower(hub)))}
      >
        {say('登塔', 'Climb')}
      </Button>
      {isAsking && climb && (
        <ConfirmDialog
          danger
          title={say('另起攀登', 'Start another climb')}
          confirmLabel={say('放弃祝福', 'Give them up')}
          onConfirm={() => climbTower(hub).finally(() => setAsking(false))}
          onCancel={stay}
        >
          {say(
            `你在第 ${climb.floor} 层留有祝福。改从第 ${floor} 层开始，就会失去它们。`,
            `Your blessings wait on floor ${climb.floor}. If you start from floor ${floor}, they are lost.`,
          )}
        </ConfirmDialog>
      )}
    </FloorPage>
  );
}

export function DailyTab({ hub }: { hub: StageHub }) {
  const { say } = useI18n();
  // Results are filed by day, so yesterday's best does not count and a new day begins with no
  // stars.
  const best = useStore(hub.store, ({ progress }) => progress.dailyBest[hub.todayKey]);
  const preview = dailyPreview(hub.todayKey);
  // Floor and seed go into the run together with the stage, so that it matches the preview on this
  // page.
  const { stage, floor, seed } = preview;
  return (
    <FloorPage kind="daily" {...{ hub, preview }} picture={DAILY_PICTURE}>
      <span>
        {best
          ? `${say('今日最佳', 'Best today')} ${best.elapsedSec}s`
          : say('今日尚未通关', 'Not cleared today')}
      </span>
      <StarRow stars={best?.stars ?? 0} />
      <Button
        variant="gold"
        onClick={onFirstClick(() => startStageRun(hub, 'daily', stage, { floor, seed }))}
      >
        {say('进入秘境', 'Enter')}
      </Button>
    </FloorPage>
  );
}

/** The blessings to choose from. Each choice starts the next floor. */
export function BlessingChoices({ hub }: { hub: StageHub }) {
  // Used with and without a result around it, so it takes the offer from the store and renders
  // nothing if there is none.
  const { say } = useI18n();
  const state = useStore(hub.store);
  // Doubles as a lock: while it is set, the other cards are disabled and further clicks are
  // ignored.
  const [chosenId, setChosenId] = useState<string>();
  const { climb } = state;
  if (!climb?.offer.length) return null;
  const goOn = (blessing: StageBlessing) => {
    // The chosen card itself is not disabled, so a second click on it has to be stopped here.
    if (chosenId !== undefined) return;
    // The tab may be showing standard mode or floor 3 while the climb waits on floor 7. The store
    // has to be set before the preview is made, or stage and seed would belong to floor 3.
    hub.set({ towerMode: 'enhanced', towerFloor: climb.floor });
    // Reads `hub.state` because `state` from this render still has the old mode and floor.
    const { stage, floor, seed } = towerPreview(hub.state, hub.todayKey);
    setChosenId(blessing.id);
    // The new blessing is appended to a copy, and `climb` in the store is not touched here. Once
    // the start settles, whether it worked or not, the cards are unlocked, so a failed start can
    // be tried again.
    void startStageRun(hub, 'tower', stage, {
      floor,
      seed,
      blessings: [...climb.blessings, blessing],
    }).finally(() => setChosenId(undefined));
  };
  return (
    <section className={styles.blessings}>
      <h3>{say('择一祝福，再上一层', 'Take a blessing to the next floor')}</h3>
      {climb.offer.map((blessing) => (
        <Card
          key={blessing.id}
          tone={RARITY_TONES[blessing.rarity]}
          selected={blessing.id === chosenId}
          disabled={chosenId !== undefined && blessing.id !== chosenId}
          onClick={() => goOn(blessing)}
        >
          <LineGlyphIcon
            name={blessing.bonusAdPct ? 'sword_clash' : blessing.bonusMaxHpPct ? 'heart' : 'compass'}
            size={28}
          />
          <strong>{say(blessing.nameZh, blessing.nameEn)}</strong>
          <small>{say(blessing.descZh, blessing.descEn)}</small>
        </Card>
      ))}
    </section>
  );
}

/** The same choice without the result that earned it. */
export function BlessingWindow({ hub }: { hub: StageHub }) {
  const { say } = useI18n();
  return (
    <Window title={say('镇妖塔', 'Tower')} onClose={() => closeOffer(hub)}>
      <BlessingChoices hub={hub} />
    </Window>
  );
}

/**
 * `kind` affects the daily limit and the leaderboard rows, where only the tower names the floor.
 * `note` is optional and appears as a badge.
 */
interface FloorPageProps {
  kind: 'tower' | 'daily';
  hub: StageHub;
  preview: TowerFloor;
  picture: string;
  note?: string;
  /** The buttons that start it. */
  children: ReactNode;
}

function FloorPage({ kind, hub, preview: { stage, affixes }, picture, note, children }: FloorPageProps) {
  const { say } = useI18n();
  // There is one `board` in the store for both tabs, so this shows whatever was loaded last.
  const board = useStore(hub.store, (state) => state.board);
  // Depends on the hero and floor as well as the day, with `stage.index` serving as the floor
  // number. The reward mentions the limit only if the player is also signed in.
  const isLimited = useStore(hub.store, ({ progress, heroId }) =>
    hasDailyLimit(progress, { kind, heroId, floor: stage.index }, hub.todayKey),
  );
  return (
    <div className={styles.floorPage}>
      <section className={styles.floor}>
        <Picture src={picture} />
        <h2>{say(stage.titleZh, stage.titleEn)}</h2>
        <p>{say(stage.descZh, stage.descEn)}</p>
        <div className={styles.facts}>
          <FreeStones isLimited={hub.isSignedIn && isLimited}>{stage.rewardSpiritStones}</FreeStones>
          <Power>{stage.recommendedPower}</Power>
          <TowerPowers affixes={affixes} />
          {note && <Badge tone="violet">{note}</Badge>}
        </div>
        <footer className={styles.facts}>{children}</footer>
      </section>
      <Panel title={say('榜单', 'Leaderboard')} className={styles.board}>
        <List
          className={styles.ranking}
          items={board}
          keyOf={({ rank }) => rank}
          empty={
            <Empty
              glyph="crown"
              title={say('暂无上榜记录', 'No entries to show')}
              hint={
                hub.isSignedIn
                  ? say('通关即可留名', 'Win to be listed')
                  : say('登录后通关即可留名', 'Win while signed in to be listed')
              }
            />
          }
        >
          {({ rank, playerName, heroId, floor, elapsedSec, stars }) => (
            <Row
              picture={<HeroAvatar heroId={heroId} size={36} />}
              title={`${rank}. ${playerName}`}
              detail={`${kind === 'tower' ? `${say(`第 ${floor} 层`, `Floor ${floor}`)} · ` : ''}${elapsedSec.toFixed(1)}s`}
            >
              <StarRow stars={stars} />
            </Row>
          )}
        </List>
      </Panel>
    </div>
  );
}
