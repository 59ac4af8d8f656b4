/*
 * Shows the player's sect in three panels: its level and bonus with the donate and teleport
 * buttons, its members, and the sects to choose from. All values come from the snapshot and the
 * sect catalogue, and the component keeps no state of its own. The buttons and cards hand the open
 * world to the pavilion actions, and the outcome appears here once a new snapshot is passed in.
 */
import type { CSSProperties } from 'react';
import { contributeToSect, joinSect, visitSanctuary } from '#adventure/open-world/actions/pavilion';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { SECT_RULES, worldSects } from '#adventure/world/catalog/sects';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './pavilion.module.css';

/**
 * Stones per donation. The label, the check for enough stones and the action share it, so what is
 * shown is what is given.
 */
const GIFT = 60;

/**
 * The first member of the roster stands for the player: name and level come from the player's own
 * data, and only the role is read from the list. Member names serve as keys, so they must differ
 * from each other.
 */
export function SectTab({ open, snapshot }: Pick<WorldPanelProps, 'open' | 'snapshot'>) {
  const { say, translate } = useI18n();
  const { player, sect } = snapshot;
  // It only informs: the text appears next to the buttons, and the teleport button stays enabled.
  const warning = activityAtStake(snapshot);
  const { nameZh, nameEn, level, contribution, nextLevelReq, members, sectId } = sect;
  // Level 1 gives no bonus. With a bonus of 0.05 per level, level 3 gives 100 * 2 * 0.05 = 10
  // percent. Rounding removes the tiny remainders of floating-point arithmetic.
  const exp = Math.round(100 * (level - 1) * SECT_RULES.expBonusPerLevel);
  // At the highest level the progress bar is left out and a note replaces the numbers. Donating
  // remains possible, but the button is no longer gold.
  const canRise = level < SECT_RULES.maxLevel;
  return (
    <div className={styles.columns}>
      <Panel inset title={say(nameZh, nameEn)} tools={<Badge tone="gold">Lv.{level}</Badge>}>
        <p>
          {say(
            `驻地灵脉加成：斩妖修为 +${exp}%（与竞技场公平隔离）`,
            `Sanctuary Qi Aura: +${exp}% EXP from beasts (Isolated from MOBA)`,
          )}
        </p>
        {canRise && (
          <Progress label={say('升级进度', 'Upgrade progress')} value={contribution} max={nextLevelReq} />
        )}
        <p>
          {canRise
            ? say(
                `升级进度：${contribution} / ${nextLevelReq} 宗门灵石`,
                `Upgrade Progress: ${contribution} / ${nextLevelReq} Stones`,
              )
            : say('宗门已至最高等级，捐献不再提升加成', 'Highest level: more stones add nothing')}
        </p>
        <div className={styles.buttons}>
          <Button
            variant={canRise ? 'gold' : 'ink'}
            disabled={player.spiritStones < GIFT}
            onClick={() => contributeToSect(open, GIFT)}
          >
            {say(`捐献 ${GIFT} 灵石`, `Donate ${GIFT} Stones`)}
          </Button>
          <Button onClick={() => visitSanctuary(open)}>
            {say('传送至宗门驻地', 'Teleport to Sanctuary')}
          </Button>
          {warning && <p>{warning}</p>}
        </div>
      </Panel>
      <Panel inset title={say('宗门同门名录', 'Sect Roster')}>
        <ul className={styles.roster}>
          {members.map((member, index) => (
            <li key={member.name}>
              <b>{index === 0 ? player.name : translate(member.name)}</b>
              <span>
                {say(member.roleZh, member.roleEn)} · Lv.{index === 0 ? player.level : member.level}
              </span>
            </li>
          ))}
        </ul>
      </Panel>
      <Panel inset title={say('改投仙门', 'Switch Xianxia Sect')} className={styles.wide}>
        <div className={styles.sects}>
          {worldSects.map(({ id, color, ...other }) => (
            <Card
              key={id}
              selected={id === sectId}
              style={{ '--sect': color } as CSSProperties}
              onClick={() => joinSect(open, id)}
            >
              <h4>{say(other.nameZh, other.nameEn)}</h4>
              <p>{say(other.mottoZh, other.mottoEn)}</p>
            </Card>
          ))}
        </div>
      </Panel>
    </div>
  );
}
