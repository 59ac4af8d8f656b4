import { useEffect, useState } from 'react';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { askBeforeLeaving } from '#adventure/world-scene/way-out';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

/** Asks before another screen replaces the world, if that costs the reward of a running realm. */
export function RealmAtStake({ open: { realm } }: { open: OpenWorld }) {
  const { say, translate } = useI18n();
  const [question, setQuestion] = useState<{ costs: string; leave: () => void }>();
  useEffect(
    () =>
      askBeforeLeaving(
        (leave) => {
          const costs = realm.leavingCosts;
          if (costs) setQuestion({ costs, leave });
          else leave();
        },
        () => translate(realm.leavingCosts),
      ),
    [realm, translate],
  );
  if (!question) return null;
  const close = () => setQuestion(undefined);
  // Closed first: the way into a match may wait for the server, and could not be called off by then.
  const leave = () => {
    close();
    question.leave();
  };
  return (
    <ConfirmDialog
      danger
      title={say('离开九州', 'Leave the world')}
      confirmLabel={say('离开', 'Leave')}
      onConfirm={leave}
      onCancel={close}
    >
      {translate(question.costs)}
    </ConfirmDialog>
  );
}
