/*
 * Shows the window that is open in the open world, chosen from a table by the kind in the stored
 * panel state. The confirmation before leaving is defined here as well. It first has the OpenWorld
 * save; if that is refused, it stays open with a warning, and the next confirmation leaves without
 * saving. The buttons and the text of the dialog follow from the same two facts: a blocked writer
 * and a refused save.
 */
import { type ComponentType, useState } from 'react';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { WorldActivityPanel } from '#adventure/open-world/hud/panels/activity-panel.tsx';
import { ChatPanel } from '#adventure/open-world/hud/panels/chat-panel.tsx';
import { HeroPanel } from '#adventure/open-world/hud/panels/hero-panel.tsx';
import { KeysPanel } from '#adventure/open-world/hud/panels/keys-panel.tsx';
import { MenuPanel } from '#adventure/open-world/hud/panels/menu-panel.tsx';
import { NpcDialog } from '#adventure/open-world/hud/panels/npc-dialog.tsx';
import { RealmPanel } from '#adventure/open-world/hud/panels/realm-panel.tsx';
import { WorldMapPanel } from '#adventure/open-world/hud/panels/world-map-panel.tsx';
import { WorldPavilionModal } from '#adventure/open-world/hud/pavilion/pavilion.tsx';
import { WorldEquipmentShopPanel } from '#adventure/open-world/hud/shop/equipment-shop.tsx';
import type { OpenWorld, WorldPanelKind, WorldScreenState } from '#adventure/open-world/open-world';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

/** Every window of the open world has a row here. */
const PANELS: Record<WorldPanelKind, ComponentType<WorldPanelProps>> = {
  menu: MenuPanel,
  shop: WorldEquipmentShopPanel,
  pavilion: WorldPavilionModal,
  map: WorldMapPanel,
  activities: WorldActivityPanel,
  heroes: HeroPanel,
  npc: NpcDialog,
  realm: RealmPanel,
  chat: ChatPanel,
  keys: KeysPanel,
  leave: LeaveDialog,
};

export function WorldPanel({
  panel: { kind, subject },
  ...props
}: Omit<WorldPanelProps, 'subject'> & { panel: NonNullable<WorldScreenState['panel']> }) {
  // The Record type of the table makes the compiler demand a component for each kind, so no
  // fallback is needed. Another kind is another component type, so React mounts the new window
  // with fresh state.
  const Panel = PANELS[kind];
  return <Panel {...props} subject={subject} />;
}

function LeaveDialog({ open, onExit }: WorldPanelProps) {
  useI18n();
  // Set after a failed save and not reset while the dialog is mounted.
  const [isRefused, setRefused] = useState(false);
  // A blocked writer outranks a refused save: nothing can be saved here any more, so there is no
  // choice left to warn about.
  const isOutdated = open.keeper.writer.blocked;
  const losesProgress = isRefused && !isOutdated;
  const leave = async () => {
    // The order of the conditions matters. Saving is tried just when neither flag is set, so a
    // second press after a refusal leaves at once instead of saving again.
    if (isRefused || isOutdated || (await open.saveAndLeave())) onExit();
    else setRefused(true);
  };
  return (
    <ConfirmDialog
      danger={losesProgress}
      unasked={isOutdated}
      title={say('离开九州', 'Leave the world')}
      confirmLabel={losesProgress ? say('仍要离开', 'Leave anyway') : say('返回大厅', 'Back to the lobby')}
      onConfirm={leave}
      onCancel={() => open.closePanel()}
    >
      {explainLeaving(open, losesProgress)}
    </ConfirmDialog>
  );
}

function explainLeaving({ keeper, setup, realm, world }: OpenWorld, losesProgress: boolean): string {
  if (keeper.writer.blocked)
    return setup.cloud
      ? say(
          '其他设备已更新进度，此处不再保存。请返回大厅重新进入。',
          'Another device has gone on from here, so nothing more is saved. Please enter again from the lobby.',
        )
      : say(
          '另一个标签页已更新进度，此处不再保存。请返回大厅重新进入。',
          'Another tab has gone on from here, so nothing more is saved. Please enter again from the lobby.',
        );
  if (losesProgress) return say('最近的进度尚未保存。', "Your latest progress hasn't been saved.");
  // The first text that is not empty wins. With || instead of ??, an empty string also falls
  // through to the next one.
  return (
    translate(realm.leavingCosts) ||
    activityAtStake(world) ||
    say('进度将先行保存。', 'Your progress is saved first.')
  );
}
