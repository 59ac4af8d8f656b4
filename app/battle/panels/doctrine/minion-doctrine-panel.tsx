/*
 * Draws the window in which a commander arranges the waves: a tab for each lane of the mode, a
 * card for each minion type, the upgrades of the selected type, and a row of actions. What it
 * shows comes from the HUD snapshot through `doctrineViewOf`. Changes to a lane are kept here as
 * drafts until the save button sends them, while upgrades, infusions and refills go to the match
 * at once. A draft ends when the match reports the same scheme.
 */
import { useState } from 'react';
import { formatMatchClock } from '#app/battle/hud/hud-texts';
import { useHud } from '#app/battle/hud/use-hud';
import { DOCTRINE_LANES } from '#app/battle/panels/doctrine/doctrine-tables';
import { type DoctrineView, doctrineViewOf } from '#app/battle/panels/doctrine/doctrine-view';
import { isSameLaneDoctrine } from '#app/battle/panels/doctrine/lane-schemes';
import { MinionSideBanner, minionName, UnitCard } from '#app/battle/panels/doctrine/unit-cards.tsx';
import { UnitUpgrades } from '#app/battle/panels/doctrine/unit-upgrades.tsx';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import { getItemDef } from '#core/catalogs/item-catalog';
import { compositionTextZh } from '#core/lanes/commander/commander-texts';
import {
  DOCTRINE_BASE_TYPES,
  DOCTRINE_LIMITS,
  forEachLane,
  MINION_TYPES,
} from '#core/lanes/commander/doctrine-model';
import { waveLanesOf } from '#core/lanes/wave-composition';
import { getModeRules } from '#core/map/mode-rules';
import type { LaneId } from '#core/model/basics';
import type { DoctrineCommand, DoctrineMinionType, LaneDoctrineConfig } from '#core/model/doctrine';
import { Button } from '#ui/controls/button.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './doctrine.module.css';

/**
 * Shows which minions the team's waves contain. Only the team's commander may change them, and only in the
 * base.
 */
export function MinionDoctrinePanel({ session, onClose }: BattlePartProps) {
  const { say, translate } = useI18n();
  // This is undefined when the snapshot has no doctrine. The early return below deals with that,
  // so the rest can rely on a view.
  const view = useHud(doctrineViewOf);
  const { riftMap } = session.client.mapScene;
  // Map and mode together decide which lanes exist, so the tabs are filtered by this list.
  const lanes = waveLanesOf(riftMap, getModeRules(session.launch.modeId));
  // The choice is made on the first render only: mid where the mode has it, otherwise top.
  const [lane, setLane] = useState<LaneId>(lanes.includes('mid') ? 'mid' : 'top');
  // Selects the card to highlight and the type that the upgrade section shows. It doesn't change
  // the scheme of a lane.
  const [unitType, setUnitType] = useState<DoctrineMinionType>('melee');
  /** Lanes without changes by the player follow the match. */
  const [edited, setEdited] = useState<{ [lane in LaneId]?: LaneDoctrineConfig | undefined }>({});
  const title = say('基地司阵台', 'Wave command');
  // The hooks have to stay above this return, because React needs the same hooks in the same order
  // on every render.
  if (!view || lanes.length === 0) {
    return (
      <Window title={title} size="small" onClose={onClose}>
        {say('此模式没有兵线可供调度', 'This mode has no waves to command.')}
      </Window>
    );
  }
  // Once the match has the same scheme, the lane follows the match again: a teammate or a bot may change it.
  const settled = lanes.find((id) => edited[id] && isSameLaneDoctrine(edited[id], view.pendingLanes[id]));
  // Setting state while rendering makes React render this component again at once. Each pass
  // settles one lane, and the stored `undefined` keeps `find` from stopping at that lane again, so
  // the passes come to an end.
  if (settled) setEdited({ ...edited, [settled]: undefined });
  // Nothing is changed locally when an order goes out. The window shows the result when a later
  // snapshot contains it.
  const send = (command: DoctrineCommand) => session.client.session.sendMinionDoctrine(command);
  // A draft takes precedence over the match. With a draft for mid only, mid shows that draft while
  // top and bot still show what the match reports.
  const schemes = forEachLane((id) => edited[id] ?? view.pendingLanes[id]);
  const scheme = schemes[lane];
  // Saving needs the right to command, a lane without cooldown and a real difference. The view
  // rounds cooldowns up, so the button stays disabled through the last fraction of a second.
  const maySave =
    view.mayCommand && view.cooldowns[lane] === 0 && !isSameLaneDoctrine(scheme, view.pendingLanes[lane]);
  const { infuseGoldCost, infuseEssence } = DOCTRINE_LIMITS;
  const isTraining = session.launch.modeId === 'training';
  // Treating the wait as zero lets training infuse again without a pause and keeps the clock out
  // of the button's label. The other conditions, such as enough gold and room for more essence,
  // still apply.
  const infuseSec = isTraining ? 0 : view.infuseSec;
  // Editing a card copies all drafts and replaces that of the selected lane, so a player can
  // prepare several lanes. The save button sends the selected lane only, and the drafts of the
  // others remain.
  return (
    <Window
      title={title}
      subtitle={<Standing view={view} />}
      size="large"
      flush
      className={styles.table}
      onClose={onClose}
      tools={
        <b className={styles.essence} title={say('灵力', 'Spirit')}>
          <Icon folder="ui" name="spirit_power" size={22} />
          {view.essence} / {view.maxEssence}
        </b>
      }
    >
      <div role="tablist" aria-label={say('兵线', 'Lanes')} className={styles.lanes}>
        {DOCTRINE_LANES.filter(({ id }) => lanes.includes(id)).map((row) => (
          <LaneTab
            key={row.id}
            {...{ row, view }}
            scheme={schemes[row.id]}
            isSelected={row.id === lane}
            onSelect={setLane}
          />
        ))}
      </div>
      <MinionSideBanner isRed={view.isRed} />
      <div className={styles.cards}>
        {(Object.keys(MINION_TYPES) as DoctrineMinionType[]).map((type) => (
          <UnitCard
            key={type}
            {...{ type, view, scheme }}
            isCooling={view.cooldowns[lane] > 0}
            isSelected={type === unitType}
            onSelect={setUnitType}
            onEdit={(next) => setEdited({ ...edited, [lane]: next })}
          />
        ))}
      </div>
      <UnitUpgrades {...{ view, unitType, send }} />
      <footer className={styles.actions}>
        <p className={classNames(styles.summary, text.oneLine)}>{translate(view.lastSummary)}</p>
        {isTraining && (
          <Button size="small" disabled={!view.mayCommand} onClick={() => send({ kind: 'training_refill' })}>
            {say('灵力加满', 'Refill')}
          </Button>
        )}
        <Button
          size="small"
          disabled={
            !view.mayCommand || !view.canPayInfusion || infuseSec > 0 || view.essence >= view.maxEssence
          }
          onClick={() => send({ kind: 'infuse_gold' })}
        >
          {infuseSec > 0
            ? `${say('注灵', 'Infuse')} ${formatMatchClock(infuseSec)}`
            : say(
                `${infuseGoldCost} 金换 ${infuseEssence} 灵力`,
                `${infuseGoldCost}g → ${infuseEssence} Spirit`,
              )}
        </Button>
        <Button
          size="small"
          variant="gold"
          disabled={!maySave}
          onClick={() => send({ kind: 'save_lane', lane, ...scheme })}
        >
          {say('保存本路阵容', 'Save lane')}
        </Button>
      </footer>
    </Window>
  );
}

/**
 * Builds the line below the title from up to two parts: what keeps the viewer from commanding, and
 * the time until the next wave.
 */
function Standing({ view }: { view: DoctrineView }) {
  const { say } = useI18n();
  const { mayCommand, isCommander, supportName, waveNumber, nextWaveSec } = view;
  // The `!` relies on the catalog having this item, so its id can't be renamed there alone.
  const token = itemName(getItemDef('i_sup1')!);
  // Without a support name the text tells the player which item gives the right to command.
  const rule = supportName
    ? say(`仅辅助 ${supportName} 可调度`, `${supportName} commands the waves`)
    : say(`本队没有辅助，持有${token}者可调度`, `No support: buy ${token} to command the waves`);
  // A commander who may not command is merely outside the base, so the rule about who commands
  // would be of no help.
  const bar = isCommander ? say('回到基地方可调度', 'Command from the base') : rule;
  // While waves are paused on the training ground, the time stays at zero.
  const wave =
    nextWaveSec > 0 &&
    `${say(`第 ${waveNumber + 1} 波`, `Wave ${waveNumber + 1} in`)} ${formatMatchClock(nextWaveSec)}`;
  // A part that doesn't apply is false and is dropped, so the dot appears only between two parts.
  // A commander in the base at wave number 3 reads just the time until wave 4.
  return [!mayCommand && bar, wave].filter(Boolean).join(' · ');
}

interface LaneTabProps {
  row: (typeof DOCTRINE_LANES)[number];
  view: DoctrineView;
  /**
   * The draft of this lane if there is one, otherwise the scheme of the match, so that tab and
   * cards agree.
   */
  scheme: LaneDoctrineConfig;
  isSelected: boolean;
  onSelect: (lane: LaneId) => void;
}

function LaneTab({ row: { id, zh, en }, view, scheme, isSelected, onSelect }: LaneTabProps) {
  const { say } = useI18n();
  const { composition, specialUnit } = scheme;
  // The English text lists the counts in the order of `DOCTRINE_BASE_TYPES`, for example 1 / 2 /
  // 3, without naming the types.
  const counts = say(
    compositionTextZh(composition),
    DOCTRINE_BASE_TYPES.map((type) => composition[type]).join(' / '),
  );
  // The draft badge is for tabs that aren't selected, as a reminder of unsaved changes in a lane
  // whose cards are out of sight. The selected tab shows its own badge instead.
  return (
    <button type="button" role="tab" aria-selected={isSelected} onClick={() => onSelect(id)}>
      <span>
        <b>{say(`${zh} (${en})`, en)}</b>
        {view.cooldowns[id] > 0 && (
          <Badge tone="cinnabar">
            {say('冷却', 'CD')} {formatMatchClock(view.cooldowns[id])}
          </Badge>
        )}
        {isSelected && <Badge tone="jade">{say('已激活', 'Active')}</Badge>}
        {!isSelected && !isSameLaneDoctrine(scheme, view.pendingLanes[id]) && (
          <Badge tone="gold">{say('待保存', 'Draft')}</Badge>
        )}
      </span>
      <span>
        <small className={text.oneLine}>
          {counts} · ✦{minionName(specialUnit, view.isRed)}
        </small>
        <small>{isSelected ? say('当前激活', 'Selected') : say('独立配置', 'Configure')}</small>
      </span>
    </button>
  );
}
