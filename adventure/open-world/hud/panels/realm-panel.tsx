import { CellPanelDialog } from '#adventure/open-world/hud/cell-panel-dialog.tsx';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Empty } from '#ui/surfaces/list.tsx';

/**
 * Cooperative realms for two to four players. They run on the server, which is asked for their state
 * regularly.
 */
export function RealmPanel({ open }: WorldPanelProps) {
  const { say } = useI18n();
  const close = () => open.closePanel();
  if (open.setup.cloud)
    return <CellPanelDialog render={() => open.realm.cells(open.realmPort, close)} onClose={close} />;
  return (
    <Window size="small" title={say('组队秘境', 'Co-op realms')} onClose={close}>
      <Empty
        glyph="people"
        title={say('秘境需二至四人同行', 'Realms are for two to four players')}
        hint={say('登录账号联网后，可与道友同闯秘境', 'Sign in and play online to enter one together')}
      />
    </Window>
  );
}
