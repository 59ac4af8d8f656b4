/*
 * Lets players edit their calling card next to a preview of it. The card, the like state and the
 * showcased hero come from useOwnProfile, and each choice goes back through model.updateCard with
 * just the changed field. Nothing is held in local state, so preview, counters and highlighted
 * options all follow the same profile. Choices is the shared picker: it reports the clicked value
 * and leaves it to the caller whether that replaces, adds or removes.
 */
import type { ReactNode } from 'react';
import { apiClient } from '#app/account/api-client';
import layout from '#app/shell/window-layout.module.css';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import { MAX_LANES, MAX_TAGS, PLAY_STYLE_TAGS, PLAY_TIMES, toggled } from './calling-card';
import styles from './profile.module.css';
import { CallingCardFace } from './profile-parts.tsx';
import { type SectionProps, useOwnProfile } from './use-own-profile';

/**
 * The first element is the id that is stored on the card, the others are its names. An id must
 * also be in KNOWN_LANE_IDS, because overlayCard drops unknown lanes when a stored card is loaded.
 */
const LANES = [
  ['top', '对抗路', 'Clash'],
  ['jungle', '打野', 'Jungle'],
  ['mid', '中路', 'Mid'],
  ['bot', '发育路', 'Farm'],
  ['support', '游走', 'Roam'],
] as const;

export function CardSection({ model }: SectionProps) {
  const { say } = useI18n();
  const { profile, showcased, totals } = useOwnProfile(model);
  const { name, looks, card, liked } = profile;
  // Signed-in players see this as plain text. Without an account it labels a button that flips the
  // liked flag in the store.
  const likes = `${say('获赞', 'Likes')} ${totals.likes}`;
  // Keeps the Chinese text as the value and translates just the label. The card stores the Chinese
  // text, so a selection still matches after the language is switched.
  const worded = (table: ReadonlyMap<string, string>) =>
    [...table].map(([zh, en]) => [zh, say(zh, en)] as const);
  return (
    <div className={styles.spread}>
      <CallingCardFace {...{ name, looks, card }} heroId={showcased.id}>
        {apiClient.loggedIn ? (
          <p className={layout.note}>{likes}</p>
        ) : (
          <Button
            size="small"
            glyph="heart"
            aria-pressed={liked}
            onClick={() => model.store.setState({ liked: !liked })}
          >
            {likes}
          </Button>
        )}
      </CallingCardFace>
      <div className={layout.scroll}>
        <Choices
          title={say('常在时段', 'Plays at')}
          options={worded(PLAY_TIMES)}
          held={[card.playTime]}
          onChoose={(playTime) => model.updateCard({ playTime })}
        />
        <Choices
          title={`${say('风格标签', 'Play style')} ${card.tags.length}/${MAX_TAGS}`}
          options={worded(PLAY_STYLE_TAGS)}
          held={card.tags}
          onChoose={(tag) => model.updateCard({ tags: toggled(card.tags, tag, MAX_TAGS) })}
        />
        <Choices
          title={`${say('擅长分路', 'Lanes')} ${card.lanes.length}/${MAX_LANES}`}
          options={LANES.map(([lane, zh, en]) => [lane, say<string>(zh, en)])}
          iconOf={(lane) => <LaneIcon lane={lane} size={22} />}
          held={card.lanes}
          onChoose={(lane) => model.updateCard({ lanes: toggled(card.lanes, lane, MAX_LANES) })}
        />
      </div>
    </div>
  );
}

/**
 * Takes held as a list even for a single choice: the play time is wrapped in an array of one and
 * replaced on click, while tags and lanes go through toggled. With lanes mid and jungle held and a
 * limit of 2, choosing top leaves jungle and top.
 */
interface ChoicesProps {
  title: string;
  options: readonly (readonly [value: string, label: string])[];
  iconOf?: (value: string) => ReactNode;
  held: readonly string[];
  onChoose: (value: string) => void;
}

/**
 * An option is highlighted if its value is in held. A held value that isn't among the options,
 * such as an unlisted play time from storage, highlights nothing.
 */
function Choices({ title, options, iconOf, held, onChoose }: ChoicesProps) {
  return (
    <>
      <Heading>{title}</Heading>
      <div className={styles.choices}>
        {options.map(([value, label]) => (
          <Card key={value} selected={held.includes(value)} onClick={() => onChoose(value)}>
            {iconOf?.(value)}
            {label}
          </Card>
        ))}
      </div>
    </>
  );
}
