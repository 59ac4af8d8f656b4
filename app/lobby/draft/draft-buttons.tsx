/*
 * Turns the state of the draft into the buttons for the shown hero. The cases are tested in order
 * and the first that fits wins: the swap and final phases, the player's own ban turn, the rest of
 * the ban phase, and then every other phase, the intent phase included. A press goes straight to
 * the matching action, and nothing is remembered here.
 */
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { CommitButton } from './commit-button.tsx';
import { type DraftActions, type DraftReading, isPickable } from './draft-reading';

interface DraftButtonsProps {
  draft: DraftReading;
  heroId: string;
  /** Whether the hero has just appeared without being chosen. */
  isUnasked: boolean;
  banTarget: string | undefined;
  actions: DraftActions;
}

/** The buttons for what the player can do with the shown hero in this phase. */
export function DraftButtons({ draft, heroId, isUnasked, banTarget, actions }: DraftButtonsProps) {
  const { say } = useI18n();
  const { phase, me, isDuel } = draft;
  if (phase === 'swap' || phase === 'final')
    return (
      <CommitButton key={phase} disabled={me.ready} onClick={() => actions.onReady()}>
        {me.ready ? say('等待队友', 'Waiting') : say('准备就绪', 'Ready')}
      </CommitButton>
    );
  // Has to come before the plain test for the ban phase, which would also catch this turn. A pass
  // sends null and needs no target. The ban sends heroId, while banTarget only decides whether the
  // button can be pressed.
  if (draft.isMyBanTurn)
    return (
      <>
        <CommitButton variant="ink" size="small" onClick={() => actions.onBan(null)}>
          {say('空禁', 'Pass')}
        </CommitButton>
        <CommitButton
          key={phase}
          variant="cinnabar"
          disabled={!banTarget}
          onClick={() => actions.onBan(heroId)}
        >
          {say('禁用', 'Ban')}
        </CommitButton>
      </>
    );
  if (phase === 'ban')
    return (
      !isDuel && (
        <Button size="large" disabled={!banTarget} onClick={() => actions.onBanSuggest(heroId)}>
          {say('想禁', 'Suggest ban')}
        </Button>
      )
    );
  // One button both asks and withdraws. If the player has asked for "orik" and looks at "orik", a
  // press sends null; with "lyra" on show it sends "lyra".
  const isAsking = me.helpPickHeroId === heroId;
  return (
    <>
      {draft.isRanked && !isDuel && draft.isChoosing && !draft.isMyPickTurn && (
        <Button size="small" onClick={() => actions.onHelpPick(isAsking ? null : heroId)}>
          {isAsking ? say('取消帮抢', 'Withdraw') : say('请求帮抢', 'Ask for it')}
        </Button>
      )}
      <CommitButton
        key={phase}
        disabled={!draft.isMyPickTurn || isUnasked || !isPickable(draft, heroId)}
        onClick={() => actions.onPick(heroId)}
      >
        {me.locked ? say('已锁定', 'Locked') : say('锁定', 'Lock in')}
      </CommitButton>
    </>
  );
}
