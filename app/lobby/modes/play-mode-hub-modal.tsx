/*
 * Lets the player choose a mode and a bot difficulty, and leads the start through up to two
 * questions. The window keeps the choice to itself and reports a launch request upwards. The
 * connected part stores the tier, asks about waiting mates if there are any, then about a match
 * left behind, and only then closes the panel and starts. Each question is shown as long as its
 * state holds a request.
 */
import { useState } from 'react';
import { GiveUpQuestion } from '#app/battle/launch/give-up-question.tsx';
import { useLeftMatch } from '#app/battle/launch/left-match';
import { quickStartMode } from '#app/battle/launch/local-ready-check';
import { keepsMatesWaiting } from '#app/lobby/party/party-rules';
import { useSelections } from '#app/shell/selections-model';
import { closePanel, type PanelProps } from '#app/shell/shell-model';
import { AI_REALM_CARDS, AI_TIER_CARDS, aiTierNames } from '#catalog/ai-tier-cards';
import { getModeRules } from '#core/map/mode-rules';
import { botTierIn, deviceModeOf } from '#shared/lobby/match-modes';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import styles from './hub.module.css';
import { BigCard, EntertainmentCard, SmallCard } from './hub-cards.tsx';
import { MatesQuestion } from './mates-question.tsx';
import {
  COMPETITIVE_MODE_CARDS,
  ENTERTAINMENT_MODE_CARDS,
  type EntertainmentModeCard,
  type PlayModeCard,
  type PlayModeLaunchRequest,
  QUICK_MODE_CARDS,
} from './mode-cards';

type HubCard = PlayModeCard | EntertainmentModeCard;

/**
 * Searched in this order for the card to preselect, so the first one with the mode wins:
 * 'classic_5v5' finds 'comp_5v5', never 'comp_reward' or 'comp_quick5v5'.
 */
const HUB_CARDS: readonly HubCard[] = [
  ...COMPETITIVE_MODE_CARDS,
  ...QUICK_MODE_CARDS,
  ...ENTERTAINMENT_MODE_CARDS,
];
/**
 * One list for both, because `aiTier` may hold the id of a bot difficulty or of a realm.
 * `botTierIn` decides which of them fit a mode.
 */
const DIFFICULTIES = [...AI_TIER_CARDS, ...AI_REALM_CARDS];

const modeOf = (card: HubCard) => ('cardId' in card ? card.modeId : card.id);

export function ConnectedPlayModeHub({ onClose }: PanelProps) {
  // Read without subscribing, since these values only seed the state of the window. The tier that
  // `launch` writes back needn't render it again.
  const { modeId, aiTier } = useSelections.getState();
  // This and `replacing` keep the whole request, so that the answer can go on with exactly what
  // was started.
  const [asked, setAsked] = useState<PlayModeLaunchRequest>();
  const [replacing, setReplacing] = useState<PlayModeLaunchRequest>();
  // The tier isn't passed on, because `launch` has already put it into the selections.
  const begin = (request: PlayModeLaunchRequest) => {
    closePanel();
    quickStartMode(request.modeId, request.queueKind);
  };
  const beginAlone = (request: PlayModeLaunchRequest) => {
    // Asks only if the match left behind still has its launch and the new mode is one that
    // `deviceModeOf` knows. Otherwise the start goes straight through.
    if (useLeftMatch.getState().match?.launch && deviceModeOf(request.modeId)) setReplacing(request);
    else begin(request);
  };
  const launch = (request: PlayModeLaunchRequest) => {
    // Stored before any question, so the chosen difficulty is kept even if the player then closes
    // the question.
    useSelections.setState({ aiTier: request.aiTier });
    // The mates come first. Playing alone leads on to `beginAlone`, which may still ask about the
    // match left behind.
    if (keepsMatesWaiting(request.modeId)) setAsked(request);
    else beginAlone(request);
  };
  return (
    <>
      <PlayModeHubModal initialModeId={modeId} initialAiTier={aiTier} onLaunch={launch} onClose={onClose} />
      {asked && (
        <MatesQuestion {...asked} onAlone={() => beginAlone(asked)} onClose={() => setAsked(undefined)} />
      )}
      {replacing && (
        <GiveUpQuestion onGivenUp={() => begin(replacing)} onClose={() => setReplacing(undefined)} />
      )}
    </>
  );
}

interface PlayModeHubModalProps {
  initialModeId: string;
  initialAiTier: string;
  onLaunch: (request: PlayModeLaunchRequest) => void;
  onClose: () => void;
}

/** Shows all modes against bots on one page. */
function PlayModeHubModal({ initialModeId, initialAiTier, onLaunch, onClose }: PlayModeHubModalProps) {
  const { say } = useI18n();
  // Holds the card and not its mode, since cards that share a mode couldn't be told apart
  // otherwise. A mode without a card falls back to the first one.
  const [chosen, setChosen] = useState(
    HUB_CARDS.find((card) => modeOf(card) === initialModeId) ?? HUB_CARDS[0]!,
  );
  // Stays as the player picked it when the mode changes. `tierId` below is what `botTierIn` makes
  // of it for the chosen card.
  const [aiTier, setAiTier] = useState(initialAiTier);
  // Takes the card as an argument, so that a double click launches the card under the pointer
  // without relying on `chosen`. 'comp_reward' asks for 'ranked_bp', 'aram' for 'offline_bot'.
  const start = (card: HubCard) =>
    onLaunch({
      modeId: modeOf(card),
      aiTier,
      queueKind: 'cardId' in card ? card.defaultQueue : 'offline_bot',
    });
  // Compared by identity, which works because the state and the lists hold the same objects. A
  // copied card would never appear selected.
  const choice = (card: HubCard) => ({ selected: card === chosen, onClick: () => setChosen(card) });
  // For competitive and quick cards. Entertainment cards get `choice` alone, so a double click
  // isn't wired to start them.
  const quickChoice = (card: PlayModeCard) => ({ ...choice(card), onDoubleClick: () => start(card) });
  const modeId = modeOf(chosen);
  const tierId = botTierIn(modeId, aiTier);
  // The training ground has no bots.
  const difficulty = getModeRules(modeId).isTrainingMode
    ? undefined
    : DIFFICULTIES.find(({ id }) => id === tierId);
  // The select lists just the tiers that `botTierIn` returns unchanged for this mode. Without a
  // `difficulty`, as on the training ground, both the select and the line about bots are left out.
  const footer = (
    <>
      <ModeDetail
        card={chosen}
        difficulty={difficulty && say(`人机：${difficulty.descZh}`, `Bots: ${difficulty.descEn}`)}
      />
      {difficulty && (
        <Select
          label={say('人机难度', 'Difficulty')}
          hideLabel
          className={styles.difficulty}
          options={DIFFICULTIES.filter(({ id }) => id === botTierIn(modeId, id)).map(({ id }) => ({
            value: id,
            label: say(...aiTierNames(id)!),
          }))}
          hint={<span className={styles.roomy}>{say(difficulty.descZh, difficulty.descEn)}</span>}
          value={tierId}
          onChange={setAiTier}
        />
      )}
      <Button variant="gold" size="large" onClick={() => start(chosen)}>
        {say('开始匹配', 'Start')}
      </Button>
    </>
  );
  return (
    <Window
      title={say('对战模式', 'Game modes')}
      size="full"
      footer={footer}
      className={styles.hub}
      onClose={onClose}
    >
      <div className={styles.bigs}>
        {COMPETITIVE_MODE_CARDS.map((card) => (
          <BigCard key={card.cardId} card={card} {...quickChoice(card)} />
        ))}
      </div>
      <div className={styles.smalls}>
        {QUICK_MODE_CARDS.map((card) => (
          <SmallCard key={card.cardId} card={card} {...quickChoice(card)} />
        ))}
      </div>
      <div className={styles.funs}>
        {ENTERTAINMENT_MODE_CARDS.map((card) => (
          <EntertainmentCard key={card.id} card={card} {...choice(card)} />
        ))}
      </div>
    </Window>
  );
}

function ModeDetail({ card, difficulty }: { card: HubCard; difficulty: string | undefined }) {
  const { say, translate } = useI18n();
  // Tells the kinds apart from the other side than `modeOf`: a `PlayModeCard` has `cardId` and no
  // `id`. Giving it an `id` would send it down the wrong branch here.
  const isFun = 'id' in card;
  const length = isFun ? say(card.avgDurationZh, card.avgDurationEn) : translate(card.duration);
  // Each text is also the React key of its badge. Entertainment cards show the length before their
  // highlights, the others their players before the length, as in '5v5' and then '22-30分钟'.
  const facts = isFun ? [length, ...card.highlightsZh.map(translate)] : [translate(card.players), length];
  return (
    <div className={styles.detail}>
      <div>
        <h3 className={text.lettering}>{say(card.titleZh, card.titleEn)}</h3>
        {facts.map((fact) => (
          <Badge key={fact} tone="jade" className={styles.roomy}>
            {fact}
          </Badge>
        ))}
      </div>
      <p className={text.soft}>
        {isFun ? say(card.subtitleZh, card.subtitleEn) : say(card.subZh, card.subEn)}
      </p>
      <small className={styles.tight}>{[length, difficulty].filter(Boolean).join(' · ')}</small>
      {isFun && <small className={styles.roomy}>{say(card.descZh, card.descEn)}</small>}
    </div>
  );
}
