/*
 * Draws the three kinds of mode card on one shared Card, each with a poster behind its texts.
 * Whatever a caller passes besides the record goes on to Card, after the defaults set here, so a
 * className from outside replaces the one from the stylesheet.
 */
import type { ComponentProps } from 'react';
import { Poster } from '#app/lobby/pictures/poster.tsx';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './hub.module.css';
import type { CompetitiveModeCard, EntertainmentModeCard, PlayModeCard } from './mode-cards';

type Choosable<Record> = { card: Record } & ComponentProps<typeof Card>;

/**
 * Removes a leading team size: '5v5 ABC' becomes 'ABC'. Titles that don't start with one stay as
 * they are.
 */
const withoutSize = (title: string) => title.replace(/^\d+v\d+\s*/, '');

/**
 * A lineZh on the record takes precedence over the shortened title.
 */
export function BigCard({ card, ...choice }: Choosable<CompetitiveModeCard>) {
  const { say } = useI18n();
  return (
    <Card tone={card.tone} className={styles.big} {...choice}>
      <Poster art={card} />
      <span className={styles.ribbon}>{say(card.ribbonZh, card.ribbonEn)}</span>
      <strong>{say(...card.label)}</strong>
      <span>{say(card.lineZh ?? withoutSize(card.titleZh), card.titleEn)}</span>
      <small className={styles.roomy}>{say(card.subZh, card.subEn)}</small>
    </Card>
  );
}

export function SmallCard({ card, ...choice }: Choosable<PlayModeCard>) {
  const { say } = useI18n();
  return (
    <Card className={styles.small} {...choice}>
      <Poster art={card} shade="left" />
      <strong>{card.players}</strong>
      <span>{say(withoutSize(card.titleZh), card.titleEn)}</span>
    </Card>
  );
}

/**
 * Shows only the part of the Chinese title before the first ' · ', or all of it if there is none.
 */
export function EntertainmentCard({ card, ...choice }: Choosable<EntertainmentModeCard>) {
  const { say, translate } = useI18n();
  return (
    <Card className={styles.fun} {...choice}>
      <Poster art={card} shade="left" />
      <span>{say(card.titleZh.split(' · ')[0]!, card.titleEn)}</span>
      <small className={styles.roomy} style={{ color: card.accent }}>
        {translate(card.badgeZh)}
      </small>
    </Card>
  );
}
