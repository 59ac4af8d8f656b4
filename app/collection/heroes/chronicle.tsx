/*
 * Lays out one hero's chronicle from a lore record: the quote with personality tags, the chapters,
 * the treasure and timeline panels, then the related heroes. Headings and labels follow the
 * language through `say`, while the record's own texts are shown in Chinese in either language. A
 * click on a related hero folds the list and passes that hero's id to `onJump`, so the parent
 * decides which record is rendered next.
 */
import { Fragment } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Heading, Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import type { Tone } from '#ui/theme/tone';
import styles from './heroes.module.css';
import type { HeroLoreDatabase, HeroLoreRecord } from './lore-database';

/**
 * Stands in for a stance that STANCES does not list, so that an unknown value still gets a label
 * and a tone.
 */
const NEUTRAL = ['交集', 'Met', 'azure'] as const;
const STANCES = new Map<string, readonly [zh: string, en: string, tone: Tone]>([
  ['bond', ['挚绊', 'Bond', 'gold']],
  ['ally', ['同盟', 'Ally', 'jade']],
  ['rival', ['宿敌', 'Rival', 'cinnabar']],
  ['complex', ['纠葛', "It's complicated", 'violet']],
]);

interface ChronicleProps {
  lore: HeroLoreDatabase;
  record: HeroLoreRecord;
  onJump: (heroId: string) => void;
}

export function Chronicle(props: ChronicleProps) {
  const { say } = useI18n();
  const { archetypeQuoteZh, personalityTagsZh, chapters, treasureLoreZh, timeline } = props.record;
  // Drops one quotation mark from each end, because the markup below adds its own pair for the
  // language: 「道」 becomes 道 and is then shown as 「道」 or "道". Without the g flag only the opening
  // mark would go. Marks inside the quote stay.
  const quote = archetypeQuoteZh.replace(/^[「“"]|[」”"]$/g, '');
  return (
    <>
      <blockquote className={styles.quote}>
        <p className={text.lettering}>{say(`「${quote}」`, `"${quote}"`)}</p>
        <p className={layout.wrap}>
          {personalityTagsZh.map((tag) => (
            <Badge key={tag}>{tag}</Badge>
          ))}
        </p>
      </blockquote>
      {chapters.map(({ titleZh, bodyZh }) => (
        <Fragment key={titleZh}>
          <Heading>{titleZh}</Heading>
          <p className={styles.prose}>{bodyZh}</p>
        </Fragment>
      ))}
      <div className={styles.pair}>
        <Panel inset title={say('本命法宝考', 'Treasure')}>
          <p className={text.soft}>{treasureLoreZh}</p>
        </Panel>
        <Panel inset title={say('生平纪年', 'A life')}>
          {timeline.map(({ eraZh, eventZh }) => (
            <p key={eventZh} className={text.soft}>
              {eraZh + say('：', ': ') + eventZh}
            </p>
          ))}
        </Panel>
      </div>
      <Relationships {...props} />
    </>
  );
}

function Relationships({ lore, record: { relationships }, onJump }: ChronicleProps) {
  const { say } = useI18n();
  const [showsAll, setShowsAll] = useChoice('allRelations', false);
  // Relationships flagged `inferredReverse` stay hidden until asked for. With 7 relationships of
  // which 3 are flagged, `core` holds 4 and `others` is 3, so the button offers 3 more. With none
  // flagged, the button is not rendered.
  const core = relationships.filter(({ inferredReverse }) => !inferredReverse);
  const others = relationships.length - core.length;
  // Folds the list before leaving, so that the next hero's relationships start with the core ones
  // again.
  const jump = (heroId: string) => {
    setShowsAll(false);
    onJump(heroId);
  };
  return (
    <>
      <h4 className={layout.toned}>
        {say(
          `三界人物关系链（核心 ${core.length} 席${others > 0 ? ` · 互联 ${relationships.length} 席` : ''} · 点击跳转传记）`,
          'Friends and foes · choose one to read on',
        )}
      </h4>
      {(showsAll ? relationships : core).map(
        ({ targetId, targetNameZh, relationType, stance, summaryZh }) => {
          // The tone colours both the card and its badge, so the two must come from the same
          // entry.
          const [zh, en, tone] = STANCES.get(stance) ?? NEUTRAL;
          return (
            <Card key={targetId} tone={tone} className={layout.line} onClick={() => jump(targetId)}>
              <HeroAvatar heroId={targetId} size={44} />
              <span className={layout.grow}>
                <span className={layout.wrap}>
                  {targetNameZh}
                  <small className={text.faint}>{lore.byId.get(targetId)?.titleZh}</small>
                  <Badge tone={tone}>{`${relationType} · ${say<string>(zh, en)}`}</Badge>
                </span>
                <span className={styles.summary}>{summaryZh}</span>
              </span>
            </Card>
          );
        },
      )}
      {others > 0 && (
        <Button size="small" variant="quiet" onClick={() => setShowsAll(!showsAll)}>
          {showsAll
            ? say('仅看核心羁绊', 'Show fewer')
            : say(`展开其余 ${others} 条三界交集`, `${others} more`)}
        </Button>
      )}
    </>
  );
}
