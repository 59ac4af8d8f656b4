/*
 * Shows the tier and the stat ranks of the selected minion type and sends the orders to raise or
 * reset them. Essence pays for both ranks and tiers, and the tier limits how many points the type
 * can hold. Ranks and tier are drawn from the view alone, so they move when the match has carried
 * out an order. Only the request for a tier is remembered here, to hold back its button until the
 * answer.
 */
import { useState } from 'react';
import { hue } from '#app/battle/hud/pieces.tsx';
import { DOCTRINE_STAT_OPTIONS } from '#app/battle/panels/doctrine/doctrine-tables';
import type { DoctrineView } from '#app/battle/panels/doctrine/doctrine-view';
import { minionName } from '#app/battle/panels/doctrine/unit-cards.tsx';
import {
  DOCTRINE_LIMITS,
  DOCTRINE_UPGRADE_STATS,
  getDoctrineTierInfo,
  MINION_TYPES,
  statRefund,
  totalStatPoints,
} from '#core/lanes/commander/doctrine-model';
import type { DoctrineCommand, DoctrineMinionType } from '#core/model/doctrine';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { useRecentChange } from '#ui/controls/use-recent-change';
import { useI18n } from '#ui/language/use-i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './doctrine.module.css';

const { maxTier, maxStatRank, statRankCost } = DOCTRINE_LIMITS;
/** A match on a stalling line answers within this time, or has not heard the order. */
const ANSWERED_MS = 6000;
/**
 * The indexes from zero, one for each mark of a track. A stat at rank 2 lights the marks 0 and 1.
 */
const RANKS = [...Array(maxStatRank).keys()];

/** The tier and the six stat upgrades of a minion type. They apply to all lanes. */
export function UnitUpgrades({
  view,
  unitType,
  send,
}: {
  view: DoctrineView;
  unitType: DoctrineMinionType;
  send: (command: DoctrineCommand) => void;
}) {
  const { say } = useI18n();
  const { mayCommand, essence } = view;
  const { tier, stats } = view.units[unitType];
  const used = totalStatPoints(stats);
  // These conditions are shared by all stats: a type whose points reach the limit of its tier
  // can't invest in any of them, however much essence there is. The limit of a single stat is
  // checked at its own button.
  const mayInvest = mayCommand && used < getDoctrineTierInfo(tier).maxStatPoints && essence >= statRankCost;
  // At the highest tier this asks for one beyond the last. The button checks `maxTier` before it
  // reads the cost or the title, and that order has to stay.
  const next = getDoctrineTierInfo(tier + 1);
  const [asked, setAsked] = useState('');
  // Names the type and its current tier, such as `mage 1`. When the match raises the tier the text
  // becomes `mage 2`, which no longer equals `asked`, so the button is free for the next tier
  // without waiting for the time to run out.
  const offer = `${unitType} ${tier}`;
  const isAsked = useRecentChange(asked, ANSWERED_MS) && asked === offer;
  return (
    <section className={styles.upgrades}>
      <Heading>{minionName(unitType, view.isRed)}</Heading>
      <p className={styles.long}>{say(MINION_TYPES[unitType].summaryZh, MINION_TYPES[unitType].summaryEn)}</p>
      {DOCTRINE_UPGRADE_STATS.map((stat) => {
        const { zh, en, bonusZh, bonusEn, color } = DOCTRINE_STAT_OPTIONS[stat];
        return (
          <div key={stat} className={styles.track} style={hue(color)}>
            <span>
              <b>{say(zh, en)}</b>
              <small>{say(bonusZh, bonusEn)}</small>
            </span>
            {RANKS.map((rank) => (
              <i key={rank} data-lit={rank < stats[stat]} />
            ))}
            <IconButton
              glyph="plus"
              label={say(`强化 ${zh}`, `Upgrade ${en}`)}
              title={say(`消耗 ${statRankCost} 灵力强化 ${zh}`, `Spend ${statRankCost} Spirit for ${en}`)}
              disabled={!mayInvest || stats[stat] >= maxStatRank}
              onClick={() => send({ kind: 'invest_unit_stat', unitType, stat })}
            />
          </div>
        );
      })}
      <div className={styles.tier}>
        <Button
          size="small"
          variant="jade"
          disabled={!mayCommand || tier >= maxTier || essence < next.essenceCost}
          // A second click, also one before a late answer, would buy the tier after the one that was offered.
          waiting={isAsked}
          onClick={onFirstClick(() => {
            // Stores the offer as it was at the click, so that the following renders can compare
            // it with the current one.
            setAsked(offer);
            send({ kind: 'upgrade_unit', unitType });
          })}
        >
          {tier >= maxTier
            ? say('已至满阶', 'Max tier')
            : say(`晋升${next.titleZh} · ${next.essenceCost}`, `Tier ${tier + 1} · ${next.essenceCost}`)}
        </Button>
        <Button
          size="small"
          title={say(`返还 ${statRefund(stats)} 灵力`, `Returns ${statRefund(stats)} Spirit`)}
          disabled={!mayCommand || used === 0}
          onClick={() => send({ kind: 'reset_unit_stats', unitType })}
        >
          {say('洗点', 'Reset')}
        </Button>
      </div>
    </section>
  );
}
